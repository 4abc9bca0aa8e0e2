// Typefaces and their rendered letters. One family of pinned files stands for every face, so that
// pictures repeat on every machine.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/Drawing.h"

namespace Platform {

inline constexpr int kPixelUnits = 64;

struct Glyph {
  int left = 0;  // from the pen position to the bitmap
  int top = 0;   // from the baseline up
  int width = 0;
  int height = 0;
  int advance = 0;  // to the next pen position, in kPixelUnits of a pixel
  std::vector<std::uint8_t> coverage;
};

// A typeface in one size and style.
class Font {
 public:
  int Ascent() const { return ascent_; }
  int Descent() const { return descent_; }
  int Height() const { return ascent_ + descent_; }
  int Size() const { return size_; }  // of the characters, without the room between lines
  int AverageWidth() const { return averageWidth_; }
  int MaximumWidth() const { return maximumWidth_; }

  // As it looks so many quarters of a pixel right of a whole one, 0 to 3.
  const Glyph& GlyphOf(char32_t character, int quarters = 0);

 private:
  friend Font& FontFor(const LOGFONTW& description);
  Font(int file, int size);
  Glyph Render(char32_t character, int quarters) const;

  int file_;
  int size_;
  int ascent_;
  int descent_;
  int averageWidth_;
  int maximumWidth_;
  std::vector<Glyph> latin_;  // the characters that nearly all text is made of
  std::vector<bool> isRendered_;
  std::unordered_map<char32_t, Glyph> others_;
};

// Kept until the program ends. Throws std::runtime_error when the font files are missing.
Font& FontFor(const LOGFONTW& description);

}  // namespace Platform

/*
 * Turns a font description into one of four font files and a pixel size, and renders letters with
 * FreeType when they are first asked for. FontFor keeps one Font for each file and size, and each
 * Font keeps its glyphs. All sizes of a file share one FreeType face, so the size has to be set
 * again before each rendering. The face name in the description plays no part.
 */
#include "platform/drawing/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <map>
#include <stdexcept>
#include <string>

namespace Platform {
namespace {

constexpr int kDefaultSize = 12;
// Characters below this have a slot in a flat table, 384 times four quarter positions, or 1536
// slots; the rest go into a map.
constexpr char32_t kLatinEnd = 0x180;
constexpr int kQuarters = 4;

// Plain, bold, italic, bold italic.
constexpr std::array<const char*, 4> kFiles = {
    "/usr/share/fonts/truetype/liberation/LiberationSans-Regular.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationSans-Bold.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationSans-Italic.ttf",
    "/usr/share/fonts/truetype/liberation/LiberationSans-BoldItalic.ttf"};

FT_Face OpenFace(int file) {
  // If starting the library throws, the static stays uninitialised and the next call tries again.
  static FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made) != 0) throw std::runtime_error("cannot start the font renderer");
    return made;
  }();
  static std::array<FT_Face, kFiles.size()> faces{};
  FT_Face& face = faces[static_cast<std::size_t>(file)];
  const char* path = kFiles[static_cast<std::size_t>(file)];
  if (!face && FT_New_Face(library, path, 0, &face) != 0) {
    // Leaves the slot empty, so that a later call tries the file again.
    face = nullptr;
    throw std::runtime_error(std::string("cannot open the font file ") + path);
  }
  return face;
}

struct LineExtent {
  int ascent;
  int descent;
  int unitsPerSize;
};

// The room that the font's designers give a line above and below its baseline.
LineExtent LineExtentOf(FT_Face face) {
  const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
  // FreeType gives the descender as a negative number below the baseline, while the table's
  // descent is positive.
  if (!table) return {face->ascender, -face->descender, face->units_per_EM};
  return {table->usWinAscent, table->usWinDescent, face->units_per_EM};
}

// Rounds up so that a line has room for its letters: 1000 units at size 12 with 2048 units per
// size are 5.86 pixels and give 6.
int PixelsUp(int units, int size, int unitsPerSize) {
  return (units * size + unitsPerSize - 1) / unitsPerSize;
}

}  // namespace

Font& FontFor(const LOGFONTW& description) {
  const int file =
      (description.lfWeight > (FW_NORMAL + FW_BOLD) / 2 ? 1 : 0) + (description.lfItalic ? 2 : 0);
  int size =
      description.lfHeight == 0 ? kDefaultSize : std::min(std::abs(description.lfHeight), 1000);
  if (description.lfHeight > 0) {
    const LineExtent line = LineExtentOf(OpenFace(file));
    // A positive height covers the whole line, so the size is what remains without the extra room.
    // With 2048 units per size and an extent of 2304, a height of 16 gives 14.
    size = std::max(1, size * line.unitsPerSize / (line.ascent + line.descent));
  }
  static std::map<std::pair<int, int>, std::unique_ptr<Font>> fonts;
  std::unique_ptr<Font>& font = fonts[{file, size}];
  // If the constructor throws, the entry stays null and the next call tries again.
  if (!font) font.reset(new Font(file, size));  // the constructor is private
  return *font;
}

Font::Font(int file, int size)
    : file_(file), size_(size), latin_(kLatinEnd * kQuarters), isRendered_(latin_.size()) {
  FT_Face face = OpenFace(file);
  const LineExtent line = LineExtentOf(face);
  ascent_ = PixelsUp(line.ascent, size, line.unitsPerSize);
  descent_ = PixelsUp(line.descent, size, line.unitsPerSize);
  // GlyphOf already needs `latin_` and `isRendered_` here, which the initialisers have set up. The
  // advance is rounded to whole pixels: 390 units give 6.
  averageWidth_ = (GlyphOf(U'x').advance + kPixelUnits / 2) / kPixelUnits;
  maximumWidth_ = PixelsUp(face->max_advance_width, size, line.unitsPerSize);
}

// Each character has four neighbouring keys: 'A' at two quarters is 65 * 4 + 2 = 262, and
// `quarters` above 3 would run into the next character. The reference stays good as more glyphs
// arrive, since the table never grows and the map does not move its elements. A failed rendering
// is kept too, as an empty glyph.
const Glyph& Font::GlyphOf(char32_t character, int quarters) {
  const char32_t key = character * kQuarters + static_cast<char32_t>(quarters);
  if (character < kLatinEnd) {
    Glyph& glyph = latin_[key];
    if (!isRendered_[key]) {
      glyph = Render(character, quarters);
      isRendered_[key] = true;
    }
    return glyph;
  }
  const auto found = others_.find(key);
  if (found != others_.end()) return found->second;
  return others_.emplace(key, Render(character, quarters)).first->second;
}

Glyph Font::Render(char32_t character, int quarters) const {
  if (character < U' ') return {};  // control characters take no room
  FT_Face face = OpenFace(file_);
  // Another Font may have left the shared face at its own size.
  FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(size_));
  // The renderer's own hinter, whatever the font's instructions and the user's settings say. It
  // moves letters up and down only: their widths stay those that the font's designers gave them.
  if (FT_Load_Char(face, character, FT_LOAD_FORCE_AUTOHINT | FT_LOAD_TARGET_LIGHT) != 0) return {};
  const FT_GlyphSlot slot = face->glyph;
  if (slot->format == FT_GLYPH_FORMAT_OUTLINE) {
    // Moved before rendering, so that the coverage itself changes. One quarter is 16 units of a
    // 64th pixel.
    FT_Outline_Translate(&slot->outline, quarters * kPixelUnits / kQuarters, 0);
  }
  if (FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0) return {};
  const FT_Bitmap& bitmap = slot->bitmap;
  // The advance is the unhinted one and does not include the shift by quarters. Going from 16.16
  // to 64ths drops ten bits, with 512 added to round: 7.5 pixels are 491520 and become 480.
  Glyph glyph{slot->bitmap_left,
              slot->bitmap_top,
              static_cast<int>(bitmap.width),
              static_cast<int>(bitmap.rows),
              static_cast<int>((slot->linearHoriAdvance + 512) >> 10),  // from 16.16
              {}};
  glyph.coverage.reserve(static_cast<std::size_t>(bitmap.width) * bitmap.rows);
  for (int y = 0; y < glyph.height; ++y) {
    // Rows may be padded in FreeType's bitmap, so they are stepped by pitch; `coverage` holds them
    // without gaps.
    const std::uint8_t* row = bitmap.buffer + std::ptrdiff_t{y} * bitmap.pitch;
    glyph.coverage.insert(glyph.coverage.end(), row, row + glyph.width);
  }
  return glyph;
}

}  // namespace Platform

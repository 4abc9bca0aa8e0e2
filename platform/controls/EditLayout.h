// Where the text of a field stands: its lines, and how far from a line's start each character is.
#pragma once

#include <string>
#include <vector>

#include "platform/controls/EditText.h"
#include "platform/drawing/Fonts.h"

namespace Platform {

struct EditStyle {
  int width = 0;  // of the room for the text
  bool hasLines = false;
  bool wraps = false;
  bool isMasked = false;
  DWORD alignment = 0;  // ES_LEFT, ES_CENTER or ES_RIGHT
};

class EditLayout {
 public:
  using Place = EditText::Place;

  struct Line {
    Place start = 0;
    Place end = 0;           // before the line's break
    bool isWrapped = false;  // it ends where the next one starts
    int left = 0;            // from the edge of the room
    std::u16string shown;
    std::vector<int> edges;  // pixels from `left` to each unit, and to the end

    int Width() const { return edges.back(); }
    int X(Place place) const { return left + edges[place - start]; }
  };

  void Update(const EditText& text, Font& font, const EditStyle& style);

  const std::vector<Line>& Lines() const { return lines_; }
  std::size_t LineOf(Place place) const;
  int Width() const;                             // to the end of the longest line
  Place PlaceAt(std::size_t line, int x) const;  // the nearest between two characters
  Place EndOf(std::size_t line) const;           // where the caret still shows in that line

 private:
  std::vector<Line> lines_;
  const EditText* text_ = nullptr;
};

}  // namespace Platform

// The colours that plane grids are drawn with, and a darker or lighter shade of one.
#pragma once

#include <cstdint>

namespace Calvora {

struct DrawingColor {
  std::uint8_t alpha;
  std::uint8_t red;
  std::uint8_t green;
  std::uint8_t blue;
  friend bool operator==(const DrawingColor&, const DrawingColor&) = default;
};

// The same hue and alpha with factor times the luma, which stays at least 1: black becomes a very
// dark grey.
DrawingColor ScaleColorLuma(DrawingColor color, double factor);

}  // namespace Calvora

// A colour of the editor: that of lines and fills on the canvas, and of the paint brush.
#pragma once

#include <cstdint>

namespace Calvora {

struct Color {
  std::uint8_t alpha = 0;
  std::uint8_t red = 0;
  std::uint8_t green = 0;
  std::uint8_t blue = 0;
  friend bool operator==(const Color&, const Color&) = default;
};

constexpr Color kBlack{255, 0, 0, 0};

}  // namespace Calvora

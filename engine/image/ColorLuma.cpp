#include "engine/image/ColorLuma.h"

#include <algorithm>

namespace Calvora {

Color ScaleColorLuma(Color color, double factor) {
  const auto toByte = [](int value) {
    return static_cast<std::uint8_t>(std::clamp(value, 0, 255));
  };
  const int luma = (299 * color.red + 587 * color.green + 114 * color.blue) / 1000;
  // The colour differences go through bytes; only the red one can leave their range.
  const int blueness = (color.blue - luma) * 495 / 1000;
  const int redness = toByte((color.red - luma) * 877 / 1000 + 127) - 127;
  const int scaled = static_cast<int>(std::clamp(luma * factor, 1.0, 255.0));
  return {color.alpha, toByte((1000 * scaled + 1140 * redness) / 1000),
          toByte((1000 * scaled - 395 * blueness - 580 * redness) / 1000),
          toByte((1000 * scaled + 2032 * blueness) / 1000)};
}

}  // namespace Calvora

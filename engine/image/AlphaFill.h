// Sets the alpha of whole areas; the colour stays. The value is that of an 8-bit picture and is
// converted for deeper ones.
#pragma once

#include <cstdint>

#include "engine/image/ImageVariant.h"

namespace Calvora {

void SetTileAlpha(ImageTileVariant& tile, std::uint8_t value);

// Picture is an Image or a TiledImage of either colour depth, or a matte.
template <class Picture>
void SetAlphaInRect(Picture& picture, const IntRect& rect, std::uint8_t value) {
  using T = typename Picture::Pixel;
  const auto alpha = ConvertChannel<T, MattePixel>(value);
  ForEachPatch(picture, rect, [=](const PixelPatch<T>& patch, int, int) {
    for (int y = 0; y < patch.height; ++y) {
      T* row = patch.Row(y);
      for (int x = 0; x < patch.width; ++x) row[x].alpha = alpha;
    }
  });
}

}  // namespace Calvora

/*
 * Fills a whole tile's alpha, whichever pixel type the variant holds.
 */
#include "engine/image/AlphaFill.h"

namespace Calvora {

void SetTileAlpha(ImageTileVariant& tile, std::uint8_t value) {
  tile.Visit([value](auto& image) { SetAlphaInRect(image, image.GetBounds(), value); });
}

}  // namespace Calvora

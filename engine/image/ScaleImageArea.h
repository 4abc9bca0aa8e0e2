// Fills a rectangle with the nearest pixels of a picture seen through an affine map from
// destination pixels to source positions (the map's last row is not read). There is no filtering.
#pragma once

#include "engine/geometry/Projective.h"
#include "engine/image/ImageVariant.h"

namespace Calvora {

// The destination is an 8-bit picture, the source of any depth. Outside the source, pixels get its
// fill pixel. With forceOpaque every pixel written gets full alpha.
void ScaleImageArea(const ImageVariant& source, ImageVariant& destination, const IntRect& rect,
                    const Matrix3& map, bool forceOpaque);

void ScaleMatteArea(const TiledImage<MattePixel>& source, TiledImage<MattePixel>& destination,
                    const IntRect& rect, const Matrix3& map, bool forceOpaque);

}  // namespace Calvora

// Copies of rectangles from one picture to another. Rectangles are clipped to their pictures and
// stay in step (ClipRectPair). Cells of the destination without a block stay without: allocate the
// rectangle first. The two pictures are distinct.
#pragma once

#include "engine/image/CompositeMode.h"
#include "engine/image/ImageVariant.h"

namespace Calvora {

// Between any two depths.
void CopyImageArea(const ImageVariant& source, ImageVariant& destination, const IntRect& sourceRect,
                   const IntRect& destinationRect, CompositeMode mode);

// T is ImagePixel or ImagePixel16.
template <class T>
void CopyImageToTile(const TiledImage<T>& image, Image<T>& tile, const IntRect& imageRect,
                     const IntRect& tileRect, CompositeMode mode);

// From is ImagePixel or ImagePixel16, To the same or deeper.
template <class From, class To>
void CopyTileToImage(const Image<From>& tile, TiledImage<To>& image, const IntRect& tileRect,
                     const IntRect& imageRect, CompositeMode mode);

// A matte's value is its alpha; it has no colour.
void CopyMatteArea(const TiledImage<MattePixel>& source, TiledImage<MattePixel>& destination,
                   const IntRect& sourceRect, const IntRect& destinationRect, CompositeMode mode);

}  // namespace Calvora

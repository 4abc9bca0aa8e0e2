// Combines areas of two pictures by their coverage. Two pictures must have the same depth, else
// nothing happens. Rectangles correspond pixel by pixel and may reach beyond their pictures.
#pragma once

#include "engine/image/ImageVariant.h"

namespace Calvora {

// Source over destination. Only mode 0 does anything.
void BlendImageArea(const ImageVariant& source, ImageVariant& destination,
                    const IntRect& sourceRect, const IntRect& destinationRect, int mode);

// Raises the destination's coverage to the source's where that is higher, and moves its colour just
// as far. Merging the same area twice changes nothing. Only mode 0 does anything.
void MergeImageArea(const ImageVariant& source, ImageVariant& destination,
                    const IntRect& sourceRect, const IntRect& destinationRect, int mode);

// Multiplies the alpha of the picture, or of another matte, by the matte.
void MaskImageAlpha(ImageVariant& image, const TiledImage<MattePixel>& matte,
                    const IntRect& imageRect, const IntRect& matteRect);
void MaskImageAlpha(TiledImage<MattePixel>& image, const TiledImage<MattePixel>& matte,
                    const IntRect& imageRect, const IntRect& matteRect);

// Sets the alpha of a to 0 where b covers at least as much.
void ClearCoveredAlpha(ImageVariant& a, const ImageVariant& b, const IntRect& rectA,
                       const IntRect& rectB);

// Gives every pixel whose alpha is not 0 the colour; alphas stay.
void RecolorImageArea(const ImagePixel& color, ImageVariant& image, const IntRect& rect);

}  // namespace Calvora

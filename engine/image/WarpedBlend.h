// Moves pixels in perspective. Each pixel of the destination rectangle is looked up in the source
// through a map from destination pixels to source positions: the inverse of the visible transform.
//
// The destination rectangle must have blocks (ImageVariant::AllocateRect); writes elsewhere are
// lost. Positions at infinity, NaN or out of range count as outside the source.
#pragma once

#include "engine/geometry/Projective.h"
#include "engine/image/ImageVariant.h"
#include "engine/image/Progress.h"

namespace Calvora {

enum SamplingMode : int { kSampleNearest = 0, kSampleBilinear = 1, kSampleBicubic = 2 };

// Inside the source a pixel takes the source's colour and keeps its alpha; outside it takes the
// fill pixel. skipTransparent leaves pixels of alpha 0 alone. multiplyAlpha gives each pixel the
// product of its alpha and the source's. Source and destination are different pictures of any
// depths. Progress, which may be null, is reported for bicubic sampling only.
void BlendWarpedImage(const ImageVariant& source, ImageVariant& destination, const IntRect& rect,
                      const Matrix3& map, int sampling, bool skipTransparent, bool multiplyAlpha,
                      Progress* progress);
void BlendWarpedTile(const ImageVariant& source, ImageTileVariant& destination, const IntRect& rect,
                     const Matrix3& map, int sampling, bool skipTransparent, bool multiplyAlpha,
                     Progress* progress);

// Projects a matte into the alpha of a picture. An affine map, or sampling 0, sets the alpha; a
// projective map with another sampling only raises it.
void WarpImageArea(const TiledImage<MattePixel>& matte, ImageVariant& destination,
                   const IntRect& rect, const Matrix3& map, int sampling);

// The same into another matte; combine takes the place of sampling.
void WarpMatteArea(const TiledImage<MattePixel>& source, TiledImage<MattePixel>& destination,
                   const IntRect& rect, const Matrix3& map, int combine);

}  // namespace Calvora

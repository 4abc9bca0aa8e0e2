// Cuts coverage back to a plane's outline.
#pragma once

#include "engine/geometry/Projective.h"
#include "engine/image/ImageVariant.h"

namespace Calvora {

// Sets the coverage (alpha, or the value of a matte) of all pixels of the rectangle that lie
// outside the polygon to 0, with hard edges. Colour is never touched.
void FillPolygon(ImageVariant& image, const IntRect& rect, Polygon polygon);

// T is a pixel of either colour depth or a MattePixel.
template <class T>
void FillPolygon(TiledImage<T>& image, const IntRect& rect, Polygon polygon);

}  // namespace Calvora

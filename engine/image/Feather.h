// Mattes with soft edges.
#pragma once

#include <cstdint>

#include "engine/image/TiledImage.h"

namespace Calvora {

// Makes the whole matte a rectangle of one value with soft edges: inset by the radius, then blurred
// by it. Throws bad_alloc_image; the matte is then as it was. The rectangle is the matte's bounds,
// and all of its blocks are there.
void FeatherMatte(TiledImage<MattePixel>& matte, const IntRect& rect, std::uint8_t value,
                  double radius);

void BlurMatte(TiledImage<MattePixel>& matte, double radius);

}  // namespace Calvora

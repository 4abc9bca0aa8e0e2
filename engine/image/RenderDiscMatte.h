// The round tip of the brushes.
#pragma once

#include <cstdint>

#include "engine/image/Plane.h"
#include "engine/image/TiledImage.h"

namespace Calvora {

// Replaces every pixel of a square matte by a disc of the given value around its middle, with an
// anti-aliased edge where that shows, and softened by blur. When memory runs out, throws
// bad_alloc_image and leaves the matte as it was.
void RenderDiscMatte(TiledImage<MattePixel>& matte, int radius, std::uint8_t value, int blur);

// Cells of the circle outside the plane are left out.
void DrawCircleOutline(Plane<float>& plane, IntPoint center, int radius, std::uint8_t value);

}  // namespace Calvora

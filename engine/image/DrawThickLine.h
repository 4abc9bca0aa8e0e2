// Solid lines without anti-aliasing.
#pragma once

#include "engine/image/ImageVariant.h"

namespace Calvora {

// Moves a square pen of the given width along the line. The colour replaces what is there.
void DrawThickLine(IntPoint from, IntPoint to, ImageVariant& destination, const ImagePixel& color,
                   int width);

}  // namespace Calvora

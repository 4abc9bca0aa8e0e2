// Clips two corresponding rectangles, one in each of two pictures, to both pictures and to each
// other, so that a kernel can walk them in step: pixel (i, j) of one still meets pixel (i, j) of
// the other. Without a common part, both become (0, 0, 0, 0).
#pragma once

#include "engine/image/IntRect.h"

namespace Calvora {

void ClipRectPair(const IntRect& boundsA, const IntRect& boundsB, IntRect& rectA, IntRect& rectB);

}  // namespace Calvora

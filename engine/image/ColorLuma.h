// Darker and lighter shades, as plane grids are drawn in them.
#pragma once

#include "engine/image/Color.h"

namespace Calvora {

// The same hue and alpha with factor times the luma, which stays at least 1: black becomes a very
// dark grey.
Color ScaleColorLuma(Color color, double factor);

}  // namespace Calvora

// Along which sides two joined planes meet.
#pragma once

#include <utility>

#include "engine/geometry/SurfaceBox.h"

namespace Calvora {

class Surface;

using SidePair = std::pair<NodeID, NodeID>;  // a side of the first plane, one of the second

// Of the sides that run to the common vanishing point, the two that lie nearest to each other.
// Throws std::logic_error when the boxes don't share exactly one vanishing point.
SidePair FindCommonRayForMeasureBar(const SurfaceBox& a, const SurfaceBox& b);

// The same for planes; (1, 1) when the first is null, as the parent of a root is.
SidePair FindCommonRayForSurfaces(const Surface* a, const Surface* b);

}  // namespace Calvora

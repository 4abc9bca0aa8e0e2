// Carries image points from one plane of a network to another, folding them across every hinge on
// the way. Neighbours are planes of which one is the other's parent.
#pragma once

#include "engine/geometry/VanishRay.h"

namespace Calvora {

class Surface;

// Along the lines to the vanishing points.
Point<double> TransferPointToSurface(const Surface* from, const Surface* to, Point<double> point);
Point<double> TransferPointStep(const Surface* a, const Surface* b, const Point<double>& point);

// Keeping the true distance from the hinge, or, where nothing can be measured, along the lines.
// Between planes of different networks the point stays.
Point<double> TransferPointToSurfaceByMeasure(const Surface* from, const Surface* to,
                                              Point<double> point);
Point<double> TransferPointStepByMeasure(const Surface* a, const Surface* b,
                                         const Point<double>& point);

// On which side of its hinge a plane lies: +1 when the point on the hinge comes before the opposite
// side, seen from the plane's vanishing point other than the shared one, else -1.
int GetSideSign(const Surface* surface, EVanishPoint shared, const VanishRay& hinge,
                const Point<double>& point);

}  // namespace Calvora

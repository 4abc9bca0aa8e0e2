/*
 * Finds the hinge of two boxes by comparing the sides that run to their shared vanishing point,
 * two from each box. The plane version unwraps the boxes and passes them on.
 */
#include "engine/geometry/CommonSides.h"

#include <limits>
#include <stdexcept>

#include "engine/geometry/Lines.h"
#include "engine/geometry/Surface.h"

namespace Calvora {

SidePair FindCommonRayForMeasureBar(const SurfaceBox& a, const SurfaceBox& b) {
  EVanishPoint common{};
  if (!FindCommonVP(a, b, common)) {
    throw std::logic_error("Incompatible boxes passed to FindCommonRayForMeasureBar");
  }
  const VanishRayPair raysA = a.GetPrimarySecondaryVanishRays(common);
  const VanishRayPair raysB = b.GetPrimarySecondaryVanishRays(common);
  // Stays the answer if no distance compares as less than infinity.
  SidePair nearest{raysA.first.side, raysB.first.side};
  double least = std::numeric_limits<double>::infinity();
  for (const VanishRay& rayA : {raysA.first, raysA.second}) {
    for (const VanishRay& rayB : {raysB.first, raysB.second}) {
      // Measured from where rayA starts, so exchanging the boxes can change the distances.
      const double distance = DistanceBetweenLines({rayA.origin, a.GetSideEndPoint(rayA.side)},
                                                   {rayB.origin, b.GetSideEndPoint(rayB.side)});
      // Strictly less, so the earlier pair wins a tie, primary sides first.
      if (distance < least) {
        least = distance;
        nearest = {rayA.side, rayB.side};
      }
    }
  }
  return nearest;
}

SidePair FindCommonRayForSurfaces(const Surface* a, const Surface* b) {
  if (!a) return {1, 1};
  return FindCommonRayForMeasureBar(a->GetBox(), b->GetBox());
}

}  // namespace Calvora

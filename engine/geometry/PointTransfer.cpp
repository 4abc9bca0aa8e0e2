/*
 * Both transfers walk the planes that lie between source and target and hand each pair of
 * neighbours to a step function, which folds the point over their hinge. One step uses lines to
 * vanishing points alone. The other measures the point's distance from the hinge in the first
 * plane and lays it off in the second, and turns to the line step when either plane has no valid
 * measurements.
 */
#include "engine/geometry/PointTransfer.h"

#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

// One side of the fold between two neighbours.
struct Flank {
  Flank(const Surface* surface, EVanishPoint shared, NodeID side)
      : hinge(surface->GetBox().GetVanishRay(side)), away(GetAway(surface, shared)) {}

  // The plane's vanishing point across the hinge.
  static Point<double> GetAway(const Surface* surface, EVanishPoint shared) {
    return surface->GetBox().GetOppositePrimarySecondaryVanishRays(shared).first.end;
  }

  // Where the point's line across the hinge meets it.
  Point<double> GetFoot(const Point<double>& point) const {
    return MeetingPoint({point, away}, {hinge.origin, hinge.end});
  }

  VanishRay hinge;
  Point<double> away;
};

struct Fold {
  Fold(const Surface* a, const Surface* b)
      : shared(GetShared(a, b)),
        sides(FindCommonRayForSurfaces(a, b)),
        from(a, shared, sides.first),
        to(b, shared, sides.second) {}

  static EVanishPoint GetShared(const Surface* a, const Surface* b) {
    EVanishPoint shared{};
    FindCommonVP(a->GetBox(), b->GetBox(), shared);
    return shared;
  }

  // Declared before the flanks, whose initialisers read them: members are built in the order of
  // their declaration.
  EVanishPoint shared;
  SidePair sides;
  Flank from, to;
};

template <typename Step>
Point<double> Walk(const Surface* from, const Surface* to, Point<double> point, Step step) {
  // The path holds only the planes in between, so the last step to the target is made after the
  // loop. From A to D over B and C the steps are A-B, B-C and C-D; for direct neighbours the loop
  // does nothing.
  const Surface* current = from;
  for (const Surface* next : from->GetRelations()->FindPath(from, to)) {
    point = step(current, next, point);
    current = next;
  }
  return step(current, to, point);
}

}  // namespace

Point<double> TransferPointToSurface(const Surface* from, const Surface* to, Point<double> point) {
  if (from == to || from->GetRelations() != to->GetRelations()) return point;
  return Walk(from, to, point, TransferPointStep);
}

Point<double> TransferPointStep(const Surface* a, const Surface* b, const Point<double>& point) {
  const Fold fold(a, b);
  const Point<double> vanishing = a->GetBox().GetVPLocationCache(fold.shared, false);
  // The foot carries the point's line across plane a to the hinge, and from there the line runs on
  // towards b's own vanishing point. The result lies where that line meets the one from the point
  // to the shared vanishing point.
  return MeetingPoint({point, vanishing}, {fold.from.GetFoot(point), fold.to.away}, point);
}

Point<double> TransferPointToSurfaceByMeasure(const Surface* from, const Surface* to,
                                              Point<double> point) {
  if (from == to || from->GetRelations() != to->GetRelations()) return point;
  return Walk(from, to, point, TransferPointStepByMeasure);
}

Point<double> TransferPointStepByMeasure(const Surface* a, const Surface* b,
                                         const Point<double>& point) {
  const std::shared_ptr<SurfaceRelations> relations = a->GetRelations();
  SurfaceRelationsProjectionData& network = relations->GetRelationsProjectionData();
  const SurfaceProjectionData& dataA = network.GetProjectionData(a);
  const SurfaceProjectionData& dataB = network.GetProjectionData(b);
  if (!dataA.valid || !dataB.valid) return TransferPointStep(a, b, point);

  const Fold fold(a, b);
  const Point<double> foot = fold.from.GetFoot(point);
  const EVanishPoint awayA = GetOtherVPInSet(a->GetBox().GetVPSet(), fold.shared);
  const EVanishPoint awayB = GetOtherVPInSet(b->GetBox().GetVPSet(), fold.shared);
  constexpr int kUnits = SurfaceProjectionData::kGridUnits;
  // The two signs multiply to +1 when both planes lie on the same side of the hinge as seen from
  // their own vanishing points, and to -1 otherwise, which reverses the measured distance.
  const double distance = dataA.MeasureAlongVPs(point, foot, kUnits, true).at(awayA) *
                          GetSideSign(a, fold.shared, fold.from.hinge, foot) *
                          GetSideSign(b, fold.shared, fold.to.hinge, foot);
  // A distance of 0 towards the shared vanishing point puts the result straight across the hinge
  // from the foot.
  return dataB.PointFromVPMeasures(foot, {{fold.shared, 0}, {awayB, distance}}, kUnits);
}

int GetSideSign(const Surface* surface, EVanishPoint shared, const VanishRay& hinge,
                const Point<double>& point) {
  const Point<double> away = Flank::GetAway(surface, shared);
  const VanishRay opposite = surface->GetBox().GetVanishRay(hinge.GetOppositeID());
  const Point<double> across = MeetingPoint({opposite.origin, opposite.end}, {away, point});
  // With the vanishing point at 0 and the hinge point at 10 on this line, an opposite side at 25
  // gives 1 and one at 4 gives -1. Equal distances give -1 as well.
  return Distance(across, away) > Distance(point, away) ? 1 : -1;
}

}  // namespace Calvora

/*
 * Turns corners, drags and hinge angles into plane shapes held as four rays: sides 1 and 5 run to
 * one vanishing point, 7 and 3 to the other, and 1 and 7 start at the same corner. Root planes may
 * be tried in several variants, which GetInsight ranks. Torn-off planes go through a helper plane
 * at right angles to the hinge: GetPerpendicularBoxForMeasure makes it, ComputeVanishGeometry and
 * AnchorVanishLine prepare it for measuring, and angles are then read from it or laid out on it.
 * The drag functions change the rays they are given; the boxes passed in stay as they are.
 */
#include "engine/geometry/BoxConstruction.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

// In pixels, for each axis. A new meeting point this near the old one is replaced by it, so that
// rounding during a drag doesn't shift the vanishing point.
constexpr double kSnap = 0.25;

// A root has no hinge to work on, so callers come here before they look for one.
// MakeRotatedSurfaceBox throws with this same message.
const Surface* RequireParent(const Surface* surface) {
  const Surface* parent = surface->GetParent();
  if (!parent) {
    throw std::logic_error("Cannot be done for root surface. (GetPerpendicularBoxForMeasure)");
  }
  return parent;
}

// The sides across the hinge run to this point. Turning a plane about its hinge moves it, while
// the hinge's own vanishing point stays.
EVanishPoint GetFreeVP(const SurfaceBox& box, NodeID hingeSide) {
  return GetOtherVPInSet(box.GetVPSet(), box.GetVanishRay(hingeSide).vanishPoint);
}

// Gives a dragged pair of sides the point where their lines meet. `corner` is where the line of a
// passes on the way there. True when the sides now run the other way and start at their old ends.
bool MeetAgain(VanishRay& a, VanishRay& b, const Point<double>& corner, const SurfaceBox& box) {
  Point<double> meeting;
  // The line of a is taken through its origin and `corner`, so the caller must already have moved
  // whichever of the two is dragged. Parallel lines leave all origins and ends alone; the caller
  // then sets the ends.
  if (!IntersectLines({a.origin, corner}, {b.origin, b.end}, meeting)) {
    a.spoofed = b.spoofed = true;
    return false;
  }
  if (std::abs(meeting.x - a.end.x) < kSnap && std::abs(meeting.y - a.end.y) < kSnap) {
    meeting = a.end;
  }
  a.spoofed = b.spoofed = false;
  a.end = b.end = meeting;
  // A ray starts at the corner farther from its vanishing point. With the origin at 0, the corner
  // at 100 and the meeting at 500, the distances are 400 and 500 and nothing turns. With the
  // meeting at -300 they are 400 and 300, so both rays start at their other corners.
  if (Distance(meeting, corner) <= Distance(meeting, a.origin)) return false;
  a.origin = corner;
  b.origin = box.GetSideEndPoint(b.side);
  return true;
}

// Lets a parallel pair of sides vanish the other way: they start at their other ends, and the
// crossing ones change places. Nothing for a pair that isn't parallel to half a pixel.
std::optional<SurfaceBox> TurnRound(const SurfaceBox& box, NodeID primarySide) {
  constexpr double kNoticeable = 0.5;
  VanishRay primary = box.GetVanishRay(primarySide);
  VanishRay secondary = box.GetVanishRay(primary.GetOppositeID());
  VanishRay cross = box.GetVanishRay(VanishRay::GetCrossPrimaryID(primarySide));
  VanishRay otherCross = box.GetVanishRay(cross.GetOppositeID());
  const Point<double> end = box.GetSideEndPoint(primary.side);
  const Point<double> farCorner = box.GetSideEndPoint(secondary.side);
  // Where the secondary side would start if it came back from its far corner exactly parallel to
  // the primary one. For a primary side from (0, 0) to (100, 0) and a secondary one from (0, 100)
  // to (100, 100.3) this is (0, 100.3), which is 0.3 from the real corner and passes.
  const Point<double> straight =
      MeetingPoint({primary.origin, secondary.origin},
                   {farCorner, farCorner + primary.origin - end}, secondary.origin);
  // Negated so that a distance that is no number is turned away too.
  if (!(Distance(straight, secondary.origin) < kNoticeable)) return std::nullopt;

  primary.end = std::exchange(primary.origin, end);
  // The secondary ray ends at the computed point, not at its old corner, so the new pair has one
  // common direction.
  secondary.origin = farCorner;
  secondary.end = straight;
  primary.spoofed = secondary.spoofed = true;
  // Both primary sides have to start at the box's first corner, which has moved to the other
  // crossing side. The rays keep their course and trade numbers.
  std::swap(cross.side, otherCross.side);
  // The location can be left blank, as RememberOwnVP fills it in from the new rays.
  return RememberOwnVP(
      {box.GetAngle(), box.GetCachedVP(), {}, primary, secondary, cross, otherCross});
}

// How much the principal point tells about a root plane, each more useful than the one before.
enum Insight { kNothing, kMeasures, kMeasuresAndThirdVP };

// Callers compare the results, so the order of the enumerators matters. A box that is invalid or
// has no vanish geometry around the centre ranks lowest.
Insight GetInsight(const SurfaceBox& box, const Point<double>& centre) {
  VanishGeometry geometry;
  if (!box.IsValid() || !ComputeVanishGeometry(centre, box, geometry)) return kNothing;
  const auto [a, b] = box.GetVPs();
  bool hasThird;
  ComputeThirdVP(geometry.locations[a].location, geometry.locations[b].location, centre, hasThird);
  return hasThird ? kMeasuresAndThirdVP : kMeasures;
}

// Turns the sides from `first` to the next corner, and opposite it, about their middles until they
// are parallel.
Quad MakeSidesParallel(const Quad& quad, int first) {
  // Both sides are listed running the same way, 0 to 1 and 3 to 2 when `first` is 0; otherwise
  // their directions would cancel out below. The first pair isn't wrapped round, so `first` must
  // be less than 3.
  const std::array<std::array<int, 2>, 2> sides{
      {{first, first + 1}, {(first + 3) % 4, (first + 2) % 4}}};
  Point<double> direction;
  for (const auto& [from, to] : sides) {
    const Point<double> way = quad[to] - quad[from];
    // Unit vectors give both sides the same weight whatever their lengths, so the sum points along
    // the bisector.
    direction = direction + way * (1 / Distance(way, {}));
  }
  direction = direction * (1 / Distance(direction, {}));
  Quad result = quad;
  for (const auto& [from, to] : sides) {
    // Keeping the middle and the length shares the turn between both ends, so neither corner has
    // to make the whole move.
    const Point<double> middle = (quad[from] + quad[to]) * 0.5;
    const Point<double> half = direction * (Distance(quad[from], quad[to]) / 2);
    result[from] = middle - half;
    result[to] = middle + half;
  }
  return result;
}

// In a parallelogram the diagonals halve each other, so corners 0 and 2 add up to the same as 1
// and 3. A quarter of the difference is taken from or added to each corner, which moves all four
// equally far. For (0, 0), (100, 0), (104, 100), (0, 100) it is (1, 0), giving (-1, 0), (101, 0),
// (103, 100), (1, 100).
Quad MakeParallelogram(const Quad& quad) {
  const Point<double> aside = (quad[0] - quad[1] + quad[2] - quad[3]) * 0.25;
  return {quad[0] - aside, quad[1] + aside, quad[2] - aside, quad[3] + aside};
}

double GetFarthestMove(const Quad& from, const Quad& to) {
  double farthest = 0;
  for (int i = 0; i < 4; ++i) farthest = std::max(farthest, Distance(from[i], to[i]));
  return farthest;
}

}  // namespace

SurfaceBox MakeSurfaceBoxFromCorners(const Point<double>& c1, const Point<double>& c2,
                                     const Point<double>& c3, const Point<double>& c4) {
  // Opposite corners stay opposite through the swaps below: far faces origin, and end7 faces end1.
  // When no sides converge there are no swaps and c3 becomes the origin.
  Point<double> far = c1, end7 = c2, origin = c3, end1 = c4;
  Point<double> vp0, vp1;
  const bool hasVP0 = IntersectLines({c1, c2}, {c3, c4}, vp0);
  const bool hasVP1 = IntersectLines({c1, c4}, {c2, c3}, vp1);
  if (hasVP0) {
    // Puts far and end1 at the ends nearer to vp0. For (0, 0), (100, 10), (100, 90), (0, 100) the
    // point is (500, 50), so both swaps happen and the origin becomes (0, 100).
    if (Distance(vp0, c2) < Distance(vp0, c1)) std::swap(far, end7);
    if (Distance(vp0, c3) < Distance(vp0, c4)) std::swap(origin, end1);
  }
  if (hasVP1) {
    if (Distance(vp1, end7) > Distance(vp1, origin)) std::swap(end7, origin);
    if (Distance(vp1, far) > Distance(vp1, end1)) std::swap(far, end1);
  }
  // Worked out again from the corners in their final order. Should that fail, the earlier point
  // stays.
  if (hasVP0) IntersectLines({end7, far}, {end1, origin}, vp0);
  if (hasVP1) IntersectLines({end7, origin}, {far, end1}, vp1);

  // A parallel pair has no meeting point, so its rays end at the box's own corners and are marked
  // as spoofed.
  return {{origin, hasVP0 ? vp0 : end1, !hasVP0, kVanishPoint0, 1},
          {end7, hasVP0 ? vp0 : far, !hasVP0, kVanishPoint0, 5},
          {origin, hasVP1 ? vp1 : end7, !hasVP1, kVanishPoint1, 7},
          {end1, hasVP1 ? vp1 : far, !hasVP1, kVanishPoint1, 3}};
}

SurfaceBox RememberOwnVP(const SurfaceBox& box) {
  const EVanishPoint cached = box.GetCachedVP();
  return box.WithAngle(box.GetAngle(), cached, box.GetVPLocationCache(cached, false));
}

SurfaceBox MakeMeasurableBox(const SurfaceBox& box, const Point<double>& centre) {
  if (!box.IsValid()) return box;
  std::vector<SurfaceBox> ways{box};
  for (const NodeID side : {1, 7}) {
    // The count is taken before the loop because the list grows inside it. Side 7 is thus tried on
    // the box as given and on the one already turned along side 1, which makes four ways at most.
    for (std::size_t i = 0, count = ways.size(); i < count; ++i) {
      if (const auto turned = TurnRound(ways[i], side)) ways.push_back(*turned);
    }
  }
  // Of equally good ones the first, which has turned least.
  return *std::ranges::max_element(ways, {},
                                   [&](const SurfaceBox& way) { return GetInsight(way, centre); });
}

std::optional<SurfaceBox> MakeVisibleBox(const SurfaceBox& box, const Point<double>& centre,
                                         double farthest) {
  const auto [vp1, vp7] = box.GetVPs();
  // In order round the outline: 0 to 1 is side 1, 3 to 2 is side 5, 0 to 3 is side 7 and 1 to 2 is
  // side 3. The first candidate therefore straightens sides 1 and 5, the second 7 and 3, the third
  // both pairs.
  const Quad quad{box.GetVanishRay(1).origin, box.GetSideEndPoint(1), box.GetSideEndPoint(5),
                  box.GetSideEndPoint(7)};
  std::optional<SurfaceBox> best;
  for (const Quad& corners :
       {MakeSidesParallel(quad, 0), MakeSidesParallel(quad, 1), MakeParallelogram(quad)}) {
    const double move = GetFarthestMove(quad, corners);
    if (!(move <= farthest)) continue;
    const SurfaceBox made =
        MakeSurfaceBoxFromCorners(corners[0], corners[1], corners[2], corners[3]);
    std::array<VanishRay, 4> rays;
    for (std::size_t i = 0; i < rays.size(); ++i) {
      rays[i] = made.GetVanishRay(static_cast<NodeID>(2 * i + 1));
      // The new box names its points 0 and 1. Its sides 1 and 5 still come from the old pair 1 and
      // 5, so the old names can be put back by pair.
      rays[i].vanishPoint = rays[i].vanishPoint == kVanishPoint0 ? vp1 : vp7;
    }
    const SurfaceBox seen = MakeMeasurableBox({rays[0], rays[1], rays[2], rays[3]}, centre);
    if (GetInsight(seen, centre) != kMeasuresAndThirdVP) continue;
    // The limit shrinks to the move just accepted, so a later candidate wins when it moves the
    // corners no farther than that.
    farthest = move;
    best = seen;
  }
  return best;
}

SurfaceBox MakeRectangleSurfaceBox(const SurfaceBox& like, const XYRect& rect) {
  const std::array<Point<double>, 4> corners{{{rect.x, rect.y},
                                              {rect.Right(), rect.y},
                                              {rect.Right(), rect.Bottom()},
                                              {rect.x, rect.Bottom()}}};
  const auto [vp1, vp7] = like.GetVPs();
  const Quad& quad = like.GetQuad();
  // The corners above run clockwise on screen. A step of 3 modulo 4 walks them backwards for a
  // plane of the other orientation: with first = 2, steps 0 to 3 give corners 2, 1, 0, 3.
  const int step = IsPositiveOrientation(quad[0], quad[1], quad[3]) ? 1 : 3;
  const int first = like.GetOriginCornerIndex();
  const auto corner = [&](int steps) { return corners[(first + steps * step) % 4]; };
  return {{corner(0), corner(1), true, vp1, 1},
          {corner(3), corner(2), true, vp1, 5},
          {corner(0), corner(3), true, vp7, 7},
          {corner(1), corner(2), true, vp7, 3}};
}

bool DragRayOrigin(VanishRay& a, VanishRay& b, const VanishRay& crossing, const SurfaceBox& box,
                   const Point<double>& delta) {
  a.origin = a.origin + delta;
  // The end that isn't dragged, read from the box because a.end may be a distant vanishing point.
  const Point<double> corner = box.GetSideEndPoint(a.side);
  const bool flipped = MeetAgain(a, b, corner, box);
  if (a.spoofed) {
    const Segment across{crossing.origin, crossing.end};
    // Parallel rays must end at corners, so both are cut off at the crossing side. If a line runs
    // parallel to that side, the old end stays.
    a.end = MeetingPoint({a.origin, corner}, across, a.end);
    b.end = MeetingPoint({b.origin, b.end}, across, b.end);
  }
  return flipped;
}

bool DragRayEnd(VanishRay& a, VanishRay& b, const VanishRay& crossing, const SurfaceBox& box,
                const Point<double>& delta) {
  const Point<double> corner = box.GetSideEndPoint(a.side) + delta;
  const bool flipped = MeetAgain(a, b, corner, box);
  if (a.spoofed) {
    a.end = corner;
    // The crossing side now leaves from the dragged corner for its own vanishing point, and b has
    // to end on that new line.
    b.end = MeetingPoint({b.origin, b.end}, {corner, crossing.end}, b.end);
  }
  return flipped;
}

SurfaceBox GetPerpendicularBoxForMeasure(const Surface* surface, Point<double>& parentCorner) {
  return GetPerpendicularBoxForMeasure(RequireParent(surface)->GetBox(), surface->GetBox(),
                                       parentCorner);
}

SurfaceBox GetPerpendicularBoxForMeasure(const SurfaceBox& parent, const SurfaceBox& box,
                                         Point<double>& parentCorner) {
  constexpr double kReach = 0.9;     // of the way to the plane's vanishing point
  constexpr double kNoWay = 0.0001;  // its squared length
  const auto [parentSide, side] = FindCommonRayForMeasureBar(parent, box);
  const EVanishPoint free = GetFreeVP(box, side);
  const Point<double> parentVP = parent.GetVPLocationCache(GetFreeVP(parent, parentSide), false);
  // The remembered point, not the current one: it belongs to the direction at right angles to the
  // parent and stays put while the plane turns.
  const Point<double> vp = box.GetVPLocationCache(free, true);

  // The parent's primary side across the hinge carries the new plane.
  VanishRay base = parent.GetVanishRay(VanishRay::GetCrossPrimaryID(parentSide));
  const bool onSide1 = base.side == 1;
  parentCorner = base.origin;
  const Point<double> baseEnd = parent.GetSideEndPoint(base.side);
  const Point<double> way = vp - baseEnd;
  const bool hasWay = way.x * way.x + way.y * way.y >= kNoWay;
  // Going nine tenths of the way leaves the new side short of its vanishing point. From (100, 200)
  // towards (100, -800) it ends at (100, -700). When the corner practically coincides with the
  // point there is no direction to follow, and the picture's origin stands in.
  const Point<double> top = hasWay ? baseEnd + way * kReach : Point<double>{};
  const Point<double> topOrigin = MeetingPoint({top, parentVP}, {base.origin, vp}, vp);

  // Tells at which end the sides across the base start: at the base when it is farther from vp
  // than the top, as it is whenever there was a way to go. Side numbers, ray origins and the extra
  // 180 degrees must all follow this one choice.
  const bool upright = Distance(vp, baseEnd) > Distance(vp, top);
  base.side = upright ? base.GetAdjacentID() : base.GetOtherAdjacentID();
  const NodeID atEnd = upright ? base.GetOtherAdjacentID() : base.GetAdjacentID();
  const NodeID atOrigin = upright ? base.GetAdjacentID() : base.GetOtherAdjacentID();
  const double angle = (onSide1 ? 90 : 0) + (upright ? 180 : 0);
  return {angle,
          free,
          vp,
          {topOrigin, base.end, false, base.vanishPoint, base.GetOppositeID()},
          base,
          {upright ? base.origin : topOrigin, vp, false, free, atOrigin},
          {upright ? baseEnd : top, vp, false, free, atEnd}};
}

SurfaceBox MakeRotatedSurfaceBox(const Surface* surface, double angle,
                                 const Point<double>& centre) {
  const SurfaceBox& box = surface->GetBox();
  const NodeID side = FindCommonRayForSurfaces(RequireParent(surface), surface).second;
  const EVanishPoint free = GetFreeVP(box, side);
  const Point<double> cached = box.GetVPLocationCache(free, true);
  const SurfaceBox wanted = box.WithAngle(angle, free, cached);
  // Compared after WithAngle has taken the angle in, so both sides of the comparison are angles as
  // a box holds them.
  if (wanted.GetAngle() == box.GetAngle()) return box;

  Point<double> parentCorner;
  const SurfaceBox perpendicular = GetPerpendicularBoxForMeasure(surface, parentCorner);
  VanishRay hinge = box.GetVanishRay(side);
  const Point<double> hingeEnd = box.GetSideEndPoint(side);
  const bool primaryHinge = hinge.IsPrimary();

  // A side from the hinge to the free side, and its length across the hinge.
  const VanishRay crossing = box.GetPrimarySecondaryVanishRays(free).first;
  Point<double> atHinge = crossing.origin, atFreeSide = box.GetSideEndPoint(crossing.side);
  // A primary crossing side starts at the box's first corner, which lies on a primary hinge but
  // opposite a secondary one. After the swap atHinge is where the hinge ray starts, in both cases.
  if (!primaryHinge) std::swap(atHinge, atFreeSide);
  VanishGeometry across;
  ComputeVanishGeometry(centre, perpendicular, across);
  // Has to come before measuring and before placing the point: both use these lines, so the length
  // taken off and the length laid out share one scale.
  AnchorVanishLine(perpendicular, across.lines, parentCorner);
  double squaredLength = 0;
  for (const auto& [vanish, measure] :
       MeasureAlongVPs(perpendicular, across, atHinge, atFreeSide, 1, true)) {
    // The two measures are at right angles, so their squares add up: 3 and 4 give a length of 5.
    // The turn keeps this length.
    squaredLength += measure * measure;
  }
  const Point<double> turned = PointFromAngleAndLength(
      perpendicular, across, atHinge, wanted.GetAngle(), std::sqrt(squaredLength), 1);

  // The turned side shows where on the line of the directions across the hinge the plane's own
  // vanishes now.
  const Point<double> third = FindVPCacheForSurface(surface, box.GetThirdVP()).location;
  Point<double> vp;
  // Without a positive length, or with parallel lines, there is no new vanishing point, so the
  // plane keeps its old shape and angle.
  if (!(squaredLength > 0) || !IntersectLines({atHinge, turned}, {cached, third}, vp)) return box;
  // An unturned plane takes the remembered point itself. MeasureBoxAngle tests for exact equality
  // with it, which a computed crossing could miss by rounding.
  if (!wanted.IsTurned()) vp = cached;

  const Point<double> oldVP = box.GetVPLocationCache(free, false);
  const Point<double> crossOrigin = box.GetVanishRay(VanishRay::GetCrossPrimaryID(side)).origin;
  const bool wasNearer = Distance(oldVP, hinge.origin) < Distance(oldVP, crossOrigin);
  const bool isNearer = Distance(vp, hinge.origin) < Distance(vp, turned);
  // The turn may carry the vanishing point over to the other side of the hinge. The hinge then
  // changes between primary and secondary, so that rays still start at the corners farther from
  // where they vanish.
  if (wasNearer != isNearer) hinge.side = hinge.GetOppositeID();

  const Point<double> hingeVP = box.GetVPLocationCache(hinge.vanishPoint, false);
  const bool startsAtHinge = primaryHinge == (wasNearer == isNearer);
  // When the crossing rays start at the free side, the corner facing hingeEnd isn't known yet. It
  // lies where the free side meets the line from hingeEnd to the new vanishing point.
  const Point<double> adjacentOrigin =
      startsAtHinge ? hinge.origin : MeetingPoint({turned, hingeVP}, {hingeEnd, vp});
  const Point<double> otherOrigin = startsAtHinge ? hingeEnd : turned;
  return {wanted.GetAngle(),
          free,
          cached,
          hinge,
          {turned, hingeVP, false, hinge.vanishPoint, hinge.GetOppositeID()},
          {adjacentOrigin, vp, false, free, hinge.GetAdjacentID()},
          {otherOrigin, vp, false, free, hinge.GetOtherAdjacentID()}};
}

double MeasureBoxAngle(const SurfaceBox& parent, const SurfaceBox& box,
                       const Point<double>& centre) {
  Point<double> parentCorner;
  const SurfaceBox perpendicular = GetPerpendicularBoxForMeasure(parent, box, parentCorner);
  const NodeID side = FindCommonRayForMeasureBar(parent, box).second;
  const Point<double> atHinge = box.GetVanishRay(side).origin;
  const Point<double> atFreeSide = box.GetVanishRay(VanishRay::GetOppositeID(side)).origin;

  const EVanishPoint free = GetFreeVP(box, side);
  const Point<double> vp = box.GetVPLocationCache(free, false);
  if (vp == box.GetVPLocationCache(free, true)) {
    // The plane runs along an axis of the perpendicular one. That needs no measuring, for which the
    // scene may not be known well enough.
    const bool approaches = Distance(vp, atFreeSide) < Distance(vp, atHinge);
    // Side 1 of the perpendicular plane counts as 0 degrees and its crossing side as 90. If side 1
    // runs to the free point and the plane's free side is the nearer one to it, the result is 0 +
    // 180 = 180.
    return (perpendicular.GetVPs().first == free ? 0 : 90) + (approaches ? 180 : 0);
  }
  VanishGeometry across;
  if (!ComputeVanishGeometry(centre, perpendicular, across)) return SurfaceBox::kNoAngle;
  AnchorVanishLine(perpendicular, across.lines, parentCorner);
  return MeasureAngle(perpendicular, across, atHinge, atFreeSide);
}

SurfaceBox MakeChildOfFormerChild(const SurfaceBox& box, const SurfaceBox& formerChild,
                                  const Point<double>& centre) {
  const auto [side, childSide] = FindCommonRayForMeasureBar(box, formerChild);
  const EVanishPoint free = GetFreeVP(box, side);
  const EVanishPoint childFree = GetFreeVP(formerChild, childSide);
  const Point<double> vp = box.GetVPLocationCache(free, false);

  // Where the box's direction would vanish at a right angle to the other plane. Both lie on the
  // vanishing line of the directions across the hinge, and the station point sees the right angle.
  Point<double> rightAngleVP = vp;
  if (formerChild.IsTurned()) {
    const Segment vanishing{vp, formerChild.GetVPLocationCache(childFree, true)};
    bool footInside;
    const Point<double> station = GetStationPoint(vanishing, centre, footInside);
    const Segment toChildVP{station, formerChild.GetVPLocationCache(childFree, false)};
    if (footInside) rightAngleVP = MeetingPoint(GetPerpendicularSegment(toChildVP), vanishing, vp);
  }
  // The location has to be stored before measuring, because MeasureBoxAngle reads it back as the
  // remembered point. The second call then adds the angle.
  const SurfaceBox seen = box.WithAngle(SurfaceBox::kNoAngle, free, rightAngleVP);
  return seen.WithAngle(MeasureBoxAngle(formerChild, seen, centre), free, rightAngleVP);
}

}  // namespace Calvora

/*
 * Derives a plane's outline from four rays, one for each side, and answers questions about its
 * vanishing points and its lie on screen. Construction normalises the angle, tries to give
 * parallel sides a vanishing point, and computes the corners last, from the rays that result. Side
 * 1 runs from corner 0 to 1, side 7 from 0 to 2, side 3 from 1 to 3 and side 5 from 2 to 3, so the
 * outline goes 0, 1, 3, 2. Lookups by side or by vanishing point search the stored rays and throw
 * std::logic_error when nothing matches.
 */
#include "engine/geometry/SurfaceBox.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/geometry/Lines.h"

namespace Calvora {

namespace {

constexpr double kSpoofShift = 0.25;
// How much nearer to a side's start than to its far corner a vanishing point must lie for IsValid
// to take it as behind the start.
constexpr double kBehindOrigin = 5.0;

bool IsFinite(const Point<double>& point) {
  return std::isfinite(point.x) && std::isfinite(point.y);
}

// The positions of points sorted from top to bottom; equal ones keep their order.
template <std::size_t N>
std::array<int, N> SortedDownward(const std::array<Point<double>, N>& points) {
  std::array<int, N> order;
  for (std::size_t i = 0; i < N; ++i) order[i] = static_cast<int>(i);
  std::stable_sort(order.begin(), order.end(),
                   [&](int a, int b) { return points[a].y < points[b].y; });
  return order;
}

}  // namespace

SurfaceBox::SurfaceBox(const VanishRay& r1, const VanishRay& r2, const VanishRay& r3,
                       const VanishRay& r4)
    : SurfaceBox(kNoAngle, r1.vanishPoint, r1.end, r1, r2, r3, r4) {}

SurfaceBox::SurfaceBox(double angle, EVanishPoint cachedVP, const Point<double>& cachedVPLocation,
                       const VanishRay& r1, const VanishRay& r2, const VanishRay& r3,
                       const VanishRay& r4)
    : cachedVPLocation_(cachedVPLocation), cachedVP_(cachedVP) {
  SetAngle(angle);
  SetRays({r1, r2, r3, r4});
}

SurfaceBox SurfaceBox::WithAngle(double angle, EVanishPoint cachedVP,
                                 const Point<double>& cachedVPLocation) const {
  // The copy keeps rays and corners, which do not depend on the angle, so SetRays need not run
  // again.
  SurfaceBox box = *this;
  box.SetAngle(angle);
  box.cachedVP_ = cachedVP;
  box.cachedVPLocation_ = cachedVPLocation;
  return box;
}

void SurfaceBox::SetAngle(double angle) {
  // The marker is tested before the value goes to WholeTurnOfPlanes, so it is kept as it is. NaN
  // and infinity become "no angle" too.
  angle_ = angle == kNoAngle || !std::isfinite(angle) ? kNoAngle : WholeTurnOfPlanes(angle);
}

void SurfaceBox::SetRays(const std::array<VanishRay, 4>& rays) {
  rays_ = rays;
  VanishRayPair a = GetPrimarySecondaryVanishRays(rays[0].vanishPoint);
  // When all rays run to one vanishing point this lookup throws, and no box is made.
  VanishRayPair b = GetOppositePrimarySecondaryVanishRays(rays[0].vanishPoint);
  // Both calls change copies only. GetSideEndPoint reads rays_ inside them, so each pair is
  // measured against the original corners whatever the other call did.
  const bool resolvedA = ResolveSpoofed(a, b.first);
  const bool resolvedB = ResolveSpoofed(b, a.first);
  if (resolvedA || resolvedB) rays_ = {a.first, a.second, b.first, b.second};
  // Must come last, or a start that was moved above would be missing from the outline.
  corners_ = ComputeQuad();
}

// Gives a parallel pair of sides a vanishing point, by moving the secondary side's start outward
// along the primary side that crosses it. False when the pair has one or stays parallel.
bool SurfaceBox::ResolveSpoofed(VanishRayPair& pair, const VanishRay& crossPrimary) const {
  auto& [primary, secondary] = pair;
  if (!primary.spoofed) return false;
  const Point<double> corner = crossPrimary.origin;
  const Point<double> end = GetSideEndPoint(crossPrimary.side);
  const double length = Distance(end, corner);
  // The new start lies 0.25 beyond the far corner: with the crossing side from (0, 0) to (10, 0)
  // it is (10.25, 0). If the secondary side ends at (10, 100) and the primary one lies on x = 0,
  // the two now meet at (0, 4100). A crossing side without length has no direction, so its end is
  // taken unshifted.
  secondary.origin = length > 0 ? corner - (corner - end) * ((length + kSpoofShift) / length) : end;

  Point<double> meeting;
  if (!IntersectLines({primary.origin, primary.end}, {secondary.origin, secondary.end}, meeting)) {
    return false;
  }
  primary.end = secondary.end = meeting;
  primary.spoofed = secondary.spoofed = false;
  return true;
}

bool SurfaceBox::IsWellFormed() const {
  std::array<const VanishRay*, 8> bySide{};
  for (const VanishRay& ray : rays_) {
    const bool isSide = ray.side == 1 || ray.side == 3 || ray.side == 5 || ray.side == 7;
    // The side number is checked first because it is the index into bySide, which has eight
    // places.
    if (!isSide || bySide[ray.side]) return false;
    if (ray.vanishPoint < kVanishPoint0 || ray.vanishPoint > kVanishPoint2) return false;
    bySide[ray.side] = &ray;
  }
  // Four rays with four different sides have filled all four places, so none of these pointers is
  // null.
  return bySide[1]->vanishPoint == bySide[5]->vanishPoint &&
         bySide[3]->vanishPoint == bySide[7]->vanishPoint &&
         bySide[1]->vanishPoint != bySide[3]->vanishPoint;
}

bool SurfaceBox::IsValid() const {
  // Has to come first: the test below looks up neighbouring sides, which throws when one is
  // missing.
  if (!IsWellFormed()) return false;
  return std::all_of(rays_.begin(), rays_.end(), [this](const VanishRay& ray) {
    const Point<double> corner = GetSideEndPoint(ray.side);
    const double toVP = Distance(ray.end, ray.origin);
    const double cornerToVP = Distance(ray.end, corner);
    const double toCorner = Distance(corner, ray.origin);
    if (!std::isfinite(toVP) || !std::isfinite(cornerToVP) || !IsFinite(ray.origin)) return false;
    // A side that is still spoofed has its own corner as its end. Both distances are then equal,
    // and the shape is refused.
    if (!(toCorner < toVP)) return false;
    // The vanishing point must not lie behind the start. With the start at 0, the corner at 100
    // and the point at -200 on one line, toVP is 200 and cornerToVP 300, so the side is refused.
    return !(std::abs(toVP - cornerToVP) >= kBehindOrigin && toVP < cornerToVP);
  });
}

bool SurfaceBox::IsUpright(EVanishPoint hingeVP) const {
  // If side 1 runs to the hinge's vanishing point, 0 and 180 are upright, otherwise 90 and 270.
  // The comparison is exact, and kNoAngle matches neither.
  const double rightAngle = GetVPs().first == hingeVP ? 0 : 90;
  return angle_ == rightAngle || angle_ == rightAngle + 180;
}

bool SurfaceBox::IsTurned() const {
  // The remembered vanishing point is the one that the hinge does not run to, so the other one of
  // the set is the hinge's.
  return angle_ != kNoAngle && !IsUpright(GetOtherVPInSet(GetVPSet(), cachedVP_));
}

VanishRay SurfaceBox::GetVanishRay(NodeID side) const {
  for (const VanishRay& ray : rays_) {
    if (ray.side == side) return ray;
  }
  throw std::logic_error("Ray is badly formed.");
}

Point<double> SurfaceBox::GetSideEndPoint(NodeID side) const {
  const VanishRay ray = GetVanishRay(side);
  // The end of a spoofed ray is the corner itself, not a vanishing point.
  if (ray.spoofed) return ray.end;
  switch (side) {
    case 1:
      return GetVanishRay(3).origin;
    case 7:
      return GetVanishRay(5).origin;
    default: {
      // No ray starts at corner 3, so it is found where sides 3 and 5 cross. Other side numbers
      // have already thrown in GetVanishRay.
      const VanishRay other = GetVanishRay(side == 3 ? 5 : 3);
      return MeetingPoint({ray.origin, ray.end}, {other.origin, other.end});
    }
  }
}

Quad SurfaceBox::ComputeQuad() const {
  return {{GetVanishRay(1).origin, GetSideEndPoint(1), GetSideEndPoint(7), GetSideEndPoint(3)}};
}

int SurfaceBox::CountRealVPs() const {
  return (GetVanishRay(1).spoofed ? 0 : 1) + (GetVanishRay(7).spoofed ? 0 : 1);
}

std::pair<EVanishPoint, EVanishPoint> SurfaceBox::GetVPs() const {
  return {GetVanishRay(1).vanishPoint, GetVanishRay(7).vanishPoint};
}

VPSet SurfaceBox::GetVPSet() const {
  const auto [a, b] = GetVPs();
  return {a, b};
}

bool SurfaceBox::HasVP(EVanishPoint vanish) const {
  const auto [a, b] = GetVPs();
  return a == vanish || b == vanish;
}

EVanishPoint SurfaceBox::GetThirdVP() const { return Calvora::GetThirdVP(GetVPSet()); }

LineID SurfaceBox::GetVanishLineID() const {
  const auto [a, b] = GetVPs();
  return PointsToLine(a, b);
}

VanishRayPair SurfaceBox::PairOf(const VanishRay& ray) const {
  const VanishRay opposite = GetVanishRay(ray.GetOppositeID());
  return opposite.IsPrimary() ? VanishRayPair{opposite, ray} : VanishRayPair{ray, opposite};
}

VanishRayPair SurfaceBox::GetPrimarySecondaryVanishRays(EVanishPoint vanish) const {
  for (const VanishRay& ray : rays_) {
    if (ray.vanishPoint == vanish) return PairOf(ray);
  }
  throw std::logic_error(
      "This surface has no vanish rays the requested vanish point. "
      "(GetPrimarySecondaryVanishRays)");
}

VanishRayPair SurfaceBox::GetOppositePrimarySecondaryVanishRays(EVanishPoint vanish) const {
  for (const VanishRay& ray : rays_) {
    if (ray.vanishPoint != vanish) return PairOf(ray);
  }
  throw std::logic_error(
      "This surface has no vanish rays to the requested vanish point. "
      "(GetOppositePrimarySecondaryVanishRays)");
}

VanishRay SurfaceBox::GetVanishRayForVP(int secondary, EVanishPoint vanish) const {
  const VanishRayPair pair = GetPrimarySecondaryVanishRays(vanish);
  return secondary ? pair.second : pair.first;
}

bool SurfaceBox::VanishPointIsSpoofed(EVanishPoint vanish) const {
  for (const VanishRay& ray : rays_) {
    if (ray.vanishPoint == vanish) return ray.spoofed;
  }
  throw std::logic_error(
      "This surface has no vanish rays to the requested vanish point. (VanishPointIsSpoofed)");
}

Point<double> SurfaceBox::GetVPLocationCache(EVanishPoint vanish, bool useCache) const {
  const auto runsToVP = [vanish](const VanishRay& ray) { return ray.vanishPoint == vanish; };
  const auto first = std::find_if(rays_.begin(), rays_.end(), runsToVP);
  if (first == rays_.end()) {
    throw std::logic_error("Invalid location request. (GetVPLocationCache)");
  }
  const auto second = std::find_if(first + 1, rays_.end(), runsToVP);
  // Both rays are looked for before the cache is considered, so a vanishing point with fewer than
  // two sides throws even when its location is remembered.
  if (second == rays_.end()) throw std::logic_error("Invalid location request.");
  return useCache && vanish == cachedVP_ ? cachedVPLocation_ : second->end;
}

Quad SurfaceBox::GetCentreQuad(const Point<double>& vp1, const Point<double>& vp2) const {
  constexpr double kReach = 5;
  const Quad& q = corners_;
  const Point<double> centre = MeetingPoint({q[0], q[3]}, {q[1], q[2]});
  const auto step = [&](const Point<double>& vp) {
    // A step of length 5 towards the vanishing point, however far away that is.
    return (vp - centre) * (kReach / Distance(vp, centre));
  };
  const Point<double> step1 = step(vp1), step2 = step(vp2);
  // Lines through a point beside the centre, on the far or the near side of the other direction's
  // vanishing point.
  const Segment far1{centre - step2, vp1}, near1{centre + step2, vp1};
  const Segment far2{centre - step1, vp2}, near2{centre + step1, vp2};

  // The corners number the outline clockwise on screen, whichever way the plane's own turns.
  const bool clockwise = IsPositiveOrientation(q[0], q[1], q[3]);
  // Corner 0 lies away from both vanishing points and corner 3 towards both. With the centre at
  // (0, 0), vp1 far to the right and vp2 far below, the clockwise case gives about (-5, -5), (5,
  // -5), (-5, 5) and (5, 5). The other case exchanges corners 1 and 2.
  return {{MeetingPoint(far1, far2, q[0]),
           clockwise ? MeetingPoint(far1, near2, q[1]) : MeetingPoint(near1, far2, q[1]),
           clockwise ? MeetingPoint(near1, far2, q[2]) : MeetingPoint(far1, near2, q[2]),
           MeetingPoint(near1, near2, q[3])}};
}

int SurfaceBox::GetOriginCornerIndex() const {
  const auto [a, b] = GetVPs();
  const Quad k = GetCentreQuad(GetVPLocationCache(std::min(a, b), false),
                               GetVPLocationCache(std::max(a, b), false));
  const Point<double> middle = MeetingPoint({k[0], k[3]}, {k[1], k[2]});
  const std::array<Point<double>, 5> points{k[0], k[1], k[2], k[3], middle};
  const std::array<int, 5> order = SortedDownward(points);
  const auto positionOf = [&](int point) {
    return static_cast<int>(std::find(order.begin(), order.end(), point) - order.begin());
  };
  const auto isLeftOf = [&](int position) { return k[0].x <= points[order[position]].x; };

  // How many places corner 0 stands before the middle in the order from top to bottom; negative
  // when it is below.
  const int aboveMiddle = positionOf(4) - positionOf(0);
  // Corner 0 is compared with the other corner of the upper half. In the order 1, 0, middle, 2, 3
  // the difference is 1, so the rival is at position 0, which is corner 1. The lower half below
  // works the same way with positions 3 and 4.
  if (aboveMiddle > 0) return isLeftOf(aboveMiddle == 1 ? 0 : 1) ? 0 : 1;
  return isLeftOf(aboveMiddle == -1 ? 4 : 3) ? 3 : 2;
}

int SurfaceBox::GetTopLeftCornerIndex() const {
  // Turns a corner number into its place along the outline 0, 1, 3, 2: corner 2 comes last and
  // gives 3.
  constexpr std::array<int, 4> kClockwiseIndex{0, 1, 3, 2};
  const auto [a, b] = GetVPs();
  const Quad k = GetCentreQuad(GetVPLocationCache(a, false), GetVPLocationCache(b, false));
  const std::array<int, 4> order = SortedDownward(k.corners);
  // The left one of the two highest corners. At equal x the higher one wins.
  return kClockwiseIndex[k[order[0]].x <= k[order[1]].x ? order[0] : order[1]];
}

void SurfaceBox::MatchQuadOrientation(Quad& quad, const SurfaceBox& other) const {
  if (GetVPSet() == other.GetVPSet()) return;
  const Quad q = quad;
  EVanishPoint common{};
  const bool joined = FindCommonVP(*this, other, common);
  const std::pair<LineID, LineID> lines{GetVanishLineID(), other.GetVanishLineID()};
  const bool backward =
      joined && (lines == std::pair{0, 2} || lines == std::pair{1, 0} || lines == std::pair{2, 1});
  // A quarter turn of the labels along the outline, one place back or one place forward.
  quad = backward ? Quad{{q[2], q[0], q[3], q[1]}} : Quad{{q[1], q[3], q[0], q[2]}};
  if (!joined) return;

  const Quad& a = corners_;
  const Quad& b = other.corners_;
  if (IsPositiveOrientation(a[0], a[1], a[3]) == IsPositiveOrientation(b[0], b[1], b[3])) return;
  const bool alongSide1 = GetVPs().first == common;
  // The two planes number their corners in opposite senses, so the labels are mirrored as well.
  // The swap goes along the direction of the shared vanishing point: 0 with 1 and 2 with 3 if side
  // 1 runs there, otherwise 0 with 2 and 1 with 3.
  std::swap(quad[0], quad[alongSide1 ? 1 : 2]);
  std::swap(quad[alongSide1 ? 2 : 1], quad[3]);
}

bool SurfaceBox::IsDifferentFrom(const SurfaceBox& other) const {
  if (angle_ != other.angle_) return true;
  // Rays are compared side by side, so their stored order does not matter. The remembered
  // vanishing point is not compared: boxes that differ only in it count as equal.
  for (const NodeID side : {1, 7, 5, 3}) {
    if (GetVanishRay(side) != other.GetVanishRay(side)) return true;
  }
  return false;
}

bool FindCommonVP(const SurfaceBox& a, const SurfaceBox& b, EVanishPoint& vanish) {
  const auto [a1, a7] = a.GetVPs();
  const bool has1 = b.HasVP(a1), has7 = b.HasVP(a7);
  // Equal flags mean none or both are shared; vanish is then left as it was.
  if (has1 == has7) return false;
  vanish = has1 ? a1 : a7;
  return true;
}

}  // namespace Calvora

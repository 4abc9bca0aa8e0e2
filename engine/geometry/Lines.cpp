/*
 * Plane geometry on lines given by two points, plus the rounding of angles. IntersectLines does
 * the real work and decides what is parallel; the functions that stretch, project or measure build
 * on it and rely on its leaving the result untouched when it fails.
 */
#include "engine/geometry/Lines.h"

#include <cmath>
#include <limits>

namespace Calvora {

namespace {

constexpr double kParallel = 1e-4;

}  // namespace

double WholeTurn(double degrees) {
  const double turn = std::fmod(degrees, 360);
  // fmod keeps the sign of its input, so -30 becomes 330. Zero becomes 360 here and is brought
  // back to 0 below.
  const double positive = turn > 0 ? turn : turn + 360;
  return positive == 360 ? 0 : positive;  // none, or the sum has been rounded up
}

double WholeTurnOfPlanes(double degrees) {
  constexpr double kNoticeable = 0.005;  // angles are shown to a hundredth
  const double right = std::round(degrees / 90) * 90;
  // 89.996 becomes 90, and 359.997 becomes 360 and then 0.
  return WholeTurn(std::abs(degrees - right) < kNoticeable ? right : degrees);
}

double Distance(const Point<double>& a, const Point<double>& b) {
  const Point<double> d = b - a;
  return std::sqrt(d.x * d.x + d.y * d.y);
}

bool IsSamePoint(const Point<double>& a, const Point<double>& b) {
  constexpr double kEpsilon = std::numeric_limits<double>::epsilon();
  return !(std::abs(a.x - b.x) > kEpsilon) && !(std::abs(a.y - b.y) > kEpsilon);
}

bool IntersectLines(const Segment& a, const Segment& b, Point<double>& result) {
  const Point<double> da = a.second - a.first;
  const Point<double> db = b.second - b.first;
  const double det = db.y * da.x - da.y * db.x;
  // The negated test also catches a determinant that is no number.
  if (!(std::abs(det) >= kParallel)) return false;
  // The share of a's length at which the lines meet; below 0 or above 1 it lies outside the
  // segment. For (0, 0)-(10, 0) and (4, -2)-(4, 2) the determinant is 40 and t is 0.4, giving (4,
  // 0).
  const double t = ((a.first.y - b.first.y) * db.x - db.y * (a.first.x - b.first.x)) / det;
  result = a.first + da * t;
  return true;
}

Point<double> MeetingPoint(const Segment& a, const Segment& b, const Point<double>& fallback) {
  Point<double> result = fallback;
  IntersectLines(a, b, result);
  return result;
}

Segment GetPerpendicularSegment(const Segment& segment) {
  const Point<double> d = segment.second - segment.first;
  return {segment.first, segment.first + Point<double>{d.y, -d.x}};
}

Segment GetPerpendicularThrough(const Point<double>& point, const Segment& segment) {
  return {point, point + (GetPerpendicularSegment(segment).second - segment.first)};
}

bool IsPositiveOrientation(const Point<double>& a, const Point<double>& b, const Point<double>& c) {
  return (c.y - a.y) * (b.x - a.x) - (b.y - a.y) * (c.x - a.x) > 0;
}

bool IntersectLineWithLines(Segment& segment, const Segment& from, const Segment& to) {
  // Both ends are found from the original segment before it is replaced, so a failure at the
  // second leaves nothing half changed.
  Segment stretched;
  if (!IntersectLines(segment, from, stretched.first) ||
      !IntersectLines(segment, to, stretched.second)) {
    return false;
  }
  segment = stretched;
  return true;
}

Segment ProjectSegmentOntoLine(const Segment& line, const Point<double>& centre,
                               const Segment& segment) {
  return {MeetingPoint(line, {centre, segment.first}),
          MeetingPoint(line, {centre, segment.second})};
}

double DistanceBetweenLines(const Segment& a, const Segment& b) {
  Segment perpendicular = GetPerpendicularSegment(a);
  // When this fails the perpendicular keeps the length of a, which then becomes the distance. For
  // (0, 0)-(10, 0) and (0, 3)-(10, 3) it is stretched to run from (0, 0) to (0, 3), giving 3.
  IntersectLineWithLines(perpendicular, a, b);
  return Distance(perpendicular.first, perpendicular.second);
}

}  // namespace Calvora

/*
 * Turns image points on a perspective plane into true lengths, angles and scene positions, and
 * turns lengths and angles back into image points. ComputeVanishGeometry must fill the geometry
 * first; AnchorVanishLine may then shift the measure line, which changes the unit of all later
 * measures. MeasureAlongVPs and PointFromVPMeasures are the two opposite directions, and the angle
 * and scene functions are built on them. Both need the same geometry and scale for a round trip to
 * end where it began.
 */
#include "engine/geometry/VanishGeometry.h"

#include <cmath>
#include <limits>
#include <numbers>
#include <tuple>
#include <utility>

#include "engine/geometry/Lines.h"

namespace Calvora {

namespace {

using std::numbers::pi;

// The principal point's foot on the vanishing line, (0, 0) for a line without a direction.
Point<double> GetFoot(const Segment& vanishing, const Point<double>& centre) {
  return MeetingPoint(GetPerpendicularThrough(centre, vanishing), vanishing);
}

// The plane's two vanishing points and its measure line, ready for use.
struct Frame {
  // The geometry must have been computed for this same box, since the entries of other vanishing
  // points and lines are left at their defaults. The values are copies, so a later move of the
  // measure line does not reach a Frame.
  Frame(const SurfaceBox& box, const VanishGeometry& geometry) {
    std::tie(a, b) = box.GetVPs();
    line = PointsToLine(a, b);
    locationA = geometry.locations[a].location;
    locationB = geometry.locations[b].location;
    measureLine = geometry.lines[line];
    measurePointA = GetMeasurePointForVP(line, geometry.points[line].measurePoints, a);
    measurePointB = GetMeasurePointForVP(line, geometry.points[line].measurePoints, b);
  }

  EVanishPoint a, b;
  LineID line;
  Point<double> locationA, locationB;
  Segment measureLine;
  Point<double> measurePointA, measurePointB;
};

// How far two points on a line toward a vanishing point lie apart in truth.
double MeasureToward(const Point<double>& vanishing, const Point<double>& measurePoint,
                     const Segment& measureLine, const Segment& way, bool isSigned) {
  // Both ends are cast from the measure point onto the measure line, where equal true lengths are
  // equally long; the distance between the casts is the result.
  const Segment cast = ProjectSegmentOntoLine(measureLine, measurePoint, way);
  const double length = Distance(cast.first, cast.second);
  // A way that starts 300 pixels from the vanishing point and ends 200 from it approaches, so its
  // signed length is negative.
  const bool approaches = Distance(vanishing, way.first) > Distance(vanishing, way.second);
  return isSigned && approaches ? -length : length;
}

// Moves a point on the plane's axis toward a vanishing point by a true length. away is the
// direction of the measure line that leads from that vanishing point to the other.
Point<double> MoveAlongAxis(const Segment& axis, const Point<double>& measurePoint,
                            const Point<double>& lineStart, const Point<double>& away,
                            const Point<double>& point, double length) {
  // Lengths can be added only on the measure line, so the point is cast there, shifted and cast
  // back onto the axis. With away (3, 4) and length 10 the shift is (6, 8).
  const Point<double> cast = MeetingPoint({lineStart, lineStart + away}, {measurePoint, point});
  const Point<double> moved = cast + away * (length / std::sqrt(away.x * away.x + away.y * away.y));
  return MeetingPoint({measurePoint, moved}, axis);
}

}  // namespace

Point<double> GetStationPoint(const Segment& vanishing, const Point<double>& centre,
                              bool& footInside) {
  const auto& [a, b] = vanishing;
  const double radius = Distance(a, b) / 2;
  const Point<double> foot = GetFoot(vanishing, centre);
  const double offset = Distance(foot, (a + b) * 0.5);
  // The zero radius is ruled out here because the step below divides by it. A foot beyond either
  // vanishing point would put a negative number under the root.
  footInside = radius > 0 && radius >= offset;
  if (!footInside) {
    constexpr double kNone = std::numeric_limits<double>::quiet_NaN();
    return {kNone, kNone};
  }
  // The direction comes from the line itself, so that a principal point on the line has one too.
  Point<double> across = (GetPerpendicularSegment(vanishing).second - a) * (0.5 / radius);
  const Point<double> toFoot = foot - centre;
  // A negative product means that across points back to the principal point's side. For a
  // principal point on the line the product is 0 and the direction is kept.
  if (toFoot.x * across.x + toFoot.y * across.y < 0) across = across * -1;
  // By Thales the right angle at the station point puts it on the circle over a and b. With a (0,
  // 0), b (100, 0) and foot (36, 0), radius 50 and offset 14 leave a height of 48.
  return foot + across * std::sqrt(radius * radius - offset * offset);
}

Segment GetMeasurePoints(const Segment& vanishing, const Point<double>& centre, bool& footInside) {
  const auto& [a, b] = vanishing;
  const Point<double> station = GetStationPoint(vanishing, centre, footInside);
  const double length = Distance(a, b);
  // In that example the station point is 80 from b and 60 from a, so the pair is (20, 0) for b and
  // (60, 0) for a. Without a foot inside, the coordinates are not numbers.
  return {b + (a - b) * (Distance(station, b) / length),
          a + (b - a) * (Distance(station, a) / length)};
}

double GetViewAngle(const Segment& vanishing, const Point<double>& centre,
                    const Point<double>& point, bool& footInside) {
  const Point<double> station = GetStationPoint(vanishing, centre, footInside);
  const Point<double> foot = GetFoot(vanishing, centre);
  // The right angle lies at the foot, which holds only for a point on the vanishing line. The
  // result has no sign: it does not tell on which side of the foot the point lies.
  return std::atan(Distance(point, foot) / Distance(foot, station)) * 180 / pi;
}

Segment GetVanishLineSegment(const VPLocationMap& locations, LineID line) {
  if (line < 0 || line > 2) return {};
  return {locations[line].location, locations[(line + 1) % 3].location};
}

bool ComputeVanishGeometry(const Point<double>& centre, const SurfaceBox& box,
                           VanishGeometry& geometry) {
  // Clears what an earlier plane left, so that no entry of another line survives.
  geometry = {};
  const auto [a, b] = box.GetVPs();
  for (const EVanishPoint vanish : {a, b}) {
    geometry.locations[vanish] = {true, box.GetVPLocationCache(vanish, false)};
  }
  const LineID line = PointsToLine(a, b);
  const Segment vanishing = GetVanishLineSegment(geometry.locations, line);
  MeasureRecord& record = geometry.points[line];
  record.measurePoints = GetMeasurePoints(vanishing, centre, record.footInside);
  // Any line parallel to the vanishing line would serve; where it lies sets only the scale. It
  // must keep the direction from start to end, which PointFromVPMeasures relies on.
  geometry.lines[line] = {centre, centre + (vanishing.second - vanishing.first)};
  return record.footInside;
}

void AnchorVanishLine(const SurfaceBox& box, MeasureLineMap& lines, const Point<double>& point) {
  Segment& line = lines[box.GetVanishLineID()];
  // Both ends move by the same offset: (0, 0) to (10, 0) anchored at (5, 5) becomes (5, 5) to (15,
  // 5).
  line = {point, line.second + (point - line.first)};
}

VPMeasures MeasureAlongVPs(const SurfaceBox& box, const VanishGeometry& geometry,
                           const Point<double>& from, const Point<double>& to, double scale,
                           bool isSigned) {
  const Frame frame(box, geometry);
  // The way is split into a leg toward a and a leg toward b. They meet where the line from the
  // start to a crosses the line from the end to b.
  const Point<double> turn = MeetingPoint({from, frame.locationA}, {to, frame.locationB});
  return {{frame.a, MeasureToward(frame.locationA, frame.measurePointA, frame.measureLine,
                                  {from, turn}, isSigned) /
                        scale},
          {frame.b, MeasureToward(frame.locationB, frame.measurePointB, frame.measureLine,
                                  {turn, to}, isSigned) /
                        scale}};
}

Point<double> PointFromVPMeasures(const SurfaceBox& box, const VanishGeometry& geometry,
                                  const Point<double>& start, const VPMeasures& measures,
                                  double scale) {
  const Frame frame(box, geometry);
  const auto lengthOf = [&](EVanishPoint vanish) {
    const auto found = measures.find(vanish);
    return found == measures.end() ? 0 : found->second * scale;
  };
  const Point<double> corner = box.GetQuad()[0];
  const Segment axisA{corner, frame.locationA}, axisB{corner, frame.locationB};
  // The start is split into one point on each axis through corner 0, by lines toward the other
  // vanishing point. Each is moved alone, and the last step crosses the same kind of lines to join
  // them.
  const Point<double> startOnA = MeetingPoint(axisA, {start, frame.locationB});
  const Point<double> startOnB = MeetingPoint(axisB, {start, frame.locationA});

  const auto& [lineStart, lineEnd] = frame.measureLine;
  Point<double> fromAToB = lineEnd - lineStart;
  // The measure line runs from the vanishing point whose number is the line's. For a 0 and b 2 the
  // line is 2 and runs from b to a, so it is turned round.
  if (frame.a != frame.line) fromAToB = fromAToB * -1;
  const Point<double> endOnA =
      MoveAlongAxis(axisA, frame.measurePointA, lineStart, fromAToB, startOnA, lengthOf(frame.a));
  const Point<double> endOnB = MoveAlongAxis(axisB, frame.measurePointB, lineStart, fromAToB * -1,
                                             startOnB, lengthOf(frame.b));
  return MeetingPoint({endOnA, frame.locationB}, {endOnB, frame.locationA});
}

double MeasureAngle(const SurfaceBox& box, const VanishGeometry& geometry,
                    const Point<double>& from, const Point<double>& to) {
  const VPMeasures measures = MeasureAlongVPs(box, geometry, from, to, 1, true);
  const auto [a, b] = box.GetVPs();
  // The two signed measures serve as x and y of a flat drawing of the plane. Only their ratio
  // counts, so a scale of 1 will do, and fmod turns 360 into 0.
  return std::fmod(GetLineAngle(from, from + Point<double>{measures.at(a), measures.at(b)}), 360);
}

Point<double> PointFromAngleAndLength(const SurfaceBox& box, const VanishGeometry& geometry,
                                      const Point<double>& start, double angle, double length,
                                      double scale) {
  const double radians = pi * angle / 180;
  double alongA = std::abs(std::cos(radians) * length);
  double alongB = std::abs(std::sin(radians) * length);
  const bool mostlyB = (angle >= 45 && angle <= 135) || (angle >= 225 && angle <= 315);
  // Sine and cosine already fit the sector, except for rounding at the diagonals, where the swap
  // makes the sizes agree with it. This and the sign tests rely on an angle in [0, 360]: 120
  // degrees and length 10 give -5 along a and about 8.66 along b.
  if (mostlyB != (alongB > alongA)) std::swap(alongA, alongB);
  if (angle >= 90 && angle <= 270) alongA = -alongA;
  if (!(angle >= 0 && angle <= 180)) alongB = -alongB;
  const auto [a, b] = box.GetVPs();
  return PointFromVPMeasures(box, geometry, start, {{a, alongA}, {b, alongB}}, scale);
}

void GetOtherVPAndDir(const VanishRay& r0, const VanishRay& r1, EVanishPoint& other, bool& dir) {
  constexpr double kBehind = 100;
  const LineID line = PointsToLine(r0.vanishPoint, r1.vanishPoint);
  other = GetThirdVP({r0.vanishPoint, r1.vanishPoint});
  const auto behind = [](const VanishRay& ray) {
    return ray.origin - (ray.end - ray.origin) * (kBehind / Distance(ray.end, ray.origin));
  };
  // Sorting the rays by the line's start makes dir independent of the order in which the caller
  // passes them.
  const bool r0First = r0.vanishPoint == line;
  const VanishRay& first = r0First ? r0 : r1;
  const VanishRay& second = r0First ? r1 : r0;
  dir = !IsPositiveOrientation(first.origin, behind(first), behind(second));
}

XYZPoint XYZFromImagePoint(const SurfaceBox& box, const PlaneCorners& corners,
                           const VanishGeometry& geometry, const Point<double>& point,
                           double measureScale, double sceneScale) {
  const VPMeasures measures =
      MeasureAlongVPs(box, geometry, box.GetQuad()[0], point, measureScale, true);
  XYZPoint result = corners[0];
  // Away from a vanishing point is away from the far end of the side that runs to it.
  for (const auto& [vanish, measure] : measures) {
    const NodeID side = box.GetPrimarySecondaryVanishRays(vanish).first.side;
    const XYZPoint away = corners[0] - XYZPoint::GetByEndRay(corners, side);
    // Dividing by the side's length leaves only its direction. A measure of -20 at sceneScale 2
    // moves 40 units toward the side's far end.
    result = result + away * (sceneScale * measure / away.GetLength());
  }
  return result;
}

}  // namespace Calvora

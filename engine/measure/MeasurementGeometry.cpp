/*
 * Reads lengths and angles of measurements on their plane, and works out where a view shows them
 * and what the mouse hits. FindProjection is the gate: the functions that take a
 * SurfaceProjectionData rely on a valid one from it. Hit tests and labels use the coordinates of
 * the view, while the angle marker and the redraw area are in the picture, so the zoom has to
 * convert their sizes on screen.
 */
#include "engine/measure/MeasurementGeometry.h"

#include <algorithm>
#include <cmath>

#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

const SurfaceProjectionData* FindProjection(const Surface* surface) {
  // A plane that is about to die has left its network. Data made for it now would outlive it.
  const std::shared_ptr<SurfaceRelations> network = surface->GetRelations();
  const std::vector<Surface*> planes = network->GetSurfaces(false);
  if (std::ranges::find(planes, surface) == planes.end()) return nullptr;
  const SurfaceProjectionData& projection =
      network->GetRelationsProjectionData().GetProjectionData(surface);
  return projection.valid ? &projection : nullptr;
}

double GetMeasuredLength(const SurfaceProjectionData& projection, const Segment& ends) {
  double squares = 0;
  for (const auto& [vanish, measure] : projection.MeasureAlongVPs(
           ends.first, ends.second, SurfaceProjectionData::kMeasurementUnits, false)) {
    // The two directions count as perpendicular: measures of 3 and 4 give 5.
    squares += measure * measure;
  }
  return std::sqrt(squares);
}

void RemapMeasuresToSurface(const Surface* from, const Surface* to, VPMeasures& measures) {
  EVanishPoint shared;
  if (!FindCommonVP(from->GetBox(), to->GetBox(), shared)) return;
  // The measure along the shared direction stays. The other goes to the target's other direction
  // with its sign turned: shared 5 and across 3 become 5 and -3. extract drops the old key, which
  // the target plane may not have.
  const auto across = measures.extract(GetOtherVPInSet(from->GetBox().GetVPSet(), shared));
  if (across) measures[GetOtherVPInSet(to->GetBox().GetVPSet(), shared)] = -across.mapped();
}

Segment MeasurementGeometry::GetEnds() const {
  Segment ends;
  TransformSegment(measurement.GetEnds(), ends, imageToView);
  return ends;
}

std::array<MeasurementHandle, 2> GetMeasurementHandles(const MeasurementGeometry& geometry) {
  const auto [end0, end1] = geometry.GetEnds();
  return {{{0, GetHandleBox(end0)}, {1, GetHandleBox(end1)}}};
}

int HitTestMeasurementEnds(const MeasurementGeometry& geometry, const Point<double>& point,
                           double zoom) {
  for (const auto& [id, box] : GetMeasurementHandles(geometry)) {
    if (IsOnHandle(box, point, zoom)) return id;
  }
  return kNoEnd;
}

bool HitTestMeasurementLine(const MeasurementGeometry& geometry, const Point<double>& point) {
  constexpr double kReach = 4;
  const Segment ends = geometry.GetEnds();
  const Point<double> foot = MeetingPoint(GetPerpendicularThrough(point, ends), ends, ends.first);
  // The foot must be within reach and between the ends: on a line from (0, 0) to (100, 0) the
  // point (103, 0) fails, as its foot is 53 from the middle and half the length is 50.
  return Distance(foot, point) < kReach &&
         Distance(foot, (ends.first + ends.second) * 0.5) <= Distance(ends.first, ends.second) / 2;
}

AngleMarker ComputeAngleMarker(const Surface* surface, const Segment& ends,
                               const SurfaceProjectionData& projection, double zoom) {
  constexpr double kRadius = 25;  // in pixels of the view, where the plane's units are taken
  constexpr int kUnits = SurfaceProjectionData::kGridUnits;
  const double radius = kRadius / zoom / surface->GetRelations()->GetGridSize();
  const VPMeasures way = projection.MeasureAlongVPs(ends.first, ends.second, kUnits, true);
  const auto reach = [&](EVanishPoint vanish) {
    // Each arm points to the side where the second end lies, so the marker spans the measurement's
    // own quarter.
    const double length = way.at(vanish) > 0 ? radius : -radius;
    return projection.PointFromVPMeasures(ends.first, {{vanish, length}}, kUnits);
  };
  const auto [a, b] = surface->GetBox().GetVPs();

  // What is too little to be shown doesn't turn 90 degrees into 0, nor 0 into 90.
  constexpr double kUnseen = 0.05;
  constexpr double kQuarter = 90;
  double angle = projection.MeasureAngle(ends.first, ends.second);
  // Near a full turn the loop would take 359.97 down to 89.97, which reads as 90; 200 goes to 110
  // and then 20.
  if (angle > 4 * kQuarter - kUnseen) angle = 0;
  while (angle > kQuarter + kUnseen) angle -= kQuarter;
  return {{reach(b), reach(a)}, angle};
}

XYRect GetMeasurementArea(const Surface* surface, const Segment& ends, double zoom) {
  constexpr double kReach = 28;  // of labels and handles beyond the lines, in view pixels
  const double margin = GetRedrawMargin(zoom, kReach);
  const auto around = [&](const Segment& line) {
    XYRect bounds;
    GetPointListBounds(bounds, {line.first, line.second});
    return Grow(bounds, margin);
  };
  XYRect area = around(ends);
  if (const SurfaceProjectionData* projection = FindProjection(surface)) {
    const Segment marker = ComputeAngleMarker(surface, ends, *projection, zoom).line;
    if (const auto line = ClipSegment(marker, kReachable)) area.Union(around(*line));
  }
  return area;
}

LabelPlaces PlaceLabels(const Segment& viewEnds) {
  constexpr double kShortest = 15;  // with a label at all
  constexpr double kShortestWithAngle = 50;
  const Point<double> way = viewEnds.second - viewEnds.first;
  const double length = std::hypot(way.x, way.y);
  LabelPlaces places;
  // The negated test also turns away a length that isn't a number.
  if (!(length >= kShortest)) return places;
  // Distance from the first end: a length of 100 gives 60 and the angle's label 30; at 50 it is
  // 35, and the angle moves in to 13 to leave 22 between them.
  const double toLength = std::max(12.0, std::min(length - kShortest, std::max(60.0, length / 2)));
  places.length = viewEnds.first + way * (toLength / length);
  if (length >= kShortestWithAngle) {
    places.angle = viewEnds.first + way * (std::min(30.0, toLength - 22) / length);
  }
  return places;
}

}  // namespace Calvora

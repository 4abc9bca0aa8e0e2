// What a measurement reads on its plane, and what a view shows of it: where its handles and labels
// are, and what the mouse hits.
#pragma once

#include <array>
#include <optional>

#include "engine/geometry/SurfaceProjectionData.h"
#include "engine/measure/Measurement.h"

namespace Calvora {

// ---- On the plane ----

// Null when nothing can be measured on the plane.
const SurfaceProjectionData* FindProjection(const Surface* surface);

// Between two image points, in the unit of the plane's network.
double GetMeasuredLength(const SurfaceProjectionData& projection, const Segment& ends);

// Puts measures along one plane's directions in terms of another's. Where the two share one
// vanishing point, what lies across the hinge turns over to the other side.
void RemapMeasuresToSurface(const Surface* from, const Surface* to, VPMeasures& measures);

// ---- In a view ----

// With the identity, the picture itself is the view.
struct MeasurementGeometry {
  const Measurement& measurement;
  Matrix3 imageToView{};

  Segment GetEnds() const;  // in the view
};

struct MeasurementHandle {
  int id;  // the end that it is on: 0 or 1
  XYRect box;
};
std::array<MeasurementHandle, 2> GetMeasurementHandles(const MeasurementGeometry& geometry);

constexpr int kNoEnd = 2;
// The end whose handle is at the point, or kNoEnd. Handles are larger in a reduced view.
int HitTestMeasurementEnds(const MeasurementGeometry& geometry, const Point<double>& point,
                           double zoom);
bool HitTestMeasurementLine(const MeasurementGeometry& geometry, const Point<double>& point);

// ---- What is drawn about it ----

// A line from one of the plane's directions to the other, about the first end, and the angle that
// the measurement has from the nearer one before it, 0 to 90. The marker keeps its size on screen.
struct AngleMarker {
  Segment line;  // in the picture
  double angle;
};
AngleMarker ComputeAngleMarker(const Surface* surface, const Segment& ends,
                               const SurfaceProjectionData& projection, double zoom);

// The part of the picture that a measurement with these ends takes up.
XYRect GetMeasurementArea(const Surface* surface, const Segment& ends, double zoom);

// The middles of its labels; a short line has only one, or none.
struct LabelPlaces {
  std::optional<Point<double>> length;
  std::optional<Point<double>> angle;
};
LabelPlaces PlaceLabels(const Segment& viewEnds);

}  // namespace Calvora

// True lengths and angles on a perspective plane, and the way back from measures to image points,
// by the classical construction of measure points.
//
// For a plane whose sides run to A and B, the station point sees A and B at a right angle and lies
// square to the line AB from the principal point. The measure point of A lies on AB as far from A
// as the station point does. Seen from it, equal lengths toward A are cast on a line parallel to
// AB, the measure line, as equal lengths.
#pragma once

#include <array>
#include <map>

#include "engine/geometry/SurfaceBox.h"
#include "engine/geometry/XYZPoint.h"

namespace Calvora {

struct VPCache {
  bool valid = false;
  Point<double> location;
};

using VPLocationMap = std::array<VPCache, 3>;   // by EVanishPoint
using MeasureLineMap = std::array<Segment, 3>;  // by LineID

struct MeasureRecord {
  Segment measurePoints;    // of the vanishing points where the line ends and where it starts
  bool footInside = false;  // only then are the measure points finite
};
using MeasurePointMap = std::array<MeasureRecord, 3>;  // by LineID

// What measuring on one plane needs. Only the entries of the plane's own vanishing points and of
// the line through them are filled.
struct VanishGeometry {
  VPLocationMap locations;
  MeasureLineMap lines;
  MeasurePointMap points;
};

// Lengths along a plane's two directions: positive away from the vanishing point.
using VPMeasures = std::map<EVanishPoint, double>;

// Fills the geometry of a plane, seen around a principal point. The measure line starts there.
// False when nothing can be measured on the plane.
bool ComputeVanishGeometry(const Point<double>& centre, const SurfaceBox& box,
                           VanishGeometry& geometry);

// Moves the plane's measure line so that it starts at the point. It sets the unit of length: a
// pixel at that point.
void AnchorVanishLine(const SurfaceBox& box, MeasureLineMap& lines, const Point<double>& point);

// The way from one image point to another along the plane's two directions, in units of scale
// pixels of the measure line. Unsigned measures are never negative.
VPMeasures MeasureAlongVPs(const SurfaceBox& box, const VanishGeometry& geometry,
                           const Point<double>& from, const Point<double>& to, double scale,
                           bool isSigned);

// The inverse of MeasureAlongVPs. (0, 0) when the construction degenerates; a measure that is not
// there is 0.
Point<double> PointFromVPMeasures(const SurfaceBox& box, const VanishGeometry& geometry,
                                  const Point<double>& start, const VPMeasures& measures,
                                  double scale);

// Degrees in [0, 360), from the direction of side 1 toward that of side 7.
double MeasureAngle(const SurfaceBox& box, const VanishGeometry& geometry,
                    const Point<double>& from, const Point<double>& to);

// The point seen from start at an angle in [0, 360] and a length on the plane.
Point<double> PointFromAngleAndLength(const SurfaceBox& box, const VanishGeometry& geometry,
                                      const Point<double>& start, double angle, double length,
                                      double scale);

// The vanishing point that neither ray runs to, and how the two turn about it.
void GetOtherVPAndDir(const VanishRay& r0, const VanishRay& r1, EVanishPoint& other, bool& dir);

// Of a vanishing line, given by the two vanishing points it joins. The station point lies beyond
// the line, seen from the principal point; no foot inside, no finite point.
Point<double> GetStationPoint(const Segment& vanishing, const Point<double>& centre,
                              bool& footInside);

// First of the segment's end, then of its start.
Segment GetMeasurePoints(const Segment& vanishing, const Point<double>& centre, bool& footInside);

// Degrees at the station point between the principal point's foot and the point.
double GetViewAngle(const Segment& vanishing, const Point<double>& centre,
                    const Point<double>& point, bool& footInside);

// From the line's first vanishing point to its second; zeros for an unknown line.
Segment GetVanishLineSegment(const VPLocationMap& locations, LineID line);

// The place in the scene of an image point on the plane, for a plane with known corners.
XYZPoint XYZFromImagePoint(const SurfaceBox& box, const PlaneCorners& corners,
                           const VanishGeometry& geometry, const Point<double>& point,
                           double measureScale, double sceneScale);

}  // namespace Calvora

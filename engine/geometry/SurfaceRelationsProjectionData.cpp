/*
 * Keeps three vanishing point slots, settles the principal point and a status from how many are
 * valid, and builds each plane's projection data and one camera on demand. The constructor settles
 * the centre first, because the planes' data is built from this object. The camera is measured
 * through the root plane's data, so asking for it can also fill the plane cache.
 */
#include "engine/geometry/SurfaceRelationsProjectionData.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/geometry/Lines.h"
#include "engine/geometry/Polygons.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

using std::numbers::pi;

// The full angle in degrees that a length takes up when seen square on: size 1000 at distance 500
// gives 2 * atan(1), which is 90.
double GetAngleOfView(double size, double distance) {
  return 2 * std::atan(size / (2 * distance)) * 180 / pi;
}

}  // namespace

SurfaceRelationsProjectionData::SurfaceRelationsProjectionData(
    const VPCache& cache0, const VPCache& cache1, const VPCache& cache2,
    const Point<double>& imageCentre, double gridSize, double measureLength, bool calcProjection)
    : locations{cache0, cache1, cache2},
      centre(imageCentre),
      gridSize(gridSize),
      measureLength(measureLength) {
  const auto isValid = [](const VPCache& cache) { return cache.valid; };
  knownVPCount = static_cast<int>(std::count_if(locations.begin(), locations.end(), isValid));
  // With no valid vanishing point the centre stays the image centre, with one it becomes that
  // point; in both cases the status remains kUnsolved.
  switch (knownVPCount) {
    case 1:
      centre = std::find_if(locations.begin(), locations.end(), isValid)->location;
      break;
    case 2:
      cameraStatus = kTwoKnown;
      break;
    case 3:
      SolvePrincipalPoint(calcProjection);
      break;
  }
}

// A camera that sees three directions at right angles has its principal point where the altitudes
// of their vanishing points' triangle meet.
void SurfaceRelationsProjectionData::SolvePrincipalPoint(bool calcProjection) {
  const Polygon triangle{locations[0].location, locations[1].location, locations[2].location};
  const auto altitudeFrom = [&](int corner) {
    return GetPerpendicularThrough(triangle[corner],
                                   {triangle[(corner + 1) % 3], triangle[(corner + 2) % 3]});
  };
  // Two altitudes are enough, as the third passes through the same point. Without calcProjection
  // the centre given to the constructor is kept, but it is still tested below.
  if (calcProjection) IntersectLines(altitudeFrom(0), altitudeFrom(1), centre);
  // The altitudes of an obtuse triangle meet outside it, and no camera can see its corners at
  // right angles.
  cameraStatus = IsPointInPolygon(centre, triangle) ? kSolved : kUnsolved;
}

SurfaceProjectionData& SurfaceRelationsProjectionData::GetProjectionData(const Surface* surface) {
  const auto found = projections_.find(surface);
  if (found != projections_.end()) return *found->second;
  // Building the data may first build that of the plane's parent.
  auto data = std::make_unique<SurfaceProjectionData>(surface, *this);
  // A parent may have been added meanwhile, so the map is searched anew. The data sits behind
  // pointers, which keeps returned references good when the map grows.
  return *projections_.emplace(surface, std::move(data)).first->second;
}

const SceneCamera& SurfaceRelationsProjectionData::GetCamera(const SurfaceRelations& relations,
                                                             double width, double height) {
  if (!camera_) camera_ = std::make_unique<SceneCamera>(MakeCamera(relations, width, height));
  return *camera_;
}

SceneCamera SurfaceRelationsProjectionData::MakeCamera(const SurfaceRelations& relations,
                                                       double width, double height) {
  const Surface* root = relations.GetRootSurface();
  const SurfaceProjectionData& data = GetProjectionData(root);
  const SurfaceBox& box = root->GetBox();
  const EVanishPoint third = box.GetThirdVP();
  const Point<double> thirdLocation = locations[third].location;
  const Point<double> corner = box.GetQuad()[0];
  const auto measure = [&](const Point<double>& from, const Point<double>& to) {
    return data.MeasureAlongVPs(from, to, SurfaceProjectionData::kMeasureLinePixels, true);
  };

  SceneCamera camera;
  for (const auto& [vanish, length] : measure(corner, centre)) {
    camera.pointOfInterest.GetByVP(vanish) = length;
  }
  // The third vanishing point shows the direction square to the plane, so the plane point seen
  // there is the foot of the perpendicular from the eye.
  for (const auto& [vanish, length] : measure(corner, thirdLocation)) {
    camera.location.GetByVP(vanish) = length;
  }

  const EVanishPoint first = box.GetVPs().first;
  bool footInside;
  const double angle = GetViewAngle(GetVanishLineSegment(locations, PointsToLine(third, first)),
                                    centre, thirdLocation, footInside);
  // The way along first is the side opposite the angle, so dividing by the tangent gives the eye's
  // height over the plane.
  double toPlane = measure(centre, thirdLocation).at(first) / std::tan(pi * angle / 180);
  // An angle of 0, or one that is not a number because the foot lies outside, must not reach the
  // location.
  if (!std::isfinite(toPlane)) toPlane = 0;

  camera.roll = WholeTurn(90 - GetLineAngle(centre, relations.GetVPCache(third).location));
  const bool positive =
      IsPositiveOrientation(locations[0].location, locations[1].location, locations[2].location);
  camera.location.GetByVP(third) = positive ? -toPlane : toPlane;
  if (positive) camera.roll += 180;

  // At the scene's origin a unit is a pixel: so far away from the eye lies the picture.
  const double toOrigin = camera.location.GetLength();
  const double aside = Distance(centre, corner);
  // Eye, centre and corner form a right triangle: toOrigin 1300 and aside 500 give a focal length
  // of 1200.
  const double focalLength = std::sqrt(toOrigin * toOrigin - aside * aside);
  camera.horizontalAngleOfView = GetAngleOfView(width, focalLength);
  camera.verticalAngleOfView = GetAngleOfView(height, focalLength);
  return camera;
}

}  // namespace Calvora

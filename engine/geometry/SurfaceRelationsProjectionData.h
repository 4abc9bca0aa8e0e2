// What a network of joined planes looks like to a camera: its vanishing points, its principal
// point, and, built on demand, the projection data of each plane and the scene's camera. Made for
// one state of the network and never updated: a change means a new object.
#pragma once

#include <memory>
#include <unordered_map>

#include "engine/geometry/SceneCamera.h"
#include "engine/geometry/SurfaceProjectionData.h"

namespace Calvora {

class SurfaceRelations;

class SurfaceRelationsProjectionData {
 public:
  enum CameraStatus {
    kSolved = 0,    // three vanishing points, the principal point in their triangle
    kTwoKnown = 1,  // exactly two vanishing points
    kUnsolved = 2,
  };

  SurfaceRelationsProjectionData(const VPCache& cache0, const VPCache& cache1,
                                 const VPCache& cache2, const Point<double>& imageCentre,
                                 double gridSize, double measureLength, bool calcProjection);

  // Owned by this object.
  SurfaceProjectionData& GetProjectionData(const Surface* surface);

  // Built for the picture size of the first call; later sizes are not looked at.
  const SceneCamera& GetCamera(const SurfaceRelations& relations, double width, double height);

  VPLocationMap locations;
  Point<double> centre;  // the principal point
  int knownVPCount = 0;
  double gridSize;
  double measureLength;
  CameraStatus cameraStatus = kUnsolved;

 private:
  void SolvePrincipalPoint(bool calcProjection);
  SceneCamera MakeCamera(const SurfaceRelations& relations, double width, double height);

  std::unordered_map<const Surface*, std::unique_ptr<SurfaceProjectionData>> projections_;
  std::unique_ptr<SceneCamera> camera_;
};

}  // namespace Calvora

// A camera that sees the reconstructed planes the way the picture shows them.
#pragma once

#include "engine/geometry/XYZPoint.h"

namespace Calvora {

struct SceneCamera {
  XYZPoint location;
  XYZPoint pointOfInterest;  // on the root plane, where the principal point shows it
  double roll = 0;           // degrees, up to 540
  double horizontalAngleOfView = 0;
  double verticalAngleOfView = 0;
};

}  // namespace Calvora

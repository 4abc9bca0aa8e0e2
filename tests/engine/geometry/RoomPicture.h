// A picture of the room that PinholeScene looks into.
#pragma once

#include <cmath>

#include "tests/engine/geometry/PinholeScene.h"

namespace Calvora {

struct RoomColor {
  double blue, green, red;
};

// What the camera sees through a pixel: one of the room's three planes, tiled.
inline RoomColor LookIntoRoom(const PinholeScene& scene, const Point<double>& pixel) {
  const Point<double> offset = (pixel - scene.centre) * (1 / scene.focalLength);
  const XYZPoint ray{offset.x, offset.y, 1}, eye = scene.room * -1;
  const double planes[3] = {4, 3, 0};
  const RoomColor paints[3] = {{150, 170, 190}, {165, 190, 205}, {120, 150, 175}};
  double nearest = 1e9;
  int hit = 0;
  for (int axis = 0; axis < 3; ++axis) {
    const double t = (planes[axis] - Dot(eye, scene.axes[axis])) / Dot(ray, scene.axes[axis]);
    if (t > 0 && t < nearest) {
      nearest = t;
      hit = axis;
    }
  }
  int tile = 0;
  for (int axis = 0; axis < 3; ++axis) {
    if (axis == hit) continue;
    tile += static_cast<int>(std::floor(2 * Dot(eye + ray * nearest, scene.axes[axis])));
  }
  const double light = tile % 2 ? 0.86 : 1;
  return {paints[hit].blue * light, paints[hit].green * light, paints[hit].red * light};
}

}  // namespace Calvora

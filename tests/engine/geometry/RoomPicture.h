// A picture of the room that PinholeScene looks into.
#pragma once

#include <cmath>

#include "tests/engine/geometry/PinholeScene.h"

namespace Calvora {

struct RoomColor {
  double blue, green, red;
};

// The walls are the planes x = 4 and y = 3, the floor is z = 0; z points down.
enum RoomPlane { kSideWall = 0, kBackWall = 1, kFloor = 2 };

struct RoomPoint {
  RoomPlane plane;
  XYZPoint place;
};

// What the camera sees through a pixel.
inline RoomPoint FindRoomPoint(const PinholeScene& scene, const Point<double>& pixel) {
  const Point<double> offset = (pixel - scene.centre) * (1 / scene.focalLength);
  const XYZPoint ray{offset.x, offset.y, 1}, eye = scene.room * -1;
  const double planes[3] = {4, 3, 0};
  double nearest = 1e9;
  int hit = 0;
  for (int axis = 0; axis < 3; ++axis) {
    const double t = (planes[axis] - Dot(eye, scene.axes[axis])) / Dot(ray, scene.axes[axis]);
    if (t > 0 && t < nearest) {
      nearest = t;
      hit = axis;
    }
  }
  const XYZPoint at = eye + ray * nearest;
  return {static_cast<RoomPlane>(hit),
          {Dot(at, scene.axes[0]), Dot(at, scene.axes[1]), Dot(at, scene.axes[2])}};
}

// Its colour where the planes are tiled.
inline RoomColor LookIntoRoom(const PinholeScene& scene, const Point<double>& pixel) {
  const RoomColor paints[3] = {{150, 170, 190}, {165, 190, 205}, {120, 150, 175}};
  const auto [plane, place] = FindRoomPoint(scene, pixel);
  const double coordinates[3] = {place.x, place.y, place.z};
  int tile = 0;
  for (int axis = 0; axis < 3; ++axis) {
    if (axis != plane) tile += static_cast<int>(std::floor(2 * coordinates[axis]));
  }
  const double light = tile % 2 ? 0.86 : 1;
  return {paints[plane].blue * light, paints[plane].green * light, paints[plane].red * light};
}

}  // namespace Calvora

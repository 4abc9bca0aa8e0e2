// Points of the scene that the planes are reconstructed in. Its axes are the directions to the
// network's vanishing points 0, 1 and 2.
#pragma once

#include <array>

#include "engine/geometry/VanishRay.h"

namespace Calvora {

struct XYZPoint;

// A plane's corners in the order of its Quad: corner 3 is diagonal to corner 0.
using PlaneCorners = std::array<XYZPoint, 4>;

struct XYZPoint {
  double x = 0;
  double y = 0;
  double z = 0;

  // The coordinate along the axis of a vanishing point. Throws std::logic_error for a bad one.
  double& GetByVP(EVanishPoint vanish);

  // The corner where a side starts, and where it ends. Throw std::logic_error for a bad side.
  static XYZPoint& GetByOriginRay(PlaneCorners& corners, NodeID side);
  static XYZPoint& GetByEndRay(PlaneCorners& corners, NodeID side);
  static const XYZPoint& GetByOriginRay(const PlaneCorners& corners, NodeID side);
  static const XYZPoint& GetByEndRay(const PlaneCorners& corners, NodeID side);

  double GetLength() const;

  friend XYZPoint operator+(const XYZPoint& a, const XYZPoint& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend XYZPoint operator-(const XYZPoint& a, const XYZPoint& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend XYZPoint operator*(const XYZPoint& p, double factor) {
    return {p.x * factor, p.y * factor, p.z * factor};
  }
  friend bool operator==(const XYZPoint&, const XYZPoint&) = default;
};

XYZPoint MoveXYZTowards(const XYZPoint& from, const XYZPoint& to, double distance);

// Right-handed about the direction from axisStart to axisEnd.
XYZPoint RotateXYZAboutAxis(const XYZPoint& point, double radians, const XYZPoint& axisStart,
                            const XYZPoint& axisEnd);

}  // namespace Calvora

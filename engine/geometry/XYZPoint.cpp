/*
 * Finds the coordinate or corner that a vanishing point or side number stands for, and moves and
 * turns points by vector arithmetic. The writable corner lookups go through the const ones, so the
 * numbering is written once.
 */
#include "engine/geometry/XYZPoint.h"

#include <cmath>
#include <stdexcept>
#include <utility>

namespace Calvora {

double& XYZPoint::GetByVP(EVanishPoint vanish) {
  switch (vanish) {
    case kVanishPoint0:
      return x;
    case kVanishPoint1:
      return y;
    case kVanishPoint2:
      return z;
  }
  throw std::logic_error("XYZPoint::GetByVP Bad VP ID.");
}

// Together with GetByEndRay, side 1 runs from corner 0 to 1, side 7 from 0 to 2, side 3 from 1 to
// 3 and side 5 from 2 to 3.
const XYZPoint& XYZPoint::GetByOriginRay(const PlaneCorners& corners, NodeID side) {
  switch (side) {
    case 1:
    case 7:
      return corners[0];
    case 3:
      return corners[1];
    case 5:
      return corners[2];
  }
  throw std::logic_error("XYZPoint::GetByOriginRay Bad VR ID.");
}

const XYZPoint& XYZPoint::GetByEndRay(const PlaneCorners& corners, NodeID side) {
  switch (side) {
    case 1:
      return corners[1];
    case 7:
      return corners[2];
    case 3:
    case 5:
      return corners[3];
  }
  throw std::logic_error("XYZPoint::GetByEndRay Bad VR ID.");
}

XYZPoint& XYZPoint::GetByOriginRay(PlaneCorners& corners, NodeID side) {
  return const_cast<XYZPoint&>(GetByOriginRay(std::as_const(corners), side));
}

XYZPoint& XYZPoint::GetByEndRay(PlaneCorners& corners, NodeID side) {
  return const_cast<XYZPoint&>(GetByEndRay(std::as_const(corners), side));
}

double XYZPoint::GetLength() const { return std::sqrt(x * x + y * y + z * z); }

// The points must differ, since their distance is the divisor. From (0, 0, 0) to (0, 0, 10), a
// distance of 4 scales way by 0.4 and gives (0, 0, 4).
XYZPoint MoveXYZTowards(const XYZPoint& from, const XYZPoint& to, double distance) {
  const XYZPoint way = to - from;
  return from + way * (distance / way.GetLength());
}

// Turns the axis onto z, turns about z, and turns back.
XYZPoint RotateXYZAboutAxis(const XYZPoint& point, double radians, const XYZPoint& axisStart,
                            const XYZPoint& axisEnd) {
  const XYZPoint r = point - axisStart;
  const XYZPoint axis = axisEnd - axisStart;
  const XYZPoint u = axis * (1 / axis.GetLength());
  // The length of u within the y-z plane. It is 0 for an axis along x, where the turn about x is
  // skipped because it would divide by 0.
  const double d = std::sqrt(u.y * u.y + u.z * u.z);

  const double y1 = d != 0 ? (r.y * u.z - r.z * u.y) / d : r.y;
  const double z1 = d != 0 ? (r.y * u.y + r.z * u.z) / d : r.z;
  // The axis now points to (u.x, 0, d); this turn about y brings it to (0, 0, 1).
  const double x2 = r.x * d - z1 * u.x;
  const double z2 = z1 * d + r.x * u.x;
  const double x3 = std::cos(radians) * x2 - std::sin(radians) * y1;
  const double y3 = std::cos(radians) * y1 + std::sin(radians) * x2;
  const double x4 = x3 * d + z2 * u.x;
  const double z4 = z2 * d - x3 * u.x;
  const double y5 = d != 0 ? (z4 * u.y + y3 * u.z) / d : y3;
  const double z5 = d != 0 ? (z4 * u.z - y3 * u.y) / d : z4;
  return axisStart + XYZPoint{x4, y5, z5};
}

}  // namespace Calvora

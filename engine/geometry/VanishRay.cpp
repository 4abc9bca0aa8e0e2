/*
 * Works out the relations between side codes, vanishing points and vanishing lines by small fixed
 * tables, and moves and compares rays. The vanishing point functions throw when no answer exists,
 * while the side functions return a fallback for a code that is no side. The numbering of lines
 * ties them together: line n starts at vanishing point n.
 */
#include "engine/geometry/VanishRay.h"

#include <stdexcept>

#include "engine/geometry/Lines.h"

namespace Calvora {

NodeID VanishRay::GetAdjacentID(NodeID side) {
  switch (side) {
    case 1:
      return 7;
    case 3:
      return 5;
    case 5:
      return 3;
    default:
      // Side 7 ends here, and so does any code that is not a side.
      return 1;
  }
}

NodeID VanishRay::GetOtherAdjacentID(NodeID side) {
  switch (side) {
    case 1:
      return 3;
    case 5:
      return 7;
    case 7:
      return 5;
    default:
      return 1;
  }
}

NodeID VanishRay::GetOriginNodeID(NodeID side) { return side == 3 ? 2 : side == 5 ? 6 : 0; }

NodeID VanishRay::GetCrossPrimaryID(NodeID side) {
  switch (side) {
    case 1:
    case 5:
      return 7;
    case 3:
    case 7:
      return 1;
    default:
      // A code that is no side comes back unchanged, not as 1.
      return side;
  }
}

void VanishRay::Translate(const Point<double>& offset, const Matrix3& toSpace,
                          const Matrix3& fromSpace) {
  const auto move = [&](Point<double>& point) {
    // The offset is added in plane space, because equal steps on the plane are unequal in the
    // image. fromSpace must undo toSpace, or even a zero offset would move the ray.
    TransformPoint(point, point, toSpace);
    point = point + offset;
    TransformPoint(point, point, fromSpace);
  };
  move(origin);
  // A spoofed side ends at a real corner, which travels with the plane.
  if (spoofed) move(end);
}

bool operator==(const VanishRay& a, const VanishRay& b) {
  return IsSamePoint(a.origin, b.origin) && IsSamePoint(a.end, b.end) && a.spoofed == b.spoofed &&
         a.vanishPoint == b.vanishPoint && a.side == b.side;
}

const VPSet& GetAllVPs() {
  static const VPSet all{kVanishPoint0, kVanishPoint1, kVanishPoint2};
  return all;
}

std::pair<EVanishPoint, EVanishPoint> GetOtherVps(EVanishPoint vanish) {
  switch (vanish) {
    case kVanishPoint0:
      return {kVanishPoint1, kVanishPoint2};
    case kVanishPoint1:
      return {kVanishPoint0, kVanishPoint2};
    case kVanishPoint2:
      return {kVanishPoint0, kVanishPoint1};
  }
  throw std::logic_error("Invalid VP. (GetOtherVps)");
}

EVanishPoint GetOtherVPInSet(const VPSet& set, EVanishPoint vanish) {
  // The set is sorted, so the lowest match wins: {0, 1, 2} without 2 gives 0.
  for (const EVanishPoint candidate : set) {
    if (candidate != vanish) return candidate;
  }
  throw std::logic_error("No other VP. (GetOtherVPInSet)");
}

EVanishPoint GetThirdVP(const VPSet& set) {
  // {0, 2} gives 1, and an empty set gives 0.
  for (const EVanishPoint candidate : GetAllVPs()) {
    if (!set.contains(candidate)) return candidate;
  }
  throw std::logic_error("No VP is left. (GetThirdVP)");
}

LineID PointsToLine(EVanishPoint a, EVanishPoint b) {
  if (a != b) {
    switch (a) {
      case kVanishPoint0:
        return b == kVanishPoint1 ? 0 : 2;
      case kVanishPoint1:
        return b == kVanishPoint0 ? 0 : 1;
      case kVanishPoint2:
        return b == kVanishPoint0 ? 2 : 1;
    }
  }
  throw std::logic_error("Invalid line end points. (PointsToLine)");
}

Point<double> GetMeasurePointForVP(LineID line, const Segment& measurePoints, EVanishPoint vanish) {
  if (line < 0 || line > 2) {
    throw std::logic_error("Invalid line ID. (GetMeasurePointForVP)");
  }
  return vanish == line ? measurePoints.second : measurePoints.first;
}

}  // namespace Calvora

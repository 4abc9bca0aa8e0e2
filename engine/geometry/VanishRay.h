// The words in which the engine speaks of a perspective plane: its vanishing points, the codes of
// its corners and sides, and the ray that a side is.
#pragma once

#include <cstdint>
#include <set>
#include <utility>

#include "engine/geometry/Projective.h"

namespace Calvora {

// A network of joined planes has at most three vanishing points, one for each axis of the scene.
enum EVanishPoint : std::int32_t { kVanishPoint0, kVanishPoint1, kVanishPoint2 };
using VPSet = std::set<EVanishPoint>;

// A position on a plane's outline, counted on the way round:
//
//        0 ------ 1 ------ 2       Corners are even, sides odd. Sides 1 and 5 run to one vanishing
//        |                 |       point, 7 and 3 to the other. Sides 1 and 7 are primary: both
//        7                 3       start at corner 0. Every side starts at its corner nearer to
//        |                 |       corner 0: side 3 at corner 2, side 5 at corner 6.
//        6 ------ 5 ------ 4
using NodeID = std::int32_t;
constexpr NodeID kNoNode = 8;

// The vanishing line from vanishing point n to vanishing point (n + 1) mod 3.
using LineID = std::int32_t;

// One side of a plane.
struct VanishRay {
  Point<double> origin;
  Point<double> end;     // the vanishing point; the side's far corner while it is spoofed
  bool spoofed = false;  // the side and its opposite have no vanishing point: they are parallel
  EVanishPoint vanishPoint = kVanishPoint0;
  NodeID side = kNoNode;

  VanishRay() = default;
  VanishRay(const Point<double>& origin, const Point<double>& end, bool spoofed,
            EVanishPoint vanishPoint, NodeID side)
      : origin(origin), end(end), spoofed(spoofed), vanishPoint(vanishPoint), side(side) {}

  bool IsPrimary() const { return IsPrimary(side); }
  NodeID GetOppositeID() const { return GetOppositeID(side); }
  NodeID GetAdjacentID() const { return GetAdjacentID(side); }
  NodeID GetOtherAdjacentID() const { return GetOtherAdjacentID(side); }
  NodeID GetOriginNodeID() const { return GetOriginNodeID(side); }

  static bool IsPrimary(NodeID side) { return side == 1 || side == 7; }
  static NodeID GetOppositeID(NodeID side) { return (side + 4) % 8; }
  static NodeID GetAdjacentID(NodeID side);       // 1 and 7, 3 and 5 are each other's
  static NodeID GetOtherAdjacentID(NodeID side);  // 1 and 3, 5 and 7 are each other's
  static NodeID GetOriginNodeID(NodeID side);     // the corner where the side starts
  static NodeID GetCrossPrimaryID(NodeID side);   // the primary side of the other direction

  // Moves the side within its plane. toSpace takes image points to plane points, fromSpace back;
  // the offset is in plane coordinates. A vanishing point does not move with the plane.
  void Translate(const Point<double>& offset, const Matrix3& toSpace, const Matrix3& fromSpace);

  // Coordinates may differ by the double epsilon.
  friend bool operator==(const VanishRay& a, const VanishRay& b);
};

const VPSet& GetAllVPs();

// The two others, lower first. Throws std::logic_error for a number that is no vanishing point.
std::pair<EVanishPoint, EVanishPoint> GetOtherVps(EVanishPoint vanish);

// The first vanishing point of the set other than the given one. Throws std::logic_error when the
// set holds no other.
EVanishPoint GetOtherVPInSet(const VPSet& set, EVanishPoint vanish);

// The first vanishing point that the set lacks. Throws std::logic_error when it lacks none.
EVanishPoint GetThirdVP(const VPSet& set);

// The line through two vanishing points. Throws std::logic_error when they are the same one.
LineID PointsToLine(EVanishPoint a, EVanishPoint b);

// Of a line's pair of measure points the one that belongs to v: the second for the vanishing point
// where the line starts, the first otherwise. Throws std::logic_error for an unknown line.
Point<double> GetMeasurePointForVP(LineID line, const Segment& measurePoints, EVanishPoint vanish);

}  // namespace Calvora

// The shape of a perspective plane: its four sides, the outline that follows from them, and, for a
// plane torn off another one, the angle about the side they share.
//
// A value that never changes but by whole assignment. It refers to nothing else.
#pragma once

#include <array>
#include <utility>

#include "engine/geometry/VanishRay.h"

namespace Calvora {

using VanishRayPair = std::pair<VanishRay, VanishRay>;  // the primary one first

class SurfaceBox {
 public:
  static constexpr double kNoAngle = -1.0;

  // No plane yet, to be assigned to later. Most questions to it throw.
  SurfaceBox() = default;

  // One ray for each of the sides 1, 3, 5 and 7, in any order. Parallel sides are given a vanishing
  // point far away, for which one of their corners moves by 0.25.
  SurfaceBox(const VanishRay& r1, const VanishRay& r2, const VanishRay& r3, const VanishRay& r4);
  SurfaceBox(double angle, EVanishPoint cachedVP, const Point<double>& cachedVPLocation,
             const VanishRay& r1, const VanishRay& r2, const VanishRay& r3, const VanishRay& r4);

  // The same sides with another angle and another remembered vanishing point.
  SurfaceBox WithAngle(double angle, EVanishPoint cachedVP,
                       const Point<double>& cachedVPLocation) const;

  // Each side is there once and opposite sides run to one of two different vanishing points.
  bool IsWellFormed() const;

  // Well formed, finite, and every side ends before its vanishing point. Only such a shape is
  // accepted from the user.
  bool IsValid() const;

  // In degrees, as WholeTurnOfPlanes gives it, or kNoAngle.
  double GetAngle() const { return angle_; }

  // At a right angle to the parent, with which the plane shares the hinge's vanishing point. The
  // other multiples of 90 lay it flat.
  bool IsUpright(EVanishPoint hingeVP) const;

  // Turned about the hinge to other than a right angle. Until then the remembered vanishing point
  // is where the sides run.
  bool IsTurned() const;

  const Quad& GetQuad() const { return corners_; }
  VanishRay GetVanishRay(NodeID side) const;  // throws std::logic_error when there is none
  Point<double> GetSideEndPoint(NodeID side) const;

  int CountRealVPs() const;                              // 0 to 2
  std::pair<EVanishPoint, EVanishPoint> GetVPs() const;  // those of sides 1 and 7
  VPSet GetVPSet() const;
  bool HasVP(EVanishPoint vanish) const;
  EVanishPoint GetThirdVP() const;  // the one that the plane does not use
  LineID GetVanishLineID() const;

  // The two sides that run to a vanishing point, and the two others. Throw std::logic_error when
  // there are none.
  VanishRayPair GetPrimarySecondaryVanishRays(EVanishPoint vanish) const;
  VanishRayPair GetOppositePrimarySecondaryVanishRays(EVanishPoint vanish) const;
  VanishRay GetVanishRayForVP(int secondary, EVanishPoint vanish) const;
  bool VanishPointIsSpoofed(EVanishPoint vanish) const;

  // Where the box puts a vanishing point. With useCache, the remembered location goes first: for a
  // plane turned about its hinge that is where the point would lie at a right angle.
  Point<double> GetVPLocationCache(EVanishPoint vanish, bool useCache) const;
  EVanishPoint GetCachedVP() const { return cachedVP_; }

  // The screen quadrant of corner 0, clockwise from upper left.
  int GetOriginCornerIndex() const;

  // Which corner is the upper left one, counted clockwise from corner 0.
  int GetTopLeftCornerIndex() const;

  // Relabels the corners of a quad on this plane so that its axes continue those of a joined plane.
  void MatchQuadOrientation(Quad& quad, const SurfaceBox& other) const;

  bool IsDifferentFrom(const SurfaceBox& other) const;  // in angle or sides
  bool operator==(const SurfaceBox& other) const { return !IsDifferentFrom(other); }

 private:
  void SetAngle(double angle);
  void SetRays(const std::array<VanishRay, 4>& rays);
  bool ResolveSpoofed(VanishRayPair& pair, const VanishRay& crossPrimary) const;
  VanishRayPair PairOf(const VanishRay& ray) const;
  Quad ComputeQuad() const;

  // A small quad about the plane's perspective centre. It tells how the plane lies on screen
  // however far its real corners reach.
  Quad GetCentreQuad(const Point<double>& vp1, const Point<double>& vp2) const;

  Quad corners_;
  std::array<VanishRay, 4> rays_;
  double angle_ = kNoAngle;
  Point<double> cachedVPLocation_;
  EVanishPoint cachedVP_ = kVanishPoint0;
};

// The one vanishing point that both boxes use. False when they share none or both.
bool FindCommonVP(const SurfaceBox& a, const SurfaceBox& b, EVanishPoint& vanish);

}  // namespace Calvora

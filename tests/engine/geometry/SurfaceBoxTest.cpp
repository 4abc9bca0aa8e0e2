/*
 * Checks how a plane's sides and corners are numbered and what can be read from a box made of four
 * side rays. Two helpers build the boxes: one ends each ray at a corner, for parallel sides, the
 * other at a vanishing point. The tests then ask such a box for its corners, its vanishing points,
 * its validity and its equality with another.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <stdexcept>

#include "engine/geometry/SurfaceBox.h"

namespace Calvora {
namespace {

// A square of 100 without vanishing points, from a corner along sides 1 and 7.
SurfaceBox MakeSquare(const Point<double>& corner, const Point<double>& end1,
                      const Point<double>& end7) {
  // The fourth corner completes the parallelogram: (100, 0) + (0, 100) - (0, 0) = (100, 100). The
  // flag true marks rays that end at a corner, where MakeBox passes false and a vanishing point.
  const Point<double> far = end1 + end7 - corner;
  return {{corner, end1, true, kVanishPoint0, 1},
          {end7, far, true, kVanishPoint0, 5},
          {corner, end7, true, kVanishPoint1, 7},
          {end1, far, true, kVanishPoint1, 3}};
}

SurfaceBox MakeBox(const Point<double>& corner, const Point<double>& end1,
                   const Point<double>& end7, const Point<double>& vp0, const Point<double>& vp1) {
  // The corner opposite to the first isn't passed in: it lies where side 5, from end7 to vp0,
  // crosses side 3, from end1 to vp1.
  return {{corner, vp0, false, kVanishPoint0, 1},
          {end7, vp0, false, kVanishPoint0, 5},
          {corner, vp1, false, kVanishPoint1, 7},
          {end1, vp1, false, kVanishPoint1, 3}};
}

TEST(VanishRay, CodesGoRoundThePlane) {
  const struct {
    NodeID side, opposite, adjacent, otherAdjacent, origin, crossPrimary;
  } sides[] = {{1, 5, 7, 3, 0, 7}, {3, 7, 5, 1, 2, 1}, {5, 1, 3, 7, 6, 7}, {7, 3, 1, 5, 0, 1}};
  for (const auto& side : sides) {
    EXPECT_EQ(VanishRay::GetOppositeID(side.side), side.opposite);
    EXPECT_EQ(VanishRay::GetAdjacentID(side.side), side.adjacent);
    EXPECT_EQ(VanishRay::GetOtherAdjacentID(side.side), side.otherAdjacent);
    EXPECT_EQ(VanishRay::GetOriginNodeID(side.side), side.origin);
    EXPECT_EQ(VanishRay::GetCrossPrimaryID(side.side), side.crossPrimary);
  }
  EXPECT_EQ(PointsToLine(kVanishPoint2, kVanishPoint0), 2);
  EXPECT_EQ(PointsToLine(kVanishPoint1, kVanishPoint2), 1);
  EXPECT_THROW(PointsToLine(kVanishPoint2, kVanishPoint2), std::logic_error);
  EXPECT_THROW(GetOtherVps(static_cast<EVanishPoint>(3)), std::logic_error);
  EXPECT_EQ(GetThirdVP({kVanishPoint0, kVanishPoint2}), kVanishPoint1);
  const Segment points{{1, 1}, {2, 2}};
  EXPECT_EQ(GetMeasurePointForVP(2, points, kVanishPoint0), points.first);
  EXPECT_EQ(GetMeasurePointForVP(2, points, kVanishPoint2), points.second);
  EXPECT_THROW(GetMeasurePointForVP(3, points, kVanishPoint2), std::logic_error);
}

TEST(SurfaceBox, GivesParallelSidesAFarVanishingPoint) {
  const SurfaceBox box = MakeSquare({0, 0}, {100, 0}, {0, 100});
  // Side 5 runs through (100, 100) towards (40100, 0), so it meets x = 0 at 100 * 40100 / 40000 =
  // 100.25, not at 100.
  EXPECT_EQ(box.GetQuad(), (Quad{{{{0, 0}, {100.25, 0}, {0, 100.25}, {100, 100}}}}));
  EXPECT_TRUE(box.IsValid());
  EXPECT_EQ(box.CountRealVPs(), 2);
  // With true the ray's stored end comes back, with false the far point where the sides are taken
  // to meet.
  EXPECT_EQ(box.GetVPLocationCache(kVanishPoint0, true), (Point<double>{100, 0}));
  EXPECT_NEAR(box.GetVPLocationCache(kVanishPoint0, false).x, 40100, 1e-6);
  EXPECT_NEAR(box.GetVPLocationCache(kVanishPoint1, false).y, 40100, 1e-6);
}

TEST(SurfaceBox, KnowsHowItLiesOnScreen) {
  // The second square is the first turned half round, the third is mirrored. Only the mirrored one
  // tells the two indices apart.
  const struct {
    SurfaceBox box;
    int origin, topLeft;
  } cases[] = {{MakeSquare({0, 0}, {100, 0}, {0, 100}), 0, 0},
               {MakeSquare({100, 100}, {0, 100}, {100, 0}), 2, 2},
               {MakeSquare({100, 0}, {0, 0}, {100, 100}), 1, 3}};
  for (const auto& [box, origin, topLeft] : cases) {
    EXPECT_EQ(box.GetOriginCornerIndex(), origin);
    EXPECT_EQ(box.GetTopLeftCornerIndex(), topLeft);
  }
}

TEST(SurfaceBox, IsValidWhileEverySideEndsBeforeItsVanishingPoint) {
  const Point<double> vp0{300, 50}, vp1{50, 300};
  const SurfaceBox box = MakeBox({0, 0}, {100, 100. / 6}, {100. / 6, 100}, vp0, vp1);
  EXPECT_TRUE(box.IsValid());
  EXPECT_NEAR(box.GetQuad()[3].x, 87.5, 1e-9);
  EXPECT_NEAR(box.GetQuad()[3].y, 87.5, 1e-9);
  // (330, 55) lies on side 1's line but beyond vp0, and (-30, -5) on the same line behind the
  // corner.
  EXPECT_FALSE(MakeBox({0, 0}, {330, 55}, {100. / 6, 100}, vp0, vp1).IsValid());
  EXPECT_FALSE(MakeBox({0, 0}, {-30, -5}, {100. / 6, 100}, vp0, vp1).IsValid());
  EXPECT_FALSE(SurfaceBox().IsValid());

  const double infinity = std::numeric_limits<double>::infinity();
  for (const double bad : {std::nan(""), infinity, -infinity, 1e300}) {
    EXPECT_FALSE(MakeBox({bad, 0}, {100, 17}, {17, 100}, vp0, vp1).IsValid()) << bad;
    EXPECT_FALSE(MakeBox({0, 0}, {100, 17}, {17, 100}, {300, bad}, vp1).IsValid()) << bad;
  }
  // Sides by number and vanishing point as a damaged file may have them.
  VanishRay rays[4] = {box.GetVanishRay(1), box.GetVanishRay(5), box.GetVanishRay(7),
                       box.GetVanishRay(3)};
  for (VanishRay& ray : rays) {
    if (ray.vanishPoint == kVanishPoint1) ray.vanishPoint = static_cast<EVanishPoint>(70000);
  }
  // An unknown vanishing point can still be stored, and IsValid reports it. An unknown side number
  // makes the constructor throw.
  EXPECT_FALSE(SurfaceBox(rays[0], rays[1], rays[2], rays[3]).IsValid());
  rays[3].side = 12;
  EXPECT_THROW(SurfaceBox(rays[0], rays[1], rays[2], rays[3]), std::logic_error);
}

TEST(SurfaceBox, ComparesAngleAndSidesOnly) {
  const SurfaceBox box = MakeSquare({0, 0}, {100, 0}, {0, 100});
  // The cached vanishing point and its location differ here, and the boxes still count as equal.
  EXPECT_EQ(box, box.WithAngle(box.GetAngle(), kVanishPoint1, {5, 5}));
  EXPECT_NE(box, box.WithAngle(90, box.GetCachedVP(), {100, 0}));
  EXPECT_NE(box, MakeSquare({0, 0}, {100, 1}, {0, 100}));
}

}  // namespace
}  // namespace Calvora

/*
 * Checks the plane geometry helpers: crossing lines, bringing angles into one turn, and testing,
 * reducing and clipping polygons. The expected values are mostly exact, and many cases sit on a
 * border, such as a point on an edge, nearly parallel lines or an empty polygon. A Polygon lists
 * its corners round the shape while a Quad holds them row by row, so the tests swap the last two
 * corners to get from one to the other.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/geometry/Lines.h"
#include "engine/geometry/Polygons.h"

namespace Calvora {
namespace {

const Polygon kSquare{{0, 0}, {10, 0}, {10, 10}, {0, 10}};

TEST(Lines, ParallelLinesLeaveEverythingAsItWas) {
  // An arbitrary value that no crossing here yields, so a failed call that writes to its output
  // shows up.
  Point<double> point{7, 7};
  // A slope of 0.00001 already counts as parallel.
  EXPECT_FALSE(IntersectLines({{0, 0}, {1, 0}}, {{0, 5}, {1, 5.00001}}, point));
  EXPECT_FALSE(IntersectLines({{0, 0}, {1, 0}}, {{0, std::nan("")}, {1, 5}}, point));
  EXPECT_EQ(point, (Point<double>{7, 7}));
  // The two points only define a line, not its ends: y = x and y = 4 - x cross at (2, 2), outside
  // both pairs.
  EXPECT_TRUE(IntersectLines({{0, 0}, {1, 1}}, {{0, 4}, {1, 3}}, point));
  EXPECT_EQ(point, (Point<double>{2, 2}));

  Segment segment{{0, 0}, {1, 0}};
  // The second line alone would cross at (3, 0). As the first one is parallel, the segment must
  // not be changed halfway.
  EXPECT_FALSE(IntersectLineWithLines(segment, {{0, 5}, {1, 5}}, {{3, 0}, {3, 1}}));
  EXPECT_EQ(segment.second, (Point<double>{1, 0}));
  EXPECT_TRUE(IntersectLineWithLines(segment, {{-2, 0}, {-2, 1}}, {{3, 0}, {3, 1}}));
  EXPECT_EQ(segment.first, (Point<double>{-2, 0}));
  EXPECT_EQ(segment.second, (Point<double>{3, 0}));

  EXPECT_EQ(GetPerpendicularSegment({{1, 1}, {3, 1}}).second, (Point<double>{1, -1}));
  EXPECT_TRUE(IsPositiveOrientation({0, 0}, {10, 0}, {0, 10}));
  // Three points on one line have no orientation, which counts as not positive.
  EXPECT_FALSE(IsPositiveOrientation({0, 0}, {5, 5}, {10, 10}));
}

TEST(Lines, BringAnglesIntoOneTurn) {
  // The result lies from 0 up to but not including 360. For -1e-15, adding 360 rounds to exactly
  // 360, which has to become 0 again.
  const std::pair<double, double> angles[]{{370, 10}, {-10, 350}, {-360, 0}, {0, 0}, {-1e-15, 0}};
  for (const auto& [angle, expected] : angles) {
    EXPECT_EQ(WholeTurn(angle), expected);
    EXPECT_FALSE(std::signbit(WholeTurn(angle))) << angle;  // it would be stored as "-0"
  }
  // Angles of planes also snap to a quarter turn close by: -450.001 is 269.999 in one turn and
  // becomes 270, while 89.99 is too far from 90 and stays.
  const std::pair<double, double> ofPlanes[]{
      {-450.001, 270}, {359.9999, 0}, {2e-13, 0}, {89.99, 89.99}, {-1, 359}};
  for (const auto& [angle, expected] : ofPlanes) EXPECT_EQ(WholeTurnOfPlanes(angle), expected);
}

TEST(Polygons, HoldsPointsByTheNonZeroRule) {
  // Points on the edges at x = 10 and y = 10 belong to the square, those on the edges at 0 do not.
  // Both functions have to agree on this.
  const struct {
    Point<double> point;
    bool inside;
  } cases[] = {{{5, 5}, true},  {{5, 10}, true}, {{10, 5}, true},
               {{5, 0}, false}, {{0, 5}, false}, {{15, 5}, false}};
  const Quad quad{{kSquare[0], kSquare[1], kSquare[3], kSquare[2]}};
  for (const auto& [point, inside] : cases) {
    EXPECT_EQ(IsPointInPolygon(point, kSquare), inside) << point.x << ", " << point.y;
    EXPECT_EQ(QuadContainsPoint(quad, point), inside) << point.x << ", " << point.y;
  }
  EXPECT_FALSE(IsPointInPolygon({0, 0}, {}));
}

TEST(Polygons, FillsARectangleWhenEveryCornerIsThere) {
  const XYRect rect{0, 0, 10, 10};
  // The corners may come in any order and miss by a little, here by up to 0.4.
  EXPECT_TRUE(PolygonFillsRect(rect, {{10, 10}, {0.3, 0}, {0, 9.6}, {10, 0}}));
  EXPECT_TRUE(PolygonFillsRect(rect, {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 1000}}));
  EXPECT_FALSE(PolygonFillsRect(rect, {{0, 0}, {10, 0}, {10, 10}}));
  // An extra point beyond the rectangle does no harm, but one inside it means the outline dents
  // inwards.
  EXPECT_FALSE(PolygonFillsRect(rect, {{0, 0}, {10, 0}, {10, 10}, {0, 10}, {5, 5}}));
  EXPECT_FALSE(PolygonFillsRect(rect, {}));
}

TEST(Polygons, ReducesToAQuad) {
  const Quad quad{{kSquare[0], kSquare[1], kSquare[3], kSquare[2]}};
  EXPECT_EQ(PolygonToQuad(kSquare), quad);
  // The point (5, 0) lies on a straight side and is dropped, which leaves four corners. With only
  // three corners the result is an empty Quad.
  EXPECT_EQ(PolygonToQuad({{0, 0}, {5, 0}, {10, 0}, {10, 10}, {0, 10}}), quad);
  EXPECT_EQ(PolygonToQuad({{0, 0}, {10, 0}, {0, 10}}), Quad{});
}

TEST(Polygons, ClipsToARectangle) {
  const XYRect rect{0, 0, 10, 10};
  // Nothing is cut off here, yet the result starts at the second point. The comparison is exact,
  // so it also fixes this order.
  EXPECT_EQ(ClipPolygonToRect(rect, {{2, 2}, {8, 2}, {8, 8}}), (Polygon{{8, 2}, {8, 8}, {2, 2}}));
  EXPECT_EQ(ClipPolygonToRect(rect, {{-5, -5}, {15, -5}, {15, 15}, {-5, 15}}).size(), 4u);
  EXPECT_TRUE(ClipPolygonToRect(rect, {{20, 1}, {30, 1}, {30, 9}}).empty());

  // The cut corner of a square that reaches in from the right.
  XYRect bounds;
  GetPointListBounds(bounds, ClipPolygonToRect(rect, {{4, 3}, {40, 3}, {40, 7}, {4, 7}}));
  // The right end is cut from 40 to 10, which leaves a width of 6 and a height of 4.
  EXPECT_EQ(bounds, (XYRect{4, 3, 6, 4}));

  Polygon polygon{{1, 1}};
  // 1 + 1e-17 is the same double as 1, so this is a true duplicate and is skipped. 1 + 1e-15 is a
  // different number and is kept: there is no tolerance.
  AddPolygonPoint(polygon, {1 + 1e-17, 1});
  EXPECT_EQ(polygon.size(), 1u);
  AddPolygonPoint(polygon, {1, 1 + 1e-15});
  EXPECT_EQ(polygon.size(), 2u);
}

}  // namespace
}  // namespace Calvora

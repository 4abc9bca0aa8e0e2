/*
 * Checks regions by their bounds and by small pictures that Shape draws from point tests. The
 * tests cover combining regions with the result stored in an operand, building arrows, triangles
 * and frames, and placing by fractions with a given rounding.
 */
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

#include "framework/draw/CRegion.h"
#include "framework/foundation/Numeric.h"

using namespace Vantor;

namespace {

// Joins the rows without breaks, so a picture of 6 by 3 is one string of 18 characters.
std::string Shape(const CRegion& region, const CRect& window) {
  std::string shape;
  for (int y = window.top; y < window.bottom; ++y) {
    for (int x = window.left; x < window.right; ++x) shape += region.Contains({x, y}) ? '#' : '.';
  }
  return shape;
}

TEST(CRegion, CombinesIntoEitherOperand) {
  const CRegion square(0, 0, 10, 10);
  CRegion other(5, 5, 15, 15);
  CRegion result;
  // The combining calls return false when the result is empty, and the result may be an operand
  // too.
  EXPECT_FALSE(result.Union(CRegion(), result));
  EXPECT_FALSE(square.Subtract(square, result));
  EXPECT_EQ(result.GetBounds(), CRect());
  // The shared square from 5 to 10 drops out, and with it the point (7, 7).
  EXPECT_TRUE(square.Xor(other, result));
  EXPECT_FALSE(result.Contains({7, 7}));
  EXPECT_TRUE(square.Intersect(other, other));
  EXPECT_EQ(other.GetBounds(), (CRect{5, 5, 10, 10}));
  EXPECT_EQ(IntersectRegions(square, CRect{8, 0, 20, 2}).GetBounds(), (CRect{8, 0, 10, 2}));

  CRegion copy = other;
  // Moving a copy must not move the region it was copied from.
  copy.Offset(1, 1);
  EXPECT_EQ(other.GetBounds(), (CRect{5, 5, 10, 10}));
}

TEST(CRegion, BuildsSmallShapes) {
  const char* const arrows[] = {
      "....##"
      "...###"
      "....##",  // left
      "...#.."
      "..###."
      ".#####",  // up
      ".##..."
      ".###.."
      ".##...",  // right
      ".#####"
      "..###."
      "...#..",  // down
  };
  // The windows differ because the arrow's tip lies on the given point, (0, 0), in each direction,
  // while the body extends away from it.
  const CRect windows[] = {{-3, -1, 3, 2}, {-3, 0, 3, 3}, {-3, -1, 3, 2}, {-3, -2, 3, 1}};
  CRegion region;
  for (int shape = 0; shape < 4; ++shape) {
    region.SetArrow({0, 0}, 3, shape);
    EXPECT_EQ(Shape(region, windows[shape]), arrows[shape]) << shape;
  }
  const char* const triangles[] = {"#####.#..", "###.##..#", "#..##.###", "..#.#####"};
  for (int corner = 0; corner < 4; ++corner) {
    region.SetTriangle({0, 0, 3, 3}, corner);
    EXPECT_EQ(Shape(region, {0, 0, 3, 3}), triangles[corner]) << corner;
  }
  region.SetFrame({0, 0, 3, 3}, {1, 1, 2, 2});
  EXPECT_EQ(Shape(region, {0, 0, 3, 3}), "####.####");
  // An inner rectangle as large as the outer leaves no frame.
  region.SetFrame({0, 0, 3, 3}, {0, 0, 3, 3});
  EXPECT_TRUE(region.IsEmpty());
  region.SetArrow({0, 0}, 3, 8);
  EXPECT_TRUE(region.IsEmpty());
}

TEST(CRegion, AlignsAndMapsByFractions) {
  CRegion region(10, 10, 15, 20);
  // Across, 10 + 0.5 * 5 = 12.5 rounds to 13, so the region moves by 87; down, the bottom edge at
  // 20 goes to 100.
  region.AlignTo({100, 100}, 0.5, 1, RoundNearest);  // 12.5 becomes 13
  EXPECT_EQ(region.GetBounds(), (CRect{97, 90, 102, 100}));

  CRect rect{2, 5, 4, 10};
  // Left is 2 / 4 of 10 past 100, so 105; top is 5 / 10 of 5, so 2.5, which rounds to 3.
  MapRect(rect, {0, 0, 4, 10}, {100, 0, 110, 5}, RoundNearest);
  EXPECT_EQ(rect, (CRect{105, 3, 110, 5}));
  // A source without width gives no ratio, so both sides fall on the target's left edge, 7.
  MapRect(rect, {0, 0, 0, 10}, {7, 0, 110, 10}, KeepFraction);
  EXPECT_EQ(rect, (CRect{7, 3, 7, 5}));
}

TEST(CRegion, BuilderThatThrowsLeavesNothingBehind) {  // the sanitizer looks for the handle
  const auto fail = [](const CRegion&, const CRegion&, CRegion&) {
    throw std::runtime_error("no");
  };
  EXPECT_THROW(CRegion(fail, CRegion(), CRegion()), std::runtime_error);
}

}  // namespace

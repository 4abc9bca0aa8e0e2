/*
 * Checks the 3 by 3 matrices that map a unit square to a quad and back, together with the
 * rectangle and angle helpers beside them. Matrices are written row by row and act on column
 * vectors, so in a product the right factor works first.
 */
#include <gtest/gtest.h>

#include "engine/geometry/Projective.h"

namespace Calvora {
namespace {

TEST(Projective, SquareToQuadMapsCornersAndKeepsParallelogramsAffine) {
  Matrix3 matrix;
  // In a parallelogram the last corner is the sum of the two beside it, (10, 0) + (2, 5) = (12,
  // 5). The bottom row then has to be exactly 0, 0, 1.
  SquareToQuad(matrix, {{{{0, 0}, {10, 0}, {2, 5}, {12, 5}}}});
  EXPECT_EQ(matrix, (Matrix3{{10, 2, 0, 0, 5, 0, 0, 0, 1}}));

  const Quad quad{{{{3, 4}, {110, 20}, {-5, 90}, {140, 160}}}};
  SquareToQuad(matrix, quad);
  Quad mapped;
  TransformQuad({{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}}}, mapped, matrix);
  Matrix3 inverse;
  InvertMatrix(inverse, matrix);
  Quad back;
  TransformQuad(quad, back, inverse);
  for (int corner = 0; corner < 4; ++corner) {
    EXPECT_NEAR(mapped[corner].x, quad[corner].x, 1e-9);
    EXPECT_NEAR(mapped[corner].y, quad[corner].y, 1e-9);
    // Corner 2 of the unit square is (2 % 2, 2 / 2) = (0, 1), since the corners go row by row.
    EXPECT_NEAR(back[corner].x, corner % 2, 1e-9);
    EXPECT_NEAR(back[corner].y, corner / 2, 1e-9);
  }
}

TEST(Projective, ProductAppliesTheRightFactorFirstAndStaysAffine) {
  Matrix3 rotate, move;
  Matrix3::MakeRotation(rotate, -90);
  Matrix3::MakeTranslation(move, 10, 0);
  // The origin first moves to (10, 0) and then turns to (0, -10). In the other order it would end
  // at (10, 0).
  rotate.Multiply(move);
  EXPECT_TRUE(rotate.IsAffine());
  EXPECT_NE(rotate[0], 0);  // the cosine of a quarter turn is taken as computed
  Point<double> point{0, 0};
  TransformPoint(point, point, rotate);
  EXPECT_NEAR(point.x, 0, 1e-12);
  EXPECT_NEAR(point.y, -10, 1e-12);

  Matrix3 squared{{1, 2, 3, 4, 5, 6, 7, 8, 9}};
  // The matrix is its own factor, so no entry may be overwritten while it is still needed. The
  // first entry is 1*1 + 2*4 + 3*7 = 30.
  squared.Multiply(squared);
  EXPECT_EQ(squared, (Matrix3{{30, 36, 42, 66, 81, 96, 102, 126, 150}}));
}

TEST(Projective, PointAtInfinityStaysUndivided) {
  Point<double> point{-1, 5};
  // The bottom row gives -1 + 1 = 0 as the divisor, so the point is returned without dividing.
  TransformPoint(point, point, {{1, 0, 0, 0, 1, 0, 1, 0, 1}});
  EXPECT_EQ(point, (Point<double>{-1, 5}));
}

TEST(Projective, RectanglesAndAngles) {
  XYRect rect{0, 0, 0, 5};
  // A rectangle without width counts as empty, and the union is then the other one, even if that
  // is empty too.
  EXPECT_EQ(rect.Union({7, 8, -1, 0}), (XYRect{7, 8, -1, 0}));
  rect = {0, 0, 10, 10};
  EXPECT_EQ(rect.Union({50, 50, 0, 9}), (XYRect{0, 0, 10, 10}));
  EXPECT_EQ(rect.Union({-5, 5, 10, 10}), (XYRect{-5, 0, 15, 15}));
  GetPointListBounds(rect, {});
  EXPECT_EQ(rect, XYRect{});

  // Angles are not brought into one turn: directions with positive y come out above 360, so (0,
  // 10) gives 450 rather than 90. Two equal points give 0.
  const struct {
    Point<double> to;
    double angle;
  } cases[] = {{{10, 0}, 0},     {{0, -10}, 270},   {{-10, 0}, 180},  {{0, 10}, 450}, {{0, 0}, 0},
               {{10, -10}, 315}, {{-10, -10}, 225}, {{-10, 10}, 495}, {{10, 10}, 405}};
  for (const auto& [to, angle] : cases) {
    EXPECT_NEAR(GetLineAngle({0, 0}, to), angle, 1e-9) << to.x << ", " << to.y;
  }
}

}  // namespace
}  // namespace Calvora

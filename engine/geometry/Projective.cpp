/*
 * The Transform functions send each point through Map, which multiplies and, for a matrix that is
 * not affine, divides by the third coordinate. Inverses and the map onto a quad are written out in
 * closed form without a test for a zero determinant, so degenerate input shows up only in the
 * values. Because Map divides, a common factor in all nine entries of a perspective matrix makes
 * no difference to the mapped points.
 */
#include "engine/geometry/Projective.h"

#include <cmath>
#include <numbers>
#include <utility>

namespace Calvora {

namespace {

using std::numbers::pi;

Point<double> Map(const Point<double>& p, const Matrix3& m) {
  const double x = (m[1] * p.y + m[0] * p.x) + m[2];
  const double y = (m[4] * p.y + m[3] * p.x) + m[5];
  if (m.IsAffine()) return {x, y};
  const double w = (m[7] * p.y + m[6] * p.x) + m[8];
  // Such a point maps to infinity. The undivided pair is returned, which keeps its direction and
  // stays finite.
  if (w == 0) return {x, y};
  const double scale = 1 / w;
  return {x * scale, y * scale};
}

}  // namespace

void Matrix3::MakeIdentity(Matrix3& matrix) { matrix = Matrix3{}; }

void Matrix3::MakeTranslation(Matrix3& matrix, double tx, double ty) {
  matrix.m = {1, 0, tx, 0, 1, ty, 0, 0, 1};
}

void Matrix3::MakeRotation(Matrix3& matrix, double degrees) {
  const double radians = pi * degrees / 180;
  const double cosine = std::cos(radians);
  const double sine = std::sin(radians);
  // With y growing downward, 90 degrees takes (1, 0) to about (0, 1), from right to down.
  matrix.m = {cosine, -sine, 0, sine, cosine, 0, 0, 0, 1};
}

void Matrix3::MakeScale(Matrix3& matrix, double sx, double sy) {
  matrix.m = {sx, 0, 0, 0, sy, 0, 0, 0, 1};
}

void Matrix3::MakeFlip(Matrix3& matrix, bool flipX, bool flipY) {
  MakeScale(matrix, flipX ? -1 : 1, flipY ? -1 : 1);
}

Matrix3& Matrix3::Multiply(const Matrix3& other) {
  // Collected apart from m, whose entries are still being read; this also lets a matrix be
  // multiplied by itself.
  std::array<double, 9> product;
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      product[row * 3 + column] =
          ((m[row * 3] * other[column] + 0.0) + m[row * 3 + 1] * other[3 + column]) +
          m[row * 3 + 2] * other[6 + column];
    }
  }
  m = product;
  return *this;
}

void InvertMatrix(Matrix3& result, const Matrix3& m) {
  if (m[6] == 0 && m[7] == 0) {
    const double d = m[0] * m[4] - m[3] * m[1];
    result.m = {m[4], -m[1], m[5] * m[1] - m[2] * m[4], -m[3], m[0], m[2] * m[3] - m[5] * m[0], 0,
                0,    d};
    // The last entry becomes d / d, exactly 1, so the inverse of an affine matrix passes IsAffine
    // too. Scales of 2 and 4 give d = 8 and the entries 4 / 8 = 0.5 and 2 / 8 = 0.25. When d is 0
    // the entries become infinities or NaNs.
    for (double& entry : result.m) entry /= d;
    return;
  }
  // The adjugate, not divided by the determinant.
  result.m = {m[8] * m[4] - m[5] * m[7], m[2] * m[7] - m[8] * m[1], m[5] * m[1] - m[2] * m[4],
              m[5] * m[6] - m[8] * m[3], m[8] * m[0] - m[2] * m[6], m[2] * m[3] - m[5] * m[0],
              m[3] * m[7] - m[6] * m[4], m[6] * m[1] - m[0] * m[7], m[0] * m[4] - m[3] * m[1]};
}

Matrix3 Invert(const Matrix3& source) {
  Matrix3 inverse;
  InvertMatrix(inverse, source);
  return inverse;
}

void TransformPoint(const Point<double>& source, Point<double>& result, const Matrix3& matrix) {
  // Map returns by value, so the source is read completely before the result is written, even when
  // they are one object.
  result = Map(source, matrix);
}

void TransformQuad(const Quad& source, Quad& result, const Matrix3& matrix) {
  for (int corner = 0; corner < 4; ++corner) result[corner] = Map(source[corner], matrix);
}

void TransformSegment(const Segment& source, Segment& result, const Matrix3& matrix) {
  result.second = Map(source.second, matrix);
  result.first = Map(source.first, matrix);
}

void TransformPolygon(Polygon source, Polygon& result, const Matrix3& matrix) {
  for (Point<double>& point : source) point = Map(point, matrix);
  result = std::move(source);
}

void SquareToQuad(Matrix3& result, const Quad& q) {
  Matrix3::MakeIdentity(result);
  // How far the quad is from a parallelogram. When both are 0, the map is affine and needs no
  // division.
  const double sx = q[0].x - q[1].x + q[3].x - q[2].x;
  const double sy = q[0].y - q[1].y + q[3].y - q[2].y;
  if (sx == 0 && sy == 0) {
    result.m = {q[1].x - q[0].x,
                q[3].x - q[1].x,
                q[0].x,
                q[1].y - q[0].y,
                q[3].y - q[1].y,
                q[0].y,
                0,
                0,
                1};
    return;
  }
  const double dx1 = q[1].x - q[3].x, dx2 = q[2].x - q[3].x;
  const double dy1 = q[1].y - q[3].y, dy2 = q[2].y - q[3].y;
  // Zero when corners 1, 2 and 3 lie in a line. For the corners (0, 0), (4, 0), (0, 4), (3, 3) it
  // is -8, and m6 and m7 are both 0.5. The point (1, 1) then maps to 6 / (1 + 0.5 + 0.5) = 3 in x
  // and in y, which is corner 3.
  const double den = dy2 * dx1 - dy1 * dx2;
  const double m6 = (dy2 * sx - sy * dx2) / den;
  const double m7 = (sy * dx1 - dy1 * sx) / den;
  result.m = {m6 * q[1].x + (q[1].x - q[0].x),
              m7 * q[2].x + (q[2].x - q[0].x),
              q[0].x,
              m6 * q[1].y + (q[1].y - q[0].y),
              m7 * q[2].y + (q[2].y - q[0].y),
              q[0].y,
              m6,
              m7,
              1};
}

double GetLineAngle(const Point<double>& from, const Point<double>& to) {
  const double dx = to.x - from.x;
  const double dy = -(to.y - from.y);
  // A vertical line would divide by zero below. Two equal points give 0.
  if (dx == 0) return dy > 0 ? 270 : dy < 0 ? 450 : 0;
  // The angle is found for the first quadrant, mirrored into the right one, then turned round by
  // 360 - theta. Up and right, from (0, 0) to (1, -1), gives 315; down and right, to (1, 1), gives
  // 405.
  double theta = std::atan(std::abs(dy / dx)) * 180 / pi;
  if (dx < 0) theta = 180 - theta;
  if (dy < 0) theta = -theta;
  return theta == 0 ? 0 : 360 - theta;
}

}  // namespace Calvora

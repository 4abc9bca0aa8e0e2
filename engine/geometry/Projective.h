// Projective maps between positions of the edited picture, planes and views.
//
// Nothing fails: a degenerate map gives infinities or NaNs, which reach the caller.
#pragma once

#include <array>

#include "engine/geometry/Point.h"

namespace Calvora {

// Nine doubles in row-major order that map the column vector (x, y, 1). Affine when the last row
// is exactly (0, 0, 1).
struct Matrix3 {
  std::array<double, 9> m{1, 0, 0, 0, 1, 0, 0, 0, 1};

  double& operator[](int entry) { return m[entry]; }
  double operator[](int entry) const { return m[entry]; }

  static void MakeIdentity(Matrix3& matrix);
  static void MakeTranslation(Matrix3& matrix, double tx, double ty);
  static void MakeRotation(Matrix3& matrix, double degrees);  // clockwise on screen
  static void MakeScale(Matrix3& matrix, double sx, double sy);
  static void MakeFlip(Matrix3& matrix, bool flipX, bool flipY);

  bool IsAffine() const { return m[6] == 0 && m[7] == 0 && m[8] == 1; }

  // this = this * other: the product applies other first.
  Matrix3& Multiply(const Matrix3& other);

  friend bool operator==(const Matrix3&, const Matrix3&) = default;
};

// Exact for affine matrices, up to a scale for others. The two are distinct objects.
void InvertMatrix(Matrix3& result, const Matrix3& source);
Matrix3 Invert(const Matrix3& source);

// Source and result may be the same object.
void TransformPoint(const Point<double>& source, Point<double>& result, const Matrix3& matrix);
void TransformQuad(const Quad& source, Quad& result, const Matrix3& matrix);
void TransformSegment(const Segment& source, Segment& result, const Matrix3& matrix);
void TransformPolygon(Polygon source, Polygon& result, const Matrix3& matrix);

// The map from the unit square onto the quad.
void SquareToQuad(Matrix3& result, const Quad& quad);

// Degrees, in (180, 540) or 0: right is 0, up is 270, left is 180, down is 450.
double GetLineAngle(const Point<double>& from, const Point<double>& to);

}  // namespace Calvora

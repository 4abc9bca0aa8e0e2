// Positions of the edited picture and the projective maps between them.
//
// Image coordinates have x growing to the right and y growing downward. Every type here is a plain
// value. Nothing fails: a degenerate map gives infinities or NaNs, which reach the caller.
#pragma once

#include <array>
#include <vector>

namespace Calvora {

template <typename T>
struct Point {
  T x{};
  T y{};
  friend bool operator==(const Point&, const Point&) = default;
  friend Point operator+(const Point& a, const Point& b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(const Point& a, const Point& b) { return {a.x - b.x, a.y - b.y}; }
  friend Point operator*(const Point& p, T factor) { return {p.x * factor, p.y * factor}; }
};

using Polygon = std::vector<Point<double>>;  // the last point connects back to the first

struct Segment {
  Point<double> first;
  Point<double> second;
};

// Empty when width or height is not positive; a NaN size does not make it empty.
struct XYRect {
  double x = 0;
  double y = 0;
  double width = 0;
  double height = 0;

  bool IsEmpty() const { return width <= 0 || height <= 0; }
  double Right() const { return x + width; }
  double Bottom() const { return y + height; }

  XYRect& Union(const XYRect& other);
  static void UnionOf(const XYRect& first, XYRect& result, const XYRect& second);

  friend bool operator==(const XYRect&, const XYRect&) = default;
};

// Four corners in Z order: the images of the unit square's (0, 0), (1, 0), (0, 1) and (1, 1).
// Walking around the outline visits corners 0, 1, 3, 2.
struct Quad {
  std::array<Point<double>, 4> corners;

  Point<double>& operator[](int corner) { return corners[corner]; }
  const Point<double>& operator[](int corner) const { return corners[corner]; }

  static void GetBounds(XYRect& result, const Quad& quad);

  friend bool operator==(const Quad&, const Quad&) = default;
};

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

// Source and result may be the same object.
void TransformPoint(const Point<double>& source, Point<double>& result, const Matrix3& matrix);
void TransformQuad(const Quad& source, Quad& result, const Matrix3& matrix);
void TransformSegment(const Segment& source, Segment& result, const Matrix3& matrix);
void TransformPolygon(Polygon source, Polygon& result, const Matrix3& matrix);

// The map from the unit square onto the quad.
void SquareToQuad(Matrix3& result, const Quad& quad);

void GetPointListBounds(XYRect& result, const Polygon& points);

// Degrees, in (180, 540) or 0: right is 0, up is 270, left is 180, down is 450.
double GetLineAngle(const Point<double>& from, const Point<double>& to);

}  // namespace Calvora

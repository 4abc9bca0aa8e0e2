// Positions of the edited picture, and the figures made of them: plain values.
//
// Image coordinates have x growing to the right and y growing downward.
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

void GetPointListBounds(XYRect& result, const Polygon& points);

}  // namespace Calvora

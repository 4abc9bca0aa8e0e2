/*
 * Computes bounding rectangles of point sets and unites them. Empty rectangles add nothing to a
 * union, and an empty list of points gives a default one.
 */
#include "engine/geometry/Point.h"

#include <algorithm>

namespace Calvora {

namespace {

template <typename Points>
XYRect BoundsOf(const Points& points) {
  // Reads the first point unchecked, so callers must rule out an empty list.
  double left = points[0].x, right = left, top = points[0].y, bottom = top;
  for (const Point<double>& p : points) {
    left = std::min(left, p.x);
    right = std::max(right, p.x);
    top = std::min(top, p.y);
    bottom = std::max(bottom, p.y);
  }
  return {left, top, right - left, bottom - top};
}

}  // namespace

XYRect& XYRect::Union(const XYRect& other) {
  if (IsEmpty()) return *this = other;
  if (other.IsEmpty()) return *this;
  // Right and bottom are taken before x and y change, since they depend on them.
  const double right = std::max(Right(), other.Right());
  const double bottom = std::max(Bottom(), other.Bottom());
  x = std::min(x, other.x);
  y = std::min(y, other.y);
  width = right - x;
  height = bottom - y;
  return *this;
}

void XYRect::UnionOf(const XYRect& first, XYRect& result, const XYRect& second) {
  // Works on a copy, so `result` may be the same object as either input.
  XYRect united = first;
  united.Union(second);
  result = united;
}

void Quad::GetBounds(XYRect& result, const Quad& quad) { result = BoundsOf(quad.corners); }

void GetPointListBounds(XYRect& result, const Polygon& points) {
  result = points.empty() ? XYRect{} : BoundsOf(points);
}

}  // namespace Calvora

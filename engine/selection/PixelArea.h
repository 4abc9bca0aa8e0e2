// From positions on planes to whole pixels, and from pixels to places in the picture.
#pragma once

#include <algorithm>
#include <cmath>

#include "engine/geometry/Polygons.h"
#include "engine/image/IntRect.h"

namespace Calvora {

// The part inside the bounds of a rectangle of whole numbers. Near a plane's horizon it can reach
// farther than an int counts.
inline IntRect CutToPixels(double left, double top, double right, double bottom,
                           const IntRect& bounds) {
  left = std::max<double>(left, bounds.x);
  top = std::max<double>(top, bounds.y);
  right = std::min<double>(right, bounds.Right());
  bottom = std::min<double>(bottom, bounds.Bottom());
  if (!(left < right && top < bottom)) return {};  // also for NaN
  return {static_cast<int>(left), static_cast<int>(top), static_cast<int>(right - left),
          static_cast<int>(bottom - top)};
}

// The rectangle with each value rounded, as far as it lies in the bounds.
inline IntRect RoundToPixels(const XYRect& rect, const IntRect& bounds) {
  const double x = RoundHalfAway(rect.x), y = RoundHalfAway(rect.y);
  return CutToPixels(x, y, x + RoundHalfAway(rect.width), y + RoundHalfAway(rect.height), bounds);
}

// All pixels that the rectangle touches, however small it is. What lies in it touches no others.
inline IntRect CoverPixels(const XYRect& rect, const IntRect& bounds) {
  return CutToPixels(std::floor(rect.x), std::floor(rect.y), std::floor(rect.Right()) + 1,
                     std::floor(rect.Bottom()) + 1, bounds);
}

// The smallest rectangle with both in it.
inline IntRect Unite(const IntRect& a, const IntRect& b) {
  if (a.IsEmpty()) return b;
  if (b.IsEmpty()) return a;
  const int x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, static_cast<int>(std::max(a.Right(), b.Right()) - x),
          static_cast<int>(std::max(a.Bottom(), b.Bottom()) - y)};
}

// From a rectangle of so many pixels onto a quad of the picture.
inline Matrix3 MapPixelsTo(const Quad& quad, double width, double height) {
  Matrix3 matrix, scale;
  SquareToQuad(matrix, quad);
  Matrix3::MakeScale(scale, 1 / width, 1 / height);
  return matrix.Multiply(scale);
}

// From one quad of the picture onto another.
inline Matrix3 MapQuadOnto(const Quad& from, const Quad& to) {
  Matrix3 toFrom, toTo;
  SquareToQuad(toFrom, from);
  SquareToQuad(toTo, to);
  return toTo.Multiply(Invert(toFrom));
}

}  // namespace Calvora

// Between the framework's rectangles and the system's; borders and middles of rectangles.
#pragma once

#include <algorithm>

#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

namespace Vantor {

inline RECT ToRECT(const CRect& rect) { return {rect.left, rect.top, rect.right, rect.bottom}; }
inline CRect ToCRect(const RECT& rect) { return {rect.left, rect.top, rect.right, rect.bottom}; }

// What a border leaves of a rectangle; `insets` holds the widths of its four sides.
inline CRect ShrinkBy(const CRect& rect, const CRect& insets) {
  return {AddWithin(rect.left, insets.left), AddWithin(rect.top, insets.top),
          SubtractWithin(rect.right, insets.right), SubtractWithin(rect.bottom, insets.bottom)};
}
inline CRect GrowBy(const CRect& rect, const CRect& outsets) {
  return {SubtractWithin(rect.left, outsets.left), SubtractWithin(rect.top, outsets.top),
          AddWithin(rect.right, outsets.right), AddWithin(rect.bottom, outsets.bottom)};
}

inline CPoint GetMiddle(const CRect& rect) {
  return {rect.left + rect.GetWidth() / 2, rect.top + rect.GetHeight() / 2};
}

// The pixel of the rectangle that is nearest to the point; the top left of an empty one.
inline CPoint PinTo(const CRect& rect, CPoint p) {
  return {std::max(std::min(p.x, rect.right - 1), rect.left),
          std::max(std::min(p.y, rect.bottom - 1), rect.top)};
}

}  // namespace Vantor

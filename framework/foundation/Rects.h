// Between the framework's rectangles and the system's, and rectangles inside borders.
#pragma once

#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

namespace Vantor {

inline RECT ToRECT(const CRect& rect) { return {rect.left, rect.top, rect.right, rect.bottom}; }
inline CRect ToCRect(const RECT& rect) { return {rect.left, rect.top, rect.right, rect.bottom}; }

// What a border leaves of a rectangle; `insets` holds the widths of its four sides.
inline CRect ShrinkBy(const CRect& rect, const CRect& insets) {
  return {rect.left + insets.left, rect.top + insets.top, rect.right - insets.right,
          rect.bottom - insets.bottom};
}

}  // namespace Vantor

// Points and rectangles.
#pragma once

#include <algorithm>

#include "platform/Types.h"

namespace Platform {

// The point in a mouse message's lParam.
inline POINT PointOf(LPARAM packed) {
  const auto bits = static_cast<ULONG_PTR>(packed);
  return {static_cast<SHORT>(LOWORD(bits)), static_cast<SHORT>(HIWORD(bits))};
}

inline bool IsEmpty(const RECT& rect) { return rect.left >= rect.right || rect.top >= rect.bottom; }

inline bool SameRect(const RECT& a, const RECT& b) {
  return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

inline bool Holds(const RECT& rect, POINT point) {
  return point.x >= rect.left && point.x < rect.right && point.y >= rect.top &&
         point.y < rect.bottom;
}

// Nothing lies further from (0, 0). Sums that would end there, so that sizes and further sums never
// leave the range of a number.
inline constexpr LONG kFarthest = 1 << 29;
inline LONG Sum(std::int64_t a, std::int64_t b) {
  return static_cast<LONG>(std::clamp<std::int64_t>(a + b, -kFarthest, kFarthest));
}

inline RECT Moved(const RECT& rect, POINT by) {
  return {Sum(rect.left, by.x), Sum(rect.top, by.y), Sum(rect.right, by.x), Sum(rect.bottom, by.y)};
}

// Smaller by as much on all four sides.
inline RECT Inset(const RECT& rect, std::int64_t by) {
  return {Sum(rect.left, by), Sum(rect.top, by), Sum(rect.right, -by), Sum(rect.bottom, -by)};
}

inline RECT IntersectionOf(const RECT& a, const RECT& b) {
  return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
          std::min(a.bottom, b.bottom)};
}

}  // namespace Platform

// Points and rectangles in whole pixels.
#pragma once

#include <algorithm>
#include <cstdint>

namespace Vantor {

struct CPoint {
  std::int32_t x = 0;
  std::int32_t y = 0;

  bool operator==(const CPoint&) const = default;
  CPoint operator+(CPoint other) const { return {x + other.x, y + other.y}; }
  CPoint operator-(CPoint other) const { return {x - other.x, y - other.y}; }
  CPoint operator-() const { return {-x, -y}; }
};

// Right and bottom are exclusive.
struct CRect {
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t right = 0;
  std::int32_t bottom = 0;

  bool operator==(const CRect&) const = default;
  std::int32_t GetWidth() const { return right - left; }
  std::int32_t GetHeight() const { return bottom - top; }
  CPoint GetTopLeft() const { return {left, top}; }
  bool IsEmpty() const { return left >= right || top >= bottom; }
  bool Contains(CPoint p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }

  void Offset(std::int32_t dx, std::int32_t dy) {
    left += dx;
    top += dy;
    right += dx;
    bottom += dy;
  }

  // Empty (all zero) when the two have no pixel in common.
  CRect Intersect(const CRect& other) const {
    const CRect common{std::max(left, other.left), std::max(top, other.top),
                       std::min(right, other.right), std::min(bottom, other.bottom)};
    return common.IsEmpty() ? CRect{} : common;
  }

  // The smallest rectangle around both; an empty one counts for nothing.
  CRect Union(const CRect& other) const {
    if (other.IsEmpty()) return *this;
    if (IsEmpty()) return other;
    return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
            std::max(bottom, other.bottom)};
  }
};

}  // namespace Vantor

// Points and rectangles in whole pixels.
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace Vantor {

// Sums and differences end where numbers do: what lies beyond is as far away.
constexpr std::int32_t AddWithin(std::int64_t a, std::int64_t b) {
  using Limits = std::numeric_limits<std::int32_t>;
  return static_cast<std::int32_t>(std::clamp<std::int64_t>(a + b, Limits::min(), Limits::max()));
}
constexpr std::int32_t SubtractWithin(std::int64_t a, std::int64_t b) { return AddWithin(a, -b); }

struct CPoint {
  std::int32_t x = 0;
  std::int32_t y = 0;

  bool operator==(const CPoint&) const = default;
  CPoint operator+(CPoint other) const { return {AddWithin(x, other.x), AddWithin(y, other.y)}; }
  CPoint operator-(CPoint other) const {
    return {SubtractWithin(x, other.x), SubtractWithin(y, other.y)};
  }
  CPoint operator-() const { return {SubtractWithin(0, x), SubtractWithin(0, y)}; }
};

// Right and bottom are exclusive.
struct CRect {
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t right = 0;
  std::int32_t bottom = 0;

  bool operator==(const CRect&) const = default;
  std::int32_t GetWidth() const { return SubtractWithin(right, left); }
  std::int32_t GetHeight() const { return SubtractWithin(bottom, top); }
  CPoint GetTopLeft() const { return {left, top}; }
  bool IsEmpty() const { return left >= right || top >= bottom; }
  bool Contains(CPoint p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }

  void Offset(std::int32_t dx, std::int32_t dy) {
    left = AddWithin(left, dx);
    top = AddWithin(top, dy);
    right = AddWithin(right, dx);
    bottom = AddWithin(bottom, dy);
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

// Whole-pixel sizes and rectangles.
#pragma once

#include <algorithm>
#include <cstdint>

#include "engine/geometry/Projective.h"

namespace Calvora {

using IntPoint = Point<std::int32_t>;

struct IntSize {
  std::int32_t width = 0;
  std::int32_t height = 0;
  friend bool operator==(const IntSize&, const IntSize&) = default;
};

// Empty when width or height is below 1. Edges have 64 bits, because x + width may not fit in 32.
struct IntRect {
  std::int32_t x = 0;
  std::int32_t y = 0;
  std::int32_t width = 0;
  std::int32_t height = 0;

  static constexpr IntRect Of(IntSize size) { return {0, 0, size.width, size.height}; }

  constexpr bool IsEmpty() const { return width < 1 || height < 1; }
  constexpr std::int64_t Right() const { return std::int64_t{x} + width; }
  constexpr std::int64_t Bottom() const { return std::int64_t{y} + height; }

  constexpr bool Contains(std::int32_t px, std::int32_t py) const {
    return px >= x && px < Right() && py >= y && py < Bottom();
  }

  // The common part, (0, 0, 0, 0) when there is none.
  constexpr IntRect Intersect(const IntRect& other) const {
    return other.Clip(x, y, Right(), Bottom());
  }

  // The part of this rectangle between the given edges, however far out they lie.
  constexpr IntRect Clip(std::int64_t left, std::int64_t top, std::int64_t right,
                         std::int64_t bottom) const {
    left = std::max<std::int64_t>(left, x);
    top = std::max<std::int64_t>(top, y);
    right = std::min(right, Right());
    bottom = std::min(bottom, Bottom());
    if (left >= right || top >= bottom) return {};
    return {static_cast<std::int32_t>(left), static_cast<std::int32_t>(top),
            static_cast<std::int32_t>(right - left), static_cast<std::int32_t>(bottom - top)};
  }

  friend bool operator==(const IntRect&, const IntRect&) = default;
};

}  // namespace Calvora

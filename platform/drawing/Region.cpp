/*
 * Wraps a pixman region, which holds an area as boxes that do not overlap, as a C++ value. The
 * constructors set up `region_`, and the operations change it in place and return the object, so
 * that calls can be chained.
 */
#include "platform/Region.h"

#include <utility>

namespace Platform {

// A rectangle without area, or with its sides swapped, becomes the empty region.
Region::Region(const RECT& rect) {
  if (rect.right <= rect.left || rect.bottom <= rect.top) {
    pixman_region32_init(&region_);
    return;
  }
  const pixman_box32_t box{rect.left, rect.top, rect.right, rect.bottom};
  pixman_region32_init_with_extents(&region_, &box);
}

// The boxes may overlap and come in any order; pixman sorts and merges them.
Region::Region(std::span<const pixman_box32_t> boxes) {
  pixman_region32_init_rects(&region_, boxes.data(), static_cast<int>(boxes.size()));
}

Region::Region(Region&& other) noexcept : Region() { std::swap(region_, other.region_); }

Region& Region::operator=(const Region& other) {
  pixman_region32_copy(&region_, &other.region_);
  return *this;
}

// The old contents go to `other`, which releases them when it is destroyed.
Region& Region::operator=(Region&& other) noexcept {
  std::swap(region_, other.region_);
  return *this;
}

RECT Region::Bounds() const {
  const pixman_box32_t* box = pixman_region32_extents(&region_);
  return {box->x1, box->y1, box->x2, box->y2};
}

bool Region::Contains(POINT point) const {
  return pixman_region32_contains_point(&region_, point.x, point.y, nullptr);
}

// The span points into the region's own storage, so it must not be used after the region has
// changed or gone.
std::span<const pixman_box32_t> Region::Boxes() const {
  int count = 0;
  const pixman_box32_t* boxes = pixman_region32_rectangles(&region_, &count);
  return {boxes, static_cast<std::size_t>(count)};
}

// Pixman lets the result be one of the operands, so no temporary region is needed here or in the
// two methods below.
Region& Region::Unite(const Region& other) {
  pixman_region32_union(&region_, &region_, &other.region_);
  return *this;
}

Region& Region::Intersect(const Region& other) {
  pixman_region32_intersect(&region_, &region_, &other.region_);
  return *this;
}

Region& Region::Subtract(const Region& other) {
  pixman_region32_subtract(&region_, &region_, &other.region_);
  return *this;
}

Region& Region::Offset(int dx, int dy) {
  pixman_region32_translate(&region_, dx, dy);
  return *this;
}

}  // namespace Platform

// Sets of pixels as bands of rectangles.
#pragma once

#include <pixman.h>

#include <span>

#include "platform/Types.h"

namespace Platform {

class Region {
 public:
  Region() { pixman_region32_init(&region_); }
  explicit Region(const RECT& rect);                       // empty when the rectangle is
  explicit Region(std::span<const pixman_box32_t> boxes);  // in any order, may overlap
  Region(const Region& other) : Region() { *this = other; }
  Region(Region&& other) noexcept;
  ~Region() { pixman_region32_fini(&region_); }
  Region& operator=(const Region& other);
  Region& operator=(Region&& other) noexcept;

  bool IsEmpty() const { return !pixman_region32_not_empty(&region_); }
  RECT Bounds() const;
  bool Contains(POINT point) const;
  std::span<const pixman_box32_t> Boxes() const;  // banded: top to bottom, then left to right

  Region& Unite(const Region& other);
  Region& Intersect(const Region& other);
  Region& Subtract(const Region& other);
  Region& Offset(int dx, int dy);

  friend bool operator==(const Region& a, const Region& b) {
    return pixman_region32_equal(&a.region_, &b.region_);
  }

 private:
  // Pixman takes non-const pointers even where it only reads.
  mutable pixman_region32_t region_;
};

// The set behind a region handle of the drawing calls.
Region& RegionOf(HRGN handle);

}  // namespace Platform

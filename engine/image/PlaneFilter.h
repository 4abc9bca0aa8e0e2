// Smooths a plane of floats in place. Beyond its edges a plane continues with its edge cells.
#pragma once

#include <optional>

#include "engine/image/GaussianBlur.h"

namespace Calvora {

class PlaneFilter {
 public:
  // Target and mask stay the caller's and must outlive the filter. Cells where the mask is 0 are
  // never written. Throws bad_alloc_image.
  PlaneFilter(float* const* target, IntSize size, const unsigned char* const* mask = nullptr);

  // Smooths the rectangle, which lies inside the plane. Sigma is positive.
  void GaussianBlur(const IntRect& rect, float sigma);

  // Makes the blur's kernel, which stays until another sigma is asked for. GaussianBlur does it
  // itself; whoever wants no failure later calls this first.
  void SetSigma(float sigma);

  // Replaces every cell of the rectangle by the mean of the square of 2 * radius + 1 cells around
  // it, as the plane was before. Needs a mask. Returns the largest change of a cell. Its cost does
  // not depend on the radius.
  float BoxSweep(const IntRect& rect, int radius);

 private:
  IntSize size_;
  float* const* target_;
  PlaneRows<float> scratch_;  // the means along the rows
  const unsigned char* const* mask_;
  PlaneRows<double> sums_;  // one row, of every column's sum
  std::optional<Calvora::GaussianBlur> blur_;
  float sigma_ = 0;
};

}  // namespace Calvora

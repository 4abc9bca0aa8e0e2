/*
 * Smooths the caller's plane in place, either with a Gaussian kernel or with a box mean. The
 * kernel is kept between calls and rebuilt when sigma changes. BoxSweep works in two passes: means
 * along the rows go to the scratch plane, then running sums down its columns give the final means.
 * Since the second pass reads only scratch rows for its sums, it can overwrite the target as it
 * goes.
 */
#include "engine/image/PlaneFilter.h"

#include <cmath>

#include "processor/Vectorized.h"

namespace Calvora {

PlaneFilter::PlaneFilter(float* const* target, IntSize size, const unsigned char* const* mask)
    : size_(size),
      target_(target),
      scratch_(AllocatePlaneRows(size)),
      mask_(mask),
      sums_(AllocatePlaneRows<double>({size.width, 1})) {}

void PlaneFilter::SetSigma(float sigma) {
  if (blur_ && sigma == sigma_) return;
  blur_.emplace(size_, sigma);
  // Stored after emplace: if that throws, blur_ is left empty and the next call builds the kernel
  // again, even for the same sigma.
  sigma_ = sigma;
}

void PlaneFilter::GaussianBlur(const IntRect& rect, float sigma) {
  SetSigma(sigma);
  blur_->Run(
      rect, [&](int y, float* cells) { std::copy_n(target_[y], size_.width, cells); },
      [&](int y, const float* cells) {
        // These cells count from the rectangle's left edge, whereas the rows read above are whole
        // rows of the plane.
        for (int x = 0; x < rect.width; ++x) {
          if (!mask_ || mask_[y][rect.x + x]) target_[y][rect.x + x] = cells[x];
        }
      });
}

namespace {

// The means of a row's cells over 2 * radius + 1 of them, for four rows at a time: each mean waits
// for the one before it in its row, but not for those of other rows.
struct MeanOfRows {
  template <int kRows>
  [[gnu::always_inline]] static inline void Rows(const float* const* source, float* const* result,
                                                 int width, int radius) {
    const double size = 2 * radius + 1;
    double sums[kRows];
    for (int i = 0; i < kRows; ++i) {
      // The window at column 0 reaches radius cells past the edge, each standing for cell 0; the
      // loop adds columns 0 to radius.
      sums[i] = static_cast<float>(radius) * source[i][0];
      for (int x = 0; x <= radius; ++x) sums[i] += source[i][std::min(x, width - 1)];
    }
    for (int x = 0; x < width; ++x) {
      // For radius 1 and cells 3, 6, 9 the sum starts at 3 + 3 + 6 = 12, mean 4. Then 9 enters and
      // 3 leaves: 18, mean 6. At the end 9 enters again and 3 leaves: 24, mean 8.
      const int entering = std::min(x + radius + 1, width - 1);
      const int leaving = std::max(x - radius, 0);
      for (int i = 0; i < kRows; ++i) {
        result[i][x] = static_cast<float>(sums[i] / size);
        sums[i] += static_cast<double>(source[i][entering]) - source[i][leaving];
      }
    }
  }

  // Result must not be the source: cells up to radius behind the one just written are still to be
  // read.
  VECTORIZED void Run(const float* const* source, float* const* result, int width, int height,
                      int radius) {
    int y = 0;
    for (; y + 4 <= height; y += 4) Rows<4>(source + y, result + y, width, radius);
    for (; y < height; ++y) Rows<1>(source + y, result + y, width, radius);
  }
};

struct AdvanceSums {
  VECTORIZED void Run(double* sums, const float* entering, const float* leaving, int count) {
    // Widened before subtracting, so that the difference is not rounded to float and the error
    // carried down the column.
    for (int x = 0; x < count; ++x) sums[x] += static_cast<double>(entering[x]) - leaving[x];
  }
};

struct StoreMeans {
  VECTORIZED float Run(const double* sums, double size, const unsigned char* mask, float* cells,
                       int count) {
    float largest = 0;
    for (int x = 0; x < count; ++x) {
      // Where the mask is 0 the cell gets its own value back and counts as a change of 0.
      const float mean = mask[x] ? static_cast<float>(sums[x] / size) : cells[x];
      const float change = std::fabs(cells[x] - mean);
      largest = change > largest ? change : largest;
      cells[x] = mean;
    }
    return largest;
  }
};

}  // namespace

float PlaneFilter::BoxSweep(const IntRect& rect, int radius) {
  if (rect.IsEmpty()) return 0;
  // The whole plane is averaged, not just the rectangle's rows, because the column sums start at
  // row 0 and reach radius rows past the rectangle.
  Processor::Run<MeanOfRows>(static_cast<const float* const*>(target_), scratch_.get(), size_.width,
                             size_.height, radius);

  // One running sum for every column, advanced row by row.
  const auto scratchRow = [&](int y) {
    return scratch_[std::clamp(y, 0, size_.height - 1)] + rect.x;
  };
  double* sums = sums_[0];
  for (int x = 0; x < rect.width; ++x) {
    sums[x] = static_cast<float>(radius) * scratchRow(0)[x];
    for (int y = 0; y <= radius; ++y) sums[x] += scratchRow(y)[x];
  }
  float largest = 0;
  // The sums begin centred on row 0 and move one row at a time, so rows above the rectangle only
  // advance them.
  for (int y = 0; y < rect.Bottom(); ++y) {
    if (y >= rect.y) {
      const float change =
          Processor::Run<StoreMeans>(static_cast<const double*>(sums), 2.0 * radius + 1,
                                     mask_[y] + rect.x, target_[y] + rect.x, rect.width);
      largest = std::max(largest, change);
    }
    // Moves the window from row y to y + 1, hence after row y is stored.
    Processor::Run<AdvanceSums>(sums, static_cast<const float*>(scratchRow(y + radius + 1)),
                                static_cast<const float*>(scratchRow(y - radius)), rect.width);
  }
  return largest;
}

}  // namespace Calvora

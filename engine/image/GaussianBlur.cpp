#include "engine/image/GaussianBlur.h"

#include <cmath>

#include "processor/Vectorized.h"

namespace Calvora {
namespace {

// Adds up taps for a run of cells. The order in which one cell's taps are added is part of the
// result: it decides whether a sum that should be 255 is truncated to 254.
struct SumTaps {
  template <class Tap>
  VECTORIZED void Run(const Tap* taps, std::size_t tapCount, std::ptrdiff_t offset, float* result,
                      int count) {
    using Lanes [[gnu::vector_size(32), gnu::aligned(4), gnu::may_alias]] = float;
    constexpr int kBlock = 6;
    int x = 0;
    for (; x + kBlock * 8 <= count; x += kBlock * 8) {
      Lanes sums[kBlock];
      const float* cells = taps[0].cells + offset + x;
#pragma GCC unroll 6
      for (int i = 0; i < kBlock; ++i) {
        sums[i] = *reinterpret_cast<const Lanes*>(cells + i * 8) * taps[0].weight;
      }
      for (std::size_t k = 1; k < tapCount; ++k) {
        cells = taps[k].cells + offset + x;
#pragma GCC unroll 6
        for (int i = 0; i < kBlock; ++i) {
          sums[i] += *reinterpret_cast<const Lanes*>(cells + i * 8) * taps[k].weight;
        }
      }
#pragma GCC unroll 6
      for (int i = 0; i < kBlock; ++i) *reinterpret_cast<Lanes*>(result + x + i * 8) = sums[i];
    }
    for (; x + 8 <= count; x += 8) {
      Lanes sum = *reinterpret_cast<const Lanes*>(taps[0].cells + offset + x) * taps[0].weight;
      for (std::size_t k = 1; k < tapCount; ++k) {
        sum += *reinterpret_cast<const Lanes*>(taps[k].cells + offset + x) * taps[k].weight;
      }
      *reinterpret_cast<Lanes*>(result + x) = sum;
    }
    for (; x < count; ++x) {
      float sum = taps[0].cells[offset + x] * taps[0].weight;
      for (std::size_t k = 1; k < tapCount; ++k) sum += taps[k].cells[offset + x] * taps[k].weight;
      result[x] = sum;
    }
  }
};

}  // namespace

GaussianBlur::GaussianBlur(IntSize size, float sigma) try : size_(size) {
  MakeKernel(sigma);
  MakeRowTaps();
  ringHeight_ = std::clamp(2 * radius_ + kBatch, 1, std::max(1, size.height));
  ring_ = AllocatePlaneRows({size.width, ringHeight_});
  results_ = AllocatePlaneRows({size.width, kBatch});
  for (auto& taps : columnTaps_) taps.reserve(std::min(2 * radius_ + 1, size.height + 2));
} catch (const std::bad_alloc&) {
  throw bad_alloc_image();
}

void GaussianBlur::MakeKernel(float sigma) {
  const double radius = std::floor(sigma + 0.999999999);
  if (!(radius >= 0 && radius < (1 << 28))) throw bad_alloc_image();
  radius_ = static_cast<int>(radius);
  kernel_.resize(2 * radius_ + 1);
  float sum = 0;
  for (int i = 0; i <= 2 * radius_; ++i) {
    const float distance = radius_ == 0 ? 0 : static_cast<float>(i - radius_) / sigma;
    kernel_[i] = std::pow(2.0f, -(distance * distance));
    sum += kernel_[i];
  }
  for (float& weight : kernel_) weight /= sum;
  tailSums_.resize(radius_);
  float tail = 0;
  for (int k = 0; k < radius_; ++k) tailSums_[k] = tail += kernel_[k];
}

// Each cell is the weighted sum of itself, the cells to its left from near to far, all that lies
// left of the picture at once, and then the same to the right. Zeros around the row stand in for
// taps that a cell near the end does not have, so that all cells can be summed alike.
void GaussianBlur::MakeRowTaps() {
  leftTail_.resize(size_.width);
  rightTail_.resize(size_.width);
  for (int x = 0; x < std::min(radius_, size_.width); ++x) {
    leftTail_[x] = rightTail_[size_.width - 1 - x] = tailSums_[radius_ - 1 - x];
  }
  const int reach = std::min(radius_, size_.width);  // farther taps all lie outside
  paddedRow_.resize(size_.width + 2 * std::size_t(reach));
  row_ = paddedRow_.data() + reach;
  rowTaps_.reserve(2 * std::size_t(reach) + 3);
  rowTaps_.push_back({row_, kernel_[radius_]});
  for (int j = 1; j <= reach; ++j) rowTaps_.push_back({row_ - j, kernel_[radius_ - j]});
  rowTaps_.push_back({leftTail_.data(), 0});
  for (int j = 1; j <= reach; ++j) rowTaps_.push_back({row_ + j, kernel_[radius_ + j]});
  rowTaps_.push_back({rightTail_.data(), 0});
}

void GaussianBlur::BlurRow(float* result) {
  rowTaps_[rowTaps_.size() / 2].weight = row_[0];
  rowTaps_.back().weight = row_[size_.width - 1];
  Processor::Run<SumTaps>(rowTaps_.data(), rowTaps_.size(), std::ptrdiff_t{0}, result, size_.width);
}

void GaussianBlur::SetColumnTaps(int y, std::vector<Tap>& taps) const {
  taps.clear();
  taps.push_back({GetRow(y), kernel_[radius_]});
  for (int j = 1; j <= radius_; ++j) {
    if (y - j < 0) {
      taps.push_back({GetRow(0), tailSums_[radius_ - j]});
      break;
    }
    taps.push_back({GetRow(y - j), kernel_[radius_ - j]});
  }
  for (int j = 1; j <= radius_; ++j) {
    if (y + j >= size_.height) {
      taps.push_back({GetRow(size_.height - 1), tailSums_[radius_ - j]});
      break;
    }
    taps.push_back({GetRow(y + j), kernel_[radius_ + j]});
  }
}

// In strips whose taps stay in the processor's first cache.
void GaussianBlur::BlurColumns(int x, int y, int width, int height) {
  constexpr int kStrip = 192;
  for (int i = 0; i < height; ++i) SetColumnTaps(y + i, columnTaps_[i]);
  for (int left = 0; left < width; left += kStrip) {
    for (int i = 0; i < height; ++i) {
      Processor::Run<SumTaps>(columnTaps_[i].data(), columnTaps_[i].size(),
                              std::ptrdiff_t{x} + left, results_[i] + left,
                              std::min(kStrip, width - left));
    }
  }
}

void GaussianBlur::Run(const IntRect& rect, const ReadRow& read, const WriteRow& write) {
  const IntRect area = rect.Intersect(IntRect::Of(size_));
  if (area.IsEmpty()) return;
  const int bottom = area.y + area.height;
  int next = std::max(0, area.y - radius_);
  for (int y = area.y; y < bottom; y += kBatch) {
    const int height = std::min(kBatch, bottom - y);
    for (; next < std::min<std::int64_t>(size_.height, std::int64_t{y} + height + radius_);
         ++next) {
      read(next, row_);
      BlurRow(GetRow(next));
    }
    BlurColumns(area.x, y, area.width, height);
    for (int i = 0; i < height; ++i) write(y + i, results_[i]);
  }
}

}  // namespace Calvora

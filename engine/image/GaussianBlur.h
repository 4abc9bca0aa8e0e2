// The blur behind PlaneFilter and the feathering of mattes. It takes rows of numbers from wherever
// they live and gives back blurred ones, holding only as many rows as its kernel is high.
#pragma once

#include <functional>
#include <vector>

#include "engine/image/Plane.h"

namespace Calvora {

class GaussianBlur {
 public:
  // Weights are 2^-(distance / sigma)^2, up to sigma rounded up; sigma is positive. Beyond its
  // edges a picture continues with its edge pixels. Throws bad_alloc_image; running cannot fail.
  GaussianBlur(IntSize size, float sigma);

  const std::vector<float>& GetKernel() const { return kernel_; }      // of sum 1
  const std::vector<float>& GetTailSums() const { return tailSums_; }  // [k]: weights 0 to k

  // Fills cells with all of row y. Called once for each row that is needed, from the top.
  using ReadRow = std::function<void(int y, float* cells)>;
  // Receives the blurred cells of the rectangle's part of row y, which has been read: a picture can
  // be blurred in place.
  using WriteRow = std::function<void(int y, const float* cells)>;
  void Run(const IntRect& rect, const ReadRow& read, const WriteRow& write);

 private:
  struct Tap {
    const float* cells;
    float weight;
  };
  static constexpr int kBatch = 16;  // rows whose columns are summed together

  void MakeKernel(float sigma);
  void MakeRowTaps();
  void BlurRow(float* result);
  void BlurColumns(int x, int y, int width, int height);
  void SetColumnTaps(int y, std::vector<Tap>& taps) const;
  float* GetRow(int y) const { return ring_[y % ringHeight_]; }

  IntSize size_;
  int radius_ = 0;
  std::vector<float> kernel_;
  std::vector<float> tailSums_;

  std::vector<float> paddedRow_;  // a row between zeros
  float* row_ = nullptr;          // the row in it
  std::vector<float> leftTail_;   // by column, the weight of all cells left of the picture
  std::vector<float> rightTail_;
  std::vector<Tap> rowTaps_;

  int ringHeight_ = 0;
  PlaneRows<float> ring_;     // the latest rows, blurred along x
  PlaneRows<float> results_;  // a batch of rows
  std::vector<Tap> columnTaps_[kBatch];
};

}  // namespace Calvora

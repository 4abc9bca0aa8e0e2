// The arithmetic of scaling, one axis at a time: first along x, then along y.
//
// Sums are formed in 64-bit floats. Samples of 8 and 16 bits are rounded to the nearest value after
// each axis; floats are stored as they come.
#pragma once

#include <cstdint>

#include "framework/draw/CPixelAccess.h"
#include "framework/foundation/CBlock.h"

namespace Vantor {

// What one destination column (or row) takes from the source: the first and last sample, weighted,
// and all between them as they are. A single sample counts with its first weight.
struct ResampleWeight {
  float firstWeight;
  float lastWeight;
  std::int32_t firstIndex;
  std::int32_t lastIndex;
};

enum class EResample { kSame, kShrink, kEnlarge };

// How a run of source samples becomes a run of destination samples.
class ResampleAxis {
 public:
  void Set(std::int32_t destinationStart, std::int32_t destinationSize, std::int32_t sourceStart,
           std::int32_t sourceSize);
  void Reset() { *this = ResampleAxis(); }

  EResample GetKind() const { return kind_; }
  double GetFactor() const { return factor_; }  // what a shrunk sum is multiplied by

  // How many source samples a destination sample is the plain average of, 0 when it is more
  // complicated.
  std::int32_t GetWholeRatio() const { return wholeRatio_; }

  // The source samples [start, end) that destination samples [start, end) are made of.
  void MapToSource(std::int32_t& start, std::int32_t& end) const;

  // From a destination sample on; null when the size stays the same.
  const ResampleWeight* GetWeights(std::int32_t start) const {
    return weights_.GetSize() ? weights_.As<ResampleWeight>() + (start - destinationStart_)
                              : nullptr;
  }

 private:
  EResample kind_ = EResample::kSame;
  float factor_ = 1;
  std::int32_t wholeRatio_ = 0;
  std::int32_t destinationStart_ = 0;
  std::int32_t sourceStart_ = 0;
  CMemoryBlock weights_;
};

// Fill the table with the weights of `size` destination samples. The first answers the factor.
float BuildShrinkTable(CMemoryBlock& table, std::int32_t size, std::int32_t sourceSize,
                       std::int32_t sourceStart);
void BuildEnlargeTable(CMemoryBlock& table, std::int32_t size, std::int32_t sourceSize,
                       std::int32_t sourceStart);

// Makes every pixel of the destination, plane by plane, from the source pixels that
// ResampleAxis::MapToSource names for it. Samples have the type T: 8 or 16 bits unsigned, or float.
// The scratch block keeps its memory from call to call.
template <typename T>
void Resample(const CPixelAccess& destination, const CPixelAccess& source, const ResampleAxis& x,
              const ResampleAxis& y, CMemoryBlock& scratch);

}  // namespace Vantor

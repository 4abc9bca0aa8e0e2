// Enlarges samples of 8 bits, eight at a time, on processors with AVX2.
//
// Sums are formed in single precision and are off by less than 1/10000. That settles the rounded
// sample, except next to a half. A row with such a sum is not settled: it has to be made again in
// double precision.
#pragma once

#include <vector>

#include "framework/draw/Resampling.h"

namespace Vantor {

class ByteEnlarger {
 public:
  static bool IsPossible();

  // For the columns that the weights belong to.
  ByteEnlarger(const ResampleWeight* weights, std::int32_t width);

  // Both answer whether the row is settled. The source begins with the first column's first sample.
  bool EnlargeRow(const std::uint8_t* source, std::uint8_t* row) const;
  static bool MixRows(const std::uint8_t* first, const std::uint8_t* last,
                      const ResampleWeight& weight, std::int32_t width, std::uint8_t* row);

 private:
  // Eight columns, whose samples all lie within 16 bytes of the source.
  struct alignas(32) Columns {
    std::uint8_t firstPlaces[32];  // in these bytes, one for each number of 32 bits
    std::uint8_t lastPlaces[32];
    float firstWeights[8];
    float lastWeights[8];
    std::int32_t start;
  };

  std::int32_t width_;
  std::vector<Columns> columns_;  // none for a source of less than 16 bytes
};

}  // namespace Vantor

// Enlarges samples of 8 bits, sixteen at a time, on processors with AVX2.
//
// Sums are formed in whole numbers and are off by less than 1/20000. That settles the rounded
// sample, except next to a half. Samples among which there is such a sum are not settled: they have
// to be made again in double precision.
#pragma once

#include <vector>

#include "framework/draw/Resampling.h"

namespace Vantor {

class ByteEnlarger {
 public:
  static bool IsPossible();

  // For the columns that the weights belong to.
  ByteEnlarger(const ResampleWeight* weights, std::int32_t width);

  // Both answer whether the samples are settled. The source begins with the first column's first
  // sample; `start` is a multiple of 16.
  bool EnlargeRow(const std::uint8_t* source, std::int32_t start, std::int32_t end,
                  std::uint8_t* row) const;
  static bool MixRows(const std::uint8_t* first, const std::uint8_t* last,
                      const ResampleWeight& weight, std::int32_t width, std::uint8_t* row);

 private:
  // What the step from one sample to the next is multiplied with: 128 * high + low, of 1 << 22.
  struct Weight {
    static Weight Of(float weight);
    std::int16_t high;
    std::int16_t low;
  };

  // Sixteen columns. The samples of each half lie within 16 bytes of the source.
  struct alignas(32) Columns {
    std::uint8_t places[32];  // of a column's two samples, in the bytes of its half
    Weight weights[16];       // of columns 0 to 3, 8 to 11, 4 to 7 and 12 to 15
    std::int32_t starts[2];
  };

  std::int32_t sourceSize_;
  std::vector<Columns> columns_;
};

}  // namespace Vantor

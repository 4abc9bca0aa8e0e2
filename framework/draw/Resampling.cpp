/*
 * Scales the planes of one pixel access into another, keeping the horizontal and the vertical work
 * apart. ResampleAxis::Set prepares a weight table for each axis that changes size. Resample then
 * goes plane by plane and first tries AveragePlane, which handles small whole ratios in integers.
 * Otherwise ResamplePlane walks the destination rows and pulls source rows through Rows, which
 * resamples them along x on demand, while ShrinkColumns or EnlargeColumns combines them along y.
 * The tables hold source coordinates, so the source access must begin at the first sample they
 * name for the destination.
 */
#include "framework/draw/Resampling.h"

#include <algorithm>
#include <type_traits>

#include "processor/Vectorized.h"

namespace Vantor {
namespace {

template <typename T>
T Store(double value) {
  if constexpr (std::is_floating_point_v<T>) {
    return static_cast<T>(value);
  } else {
    return static_cast<T>(static_cast<std::int32_t>(value + 0.5));
  }
}

// What a weight and a sample are multiplied in.
template <typename T>
using Product = std::conditional_t<std::is_floating_point_v<T>, float, double>;

// What is shrunk is always made of two samples or more, so the first is never the last.
template <typename T>
struct ShrinkRow {
  VECTORIZED void Run(const T* source, const ResampleWeight* weights, std::int32_t width,
                      double factor, T* row) {
    // `source` points at the sample that weights[0] begins with, so the table's indexes are made
    // relative to that one. If it is 10, a weight from 12 to 14 reads source[2] to source[4].
    const std::int32_t start = weights[0].firstIndex;
    for (std::int32_t x = 0; x < width; ++x) {
      const ResampleWeight& weight = weights[x];
      const T* sample = source + (weight.firstIndex - start);
      const T* last = source + (weight.lastIndex - start);
      // Shrinking 10, 20, 30, 40, 50 to two samples sums 10 + 20 + 0.5 * 30 = 45 and 0.5 * 30 + 40
      // + 50 = 105; the factor 0.4 makes them 18 and 42.
      double sum = Product<T>{weight.firstWeight} * *sample;
      while (++sample < last) sum += *sample;
      sum += Product<T>{weight.lastWeight} * *last;
      row[x] = Store<T>(sum * factor);
    }
  }
};

template <typename T>
struct EnlargeRow {
  VECTORIZED void Run(const T* source, const ResampleWeight* weights, std::int32_t width, T* row) {
    const std::int32_t start = weights[0].firstIndex;
    for (std::int32_t x = 0; x < width; ++x) {
      const ResampleWeight& weight = weights[x];
      const T first = source[weight.firstIndex - start];
      const T last = source[weight.lastIndex - start];
      // Where only one sample counts, both indexes name it and the weights are 1 and 0, so the sum
      // is that sample unchanged.
      row[x] =
          Store<T>(Product<T>{weight.lastWeight} * last + Product<T>{weight.firstWeight} * first);
    }
  }
};

// The rows of a source plane, resampled along x. The last two are kept.
template <typename T>
class Rows {
 public:
  // Only references to the access and the axis are kept, so both must outlive this object.
  // `buffer` must have room for two rows of `width` samples; `start` is the destination column the
  // rows begin with.
  Rows(const CPixelAccess& source, std::int32_t start, std::int32_t width, const ResampleAxis& axis,
       T* buffer)
      : source_(source), width_(width), axis_(axis), weights_(axis.GetWeights(start)) {
    rows_[0] = buffer;
    rows_[1] = buffer + width;
  }

  void SetPlane(std::int32_t plane) {
    plane_ = plane;
    // The kept rows are recognised by their y alone, which recurs in the next plane. Without this,
    // that plane would be given rows of the one before.
    made_[0] = made_[1] = false;
  }

  const T* Get(std::int32_t y) {
    const T* source = source_.GetRow<T>(plane_, y - source_.top);
    // With an unchanged width the source row itself is handed out, uncopied; there are no weights
    // to use in this case.
    if (axis_.GetKind() == EResample::kSame) return source;
    // Neighbouring rows differ in the lowest bit and so never share a slot: making row 7 leaves
    // row 6 intact, and EnlargeColumns can hold both at once. A returned pointer is good until
    // another row of the same parity is made.
    const int slot = y & 1;
    if (made_[slot] && indexes_[slot] == y) return rows_[slot];
    if (axis_.GetKind() == EResample::kShrink) {
      Processor::Run<ShrinkRow<T>>(source, weights_, width_, axis_.GetFactor(), rows_[slot]);
    } else {
      Processor::Run<EnlargeRow<T>>(source, weights_, width_, rows_[slot]);
    }
    indexes_[slot] = y;
    made_[slot] = true;
    return rows_[slot];
  }

 private:
  const CPixelAccess& source_;
  std::int32_t plane_ = 0;
  std::int32_t width_;
  const ResampleAxis& axis_;
  const ResampleWeight* weights_;
  T* rows_[2];
  std::int32_t indexes_[2]{};
  bool made_[2]{};
};

template <typename T>
struct AddToSums {
  VECTORIZED void Run(double* sums, const T* row, std::int32_t width) {
    for (std::int32_t x = 0; x < width; ++x) sums[x] += row[x];
  }
};

template <typename T>
struct StartSums {
  VECTORIZED void Run(double* sums, const T* row, std::int32_t width, double weight) {
    for (std::int32_t x = 0; x < width; ++x) sums[x] = weight * row[x];
  }
};

template <typename T>
struct FinishSums {
  VECTORIZED void Run(const double* sums, const T* row, std::int32_t width, double weight,
                      double factor, T* destination) {
    for (std::int32_t x = 0; x < width; ++x) {
      destination[x] = Store<T>((sums[x] + weight * row[x]) * factor);
    }
  }
};

template <typename T>
void ShrinkColumns(Rows<T>& rows, const ResampleWeight& weight, std::int32_t width, double factor,
                   double* sums, T* destination) {
  // When two destination rows share a source row, it is the last of one and the first of the next.
  // Rows still has it then, so it is not resampled twice.
  Processor::Run<StartSums<T>>(sums, rows.Get(weight.firstIndex), width,
                               double{weight.firstWeight});
  for (std::int32_t y = weight.firstIndex + 1; y < weight.lastIndex; ++y) {
    Processor::Run<AddToSums<T>>(sums, rows.Get(y), width);
  }
  // The factor and the rounding are applied once, after the last row, so the sums stay unrounded
  // doubles until then.
  Processor::Run<FinishSums<T>>(static_cast<const double*>(sums), rows.Get(weight.lastIndex), width,
                                double{weight.lastWeight}, factor, destination);
}

template <typename T>
struct MixRows {
  VECTORIZED void Run(const T* first, const T* last, double firstWeight, double lastWeight,
                      std::int32_t width, T* row) {
    for (std::int32_t x = 0; x < width; ++x) {
      row[x] = Store<T>(firstWeight * first[x] + lastWeight * last[x]);
    }
  }
};

template <typename T>
void EnlargeColumns(Rows<T>& rows, const ResampleWeight& weight, std::int32_t width,
                    T* destination) {
  const T* first = rows.Get(weight.firstIndex);
  // This is the case where a destination row falls exactly on a source row. The weights are 1 and
  // 0, so a copy gives what mixing would.
  if (weight.firstIndex == weight.lastIndex) {
    std::copy_n(first, width, destination);
    return;
  }
  Processor::Run<MixRows<T>>(first, rows.Get(weight.lastIndex), double{weight.firstWeight},
                             double{weight.lastWeight}, width, destination);
}

template <typename T>
void ResamplePlane(const CPixelAccess& destination, std::int32_t plane, Rows<T>& rows,
                   std::int32_t sourceTop, const ResampleAxis& axis, double* sums) {
  // Null for kSame, whose branch below doesn't touch it.
  const ResampleWeight* weights = axis.GetWeights(destination.top);
  const std::int32_t width = destination.width;
  for (std::int32_t y = 0; y < destination.height; ++y) {
    T* row = destination.GetRow<T>(plane, y);
    switch (axis.GetKind()) {
      case EResample::kSame:
        std::copy_n(rows.Get(sourceTop + y), width, row);
        break;
      case EResample::kShrink:
        ShrinkColumns(rows, weights[y], width, axis.GetFactor(), sums, row);
        break;
      case EResample::kEnlarge:
        EnlargeColumns(rows, weights[y], width, row);
        break;
    }
  }
}

// Averages squares of N by N samples. For powers of two, and for odd numbers, whose means are never
// a half, whole numbers give what the general way gives, several times faster.
template <int N, typename T>
struct AverageSquares {
  // Each row of a square is averaged and rounded, then the means are, just as the general way
  // rounds after x and again after y. The rows 0, 1 and 0, 0 have the means 1 and 0, which give 1,
  // although the plain mean of the four is 0.25.
  VECTORIZED void Run(const CPixelAccess* destination, const CPixelAccess* source,
                      std::int32_t plane) {
    using Sum = std::conditional_t<sizeof(T) == 1, std::uint16_t, std::uint32_t>;
    const std::int32_t rowSamples = source->rowBytes / static_cast<std::int32_t>(sizeof(T));
    const std::int32_t width = destination->width;
    for (std::int32_t y = 0; y < destination->height; ++y) {
      // Squares are counted from the top left of the source access, so it has to start on the
      // border of a square.
      const T* from = source->GetRow<T>(plane, y * N);
      T* to = destination->GetRow<T>(plane, y);
      for (std::int32_t x = 0; x < width; ++x) {
        // Starting at N / 2 makes the truncating division round to the nearest value. Sums of
        // bytes fit in 16 bits: the largest is 5 * 255 + 2 = 1277.
        Sum total = N / 2;
        for (int row = 0; row < N; ++row) {
          const T* samples = from + std::ptrdiff_t{row} * rowSamples + x * N;
          Sum sum = N / 2;
          for (int column = 0; column < N; ++column) sum += samples[column];
          total += static_cast<Sum>(sum / N);
        }
        to[x] = static_cast<T>(total / N);
      }
    }
  }
};

// False when there is no such way for the ratio.
template <typename T>
bool AveragePlane(std::int32_t ratio, const CPixelAccess& destination, const CPixelAccess& source,
                  std::int32_t plane) {
  // Floats, ratios above 5 and the ratio 0 all end in the false below and go the general way.
  if constexpr (std::is_integral_v<T>) {
    switch (ratio) {
      case 2:
        Processor::Run<AverageSquares<2, T>>(&destination, &source, plane);
        return true;
      case 3:
        Processor::Run<AverageSquares<3, T>>(&destination, &source, plane);
        return true;
      case 4:
        Processor::Run<AverageSquares<4, T>>(&destination, &source, plane);
        return true;
      case 5:
        Processor::Run<AverageSquares<5, T>>(&destination, &source, plane);
        return true;
      default:
        break;
    }
  }
  return false;
}

}  // namespace

void ResampleAxis::Set(std::int32_t destinationStart, std::int32_t destinationSize,
                       std::int32_t sourceStart, std::int32_t sourceSize) {
  // Drops the old table too, which matters when the sizes are equal: GetWeights tells that case by
  // the empty table. Both sizes must be at least 1. The kind is set only after its table is built,
  // so if memory runs out the axis stays kSame.
  Reset();
  destinationStart_ = destinationStart;
  sourceStart_ = sourceStart;
  if (destinationSize < sourceSize) {
    factor_ = BuildShrinkTable(weights_, destinationSize, sourceSize, sourceStart);
    kind_ = EResample::kShrink;
    // Only then do destination samples share no source sample: 12 to 4 has the ratio 3, while 10
    // to 4 keeps 0.
    if (sourceSize % destinationSize == 0) wholeRatio_ = sourceSize / destinationSize;
  } else if (destinationSize > sourceSize) {
    BuildEnlargeTable(weights_, destinationSize, sourceSize, sourceStart);
    kind_ = EResample::kEnlarge;
  }
}

void ResampleAxis::MapToSource(std::int32_t& start, std::int32_t& end) const {
  if (kind_ == EResample::kSame) {
    start += sourceStart_ - destinationStart_;
    end += sourceStart_ - destinationStart_;
  } else {
    // The range must not be empty, since its last sample is looked up. With 5 samples shrunk to 2,
    // [0, 1) becomes [0, 3) and [1, 2) becomes [2, 5): neighbouring ranges can overlap.
    const std::int32_t last = GetWeights(end - 1)->lastIndex;
    start = GetWeights(start)->firstIndex;
    end = last + 1;
  }
}

// Each destination sample covers an equal stretch of the source, and a source sample cut by a
// border is split between both sides. For 5 samples to 2 the entries are {1, 0.5, 0, 2} and {0.5,
// 1, 2, 4}. The weights of each add up to 2.5, which the returned factor 0.4 brings to one.
float BuildShrinkTable(CMemoryBlock& table, std::int32_t size, std::int32_t sourceSize,
                       std::int32_t sourceStart) {
  table.SetSize(static_cast<std::uint64_t>(size) * sizeof(ResampleWeight));
  auto* weights = table.As<ResampleWeight>();
  float left = 1;  // what the sample before, shared with the last destination sample, has left
  std::int32_t first = 0;
  for (std::int64_t i = 0; i < size; ++i) {
    // Whole numbers: the areas fit together exactly, and the last one ends with the source.
    const std::int64_t end = (i + 1) * sourceSize;
    const auto whole = static_cast<std::int32_t>(end / size);
    const auto part = static_cast<float>(static_cast<double>(end % size) / size);
    const bool isShared = part > 0;
    // Without a remainder the stretch ends between two samples, and `whole` already belongs to the
    // next one.
    const std::int32_t last = isShared ? whole : whole - 1;
    weights[i] = {left, isShared ? part : 1, sourceStart + first, sourceStart + last};
    left = isShared ? 1 - part : 1;
    first = whole;
  }
  return static_cast<float>(static_cast<double>(size) / sourceSize);
}

// Spreads the destination so that its first and last samples fall on those of the source. For 3
// samples to 5 the positions are 0, 0.5, 1, 1.5 and 2; the second gives {0.5, 0.5, 0, 1}. The
// divisor is never 0, because enlarging at least one sample means a size of 2 or more.
void BuildEnlargeTable(CMemoryBlock& table, std::int32_t size, std::int32_t sourceSize,
                       std::int32_t sourceStart) {
  table.SetSize(static_cast<std::uint64_t>(size) * sizeof(ResampleWeight));
  auto* weights = table.As<ResampleWeight>();
  for (std::int32_t i = 0; i < size; ++i) {
    const double position = static_cast<double>(i) * (sourceSize - 1) / (size - 1);
    const auto whole = static_cast<std::int32_t>(position);
    const auto part = static_cast<float>(position - whole);
    const std::int32_t first = sourceStart + whole;
    // Naming a single sample here also keeps the last entry from reaching past the end of the
    // source.
    if (part <= 0) {
      weights[i] = {1, 0, first, first};
    } else if (part < 1) {
      // A fraction just below 1 can become exactly 1 as a float; the next sample is then taken
      // alone.
      weights[i] = {1 - part, part, first, first + 1};
    } else {
      weights[i] = {1, 0, first + 1, first + 1};
    }
  }
}

template <typename T>
void Resample(const CPixelAccess& destination, const CPixelAccess& source, const ResampleAxis& x,
              const ResampleAxis& y, CMemoryBlock& scratch) {
  const std::int32_t width = destination.width;
  // A row of sums, and two of samples.
  const std::uint64_t needed = static_cast<std::uint64_t>(width) * (sizeof(double) + 2 * sizeof(T));
  if (scratch.GetSize() < needed) scratch.SetSize(needed);
  auto* sums = scratch.As<double>();
  const std::int32_t planes = std::min(destination.GetPlaneCount(), source.GetPlaneCount());
  // Squares need the same ratio on both axes; 0 rules out the short way.
  const std::int32_t ratio = x.GetWholeRatio() == y.GetWholeRatio() ? x.GetWholeRatio() : 0;
  // The two rows of samples lie behind the sums in the same block. The doubles come first because
  // they need the stricter alignment.
  Rows<T> rows(source, destination.left, width, x, reinterpret_cast<T*>(sums + width));
  for (std::int32_t i = 0; i < planes; ++i) {
    if (AveragePlane<T>(ratio, destination, source, i)) continue;
    rows.SetPlane(i);
    ResamplePlane(destination, i, rows, source.top, y, sums);
  }
}

// The template's body is visible only here, so a further sample type needs its own line.
template void Resample<std::uint8_t>(const CPixelAccess&, const CPixelAccess&, const ResampleAxis&,
                                     const ResampleAxis&, CMemoryBlock&);
template void Resample<std::uint16_t>(const CPixelAccess&, const CPixelAccess&, const ResampleAxis&,
                                      const ResampleAxis&, CMemoryBlock&);
template void Resample<float>(const CPixelAccess&, const CPixelAccess&, const ResampleAxis&,
                              const ResampleAxis&, CMemoryBlock&);

}  // namespace Vantor

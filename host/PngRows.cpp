/*
 * Converts between PNG rows, where the samples of a pixel lie side by side, and the separate
 * planes of a Photograph, and applies or undoes the PNG filters. In reading, UnfilterPngRow comes
 * before SplitPngRow; in writing, JoinPngRow comes before FilterPngRow. Loops whose pixels don't
 * depend on each other are kernels for Processor::Run, while undoing Sub, Average and Paeth goes
 * pixel by pixel. Channel count, filter and pixel size become template arguments before the loops
 * start.
 */
#include "host/PngRows.h"

#include <bit>
#include <cstring>
#include <limits>
#include <type_traits>

#include "processor/Vectorized.h"

namespace {

template <class Sample>
VECTORIZED Sample Reorder(Sample sample) {
  // The swap is its own inverse, so both directions use it: the file's bytes 12 34 load as 0x3412
  // and become 0x1234.
  if constexpr (sizeof(Sample) == 2 && std::endian::native == std::endian::little) {
    return static_cast<Sample>(sample << 8 | sample >> 8);
  } else {
    return sample;
  }
}

template <int kChannels>
struct SplitKernel {
  template <class Sample>
  VECTORIZED void Run(const Sample* pixels, Sample* __restrict plane, int count) {
    for (std::ptrdiff_t i = 0; i < count; ++i) plane[i] = Reorder(pixels[i * kChannels]);
  }
};

template <int kChannels>
struct JoinKernel {
  template <class Sample>
  VECTORIZED void Run(Sample* __restrict pixels, const Sample* plane, int count) {
    for (std::ptrdiff_t i = 0; i < count; ++i) pixels[i * kChannels] = Reorder(plane[i]);
  }
};

// Runs the kernel for each plane of the photograph.
template <template <int> class Kernel, class Sample, class Planes, class Row>
void MoveSamples(Planes& planes, int y, int width, Row* row) {
  using PlaneSample = std::conditional_t<std::is_const_v<Planes>, const Sample, Sample>;
  using RowSample = std::conditional_t<std::is_const_v<Row>, const Sample, Sample>;
  // Splitting comes with a const row and writable planes, joining with the reverse. Plane c starts
  // c samples into the row, and its samples lie planes.size() apart.
  for (std::size_t c = 0; c < planes.size(); ++c) {
    auto* samples = reinterpret_cast<PlaneSample*>(planes[c].data()) + std::ptrdiff_t{y} * width;
    auto* pixels = reinterpret_cast<RowSample*>(row) + c;
    switch (planes.size()) {
      case 1:
        Processor::Run<Kernel<1>>(pixels, samples, width);
        break;
      case 2:
        Processor::Run<Kernel<2>>(pixels, samples, width);
        break;
      case 3:
        Processor::Run<Kernel<3>>(pixels, samples, width);
        break;
      default:
        Processor::Run<Kernel<4>>(pixels, samples, width);
        break;
    }
  }
}

// The values are the filter numbers that stand in front of each row in the file, so their order is
// fixed.
enum Filter { kNone, kSub, kUp, kAverage, kPaeth };

// Of left, above and corner, the one nearest to left + above - corner: for numbers and for lanes.
template <class Number>
VECTORIZED Number PredictPaeth(Number left, Number above, Number corner) {
  // Ties go to left, then to above, as the PNG format demands. With left 10, above 20 and corner
  // 15 the sizes are 5, 5 and 0, so corner wins. For vectors each comparison gives a mask, and
  // every lane chooses for itself.
  const auto getSize = [](Number number) { return number < 0 ? -number : number; };
  const Number toLeft = getSize(above - corner);
  const Number toAbove = getSize(left - corner);
  const Number toCorner = getSize(left + above - 2 * corner);
  const Number other = toAbove <= toCorner ? above : corner;
  return (toLeft <= toAbove) & (toLeft <= toCorner) ? left : other;
}

// Returns the sum of the differences' sizes.
template <Filter kFilter>
struct FilterKernel {
  VECTORIZED std::uint32_t Run(const std::uint8_t* row, const std::uint8_t* above,
                               std::uint8_t* __restrict result, int count,
                               std::ptrdiff_t pixelBytes) {
    std::uint32_t sum = 0;
    for (std::ptrdiff_t i = 0; i < count; ++i) {
      const int left = row[i - pixelBytes];
      const int corner = above[i - pixelBytes];
      const int predicted = kFilter == kNone      ? 0
                            : kFilter == kSub     ? left
                            : kFilter == kUp      ? above[i]
                            : kFilter == kAverage ? (left + above[i]) / 2
                                                  : PredictPaeth<int>(left, above[i], corner);
      const auto difference = static_cast<std::uint8_t>(row[i] - predicted);
      result[i] = difference;
      // The difference counts as a signed byte: 10 where 12 was predicted leaves 254, which adds
      // 2.
      sum += difference < 128 ? difference : 256 - difference;
    }
    return sum;
  }
};

// One pixel, and beside it what follows it in the row.
using Bytes [[gnu::vector_size(8)]] = std::uint8_t;
using Lanes [[gnu::vector_size(16)]] = std::int16_t;

// Takes 8 bytes whatever the pixel's size, so with 3-byte pixels the upper lanes belong to later
// ones. Lanes of 16 bits hold sums that a byte can't, such as 200 + 100 for an average.
Lanes Load(const std::uint8_t* pixel) {
  Bytes bytes;
  std::memcpy(&bytes, pixel, sizeof bytes);
  return __builtin_convertvector(bytes, Lanes);
}

// Each pixel waits for the one before it, so the lanes are a pixel's own bytes.
template <int kPixelBytes, Filter kFilter>
void Unfilter(const std::uint8_t* filtered, const std::uint8_t* above, int count,
              std::uint8_t* row) {
  Lanes left{};
  Lanes corner{};
  for (int i = 0; i < count; i += kPixelBytes) {
    const Lanes up = Load(above + i);
    const Lanes predicted = kFilter == kSub       ? left
                            : kFilter == kAverage ? (left + up) >> 1
                                                  : PredictPaeth(left, up, corner);
    // Bytes wrap around: 250 filtered and 10 predicted make 4. Without the mask, 260 would go into
    // the next pixel's prediction.
    left = (Load(filtered + i) + predicted) & 0xFF;
    corner = up;
    const Bytes bytes = __builtin_convertvector(left, Bytes);
    // Only this pixel's bytes are right. The lanes after them had the wrong neighbours, and
    // storing them could pass the end of the row.
    std::memcpy(row + i, &bytes, kPixelBytes);
  }
}

// Up doesn't need the pixel before, so many bytes of a row can be done together.
struct UpKernel {
  VECTORIZED void Run(const std::uint8_t* filtered, const std::uint8_t* above,
                      std::uint8_t* __restrict row, int count) {
    for (int i = 0; i < count; ++i) row[i] = static_cast<std::uint8_t>(filtered[i] + above[i]);
  }
};

template <int kPixelBytes>
bool Unfilter(int filter, const std::uint8_t* filtered, const std::uint8_t* above, int count,
              std::uint8_t* row) {
  // The number comes from the file, so one above 4 has to end in false, which makes QuickDecoder
  // give up.
  switch (filter) {
    case kNone:
      std::memcpy(row, filtered, count);
      return true;
    case kSub:
      Unfilter<kPixelBytes, kSub>(filtered, above, count, row);
      return true;
    case kUp:
      Processor::Run<UpKernel>(filtered, above, row, count);
      return true;
    case kAverage:
      Unfilter<kPixelBytes, kAverage>(filtered, above, count, row);
      return true;
    case kPaeth:
      Unfilter<kPixelBytes, kPaeth>(filtered, above, count, row);
      return true;
    default:
      return false;
  }
}

}  // namespace

void SplitPngRow(const std::uint8_t* row, int y, Photograph& photograph) {
  photograph.depth == 16
      ? MoveSamples<SplitKernel, std::uint16_t>(photograph.planes, y, photograph.width, row)
      : MoveSamples<SplitKernel, std::uint8_t>(photograph.planes, y, photograph.width, row);
}

void JoinPngRow(const Photograph& photograph, int y, std::uint8_t* row) {
  photograph.depth == 16
      ? MoveSamples<JoinKernel, std::uint16_t>(photograph.planes, y, photograph.width, row)
      : MoveSamples<JoinKernel, std::uint8_t>(photograph.planes, y, photograph.width, row);
}

void FilterPngRow(const std::uint8_t* row, const std::uint8_t* above, int count, int pixelBytes,
                  std::uint8_t* result, std::uint8_t* work) {
  std::uint32_t least = std::numeric_limits<std::uint32_t>::max();
  // Tries a filter on the whole row in `work` and copies the outcome, number included, only if its
  // sum is smaller than the least so far. Of two filters with a sum of 900 the earlier one stays.
  const auto attempt = [&]<Filter kFilter>() {
    work[0] = kFilter;
    const std::uint32_t sum = Processor::Run<FilterKernel<kFilter>>(row, above, work + 1, count,
                                                                    std::ptrdiff_t{pixelBytes});
    if (sum >= least) return;
    least = sum;
    std::memcpy(result, work, std::size_t(count) + 1);
  };
  attempt.template operator()<kNone>();
  attempt.template operator()<kSub>();
  attempt.template operator()<kUp>();
  attempt.template operator()<kAverage>();
  attempt.template operator()<kPaeth>();
}

bool UnfilterPngRow(int filter, const std::uint8_t* filtered, const std::uint8_t* above, int count,
                    int pixelBytes, std::uint8_t* row) {
  // QuickDecoder gets RGB and RGBA with 8 or 16 bits a sample, which makes 3, 4, 6 or 8 bytes; the
  // default serves the 8.
  switch (pixelBytes) {
    case 3:
      return Unfilter<3>(filter, filtered, above, count, row);
    case 4:
      return Unfilter<4>(filter, filtered, above, count, row);
    case 6:
      return Unfilter<6>(filter, filtered, above, count, row);
    default:
      return Unfilter<8>(filter, filtered, above, count, row);
  }
}

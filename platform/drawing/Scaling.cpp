/*
 * Resamples a picture by going from each wanted result pixel back to the source, in coordinates
 * relative to `from`. LoadRow fetches the stretch of a source row that the result needs;
 * ScaleNearest then picks single pixels from it, while ScaleSmooth adds up rows and then columns
 * with the weights of CoversOf. `wanted` must not be empty, as the first and last columns are
 * looked up, and the sizes of `from` and `to` must be positive.
 */
#include "platform/drawing/Scaling.h"

#include <algorithm>

namespace Platform {
namespace {

// One row or column of the result: the source pixels that it covers, from `first` on, with weights
// that add up to 256.
struct Cover {
  int first = 0;
  std::vector<std::uint16_t> weights;
};

// Results `begin` to `end` of `toSize`, over a source of `fromSize` pixels. Of these the picture
// has those from `lowest` to `highest`; its edges stand for all that lies beyond.
std::vector<Cover> CoversOf(int fromSize, int toSize, int begin, int end, int lowest, int highest) {
  std::vector<Cover> covers;
  covers.reserve(static_cast<std::size_t>(end - begin));
  for (int i = begin; i < end; ++i) {
    // In parts of which a source pixel has toSize and a result fromSize.
    const std::int64_t low = std::int64_t{i} * fromSize;
    const std::int64_t high = low + fromSize;
    // Scaling 10 pixels to 4, result 1 stands for parts 10 to 20, and a source pixel has 4 parts.
    // It starts in pixel 2, which ends at part 12, so pixels 2, 3 and 4 share it with 2, 6 and 4
    // parts.
    Cover cover{std::clamp(static_cast<int>(low / toSize), lowest, highest), {}};
    std::int64_t given = 0;
    for (std::int64_t pixel = cover.first; given < 256; ++pixel) {
      // The last pixel takes all that is left. At the picture's edge this includes the share of
      // the pixels that would lie beyond it.
      const bool isLast = pixel >= highest || (pixel + 1) * toSize >= high;
      const std::int64_t covered = isLast ? fromSize : (pixel + 1) * toSize - low;
      // Rounds the running total, not each share, so the weights add up to exactly 256. The 2, 6
      // and 4 parts of 10 above give totals of 51, 154 and 256, hence weights of 51, 103 and 102.
      const std::int64_t upToHere = (covered * 512 + fromSize) / (2 * std::int64_t{fromSize});
      cover.weights.push_back(static_cast<std::uint16_t>(upToHere - given));
      given = upToHere;
    }
    covers.push_back(std::move(cover));
  }
  return covers;
}

// Loads a stretch of a row; what lies beyond the picture repeats its edge.
void LoadRow(const Pixels& pixels, int x, int y, int count, std::uint32_t* out) {
  y = std::clamp(y, 0, pixels.height - 1);
  const int begin = std::clamp(x, 0, pixels.width - 1);
  // At least one pixel is loaded even if the stretch misses the picture, so both fills below have
  // an edge to repeat. With a width of 10, x = -3 and count = 8 load pixels 0 to 4 into out[3]
  // onwards; x = 12 loads only pixel 9.
  const int end = std::clamp(x + count, begin + 1, pixels.width);
  std::uint32_t* const inside = out + std::clamp(begin - x, 0, count - 1);
  const int loaded = std::min(end - begin, static_cast<int>(out + count - inside));
  pixels.Load(begin, y, loaded, inside);
  std::fill(out, inside, *inside);
  std::fill(inside + loaded, out + count, inside[loaded - 1]);
}

}  // namespace

std::vector<std::uint32_t> ScaleNearest(const Pixels& pixels, const RECT& from, const RECT& to,
                                        const RECT& wanted) {
  const int width = wanted.right - wanted.left;
  const int fromWidth = from.right - from.left;
  // The source pixel under the middle of result i.
  const auto sourceOf = [](int i, int fromSize, int toSize) {
    // The doubled terms add the half pixel without fractions. From 10 pixels to 4, the results
    // take source pixels 1, 3, 6 and 8.
    return static_cast<int>((std::int64_t{2} * i + 1) * fromSize / (std::int64_t{2} * toSize));
  };
  std::vector<int> columns;
  for (int x = wanted.left; x < wanted.right; ++x) {
    columns.push_back(std::clamp(sourceOf(x - to.left, fromWidth, to.right - to.left), -from.left,
                                 pixels.width - 1 - from.left));
  }
  // Source columns never decrease from left to right, so the first and last bound the stretch to
  // load.
  const int firstColumn = columns.front();
  std::vector<std::uint32_t> row(static_cast<std::size_t>(columns.back() - firstColumn + 1));
  std::vector<std::uint32_t> result;
  result.reserve(static_cast<std::size_t>(width) *
                 static_cast<std::size_t>(wanted.bottom - wanted.top));
  int loadedRow = -1;
  for (int y = wanted.top; y < wanted.bottom; ++y) {
    const int sourceRow = sourceOf(y - to.top, from.bottom - from.top, to.bottom - to.top);
    // When a picture is enlarged, neighbouring result rows often share a source row, which is then
    // loaded only once.
    if (sourceRow != loadedRow) {
      LoadRow(pixels, from.left + firstColumn, from.top + sourceRow, static_cast<int>(row.size()),
              row.data());
      loadedRow = sourceRow;
    }
    for (const int column : columns) {
      result.push_back(row[static_cast<std::size_t>(column - firstColumn)]);
    }
  }
  return result;
}

std::vector<std::uint32_t> ScaleSmooth(const Pixels& pixels, const RECT& from, const RECT& to,
                                       const RECT& wanted) {
  const auto columns = CoversOf(from.right - from.left, to.right - to.left, wanted.left - to.left,
                                wanted.right - to.left, -from.left, pixels.width - 1 - from.left);
  const auto rows = CoversOf(from.bottom - from.top, to.bottom - to.top, wanted.top - to.top,
                             wanted.bottom - to.top, -from.top, pixels.height - 1 - from.top);
  const int firstColumn = columns.front().first;
  const std::size_t width =
      static_cast<std::size_t>(columns.back().first - firstColumn) + columns.back().weights.size();
  std::vector<std::uint32_t> row(width);
  std::vector<std::uint16_t> sums(width * 4);  // at most 255 * 256
  std::vector<std::uint32_t> result;
  result.reserve(columns.size() * rows.size());
  for (const Cover& cover : rows) {
    std::fill(sums.begin(), sums.end(), std::uint16_t{0});
    for (std::size_t i = 0; i < cover.weights.size(); ++i) {
      const std::uint16_t weight = cover.weights[i];
      // Rounding can leave a row with no weight; skipping it saves the load.
      if (weight == 0) continue;
      LoadRow(pixels, from.left + firstColumn, from.top + cover.first + static_cast<int>(i),
              static_cast<int>(width), row.data());
      // Takes the pixels as bytes, lowest first on a little-endian machine, so channel 0 is blue
      // and channel 3 the top byte. The shifts at the end put them back in that order.
      const auto* bytes = reinterpret_cast<const std::uint8_t*>(row.data());
      for (std::size_t k = 0; k < sums.size(); ++k) {
        sums[k] = static_cast<std::uint16_t>(sums[k] + weight * bytes[k]);
      }
    }
    for (const Cover& column : columns) {
      // Both passes multiply by weights that total 256, so the sum is 65536 times the average.
      // Starting with half of that makes the shift by 16 round to nearest.
      std::uint32_t channels[4] = {0x8000, 0x8000, 0x8000, 0x8000};
      const std::uint16_t* sum =
          sums.data() + static_cast<std::size_t>(column.first - firstColumn) * 4;
      for (const std::uint16_t weight : column.weights) {
        for (int channel = 0; channel < 4; ++channel) channels[channel] += weight * sum[channel];
        sum += 4;
      }
      result.push_back(channels[0] >> 16 | channels[1] >> 16 << 8 | channels[2] >> 16 << 16 |
                       channels[3] >> 16 << 24);
    }
  }
  return result;
}

}  // namespace Platform

/*
 * Fills a rectangle of a picture, or only its alpha, with pixels looked up in another picture
 * through a projective map. The entry points at the end settle pixel types, sampling and flags
 * once and pass them down as template arguments and a reader function. ForEachSpan clips the
 * rectangle, walks it in blocks and hands out short runs of source positions, which TakePositions
 * makes by stepping along the rows. A reader turns a run into source pixels, and BlendSpan or the
 * matte loop writes them. Row positions carry over from run to run, so runs must follow each other
 * from left to right without gaps.
 */
#include "engine/image/WarpedBlend.h"

#include <array>
#include <cstring>

#include "engine/image/SpanReader.h"
#include "processor/Vectorized.h"

namespace Calvora {
namespace {

// Turns the stepped sums into source positions. A w of 0 gives infinity or NaN, which counts as
// outside the source, so the loop needs no test for it.
struct DividePositions {
  VECTORIZED void Run(double* x, double* y, const double* w, int count) {
    for (int i = 0; i < count; ++i) {
      x[i] /= w[i];
      y[i] /= w[i];
    }
  }
};

// Where one destination row has got to in the source. Only the first pixel of a row is mapped in
// full; the others follow by addition, which is part of the result.
struct RowPosition {
  double x;
  double y;
  double w;
};

// The result is not yet divided by w: the three sums grow by a constant from pixel to pixel, which
// the divided position of a projective map does not.
RowPosition MapFirst(const Matrix3& map, double x, double y) {
  return {map[0] * x + map[1] * y + map[2], map[3] * x + map[4] * y + map[5],
          map[6] * x + map[7] * y + map[8]};
}

// Rows are taken together because each addition waits for the one before it in its row.
constexpr int kRowsTogether = 4;

// Writes the next count positions of four rows and moves the rows on by as many pixels. Four rows
// must be there to read, and count may not exceed PositionSpan::kCapacity. For an affine map with
// map[0] = 0.5 and a row at x = 10, three pixels get 10, 10.5 and 11, and the row is left at 11.5.
void TakePositions(const Matrix3& map, bool isAffine, RowPosition* rows, PositionSpan* spans,
                   int count) {
  double w[kRowsTogether][PositionSpan::kCapacity];
  RowPosition next[kRowsTogether];
  std::copy_n(rows, kRowsTogether, next);
  for (int i = 0; i < count; ++i) {
#pragma GCC unroll 4
    for (int row = 0; row < kRowsTogether; ++row) {
      spans[row].x[i] = next[row].x;
      spans[row].y[i] = next[row].y;
      w[row][i] = next[row].w;
      next[row].x += map[0];
      next[row].y += map[3];
      next[row].w += map[6];
    }
  }
  // The undivided sums go back, because the next run adds to them. The division below touches only
  // the spans.
  std::copy_n(next, kRowsTogether, rows);
  if (isAffine) return;
  for (int row = 0; row < kRowsTogether; ++row) {
    Processor::Run<DividePositions>(spans[row].x, spans[row].y, static_cast<double*>(w[row]),
                                    count);
  }
}

// Calls visit(pixels, span, count) for every stored run of the rectangle, and report(count) behind
// every run, stored or not. Goes block by block, so that neighbouring rows find the source's pixels
// in the cache.
template <class Picture, class Visit, class Report>
void ForEachSpan(Picture& destination, const IntRect& rect, const Matrix3& map, Visit visit,
                 Report report) {
  constexpr int kBlock = 256;
  const IntRect area = rect.Intersect(destination.GetBounds());
  const bool isAffine = map.IsAffine();
  std::array<RowPosition, kBlock> rows;
  PositionSpan spans[kRowsTogether];
  for (int top = 0, height; top < area.height; top += height) {
    // Ends each piece at a multiple of 256 in the destination. An area with y = 300 and height 500
    // is cut into 212, 256 and 32 rows.
    height = std::min(kBlock - (area.y + top) % kBlock, area.height - top);
    const double y = area.y + top;
    // All 256 rows are mapped, even for a lower block, because TakePositions reads four at a time:
    // with a height of 5 it also steps rows 5 to 7, which need values.
    for (int row = 0; row < kBlock; ++row) rows[row] = MapFirst(map, area.x, y + row);
    for (int left = 0, width; left < area.width; left += width) {
      width = std::min(kBlock - (area.x + left) % kBlock, area.width - left);
      const auto patch = destination.WritePatch(area.x + left, area.y + top, width, height);
      for (int row = 0; row < height; row += kRowsTogether) {
        for (int x = 0, count; x < width; x += count) {
          count = std::min(PositionSpan::kCapacity, width - x);
          // Comes before the test for stored pixels. A patch without pixels must still move the
          // rows on, or the blocks to its right would start from the wrong positions.
          TakePositions(map, isAffine, &rows[row], spans, count);
          for (int i = 0; i < std::min(kRowsTogether, height - row); ++i) {
            if (patch.pixels) visit(patch.Row(row + i) + x, spans[i], count);
            report(count);
          }
        }
      }
    }
  }
}

// Reports about a hundred times over a number of pixels.
class PixelProgress {
 public:
  PixelProgress(Progress* progress, std::int64_t total)
      : progress_(progress), total_(total), step_(total / 100), next_(step_) {
    if (progress_) progress_->SetValue(0);
  }

  // Reports the marks passed on the way to the new end. With a total of 1000 the marks are 10
  // apart, so a first call with 25 reports 0.01 and 0.02 and leaves done_ at 25. A mark that falls
  // exactly on the end waits for the next call.
  void Advance(int pixels) {
    if (!progress_) return;
    const std::int64_t end = done_ + pixels;
    while (true) {
      done_ = std::max(done_, std::min(next_, end));
      if (done_ == end) return;
      progress_->SetValue(static_cast<double>(next_) / static_cast<double>(total_));
      next_ += step_;
      // Below 100 pixels step_ is 0 and next_ stays at 0. Then this increment alone brings done_
      // to the end and stops the loop.
      ++done_;
    }
  }

  void Finish() {
    if (progress_) progress_->SetValue(1);
  }

 private:
  Progress* progress_;
  std::int64_t total_;
  std::int64_t step_;
  std::int64_t next_;
  std::int64_t done_ = 0;
};

// a / 255.0 * b, truncated, is the whole quotient, except where rounding takes a little from one
// that comes out even. Those pairs are few.
constexpr auto kLostPairs = [] {
  std::array<std::uint16_t, 12> pairs{};
  int count = 0;
  for (int a = 0; a <= 255; ++a) {
    for (int b = 0; b <= 255; ++b) {
      if (static_cast<int>(a / 255.0 * b) != a * b / 255) {
        // The index is checked during compilation, so a pair too many for the array would not
        // compile.
        pairs.at(count++) = static_cast<std::uint16_t>(a << 8 | b);
      }
    }
  }
  return pairs;
}();

// Both alphas are in the range of To, and the product is scaled back to that range, rounded down.
template <class To>
VECTORIZED std::uint32_t MultiplyAlpha(std::uint32_t a, std::uint32_t b) {
  if constexpr (PixelTraits<To>::kFull == 255) {
    const std::uint32_t product = a * b;
    // Divides by 255 without a division. For 128 and 128 the product is 16384, and (16384 + 1 +
    // 64) >> 8 gives 64.
    std::uint32_t quotient = (product + 1 + (product >> 8)) >> 8;
    // Takes one off for a lost pair, so that the result equals the truncated floating-point
    // formula. The comparison counts as 0 or 1, which avoids a branch.
    for (const std::uint32_t lost : kLostPairs) quotient -= (a << 8 | b) == lost;
    return quotient;
  } else {
    return a * b / PixelTraits<To>::kFull;
  }
}

// How a run of pixels read from the source reaches the destination.
template <bool kSkipTransparent, bool kMultiplyAlpha>
struct BlendSpan {
  // Whole pixels at a time.
  VECTORIZED void Run(ImagePixel* pixels, const ImagePixel* read, int count) {
    constexpr std::uint32_t kColors = 0xFFFFFF;
    for (int i = 0; i < count; ++i) {
      std::uint32_t to, from;
      std::memcpy(&to, pixels + i, sizeof to);
      std::memcpy(&from, read + i, sizeof from);
      const std::uint32_t before = to >> 24;
      const std::uint32_t alpha =
          kMultiplyAlpha ? MultiplyAlpha<ImagePixel>(before, from >> 24) : before;
      // The alpha is the top byte and the colours are the lower three. With both alphas at 0x80
      // and multiplication on, the new top byte is 0x40.
      const std::uint32_t result = (from & kColors) | alpha << 24;
      // Chooses a value instead of skipping the store, so every pixel goes through the same steps.
      to = !kSkipTransparent || before != 0 ? result : to;
      std::memcpy(pixels + i, &to, sizeof to);
    }
  }
  template <class To, class From>
  VECTORIZED void Run(To* pixels, const From* read, int count) {
    for (int i = 0; i < count; ++i) {
      const ChannelOf<To> alpha = pixels[i].alpha;
      To pixel = ConvertPixel<To>(read[i]);
      // ConvertPixel has already brought the source's alpha to the destination's range, so both
      // factors have the same scale.
      pixel.alpha = kMultiplyAlpha ? MultiplyAlpha<To>(alpha, pixel.alpha) : alpha;
      if (!kSkipTransparent || alpha != 0) pixels[i] = pixel;
    }
  }
};

template <bool kSkipTransparent, bool kMultiplyAlpha, class From, class Picture>
void BlendWarped(const TiledImage<From>& source, Picture& destination, const IntRect& rect,
                 const Matrix3& map, SpanReader<From> read, PixelProgress& progress) {
  using To = typename Picture::Pixel;
  From pixels[PositionSpan::kCapacity];
  ForEachSpan(
      destination, rect, map,
      [&](To* to, const PositionSpan& span, int count) {
        // Cuts transparent pixels off both ends of the run, so that the reader need not fetch
        // them. Those between visible pixels are still read, and are left alone when writing.
        int begin = 0;
        if constexpr (kSkipTransparent) {
          while (begin < count && to[begin].alpha == 0) ++begin;
          while (begin < count && to[count - 1].alpha == 0) --count;
          if (begin == count) return;
        }
        const bool areInside = read(source, span, begin, count, kMultiplyAlpha, pixels);
        if (!kMultiplyAlpha && !areInside) {  // pixels outside take the source's alpha too
          for (int i = begin; i < count; ++i) {
            const ChannelOf<To> alpha = to[i].alpha;
            if (kSkipTransparent && alpha == 0) continue;
            // Overwrites the alpha as well, which is why it was saved first. It is put back for
            // positions inside the source.
            to[i] = ConvertPixel<To>(pixels[i]);
            if (IsInside(source.GetSize(), span.x[i], span.y[i])) to[i].alpha = alpha;
          }
          return;
        }
        Processor::Run<BlendSpan<kSkipTransparent, kMultiplyAlpha>>(
            to + begin, static_cast<const From*>(pixels + begin), count - begin);
      },
      [&](int count) { progress.Advance(count); });
}

// A sampling mode that does not exist reads nothing, but alphas are still multiplied.
template <class Picture>
void MultiplyAlphaByItself(Picture& destination, const IntRect& rect) {
  using To = typename Picture::Pixel;
  ForEachPatch(destination, rect, [](const PixelPatch<To>& patch, int, int) {
    for (int y = 0; y < patch.height; ++y) {
      for (To* pixel = patch.Row(y); pixel < patch.Row(y) + patch.width; ++pixel) {
        // Squares the alpha as a fraction of full: in 8 bits, 128 becomes 64, while 0 and 255
        // stay.
        pixel->alpha = MultiplyAlpha<To>(pixel->alpha, pixel->alpha);
      }
    }
  });
}

// Gives null for an unknown sampling, so the caller must test the result before using it.
template <class From>
SpanReader<From> GetReader(int sampling) {
  switch (sampling) {
    case kSampleNearest:
      return ReadNearest<From>;
    case kSampleBilinear:
      return ReadBilinear<From>;
    case kSampleBicubic:
      return ReadBicubic<From>;
    default:
      return nullptr;
  }
}

// Destination is an ImageVariant or an ImageTileVariant.
template <class Destination>
void BlendWarped(const ImageVariant& source, Destination& destination, const IntRect& rect,
                 const Matrix3& map, int sampling, bool skipTransparent, bool multiplyAlpha,
                 Progress* progress) {
  source.Visit([&]<class From>(const TiledImage<From>& from) {
    destination.Visit([&](auto& to) {
      const SpanReader<From> read = GetReader<From>(sampling);
      if (!read) {
        if (multiplyAlpha) MultiplyAlphaByItself(to, rect);
        return;
      }
      // Clipped here as ForEachSpan clips it, so that the total for the progress counts just the
      // pixels that will be visited.
      const IntRect area = rect.Intersect(to.GetBounds());
      PixelProgress report(sampling == kSampleBicubic ? progress : nullptr,
                           std::int64_t{area.width} * area.height);
      // Turns the two flags into template arguments, so the pixel loops are compiled for each
      // combination and need not test them.
      const auto blend = [&]<bool kSkip, bool kMultiply>() {
        BlendWarped<kSkip, kMultiply>(from, to, area, map, read, report);
      };
      if (skipTransparent) {
        multiplyAlpha ? blend.template operator()<true, true>()
                      : blend.template operator()<true, false>();
      } else {
        multiplyAlpha ? blend.template operator()<false, true>()
                      : blend.template operator()<false, false>();
      }
      report.Finish();
    });
  });
}

enum class MatteRule { Set, Raise };

// Changes only the alpha and leaves the colours. Raise keeps the larger of the two values, so a
// pixel already covered more strongly is not weakened.
template <MatteRule kRule, class Picture>
void WarpMatte(const TiledImage<MattePixel>& matte, Picture& destination, const IntRect& rect,
               const Matrix3& map, SpanReader<MattePixel> read) {
  using To = typename Picture::Pixel;
  MattePixel values[PositionSpan::kCapacity];
  ForEachSpan(
      destination, rect, map,
      [&](To* pixels, const PositionSpan& span, int count) {
        read(matte, span, 0, count, true, values);
        for (int i = 0; i < count; ++i) {
          // Converted before the comparison, because the matte and the destination may differ in
          // depth.
          const auto value = ConvertChannel<To, MattePixel>(values[i].alpha);
          if (kRule == MatteRule::Set || value > pixels[i].alpha) pixels[i].alpha = value;
        }
      },
      [](int) {});
}

template <class Picture>
void WarpMatte(const TiledImage<MattePixel>& matte, Picture& destination, const IntRect& rect,
               const Matrix3& map, bool raise) {
  // An affine map is tested first and ignores raise. Only a projective map without raise reads the
  // nearest value.
  if (map.IsAffine()) {
    WarpMatte<MatteRule::Set>(matte, destination, rect, map, ReadBilinear<MattePixel>);
  } else if (raise) {
    WarpMatte<MatteRule::Raise>(matte, destination, rect, map, ReadBilinear<MattePixel>);
  } else {
    WarpMatte<MatteRule::Set>(matte, destination, rect, map, ReadNearest<MattePixel>);
  }
}

}  // namespace

void BlendWarpedImage(const ImageVariant& source, ImageVariant& destination, const IntRect& rect,
                      const Matrix3& map, int sampling, bool skipTransparent, bool multiplyAlpha,
                      Progress* progress) {
  BlendWarped(source, destination, rect, map, sampling, skipTransparent, multiplyAlpha, progress);
}

void BlendWarpedTile(const ImageVariant& source, ImageTileVariant& destination, const IntRect& rect,
                     const Matrix3& map, int sampling, bool skipTransparent, bool multiplyAlpha,
                     Progress* progress) {
  BlendWarped(source, destination, rect, map, sampling, skipTransparent, multiplyAlpha, progress);
}

void WarpImageArea(const TiledImage<MattePixel>& matte, ImageVariant& destination,
                   const IntRect& rect, const Matrix3& map, int sampling) {
  // Any sampling but 0 means raise, so modes 1 and 2 give the same result here.
  destination.Visit([&](auto& to) { WarpMatte(matte, to, rect, map, sampling != 0); });
}

void WarpMatteArea(const TiledImage<MattePixel>& source, TiledImage<MattePixel>& destination,
                   const IntRect& rect, const Matrix3& map, int combine) {
  WarpMatte(source, destination, rect, map, combine != 0);
}

}  // namespace Calvora

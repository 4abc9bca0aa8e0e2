/*
 * Computes runs of nearest, bilinear and bicubic samples from one block of pixels. The public
 * functions at the end pass a loop type to Processor::Run, which gets the block, the positions and
 * the result. The bilinear and bicubic loops work in two passes: Taps gathers the neighbours of
 * the whole run into local arrays, then Words takes channels out of them, and the mixed channels
 * are packed into words again. Those arrays have a fixed capacity, so a run must not exceed
 * PositionSpan::kCapacity.
 */
#include "engine/image/SampleKernels.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <type_traits>

#include "engine/image/ImageSampler.h"
#include "engine/image/SpanReader.h"
#include "processor/Vectorized.h"

namespace Calvora {
namespace {

template <class T>
struct NearestLoop {
  VECTORIZED void Run(Block<T> block, const int* x, const int* y, T* result, int count) {
    // Points to where the picture's (0, 0) would lie, so that positions in the picture index the
    // block without a subtraction per pixel.
    const T* origin = block.pixels - block.y * block.stride - block.x;
    for (int i = 0; i < count; ++i) {
      const T* pixel = origin + y[i] * block.stride + x[i];
      if (i % 16 == 0) __builtin_prefetch(pixel + kPrefetchRows * block.stride);
      result[i] = *pixel;
    }
  }
};

// Pixels as whole words, which the compiler handles many at a time: it can't do that with their
// channels. The loops below first copy what they need from the block, and then calculate.
template <class T>
struct Words {
  using Word = std::conditional_t<PixelTraits<T>::kHasColor, std::uint32_t, ChannelOf<T>>;
  // An ImagePixel is one word of four 8-bit channels, an ImagePixel16 two words of two 16-bit
  // channels, and a matte pixel a single word of one channel.
  static constexpr int kCount = sizeof(T) / sizeof(Word);  // of a pixel
  static constexpr int kBits = 8 * sizeof(ChannelOf<T>);
  static constexpr int kChannels = sizeof(Word) / sizeof(ChannelOf<T>);  // of a word

  VECTORIZED int GetChannel(const Word* pixel, int channel) {
    // Channel 3 of an ImagePixel16 is in word 1, shifted down by 16 bits; the mask then removes
    // whatever lies above it.
    return pixel[channel / kChannels] >> channel % kChannels * kBits & ((1 << kBits) - 1);
  }

  template <class Get>
  VECTORIZED void SetChannels(Word* pixel, Get get) {
#pragma GCC unroll 2
    for (int i = 0; i < kCount; ++i) {
      std::uint32_t word = 0;
#pragma GCC unroll 4
      // The value from get must fit in kBits, or it would spill into the next channel of the word.
      for (int k = 0; k < kChannels; ++k) word |= get(i * kChannels + k) << k * kBits;
      pixel[i] = static_cast<Word>(word);
    }
  }
};

// The kSide * kSide pixels around each position, in pieces of up to 16 bytes: larger ones are
// quicker to copy, but take longer to sort into lanes.
template <class T, int kSide>
struct Taps {
  // With kSide 4, a row of ImagePixel is one piece of four pixels, while a row of ImagePixel16
  // takes two pieces of two.
  static constexpr int kPiece = std::min<int>(kSide, 16 / sizeof(T));  // pixels
  static constexpr int kWords = kPiece * Words<T>::kCount;
  // Indexed by row, piece of the row, and then position, so the same tap of successive positions
  // lies kWords apart.
  typename Words<T>::Word pieces[kSide][kSide / kPiece][PositionSpan::kCapacity * kWords];

  [[gnu::always_inline]] void Copy(int i, const T* first, std::ptrdiff_t stride) {
    for (int v = 0; v < kSide; ++v) {
      for (int h = 0; h < kSide; h += kPiece) {
        std::memcpy(pieces[v][h / kPiece] + i * kWords, first + v * stride + h, kPiece * sizeof(T));
      }
    }
  }

  [[gnu::always_inline]] int Get(int i, int h, int v, int channel) const {
    const auto* piece = pieces[v][h / kPiece] + i * kWords;
    return Words<T>::GetChannel(piece + h % kPiece * Words<T>::kCount, channel);
  }
};

template <class T>
struct BilinearLoop {
  VECTORIZED void Run(Block<T> block, const int* x, const int* y, T* result, int count) {
    const T* origin = block.pixels - block.y * block.stride - block.x;
    int offsets[PositionSpan::kCapacity];
    const auto stride = static_cast<int>(block.stride);
    // The upper bits of a position choose the pixel, the lower 8 are the fraction: x = 832 means
    // column 3 and 64/256.
    for (int i = 0; i < count; ++i) offsets[i] = (y[i] >> 8) * stride + (x[i] >> 8);
    Taps<T, 2> taps;
    for (int i = 0; i < count; ++i) {
      const T* first = origin + offsets[i];
      if (i % 4 == 0) __builtin_prefetch(first + kPrefetchRows * block.stride);
      taps.Copy(i, first, block.stride);
    }
    typename Words<T>::Word pixels[PositionSpan::kCapacity * Words<T>::kCount];
    for (int i = 0; i < count; ++i) {
      // Unsigned, for 256 * 256 times a 16-bit channel reaches 2^31.
      const auto mix = [](unsigned a, unsigned b, unsigned fraction) {
        // Equals a * (256 - fraction) + b * fraction. Where b is less than a, the difference wraps
        // around, and the sum wraps back.
        return (a << 8) + (b - a) * fraction;
      };
      Words<T>::SetChannels(pixels + i * Words<T>::kCount, [&](int c) {
        const unsigned upper = mix(taps.Get(i, 0, 0, c), taps.Get(i, 1, 0, c), x[i] & 255);
        const unsigned lower = mix(taps.Get(i, 0, 1, c), taps.Get(i, 1, 1, c), x[i] & 255);
        // Both mixes scale by 256, hence the shift by 16, which truncates. Between 10 and 20 at
        // fraction 64, a row gives 3200; two such rows give 819200, which is 12.5 and becomes 12.
        return mix(upper, lower, y[i] & 255) >> 16;
      });
    }
    std::memcpy(result, pixels, count * sizeof(T));
  }
};

template <class T, int kChannels>
struct BicubicLoop {
  VECTORIZED void Run(Block<T> block, const double* x, const double* y, T* result, int count) {
    const T* origin = block.pixels - (block.y + 1) * block.stride - (block.x + 1);
    // Whole groups spare the compiler the loops for a rest. The last position fills up.
    constexpr int kGroup = 16;
    // A count of 37 becomes 48. The rounded count must still fit in the arrays, so a full run
    // relies on kCapacity being a multiple of 16.
    const int all = (count + kGroup - 1) / kGroup * kGroup;
    Taps<T, 4> taps;
    double fractionsX[PositionSpan::kCapacity];
    double fractionsY[PositionSpan::kCapacity];
    for (int i = 0; i < all; ++i) {
      const int k = std::min(i, count - 1);
      // The cast drops the fraction, and as origin is shifted by one row and column, the taps run
      // from one pixel before this one to two after it.
      const int column = static_cast<int>(x[k]);
      const int row = static_cast<int>(y[k]);
      taps.Copy(i, origin + row * block.stride + column, block.stride);
      fractionsX[i] = x[k] - column;
      fractionsY[i] = y[k] - row;
    }
    typename Words<T>::Word pixels[PositionSpan::kCapacity * Words<T>::kCount];
    for (int i = 0; i < all; ++i) {
      const auto weightsX = GetBicubicWeights(fractionsX[i]);
      const auto weightsY = GetBicubicWeights(fractionsY[i]);
      Words<T>::SetChannels(pixels + i * Words<T>::kCount, [&](int c) {
        if (c >= kChannels) return 0;
        double sum = 0;
#pragma GCC unroll 16
        for (int k = 0; k < 16; ++k) {
          // Rounding depends on the order of these products and sums. It is the order of
          // SampleBicubicAvx2, which has to give the same pixels.
          sum += taps.Get(i, k % 4, k / 4, c) * weightsY[k / 4] * weightsX[k % 4];
        }
        // Clamping comes first, because the negative weights can push a sum below 0 or above
        // kFull, and such a value would not fit its channel.
        return static_cast<int>(std::clamp<double>(sum, 0, PixelTraits<T>::kFull));
      });
    }
    std::memcpy(result, pixels, count * sizeof(T));
  }
};

}  // namespace

template <class T>
void SampleNearestRun(const Block<T>& block, const int* x, const int* y, T* result, int count) {
  Processor::Run<NearestLoop<T>>(block, x, y, result, count);
}

template <class T>
void SampleBilinearRun(const Block<T>& block, const int* x, const int* y, T* result, int count) {
  Processor::Run<BilinearLoop<T>>(block, x, y, result, count);
}

template <class T>
void SampleBicubicRun(const Block<T>& block, const double* x, const double* y, T* result, int count,
                      bool withAlpha) {
  // The channel count is a template argument, so the test for alpha is settled at compile time and
  // not in the inner loop.
  withAlpha ? Processor::Run<BicubicLoop<T, 4>>(block, x, y, result, count)
            : Processor::Run<BicubicLoop<T, 3>>(block, x, y, result, count);
}

// The templates are defined in this file alone, so a further pixel type needs its own line here to
// link. Bicubic sampling has none for mattes.
template void SampleNearestRun(const Block<MattePixel>&, const int*, const int*, MattePixel*, int);
template void SampleNearestRun(const Block<ImagePixel>&, const int*, const int*, ImagePixel*, int);
template void SampleNearestRun(const Block<ImagePixel16>&, const int*, const int*, ImagePixel16*,
                               int);
template void SampleBilinearRun(const Block<MattePixel>&, const int*, const int*, MattePixel*, int);
template void SampleBilinearRun(const Block<ImagePixel>&, const int*, const int*, ImagePixel*, int);
template void SampleBilinearRun(const Block<ImagePixel16>&, const int*, const int*, ImagePixel16*,
                                int);
template void SampleBicubicRun(const Block<ImagePixel>&, const double*, const double*, ImagePixel*,
                               int, bool);
template void SampleBicubicRun(const Block<ImagePixel16>&, const double*, const double*,
                               ImagePixel16*, int, bool);

}  // namespace Calvora

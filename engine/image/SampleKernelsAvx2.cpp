/*
 * Computes bilinear and bicubic samples with 256-bit vectors, to the same truncated values as the
 * portable loops. Bilinear sampling of 8-bit channels does four pixels a turn in 16-bit lanes and
 * leaves the rest to the caller; with 16-bit channels it does one pixel at a time in 32-bit lanes.
 * Bicubic sampling sums sixteen taps per pixel in double precision. The variant for colours sums
 * in single precision and hands a pixel to the double version when rounding might have changed its
 * result.
 */
#include "engine/image/SampleKernelsAvx2.h"

#include <immintrin.h>

#include <cstdint>
#include <cstring>

// Only what follows is compiled for AVX2: what the headers define may be shared with other files.
#pragma GCC target("avx2")

namespace Calvora {
namespace {

// Two pixels with their right neighbours.
inline __m128i LoadPairs(const ImagePixel* first, const ImagePixel* second) {
  // Copying bytes sets no demands on alignment, which matters as a pair can start at any pixel.
  // The first pair ends up in the lower half.
  std::int64_t pairs[2];
  std::memcpy(&pairs[0], first, sizeof pairs[0]);
  std::memcpy(&pairs[1], second, sizeof pairs[1]);
  return _mm_set_epi64x(pairs[1], pairs[0]);
}

// Four pixels, each between a left and a right neighbour: 256 times the mix, which just fits in 16
// bits because what overflows on the way falls off again.
inline __m256i MixColumns(__m128i pairs01, __m128i pairs23, __m256i fraction) {
  const __m128 a = _mm_castsi128_ps(pairs01);
  const __m128 b = _mm_castsi128_ps(pairs23);
  // Lanes 0 and 2 of both inputs are the left neighbours, lanes 1 and 3 the right ones. The casts
  // to float change no bits; they only give access to a shuffle with two sources.
  const __m256i left =
      _mm256_cvtepu8_epi16(_mm_castps_si128(_mm_shuffle_ps(a, b, _MM_SHUFFLE(2, 0, 2, 0))));
  const __m256i right =
      _mm256_cvtepu8_epi16(_mm_castps_si128(_mm_shuffle_ps(a, b, _MM_SHUFFLE(3, 1, 3, 1))));
  // For left 200, right 100 and fraction 128 this is 51200 - 12800 = 38400, or 256 times 150. The
  // largest result is 255 * 256 = 65280.
  return _mm256_add_epi16(_mm256_slli_epi16(left, 8),
                          _mm256_mullo_epi16(_mm256_sub_epi16(right, left), fraction));
}

// Weights as GetBicubicWeights has them.
inline __m256d GetWeightsAvx2(double t) {
  // The lanes hold the weights of the four taps in order. For t = 0 they are 0, 1, 0, 0, which
  // returns the pixel itself; for t = 0.5 they are -0.0625, 0.5625, 0.5625, -0.0625. They add up
  // to 1, so even areas keep their value.
  const __m256d t1 = _mm256_set1_pd(t);
  const __m256d t2 = _mm256_set1_pd(t * t);
  const __m256d t3 = _mm256_set1_pd(t * t * t);
  const __m256d constant = _mm256_setr_pd(0, 1, 0, 0);
  const __m256d linear = _mm256_mul_pd(_mm256_setr_pd(-0.5, 0, 0.5, 0), t1);
  const __m256d square = _mm256_mul_pd(_mm256_setr_pd(1, -2.5, 2, -0.5), t2);
  const __m256d cube = _mm256_mul_pd(_mm256_setr_pd(-0.5, 1.5, -1.5, 0.5), t3);
  return _mm256_add_pd(_mm256_add_pd(_mm256_add_pd(constant, linear), square), cube);
}

// The four channels of a pixel.
template <class T>
inline __m256d LoadChannels(const T* pixel) {
  // The size tells the two layouts apart: 4 bytes hold 8-bit channels, otherwise 8 bytes with
  // 16-bit channels are read. Doubles represent both exactly.
  if constexpr (sizeof(T) == 4) {
    int bits;
    std::memcpy(&bits, pixel, sizeof bits);
    return _mm256_cvtepi32_pd(_mm_cvtepu8_epi32(_mm_cvtsi32_si128(bits)));
  } else {
    return _mm256_cvtepi32_pd(
        _mm_cvtepu16_epi32(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(pixel))));
  }
}

// A pixel and its right neighbour.
inline __m256i LoadWide(const ImagePixel16* pixels) {
  return _mm256_cvtepu16_epi32(_mm_loadu_si128(reinterpret_cast<const __m128i*>(pixels)));
}

inline __m256 LoadTwo(const ImagePixel* pixels) {
  return _mm256_cvtepi32_ps(
      _mm256_cvtepu8_epi32(_mm_loadl_epi64(reinterpret_cast<const __m128i*>(pixels))));
}

template <class T>
inline __m256d AddTap(__m256d sum, const T* tap, __m256d weightY, __m256d weightX) {
  // Multiplies by weightY before weightX, as BicubicLoop does; another order could round
  // differently and change a truncated channel.
  return _mm256_add_pd(sum, _mm256_mul_pd(_mm256_mul_pd(LoadChannels(tap), weightY), weightX));
}

}  // namespace

int SampleBilinearAvx2(const Block<ImagePixel>& block, const int* x, const int* y,
                       ImagePixel* result, int count) {
  const ImagePixel* origin = block.pixels - block.y * block.stride - block.x;
  const auto stride = static_cast<int>(block.stride);
  const __m128i byte = _mm_set1_epi32(255);
  // From one fraction in each 64 bits to four of 16 bits.
  const __m256i spread = _mm256_setr_epi8(0, 1, 0, 1, 0, 1, 0, 1, 8, 9, 8, 9, 8, 9, 8, 9,  //
                                          0, 1, 0, 1, 0, 1, 0, 1, 8, 9, 8, 9, 8, 9, 8, 9);
  const __m256i sign = _mm256_set1_epi16(-0x8000);
  const __m256i unsign = _mm256_set1_epi32(0x8000 * 256);
  int i = 0;
  for (; i + 4 <= count; i += 4) {
    const __m128i stepsX = _mm_loadu_si128(reinterpret_cast<const __m128i*>(x + i));
    const __m128i stepsY = _mm_loadu_si128(reinterpret_cast<const __m128i*>(y + i));
    // The shifts fill with zeros, so positions must not be negative. Row times stride has to fit
    // in 32 bits.
    const __m128i offsets =
        _mm_add_epi32(_mm_mullo_epi32(_mm_srli_epi32(stepsY, 8), _mm_set1_epi32(stride)),
                      _mm_srli_epi32(stepsX, 8));
    // Two 32-bit offsets travel in each 64-bit half. The cast takes the lower one and the shift
    // the upper one, both keeping the sign.
    const std::int64_t offsets01 = _mm_cvtsi128_si64(offsets);
    const std::int64_t offsets23 = _mm_extract_epi64(offsets, 1);
    const ImagePixel* p0 = origin + static_cast<std::int32_t>(offsets01);
    const ImagePixel* p1 = origin + (offsets01 >> 32);
    const ImagePixel* p2 = origin + static_cast<std::int32_t>(offsets23);
    const ImagePixel* p3 = origin + (offsets23 >> 32);

    _mm_prefetch(reinterpret_cast<const char*>(p0 + kPrefetchRows * stride), _MM_HINT_T0);

    // Each pixel's fraction is repeated for its four channels, in the pixel order that MixColumns
    // produces.
    const __m256i fractionX =
        _mm256_shuffle_epi8(_mm256_cvtepu32_epi64(_mm_and_si128(stepsX, byte)), spread);
    const __m256i upper = MixColumns(LoadPairs(p0, p1), LoadPairs(p2, p3), fractionX);
    const __m256i lower = MixColumns(LoadPairs(p0 + stride, p1 + stride),
                                     LoadPairs(p2 + stride, p3 + stride), fractionX);

    // Pairs (upper, lower) times (256 - fraction, fraction). The products are signed.
    const __m128i fractionY = _mm_and_si128(stepsY, byte);
    // The weights of a pixel share 32 bits, 256 - fraction below and fraction above, matching the
    // interleaving of upper and lower rows. Widening to 64 bits puts two pixels' weights in each
    // 128-bit lane, where the shuffles below can reach them.
    const __m256i weights = _mm256_cvtepu32_epi64(
        _mm_or_si128(_mm_sub_epi32(_mm_set1_epi32(256), fractionY), _mm_slli_epi32(fractionY, 16)));
    // Flipping the top bit subtracts 0x8000, which brings the unsigned mixes into the signed range
    // that madd expects. As the two weights sum to 256, the products are short by exactly 0x8000 *
    // 256, and unsign restores that.
    const __m256i a = _mm256_xor_si256(upper, sign);
    const __m256i b = _mm256_xor_si256(lower, sign);
    const __m256i even = _mm256_madd_epi16(_mm256_unpacklo_epi16(a, b),
                                           _mm256_shuffle_epi32(weights, _MM_SHUFFLE(0, 0, 0, 0)));
    const __m256i odd = _mm256_madd_epi16(_mm256_unpackhi_epi16(a, b),
                                          _mm256_shuffle_epi32(weights, _MM_SHUFFLE(2, 2, 2, 2)));
    // For upper 38400, lower 25600 and fraction 64, the signed sum is 622592; adding unsign gives
    // 9011200, and the shift leaves 137 of 137.5. Unpacking and packing both work within 128-bit
    // lanes, so even (pixels 0 and 2) and odd (1 and 3) fall back into order.
    const __m256i words = _mm256_packus_epi32(_mm256_srli_epi32(_mm256_add_epi32(even, unsign), 16),
                                              _mm256_srli_epi32(_mm256_add_epi32(odd, unsign), 16));
    const __m128i pixels =
        _mm_packus_epi16(_mm256_castsi256_si128(words), _mm256_extracti128_si256(words, 1));
    _mm_storeu_si128(reinterpret_cast<__m128i*>(result + i), pixels);
  }
  // A multiple of four: for a count of 10 it is 8, and the caller must do the last two.
  return i;
}

int SampleBilinearAvx2(const Block<ImagePixel16>& block, const int* x, const int* y,
                       ImagePixel16* result, int count) {
  const ImagePixel16* origin = block.pixels - block.y * block.stride - block.x;
  // Four channels of the left neighbour, then four of the right one.
  const __m256i isLeft = _mm256_setr_epi32(-1, -1, -1, -1, 0, 0, 0, 0);
  const __m256i leftBase = _mm256_and_si256(isLeft, _mm256_set1_epi32(257));
  for (int i = 0; i < count; ++i) {
    const ImagePixel16* upper = origin + (y[i] >> 8) * block.stride + (x[i] >> 8);
    // Inverting the fraction gives -fraction - 1, and adding 257 makes it 256 - fraction: 64
    // becomes -65, then 192. The right half passes through unchanged.
    const __m256i weightX = _mm256_add_epi32(
        _mm256_xor_si256(_mm256_set1_epi32(x[i] & 255), isLeft), leftBase);  // 256 - fraction
    const int fractionY = y[i] & 255;
    // Mixes rows first, unlike the portable loop. The result is the same, because nothing is
    // rounded before the final shift.
    const __m256i column = _mm256_add_epi32(
        _mm256_mullo_epi32(LoadWide(upper), _mm256_set1_epi32(256 - fractionY)),
        _mm256_mullo_epi32(LoadWide(upper + block.stride), _mm256_set1_epi32(fractionY)));
    const __m256i weighted = _mm256_mullo_epi32(column, weightX);
    // The two halves add up to at most 65535 * 65536, which still fits in 32 unsigned bits; the
    // shift must therefore be the logical one.
    const __m128i sum = _mm_srli_epi32(
        _mm_add_epi32(_mm256_castsi256_si128(weighted), _mm256_extracti128_si256(weighted, 1)), 16);
    _mm_storel_epi64(reinterpret_cast<__m128i*>(result + i), _mm_packus_epi32(sum, sum));
  }
  return count;
}

template <class T>
void SampleBicubicAvx2(const Block<T>& block, const double* x, const double* y, T* result,
                       int count) {
  const T* origin = block.pixels - (block.y + 1) * block.stride - (block.x + 1);
  const __m256d full = _mm256_set1_pd(PixelTraits<T>::kFull);
  for (int i = 0; i < count; ++i) {
    const int column = static_cast<int>(x[i]);
    const int row = static_cast<int>(y[i]);
    const T* taps = origin + row * block.stride + column;
    alignas(32) double weightsY[4];
    const __m256d weightsX = GetWeightsAvx2(x[i] - column);
    _mm256_store_pd(weightsY, GetWeightsAvx2(y[i] - row));
    // Each constant repeats one lane number four times, so that a single weight covers the four
    // channels.
    const __m256d weightX0 = _mm256_permute4x64_pd(weightsX, 0x00);
    const __m256d weightX1 = _mm256_permute4x64_pd(weightsX, 0x55);
    const __m256d weightX2 = _mm256_permute4x64_pd(weightsX, 0xaa);
    const __m256d weightX3 = _mm256_permute4x64_pd(weightsX, 0xff);
    __m256d sum = _mm256_setzero_pd();
    for (int v = 0; v < 4; ++v, taps += block.stride) {
      const __m256d weightY = _mm256_broadcast_sd(weightsY + v);
      sum = AddTap(sum, taps, weightY, weightX0);
      sum = AddTap(sum, taps + 1, weightY, weightX1);
      sum = AddTap(sum, taps + 2, weightY, weightX2);
      sum = AddTap(sum, taps + 3, weightY, weightX3);
    }
    sum = _mm256_min_pd(_mm256_max_pd(sum, _mm256_setzero_pd()), full);
    // Truncates like the cast in BicubicLoop. The sum is already within the channel's range, so
    // the packing that follows saturates nothing.
    const __m128i channels = _mm256_cvttpd_epi32(sum);
    const __m128i words = _mm_packus_epi32(channels, channels);
    if constexpr (sizeof(T) == 4) {
      const int bits = _mm_cvtsi128_si32(_mm_packus_epi16(words, words));
      // Writes exactly one pixel, which lets SampleBicubicColorsAvx2 call this for a single
      // position in the middle of its run.
      std::memcpy(result + i, &bits, sizeof bits);
    } else {
      _mm_storel_epi64(reinterpret_cast<__m128i*>(result + i), words);
    }
  }
}

// Sums in single precision are off by less than 1/256: it takes some 60 roundings of numbers that
// hardly pass 400. That settles the truncated value, except next to a whole number.
void SampleBicubicColorsAvx2(const Block<ImagePixel>& block, const double* x, const double* y,
                             ImagePixel* result, int count) {
  constexpr float kDoubt = 1.0f / 256;
  const ImagePixel* origin = block.pixels - (block.y + 1) * block.stride - (block.x + 1);
  // The polynomials of the four weights, for x and for y.
  const __m256 constant = _mm256_setr_ps(0, 1, 0, 0, 0, 1, 0, 0);
  const __m256 linear = _mm256_setr_ps(-0.5f, 0, 0.5f, 0, -0.5f, 0, 0.5f, 0);
  const __m256 square = _mm256_setr_ps(1, -2.5f, 2, -0.5f, 1, -2.5f, 2, -0.5f);
  const __m256 cube = _mm256_setr_ps(-0.5f, 1.5f, -1.5f, 0.5f, -0.5f, 1.5f, -1.5f, 0.5f);
  const __m256i firstTwo = _mm256_setr_epi32(0, 0, 0, 0, 1, 1, 1, 1);
  const __m256i lastTwo = _mm256_setr_epi32(2, 2, 2, 2, 3, 3, 3, 3);
  for (int i = 0; i < count; ++i) {
    const int column = static_cast<int>(x[i]);
    const int row = static_cast<int>(y[i]);
    // The whole part is subtracted in double precision before narrowing, so a large coordinate
    // costs the fraction no accuracy. The lower half serves x, the upper half y.
    const __m256 t = _mm256_set_m128(_mm_set1_ps(static_cast<float>(y[i] - row)),
                                     _mm_set1_ps(static_cast<float>(x[i] - column)));
    __m256 weights = _mm256_add_ps(_mm256_mul_ps(cube, t), square);
    weights = _mm256_add_ps(_mm256_mul_ps(weights, t), linear);
    weights = _mm256_add_ps(_mm256_mul_ps(weights, t), constant);

    const ImagePixel* taps = origin + row * block.stride + column;
    __m256 left = _mm256_setzero_ps();
    __m256 right = _mm256_setzero_ps();
    for (int v = 0; v < 4; ++v, taps += block.stride) {
      // Lanes 4 to 7 hold the weights for y, so 4 + v selects the one of this row.
      const __m256 weight = _mm256_permutevar8x32_ps(weights, _mm256_set1_epi32(4 + v));
      left = _mm256_add_ps(left, _mm256_mul_ps(LoadTwo(taps), weight));
      right = _mm256_add_ps(right, _mm256_mul_ps(LoadTwo(taps + 2), weight));
    }
    // After the rows are summed, left holds columns 0 and 1 and right columns 2 and 3. Weighting
    // the columns here, once, spares a multiplication by x weights in each row.
    const __m256 both =
        _mm256_add_ps(_mm256_mul_ps(left, _mm256_permutevar8x32_ps(weights, firstTwo)),
                      _mm256_mul_ps(right, _mm256_permutevar8x32_ps(weights, lastTwo)));
    __m128 sum = _mm_add_ps(_mm256_castps256_ps128(both), _mm256_extractf128_ps(both, 1));

    // Out of range there is no doubt either, so the limits lie away from whole numbers.
    sum = _mm_min_ps(_mm_max_ps(sum, _mm_set1_ps(0.25f)), _mm_set1_ps(255.25f));
    const __m128 whole = _mm_round_ps(sum, _MM_FROUND_TO_NEAREST_INT | _MM_FROUND_NO_EXC);
    // Clearing the sign bit gives the absolute distance to the nearest whole number.
    const __m128 distance = _mm_andnot_ps(_mm_set1_ps(-0.0f), _mm_sub_ps(sum, whole));
    constexpr int kColors = 7;
    // A sum of 137.998 might really be 138, so it is computed again; 137.5 is settled as 137. The
    // mask leaves out the fourth channel, as an even alpha of 255 would otherwise cast doubt on
    // every such pixel.
    if (_mm_movemask_ps(_mm_cmplt_ps(distance, _mm_set1_ps(kDoubt))) & kColors) {
      SampleBicubicAvx2(block, x + i, y + i, result + i, 1);
      continue;
    }
    const __m128i words = _mm_packus_epi32(_mm_cvttps_epi32(sum), _mm_setzero_si128());
    const int bits = _mm_cvtsi128_si32(_mm_packus_epi16(words, words));
    std::memcpy(result + i, &bits, sizeof bits);
  }
}

// These are the two pixel layouts that LoadChannels tells apart by size.
template void SampleBicubicAvx2(const Block<ImagePixel>&, const double*, const double*, ImagePixel*,
                                int);
template void SampleBicubicAvx2(const Block<ImagePixel16>&, const double*, const double*,
                                ImagePixel16*, int);

}  // namespace Calvora

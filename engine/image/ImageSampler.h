// How pictures are read at fractional positions: the arithmetic that TiledImage's samplers and the
// resampling kernels share, so that every path gives the same pixel.
#pragma once

#include <array>

#include "engine/image/PixelTypes.h"

namespace Calvora {

// The pixel index that a coordinate rounds to, halves away from zero; -1 when it does not lie in
// [0, size). Any double will do, NaN included.
inline int RoundToPixel(double v, int size) {
  const double rounded = v > 0 ? v + 0.5 : v - 0.5;
  return rounded > -1 && rounded < size ? static_cast<int>(rounded) : -1;
}

// A position on one axis in steps of 1/256 pixel, cut toward zero.
struct BilinearPosition {
  int pixel;          // -1 outside the picture
  int next;           // the pixel after it, or itself at the edge
  unsigned fraction;  // 0 to 255: the weight of next
};

inline BilinearPosition GetBilinearPosition(double v, int size) {
  const double steps = v * 256;
  if (!(steps > -1 && steps < size * 256.0)) return {-1, -1, 0};
  const auto whole = static_cast<std::int64_t>(steps);
  const int pixel = static_cast<int>(whole >> 8);
  return {pixel, pixel + 1 < size ? pixel + 1 : pixel, static_cast<unsigned>(whole & 255)};
}

// The sum of four weighted 16-bit channels reaches 2^31, hence unsigned.
template <class T>
T MixBilinear(const T& p00, const T& p10, const T& p01, const T& p11, unsigned ax, unsigned ay) {
  const auto mix = [=](unsigned c00, unsigned c10, unsigned c01, unsigned c11) {
    return static_cast<ChannelOf<T>>((c00 * (256 - ax) * (256 - ay) + c10 * ax * (256 - ay) +
                                      c01 * (256 - ax) * ay + c11 * ax * ay) >>
                                     16);
  };
  T result;
  result.alpha = mix(p00.alpha, p10.alpha, p01.alpha, p11.alpha);
  if constexpr (PixelTraits<T>::kHasColor) {
    result.blue = mix(p00.blue, p10.blue, p01.blue, p11.blue);
    result.green = mix(p00.green, p10.green, p01.green, p11.green);
    result.red = mix(p00.red, p10.red, p01.red, p11.red);
  }
  return result;
}

// Whether the four taps around v lie in [0, size), that is, whether v is sampled bicubically.
inline bool HasBicubicTaps(double v, int size) { return v >= 1 && v < size - 2.0; }

// Weights of the pixels at -1, 0, 1 and 2 from the whole part, for the fraction t: Catmull-Rom.
inline std::array<double, 4> GetBicubicWeights(double t) {
  const double t2 = t * t;
  const double t3 = t2 * t;
  return {-0.5 * t + t2 - 0.5 * t3, 1 - 2.5 * t2 + 1.5 * t3, 0.5 * t + 2 * t2 - 1.5 * t3,
          -0.5 * t2 + 0.5 * t3};
}

}  // namespace Calvora

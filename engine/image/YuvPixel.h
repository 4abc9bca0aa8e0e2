// A colour as luma and two colour differences, which healing shifts and shades of a colour scale.
#pragma once

#include <algorithm>

#include "engine/image/PixelTypes.h"

namespace Calvora {

// T is a colour pixel; the fields have the range of its channels.
template <class T>
struct YuvPixel {
  int y;
  int u;  // differences are offset by half the range
  int v;
};

template <class T>
constexpr int kYuvOffset = PixelTraits<T>::kFull / 2;

template <class T>
constexpr int ClampChannel(int value) {
  return std::clamp(value, 0, PixelTraits<T>::kFull);
}

template <class T>
constexpr YuvPixel<T> PixelToYuv(const T& pixel) {
  const int luma = (299 * pixel.red + 587 * pixel.green + 114 * pixel.blue) / 1000;
  return {luma, 495 * (pixel.blue - luma) / 1000 + kYuvOffset<T>,
          ClampChannel<T>(877 * (pixel.red - luma) / 1000 + kYuvOffset<T>)};
}

// Leaves the alpha alone.
template <class T>
constexpr void YuvToPixel(const YuvPixel<T>& yuv, T& pixel) {
  const int u = yuv.u - kYuvOffset<T>;
  const int v = yuv.v - kYuvOffset<T>;
  pixel.red = static_cast<ChannelOf<T>>(ClampChannel<T>((1000 * yuv.y + 1140 * v) / 1000));
  pixel.green =
      static_cast<ChannelOf<T>>(ClampChannel<T>((1000 * yuv.y - 395 * u - 580 * v) / 1000));
  pixel.blue = static_cast<ChannelOf<T>>(ClampChannel<T>((1000 * yuv.y + 2032 * u) / 1000));
}

}  // namespace Calvora

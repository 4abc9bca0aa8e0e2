// The three kinds of pixels, and what a kernel written once for all of them has to know.
#pragma once

#include <cstdint>
#include <new>
#include <type_traits>

#include "engine/image/IntRect.h"

// Pictures and value planes report with this that memory ran out.
class bad_alloc_image : public std::bad_alloc {
 public:
  const char* what() const noexcept override { return "bad allocation"; }
};

namespace Calvora {

// Coverage: 0 outside, 255 inside.
struct MattePixel {
  std::uint8_t alpha;
  friend bool operator==(const MattePixel&, const MattePixel&) = default;
};

// 0 to 255; alpha 255 is opaque.
struct ImagePixel {
  std::uint8_t blue;
  std::uint8_t green;
  std::uint8_t red;
  std::uint8_t alpha;
  friend bool operator==(const ImagePixel&, const ImagePixel&) = default;
};

// 0 to 32768, which is full intensity and full opacity.
struct ImagePixel16 {
  std::uint16_t blue;
  std::uint16_t green;
  std::uint16_t red;
  std::uint16_t alpha;
  friend bool operator==(const ImagePixel16&, const ImagePixel16&) = default;
};

// kFull is full intensity and opacity. kFill is what reads as a pixel where a picture has none;
// both colour depths use the same numbers for it.
template <class T>
struct PixelTraits;

template <>
struct PixelTraits<MattePixel> {
  using Channel = std::uint8_t;
  static constexpr bool kHasColor = false;
  static constexpr int kFull = 255;
  static constexpr MattePixel kFill{0};
};

template <>
struct PixelTraits<ImagePixel> {
  using Channel = std::uint8_t;
  static constexpr bool kHasColor = true;
  static constexpr int kFull = 255;
  static constexpr ImagePixel kFill{255, 255, 255, 0};
};

template <>
struct PixelTraits<ImagePixel16> {
  using Channel = std::uint16_t;
  static constexpr bool kHasColor = true;
  static constexpr int kFull = 32768;
  static constexpr ImagePixel16 kFill{255, 255, 255, 0};
};

template <class T>
using ChannelOf = typename PixelTraits<std::remove_const_t<T>>::Channel;

// A channel of a From pixel as a To pixel holds it: value * full scale / full scale, truncated. The
// 16-bit arithmetic is exact and runs on many channels at once.
template <class To, class From>
constexpr ChannelOf<To> ConvertChannel(ChannelOf<From> value) {
  constexpr int kFrom = PixelTraits<std::remove_const_t<From>>::kFull;
  constexpr int kTo = PixelTraits<std::remove_const_t<To>>::kFull;
  if constexpr (kFrom == kTo) {
    return value;
  } else if constexpr (kFrom < kTo) {
    const auto whole = static_cast<std::uint16_t>(value << 7);  // 32768 / 255 is 128 + 128 / 255
    return static_cast<std::uint16_t>(whole + ((whole + 1 + (whole >> 8)) >> 8));
  } else {
    return static_cast<std::uint8_t>((std::uint32_t{value} * 510) >> 16);
  }
}

template <class To, class From>
constexpr To ConvertPixel(const From& pixel) {
  if constexpr (std::is_same_v<To, From>) {
    return pixel;
  } else {
    return {ConvertChannel<To, From>(pixel.blue), ConvertChannel<To, From>(pixel.green),
            ConvertChannel<To, From>(pixel.red), ConvertChannel<To, From>(pixel.alpha)};
  }
}

constexpr ImagePixel16 ConvertToPixel16(const ImagePixel& pixel) {
  return ConvertPixel<ImagePixel16>(pixel);
}

}  // namespace Calvora

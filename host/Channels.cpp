/*
 * Copies rectangles of samples between a document's channel planes and a filter's memory. Read and
 * Write both go through MoveRows, which checks the request and hands over one row at a time; they
 * differ in direction and in how they convert 16-bit samples. Write also sets the port's
 * hasChanged, which Document::Encode looks at later.
 */
#include "host/Channels.h"

#include <algorithm>
#include <cstring>

#include "host/Document.h"

namespace {

using Canvara::PixelMemory;
using Canvara::Port;
using Canvara::Rect32;
using Canvara::Result;

// The full scale is 0x8000 outside and 0xFFFF inside.
std::uint16_t ToFilter(std::uint16_t sample) {
  // Rounds to the nearest step, so 0xFFFF gives 0x8000 and 0x8000 gives 0x4000. The largest sum
  // still fits in 32 bits.
  return static_cast<std::uint16_t>((std::uint32_t{sample} * 0x8000 + 0x7FFF) / 0xFFFF);
}
std::uint16_t ToFile(std::uint16_t sample) {
  const std::uint32_t s = sample < 0x8000 ? sample : 0x8000;
  return static_cast<std::uint16_t>((s * 0xFFFF + 0x4000) >> 15);
}

// Calls move(pixels, samples, count) for each row of the rectangle: the filter's and the document's
// ends of it. Only packed rows are served.
template <typename Move>
Result MoveRows(Port port, const Rect32* rect, const PixelMemory* pixels, Move move) {
  // An empty rectangle passes and moves nothing. The depths must match, as 8-bit and 16-bit
  // samples are not converted into each other.
  if (!port || rect->left < 0 || rect->top < 0 || rect->right > port->width ||
      rect->bottom > port->height || rect->left > rect->right || rect->top > rect->bottom ||
      pixels->depth != port->depth || pixels->columnBits != port->depth || pixels->bitOffset ||
      pixels->rowBits % port->depth) {
    return Canvara::kBadParameter;
  }
  const std::ptrdiff_t bytes = port->depth / 8;
  const auto getInside = [&](std::ptrdiff_t y) {
    return port->plane->data() + (y * port->width + rect->left) * bytes;
  };
  for (std::ptrdiff_t y = rect->top; y < rect->bottom; ++y) {
    // Short rows that lie far apart are not foreseen by the processor.
    const std::uint8_t* next = getInside(std::min<std::ptrdiff_t>(y + 8, rect->bottom - 1));
    for (std::ptrdiff_t i = 0; i < (rect->right - rect->left) * bytes; i += 64) {
      __builtin_prefetch(next + i);
    }
    // data is the rectangle's own first sample, not the plane's, hence y - rect->top here and no
    // rect->left.
    auto* outside =
        static_cast<std::uint8_t*>(pixels->data) + (y - rect->top) * (pixels->rowBits / 8);
    move(outside, getInside(y), rect->right - rect->left);
  }
  return 0;
}

Result Answer(Port port, std::uint8_t* possible) {
  *possible = port != nullptr;
  return 0;
}

Result Read(Port port, std::int32_t level, const Rect32* rect, const PixelMemory* pixels) {
  if (level != 0) return Canvara::kBadParameter;  // there are no reduced copies
  return MoveRows(port, rect, pixels, [port](std::uint8_t* to, std::uint8_t* from, int count) {
    if (port->depth == 8) {
      std::memcpy(to, from, count);
      return;
    }
    const auto* samples = reinterpret_cast<const std::uint16_t*>(from);
    auto* out = reinterpret_cast<std::uint16_t*>(to);
    for (int i = 0; i < count; ++i) out[i] = ToFilter(samples[i]);
  });
}

Result Write(Port port, const Rect32* rect, const PixelMemory* pixels) {
  return MoveRows(port, rect, pixels, [port](std::uint8_t* from, std::uint8_t* to, int count) {
    if (port->depth == 8) {
      if (std::memcmp(to, from, count) == 0) return;
      std::memcpy(to, from, count);
      port->hasChanged = true;
      return;
    }
    const auto* samples = reinterpret_cast<const std::uint16_t*>(from);
    auto* kept = reinterpret_cast<std::uint16_t*>(to);
    for (int i = 0; i < count; ++i) {
      // Two file samples can share one filter value: 1 and 2 both read as 1, and ToFile(1) is 2.
      // Without this test, writing an untouched 1 back would store 2.
      if (ToFilter(kept[i]) == samples[i]) continue;
      kept[i] = ToFile(samples[i]);
      port->hasChanged = true;
    }
  });
}

}  // namespace

const Canvara::ChannelPortsSuite Document::kChannelPorts{{}, Answer, Answer, Read, Write};

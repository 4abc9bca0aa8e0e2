// Colours laid over one another.
#pragma once

#include <cstddef>
#include <cstdint>

namespace Platform {

// All four channels times by / 255, rounded.
inline std::uint32_t Scaled(std::uint32_t pixel, std::uint32_t by) {
  // Two channels at a time; (v + 128 + (v + 128) / 256) / 256 is v / 255, rounded.
  std::uint32_t low = (pixel & 0xFF00FF) * by + 0x800080;
  std::uint32_t high = (pixel >> 8 & 0xFF00FF) * by + 0x800080;
  low = (low + (low >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
  high = (high + (high >> 8 & 0xFF00FF)) & 0xFF00FF00;
  return low | high;
}

// The colour at `part` of `whole` on the way from one to another; the highest byte is 0.
inline std::uint32_t Between(std::uint32_t from, std::uint32_t to, int part, int whole) {
  std::uint32_t mixed = 0;
  for (int shift = 0; shift < 24; shift += 8) {
    const int a = static_cast<int>(from >> shift & 255);
    const int b = static_cast<int>(to >> shift & 255);
    mixed |= static_cast<std::uint32_t>(a + (b - a) * part / whole) << shift;
  }
  return mixed;
}

// Lays premultiplied pixels over others. Colours that are brighter than their alpha allows stop at
// full strength. Strides count pixels.
void BlendRows(std::uint32_t* pixels, std::ptrdiff_t stride, const std::uint32_t* over,
               std::ptrdiff_t overStride, int width, int height);

inline void BlendRow(std::uint32_t* pixels, const std::uint32_t* over, int count) {
  BlendRows(pixels, count, over, count, count, 1);
}

}  // namespace Platform

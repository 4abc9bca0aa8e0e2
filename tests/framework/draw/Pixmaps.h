// Pixmaps full of noise, and comparing what is in them.
#pragma once

#include <cstdint>
#include <cstring>
#include <random>
#include <string>

#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/PixelOperations.h"

namespace Vantor {

// The same seed gives the same bytes in each run, so a failure can be repeated. The whole reserved
// memory is filled, not just the visible pixels.
inline void FillWithNoise(CMemoryPixmap& pixmap, std::uint32_t seed = 1) {
  std::minstd_rand random(seed);
  std::uint8_t* bytes = pixmap.GetBaseAddress();
  for (std::uint64_t i = 0; i < pixmap.GetReserved(); ++i) {
    bytes[i] = static_cast<std::uint8_t>(random() >> 8);
  }
}

// Uses the default seed: equal arguments give equal pictures.
inline CMemoryPixmap MakeNoise(std::int32_t bits, const CRect& bounds, std::int32_t planes) {
  CMemoryPixmap pixmap(bounds, bits, planes, 4);
  FillWithNoise(pixmap);
  return pixmap;
}

// The pixels of a rectangle, plane by plane.
inline std::string ReadPixels(const CPixmap& pixmap, const CRect& rect) {
  CMemoryPixmap copy(rect, pixmap.GetDepth(), pixmap.GetPlaneCount(), 1);
  // Pixels that the source doesn't have keep 0xCD, so two readings don't differ by chance in what
  // was left in memory.
  std::memset(copy.GetBaseAddress(), 0xCD, copy.GetReserved());
  CopyPixels(copy, pixmap, rect, rect);
  return {reinterpret_cast<const char*>(copy.GetBaseAddress()), copy.GetReserved()};
}

inline std::string ReadPixels(const CPixmap& pixmap) {
  return ReadPixels(pixmap, pixmap.GetBounds());
}

}  // namespace Vantor

/*
 * Converts runs of pixels between the 32-bit form and the bitmap's own depth. Load reads part of
 * one row, LoadAll stacks whole rows with it, and Store writes a run back; both directions choose
 * their layout by `bits` and do nothing for a depth that has no case. Coordinates and counts are
 * used as given, so callers clip to the picture first.
 */
#include "platform/drawing/Pixels.h"

#include <cstring>
#include <limits>

namespace Platform {

void Pixels::Load(int x, int y, int count, std::uint32_t* pixels) const {
  const std::uint8_t* row = Row(y);
  switch (bits) {
    case 32:
      std::memcpy(pixels, row + static_cast<std::ptrdiff_t>(x) * 4,
                  static_cast<std::size_t>(count) * 4);
      break;
    case 24:
      row += static_cast<std::ptrdiff_t>(x) * 3;
      for (int i = 0; i < count; ++i, row += 3) {
        // Blue comes first in memory and the top byte stays 0: bytes 0x10, 0x20, 0x30 give
        // 0x00302010.
        pixels[i] = static_cast<std::uint32_t>(row[0] | row[1] << 8 | row[2] << 16);
      }
      break;
    case 8:
      for (int i = 0; i < count; ++i) pixels[i] = table[row[x + i]];
      break;
    case 1:
      for (int i = x; i < x + count; ++i) {
        // The leftmost pixel is the highest bit of its byte. Pixel 10 lies in byte 1, and ~10 & 7
        // is 5, so bit 5 picks the table entry.
        pixels[i - x] = table[row[i >> 3] >> (~i & 7) & 1];
      }
      break;
  }
}

// Row y starts at y * width whatever the stride is, so a bitmap stored bottom-up comes out with
// its top row first.
std::vector<std::uint32_t> Pixels::LoadAll() const {
  std::vector<std::uint32_t> all(static_cast<std::size_t>(width) *
                                 static_cast<std::size_t>(height));
  for (int y = 0; y < height; ++y) Load(0, y, width, all.data() + std::ptrdiff_t{y} * width);
  return all;
}

// `pixels[0]` is read before the depth is looked at, so count must be at least 1. `before` is read
// only for 1 and 8 bits; the deeper formats write the whole run.
void Pixels::Store(int x, int y, int count, const std::uint32_t* pixels,
                   const std::uint32_t* before) const {
  std::uint8_t* row = Row(y);
  std::uint32_t lastColor = ~pixels[0];
  int lastIndex = 0;
  const auto indexOf = [&](std::uint32_t color) {
    if (color != lastColor) {
      lastColor = color;
      lastIndex = NearestIndex(color);
    }
    return lastIndex;
  };
  switch (bits) {
    case 32:
      std::memcpy(row + static_cast<std::ptrdiff_t>(x) * 4, pixels,
                  static_cast<std::size_t>(count) * 4);
      break;
    case 24:
      row += static_cast<std::ptrdiff_t>(x) * 3;
      for (int i = 0; i < count; ++i, row += 3) {
        row[0] = static_cast<std::uint8_t>(pixels[i]);
        row[1] = static_cast<std::uint8_t>(pixels[i] >> 8);
        row[2] = static_cast<std::uint8_t>(pixels[i] >> 16);
      }
      break;
    case 8:
      for (int i = 0; i < count; ++i) {
        if (pixels[i] != before[i]) row[x + i] = static_cast<std::uint8_t>(indexOf(pixels[i]));
      }
      break;
    case 1:
      for (int i = 0; i < count; ++i) {
        if (pixels[i] == before[i]) continue;
        std::uint8_t& byte = row[(x + i) >> 3];
        // Mirrors the bit order of Load: pixel 10 gives 0x80 >> 2, which is 0x20, again bit 5. The
        // other seven pixels of the byte keep their values.
        const int bit = 0x80 >> ((x + i) & 7);
        byte = static_cast<std::uint8_t>(indexOf(pixels[i]) ? byte | bit : byte & ~bit);
      }
      break;
  }
}

// Compares by the sum of squared differences of red, green and blue; the top byte plays no part.
// Of equally near entries the first wins, an exact match ends the search, and an empty table gives
// 0.
int Pixels::NearestIndex(std::uint32_t color) const {
  int nearest = 0;
  int nearestDistance = std::numeric_limits<int>::max();
  for (std::size_t i = 0; i < table.size() && nearestDistance > 0; ++i) {
    int distance = 0;
    for (int shift = 0; shift < 24; shift += 8) {
      const int difference =
          static_cast<int>(table[i] >> shift & 255) - static_cast<int>(color >> shift & 255);
      distance += difference * difference;
    }
    if (distance < nearestDistance) {
      nearest = static_cast<int>(i);
      nearestDistance = distance;
    }
  }
  return nearest;
}

}  // namespace Platform

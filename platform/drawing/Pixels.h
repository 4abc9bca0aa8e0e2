// Pixels in memory, in any of the depths that bitmaps have. Drawing knows only 32-bit pixels
// (0xAARRGGBB); the others are converted row by row on the way in and out.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace Platform {

struct Pixels {
  int width = 0;
  int height = 0;
  int bits = 32;                         // 1, 8, 24 or 32
  std::uint8_t* top = nullptr;           // the row that is seen at the top
  std::ptrdiff_t stride = 0;             // to the row below; negative when that lies before
  std::span<const std::uint32_t> table;  // colours of 1 and 8 bits

  std::uint8_t* Row(int y) const { return top + y * stride; }
  std::uint32_t* Row32(int y) const { return reinterpret_cast<std::uint32_t*>(Row(y)); }

  void Load(int x, int y, int count, std::uint32_t* pixels) const;
  std::vector<std::uint32_t> LoadAll() const;  // packed rows
  // Only the pixels that differ from `before` are written, so that a colour that the table holds
  // twice keeps its index.
  void Store(int x, int y, int count, const std::uint32_t* pixels,
             const std::uint32_t* before) const;

 private:
  int NearestIndex(std::uint32_t color) const;
};

}  // namespace Platform

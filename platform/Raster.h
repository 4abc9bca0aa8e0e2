// Where windows and drawing meet: pixels, and device contexts aimed at them.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/Region.h"
#include "platform/Types.h"

namespace Platform {

// Pixels of 32 bits with blue in the lowest byte; the highest byte means nothing. Packed rows.
struct Raster {
  int width = 0;
  int height = 0;
  std::vector<std::uint32_t> pixels;

  std::uint32_t* Row(int y) { return pixels.data() + static_cast<std::size_t>(y) * width; }
  const std::uint32_t* Row(int y) const {
    return pixels.data() + static_cast<std::size_t>(y) * width;
  }
};

// A device context for a window, with the default state and nothing to draw on. It outlives every
// aim; DeleteWindowContext frees it.
HDC CreateWindowContext();
void DeleteWindowContext(HDC context);

// Aims the context: its device point (0, 0) is the surface's pixel `origin`, and it draws only in
// `visible`, given in surface pixels. The rest of its state stays. A null surface drops all
// drawing.
void AimWindowContext(HDC context, Raster* surface, POINT origin, const Region& visible);

// Back to the default state: objects, colours, modes, origin and clip.
void ResetWindowContext(HDC context);

}  // namespace Platform

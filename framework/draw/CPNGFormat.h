// What the chunks of a PNG stream say of the picture.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "framework/foundation/CContainer.h"

namespace Vantor {

class CPNGFormat {
 public:
  enum ColorType : std::uint8_t { kGray = 0, kRGB = 2, kPalette = 3, kGrayAlpha = 4, kRGBA = 6 };

  // The whole picture, or one pass of an interlaced one: its pixel (i, r) belongs at
  // (xStart + i * xStep, yStart + r * yStep).
  struct Pass {
    std::uint32_t xStart, yStart, xStep, yStep;
    std::uint32_t width = 0;
    std::uint32_t height = 0;
    std::uint64_t rowBytes = 0;  // with the filter type in front

    std::uint64_t GetByteCount() const { return rowBytes * height; }
  };

  CPNGFormat() { palette[3].fill(255); }

  void ReadHeader(CContainer& chunk);        // raises a CError when it cannot be
  void ReadPalette(CContainer& chunk);       // PLTE
  void ReadTransparency(CContainer& chunk);  // tRNS

  // The samples of a pixel; 0 for an unknown colour type.
  std::int32_t GetChannels() const;
  std::int32_t GetPlaneCount() const;  // of the finished picture
  std::span<const Pass> GetPasses() const;
  std::uint64_t GetByteCount() const;  // of all passes

  std::uint32_t width = 0;
  std::uint32_t height = 0;
  std::uint8_t bitDepth = 0;
  std::uint8_t colorType = 0;
  bool isInterlaced = false;

  std::array<std::array<std::uint8_t, 256>, 4> palette{};  // red, green, blue, alpha
  bool hasTransparency = false;                            // given by tRNS
  std::array<std::uint16_t, 3> transparentColor{};

 private:
  void SetPassSizes();

  std::array<Pass, 8> passes_{{{0, 0, 1, 1},  // the whole picture
                               {0, 0, 8, 8},
                               {4, 0, 8, 8},
                               {0, 4, 4, 8},
                               {2, 0, 4, 4},
                               {0, 2, 2, 4},
                               {1, 0, 2, 2},
                               {0, 1, 1, 2}}};
};

}  // namespace Vantor

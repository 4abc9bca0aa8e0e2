// Colours and one-bit fill patterns, and their forms for the system's drawing calls.
#pragma once

#include <array>
#include <cstdint>

#include "platform/Types.h"

namespace Vantor {

// 0xAARRGGBB.
class CColor {
 public:
  constexpr CColor() = default;
  constexpr explicit CColor(std::uint32_t value) : value_(value) {}
  constexpr CColor(std::uint8_t red, std::uint8_t green, std::uint8_t blue,
                   std::uint8_t alpha = 0xFF)
      : value_(std::uint32_t{alpha} << 24 | std::uint32_t{red} << 16 | std::uint32_t{green} << 8 |
               blue) {}

  constexpr std::uint32_t GetValue() const { return value_; }
  constexpr std::uint8_t GetAlpha() const { return static_cast<std::uint8_t>(value_ >> 24); }
  constexpr std::uint8_t GetRed() const { return static_cast<std::uint8_t>(value_ >> 16); }
  constexpr std::uint8_t GetGreen() const { return static_cast<std::uint8_t>(value_ >> 8); }
  constexpr std::uint8_t GetBlue() const { return static_cast<std::uint8_t>(value_); }
  constexpr bool operator==(const CColor&) const = default;

 private:
  std::uint32_t value_ = 0;
};

constexpr CColor ColorFromCOLORREF(COLORREF color) {
  return {static_cast<std::uint8_t>(color), static_cast<std::uint8_t>(color >> 8),
          static_cast<std::uint8_t>(color >> 16)};
}

// The palette-relative form. The alpha is dropped.
constexpr COLORREF PackRGB(CColor color) {
  return 0x02000000u | RGB(color.GetRed(), color.GetGreen(), color.GetBlue());
}

// 8 x 8 pixels. The first word holds rows 0 to 3, the upper row in the higher byte; the highest bit
// of a byte is the leftmost pixel.
struct CPattern {
  std::uint32_t upper = 0xFFFFFFFF;
  std::uint32_t lower = 0xFFFFFFFF;

  constexpr bool operator==(const CPattern&) const = default;

  // A solid pattern: its users draw a plain colour instead.
  constexpr bool IsSolid() const { return upper == 0xFFFFFFFF && lower == 0xFFFFFFFF; }

  // The rows of a monochrome bitmap. Set bits become cleared ones, which a pattern brush paints in
  // the foreground colour.
  constexpr std::array<std::uint16_t, 8> ToBitmapBits() const {
    std::array<std::uint16_t, 8> rows{};
    for (int row = 0; row < 8; ++row) {
      const std::uint32_t word = row < 4 ? upper : lower;
      const auto bits = static_cast<std::uint8_t>(word >> (24 - 8 * (row % 4)));
      rows[row] = static_cast<std::uint16_t>(0xFF00 | static_cast<std::uint8_t>(~bits));
    }
    return rows;
  }
};

}  // namespace Vantor

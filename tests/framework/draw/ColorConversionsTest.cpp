/*
 * Checks the conversions from planar samples to inverted, BGRX and premultiplied BGRA pixels, and
 * from HSV to RGB. Small cases go through Planar, which lays samples out plane after plane, then
 * through a conversion, and the target's bytes are compared. One large case runs all products of
 * colour and alpha and holds them against CBlendTable and an exact formula. Others check that
 * unsuitable pixmaps are left untouched and that clipping keeps source and target in step.
 */
#include <gtest/gtest.h>

#include <array>
#include <vector>

#include "framework/draw/CBlendTable.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/ColorConversions.h"

using namespace Vantor;

namespace {

class ColorConversionsTest : public testing::Test {
 protected:
  ~ColorConversionsTest() override { CService::DestroyAll(); }
};

CMemoryPixmap Planar(int width, int height, const std::vector<std::uint8_t>& samples) {
  // The number of planes follows from the samples: two samples at 1 by 1 make two planes. The
  // count must be a multiple of width times height, and rows must have no padding, as all is
  // copied in one run.
  CMemoryPixmap pixmap(8, width, height, static_cast<int>(samples.size()) / (width * height), 1);
  std::copy(samples.begin(), samples.end(), pixmap.GetBaseAddress());
  return pixmap;
}

// Every product of colour and alpha, in rows longer than one piece of the work.
TEST_F(ColorConversionsTest, PremultipliesExactly) {
  constexpr int kWidth = 256 * 3;
  CMemoryPixmap picture(8, kWidth, 256, 4, 1);
  const auto planeAt = [&](int plane, int x, int y) -> std::uint8_t& {
    return picture.GetBaseAddress()[(plane * 256 + y) * kWidth + x];
  };
  for (int y = 0; y < 256; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      planeAt(0, x, y) = static_cast<std::uint8_t>(x);
      // The planes are shifted against each other so that swapped channels show: at x = 0 they
      // hold 0, 85 and 255.
      planeAt(1, x, y) = static_cast<std::uint8_t>(x + 85);
      planeAt(2, x, y) = static_cast<std::uint8_t>(255 - x);
      planeAt(3, x, y) = static_cast<std::uint8_t>(y);
    }
  }
  CMemoryPixmap pixels(32, kWidth, 256, 1, 4);
  RGBAToBGRA(picture, pixels, picture.GetBounds(), pixels.GetBounds());
  const CBlendTable table;
  for (int y = 0; y < 256; ++y) {
    const std::uint8_t* row = table.GetRow(static_cast<std::uint8_t>(y));
    for (int x = 0; x < kWidth; ++x) {
      // Rounds y * c / 255 to the nearest whole number: for 128 and 128 it is 33023 / 510 = 64,
      // where the exact value is 64.25.
      ASSERT_EQ(row[x & 255], (y * (x & 255) * 2 + 255) / 510);  // the nearest
      const std::uint8_t* pixel = pixels.GetBaseAddress() + (y * kWidth + x) * 4;
      // Blue, green, red, alpha: the order of the planes is turned round and alpha stays as it is.
      const std::array expected{row[planeAt(2, x, y)], row[planeAt(1, x, y)], row[planeAt(0, x, y)],
                                static_cast<std::uint8_t>(y)};
      ASSERT_TRUE(std::equal(expected.begin(), expected.end(), pixel)) << x << ", " << y;
    }
  }
}

TEST_F(ColorConversionsTest, ConvertsEveryKind) {
  using Bytes = std::vector<std::uint8_t>;
  const auto convert = [](auto operation, const Bytes& samples, int depth) {
    CMemoryPixmap target(depth, 1, 1, 1, 4);
    // The 200 marks bytes that an operation leaves alone, such as the fourth byte of BGRX. It is
    // also the colour that PremultiplyByMask scales: 200 * 51 / 255 = 40.
    std::fill_n(target.GetBaseAddress(), 4, 200);
    operation(Planar(1, 1, samples), target, CRect{0, 0, 1, 1}, CRect{0, 0, 1, 1});
    return Bytes(target.GetBaseAddress(), target.GetBaseAddress() + depth / 8);
  };
  EXPECT_EQ(convert(CopyInverted, {10}, 8), (Bytes{245}));
  EXPECT_EQ(convert(PlanarToBGRX, {1, 2, 3}, 32), (Bytes{3, 2, 1, 200}));
  EXPECT_EQ(convert(GrayAlphaToBGRA, {255, 128}, 32), (Bytes{128, 128, 128, 128}));
  EXPECT_EQ(convert(GrayAlphaToBGRA, {99, 0}, 32), (Bytes{0, 0, 0, 0}));
  EXPECT_EQ(convert(RGBAToBGRA, {255, 128, 0, 128}, 32), (Bytes{0, 64, 128, 128}));
  EXPECT_EQ(convert(PremultiplyByMask, {51}, 32), (Bytes{40, 40, 40, 51}));
  EXPECT_EQ(convert(RGBAToBGRA, {1, 2, 3}, 32), (Bytes{200, 200, 200, 200}));  // a plane too few
  // An 8-bit target can't hold BGRA, so nothing is written.
  EXPECT_EQ(convert(RGBAToBGRA, {1, 2, 3, 4}, 8), (Bytes{200}));
}

// Rectangles that leave their pixmaps are cut alike, so that pixels keep their partners.
TEST_F(ColorConversionsTest, KeepsInsideBothPixmaps) {
  const CMemoryPixmap source = Planar(3, 1, {1, 2, 3});
  CMemoryPixmap target(8, 4, 1, 1, 4);
  target.Erase();
  // Source x lands on target x + 2. Samples 1 and 2 become 254 and 253 at places 2 and 3, while
  // the third would land at 4, outside the target.
  CopyInverted(source, target, {-2, 0, 8, 1}, {0, 0, 10, 1});
  EXPECT_EQ(std::vector(target.GetBaseAddress(), target.GetBaseAddress() + 4),
            (std::vector<std::uint8_t>{0, 0, 254, 253}));
}

TEST_F(ColorConversionsTest, TurnsHuesIntoColours) {
  using Color = std::array<int, 3>;
  // The hue circle spans the byte range, so 85, a third of it, is nearly pure green. With no
  // saturation the hue has no effect and the value comes out as grey.
  const struct {
    Color hsv;
    Color rgb;
  } cases[] = {{{0, 255, 255}, {255, 1, 0}},  {{43, 255, 255}, {254, 255, 0}},
               {{85, 255, 255}, {4, 255, 0}}, {{21, 128, 200}, {200, 149, 99}},
               {{0, 255, 128}, {128, 0, 0}},  {{200, 0, 77}, {77, 77, 77}}};
  for (const auto& [hsv, rgb] : cases) {
    std::uint8_t c[3] = {static_cast<std::uint8_t>(hsv[0]), static_cast<std::uint8_t>(hsv[1]),
                         static_cast<std::uint8_t>(hsv[2])};
    // Works in place: the three bytes go in as hue, saturation and value and come out as red,
    // green and blue.
    HsvToRgb(c[0], c[1], c[2]);
    EXPECT_EQ((Color{c[0], c[1], c[2]}), rgb) << hsv[0];
  }
}

}  // namespace

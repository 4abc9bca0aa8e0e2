// Labels drawn again, and pictures made ready for the screen.
#include <random>
#include <string>
#include <vector>

#include "bench/Ratio.h"
#include "framework/draw/CBlendTable.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/ColorConversions.h"

using namespace Vantor;

namespace {

// Trims a label to its box and draws it, in a font that has drawn it before, against one that is
// new to the program.
void LabelAgain(benchmark::State& state) {
  CImage image(EPalette::kNone, 32, 256, 64);
  const CRect box{0, 0, 120, 40};
  std::int32_t size = 8;
  const auto draw = [&] {
    const CFont font("Tahoma", size, kFontPlain);
    CString text("Perspective plane with a long name");
    image.TrimText(text, font, box.GetWidth(), kTrim_Middle);
    image.DrawTextInRect(text, box, font, kAlign_Center, kAlign_Center);
  };
  MeasureRatio(
      state, draw,
      [&] {
        ++size;
        draw();
      },
      "the first time");
}
BENCHMARK(LabelAgain)->Iterations(1);

CMemoryPixmap Noise() {
  CMemoryPixmap picture(8, 1024, 1024, 4, 1);
  std::minstd_rand random;
  std::uint8_t* samples = picture.GetBaseAddress();
  for (int i = 0; i < 4 << 20; ++i) samples[i] = static_cast<std::uint8_t>(random() >> 8);
  return picture;
}

// One look-up for each byte, as a yardstick.
void PremultiplyByTable(const CMemoryPixmap& picture, CMemoryPixmap& pixels,
                        const CBlendTable& table) {
  const std::uint8_t* samples = picture.GetBaseAddress();
  std::uint8_t* pixel = pixels.GetBaseAddress();
  constexpr int kPlane = 1 << 20;
  for (int i = 0; i < kPlane; ++i, ++samples, pixel += 4) {
    const std::uint8_t* row = table.GetRow(samples[3 * kPlane]);
    pixel[0] = row[samples[2 * kPlane]];
    pixel[1] = row[samples[kPlane]];
    pixel[2] = row[samples[0]];
    pixel[3] = samples[3 * kPlane];
  }
}

void Premultiply(benchmark::State& state) {
  const CMemoryPixmap picture = Noise();
  CMemoryPixmap pixels(32, 1024, 1024, 1, 4);
  const CBlendTable table;
  MeasureRatio(
      state, [&] { RGBAToBGRA(picture, pixels, picture.GetBounds(), pixels.GetBounds()); },
      [&] { PremultiplyByTable(picture, pixels, table); }, "a table");
}
BENCHMARK(Premultiply)->Iterations(1);

// A hundredth of a picture should cost what the part costs.
void DrawClipped(benchmark::State& state) {
  const CMemoryPixmap picture = Noise();
  CImage image(EPalette::kNone, 32, 1024, 1024);
  const auto draw = [&](const CRect& clip) {
    image.SetClip(clip);
    image.DrawPixmap(picture, picture.GetBounds(), picture.GetBounds());
  };
  MeasureRatio(
      state,
      [&] {
        draw({100, 100, 202, 202});
      },
      [&] { draw(image.GetBounds()); }, "all of it");
}
BENCHMARK(DrawClipped)->Iterations(1);

}  // namespace

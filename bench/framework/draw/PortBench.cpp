// Labels drawn a first and a second time, and pictures made ready for the screen.
#include <benchmark/benchmark.h>

#include <chrono>
#include <random>
#include <string>
#include <vector>

#include "framework/draw/CBlendTable.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/ColorConversions.h"

using namespace Vantor;

namespace {

double SecondsOf(const auto& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Trims a label to its box and draws it, each time in a font that is new to the program; then
// again.
void LabelAgain(benchmark::State& state) {
  CImage image(EPalette::kNone, 32, 256, 64);
  const CRect box{0, 0, 120, 40};
  double first = 0;
  double second = 0;
  std::int32_t size = 9;
  for (auto _ : state) {
    const CFont font("Tahoma", size++, kFontPlain);
    const auto draw = [&] {
      CString text("Perspective plane with a long name");
      image.TrimText(text, font, box.GetWidth(), kTrim_Middle);
      image.DrawTextInRect(text, box, font, kAlign_Center, kAlign_Center);
    };
    first += SecondsOf(draw);
    second += SecondsOf(draw);
  }
  state.counters["first/second"] = first / second;
  state.counters["second, us"] = second / static_cast<double>(state.iterations()) * 1e6;
}
BENCHMARK(LabelAgain)->Iterations(60);

// The same with letters that the system has rendered before: only what is measured counts.
void MeasureAgain(benchmark::State& state) {
  CImage image(EPalette::kNone, 32, 256, 64);
  const CFont warm("Tahoma", 12, kFontPlain);
  const auto trim = [&](const CFont& font) {
    CString text("Perspective plane with a long name");
    image.TrimText(text, font, 120, kTrim_Middle);
    benchmark::DoNotOptimize(text);
  };
  trim(warm);
  double first = 0;
  double second = 0;
  for (auto _ : state) {
    const CFont font("Tahoma", 12, kFontPlain);
    first += SecondsOf([&] { trim(font); });
    second += SecondsOf([&] { trim(font); });
  }
  state.counters["first/second"] = first / second;
}
BENCHMARK(MeasureAgain)->Iterations(2000);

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
  double own = 0;
  double lookups = 0;
  for (auto _ : state) {
    own += SecondsOf([&] { RGBAToBGRA(picture, pixels, picture.GetBounds(), pixels.GetBounds()); });
    lookups += SecondsOf([&] { PremultiplyByTable(picture, pixels, table); });
  }
  state.counters["faster than look-ups"] = lookups / own;
  state.counters["Mpixels/s"] = static_cast<double>(state.iterations()) / own;
}
BENCHMARK(Premultiply)->Iterations(100);

// A small part of a large picture costs what the part costs.
void DrawClipped(benchmark::State& state) {
  const CMemoryPixmap picture = Noise();
  CImage image(EPalette::kNone, 32, 1024, 1024);
  const auto draw = [&] { image.DrawPixmap(picture, picture.GetBounds(), picture.GetBounds()); };
  double whole = 0;
  double part = 0;
  draw();
  for (auto _ : state) {
    image.SetClip(image.GetBounds());
    whole += SecondsOf(draw);
    image.SetClip(CRect{100, 100, 200, 200});
    part += SecondsOf(draw);
  }
  state.counters["whole/part"] = whole / part;
  state.counters["whole, ms"] = whole / static_cast<double>(state.iterations()) * 1e3;
}
BENCHMARK(DrawClipped)->Iterations(100);

}  // namespace

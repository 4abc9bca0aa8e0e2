// A window of 1280 x 800 pixels, drawn on in the ways that a dialog repaints. Copying as many bytes
// with memcpy is the yardstick.
#include <cstring>
#include <string_view>

#include "bench/Ratio.h"
#include "platform/Drawing.h"
#include "platform/Raster.h"

namespace {

constexpr int kWidth = 1280;
constexpr int kHeight = 800;
constexpr std::u16string_view kText = u"Opacity: 100  Heal: Off  Aligned";

// A picture of the window's size in a context of its own.
class Picture {
 public:
  Picture() {
    BITMAPINFO info{};
    // The negative height puts the top row first in memory.
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), kWidth, -kHeight, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    bitmap_ = CreateDIBSection(context, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    // Keeps the bitmap that the context came with. A bitmap cannot be deleted while it is
    // selected, so the destructor puts this one back first.
    first_ = SelectObject(context, bitmap_);
    auto* pixels = static_cast<std::uint32_t*>(bits);
    for (int i = 0; i < kWidth * kHeight; ++i) {
      const auto alpha = static_cast<std::uint32_t>(i & 0xFF);
      // AlphaBlend wants colours already multiplied by alpha, so none may exceed it: alpha 200
      // gives red 100, green 0 and blue 66.
      pixels[i] = alpha << 24 | alpha / 2 << 16 | alpha / 3;
    }
  }
  ~Picture() {
    SelectObject(context, first_);
    DeleteObject(bitmap_);
    DeleteDC(context);
  }

  const HDC context = CreateCompatibleDC(nullptr);

 private:
  HBITMAP bitmap_;
  HGDIOBJ first_;
};

class Window {
 public:
  Window() {
    Platform::AimWindowContext(context, &surface, {0, 0},
                               Platform::Region(RECT{0, 0, kWidth, kHeight}));
    SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(context, TRANSPARENT);
  }
  // Runs before the members are destroyed, so surface still exists while the context aimed at it
  // is deleted.
  ~Window() { Platform::DeleteWindowContext(context); }

  Platform::Raster surface{kWidth, kHeight, std::vector<std::uint32_t>(kWidth* kHeight)};
  const HDC context = Platform::CreateWindowContext();
};

// Against a copy of the window's pixels.
template <class Draw>
void Measure(benchmark::State& state, Window& window, Draw draw) {
  // Both vectors are written before the timing starts, so memcpy does not pay for fresh memory
  // pages. It copies 4096000 bytes.
  const std::vector<std::uint32_t> from(kWidth * kHeight, 1);
  std::vector<std::uint32_t> to = from;
  MeasureRatio(
      state, [&] { draw(window.context); },
      [&] { std::memcpy(to.data(), from.data(), from.size() * 4); }, "memcpy");
}

void FillWindow(benchmark::State& state) {
  Window window;
  const RECT all{0, 0, kWidth, kHeight};
  Measure(state, window,
          [&](HDC context) { FillRect(context, &all, GetSysColorBrush(COLOR_BTNFACE)); });
}
BENCHMARK(FillWindow)->Iterations(1);

void BlendPicture(benchmark::State& state) {
  Window window;
  Picture picture;
  Measure(state, window, [&](HDC context) {
    AlphaBlend(context, 0, 0, kWidth, kHeight, picture.context, 0, 0, kWidth, kHeight,
               {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
  });
}
BENCHMARK(BlendPicture)->Iterations(1);

void ShrinkPicture(benchmark::State& state) {
  Window window;
  Picture picture;
  // HALFTONE averages the source pixels that fall on each of the 426 by 266 target pixels, which
  // the default mode does not.
  SetStretchBltMode(window.context, HALFTONE);
  Measure(state, window, [&](HDC context) {
    StretchBlt(context, 0, 0, kWidth / 3, kHeight / 3, picture.context, 0, 0, kWidth, kHeight,
               SRCCOPY);
  });
}
BENCHMARK(ShrinkPicture)->Iterations(1);

void DrawTexts(HDC context) {
  for (int i = 0; i < 100; ++i) {
    // Five columns and twenty rows; the last text starts at 1010, 732.
    TextOutW(context, 10 + i % 5 * 250, 10 + i / 5 * 38, kText.data(),
             static_cast<int>(kText.size()));
  }
}

void DrawHundredTexts(benchmark::State& state) {
  Window window;
  Measure(state, window, DrawTexts);
}
BENCHMARK(DrawHundredTexts)->Iterations(1);

void DrawThousandLines(benchmark::State& state) {
  Window window;
  Measure(state, window, [](HDC context) {
    for (int i = 0; i < 1000; ++i) {
      MoveToEx(context, i, 0, nullptr);
      LineTo(context, kWidth - i, kHeight);
    }
  });
}
BENCHMARK(DrawThousandLines)->Iterations(1);

// 200 clipped fills, one image as large as the window and 100 texts.
void RepaintWindow(benchmark::State& state) {
  Window window;
  Picture picture;
  // One region serves all the cells: SelectClipRgn takes a copy, so reshaping the region later
  // does not touch the context.
  const HRGN clip = CreateRectRgn(0, 0, 0, 0);
  Measure(state, window, [&](HDC context) {
    BitBlt(context, 0, 0, kWidth, kHeight, picture.context, 0, 0, SRCCOPY);
    for (int i = 0; i < 200; ++i) {
      // Cells of 64 by 80 pixels, 20 across and 10 down, fill the window exactly.
      const int x = i % 20 * 64;
      const int y = i / 20 * 80;
      SetRectRgn(clip, x, y, x + 60, y + 76);
      SelectClipRgn(context, clip);
      // Reaches 10 pixels past the clip on the left and 40 on the right, so 60 of its 110 columns
      // remain.
      const RECT rect{x - 10, y + 10, x + 100, y + 60};
      FillRect(context, &rect, GetSysColorBrush(i % 20));
    }
    // Without this the texts would be cut to the last cell, and so would the picture in the next
    // run.
    SelectClipRgn(context, nullptr);
    DrawTexts(context);
  });
  DeleteObject(clip);
}
BENCHMARK(RepaintWindow)->Iterations(1);

}  // namespace

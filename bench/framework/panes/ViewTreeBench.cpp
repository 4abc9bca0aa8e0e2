// The costs of a window with 500 views: a mouse move, and one small view that has changed. The
// yardsticks are the least that either needs: looking at 500 rectangles, and filling the pixels.
#include <memory>
#include <vector>

#include "bench/Ratio.h"
#include "framework/draw/CSystemPort.h"
#include "framework/panes/CPane.h"
#include "platform/Clock.h"
#include "tests/support/ViewWindow.h"

namespace Vantor {
namespace {

class SolidPane : public CPane {
 public:
  using CPane::CPane;
  void Draw(const CDrawRequest& request) override {
    GetPort()->FillRegion(request.GetRegion(), *CDrawTools::Get()->GetWhiteBrush());
  }
};

// 25 x 20 views of 30 x 20 pixels; the mouse goes to the last ones, which are found last.
struct Scene {
  Scene() {
    Platform::UseVirtualClock();
    Platform::ResetDesktop();
    window = std::make_unique<ViewWindow>(1000, 500);
    for (int i = 0; i < 500; ++i) {
      const CRect frame = {i % 25 * 40, i / 25 * 25, i % 25 * 40 + 30, i / 25 * 25 + 20};
      frames.push_back(frame);
      last = new SolidPane(window.get(), frame, 0, 0, CObjID());
    }
    window->Paint();
  }

  std::unique_ptr<ViewWindow> window;
  std::vector<CRect> frames;
  CPane* last;
};

void MoveMouse(benchmark::State& state) {
  Scene scene;
  int x = 0;
  const auto getNext = [&x] { return CPoint{960 - 40 * (x++ % 3), 480}; };
  MeasureRatio(
      state, [&] { scene.window->MoveMouse(getNext()); },
      [&] {
        const CPoint p = getNext();
        for (const CRect& frame : scene.frames) {
          if (frame.Contains(p)) break;
          benchmark::ClobberMemory();
        }
      },
      "500 rectangles");
}
BENCHMARK(MoveMouse)->Iterations(1);

void RedrawSmallView(benchmark::State& state) {
  Scene scene;
  MeasureRatio(
      state,
      [&] {
        scene.last->InvalidateAll();
        scene.window->Paint();
      },
      [&] { scene.window->FillRect(scene.frames.back(), *CDrawTools::Get()->GetWhiteBrush()); },
      "its pixels");
}
BENCHMARK(RedrawSmallView)->Iterations(1);

void RedrawWindow(benchmark::State& state) {
  Scene scene;
  MeasureShare(
      state,
      [&] {
        scene.window->InvalidateAll();
        scene.window->Paint();
      },
      kFrame, "a frame");
}
BENCHMARK(RedrawWindow)->Iterations(1);

}  // namespace
}  // namespace Vantor

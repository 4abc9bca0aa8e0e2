// A floating selection of about 1000 by 1000 pixels on a picture of 6000 by 4800. A mouse move of
// its drag, painting included, has to keep up with 60 frames a second, that is 16.7 ms; its
// release, when it is healed, should take less than 500 ms. The yardstick copies a million pixels.
#define PICTURES ""

#include <cstring>

#include "bench/engine/image/Ratio.h"
#include "tests/engine/selection/MarqueeRoom.h"

namespace Calvora {
namespace {

struct FloatingWindow {
  FloatingWindow(bool deep, double zoom) : room(deep, 6) {
    room.canvas.Resize(1280, 800);
    room.canvas.GetView().SetZoom({zoom, zoom}, grab);
    room.Select({0.5, 3, -1.9}, {2.1, 3, -0.8});
    room.canvas.Press(grab, kAlt);
    room.canvas.Move(grab + Point<double>{100, 100}, kAlt);
    room.canvas.Paint();
  }
  void Move() {
    const int step = ++moves % 30;
    room.canvas.Move(grab + Point<double>{100.0 + 3 * step, 100.0 + step}, kAlt);
    room.canvas.Paint();
  }
  void CopyMillionPixels() { std::memcpy(copy.data(), pixels.data(), copy.size() * 4); }

  MarqueeRoom room;
  Point<double> grab = room.At({1.3, 3, -1.3});
  int moves = 0;
  std::vector<std::uint32_t> pixels = std::vector<std::uint32_t>(1000000, 1);
  std::vector<std::uint32_t> copy = pixels;
};

void BM_DragFloatingSelection(benchmark::State& state) {
  FloatingWindow window(state.range(0) == 16, static_cast<double>(state.range(1)) / 100);
  if (!window.room.marquee->HasOpenGesture()) return state.SkipWithError("nothing floats");
  MeasureRatio(
      state, [&] { window.Move(); }, [&] { window.CopyMillionPixels(); });
}
BENCHMARK(BM_DragFloatingSelection)
    ->ArgNames({"bits", "zoom%"})
    ->ArgsProduct({{8, 16}, {20, 50, 100}})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

void BM_ReleaseHealedCopy(benchmark::State& state) {
  FloatingWindow window(state.range(0) == 16, 0.2);
  window.room.canvas.Release(window.grab, kAlt);
  MarqueeModeManager& marquee = *window.room.marquee;
  marquee.SetHeal(static_cast<std::int32_t>(state.range(1)));
  MeasureRatio(
      state,
      [&] {
        marquee.BeginInteractive(FloatingChange::kMove, 0.2);
        marquee.EndInteractive(FloatingChange::kMove);
      },
      [&] { window.CopyMillionPixels(); });
  const Quad q = marquee.GetSelection()->GetDestinationQuad(true);
  XYRect bounds;
  Quad::GetBounds(bounds, q);
  state.counters["width"] = bounds.width;
  state.counters["height"] = bounds.height;
}
BENCHMARK(BM_ReleaseHealedCopy)
    ->ArgNames({"bits", "heal"})
    ->ArgsProduct({{8, 16}, {0, 1, 2}})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Calvora

// A floating selection of about 1000 by 1000 pixels on a picture of 6000 by 4800. A mouse move of
// its drag, painting included, has to keep up with 60 frames a second; its release, when
// it is healed, should take less than 500 ms.
#define PICTURES ""

#include "bench/Ratio.h"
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

  MarqueeRoom room;
  Point<double> grab = room.At({1.3, 3, -1.3});
  int moves = 0;
};

void DragFloatingSelection(benchmark::State& state) {
  FloatingWindow window(state.range(0) == 16, static_cast<double>(state.range(1)) / 100);
  if (!window.room.marquee->HasOpenGesture()) return state.SkipWithError("nothing floats");
  MeasureShare(
      state, [&] { window.Move(); }, kFrame, "a frame");
}
BENCHMARK(DragFloatingSelection)
    ->ArgNames({"bits", "zoom%"})
    ->ArgsProduct({{8, 16}, {20, 50, 100}})
    ->Iterations(1);

void ReleaseHealedCopy(benchmark::State& state) {
  FloatingWindow window(state.range(0) == 16, 0.2);
  window.room.canvas.Release(window.grab, kAlt);
  FloatingCopy& floating = *window.room.floating;
  floating.SetHeal(static_cast<std::int32_t>(state.range(1)));
  MeasureShare(
      state,
      [&] {
        floating.BeginInteractive(FloatingChange::kMove, 0.2);
        floating.EndInteractive();
      },
      0.5, "half a second");
}
BENCHMARK(ReleaseHealedCopy)
    ->ArgNames({"bits", "heal"})
    ->ArgsProduct({{8, 16}, {0, 1, 2}})
    ->Iterations(1);

}  // namespace
}  // namespace Calvora

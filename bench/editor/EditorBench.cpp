// The editor's dialog with a canvas of 1280 by 800 pixels over a picture of 6000 by 4000: painting
// all of the canvas, and one mouse move of a drag in a network of five planes, from the input to
// the pixels of the window. Either has to keep up with 60 frames a second.
#define PICTURES ""

#include "bench/Ratio.h"
#include "tests/editor/EditorSession.h"

namespace Project {
namespace {

using Vantor::CPoint;

constexpr CPoint kCanvas{1280, 800};

TestHost& GetHost(bool deep) {
  static TestHost plain({6000, 4000}, false);
  static TestHost fine({6000, 4000}, true);
  return deep ? fine : plain;
}

void PaintCanvas(benchmark::State& state) {
  EditorSession session(GetHost(state.range(1) == 16), kCanvas);
  session.GetCanvas().SetZoom(static_cast<double>(state.range(0)) / 100);
  session.Settle();
  MeasureShare(
      state,
      [&] {
        session.GetCanvas().InvalidateAll();
        session.GetDialog().RedrawAll();
      },
      kFrame, "a frame");
}
BENCHMARK(PaintCanvas)
    ->ArgNames({"percent", "bits"})
    ->ArgsProduct({{7, 33, 50, 67, 100, 200}, {8, 16}})
    ->Iterations(1);

void DragOneOfFivePlanes(benchmark::State& state) {
  TestHost& host = GetHost(false);
  auto& planes = *host.document.GetData().GetSurfacesModeManager();
  host.document.GetData().GetUndoer().Clear();
  planes.RemoveAllSurfaces();
  EditorSession session(host, kCanvas);
  VantorFrameworkView& canvas = session.GetCanvas();
  const auto see = [&](double x, double y, double z) -> CPoint {
    const auto offset = host.scene.Project({x, y, z}) * 6 - canvas.GetVisibleOrigin();
    const double zoom = canvas.GetZoom();
    return {static_cast<int>(offset.x * zoom), static_cast<int>(offset.y * zoom)};
  };
  session.Key('C');
  for (const auto& [x, y] : {std::pair{0, 0}, {4, 0}, {4, 3}, {0, 3}}) session.Click(see(x, y, 0));
  Calvora::Surface* floor = planes.GetSurfaces().front();
  session.Hold(VK_CONTROL);
  for (const auto& [x, y] : {std::pair{2.0, 3.0}, {4.0, 1.5}, {2.0, 0.0}, {0.0, 1.5}}) {
    planes.SetSelection({floor});
    session.Drag(see(x, y, 0), see(x, y, -1));
  }
  session.Let(VK_CONTROL);
  if (planes.GetSurfaces().size() != 5) return state.SkipWithError("planes are missing");
  planes.SelectAll();
  planes.ChangeGridSize(static_cast<double>(state.range(1)), true, true);
  canvas.SetZoom(static_cast<double>(state.range(0)) / 100);
  canvas.ScrollTo(host.scene.Project({2, 3, -1}) * 6 - canvas.GetVisibleSize() * 0.5, false);
  session.Settle();

  const CPoint edge = see(2, 3, -1);
  session.Press(edge);
  int moves = 0;
  MeasureShare(
      state,
      [&] {
        session.Move({edge.x, edge.y + 1 + ++moves % 30});
      },
      kFrame, "a frame");
  if (!canvas.IsTracking()) state.SkipWithError("there is no drag");
  session.Release(edge);
}
BENCHMARK(DragOneOfFivePlanes)
    ->ArgNames({"percent", "grid"})
    ->ArgsProduct({{20, 50}, {200, 30}})
    ->Iterations(1);

}  // namespace
}  // namespace Project

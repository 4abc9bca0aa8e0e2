// One mouse move of a drag in a network of five joined planes that all show their grids, on a
// canvas of 1280 by 800 pixels: the planes' new shapes and the painting of what has changed. It has
// to keep up with 60 frames a second, that is 16.7 ms. The yardstick is a full painting.
#define PICTURES ""

#include "bench/engine/image/Ratio.h"
#include "tests/engine/tools/PlaneCanvas.h"

namespace Calvora {
namespace {

void BM_DragOneOfFivePlanes(benchmark::State& state) {
  PlaneCanvas scene;
  scene.canvas.Resize(1280, 800);
  const double zoom = static_cast<double>(state.range(0));
  const PinholeScene& room = scene.room.scene;
  scene.ClickPlane({room.Project({0, 0, 0}), room.Project({4, 0, 0}), room.Project({4, 3, 0}),
                    room.Project({0, 3, 0})});
  Surface* floor = scene.GetNewest();
  for (const XYZPoint& side :
       {XYZPoint{2, 3, 0}, XYZPoint{4, 1.5, 0}, XYZPoint{2, 0, 0}, XYZPoint{0, 1.5, 0}}) {
    scene.room.planes.SetSelection({floor});
    scene.canvas.Drag(room.Project(side), room.Project(side + XYZPoint{0, 0, -1}), kControl);
  }
  if (scene.room.planes.GetItems().size() != 5) return state.SkipWithError("planes are missing");
  scene.room.planes.SelectAll();
  scene.room.planes.ChangeGridSize(static_cast<double>(state.range(1)), true, true);
  scene.canvas.GetView().SetZoom({zoom, zoom}, room.Project({2, 1.5, 0}));
  scene.canvas.Paint();

  const Point<double> edge = room.Project({0, 1.5, -1});
  const std::string before = scene.room.Save();
  scene.canvas.Press(edge);
  int moves = 0;
  MeasureRatio(
      state,
      [&] {
        scene.canvas.Move(edge + Point<double>{0, 1.0 + ++moves % 30});
        scene.canvas.Paint();
      },
      [&] {
        scene.canvas.InvalidateImageRect(scene.canvas.GetVisibleRect());
        scene.canvas.Paint();
      });
  if (scene.room.Save() == before) state.SkipWithError("nothing moved");
}
BENCHMARK(BM_DragOneOfFivePlanes)
    ->ArgNames({"zoom", "grid"})
    ->ArgsProduct({{1, 4}, {30, 1}})
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Calvora

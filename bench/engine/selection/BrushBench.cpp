// One dab of a 200-pixel brush on a wall seen in perspective, in a picture of 6000 by 4800 pixels,
// as the next one of a stroke. A hand moves so fast that a dab has to take well under 5 ms. The
// yardstick is resampling the same pixels, without a brush.
//
// And what a stroke across the picture keeps in memory to be undone, against the whole picture.
#define PICTURES ""

#include "bench/Ratio.h"
#include "engine/image/WarpedBlend.h"
#include "tests/engine/selection/BrushRoom.h"

namespace Calvora {
namespace {

constexpr int kScale = 6;

enum Brush { kPaint, kClone, kCloneOverFolds };

BrushModeManager& Choose(BrushRoom& room, int brush) {
  BrushModeManager& manager =
      brush == kPaint ? static_cast<BrushModeManager&>(room.paint) : room.clone;
  room.data.SetTool(brush == kPaint ? ToolID::kPaintBrush : ToolID::kCloneStamp);
  room.SetMultiSurface(brush == kCloneOverFolds);
  manager.SetDiameter(200);
  if (brush != kPaint) room.canvas.Click(room.At(OnWall(0.5, 1)), kAlt);
  return manager;
}

template <bool kDeep>
void Dab(benchmark::State& state) {
  static BrushRoom room(kDeep, kScale);
  const int brush = static_cast<int>(state.range(0));
  BrushModeManager& manager = Choose(room, brush);
  const XYZPoint start = brush == kCloneOverFolds ? OnWall(1, 0.1) : OnWall(1, 1);
  room.canvas.Move(room.At(start));
  const Point<double> from = manager.GetBrushSelection()->GetCenter();
  if (!manager.BeginStroke(room.backWall, from, false)) return state.SkipWithError("no stroke");

  const XYRect bounds = manager.GetBrushSelection()->GetBounds(true, false);
  const IntRect area{int(bounds.x), int(bounds.y), int(bounds.width), int(bounds.height)};
  const auto copy = ImageVariant::Clone(room.GetImage(), false);
  copy->AllocateRect(area);
  Matrix3 map;
  Matrix3::MakeTranslation(map, 0.4, 0.3);

  int dabs = 0;
  MeasureRatio(
      state,
      [&] {
        const double way = 0.02 * (++dabs % 50);
        manager.ContinueStroke(room.backWall, from + Point<double>{0, way}, false);
      },
      [&] {
        BlendWarpedImage(room.GetImage(), *copy, area, map, kSampleBicubic, false, false, nullptr);
      },
      "resampling");
  manager.EndStroke();
  room.canvas.Key('Z', kControl);
}
#define DABS ArgName("brush")->DenseRange(kPaint, kCloneOverFolds)->Iterations(1)
BENCHMARK(Dab<false>)->DABS;
BENCHMARK(Dab<true>)->DABS;

void KeptStroke(benchmark::State& state) {
  BrushRoom room(false, kScale);
  Choose(room, static_cast<int>(state.range(0)));
  for (auto _ : state) {
    const std::size_t before = GetUsedBytes();
    room.Stroke({OnFloor(1.5, 1.5), OnFloor(3, 1.5)});
    const auto kept = static_cast<double>(GetUsedBytes() - before);
    const IntSize size = room.GetImage().GetSize();
    const double picture = double(size.width) * size.height * sizeof(ImagePixel);
    ReportRatio(state, kept, picture, kept / picture, "the picture", benchmark::Counter::kIs1024);
  }
}
BENCHMARK(KeptStroke)->ArgName("brush")->DenseRange(kPaint, kClone)->Iterations(1);

}  // namespace
}  // namespace Calvora

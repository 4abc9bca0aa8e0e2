// A full repaint of a canvas of 1280 by 800 pixels that shows a picture of 6000 by 4000, up to the
// pixels in the screen's memory, against memcpy of a screen.
#define PICTURES ""

#include <cstring>
#include <vector>

#include "bench/Ratio.h"
#include "engine/tools/CanvasLayer.h"
#include "tests/engine/tools/TestCanvas.h"

namespace Calvora {
namespace {

constexpr IntSize kPictureSize{6000, 4000};
constexpr IntSize kScreenSize{1280, 800};

template <class T>
std::unique_ptr<ImageVariant> MakePicture() {
  auto image = std::make_unique<TiledImage<T>>(kPictureSize, true);
  int i = 0;
  for (auto pixel = image->Begin(), end = image->End(); pixel != end; ++pixel, ++i) {
    const auto value = static_cast<ChannelOf<T>>(i % 251);
    *pixel = {value, value, value, 0};
  }
  // The variant has a separate place for each pixel type, and the other one stays null. The choice
  // has to be made at compile time, because the pointer fits only its own place.
  if constexpr (std::is_same_v<T, ImagePixel>) {
    return std::make_unique<ImageVariant>(std::move(image), nullptr);
  } else {
    return std::make_unique<ImageVariant>(nullptr, std::move(image));
  }
}

template <class T>
void Repaint(benchmark::State& state) {
  // Declared before the canvas and so destroyed after it, together with the layer that was given
  // this document.
  Document document;
  document.GetData().SetSourceImage(std::make_unique<SourceImage>(MakePicture<T>(), u""));
  TestCanvas canvas(kScreenSize.width, kScreenSize.height);
  LayeredView& view = canvas.GetView();
  view.AddLayer(std::make_unique<CanvasLayer>(document, view));
  view.SetImageSize(kPictureSize.width, kPictureSize.height, false);
  // Benchmark arguments are whole numbers, so the zoom comes in ten-thousandths: 625 is 1/16,
  // which shrinks the picture to 375 by 250 pixels, less than the canvas. 20000 is 2, where 640 by
  // 400 picture pixels fill it.
  const double zoom = static_cast<double>(state.range(0)) / 10000;
  // The point is the middle of the picture.
  view.SetZoom({zoom, zoom}, {3000, 2000});
  // Four bytes a pixel make 4,096,000 for the screen. Both vectors are filled with zeros when
  // made, so their memory is in place before the timing.
  const std::vector<std::uint32_t> other(std::size_t{kScreenSize.width} * kScreenSize.height);
  std::vector<std::uint32_t> copy(other.size());
  MeasureRatio(
      state,
      [&] {
        // Marks all that is visible as changed before each painting. Otherwise turns after the
        // first would find little or nothing to paint.
        canvas.InvalidateImageRect(canvas.GetVisibleRect());
        canvas.Paint();
      },
      [&] { std::memcpy(copy.data(), other.data(), other.size() * 4); }, "memcpy");
}
#define ZOOMS \
  ArgName("zoom/10000")->Arg(625)->Arg(3333)->Arg(5000)->Arg(10000)->Arg(20000)->Iterations(1)
BENCHMARK(Repaint<ImagePixel>)->ZOOMS;
BENCHMARK(Repaint<ImagePixel16>)->ZOOMS;

}  // namespace
}  // namespace Calvora

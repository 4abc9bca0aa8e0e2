// A full repaint of a canvas of 1280 by 800 pixels that shows a picture of 6000 by 4000, up to the
// pixels in the screen's memory, against memcpy of a screen.
#include <cstring>
#include <vector>

#include "bench/engine/image/Ratio.h"
#include "engine/tools/CanvasLayer.h"

namespace Calvora {
namespace {

constexpr IntSize kPictureSize{6000, 4000};
constexpr IntSize kScreenSize{1280, 800};

using Screen = std::vector<ImagePixel>;

class ScreenDrawer final : public PlatformDrawer {
 public:
  ScreenDrawer(Screen& screen, const IntPoint& scroll) : screen_(screen), scroll_(scroll) {}
  void DrawPixels(const PixelBuffer& buffer, const IntRect& source, const XYRect& to) override {
    for (int y = 0; y < source.height; ++y) {
      const std::size_t row = static_cast<std::size_t>(to.y) - scroll_.y + y;
      std::memcpy(&screen_[row * kScreenSize.width + static_cast<int>(to.x) - scroll_.x],
                  buffer.GetData() + (source.y + y) * buffer.GetRowBytes() + source.x * 4,
                  source.width * 4);
    }
  }
  void SetColor(const Color&) override {}
  void SetPenWidth(unsigned) override {}
  void SetDotted(bool) override {}
  void DrawLine(const IntPoint&, const IntPoint&) override {}
  void FrameRect(const IntRect&) override {}
  void FillRect(const IntRect&) override {}
  void FillFrameRect(const IntRect&, const Color&, const Color&) override {}
  void FrameOval(const IntRect&) override {}
  void FillOval(const IntRect&) override {}
  void FillFrameOval(const IntRect&, const Color&, const Color&) override {}
  void FrameQuad(const std::array<IntPoint, 4>&) override {}
  void DrawPolyline(const std::vector<IntPoint>&) override {}
  IntSize MeasureText(std::u16string_view) override { return {}; }
  void DrawText(const IntPoint&, std::u16string_view) override {}
  Color GetCanvasBackgroundColor(int) const override { return kBlack; }

 private:
  Screen& screen_;
  IntPoint scroll_;
};

class ScreenView final : public FrameworkView {
 public:
  Point<double> GetVisibleOrigin() const override {
    Point<double> point{double(scroll.x), double(scroll.y)};
    view.ViewToImage(point);
    return point;
  }
  Point<double> GetVisibleSize() const override {
    return {kScreenSize.width / view.GetZoom().x, kScreenSize.height / view.GetZoom().y};
  }
  void ScrollTo(const Point<double>& topLeft, bool) override {
    Point<double> point = topLeft;
    view.ImageToView(point);
    scroll = {std::max(0, static_cast<int>(point.x)), std::max(0, static_cast<int>(point.y))};
  }
  void UpdateScrollSize(bool) override {}
  void ScrolledUnderMouse(const Point<double>&) override {}
  void InvalidateImageRect(const XYRect&) override {}
  void ValidateImageRect(const XYRect&) override {}
  std::unique_ptr<PlatformDrawer> MakeDrawer() override {
    return std::make_unique<ScreenDrawer>(screen, scroll);
  }
  bool BeginImmediateDrawing() override { return true; }
  void EndImmediateDrawing() override {}
  Point<double> GetMouseImagePoint() const override { return {}; }
  void ViewToScreen(IntPoint&) const override {}
  void ScreenToView(IntPoint&) const override {}
  Color GetScreenColor(const IntPoint&) const override { return {}; }
  void StartIdleTimer(int) override {}
  void StopIdleTimer() override {}

  CanvasViewBase view{*this};
  IntPoint scroll;
  Screen screen = Screen(std::size_t{kScreenSize.width} * kScreenSize.height);
};

template <class T>
std::unique_ptr<ImageVariant> MakePicture() {
  auto image = std::make_unique<TiledImage<T>>(kPictureSize, true);
  int i = 0;
  for (auto pixel = image->Begin(), end = image->End(); pixel != end; ++pixel, ++i) {
    const auto value = static_cast<ChannelOf<T>>(i % 251);
    *pixel = {value, value, value, 0};
  }
  if constexpr (std::is_same_v<T, ImagePixel>) {
    return std::make_unique<ImageVariant>(std::move(image), nullptr);
  } else {
    return std::make_unique<ImageVariant>(nullptr, std::move(image));
  }
}

template <class T>
void BM_Repaint(benchmark::State& state) {
  Document document;
  document.GetData().SetSourceImage(std::make_unique<SourceImage>(MakePicture<T>(), u""));
  ScreenView screen;
  screen.view.AddLayer(std::make_unique<CanvasLayer>(document, screen.view));
  screen.view.SetImageSize(kPictureSize.width, kPictureSize.height, false);
  const double zoom = static_cast<double>(state.range(0)) / 10000;
  screen.view.SetZoom({zoom, zoom}, {3000, 2000});
  const Screen other(screen.screen.size());
  Screen copy(screen.screen.size());
  MeasureRatio(
      state, [&] { screen.view.DrawLayers(screen.GetVisibleRect()); },
      [&] { std::memcpy(copy.data(), other.data(), other.size() * sizeof(ImagePixel)); });
}
#define ZOOMS           \
  ArgName("zoom/10000") \
      ->Arg(625)        \
      ->Arg(1250)       \
      ->Arg(1990)       \
      ->Arg(2133)       \
      ->Arg(3333)       \
      ->Arg(5000)       \
      ->Arg(6667)       \
      ->Arg(10000)      \
      ->Arg(15000)      \
      ->Arg(20000)      \
      ->Arg(160000)     \
      ->UseManualTime() \
      ->Unit(benchmark::kMillisecond)
BENCHMARK(BM_Repaint<ImagePixel>)->ZOOMS;
BENCHMARK(BM_Repaint<ImagePixel16>)->ZOOMS;

}  // namespace
}  // namespace Calvora

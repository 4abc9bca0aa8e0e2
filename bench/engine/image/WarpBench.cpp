// Warped resampling and feathering against OpenCV, and healing on its own, all on one thread.
#include "bench/engine/image/Ratio.h"
#include "engine/image/Feather.h"
#include "engine/image/Healing.h"
#include "engine/image/WarpedBlend.h"

#ifdef HAVE_OPENCV
#include <opencv2/imgproc.hpp>
#define MEASURE_TIME UseManualTime
#else
#define MEASURE_TIME MeasureProcessCPUTime
#endif

namespace Calvora {
namespace {

constexpr IntSize kPicture{4000, 3000};
// From the visible picture back to the source: a plane seen at an angle that fills the view.
constexpr Matrix3 kMap{{0.92, 0.05, 60, -0.03, 0.9, 140, 0.00001, 0.00002, 1}};

template <class T>
std::unique_ptr<TiledImage<T>> MakePicture(IntSize size) {
  auto image = std::make_unique<TiledImage<T>>(size, true);
  std::uint32_t noise = 1;
  constexpr int kFull = PixelTraits<T>::kFull;
  ForEachPatch(*image, image->GetBounds(), [&](const PixelPatch<T>& patch, int left, int top) {
    for (int y = 0; y < patch.height; ++y) {
      for (int x = 0; x < patch.width; ++x) {
        noise = noise * 1664525 + 1013904223;
        const int grain = static_cast<int>(noise >> 28);
        const auto level = [&](int base) {
          return static_cast<ChannelOf<T>>((base % 240 + grain) * (kFull / 255));
        };
        patch.Row(y)[x] = {level((left + x) / 9), level((top + y) / 7), level((left + x + top) / 5),
                           static_cast<ChannelOf<T>>(kFull)};
      }
    }
  });
  return image;
}

void Warp(benchmark::State& state) {
  const int sampling = static_cast<int>(state.range(0));
  const ImageVariant source(MakePicture<ImagePixel>(kPicture), nullptr);
  ImageVariant destination(MakePicture<ImagePixel>(kPicture), nullptr);
  const auto warp = [&] {
    BlendWarpedImage(source, destination, destination.GetBounds(), kMap, sampling, false, false,
                     nullptr);
  };
#ifdef HAVE_OPENCV
  cv::setNumThreads(1);
  cv::Mat from(kPicture.height, kPicture.width, CV_8UC4);
  ForEachPatch(const_cast<TiledImage<ImagePixel>&>(*source.Get8()), source.GetBounds(),
               [&](const PixelPatch<ImagePixel>& patch, int x, int y) {
                 for (int row = 0; row < patch.height; ++row) {
                   std::memcpy(from.ptr(y + row, x), patch.Row(row), patch.width * 4);
                 }
               });
  cv::Mat to(from.size(), CV_8UC4);
  const cv::Mat map(3, 3, CV_64F, const_cast<double*>(kMap.m.data()));
  const int flags = sampling == kSampleNearest    ? cv::INTER_NEAREST
                    : sampling == kSampleBilinear ? cv::INTER_LINEAR
                                                  : cv::INTER_CUBIC;
  MeasureRatio(state, warp, [&] {
    cv::warpPerspective(from, to, map, to.size(), flags | cv::WARP_INVERSE_MAP);
  });
#else
  for (auto _ : state) warp();
#endif
}
BENCHMARK(Warp)
    ->ArgName("sampling")
    ->DenseRange(kSampleNearest, kSampleBicubic)
    ->MEASURE_TIME()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(10);

void Warp16(benchmark::State& state) {
  const ImageVariant source(nullptr, MakePicture<ImagePixel16>(kPicture));
  ImageVariant destination(nullptr, MakePicture<ImagePixel16>(kPicture));
  for (auto _ : state) {
    BlendWarpedImage(source, destination, destination.GetBounds(), kMap,
                     static_cast<int>(state.range(0)), false, false, nullptr);
  }
}
BENCHMARK(Warp16)
    ->ArgName("sampling")
    ->DenseRange(kSampleNearest, kSampleBicubic)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);

void Feather(benchmark::State& state) {
  constexpr IntSize kMatte{2000, 2000};
  constexpr double kRadius = 20;
  TiledImage<MattePixel> matte(kMatte, true);
  const auto feather = [&] { FeatherMatte(matte, matte.GetBounds(), 255, kRadius); };
#ifdef HAVE_OPENCV
  cv::setNumThreads(1);
  cv::Mat opaque(kMatte.height, kMatte.width, CV_8U, cv::Scalar(0));
  opaque(cv::Rect(20, 20, 1960, 1960)) = 255;
  cv::Mat blurred;
  const double sigma = kRadius / std::sqrt(2 * std::log(2.0));  // falls to a half at the radius
  MeasureRatio(state, feather, [&] {
    cv::GaussianBlur(opaque, blurred, cv::Size(41, 41), sigma, sigma, cv::BORDER_REPLICATE);
  });
#else
  for (auto _ : state) feather();
#endif
}
BENCHMARK(Feather)->MEASURE_TIME()->Unit(benchmark::kMillisecond)->Iterations(10);

template <class T>
void Heal(benchmark::State& state) {
  constexpr IntSize kArea{500, 500};
  const ImageVariant backdrop(MakePicture<T>(kArea));
  for (auto _ : state) {
    state.PauseTiming();
    auto image = std::make_unique<TiledImage<T>>(kArea, false);
    image->AllocateRect(image->GetBounds());
    for (int y = 25; y < 475; ++y) {
      for (int x = 25; x < 475; ++x) {
        const auto level = static_cast<ChannelOf<T>>((x * 7 + y * 3) % 200);
        image->SetPixel(x, y, {level, level, 90, PixelTraits<T>::kFull});
      }
    }
    ImageVariant patch(std::move(image));
    state.ResumeTiming();
    (state.range(0) == 1 ? HealImageAreaLuma : HealImageAreaColor)(
        patch, backdrop, patch.GetBounds(), patch.GetBounds(), nullptr);
  }
}
BENCHMARK(Heal<ImagePixel>)->ArgName("mode")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
BENCHMARK(Heal<ImagePixel16>)->ArgName("mode")->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Calvora

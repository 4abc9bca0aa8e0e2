// Warped resampling and feathering against OpenCV on one thread.
#include <cmath>
#include <cstring>
#include <opencv2/imgproc.hpp>

#include "bench/Ratio.h"
#include "engine/image/Feather.h"
#include "engine/image/WarpedBlend.h"

namespace Calvora {
namespace {

constexpr IntSize kPicture{4000, 3000};

// From the visible picture back to the source.
enum Map { kPlane, kEnlarged, kTurned, kReduced };
// In the order of the enum, which serves as the index; each matrix is written row by row. The
// second steps 0.2 source pixels for one destination pixel, so it enlarges about five times. The
// last sends the corner (0, 0) to (-1800, -1500), outside the source.
constexpr Matrix3 kMaps[] = {
    {{0.92, 0.05, 60, -0.03, 0.9, 140, 0.00001, 0.00002, 1}},  // a plane seen at an angle
    {{0.2, 0.01, 500, -0.01, 0.2, 900, 0, 0, 1}},
    {{0.02, 0.98, 400, -0.98, 0.03, 2970, 0, 0.00001, 1}},
    {{1.9, 0.1, -1800, 0.05, 1.9, -1500, 0, 0, 1}},  // partly beyond the source
};

// Soft edges around an opaque middle, and nothing outside.
int GetAlpha(int x, int y) {
  // The distance to the nearest border decides: up to 300 pixels give 0, from 555 on it is 255,
  // with a ramp between. At x = 400 and y = 1500 the alpha is 100.
  const int edge = std::min({x, kPicture.width - 1 - x, y, kPicture.height - 1 - y});
  return std::clamp(edge - 300, 0, 255);
}

template <class T>
ImageVariant MakePicture() {
  auto image = std::make_unique<TiledImage<T>>(kPicture, true);
  std::uint32_t noise = 1;
  // Stretches levels of 0 to 255 to the range of the channel, so that both pixel types get the
  // same picture.
  constexpr int kStep = PixelTraits<T>::kFull / 255;
  ForEachPatch(*image, image->GetBounds(), [&](const PixelPatch<T>& patch, int left, int top) {
    for (int y = 0; y < patch.height; ++y) {
      for (int x = 0; x < patch.width; ++x) {
        noise = noise * 1664525 + 1013904223;
        // The top four bits add 0 to 15 to a ramp that ends at 239. The sum of at most 254 stays
        // below full even after the step.
        const int grain = static_cast<int>(noise >> 28);
        const auto level = [&](int base) {
          return static_cast<ChannelOf<T>>((base % 240 + grain) * kStep);
        };
        patch.Row(y)[x] = {level((left + x) / 9), level((top + y) / 7), level((left + x + top) / 5),
                           static_cast<ChannelOf<T>>(GetAlpha(left + x, top + y) * kStep)};
      }
    }
  });
  return ImageVariant(std::move(image));
}

template <class T>
void Warp(benchmark::State& state) {
  const Matrix3& matrix = kMaps[state.range(0)];
  const int sampling = static_cast<int>(state.range(1));
  const bool multiplies = state.range(2) != 0;
  const ImageVariant source = MakePicture<T>();
  ImageVariant destination = MakePicture<T>();

  cv::setNumThreads(1);
  // The same channel width as T, so that both sides move equally many bytes.
  cv::Mat from(kPicture.height, kPicture.width, sizeof(T) == 4 ? CV_8UC4 : CV_16UC4);
  cv::randu(from, 0, 256);
  cv::Mat to(from.size(), from.type());
  // Wraps the nine doubles without copying them, hence the cast. They belong to a constant, so
  // nothing may write through this Mat; warpPerspective only reads it.
  const cv::Mat map(3, 3, CV_64F, const_cast<double*>(matrix.m.data()));
  const int flags = sampling == kSampleNearest    ? cv::INTER_NEAREST
                    : sampling == kSampleBilinear ? cv::INTER_LINEAR
                                                  : cv::INTER_CUBIC;
  // Both get the matrix as a map from destination to source. Without WARP_INVERSE_MAP OpenCV would
  // take it for the opposite direction and invert it first.
  MeasureRatio(
      state,
      [&] {
        BlendWarpedImage(source, destination, destination.GetBounds(), matrix, sampling, false,
                         multiplies, nullptr);
      },
      [&] { cv::warpPerspective(from, to, map, to.size(), flags | cv::WARP_INVERSE_MAP); },
      "OpenCV");
}
// Variadic because the lists in braces contain commas, at which the preprocessor would otherwise
// split them into several arguments.
#define WARPS(...) \
  ArgNames({"map", "sampling", "multiply"})->ArgsProduct(__VA_ARGS__)->Iterations(1)
BENCHMARK(Warp<ImagePixel>)
    ->WARPS({{kPlane, kEnlarged, kTurned, kReduced},
             {kSampleNearest, kSampleBilinear, kSampleBicubic},
             {0, 1}});
// Four cases for 16 bits, against the 24 combinations above.
BENCHMARK(Warp<ImagePixel16>)->WARPS({{kPlane}, {kSampleBilinear, kSampleBicubic}, {0, 1}});

void Feather(benchmark::State& state) {
  constexpr int kSide = 2000;
  const auto radius = static_cast<int>(state.range(0));
  TiledImage<MattePixel> matte({kSide, kSide}, true);
  cv::setNumThreads(1);
  cv::Mat opaque(kSide, kSide, CV_8U, cv::Scalar(0));
  // Leaves a border of zeros as wide as the radius, in which the blur can fade out: at 100 the
  // opaque square is 1800 pixels wide.
  opaque(cv::Rect(radius, radius, kSide - 2 * radius, kSide - 2 * radius)) = 255;
  cv::Mat blurred;
  // GaussianBlur takes only odd sizes, which 2 * radius + 1 always is: 201 for a radius of 100.
  const cv::Size kernel(2 * radius + 1, 2 * radius + 1);
  // Solves exp(-r * r / (2 * sigma * sigma)) = 1/2 for sigma, so a radius of 20 gives about 17.
  const double sigma = radius / std::sqrt(2 * std::log(2.0));  // falls to a half at the radius
  // OpenCV reads opaque and writes to blurred, so its input is the same in each turn. The first
  // untimed call allocates blurred, and later ones reuse it.
  MeasureRatio(
      state, [&] { FeatherMatte(matte, matte.GetBounds(), 255, radius); },
      [&] { cv::GaussianBlur(opaque, blurred, kernel, sigma, sigma, cv::BORDER_REPLICATE); },
      "OpenCV");
}
BENCHMARK(Feather)->ArgName("radius")->Arg(3)->Arg(20)->Arg(100)->Iterations(1);

}  // namespace
}  // namespace Calvora

// Scaling a picture of three 8-bit planes, 4000 by 3000 pixels, to a percentage of its sides,
// against OpenCV's resize of the same planes on one thread.
#include <opencv2/imgproc.hpp>

#include "bench/Ratio.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CPixmapScaler.h"

namespace Vantor {
namespace {

constexpr int kPlanes = 3;

// The matrices are headers over the pixmap's own memory, with nothing copied, so the pixmap has to
// outlive them. rowBytes is passed as the step because rows may be padded.
std::vector<cv::Mat> GetPlanes(const CMemoryPixmap& pixmap) {
  CPixelAccess access;
  pixmap.GetPixelAccess(access);
  std::vector<cv::Mat> planes;
  for (int i = 0; i < kPlanes; ++i) {
    planes.emplace_back(access.height, access.width, CV_8U, access.GetPlane(i), access.rowBytes);
  }
  return planes;
}

void Scale(benchmark::State& state) {
  cv::setNumThreads(1);
  // Rounds down: 33 percent gives 1320 by 990 pixels, and 3 percent gives 120 by 90.
  const auto scale = [&](int size) { return static_cast<int>(size * state.range(0) / 100); };
  CMemoryPixmap source(8, 4000, 3000, kPlanes, 4);
  CMemoryPixmap destination(8, scale(4000), scale(3000), kPlanes, 4);
  std::vector<cv::Mat> from = GetPlanes(source);
  // Writes through the headers into source itself, which the scaler reads too. The upper bound is
  // exclusive, so samples run from 0 to 255.
  for (cv::Mat& plane : from) cv::randu(plane, 0, 256);
  // Left empty, so that cv::resize allocates each plane on its first call and reuses it
  // afterwards.
  std::vector<cv::Mat> to(kPlanes);
  CPixmapScaler scaler(destination, source, destination.GetBounds(), source.GetBounds(),
                       ESampleType::kByte);
  const int method = state.range(0) < 100 ? cv::INTER_AREA : cv::INTER_LINEAR;
  MeasureRatio(
      state,
      [&] {
        scaler.SetWhole(destination, source);
        scaler.FinishAll();
      },
      [&] {
        for (int i = 0; i < kPlanes; ++i) {
          cv::resize(from[i], to[i], {destination.GetWidth(), destination.GetHeight()}, 0, 0,
                     method);
        }
      },
      "OpenCV");
}
BENCHMARK(Scale)
    ->ArgName("percent")
    ->Arg(3)
    ->Arg(20)
    ->Arg(25)
    ->Arg(33)
    ->Arg(50)
    ->Arg(70)
    ->Arg(150)
    ->Arg(300)
    ->Iterations(1);

}  // namespace
}  // namespace Vantor

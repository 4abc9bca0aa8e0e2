#include "engine/image/SampleKernels.h"

#include <algorithm>

#include "engine/image/ImageSampler.h"
#include "engine/image/SampleKernelsAvx2.h"
#include "processor/Vectorized.h"

namespace Calvora {
namespace {

template <class T>
struct NearestLoop {
  VECTORIZED void Run(Block<T> block, const int* x, const int* y, T* result, int count) {
    const T* origin = block.pixels - block.y * block.stride - block.x;
    for (int i = 0; i < count; ++i) {
      const T* pixel = origin + y[i] * block.stride + x[i];
      if (i % 16 == 0) __builtin_prefetch(pixel + kPrefetchRows * block.stride);
      result[i] = *pixel;
    }
  }
};

template <class T>
struct BilinearLoop {
  VECTORIZED void Run(Block<T> block, const int* x, const int* y, T* result, int count) {
    const T* origin = block.pixels - block.y * block.stride - block.x;
    for (int i = 0; i < count; ++i) {
      const T* upper = origin + (y[i] >> 8) * block.stride + (x[i] >> 8);
      const T* lower = upper + block.stride;
      result[i] = MixBilinear(upper[0], upper[1], lower[0], lower[1], x[i] & 255, y[i] & 255);
    }
  }
};

template <class T>
struct BicubicLoop {
  VECTORIZED void Run(Block<T> block, const double* x, const double* y, T* result, int count) {
    for (int i = 0; i < count; ++i) {
      const int column = static_cast<int>(x[i]);
      const int row = static_cast<int>(y[i]);
      const auto weightsX = GetBicubicWeights(x[i] - column);
      const auto weightsY = GetBicubicWeights(y[i] - row);
      const T* taps = block.pixels + (row - 1 - block.y) * block.stride + (column - 1 - block.x);
      double blue = 0;
      double green = 0;
      double red = 0;
      double alpha = 0;
      for (int v = 0; v < 4; ++v, taps += block.stride) {
        for (int h = 0; h < 4; ++h) {
          blue += taps[h].blue * weightsY[v] * weightsX[h];
          green += taps[h].green * weightsY[v] * weightsX[h];
          red += taps[h].red * weightsY[v] * weightsX[h];
          alpha += taps[h].alpha * weightsY[v] * weightsX[h];
        }
      }
      const auto channel = [](double sum) {
        return static_cast<ChannelOf<T>>(std::clamp<double>(sum, 0, PixelTraits<T>::kFull));
      };
      result[i] = {channel(blue), channel(green), channel(red), channel(alpha)};
    }
  }
};

}  // namespace

template <class T>
void SampleNearestRun(const Block<T>& block, const int* x, const int* y, T* result, int count) {
  Processor::Run<NearestLoop<T>>(block, x, y, result, count);
}

template <class T>
void SampleBilinearRun(const Block<T>& block, const int* x, const int* y, T* result, int count) {
  int done = 0;
  if constexpr (PixelTraits<T>::kHasColor) {
    if (Processor::vectorForm >= Processor::VectorForm::kAvx2)
      done = SampleBilinearAvx2(block, x, y, result, count);
  }
  Processor::Run<BilinearLoop<T>>(block, x + done, y + done, result + done, count - done);
}

template <class T>
void SampleBicubicRun(const Block<T>& block, const double* x, const double* y, T* result, int count,
                      bool withAlpha) {
  if (Processor::vectorForm < Processor::VectorForm::kAvx2) {
    Processor::RunPlain<BicubicLoop<T>>(block, x, y, result, count);
    return;
  }
  if constexpr (std::is_same_v<T, ImagePixel>) {
    if (!withAlpha) {
      SampleBicubicColorsAvx2(block, x, y, result, count);
      return;
    }
  }
  SampleBicubicAvx2(block, x, y, result, count);
}

template void SampleNearestRun(const Block<MattePixel>&, const int*, const int*, MattePixel*, int);
template void SampleNearestRun(const Block<ImagePixel>&, const int*, const int*, ImagePixel*, int);
template void SampleNearestRun(const Block<ImagePixel16>&, const int*, const int*, ImagePixel16*,
                               int);
template void SampleBilinearRun(const Block<MattePixel>&, const int*, const int*, MattePixel*, int);
template void SampleBilinearRun(const Block<ImagePixel>&, const int*, const int*, ImagePixel*, int);
template void SampleBilinearRun(const Block<ImagePixel16>&, const int*, const int*, ImagePixel16*,
                                int);
template void SampleBicubicRun(const Block<ImagePixel>&, const double*, const double*, ImagePixel*,
                               int, bool);
template void SampleBicubicRun(const Block<ImagePixel16>&, const double*, const double*,
                               ImagePixel16*, int, bool);

}  // namespace Calvora

// Copies, blends and reductions of a 4000 by 3000 picture, against memcpy of the destination's
// bytes between plain buffers; and what pictures cost in memory.
#include <malloc.h>

#include <cstring>
#include <vector>

#include "bench/engine/image/Ratio.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/ScaleImageArea.h"

namespace Calvora {
namespace {

constexpr IntSize kSize{4000, 3000};

template <class T>
ImageVariant MakePicture(IntSize size) {
  auto image = std::make_unique<TiledImage<T>>(size, true);
  int i = 0;
  for (auto pixel = image->Begin(), end = image->End(); pixel != end; ++pixel, ++i) {
    const auto value = static_cast<ChannelOf<T>>(i % 251);
    *pixel = {value, value, value, static_cast<ChannelOf<T>>(i % 7 ? value : 0)};
  }
  return {std::move(image)};
}

// memcpy of the bytes of a picture.
class PlainCopy {
 public:
  explicit PlainCopy(std::size_t bytes) : from_(bytes, 1), to_(bytes, 2) {}
  void operator()() { std::memcpy(to_.data(), from_.data(), from_.size()); }

 private:
  std::vector<char> from_;
  std::vector<char> to_;
};

template <class From, class To>
void BM_CopyImageArea(benchmark::State& state) {
  const ImageVariant source = MakePicture<From>(kSize);
  ImageVariant destination = MakePicture<To>(kSize);
  const auto mode = static_cast<CompositeMode>(state.range(0));
  const int shift = static_cast<int>(state.range(1));
  const IntRect from{shift, 0, kSize.width - shift, kSize.height};
  const IntRect to{0, 0, kSize.width - shift, kSize.height};
  MeasureRatio(
      state, [&] { CopyImageArea(source, destination, from, to, mode); },
      PlainCopy(sizeof(To) * kSize.width * kSize.height));
}
#define COPY_CASES            \
  ArgNames({"mode", "shift"}) \
      ->Args({0, 0})          \
      ->Args({0, 100})        \
      ->Args({1, 0})          \
      ->Args({4, 0})          \
      ->Args({5, 0})          \
      ->UseManualTime()       \
      ->Unit(benchmark::kMillisecond)
BENCHMARK(BM_CopyImageArea<ImagePixel, ImagePixel>)->COPY_CASES;
BENCHMARK(BM_CopyImageArea<ImagePixel16, ImagePixel16>)->COPY_CASES;
BENCHMARK(BM_CopyImageArea<ImagePixel, ImagePixel16>)->COPY_CASES;
BENCHMARK(BM_CopyImageArea<ImagePixel16, ImagePixel>)->COPY_CASES;

template <class T>
void BM_HalfSize(benchmark::State& state) {
  const ImageVariant source = MakePicture<T>(kSize);
  constexpr IntSize kHalf{kSize.width / 2, kSize.height / 2};
  ImageVariant proxy = MakePicture<ImagePixel>(kHalf);
  Matrix3 map;
  Matrix3::MakeScale(map, 2, 2);
  MeasureRatio(
      state, [&] { ScaleImageArea(source, proxy, proxy.GetBounds(), map, true); },
      PlainCopy(sizeof(ImagePixel) * kHalf.width * kHalf.height));
}
BENCHMARK(BM_HalfSize<ImagePixel>)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BM_HalfSize<ImagePixel16>)->UseManualTime()->Unit(benchmark::kMillisecond);

template <class T>
void BM_UniteAlpha(benchmark::State& state) {
  const ImageVariant stroke = MakePicture<T>(kSize);
  ImageVariant target = MakePicture<T>(kSize);
  MeasureRatio(
      state, [&] { stroke.UniteAlpha(target); }, PlainCopy(sizeof(T) * kSize.width * kSize.height));
}
BENCHMARK(BM_UniteAlpha<ImagePixel>)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BM_UniteAlpha<ImagePixel16>)->UseManualTime()->Unit(benchmark::kMillisecond);

std::size_t GetUsedBytes() {
  const struct mallinfo2 info = mallinfo2();
  return info.uordblks + info.hblkhd;
}

// "overhead" is what a picture takes beyond its pixels, "edit" what the undo copy of a 300 by 300
// edit takes beyond the four blocks that it touched: both in percent.
void BM_Memory(benchmark::State& state) {
  const auto percentBeyond = [](std::size_t used, double pixels) {
    return (static_cast<double>(used) / (pixels * sizeof(ImagePixel)) - 1) * 100;
  };
  for (auto _ : state) {
    const std::size_t before = GetUsedBytes();
    TiledImage<ImagePixel> picture(kSize, true);
    const std::size_t full = GetUsedBytes();
    TiledImage<ImagePixel> saved(kSize, false);
    saved.CopyArea(picture, {400, 400, 300, 300});
    const std::size_t edited = GetUsedBytes();
    state.counters["overhead"] = percentBeyond(full - before, double{kSize.width} * kSize.height);
    state.counters["edit"] = percentBeyond(edited - full, 4 * 256 * 256);
  }
}
BENCHMARK(BM_Memory)->Iterations(1);

}  // namespace
}  // namespace Calvora

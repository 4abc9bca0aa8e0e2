// Copies, blends and reductions of a 4000 by 3000 picture, against memcpy of the destination's
// bytes between plain buffers; and what pictures cost in memory.
#include <cstring>
#include <vector>

#include "bench/Ratio.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/ScaleImageArea.h"

namespace Calvora {
namespace {

constexpr IntSize kSize{4000, 3000};

// Colours count from 0 to 250 and start again. The fourth channel repeats the value, but is 0 in
// every seventh pixel: pixel 8 gets 8, pixel 7 gets 0. A blend thus meets both empty and partly
// covered pixels.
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
  // Filling both buffers touches their memory before the clock starts, so that the copy doesn't
  // pay for the system's first handing out of pages.
  explicit PlainCopy(std::size_t bytes) : from_(bytes, 1), to_(bytes, 2) {}
  void operator()() { std::memcpy(to_.data(), from_.data(), from_.size()); }

 private:
  std::vector<char> from_;
  std::vector<char> to_;
};

// The call in the lambda has the same name but means the engine's function, which is found through
// the types of its arguments. This template takes only a State, and its own parameters can't be
// deduced.
template <class From, class To>
void CopyImageArea(benchmark::State& state) {
  const ImageVariant source = MakePicture<From>(kSize);
  ImageVariant destination = MakePicture<To>(kSize);
  const auto mode = static_cast<CompositeMode>(state.range(0));
  const int shift = static_cast<int>(state.range(1));
  // Both rectangles shrink by the shift to stay inside the pictures: with 100, columns 100 to 3999
  // go to 0 to 3899. As 100 is no multiple of the 256-pixel blocks, the blocks of source and
  // destination then don't line up.
  const IntRect from{shift, 0, kSize.width - shift, kSize.height};
  const IntRect to{0, 0, kSize.width - shift, kSize.height};
  MeasureRatio(
      state, [&] { CopyImageArea(source, destination, from, to, mode); },
      PlainCopy(sizeof(To) * kSize.width * kSize.height), "memcpy");
}
// The first number is cast to a CompositeMode, the second is the shift in pixels. Only mode 0 also
// runs shifted.
#define COPY_CASES            \
  ArgNames({"mode", "shift"}) \
      ->Args({0, 0})          \
      ->Args({0, 100})        \
      ->Args({1, 0})          \
      ->Args({4, 0})          \
      ->Args({5, 0})          \
      ->Iterations(1)
BENCHMARK(CopyImageArea<ImagePixel, ImagePixel>)->COPY_CASES;
BENCHMARK(CopyImageArea<ImagePixel16, ImagePixel16>)->COPY_CASES;
BENCHMARK(CopyImageArea<ImagePixel, ImagePixel16>)->COPY_CASES;
BENCHMARK(CopyImageArea<ImagePixel16, ImagePixel>)->COPY_CASES;

template <class T>
void HalfSize(benchmark::State& state) {
  const ImageVariant source = MakePicture<T>(kSize);
  constexpr IntSize kHalf{kSize.width / 2, kSize.height / 2};
  // The proxy has ImagePixel whatever T is, so the ImagePixel16 case includes the conversion to 8
  // bits.
  ImageVariant proxy = MakePicture<ImagePixel>(kHalf);
  Matrix3 map;
  Matrix3::MakeScale(map, 2, 2);
  // A copy reads as much as it writes.
  constexpr int kHalfPixels = kHalf.width * kHalf.height;
  // Each of the 3,000,000 proxy pixels costs four source pixels read and one written. For
  // ImagePixel, with 4 bytes, that is 48 + 12 million bytes of traffic, which a memcpy of 30
  // million bytes matches.
  MeasureRatio(
      state, [&] { ScaleImageArea(source, proxy, proxy.GetBounds(), map, true); },
      PlainCopy((sizeof(T) * 4 * kHalfPixels + sizeof(ImagePixel) * kHalfPixels) / 2), "memcpy");
}
BENCHMARK(HalfSize<ImagePixel>)->Iterations(1);
BENCHMARK(HalfSize<ImagePixel16>)->Iterations(1);

template <class T>
void UniteAlpha(benchmark::State& state) {
  const ImageVariant stroke = MakePicture<T>(kSize);
  // Not renewed between turns: from the second on, a turn meets what the earlier ones left here.
  ImageVariant target = MakePicture<T>(kSize);
  MeasureRatio(
      state, [&] { stroke.UniteAlpha(target); }, PlainCopy(sizeof(T) * kSize.width * kSize.height),
      "memcpy");
}
BENCHMARK(UniteAlpha<ImagePixel>)->Iterations(1);
BENCHMARK(UniteAlpha<ImagePixel16>)->Iterations(1);

// A picture against its pixels, and the undo copy of an edit of 300 by 300 pixels against the four
// blocks that it touched.
void Memory(benchmark::State& state) {
  constexpr double kBlock = 256 * 256 * sizeof(ImagePixel);
  for (auto _ : state) {
    const std::size_t before = GetUsedBytes();
    TiledImage<ImagePixel> picture(kSize, true);
    // Has to be read before the second picture exists, since it ends the measure of the first and
    // begins that of the edit. Both pictures have to be alive at the last reading.
    const std::size_t full = GetUsedBytes();
    TiledImage<ImagePixel> saved(kSize, false);
    // Pixels 400 to 699 cross the block border at 512 in both directions, which makes two by two
    // blocks, or 4 * 262,144 bytes.
    saved.CopyArea(picture, {400, 400, 300, 300});
    const bool isEdit = state.range(0) != 0;
    const auto used = static_cast<double>(isEdit ? GetUsedBytes() - full : full - before);
    // The whole picture comes to 48,000,000 bytes, which the table shows as 45.8 MB.
    const double pixels =
        isEdit ? 4 * kBlock : double{kSize.width} * kSize.height * sizeof(ImagePixel);
    ReportRatio(state, used, pixels, used / pixels, "the pixels", benchmark::Counter::kIs1024);
  }
}
BENCHMARK(Memory)->ArgName("edit")->Arg(0)->Arg(1)->Iterations(1);

}  // namespace
}  // namespace Calvora

/*
 * Compares the fast warping of pictures and mattes with a slow reference that computes one pixel
 * after the other. Both get the same noise, which is repeatable because the seeds are fixed, and
 * the same list of maps, from the identity to ones that lead to infinity or NaN. Results have to
 * agree exactly, so the reference also has to step through positions with the same rounding. The
 * parameterized tests repeat this for several vector widths. Separate tests cover full intensity,
 * the product of alphas and the progress reports.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

#include "engine/image/ImageSampler.h"
#include "engine/image/WarpedBlend.h"
#include "processor/Vectorized.h"

namespace Calvora {
namespace {

constexpr IntSize kSourceSize{600, 300};
constexpr IntSize kDestinationSize{560, 15};
// Begins left of the destination and ends at column 535, before its right edge at 560, so both
// clipping and untouched pixels can be checked.
constexpr IntRect kRect{-5, 0, 540, 6};

// Equal seeds give equal pictures of the same type and layout, and the comparisons rely on this
// when they build a picture twice. One alpha in emptyAlphaIn is 0 on top of the random zeros,
// which gives the skipping of empty pixels something to do.
template <class Picture>
void FillWithNoise(Picture& picture, unsigned seed, int emptyAlphaIn = 3) {
  using T = typename Picture::Pixel;
  std::minstd_rand random(seed);
  const auto level = [&] {
    // The range includes full intensity: with kFull = 32768 the remainder runs from 0 to 32768.
    // The unsigned 1 keeps the sum unsigned.
    return static_cast<ChannelOf<T>>(random() % (PixelTraits<T>::kFull + 1u));
  };
  ForEachPatch(picture, picture.GetBounds(), [&](const PixelPatch<T>& patch, int, int) {
    for (int y = 0; y < patch.height; ++y) {
      for (T* pixel = patch.Row(y); pixel < patch.Row(y) + patch.width; ++pixel) {
        if constexpr (PixelTraits<T>::kHasColor) *pixel = {level(), level(), level(), level()};
        pixel->alpha = random() % emptyAlphaIn ? level() : 0;
      }
    }
  });
}

// Without the block of one cell, in the middle.
template <class T>
std::unique_ptr<TiledImage<T>> MakeSource() {
  auto source = std::make_unique<TiledImage<T>>(kSourceSize, false);
  // The three rectangles fill block columns 0 and 2 and the lower block of column 1. What stays
  // missing is x from 256 to 511 and y from 0 to 255.
  source->AllocateRect({0, 0, 256, 300});
  source->AllocateRect({512, 0, 88, 300});
  source->AllocateRect({256, 256, 256, 44});
  FillWithNoise(*source, 1);
  return source;
}

// One pixel after the other, by the definition.
template <class From, class To>
To WarpPixel(const TiledImage<From>& source, To pixel, double x, double y, int sampling, bool skip,
             bool multiply) {
  const To old = pixel;
  // Skipping looks at the alpha of the destination before anything is sampled.
  if (skip && old.alpha == 0) return old;
  const int column = RoundToPixel(x, source.GetWidth());
  const int row = RoundToPixel(y, source.GetHeight());
  // With sampling 3 none of these lines applies and the old pixel stays. If multiply is set, its
  // alpha is then multiplied by itself: 128 becomes 128 / 255 * 128 = 64.25, cut to 64.
  if (sampling == 0) pixel = ConvertPixel<To>(source.GetPixel(column, row));
  if (sampling == 1) pixel = ConvertPixel<To>(source.SampleBilinear(x, y));
  if (sampling == 2) pixel = ConvertPixel<To>(source.SampleBicubic(x, y));
  if (multiply) {
    pixel.alpha =
        static_cast<ChannelOf<To>>(old.alpha / double(PixelTraits<To>::kFull) * pixel.alpha);
  } else if (x >= 0 && y >= 0 && column >= 0 && row >= 0) {
    pixel.alpha = old.alpha;
  }
  return pixel;
}

// Visits the part of kRect inside the given size and passes the mapped source position. For the
// destination used here that is columns 0 to 534 and rows 0 to 5.
template <class Visit>
void ForEachPosition(const Matrix3& map, IntSize size, Visit visit) {
  const IntRect area = kRect.Intersect(IntRect::Of(size));
  for (int y = area.y; y < area.Bottom(); ++y) {
    // The row start is computed afresh and then map[0], map[3] and map[6] are added per pixel.
    // Computing x * map[0] for each pixel instead could differ in the last bits, and the
    // comparison allows no difference.
    double mappedX = map[0] * area.x + map[1] * y + map[2];
    double mappedY = map[3] * area.x + map[4] * y + map[5];
    double w = map[6] * area.x + map[7] * y + map[8];
    for (int x = area.x; x < area.Right(); ++x) {
      if (map.IsAffine()) {
        visit(x, y, mappedX, mappedY);
      } else {
        // Where w is 0, this gives an infinity or NaN, which the samplers have to bear.
        visit(x, y, mappedX / w, mappedY / w);
      }
      mappedX += map[0];
      mappedY += map[3];
      w += map[6];
    }
  }
}

std::vector<Matrix3> MakeMaps() {
  const double infinity = std::numeric_limits<double>::infinity();
  const double nan = std::numeric_limits<double>::quiet_NaN();
  // In the fourth map w is 2 throughout, so its first pixel maps to (1 / 2, 0.5 / 2), the same
  // (0.5, 0.25) as in the second. In the seventh, w = 0.004 * x - 1 changes its sign near x = 250.
  std::vector<Matrix3> maps{
      {{1, 0, 0, 0, 1, 0, 0, 0, 1}},
      {{1, 0, 0.5, 0, 1, 0.25, 0, 0, 1}},
      {{1, 0, -0.001, 0, 1, -0.003, 0, 0, 1}},    // still the first column and row, but outside
      {{2, 0, 1, 0, 2, 0.5, 0, 0, 2}},            // the same, written as a projective map
      {{1, 0, -40.25, 0, 1, 240.5, 0, 0, 1}},     // along and across the lower blocks
      {{0, 1, 255.5, 1, 0, -3, 0, 0, 1}},         // down the border of two blocks
      {{1, 0, 0, 0, 1, 0, 0.004, 0, -1}},         // passes through infinity
      {{1, 0, 0, 0, 1, 0, 0, 0, 0}},              // all at infinity
      {{1e300, 0, -1e302, 0, 1, 0, 0, 0, 1}},     // far out on both sides
      {{1, 0, 0, 0, 1, 0, 0, 0, nan}},            //
      {{1, 0, infinity, 0, 1, 0, 0, 0, 1}},       //
      {{0.001, 0, 3e9, 0, 0.001, -3e9, 0, 0, 1}}  // more than an int holds
  };
  std::minstd_rand random(7);
  // The sequence of this distribution may differ between standard libraries. That does no harm,
  // since the expected pixels are computed from the same maps.
  std::uniform_real_distribution<> unit(-1, 1);
  for (int i = 0; i < 5; ++i) {
    maps.push_back(
        {{1 + unit(random), unit(random), 200 * unit(random), unit(random) / 2, 1 + unit(random),
          150 + 150 * unit(random), unit(random) / 500, unit(random) / 500, 1}});
  }
  return maps;
}

// The vector form is a global setting, so it is put back after each test. A form wider than the
// one found at the start is replaced by that one, and the test then repeats a narrower form
// instead of running instructions the machine may lack.
class WarpedBlendTest : public testing::TestWithParam<Processor::VectorForm> {
 protected:
  void SetUp() override { Processor::vectorForm = std::min(widest_, GetParam()); }
  void TearDown() override { Processor::vectorForm = widest_; }

 private:
  const Processor::VectorForm widest_ = Processor::vectorForm;
};
INSTANTIATE_TEST_SUITE_P(, WarpedBlendTest,
                         testing::Values(Processor::VectorForm::kPlain,
                                         Processor::VectorForm::kAvx2,
                                         Processor::VectorForm::kAvx512));

template <class From, class To>
void CompareWithDefinition() {
  // Built twice from the same seed: one copy for the reference, one owned by the variant that the
  // tested code reads.
  const auto source = MakeSource<From>();
  const ImageVariant from(MakeSource<From>());
  TiledImage<To> start(kDestinationSize, true);
  FillWithNoise(start, 2);
  int number = 0;
  for (const Matrix3& map : MakeMaps()) {
    // Bit 0 is skip, bit 1 is multiply, and the rest is the sampling. Options 11, for example,
    // mean sampling 2 with both flags set.
    for (int options = 0; options < 16; ++options) {
      const int sampling = options / 4;  // 3 does not exist
      const bool skip = options & 1;
      const bool multiply = options & 2;
      SCOPED_TRACE(testing::Message() << "map " << number << " options " << options);

      ImageVariant tiled(std::make_unique<TiledImage<To>>(start, true));
      ImageTileVariant plain(std::make_unique<Image<To>>(kDestinationSize, true));
      FillWithNoise(*plain.Get<To>(), 3);
      // The plain picture is changed in place, so its state before the call is kept for the
      // reference.
      const Image<To> plainStart(*plain.Get<To>());
      BlendWarpedImage(from, tiled, kRect, map, sampling, skip, multiply, nullptr);
      BlendWarpedTile(from, plain, kRect, map, sampling, skip, multiply, nullptr);

      // Mismatches are counted and asserted once per combination, which keeps a broken form from
      // printing thousands of failures.
      int wrong = 0;
      ForEachPosition(map, kDestinationSize, [&](int x, int y, double sx, double sy) {
        const auto expect = [&](const To& old) {
          return WarpPixel(*source, old, sx, sy, sampling, skip, multiply);
        };
        wrong += tiled.Get<To>()->GetPixel(x, y) != expect(start.GetPixel(x, y));
        wrong += plain.Get<To>()->Row(y)[x] != expect(plainStart.Row(y)[x]);
      });
      ASSERT_EQ(wrong, 0);
      // The first row below kRect and the first column to its right must not be touched.
      ASSERT_EQ(tiled.Get<To>()->GetPixel(0, 6), start.GetPixel(0, 6));
      ASSERT_EQ(tiled.Get<To>()->GetPixel(535, 3), start.GetPixel(535, 3));
    }
    ++number;
  }
}

TEST_P(WarpedBlendTest, EveryPixelIsAsDefined) {
  CompareWithDefinition<ImagePixel, ImagePixel>();
  CompareWithDefinition<ImagePixel, ImagePixel16>();
  CompareWithDefinition<ImagePixel16, ImagePixel>();
  CompareWithDefinition<ImagePixel16, ImagePixel16>();
}

TEST_P(WarpedBlendTest, FullIntensityDoesNotOverflow) {
  auto white = std::make_unique<TiledImage<ImagePixel16>>(IntSize{20, 20}, true);
  ForEachPatch(*white, white->GetBounds(), [](const PixelPatch<ImagePixel16>& patch, int, int) {
    // Writes all 20 * 20 pixels in one go, which works because the picture fits in one block and
    // its rows follow each other without gaps.
    std::fill_n(patch.pixels, 400, ImagePixel16{32768, 32768, 32768, 32768});
  });
  const ImageVariant source(nullptr, std::move(white));
  ImageVariant destination(nullptr,
                           std::make_unique<TiledImage<ImagePixel16>>(IntSize{10, 10}, true));
  FillWithNoise(*destination.Get16(), 1);
  // The fractions 0.3 and 0.7 make all four weights count, and positions up to 12.3 and 13.7 stay
  // inside the source. The value 32768 is one more than a signed 16-bit number holds, so a sum
  // treated as signed would go wrong.
  const Matrix3 map{{1, 0, 3.3, 0, 1, 4.7, 0, 0, 1}};
  BlendWarpedImage(source, destination, destination.GetBounds(), map, 1, false, false, nullptr);
  EXPECT_EQ(destination.Get16()->GetPixel(4, 4).red, 32768);
}

TEST(WarpedBlendAlphaTest, MultipliesAndTruncates) {
  struct Case {
    int old, sampled, expected;
  };
  for (const Case& c : {Case{128, 255, 128}, {64, 128, 32}, {255, 77, 77}}) {
    // A scale of 2 multiplies the whole matrix, w included. Pixel (0, 0) maps to (1, 1) either
    // way, but the second time by the projective path.
    for (const double scale : {1.0, 2.0}) {
      ImageVariant source(std::make_unique<TiledImage<ImagePixel>>(IntSize{4, 4}, true), nullptr);
      ImageVariant destination(std::make_unique<TiledImage<ImagePixel>>(IntSize{1, 1}, true),
                               nullptr);
      for (int i = 0; i < 16; ++i) {
        source.Get8()->SetPixel(i % 4, i / 4, {1, 2, 3, std::uint8_t(c.sampled)});
      }
      destination.Get8()->SetPixel(0, 0, {9, 9, 9, std::uint8_t(c.old)});
      const Matrix3 map{{scale, 0, scale, 0, scale, scale, 0, 0, scale}};
      BlendWarpedImage(source, destination, {0, 0, 1, 1}, map, 2, true, true, nullptr);
      // Color comes from the source and alpha is the product, for example 64 / 255 * 128 = 32.1,
      // cut to 32.
      EXPECT_EQ(destination.Get8()->GetPixel(0, 0),
                (ImagePixel{1, 2, 3, std::uint8_t(c.expected)}));
    }
  }
}

// Only alpha may change here, so the expected pixel starts as the old one with its color.
template <class To>
void CompareMatteWithDefinition() {
  TiledImage<MattePixel> matte(kSourceSize, true);
  FillWithNoise(matte, 5);
  const auto convert = [](MattePixel m) { return int(ConvertChannel<To, MattePixel>(m.alpha)); };
  for (const Matrix3& map : MakeMaps()) {
    for (const int mode : {0, 1}) {
      TiledImage<To> start(kDestinationSize, true);
      FillWithNoise(start, 6);
      const auto makeCopy = [&] {
        auto copy = std::make_unique<TiledImage<To>>(kDestinationSize, true);
        FillWithNoise(*copy, 6);
        return copy;
      };
      auto result = makeCopy();
      if constexpr (std::is_same_v<To, MattePixel>) {
        // A matte is warped directly. Pictures go through a variant that takes over the result,
        // and so they are copied back out for the comparison.
        WarpMatteArea(matte, *result, kRect, map, mode);
      } else {
        ImageVariant image(std::move(result));
        WarpImageArea(matte, image, kRect, map, mode);
        result = std::make_unique<TiledImage<To>>(*image.Get<To>(), true);
      }
      int wrong = 0;
      ForEachPosition(map, kDestinationSize, [&](int x, int y, double sx, double sy) {
        To expected = start.GetPixel(x, y);
        const int smooth = convert(matte.SampleBilinear(sx, sy));
        const int nearest = convert(matte.GetPixel(RoundToPixel(sx, 600), RoundToPixel(sy, 300)));
        // An affine map gives the bilinear sample in both modes. Otherwise mode 0 takes the
        // nearest pixel, and mode 1 the larger of the old alpha and the bilinear sample.
        const int alpha = map.IsAffine() ? smooth
                          : mode == 0    ? nearest
                                         : std::max<int>(expected.alpha, smooth);
        expected.alpha = static_cast<ChannelOf<To>>(alpha);
        wrong += result->GetPixel(x, y) != expected;
      });
      ASSERT_EQ(wrong, 0) << "mode " << mode;
    }
  }
}

TEST_P(WarpedBlendTest, MattesAreAsDefined) {
  CompareMatteWithDefinition<MattePixel>();
  CompareMatteWithDefinition<ImagePixel>();
  CompareMatteWithDefinition<ImagePixel16>();
}

// Registers itself for as long as it lives, so there should be one at a time and it has to outlive
// the Progress that reports to it. Its clock stands still at 0.
class RecordingDisplay : public ProgressDisplay {
 public:
  RecordingDisplay() { Progress::SetDisplay(this); }
  ~RecordingDisplay() override { Progress::SetDisplay(nullptr); }
  void ShowProgress(double fraction) noexcept override { shown.push_back(fraction); }
  void SetBusy(bool) noexcept override {}
  std::uint32_t GetMilliseconds() noexcept override { return 0; }
  std::vector<double> shown;
};

TEST(WarpedBlendProgressTest, IsReportedForBicubicSamplingOnly) {
  const ImageVariant source(std::make_unique<TiledImage<ImagePixel>>(IntSize{9, 9}, true), nullptr);
  ImageVariant destination(std::make_unique<TiledImage<ImagePixel>>(IntSize{300, 10}, false),
                           nullptr);
  const auto report = [&](const IntRect& rect, int sampling) {
    RecordingDisplay display;
    // Declared after the display, so it is destroyed first. The returned list is copied before
    // that, and what the destruction might report is not in it.
    Progress progress;
    BlendWarpedImage(source, destination, rect, Matrix3{}, sampling, false, false, &progress);
    return display.shown;
  };
  const auto many = report({0, 0, 300, 10}, 2);
  EXPECT_GE(many.size(), 95u);
  EXPECT_LE(many.size(), 101u);
  EXPECT_EQ(many.back(), 1);
  // A narrow rectangle reports no more than one that lies wholly outside the destination, where
  // there is nothing to do.
  EXPECT_EQ(report({0, 0, 5, 10}, 2), report({500, 0, 5, 10}, 2)) << "only the start and the end";
  EXPECT_TRUE(report({0, 0, 300, 10}, 1).empty());
}

}  // namespace
}  // namespace Calvora

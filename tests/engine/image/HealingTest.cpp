/*
 * Heals small computed pictures, runs the plane, colour and matte functions that go with healing,
 * and compares the outcome with numbers worked out by hand or with a plainer method. Pixel
 * functions become images of either depth through one helper, and small planes are written as rows
 * of characters. The healing functions write into the patch or target they are given, so the tests
 * keep an unchanged twin to compare with and make new pictures before healing again. The last test
 * heals a drawn wall in perspective and also saves its pictures.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/image/AlphaFill.h"
#include "engine/image/AreaBlend.h"
#include "engine/image/Feather.h"
#include "engine/image/Healing.h"
#include "engine/image/Relaxation.h"
#include "engine/image/WarpedBlend.h"
#include "engine/image/YuvPixel.h"
#include "tests/engine/image/FailingMemory.h"
#include "tests/support/Picture.h"

namespace Calvora {
namespace {

// Calls level(x, y) for each of the three colours of every pixel; 255 is full intensity.
template <class T, class GetPixel>
ImageVariant MakeImage(IntSize size, GetPixel getPixel) {
  // getPixel delivers a whole pixel, alpha included, with levels from 0 to 255 at either depth.
  // ConvertPixel brings it to the depth of T, so one picture serves both.
  auto image = std::make_unique<TiledImage<T>>(size, true);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) {
      image->SetPixel(x, y, ConvertPixel<T>(ImagePixel(getPixel(x, y))));
    }
  }
  return {std::move(image)};
}

// Both images must have the same size, as the loops run over that of a alone. Alpha counts like
// the colours.
template <class T>
bool AreEqual(const TiledImage<T>& a, const TiledImage<T>& b) {
  for (int y = 0; y < a.GetHeight(); ++y) {
    for (int x = 0; x < a.GetWidth(); ++x) {
      if (a.GetPixel(x, y) != b.GetPixel(x, y)) return false;
    }
  }
  return true;
}

// A dot becomes 0 and any other character keeps its code, so a '1' is 49: good as a mask, where
// only zero or not matters, but not as a number. There must be at least one row, and none may be
// shorter than the first, which sets the width.
Plane<unsigned char> MakePlane(const std::vector<std::string>& rows) {
  Plane<unsigned char> plane({int(rows[0].size()), int(rows.size())});
  for (int y = 0; y < plane.height; ++y) {
    for (int x = 0; x < plane.width; ++x) plane[y][x] = rows[y][x] == '.' ? 0 : rows[y][x];
  }
  return plane;
}

// Turns a plane back into the notation of MakePlane, so that a failed comparison prints readable
// rows.
std::vector<std::string> GetRows(const Plane<unsigned char>& plane) {
  std::vector<std::string> rows;
  for (int y = 0; y < plane.height; ++y) {
    rows.emplace_back();
    for (int x = 0; x < plane.width; ++x) rows.back() += plane[y][x] ? char(plane[y][x]) : '.';
  }
  return rows;
}

// A cell with no valid cell in its own row or column is filled only at the ends of a row. In row 2
// of the first case, cells 0 and 1 take the a that came down column 2, while cell 3, between a and
// b, stays empty.
TEST(FillFromNearestValidTest, SpreadsAlongRowsAndColumns) {
  using Rows = std::vector<std::string>;
  struct Case {
    Rows start, expected;
  };
  for (const Case& c : {
           Case{{".......", "..a....", ".......", "....b..", "......."},
                {"aaa.bbb", "aaaaaaa", "aaa.bbb", "bbabbbb", "aaa.bbb"}},
           // The cell below a and right of b is equally far from both: the upper one wins.
           Case{{".....", "...a.", ".....", ".b...", "....."},
                {"bb.aa", "aaaaa", "bb.aa", "bbbab", "bb.aa"}},
           // Border cells spread nothing, but fill the ends of their rows.
           Case{{"..a...", "......", "......"}, {"aaa...", "......", "......"}},
           Case{{".a.a."}, {"aa.aa"}},
           Case{{"...", "...", "..."}, {"...", "...", "..."}},
       }) {
    // The same letters serve as values and as mask. The mask is a plane of its own because the
    // fill changes the values, and both value planes must come out alike from the one call.
    Plane<unsigned char> first = MakePlane(c.start);
    Plane<unsigned char> second = MakePlane(c.start);
    const Plane<unsigned char> mask = MakePlane(c.start);
    FillFromNearestValid<unsigned char>(first, second, nullptr, mask);
    EXPECT_EQ(GetRows(first), c.expected);
    EXPECT_EQ(GetRows(second), c.expected);
  }
}

// The second plane has no zero at all, and counting must still come to an end there: 5 by 3 cells
// give 2 steps.
TEST(RelaxationTest, ErosionCountsLayers) {
  EXPECT_EQ(CountErosionSteps(MakePlane({"111", "1.1", "111"})), 1);
  EXPECT_EQ(CountErosionSteps(MakePlane({"11111", "11111", "11111"})), 2);
  EXPECT_EQ(CountErosionSteps(MakePlane({".......", ".11111.", ".11111.", ".11111.", "..1111."})),
            3);
}

// A covered disc between fixed cells that rise from left to right becomes that same slope.
TEST(RelaxationTest, CoveredCellsContinueTheirSurroundings) {
  for (const int size : {90, 300, 500}) {
    Plane<unsigned short> plane({size, size});
    Plane<unsigned char> mask({size, size});
    // Rises from 5000 to just under 25000, which fits an unsigned short at each of the sizes.
    const auto slope = [&](int x) { return 5000 + x * 20000 / size; };
    for (int y = 0; y < size; ++y) {
      for (int x = 0; x < size; ++x) {
        mask[y][x] = std::hypot(x - size / 2, y - size / 2) < size * 0.4;
        // Covered cells start at 30000, more than 5000 above the highest fixed cell. A relaxation
        // that did nothing would thus miss the tolerance of 2500 below at every covered cell.
        plane[y][x] = static_cast<unsigned short>(mask[y][x] ? 30000 : slope(x));
      }
    }
    RelaxPlane(plane, mask, size / 2, 642.5);
    for (int x = 0; x < size; ++x) {
      EXPECT_NEAR(plane[size / 2][x], slope(x), 2500) << size << " at " << x;
      // Fixed cells are the boundary that the covered ones settle to, so they must come through
      // exactly, without any tolerance.
      if (!mask[size / 2][x]) {
        EXPECT_EQ(plane[size / 2][x], slope(x));
      }
    }
  }
}

// The pixel is source and destination at once, and its alpha of 9 must still be there afterwards.
// Blue may lose one level, from 255 to 254, while a grey at 16 bits has to return unchanged.
TEST(YuvPixelTest, LosesOnlyWhatTruncationTakes) {
  ImagePixel blue{255, 0, 0, 9};
  YuvToPixel(PixelToYuv(blue), blue);
  EXPECT_EQ(blue, (ImagePixel{254, 0, 0, 9}));
  ImagePixel16 grey{20000, 20000, 20000, 9};
  YuvToPixel(PixelToYuv(grey), grey);
  EXPECT_EQ(grey, (ImagePixel16{20000, 20000, 20000, 9}));
  EXPECT_EQ(PixelToYuv(ImagePixel{0, 0, 255, 0}).v, 255);
}

template <class T>
class HealingTest : public testing::Test {};
using Depths = testing::Types<ImagePixel, ImagePixel16>;
// Each TYPED_TEST below runs once per depth, with T as its pixel type.
TYPED_TEST_SUITE(HealingTest, Depths);

// A dark striped patch on a bright backdrop: stripes stay, darkness goes.
TYPED_TEST(HealingTest, PatchKeepsItsTextureAndTakesTheBackdropsLevel) {
  using T = TypeParam;
  // The rectangle is x, y, width and height, so the patch covers columns 40 to 239 and rows 30 to
  // 239. Alpha is 0 elsewhere. The stripes are 8 pixels wide in all, 4 of level 60 and 4 of level
  // 80, which makes a mean of 70 against the backdrop's 170.
  constexpr IntSize kSize{300, 280};
  const IntRect covered{40, 30, 200, 210};
  const auto stripes = [&](int x, int y) {
    const auto level = static_cast<std::uint8_t>(x % 8 < 4 ? 60 : 80);
    return ImagePixel{level, level, level, std::uint8_t(covered.Contains(x, y) ? 255 : 0)};
  };
  const ImageVariant backdrop = MakeImage<T>(kSize, [](int, int) {
    return ImagePixel{170, 170, 170, 255};
  });
  const ImageVariant before = MakeImage<T>(kSize, stripes);
  for (const auto heal : {HealImageAreaLuma, HealImageAreaColor}) {
    // Healing works in place, so the second function needs a patch that the first has not touched.
    ImageVariant patch = MakeImage<T>(kSize, stripes);
    heal(patch, backdrop, {0, 0, 300, 280}, {0, 0, 300, 280}, nullptr);
    const auto level = [&](int x, int y) {
      // Brings either depth back to the scale of 0 to 255, in which the expected values are given.
      return patch.Get<T>()->GetPixel(x, y).green * 255.0 / PixelTraits<T>::kFull;
    };
    for (const int x : {42, 100, 236}) {
      double mean = 0;
      // Averages one whole period of the stripes, so that only the level is left. Rounding x down
      // to a multiple of 8 keeps the window inside the patch: 42 gives 40 to 47 and 236 gives 232
      // to 239, the first and the last covered columns.
      for (int i = 0; i < 8; ++i) mean += level(x / 8 * 8 + i, 120) / 8;
      EXPECT_NEAR(mean, 170, 12) << x;
    }
    // 134 % 8 is 6, a bright stripe, and 130 % 8 is 2, a dark one. Their distance of 20 must
    // survive although both levels rise by about 100.
    EXPECT_NEAR(level(134, 130) - level(130, 130), 20, 3);
    for (int y = 0; y < kSize.height; ++y) {
      for (int x = 0; x < kSize.width; ++x) {
        const T pixel = patch.Get<T>()->GetPixel(x, y);
        const T old = before.Get<T>()->GetPixel(x, y);
        // Alpha says where the patch lies and must not change anywhere. Where it is 0, the colours
        // must stay as well.
        ASSERT_EQ(pixel.alpha, old.alpha);
        if (!covered.Contains(x, y)) {
          ASSERT_EQ(pixel, old);
        }
      }
    }
  }
}

TYPED_TEST(HealingTest, StrokeIsBlendedWhereTheBackdropIsStored) {
  using T = TypeParam;
  constexpr IntSize kSize{400, 120};
  // The stroke runs from x 200 to 319 and so crosses x 256, where the stored part of the backdrop
  // ends.
  const auto inStroke = [](int x, int y) { return y >= 50 && y < 70 && x >= 200 && x < 320; };
  const auto makeTarget = [&] {
    return MakeImage<T>(kSize, [&](int x, int y) {
      return ImagePixel{1, 2, 3, std::uint8_t(inStroke(x, y) ? 128 : 0)};
    });
  };
  // Starts without pixels. Allocating the 10 by 10 corner provides the whole tile around it, which
  // the loops then fill up to x 255; the backdrop has nothing stored from x 256 on.
  auto stored = std::make_unique<TiledImage<T>>(kSize, false);
  stored->AllocateRect({0, 0, 10, 10});
  for (int y = 0; y < 120; ++y) {
    for (int x = 0; x < 256; ++x) {
      stored->SetPixel(x, y, ConvertPixel<T>(ImagePixel{200, 200, 200, 255}));
    }
  }
  const ImageVariant backdrop(std::move(stored));
  for (const auto heal : {HealStrokeLuma, HealStrokeColor}) {
    ImageVariant target = makeTarget();
    const ImageVariant before = makeTarget();
    ImageVariant patch = MakeImage<T>(kSize, [](int, int) {
      return ImagePixel{100, 100, 100, 255};
    });
    heal(patch, backdrop, target, nullptr);
    const T inside = target.Get<T>()->GetPixel(220, 60);
    // The patch, at 100, is lifted to the backdrop's 200 and takes the place of the target's
    // colour. The target's alpha of 128 is kept but does not halve the effect: a half mix with the
    // old red of 3 would give only about 101.
    EXPECT_NEAR(inside.red * 255.0 / PixelTraits<T>::kFull, 200, 3);
    EXPECT_EQ(inside.alpha, before.Get<T>()->GetPixel(220, 60).alpha);
    // x 300 lies in the stroke but beyond the stored backdrop, and y 49 is the row just above the
    // stroke. Neither pixel may change.
    EXPECT_EQ(target.Get<T>()->GetPixel(300, 60), before.Get<T>()->GetPixel(300, 60));
    EXPECT_EQ(target.Get<T>()->GetPixel(220, 49), before.Get<T>()->GetPixel(220, 49));
  }
}

TYPED_TEST(HealingTest, NothingToHealIsNoFailure) {
  using T = TypeParam;
  constexpr IntSize kSize{30, 30};
  // Alpha is 0 everywhere, so no pixel is there to be healed. Blue follows x, which would give
  // away pixels that were moved sideways.
  const auto clear = [](int x, int) { return ImagePixel{std::uint8_t(x), 2, 3, 0}; };
  const ImageVariant before = MakeImage<T>(kSize, clear);
  const ImageVariant backdrop = MakeImage<T>(kSize, clear);
  const ImageVariant missing(std::make_unique<TiledImage<T>>(kSize, false));
  ImageVariant patch = MakeImage<T>(kSize, clear);
  ImageVariant target = MakeImage<T>(kSize, clear);
  for (const auto heal : {HealStrokeLuma, HealStrokeColor}) {
    EXPECT_NO_THROW(heal(patch, backdrop, target, nullptr));
    EXPECT_NO_THROW(heal(patch, missing, target, nullptr));
  }
  for (const auto heal : {HealImageAreaLuma, HealImageAreaColor}) {
    heal(patch, backdrop, {0, 0, 30, 30}, {0, 0, 30, 30}, nullptr);
    // The first rectangle begins at x 40, outside pictures that are 30 wide. In the next call one
    // height is negative, and the other rectangle's right edge, 2147483647 + 2147483647, doesn't
    // fit an int.
    heal(patch, backdrop, {40, 0, 30, 30}, {0, 0, 30, 30}, nullptr);
    heal(patch, backdrop, {0, 0, 0, -4}, {2147483647, 0, 2147483647, 30}, nullptr);
  }
  EXPECT_TRUE(AreEqual(*patch.Get<T>(), *before.Get<T>()));
  EXPECT_TRUE(AreEqual(*target.Get<T>(), *before.Get<T>()));
}

TEST(HealingMemoryTest, FailureAtAnyPointLeavesThePicturesAlone) {
  constexpr IntSize kSize{220, 210};
  const auto dark = [](int x, int y) {
    return ImagePixel{50, 60, 70, std::uint8_t(x > 20 && x < 200 && y > 20 && y < 190 ? 255 : 0)};
  };
  const ImageVariant backdrop = MakeImage<ImagePixel>(kSize, [](int, int) {
    return ImagePixel{150, 150, 150, 255};
  });
  const ImageVariant before = MakeImage<ImagePixel>(kSize, dark);
  ImageVariant patch = MakeImage<ImagePixel>(kSize, dark);
  ImageVariant target = MakeImage<ImagePixel>(kSize, dark);
  TiledImage<MattePixel> matte({60, 60}, true);
  for (auto it = matte.Begin(), end = matte.End(); it != end; ++it) *it = {77};

  // Repeats the work with 0, 1, 2 and more allocations allowed until it gets through, and returns
  // the number of failed attempts. Work that needs 3 allocations fails with 0, 1 and 2, which
  // makes 3. Each allocation thus fails once.
  const auto countFailures = [](auto work) {
    int failures = 0;
    while (true) {
      try {
        // Lives inside the try block, so normal memory is back before the handler runs.
        FailingMemory memory(failures);
        work();
        return failures;
      } catch (const std::bad_alloc&) {
        ++failures;
      }
    }
  };
  const auto isUntouched = [&] {
    // Only a corner and the middle of the matte are looked at. Feathering changes both, to a low
    // value at the corner and to 255 in the middle.
    return AreEqual(*patch.Get8(), *before.Get8()) && AreEqual(*target.Get8(), *before.Get8()) &&
           matte.GetPixel(0, 0).alpha == 77 && matte.GetPixel(30, 30).alpha == 77;
  };
  // The pictures are captured by reference, so the works see the new ones assigned at the end of
  // each round. The matte is not renewed, which is why the work that changes it has to come last.
  const std::function<void()> works[] = {
      [&] { HealStrokeColor(patch, backdrop, target, nullptr); },
      [&] { FeatherMatte(matte, matte.GetBounds(), 255, 10); },
  };
  for (const auto& work : works) {
    const int failures = countFailures([&] {
      // Looks at what the previous attempt left behind, before the next one starts. A failed
      // assertion leaves only this lambda, which then counts as success and ends the loop.
      ASSERT_TRUE(isUntouched());
      work();
    });
    EXPECT_GT(failures, 3);
    // Shows that the last attempt did its work and that the comparison can notice a change.
    EXPECT_FALSE(isUntouched()) << "succeeded at last";
    patch = MakeImage<ImagePixel>(kSize, dark);
    target = MakeImage<ImagePixel>(kSize, dark);
  }
}

TEST(FeatherTest, RectangleIsInsetAndSoftened) {
  const auto feather = [](IntSize size, std::uint8_t value, double radius) {
    auto matte = std::make_unique<TiledImage<MattePixel>>(size, true);
    // A value that none of the cases expects, so that pixels left unwritten stand out.
    for (auto it = matte->Begin(), end = matte->End(); it != end; ++it) *it = {99};
    FeatherMatte(*matte, matte->GetBounds(), value, radius);
    return matte;
  };
  const auto hard = feather({300, 20}, 200, 0);
  EXPECT_EQ(hard->GetPixel(0, 0).alpha, 200);
  EXPECT_EQ(hard->GetPixel(299, 19).alpha, 200);

  const auto soft = feather({300, 100}, 255, 10);
  // The rectangle is inset by the radius and then blurred. Its edge lies at x 10, where alpha is
  // about half of 255, and little of it reaches x 0.
  EXPECT_NEAR(soft->GetPixel(0, 50).alpha, 7, 1);
  EXPECT_GE(soft->GetPixel(150, 50).alpha, 254);
  EXPECT_NEAR(soft->GetPixel(10, 50).alpha, 134, 4);
  for (int x = 1; x < 150; ++x) {
    ASSERT_GE(soft->GetPixel(x, 50).alpha, soft->GetPixel(x - 1, 50).alpha);
    ASSERT_EQ(soft->GetPixel(x, 50), soft->GetPixel(299 - x, 50));
  }
  // An inset of 15 from both sides leaves 30 - 2 * 15 = 0 pixels, so nothing remains to be
  // blurred.
  const auto gone = feather({30, 30}, 255, 15);
  EXPECT_EQ(gone->GetPixel(15, 15).alpha, 0);
  // A negative radius and one that is not a number leave the full value in the middle, as a radius
  // of 0 does.
  EXPECT_EQ(feather({9, 9}, 50, -3)->GetPixel(4, 4).alpha, 50);
  EXPECT_EQ(feather({9, 9}, 50, std::nan(""))->GetPixel(4, 4).alpha, 50);
}

// What is the same all along a side is blurred only once.
TEST(FeatherTest, EqualsTheBlurOfTheRectangle) {
  for (const IntSize size : {IntSize{300, 70}, {41, 600}, {23, 9}}) {
    for (const double radius : {0.3, 2.0, 7.4, 10.0, 40.0}) {
      TiledImage<MattePixel> feathered(size, true);
      FeatherMatte(feathered, feathered.GetBounds(), 201, radius);
      TiledImage<MattePixel> blurred(size, true);
      SetAlphaInRect(blurred, blurred.GetBounds(), 0);
      // The inset drops the fraction while the blur keeps it: 7.4 insets by 7, and 0.3 by nothing.
      // With radius 40 and 70 rows the height becomes 70 - 80 = -10, an empty rectangle, and both
      // ways must still agree.
      const int inset = static_cast<int>(radius);
      SetAlphaInRect(blurred, {inset, inset, size.width - 2 * inset, size.height - 2 * inset}, 201);
      BlurMatte(blurred, radius);
      EXPECT_TRUE(AreEqual(feathered, blurred)) << size.width << ' ' << radius;
    }
  }
}

// A brick wall in perspective, lit from the left, with one round window.
class Wall {
 public:
  static constexpr IntSize kSize{900, 600};

  Wall() {
    // The corners go row by row: top left, top right, bottom left, bottom right. The left side is
    // 490 pixels high and the right one 240, which makes the perspective. The inverse is taken
    // from fromPlane and so has to come second.
    SquareToQuad(fromPlane, Quad{{{{60, 70}, {850, 190}, {60, 560}, {850, 430}}}});
    InvertMatrix(toPlane, fromPlane);
  }

  // Goes backwards from the picture to the unit square and draws whatever lies there; outside the
  // square it is sky or ground.
  ImagePixel GetPixel(int x, int y) const {
    Point<double> p{double(x), double(y)};
    Point<double> uv;
    TransformPoint(p, uv, toPlane);
    // Taken from picture coordinates, not from the wall's, so the grain is equally fine near and
    // far. It stays within 18 levels either way.
    const double grain = Noise(x * 0.9, y * 0.9) * 10 + Noise(x * 0.2, y * 0.2) * 8;
    if (uv.x < 0 || uv.y < 0 || uv.x > 1 || uv.y > 1) {
      const bool isSky = y < 300;
      return Shade(isSky ? 225 - y * 0.1 : 120, isSky ? 190 : 118, isSky ? 160 + y * 0.1 : 115, 1,
                   grain * 0.5);
    }
    // Without its noise the light is 0.90 at the window's centre, 0.24, and 0.59 half a wall
    // further right. This difference is what healing has to remove.
    const double light = 1.05 - 0.62 * uv.x + 0.1 * Noise(uv.x * 5, uv.y * 4);
    const double u = uv.x * 40;
    const double v = uv.y * 30;
    const double distance = std::hypot((uv.x - 0.24) * 1.6, uv.y - 0.5);
    // The pane must be tested before the frame, whose wider limit includes it. The factor 1.6
    // makes the window narrower in u than in v: it reaches from about 0.12 to 0.36.
    if (distance < 0.15) return Shade(150, 120, 70, light, grain);
    if (distance < 0.19) return Shade(205, 215, 220, light, grain);
    // Every second row of bricks is shifted by half a brick. The tone below depends only on whole
    // numbers of brick and row, so each brick has a single tone.
    const double shift = std::fmod(std::floor(v), 2) * 0.5;
    const bool isMortar = std::fmod(v, 1) < 0.14 || std::fmod(u + shift, 1) < 0.08;
    const double tone = 30 * Noise(std::floor(u + shift) * 7.3, std::floor(v) * 3.1);
    return isMortar ? Shade(165, 170, 175, light, grain)
                    : Shade(70 + tone * 0.4, 85 + tone * 0.6, 165 + tone, light, grain);
  }

  Matrix3 fromPlane;  // the unit square's
  Matrix3 toPlane;

 private:
  // Gives the same number from -1 to just below 1 for the same cell on every run. The arithmetic
  // is unsigned because it is meant to wrap, which would be undefined for int.
  static double Hash(int x, int y) {
    unsigned h = unsigned(x) * 374761393u + unsigned(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return ((h ^ (h >> 16)) & 0xffff) / 32768.0 - 1;
  }
  // Blends the hashes of the four surrounding whole positions, so the result changes without
  // jumps. Rounding down instead of towards zero keeps fx and fy from 0 to 1 for negative
  // coordinates too.
  static double Noise(double x, double y) {
    const int ix = int(std::floor(x));
    const int iy = int(std::floor(y));
    const double fx = x - ix;
    const double fy = y - iy;
    return std::lerp(std::lerp(Hash(ix, iy), Hash(ix + 1, iy), fx),
                     std::lerp(Hash(ix, iy + 1), Hash(ix + 1, iy + 1), fx), fy);
  }
  static ImagePixel Shade(double blue, double green, double red, double light, double grain) {
    const auto level = [&](double v) {
      // Clamped before the cast, as converting a double beyond the range of a byte is undefined.
      return static_cast<std::uint8_t>(std::clamp(v * light + grain, 0.0, 255.0));
    };
    return {level(blue), level(green), level(red), 255};
  }
};

// The image is stored in tiles, so its pixels are first gathered row by row without gaps, at 4
// bytes each.
void Save(const std::string& name, const TiledImage<ImagePixel>& image) {
  std::vector<ImagePixel> pixels;
  for (int y = 0; y < image.GetHeight(); ++y) {
    for (int x = 0; x < image.GetWidth(); ++x) pixels.push_back(image.GetPixel(x, y));
  }
  SavePicture(name, image.GetWidth(), image.GetHeight(), pixels.data(), image.GetWidth() * 4);
}

// The window is cloned along the wall into its shade.
TEST(HealingPictureTest, PatchOnAPlaneFitsIn) {
  const Wall wall;
  const ImageVariant photograph =
      MakeImage<ImagePixel>(Wall::kSize, [&](int x, int y) { return wall.GetPixel(x, y); });
  Save("healing-1-photograph", *photograph.Get8());

  // The patch covers a rectangle of the plane, which a feathered matte fills.
  const XYRect area{0.555, 0.2, 0.37, 0.6};
  constexpr double kMatte = 400;
  // The product works from right to left: from the picture to the plane, half a wall to the left,
  // and back into the picture. A pixel at u 0.74 thus shows what stands at 0.24, the window.
  Matrix3 toSource = wall.fromPlane;
  Matrix3 shift;
  Matrix3::MakeTranslation(shift, -0.5, 0);
  toSource.Multiply(shift).Multiply(wall.toPlane);
  Matrix3 toMatte;
  // Maps the area to the whole matte: u 0.555 goes to 0 and 0.555 + 0.37 = 0.925 goes to 400.
  Matrix3::MakeScale(toMatte, kMatte / area.width, kMatte / area.height);
  Matrix3::MakeTranslation(shift, -area.x, -area.y);
  toMatte.Multiply(shift).Multiply(wall.toPlane);
  TiledImage<MattePixel> matte({int(kMatte), int(kMatte)}, true);
  FeatherMatte(matte, matte.GetBounds(), 255, 12);

  const IntRect all = photograph.GetBounds();
  ImageVariant patch(std::make_unique<TiledImage<ImagePixel>>(Wall::kSize, false), nullptr);
  patch.AllocateRect(all);
  WarpImageArea(matte, patch, all, toMatte, 1);
  BlendWarpedImage(photograph, patch, all, toSource, 2, true, false, nullptr);

  // Lays the patch over a copy, so the photograph stays fit for healing and comparison. Pixels
  // where the patch has alpha 0 must equal the photograph's exactly.
  const auto lay = [&](const std::string& name) {
    auto result = ImageVariant::Clone(photograph, true);
    BlendImageArea(patch, *result, all, all, 0);
    Save(name, *result->Get8());
    for (int y = 0; y < all.height; ++y) {
      for (int x = 0; x < all.width; ++x) {
        if (patch.Get8()->GetPixel(x, y).alpha != 0) continue;
        EXPECT_EQ(result->Get8()->GetPixel(x, y), photograph.Get8()->GetPixel(x, y));
      }
    }
    return result;
  };
  lay("healing-2-pasted");
  // Changes the patch in place, so the merely pasted picture has to be laid before this.
  HealImageAreaColor(patch, photograph, all, all, nullptr);
  const auto healed = lay("healing-3-healed");

  // The wall between window and patch edge keeps the brightness that it had there.
  const auto getMean = [&](const ImageVariant& image, double u) {
    double sum = 0;
    int count = 0;
    for (double du = 0; du < 0.05; du += 0.001) {
      for (double v = 0.22; v < 0.78; v += 0.002) {
        Point<double> p{u + du, v};
        TransformPoint(p, p, wall.fromPlane);
        sum += PixelToYuv(image.Get8()->GetPixel(int(p.x), int(p.y))).y;
        ++count;
      }
    }
    return sum / count;
  };
  // The cloned window reaches from about 0.62 to 0.86 and the patch from 0.555 to 0.925. The
  // strips from 0.565 and from 0.87 lie between them, on plain wall. Merely pasted, the left one
  // would have light of about 1.01 instead of 0.70.
  EXPECT_NEAR(getMean(*healed, 0.565), getMean(photograph, 0.565), 8);
  EXPECT_NEAR(getMean(*healed, 0.87), getMean(photograph, 0.87), 8);
}

}  // namespace
}  // namespace Calvora

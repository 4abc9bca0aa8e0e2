/*
 * Pins the arithmetic of the area operations and the polygon fill at 8 and 16 bits per channel.
 * The blend tests fill small images, run an operation over a pair of rectangles and read single
 * pixels back. The fill tests start from a covered matte and describe what is left of one row as
 * text, so a shifted edge shows up as changed column numbers.
 */
#include <gtest/gtest.h>

#include "engine/image/AreaBlend.h"
#include "engine/image/PolygonFill.h"

namespace Calvora {
namespace {

template <class T>
ImageVariant MakeImage(IntSize size, T pixel) {
  auto image = std::make_unique<TiledImage<T>>(size, true);
  for (auto it = image->Begin(), end = image->End(); it != end; ++it) *it = pixel;
  return {std::move(image)};
}

using AreaOperation = decltype(&BlendImageArea);

struct PairCase {
  AreaOperation operation;
  ImagePixel source, destination, expected;
};

// Blending weights the colors by the source alpha alone: 200 * 128 / 255 gives 100 and 200 * 127 /
// 255 gives 99, whether the destination alpha is 255 or 0. Merging keeps the larger alpha and
// weights by what the source adds: (200 - 100) * 255 / (255 - 100) is 164, which leaves 91 for the
// other color. Equal alphas add nothing, so the destination stays.
TEST(AreaBlendTest, PixelsCombineByCoverage) {
  for (const PairCase& c : {
           PairCase{BlendImageArea, {200, 100, 0, 128}, {0, 0, 200, 255}, {100, 50, 99, 255}},
           {BlendImageArea, {200, 100, 0, 128}, {0, 0, 200, 0}, {100, 50, 99, 128}},
           {BlendImageArea, {1, 2, 3, 255}, {4, 5, 6, 7}, {1, 2, 3, 255}},
           {BlendImageArea, {1, 2, 3, 0}, {4, 5, 6, 7}, {4, 5, 6, 7}},
           {MergeImageArea, {255, 0, 10, 200}, {0, 255, 10, 100}, {164, 91, 10, 200}},
           {MergeImageArea, {1, 2, 3, 100}, {4, 5, 6, 100}, {4, 5, 6, 100}},
           {MergeImageArea, {1, 2, 3, 255}, {4, 5, 6, 100}, {1, 2, 3, 255}},
           {MergeImageArea, {255, 0, 0, 77}, {0, 255, 0, 0}, {77, 178, 0, 77}},
       }) {
    const ImageVariant source = MakeImage({3, 3}, c.source);
    ImageVariant destination = MakeImage({3, 3}, c.destination);
    // Source pixel (0, 0) meets destination pixel (1, 1), and the rectangles shrink to the 2 by 2
    // pixels that both images hold, so (0, 1) must stay as it was.
    c.operation(source, destination, {0, 0, 9, 9}, {1, 1, 9, 9}, 1);
    EXPECT_EQ(destination.Get8()->GetPixel(1, 1), c.destination) << "only mode 0 acts";
    c.operation(source, destination, {0, 0, 9, 9}, {1, 1, 9, 9}, 0);
    EXPECT_EQ(destination.Get8()->GetPixel(1, 1), c.expected);
    EXPECT_EQ(destination.Get8()->GetPixel(0, 1), c.destination);
  }
  const ImageVariant other = MakeImage({3, 3}, ImagePixel16{1, 1, 1, 32768});
  ImageVariant image = MakeImage({3, 3}, ImagePixel{4, 5, 6, 7});
  BlendImageArea(other, image, {0, 0, 3, 3}, {0, 0, 3, 3}, 0);
  EXPECT_EQ(image.Get8()->GetPixel(1, 1), (ImagePixel{4, 5, 6, 7})) << "depths do not mix";
}

// Full scale is 32768 here, so an alpha of 16384 is exactly half.
TEST(AreaBlendTest, SixteenBitsUseTheirOwnScale) {
  const ImageVariant source = MakeImage({1, 1}, ImagePixel16{32768, 0, 0, 16384});
  ImageVariant blended = MakeImage({1, 1}, ImagePixel16{0, 32768, 0, 32768});
  BlendImageArea(source, blended, {0, 0, 1, 1}, {0, 0, 1, 1}, 0);
  EXPECT_EQ(blended.Get16()->GetPixel(0, 0), (ImagePixel16{16384, 16384, 0, 32768}));
  ImageVariant merged = MakeImage({1, 1}, ImagePixel16{0, 32768, 0, 0});
  MergeImageArea(source, merged, {0, 0, 1, 1}, {0, 0, 1, 1}, 0);
  EXPECT_EQ(merged.Get16()->GetPixel(0, 0), (ImagePixel16{16384, 16384, 0, 16384}));
}

TEST(AreaBlendTest, MaskMeetsTheImageInRegister) {
  ImageVariant image = MakeImage({8, 1}, ImagePixel{1, 2, 3, 85});
  TiledImage<MattePixel> matte({20, 1}, true);
  matte.SetPixel(10, 0, {147});
  matte.SetPixel(11, 0, {255});
  matte.SetPixel(12, 0, {0});
  // Image column 0 meets matte column 10, and only 3 of the 13 columns fall on the image, so
  // column 3 keeps its 85. In column 0, 85 * 147 / 255 is exactly 49 while 48 is expected, so the
  // rounding is pinned too.
  MaskImageAlpha(image, matte, {-10, 0, 13, 1}, {0, 0, 13, 1});
  EXPECT_EQ(image.Get8()->GetPixel(0, 0), (ImagePixel{1, 2, 3, 48}));
  EXPECT_EQ(image.Get8()->GetPixel(1, 0).alpha, 85);
  EXPECT_EQ(image.Get8()->GetPixel(2, 0).alpha, 0);
  EXPECT_EQ(image.Get8()->GetPixel(3, 0).alpha, 85);
}

// An equal alpha is enough to clear a pixel; one step more, 101 against 100, keeps it whole.
TEST(AreaBlendTest, CoveredAlphaIsCleared) {
  const ImageVariant covering = MakeImage({2, 1}, ImagePixel{0, 0, 0, 100});
  ImageVariant image = MakeImage({2, 1}, ImagePixel{1, 2, 3, 100});
  image.Get8()->SetPixel(1, 0, {1, 2, 3, 101});
  ClearCoveredAlpha(image, covering, {0, 0, 2, 1}, {0, 0, 2, 1});
  EXPECT_EQ(image.Get8()->GetPixel(0, 0), (ImagePixel{1, 2, 3, 0}));
  EXPECT_EQ(image.Get8()->GetPixel(1, 0), (ImagePixel{1, 2, 3, 101}));
}

TEST(AreaBlendTest, RecolorKeepsCoverage) {
  ImageVariant image = MakeImage({2, 1}, ImagePixel16{0, 0, 0, 7000});
  image.Get16()->SetPixel(1, 0, {5, 5, 5, 0});
  // The 8-bit color is scaled to the image's depth, 10 * 32768 / 255 = 1285, and its own alpha of
  // 99 is ignored.
  RecolorImageArea({10, 20, 30, 99}, image, {-5, -5, 100, 100});
  EXPECT_EQ(image.Get16()->GetPixel(0, 0), (ImagePixel16{1285, 2570, 3855, 7000}));
  EXPECT_EQ(image.Get16()->GetPixel(1, 0), (ImagePixel16{5, 5, 5, 0}));
}

// The columns of a row that keep their coverage, as "first-last" spans.
std::string GetKept(const TiledImage<MattePixel>& matte, int y) {
  std::string spans;
  for (int x = 0; x < matte.GetWidth(); ++x) {
    const bool before = matte.GetPixel(x - 1, y).alpha;
    const bool here = matte.GetPixel(x, y).alpha;
    if (here && !before) spans += std::to_string(x) + "-";
    if (!here && before) spans += std::to_string(x - 1) + " ";
  }
  return spans;
}

// The kept columns run from one left of the rounded-down left edge to the rounded-down right edge:
// 10.3 to 20.7 keeps 9 to 20. In row 16 the fork's inner edges lie at 7.5 and 22.5, which gives
// 4-7 and 21-25.
TEST(PolygonFillTest, ClearsOutsideOfThePolygonAndInsideOfTheRectangle) {
  const Polygon square{{10, 10}, {20, 10}, {20, 20}, {10, 20}};
  const Polygon farRight{{500, 0}, {600, 0}, {600, 40}, {500, 40}};
  const Polygon farLeft{{-1e12, -5}, {-1e10, -5}, {-1e10, 60}, {-1e12, 60}};
  const Polygon fork{{5, 1}, {25, 1}, {25, 30}, {20, 2}, {10, 2}, {5, 30}};
  struct Case {
    IntRect rect;
    Polygon polygon;
    int row;
    std::string kept;
  };
  for (const Case& c : {
           Case{{0, 0, 30, 30}, square, 9, "30-39 "},
           {{0, 0, 30, 30}, square, 10, "9-20 30-39 "},
           {{0, 0, 30, 30}, square, 20, "9-20 30-39 "},
           {{0, 0, 30, 30}, square, 21, "30-39 "},
           {{0, 0, 30, 10}, square, 9, "30-39 "},
           {{5, 0, 10, 30}, farRight, 12, "0-4 15-39 "},
           {{5, 0, 10, 30}, farLeft, 12, "0-4 15-39 "},
           {{12, 0, 4, 30}, square, 15, "0-39 "},
           {{0, 0, 1000, 30}, {{10.3, 5.5}, {20.7, 5.5}, {20.7, 25}, {10.3, 25}}, 6, "9-20 "},
           {{0, 0, 40, 40}, {}, 6, ""},
           {{-2147483647, 0, 2147483647, 30}, square, 15, "0-39 "},
           {{0, 0, 40, 30}, fork, 16, "4-7 21-25 "},
       }) {
    TiledImage<MattePixel> matte({40, 40}, true);
    for (auto it = matte.Begin(), end = matte.End(); it != end; ++it) *it = {200};
    // A column of nothing closes the last span.
    FillPolygon(matte, c.rect, c.polygon);
    std::string kept = GetKept(matte, c.row);
    if (!kept.empty() && kept.back() == '-') kept += "39 ";
    EXPECT_EQ(kept, c.kept) << c.row;
  }
  ImageVariant image = MakeImage({4, 4}, ImagePixel{12, 34, 56, 200});
  FillPolygon(image, {0, 0, 4, 2}, Polygon{});
  EXPECT_EQ(image.Get8()->GetPixel(1, 1), (ImagePixel{12, 34, 56, 0}));
  EXPECT_EQ(image.Get8()->GetPixel(1, 2), (ImagePixel{12, 34, 56, 200}));
}

}  // namespace
}  // namespace Calvora

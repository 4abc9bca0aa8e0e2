/*
 * Checks how pixels are copied between images, tiles and mattes: which channels each mode writes,
 * how values change between 8 and 16 bits, and how a pair of rectangles is clipped without losing
 * its alignment. The mode tests go through one helper that copies a uniform row, while the larger
 * copy gives each position its own color, so that a misplaced pixel cannot pass for the right one.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/image/AlphaFill.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/ClipRectPair.h"

namespace Calvora {
namespace {

template <class T>
ImageVariant Make(IntSize size, const T& pixel) {
  auto image = std::make_unique<TiledImage<T>>(size, true);
  for (auto at = image->Begin(), end = image->End(); at != end; ++at) *at = pixel;
  return {std::move(image)};
}

// Copies one pixel onto another, and returns what comes out.
template <class From, class To>
To Compose(int mode, const From& source, const To& old) {
  const ImageVariant from = Make(IntSize{20, 1}, source);
  ImageVariant to = Make(IntSize{20, 1}, old);
  CopyImageArea(from, to, {0, 0, 20, 1}, {0, 0, 20, 1}, static_cast<CompositeMode>(mode));
  // The row must come out uniform, so a result that depends on the column is caught as well.
  // ASSERT_EQ cannot be used here, because it returns without a value.
  for (int x = 1; x < 20; ++x) {
    EXPECT_EQ(to.Get<To>()->GetPixel(x, 0), to.Get<To>()->GetPixel(0, 0));
  }
  return to.Get<To>()->GetPixel(7, 0);
}

TEST(AreaCopyTest, ModesAtEqualDepth) {
  constexpr ImagePixel kSource{10, 20, 30, 1};
  constexpr ImagePixel kClear{10, 20, 30, 0};
  constexpr ImagePixel kOld{1, 2, 3, 99};
  // Mode 1 takes the color and keeps the old alpha, and mode 2 does the reverse. Mode 3 takes the
  // color at full alpha. Modes 4 and 5 skip source pixels of alpha 0; otherwise 4 writes full
  // alpha and 5 the source's own. Values outside 0 to 5 must change nothing.
  const struct {
    int mode;
    ImagePixel source, result;
  } kCases[] = {{0, kSource, kSource},
                {0, kClear, kClear},
                {1, kSource, {10, 20, 30, 99}},
                {2, kSource, {1, 2, 3, 1}},
                {2, kClear, {1, 2, 3, 0}},
                {3, kClear, {10, 20, 30, 255}},
                {4, kSource, {10, 20, 30, 255}},
                {4, kClear, kOld},
                {5, kSource, kSource},
                {5, kClear, kOld},
                {6, kSource, kOld},
                {-1, kSource, kOld}};
  for (const auto& [mode, source, result] : kCases) {
    EXPECT_EQ(Compose(mode, source, kOld), result) << mode;
  }
}

TEST(AreaCopyTest, ModesBetweenDepths) {
  using Deep = ImagePixel16;
  EXPECT_EQ(Compose(0, ImagePixel{255, 128, 1, 0}, Deep{}), (Deep{32768, 16448, 128, 0}));
  // Both directions round down, so a round trip can lose a step: 128 becomes 16448, and 16448 *
  // 255 / 32768 is just under 128 and returns as 127.
  EXPECT_EQ(Compose(0, Deep{32768, 16448, 128, 0}, ImagePixel{}), (ImagePixel{255, 127, 0, 0}));
  // Whether a pixel is skipped depends on its alpha before conversion: 100 is not 0, so the pixel
  // is written, although 100 becomes 0 at 8 bits.
  EXPECT_EQ(Compose(5, Deep{0, 0, 0, 100}, ImagePixel{1, 2, 3, 4}), (ImagePixel{0, 0, 0, 0}));
  EXPECT_EQ(Compose(4, ImagePixel{0, 0, 0, 1}, Deep{1, 2, 3, 4}), (Deep{0, 0, 0, 32768}));
  EXPECT_EQ(Compose(1, ImagePixel{10, 20, 30, 0}, Deep{0, 0, 0, 5000}),
            (Deep{1285, 2570, 3855, 5000}));
  EXPECT_EQ(Compose(2, ImagePixel{10, 20, 30, 128}, Deep{1, 2, 3, 5000}), (Deep{1, 2, 3, 16448}));
  // The counter is wider than the channel, since an 8-bit one would wrap from 255 to 0 and never
  // end the loop.
  for (unsigned c = 0; c < 256; ++c) {
    const auto value = static_cast<std::uint8_t>(c);
    ASSERT_EQ((ConvertChannel<ImagePixel16, ImagePixel>(value)), c * 32768 / 255);
  }
  for (unsigned c = 0; c <= 32768; ++c) {
    const auto value = static_cast<std::uint16_t>(c);
    ASSERT_EQ((ConvertChannel<ImagePixel, ImagePixel16>(value)), c * 255 / 32768);
  }
}

TEST(AreaCopyTest, RectanglesStayInStepAcrossBlocks) {
  auto source = std::make_unique<TiledImage<ImagePixel>>(IntSize{700, 600}, true);
  for (int y = 0; y < 600; ++y) {
    for (int x = 0; x < 700; ++x) {
      // The low bytes of x and y repeat after 256, so the third channel holds their upper bits, x
      // in the low nibble and y in the high one. A copy that is off by 256 pixels is therefore
      // noticed.
      source->SetPixel(x, y,
                       {std::uint8_t(x), std::uint8_t(y), std::uint8_t(x >> 8 | y >> 8 << 4), 1});
    }
  }
  const ImageVariant from(std::move(source), nullptr);
  auto target = std::make_unique<TiledImage<ImagePixel>>(IntSize{650, 550}, false);
  // Columns from 512 on get no memory. The copy must leave them so, and they go on reading as the
  // fill pixel, white with alpha 0.
  target->AllocateRect({0, 0, 512, 550});
  ImageVariant to(std::move(target), nullptr);
  // Hangs over the source's left edge and the destination's bottom.
  CopyImageArea(from, to, {-10, 20, 690, 580}, {30, 40, 690, 580}, CompositeMode::Copy);
  for (int y = 0; y < 550; ++y) {
    for (int x = 0; x < 650; ++x) {
      // Losing the source's 10 missing columns moves the left edge from 30 to 40, while the top
      // stays at 40. The offset between the images remains 40 across and 20 down.
      const ImagePixel expected = x >= 512           ? ImagePixel{255, 255, 255, 0}
                                  : x < 40 || y < 40 ? ImagePixel{}
                                                     : from.Get8()->GetPixel(x - 40, y - 20);
      ASSERT_EQ(to.Get8()->GetPixel(x, y), expected) << x << ", " << y;
    }
  }
}

TEST(AreaCopyTest, CellsWithoutBlockReadAsFillPixel) {
  const TiledImage<ImagePixel> bare({300, 4}, false);
  Image<ImagePixel> tile({300, 4}, true);
  // The fill pixel has alpha 0, so this mode leaves the zeros of the tile, whereas the plain copy
  // below writes the white.
  CopyImageToTile(bare, tile, {0, 0, 300, 4}, {0, 0, 300, 4}, CompositeMode::Stamp);
  EXPECT_EQ(tile.Row(3)[299], (ImagePixel{0, 0, 0, 0}));
  CopyImageToTile(bare, tile, {0, 0, 300, 4}, {0, 0, 300, 4}, CompositeMode::Copy);
  for (int x = 0; x < 300; ++x) ASSERT_EQ(tile.Row(3)[x], (ImagePixel{255, 255, 255, 0}));
}

TEST(AreaCopyTest, Mattes) {
  constexpr int kResults[][3] = {
      // mode, result for 0 and for 60 over 9
      {0, 0, 60}, {1, 9, 9}, {2, 0, 60}, {3, 255, 255}, {4, 9, 255}, {5, 9, 60}};
  for (const auto& [mode, forZero, forSixty] : kResults) {
    TiledImage<MattePixel> source({2, 1}, true);
    TiledImage<MattePixel> target({2, 1}, true);
    source.SetPixel(0, 0, {0});
    source.SetPixel(1, 0, {60});
    target.SetPixel(0, 0, {9});
    target.SetPixel(1, 0, {9});
    CopyMatteArea(source, target, {0, 0, 2, 1}, {0, 0, 2, 1}, static_cast<CompositeMode>(mode));
    EXPECT_EQ(target.GetPixel(0, 0).alpha, forZero) << mode;
    EXPECT_EQ(target.GetPixel(1, 0).alpha, forSixty) << mode;
  }
}

TEST(ClipRectPairTest, KeepsPixelsTogether) {
  constexpr int kMax = std::numeric_limits<int>::max();
  constexpr int kMin = std::numeric_limits<int>::min();
  // What is cut from one rectangle must be cut from the other. In the first case b loses 5 columns
  // on the left, so a starts at 5; 2 columns remain, and the 6 columns of boundsA leave 1. Without
  // any overlap both become empty, also where x plus width exceeds the range of int.
  const struct {
    IntRect boundsA, boundsB, a, b, resultA, resultB;
  } kCases[] = {
      {{0, 0, 6, 1}, {0, 0, 5, 1}, {0, 0, 7, 1}, {-5, 0, 7, 1}, {5, 0, 1, 1}, {0, 0, 1, 1}},
      {{0, 0, 99, 99}, {0, 0, 99, 99}, {10, 10, 9, 9}, {-3, 5, 9, 9}, {13, 10, 6, 9}, {0, 5, 6, 9}},
      {{0, 0, 99, 99}, {0, 0, 99, 99}, {99, 0, 5, 5}, {0, 0, 5, 5}, {}, {}},
      {{0, 0, 99, 99}, {0, 0, 99, 99}, {0, 0, -5, 5}, {0, 0, 5, 5}, {}, {}},
      {{0, 0, 99, 99}, {0, 0, 99, 99}, {kMin, 0, kMax, 5}, {kMax, 0, kMax, 5}, {}, {}},
      {{0, 0, 99, 99},
       {0, 0, 99, 99},
       {0, 0, kMax, kMax},
       {98, 97, kMax, kMax},
       {0, 0, 1, 2},
       {98, 97, 1, 2}}};
  // The bindings are copies, because a and b are clipped in place and the table is constant.
  for (auto [boundsA, boundsB, a, b, resultA, resultB] : kCases) {
    ClipRectPair(boundsA, boundsB, a, b);
    EXPECT_EQ(a, resultA);
    EXPECT_EQ(b, resultB);
  }
}

TEST(AlphaFillTest, SetsOnlyAlphaInsideTheRectangle) {
  ImageTileVariant none;
  SetTileAlpha(none, 5);
  auto deep = ImageTileVariant::Create(ImageKind::Depth16, {3, 2});
  for (auto at = deep.Get16()->Begin(), end = deep.Get16()->End(); at != end; ++at)
    *at = {1, 2, 3, 4};
  // Only row 0 is touched, as the rectangle covers rows -5 to 0. The alpha is given on the 8-bit
  // scale, so 128 is stored as 16448.
  SetAlphaInRect(*deep.Get16(), {2, -5, 50, 6}, 128);
  EXPECT_EQ(deep.Get16()->Row(0)[2], (ImagePixel16{1, 2, 3, 16448}));
  EXPECT_EQ(deep.Get16()->Row(0)[1], (ImagePixel16{1, 2, 3, 4}));
  EXPECT_EQ(deep.Get16()->Row(1)[2], (ImagePixel16{1, 2, 3, 4}));
  SetTileAlpha(deep, 255);
  EXPECT_EQ(deep.Get16()->Row(1)[2], (ImagePixel16{1, 2, 3, 32768}));
}

}  // namespace
}  // namespace Calvora

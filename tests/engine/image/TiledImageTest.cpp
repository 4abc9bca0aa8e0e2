/*
 * Checks pictures stored in blocks of 256 by 256 pixels, some of which may be missing, along with
 * their iterators, their samplers and the wrapper that holds one of two depths. Many tests paint a
 * value derived from the position, so a pixel taken from the wrong block or row shows at once. A
 * missing block reads as a fixed fill value and drops what is written to it, and the tests use
 * this to tell an absent block from a cleared one. Sizes and rectangles are laid across the block
 * borders, where the arithmetic can go wrong.
 */
#include <gtest/gtest.h>

#include <limits>

#include "engine/image/ImageVariant.h"
#include "engine/image/TiledImage.h"
#include "tests/engine/image/FailingMemory.h"

namespace Calvora {
namespace {

constexpr int kMax = std::numeric_limits<int>::max();
constexpr int kMin = std::numeric_limits<int>::min();
// Read wherever there is no block or no picture. A newly allocated block holds 0 in all four
// channels instead, so the two cases can be told apart.
constexpr ImagePixel kFill8{255, 255, 255, 0};

// The first two values wrap at 256, so the third holds the block column times 16 plus the block
// row. Pixel (300, 10) gives 44, 10, 16, 200, while (44, 10) gives 44, 10, 0, 200.
ImagePixel Pattern(int x, int y) {
  return {std::uint8_t(x), std::uint8_t(y), std::uint8_t(x / 256 * 16 + y / 256), 200};
}

std::unique_ptr<TiledImage<ImagePixel>> MakePattern(IntSize size) {
  // The blocks have to exist from the start, since SetPixel has no effect without them.
  auto image = std::make_unique<TiledImage<ImagePixel>>(size, true);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) image->SetPixel(x, y, Pattern(x, y));
  }
  return image;
}

int CountTiles(const TiledImage<ImagePixel>& image) {
  int count = 0;
  for (int row = 0; row < image.GetRows(); ++row) {
    for (int column = 0; column < image.GetColumns(); ++column) {
      // GetTile returns null for a block that is not allocated, so the comparison adds 0 or 1.
      count += image.GetTile(row, column) != nullptr;
    }
  }
  return count;
}

TEST(TiledImageTest, GridFollowsTheSize) {
  TiledImage<ImagePixel> image({600, 300}, true);
  // 300 / 256 rounds up to 2 rows and 600 / 256 to 3 columns. The last block is cut to the rest:
  // 600 - 512 = 88 wide and 300 - 256 = 44 high.
  EXPECT_EQ(image.GetRows(), 2);
  EXPECT_EQ(image.GetColumns(), 3);
  EXPECT_EQ(image.GetTile(1, 2)->GetSize(), (IntSize{88, 44}));
  EXPECT_EQ(image.GetTile(2, 0), nullptr);
  EXPECT_EQ(TiledImage<MattePixel>({257, 256}, true).GetTile(0, 1)->GetWidth(), 1);

  TiledImage<ImagePixel> empty({0, 40}, true);
  empty.AllocateRect({0, 0, 10, 10});
  // A picture without width has no blocks, even after AllocateRect. Both results then have a
  // negative width and height instead of being the zero rectangle, so a caller must take such a
  // rectangle as empty.
  EXPECT_EQ(empty.GetAllocatedBounds(), (IntRect{999999, 999999, -999999, -999999}));
  EXPECT_EQ(empty.CopyTilesTo(image), (IntRect{2559744, 2559744, -2559488, -2559488}));
}

TEST(TiledImageTest, ImpossibleSizesAreRefused) {
  EXPECT_THROW(TiledImage<ImagePixel>({-1, 5}, false), bad_alloc_image);
  EXPECT_THROW(TiledImage<ImagePixel>({kMax, kMax}, false), bad_alloc_image);
  EXPECT_THROW(Image<ImagePixel16>({kMax, kMax}, false), bad_alloc_image);
  // 65536 * 65537 pixels of 4 bytes are 17180131328 bytes. Cut to 32 bits, that would be only
  // 262144.
  EXPECT_THROW(Image<ImagePixel>({65536, 65537}, false), bad_alloc_image)
      << "more than 32 bits of bytes must not wrap to a small buffer";
  EXPECT_THROW(Image<ImagePixel>({5, -1}, false), bad_alloc_image);
  EXPECT_STREQ(bad_alloc_image().what(), "bad allocation");
}

TEST(TiledImageTest, AllocateRectClearsOnlyWhatIsNew) {
  TiledImage<ImagePixel> image({600, 300}, false);
  EXPECT_EQ(image.GetPixel(3, 3), kFill8);
  image.SetPixel(3, 3, {1, 2, 3, 4});
  EXPECT_EQ(image.GetPixel(3, 3), kFill8) << "there is no block to write to";

  // Clipped to the picture, this covers 0 to 9 in both directions, so one block is made.
  image.AllocateRect({-10, -10, 20, 20});
  EXPECT_EQ(CountTiles(image), 1);
  EXPECT_EQ(image.GetPixel(3, 3), (ImagePixel{0, 0, 0, 0}));
  image.SetPixel(3, 3, {1, 2, 3, 4});
  // Three rectangles that must add nothing: the first ends at kMin + kMax = -1, left of the
  // picture, the right edge of the second does not fit an int, and the third has a negative width.
  image.AllocateRect({kMin, kMin, kMax, kMax});
  image.AllocateRect({kMax, 0, kMax, 10});
  image.AllocateRect({5, 5, -3, 10});
  EXPECT_EQ(CountTiles(image), 1);
  // Starts before the picture and ends far behind it, so all 2 * 3 blocks exist afterwards. The
  // block that was there keeps its pixels.
  image.AllocateRect({-5, -5, kMax, kMax});
  EXPECT_EQ(CountTiles(image), 6);
  EXPECT_EQ(image.GetPixel(3, 3), (ImagePixel{1, 2, 3, 4}));
  EXPECT_EQ(image.GetPixel(-1, 0), kFill8);
  EXPECT_EQ(image.GetPixel(0, 300), kFill8);
}

TEST(TiledImageTest, CopyAreaKeepsTheFirstCopyOfEachCell) {
  const auto source = MakePattern({600, 300});
  const auto other = std::make_unique<TiledImage<ImagePixel>>(IntSize{600, 300}, false);
  TiledImage<ImagePixel> saved({600, 300}, false);
  // Whole blocks are copied: the single pixel (300, 10) brings along everything from (256, 0) to
  // (511, 255). The last argument also sets the alpha of the copied block to 0 in the source, and
  // the neighboring block keeps its own.
  saved.CopyArea(*source, {300, 10, 1, 1}, true);
  EXPECT_EQ(saved.GetAllocatedBounds(), (IntRect{256, 0, 256, 256}));
  for (const auto [x, y] : {IntPoint{256, 0}, {511, 255}}) {
    ImagePixel expected = Pattern(x, y);
    EXPECT_EQ(saved.GetPixel(x, y), expected);
    expected.alpha = 0;
    EXPECT_EQ(source->GetPixel(x, y), expected);
  }
  EXPECT_EQ(source->GetPixel(255, 0), Pattern(255, 0));

  // This source has no blocks. Column 1 is saved already and stays as it is, while column 2 is new
  // and becomes a block of the fill value. The bounds grow to 600 - 256 = 344 in width.
  saved.CopyArea(*other, {300, 10, 300, 1}, true);
  EXPECT_EQ(saved.GetPixel(300, 10), Pattern(300, 10));
  EXPECT_EQ(saved.GetPixel(599, 10), kFill8);
  EXPECT_EQ(saved.GetAllocatedBounds(), (IntRect{256, 0, 344, 256}));

  TiledImage<ImagePixel> tiles({600, 300}, false);
  // The second picture only tells which blocks to take, and the pixels come from the first. At
  // (599, 200) the result therefore has the pattern, although that block of saved holds the fill.
  tiles.CopyTiles(*source, saved);
  EXPECT_EQ(tiles.GetAllocatedBounds(), saved.GetAllocatedBounds());
  EXPECT_EQ(tiles.GetPixel(599, 200), Pattern(599, 200));

  TiledImage<ImagePixel> restored({600, 300}, true);
  // The returned rectangle counts whole blocks, 2 * 256 = 512, and so reaches past the right edge
  // of the picture, unlike the 344 of GetAllocatedBounds.
  EXPECT_EQ(saved.CopyTilesTo(restored), (IntRect{256, 0, 512, 256}));
  EXPECT_EQ(restored.GetPixel(511, 255), Pattern(511, 255));
}

// An edit that runs out of memory must lose neither the picture nor what undo has saved.
TEST(TiledImageTest, FailureLeavesPicturesAsTheyWere) {
  const auto source = MakePattern({600, 300});
  const auto mask = MakePattern({600, 300});
  TiledImage<ImagePixel> image({600, 300}, false);
  image.CopyArea(*source, {0, 0, 1, 1}, false);
  const IntRect all{0, 0, 600, 300};
  // Different limits let the failure strike at different points of each operation.
  for (int successes = 0; successes < 10; ++successes) {
    const auto expectFailure = [&](auto operation) {
      EXPECT_THROW(
          {
            const FailingMemory memory(successes);
            operation();
          },
          bad_alloc_image);
      EXPECT_EQ(CountTiles(image), 1);
    };
    expectFailure([&] { image.AllocateRect(all); });
    expectFailure([&] { image.CopyTiles(*source, *mask); });
    expectFailure([&] { image.CopyArea(*source, all, true); });
    expectFailure([&] { TiledImage<ImagePixel> copy(*source, true); });
  }
  EXPECT_EQ(image.GetPixel(9, 9), Pattern(9, 9));
  EXPECT_EQ(source->GetPixel(300, 9), Pattern(300, 9)) << "alpha goes only once it is saved";
  image.CopyArea(*source, all, true);
  EXPECT_EQ(CountTiles(image), 6);
}

TEST(TiledImageTest, TilesUnderARectangle) {
  TiledImage<ImagePixel> image({600, 300}, true);
  // Covers columns 250 to 259 and, once clipped to the picture, rows 250 to 299. It is split at
  // 256 into widths 6 and 4 and heights 6 and 44, numbered row by row.
  const IntRect rect{250, 250, 10, 1000};
  const IntRect expected[][2] = {{{250, 250, 6, 6}, {250, 250, 6, 6}},
                                 {{0, 250, 4, 6}, {256, 250, 4, 6}},
                                 {{250, 0, 6, 44}, {250, 256, 6, 44}},
                                 {{0, 0, 4, 44}, {256, 256, 4, 44}}};
  IntRect inTile;
  IntRect inImage;
  for (int n = 0; n < 4; ++n) {
    EXPECT_EQ(image.GetTileInRect(rect, n, inTile, inImage), image.GetTile(n / 2, n % 2));
    EXPECT_EQ(inTile, expected[n][0]);
    EXPECT_EQ(inImage, expected[n][1]);
  }
  EXPECT_EQ(image.GetTileInRect(rect, 4, inTile, inImage), nullptr);
  EXPECT_EQ(image.GetTileInRect({700, 0, 5, 5}, 0, inTile, inImage), nullptr);
  // A call that returns null leaves both output rectangles as they were.
  EXPECT_EQ(inImage, expected[3][1]);
}

TEST(TiledImageTest, UniteAlpha) {
  // The united alpha is a + b - a * b / 255. For 128 and 128 this is 256 - 64.25 = 191.75, and 191
  // is expected.
  constexpr int kCases[][3] = {{128, 0, 128}, {0, 200, 200}, {255, 7, 255}, {128, 128, 191}};
  for (const auto& [a, b, united] : kCases) {
    TiledImage<ImagePixel> stroke({300, 10}, false);
    TiledImage<ImagePixel> target({300, 10}, true);
    // Makes the whole right block, so row 9 can be set although the rectangle has only row 0. The
    // left block stays missing, and there the target must not change.
    stroke.AllocateRect({299, 0, 1, 1});
    stroke.SetPixel(299, 9, {1, 1, 1, std::uint8_t(a)});
    target.SetPixel(299, 9, {5, 6, 7, std::uint8_t(b)});
    target.SetPixel(0, 0, {5, 6, 7, 8});
    stroke.UniteAlpha(target);
    EXPECT_EQ(target.GetPixel(299, 9), (ImagePixel{5, 6, 7, std::uint8_t(united)}));
    EXPECT_EQ(target.GetPixel(0, 0), (ImagePixel{5, 6, 7, 8}));
  }
  TiledImage<ImagePixel16> deep({1, 1}, true);
  TiledImage<ImagePixel16> target({1, 1}, true);
  // Full alpha is 32768 at this depth, and uniting it with 5 must not exceed it.
  deep.SetPixel(0, 0, {0, 0, 0, 32768});
  target.SetPixel(0, 0, {0, 0, 0, 5});
  deep.UniteAlpha(target);
  EXPECT_EQ(target.GetPixel(0, 0).alpha, 32768);
}

TEST(ImageIteratorTest, WalksRowsAcrossBlocks) {
  const auto image = MakePattern({600, 300});
  // Crosses the block borders in both directions. The walk goes along full rows of the rectangle,
  // not block by block: step 20 is pixel (250, 255).
  const IntRect rect{250, 254, 20, 4};
  int count = 0;
  for (auto pixel = image->Begin(rect), end = image->End(rect); pixel != end; ++pixel, ++count) {
    ASSERT_EQ(*pixel, Pattern(250 + count % 20, 254 + count / 20));
  }
  EXPECT_EQ(count, 80);
  EXPECT_TRUE(image->Begin({600, 0, 5, 5}) == image->End({600, 0, 5, 5}));

  TiledImage<MattePixel> empty({300, 2}, false);
  count = 0;
  for (auto pixel = empty.Begin(), end = empty.End(); pixel != end; ++pixel, ++count) {
    ASSERT_EQ(pixel->alpha, 0);
    // Without a block the write is lost, and it must not show up in what later positions read
    // either.
    pixel->alpha = 9;
    ASSERT_EQ(pixel->alpha, 0);
  }
  EXPECT_EQ(count, 600);
}

TEST(ImageSamplerTest, Bilinear) {
  TiledImage<MattePixel> matte({2, 2}, true);
  matte.SetPixel(0, 0, {0});
  matte.SetPixel(1, 0, {100});
  matte.SetPixel(0, 1, {200});
  matte.SetPixel(1, 1, {255});
  const double nan = std::numeric_limits<double>::quiet_NaN();
  const struct {
    double x, y;
    // The center is (0 + 100 + 200 + 255) / 4 = 138.75, expected as 138. Past the last pixel
    // center the border pixel is repeated, so (1.5, 0) gives 100 and not 50. A position of -0.001
    // still counts as inside, but -0.01 does not.
    int value;
  } kCases[] = {{0.5, 0.5, 138}, {1.5, 0, 100}, {-0.001, 1, 200}, {-0.01, 1, 0}, {1, 1.999, 255},
                {2, 1, 0},       {1e300, 1, 0}, {1, -1e300, 0},   {nan, 1, 0},   {1, 1, 255}};
  for (const auto& [x, y, value] : kCases) {
    EXPECT_EQ(matte.SampleBilinear(x, y).alpha, value) << x << ", " << y;
  }

  TiledImage<ImagePixel16> white({300, 300}, true);
  for (auto pixel = white.Begin(), end = white.End(); pixel != end; ++pixel) {
    *pixel = {32768, 32768, 32768, 32768};
  }
  // Mixes pixels of four blocks. The weights have to add up to exactly one, or full intensity
  // would not come back as 32768.
  EXPECT_EQ(white.SampleBilinear(255.3, 255.7), (ImagePixel16{32768, 32768, 32768, 32768}));
}

TEST(ImageSamplerTest, Bicubic) {
  const auto image = MakePattern({4, 4});
  EXPECT_EQ(image->SampleBicubic(1, 1), Pattern(1, 1));
  // The four columns needed here would be 1 to 4, but the last one is 3, so the result is the
  // bilinear one.
  EXPECT_EQ(image->SampleBicubic(2.5, 1), image->SampleBilinear(2.5, 1));
  EXPECT_EQ(image->SampleBicubic(std::numeric_limits<double>::infinity(), 1), kFill8);

  // A bright line overshoots its surroundings, which are clamped.
  TiledImage<ImagePixel> line({6, 4}, true);
  // Six columns leave room for the four that each sample below needs: 1 to 4 for 2.5, and 2 to 5
  // for 3.5.
  for (auto pixel = line.Begin(), end = line.End(); pixel != end; ++pixel) *pixel = {};
  for (int y = 0; y < 4; ++y) line.SetPixel(2, y, {255, 255, 255, 255});
  EXPECT_EQ(line.SampleBicubic(2.5, 1).red, 143);  // 255 * 9 / 16
  EXPECT_EQ(line.SampleBicubic(3.5, 1).red, 0);    // 255 * -1 / 16
}

TEST(ImageVariantTest, KeepsItsDepth) {
  const ImageVariant empty;
  ImageVariant deep(nullptr, std::make_unique<TiledImage<ImagePixel16>>(IntSize{300, 20}, false));
  EXPECT_EQ(empty.GetKind(), ImageKind::Empty);
  EXPECT_EQ(ImageVariant::CreateLike(empty, {5, 5}, true)->GetKind(), ImageKind::Empty);
  EXPECT_EQ(ImageVariant::CreateLike(deep, {5, 5}, true)->GetSize(), (IntSize{5, 5}));

  deep.AllocateRect({0, 0, 1, 1});
  const auto bare = ImageVariant::Clone(deep, false);
  EXPECT_EQ(bare->Get16()->GetTile(0, 0), nullptr);
  // A full copy also allocates the block that the original lacks and fills it. The fill is 255 at
  // this depth too, not 32768.
  const auto copy = ImageVariant::Clone(deep, true);
  EXPECT_EQ(copy->GetKind(), ImageKind::Depth16);
  EXPECT_EQ(copy->Get16()->GetPixel(0, 0), (ImagePixel16{0, 0, 0, 0}));
  ASSERT_NE(copy->Get16()->GetTile(0, 1), nullptr);
  EXPECT_EQ(copy->Get16()->GetPixel(299, 0), (ImagePixel16{255, 255, 255, 0}));

  EXPECT_EQ(empty.CopyTilesTo(deep), IntRect{});
  EXPECT_EQ(ImageTileVariant::Create(ImageKind::Empty, {5, 5}).GetSize(), IntSize{});
}

}  // namespace
}  // namespace Calvora

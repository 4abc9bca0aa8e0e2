/*
 * Holds pixels kept in tiles to the behaviour of the same pixels in one block of memory. The
 * parameterized tests start from equal noise in a plain pixmap and two tiled ones, make the same
 * change to the plain and the tiled side, and compare both through ReadPixels. Two more tests
 * shrink the budget of the shared CVirtualHeap, so that tiles have to leave memory; they call
 * CService::DestroyAll after their pixmaps are gone. The last one checks clipping on small plain
 * pixmaps.
 */
#include <gtest/gtest.h>

#include <optional>
#include <vector>

#include "framework/draw/CPixTileIterator.h"
#include "framework/draw/CPixWindow.h"
#include "framework/draw/CVirtualPixmap.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CVirtualHeap.h"
#include "tests/framework/draw/Pixmaps.h"
#include "tests/framework/foundation/TestFolder.h"

namespace Vantor {
namespace {

// 100 by 60 pixels, the size of the tiled pixmaps below. The corner is not at zero, so coordinates
// mistaken for offsets show up.
constexpr CRect kBounds{-7, 11, 93, 71};

// The same picture in one block and in tiles of two sizes.
class TiledPixels : public testing::TestWithParam<int> {
 protected:
  TiledPixels() {
    plain_.SetOrigin(kBounds.GetTopLeft());
    for (CVirtualPixmap* tiled : {&tiled_, &other_}) {
      tiled->SetOrigin(kBounds.GetTopLeft());
      CopyPixels(*tiled, plain_, kBounds, kBounds);
    }
  }
  ~TiledPixels() override { CService::DestroyAll(); }

  // Declared first, because the pixmaps below are initialized from it in the order of declaration.
  int depthIndex_ = GetParam();
  CMemoryPixmap plain_ = MakeNoise(1 << depthIndex_, kBounds, 4);
  CVirtualPixmap tiled_{static_cast<std::uint8_t>(depthIndex_), 100, 60, 4, 0, true, false};
  CVirtualPixmap other_{static_cast<std::uint8_t>(depthIndex_), 100, 60, 4, 3, false, true};
};

TEST_P(TiledPixels, AreTheSameAsPlainOnes) {
  ASSERT_TRUE(ReadPixels(tiled_) == ReadPixels(plain_));
  const std::uint32_t values[] = {0x04030201, 0x14131211};
  struct Case {
    CRect to, from;
    int toPlane, fromPlane, planes;
  };
  // The second case moves planes 1 and 2 to planes 2 and 3. In the third, source columns 70 to 92
  // would land on -30 to -8, left of the first column at -7, so nothing is copied. The last one
  // lies wholly outside the source.
  const Case cases[] = {
      {{0, 20, 60, 60}, {20, 25, 80, 65}, 0, 0, -1},
      {{-7, 11, 93, 71}, {-7, 11, 93, 71}, 2, 1, 2},
      {{-30, 0, 20, 50}, {70, 40, 120, 90}, 0, 0, -1},  // each leaves its pixmap on another side
      {{50, 30, 51, 31}, {92, 70, 93, 71}, 3, 0, 1},
      {{0, 0, 9, 9}, {200, 200, 209, 209}, 0, 0, -1},
  };
  // Copied before the first change, so it stays equal to other_, which is not written here. The
  // changes to plain_ and tiled_ add up from case to case.
  const CMemoryPixmap source = plain_;
  const auto change = [&](CPixmap& pixmap, const CPixmap& from, const Case& c) {
    CopyPixels(pixmap, from, c.to, c.from, c.toPlane, c.planes, c.fromPlane, c.planes);
    // This rectangle starts above the top edge at 11, and the inverted one ends below the bottom
    // edge at 71: both have to be clipped.
    FillPixels(pixmap, {40, 0, 50, 40}, values, 1, 2);
    InvertPixels(pixmap, {10, 30, 77, 99}, 2, -1);
  };
  for (const Case& c : cases) {
    change(plain_, source, c);
    change(tiled_, other_, c);
    EXPECT_TRUE(ReadPixels(tiled_) == ReadPixels(plain_)) << "from " << c.from.left;
  }
}

TEST_P(TiledPixels, AreSeenThroughWindows) {
  const CRect rect{-10, 5, 30, 40};
  const CRect inside = rect.Intersect(kBounds);
  for (const EOutside outside : {EOutside::kZero, EOutside::kNearest}) {
    CPixWindow window(tiled_, rect, {1, 2}, outside);
    const CPixelAccess& access = window.GetAccess();
    ASSERT_EQ(access.GetBounds(), rect);
    const int bytes = access.GetBytesPerPixel();
    CPixelAccess expected;
    plain_.GetPixelAccess(expected, kBounds, 1, 2);
    for (int plane = 0; plane < 2; ++plane) {
      for (int y = rect.top; y < rect.bottom; ++y) {
        for (int x = rect.left; x < rect.right; ++x) {
          // The window sticks out at the left and the top, so lower limits are enough: (-10, 5)
          // shows the pixel at (-7, 11).
          const CPoint nearest{std::max(x, inside.left), std::max(y, inside.top)};
          std::string pixel(expected.GetRow<char>(plane, nearest.y - kBounds.top) +
                                (nearest.x - kBounds.left) * bytes,
                            bytes);
          if (outside == EOutside::kZero && !inside.Contains({x, y})) pixel.assign(bytes, '\0');
          ASSERT_EQ(std::string(access.GetRow<char>(plane, y - rect.top) + (x - rect.left) * bytes,
                                bytes),
                    pixel)
              << x << ", " << y;
        }
      }
    }
  }
}

TEST_P(TiledPixels, AreWrittenThroughWindows) {
  const std::string before = ReadPixels(tiled_);
  // In one tile, across tiles, and partly outside.
  for (const CRect& rect : {CRect{-6, 12, -2, 16}, CRect{0, 20, 50, 50}, CRect{80, 60, 99, 99}}) {
    CPixWindow window(tiled_, rect, {3, 1}, EOutside::kZero);
    const CPixelAccess& access = window.GetAccess();
    for (int y = 0; y < access.height; ++y) {
      std::memset(access.GetRow<char>(0, y), 77, access.width * access.GetBytesPerPixel());
    }
    window.MarkWritten();
    // Marked pixels have to reach the tiles either way, by closing the window or by moving it
    // elsewhere.
    if (rect.left == 0) {
      window.Close();
    } else {
      window.SetRect({0, 20, 3, 23});
    }
    // The byte 77 four times over is what memset left in a pixel of 8, 16 or 32 bits.
    const std::uint32_t value = 77 * 0x01010101;
    FillPixels(plain_, rect, &value, 3, 1);
  }
  EXPECT_FALSE(ReadPixels(tiled_) == before);
  EXPECT_TRUE(ReadPixels(tiled_) == ReadPixels(plain_));
}

TEST_P(TiledPixels, HaveANewSizeOrStayAsTheyWere) {
  for (CVirtualPixmap* tiled : {&tiled_, &other_}) {
    {
      // In a block of its own, so that the limit is gone before the sizes below are set.
      const FileSizeLimit fullDisk(1000);
      EXPECT_THROW(tiled->Resize(3000, 2000), CSystemError);
    }
    ASSERT_EQ(tiled->GetBounds(), kBounds);
    EXPECT_TRUE(ReadPixels(*tiled) == ReadPixels(plain_));
    for (const CPoint size : {CPoint{250, 130}, CPoint{30, 200}}) {
      tiled->Resize(size.x, size.y);
      const CRect bounds = tiled->GetBounds();
      EXPECT_EQ(bounds.GetTopLeft(), kBounds.GetTopLeft());
      const CMemoryPixmap noise = MakeNoise(1 << depthIndex_, bounds, 4);
      CopyPixels(*tiled, noise, bounds, bounds);
      EXPECT_TRUE(ReadPixels(*tiled) == ReadPixels(noise)) << size.x;
    }
  }
}

INSTANTIATE_TEST_SUITE_P(Depths, TiledPixels, testing::Values(3, 4, 5));

// Pixels that were written and not marked are lost with their memory: they tell whose was taken.
TEST(CPixTileIterator, KeepsTouchedTilesInMemory) {
  CVirtualHeap& heap = *CServiceT<CVirtualHeap>::Get(true);
  {
    constexpr std::uint8_t k64K = 8;
    CVirtualPixmap pixmap(3, 768, 256, 2, k64K, false, true);  // three tiles in each plane
    pixmap.Erase();
    // Room for four of the six tiles, at 256 by 256 bytes each.
    heap.SetBudget(4 * 65536);
    CPixTileIterator tiles(pixmap, pixmap.GetBounds());
    for (const int column : {0, 1}) {
      tiles.SeekTile(column, 0);
      for (const int plane : {0, 1}) *tiles.SetAccess().GetRow<std::uint8_t>(plane, 0) = 7;
    }
    // Column 0 becomes the one used last. The two tiles that column 2 needs are then taken from
    // column 1, whose sevens are lost and read as zero.
    tiles.SeekTile(0, 0, false);
    tiles.SeekTile(0, 0, true);
    tiles.SeekTile(2, 0);
    tiles.Release();
    EXPECT_EQ(ReadPixels(pixmap, {0, 0, 1, 1}), "\7\7");
    EXPECT_EQ(ReadPixels(pixmap, {256, 0, 257, 1}), std::string(2, '\0'));
  }
  CService::DestroyAll();
}

// On a full disk: closing the window says so, and just letting it go ends nobody's program.
TEST(CPixWindow, TellsWhoClosesItOfAFailure) {
  CVirtualHeap& heap = *CServiceT<CVirtualHeap>::Get(true);
  {
    constexpr std::uint8_t k64K = 8;
    CVirtualPixmap pixmap(3, 1024, 256, 1, k64K, false, true);  // four tiles
    pixmap.Erase();
    heap.SetBudget(2 * 65536);
    for (const bool closes : {true, false}) {
      std::optional<FileSizeLimit> fullDisk;  // outlives the window
      CPixWindow window(pixmap, {200, 0, 300, 10}, {}, EOutside::kZero);
      window.MarkWritten();
      const std::uint8_t value = 1;
      FillPixels(pixmap, {512, 0, 1024, 256}, &value);  // takes all memory that there is
      // From here on, writing the window back needs its two tiles in memory again, and the filled
      // ones would have to go to the disk first. The limit starts after the fill, which may need
      // the disk itself.
      fullDisk.emplace(1000);
      if (closes) {
        EXPECT_THROW(window.Close(), CSystemError);
      }
    }
  }
  CService::DestroyAll();
}

// Two rectangles cut off on opposite sides keep their pixels in line.
TEST(CopyPixels, ClipsBothTogether) {
  CMemoryPixmap source(8, 4, 1, 1, 1);
  CMemoryPixmap destination(8, 4, 1, 1, 1);
  std::memcpy(source.GetBaseAddress(), "abcd", 4);
  std::memcpy(destination.GetBaseAddress(), "....", 4);
  // Destination x is source x - 1. Columns 1 to 3 land on 0 to 2; column 4 is not in the source,
  // so the last dot stays.
  CopyPixels(destination, source, {-1, 0, 4, 1}, {0, 0, 5, 1});
  EXPECT_EQ(ReadPixels(destination), "bcd.");
  // Sizes differ: the one source pixel is copied once and not stretched.
  CopyPixels(destination, source, {0, 0, 4, 1}, {3, 0, 4, 1});
  EXPECT_EQ(ReadPixels(destination), "dcd.");
  CMemoryPixmap deeper(16, 4, 1, 1, 1);
  deeper.Erase();
  // Between different depths nothing is copied.
  CopyPixels(deeper, source, {0, 0, 4, 1}, {0, 0, 4, 1});
  EXPECT_EQ(ReadPixels(deeper), std::string(8, '\0'));
}

}  // namespace
}  // namespace Vantor

/*
 * Checks how pixmaps lay out rows, planes and tiles, how they hand out access to a part of
 * themselves, and what they keep when they grow, fail to grow or lose their port. Most
 * expectations are byte counts or addresses worked out from width, depth and alignment. The
 * failing cases need allocations that return null, which the sanitizer option at the top allows.
 */
#include <gtest/gtest.h>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CImagePort.h"
#include "framework/draw/CVirtualPixmap.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CService.h"
#include "tests/framework/draw/Pixmaps.h"

// Lets allocations fail the way they do without the sanitizer.
extern "C" __attribute__((visibility("default"))) const char* __asan_default_options() {
  // The sanitizer's runtime asks for this at startup. By default it ends the process on an
  // oversized request, and the tests that expect CSystemError would never get there.
  return "allocator_may_return_null=1";
}

namespace Vantor {
namespace {

TEST(CPixmap, LaysOutItsRows) {
  EXPECT_EQ(CMemoryPixmap(8, 3, 5, 1, 4).GetRowBytes(), 4);
  // The distance between planes is 0 while there is just one; with two it is 4 * 5 = 20.
  EXPECT_EQ(CMemoryPixmap(8, 3, 5, 1, 4).GetPlaneBytes(), 0);
  EXPECT_EQ(CMemoryPixmap(8, 3, 5, 2, 4).GetPlaneBytes(), 20);
  // 33 bits need 5 bytes, which alignment to 2 makes 6.
  EXPECT_EQ(CMemoryPixmap(1, 33, 1, 1, 2).GetRowBytes(), 6);

  const CVirtualPixmap tiled(5, 300, 100, 4, CVirtualPixmap::kSquareTiles | 2, true, false);
  EXPECT_EQ(tiled.GetTileWidth(), 256);
  EXPECT_EQ(tiled.GetTileHeight(), 256);
  // Here the planes of one place lie next to each other: column 1 of row 0 starts at 1 * 4, and
  // plane 2 makes 6. In the small pixmap below, whole planes of 19 by 13 tiles follow one another
  // instead.
  EXPECT_EQ(tiled.GetTileIndex(1, 0, 2), 6u);
  CVirtualPixmap small(4, 300, 100, 4, 0, false, false);
  EXPECT_EQ(small.GetTileWidth(), 16);
  EXPECT_EQ(small.GetTileHeight(), 8);
  EXPECT_EQ(small.GetTileIndex(1, 2, 3), 3u * 19 * 13 + 2 * 19 + 1);
  small.SetOrigin(-5, 7);
  // Tile edges count from the origin: 2 * 16 - 5 = 27, and 3 * 8 + 7 = 31.
  EXPECT_EQ(small.GetTileLeft(2), 27);
  EXPECT_EQ(small.GetTileTop(3), 31);
  CService::DestroyAll();
}

TEST(CPixmap, GivesAccessToARectangle) {
  const CMemoryPixmap pixmap(CRect{100, 200, 110, 210}, 16, 4, 4);
  CPixelAccess access;
  // A width and height of 0 reach to the far edges, and a plane count of -1 takes the planes from
  // the first one on.
  pixmap.GetPixelAccess(access, 2, 3, 0, 0, 1, -1);
  EXPECT_EQ(access.GetBounds(), (CRect{102, 203, 110, 210}));
  ASSERT_EQ(access.GetPlaneCount(), 3);
  for (int i = 0; i < 3; ++i) {
    // Ten 16-bit samples make a row of 20 bytes and a plane of 200; the 4 is two samples to the
    // right.
    EXPECT_EQ(access.GetPlane(i), pixmap.GetBaseAddress() + (i + 1) * 200 + 3 * 20 + 4);
  }
  // Plane 9 is limited to the last one, 3, and the rectangle to the pixmap's bounds.
  pixmap.GetPixelAccess(access, CRect{90, 205, 105, 300}, 9, 1);  // the last plane
  EXPECT_EQ(access.GetBounds(), (CRect{100, 205, 105, 210}));
  EXPECT_EQ(access.GetFirstPlane(), 3);
  // Touches the pixmap at its corner alone; right and bottom are exclusive, so nothing is shared.
  pixmap.GetPixelAccess(access, CRect{0, 0, 100, 200});
  EXPECT_EQ(access.GetPlaneCount(), 0);
  EXPECT_TRUE(access.GetBounds().IsEmpty());
}

// Sizes whose bytes do not fit in 32 or 64 bits must not end in a small block.
TEST(CPixmap, FailsToGrowBeyondMemory) {
  constexpr std::int32_t kHuge = 0x7FFFFFF0;
  CMemoryPixmap pixmap = MakeNoise(32, {0, 0, 5, 4}, 3);
  const std::string before = ReadPixels(pixmap);
  EXPECT_THROW(pixmap.Resize(kHuge, 2), CSystemError);
  EXPECT_THROW(pixmap.Resize(kHuge / 4, kHuge), CSystemError);
  // A failed Resize must leave size and pixels as they were.
  EXPECT_EQ(ReadPixels(pixmap), before);
  EXPECT_THROW(CMemoryPixmap(8, kHuge, kHuge, 16, 1), CSystemError);
  EXPECT_THROW(CVirtualPixmap(3, kHuge, kHuge, 1, 0, false, false), CSystemError);
  // A negative width counts as 0, while the height is kept.
  pixmap.Resize(-1, 7);
  EXPECT_EQ(pixmap.GetSize(), (CPoint{0, 7}));
  CService::DestroyAll();
}

TEST(CMemoryPixmap, GrowsInChunks) {
  CMemoryPixmap pixmap(8, 10, 10, 1, 1, 64);
  // 100 bytes round up to two chunks of 64. The new bounds need 3 * 40 = 120 and stay in the same
  // block; 13 * 10 = 130 takes a third chunk.
  EXPECT_EQ(pixmap.GetReserved(), 128u);
  const std::uint8_t* address = pixmap.GetBaseAddress();
  pixmap.SetBounds({10, 20, 13, 60});
  EXPECT_EQ(pixmap.GetSize(), (CPoint{3, 40}));
  EXPECT_EQ(pixmap.GetOrigin(), (CPoint{10, 20}));
  EXPECT_EQ(pixmap.GetBaseAddress(), address);
  pixmap.Resize(13, 10);
  EXPECT_EQ(pixmap.GetReserved(), 192u);
  pixmap.Empty();
  EXPECT_EQ(pixmap.GetReserved(), 0u);
  EXPECT_EQ(pixmap.GetBounds(), CRect{});
}

TEST(CDisplayPixmap, HasPixelsWhileItHasAPort) {
  CImagePort port(EPalette::kNone, 32);
  CImagePort other(EPalette::kNone, 32);
  CDisplayPixmap pixmap(32, 3, 0);
  pixmap.Resize(5, 4);
  EXPECT_EQ(pixmap.GetBaseAddress(), nullptr);
  pixmap.Erase();  // which finds nothing to do

  pixmap.SetPort(&port);
  EXPECT_EQ(port.GetBounds(), (CRect{0, 0, 5, 4}));
  pixmap.Erase();
  EXPECT_EQ(ReadPixels(pixmap), std::string(80, '\0'));
  // A pixmap has one port at a time, so taking another releases the first.
  pixmap.SetPort(&other);
  EXPECT_EQ(port.GetPixmap(), nullptr);
  EXPECT_EQ(other.GetPixmap(), &pixmap);

  const std::uint8_t* pixels = pixmap.GetBaseAddress();
  // The new pixels must be obtained before the old ones are given up, or this failure would lose
  // them.
  EXPECT_THROW(other.ChangePixmap({0, 0, 0x1FFFFFFF, 0x7FFFFFF}), CSystemError);
  EXPECT_EQ(pixmap.GetSize(), (CPoint{5, 4}));
  EXPECT_EQ(pixmap.GetBaseAddress(), pixels);
  pixmap.SetPort(nullptr);
  EXPECT_EQ(pixmap.GetBaseAddress(), nullptr);
}

}  // namespace
}  // namespace Vantor

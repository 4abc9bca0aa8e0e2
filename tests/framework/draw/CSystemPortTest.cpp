// Where the port puts its pixels, and what it leaves behind. For its looks see PortSheetTest.cpp.
#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <string>
#include <vector>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Numeric.h"
#include "platform/Drawing.h"
#include "tests/framework/draw/DrawnImage.h"

using namespace Vantor;

namespace {

constexpr std::uint32_t kRed = 0xFF0000;

// Takes the services down after each test, once the images in its body are gone, so that nothing
// they hold carries over to the next.
class CSystemPortTest : public testing::Test {
 protected:
  ~CSystemPortTest() override { CService::DestroyAll(); }
};

// Asks the device context itself, so the test sees what GDI will use and not what the port
// remembers.
CPoint BrushOrigin(const CSystemPort& port) {
  POINT origin{};
  GetBrushOrgEx(port.GetDC(), &origin);
  return {origin.x, origin.y};
}

TEST_F(CSystemPortTest, OriginMovesDrawingClipAndPatterns) {
  DrawnImage image(8, 2);
  image.SetOrigin({13, 5});
  // With the origin at (13, 5), the zero point lies 13 to the left of and 5 above the first pixel.
  // Patterns repeat every 8 pixels, so that is 3 in both directions.
  EXPECT_EQ(BrushOrigin(image), (CPoint{3, 3}));
  // 16 is a multiple of 8, so the pattern does not shift.
  image.SetPatternOrigin(16, 16);
  EXPECT_EQ(BrushOrigin(image), (CPoint{3, 3}));
  image.SetClip(CRect{14, 5, 19, 6});
  EXPECT_EQ(image.GetClip().GetBounds(), (CRect{14, 5, 19, 6}));
  // Local 14 to 19 are the pixels 1 to 6 of the first row, as the origin is subtracted; the clip
  // cuts off the rest.
  image.FillRect({0, 0, 100, 100}, CBrush());
  EXPECT_EQ(image.Shape(), ".#####..\n........\n");

  // Removes the clip without telling the port, which must then report its full bounds.
  SelectClipRgn(image.GetDC(), nullptr);
  EXPECT_EQ(image.GetClip().GetBounds(), image.GetBounds());
  image.SetOriginAndClip({2, 0}, CRect{2, 1, 3, 2});
  // Uses the brush given two fills earlier, which is still current.
  image.FillRect({0, 0, 100, 100});
  EXPECT_EQ(image.Shape(), ".#####..\n#.......\n");
}

TEST_F(CSystemPortTest, ThinLinesCoverBothEnds) {
  // The slopes are flat, steep and diagonal, and the signs turn each into every quadrant.
  for (const CPoint& d : {CPoint{3, 0}, CPoint{0, 3}, CPoint{3, 3}, CPoint{3, 1}, CPoint{1, 3}}) {
    for (const CPoint& sign : {CPoint{1, 1}, CPoint{-1, 1}, CPoint{1, -1}, CPoint{-1, -1}}) {
      DrawnImage image(9, 9);
      const CPoint end{4 + d.x * sign.x, 4 + d.y * sign.y};
      image.MoveTo(4, 4);
      image.LineTo(end);
      EXPECT_EQ(image.At(4, 4), 0u);
      EXPECT_EQ(image.At(end.x, end.y), 0u) << end.x << ", " << end.y;
      const std::string shape = image.Shape();
      // The longer axis runs 3 steps, so 4 pixels with both ends. GDI's own LineTo leaves out the
      // last pixel, which the port has to make up for.
      EXPECT_EQ(std::count(shape.begin(), shape.end(), '#'), 4) << shape;
    }
  }
}

TEST_F(CSystemPortTest, LinesMayRunToTheEndsOfNumbers) {
  constexpr std::int32_t kFar = std::numeric_limits<std::int32_t>::max();
  DrawnImage image(5, 3);
  // The length, 2^32 - 1, does not fit in 32 bits. The start is written as -kFar - 1 because the
  // least number has no positive counterpart to negate.
  image.DrawLine(-kFar - 1, 1, kFar, 1, CPen());
  EXPECT_EQ(image.Shape(), ".....\n#####\n.....\n");
  // Runs upwards, so the start is the far end below the image.
  image.DrawLine(2, kFar, 2, -kFar - 1, CPen());
  EXPECT_EQ(image.Shape(), "..#..\n#####\n..#..\n");
}

TEST_F(CSystemPortTest, LineToItsStartIsADot) {
  DrawnImage image(5, 3);
  image.DrawLine(2, 1, 2, 1, CPen(3));
  EXPECT_EQ(image.Shape(), ".###.\n.###.\n.###.\n");
  // Inverting makes the count of strokes visible: a dot painted twice would come back black, one
  // painted once turns white.
  image.DrawLine(2, 1, 2, 1, CPen(3, 3, 2));  // inverts what was there
  EXPECT_EQ(image.Shape(), ".....\n.....\n.....\n");
}

TEST_F(CSystemPortTest, EveryFillKeepsInsideItsRectangle) {
  const CRect rect{1, 1, 8, 6};
  const CBrush red{CColor(kRed)};
  const CPen thin, thick(2);
  // Collects whatever is no longer white, so equality with the rectangle means that the shape
  // reaches all four edges and crosses none.
  const auto boundsOf = [](const DrawnImage& image) {
    CRect bounds;
    for (int y = 0; y < 8; ++y) {
      for (int x = 0; x < 10; ++x) {
        if (image.At(x, y) != 0xFFFFFF) bounds = bounds.Union({x, y, x + 1, y + 1});
      }
    }
    return bounds;
  };
  // Forms 0 to 2 fill with no frame, a thin one and a thick one; 3 and 4 draw just the frame, thin
  // and thick; 5 has the erase brush alone.
  for (int form = 0; form < 6; ++form) {
    const CBrush* fill = form < 3 ? &red : nullptr;
    const CBrush* erase = form == 5 ? &red : nullptr;
    const CPen* frame = form == 1 || form == 3 ? &thin : form == 2 || form == 4 ? &thick : nullptr;
    for (int shape = 0; shape < 4; ++shape) {
      DrawnImage image(10, 8);
      if (shape == 0) image.DrawRect(rect, fill, frame, erase);
      if (shape == 1) image.DrawOval(rect, fill, frame, erase);
      if (shape == 2) image.DrawRoundRect(rect, 4, -1, fill, frame, erase);
      if (shape == 3) image.DrawRegion(rect, fill, frame, erase);
      EXPECT_EQ(boundsOf(image), rect) << "shape " << shape << ", form " << form << '\n'
                                       << image.Shape(0xFFFFFF);
      // Filled shapes have no holes, frames do.
      EXPECT_EQ(image.At(4, 3), fill || erase ? kRed : 0xFFFFFFu) << shape << form;
    }
  }
  DrawnImage image(10, 8);
  // With neither fill, frame nor erase brush, nothing may be touched.
  image.DrawRect(rect, nullptr, nullptr, nullptr);
  EXPECT_TRUE(boundsOf(image).IsEmpty());
}

TEST_F(CSystemPortTest, InvertingTwiceRestores) {
  DrawnImage image(6, 1, 0x123456);
  const CRect rect{1, 0, 5, 1};
  image.InvertRect(rect);
  EXPECT_EQ(image.At(1, 0), 0xEDCBA9u);
  // Undoes the inversion by the other method, so both must cover the same pixels.
  image.InvertRegion(rect);
  EXPECT_EQ(image.Shape(0x123456), "######\n");
}

TEST_F(CSystemPortTest, BitmapsLieAroundTheirAnchor) {
  // Zero bits are black in a bitmap of one bit per pixel.
  const std::vector<std::uint8_t> black(8);
  const CBitmap bitmap(CreateBitmap(4, 2, 1, 1, black.data()));
  DrawnImage image(8, 4);
  // The anchor (5, 3) lies half across and at the bottom of the 4 by 2 bitmap, so its left is 5 -
  // 2 = 3 and its top 3 - 2 = 1.
  image.DrawBitmap(bitmap, CPoint{5, 3}, 0.5, 1, Floor);
  EXPECT_EQ(image.Shape(0), "........\n...####.\n...####.\n........\n");
}

TEST_F(CSystemPortTest, GivenResourcesStayCurrent) {
  DrawnImage image(3, 1);
  image.FillRect({0, 0, 1, 1}, CBrush(CColor(kRed)));
  // The brush given just before was a temporary, yet it must still be usable here without being
  // passed again.
  image.FillRect({2, 0, 3, 1});
  EXPECT_EQ(image.Shape(kRed), "#.#\n");
  image.EraseRect({0, 0, 1, 1}, CBrush(CColor(0x00FF00)));
  // The erase brush is kept apart in the same way, so this pixel turns green and not red.
  image.EraseRect({1, 0, 2, 1});
  EXPECT_EQ(image.Shape(0x00FF00), "##.\n");
}

TEST_F(CSystemPortTest, EdgesDrawnLastOwnTheCorners) {
  const CBrush left(CColor(1)), top(CColor(2)), right(CColor(3)), bottom(CColor(4));
  const auto corners = [&](bool topLeftLast) {
    DrawnImage image(3, 3);
    // With false, the results fit the order top, left, bottom, right; with true, bottom, right,
    // top, left. Each corner shows the later of its two edges: at the top right that is right (3)
    // in the first case and top (2) in the second.
    image.FillEdges({0, 0, 3, 3}, {1, 1, 1, 1}, &left, &top, &right, &bottom, topLeftLast);
    EXPECT_EQ(image.At(1, 1), 0xFFFFFFu);
    return std::vector{image.At(0, 0), image.At(2, 0), image.At(0, 2), image.At(2, 2)};
  };
  EXPECT_EQ(corners(false), (std::vector{1u, 3u, 4u, 3u}));
  EXPECT_EQ(corners(true), (std::vector{1u, 2u, 1u, 3u}));
}

TEST_F(CSystemPortTest, DrawStateComesBack) {
  DrawnImage image(4, 4);
  // The brush carries a drawing mode besides its colour; the context shows it as R2_XORPEN, so
  // both have to be saved and restored.
  const HDC context = image.SetBrush(CBrush(CColor(kRed), 6));
  CDrawState state;
  image.SaveDrawState(state);
  image.ResetDrawState();
  // A reset context holds a stock brush, so it no longer refers to the port's own.
  EXPECT_EQ(GetCurrentObject(context, OBJ_BRUSH), GetStockObject(NULL_BRUSH));
  EXPECT_EQ(GetROP2(context), R2_COPYPEN);
  image.RestoreDrawState(state);
  // Compares the context with the port, which must agree again after the restore.
  EXPECT_EQ(GetCurrentObject(context, OBJ_BRUSH), image.GetBrush().GetHandle());
  EXPECT_EQ(GetROP2(context), R2_XORPEN);
}

TEST_F(CSystemPortTest, ScrollingTellsWhatIsBare) {
  DrawnImage image(6, 1);
  image.SetOrigin({10, 0});
  image.FillRect({11, 0, 12, 1}, CBrush());
  CRegion update;
  // The black pixel moves from local 11 to 13, which is pixel 3. The two columns nothing moved
  // into, 10 and 11, come back in the update region, in local coordinates too.
  image.ScrollRect({10, 0, 14, 1}, 2, 0, update);
  EXPECT_EQ(image.At(3, 0), 0u);
  EXPECT_EQ(update.GetBounds(), (CRect{10, 0, 12, 1}));
}

TEST_F(CSystemPortTest, CopiesThroughABuffer) {
  DrawnImage source(4, 1);
  source.FillRect({1, 0, 2, 1}, CBrush());
  DrawnImage image(8, 1);
  // Twice as wide, so source pixel 1 fills pixels 2 and 3.
  image.CopyBitsBuffered(source, {0, 0, 4, 1}, {0, 0, 8, 1});
  EXPECT_EQ(image.Shape(), "..##....\n");
}

// ---- Text ----

TEST_F(CSystemPortTest, TrimsToTheLongestTextThatFits) {
  DrawnImage image(10, 10);
  const CFont font("Tahoma", 12, kFontPlain);
  const CString whole("abcdefgh");
  const auto trim = [&](std::int32_t width, std::int32_t code) {
    CString text = whole;
    image.TrimText(text, font, width, code);
    return std::string(text.GetUTF8());
  };
  const auto widthOf = [&](const char* text) { return image.GetTextWidth(text, font); };
  // The second round must give the same answers from widths already remembered.
  for (int twice = 0; twice < 2; ++twice) {  // the second time from memory
    // Trimming keeps 2 pixels free, so a text fits exactly when the width is its own plus 2.
    EXPECT_EQ(trim(widthOf("...gh") + 2, kTrim_Start), "...gh");
    EXPECT_EQ(trim(widthOf("abc...") + 2, kTrim_End), "abc...");
    EXPECT_EQ(trim(widthOf("ab...h") + 2, kTrim_Middle), "ab...h");
    EXPECT_EQ(trim(widthOf("abcdefgh") + 2, kTrim_Start), "abcdefgh");
    // When not even one letter with its dots fits, the text becomes empty instead of a lone "...".
    EXPECT_EQ(trim(3, kTrim_End), "");
    EXPECT_EQ(trim(3, kTrim_None), "abcdefgh");
  }
  // Every width keeps as much as it can.
  for (std::int32_t width = 4; width < widthOf("abcdefgh"); ++width) {
    // Tries each prefix from one to seven letters by brute force; the last that fits is the
    // longest, and none fitting leaves the empty text that TrimText must return too.
    std::string longest;
    for (std::size_t kept = 1; kept < 8; ++kept) {
      const std::string candidate = std::string("abcdefgh", kept) + "...";
      if (widthOf(candidate.c_str()) <= width - 2) longest = candidate;
    }
    EXPECT_EQ(trim(width, kTrim_End), longest) << width;
  }
}

TEST_F(CSystemPortTest, WidthsFollowTheFont) {
  DrawnImage image(10, 10);
  CFont font("Tahoma", 12, kFontPlain);
  // Shares the font until its size changes below; after that, the copy must still measure as
  // before.
  const CFont shared = font;
  const std::int32_t width = image.GetTextWidth("&Width", font);
  // With mnemonics the ampersand marks a letter and takes no room itself.
  EXPECT_LT(image.GetTextWidth("&Width", font, kTextMnemonics), width);
  font.SetSize(24);
  // Doubling the size need not double the width exactly, so half as much again is enough to show
  // that the old width was not reused.
  EXPECT_GT(image.GetTextWidth("&Width", font), width * 3 / 2);
  EXPECT_EQ(image.GetTextWidth("&Width", shared), width);
  EXPECT_EQ(image.GetTextSize("&Width", shared, 0).x, width);
}

TEST_F(CSystemPortTest, TextInARectangleIsClippedToIt) {
  DrawnImage image(60, 20);
  // A clip smaller than the image, to see afterwards that the drawing restored it and did not
  // merely remove it.
  image.SetClip(CRect{0, 0, 50, 20});
  image.DrawTextInRect("WWWWWWWWWW", {10, 4, 30, 14}, kAlign_Left, kAlign_Center);
  for (int y = 0; y < 20; ++y) {
    for (int x = 0; x < 60; ++x) {
      if (CRect{10, 4, 30, 14}.Contains({x, y})) continue;
      ASSERT_EQ(image.At(x, y), 0xFFFFFFu) << x << ", " << y;
    }
  }
  // Without this, drawing nothing at all would pass the loop above.
  EXPECT_NE(image.Shape().find('#'), std::string::npos);
  // An empty rectangle must leave the clip alone as well.
  image.DrawTextInRect("W", {10, 4, 10, 14}, kAlign_Left, kAlign_Center);
  EXPECT_EQ(image.GetClip().GetBounds(), (CRect{0, 0, 50, 20}));
}

// ---- Pixmaps ----

// Every plane's sample tells its place: 16 * y + x, alpha opaque.
CMemoryPixmap Numbered(int width, int height, int planes) {
  // Rows are aligned to 1 byte, so there is no padding and one running pointer can fill the planes
  // in turn.
  CMemoryPixmap pixmap(8, width, height, planes, 1);
  std::uint8_t* sample = pixmap.GetBaseAddress();
  for (int plane = 0; plane < planes; ++plane) {
    // Pixmaps of 2 or 4 planes end with alpha; those of 1 or 3 have none.
    const bool isAlpha = planes % 2 == 0 && plane == planes - 1;
    for (int y = 0; y < height; ++y) {
      for (int x = 0; x < width; ++x) {
        *sample++ = static_cast<std::uint8_t>(isAlpha ? 255 : 16 * y + x);
      }
    }
  }
  return pixmap;
}

TEST_F(CSystemPortTest, DrawsPixmapsOfEveryKind) {
  for (int planes = 1; planes <= 4; ++planes) {
    const CMemoryPixmap pixmap = Numbered(6, 5, planes);
    DrawnImage image(8, 8);
    image.SetClip(CRect{0, 0, 4, 8});
    image.DrawPixmap(pixmap, {1, 2, 5, 4}, {2, 3, 6, 5});
    // Target (2, 3) shows source (1, 2): 16 * 2 + 1 = 0x21. The colour planes hold the same value,
    // so one, two, three or four planes give the same grey.
    EXPECT_EQ(image.At(2, 3), 0x212121u) << planes;
    EXPECT_EQ(image.At(3, 4), 0x323232u) << planes;
    EXPECT_EQ(image.At(4, 3), 0xFFFFFFu) << planes;  // clipped
    EXPECT_EQ(image.At(2, 5), 0xFFFFFFu) << planes;
  }
}

TEST_F(CSystemPortTest, SourceOutsideItsPixmapIsLeftOut) {
  const CMemoryPixmap pixmap = Numbered(4, 4, 4);
  DrawnImage image(16, 8);
  // Half the source lies left of the pixmap, so target columns 0 to 3 stay white and column 4
  // shows sample 0. Pixel (7, 7) is source (1, 3), 16 * 3 + 1 = 0x31.
  image.DrawPixmap(pixmap, {-2, 0, 2, 4}, {0, 0, 8, 8});  // enlarged twice
  EXPECT_EQ(image.At(3, 0), 0xFFFFFFu);
  EXPECT_EQ(image.At(4, 0), 0x000000u);
  EXPECT_EQ(image.At(7, 7), 0x313131u);
  // This source lies wholly outside, so nothing is drawn; the mask after it is inside for its
  // first two columns, 12 and 13.
  image.DrawPixmap(pixmap, {4, 0, 8, 4}, {8, 0, 12, 4});
  image.DrawPixmapMask(pixmap, {2, 0, 6, 4}, {12, 0, 16, 4}, CBrush(), false);
  EXPECT_EQ(image.At(8, 0), 0xFFFFFFu);
  EXPECT_EQ(image.At(13, 3), 0x000000u);
  EXPECT_EQ(image.At(14, 3), 0xFFFFFFu);
}

// Clipping decides how much of a picture is converted, never how it looks.
TEST_F(CSystemPortTest, StretchedPartsFitTogether) {
  const CMemoryPixmap pixmap = Numbered(15, 15, 4);
  // The first target enlarges the 15 by 15 pixmap to 37 by 29, the second shrinks it to 7 by 7.
  for (const CRect& to : {CRect{1, 1, 38, 30}, CRect{2, 1, 9, 8}}) {
    DrawnImage whole(40, 32);
    whole.DrawPixmap(pixmap, pixmap.GetBounds(), to);
    DrawnImage parts(40, 32);
    for (int x = 0; x < 40; x += 5) {
      // Strips of 5 pixels cut through the target at places that do not match the source's
      // samples, so a scale worked out anew from each clipped part would show at the seams.
      parts.SetClip(CRect{x, 0, x + 5, 32});
      parts.DrawPixmap(pixmap, pixmap.GetBounds(), to);
    }
    for (int y = 0; y < 32; ++y) {
      for (int x = 0; x < 40; ++x) ASSERT_EQ(whole.At(x, y), parts.At(x, y)) << x << ", " << y;
    }
  }
}

// Sums near the end of the numbers' range end there.
TEST_F(CSystemPortTest, DrawsTextAtAnyPlace) {
  constexpr std::int32_t kLeast = std::numeric_limits<std::int32_t>::min();
  constexpr std::int32_t kMost = std::numeric_limits<std::int32_t>::max();
  DrawnImage image(8, 8);
  const CFont font = *CDrawTools::Get()->GetUIFont();
  // Nothing is expected of the pixels here; the test is that each alignment at both ends of the
  // range runs to its end.
  for (const std::int32_t place : {kLeast, kMost}) {
    for (const std::int32_t align : {kAlign_Left, kAlign_Center, kAlign_Right}) {
      for (const std::int32_t anchor : {kAnchor_LineTop, kAnchor_Middle, kAnchor_LineBottom}) {
        image.DrawString("text", {place, place}, font, align, anchor, kTextMnemonics);
        image.DrawString("text", {place, place}, font, align, anchor, {});
      }
      image.DrawTextInRect("text", {kLeast, kLeast, kMost, kMost}, font, align, align, {});
    }
  }
  // The true width, 2^32 - 1, does not fit, so it stops at the largest number.
  EXPECT_EQ((CRect{kLeast, 0, kMost, 1}).GetWidth(), kMost);
}

// What nobody sees of a picture costs neither time nor memory.
TEST_F(CSystemPortTest, DrawsTheVisiblePartOfVastPictures) {
  CMemoryPixmap mask(8, 2, 2, 1, 1);
  std::uint8_t* samples = mask.GetBaseAddress();
  std::fill_n(samples, 4, std::uint8_t{0});
  samples[0] = 255;
  // The width of 2,000,000,000 just fits in 32 bits, but a buffer for the whole picture would not
  // fit in memory.
  const CRect vast{-1000000000, -1000000000, 1000000000, 1000000000};
  DrawnImage image(8, 8);
  DrawnImage source(8, 8);
  source.FillRect({0, 0, 8, 8}, CBrush(CColor(kRed)));
  // The middle of the target is at (0, 0), so the image lies in the lower right sample, 0.
  // Inverted, it paints at full strength, while the upper left sample, 255, would leave white.
  image.DrawPixmapMask(mask, mask.GetBounds(), vast, CBrush(CColor(kRed)), true);
  EXPECT_EQ(image.At(0, 0), 0xFF0000u);
  DrawnImage copy(8, 8);
  copy.CopyBitsBuffered(source, {0, 0, 8, 8}, vast);
  EXPECT_EQ(copy.At(3, 3), 0xFF0000u);
}

TEST_F(CSystemPortTest, MasksPaintTheBrushAsStronglyAsTheySay) {
  CMemoryPixmap mask(8, 3, 1, 1, 1);
  std::uint8_t* samples = mask.GetBaseAddress();
  samples[0] = 0;
  samples[1] = 128;
  samples[2] = 255;
  DrawnImage image(3, 2);
  image.DrawPixmapMask(mask, mask.GetBounds(), {0, 0, 3, 1}, CBrush(CColor(kRed)), false);
  image.DrawPixmapMask(mask, mask.GetBounds(), {0, 1, 3, 2}, CBrush(CColor(kRed)), true);
  // Over white, 128 of 255 leaves 255 - 128 = 0x7F in green and blue; inverted, the strength is
  // 127 and leaves 0x80.
  const std::uint32_t expected[2][3] = {{0xFFFFFF, 0xFF7F7F, 0xFF0000},
                                        {0xFF0000, 0xFF8080, 0xFFFFFF}};
  for (int y = 0; y < 2; ++y) {
    for (int x = 0; x < 3; ++x) EXPECT_EQ(image.At(x, y), expected[y][x]) << x << ", " << y;
  }
}

}  // namespace

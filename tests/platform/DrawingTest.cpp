// Contexts with their state, objects, shapes, blits and clips.
#include <gtest/gtest.h>

#include <array>
#include <cstring>

#include "platform/Raster.h"
#include "tests/platform/MemoryPicture.h"

namespace {

HPEN WidePen(DWORD width, COLORREF color = 0) {
  const LOGBRUSH solid{BS_SOLID, color, 0};
  return ExtCreatePen(0x12106, width, &solid, 0, nullptr);
}

// Selects an object for as long as it lives, and deletes it.
class Selected {
 public:
  Selected(HDC context, HGDIOBJ object)
      : context_(context), object_(object), previous_(SelectObject(context, object)) {}
  // The previous object goes back first, so the context doesn't keep a deleted one. Declare this
  // after its picture: locals are destroyed in reverse order, and the context must still exist
  // here.
  ~Selected() {
    SelectObject(context_, previous_);
    DeleteObject(object_);
  }

 private:
  HDC context_;
  HGDIOBJ object_;
  HGDIOBJ previous_;
};

TEST(Drawing, SelectionAnswersThePreviousObjectAndSurvivesDeletion) {
  MemoryPicture picture(4, 4);
  const HDC dc = picture.context;
  // The bits above the three colour bytes must not disturb the colour, which is read back as plain
  // red below.
  const HBRUSH red = CreateSolidBrush(0x02000000 | RGB(255, 0, 0));
  const HGDIOBJ first = SelectObject(dc, red);
  EXPECT_EQ(GetCurrentObject(dc, OBJ_BRUSH), red);
  // Deletes the brush while it is selected. The handle is void at once, so a second deletion
  // fails, yet the context goes on filling with the brush.
  EXPECT_TRUE(DeleteObject(red));
  EXPECT_FALSE(DeleteObject(red));
  SelectObject(dc, GetStockObject(NULL_PEN));
  // With no pen a rectangle ends one pixel earlier, so 5 is needed to reach pixel 3.
  Rectangle(dc, 0, 0, 5, 5);
  EXPECT_EQ(picture.At(3, 3), 0xFF0000u);
  EXPECT_EQ(SelectObject(dc, first), red);
  EXPECT_EQ(SelectObject(dc, red), nullptr) << "a stale handle is refused";

  const HGDIOBJ font = GetStockObject(DEFAULT_GUI_FONT);
  // Stock objects outlive DeleteObject, so the font can still be described.
  DeleteObject(font);
  LOGFONTW description{};
  // The size of a LOGFONTW: five LONGs (20), eight bytes and 32 UTF-16 units (64).
  EXPECT_EQ(GetObjectW(font, sizeof description, &description), 92);
}

TEST(Drawing, SavedStateComesBackWhole) {
  MemoryPicture picture(4, 4);
  const HDC dc = picture.context;
  const HRGN clip = CreateRectRgn(1, 1, 3, 3);
  SelectClipRgn(dc, clip);
  SetROP2(dc, R2_XORPEN);
  const int saved = SaveDC(dc);
  // A second level on top, so that restoring the first has to drop both; that is why RestoreDC(dc,
  // -1) then finds nothing left.
  SaveDC(dc);
  SetROP2(dc, R2_NOT);
  SetWindowOrgEx(dc, 7, 8, nullptr);
  SetTextColor(dc, RGB(1, 2, 3));
  SelectClipRgn(dc, nullptr);
  // 0 means that there is no clip, 1 below that the clip was copied into the region.
  EXPECT_EQ(GetClipRgn(dc, clip), 0);
  EXPECT_TRUE(RestoreDC(dc, saved));
  EXPECT_FALSE(RestoreDC(dc, -1));
  POINT origin{};
  GetWindowOrgEx(dc, &origin);
  EXPECT_EQ(origin.x, 0);
  EXPECT_EQ(GetROP2(dc), R2_XORPEN);
  EXPECT_EQ(GetTextColor(dc), 0u);
  EXPECT_EQ(GetClipRgn(dc, clip), 1);
  RECT box{};
  EXPECT_EQ(GetRgnBox(clip, &box), SIMPLEREGION);
  EXPECT_EQ(box.right, 3);
  DeleteObject(clip);
}

TEST(Drawing, EveryMixModeJoinsPenAndPixel) {
  // What becomes of a bit for pen and pixel 00, 01, 10, 11.
  constexpr std::array<const char*, 16> kResults = {"0000", "1000", "0100", "1100", "0010", "1010",
                                                    "0110", "1110", "0001", "1001", "0101", "1101",
                                                    "0011", "1011", "0111", "1111"};
  // A one-pixel picture per combination, with black and white standing for all bits clear and all
  // bits set.
  for (int mode = R2_BLACK; mode <= R2_WHITE; ++mode) {
    std::string results;
    for (const COLORREF pen : {RGB(0, 0, 0), RGB(255, 255, 255)}) {
      for (const std::uint32_t pixel : {0x000000u, 0xFFFFFFu}) {
        MemoryPicture picture(1, 1, pixel);
        const Selected brush(picture.context, CreateSolidBrush(pen));
        SetROP2(picture.context, mode);
        const HRGN region = CreateRectRgn(0, 0, 1, 1);
        PaintRgn(picture.context, region);
        DeleteObject(region);
        results += picture.At(0, 0) ? '1' : '0';
      }
    }
    EXPECT_EQ(results, kResults[static_cast<std::size_t>(mode - 1)]) << mode;
  }
}

TEST(Drawing, LinesLeaveOutTheirLastPixelUnlessWide) {
  MemoryPicture thin(8, 5);
  MoveToEx(thin.context, 1, 1, nullptr);
  // Covers columns 1 to 4; the fifth pixel belongs to the next line, which starts there and in
  // turn leaves out (7, 4). Joined lines thus draw their corner once.
  LineTo(thin.context, 5, 1);
  LineTo(thin.context, 7, 4);
  EXPECT_EQ(thin.Shape(),
            "........\n"
            ".#####..\n"
            "......#.\n"
            "......#.\n"
            "........\n");

  MemoryPicture wide(8, 5);
  // Two wide, the line covers rows 1 and 2 and reaches a pixel past both of its ends: columns 1 to
  // 5.
  const Selected pen(wide.context, WidePen(2));
  BeginPath(wide.context);
  MoveToEx(wide.context, 2, 2, nullptr);
  LineTo(wide.context, 5, 2);
  EndPath(wide.context);
  EXPECT_EQ(wide.At(3, 2), 0xFFFFFFu) << "a path is not drawn before it is stroked";
  StrokePath(wide.context);
  EXPECT_EQ(wide.Shape(),
            "........\n"
            ".#####..\n"
            ".#####..\n"
            "........\n"
            "........\n");
}

TEST(Drawing, FarLinesKeepTheirCourse) {
  // The part of a line that lies in the picture is that of the whole line, from either end.
  for (const bool isReversed : {false, true}) {
    MemoryPicture picture(100, 100);
    // The ends are 4,000,000,000 apart in x, more than a signed 32-bit integer holds. The line
    // passes through the origin with a slope of one half, so pixel x lies in row x / 2.
    const POINT a{-2000000000, -1000000000};
    const POINT b{2000000000, 1000000000};
    MoveToEx(picture.context, isReversed ? b.x : a.x, isReversed ? b.y : a.y, nullptr);
    LineTo(picture.context, isReversed ? a.x : b.x, isReversed ? a.y : b.y);
    for (int x = 0; x < 100; ++x) EXPECT_EQ(picture.At(x, x / 2), 0u) << x;
    const Selected pen(picture.context, WidePen(3, RGB(255, 0, 0)));
    MoveToEx(picture.context, 50, -2000000000, nullptr);
    LineTo(picture.context, 50, 2000000000);
    EXPECT_EQ(picture.At(49, 0), 0xFF0000u);
    EXPECT_EQ(picture.At(51, 99), 0xFF0000u);
  }
}

// However large a shape is, only what can be seen of it costs time.
TEST(Drawing, TakesAnyNumbers) {
  constexpr int kLeast = -2147483647 - 1;
  constexpr int kMost = 2147483647;
  MemoryPicture picture(64, 48);
  MemoryPicture source(4, 4, 0x00FF00);
  const HDC dc = picture.context;
  const Selected brush(dc, CreateSolidBrush(RGB(255, 0, 0)));
  const RECT all{kLeast, kLeast, kMost, kMost};
  // Samples three corners and the middle, then paints the picture white so that the next check
  // can't pass on old pixels.
  const auto expectFull = [&](const char* name, std::uint32_t color) {
    for (const POINT p : {POINT{0, 0}, POINT{63, 0}, POINT{32, 24}, POINT{63, 47}}) {
      EXPECT_EQ(picture.At(p.x, p.y), color) << name;
    }
    std::fill_n(picture.pixels, 64 * 48, 0xFFFFFF);
  };
  for (const int origin : {0, kLeast, kMost}) {
    // The origin of the previous pass would shift the shapes, whose colours are checked.
    SetWindowOrgEx(dc, 0, 0, nullptr);
    Rectangle(dc, all.left, all.top, all.right, all.bottom);
    expectFull("rectangle", 0xFF0000);
    Ellipse(dc, all.left, all.top, all.right, all.bottom);
    expectFull("ellipse", 0xFF0000);
    // The corner sizes are extreme as well, one of them negative.
    RoundRect(dc, all.left, all.top, all.right, all.bottom, kMost, kLeast);
    expectFull("round rectangle", 0xFF0000);
    for (const int mode : {BLACKONWHITE, HALFTONE}) {
      SetStretchBltMode(dc, mode);
      StretchBlt(dc, -1000000000, -1000000000, kMost, kMost, source.context, 0, 0, 4, 4, SRCCOPY);
      expectFull("enlarged", 0x00FF00);
      // The source rectangle is vastly larger than the 4 by 4 picture it reads from, and the
      // result must still be green throughout.
      StretchBlt(dc, 0, 0, 64, 48, source.context, -1000000000, -1000000000, kMost, kMost, SRCCOPY);
      expectFull("shrunk", 0x00FF00);
    }
    // From here on no pixels are checked; the calls have to cope with an extreme origin added to
    // extreme places. The next pass paints over whatever they leave.
    SetWindowOrgEx(dc, origin, origin, nullptr);
    FrameRect(dc, &all, GetSysColorBrush(COLOR_WINDOWTEXT));
    for (const UINT format : {DT_CENTER | DT_WORDBREAK, DT_RIGHT | DT_SINGLELINE | DT_BOTTOM,
                              DT_SINGLELINE | DT_VCENTER, DT_CALCRECT}) {
      // A copy, because DT_CALCRECT writes the measured size into it.
      RECT place = all;
      DrawTextW(dc, u"some words", -1, &place, format);
    }
    for (const int place : {kLeast, kMost}) {
      SetTextAlign(dc, TA_RIGHT | TA_BOTTOM);
      TextOutW(dc, place, place, u"text", 4);
    }
  }
}

TEST(Drawing, ShapesFillTheirBoxOnce) {
  const auto expectOnce = [](const char* name, const auto& draw, const std::string& shape) {
    MemoryPicture picture(9, 9);
    // Filling and outline are both black, so a pixel touched by both would turn back to white and
    // leave a hole in the shape.
    const Selected brush(picture.context, CreateSolidBrush(0));
    const Selected pen(picture.context, WidePen(1));
    SetROP2(picture.context, R2_NOTXORPEN);  // black inverts; twice would restore
    draw(picture.context);
    EXPECT_EQ(picture.Shape(), shape) << name;
  };
  const std::string oval =
      ".........\n"
      "...###...\n"
      "..#####..\n"
      ".#######.\n"
      ".#######.\n"
      ".#######.\n"
      "..#####..\n"
      "...###...\n"
      ".........\n";
  // Such pens keep clear of the first column and row of an ellipse's box.
  expectOnce(
      "ellipse", [](HDC dc) { Ellipse(dc, 0, 0, 8, 8); }, oval);
  // The same oval from a box that begins at 1 instead of 0, since round rectangles don't lose the
  // first column and row.
  expectOnce(
      "round rectangle", [](HDC dc) { RoundRect(dc, 1, 1, 8, 8, 6, 6); }, oval);
  const std::string square = ".........\n" + std::string(".#######.\n.#######.\n.#######.\n") +
                             ".#######.\n.#######.\n.#######.\n.#######.\n.........\n";
  expectOnce(
      "rectangle", [](HDC dc) { Rectangle(dc, 1, 1, 8, 8); }, square);
  // Corners of size zero must give the plain rectangle.
  expectOnce(
      "square corners", [](HDC dc) { RoundRect(dc, 1, 1, 8, 8, 0, 0); }, square);
}

TEST(Drawing, PolygonsHoldTheirLeftAndTopEdges) {
  // The sides run from (4, 0) to (1, 3) and from (5, 0) to (8, 3). Row 1 therefore spans 3 up to
  // but not including 6, and row 3, the bottom edge, is empty.
  const std::array<POINT, 4> arrow = {{{4, 0}, {1, 3}, {8, 3}, {5, 0}}};
  const HRGN region = CreatePolygonRgn(arrow.data(), 4, ALTERNATE);
  std::string rows;
  for (int y = 0; y < 4; ++y) {
    for (int x = 0; x < 9; ++x) rows += PtInRegion(region, x, y) ? '#' : '.';
    rows += '\n';
  }
  EXPECT_EQ(rows, "....#....\n...###...\n..#####..\n.........\n");

  MemoryPicture picture(9, 4);
  // A frame one pixel thick covers the whole region: even (4, 1), whose four direct neighbours are
  // inside, touches the outside diagonally at (3, 0).
  FrameRgn(picture.context, region, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)), 1, 1);
  EXPECT_EQ(picture.Shape(), "....#....\n...###...\n..#####..\n.........\n");
  DeleteObject(region);
}

TEST(Drawing, MonochromePatternsTakeTheColoursOfTheMoment) {
  MemoryPicture picture(10, 2);
  const std::array<WORD, 8> rows = {0x0F, 0xF0, 0x0F, 0xF0, 0x0F, 0xF0, 0x0F, 0xF0};
  const HBITMAP bitmap = CreateBitmap(8, 8, 1, 1, rows.data());
  const HBRUSH brush = CreatePatternBrush(bitmap);
  // The brush has its own copy of the pattern and must work without the bitmap.
  DeleteObject(bitmap);
  // Set after the brush was made, because the colours count when it paints: zeros take the text
  // colour, ones the background colour.
  SetTextColor(picture.context, 0);
  SetBkColor(picture.context, RGB(255, 0, 0));
  // Moves the pattern one pixel right. Row 0, 00001111, then has its zeros at columns 1 to 4 and
  // again from 9, while column 0 shows the last one of the tile before.
  SetBrushOrgEx(picture.context, 1, 0, nullptr);
  const RECT all{0, 0, 10, 2};
  FillRect(picture.context, &all, brush);
  EXPECT_EQ(picture.Shape(),
            ".####....#\n"
            "#....####.\n");
  EXPECT_EQ(picture.At(0, 0), 0xFF0000u);
  DeleteObject(brush);
}

TEST(Drawing, GreySectionsResolveThroughThePalette) {
  struct {
    WORD version = 0x300;
    WORD count = 256;
    std::array<PALETTEENTRY, 256> entries{};
  } ramp;
  for (std::size_t i = 0; i < 256; ++i) {
    // The ramp runs backwards, entry 0 white and entry 255 black, so an index that is mistaken for
    // a grey value shows up.
    const BYTE grey = static_cast<BYTE>(255 - i);
    ramp.entries[i] = {grey, grey, grey, 0};
  }
  const HDC dc = CreateCompatibleDC(nullptr);
  const HPALETTE palette = CreatePalette(reinterpret_cast<const LOGPALETTE*>(&ramp));
  // Has to come before CreateDIBSection, as the section's colour table holds indexes into the
  // palette selected in this context.
  const HPALETTE first = SelectPalette(dc, palette, FALSE);
  struct {
    // The negative height puts the top row first in memory.
    BITMAPINFOHEADER header{sizeof(BITMAPINFOHEADER), 3, -2, 1, 8, BI_RGB, 0, 0, 0, 0, 0};
    std::array<WORD, 256> indexes{};
  } info;
  for (WORD i = 0; i < 256; ++i) info.indexes[i] = i;
  void* bits = nullptr;
  const HBITMAP section = CreateDIBSection(dc, reinterpret_cast<const BITMAPINFO*>(&info),
                                           DIB_PAL_COLORS, &bits, nullptr, 0);
  const HGDIOBJ before = SelectObject(dc, section);
  auto* rows = static_cast<std::uint8_t*>(bits);
  // The first pixel of row 1. Index 55 is grey 255 - 55 = 200, the 0xC8 expected below.
  rows[4] = 55;  // rows are padded to 4 bytes
  const RECT corner{0, 0, 1, 1};
  FillRect(dc, &corner, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
  // Black has to be found as the nearest palette entry, which is the last one.
  EXPECT_EQ(rows[0], 255);

  MemoryPicture picture(3, 2);
  // Without AC_SRC_ALPHA and at strength 255 this is a plain copy that turns indexes into colours.
  AlphaBlend(picture.context, 0, 0, 3, 2, dc, 0, 0, 3, 2, {AC_SRC_OVER, 0, 255, 0});
  EXPECT_EQ(picture.At(0, 0), 0u);
  EXPECT_EQ(picture.At(1, 0), 0xFFFFFFu);
  EXPECT_EQ(picture.At(0, 1), 0xC8C8C8u);
  // Section and palette leave the context before they are deleted.
  SelectObject(dc, before);
  SelectPalette(dc, first, FALSE);
  DeleteObject(section);
  DeleteObject(palette);
  DeleteDC(dc);
}

TEST(Drawing, SectionsHaveEveryDepthAndBothDirections) {
  for (const WORD depth : {1, 8, 24, 32}) {
    for (const int height : {3, -3}) {
      struct {
        BITMAPINFOHEADER header;
        std::array<RGBQUAD, 256> colors{};
      } info;
      info.header = {sizeof(BITMAPINFOHEADER), 5, height, 1, depth, BI_RGB, 0, 0, 0, 0, 0};
      // RGBQUAD is ordered blue, green, red, so entry 1 is red. The depths 1 and 8 need it to show
      // the filling.
      info.colors[1] = {0, 0, 255, 0};
      const HDC dc = CreateCompatibleDC(nullptr);
      void* bits = nullptr;
      const HBITMAP section = CreateDIBSection(dc, reinterpret_cast<const BITMAPINFO*>(&info),
                                               DIB_RGB_COLORS, &bits, nullptr, 0);
      const HGDIOBJ before = SelectObject(dc, section);
      const HBRUSH red = CreateSolidBrush(RGB(255, 0, 0));
      const RECT topRow{0, 0, 5, 1};
      FillRect(dc, &topRow, red);
      BITMAP description{};
      GetObjectW(section, sizeof description, &description);
      EXPECT_EQ(description.bmBits, bits);
      const auto* bytes = static_cast<const std::uint8_t*>(bits);
      // With a positive height rows are stored bottom up, so the top row is the third in memory.
      const int row = height < 0 ? 0 : 2 * description.bmWidthBytes;
      // Red sits in the first byte as an index at depths 1 and 8, and in the third byte at 24 and
      // 32, where the order is blue, green, red.
      EXPECT_NE(bytes[row] | bytes[row + 2], 0) << depth << ' ' << height;

      MemoryPicture picture(5, 3);
      BitBlt(picture.context, 0, 0, 5, 3, dc, 0, 0, SRCCOPY);
      EXPECT_EQ(picture.Shape(0xFF0000), "#####\n.....\n.....\n") << depth << ' ' << height;
      SelectObject(dc, before);
      DeleteObject(red);
      DeleteObject(section);
      DeleteDC(dc);
    }
  }
  // This would take 2^62 bytes, which is 0 when cut to 32 bits; the size must be refused, not
  // wrapped.
  const BITMAPINFO huge{{sizeof(BITMAPINFOHEADER), 1 << 30, 1 << 30, 1, 32, 0, 0, 0, 0, 0, 0}, {}};
  EXPECT_EQ(CreateDIBSection(nullptr, &huge, DIB_RGB_COLORS, nullptr, nullptr, 0), nullptr);
}

TEST(Drawing, StretchingAveragesOrTakesTheNearest) {
  MemoryPicture source(4, 2, 0);
  for (int x = 0; x < 4; ++x) source.pixels[x] = x < 2 ? 0xFFFFFF : 0x0000FF;
  MemoryPicture picture(8, 4);
  SetStretchBltMode(picture.context, HALFTONE);
  // Each target pixel covers two by two source pixels, half of them black: 255 / 2 is rounded up
  // to 0x80.
  StretchBlt(picture.context, 0, 0, 2, 1, source.context, 0, 0, 4, 2, SRCCOPY);
  EXPECT_EQ(picture.At(0, 0), 0x808080u);
  EXPECT_EQ(picture.At(1, 0), 0x000080u);
  SetStretchBltMode(picture.context, BLACKONWHITE);
  StretchBlt(picture.context, 0, 0, 8, 4, source.context, 0, 0, 4, 2, SRCCOPY);
  EXPECT_EQ(picture.Shape(0x0000FF), "....####\n....####\n........\n........\n");

  // A plain surface stays as it is at any size.
  MemoryPicture plain(37, 23, 0x9AFE01);
  SetStretchBltMode(picture.context, HALFTONE);
  StretchBlt(picture.context, 0, 0, 7, 4, plain.context, 0, 0, 37, 23, SRCCOPY);
  for (int x = 0; x < 7; ++x) EXPECT_EQ(picture.At(x, 3), 0x9AFE01u);
}

TEST(Drawing, OverlappingCopiesKeepTheirSource) {
  // One copy goes up and left, the other down and right. A fixed order of copying would overwrite
  // source pixels in one of the two.
  for (const int shift : {-1, 1}) {
    MemoryPicture picture(6, 6);
    // Each pixel holds its own index, y * 6 + x, so a wrong one tells where it came from.
    for (int i = 0; i < 36; ++i) picture.pixels[i] = static_cast<std::uint32_t>(i);
    BitBlt(picture.context, 1 + shift, 1 + shift, 4, 4, picture.context, 1, 1, SRCCOPY);
    for (int y = 1; y < 5; ++y) {
      for (int x = 1; x < 5; ++x) {
        EXPECT_EQ(picture.At(x + shift, y + shift), static_cast<std::uint32_t>(y * 6 + x));
      }
    }
  }
}

TEST(Drawing, BlendsByAlphaAndStrength) {
  MemoryPicture source(3, 1, 0);
  // Alpha 128 with red already multiplied: red stays 0x80, and the blue beneath keeps 255 - 128 =
  // 127, or 0x7F.
  source.pixels[1] = 0x80800000;
  source.pixels[2] = 0xFF00FF00;
  MemoryPicture picture(3, 1, 0x0000FF);
  AlphaBlend(picture.context, 0, 0, 3, 1, source.context, 0, 0, 3, 1,
             {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
  EXPECT_EQ(picture.At(0, 0), 0x0000FFu);
  EXPECT_EQ(picture.At(1, 0), 0x80007Fu);
  EXPECT_EQ(picture.At(2, 0), 0x00FF00u);
  // Strength 51 is a fifth of 255: green gets 51 (0x33) and blue keeps 204 (0xCC). The source's
  // alpha is left out of it.
  AlphaBlend(picture.context, 0, 0, 1, 1, source.context, 2, 0, 1, 1, {AC_SRC_OVER, 0, 51, 0});
  EXPECT_EQ(picture.At(0, 0), 0x0033CCu);

  source.pixels[0] = 0x00FF8000;  // brighter than its alpha: adds up, and stays in its channel
  picture.pixels[0] = 0x00202020;
  AlphaBlend(picture.context, 0, 0, 1, 1, source.context, 0, 0, 1, 1,
             {AC_SRC_OVER, 0, 255, AC_SRC_ALPHA});
  // Red is 0xFF + 0x20, held at 0xFF; green is 0x80 + 0x20 = 0xA0; blue keeps its 0x20.
  EXPECT_EQ(picture.At(0, 0), 0xFFA020u);
}

// A window's context draws in its part of the desktop only, and scrolling tells what is missing.
TEST(Drawing, WindowContextsDrawAndScrollWithinWhatIsVisible) {
  Platform::Raster surface{10, 6, std::vector<std::uint32_t>(60, 0xFFFFFF)};
  const HDC dc = Platform::CreateWindowContext();
  const RECT all{0, 0, 10, 6};
  EXPECT_EQ(FillRect(dc, &all, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH))), 1)
      << "nothing to draw on is no error";

  Platform::Region visible(RECT{2, 1, 8, 5});
  visible.Subtract(Platform::Region(RECT{6, 1, 8, 3}));  // another window in front
  // Client point (0, 0) now lies at (2, 1) of the surface, and drawing is limited to the visible
  // region, given in surface coordinates.
  Platform::AimWindowContext(dc, &surface, {2, 1}, visible);
  // Far larger than the window, so the clip alone decides what is painted.
  const RECT client{-5, -5, 20, 20};
  FillRect(dc, &client, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
  const auto shape = [&] {
    std::string rows;
    for (int y = 0; y < 6; ++y) {
      for (int x = 0; x < 10; ++x) rows += surface.Row(y)[x] & 0xFFFFFF ? '.' : '#';
      rows += '\n';
    }
    return rows;
  };
  EXPECT_EQ(shape(),
            "..........\n"
            "..####....\n"
            "..####....\n"
            "..######..\n"
            "..######..\n"
            "..........\n");
  // Bounds are in surface coordinates: the left edge is 2, not the client's 0.
  const RECT drawn = Platform::TakeDrawnBounds(dc);
  EXPECT_EQ(drawn.left, 2);
  EXPECT_EQ(drawn.bottom, 5);

  // Moves the content down by two rows. The answer is in client coordinates: the top two rows have
  // no source, and of those just columns 0 to 4 are visible.
  const Platform::Region missing = Platform::ScrollPixels(dc, 0, 2, nullptr, nullptr);
  Platform::Region expected(RECT{0, 0, 4, 2});
  expected.Unite(Platform::Region(RECT{4, 2, 6, 4}));  // its source was covered
  EXPECT_EQ(missing, expected);
  Platform::DeleteWindowContext(dc);
}

TEST(Drawing, IconsBlendMaskAndInvert) {
  // A monochrome cursor of four pixels: black, white, the screen, the screen inverted.
  const std::array<WORD, 2> bits = {0x30, 0x50};
  const HBITMAP mask = CreateBitmap(4, 2, 1, 1, bits.data());
  const ICONINFO info{FALSE, 2, 0, mask, nullptr};
  const HICON cursor = CreateIconIndirect(&info);
  DeleteObject(mask);
  MemoryPicture picture(4, 1, 0x00FF80);
  EXPECT_TRUE(DrawIconEx(picture.context, 0, 0, cursor, 0, 0, 0, nullptr, DI_NORMAL));
  EXPECT_EQ(picture.At(0, 0), 0x000000u);
  EXPECT_EQ(picture.At(1, 0), 0xFFFFFFu);
  EXPECT_EQ(picture.At(2, 0), 0x00FF80u);
  // The inverse of 0x00FF80 in each channel.
  EXPECT_EQ(picture.At(3, 0), 0xFF007Fu);

  ICONINFO back{};
  // The mask that comes back is a new bitmap, which the caller has to delete.
  ASSERT_TRUE(GetIconInfo(cursor, &back));
  EXPECT_EQ(back.xHotspot, 2u);
  EXPECT_EQ(back.hbmColor, nullptr);
  BITMAP description{};
  GetObjectW(back.hbmMask, sizeof description, &description);
  // A monochrome cursor reports both halves of its mask, so the height is 2 for a single visible
  // row.
  EXPECT_EQ(description.bmHeight, 2);
  DeleteObject(back.hbmMask);
  EXPECT_TRUE(DestroyCursor(cursor));
  EXPECT_FALSE(DestroyCursor(cursor));

  const HCURSOR arrow = LoadCursorW(nullptr, IDC_ARROW);
  EXPECT_EQ(Platform::IconNumber(arrow), 32512);
  DestroyCursor(arrow);
  EXPECT_EQ(LoadCursorW(nullptr, IDC_ARROW), arrow) << "shared ones stay";
}

TEST(Drawing, CopiedBitmapsAreTheirOwn) {
  const std::array<std::uint32_t, 2> pixels = {0x112233, 0x445566};
  const HBITMAP bitmap = CreateBitmap(2, 1, 1, 32, pixels.data());
  // No new size or format is asked for, yet the copy must be a separate bitmap that outlives the
  // original.
  const HANDLE copy = CopyImage(bitmap, IMAGE_BITMAP, 0, 0, LR_COPYRETURNORG);
  EXPECT_NE(copy, bitmap);
  DeleteObject(bitmap);
  const HDC dc = CreateCompatibleDC(nullptr);
  const HGDIOBJ first = SelectObject(dc, copy);
  // Pixels in memory hold red in the high byte, a COLORREF in the low one, so the order of the
  // bytes turns round.
  EXPECT_EQ(GetPixel(dc, 1, 0), static_cast<COLORREF>(RGB(0x44, 0x55, 0x66)));
  // Column 2 is just outside the bitmap, which is two pixels wide.
  EXPECT_EQ(GetPixel(dc, 2, 0), CLR_INVALID);
  SelectObject(dc, first);
  DeleteObject(copy);
  DeleteDC(dc);
}

}  // namespace

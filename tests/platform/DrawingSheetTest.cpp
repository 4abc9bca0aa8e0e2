// Everything that drawing can do, once. It stays in its place, and no two forms are alike.
#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "tests/platform/MemoryPicture.h"
#include "tests/support/Looks.h"

namespace {

constexpr COLORREF kBlue = RGB(30, 90, 200);
constexpr COLORREF kRed = RGB(210, 50, 40);

// Keeps a list of the objects it is handed, so that drawing code can create pens, brushes and
// fonts inline without deleting them.
class Sheet : public MemoryPicture {
 public:
  Sheet(int width, int height) : MemoryPicture(width, height, 0xF6F6F6) {
    SetBkMode(context, TRANSPARENT);
    UseFont(-11, FW_NORMAL, false);
  }
  // Runs before the base class destructor, so the last pen, brush and font are still selected
  // here. The platform permits this: DrawingTest deletes a selected brush and goes on painting
  // with it.
  ~Sheet() {
    for (const HGDIOBJ object : owned_) DeleteObject(object);
  }

  // Objects live as long as the sheet.
  HGDIOBJ Use(HGDIOBJ object) {
    // Takes ownership, so pass no object that is deleted elsewhere. The previous object is
    // returned, but need not be put back.
    owned_.push_back(object);
    return SelectObject(context, object);
  }
  void UseFont(int height, LONG weight, bool italic, const char16_t* face = u"Tahoma") {
    LOGFONTW font{};
    // A negative height asks for the height of the characters; a positive one would mean the whole
    // line cell.
    font.lfHeight = height;
    font.lfWeight = weight;
    font.lfItalic = italic;
    // Copies at most LF_FACESIZE - 1 units. The structure starts zeroed, so the name stays
    // terminated even when it is cut.
    std::u16string_view(face).copy(font.lfFaceName, LF_FACESIZE - 1);
    Use(CreateFontIndirectW(&font));
  }
  HPEN WidePen(int width, const LOGBRUSH& brush) {
    return ExtCreatePen(0x12106, static_cast<DWORD>(width), &brush, 0, nullptr);
  }
  void Say(int x, int y, std::u16string_view text) {
    TextOutW(context, x, y, text.data(), static_cast<int>(text.size()));
  }
  // One WORD per row, as CreateBitmap pads rows to 16 bits. The low byte comes first in memory and
  // its highest bit is the leftmost pixel: 0x0F is four zeros, then four ones. The sheet keeps the
  // bitmap, because a LOGBRUSH holds just its handle.
  HBITMAP Pattern(const std::array<WORD, 8>& rows) {
    const HBITMAP bitmap = CreateBitmap(8, 8, 1, 1, rows.data());
    owned_.push_back(bitmap);
    return bitmap;
  }

 private:
  std::vector<HGDIOBJ> owned_;
};

// Each row is the one above rotated left by a bit, 0x0F to 0x1E and finally 0x87, so the slanted
// stripes go on without a seam from tile to tile.
constexpr std::array<WORD, 8> kDashes = {0x0F, 0x1E, 0x3C, 0x78, 0xF0, 0xE1, 0xC3, 0x87};
// Two rows of 00110011, then two of 11001100: squares of two by two pixels.
constexpr std::array<WORD, 8> kChecks = {0x33, 0x33, 0xCC, 0xCC, 0x33, 0x33, 0xCC, 0xCC};

// Draws one fan per pen, each through paths that are then stroked.
void DrawLineFans(Sheet& sheet) {
  sheet.Say(10, 6, u"Lines: thin, 2, 3 and 7 wide, patterned");
  const LOGBRUSH blue{BS_SOLID, kBlue, 0};
  const LOGBRUSH dashed{BS_PATTERN, 0, reinterpret_cast<ULONG_PTR>(sheet.Pattern(kDashes))};
  const std::array pens = {CreatePen(PS_SOLID, 1, kBlue), sheet.WidePen(2, blue),
                           sheet.WidePen(3, blue), sheet.WidePen(7, blue),
                           sheet.WidePen(1, dashed)};
  Looks looks;
  int x = 60;
  for (const HPEN pen : pens) {
    sheet.Use(pen);
    // Eight steps of 22.5 degrees cover half a turn, which is enough because each line runs to
    // both sides of the centre. For i = 2 both offsets are 42 * 0.707, rounded to 30.
    for (int i = 0; i < 8; ++i) {
      const double angle = i * 3.14159265 / 8;
      const int dx = static_cast<int>(std::lround(42 * std::cos(angle)));
      const int dy = static_cast<int>(std::lround(42 * std::sin(angle)));
      BeginPath(sheet.context);
      MoveToEx(sheet.context, x - dx, 72 - dy, nullptr);
      LineTo(sheet.context, x + dx, 72 + dy);
      EndPath(sheet.context);
      StrokePath(sheet.context);
    }
    // The box reaches 46 from the centre: 42 for the line and 3.5 for half of the widest pen. Fans
    // are 105 apart, so boxes 92 wide don't touch.
    looks.Add(sheet, RECT{x - 46, 26, x + 46, 118});
    x += 105;
  }
  EXPECT_EQ(looks.Take(), "abcde");
}

void DrawShapes(Sheet& sheet) {
  sheet.Say(10, 126, u"Shapes: thin and 4-pixel frames, filled, regions");
  const HDC dc = sheet.context;
  sheet.Use(CreateSolidBrush(RGB(255, 214, 120)));
  // The boxes of the seven shapes drawn below, relative to y. Change them together with the calls,
  // or the comparison looks at the wrong pixels.
  constexpr std::array<RECT, 7> kPlaces = {{{10, 0, 80, 50},
                                            {90, 0, 160, 50},
                                            {170, 0, 185, 15},
                                            {170, 20, 178, 28},
                                            {185, 20, 192, 27},
                                            {200, 0, 270, 50},
                                            {280, 0, 350, 50}}};
  Looks looks;
  int y = 144;
  for (const HPEN pen : {CreatePen(PS_SOLID, 1, kRed), sheet.WidePen(4, {BS_SOLID, kRed, 0})}) {
    sheet.Use(pen);
    Rectangle(dc, 10, y, 80, y + 50);
    Ellipse(dc, 90, y, 160, y + 50);
    Ellipse(dc, 170, y, 185, y + 15);
    Ellipse(dc, 170, y + 20, 178, y + 28);
    Ellipse(dc, 185, y + 20, 192, y + 27);
    RoundRect(dc, 200, y, 270, y + 50, 16, 16);
    RoundRect(dc, 280, y, 350, y + 50, 49, 49);
    for (const auto& [left, top, right, bottom] : kPlaces) {
      looks.Add(sheet, RECT{left, y + top, right, y + bottom});
    }
    y += 60;
  }
  // The order of the points skips a corner each time, so the edges cross and wind twice round the
  // middle. ALTERNATE leaves that middle empty, WINDING fills it.
  const std::array<POINT, 5> star = {{{400, 144}, {430, 236}, {352, 180}, {448, 180}, {370, 236}}};
  for (const int mode : {ALTERNATE, WINDING}) {
    const HRGN region = CreatePolygonRgn(star.data(), 5, mode);
    // Moves the star from columns 352 to 448 into 362 to 458, or 467 to 563, which are the boxes
    // compared below.
    OffsetRgn(region, mode == ALTERNATE ? 10 : 115, 10);
    PaintRgn(dc, region);
    FrameRgn(dc, region, GetSysColorBrush(COLOR_3DDKSHADOW), 2, 2);
    DeleteObject(region);
  }
  looks.Add(sheet, RECT{362, 154, 458, 246});
  looks.Add(sheet, RECT{467, 154, 563, 246});
  // Seven shapes with two pens make 14, and the two stars make 16, "a" to "p".
  EXPECT_EQ(looks.Take(), "abcdefghijklmnop");
}

void DrawMixes(Sheet& sheet) {
  const HDC dc = sheet.context;
  sheet.Say(10, 268, u"Mix modes 1 to 16 over a ramp; patterns take the colours of the moment");
  for (int x = 0; x < 560; ++x) {
    // The ramp restarts every 35 pixels and climbs from 0 to 238, so each of the 16 modes gets a
    // whole ramp: 16 * 35 = 560.
    const int grey = x % 35 * 7;
    const HBRUSH brush = CreateSolidBrush(RGB(grey, grey, 255 - grey));
    const RECT column{10 + x, 284, 11 + x, 324};
    FillRect(dc, &column, brush);
    DeleteObject(brush);
  }
  // Without an outline the mix mode shows in the filling alone.
  SelectObject(dc, GetStockObject(NULL_PEN));
  sheet.Use(CreateSolidBrush(RGB(230, 120, 20)));
  for (int mode = R2_BLACK; mode <= R2_WHITE; ++mode) {
    SetROP2(dc, mode);
    Rectangle(dc, 15 + (mode - 1) * 35, 292, 41 + (mode - 1) * 35, 317);
  }
  Looks looks;
  for (int i = 0; i < 16; ++i) looks.Add(sheet, RECT{10 + i * 35, 284, 45 + i * 35, 324}, 0);
  // Without this, later shapes would still be drawn with R2_WHITE, the last mode of the loop.
  SetROP2(dc, R2_COPYPEN);
  const HBRUSH checks = CreatePatternBrush(sheet.Pattern(kChecks));
  const HBRUSH dashes = CreatePatternBrush(sheet.Pattern(kDashes));
  // The three conditions give all eight combinations of text colour, background and pattern. Cell
  // 5, for example, is red on yellow with checks.
  for (int i = 0; i < 8; ++i) {
    SetTextColor(dc, i % 2 ? kRed : kBlue);
    SetBkColor(dc, i < 4 ? RGB(255, 255, 255) : RGB(255, 230, 100));
    const RECT cell{10 + i * 70, 332, 72 + i * 70, 362};
    FillRect(dc, &cell, i % 4 < 2 ? checks : dashes);
    looks.Add(sheet, cell);
  }
  EXPECT_EQ(looks.Take(), "abcdefghijklmnopqrstuvwx");
  // Headings drawn after this take the text colour too, so it goes back to black.
  SetTextColor(dc, 0);
  SelectObject(dc, GetStockObject(WHITE_BRUSH));
  DeleteObject(checks);
  DeleteObject(dashes);
}

// Nothing here is compared through Looks; the results show in the picture that the test saves. The
// stretched parts copy from the shapes near the top of the sheet, so those must be drawn before.
void DrawClipped(Sheet& sheet) {
  const HDC dc = sheet.context;
  sheet.Say(10, 372, u"Clipped to a region; stretched; blended");
  // CombineRgn needs an existing region as its target; this empty one collects the six arrows.
  const HRGN clip = CreateRectRgn(0, 0, 0, 0);
  for (int i = 0; i < 6; ++i) {
    const std::array<POINT, 3> arrow = {
        {{10 + i * 30, 390}, {40 + i * 30, 430}, {10 + i * 30, 470}}};
    const HRGN part = CreatePolygonRgn(arrow.data(), 3, ALTERNATE);
    CombineRgn(clip, clip, part, RGN_OR);
    DeleteObject(part);
  }
  SelectClipRgn(dc, clip);
  // The context keeps its own copy of the clip, so the region can go at once.
  DeleteObject(clip);
  SelectObject(dc, GetStockObject(NULL_PEN));
  for (int i = 0; i < 10; ++i) {
    sheet.Use(CreateSolidBrush(RGB(20 + i * 22, 120, 240 - i * 20)));
    // The bars are 250 wide while the arrows end at column 190, so it is the clip that shapes
    // them.
    Rectangle(dc, 0, 390 + i * 8, 250, 400 + i * 8);
  }
  sheet.Say(60, 424, u"clipped text clipped text");
  // Lifts the clip; the blended and stretched parts lie to the right of the arrows and would be
  // cut away.
  SelectClipRgn(dc, nullptr);

  MemoryPicture ball(60, 60, 0);
  for (int y = 0; y < 60; ++y) {
    for (int x = 0; x < 60; ++x) {
      // 29.5 is the middle of pixels 0 to 59, which keeps the ball symmetric.
      const double r = std::hypot(x - 29.5, y - 29.5);
      // Opaque up to a radius of about 14, then fading to nothing at 30.
      const auto alpha = static_cast<std::uint32_t>(std::clamp((30 - r) * 16, 0.0, 255.0));
      // AC_SRC_ALPHA expects colours already multiplied by alpha. x * 4 is at most 236, so red
      // stays below or equal to alpha, as does blue at a third of it.
      const std::uint32_t red = alpha * static_cast<std::uint32_t>(x * 4) / 255;
      ball.pixels[y * 60 + x] = alpha << 24 | red << 16 | alpha / 3;
    }
  }
  const BLENDFUNCTION whole{AC_SRC_OVER, 0, 255, AC_SRC_ALPHA};
  const BLENDFUNCTION faint{AC_SRC_OVER, 0, 90, AC_SRC_ALPHA};
  AlphaBlend(dc, 230, 395, 60, 60, ball.context, 0, 0, 60, 60, whole);
  AlphaBlend(dc, 270, 395, 60, 60, ball.context, 0, 0, 60, 60, faint);
  SetStretchBltMode(dc, HALFTONE);
  AlphaBlend(dc, 340, 405, 23, 23, ball.context, 0, 0, 60, 60, whole);
  StretchBlt(dc, 370, 395, 110, 55, dc, 10, 126, 220, 110, SRCCOPY);
  SetStretchBltMode(dc, BLACKONWHITE);
  // Enlarges about twice without averaging, after the halved copy beside it that used HALFTONE.
  StretchBlt(dc, 490, 395, 80, 55, dc, 10, 126, 40, 27, SRCCOPY);
}

void DrawStyles(Sheet& sheet) {
  const std::array<int, 5> sizes = {-9, -11, -12, -16, -24};
  Looks looks;
  int y = 480;
  for (const int size : sizes) {
    int x = 10;
    for (const bool italic : {false, true}) {
      for (const LONG weight : {FW_NORMAL, FW_BOLD}) {
        sheet.UseFont(size, weight, italic);
        // The large sizes get a shorter text so that it fits the 142 pixels that are compared.
        sheet.Say(x, y, size < -14 ? u"Plane 90\u00B0" : u"Measure 12.5\u00B0 (fjgy)");
        looks.Add(sheet, RECT{x, y, x + 142, y - size + 5}, 1);
        x += 145;
      }
    }
    // A box is -size + 5 high, so three pixels remain between rows. The last row, at 560, ends at
    // 589 of 600.
    y += -size + 8;
  }
  EXPECT_EQ(looks.Take(), "abcdefghijklmnopqrst");
}

}  // namespace

// The order matters: DrawClipped copies what DrawShapes has drawn, and each step inherits the
// context's state from the one before.
TEST(DrawingSheet, Drawing) {
  Sheet sheet(600, 600);
  DrawLineFans(sheet);
  DrawShapes(sheet);
  DrawMixes(sheet);
  DrawClipped(sheet);
  DrawStyles(sheet);
  sheet.Save("platform-drawing");
}

TEST(DrawingSheet, SystemLook) {
  Sheet sheet(600, 330);
  const HDC dc = sheet.context;
  const std::array cursors = {IDC_ARROW,    IDC_IBEAM,    IDC_WAIT,       IDC_CROSS,  IDC_UPARROW,
                              IDC_SIZENWSE, IDC_SIZENESW, IDC_SIZEWE,     IDC_SIZENS, IDC_SIZEALL,
                              IDC_NO,       IDC_HAND,     IDC_APPSTARTING};
  // Lies behind the second row of cursors, at 54 to 86, so that each is seen on light and on dark.
  const RECT dark{0, 50, 600, 90};
  FillRect(dc, &dark, static_cast<HBRUSH>(GetStockObject(DKGRAY_BRUSH)));
  Looks looks;
  for (const int y : {10, 54}) {
    for (std::size_t i = 0; i < cursors.size(); ++i) {
      const int x = 10 + static_cast<int>(i) * 45;
      DrawIconEx(dc, x, y, LoadCursorW(nullptr, cursors[i]), 0, 0, 0, nullptr, DI_NORMAL);
      looks.Add(sheet, RECT{x, y, x + 32, y + 32});
    }
  }
  int x = 10;
  for (const LPCWSTR icon :
       {IDI_APPLICATION, IDI_HAND, IDI_QUESTION, IDI_EXCLAMATION, IDI_ASTERISK}) {
    // A size of zero without DI_DEFAULTSIZE draws the icon at its own size; the next call scales
    // it to 16.
    DrawIconEx(dc, x, 100, LoadIconW(nullptr, icon), 0, 0, 0, nullptr, DI_NORMAL);
    DrawIconEx(dc, x + 40, 108, LoadIconW(nullptr, icon), 16, 16, 0, nullptr, DI_NORMAL);
    looks.Add(sheet, RECT{x, 100, x + 32, 132});
    looks.Add(sheet, RECT{x + 40, 108, x + 56, 124});
    x += 70;
  }
  // Two rows of 13 cursors and five icons in two sizes make 36.
  EXPECT_EQ(looks.Take(), "abcdefghijklmnopqrstuvwxyzABCDEFGHIJ");

  const RECT face{0, 145, 600, 330};
  FillRect(dc, &face, GetSysColorBrush(COLOR_BTNFACE));
  struct Control {
    UINT type;
    UINT state;
  };
  constexpr std::array<Control, 20> kControls = {{
      {DFC_CAPTION, DFCS_CAPTIONCLOSE},
      {DFC_CAPTION, DFCS_CAPTIONMIN},
      {DFC_CAPTION, DFCS_CAPTIONMAX},
      {DFC_CAPTION, DFCS_CAPTIONRESTORE},
      {DFC_MENU, DFCS_MENUARROW},
      {DFC_MENU, DFCS_MENUCHECK},
      {DFC_MENU, DFCS_MENUBULLET},
      {DFC_SCROLL, DFCS_SCROLLUP},
      {DFC_SCROLL, DFCS_SCROLLDOWN},
      {DFC_SCROLL, DFCS_SCROLLLEFT},
      {DFC_SCROLL, DFCS_SCROLLRIGHT},
      {DFC_SCROLL, DFCS_SCROLLCOMBOBOX | DFCS_PUSHED},
      {DFC_SCROLL, DFCS_SCROLLSIZEGRIP},
      {DFC_BUTTON, DFCS_BUTTONCHECK},
      {DFC_BUTTON, DFCS_BUTTONCHECK | DFCS_CHECKED},
      {DFC_BUTTON, DFCS_BUTTON3STATE | DFCS_CHECKED},
      {DFC_BUTTON, DFCS_BUTTONRADIO},
      {DFC_BUTTON, DFCS_BUTTONRADIO | DFCS_CHECKED},
      {DFC_BUTTON, DFCS_BUTTONPUSH},
      {DFC_BUTTON, DFCS_BUTTONPUSH | DFCS_PUSHED},
  }};
  // The first pass draws the controls as they are, the second draws them inactive in a row below.
  for (const UINT more : {0u, DFCS_INACTIVE}) {
    for (std::size_t i = 0; i < kControls.size(); ++i) {
      const int left = 10 + static_cast<int>(i) * 29;
      const int top = more ? 180 : 155;
      RECT rect{left, top, left + 18, top + 18};
      DrawFrameControl(dc, &rect, kControls[i].type, kControls[i].state | more);
      looks.Add(sheet, rect);
    }
  }
  // Forty letters for 20 controls in two states. The repeats are expected: inactive, the combo box
  // button looks like the scroll-down arrow ("C"), the size grip like its active self ("m"), and
  // the push button the same pressed or not ("K").
  EXPECT_EQ(looks.Take(), "abcdefghijklmnopqrstuvwxyzABCDECmFGHIJKK");
  int left = 10;
  for (const UINT edge : {EDGE_RAISED, EDGE_SUNKEN, EDGE_ETCHED, BDR_SUNKENOUTER}) {
    RECT rect{left, 210, left + 60, 240};
    DrawEdge(dc, &rect, edge, BF_RECT);
    looks.Add(sheet, rect);
    left += 70;
  }
  const RECT focus{300, 210, 380, 240};
  DrawFocusRect(dc, &focus);
  looks.Add(sheet, focus);
  EXPECT_EQ(looks.Take(), "abcde");

  // A single & underlines the next letter and && shows one &, except under DT_NOPREFIX, where both
  // appear as written.
  constexpr const char16_t* kText =
      u"&Create Plane: click the four &corners of a rectangle && drag a handle to resize";
  left = 10;
  for (const UINT format :
       {DT_WORDBREAK, DT_WORDBREAK | DT_CENTER, DT_WORDBREAK | DT_RIGHT,
        DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS, DT_WORDBREAK | DT_NOPREFIX}) {
    RECT rect{left, 250, left + 110, 320};
    FrameRect(dc, &rect, GetSysColorBrush(COLOR_BTNSHADOW));
    RECT inside{left + 2, 252, left + 108, 318};
    DrawTextW(dc, kText, -1, &inside, format);
    looks.Add(sheet, rect);
    left += 118;
  }
  EXPECT_EQ(looks.Take(), "abcde");
  sheet.Save("platform-look");
}

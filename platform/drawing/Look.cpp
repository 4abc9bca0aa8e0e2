// The system's colours, and the parts of windows and controls that it draws itself.
#include <array>

#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/Face.h"
#include "platform/drawing/Paint.h"

using namespace Platform;

namespace {

// Indexed by the COLOR_ constants, so the order must follow theirs. A missing entry would still
// compile: the later colours would shift and the last become black.
constexpr std::array<COLORREF, COLOR_INFOBK + 1> kColors = {
    RGB(200, 200, 200),  // scroll bar
    RGB(58, 110, 165),   // desktop
    RGB(49, 106, 197),   // active caption
    RGB(157, 169, 190),  // inactive caption
    RGB(255, 255, 255),  // menu
    RGB(255, 255, 255),  // window
    RGB(0, 0, 0),        // window frame
    RGB(0, 0, 0),        // menu text
    RGB(0, 0, 0),        // window text
    RGB(255, 255, 255),  // caption text
    RGB(240, 240, 240),  // active border
    RGB(240, 240, 240),  // inactive border
    RGB(171, 171, 171),  // application workspace
    RGB(49, 106, 197),   // highlight
    RGB(255, 255, 255),  // highlighted text
    RGB(240, 240, 240),  // button face
    RGB(160, 160, 160),  // button shadow
    RGB(109, 109, 109),  // grey text
    RGB(0, 0, 0),        // button text
    RGB(236, 240, 246),  // inactive caption text
    RGB(255, 255, 255),  // button highlight
    RGB(105, 105, 105),  // dark shadow
    RGB(227, 227, 227),  // light
    RGB(0, 0, 0),        // tool tip text
    RGB(255, 255, 225),  // tool tip
};

// The brush is shared and kept by GetSysColorBrush, so it must not be deleted here.
void Fill(HDC context, const RECT& rect, int color) {
  FillRect(context, &rect, GetSysColorBrush(color));
}

// One line of an edge around the rectangle, which then shrinks by it.
void DrawEdgeLine(HDC context, RECT& rect, UINT sides, int topLeft, int bottomRight) {
  // The shrunken rectangle is worked out first, as the fills need both the old and the new sides.
  // Sides not asked for neither draw nor shrink: 0,0,10,10 with all four becomes 1,1,9,9.
  RECT inner = rect;
  if (sides & BF_LEFT) ++inner.left;
  if (sides & BF_TOP) ++inner.top;
  if (sides & BF_RIGHT) --inner.right;
  if (sides & BF_BOTTOM) --inner.bottom;
  if (sides & BF_LEFT) Fill(context, {rect.left, rect.top, inner.left, rect.bottom}, topLeft);
  if (sides & BF_TOP) Fill(context, {rect.left, rect.top, rect.right, inner.top}, topLeft);
  // Right and bottom come after left and top, so the corners at the upper right and lower left
  // take the second colour.
  if (sides & BF_RIGHT)
    Fill(context, {inner.right, rect.top, rect.right, rect.bottom}, bottomRight);
  if (sides & BF_BOTTOM) {
    Fill(context, {rect.left, inner.bottom, rect.right, rect.bottom}, bottomRight);
  }
  rect = inner;
}

// Signs are small pictures of '#' pixels, lines ending with '/', drawn in the rectangle's middle.
constexpr const char* kCross = "##    ##/ ##  ## /  ####  /   ##   /  ####  / ##  ## /##    ##/";
// The blank rows count as height, so that centring the whole picture puts the bar low in the
// button.
constexpr const char* kMinimise =
    "        /        /        /        /        /        /######  /######  /";
constexpr const char* kMaximise =
    "#########/#########/#       #/#       #/#       #/#       #/#       #/#########/";
constexpr const char* kRestore =
    "  ######/  ######/  #    #/######  #/######  #/#    ###/#    #  /#    #  /######  /";
constexpr const char* kUp = "   #   /  ###  / ##### /#######/";
constexpr const char* kDown = "#######/ ##### /  ###  /   #   /";
constexpr const char* kLeft = "   #/  ##/ ###/####/ ###/  ##/   #/";
constexpr const char* kRight = "#   /##  /### /####/### /##  /#   /";
constexpr const char* kCheck = "      #/     ##/#   ###/## ### /#####  / ###   /  #    /";
constexpr const char* kDash = "#######/#######/";
constexpr const char* kBullet = " #### /######/######/######/######/ #### /";

// The first row gives the width, so the rows of a picture must be equally long, and the last needs
// its '/' to be counted. In a box of 13 by 13, the dash of 7 by 2 starts 3 pixels in and 5 down.
// Spaces leave what is beneath.
void DrawSign(HDC context, const RECT& rect, const char* rows, COLORREF color) {
  const std::string_view picture(rows);
  const int width = static_cast<int>(picture.find('/'));
  const int height = static_cast<int>(std::count(picture.begin(), picture.end(), '/'));
  const int left = rect.left + (rect.right - rect.left - width) / 2;
  POINT place{left, rect.top + (rect.bottom - rect.top - height) / 2};
  const HBRUSH brush = CreateSolidBrush(color);
  for (const char pixel : picture) {
    const RECT dot{place.x, place.y, place.x + 1, place.y + 1};
    if (pixel == '#') FillRect(context, &dot, brush);
    // A '/' goes back to the left end of the next row; other characters, drawn or not, move one
    // pixel on.
    place = pixel == '/' ? POINT{left, place.y + 1} : POINT{place.x + 1, place.y};
  }
  DeleteObject(brush);
}

Mood MoodIn(UINT state) {
  return MoodOf(state & DFCS_INACTIVE, state & DFCS_PUSHED, state & DFCS_HOT);
}

// Paints from back to front: the plain ground, the face unless the button is flat, then the sign
// in the ink of the same mood. A null sign leaves the button bare.
void DrawButton(HDC context, const RECT& rect, UINT state, const char* sign) {
  const Mood mood = MoodIn(state);
  Fill(context, rect, COLOR_BTNFACE);
  if (!(state & DFCS_FLAT)) DrawFace(context, rect, mood);
  if (sign) DrawSign(context, rect, sign, InkOn(mood));
}

// Diagonal ridges in the lower right corner.
void DrawSizeGrip(HDC context, const RECT& rect) {
  Fill(context, rect, COLOR_BTNFACE);
  // The grip grows no larger than 13 pixels and shrinks with a smaller rectangle.
  const int size = std::min({rect.right - rect.left, rect.bottom - rect.top, 13});
  for (int i = 1; i < size; ++i) {
    // i and j count from the right and bottom sides, starting at 1 because those sides lie just
    // outside. The limit on their sum cuts the square down to a triangle.
    for (int j = 1; i + j <= size; ++j) {
      static constexpr int kRidge[] = {COLOR_BTNSHADOW, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT, -1};
      // Pixels with equal i + j lie on one diagonal. The smallest sum is 2, so sums 2 and 3 are
      // shadow, 4 is highlight and 5 is a gap showing the face, then it repeats.
      const int color = kRidge[(i + j - 2) % 4];
      const int x = rect.right - i;
      const int y = rect.bottom - j;
      if (color >= 0) Fill(context, {x, y, x + 1, y + 1}, color);
    }
  }
}

// The box or disc of a check box or radio button, 13 pixels wide, in the middle.
void DrawCheckMark(HDC context, const RECT& rect, UINT state) {
  constexpr int kSize = 13;
  // In a rectangle smaller than 13 pixels the difference is negative and the box reaches beyond
  // it.
  const int left = rect.left + (rect.right - rect.left - kSize) / 2;
  const int top = rect.top + (rect.bottom - rect.top - kSize) / 2;
  const RECT box{left, top, left + kSize, top + kSize};
  const Mood mood = MoodIn(state);
  if (state & DFCS_BUTTONRADIO) {
    // The caller's pen, brush and mix mode are put back afterwards. RestoreDC comes before the
    // deletions, so that neither object is still selected when it goes.
    const int saved = SaveDC(context);
    const HPEN pen = CreatePen(PS_SOLID, 1, EdgeOf(mood));
    const HBRUSH inside = CreateSolidBrush(FieldColor(mood));
    // The disc must cover what is beneath, whatever mix mode the caller has set.
    SetROP2(context, R2_COPYPEN);
    SelectObject(context, pen);
    SelectObject(context, inside);
    Ellipse(context, box.left, box.top, box.right, box.bottom);
    RestoreDC(context, saved);
    DeleteObject(pen);
    DeleteObject(inside);
    if (state & DFCS_CHECKED) DrawSign(context, box, kBullet, InkOn(mood));
    return;
  }
  DrawField(context, box, mood);
  // The third state of a check box shows a dash in place of the tick.
  const bool isThird = (state & DFCS_BUTTON3STATE) != 0;
  if (state & DFCS_CHECKED) {
    DrawSign(context, box, isThird ? kDash : kCheck, InkOn(mood));
  }
}

// Ordered by the DFCS_SCROLL numbers: up, down, left, right. The combo box button is number 5 and
// shows the down arrow too; 4 only fills the gap.
constexpr std::array kScrollSigns = {kUp, kDown, kLeft, kRight, kDown, kDown};

// The low four bits of a state choose the sign, and the higher ones are flags such as pushed or
// inactive. A number past the list gives null, which callers take as no sign.
template <std::size_t Count>
const char* SignOf(const std::array<const char*, Count>& signs, UINT state) {
  const UINT index = state & 0xF;
  return index < Count ? signs[index] : nullptr;
}

}  // namespace

// A number without an arrow draws nothing.
void Platform::DrawArrow(HDC context, const RECT& rect, UINT arrow, COLORREF color) {
  if (const char* sign = SignOf(kScrollSigns, arrow)) DrawSign(context, rect, sign, color);
}

// An index outside the table gives 0, the same value as black.
COLORREF GetSysColor(int index) {
  return index >= 0 && index < static_cast<int>(kColors.size())
             ? kColors[static_cast<std::size_t>(index)]
             : 0;
}

// Each brush is made at its first use and then handed to every caller, so it is marked as stock
// rather than owned by one of them.
HBRUSH GetSysColorBrush(int index) {
  static std::array<HBRUSH, kColors.size()> brushes{};
  if (index < 0 || index >= static_cast<int>(brushes.size())) return nullptr;
  HBRUSH& brush = brushes[static_cast<std::size_t>(index)];
  if (!brush) {
    brush = CreateSolidBrush(GetSysColor(index));
    FindObject(brush)->isStock = true;
  }
  return brush;
}

// Inverts pixels instead of painting them, so a second call with the same rectangle removes the
// first one's marks.
BOOL DrawFocusRect(HDC context, const RECT* rect) {
  if (!context || !rect) return FALSE;
  Canvas canvas(context);
  const RECT outer = canvas.ToPixels(*rect);
  const auto invertEverySecond = [](std::uint32_t* pixels, int x, int y, int count) {
    // Picks the pixels whose x + y is even: a run starting at an odd sum skips its first one. The
    // dots thus stay in step around corners and however a side is split into runs.
    for (int i = (x + y) & 1; i < count; i += 2) pixels[i] ^= 0xFFFFFF;
  };
  if (IsEmpty(outer)) return TRUE;
  // The four strips never overlap. The top row owns its corners, the left and right columns start
  // below it, and the bottom row leaves out both ends. A corner inverted twice would disappear.
  canvas.Draw({outer.left, outer.top, outer.right, outer.top + 1}, invertEverySecond);
  canvas.Draw({outer.left, outer.top + 1, outer.left + 1, outer.bottom}, invertEverySecond);
  // In a rectangle one pixel wide, the right column would be the left one again and undo it.
  if (outer.right - outer.left > 1) {
    canvas.Draw({outer.right - 1, outer.top + 1, outer.right, outer.bottom}, invertEverySecond);
  }
  if (outer.bottom - outer.top > 1) {
    canvas.Draw({outer.left + 1, outer.bottom - 1, outer.right - 1, outer.bottom},
                invertEverySecond);
  }
  return TRUE;
}

// Draws up to two lines, the outer first, and the inner within what that leaves. A raised edge on
// all sides of 0,0,20,20 leaves 2,2,18,18. If both raised and sunken are asked for in one place,
// raised wins.
BOOL DrawEdge(HDC context, RECT* rect, UINT edge, UINT flags) {
  if (!context || !rect) return FALSE;
  RECT inner = *rect;
  if (edge & BDR_RAISEDOUTER) {
    DrawEdgeLine(context, inner, flags, COLOR_3DLIGHT, COLOR_3DDKSHADOW);
  } else if (edge & BDR_SUNKENOUTER) {
    DrawEdgeLine(context, inner, flags, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT);
  }
  if (edge & BDR_RAISEDINNER) {
    DrawEdgeLine(context, inner, flags, COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW);
  } else if (edge & BDR_SUNKENINNER) {
    DrawEdgeLine(context, inner, flags, COLOR_3DDKSHADOW, COLOR_3DLIGHT);
  }
  // Fills only what the lines have left, so it doesn't cover them.
  if (flags & BF_MIDDLE) Fill(context, inner, COLOR_BTNFACE);
  // Without this flag the caller's rectangle stays as it was.
  if (flags & BF_ADJUST) *rect = inner;
  return TRUE;
}

BOOL DrawFrameControl(HDC context, RECT* rect, UINT type, UINT state) {
  // Both lists follow the numbers of the DFCS_CAPTION and DFCS_MENU constants, so their order
  // matters. The help button's number lies past the first list and gets a face without a sign.
  static constexpr std::array kCaptionSigns = {kCross, kMinimise, kMaximise, kRestore};
  static constexpr std::array kMenuSigns = {kRight, kCheck, kBullet};
  if (!context || !rect) return FALSE;
  switch (type) {
    case DFC_CAPTION:
      DrawButton(context, *rect, state, SignOf(kCaptionSigns, state));
      return TRUE;
    case DFC_MENU:
      // Menu signs are drawn alone, without a ground, so the menu's own background shows through.
      if (const char* sign = SignOf(kMenuSigns, state)) {
        DrawSign(context, *rect, sign,
                 GetSysColor(state & DFCS_INACTIVE ? COLOR_GRAYTEXT : COLOR_BTNTEXT));
      }
      return TRUE;
    case DFC_SCROLL:
      // Asked first, because the grip has no entry among the scroll signs and would come out as an
      // empty button.
      if (state & DFCS_SCROLLSIZEGRIP) {
        DrawSizeGrip(context, *rect);
      } else {
        DrawButton(context, *rect, state, SignOf(kScrollSigns, state));
      }
      return TRUE;
    case DFC_BUTTON:
      // Only push buttons have a face here; the other kinds are check boxes and radio buttons,
      // drawn without touching the space around the mark.
      if (state & DFCS_BUTTONPUSH) {
        DrawButton(context, *rect, state, nullptr);
      } else {
        DrawCheckMark(context, *rect, state);
      }
      return TRUE;
    case DFC_FIELD:
      DrawField(context, *rect, MoodIn(state));
      return TRUE;
    // An unknown type draws nothing and reports failure.
    default:
      return FALSE;
  }
}

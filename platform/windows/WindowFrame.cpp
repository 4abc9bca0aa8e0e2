/*
 * Derives a window's borders, title bar and caption boxes from its style bits, draws them, finds
 * the part under a point, and runs the mouse loops for pressing a box, moving and sizing. Drawing,
 * hit testing and the client area take their sizes from the same MeasuresOf, so a new measure
 * belongs there. FollowMouse is a nested message loop that still dispatches other messages, and
 * these may destroy the window; code that runs during or after it therefore holds a handle and
 * looks the window up again.
 */
#include "platform/windows/WindowFrame.h"

#include <algorithm>
#include <array>
#include <functional>

#include "platform/Drawing.h"
#include "platform/drawing/Blending.h"
#include "platform/drawing/Face.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/WindowPlace.h"

namespace Platform {
namespace {

struct Measures {
  int border = 0;  // on all four sides
  int caption = 0;
  int edge = 0;  // sunken, around the client area
};

// The first matching style sets the border, so WS_THICKFRAME wins over the thinner ones.
// WS_CAPTION with WS_EX_TOOLWINDOW and WS_EX_CLIENTEDGE, for example, gives border 3, caption 18
// and edge 2.
Measures MeasuresOf(DWORD style, DWORD exStyle) {
  Measures measures;
  // WS_CAPTION is WS_BORDER and WS_DLGFRAME together. Without the comparison, a window with only a
  // thin border would get a title bar.
  const bool captioned = (style & WS_CAPTION) == WS_CAPTION;
  if (style & WS_THICKFRAME) {
    measures.border = GetSystemMetrics(SM_CXSIZEFRAME);
  } else if (style & WS_DLGFRAME || exStyle & WS_EX_DLGMODALFRAME) {
    measures.border = 3;
  } else if (style & WS_BORDER) {
    measures.border = 1;
  }
  if (captioned)
    measures.caption = exStyle & WS_EX_TOOLWINDOW ? 18 : GetSystemMetrics(SM_CYCAPTION);
  if (exStyle & WS_EX_CLIENTEDGE) measures.edge = 2;
  return measures;
}

Measures MeasuresOf(const Window& window) {
  // With all measures zero, the client area takes up the whole window.
  if (FillsDesktop(window)) return {};
  // Minimized, every window has a title bar.
  const DWORD caption = window.style & WS_MINIMIZE ? WS_CAPTION : 0;
  return MeasuresOf(window.style | caption, window.exStyle);
}

RECT WholeOf(const Window& window) { return {0, 0, window.Width(), window.Height()}; }

// Has no height when the window has no title bar.
RECT CaptionOf(const Window& window) {
  const Measures measures = MeasuresOf(window);
  RECT caption = Inset(WholeOf(window), measures.border);
  caption.bottom = caption.top + measures.caption;
  return caption;
}

struct Box {
  int part = HTNOWHERE;
  RECT rect{};  // from the window's corner
};

// Right to left; parts that the window lacks are HTNOWHERE.
std::array<Box, 3> BoxesOf(const Window& window) {
  const RECT caption = CaptionOf(window);
  const int height = caption.bottom - caption.top;
  const std::array<std::pair<int, DWORD>, 3> kParts{
      {{HTCLOSE, WS_SYSMENU}, {HTMAXBUTTON, WS_MAXIMIZEBOX}, {HTMINBUTTON, WS_MINIMIZEBOX}}};
  std::array<Box, 3> boxes;
  int right = caption.right;
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const auto [part, style] = kParts[i];
    // Without WS_SYSMENU there are no boxes at all, whatever the other bits say. A skipped box
    // takes no room, so the next one moves to the right.
    if (!(window.style & WS_SYSMENU) || !(window.style & style)) continue;
    // A box is 2 pixels wider than the caption is high. With a caption of 18 ending at 200, the
    // first box spans 180 to 200 and the next one ends at 180.
    boxes[i] = {part, {right - height - 2, caption.top, right, caption.bottom}};
    right = boxes[i].rect.left;
  }
  return boxes;
}

void DrawCross(HDC context, int x, int y, int size) {
  // Each stroke is drawn twice, one pixel apart, to look two pixels thick. LineTo leaves out its
  // end point, so the ends lie one step beyond the last pixel wanted: both strokes cover rows y to
  // y + size - 1.
  for (int shift : {0, 1}) {
    MoveToEx(context, x + shift, y, nullptr);
    LineTo(context, x + shift + size, y + size);
    MoveToEx(context, x + shift, y + size - 1, nullptr);
    LineTo(context, x + shift + size, y - 1);
  }
}

void DrawSign(HDC context, const Box& box, bool maximized, COLORREF color) {
  constexpr int kSize = 8;
  // Centres the sign: in a box from 180 to 200 it starts at (180 + 200 - 8) / 2 = 186.
  const int x = (box.rect.left + box.rect.right - kSize) / 2;
  const int y = (box.rect.top + box.rect.bottom - kSize) / 2;
  switch (box.part) {
    case HTCLOSE: {
      const HPEN pen = CreatePen(static_cast<int>(PS_SOLID), 1, color);
      const HGDIOBJ before = SelectObject(context, pen);
      DrawCross(context, x, y, kSize);
      // The pen must be out of the context before it is deleted.
      SelectObject(context, before);
      DeleteObject(pen);
      break;
    }
    case HTMAXBUTTON:
      if (maximized) {
        Outline(context, {x + 2, y, x + 9, y + 7}, color);
        Outline(context, {x, y + 2, x + 7, y + 9}, color);
      } else {
        Outline(context, {x, y, x + 9, y + 9}, color);
        FillWith(context, {x, y + 1, x + 9, y + 2}, color);
      }
      break;
    case HTMINBUTTON:
      FillWith(context, {x, y + 6, x + 9, y + 8}, color);
      break;
    default:
      break;
  }
}

// A negative height asks for the size of the characters without the internal leading. The caller
// owns the font and has to delete it.
HFONT MakeCaptionFont(bool isTool) {
  LOGFONTW font{};
  font.lfHeight = isTool ? -10 : -12;
  font.lfWeight = FW_BOLD;
  font.lfCharSet = DEFAULT_CHARSET;
  // Copies no terminator; the zeroed structure already supplies it.
  std::ranges::copy(std::u16string_view(u"Tahoma"), font.lfFaceName);
  return CreateFontIndirectW(&font);
}

void DrawTitle(HDC context, const Window& window, RECT room, COLORREF color) {
  const HFONT font = MakeCaptionFont(window.exStyle & WS_EX_TOOLWINDOW);
  const HGDIOBJ before = SelectObject(context, font);
  SetBkMode(context, TRANSPARENT);
  SetTextColor(context, color);
  room.left += 6;
  room.right -= 4;
  // DT_NOPREFIX shows an ampersand in the title as it is, instead of underlining the next letter.
  DrawTextW(context, window.title.c_str(), -1, &room,
            DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
  SelectObject(context, before);
  DeleteObject(font);
}

void DrawCaption(HDC context, const Window& window, int pressedPart) {
  const RECT caption = CaptionOf(window);
  const bool active = window.drawnActive;
  const COLORREF ground = GetSysColor(active ? COLOR_ACTIVECAPTION : COLOR_INACTIVECAPTION);
  const COLORREF text = GetSysColor(active ? COLOR_CAPTIONTEXT : COLOR_INACTIVECAPTIONTEXT);
  FillWith(context, caption, ground);
  RECT room = caption;
  // The boxes come from right to left, so the room ends at the leftmost one and the title cannot
  // run beneath them.
  for (const Box& box : BoxesOf(window)) {
    if (box.part == HTNOWHERE) continue;
    // Passing HTNOWHERE as the pressed part presses nothing, since such boxes were skipped just
    // above.
    if (box.part == pressedPart) FillWith(context, box.rect, Between(ground, text, 30, 100));
    DrawSign(context, box, window.style & WS_MAXIMIZE, text);
    room.right = box.rect.left;
  }
  DrawTitle(context, window, room, text);
}

// Built from one-pixel outlines, from the outside in. Width 3 gives one line in the shadow colour
// and two in the face colour; width 1 is a single line in the window frame colour.
void DrawBorder(HDC context, const Window& window, int width) {
  const RECT whole = WholeOf(window);
  const COLORREF line = GetSysColor(width == 1 ? COLOR_WINDOWFRAME : COLOR_BTNSHADOW);
  Outline(context, whole, line);
  for (int i = 1; i < width; ++i) Outline(context, Inset(whole, i), GetSysColor(COLOR_BTNFACE));
}

void DrawFrameWith(Window& window, int pressedPart) {
  const Measures measures = MeasuresOf(window);
  const HDC context = GetWindowDC(window.handle);
  ResetWindowContext(context);
  if (measures.border) DrawBorder(context, window, measures.border);
  if (measures.caption) DrawCaption(context, window, pressedPart);
  if (measures.edge) {
    RECT edge = Inset(WholeOf(window), measures.border);
    edge.top += measures.caption;
    FillRect(context, &edge, GetSysColorBrush(COLOR_BTNFACE));
    DrawField(context, edge, Mood::kRest);
  }
  ReleaseDC(window.handle, context);
}

// Calls `moved` for every move until the button is released. False when it was called off.
bool FollowMouse(HWND window, const std::function<void(POINT)>& moved) {
  // With the capture, moves outside the window arrive here too. Losing it to another window ends
  // the loop as called off.
  SetCapture(window);
  bool released = false;
  MSG message;
  while (!released && GetCapture() == window) {
    // GetMessageW returns zero for WM_QUIT. It is posted again with its exit code, so that the
    // outer message loop gets to see it and ends as well.
    if (!GetMessageW(&message, nullptr, 0, 0)) {
      PostQuitMessage(static_cast<int>(message.wParam));
      break;
    }
    const bool isMouse = message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST;
    const bool isKey = message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST;
    if (message.message == WM_MOUSEMOVE) moved(message.pt);
    if (message.message == WM_LBUTTONUP) released = true;
    if (message.message == WM_KEYDOWN && message.wParam == VK_ESCAPE) break;
    // Mouse and key messages stop here, so no window reacts to them during the drag. The rest is
    // dispatched, which keeps painting and timers going.
    if (!isMouse && !isKey) DispatchMessageW(&message);
  }
  // Another window may have taken the capture meanwhile, and it must keep it.
  if (GetCapture() == window) ReleaseCapture();
  return released;
}

// SetWindowPos wants places relative to the parent's client area, while drags work in screen
// coordinates. The window must have a parent, which the root window lacks.
RECT InParent(const Window& window, const RECT& screenRect) {
  const POINT corner = ClientCorner(*window.parent);
  return Moved(screenRect, {-corner.x, -corner.y});
}

void PutAt(HWND handle, const RECT& screenFrame) {
  const Window* window = FindWindowOf(handle);
  // The message sent just before may have ended the window.
  if (!window) return;
  const RECT frame = InParent(*window, screenFrame);
  SetWindowPos(handle, nullptr, frame.left, frame.top, frame.right - frame.left,
               frame.bottom - frame.top, SWP_NOZORDER | SWP_NOACTIVATE);
}

// A drag of the frame. `change` makes the new frame from the first one and the mouse's way.
void DragFrame(HWND handle, UINT notice, WPARAM edge,
               const std::function<RECT(RECT first, POINT way)>& change) {
  const Window* window = FindWindowOf(handle);
  // If the button is already up, its WM_LBUTTONUP has gone by and the loop would wait for one that
  // does not come.
  if (!window || !(GetKeyState(VK_LBUTTON) & 0x8000)) return;
  const RECT first = ScreenFrame(*window);
  POINT grabbed;
  GetCursorPos(&grabbed);
  SendMessageW(handle, WM_ENTERSIZEMOVE, 0, 0);
  const bool done = FollowMouse(handle, [&](POINT point) {
    // Works from the first frame and the whole way since the grab, not from the last step. What
    // limits or the window changed in one step therefore does not add up over the drag.
    RECT frame = change(first, {point.x - grabbed.x, point.y - grabbed.y});
    // The window may alter the frame through this pointer before it is applied.
    SendMessageW(handle, notice, edge, reinterpret_cast<LPARAM>(&frame));
    PutAt(handle, frame);
  });
  // After Escape, a quit or a lost capture the window returns to where it began. WM_EXITSIZEMOVE
  // follows in either case, to match the WM_ENTERSIZEMOVE above.
  if (!done) PutAt(handle, first);
  SendMessageW(handle, WM_EXITSIZEMOVE, 0, 0);
}

bool SizesLeft(WPARAM edge) {
  return edge == WMSZ_LEFT || edge == WMSZ_TOPLEFT || edge == WMSZ_BOTTOMLEFT;
}
bool SizesRight(WPARAM edge) {
  return edge == WMSZ_RIGHT || edge == WMSZ_TOPRIGHT || edge == WMSZ_BOTTOMRIGHT;
}
// Relies on the order of the constants: the three top edges are 3 to 5, the three bottom ones 6 to
// 8.
bool SizesTop(WPARAM edge) { return edge >= WMSZ_TOP && edge <= WMSZ_TOPRIGHT; }
bool SizesBottom(WPARAM edge) { return edge >= WMSZ_BOTTOM; }

// The side opposite the dragged one stays put, even when the limits cut in. Dragging the left edge
// of a frame from 100 to 400 by 250 asks for a width of 50; with a minimum of 120, the left edge
// stops at 400 - 120 = 280.
RECT Sized(const RECT& first, POINT way, WPARAM edge, const MINMAXINFO& limits) {
  const int dx = SizesLeft(edge) ? -way.x : SizesRight(edge) ? way.x : 0;
  const int dy = SizesTop(edge) ? -way.y : SizesBottom(edge) ? way.y : 0;
  const SIZE size =
      WithinLimits(limits, {first.right - first.left + dx, first.bottom - first.top + dy});
  RECT frame = first;
  (SizesLeft(edge) ? frame.left : frame.right) =
      SizesLeft(edge) ? first.right - size.cx : first.left + size.cx;
  (SizesTop(edge) ? frame.top : frame.bottom) =
      SizesTop(edge) ? first.bottom - size.cy : first.top + size.cy;
  return frame;
}

// The handle under a point of the sizing border; corners reach along the sides.
int SizingPart(const RECT& whole, int border, POINT point) {
  constexpr int kCorner = 16;
  const RECT inner = Inset(whole, border);
  if (Holds(inner, point)) return HTNOWHERE;
  // The corner zones are measured apart from the border's width. In a window 200 wide with a
  // border of 4, the point (10, 2) is the top left corner and (50, 2) the top side.
  const RECT middle = Inset(whole, kCorner);
  const int column = point.x < middle.left ? 0 : point.x >= middle.right ? 2 : 1;
  const int row = point.y < middle.top ? 0 : point.y >= middle.bottom ? 2 : 1;
  constexpr int kParts[3][3] = {{HTTOPLEFT, HTTOP, HTTOPRIGHT},
                                {HTLEFT, HTBORDER, HTRIGHT},
                                {HTBOTTOMLEFT, HTBOTTOM, HTBOTTOMRIGHT}};
  return kParts[row][column];
}

}  // namespace

RECT ClientInFrame(const Window& window, const RECT& frame) {
  const Measures measures = MeasuresOf(window);
  RECT client = Inset(frame, measures.border);
  client.top += measures.caption;
  client = Inset(client, measures.edge);
  // A frame smaller than its borders gives an empty client area, not a negative one: 4 wide with a
  // border of 3 has left 3 and right 1, so right becomes 3.
  client.right = std::max(client.right, client.left);
  client.bottom = std::max(client.bottom, client.top);
  return client;
}

int PartAt(const Window& window, POINT screenPoint) {
  const POINT corner = ScreenCorner(window);
  const POINT point{screenPoint.x - corner.x, screenPoint.y - corner.y};
  const RECT whole = WholeOf(window);
  if (!Holds(whole, point)) return HTNOWHERE;
  if (Holds(window.client, point)) return HTCLIENT;
  // A minimized or maximized window offers no sizing handles; its border ends up as HTBORDER
  // below.
  if (window.style & WS_THICKFRAME && !(window.style & (WS_MINIMIZE | WS_MAXIMIZE))) {
    const int part = SizingPart(whole, MeasuresOf(window).border, point);
    if (part != HTNOWHERE) return part;
  }
  for (const Box& box : BoxesOf(window)) {
    if (box.part != HTNOWHERE && Holds(box.rect, point)) return box.part;
  }
  return Holds(CaptionOf(window), point) ? HTCAPTION : HTBORDER;
}

void DrawFrame(Window& window) { DrawFrameWith(window, HTNOWHERE); }

bool TrackCaptionBox(HWND handle, int part) {
  bool inside = true;
  // Looks the window up at each drawing, because messages dispatched during the loop may have
  // destroyed it.
  const auto draw = [&] {
    if (Window* window = FindWindowOf(handle)) DrawFrameWith(*window, inside ? part : HTNOWHERE);
  };
  draw();
  const bool released = FollowMouse(handle, [&](POINT point) {
    const Window* window = FindWindowOf(handle);
    const bool isInside = window && PartAt(*window, point) == part;
    // Redraws only when the mouse crosses the edge of the box, not at every move.
    if (isInside == inside) return;
    inside = isInside;
    draw();
  });
  // Kept before `inside` is cleared, which makes the last drawing show the box released. Escape
  // over the box yields false, since the button was not released.
  const bool chosen = released && inside;
  inside = false;
  draw();
  return chosen;
}

void MoveByMouse(HWND window) {
  if (IsZoomed(window)) return;
  DragFrame(window, WM_MOVING, 0, [](RECT first, POINT way) { return Moved(first, way); });
}

void SizeByMouse(HWND handle, WPARAM edge) {
  Window* window = FindWindowOf(handle);
  if (!window) return;
  // Read once, so the same limits hold for the whole drag.
  const MINMAXINFO limits = LimitsOf(*window);
  DragFrame(handle, WM_SIZING, edge,
            [&limits, edge](RECT first, POINT way) { return Sized(first, way, edge, limits); });
}

}  // namespace Platform

// The reverse of ClientInFrame for a window not yet made, going by styles alone; the menu argument
// plays no part. A client area of {0, 0, 200, 100} with WS_CAPTION and WS_EX_TOOLWINDOW becomes
// {-3, -21, 203, 103}.
BOOL AdjustWindowRectEx(RECT* rect, DWORD style, BOOL, DWORD exStyle) {
  if (!rect) return FALSE;
  const Platform::Measures measures = Platform::MeasuresOf(style, exStyle);
  *rect = Platform::Inset(*rect, -(measures.border + measures.edge));
  rect->top -= measures.caption;
  return TRUE;
}

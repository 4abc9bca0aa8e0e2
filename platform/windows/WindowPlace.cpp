#include "platform/windows/WindowPlace.h"

#include <algorithm>
#include <optional>

#include "platform/system/Failure.h"
#include "platform/windows/Activation.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Painting.h"

namespace Platform {
namespace {

int WidthOf(const RECT& rect) { return rect.right - rect.left; }
int HeightOf(const RECT& rect) { return rect.bottom - rect.top; }
SIZE SizeOf(const RECT& rect) { return {WidthOf(rect), HeightOf(rect)}; }

// Where a maximized window goes, in its parent's coordinates.
RECT RoomOf(const Window& window) {
  return window.IsTopLevel() ? MonitorOf(ScreenFrame(window)).workArea
                             : ClientRegion(*window.parent).Bounds();
}

// What a change of place leaves to be drawn.
struct Look {
  bool shown = false;
  RECT frame{};
  RECT client{};
  std::vector<Window*> order;
};

Look LookOf(const Window& window) {
  return {IsShown(window), window.frame, window.client, window.parent->children};
}

bool RedrawsOnResize(const Window& window, const Look& before) {
  const UINT style = window.windowClass->info.style;
  return (style & CS_HREDRAW && WidthOf(before.client) != WidthOf(window.client)) ||
         (style & CS_VREDRAW && HeightOf(before.client) != HeightOf(window.client));
}

void RedrawTopLevel(Window& window, const Look& before, bool mayPaint) {
  const bool shown = IsShown(window);
  if (before.shown) DamageDesktop(before.frame);
  if (shown) DamageDesktop(window.frame);
  if (window.parent->children != before.order) DamageDesktop(DesktopBounds());
  FitSurface(window);
  AimContexts(window);
  if (!shown) {
    ForgetUpdates(window);
    return;
  }
  const bool resized = SizeOf(before.frame).cx != window.Width() ||
                       SizeOf(before.frame).cy != window.Height() ||
                       !SameRect(before.client, window.client);
  if (!mayPaint || (before.shown && !resized)) return;
  const bool sameCorner =
      before.client.left == window.client.left && before.client.top == window.client.top;
  if (!before.shown || !sameCorner || RedrawsOnResize(window, before)) {
    RepaintAll(window);
    return;
  }
  DrawFrameNow(window);
  Region bare = ClientRegion(window);
  bare.Subtract(Region(RECT{0, 0, WidthOf(before.client), HeightOf(before.client)}));
  InvalidateWithChildren(window, bare);
}

void RedrawChild(Window& window, const Look& before, bool mayPaint) {
  AimContexts(TopLevelOf(window));
  if (!IsShown(window)) ForgetUpdates(window);
  if (!mayPaint) return;
  if (before.shown) {
    Window& parent = *window.parent;
    InvalidateWithChildren(parent, Region(before.frame));
  }
  if (IsShown(window)) RepaintAll(window);
}

void Redraw(Window& window, const Look& before, bool mayPaint) {
  if (window.IsTopLevel()) {
    RedrawTopLevel(window, before, mayPaint);
  } else if (before.shown || IsShown(window)) {
    RedrawChild(window, before, mayPaint);
  }
}

void SetTopmost(Window& window, HWND after) {
  if (after == HWND_TOPMOST) window.exStyle |= WS_EX_TOPMOST;
  if (after == HWND_NOTOPMOST) window.exStyle &= ~WS_EX_TOPMOST;
}

void Reorder(Window& window, HWND after) {
  SetTopmost(window, after);
  if (after == HWND_TOP || after == HWND_TOPMOST || after == HWND_NOTOPMOST) {
    RaiseWindow(window);
  } else if (after != window.handle) {
    PlaceBehind(window, after);
  }
}

// Drops from the request what would change nothing.
void Simplify(const Window& window, WINDOWPOS& place) {
  if (place.flags & SWP_NOMOVE) {
    place.x = window.frame.left;
    place.y = window.frame.top;
  }
  if (place.flags & SWP_NOSIZE) {
    place.cx = window.Width();
    place.cy = window.Height();
  }
  place.cx = std::max(place.cx, 0);
  place.cy = std::max(place.cy, 0);
  if (place.x == window.frame.left && place.y == window.frame.top) place.flags |= SWP_NOMOVE;
  if (place.cx == window.Width() && place.cy == window.Height()) place.flags |= SWP_NOSIZE;
  place.flags &= ~(window.style & WS_VISIBLE ? SWP_SHOWWINDOW : SWP_HIDEWINDOW);
}

// Carries out what the window has agreed to.
BOOL Place(Window& window, WINDOWPOS place) {
  Simplify(window, place);
  const Look before = LookOf(window);
  const POINT cornerBefore = ClientCorner(window);
  if (!(place.flags & SWP_NOZORDER)) {
    Reorder(window, place.hwndInsertAfter);
    if (window.parent->children == before.order) place.flags |= SWP_NOZORDER;
  }
  const RECT frame{place.x, place.y, place.x + place.cx, place.y + place.cy};
  if (place.flags & SWP_SHOWWINDOW) window.style |= WS_VISIBLE;  // the frame may depend on it
  if (!(place.flags & SWP_NOSIZE) || place.flags & SWP_FRAMECHANGED) {
    const RECT client = AskClientArea(window, frame, TRUE);
    if (!window.alive) return FALSE;
    window.client = client;
  }
  window.frame = frame;
  if (!(window.style & (WS_MINIMIZE | WS_MAXIMIZE))) window.normalFrame = frame;
  if (place.flags & SWP_HIDEWINDOW) window.style &= ~WS_VISIBLE;
  Redraw(window, before, !(place.flags & SWP_NOREDRAW));
  if (!window.alive) return FALSE;
  if (place.flags & SWP_HIDEWINDOW) LetGoOf(window);

  const bool activates = !(place.flags & SWP_NOACTIVATE) && window.IsTopLevel() && IsShown(window);
  if (activates) Activate(&window, false);
  constexpr UINT kNothing = SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER;
  constexpr UINT kSomething = SWP_SHOWWINDOW | SWP_HIDEWINDOW | SWP_FRAMECHANGED;
  if (!window.alive) return FALSE;
  if ((place.flags & kNothing) == kNothing && !(place.flags & kSomething)) return TRUE;

  const POINT corner = ClientCorner(window);
  const bool firstShow = place.flags & SWP_SHOWWINDOW && !window.sizeTold;
  if (firstShow) window.sizeTold = true;
  const SIZE sizeBefore = SizeOf(before.client);
  const SIZE size = SizeOf(window.client);
  if (!firstShow && size.cx == sizeBefore.cx && size.cy == sizeBefore.cy) {
    place.flags |= kClientSizeSame;
  }
  if (!firstShow && corner.x == cornerBefore.x && corner.y == cornerBefore.y) {
    place.flags |= kClientPlaceSame;
  }
  SendMessageW(window.handle, WM_WINDOWPOSCHANGED, 0, reinterpret_cast<LPARAM>(&place));
  return TRUE;
}

// A minimized window is a short title bar; they line up from the bottom left.
RECT MinimizedPlace(const Window& window) {
  constexpr int kWidth = 160;
  const RECT room = RoomOf(window);
  RECT frame{0, 0, 0, 0};
  AdjustWindowRectEx(&frame, window.style | WS_CAPTION, FALSE, window.exStyle);
  const int height = HeightOf(frame);
  const int columns = std::max(WidthOf(room) / kWidth, 1);
  for (int slot = 0;; ++slot) {
    const int left = room.left + slot % columns * kWidth;
    const int bottom = room.bottom - slot / columns * height;
    const RECT place{left, bottom - height, left + kWidth, bottom};
    const auto taken = [&](const Window* other) {
      return other != &window && other->style & WS_MINIMIZE && SameRect(other->frame, place);
    };
    if (std::ranges::none_of(window.parent->children, taken)) return place;
  }
}

// Hides with their owner the windows that a minimized one owns, or brings them back.
void ShowOwned(HWND owner, bool show) {
  for (HWND handle : HandlesOf(RootWindow().children)) {
    Window* window = FindWindowOf(handle);
    if (!window || window->owner != owner) continue;
    if (show ? !window->hiddenWithOwner : !(window->style & WS_VISIBLE)) continue;
    window->hiddenWithOwner = !show;
    SendMessageW(handle, WM_SHOWWINDOW, show, show ? SW_PARENTOPENING : SW_PARENTCLOSING);
    SetWindowPos(handle, nullptr, 0, 0, 0, 0,
                 SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE |
                     (show ? SWP_SHOWWINDOW : SWP_HIDEWINDOW));
  }
}

// `state` is WS_MINIMIZE, WS_MAXIMIZE or 0. Answers the window's new frame.
RECT ChangeState(Window& window, DWORD state) {
  constexpr DWORD kStates = WS_MINIMIZE | WS_MAXIMIZE;
  if (state == 0 && window.style & WS_MINIMIZE && window.maximizedBefore) state = WS_MAXIMIZE;
  window.maximizedBefore = state == WS_MINIMIZE && window.style & WS_MAXIMIZE;
  RECT place = window.normalFrame;
  if (state == WS_MAXIMIZE) place = MaximizedPlace(window);
  if (state == WS_MINIMIZE) place = MinimizedPlace(window);
  window.style = (window.style & ~kStates) | state;
  return place;
}

struct ShowPlan {
  std::optional<DWORD> state;  // to change to
  UINT flags = SWP_SHOWWINDOW;
};

ShowPlan PlanFor(const Window& window, int command) {
  const UINT quietly = SWP_SHOWWINDOW | SWP_NOACTIVATE | SWP_NOZORDER;
  const DWORD present = window.style & (WS_MINIMIZE | WS_MAXIMIZE);
  switch (command) {
    case SW_SHOWMINIMIZED:
      return {WS_MINIMIZE};
    case SW_MINIMIZE:
    case SW_SHOWMINNOACTIVE:
      return {WS_MINIMIZE, quietly};
    case SW_SHOWMAXIMIZED:
      return {WS_MAXIMIZE};
    case SW_SHOWNORMAL:
    case SW_RESTORE:
      return {present ? std::optional<DWORD>(0) : std::nullopt};
    case SW_SHOWNOACTIVATE:
      return {present ? std::optional<DWORD>(0) : std::nullopt, SWP_SHOWWINDOW | SWP_NOACTIVATE};
    case SW_SHOWNA:
      return {std::nullopt, quietly};
    default:
      return {};
  }
}

void Hide(Window& window) {
  SendMessageW(window.handle, WM_SHOWWINDOW, FALSE, 0);
  if (!window.alive) return;
  SetWindowPos(window.handle, nullptr, 0, 0, 0, 0,
               SWP_HIDEWINDOW | SWP_NOMOVE | SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
  ActivateAnother(window);
}

}  // namespace

RECT MaximizedPlace(Window& window) {
  const RECT room = RoomOf(window);
  const MINMAXINFO limits = LimitsOf(window);
  RECT place{room.left + limits.ptMaxPosition.x, room.top + limits.ptMaxPosition.y, 0, 0};
  // A window that may grow to the room's size or past it fills the room.
  place.right = std::min(place.left + limits.ptMaxSize.x, room.right);
  place.bottom = std::min(place.top + limits.ptMaxSize.y, room.bottom);
  return place;
}

bool HasSizeLimits(const Window& window) {
  return window.style & WS_THICKFRAME || !(window.style & (WS_POPUP | WS_CHILD));
}

MINMAXINFO LimitsOf(Window& window) {
  const RECT room = RoomOf(window);
  const RECT desktop = DesktopBounds();
  RECT frame{};
  AdjustWindowRectEx(&frame, window.style, FALSE, window.exStyle);
  const bool captioned = (window.style & WS_CAPTION) == WS_CAPTION;
  MINMAXINFO limits{};
  limits.ptMaxSize = {WidthOf(room), HeightOf(room)};
  limits.ptMinTrackSize = {captioned ? GetSystemMetrics(SM_CXMIN) : WidthOf(frame),
                           HeightOf(frame)};
  limits.ptMaxTrackSize = {WidthOf(desktop) + WidthOf(frame), HeightOf(desktop) + HeightOf(frame)};
  SendMessageW(window.handle, WM_GETMINMAXINFO, 0, reinterpret_cast<LPARAM>(&limits));
  return limits;
}

SIZE WithinLimits(const MINMAXINFO& limits, SIZE size) {
  return {std::max(std::min(size.cx, limits.ptMaxTrackSize.x), limits.ptMinTrackSize.x),
          std::max(std::min(size.cy, limits.ptMaxTrackSize.y), limits.ptMinTrackSize.y)};
}

RECT AskClientArea(Window& window, const RECT& frame, BOOL withDetails) {
  NCCALCSIZE_PARAMS details{{frame, window.frame, window.client}, nullptr};
  SendMessageW(window.handle, WM_NCCALCSIZE, static_cast<WPARAM>(withDetails),
               reinterpret_cast<LPARAM>(&details));
  RECT client = Moved(details.rgrc[0], {-frame.left, -frame.top});
  client.right = std::max(client.right, client.left);
  client.bottom = std::max(client.bottom, client.top);
  return client;
}

WPARAM SizeKind(const Window& window) {
  if (window.style & WS_MINIMIZE) return SIZE_MINIMIZED;
  // One that fills the desktop can be sized as little as a maximized one.
  return window.style & WS_MAXIMIZE || FillsDesktop(window) ? SIZE_MAXIMIZED : SIZE_RESTORED;
}

LPARAM PackedClientPlace(const Window& window) {
  const int x = window.frame.left + window.client.left;
  const int y = window.frame.top + window.client.top;
  return MAKELPARAM(static_cast<WORD>(x), static_cast<WORD>(y));
}

LPARAM PackedClientSize(const Window& window) {
  return MAKELPARAM(static_cast<WORD>(WidthOf(window.client)),
                    static_cast<WORD>(HeightOf(window.client)));
}

}  // namespace Platform

using namespace Platform;

BOOL SetWindowPos(HWND handle, HWND after, int x, int y, int width, int height, UINT flags) {
  Window* window = FindWindowOf(handle);
  if (!window || !window->parent) return FALSE;
  // A minimized window keeps the size of its title bar.
  if (window->style & WS_MINIMIZE && !(flags & kStateChanged)) flags |= SWP_NOSIZE;
  SIZE size{width, height};
  // Until it is shown it has the size that its program gives it, and what is laid out in it learns
  // of the desktop's as of any other change.
  const bool appears = flags & SWP_SHOWWINDOW && !(window->style & WS_VISIBLE);
  const bool fillsWhenShown = FillsDesktopWhenShown(*window);
  if (FillsDesktop(*window) || (appears && fillsWhenShown)) {
    const RECT room = RoomOf(*window);
    if (appears) flags |= SWP_FRAMECHANGED;
    x = room.left;
    y = room.top;
    size = SizeOf(room);
    flags &= ~(SWP_NOMOVE | SWP_NOSIZE);
  } else if (!(flags & SWP_NOSIZE) && HasSizeLimits(*window) && !fillsWhenShown &&
             !(window->style & WS_MINIMIZE)) {
    size = WithinLimits(LimitsOf(*window), size);
  }
  WINDOWPOS place{handle, after, x, y, size.cx, size.cy, flags};
  if (!(flags & SWP_NOSENDCHANGING) && window->alive) {
    SendMessageW(handle, WM_WINDOWPOSCHANGING, 0, reinterpret_cast<LPARAM>(&place));
  }
  return window->alive && Place(*window, place);
}

BOOL MoveWindow(HWND window, int x, int y, int width, int height, BOOL repaint) {
  return SetWindowPos(window, nullptr, x, y, width, height,
                      SWP_NOZORDER | SWP_NOACTIVATE | (repaint ? 0 : SWP_NOREDRAW));
}

BOOL BringWindowToTop(HWND window) {
  return SetWindowPos(window, HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE);
}

BOOL ShowWindow(HWND handle, int command) {
  Window* window = FindWindowOf(handle);
  if (!window || !window->parent) return FALSE;
  const bool wasVisible = window->style & WS_VISIBLE;
  if (command == SW_HIDE) {
    if (wasVisible) Hide(*window);
    return wasVisible;
  }
  ShowPlan plan = PlanFor(*window, command);
  if (wasVisible && !plan.state && command == SW_SHOWNA) return TRUE;
  if (!wasVisible) SendMessageW(handle, WM_SHOWWINDOW, TRUE, 0);
  if (!window->alive) return wasVisible;
  if (window->IsChildStyle() && !(window->exStyle & WS_EX_MDICHILD)) plan.flags |= SWP_NOZORDER;

  const bool wasIconic = window->style & WS_MINIMIZE;
  RECT place = window->frame;
  if (plan.state) {
    place = ChangeState(*window, *plan.state);
    plan.flags |= SWP_FRAMECHANGED | kStateChanged;
  } else {
    plan.flags |= SWP_NOMOVE | SWP_NOSIZE;
  }
  SetWindowPos(handle, HWND_TOP, place.left, place.top, WidthOf(place), HeightOf(place),
               plan.flags);
  const bool isIconic = window->alive && window->style & WS_MINIMIZE;
  if (wasIconic != isIconic) ShowOwned(handle, !isIconic);
  if (isIconic) ActivateAnother(*window);
  return wasVisible;
}

BOOL GetWindowPlacement(HWND handle, WINDOWPLACEMENT* placement) {
  const Window* window = FindWindowOf(handle);
  if (!window || !placement || placement->length != sizeof(WINDOWPLACEMENT)) {
    return Fail(ERROR_INVALID_PARAMETER);
  }
  *placement = {sizeof(WINDOWPLACEMENT), 0, SW_SHOWNORMAL, {-1, -1}, {-1, -1}, window->normalFrame};
  if (window->style & WS_MINIMIZE) placement->showCmd = SW_SHOWMINIMIZED;
  if (window->style & WS_MAXIMIZE) placement->showCmd = SW_SHOWMAXIMIZED;
  return TRUE;
}

HWND SetParent(HWND handle, HWND parentHandle) {
  Window* window = FindWindowOf(handle);
  Window* parent = parentHandle ? FindWindowOf(parentHandle) : &RootWindow();
  if (!window || !window->parent || !parent || Contains(*window, *parent) || IsEnding(*parent)) {
    return nullptr;
  }
  const HWND before = window->parent->handle;
  const bool wasVisible = ShowWindow(handle, SW_HIDE);
  if (!window->alive || !parent->alive) return nullptr;
  std::erase(window->parent->children, window);
  window->parent = parent;
  PlaceBehind(*window, HWND_TOP);
  if (wasVisible) ShowWindow(handle, SW_SHOWNA);
  return before;
}

BOOL IsWindowVisible(HWND handle) {
  const Window* window = FindWindowOf(handle);
  for (const Window* at = window; at; at = at->parent) {
    if (!(at->style & WS_VISIBLE)) return FALSE;
  }
  return window != nullptr;
}

BOOL IsIconic(HWND handle) {
  const Window* window = FindWindowOf(handle);
  return window && window->style & WS_MINIMIZE;
}

BOOL IsZoomed(HWND handle) {
  const Window* window = FindWindowOf(handle);
  return window && window->style & WS_MAXIMIZE;
}

BOOL GetWindowRect(HWND handle, RECT* rect) {
  const Window* window = FindWindowOf(handle);
  if (!window || !rect) return FALSE;
  *rect = window->parent ? ScreenFrame(*window) : DesktopBounds();
  return TRUE;
}

BOOL GetClientRect(HWND handle, RECT* rect) {
  const Window* window = FindWindowOf(handle);
  if (!window || !rect) return FALSE;
  *rect = window->parent ? ClientRegion(*window).Bounds() : DesktopBounds();
  return TRUE;
}

BOOL ClientToScreen(HWND window, POINT* point) {
  if (!IsWindow(window) || !point) return FALSE;
  MapWindowPoints(window, nullptr, point, 1);
  return TRUE;
}

BOOL ScreenToClient(HWND window, POINT* point) {
  if (!IsWindow(window) || !point) return FALSE;
  MapWindowPoints(nullptr, window, point, 1);
  return TRUE;
}

int MapWindowPoints(HWND from, HWND to, POINT* points, UINT count) {
  const Window* source = from ? FindWindowOf(from) : &RootWindow();
  const Window* destination = to ? FindWindowOf(to) : &RootWindow();
  if (!source || !destination) return 0;
  const POINT a = ClientCorner(*source);
  const POINT b = ClientCorner(*destination);
  const POINT shift{a.x - b.x, a.y - b.y};
  for (UINT i = 0; i < count; ++i) {
    points[i].x += shift.x;
    points[i].y += shift.y;
  }
  return static_cast<int>(MAKELONG(static_cast<WORD>(shift.x), static_cast<WORD>(shift.y)));
}

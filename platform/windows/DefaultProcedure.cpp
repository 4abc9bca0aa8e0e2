// What a window does with messages that its own procedure leaves alone.
#include <utility>

#include "platform/Dialogs.h"
#include "platform/Drawing.h"
#include "platform/windows/Activation.h"
#include "platform/windows/Painting.h"
#include "platform/windows/WindowFrame.h"
#include "platform/windows/WindowPlace.h"

using namespace Platform;

namespace {

struct Call {
  Window& window;
  UINT message;
  WPARAM wParam;
  LPARAM lParam;

  HWND Handle() const { return window.handle; }
  // Needs a window with a parent, which DefWindowProcW makes sure of before it builds a Call.
  LRESULT PassToParent() const {
    return SendMessageW(window.parent->handle, message, wParam, lParam);
  }
};

// Text

LRESULT SetText(const Call& call) {
  const auto text = reinterpret_cast<LPCWSTR>(call.lParam);
  call.window.title = text ? text : u"";
  // WS_CAPTION consists of two bits, one of them WS_BORDER, so a plain test would also hit windows
  // with a mere border.
  if ((call.window.style & WS_CAPTION) == WS_CAPTION) DrawFrameNow(call.window);
  return TRUE;
}

LRESULT GetText(const Call& call) {
  // wParam counts the closing zero too, so a size of 0 has no room even for that and would make
  // wParam - 1 wrap around. A size of 5 turns "Window" into "Wind" and returns 4.
  if (call.wParam == 0) return 0;
  auto* buffer = reinterpret_cast<LPWSTR>(call.lParam);
  const std::size_t length = call.window.title.copy(buffer, call.wParam - 1);
  buffer[length] = 0;
  return static_cast<LRESULT>(length);
}

LRESULT SetIcon(const Call& call) {
  // The comparison serves as the index: 1 for the big icon, 0 for any other kind. The former icon
  // is returned.
  HICON& icon = call.window.icons[call.wParam == ICON_BIG];
  return reinterpret_cast<LRESULT>(std::exchange(icon, reinterpret_cast<HICON>(call.lParam)));
}

// Place

LRESULT CalculateClientArea(const Call& call) {
  auto& rect = *reinterpret_cast<RECT*>(call.lParam);  // the first of the details, too
  rect = ClientInFrame(call.window, rect);
  return 0;
}

LRESULT TellPlace(const Call& call) {
  // A copy, so that the flags tested after WM_MOVE are those that came with this message.
  const WINDOWPOS place = *reinterpret_cast<const WINDOWPOS*>(call.lParam);
  // WM_MOVE and WM_SIZE start here, so a procedure that keeps WM_WINDOWPOSCHANGED to itself gets
  // neither from this message.
  if (!(place.flags & kClientPlaceSame)) {
    SendMessageW(call.Handle(), WM_MOVE, 0, PackedClientPlace(call.window));
  }
  // The handler of WM_MOVE may have destroyed the window. A change of state is told even when the
  // size stayed the same.
  if (call.window.alive && (!(place.flags & kClientSizeSame) || place.flags & kStateChanged)) {
    SendMessageW(call.Handle(), WM_SIZE, SizeKind(call.window), PackedClientSize(call.window));
  }
  return 0;
}

// Painting

LRESULT Paint(const Call& call) {
  PAINTSTRUCT paint;
  // Draws nothing, but the pair marks the area as painted; without it WM_PAINT would be asked for
  // again.
  BeginPaint(call.Handle(), &paint);
  EndPaint(call.Handle(), &paint);
  return 0;
}

HBRUSH BackgroundOf(const WNDCLASSW& info) {
  const auto value = reinterpret_cast<std::uintptr_t>(info.hbrBackground);
  constexpr std::uintptr_t kMostColors = 64;
  // A class may give a system color's number plus one in place of a brush: 6 means color 5. Larger
  // values are real handles, and 0 stays null for no background.
  return value > 0 && value <= kMostColors ? GetSysColorBrush(static_cast<int>(value) - 1)
                                           : info.hbrBackground;
}

LRESULT EraseBackground(const Call& call) {
  const HBRUSH brush = BackgroundOf(call.window.windowClass->info);
  // FALSE tells the sender that the background hasn't been erased.
  if (!brush) return FALSE;
  const auto context = reinterpret_cast<HDC>(call.wParam);
  RECT box;
  GetClipBox(context, &box);
  FillRect(context, &box, brush);
  return TRUE;
}

LRESULT PaintFrame(const Call& call) {
  DrawFrame(call.window);
  return 0;
}

LRESULT ActivateFrame(const Call& call) {
  // Remembered, so that later drawing of the frame shows the same state.
  call.window.drawnActive = call.wParam;
  DrawFrameNow(call.window);
  return TRUE;
}

// Activation and the mouse

LRESULT TakeFocus(const Call& call) {
  // During activation this runs inside Activate, which then finds the focus within the window and
  // leaves it there.
  if (LOWORD(call.wParam) != WA_INACTIVE && !(call.window.style & WS_MINIMIZE)) {
    SetFocus(call.Handle());
  }
  return 0;
}

LRESULT CancelMode(const Call& call) {
  if (GetCapture() == call.Handle()) ReleaseCapture();
  return 0;
}

LRESULT AnswerMouseActivate(const Call& call) {
  if (call.window.IsChildStyle()) {
    // The parent is asked first, and any answer but 0 decides for the child.
    if (const LRESULT answer = call.PassToParent()) return answer;
  }
  return call.window.exStyle & WS_EX_NOACTIVATE ? MA_NOACTIVATE : MA_ACTIVATE;
}

// A press on a window that waits for a dialog brings the dialog forward.
void PointToDialog(HWND disabled) {
  MessageBeep(0);
  // The children run from front to back, so the frontmost window that is visible, enabled and
  // owned by the disabled one comes forward.
  for (Window* window : RootWindow().children) {
    if (!IsOwnedBy(*window, disabled) || !IsWindowVisible(window->handle)) continue;
    if (!IsWindowEnabled(window->handle)) continue;
    SetForegroundWindow(window->handle);
    return;
  }
}

LPCWSTR CursorOfPart(int part) {
  switch (part) {
    case HTLEFT:
    case HTRIGHT:
      return IDC_SIZEWE;
    case HTTOP:
    case HTBOTTOM:
      return IDC_SIZENS;
    case HTTOPLEFT:
    case HTBOTTOMRIGHT:
      return IDC_SIZENWSE;
    case HTTOPRIGHT:
    case HTBOTTOMLEFT:
      return IDC_SIZENESW;
    default:
      return IDC_ARROW;
  }
}

LRESULT ChooseCursor(const Call& call) {
  // The cast to SHORT keeps the sign; without it HTERROR, which is negative, would never match.
  const int part = static_cast<SHORT>(LOWORD(static_cast<ULONG_PTR>(call.lParam)));
  const UINT cause = HIWORD(static_cast<ULONG_PTR>(call.lParam));
  // The parent may choose first. It gets the same wParam, the child's handle, so by default it
  // fails the test for its own window below and returns FALSE, which leaves the choice to the
  // child.
  if (call.window.IsChildStyle() && call.PassToParent()) return TRUE;
  const bool isOwn = reinterpret_cast<HWND>(call.wParam) == call.Handle();
  if (!isOwn) return FALSE;
  // HTERROR together with a press is how a click on a disabled window arrives here.
  if (part == HTERROR && (cause == WM_NCLBUTTONDOWN || cause == WM_LBUTTONDOWN)) {
    PointToDialog(call.Handle());
  }
  if (part == HTCLIENT) {
    const HCURSOR cursor = call.window.windowClass->info.hCursor;
    // Without a class cursor the choice stays with the program.
    if (!cursor) return FALSE;
    SetCursor(cursor);
    return TRUE;
  }
  SetCursor(LoadCursorW(nullptr, CursorOfPart(part)));
  return TRUE;
}

LRESULT PressFrame(const Call& call) {
  const int part = static_cast<int>(call.wParam);
  const auto command = [&call](WPARAM number) {
    SendMessageW(call.Handle(), WM_SYSCOMMAND, number, call.lParam);
  };
  // The low four bits carry a detail that DoSystemCommand masks off again.
  if (part == HTCAPTION) command(SC_MOVE | HTCAPTION);
  if (part >= HTLEFT && part <= HTBOTTOMRIGHT) {
    // The HT and WMSZ numbers list edges and corners in the same order, so the distance carries
    // over: HTTOP is 2 after HTLEFT, and 2 after WMSZ_LEFT is WMSZ_TOP.
    command(SC_SIZE + static_cast<WPARAM>(part - HTLEFT) + WMSZ_LEFT);
  }
  const bool isBox = part == HTCLOSE || part == HTMAXBUTTON || part == HTMINBUTTON;
  // The command goes out only if the tracking ends in a choice and the window has outlived it.
  if (!isBox || !TrackCaptionBox(call.Handle(), part) || !call.window.alive) return 0;
  const bool isZoomed = call.window.style & WS_MAXIMIZE;
  const bool isIconic = call.window.style & WS_MINIMIZE;
  if (part == HTCLOSE) command(SC_CLOSE);
  if (part == HTMAXBUTTON) command(isZoomed ? SC_RESTORE : SC_MAXIMIZE);
  if (part == HTMINBUTTON) command(isIconic ? SC_RESTORE : SC_MINIMIZE);
  return 0;
}

LRESULT DoubleClickFrame(const Call& call) {
  // On other parts the second press counts as one more single press, so quick clicks on a box
  // aren't lost.
  if (call.wParam != HTCAPTION) return PressFrame(call);
  const DWORD style = call.window.style;
  if (style & (WS_MINIMIZE | WS_MAXIMIZE)) {
    return SendMessageW(call.Handle(), WM_SYSCOMMAND, SC_RESTORE, call.lParam);
  }
  // A caption's double click may only maximize a window that has the box for it.
  if (!(style & WS_MAXIMIZEBOX)) return 0;
  return SendMessageW(call.Handle(), WM_SYSCOMMAND, SC_MAXIMIZE, call.lParam);
}

LRESULT DoSystemCommand(const Call& call) {
  constexpr WPARAM kDetail = 0xF;
  switch (call.wParam & ~kDetail) {
    case SC_CLOSE:
      // Goes through WM_CLOSE and doesn't destroy at once, so the program can ask or refuse.
      SendMessageW(call.Handle(), WM_CLOSE, 0, 0);
      break;
    case SC_MOVE:
      MoveByMouse(call.Handle());
      break;
    case SC_SIZE:
      SizeByMouse(call.Handle(), call.wParam & kDetail);
      break;
    case SC_MINIMIZE:
      ShowWindow(call.Handle(), SW_MINIMIZE);
      break;
    case SC_MAXIMIZE:
      ShowWindow(call.Handle(), SW_MAXIMIZE);
      break;
    case SC_RESTORE:
      ShowWindow(call.Handle(), SW_RESTORE);
      break;
    default:
      break;
  }
  return 0;
}

// Keys

LRESULT HandleSystemKey(const Call& call) {
  // Bit 29 of a key message's lParam tells that Alt was down.
  constexpr LPARAM kAltHeld = 1 << 29;
  if (call.wParam == VK_F4 && call.lParam & kAltHeld) {
    // The key reaches the window with the focus, often a child, but Alt+F4 is meant for the
    // top-level window.
    Window& top = TopLevelOf(call.window);
    // Posted, so that the window isn't closed while this key is still being handled.
    if (IsUsable(top)) PostMessageW(top.handle, WM_SYSCOMMAND, SC_CLOSE, 0);
  }
  if (call.wParam == VK_MENU || call.wParam == VK_F10) {
    SendMessageW(call.Handle(), WM_CHANGEUISTATE, MAKELONG(UIS_CLEAR, UISF_HIDEACCEL), 0);
  }
  return 0;
}

// Keyboard cues: one state for a top-level window and all its children.

WORD ChangedCues(WORD hidden, WPARAM wParam) {
  // The high word names the cues and the low word what to do with them. With 3 hidden, clearing 2
  // leaves 1; setting 2 again gives 3.
  const WORD cues = HIWORD(wParam);
  if (LOWORD(wParam) == UIS_SET) return hidden | cues;
  return LOWORD(wParam) == UIS_CLEAR ? hidden & ~cues : hidden;
}

// The request climbs to the top-level window, which holds the state for all. It sends the update
// only when something changes, which spares a walk through all children.
LRESULT ChangeCues(const Call& call) {
  if (call.window.IsChildStyle()) return call.PassToParent();
  if (ChangedCues(call.window.hiddenCues, call.wParam) != call.window.hiddenCues) {
    SendMessageW(call.Handle(), WM_UPDATEUISTATE, call.wParam, 0);
  }
  return 0;
}

// The way down: each window stores the change and hands the same message to its children.
LRESULT UpdateCues(const Call& call) {
  call.window.hiddenCues = ChangedCues(call.window.hiddenCues, call.wParam);
  for (HWND child : HandlesOf(call.window.children)) {
    SendMessageW(child, WM_UPDATEUISTATE, call.wParam, 0);
  }
  return 0;
}

}  // namespace

LRESULT DefWindowProcW(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  Window* window = FindWindowOf(handle);
  // Every handler below may thus rely on a living entry with a parent.
  if (!window || !window->parent) return 0;
  const Call call{*window, message, wParam, lParam};
  switch (message) {
    case WM_NCCREATE:
      return TRUE;
    case WM_NCCALCSIZE:
      return CalculateClientArea(call);
    case WM_WINDOWPOSCHANGED:
      return TellPlace(call);
    case WM_CLOSE:
      // Closing destroys only here, so a procedure that keeps WM_CLOSE to itself keeps its window.
      DestroyWindow(handle);
      return 0;

    case WM_SETTEXT:
      return SetText(call);
    case WM_GETTEXT:
      return GetText(call);
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(window->title.size());
    case WM_SETICON:
      return SetIcon(call);
    case WM_GETICON:
      return reinterpret_cast<LRESULT>(window->icons[wParam == ICON_BIG]);
    case WM_NOTIFYFORMAT:
      return NFR_UNICODE;

    case WM_PAINT:
      return Paint(call);
    case WM_ERASEBKGND:
      return EraseBackground(call);
    case WM_NCPAINT:
      return PaintFrame(call);
    case WM_NCACTIVATE:
      return ActivateFrame(call);

    case WM_ACTIVATE:
      return TakeFocus(call);
    case WM_CANCELMODE:
      return CancelMode(call);
    case WM_MOUSEACTIVATE:
      return AnswerMouseActivate(call);
    case WM_SETCURSOR:
      return ChooseCursor(call);
    case WM_MOUSEWHEEL:
      // Climbs from child to parent until a procedure uses it or the top-level window drops it.
      return window->IsChildStyle() ? call.PassToParent() : 0;
    case WM_NCHITTEST:
      return PartAt(*window, PointOf(lParam));
    case WM_NCLBUTTONDOWN:
      return PressFrame(call);
    case WM_NCLBUTTONDBLCLK:
      return DoubleClickFrame(call);
    case WM_SYSCOMMAND:
      return DoSystemCommand(call);

    case WM_SYSKEYDOWN:
      return HandleSystemKey(call);
    case WM_CHANGEUISTATE:
      return ChangeCues(call);
    case WM_UPDATEUISTATE:
      return UpdateCues(call);
    case WM_QUERYUISTATE:
      return window->hiddenCues;
    default:
      return 0;
  }
}

/*
 * Gives dialogs their modal frame: it disables other windows, opens the dialog's own window, runs
 * a message loop until the dialog is over and then puts everything back. The window's extra bytes
 * hold a pointer to the dialog object, through which the window procedure passes messages on to
 * the derived class. The constructor disables the owner, DisableAll may widen that, Open must
 * succeed before Run, and Run closes the window itself.
 */
#include "platform/ModalDialog.h"

#include <algorithm>
#include <utility>

#include "platform/Drawing.h"
#include "platform/windows/WindowTree.h"

namespace Platform {
namespace {

constexpr LPCWSTR kClassName = u"#32770";

// Disabling has to hit the whole window, so a child given as owner is replaced by the top-level
// window it belongs to.
HWND TopLevelOf(HWND handle) {
  ::Platform::Window* window = handle ? FindWindowOf(handle) : nullptr;
  return window ? TopLevelOf(*window).handle : nullptr;
}

// Where a window of that size stands in the middle of its owner, or of the screen, and never beyond
// the screen's edge.
POINT CentredOn(HWND owner, int width, int height) {
  MONITORINFO monitor{};
  monitor.cbSize = sizeof monitor;
  GetMonitorInfoW(MonitorFromWindow(owner, MONITOR_DEFAULTTOPRIMARY), &monitor);
  const RECT& area = monitor.rcWork;
  RECT around = area;
  // A hidden or minimised owner has no useful place on the screen, so the work area stands in for
  // it.
  if (owner && IsWindowVisible(owner) && !IsIconic(owner)) GetWindowRect(owner, &around);
  const int x = (around.left + around.right - width) / 2;
  const int y = (around.top + around.bottom - height) / 2;
  // For a work area from 0 to 800, a width of 300 and an owner from 700 to 900, the middle gives
  // 650, which is held back to 500. The left and top limits are applied last, so a dialog larger
  // than the area still shows its top left corner.
  return {std::max(std::min(x, area.right - width), area.left),
          std::max(std::min(y, area.bottom - height), area.top)};
}

}  // namespace

// The focus is noted before anything is disabled or opened, so that Close can give it back.
ModalDialog::ModalDialog(HWND owner) : owner_(TopLevelOf(owner)), focusBefore_(GetFocus()) {
  // Whoever follows the mouse would keep it from the dialog.
  if (const HWND captor = GetCapture()) SendMessageW(captor, WM_CANCELMODE, 0, 0);
  ReleaseCapture();
  if (owner_) Disable(owner_);
}

void ModalDialog::Disable(HWND window) {
  // EnableWindow returns nonzero for a window that was disabled already. Such a window is not
  // listed, so closing an inner dialog leaves alone what an outer one has disabled.
  if (!EnableWindow(window, FALSE)) disabled_.push_back(window);
}

void ModalDialog::DisableAll() {
  if (owner_) return;
  for (const HWND window : HandlesOf(RootWindow().children)) {
    if (IsWindowVisible(window)) Disable(window);
  }
}

bool ModalDialog::Open(const std::u16string& title, SIZE client, const DialogFrame& frame) {
  WNDCLASSW windowClass{};
  windowClass.style = CS_DBLCLKS;
  windowClass.lpfnWndProc = WindowProcedure;
  windowClass.cbWndExtra = sizeof(ModalDialog*);
  windowClass.hCursor = LoadCursorW(nullptr, IDC_ARROW);
  windowClass.lpszClassName = kClassName;
  RegisterClassW(&windowClass);  // fails when it is there already

  RECT outside{0, 0, client.cx, client.cy};
  AdjustWindowRectEx(&outside, frame.style, FALSE, frame.exStyle);
  const int width = outside.right - outside.left;
  const int height = outside.bottom - outside.top;
  const POINT place = CentredOn(owner_, width, height);
  window_ = CreateWindowExW(frame.exStyle, kClassName, title.c_str(), frame.style, place.x, place.y,
                            width, height, owner_, nullptr, nullptr, nullptr);
  if (!window_) return false;
  // Messages sent during creation still find null here and get the default handling. The pointer
  // must be in place before the window is shown, or the dialog would miss its activation and focus
  // messages.
  SetWindowLongPtrW(window_, 0, reinterpret_cast<LONG_PTR>(this));
  ShowWindow(window_, SW_SHOW);
  SetFocus(window_);
  return true;
}

void ModalDialog::Run() {
  MSG message;
  // UseAnswer runs before the first wait and again after each message, also after `continue`, so
  // an answer can end the dialog before GetMessageW blocks.
  for (UseAnswer(); !isOver_ && IsWindow(window_); UseAnswer()) {
    if (!GetMessageW(&message, nullptr, 0, 0)) {
      PostQuitMessage(static_cast<int>(message.wParam));  // for the program's own loop
      break;
    }
    // Only keys meant for a child control are offered to TakesKey first; those for the dialog
    // window itself arrive through Handle.
    const bool isKey = message.message == WM_KEYDOWN && IsChild(window_, message.hwnd);
    if (isKey && TakesKey(static_cast<int>(message.wParam), message.lParam & 1 << 30)) continue;
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
  Close();
}

void ModalDialog::Close() {
  if (window_ && IsWindow(window_)) SetWindowLongPtrW(window_, 0, 0);  // it has no more to say
  // Enabled before the dialog goes, the owner is active next.
  for (const HWND window : std::exchange(disabled_, {})) {
    if (IsWindow(window)) EnableWindow(window, TRUE);
  }
  if (const HWND window = std::exchange(window_, nullptr)) DestroyWindow(window);
  const HWND focus = std::exchange(focusBefore_, nullptr);
  // Comes after the enabling above, as a disabled window must not get the focus. Every member is
  // emptied as it is used, so a second Close does nothing.
  if (focus && IsWindow(focus) && IsWindowEnabled(focus)) SetFocus(focus);
}

LRESULT CALLBACK ModalDialog::WindowProcedure(HWND window, UINT message, WPARAM wParam,
                                              LPARAM lParam) {
  auto* dialog = reinterpret_cast<ModalDialog*>(GetWindowLongPtrW(window, 0));
  if (!dialog) return DefWindowProcW(window, message, wParam, lParam);
  switch (message) {
    case WM_PAINT:
      dialog->PaintWindow();
      return 0;
    case WM_ERASEBKGND:
      // Claims the background is erased, since PaintWindow fills the whole client area anyway;
      // erasing first would flicker.
      return 1;
    case WM_CLOSE:
      // The window is not destroyed here: the derived class decides whether closing is allowed.
      dialog->Cancel();
      return 0;
    default:
      return dialog->Handle(message, wParam, lParam);
  }
}

void ModalDialog::PaintWindow() {
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(window_, &paint);
  const int saved = SaveDC(context);
  RECT client{};
  GetClientRect(window_, &client);
  FillRect(context, &client, GetSysColorBrush(COLOR_BTNFACE));
  SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
  SetBkMode(context, TRANSPARENT);
  SetTextColor(context, GetSysColor(COLOR_BTNTEXT));
  Paint(context);
  RestoreDC(context, saved);
  EndPaint(window_, &paint);
}

}  // namespace Platform

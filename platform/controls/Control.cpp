/*
 * Ties a window to the object that runs it and answers the messages that controls have in common.
 * The window's extra bytes point to a shared_ptr on the heap, put there by Attach and taken away
 * at WM_NCDESTROY. In between, Dispatch first brings the hot state up to date and then calls the
 * virtual Handle. What a derived control passes on arrives in Control::Handle, which prepares the
 * context for Paint and leaves the rest to the default procedure.
 */
#include "platform/controls/Control.h"

#include <utility>

namespace Platform {
namespace {

using Owner = std::shared_ptr<Control>;

Owner* OwnerOf(HWND window) { return reinterpret_cast<Owner*>(GetWindowLongPtrW(window, 0)); }

}  // namespace

void Control::RegisterWith(LPCWSTR name, UINT style, LPCWSTR cursor, WNDPROC procedure) {
  WNDCLASSW info{};
  info.style = style | CS_VREDRAW | CS_HREDRAW;
  info.lpfnWndProc = procedure;
  info.cbWndExtra = sizeof(Owner*);
  info.hCursor = LoadCursorW(nullptr, cursor);
  info.lpszClassName = name;
  RegisterClassW(&info);
}

void Control::Attach(HWND window, Owner control) {
  auto owner = std::make_unique<Owner>(std::move(control));
  SetWindowLongPtrW(window, 0, reinterpret_cast<LONG_PTR>(owner.release()));  // until it ends
}

LRESULT Control::Dispatch(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  Owner* owner = OwnerOf(window);
  // WM_GETMINMAXINFO can come before WM_NCCREATE, when there is no object yet.
  if (!owner) return DefWindowProcW(window, message, wParam, lParam);
  // A copy, so that the object outlives the call even if a nested message destroys the window.
  const Owner control = *owner;
  if (message == WM_NCDESTROY) {
    SetWindowLongPtrW(window, 0, 0);
    const std::unique_ptr<Owner> ended(owner);
  }
  control->NoteMouse(message, wParam);
  return control->Handle(message, wParam, lParam);
}

void Control::NoteMouse(UINT message, WPARAM keys) {
  bool isHot = isHot_;
  // A press that began elsewhere and is dragged across does not light the control up, unless this
  // window has the capture.
  if (message == WM_MOUSEMOVE) isHot = GetCapture() == window_ || !(keys & MK_LBUTTON);
  if (message == WM_MOUSELEAVE || message == WM_ENABLE) isHot = false;
  if (std::exchange(isHot_, isHot) != isHot) Redraw();
}

LRESULT Control::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_SETFONT:
      font_ = reinterpret_cast<HFONT>(wParam);
      if (lParam) Redraw();
      return 0;
    case WM_GETFONT:
      return reinterpret_cast<LRESULT>(font_);
    case WM_ENABLE:
      Redraw();
      return 0;
    case WM_UPDATEUISTATE: {
      // The default procedure changes the cue state, so it runs before the redraw.
      const LRESULT result = DefWindowProcW(window_, message, wParam, lParam);
      Redraw();
      return result;
    }
    case WM_ERASEBKGND:
      return TRUE;
    case WM_PAINT: {
      PAINTSTRUCT paint;
      const HDC context = BeginPaint(window_, &paint);
      const int saved = SaveDC(context);
      SelectObject(context, GetFont());
      SetBkMode(context, TRANSPARENT);
      Paint(context, Client());
      RestoreDC(context, saved);
      EndPaint(window_, &paint);
      return 0;
    }
    default:
      return DefWindowProcW(window_, message, wParam, lParam);
  }
}

RECT Control::Client() const {
  RECT client{};
  GetClientRect(window_, &client);
  return client;
}

HFONT Control::GetFont() const {
  LOGFONTW description{};
  // The font belongs to the program, which may have deleted it; then GetObjectW fails and the
  // stock font steps in.
  const bool lives = font_ && GetObjectW(font_, sizeof description, &description);
  return lives ? font_ : static_cast<HFONT>(GetStockObject(DEFAULT_GUI_FONT));
}

bool Control::HidesCue(WORD cue) const {
  return SendMessageW(window_, WM_QUERYUISTATE, 0, 0) & cue;
}

void Control::Notify(WORD code) const {
  UpdateWindow(window_);
  const auto number = static_cast<WORD>(GetDlgCtrlID(window_));
  SendMessageW(GetParent(window_), WM_COMMAND, static_cast<WPARAM>(MAKELONG(number, code)),
               reinterpret_cast<LPARAM>(window_));
}

}  // namespace Platform

// A native window with a bare view tree: it paints, and hands mouse events to its views.
#pragma once

#include <string>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CContext.h"
#include "framework/window/CTracker.h"
#include "platform/Desktop.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Vantor {

// Joins a native window to a tree of views, so that tests can paint it, picture it and send it
// mouse events. Events come either straight from a test through Press, Release and MoveMouse, or
// as native messages through Procedure, which finds the object by the pointer kept in the window's
// user data.
class ViewWindow : public CContext {
 public:
  ViewWindow(int width, int height, CPoint place = {})
      : CContext(nullptr, {0, 0, width, height}, kView_Target | kView_Bullseye, CObjID()) {
    WNDCLASSW info{};
    // Gives the window a device context of its own, so context_ can be kept as long as the window
    // lives.
    info.style = CS_OWNDC;
    info.lpfnWndProc = Procedure;
    info.lpszClassName = u"ViewWindow";
    RegisterClassW(&info);  // fails when it is there already
    window_ = CreateWindowExW(0, info.lpszClassName, u"", WS_POPUP | WS_VISIBLE, place.x, place.y,
                              width, height, nullptr, nullptr, nullptr, nullptr);
    // Messages sent during creation come before this, find no object and get the default handling.
    SetWindowLongPtrW(window_, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
    context_ = ::GetDC(window_);
    SetParentShown(true);
    SetParentEnabled(true);
    Activate();
    InvalidateAll();
  }
  ~ViewWindow() override {
    // The views go while the window and its device context still exist.
    DeleteSubviews();
    // Messages that DestroyWindow sends must no longer reach this object.
    SetWindowLongPtrW(window_, GWLP_USERDATA, 0);
    DestroyWindow(window_);
  }

  HWND GetWindowHandle() const override { return window_; }
  HDC GetDC() const override { return context_; }
  const CBrush* GetBackgroundBrush(CPoint& patternOrigin) const override {
    patternOrigin = {};
    return CDrawTools::Get()->GetButtonBrush();
  }

  void Paint() {
    // Marks the whole client area as painted; otherwise WM_PAINT would keep coming.
    ValidateRgn(window_, nullptr);
    RedrawContent();
  }
  Platform::Raster TakePicture() const { return Platform::ClientPicture(window_); }

  CMouseButtonEvent Event(CPoint p, CObjID button = kMouseButtonPrimary, double time = 0) const {
    return {p, CKeyModifiers(), time, button, kMessageMouseDown};
  }
  void MoveMouse(CPoint p) { DispatchMouseMoved(Event(p)); }
  void Press(CPoint p, double time = 0, CObjID button = kMouseButtonPrimary) {
    CSystemPort::Reset();
    DispatchMouseDown(Event(p, button, time));
  }
  void Release(CPoint p, double time = 0, CObjID button = kMouseButtonPrimary) {
    CSystemPort::Reset();
    DispatchMouseUp(Event(p, button, time));
  }

  static void HandleMessages() {
    // Empties the queue and returns without waiting for more.
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
  }

 private:
  static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    auto* self = reinterpret_cast<ViewWindow*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    // The casts keep the sign: 0x0014FFFB gives x = -5, y = 20.
    const CPoint p = {static_cast<std::int16_t>(lParam), static_cast<std::int16_t>(lParam >> 16)};
    if (self && message == WM_PAINT) {
      self->InvalidateAll();
      self->Paint();
      return 0;
    }
    if (self && message == WM_LBUTTONDOWN) self->Press(p, GetTickSeconds());
    // While a tracker is active, the release isn't dispatched to the views from here.
    if (self && message == WM_LBUTTONUP && !CTracker::GetCurrent()) {
      self->Release(p, GetTickSeconds());
    }
    return DefWindowProcW(window, message, wParam, lParam);
  }

  HWND window_;
  HDC context_;
};

}  // namespace Vantor

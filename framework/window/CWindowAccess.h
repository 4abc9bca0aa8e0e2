// What the process and its event loop ask of the windows above them.
#pragma once

#include "framework/foundation/Events.h"
#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

struct MSG;

namespace Vantor {

class CKeyboardMessage;

// A framework window. Every CWindow is one.
class CWindowAccess {
 public:
  // Null for a native window that is none of the framework's. With `orAround`, a native window
  // inside a framework window stands for that one.
  static CWindowAccess* FromHandle(HWND handle, bool orAround);
  static CWindowAccess* AtScreenPoint(CPoint point);

  virtual HWND GetHandle() const = 0;        // null while the window is closed
  virtual HWND GetParentHandle() const = 0;  // of its owner, or null

  // Neither a pop-up, nor floating, nor a topmost tool: one that the user works in.
  virtual bool IsMainWindow() const = 0;

  // The mouse is over the window; events are in screen coordinates. MouseOver hands the event to
  // the view under the mouse, which sets the cursor.
  virtual bool IsActiveAt(CPoint point) const = 0;  // active, and the point is in its client area
  virtual bool TakesMouse() const = 0;              // false: it ignores the mouse
  virtual void MouseOver(const CEventInfo& event) = 0;

 protected:
  ~CWindowAccess() = default;

  // Makes FromHandle find this window from now on. The window's class keeps 8 extra bytes or more.
  void MarkHandle(HWND handle);
};

// Operations of the classes above the process. Each class puts its own in while the library loads;
// until then they do what is right without it.
//
//   const bool hooked = (GetWindowHooks().clearHover = CView::ClearHover, true);
struct CWindowHooks {
  // CTimer: fires the timers that are due. `now` is in seconds on the tick clock.
  void (*fireDueTimers)(double now) = [](double) {};

  // CDesktop: the application has become active or inactive; the window under a drag, or null.
  void (*setAppActive)(bool active) = [](bool) {};
  CWindowAccess* (*getDragWindow)() = []() -> CWindowAccess* { return nullptr; };

  // CView: the mouse has left the view that it was over.
  void (*clearHover)() = [] {};

  // CTip: passes a message on to the tool tip, which a key or a press hides.
  void (*relayToTip)(const MSG& message) = [](const MSG&) {};

  // CPopup. `closePopups` also repaints all windows. `filterPress` is asked about each press while
  // a pop-up is open: false when the press only closes pop-ups.
  bool (*isPopupOpen)() = [] { return false; };
  void (*closePopups)() = [] {};
  bool (*filterPress)(CWindowAccess& window, CPoint screenPoint) = [](CWindowAccess&, CPoint) {
    return true;
  };

  // CWindow: a key that nobody under the process took. Enter presses the default button of the
  // target's window; other keys are offered to the floating windows. True when it was taken.
  bool (*handleKey)(const CKeyboardMessage& message) = [](const CKeyboardMessage&) {
    return false;
  };
};

CWindowHooks& GetWindowHooks();

}  // namespace Vantor

// The messages of the native window: mouse, keys, painting and those that controls send.
#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "framework/draw/CCursor.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CMenuBar.h"
#include "framework/window/CPopup.h"
#include "framework/window/CTipWindow.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

// The words are read as signed, because a point left of or above the origin is negative: the word
// 0xFFFF means -1, not 65535. Which origin that is depends on the message. Buttons and moves
// report client coordinates, the wheel reports screen coordinates.
CPoint GetPoint(const NativeMessage& message) {
  return {static_cast<std::int16_t>(LOWORD(static_cast<ULONG_PTR>(message.lParam))),
          static_cast<std::int16_t>(HIWORD(static_cast<ULONG_PTR>(message.lParam)))};
}

// To the view of the control that sent it.
bool PassNoticeOn(const NativeMessage& message) {
  // This cast holds only for the first three messages below. The other two that are taken carry a
  // pointer to a structure instead, and WM_DRAWITEM replaces the handle with the one inside it.
  auto control = reinterpret_cast<HWND>(message.lParam);
  switch (message.message) {
    case WM_COMMAND:
    case WM_HSCROLL:
    case WM_VSCROLL:
      break;
    case WM_DRAWITEM:
      control = reinterpret_cast<const DRAWITEMSTRUCT*>(message.lParam)->hwndItem;
      break;
    case WM_NOTIFY: {
      auto& notice = *reinterpret_cast<NMHDR*>(message.lParam);
      // Of all notifications only the request for a tip's text is answered, and by the shared tip
      // window instead of a control's view. The rest report false and so reach the default
      // procedure.
      if (notice.code != TTN_GETDISPINFOW) return false;
      CTipWindow::Get().AnswerTextRequest(reinterpret_cast<NMTTDISPINFOW&>(notice));
      return true;
    }
    default:
      return false;
  }
  CView* view = CWindow::FindControlView(control);
  // A control without a view counts as not handled, which also leads to the default procedure.
  return view && view->AnswerNotice(message);
}

// On the tick clock, like the times of all events.
double GetTimeOfMessage() { return static_cast<DWORD>(GetMessageTime()) / 1000.0; }

// The button of a message about one beyond the third; null for an unknown one.
CObjID GetExtraButton(const NativeMessage& message) {
  if (HIWORD(message.wParam) == XBUTTON1) return kMouseButtonBackward;
  return HIWORD(message.wParam) == XBUTTON2 ? kMouseButtonForward.Get() : CObjID();
}

}  // namespace

// The switch

struct CWindow::MessageEntry {
  UINT message;
  LRESULT (CWindow::*handler)(const NativeMessage&);
};

// The entries must stay in ascending order of message number, because WindowProc searches them by
// halves. One in the wrong place could be missed, and its message would then go to
// HandleOtherMessage.
const CWindow::MessageEntry CWindow::kMessages[] = {
    {WM_MOVE, &CWindow::HandleMove},
    {WM_SIZE, &CWindow::HandleSize},
    {WM_ACTIVATE, &CWindow::HandleActivate},
    {WM_SETFOCUS, &CWindow::HandleSetFocus},
    {WM_ENABLE, &CWindow::HandleEnable},
    {WM_PAINT, &CWindow::HandlePaint},
    {WM_CLOSE, &CWindow::HandleClose},
    {WM_SHOWWINDOW, &CWindow::HandleShowWindow},
    {WM_ACTIVATEAPP, &CWindow::HandleActivateApp},
    {WM_CANCELMODE, &CWindow::HandleCancelMode},
    {WM_SETCURSOR, &CWindow::HandleSetCursor},
    {WM_GETMINMAXINFO, &CWindow::HandleGetMinMaxInfo},
    {WM_DRAWITEM, &CWindow::HandleNotice},
    {WM_MEASUREITEM, &CWindow::HandleNotice},
    {WM_WINDOWPOSCHANGED, &CWindow::HandleWindowPosChanged},
    {WM_NOTIFY, &CWindow::HandleNotice},
    {WM_DISPLAYCHANGE, &CWindow::HandleDisplayChange},
    {WM_NCACTIVATE, &CWindow::HandleNCActivate},
    {WM_KEYDOWN, &CWindow::HandleKeyMessage},
    {WM_KEYUP, &CWindow::HandleKeyMessage},
    {WM_CHAR, &CWindow::HandleKeyMessage},
    {WM_DEADCHAR, &CWindow::HandleKeyMessage},
    {WM_SYSKEYDOWN, &CWindow::HandleSysKeyMessage},
    {WM_SYSKEYUP, &CWindow::HandleSysKeyMessage},
    {WM_SYSCHAR, &CWindow::HandleSysKeyMessage},
    {WM_SYSDEADCHAR, &CWindow::HandleSysKeyMessage},
    {WM_COMMAND, &CWindow::HandleCommandMessage},
    {WM_HSCROLL, &CWindow::HandleNotice},
    {WM_VSCROLL, &CWindow::HandleNotice},
    {WM_INITMENU, &CWindow::HandleInitMenu},
    {WM_UPDATEUISTATE, &CWindow::HandleUpdateUIState},
    {WM_MOUSEMOVE, &CWindow::HandleMouseMoved},
    {WM_LBUTTONDOWN, &CWindow::HandleLButtonDown},
    {WM_LBUTTONUP, &CWindow::HandleLButtonUp},
    {WM_RBUTTONDOWN, &CWindow::HandleRButtonDown},
    {WM_RBUTTONUP, &CWindow::HandleRButtonUp},
    {WM_MBUTTONDOWN, &CWindow::HandleMButtonDown},
    {WM_MBUTTONUP, &CWindow::HandleMButtonUp},
    {WM_MOUSEWHEEL, &CWindow::HandleMouseWheel},
    {WM_XBUTTONDOWN, &CWindow::HandleXButtonDown},
    {WM_XBUTTONUP, &CWindow::HandleXButtonUp},
    {WM_CAPTURECHANGED, &CWindow::HandleCaptureChanged},
    {WM_MDIACTIVATE, &CWindow::HandleMDIActivate},
    {WM_ENTERSIZEMOVE, &CWindow::HandleEnterSizeMove},
    {WM_EXITSIZEMOVE, &CWindow::HandleExitSizeMove},
    {WM_THEMECHANGED, &CWindow::HandleThemeChanged},
};

LRESULT CWindow::WindowProc(const NativeMessage& message) {
  const auto* entry =
      std::ranges::lower_bound(kMessages, message.message, {}, &MessageEntry::message);
  // The search yields the first entry that is not smaller, so the number must still be compared.
  // WM_TIMER (0x113), for example, has no entry and lands on WM_HSCROLL (0x114).
  if (entry == std::end(kMessages) || entry->message != message.message) {
    return HandleOtherMessage(message);
  }
  return (this->*entry->handler)(message);
}

LRESULT CWindow::HandleOtherMessage(const NativeMessage& message) {
  return CallDefaultProc(message);
}

LRESULT CWindow::CallDefaultProc(const NativeMessage& message) {
  const auto& [number, wParam, lParam] = message;
  // MDI children and MDI frames have default procedures of their own, which do the MDI part of the
  // work. A frame whose client window doesn't exist yet is treated like a plain window.
  if (IsMDIDocument()) return DefMDIChildProcW(handle_, number, wParam, lParam);
  const HWND client = kind_ == kWin_MDIFrame ? GetMDIClient() : nullptr;
  return client ? DefFrameProcW(handle_, client, number, wParam, lParam)
                : DefWindowProcW(handle_, number, wParam, lParam);
}

// Runs a handler that may close or delete this window. If that happens, the answer is true
// whatever the handler returned, so that callers don't go on to the default procedure with a
// window that is gone.
bool CWindow::IsHandled(const std::function<bool()>& handle) {
  const CViewWatch watch(this);
  // The order matters: handle_ is a member and may be read only after the watch has said that the
  // window still exists.
  return handle() || !watch.IsAlive() || !handle_;
}

// Mouse buttons

LRESULT CWindow::HandleButton(const NativeMessage& message, CObjID button, CObjID kind,
                              ButtonRoute route) {
  CMouseButtonEvent event(GetPoint(message), CKeyModifiers(false), GetTimeOfMessage(), button,
                          kind);
  // While something is being tracked, the tracker gets the buttons and no view hears of them.
  if (CTracker* tracker = CTracker::GetCurrent()) {
    if (kind == kMessageMouseUp) {
      // Only the button that began the tracking ends it. If a drag began with the left button,
      // letting go of the right one changes nothing.
      if (tracker->GetStart().button == button) tracker->Stop();
    } else if (tracker->WantsClicks()) {
      // Trackers are given screen coordinates, while the message came with client coordinates.
      ClientToScreen(event.location);
      tracker->ClickStep(event);
    }
    return 0;
  }
  event.location = ContextToLocal(event.location);
  const CRegion content = GetContentRegion();
  // A click that is outside the content or not wanted is still answered with 0, so the default
  // procedure doesn't see it either.
  if (!IsShown() || !WantsMouseEvents() || !content.Contains(event.location)) return 0;
  // The handlers of the views may draw at once, so the port and its clipping are set before the
  // event is dispatched.
  FocusPort();
  SetClip(content);
  CViewWatch watch(this);
  (this->*route)(event);
  // A click may well have closed the window, for instance by its close button. The port is reset
  // only when both the object and its native window have survived.
  if (watch.IsAlive() && handle_) CSystemPort::Reset();
  return 0;
}

LRESULT CWindow::HandleLButtonDown(const NativeMessage& message) {
  return HandleButton(message, kMouseButtonPrimary, kMessageMouseDown, &CView::DispatchMouseDown);
}

LRESULT CWindow::HandleLButtonUp(const NativeMessage& message) {
  return HandleButton(message, kMouseButtonPrimary, kMessageMouseUp, &CView::DispatchMouseUp);
}

LRESULT CWindow::HandleRButtonDown(const NativeMessage& message) {
  return HandleButton(message, kMouseButtonContext, kMessageMouseDown, &CView::DispatchMouseDown);
}

LRESULT CWindow::HandleRButtonUp(const NativeMessage& message) {
  return HandleButton(message, kMouseButtonContext, kMessageMouseUp, &CView::DispatchMouseUp);
}

LRESULT CWindow::HandleMButtonDown(const NativeMessage& message) {
  return HandleButton(message, kMouseButtonTertiary, kMessageMouseDown, &CView::DispatchMouseDown);
}

LRESULT CWindow::HandleMButtonUp(const NativeMessage& message) {
  return HandleButton(message, kMouseButtonTertiary, kMessageMouseUp, &CView::DispatchMouseUp);
}

LRESULT CWindow::HandleXButtonDown(const NativeMessage& message) {
  const CObjID button = GetExtraButton(message);
  // A button that isn't known goes to the default procedure instead of being dispatched with a
  // null ID.
  if (button.IsNull()) return CallDefaultProc(message);
  return HandleButton(message, button, kMessageMouseDown, &CView::DispatchMouseDown);
}

LRESULT CWindow::HandleXButtonUp(const NativeMessage& message) {
  const CObjID button = GetExtraButton(message);
  if (button.IsNull()) return CallDefaultProc(message);
  return HandleButton(message, button, kMessageMouseUp, &CView::DispatchMouseUp);
}

// The mouse over the window

void CWindow::HoverAt(CEventInfo event) {
  // Expects a local position. A window that is inactive or wants no mouse events shows the plain
  // arrow and forgets the view that was hovered over, so that none remains marked as being under
  // the mouse.
  if (IsActive() && WantsMouseEvents()) return DispatchMouseMoved(event);
  CSystemCursor::GetArrow().Set();
  ClearHoverView();
}

LRESULT CWindow::HandleMouseMoved(const NativeMessage& message) {
  if (CTracker::GetCurrent()) return 0;
  HoverAt({ContextToLocal(GetPoint(message)), CKeyModifiers(false), GetTimeOfMessage()});
  return 0;
}

LRESULT CWindow::HandleSetCursor(const NativeMessage& message) {
  // The answer 1 tells the system that the cursor is settled, so the one shown during tracking
  // stays.
  if (CTracker::GetCurrent()) return 1;
  // The message also comes up from child windows and for the frame, and those are left to the
  // default procedure. The low word of lParam is the hit-test code, which can be negative.
  if (reinterpret_cast<HWND>(message.wParam) != handle_ ||
      static_cast<std::int16_t>(LOWORD(static_cast<ULONG_PTR>(message.lParam))) != HTCLIENT) {
    return CallDefaultProc(message);
  }
  // WM_SETCURSOR carries no position, so the mouse is asked for it.
  HoverAt({ScreenToLocal(GetMouseLocation()), CKeyModifiers(false), GetTimeOfMessage()});
  return 1;
}

bool CWindow::IsActiveAt(CPoint screenPoint) const {
  return IsActive() && GetScreenBounds().Contains(screenPoint);
}

void CWindow::MouseOver(const CEventInfo& event) {
  // Takes a screen position, unlike HoverAt, and dispatches it without asking whether the window
  // is active.
  DispatchMouseMoved({ScreenToLocal(event.location), event.modifiers, event.time});
}

LRESULT CWindow::HandleMouseWheel(const NativeMessage& message) {
  constexpr UINT kUsualLines = 3;
  const bool control = message.wParam & MK_CONTROL;
  const bool shift = message.wParam & MK_SHIFT;
  CEventInfo event(GetPoint(message), CKeyModifiers(false), GetTimeOfMessage());
  event.modifiers.SetShift(shift);
  event.modifiers.SetCommand(control);

  UINT lines = kUsualLines;
  if (!SystemParametersInfoW(SPI_GETWHEELSCROLLLINES, 0, &lines, 0)) lines = kUsualLines;
  // WHEEL_PAGESCROLL is the largest UINT and not a real number of lines, so it must not reach the
  // multiplication below. Scrolling by pages counts one step per notch, and the control key asks
  // for the same.
  if (lines == WHEEL_PAGESCROLL || control) {
    lines = 1;
    event.modifiers.SetWheelPage(true);
  }
  // The turn is signed and is held in 64 bits on purpose. A 32-bit value would become unsigned
  // when multiplied by lines, and turns towards the user would lose their sign.
  const std::int64_t turn = static_cast<std::int16_t>(HIWORD(message.wParam));
  // One notch away from the user is 120, which with three lines gives -(120 * 3 / 120) = -3. One
  // notch towards the user gives 3.
  const auto amount = static_cast<std::int32_t>(-(turn * lines / WHEEL_DELTA));

  // The wheel goes to the view under the mouse, not to the target of the keys. Its position is in
  // screen coordinates and is converted twice: for the search in the window, then for the view
  // that was found.
  CView* target = FindViewAt(ScreenToLocal(event.location));
  event.location = target->ScreenToLocal(event.location);
  return IsHandled([&] { return target->HandleWheel(event, shift ? 1 : 2, amount); })
             ? 0
             : CallDefaultProc(message);
}

// Whatever the mouse was doing ends.
LRESULT CWindow::HandleCancelMode(const NativeMessage& message) {
  if (CTracker* tracker = CTracker::GetCurrent()) tracker->Abort();
  CPopup::HideAll();
  CPopup::RequestCloseAll();
  // A move or resize by the user may be cut short here, so its closing notices are sent now.
  placement_.EndUserChange();
  return CallDefaultProc(message);
}

LRESULT CWindow::HandleCaptureChanged(const NativeMessage& message) {
  return CallDefaultProc(message);
}

// Place and size

LRESULT CWindow::HandleGetMinMaxInfo(const NativeMessage& message) {
  const CPoint least = GetMinSize();
  const CPoint most = GetMaxSize();
  // The default procedure goes first because it may fill in the structure itself. The limits of
  // this window then have the last word.
  const LRESULT result = CallDefaultProc(message);
  placement_.LimitSize(*reinterpret_cast<MINMAXINFO*>(message.lParam), least, most);
  return result;
}

LRESULT CWindow::HandleEnterSizeMove(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  placement_.BeginUserChange();
  return result;
}

LRESULT CWindow::HandleExitSizeMove(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  placement_.EndUserChange();
  return result;
}

LRESULT CWindow::HandleMove(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  // The view takes on the new client size before anyone is told of the move, so that listeners
  // find both in agreement.
  placement_.AdaptViewToClient();
  placement_.Moved();
  return result;
}

LRESULT CWindow::HandleSize(const NativeMessage& message) {
  // The default procedure of an MDI frame would stretch the MDI client over the whole client area,
  // so it isn't called for this message.
  const LRESULT result = kind_ == kWin_MDIFrame ? 0 : CallDefaultProc(message);
  // When minimized, the client area is empty and this leaves the view at its former size.
  placement_.AdaptViewToClient();
  if (message.wParam == SIZE_RESTORED) SetRestored();
  if (message.wParam == SIZE_MINIMIZED) SetMinimized();
  if (message.wParam == SIZE_MAXIMIZED) SetMaximized();
  placement_.Resized();
  return result;
}

LRESULT CWindow::HandleWindowPosChanged(const NativeMessage& message) {
  // The default procedure sends WM_SIZE and WM_MOVE from within this message, so the view is
  // adapted before their handlers run. The second call catches a size that changed meanwhile and
  // does nothing if none did.
  placement_.AdaptViewToClient();
  const LRESULT result = CallDefaultProc(message);
  placement_.AdaptViewToClient();
  return result;
}

// The rest

// Menu items and shortcuts come without a control.
LRESULT CWindow::HandleCommandMessage(const NativeMessage& message) {
  // A nonzero lParam is the handle of the control that sent the command.
  if (message.lParam) return HandleNotice(message);
  const CCommandID command(LOWORD(message.wParam));
  return menuBar_ && menuBar_->Invoke(command) ? 0 : CallDefaultProc(message);
}

LRESULT CWindow::HandleInitMenu(const NativeMessage&) {
  // The menu bar is brought up to date just before the user sees a menu.
  UpdateMenuBar();
  return 0;
}

LRESULT CWindow::HandleNotice(const NativeMessage& message) {
  if (!IsHandled([&] { return PassNoticeOn(message); })) return CallDefaultProc(message);
  // WM_DRAWITEM is answered with TRUE when it has been processed, the others with 0.
  return message.message == WM_DRAWITEM ? TRUE : 0;
}

LRESULT CWindow::HandleClose(const NativeMessage&) {
  // The default procedure would destroy the window at once, so it isn't called. Whoever handles
  // the command decides, just as for the closing shortcut.
  DispatchCommand(CCommandMessage(this, kWindowCloseBox));
  return 0;
}

LRESULT CWindow::HandlePaint(const NativeMessage&) {
  CRegion damage;
  // The region must be fetched before BeginPaint, which marks the window as valid and leaves
  // nothing to ask for.
  GetUpdateRgn(handle_, damage.GetHandle(), FALSE);
  PAINTSTRUCT paint;
  // Nothing is drawn between BeginPaint and EndPaint. The pair serves to validate the window,
  // since WM_PAINT would otherwise keep coming. The damage is kept as pending, and RedrawAll does
  // the drawing.
  BeginPaint(handle_, &paint);
  const RECT& box = paint.rcPaint;
  damage.Union(CRect{box.left, box.top, box.right, box.bottom}, damage);
  EndPaint(handle_, &paint);
  CContext::InvalidatePendingRegion(damage);
  RedrawAll();
  return 0;
}

LRESULT CWindow::HandleDisplayChange(const NativeMessage& message) {
  InvalidateAll();
  return CallDefaultProc(message);
}

LRESULT CWindow::HandleUpdateUIState(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  // Underlined letters and focus marks may now be shown or hidden. The default procedure has to
  // store the new state first, or the views would be redrawn by the old one.
  InvalidateAll();
  return result;
}

}  // namespace Vantor

// Showing and hiding a window, and what is active: a window together with the palettes that float
// over it, a modal window instead of its owner, nothing while the application is inactive.
#include <utility>

#include "framework/draw/CDrawTools.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CPopup.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constinit bool appInactive = false;
constinit bool systemChanged = false;  // since the last repaint of all windows

void RepaintIfSystemChanged() {
  if (!std::exchange(systemChanged, false)) return;
  CServiceT<CDrawTools>::Recreate();
  CWindow::UpdateAllWindows();
}

bool IsWithoutActivation(int showCommand) {
  return showCommand == SW_SHOWNOACTIVATE || showCommand == SW_SHOWMINNOACTIVE ||
         showCommand == SW_SHOWNA;
}

void ResumeApplication() {
  appInactive = false;
  if (CProcess* process = CProcess::GetProcess()) process->ResumeTree(true);
  RepaintIfSystemChanged();
}

}  // namespace

// Showing

void CWindow::Show() {
  if (!handle_) return;
  if (modal_ && !std::exchange(countedAsModal_, true)) CServiceT<CDesktop>::Get(true)->BeginModal();
  DisableOwner();
  if (!IsWindowVisible(handle_)) {
    if (GetWindowState().state == kWinState_ScreenZoomed) ZoomToScreen();
    ShowWindow(handle_, ChooseShowCommand());
  }
  CContext::Show();
}

int CWindow::ChooseShowCommand() {
  if (const int command = std::exchange(startShowCommand_, SW_HIDE)) return command;
  if (GetWindowState().state == kWinState_Minimized) return SW_SHOWMINIMIZED;
  if (GetWindowState().state == kWinState_Maximized) return SW_SHOWMAXIMIZED;
  return IsWindowEnabled(handle_) ? SW_SHOW : SW_SHOWNOACTIVATE;
}

void CWindow::Hide() {
  RestoreOwner();
  CMessenger::SetActive(false);
  CMessenger::SetEnabled(false);
  SaveWindowState();
  if (IsWindowVisible(handle_)) {
    // The owner gets active before another window can.
    if (!IsMDIDocument() && IsActive() && IsEnabledNow() && parentHandle_) {
      SetActiveWindow(parentHandle_);
    }
    ShowWindow(handle_, SW_HIDE);
  }
  CContext::Hide();
  Deactivate();
  LeaveScreenZoom();
  if (std::exchange(countedAsModal_, false)) CServiceT<CDesktop>::Get(true)->EndModal();
}

void CWindow::Enable() {
  EnableWindow(handle_, TRUE);
  CContext::Enable();
}

void CWindow::Disable() {
  CContext::Disable();
  EnableWindow(handle_, FALSE);
}

void CWindow::Activate() {
  DrawAsActive(true);
  CContext::Activate();
  RedrawAll();
}

void CWindow::Deactivate() {
  CContext::Deactivate();
  DrawAsActive(false);
  RedrawAll();
}

void CWindow::DrawAsActive(bool active) {
  if (IsWindowVisible(handle_)) SendMessageW(handle_, WM_NCACTIVATE, active, 0);
}

void CWindow::ShowAndActivate() {
  CProcess* process = CProcess::GetProcess();
  const bool isFirst = process && !modal_ && !IsPopup() && !IsFloating();
  startShowCommand_ = isFirst ? process->TakeStartShowCommand() : SW_HIDE;
  if (IsWithoutActivation(startShowCommand_)) {
    Enable();
    Show();
    return RedrawAll();
  }
  Activate();
  Show();
  BringToFront();
  RedrawAll();
  if (!TakesTargetOnFocus() || !IsEnabledNow()) return;
  CView* stop = FindFirstTabStopEntry();
  if (stop) {
    stop->SwitchTargetByUser(true);
  } else if (IsReady()) {
    SwitchTargetByUser(true);
  }
}

void CWindow::BringToFront() {
  if (!IsShown()) Show();
  if (IsMDIDocument()) {
    SendMessageW(parentHandle_, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(handle_), 0);
  } else {
    BringWindowToTop(handle_);
  }
  Enable();
  Activate();
}

void CWindow::Select() {
  Activate();
  if (TakesTargetOnFocus() && IsShown() && IsEnabledNow()) SwitchToDeepestTarget(true);
}

// The owner

CWindow* CWindow::GetOwnerWindow() const { return FindWindowOrAncestor(parentHandle_); }

void CWindow::DisableOwner() {
  if (!HasFeature(kWin_DisableOwner) || disabledOwner_) return;
  disabledOwner_ = parentHandle_ && IsWindowEnabled(parentHandle_);
  if (disabledOwner_) EnableWindow(parentHandle_, FALSE);
}

// An owner that was disabled before stays so.
void CWindow::RestoreOwner() {
  if (std::exchange(disabledOwner_, false)) EnableWindow(parentHandle_, TRUE);
}

// Groups: a window and the floating ones that it owns are active together

bool CWindow::IsInGroupOf(const CWindow* other) const {
  if (!other) return false;
  if (!IsFloating()) return other->IsFloating() && other->GetDirectOwner() == this;
  return GetDirectOwner() == other ||
         (other->IsFloating() && other->GetDirectOwner() == GetDirectOwner());
}

void CWindow::SendActivation(bool activating, HWND otherHandle) {
  CWindow* other = FromHWND(otherHandle);
  if (activating) {
    const bool enabled = IsWindowEnabled(handle_);
    VisitWindows([=, this](CWindow& window) {
      if (&window == this) return window.SetActive(enabled);
      if (&window != other && enabled && window.IsInGroupOf(this)) window.Activate();
    });
    return;
  }
  // A pop-up leaves the window active that it belongs to.
  const bool staysActive =
      IsPopup() || (other && other->IsPopup()) || (IsWindowEnabled(handle_) && IsInGroupOf(other));
  VisitWindows([=, this](CWindow& window) {
    if (&window == this) return window.SetActive(staysActive);
    if (&window != other && !staysActive && window.IsInGroupOf(this)) window.Deactivate();
  });
}

void CWindow::VisitOwnedFloating(const std::function<void(CWindow&)>& visit) {
  VisitWindows([this, &visit](CWindow& window) {
    if (window.IsFloating() && window.parentHandle_ == handle_) visit(window);
  });
}

// Keyboard cues

bool CWindow::ShowsAccelerators() const {
  return handle_ && !(SendMessageW(handle_, WM_QUERYUISTATE, 0, 0) & UISF_HIDEACCEL);
}

bool CWindow::ShowsFocusRects() const {
  return handle_ && !(SendMessageW(handle_, WM_QUERYUISTATE, 0, 0) & UISF_HIDEFOCUS);
}

void CWindow::ChangeUIState(WORD cue, bool show) {
  if (handle_)
    SendMessageW(handle_, WM_CHANGEUISTATE, MAKELONG(show ? UIS_CLEAR : UIS_SET, cue), 0);
}

void CWindow::SetShowAccelerators(bool show) {
  ChangeUIState(UISF_HIDEACCEL, show);
  if (!handle_ || IsFloating()) return;
  VisitOwnedFloating([show](CWindow& window) { window.SetShowAccelerators(show); });
}

void CWindow::SetShowFocusRects(bool show) { ChangeUIState(UISF_HIDEFOCUS, show); }

// The application

void CWindow::OnSuspend() {
  if (kind_ == kWin_TopmostTool) return;
  deactivatedBySuspend_ = IsActive();
  if (deactivatedBySuspend_) Deactivate();
  hiddenBySuspend_ = IsFloating() && IsShown();
  if (hiddenBySuspend_) Hide();
}

void CWindow::OnResume(bool) {
  if (kind_ == kWin_TopmostTool) return;
  if (std::exchange(hiddenBySuspend_, false)) Show();
  if (std::exchange(deactivatedBySuspend_, false)) Activate();
}

// Messages

LRESULT CWindow::HandleActivate(const NativeMessage& message) {
  const bool activating = LOWORD(message.wParam) != WA_INACTIVE;
  const auto other = reinterpret_cast<HWND>(message.lParam);
  if (!activating) {
    // Whoever works elsewhere has let go of what was being dragged here.
    CTracker* tracker = CTracker::GetCurrent();
    if (tracker && tracker->GetContext() == this) tracker->Abort();
    SendActivation(false, other);
    return CallDefaultProc(message);
  }
  const LRESULT result = CallDefaultProc(message);
  SendActivation(true, other);
  if (appInactive) ResumeApplication();
  return result;
}

LRESULT CWindow::HandleNCActivate(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  if (message.wParam && appInactive) ResumeApplication();
  return result;
}

LRESULT CWindow::HandleActivateApp(const NativeMessage& message) {
  if (message.wParam) {
    const LRESULT result = CallDefaultProc(message);
    ResumeApplication();
    return result;
  }
  appInactive = true;
  if (CTracker* tracker = CTracker::GetCurrent()) tracker->Abort();
  CPopup::CloseAll(true);
  if (CProcess* process = CProcess::GetProcess()) process->SuspendTree();
  return CallDefaultProc(message);
}

LRESULT CWindow::HandleMDIActivate(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  if (!IsMDIDocument()) return result;
  if (reinterpret_cast<HWND>(message.wParam) == handle_) Deactivate();
  if (reinterpret_cast<HWND>(message.lParam) == handle_) Activate();
  placement_.AdaptViewToClient();
  return result;
}

LRESULT CWindow::HandleSetFocus(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  if (TakesTargetOnFocus() && IsEnabledNow() && GetFocus() == handle_) SwitchToDeepestTarget(true);
  return result;
}

// The system shows or hides the window; the views follow.
LRESULT CWindow::HandleShowWindow(const NativeMessage& message) {
  if (message.lParam) return CallDefaultProc(message);  // it does so to the owner
  if (message.wParam) {
    CContext::Show();
  } else {
    Deactivate();
    CContext::Hide();
  }
  return 0;
}

LRESULT CWindow::HandleEnable(const NativeMessage& message) {
  const auto enableFloating = [this](BOOL enable) {
    if (IsFloating()) return;
    VisitOwnedFloating([enable](CWindow& window) { EnableWindow(window.handle_, enable); });
  };
  if (!message.wParam) {
    enableFloating(FALSE);
    return CallDefaultProc(message);
  }
  const LRESULT result = CallDefaultProc(message);
  enableFloating(TRUE);
  return result;
}

LRESULT CWindow::HandleThemeChanged(const NativeMessage& message) {
  systemChanged = true;
  InvalidateAll();
  return CallDefaultProc(message);
}

}  // namespace Vantor

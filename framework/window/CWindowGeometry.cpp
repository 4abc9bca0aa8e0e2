// Where the window lies and how large it is: by the program, by the user, and from the last time.
#include <algorithm>
#include <utility>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CWindow.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

CRect Plus(const CRect& a, const CRect& b) {
  return {a.left + b.left, a.top + b.top, a.right + b.right, a.bottom + b.bottom};
}
CRect Minus(const CRect& a, const CRect& b) {
  return {a.left - b.left, a.top - b.top, a.right - b.right, a.bottom - b.bottom};
}

// As little as needed; when it doesn't fit, its top left corner is what shows.
void MoveInto(const CRect& area, CRect& rect) {
  rect.Offset(std::min(area.right - rect.right, 0), std::min(area.bottom - rect.bottom, 0));
  rect.Offset(std::max(area.left - rect.left, 0), std::max(area.top - rect.top, 0));
}

CDesktop& GetPresentDesktop() {
  CDesktop* desktop = CServiceT<CDesktop>::Get(true);
  desktop->Refresh();
  return *desktop;
}

}  // namespace

// Questions

CPoint CWindow::GetClientOrigin() const {
  POINT corner{};
  if (handle_) MapWindowPoints(handle_, IsMDIDocument() ? parentHandle_ : nullptr, &corner, 1);
  return {corner.x, corner.y};
}

CRect CWindow::GetFrameRect() const {
  RECT frame{};
  return GetWindowRect(handle_, &frame) ? ToCRect(frame) : CRect{};
}

CRect CWindow::GetPlacedFrame() const {
  CRect frame = GetFrameRect();
  if (!IsMDIDocument()) return frame;
  POINT origin{};
  ::ClientToScreen(parentHandle_, &origin);
  frame.Offset(-origin.x, -origin.y);
  return frame;
}

CRect CWindow::GetPlacedClientRect() const {
  const CPoint origin = GetClientOrigin();
  const CPoint size = GetClientSize();
  return {origin.x, origin.y, origin.x + size.x, origin.y + size.y};
}

CRect CWindow::GetFrameInsets() {
  UpdateFrameInsets();
  return insets_;
}

CPoint CWindow::GetFrameSize() const {
  const CRect frame = GetFrameRect();
  return {frame.GetWidth(), frame.GetHeight()};
}

CPoint CWindow::GetClientSize() const {
  const CRect client = GetPortRect();
  return {client.GetWidth(), client.GetHeight()};
}

// A minimized window has no client area to measure by.
void CWindow::UpdateFrameInsets() {
  if (!IsIconic(handle_)) insets_ = Minus(GetFrameRect(), GetScreenBounds());
}

// The screen

CRect CWindow::GetMDIArea() const {
  RECT client{};
  GetClientRect(parentHandle_, &client);
  return ToCRect(client);
}

CRect CWindow::GetMonitorRect(std::uint32_t monitor) const {
  return IsMDIDocument() ? GetMDIArea()
                         : GetPresentDesktop().GetMonitorOfKind(monitor).GetWorkArea();
}

CRect CWindow::GetNearestWorkArea() const { return IsMDIDocument() ? GetMDIArea() : GetWorkArea(); }

CRect CWindow::GetWorkArea() const {
  return GetPresentDesktop().GetBestMonitor(GetScreenBounds()).GetWorkArea();
}

bool CWindow::ConstrainClientRect(CRect& rect) {
  const CRect limits = Minus(ShrinkBy(GetWorkArea(), GetScreenMargins()), GetFrameInsets());
  const CPoint largest = GetMaximumClientSize();
  const CRect now = GetScreenBounds();
  rect = now;
  rect.right = rect.left + std::min(limits.GetWidth(), largest.x);
  rect.bottom = rect.top + std::min(limits.GetHeight(), largest.y);
  MoveInto(limits, rect);
  return rect == now;
}

// Moving and sizing

void CWindow::MoveFrame(const CRect& frame) {
  MoveWindow(handle_, frame.left, frame.top, frame.GetWidth(), frame.GetHeight(),
             IsWindowVisible(handle_));
  UpdateFrameInsets();
}

// The frame may become another one with the size.
void CWindow::SetClientRect(const CRect& rect) {
  LeaveScreenZoom();
  UpdateFrameInsets();
  const CRect frame = Plus(rect, insets_);
  MoveFrame(frame);
  if (Plus(rect, insets_) != frame) MoveFrame(Plus(rect, insets_));
  AdaptViewToClient();
}

void CWindow::SetFrameRect(const CRect& rect) {
  LeaveScreenZoom();
  MoveFrame(rect);
  AdaptViewToClient();
}

void CWindow::AdjustClientRect(const CRect& delta) {
  if (delta != CRect{}) SetClientRect(Plus(GetPlacedClientRect(), delta));
}

void CWindow::SetClientSize(std::int32_t width, std::int32_t height) {
  if (width <= 0 || height <= 0) return;
  const CPoint origin = GetClientOrigin();
  SetClientRect({origin.x, origin.y, origin.x + width, origin.y + height});
}

void CWindow::MoveClientTo(CPoint p) {
  LeaveScreenZoom();
  UpdateFrameInsets();
  const CRect& bounds = GetBounds();
  MoveFrame(Plus({p.x, p.y, p.x + bounds.GetWidth(), p.y + bounds.GetHeight()}, insets_));
}

void CWindow::MoveFrameTo(CPoint p) {
  UpdateFrameInsets();
  MoveClientTo(p - insets_.GetTopLeft());
}

void CWindow::MoveBy(std::int32_t dx, std::int32_t dy) {
  MoveClientTo(GetClientOrigin() + CPoint{dx, dy});
}

void CWindow::EnforceSizeLimits() {
  if (!IsRestored()) return;
  const CPoint least = GetMinSize();
  const CPoint most = GetMaxSize();
  const CRect& bounds = GetBounds();
  ResizeBy(std::min(std::max(bounds.GetWidth(), least.x), most.x) - bounds.GetWidth(),
           std::min(std::max(bounds.GetHeight(), least.y), most.y) - bounds.GetHeight());
}

// The views fill the client area.
void CWindow::AdaptViewToClient() {
  const CPoint size = GetClientSize();
  const CPoint growth = size - CPoint{GetBounds().GetWidth(), GetBounds().GetHeight()};
  if (size.x < 1 || size.y < 1 || growth == CPoint{}) return;
  ResizeWithParent({0, 0, growth.x, growth.y});
  InvalidateAll();
  if (!redrawOnResize_) return;
  RedrawWindow(handle_, nullptr, nullptr,
               RDW_INVALIDATE | RDW_NOCHILDREN | RDW_UPDATENOW | RDW_FRAME);
  RedrawAll();
}

void CWindow::CenterWindow(ECenter where) {
  const CWindow* owner = where == kCenter_Owner ? GetOwnerWindow() : nullptr;
  CRect area = owner ? owner->GetPlacedFrame()
                     : CServiceT<CDesktop>::Get(true)->GetMainMonitor().GetWorkArea();
  if (where == kCenter_Screen) area.Offset(-area.left, -area.top);
  const CPoint size = GetFrameSize();
  MoveClientTo(
      {area.left + area.GetWidth() / 2 - size.x / 2, area.top + area.GetHeight() / 2 - size.y / 2});
}

void CWindow::PlaceOnScreen(double fractionX, double fractionY) {
  const CRect area = IsMDIDocument()
                         ? GetMDIArea()
                         : CServiceT<CDesktop>::Get(true)->GetMainMonitor().GetWorkArea();
  const CPoint size = GetFrameSize();
  MoveFrameTo(
      {area.left + static_cast<std::int32_t>(RoundNearest((area.GetWidth() - size.x) * fractionX)),
       area.top +
           static_cast<std::int32_t>(RoundNearest((area.GetHeight() - size.y) * fractionY))});
}

void CWindow::FitOnScreen(bool shrink) {
  if (!handle_ || !IsRestored()) return;
  CRegion allowed;
  CRect area;
  if (IsMDIDocument()) {
    area = GetMDIArea();
    allowed = area;
  } else {
    const CDesktop& desktop = GetPresentDesktop();
    area = desktop.GetBestMonitor(GetPlacedClientRect()).GetWorkArea();
    allowed = desktop.GetWorkRegion();
  }
  CRect frame = GetPlacedFrame();
  CRegion outside;
  if (!CRegion(frame).Subtract(allowed, outside)) return;
  if (shrink) {
    UpdateFrameInsets();
    const CPoint least = GetMinSize() + CPoint{insets_.GetWidth(), insets_.GetHeight()};
    frame.right = std::min(frame.right, frame.left + std::max(area.GetWidth(), least.x));
    frame.bottom = std::min(frame.bottom, frame.top + std::max(area.GetHeight(), least.y));
  }
  MoveInto(area, frame);
  SetFrameRect(frame);
}

void CWindow::ShowUnzoomed(int showCommand) {
  LeaveScreenZoom();
  ShowWindow(handle_, showCommand);
}

void CWindow::Maximize() { ShowUnzoomed(SW_SHOWMAXIMIZED); }
void CWindow::Minimize() { ShowUnzoomed(SW_SHOWMINIMIZED); }
void CWindow::Restore() { ShowUnzoomed(SW_SHOWNORMAL); }

// The whole monitor

void CWindow::ZoomToScreen() {
  if (screenZoomed_ || IsMDIDocument()) return;
  const CRect before = GetScreenBounds();
  CDesktop& desktop = GetPresentDesktop();
  const CMonitor monitor = desktop.GetBestMonitor(before);  // a copy: the desktop looks anew below
  coversMainMonitor_ = monitor.IsPrimary();
  if (coversMainMonitor_) desktop.BeginFullScreen();
  SetClientRect(monitor.GetBounds());
  unzoomedRect_ = before;
  screenZoomed_ = true;
}

void CWindow::LeaveScreenZoom() {
  if (!std::exchange(screenZoomed_, false)) return;
  SetClientRect(unzoomedRect_);
  if (std::exchange(coversMainMonitor_, false)) CServiceT<CDesktop>::Get(true)->EndFullScreen();
}

// The saved place

void CWindow::ApplyWindowState() {
  if (state_.state == kWinState_Default) {
    SetClientRect(state_.ComputeClientRect(GetMonitorRect(state_.monitor), GetFrameInsets()));
  } else {
    SetClientRect(state_.state == kWinState_ScreenZoomed ? state_.user : state_.last);
  }
}

void CWindow::SaveWindowState() {
  if (!handle_) return;
  UpdateFrameInsets();
  if (screenZoomed_) {
    state_.state = kWinState_ScreenZoomed;
    state_.last = GetPlacedClientRect();
    state_.user = unzoomedRect_;
    return;
  }
  if (IsZoomed(handle_) || IsIconic(handle_)) {
    WINDOWPLACEMENT placement{};
    placement.length = sizeof placement;
    GetWindowPlacement(handle_, &placement);
    state_.state = IsZoomed(handle_) ? kWinState_Maximized : kWinState_Minimized;
    state_.last = state_.user = Minus(ToCRect(placement.rcNormalPosition), insets_);
  } else if (IsWindowVisible(handle_)) {
    state_.state = kWinState_Normal;
    state_.last = state_.user = GetPlacedClientRect();
  }
}

// Notices

void CWindow::SendNotice(CObjID message, std::uint32_t code) {
  DispatchValue(CValueMessage(this, message, code));
}

void CWindow::SetResizing(bool on) {
  if (std::exchange(resizing_, on) == on) return;
  SendNotice(kMessageWindowResize, on ? kValueChangeBegins : kValueChangeEnds);
  if (!on) SendNotice(kMessageWindowResize, kValueCommitted);
}

void CWindow::SetMoving(bool on) {
  if (std::exchange(moving_, on) == on) return;
  SendNotice(kMessageWindowMove, on ? kValueChangeBegins : kValueChangeEnds);
  if (!on) SendNotice(kMessageWindowMove, kValueCommitted);
}

// One step of what the user does, or all there is of what the program does.
void CWindow::SendChangeNotices(CObjID message, bool inProgress,
                                void (CWindow::*setInProgress)(bool)) {
  if (!IsShown()) return;
  if (!inProgress) (this->*setInProgress)(true);
  SendNotice(message, kValueChanging);
  if (!inProgress && !inSizeMoveLoop_) (this->*setInProgress)(false);
}

// Messages

LRESULT CWindow::HandleGetMinMaxInfo(const NativeMessage& message) {
  constexpr std::int32_t kUnlimited = 0x7FFFFFFF;
  constexpr std::int32_t kLargest = 32767;
  constexpr LONG kExtra = 64;  // beyond what the system allows by itself
  constexpr LONG kNoExtraFrom = 16320;
  const CPoint least = GetMinSize();
  const CPoint most = GetMaxSize();
  const LRESULT result = CallDefaultProc(message);

  auto& info = *reinterpret_cast<MINMAXINFO*>(message.lParam);
  const auto limit = [&](LONG POINT::*side, std::int32_t minimum, std::int32_t maximum,
                         std::int32_t frame) {
    const std::int32_t largest =
        maximum == kUnlimited ? kLargest : std::min(maximum + frame, kLargest);
    for (POINT* size : {&info.ptMaxSize, &info.ptMaxTrackSize}) {
      if (size->*side < kNoExtraFrom) size->*side += kExtra;
      size->*side = std::min<LONG>(size->*side, largest);
    }
    info.ptMinTrackSize.*side = std::max({info.ptMinTrackSize.*side, minimum + frame, 1});
  };
  limit(&POINT::x, least.x, most.x, insets_.GetWidth());
  limit(&POINT::y, least.y, most.y, insets_.GetHeight());
  return result;
}

LRESULT CWindow::HandleEnterSizeMove(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  inSizeMoveLoop_ = true;
  return result;
}

LRESULT CWindow::HandleExitSizeMove(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  inSizeMoveLoop_ = false;
  SetResizing(false);
  SetMoving(false);
  return result;
}

LRESULT CWindow::HandleMove(const NativeMessage& message) {
  const LRESULT result = CallDefaultProc(message);
  AdaptViewToClient();
  SendChangeNotices(kMessageWindowMove, moving_, &CWindow::SetMoving);
  return result;
}

LRESULT CWindow::HandleSize(const NativeMessage& message) {
  const LRESULT result = kind_ == kWin_MDIFrame ? 0 : CallDefaultProc(message);
  AdaptViewToClient();
  if (message.wParam == SIZE_RESTORED) SetRestored();
  if (message.wParam == SIZE_MINIMIZED) SetMinimized();
  if (message.wParam == SIZE_MAXIMIZED) SetMaximized();
  SendChangeNotices(kMessageWindowResize, resizing_, &CWindow::SetResizing);
  return result;
}

LRESULT CWindow::HandleWindowPosChanged(const NativeMessage& message) {
  AdaptViewToClient();
  const LRESULT result = CallDefaultProc(message);
  AdaptViewToClient();
  return result;
}

}  // namespace Vantor

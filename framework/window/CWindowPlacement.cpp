/*
 * Places a window on its monitor, or within its parent when it is an MDI document, and reports its
 * moves and resizes. Callers mostly think in client rectangles while the system moves frames, so
 * insets_ holds the difference between the two and is measured again around each move. Setting a
 * rectangle first leaves the screen zoom, then moves the frame and finally adapts the view to the
 * client area. Covering a whole monitor is a state kept here, together with the rectangle to
 * return to. Changes are announced as begun, changing, ended and committed, where a drag by the
 * user forms one such sequence.
 */
#include "framework/window/CWindowPlacement.h"

#include <algorithm>
#include <utility>

#include "framework/foundation/CMessage.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

// Adds edge by edge, so that Plus(client, insets) is the frame and Minus(frame, insets) the client
// rectangle.
CRect Plus(const CRect& a, const CRect& b) {
  return {a.left + b.left, a.top + b.top, a.right + b.right, a.bottom + b.bottom};
}
CRect Minus(const CRect& a, const CRect& b) {
  return {a.left - b.left, a.top - b.top, a.right - b.right, a.bottom - b.bottom};
}

// As little as needed; when it doesn't fit, its top left corner is what shows.
void MoveInto(const CRect& area, CRect& rect) {
  // Right and bottom come first, so left and top win in a conflict. In an area from 0 to 1000, a
  // rectangle from 900 to 1100 moves to 800 to 1000. One from 0 to 1200 goes to -200 and then back
  // to 0.
  rect.Offset(std::min(area.right - rect.right, 0), std::min(area.bottom - rect.bottom, 0));
  rect.Offset(std::max(area.left - rect.left, 0), std::max(area.top - rect.top, 0));
}

CDesktop& GetPresentDesktop() {
  // The desktop is refreshed on each call, so that changed monitors or task bars are taken into
  // account.
  CDesktop* desktop = CServiceT<CDesktop>::Get(true);
  desktop->Refresh();
  return *desktop;
}

}  // namespace

// Questions

CPoint CWindowPlacement::GetClientOrigin() const {
  POINT corner{};
  if (const HWND handle = window_.GetHandle()) {
    // Mapping to null gives screen coordinates. An MDI document is placed in the client
    // coordinates of its parent, so it is mapped to that. Without a native window the origin is 0,
    // 0.
    const HWND around = window_.IsMDIDocument() ? window_.GetParentHandle() : nullptr;
    MapWindowPoints(handle, around, &corner, 1);
  }
  return {corner.x, corner.y};
}

CRect CWindowPlacement::GetFrameRect() const {
  RECT frame{};
  return GetWindowRect(window_.GetHandle(), &frame) ? ToCRect(frame) : CRect{};
}

CRect CWindowPlacement::GetPlacedFrame() const {
  CRect frame = GetFrameRect();
  if (!window_.IsMDIDocument()) return frame;
  // The system reports frames in screen coordinates, but an MDI document is moved in those of its
  // parent, whose origin is therefore subtracted.
  POINT origin{};
  ::ClientToScreen(window_.GetParentHandle(), &origin);
  frame.Offset(-origin.x, -origin.y);
  return frame;
}

CRect CWindowPlacement::GetPlacedClientRect() const {
  const CPoint origin = GetClientOrigin();
  const CPoint size = window_.GetClientSize();
  return {origin.x, origin.y, origin.x + size.x, origin.y + size.y};
}

// A minimized window has no client area to measure by.
const CRect& CWindowPlacement::UpdateFrameInsets() {
  // Left and top are usually negative: a client area of 100, 100, 500, 400 in a frame of 92, 69,
  // 508, 408 gives -8, -31, 8, 8. The width of the insets, 16, is thus what both side borders take
  // together. A minimized window keeps its last insets.
  if (!IsIconic(window_.GetHandle())) insets_ = Minus(GetFrameRect(), window_.GetScreenBounds());
  return insets_;
}

// The screen

CRect CWindowPlacement::GetMDIArea() const {
  RECT client{};
  GetClientRect(window_.GetParentHandle(), &client);
  return ToCRect(client);
}

CRect CWindowPlacement::GetMonitorRect(std::uint32_t monitor) const {
  return window_.IsMDIDocument() ? GetMDIArea()
                                 : GetPresentDesktop().GetMonitorOfKind(monitor).GetWorkArea();
}

CRect CWindowPlacement::GetNearestWorkArea() const {
  return window_.IsMDIDocument() ? GetMDIArea() : GetWorkArea();
}

CRect CWindowPlacement::GetWorkArea() const {
  return GetPresentDesktop().GetBestMonitor(window_.GetScreenBounds()).GetWorkArea();
}

bool CWindowPlacement::ConstrainClientRect(CRect& rect) {
  // These are limits for the client area: subtracting the insets leaves room for the frame within
  // the work area.
  const CRect limits =
      Minus(ShrinkBy(GetWorkArea(), window_.GetScreenMargins()), UpdateFrameInsets());
  const CPoint largest = window_.GetMaximumClientSize();
  const CRect now = window_.GetScreenBounds();
  // The incoming value is ignored. The result starts at the present top left corner, takes the
  // largest size allowed and is then moved inside the limits. The answer tells whether the window
  // is there already.
  rect = now;
  rect.right = rect.left + std::min(limits.GetWidth(), largest.x);
  rect.bottom = rect.top + std::min(limits.GetHeight(), largest.y);
  MoveInto(limits, rect);
  return rect == now;
}

// Moving and sizing

void CWindowPlacement::MoveFrame(const CRect& frame) {
  const HWND handle = window_.GetHandle();
  MoveWindow(handle, frame.left, frame.top, frame.GetWidth(), frame.GetHeight(),
             IsWindowVisible(handle));
  // A new size can change the frame, so the insets are measured again for whoever uses them next.
  UpdateFrameInsets();
}

// The frame may become another one with the size.
void CWindowPlacement::SetClientRect(const CRect& rect) {
  LeaveScreenZoom();
  const CRect frame = Plus(rect, UpdateFrameInsets());
  MoveFrame(frame);
  // A menu bar that wraps at the new width makes the top inset larger, say -51 instead of -31, and
  // the client area would then be 20 too short. One more move with the fresh insets corrects this.
  if (Plus(rect, insets_) != frame) MoveFrame(Plus(rect, insets_));
  AdaptViewToClient();
}

void CWindowPlacement::SetFrameRect(const CRect& rect) {
  LeaveScreenZoom();
  MoveFrame(rect);
  AdaptViewToClient();
}

void CWindowPlacement::AdjustClientRect(const CRect& delta) {
  // Without a difference nothing is called, so a screen zoom stays as well.
  if (delta != CRect{}) SetClientRect(Plus(GetPlacedClientRect(), delta));
}

void CWindowPlacement::MoveClientTo(CPoint p) {
  // This comes first so that the size read below is the one from before the zoom.
  LeaveScreenZoom();
  const CRect& bounds = window_.GetBounds();
  MoveFrame(
      Plus({p.x, p.y, p.x + bounds.GetWidth(), p.y + bounds.GetHeight()}, UpdateFrameInsets()));
}

void CWindowPlacement::EnforceSizeLimits() {
  if (!window_.IsRestored()) return;
  const CPoint least = window_.GetMinSize();
  const CPoint most = window_.GetMaxSize();
  const std::int32_t width = window_.GetBounds().GetWidth();
  const std::int32_t height = window_.GetBounds().GetHeight();
  // Only right and bottom change, so the top left corner stays: a width of 150 with a minimum of
  // 200 grows by 50. If the limits contradict each other, the maximum wins.
  AdjustClientRect({0, 0, std::min(std::max(width, least.x), most.x) - width,
                    std::min(std::max(height, least.y), most.y) - height});
}

void CWindowPlacement::AdaptViewToClient() {
  const CPoint size = window_.GetClientSize();
  const CRect& bounds = window_.GetBounds();
  const CPoint growth = size - CPoint{bounds.GetWidth(), bounds.GetHeight()};
  // An empty client area, as when minimized, must not squeeze the views to nothing. Without growth
  // there is nothing to do, which makes repeated calls cheap.
  if (size.x < 1 || size.y < 1 || growth == CPoint{}) return;
  window_.ResizeWithParent({0, 0, growth.x, growth.y});
  window_.InvalidateAll();
  if (!redrawOnResize_) return;
  // The frame and the window are painted at once instead of with the next WM_PAINT. Child windows
  // are left out.
  RedrawWindow(window_.GetHandle(), nullptr, nullptr,
               RDW_INVALIDATE | RDW_NOCHILDREN | RDW_UPDATENOW | RDW_FRAME);
  window_.RedrawAll();
}

void CWindowPlacement::CenterIn(const CRect& area) {
  const CPoint size = window_.GetFrameSize();
  MoveClientTo(GetMiddle(area) - CPoint{size.x / 2, size.y / 2});
}

void CWindowPlacement::PlaceOnScreen(double fractionX, double fractionY) {
  const CRect area = window_.IsMDIDocument()
                         ? GetMDIArea()
                         : CServiceT<CDesktop>::Get(true)->GetMainMonitor().GetWorkArea();
  const CPoint size = window_.GetFrameSize();
  // The fractions divide the space that is left over: 0 is left or top, 1 is right or bottom. A
  // frame 800 wide in an area of 1920 with 0.5 starts at 560.
  window_.MoveFrameTo({area.left + RoundToInt((area.GetWidth() - size.x) * fractionX),
                       area.top + RoundToInt((area.GetHeight() - size.y) * fractionY)});
}

void CWindowPlacement::FitOnScreen(bool shrink) {
  if (!window_.GetHandle() || !window_.IsRestored()) return;
  CRegion allowed;
  CRect area;
  if (window_.IsMDIDocument()) {
    area = GetMDIArea();
    allowed = area;
  } else {
    const CDesktop& desktop = GetPresentDesktop();
    area = desktop.GetBestMonitor(GetPlacedClientRect()).GetWorkArea();
    // All work areas together are allowed, so a window that spans two monitors isn't moved as long
    // as no part of it is outside.
    allowed = desktop.GetWorkRegion();
  }
  CRect frame = GetPlacedFrame();
  CRegion outside;
  if (!CRegion(frame).Subtract(allowed, outside)) return;
  if (shrink) {
    UpdateFrameInsets();
    // The minimum is meant for the client area, so the insets are added to compare it with a
    // frame.
    const CPoint least = window_.GetMinSize() + CPoint{insets_.GetWidth(), insets_.GetHeight()};
    // The frame only ever gets smaller here. At 2200 wide in an area of 1920 it becomes 1920, but
    // with a minimum of 2000 it stops there. Shrinking precedes the move so that the frame can
    // fit.
    frame.right = std::min(frame.right, frame.left + std::max(area.GetWidth(), least.x));
    frame.bottom = std::min(frame.bottom, frame.top + std::max(area.GetHeight(), least.y));
  }
  MoveInto(area, frame);
  SetFrameRect(frame);
}

void CWindowPlacement::ShowUnzoomed(int showCommand) {
  // The system remembers the present place as the one to restore, so the zoom has to end before
  // the window is maximized or minimized.
  LeaveScreenZoom();
  ShowWindow(window_.GetHandle(), showCommand);
}

// The whole monitor

void CWindowPlacement::ZoomToScreen() {
  // A second zoom would overwrite the rectangle to return to with that of the whole monitor.
  if (screenZoomed_ || window_.IsMDIDocument()) return;
  const CRect before = window_.GetScreenBounds();
  CDesktop& desktop = GetPresentDesktop();
  const CMonitor monitor = desktop.GetBestMonitor(before);  // a copy: the desktop looks anew below
  coversMainMonitor_ = monitor.IsPrimary();
  if (coversMainMonitor_) desktop.BeginFullScreen();
  // The client area covers the monitor, so the frame lies beyond its edges. SetClientRect leaves
  // any zoom first, which is why screenZoomed_ is set only afterwards.
  SetClientRect(monitor.GetBounds());
  unzoomedRect_ = before;
  screenZoomed_ = true;
}

void CWindowPlacement::LeaveScreenZoom() {
  // The flag is cleared before the move because SetClientRect calls this method again, which then
  // returns at once.
  if (!std::exchange(screenZoomed_, false)) return;
  SetClientRect(unzoomedRect_);
  if (std::exchange(coversMainMonitor_, false)) CServiceT<CDesktop>::Get(true)->EndFullScreen();
}

// The saved place

void CWindowPlacement::ApplyState() {
  if (state_.state == kWinState_Default) {
    SetClientRect(state_.ComputeClientRect(GetMonitorRect(state_.monitor), UpdateFrameInsets()));
  } else {
    // For a zoomed window the last rectangle is the whole monitor, so the one from before the zoom
    // is used.
    SetClientRect(state_.state == kWinState_ScreenZoomed ? state_.user : state_.last);
  }
}

void CWindowPlacement::SaveState() {
  const HWND handle = window_.GetHandle();
  if (!handle) return;
  UpdateFrameInsets();
  if (screenZoomed_) {
    state_.state = kWinState_ScreenZoomed;
    state_.last = GetPlacedClientRect();
    state_.user = unzoomedRect_;
    return;
  }
  if (IsZoomed(handle) || IsIconic(handle)) {
    WINDOWPLACEMENT placement{};
    placement.length = sizeof placement;
    GetWindowPlacement(handle, &placement);
    state_.state = IsZoomed(handle) ? kWinState_Maximized : kWinState_Minimized;
    // The system keeps the normal place as a frame, which the insets turn into a client rectangle.
    state_.last = state_.user = Minus(ToCRect(placement.rcNormalPosition), insets_);
  } else if (IsWindowVisible(handle)) {
    state_.state = kWinState_Normal;
    state_.last = state_.user = GetPlacedClientRect();
  }
}

void CWindowPlacement::Forget() {
  insets_ = {};
  // The flags are cleared directly, not through SetInProgress, so no closing notices are sent.
  resizing_.inProgress = moving_.inProgress = false;
  changedByUser_ = redrawOnResize_ = false;
}

// Notices

void CWindowPlacement::SendNotice(const Change& change, std::uint32_t code) {
  window_.DispatchValue(CValueMessage(&window_, change.message, code));
}

void CWindowPlacement::SetInProgress(Change& change, bool on) {
  // Repeated calls send nothing. The flag is changed before the notices go out, so a listener that
  // causes another change meets the new state.
  if (std::exchange(change.inProgress, on) == on) return;
  SendNotice(change, on ? kValueChangeBegins : kValueChangeEnds);
  if (!on) SendNotice(change, kValueCommitted);
}

// One step of what the user does, or all there is of what the program does.
void CWindowPlacement::TellStep(Change& change) {
  if (!window_.IsShown()) return;
  const bool wasInProgress = change.inProgress;
  SetInProgress(change, true);
  SendNotice(change, kValueChanging);
  // A change by the program ends with its own step: begins, changing, ends, committed. During a
  // drag, or within a change already under way, the end is left to whoever closes that one.
  if (!wasInProgress && !changedByUser_) SetInProgress(change, false);
}

void CWindowPlacement::EndUserChange() {
  changedByUser_ = false;
  SetResizing(false);
  SetMoving(false);
}

void CWindowPlacement::LimitSize(MINMAXINFO& info, CPoint least, CPoint most) const {
  constexpr std::int32_t kUnlimited = 0x7FFFFFFF;
  constexpr std::int32_t kLargest = 32767;
  constexpr LONG kExtra = 64;  // beyond what the system allows by itself
  constexpr LONG kNoExtraFrom = 16320;
  const auto limit = [&](LONG POINT::*side, std::int32_t minimum, std::int32_t maximum,
                         std::int32_t frame) {
    // The limits are for the client area, the structure is for frames: 800 with insets of 16 gives
    // 816. The unlimited value is singled out because adding to it would overflow.
    const std::int32_t largest =
        maximum == kUnlimited ? kLargest : std::min(maximum + frame, kLargest);
    for (POINT* size : {&info.ptMaxSize, &info.ptMaxTrackSize}) {
      // The extra room comes before the cap, so it can't exceed the window's own maximum: 1936
      // becomes 2000, or 816 if that is the limit.
      if (size->*side < kNoExtraFrom) size->*side += kExtra;
      size->*side = std::min<LONG>(size->*side, largest);
    }
    // The system's own minimum still holds when it is the larger one, and no side falls below 1.
    info.ptMinTrackSize.*side = std::max({info.ptMinTrackSize.*side, minimum + frame, 1});
  };
  limit(&POINT::x, least.x, most.x, insets_.GetWidth());
  limit(&POINT::y, least.y, most.y, insets_.GetHeight());
}

}  // namespace Vantor

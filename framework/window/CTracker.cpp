/*
 * Runs nested mouse tracking as a chain of trackers that starts at innermostRun. Track links the
 * tracker in, calls Begin and Start, captures the mouse and lets the process feed it steps until
 * something clears tracking_; End and Finish then settle what was begun. Each step turns the
 * screen position into the view's coordinates, scrolls if needed and reports changes to the hooks.
 * Any hook may make the view go, so ForgetView clears the pointers along the chain and later code
 * tests them again.
 */
#include "framework/window/CTracker.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "framework/foundation/Clock.h"
#include "framework/foundation/Rects.h"
#include "framework/window/CContext.h"
#include "framework/window/CProcess.h"
#include "framework/window/CView.h"

namespace Vantor {
namespace {

constinit CTracker* innermostRun = nullptr;

}  // namespace

CTracker::CTracker(CView* view, std::uint32_t options)
    : view_(view), context_(view ? view->GetContext() : nullptr) {
  SetOptions(options);
}

CTracker::CTracker(std::uint32_t options, CContext* context) : view_(nullptr), context_(context) {
  SetOptions(options);
}

CTracker::~CTracker() { Leave(); }

// Scrolling and clamping need a view, so their bits are dropped without one. Clamp relies on this:
// it uses view_ without a test of its own.
void CTracker::SetOptions(std::uint32_t options) {
  options_ = options;
  if (!view_ || !view_->IsXScrollable()) options_ &= ~kTrack_AutoScrollX;
  if (!view_ || !view_->IsYScrollable()) options_ &= ~kTrack_AutoScrollY;
  if (!view_) options_ &= ~kTrack_Clamp;
}

// An aborted run stays in the chain until its loop has returned, so it is passed over in favour of
// the run it interrupted.
CTracker* CTracker::GetCurrent() {
  CTracker* tracker = innermostRun;
  while (tracker && tracker->aborted_) tracker = tracker->outer_;
  return tracker;
}

CTracker* CTracker::GetCurrent(const CView* view) {
  CTracker* current = GetCurrent();
  return current && current->view_ == view ? current : nullptr;
}

// Goes through the whole chain, since an interrupted run may track the same view. SetOptions is
// called again to drop the bits that need a view.
void CTracker::ForgetView(const CView* view) {
  for (CTracker* tracker = innermostRun; tracker; tracker = tracker->outer_) {
    if (tracker->view_ == view) {
      tracker->view_ = nullptr;
      tracker->SetOptions(tracker->options_);
      tracker->Stop();
    }
    // A root that goes takes the mouse along.
    if (tracker->context_ && static_cast<const CView*>(tracker->context_) == view) {
      tracker->context_ = nullptr;
      tracker->Stop();
    }
  }
}

// Unlinks the tracker wherever it stands in the chain, and changes nothing if it isn't there, so
// the destructor may call it after a finished run.
void CTracker::Leave() {
  CTracker** place = &innermostRun;
  while (*place && *place != this) place = &(*place)->outer_;
  if (*place) *place = std::exchange(outer_, nullptr);
}

bool CTracker::WantsKeys() const {
  return (options_ & kTrack_Keys) && (!view_ || view_->IsTarget());
}

// The run

bool CTracker::Track(const CMouseButtonEvent& press) {
  outer_ = std::exchange(innermostRun, this);
  tracking_ = true;
  begun_ = started_ = captured_ = result_ = aborted_ = false;
  try {
    Run(press);
    EndRun(aborted_);
  } catch (...) {
    // The flags for End and Finish are cleared before each is called, so a hook that threw isn't
    // run a second time here.
    aborted_ = true;
    EndRun(true);
    Leave();
    throw;
  }
  Leave();
  return result_;
}

void CTracker::Run(const CMouseButtonEvent& press) {
  start_ = press;
  SavePort();
  start_.location = Clamp(start_.location);
  previous_ = event_ = start_;

  RestorePort();
  Begin();
  begun_ = true;
  RestorePort();
  started_ = true;  // also when Start throws: it may have told somebody already
  started_ = Start();
  if (!started_ || aborted_) return;
  if (context_) context_->CaptureMouse();
  captured_ = true;
  CProcess* process = CProcess::GetProcess();
  while (process && tracking_) {
    // The qualified name calls CSystemPort's own Reset, even if the context overrides it.
    if (context_) context_->CSystemPort::Reset();
    process->DoTrackingStep(*this);
  }
  // The time is brought up to date after the loop, so that End and Finish see when the tracking
  // ended and not when the last step came.
  event_.time = GetTickSeconds();
}

// Every hook that is still owed runs once, whoever ends the run.
void CTracker::EndRun(bool aborted) {
  tracking_ = false;
  ReleaseMouse();
  if (std::exchange(started_, false)) {
    RestorePort();
    End(aborted);
  }
  if (std::exchange(begun_, false)) {
    RestorePort();
    result_ = Finish();
  }
}

// What Start has begun ends when Start has come back.
void CTracker::Abort() {
  aborted_ = true;
  // Between the call of Start and the capture, End can't run yet: the run is only marked, and Run
  // returns after Start. Later, the hooks run at once, and the loop ends because tracking_ is
  // false.
  started_ && !captured_ ? Stop() : EndRun(true);
}

void CTracker::ReleaseMouse() {
  if (std::exchange(captured_, false) && context_) context_->ReleaseMouse();
}

// Steps

bool CTracker::Step(const CEventInfo& event) {
  event_ = event;
  RestorePort();
  bool scrolled = false;
  if (view_) {
    event_.location = view_->ScreenToLocal(event.location);
    scrolled = AutoScroll(event_.location);
    // Scrolling has changed what lies under a resting mouse, so the same screen point is converted
    // again. The scroll alone counts as a move.
    if (scrolled && view_) event_.location = view_->ScreenToLocal(event.location);
    event_.location = Clamp(event_.location);
  }
  const bool moved = scrolled || event_.location != previous_.location;
  const bool modifiersChanged = event_.modifiers != previous_.modifiers;
  if (!moved && !modifiersChanged) return false;
  StopUnless(Moved(moved, modifiersChanged));
  // Set only after Moved, which can thus still compare the event with the one before.
  previous_ = event_;
  return true;
}

void CTracker::KeyStep(const CKeyboardMessage& message) {
  RestorePort();
  StopUnless(Key(message));
}

void CTracker::ClickStep(const CMouseButtonEvent& event) {
  RestorePort();
  StopUnless(OtherClick(event));
}

void CTracker::IdleStep(const CEventInfo& event) {
  RestorePort();
  StopUnless(Idle(event));
}

// The port

void CTracker::SavePort() {
  if (!view_ || !view_->GetPort()) return;
  view_->GetPort()->GetOriginAndClip(portOrigin_, portClip_);
  // Two clips are kept: portClip_ for drawing in the hooks, and a wider one for scrolling, which
  // has to move the subviews' pixels too.
  trackingClip_ = view_->CountSubviews() ? view_->GetContentRegion() : portClip_;
}

void CTracker::RestorePort() {
  if (view_ && view_->GetPort()) view_->GetPort()->SetOriginAndClip(portOrigin_, portClip_);
}

// Scrolling

bool CTracker::IsOutside(const CPoint& p) const { return view_ && view_->IsOutsideBounds(p); }

CPoint CTracker::Clamp(const CPoint& p) const {
  return options_ & kTrack_Clamp ? PinTo(view_->GetContent(), p) : p;
}

// The further out the mouse is, the faster it goes.
CPoint CTracker::GetAutoScroll(const CPoint& p) const {
  if (!view_ || !(options_ & (kTrack_AutoScrollX | kTrack_AutoScrollY)) || !IsOutside(p)) return {};
  // Gives the signed distance beyond an edge, but at least the minimum. For bounds 0 to 100 and a
  // minimum of 4, -10 gives -10, 100 gives 4 and 130 gives 31; 99 is still inside and gives 0.
  const auto distance = [](std::int32_t at, std::int32_t low, std::int32_t high,
                           std::int32_t minimum) {
    if (at < low) return -std::max(low - at, minimum);
    return at >= high ? std::max(at - high + 1, minimum) : 0;
  };
  const CRect& b = view_->GetBounds();
  const CPoint position = view_->GetScrollPosition();
  CPoint wanted = position;
  if (options_ & kTrack_AutoScrollX) wanted.x += distance(p.x, b.left, b.right, minimumStep_.x);
  if (options_ & kTrack_AutoScrollY) wanted.y += distance(p.y, b.top, b.bottom, minimumStep_.y);
  // The wanted position is limited first, so a view already at its end yields a zero difference
  // and no scroll.
  view_->ClampScrollPosition(wanted);
  return wanted - position;
}

bool CTracker::AutoScroll(const CPoint& p) {
  const CPoint d = GetAutoScroll(p);
  if (d == CPoint{}) return false;
  WillAutoScroll(d);
  if (!ScrollView(d)) return false;
  DidAutoScroll(d);
  return true;
}

bool CTracker::ScrollView(const CPoint& d) {
  if (!view_) return false;
  CSystemPort* port = view_->GetPort();
  if (port) port->SetClip(trackingClip_);
  view_->ScrollBy(d.x, d.y, true, true);
  // ScrollBy may end in ForgetView, which clears view_.
  if (!view_) return false;
  // With big coordinates the kept points move: after a scroll by 10, a start at 50 becomes 40, and
  // PointsShifted gets -10. Otherwise the points stay, and the kept origin and clip move by 10
  // instead.
  if (view_->HasBigCoordinates()) {
    start_.location = start_.location - d;
    previous_.location = previous_.location - d;
    PointsShifted(-d);
  } else {
    portOrigin_ = portOrigin_ + d;
    trackingClip_.Offset(d.x, d.y);
  }
  // The subviews are cut out again from the moved clip, so that the hooks draw only the view's own
  // area.
  portClip_ = trackingClip_;
  view_->ClipOutSubviews(portClip_);
  RestorePort();
  return true;
}

bool CTracker::WouldAutoScroll(const CPoint& screenPoint) const {
  return view_ && GetAutoScroll(view_->ScreenToLocal(screenPoint)) != CPoint{};
}

// Drawing

void CTracker::DrawOuter(const CDrawRequest& request) { view_->DrawOuter(request); }
void CTracker::DrawBorder(const CDrawRequest& request) { view_->DrawBorder(request); }
void CTracker::DrawTree(const CDrawRequest& request) { view_->DrawTree(request); }
void CTracker::DrawSelf(const CDrawRequest& request) { view_->DrawSelf(request); }
void CTracker::DrawWhole(const CDrawRequest& request) { view_->Draw(request); }
void CTracker::DrawContentPart(const CDrawRequest& request) { view_->DrawContent(request); }
void CTracker::DrawFramePart(const CDrawRequest& request) { view_->DrawFrame(request); }

// CViewTracker

bool CViewTracker::TrackPart(const CMouseButtonEvent& press, std::int32_t part) {
  part_ = part;
  return Track(press);
}

void CViewTracker::Begin() { GetView()->TrackBegin(*this); }
// From here on the view may have gone; the hooks then answer false, which ends the run.
bool CViewTracker::Start() { return GetView() && GetView()->TrackStart(*this); }

bool CViewTracker::Moved(bool moved, bool modifiersChanged) {
  return GetView() && GetView()->TrackMove(*this, moved, modifiersChanged);
}

bool CViewTracker::Key(const CKeyboardMessage& message) {
  return GetView() && GetView()->TrackKey(*this, message);
}

bool CViewTracker::OtherClick(const CMouseButtonEvent& event) {
  return GetView() && GetView()->TrackOtherClick(*this, event);
}

bool CViewTracker::Idle(const CEventInfo& event) {
  return GetView() && GetView()->TrackIdle(*this, event);
}

void CViewTracker::End(bool aborted) {
  if (GetView()) GetView()->TrackEnd(*this, aborted);
}

bool CViewTracker::Finish() { return GetView() && GetView()->TrackFinish(*this); }

// CMouseWait

CMouseWait::CMouseWait(CView* view) : CTracker(0, view->GetContext()), origin_(view) {}

// This tracker has no view, so Step leaves its points in screen coordinates; the press is
// converted to match, or Moved would compare unlike points. Idle steps are needed only to watch
// the delay.
bool CMouseWait::Wait(const CMouseButtonEvent& press) {
  CMouseButtonEvent onScreen = press;
  onScreen.location = origin_->LocalToScreen(press.location);
  result_ = false;
  SetIdleSteps(useDelay_);
  return Track(onScreen);
}

bool CMouseWait::WaitForDrag(const CMouseButtonEvent& press, const CPoint& threshold) {
  useThreshold_ = true;
  threshold_ = threshold;
  return Wait(press);
}

bool CMouseWait::WaitForDelay(const CMouseButtonEvent& press, double delay) {
  useDelay_ = true;
  delay_ = delay;
  return Wait(press);
}

bool CMouseWait::WaitForDragOrDelay(const CMouseButtonEvent& press, const CPoint& threshold,
                                    double delay) {
  useDelay_ = true;
  delay_ = delay;
  return WaitForDrag(press, threshold);
}

bool CMouseWait::Start() {
  // A threshold below 1 is met without any movement. The answer false skips the loop, and Finish
  // still returns true.
  if (useThreshold_ && (threshold_.x < 1 || threshold_.y < 1)) result_ = true;
  return !result_;
}

bool CMouseWait::Moved(bool, bool) {
  const CPoint d = GetEvent().location - GetStart().location;
  // Either axis is enough: with a threshold of 4 by 4, a move of (3, 3) goes on waiting and (-4,
  // 0) ends it.
  if (useThreshold_ && (std::abs(d.x) >= threshold_.x || std::abs(d.y) >= threshold_.y)) {
    result_ = true;
  }
  return !result_;
}

bool CMouseWait::Idle(const CEventInfo& event) {
  if (useDelay_ && GetSecondsBetween(GetStart().time, event.time) >= delay_) result_ = true;
  return !result_;
}

// Runs before Finish, so an aborted wait answers false even if the threshold had been reached.
void CMouseWait::End(bool aborted) {
  if (aborted) result_ = false;
}

}  // namespace Vantor

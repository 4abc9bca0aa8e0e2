// The mouse in the view tree: who gets an event, clicks and their count, hovering, tips.
#include "framework/draw/CCursor.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CTracker.h"
#include "framework/window/CView.h"

namespace Vantor {
namespace {

// Hands mouse events down the tree to the frontmost view under the pointer and turns presses and
// releases into single or multiple clicks. A press first settles the keyboard focus and may end
// there; then it begins or continues the count in lastClick, which all views share, and a handler
// for the button is called. Releases check that count and, for views with kMultiOnMouseUp, advance
// it. Moves set the hover view and then cursor, help and tip. Handlers may destroy the view, so a
// CViewWatch is asked before it is used again.
constexpr double kReleaseAllowance = 0.2;  // seconds more when the release counts

// The count that the next click may continue.
struct Click {
  // Only compared, never followed. ForgetClicks clears it, so a later view at the same address
  // can't inherit the count.
  const CView* view = nullptr;
  std::uint32_t count = 0;
  CMouseButtonEvent last;
};

// A press on another view replaces it, so clicks on two views never add up.
constinit Click lastClick;

struct ButtonHandlers {
  const CNamedObjID& button;
  void (CView::*down)(const CMouseButtonEvent&);
  void (CView::*up)(const CMouseButtonEvent&);
  // Answers whether it took the multiple click. If not, the single handler is called as well.
  bool (CView::*multi)(const CMouseButtonEvent&, std::uint32_t);
};

constexpr ButtonHandlers kHandlers[] = {
    {kMouseButtonPrimary, &CView::HandlePrimaryDown, &CView::HandlePrimaryUp,
     &CView::HandleMultiPrimary},
    {kMouseButtonContext, &CView::HandleContextDown, &CView::HandleContextUp,
     &CView::HandleMultiContext},
    {kMouseButtonTertiary, &CView::HandleTertiaryDown, &CView::HandleTertiaryUp,
     &CView::HandleMultiTertiary},
    {kMouseButtonBackward, &CView::HandleBackwardDown, &CView::HandleBackwardUp,
     &CView::HandleMultiBackward},
    {kMouseButtonForward, &CView::HandleForwardDown, &CView::HandleForwardUp,
     &CView::HandleMultiForward},
};

const ButtonHandlers* FindHandlers(CObjID button) {
  for (const ButtonHandlers& handlers : kHandlers) {
    if (handlers.button == button) return &handlers;
  }
  // An unknown button has no handlers, and CallHandler then does nothing.
  return nullptr;
}

// Asks for the multiple click first (a count of 0 or 1 is none), then the single one.
void CallHandler(CView* view, const CMouseButtonEvent& event, std::uint32_t count,
                 void (CView::*ButtonHandlers::*single)(const CMouseButtonEvent&)) {
  const ButtonHandlers* handlers = FindHandlers(event.button);
  if (!handlers) return;
  CViewWatch watch(view);
  if (count > 1 && (view->*handlers->multi)(event, count)) return;
  if (watch.IsAlive()) (view->*(handlers->*single))(event);
}

}  // namespace

// Who gets it

bool CView::OuterContains(const CPoint& p) const {
  // The rectangle rules out most points before the exact region is asked.
  return GetOuterBounds().Contains(p) && GetOuterRegion().Contains(p);
}

// Goes by place alone and doesn't ask WantsMouseEvents, unlike the dispatching below. If no
// subview is hit, the answer is this view, so it is never null.
CView* CView::FindViewAt(const CPoint& p) {
  for (CView* view : subviews_) {
    if (!view->IsShown()) continue;
    const CPoint local = view->ParentToLocal(p);
    if (view->OuterContains(local)) return view->FindViewAt(local);
  }
  return this;
}

// The subview gets the port set up for itself, clipped to what the views before it leave.
bool CView::DescendToSubview(const CMouseButtonEvent& event, CObjID message, ButtonEntry entry) {
  for (CView* view : subviews_) {
    // A view that wants no mouse events lets them through to the ones behind it.
    if (!view->IsShown() || !view->WantsMouseEvents()) continue;
    const CPoint local = view->ParentToLocal(event.location);
    if (!view->OuterContains(local)) continue;
    if (port_) {
      // The clip starts in this view's coordinates, loses the subviews in front and is converted
      // before it meets the subview's own region. The port gets the subview's origin before this
      // clip.
      CRegion clip = port_->GetClip();
      ClipOutSubviews(clip, view);
      view->ParentToLocal(clip);
      clip.Intersect(view->GetOuterRegion(), clip);
      FocusPortFor(*view);
      port_->SetClip(clip);
    }
    (view->*entry)({local, event.modifiers, event.time, event.button, message});
    // Nothing of this view is touched after the entry call, which may have destroyed it.
    return true;
  }
  return false;
}

void CView::DispatchMouseDown(const CMouseButtonEvent& event) {
  if (!DescendToSubview(event, kMessageMouseDown, &CView::MouseDownInOuter)) HandleMouseDown(event);
}

void CView::DispatchMouseUp(const CMouseButtonEvent& event) {
  if (!DescendToSubview(event, kMessageMouseUp, &CView::MouseUpInOuter)) HandleMouseUp(event);
}

void CView::DispatchMouseMoved(const CEventInfo& event) {
  for (CView* view : subviews_) {
    if (!view->IsShown() || !view->WantsMouseEvents()) continue;
    const CPoint local = view->ParentToLocal(event.location);
    if (view->OuterContains(local)) {
      return view->MouseMovedInOuter({local, event.modifiers, event.time});
    }
  }
  CViewWatch watch(this);
  // Reached only when no subview took the move, so the hover view is the innermost one.
  SetHoverView(this, event);
  if (watch.IsAlive()) MouseMoved(event);
}

// Clicks

bool CView::TakeFocusOnClick() {
  if (!HasNoFocusOnClick() && IsReady()) {
    if (IsTarget()) return true;
    CPoint origin;
    CRegion clip;
    // Switching the target can run other views' code that changes the port. The handler of the
    // click still needs the origin and clip set on the way down.
    if (port_) port_->GetOriginAndClip(origin, clip);
    CViewWatch watch(this);
    if (!SwitchTarget(SupressesSurrenders()) || !watch.IsAlive()) return false;
    if (port_) port_->SetOriginAndClip(origin, clip);
    return true;
  }
  // A view that takes no focus still lets the click through only if surrenders are suppressed or
  // the present target would give way.
  return SupressesSurrenders() || CanSwitchTarget(false);
}

void CView::HandleMouseDown(const CMouseButtonEvent& event) {
  CViewWatch watch(this);
  // A refused click is neither counted nor handled.
  if (!TakeFocusOnClick() || !watch.IsAlive()) return;

  const bool countsReleases = Has(kMultiOnMouseUp);
  // Another view, or an event that doesn't continue the last one, starts again at 1.
  if (lastClick.view != this || !lastClick.last.IsContinuedBy(event)) {
    RecordClick(event);
  } else if (!countsReleases) {
    ++lastClick.count;
    // Each press is measured against the one before it, not against the first.
    lastClick.last = event;
  }
  // Where releases count, the press is passed on as a single one, and the release reports the
  // multiple click.
  CallHandler(this, event, countsReleases ? 0 : lastClick.count, &ButtonHandlers::down);
}

void CView::HandleMouseUp(const CMouseButtonEvent& event) {
  const bool countsReleases = Has(kMultiOnMouseUp);
  const double allowed = GetDoubleClickSeconds() + (countsReleases ? kReleaseAllowance : 0);
  // A release that comes too late, or belongs to another view or button, ends the count, so the
  // next press starts anew.
  if (lastClick.view != this || lastClick.last.button != event.button ||
      GetSecondsBetween(lastClick.last.time, event.time) > allowed) {
    ResetMouseState();
  } else if (countsReleases && ++lastClick.count >= 3) {
    lastClick.last.time = event.time;
  }
  // The press that began the count is one of it.
  const std::uint32_t clicks = countsReleases && lastClick.count >= 3 ? lastClick.count - 1 : 0;
  CallHandler(this, event, clicks, &ButtonHandlers::up);
}

void CView::RecordClick(const CMouseButtonEvent& event) { lastClick = {this, 1, event}; }

void CView::MouseUpReset() {
  if (Has(kMultiOnMouseUp)) return ResetMouseState();
  // The view and the time of the press stay, so a press soon after it may still make a double
  // click.
  lastClick.count = 1;
}

void CView::ResetMouseState() { lastClick = {}; }

void CView::ForgetClicks(const CView* view) {
  if (lastClick.view == view) ResetMouseState();
}

bool CView::WaitForDrag(const CMouseButtonEvent& event, const CPoint& threshold) {
  return CMouseWait(this).WaitForDrag(event, threshold);
}

// Hovering

void CView::MouseMoved(const CEventInfo& event) {
  CViewWatch watch(this);
  // The order is cursor, help, tip, then MouseWithin. Each step may run code that destroys the
  // view.
  AdjustCursor(event);
  if (watch.IsAlive()) ShowHelp(event);
  if (watch.IsAlive()) ShowTip(event);
  if (watch.IsAlive()) MouseWithin(event);
}

void CView::AdjustCursor(const CEventInfo&) { CSystemCursor::GetArrow().Set(); }
void CView::AdjustContextCursor(const CEventInfo&) { CSystemCursor::GetMenuArrow().Set(); }

void CView::ShowTip(const CEventInfo& event) {
  // A disabled view looks only for its own kind of tip and has no fallback to kTip_Always.
  CTip* tip = IsEnabledNow() ? FindTip(kTip_Enabled, kTip_Always) : FindTip(kTip_Disabled, 0);
  CView* parent = GetParentView();
  // Without a tip of its own a view asks its parent, with the location converted. At the top a
  // null is passed on, so the outcome is set even when no view has a tip.
  if (tip || !parent) return CTip::SetCurrent(tip);
  parent->ShowTip({LocalToParent(event.location), event.modifiers, event.time});
}

void CView::ShowHelp(const CEventInfo& event) {
  CTip* tip = FindTip(IsEnabledNow() ? kTip_HelpEnabled : kTip_HelpDisabled, kTip_HelpAlways);
  CView* parent = GetParentView();
  if (tip || !parent) return CTip::ShowHelp(tip);
  parent->ShowHelp({LocalToParent(event.location), event.modifiers, event.time});
}

// Scrolling by the wheel or another device

bool CView::HandleWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) {
  // False tells the caller that the view didn't use the event.
  return WantsMouseEvents() && DoWheel(event, axis, lines);
}

bool CView::HandleScrollDelta(const CEventInfo& event, const CPoint& delta) {
  return WantsMouseEvents() && DoScrollDelta(event, delta);
}

}  // namespace Vantor

/*
 * Gives a view its place inside a parent, with a border around it. A pane enters its parent's list
 * when it is constructed and leaves it in Dispose. Regions are kept in the pane's own coordinates,
 * and ClipToParent hands them up from parent to parent to be cut down to what can be seen, both
 * for invalidating and for drawing at once. Drawing and mouse events are split between the inside
 * and the border. Fonts and background come from the parent, which also gets the wheel turns that
 * the pane has no use for.
 */
#include "framework/panes/CPane.h"

#include <utility>

#include "framework/draw/CCursor.h"
#include "framework/draw/CFrameBorder.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CContext.h"
#include "framework/window/CPortScope.h"
#include "framework/window/CTracker.h"

namespace Vantor {
namespace {

const CPaneBuilder<CPane> builder("CPane");

}  // namespace

// What lies in a pane could not have the keyboard if the pane refused to pass it on.
CPane::CPane(CView* parent, CViewParams& params, std::uint32_t forcedOptions)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, forcedOptions | kView_Target), params.GetViewBinding(0),
            params.GetViewBoundsWidth(0), params.GetViewBoundsHeight(0),
            params.GetViewID(CObjID())) {}

CPane::CPane(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
             std::uint32_t binding, CObjID id)
    : CPane(parent, params, frame, options, binding, frame.GetWidth(), frame.GetHeight(), id) {}

CPane::CPane(CView* parent, CViewParams& params, const CRect& frame, std::uint32_t options,
             std::uint32_t binding, std::int32_t imageWidth, std::int32_t imageHeight, CObjID id)
    : CPane(parent, frame, options, binding, imageWidth, imageHeight, id) {
  params.ApplyTips(*this);
}

CPane::CPane(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
             CObjID id)
    : CPane(parent, frame, options, binding, frame.GetWidth(), frame.GetHeight(), id) {}

CPane::CPane(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
             std::int32_t imageWidth, std::int32_t imageHeight, CObjID id)
    : CView(parent, parent->GetContext(), frame, options, binding, imageWidth, imageHeight, id) {
  // The parent must exist, as its context has been read above. From here on it knows the pane,
  // until Dispose takes it out again.
  parent->AddSubview(this);
}

// Named with its class because overrides in derived classes are out of reach by now. A class with
// its own cleanup calls Dispose from its own destructor, as CMDIPane does.
CPane::~CPane() { CPane::Dispose(); }

void CPane::Dispose() {
  // The order matters: the command needs a parent to go up to, and the border and the mnemonic
  // need the parent and the context to be cleared away. So the pane leaves its parent last.
  if (parent_) PassUpCommand(CCommandMessage(this, kMessageDisposePane));
  DeleteSubviews();
  SetBorder(nullptr, false);  // its place has to be drawn too
  SetMnemonic(0);
  if (parent_) parent_->RemoveSubview(this);
}

// The parent

void CPane::SetParent(CView* parent) {
  // Leaving comes before joining: the mnemonic and the supervisor's entry belong to the old
  // surroundings and could not be found there once the pane has taken on the new ones. With a null
  // parent the pane stays unregistered.
  RegisterMnemonic(false);
  if (GetSupervisor()) GetSupervisor()->RemoveSubTarget(this);
  SetSupervisor(parent);
  parent_ = parent;
  InheritFrom(parent);
  if (parent) {
    RegisterMnemonic(true);
    ParentResized({});
    if (IsShown()) InvalidateAll();
    UpdateMessengerState();
  }
  // What is inside moves to another window too, or out of all.
  for (std::uint32_t i = 0; i < CountSubviews(); ++i) GetSubview(i)->SetParent(this);
}

void CPane::ParentGone(CView* parent) {
  // Word from a parent that the pane has already left changes nothing.
  if (parent == parent_) SetParent(nullptr);
}

std::uint32_t CPane::GetIndexInParent() const {
  return parent_ ? parent_->IndexOfSubview(this) : 0;
}

CPoint CPane::GetContextOffset() const {
  // Adds up the offsets on the way to the top: (10, 20) inside a pane at (5, 5), in a window with
  // no offset of its own, gives (15, 25).
  return GetParentOffset() + (parent_ ? parent_->GetContextOffset() : CPoint{});
}

CRect CPane::GetParentInterior() const { return parent_ ? parent_->GetContent() : GetBounds(); }

// Regions

CRegion CPane::GetRegion() const {
  return border_ ? border_->GetInnerRegion(GetBounds()) : CRegion(GetBounds());
}

CRegion CPane::GetOuterRegion() const {
  return border_ ? border_->GetOuterRegion(GetBounds()) : GetRegion();
}

CRect CPane::GetOuterBounds() const {
  return border_ ? border_->GetOuterRegion(GetBounds()).GetBounds() : GetBounds();
}

CRegion CPane::GetBorderRegion() const {
  return border_ ? border_->GetFrameRegion(GetBounds()) : CRegion();
}

// Not limited to the pane's own bounds, so that a border can be clipped with it as well.
CRegion CPane::GetClipRegion() const {
  if (!parent_) return {};
  CRegion region = parent_->GetRegion();
  ParentToLocal(region);
  return ClipToParent(region);
}

// Begins with the region at hand, and not with all that the parent shows, so that views elsewhere
// cost next to nothing.
CRegion CPane::ClipToParent(CRegion region) const {
  // A pane without a parent shows nothing. Otherwise the region is turned into the parent's
  // coordinates, loses what the other subviews take, and goes on up through ClipToContent, which
  // calls this method again when the parent is a pane too. An empty region ends the climb early.
  if (!parent_) return {};
  LocalToParent(region);
  parent_->ClipOutSubviews(region, this);
  if (!region.IsEmpty()) parent_->ClipToContent(region);
  ParentToLocal(region);
  return region;
}

void CPane::ClipToContent(CRegion& region) const {
  if (region.Intersect(GetRegion(), region)) region = ClipToParent(region);
}

// The border

void CPane::SetBorder(std::unique_ptr<CBorder> border, bool redrawNow) {
  if (!border && !border_) return;
  if (border) border->SetOwner(this);
  // A hidden pane has nothing on the screen to mend, so the border is just exchanged.
  if (!IsShown()) {
    border_ = std::move(border);
    return;
  }
  // The regions depend on border_, so they are taken both before and after the swap. To be redrawn
  // are the old and the new border, and by the Xor whatever was inside under only one of the two.
  // The old border lives on in the argument until the method ends.
  CRegion changed = GetBorderRegion();
  CRegion region = GetRegion();
  std::swap(border_, border);
  changed.Union(GetBorderRegion(), changed);
  region.Xor(GetRegion(), region);
  changed.Union(region, changed);
  redrawNow ? RedrawRegion(IntersectRegions(changed, GetClipRegion())) : InvalidateInClip(changed);
}

void CPane::ShowTargetRing(bool show) {
  if (!HasTargetRing()) return;
  SetBorder(show ? std::make_unique<CFrameBorder>(kFrameTargetRing) : nullptr, true);
}

void CPane::Activate() {
  CView::Activate();
  // The ring needs a pane that is both active and on duty. Activate and OnDutyBegin each check the
  // other condition, so it appears whichever comes second, and the loss of either takes it away.
  if (IsOnDuty()) ShowTargetRing(true);
}

void CPane::Deactivate() {
  CView::Deactivate();
  ShowTargetRing(false);
}

void CPane::OnDutyBegin() {
  if (IsActive()) ShowTargetRing(true);
}

void CPane::OnDutyEnd() { ShowTargetRing(false); }

// The keyboard

void CPane::RegisterMnemonic(bool on) {
  // Without a letter there is nothing to register, so callers need not check for that.
  CContext* context = mnemonic_ ? GetContext() : nullptr;
  if (!context) return;
  on ? context->AddMnemonicView(this) : context->RemoveMnemonicView(this);
}

void CPane::SetMnemonic(std::uint32_t letter) {
  // True only when a letter comes or goes. From none to A, only the second call has an effect;
  // from A to none, only the first, as it still sees the old letter. From A to B the pane stays
  // registered and just the letter changes.
  const bool registers = !letter != !mnemonic_;
  if (registers) RegisterMnemonic(false);
  mnemonic_ = letter;
  if (registers) RegisterMnemonic(true);
}

bool CPane::HandleMnemonic(const CKeyboardMessage&) {
  if (!IsUsable()) return false;
  // Counts as handled if the pane cannot take the keyboard now or has it already; otherwise the
  // outcome of the switch decides.
  return !IsReady() || IsTarget() || SwitchTarget(SupressesSurrenders());
}

CView* CPane::FindNextTabStop(CView* from, bool forward) {
  // When nothing is left inside, the search goes on in the parent, from this pane onwards.
  if (CView* stop = FindTabStopBeside(from, forward)) return stop;
  return parent_ ? parent_->FindNextTabStop(this, forward) : nullptr;
}

// Damage

void CPane::InvalidateInClip(const CRegion& region) { InvalidateRegion(ClipToParent(region)); }

void CPane::InvalidateInVisibleOuter(const CRegion& region) {
  InvalidateRegion(ClipToParent(IntersectRegions(region, GetOuterRegion())));
}

void CPane::InvalidateInVisibleBorder(const CRegion& region) {
  InvalidateRegion(ClipToParent(IntersectRegions(region, GetBorderRegion())));
}

void CPane::DrawRegionNow(const CRegion& region, bool now) {
  if (!IsShown()) return;
  // Leaves the drawing to the next update; the lines below draw the same clipped region at once.
  if (!now) return InvalidateInVisibleOuter(region);
  DrawAtOnce(ClipToParent(IntersectRegions(region, GetOuterRegion())),
             [this](const CDrawRequest& request) { DrawAll(request); });
}

void CPane::DrawBorderRegionNow(const CRegion& region, bool now) {
  if (!IsShown()) return;
  if (!now) return InvalidateInVisibleBorder(region);
  DrawAtOnce(ClipToParent(IntersectRegions(region, GetBorderRegion())),
             [this](const CDrawRequest& request) { DrawBorderArea(request); });
}

// Drawing

void CPane::DrawAll(const CDrawRequest& request) {
  // A tracker at work on this pane takes over the drawing. DrawOuter, which does not ask, is the
  // way to the pane's plain drawing.
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawOuter(request);
  DrawOuter(request);
}

void CPane::DrawOuter(const CDrawRequest& request) {
  const CRegion own = GetRegion();
  CRegion part;
  // The inside and the border are drawn one after the other, each with the clip set to its own
  // part, so that neither can paint over the other.
  if (request.GetRegion().Intersect(own, part)) {
    GetPort()->SetClip(part);
    DrawRequest(CDrawRequest(request, part));
  }
  if (request.GetRegion().Subtract(own, part)) {
    GetPort()->SetClip(part);
    DrawBorderArea(CDrawRequest(request, part));
  }
}

void CPane::DrawBorderArea(const CDrawRequest& request) {
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawBorder(request);
  DrawBorder(request);
}

void CPane::DrawBorder(const CDrawRequest& request) {
  border_ ? border_->Draw(request, GetBounds()) : DrawNoBorder(request);
}

void CPane::DrawBackdrop(const CDrawRequest& request) {
  if (parent_ && !parent_->IsBackToFront()) DrawParentBackground(request);
}

void CPane::DrawParentBackground(const CDrawRequest& request) {
  if (parent_) DrawBehind(*parent_, GetParentOffset(), request);
}

void CPane::DrawWindowBackground(const CDrawRequest& request) {
  CView* root = GetContext();
  // The difference of the two context offsets is the pane's place in the root, even when the root
  // has an offset itself.
  if (root) DrawBehind(*root, GetContextOffset() - root->GetContextOffset(), request);
}

// On the port that this one is drawing on.
void CPane::DrawBehind(CView& view, const CPoint& offset, const CDrawRequest& request) {
  CSystemPort* port = GetPort();
  if (!port) return;
  const CPortScope scope(*port);
  CRegion part = request.GetRegion();
  // The region and the origin move by the same offset, so the other view draws in its own
  // coordinates but lands on the pixels of this pane. For a pane at (10, 20) in its parent, its
  // corner (0, 0) is asked for as (10, 20).
  part.Offset(offset.x, offset.y);
  port->SetOriginAndClip(scope.GetOrigin() + offset, part);
  view.DrawOnPort(port, CDrawRequest(port, part));
}

const CBrush* CPane::GetBackgroundBrush(CPoint& patternOrigin) const {
  if (!parent_) return CView::GetBackgroundBrush(patternOrigin);
  const CBrush* brush = parent_->GetBackgroundBrush(patternOrigin);
  // The origin comes back in the parent's coordinates. Turning it at each level keeps a pattern in
  // line across nested panes.
  patternOrigin = ParentToLocal(patternOrigin);
  return brush;
}

const CFont* CPane::GetFont() const { return parent_ ? parent_->GetFont() : CView::GetFont(); }

const CFont* CPane::GetBoldFont() const {
  return parent_ ? parent_->GetBoldFont() : CView::GetBoldFont();
}

const CFont* CPane::GetFont2() const { return parent_ ? parent_->GetFont2() : CView::GetFont2(); }
const CFont* CPane::GetFont3() const { return parent_ ? parent_->GetFont3() : CView::GetFont3(); }

void CPane::ShiftOriginToParent() { GetPort()->AddToOrigin(GetParentOffset()); }
void CPane::ClipToVisibleOuter() { GetPort()->SetClip(GetVisibleOuterRegion()); }
void CPane::ClipToVisibleBorder() { GetPort()->SetClip(GetVisibleBorderRegion()); }

// The mouse

CView* CPane::FindViewAt(const CPoint& p) {
  // A point outside the inner region belongs to the pane itself, and the views inside are not
  // asked.
  return GetRegion().Contains(p) ? CView::FindViewAt(p) : this;
}

void CPane::MouseMovedInOuter(const CEventInfo& event) {
  if (GetRegion().Contains(event.location)) return DispatchMouseMoved(event);
  CViewWatch watch(this);
  SetHoverView(this, event);
  // Changing the hover view can run other code that ends this pane, so the watch is asked before
  // going on.
  if (watch.IsAlive()) MouseMovedInBorder(event);
}

void CPane::MouseMovedInBorder(const CEventInfo&) { CSystemCursor::GetArrow().Set(); }

void CPane::MouseDownInOuter(const CMouseButtonEvent& event) {
  ButtonInOuter(event, &CPane::DispatchMouseDown, &CPane::MouseDownInBorder);
}

void CPane::MouseUpInOuter(const CMouseButtonEvent& event) {
  ButtonInOuter(event, &CPane::DispatchMouseUp, &CPane::MouseUpInBorder);
}

void CPane::ButtonInOuter(const CMouseButtonEvent& event, ButtonEntry inside,
                          ButtonEntry onBorder) {
  const CRegion own = GetRegion();
  const bool isInside = own.Contains(event.location);
  CSystemPort* port = GetPort();
  CPoint origin;
  CRegion clip;
  if (port) {
    port->GetOriginAndClip(origin, clip);
    // The clip is narrowed to the part that was hit, so that the handler cannot draw over the
    // other one. There may be no port, and then the event is passed on without this.
    isInside ? clip.Intersect(own, clip) : clip.Subtract(own, clip);
    port->SetClip(clip);
  }
  if (isInside) return (this->*inside)(event);

  // A click on the border that gives the pane the keyboard does no more.
  if (IsReady() && !IsTarget()) {
    CViewWatch watch(this);
    if (SwitchTarget(SupressesSurrenders()) || !watch.IsAlive()) return;
    // The pane did not become the target but still exists, so the click goes on to the border. The
    // attempt may have changed the port, hence the origin and clip are set again.
    if (port) port->SetOriginAndClip(origin, clip);
  }
  ResetMouseState();
  (this->*onBorder)(event);
}

CEventInfo CPane::InParent(const CEventInfo& event) const {
  return {LocalToParent(event.location), event.modifiers, event.time};
}

bool CPane::HandleWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) {
  const CViewWatch watch(this);
  // The order of the tests is needed: if the pane was destroyed on the way, the event counts as
  // handled, and parent_ is not read any more.
  return CView::HandleWheel(event, axis, lines) || !watch.IsAlive() ||
         (parent_ && parent_->HandleWheel(InParent(event), axis, lines));
}

bool CPane::HandleScrollDelta(const CEventInfo& event, const CPoint& delta) {
  const CViewWatch watch(this);
  return CView::HandleScrollDelta(event, delta) || !watch.IsAlive() ||
         (parent_ && parent_->HandleScrollDelta(InParent(event), delta));
}

CView* CPane::FindDropTarget(CDrop& drop) {
  // A plain pane takes no drops itself and passes the question up.
  return parent_ ? parent_->FindDropTarget(drop) : nullptr;
}

// From layouts

void CPaneBuilder<CPane>::ResolveSize(CWindow*, CViewParams& params) {
  const auto grow = [&params](LayoutField field, std::int32_t cushions) {
    // A given size is that of the inside and grows by the cushions on both sides: a width of 100
    // with cushions of 4 and 6 becomes 110. A size that the layout leaves out stays so.
    if (params.IsGiven(field)) params.SetField(field, params.GetField(field) + cushions);
  };
  grow(LayoutField::kWidth, params.GetCushionLeft(0) + params.GetCushionRight(0));
  grow(LayoutField::kHeight, params.GetCushionTop(0) + params.GetCushionBottom(0));
  PrepareParameters(params);
}

CView* CPaneBuilder<CPane>::Build(CView* parent, CViewParams& params) {
  return new CPane(parent, params);  // the parent owns it
}

}  // namespace Vantor

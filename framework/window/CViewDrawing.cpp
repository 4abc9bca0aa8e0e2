// Regions, damage and drawing in the view tree.
#include "framework/draw/CDrawTools.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/window/CContext.h"
#include "framework/window/CPortScope.h"
#include "framework/window/CTracker.h"
#include "framework/window/CView.h"

namespace Vantor {
namespace {

// Turns changes in a view into damage or into immediate drawing. The invalidating calls convert a
// local region to context coordinates and leave it pending; the refreshing calls do the same, or
// with now set draw at once through the port. Drawing goes down the subviews, which lie front to
// back from index 0, and each view then draws itself, through an image buffer where it uses one.
// At several steps a current CTracker for the view takes over the call. Port origin and clip are
// shared state, so they are set anew before each part is drawn.
bool Touches(const CRect& a, const CRect& b) {
  return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

}  // namespace

// Regions

CPoint CView::GetScreenOffset() const {
  // A view without a context counts the screen origin as zero, so the result is then its context
  // offset alone.
  return GetContextOffset() + (context_ ? context_->GetScreenOrigin() : CPoint{});
}

// Takes the shown subviews in front of except out of the region. The loop ends at except, so views
// behind it don't count; with none given, all subviews are taken out.
void CView::ClipOutSubviews(CRegion& region, const CView* except) const {
  CRect box = region.GetBounds();
  for (const CView* view : subviews_) {
    if (view == except || box.IsEmpty()) return;
    // The bounds test spares the region work for views that can't matter. Edges are half open: 0
    // to 10 and 10 to 20 don't touch.
    if (!view->IsShown() || !Touches(view->LocalToParent(view->GetOuterBounds()), box)) continue;
    CRegion covered = view->GetOuterRegion();
    view->LocalToParent(covered);
    region.Subtract(covered, region);
    box = region.GetBounds();
  }
}

// Content minus the shown subviews, that is, the pixels this view itself has to draw there.
CRegion CView::GetVisibleContentRegion() const {
  CRegion region = GetContentRegion();
  ClipOutSubviews(region);
  return region;
}

// Damage

void CView::ValidateRegion(const CRegion& region) {
  // Pending damage lives in the context, so without one there is nothing to take back.
  if (!context_) return;
  CRegion inContext = region;
  LocalToContext(inContext);
  context_->ValidatePendingRegion(inContext);
}

void CView::InvalidateRegion(const CRegion& region) {
  if (!context_ || region.IsEmpty()) return;
  CRegion inContext = region;
  LocalToContext(inContext);
  context_->InvalidatePendingRegion(inContext);
}

// Damage under subviews stays in, unlike in InvalidateInUncovered, so they are drawn anew too.
void CView::InvalidateInContent(const CRegion& region) {
  CRegion seen = region;
  ClipToContent(seen);
  InvalidateRegion(seen);
}

void CView::InvalidateInUncovered(const CRegion& region) {
  InvalidateRegion(IntersectRegions(region, GetVisibleContentRegion()));
}

// The context draws only what is pending.
void CView::RedrawRegion(const CRegion& region) {
  if (!context_ || region.IsEmpty()) return;
  CRegion inContext = region;
  LocalToContext(inContext);
  context_->InvalidatePendingRegion(inContext);
  context_->RedrawPendingIn(inContext);
}

// Drawing this view at once

void CView::DrawAtOnce(const CRegion& region,
                       const std::function<void(const CDrawRequest&)>& draw) {
  if (!port_ || region.IsEmpty()) return;
  {
    // The inner block ends the scope before ResetDrawState runs, so the reset meets the port as
    // the scope leaves it.
    const CPortScope scope(*port_);
    FocusPort();
    port_->SetClip(region);
    draw(CDrawRequest(port_, region));
  }
  port_->ResetDrawState();
}

// Drawing now goes through DrawRequest and so includes the subviews. Otherwise the region only
// becomes pending.
void CView::RefreshInContent(const CRegion& region, bool now) {
  if (!IsShown()) return;
  if (!now) return InvalidateInContent(region);
  DrawAtOnce(IntersectRegions(region, GetContentRegion()),
             [this](const CDrawRequest& request) { DrawRequest(request); });
}

void CView::Refresh(bool now) { RefreshInContent(GetRegion(), now); }

// Drawing now goes to DrawBuffered and skips the descent, since the region holds no pixel of a
// shown subview.
void CView::RefreshInUncovered(const CRegion& region, bool now) {
  if (!IsShown()) return;
  if (!now) return InvalidateInUncovered(region);
  DrawAtOnce(IntersectRegions(region, GetVisibleContentRegion()),
             [this](const CDrawRequest& request) { DrawBuffered(request); });
}

void CView::RefreshUncovered(bool now) { RefreshInUncovered(GetRegion(), now); }

// The area is the shown content rectangle without the subviews, for the call goes on to
// RefreshInUncovered.
void CView::RefreshInContentRect(const CRegion& region, bool now) {
  RefreshInUncovered(IntersectRegions(region, GetShownContent()), now);
}

void CView::RefreshContentRect(bool now) { RefreshInUncovered(GetShownContent(), now); }

// The draw descent

void CView::DrawRequest(const CDrawRequest& request) {
  // Without a tracker for this view the plain descent runs.
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawTree(request);
  DrawTree(request);
}

// The part comes in this view's coordinates, by value, and is converted before it serves as clip
// and request. The origin is set first, so that the port already counts in the subview's
// coordinates.
void CView::DrawSubview(CView& view, CRegion part) {
  view.ParentToLocal(part);
  port_->SetOrigin(GetOriginInPort() - view.GetParentOffset());
  port_->SetClip(part);
  view.DrawAll(CDrawRequest(view.GetPort(), part));
}

// For views whose subviews don't fully cover what lies behind them. The view draws the whole
// request first, then the subviews from the last to the first, so that the front one ends on top.
// Overlapped pixels are drawn more than once.
void CView::DrawLayered(const CDrawRequest& request) {
  DrawBuffered(request);
  const CPortScope scope(*port_);
  for (std::size_t i = subviews_.size(); i-- > 0;) {
    CView& view = *subviews_[i];
    CRegion part = view.GetOuterRegion();
    view.LocalToParent(part);
    if (view.IsShown() && part.Intersect(request.GetRegion(), part)) DrawSubview(view, part);
  }
}

// Front to back: each subview gets what the ones before it leave, the view itself the rest.
void CView::DrawTree(const CDrawRequest& request) {
  if (subviews_.empty()) return DrawBuffered(request);
  if (IsBackToFront()) return DrawLayered(request);

  CRegion left = request.GetRegion();
  CRect box = left.GetBounds();
  {
    // Each subview changes origin and clip. The scope ends before the view draws its own rest,
    // which needs the origin from before the loop.
    const CPortScope scope(*port_);
    // Once nothing is left, the subviews further back are hidden within this request and the loop
    // stops.
    for (std::size_t i = 0; i < subviews_.size() && !box.IsEmpty(); ++i) {
      CView& view = *subviews_[i];
      if (!view.IsShown() || !Touches(view.LocalToParent(view.GetOuterBounds()), box)) continue;
      CRegion part = view.GetOuterRegion();
      view.LocalToParent(part);
      if (!part.Intersect(left, part)) continue;
      // Taken out before the subview draws, so no view behind it gets these pixels. With a request
      // from 0 to 100 across and a subview covering 0 to 40, this view is left with 40 to 100.
      left.Subtract(part, left);
      box = left.GetBounds();
      DrawSubview(view, part);
    }
  }
  if (left.IsEmpty()) return;
  port_->SetClip(left);
  DrawBuffered(CDrawRequest(request, left));
}

void CView::DrawBuffered(const CDrawRequest& request) {
  CSystemPort* screen = port_;
  // Only drawing that goes straight to the context is buffered. If port_ is already another port,
  // such as an image, a second buffer would gain nothing.
  if (!UsesDrawBuffer() || !context_ || screen != context_) return DrawUnbuffered(request);

  const CRect box = request.GetBounds();
  CImage* buffer = CDrawTools::Get()->GetViewBuffer(box);
  // The buffer is clipped to the request, but the copy below takes the whole bounding box; the
  // clip of the screen port holds it to the requested region.
  buffer->SetClip(request.GetRegion());
  DrawOnPort(buffer, CDrawRequest(buffer, request.GetRegion()));
  screen->CopyBits(*buffer, box, box);
}

void CView::DrawOnPort(CSystemPort* port, const CDrawRequest& request) {
  // Remembers the port before it is replaced and puts it back on any way out, an exception
  // included.
  const ScopeExit restore([this, own = port_] { port_ = own; });
  port_ = port;
  DrawUnbuffered(request);
}

void CView::DrawUnbuffered(const CDrawRequest& request) {
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawSelf(request);
  DrawSelf(request);
}

// With kDrawParts, frame and content are drawn by separate calls; otherwise one call draws both.
void CView::DrawSelf(const CDrawRequest& request) {
  Has(kDrawParts) ? DrawParts(request) : DrawWhole(request);
}

void CView::DrawParts(const CDrawRequest& request) {
  // The request is split at the shown content: what lies outside goes to the frame, what lies
  // inside to the content. Each half is drawn only if it isn't empty and has its own clip, so
  // neither can paint over the other.
  const CRegion content = GetShownContent();
  CRegion inside, outside;
  const bool hasInside = request.GetRegion().Intersect(content, inside);
  if (request.GetRegion().Subtract(content, outside)) {
    port_->SetClip(outside);
    DrawFramePart(CDrawRequest(request, outside));
  }
  if (!hasInside) return;
  port_->SetClip(inside);
  DrawContentPart(CDrawRequest(request, inside));
}

void CView::DrawWhole(const CDrawRequest& request) {
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawWhole(request);
  Draw(request);
}

void CView::DrawContentPart(const CDrawRequest& request) {
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawContentPart(request);
  DrawContent(request);
}

void CView::DrawFramePart(const CDrawRequest& request) {
  if (CTracker* tracker = CTracker::GetCurrent(this)) return tracker->DrawFramePart(request);
  DrawFrame(request);
}

// Backgrounds and fonts

const CBrush* CView::GetBackgroundBrush(CPoint& patternOrigin) const {
  // White needs no alignment, so the origin is zero. An override that answers a pattern can set
  // where it starts.
  patternOrigin = {};
  return CDrawTools::Get()->GetWhiteBrush();
}

void CView::FillWithBackground(const CDrawRequest& request) {
  if (!port_) return;
  CPoint patternOrigin;
  // The call also fills patternOrigin, so it has to come before the port gets that origin.
  const CBrush* brush = GetBackgroundBrush(patternOrigin);
  port_->SetPatternOrigin(patternOrigin.x, patternOrigin.y);
  port_->FillRegion(request.GetRegion(), *brush);
}

void CView::EraseBackground() { FillWithBackground(CDrawRequest(port_, GetRegion())); }

const CFont* CView::GetFont() const { return CDrawTools::Get()->GetUIFont(); }
const CFont* CView::GetBoldFont() const { return CDrawTools::Get()->GetUIBoldFont(); }

// The port

void CView::FocusPort() { port_->SetOrigin(GetOriginInPort()); }

// Sets up the port for a child from the parent's side. An origin of 0, 0 and a child offset of 10,
// 20 give -10, -20.
void CView::FocusPortFor(const CView& child) {
  port_->SetOrigin(GetOriginInPort() - child.GetParentOffset());
}

void CView::ClipPortToContent() { port_->SetClip(GetContentRegion()); }
// Keeps drawing off the subviews, where ClipPortToContent lets it run over them.
void CView::ClipPortToVisible() { port_->SetClip(GetVisibleContentRegion()); }

void CView::ClipPortToContentRect() {
  port_->SetClip(IntersectRegions(GetVisibleContentRegion(), GetShownContent()));
}

}  // namespace Vantor

// Moving the content of a view under its bounds.
#include <algorithm>
#include <cstdlib>

#include "framework/draw/CSystemPort.h"
#include "framework/window/CContext.h"
#include "framework/window/CView.h"

namespace Vantor {
namespace {

// How far one axis has to scroll. Content that doesn't fit shows the side turned away from the one
// that it crossed.
std::int32_t IntoView(std::int32_t low, std::int32_t high, std::int32_t from, std::int32_t to,
                      bool wheneverOut) {
  // An equal size counts as not fitting, which changes nothing, for both formulas then give the
  // same distance.
  const bool fits = high - low < to - from;
  // With wheneverOut any part outside makes it scroll, otherwise only a range wholly outside. In a
  // view from 0 to 100, 120 to 150 gives 50 and shows its end at the edge, while 120 to 400 gives
  // 120 and shows its start.
  if (wheneverOut ? low < from : high <= from) return fits ? low - from : high - to;
  if (wheneverOut ? high > to : low >= to) return fits ? high - to : low - from;
  return 0;
}

std::int32_t ToCenter(std::int32_t low, std::int32_t high, std::int32_t from, std::int32_t to) {
  const bool before = low < from;
  const bool behind = high > to;
  // Either all of it is in view or it sticks out on both sides, and then scrolling gains nothing.
  if (before == behind) return 0;
  // In a view from 0 to 100, a range from 150 to 170 has its middle at 160 and gives 110.
  if (high - low < to - from) return (low + high) / 2 - (from + to) / 2;
  return before ? high - to : low - from;
}

}  // namespace

CPoint CView::GetScrollRange() const {
  return {image_.GetWidth() - bounds_.GetWidth(), image_.GetHeight() - bounds_.GetHeight()};
}

void CView::ClampScrollPosition(CPoint& position) const {
  const CPoint range = GetScrollRange();
  // The maximum keeps the upper limit from falling below 0, which std::clamp doesn't allow.
  position.x = std::clamp(position.x, 0, std::max(range.x, 0));
  position.y = std::clamp(position.y, 0, std::max(range.y, 0));
}

void CView::GetScrollStyle(bool& entire, bool& chunky) const {
  entire = Has(kEntireScroll);
  chunky = Has(kChunkyScroll);
}

void CView::SetScrollStyle(bool entire, bool chunky) {
  Set(kEntireScroll, entire);
  Set(kChunkyScroll, chunky);
}

void CView::MoveBoundsBy(std::int32_t dx, std::int32_t dy) {
  const CRect oldContent = content_;
  if (HasBigCoordinates()) {
    image_.Offset(-dx, -dy);
    content_.Offset(-dx, -dy);
  } else {
    bounds_.Offset(dx, dy);
  }
  // Told even if only the bounds moved and the content rectangle is the same, since the subviews'
  // place in the window has changed.
  ContentChanged(oldContent);
}

// Neither clamps nor calls the scrolling hooks, and moves no pixels; the content is only
// invalidated.
void CView::SetScrollPosition(const CPoint& position) {
  const CPoint d = position - GetScrollPosition();
  if (d == CPoint{}) return;
  MoveBoundsBy(d.x, d.y);
  if (IsShown()) InvalidateContent();
}

// Clamps first, which ScrollBy leaves to its caller.
void CView::ScrollTo(const CPoint& position, bool notify, bool portFocused) {
  CPoint clamped = position;
  ClampScrollPosition(clamped);
  const CPoint d = clamped - GetScrollPosition();
  ScrollBy(d.x, d.y, notify, portFocused);
}

void CView::ScrollBy(std::int32_t dx, std::int32_t dy, bool notify, bool portFocused) {
  if (dx == 0 && dy == 0) return;
  const bool draws = IsShown() && port_;
  CPoint savedOrigin;
  CRegion savedClip;
  // A caller that has already focused the port gets its origin and clip back at the end.
  if (draws && portFocused) port_->GetOriginAndClip(savedOrigin, savedClip);

  CRegion exposed, visible;  // the latter in the window
  if (draws) {
    exposed = GetContentRegion();
    LocalToContext(exposed);
    // Kept in window coordinates because the local ones shift when the bounds move. The exposed
    // region is converted for the same reason before and after MoveBoundsBy.
    visible = exposed;
    context_->RedrawPendingIn(exposed);  // pixels that move must be up to date
    ContextToLocal(exposed);
    FocusPort();
    port_->SetClip(exposed);
  }
  // Told while pixels and bounds are still at the old position.
  WillScroll(dx, dy);
  ScrollAreaHook();
  if (draws) {
    exposed = MovePixels(exposed, dx, dy);
    LocalToContext(exposed);
  }

  // Taken before the move, to be compared with the places after it.
  const std::vector<Place> places = GetSubviewPlaces();
  MoveBoundsBy(dx, dy);

  if (draws) {
    // Pixels go against the scroll: moving the bounds down by 10 moves the picture up by 10.
    AddStrayedSubviews(places, {-dx, -dy}, exposed);
    // Strayed subviews may reach beyond what was visible, and nothing is drawn there.
    exposed.Intersect(visible, exposed);
    ContextToLocal(exposed);
    // The origin depends on the bounds, which have just moved.
    FocusPort();
    DrawExposed(exposed, dx, dy);
    if (portFocused) {
      port_->SetOriginAndClip(savedOrigin, savedClip);
      port_->ResetDrawState();
    } else {
      port_->Reset();
    }
  }
  if (notify) {
    ScrollChanged(GetScrollPosition(), {dx, dy}, {bounds_.GetWidth(), bounds_.GetHeight()},
                  GetScrollRange());
  }
  // DidScroll stands first so that the views are told even when this one is hidden. If one of them
  // asks for it, all the content is drawn again.
  if (DidScroll(dx, dy) && IsShown()) RedrawContent();
  ScrollDoneHook(dx, dy);
}

// Answers what has to be drawn. That includes pixels whose source was hidden.
CRegion CView::MovePixels(const CRegion& visible, std::int32_t dx, std::int32_t dy) {
  const CRect box = visible.GetBounds();
  // A scroll by the whole width or height leaves no pixel to reuse.
  if (Has(kEntireScroll) || std::abs(dx) >= box.GetWidth() || std::abs(dy) >= box.GetHeight()) {
    return visible;
  }
  CRegion exposed;
  port_->ScrollRect(box, -dx, -dy, exposed);
  // A pixel is good only if its source was visible too. With 0 to 100 visible and a scroll of 10,
  // the sources cover -10 to 90, so 90 to 100 is unknown; a hole at 40 to 50 also makes 30 to 40
  // unknown.
  CRegion moved = visible;
  moved.Offset(-dx, -dy);
  CRegion unknown;
  visible.Subtract(moved, unknown);
  exposed.Union(unknown, exposed);
  exposed.Intersect(visible, exposed);
  return exposed;
}

std::vector<CView::Place> CView::GetSubviewPlaces() const {
  std::vector<Place> places;
  for (const CView* view : subviews_) {
    Place& place = places.emplace_back();
    // A hidden view keeps its empty entry, so that indexes still match the subviews.
    if (!view->IsShown()) continue;
    place.outer = view->LocalToContext(view->GetOuterBounds());
    place.origin = view->GetContextOffset();
    place.content = view->LocalToContext(view->content_.GetTopLeft());
  }
  return places;
}

// A subview that doesn't go with the content has to be drawn anew, and where its pixels went too.
void CView::AddStrayedSubviews(const std::vector<Place>& former, const CPoint& moved,
                               CRegion& exposed) const {
  const std::vector<Place> present = GetSubviewPlaces();
  for (std::size_t i = 0; i < std::min(former.size(), present.size()); ++i) {
    const CRect expected = Moved(former[i].outer, moved);
    // The outer rectangle alone isn't enough: origin or content may have moved differently inside
    // it, and then the moved pixels show the wrong part.
    if (present[i].outer == expected && present[i].origin == former[i].origin + moved &&
        present[i].content == former[i].content + moved) {
      continue;
    }
    exposed.Union(expected, exposed);
    exposed.Union(present[i].outer, exposed);
  }
}

// With chunky scrolling the strips at the sides are drawn one by one, from the top.
void CView::DrawExposed(CRegion& exposed, std::int32_t dx, std::int32_t dy) {
  // Draws what the region shares with exposed and takes it out, so strips that cross at a corner
  // aren't drawn twice.
  const auto draw = [&](const CRegion& region) {
    CRegion part;
    if (!exposed.Intersect(region, part)) return;
    exposed.Subtract(part, exposed);
    port_->SetClip(part);
    DrawRequest(CDrawRequest(port_, part));
  };
  const CRect& b = bounds_;
  if (Has(kChunkyScroll) && !Has(kEntireScroll)) {
    // With dy of 10 and a bottom at 300 this is 290 to 300. It is set aside and drawn last, while
    // a strip at the top goes first.
    const CRect bottom = {b.left, b.bottom - dy, b.right, b.bottom};
    CRegion last;
    if (dy > 0) {
      exposed.Intersect(bottom, last);
      exposed.Subtract(last, exposed);
    } else if (dy < 0) {
      draw(CRect{b.left, b.top, b.right, b.top - dy});
    }
    if (dx > 0) draw(CRect{b.right - dx, b.top, b.right, b.bottom});
    if (dx < 0) draw(CRect{b.left, b.top, b.left - dx, b.bottom});
    // What no strip covered, such as pixels whose source was hidden.
    draw(CRegion(exposed));
    exposed = last;
  }
  // Draws the bottom strip after chunky drawing, or everything at once without it. An empty region
  // draws nothing.
  draw(CRegion(exposed));
}

void CView::WillScroll(std::int32_t dx, std::int32_t dy) {
  WillScrollHook(dx, dy);
  for (std::size_t i = subviews_.size(); i-- > 0;) subviews_[i]->WillScroll(dx, dy);
}

bool CView::DidScroll(std::int32_t dx, std::int32_t dy) {
  bool redraw = DidScrollHook(dx, dy);
  // The operator |= doesn't stop at the first true, so every subview is told.
  for (std::size_t i = subviews_.size(); i-- > 0;) redraw |= subviews_[i]->DidScroll(dx, dy);
  return redraw;
}

void CView::ScrollRectIntoView(const CRect& rect, bool wheneverOut, bool notify, bool portFocused) {
  const CPoint d = {IntoView(rect.left, rect.right, bounds_.left, bounds_.right, wheneverOut),
                    IntoView(rect.top, rect.bottom, bounds_.top, bounds_.bottom, wheneverOut)};
  // The distance is added to the present position and clamped by ScrollTo, so near the ends the
  // rectangle may not get all the way.
  ScrollTo(GetScrollPosition() + d, notify, portFocused);
}

void CView::CenterRectInView(const CRect& rect, bool notify, bool portFocused) {
  const CPoint d = {ToCenter(rect.left, rect.right, bounds_.left, bounds_.right),
                    ToCenter(rect.top, rect.bottom, bounds_.top, bounds_.bottom)};
  ScrollTo(GetScrollPosition() + d, notify, portFocused);
}

}  // namespace Vantor

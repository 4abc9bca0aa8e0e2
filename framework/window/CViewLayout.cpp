// The rectangles of a view: how its frame follows the parent and how bounds, image and content fit.
#include <algorithm>

#include "framework/window/CView.h"

namespace Vantor {
namespace {

// What the rules below need to know of one direction.
struct Axis {
  // Pointers to members let one rule serve both directions: low is left or top, high is right or
  // bottom.
  std::int32_t CRect::*low;
  std::int32_t CRect::*high;
  std::int32_t CPoint::*place;
  // Masks to test against binding_, each for this direction alone.
  std::uint32_t sizeable, center, bindLow, bindHigh;
  std::uint32_t scrollable, pinLow, pinHigh, limitLow, limitHigh;

  std::int32_t Size(const CRect& rect) const { return rect.*high - rect.*low; }
  void Move(CRect& rect, std::int32_t by) const {
    rect.*low += by;
    rect.*high += by;
  }
  void Copy(const CRect& from, CRect& to) const {
    to.*low = from.*low;
    to.*high = from.*high;
  }
};

// The values follow the order of the members of Axis, and the flags share one type, so a swapped
// pair would still compile.
constexpr Axis kAxes[] = {{&CRect::left, &CRect::right, &CPoint::x, kBind_XSizeable, kBind_XCenter,
                           kBind_Left, kBind_Right, kBind_XScrollable, kBind_PinLeft,
                           kBind_PinRight, kBind_LimitLeft, kBind_LimitRight},
                          {&CRect::top, &CRect::bottom, &CPoint::y, kBind_YSizeable, kBind_YCenter,
                           kBind_Top, kBind_Bottom, kBind_YScrollable, kBind_PinTop,
                           kBind_PinBottom, kBind_LimitTop, kBind_LimitBottom}};

// Side by side, not a size: a shift by 10 gives 10 on both sides, a growth to the right gives 0
// and 10.
CRect Difference(const CRect& a, const CRect& b) {
  return {a.left - b.left, a.top - b.top, a.right - b.right, a.bottom - b.bottom};
}

// The frame's sides after the parent's have moved by `delta`.
void FollowSides(const Axis& axis, std::uint32_t binding, const CRect& delta, CRect& frame) {
  const bool low = binding & axis.bindLow;
  const bool high = binding & axis.bindHigh;
  const std::int32_t dLow = delta.*axis.low;
  const std::int32_t dHigh = delta.*axis.high;
  // A view of fixed size moves as a whole with the side it is bound to. The low side wins if both
  // are bound, and with none it stays.
  if (!(binding & axis.sizeable)) return axis.Move(frame, low ? dLow : high ? dHigh : 0);
  // A sizeable view bound low moves only its low side, bound high only its high side, and with
  // neither both. If the parent's sides move by -10 and 30, an unbound view grows by 40.
  if (low || !high) frame.*axis.low += dLow;
  if (!low) frame.*axis.high += dHigh;
}

// The same for a view that keeps to the middle of the parent's interior: centred on it, or with the
// bound side's half of the parent to itself. `interior` is that of now.
void FollowCenter(const Axis& axis, std::uint32_t binding, const CRect& delta,
                  const CRect& interior, CRect& frame) {
  const bool low = binding & axis.bindLow;
  const bool high = binding & axis.bindHigh;
  const std::int32_t size = axis.Size(interior);
  // The parent's size before the change, worked out backwards because only the present interior is
  // handed in.
  const std::int32_t formerSize = size - axis.Size(delta);
  const std::int32_t center = interior.*axis.low + size / 2;

  std::int32_t width = axis.Size(frame);
  if (binding & axis.sizeable) {
    // Halves are rounded down, so an odd size gives its extra pixel to the high half. From 100 to
    // 101 the low half grows by 0 and the high one by 1.
    const std::int32_t lowHalfGrowth = size / 2 - formerSize / 2;
    const std::int32_t growth = size - formerSize;
    width += low ? lowHalfGrowth : high ? growth - lowHalfGrowth : growth;
  }
  // Only the width of the old frame counts, so a call with a delta of zero also brings a displaced
  // view back. In an interior from 0 to 100, an unbound view 30 wide lands at 35 to 65, one bound
  // low at 20 to 50.
  frame.*axis.low = low ? center - width : high ? center : center - width / 2;
  frame.*axis.high = frame.*axis.low + width;
}

}  // namespace

// The frame

CRect CView::GetFrame() const {
  // Only the top left is stored. The size is that of the bounds, so the frame changes whenever
  // they do.
  return {frameLocation_.x, frameLocation_.y, frameLocation_.x + bounds_.GetWidth(),
          frameLocation_.y + bounds_.GetHeight()};
}

void CView::SetFrame(const CRect& frame) { ResizeFrameBy(Difference(frame, GetFrame())); }

void CView::SetSize(std::int32_t width, std::int32_t height) {
  ResizeFrameBy({0, 0, width - bounds_.GetWidth(), height - bounds_.GetHeight()});
}

void CView::ResizeFrameBy(const CRect& delta) {
  if (delta == CRect{}) return;
  // Called before and after the change, so that both the area left and the area taken are drawn
  // anew.
  if (IsShown()) InvalidateAll();
  // Comes before ResizeWithParent, which reads the location for views in port coordinates.
  frameLocation_ = frameLocation_ + delta.GetTopLeft();
  ResizeWithParent(delta);
  if (IsShown()) InvalidateAll();
}

void CView::ParentResized(const CRect& delta) {
  const CRect former = CView::GetFrame();
  CRect frame = former;
  for (const Axis& axis : kAxes) {
    // Chosen for each direction, so a view may be centred across and follow a side downwards.
    if (binding_ & axis.center) {
      FollowCenter(axis, binding_, delta, GetParentInterior(), frame);
    } else {
      FollowSides(axis, binding_, delta, frame);
    }
  }
  // A parent that changes is drawn anew. One that doesn't may still find this view off its place.
  const bool strays = delta == CRect{} && frame != former && IsShown();
  // The old place has to be invalidated while the frame still describes it.
  if (strays) InvalidateAll();
  frameLocation_ = frame.GetTopLeft();
  // What goes on is the change of this view's own frame, not the parent's.
  ResizeWithParent(Difference(frame, former));
  if (strays) InvalidateAll();
}

void CView::ResizeWithParent(const CRect& delta) {
  const CRect oldContent = content_;
  // In port coordinates the top left of the bounds is the view's place in the context. A move
  // therefore changes the bounds too, and the delta adds only to their size.
  if (binding_ & kBind_PortCoordinates) {
    const CView* parent = GetParentView();
    const CPoint place = frameLocation_ + (parent ? parent->GetContextOffset() : CPoint{});
    bounds_ = {place.x, place.y, place.x + bounds_.GetWidth() + delta.right - delta.left,
               place.y + bounds_.GetHeight() + delta.bottom - delta.top};
  } else {
    for (const Axis& axis : kAxes) {
      const std::int32_t low = delta.*axis.low;
      const std::int32_t high = delta.*axis.high;
      const bool pinLow = binding_ & axis.pinLow;
      // The three cases give the same size and differ in which coordinates stay. With bounds from
      // 0 to 100 and a delta of 10 and 30, no pin on the high side gives 0 to 120, both pins 10 to
      // 130, the high pin alone -20 to 100.
      if (!(binding_ & axis.pinHigh)) {
        bounds_.*axis.high += high - low;
      } else if (pinLow) {
        bounds_.*axis.low += low;
        bounds_.*axis.high += high;
      } else {
        bounds_.*axis.low += low - high;
      }
    }
  }
  // Content and image have to fit the new bounds before the subviews are told how the content
  // changed.
  AdjustImage();
  ContentChanged(oldContent);
}

// Views inside keep to the content: those of a scrolling view stay where they are in it. They are
// told even of no change, for the place of the content in the window may be another.
void CView::ContentChanged(const CRect& oldContent) {
  NotifySubviewsOfResize(Difference(content_, oldContent));
}

void CView::NotifySubviewsOfResize(const CRect& delta) {
  for (std::size_t i = 0; i < subviews_.size(); ++i) subviews_[i]->ParentResized(delta);
}

// Content, image and bounds

void CView::AdjustImage() {
  for (const Axis& axis : kAxes) {
    // Without scrolling in this direction, content and image are simply the bounds.
    if (!(binding_ & axis.scrollable)) {
      axis.Copy(bounds_, content_);
      axis.Copy(bounds_, image_);
      continue;
    }
    axis.Copy(content_, image_);
    // The image is the content, widened to fill the bounds. With bounds of 100 and content of 60,
    // the missing 40 go behind the content with limitLow, before it with limitHigh, and otherwise
    // 20 to each side.
    const std::int32_t missing = axis.Size(bounds_) - axis.Size(content_);
    if (missing > 0) {
      const std::int32_t before = binding_ & axis.limitLow    ? 0
                                  : binding_ & axis.limitHigh ? missing
                                                              : missing / 2;
      image_.*axis.low -= before;
      image_.*axis.high = image_.*axis.low + axis.Size(bounds_);
    }
    // Brings bounds that reach past the image back onto it. An image from 0 to 300 and bounds from
    // 250 to 350 give -50, so the bounds become 200 to 300. As the image is at least as large as
    // the bounds, one of the two terms is zero.
    const std::int32_t shift = std::max(image_.*axis.low - bounds_.*axis.low, 0) +
                               std::min(image_.*axis.high - bounds_.*axis.high, 0);
    // With big coordinates the bounds stay put and image and content move the other way, here and
    // wherever the view scrolls.
    if (HasBigCoordinates()) {
      axis.Move(image_, -shift);
      axis.Move(content_, -shift);
    } else {
      axis.Move(bounds_, shift);
    }
  }
}

void CView::PlaceImage(const CRect& content, const CPoint& anchor, double fractionX,
                       double fractionY, Rounding round, bool invalidate) {
  // The bounds' top left that puts the anchor at the given fraction of the view. An anchor at 200
  // in a width of 100 with a fraction of 0.5 gives 150.
  const CPoint origin = {
      anchor.x - static_cast<std::int32_t>(round(bounds_.GetWidth() * fractionX)),
      anchor.y - static_cast<std::int32_t>(round(bounds_.GetHeight() * fractionY))};
  if (invalidate && IsShown()) InvalidateContent();

  const CRect oldContent = content_;
  for (const Axis& axis : kAxes) {
    if (!(binding_ & axis.scrollable)) continue;
    axis.Copy(content, content_);
    const std::int32_t move = origin.*axis.place - bounds_.*axis.low;
    HasBigCoordinates() ? axis.Move(content_, -move) : axis.Move(bounds_, move);
  }
  // Rebuilds the image from the new content and corrects a position that lies beyond it.
  AdjustImage();
  ContentChanged(oldContent);
}

void CView::SetContentRect(const CRect& content, bool invalidate) {
  // Anchoring at the new top left plus the present scroll position, with fractions of zero, keeps
  // that position as far as AdjustImage allows.
  PlaceImage(content, content.GetTopLeft() + GetScrollPosition(), 0, 0, KeepFraction, invalidate);
}

void SwapViewFrames(CView& a, CView& b) {
  // Kept first, for setting the frame of a overwrites it.
  const CRect frame = a.GetFrame();
  a.SetFrame(b.GetFrame());
  b.SetFrame(frame);
}

}  // namespace Vantor

/*
 * Follows a drag with a rectangle of moving stripes. Moved works the rectangle out into marquee_,
 * which outlives the drag as its result, while drawn_ is what the screen shows and is emptied at
 * the end. Idle moves the stripes on while the mouse rests.
 */
#include "framework/panes/CZoomTracker.h"

#include <algorithm>
#include <utility>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/Rects.h"
#include "framework/panes/StripePattern.h"
#include "framework/window/CView.h"

namespace Vantor {

CZoomTracker::CZoomTracker(CView* view, std::uint32_t options)
    : CTracker(view, options), lastPhaseTime_(GetTickSeconds()) {}

bool CZoomTracker::Start() {
  const CPoint p = GetStart().location;
  marquee_ = drawn_ = {p.x, p.y, p.x, p.y};
  return true;
}

bool CZoomTracker::Moved(bool, bool) {
  if (!GetView()) return false;
  const CPoint a = GetStart().location;
  const CPoint b = GetEvent().location;
  // Sorted, so that a drag may go any way: from (10, 10) to (14, 7) gives left 10, top 7, right
  // 15, bottom 11.
  marquee_ = {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x) + 1,
              std::max(a.y, b.y) + 1};
  const CRect former = std::exchange(drawn_, marquee_);
  // The union also covers the former lines, which have to be wiped away.
  if (former != marquee_) GetView()->RefreshInContent(former.Union(marquee_), true);
  return true;
}

bool CZoomTracker::Idle(const CEventInfo& event) {
  if (!GetView()) return false;
  if (GetSecondsBetween(lastPhaseTime_, event.time) < kStripeInterval) return true;
  ++phase_;
  lastPhaseTime_ = event.time;
  CSystemPort* port = GetView()->GetPort();
  if (port) DrawMarquee(drawn_, port->GetClip());
  return true;
}

void CZoomTracker::End(bool aborted) {
  isComplete_ = !aborted;
  // Emptied before the refresh, so that drawing during it does not bring the marquee back.
  const CRect former = std::exchange(drawn_, {});
  if (GetView()) GetView()->RefreshInContent(former, true);
}

void CZoomTracker::PointsShifted(const CPoint& d) {
  // Both move together, or the next refresh would miss the lines on the screen.
  marquee_.Offset(d.x, d.y);
  drawn_.Offset(d.x, d.y);
}

void CZoomTracker::DrawSelf(const CDrawRequest& request) {
  CTracker::DrawSelf(request);
  GetView()->GetPort()->SetClip(request.GetRegion());
  DrawMarquee(drawn_, request.GetRegion());
}

// Far outside of what can be seen its lines are of no use, and may be too long for the system.
void CZoomTracker::DrawMarquee(const CRect& rect, const CRegion& region) {
  // The two extra pixels keep a side that is cut off outside the region, where it does not show as
  // a line. A rectangle wholly to one side collapses to an empty one.
  const CRect near = GrowBy(region.GetBounds(), {2, 2, 2, 2});
  const CRect shown = {std::clamp(rect.left, near.left, near.right),
                       std::clamp(rect.top, near.top, near.bottom),
                       std::clamp(rect.right, near.left, near.right),
                       std::clamp(rect.bottom, near.top, near.bottom)};
  if (shown.IsEmpty()) return;
  GetView()->GetPort()->FillFrame(shown, {1, 1, 1, 1}, CBrush(GetStripePattern(phase_)));
}

}  // namespace Vantor

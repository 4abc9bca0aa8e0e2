/*
 * Turns the mouse's way since the press into frames for the bar and its neighbours. Moved and End
 * limit that distance by the bar's own rules and hand it to MoveTo. Frames are worked out from the
 * arrangement stored at the press, not from the last step, so limits don't add up over a drag.
 */
#include "framework/controls/CSizeBarTracker.h"

#include "framework/window/CWindow.h"

namespace Vantor {

CSizeBarTracker::CSizeBarTracker(CSizeBar& bar)
    : CTracker(0, bar.GetContext()),
      bar_(bar),
      start_(bar.GetArrangement()),
      watches_{CViewWatch(&bar), CViewWatch(start_.left), CViewWatch(start_.right)} {}

bool CSizeBarTracker::IsComplete() const {
  // A neighbour missing from the beginning has a watch that isn't alive either, which counts as
  // complete.
  return watches_[0].IsAlive() && watches_[1].IsAlive() == (start_.left != nullptr) &&
         watches_[2].IsAlive() == (start_.right != nullptr);
}

bool CSizeBarTracker::Start() {
  if (CWindow* window = bar_.GetWindow()) window->SetResizing(true);
  return IsComplete();
}

bool CSizeBarTracker::Moved(bool, bool) {
  if (!IsComplete()) return false;
  const CPoint d = GetEvent().location - GetStart().location;
  const std::int32_t wanted = bar_.LimitToRoom(start_, bar_.IsVertical() ? d.x : d.y);
  // The sizes may push the bar past the available room again, so the room has the last word.
  MoveTo(bar_.LimitToRoom(start_, ConstrainDelta(wanted)));
  return IsComplete();
}

void CSizeBarTracker::End(bool aborted) {
  if (!aborted && IsComplete()) MoveTo(bar_.LeaveForbiddenSize(start_, delta_));
  if (!watches_[0].IsAlive()) return;
  if (CWindow* window = bar_.GetWindow()) window->SetResizing(false);
}

std::int32_t CSizeBarTracker::ConstrainDelta(std::int32_t delta) const {
  return bar_.LimitToSizes(start_, delta);
}

void CSizeBarTracker::ApplyLeftFrame(const CRect& frame) {
  bar_.ApplyNeighbourFrame(start_.left, frame);
}

void CSizeBarTracker::ApplyRightFrame(const CRect& frame) {
  bar_.ApplyNeighbourFrame(start_.right, frame);
}

void CSizeBarTracker::MoveTo(std::int32_t delta) {
  if (delta == delta_) return;
  delta_ = delta;
  const CSizeBar::Arrangement moved = bar_.GetMoved(start_, delta);
  bar_.SetFrame(moved.bar);
  ApplyLeftFrame(moved.leftFrame);
  ApplyRightFrame(moved.rightFrame);
  if (IsComplete() && bar_.GetContext()) bar_.GetContext()->RedrawContent();
}

}  // namespace Vantor

/*
 * Turns mouse events into the life of one tracker: Press makes and starts it, Move feeds it, and
 * Release or AbortDrag takes it out of tracker_ and ends it. Hover makes a tracker of its own that
 * lives for that one call.
 */
#include "engine/tools/FrameworkView.h"

#include <utility>

#include "engine/tools/LayeredView.h"

namespace Calvora {

bool FrameworkView::Press(int modifiers, const Point<double>& point) {
  AbortDrag();
  std::unique_ptr<Tracker> tracker = layeredView_->MakeTool(point, false);
  if (!tracker) return false;
  tracker->Start(modifiers, point, false);
  tracker->Track(modifiers, point);
  // Stored only after Start and Track have returned, so that one that throws leaves no drag
  // behind.
  tracker_ = std::move(tracker);
  lastModifiers_ = modifiers;
  lastPoint_ = point;
  return true;
}

void FrameworkView::Move(int modifiers, const Point<double>& point) {
  if (!tracker_) return;
  lastModifiers_ = modifiers;
  lastPoint_ = point;
  tracker_->Track(modifiers, point);
}

bool FrameworkView::Release(int modifiers, const Point<double>& point) {
  // Emptied before Finish runs: IsTracking is already false there, and a nested AbortDrag finds
  // nothing to end.
  const std::unique_ptr<Tracker> tracker = std::move(tracker_);
  if (tracker) tracker->Finish(modifiers, point);
  return tracker != nullptr;
}

void FrameworkView::AbortDrag() {
  const std::unique_ptr<Tracker> tracker = std::move(tracker_);
  if (tracker) tracker->Abort(lastModifiers_, lastPoint_);
}

void FrameworkView::Hover(int modifiers, const Point<double>& point) {
  const std::unique_ptr<Tracker> tracker = layeredView_->MakeTool(point, false);
  if (tracker) tracker->Start(modifiers, point, true);
}

XYRect FrameworkView::GetVisibleRect() const {
  const Point<double> origin = GetVisibleOrigin();
  const Point<double> size = GetVisibleSize();
  return {origin.x, origin.y, size.x, size.y};
}

}  // namespace Calvora

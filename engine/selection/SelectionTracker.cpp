/*
 * Carries a drag from press to release for the trackers built on it. BeginDrag notes point and
 * keys, FollowMouse lets through only real changes, and Finish calls the subclass's EndDrag once
 * per drag. The free functions find and select planes by position.
 */
#include "engine/selection/SelectionTracker.h"

#include <cmath>

namespace Calvora {

// Where planes overlap, the first in the manager's list is found.
Surface* FindSurfaceAt(const Document& document, const Point<double>& point) {
  for (Surface* surface : document.GetData().GetSurfacesModeManager()->GetSurfaces()) {
    if (IsPointInQuad(surface->GetBox().GetQuad(), point)) return surface;
  }
  return nullptr;
}

void SelectOnly(const Document& document, Surface* surface) {
  if (!surface->IsSelected()) document.GetData().GetSurfacesModeManager()->SetSelection({surface});
}

void SelectionTracker::BeginDrag(int modifiers, const Point<double>& point) {
  dragging_ = true;
  modifiers_ = modifiers;
  last_ = anchor_ = point;
}

void SelectionTracker::Finish(int, const Point<double>&) {
  // The flag falls before EndDrag runs, so if that throws, the destructor's call doesn't run it a
  // second time.
  if (!std::exchange(dragging_, false)) return;
  EndDrag();
}

// Belongs in the destructor of the class that implements EndDrag; by the time the base is
// destroyed, that override is out of reach.
void SelectionTracker::EndUnfinishedDrag() noexcept {
  try {
    Finish(modifiers_, last_);
  } catch (...) {
    // The selection is as it was before the drag.
  }
  // A block of its own, so that the edges are hidden again even when ending the drag threw.
  try {
    if (hidesEdges_) document_.GetData().SetShowEdges(false);
  } catch (...) {
  }
}

bool SelectionTracker::FollowMouse(int modifiers, const Point<double>& point) {
  // Keys count as well: pressing Shift with the mouse at rest is a change.
  if (!dragging_ || (IsSamePoint(point, last_) && modifiers == modifiers_)) return false;
  Tracker::Track(modifiers, point);
  last_ = point;
  modifiers_ = modifiers;
  return true;
}

void SelectionTracker::ShowEdges() {
  if (document_.GetData().GetShowEdges()) return;
  // Noted only if the edges were hidden, so a user's visible edges stay visible afterwards.
  hidesEdges_ = true;
  document_.GetData().SetShowEdges(true);
}

Surface* SelectionTracker::SelectSurfaceAt(const Point<double>& point,
                                           const Surface* current) const {
  Surface* surface = FindSurfaceAt(document_, point);
  if (!surface) {
    document_.GetData().GetSurfacesModeManager()->DeselectAll();
  } else if (surface != current) {
    SelectOnly(document_, surface);
  }
  return surface;
}

Point<double> SelectionTracker::MapPoint(const Point<double>& point, const Matrix3& matrix) {
  Point<double> mapped;
  TransformPoint(point, mapped, matrix);
  return mapped;
}

Point<double> SelectionTracker::KeepStraight(const Point<double>& point,
                                             const Point<double>& from) {
  // From (10, 10) to (40, 25) the result is (40, 10); equal distances keep the vertical part.
  return std::abs(point.x - from.x) > std::abs(point.y - from.y) ? Point<double>{point.x, from.y}
                                                                 : Point<double>{from.x, point.y};
}

}  // namespace Calvora

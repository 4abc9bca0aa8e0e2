/*
 * Runs a stroke from press to release. A press opens it with the manager and registers the tracker
 * as the dab source; each move then adds a point to the pending list and lays a dab there, and
 * Idle fills the segments between the points. When the stroke ends, the manager asks for the
 * segments still left. Being the registered source is also the test for a stroke under way:
 * without it, moves, idle time and release do nothing.
 */
#include "engine/selection/BrushingTrackers.h"

#include <algorithm>
#include <cmath>

#include "engine/geometry/Lines.h"
#include "engine/geometry/PointTransfer.h"
#include "engine/image/Progress.h"
#include "engine/selection/SelectionTracker.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

void ShowCursor(bool canPaint) {
  PlatformCursors::SetCursor(canPaint ? CursorID::kBrush : CursorID::kImpossible);
}

// In the coordinates that a footprint has on the plane.
Point<double> MapOnto(const Surface& plane, const SurfaceSelection& footprint,
                      const Point<double>& imagePoint) {
  Point<double> mapped;
  TransformPoint(imagePoint, mapped, plane.GetImageToSurfaceMatrix(footprint.GetSourceSurface()));
  return mapped;
}

}  // namespace

Surface* SelectPlaneAt(Document& document, const Point<double>& point) {
  Surface* surface = FindSurfaceAt(document, point);
  if (surface) SelectOnly(document, surface);
  return surface;
}

CloneBrushingTracker::CloneBrushingTracker(Document& document, LayeredView& view, IdleLayer& layer,
                                           BrushModeManager& manager)
    : IdleTracker(view, layer), document_(document), manager_(manager) {}

CloneBrushingTracker::~CloneBrushingTracker() {
  if (!IsStroking()) return;
  try {
    manager_.EndStroke();
  } catch (...) {
    // The stroke is in the history all the same.
  }
}

Surface* CloneBrushingTracker::FindPlaneUnderPoint(const Point<double>& point) const {
  if (Surface* surface = SelectPlaneAt(document_, point)) return surface;
  const SurfaceSelection* footprint = manager_.GetBrushSelection();
  if (!footprint) return nullptr;
  // Off the planes the brush stays on the one where the footprint last stood, or on the source's
  // plane while it has no destination. Null is left for the case without a footprint.
  return footprint->IsFloating() ? footprint->GetDestinationSurface()
                                 : footprint->GetSourceSurface();
}

// The mouse

void CloneBrushingTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  last_ = anchor_ = point;
  if (hover) return Hover(point);

  // First, because a stroke under way has at least one.
  const std::optional<Point<double>>& before = manager_.GetLastStrokeEnd();
  // The end of the previous stroke becomes the first point, so the segment from there to here is
  // filled like one between two moves: Shift and a press draw a straight line.
  if ((modifiers & kShift) && before) pending_.push_back(*before);
  pending_.push_back(point);

  const SurfaceSelection* footprint = manager_.GetBrushSelection();
  Surface* plane = footprint ? footprint->GetDestinationSurface() : nullptr;
  const bool begun =
      plane && manager_.BeginStroke(plane, MapOnto(*plane, *footprint, point), false);
  ShowCursor(begun);
  if (begun) manager_.SetDabSource(this);
}

void CloneBrushingTracker::Hover(const Point<double>& point) {
  ShowPreview(FindPlaneUnderPoint(point), point);
}

void CloneBrushingTracker::ShowPreview(Surface* plane, const Point<double>& point) {
  const SurfaceSelection* footprint = manager_.GetBrushSelection();
  ShowCursor(plane && footprint &&
             manager_.BeginStroke(plane, MapOnto(*plane, *footprint, point), true));
}

void CloneBrushingTracker::Track(int modifiers, const Point<double>& point) {
  if (!IsStroking() || IsSamePoint(point, last_)) return;
  const SurfaceSelection& footprint = *manager_.GetBrushSelection();
  Surface* plane = footprint.GetDestinationSurface();
  if (footprint.GetMultiSurface()) {
    Surface* under = FindPlaneUnderPoint(point);
    if (under != plane && under->GetRelations() == plane->GetRelations()) {
      // The anchor is in the coordinates of the old plane. Carried over to the new one, it keeps a
      // locked stroke on its line across the edge.
      anchor_ = TransferPointToSurface(plane, under, anchor_);
    }
    plane = under;
  }
  IdleTracker::Track(modifiers, point);

  const Point<double> center = MapOnto(*plane, footprint, point);
  const Point<double> locked =
      LockToAxis((modifiers & kShift) != 0, center, MapOnto(*plane, footprint, anchor_));
  Point<double> dab = point;
  // Pending points are in the picture, so a locked centre is mapped back. With the mouse's own
  // point the segments would be filled along its path and not along the locked line.
  if (locked != center) {
    TransformPoint(locked, dab, plane->GetSurfaceToImageMatrix(footprint.GetSourceSurface()));
  }
  pending_.push_back(dab);
  last_ = point;
  ShowCursor(manager_.ContinueStroke(plane, locked, true));
}

Point<double> CloneBrushingTracker::LockToAxis(bool shift, const Point<double>& center,
                                               const Point<double>& anchor) {
  // The first move with Shift picks the longer way from the anchor: 12 in x and -5 in y give
  // kAlongX, which keeps the anchor's y; a tie gives kAlongY. Letting go of Shift leads to
  // kReleased, which nothing leaves, so the same stroke can't be locked twice.
  if (shift && axisLock_ == AxisLock::kUndecided) {
    const Point<double> way = center - anchor;
    axisLock_ = std::abs(way.x) > std::abs(way.y) ? AxisLock::kAlongX : AxisLock::kAlongY;
  } else if (!shift && axisLock_ != AxisLock::kUndecided) {
    axisLock_ = AxisLock::kReleased;
  }
  if (axisLock_ == AxisLock::kAlongX) return {center.x, anchor.y};
  if (axisLock_ == AxisLock::kAlongY) return {anchor.x, center.y};
  return center;
}

void CloneBrushingTracker::Finish(int /*modifiers*/, const Point<double>& /*point*/) {
  if (!IsStroking()) return;
  const IntSize size = GetView().GetImageSize();
  GetView().RefreshRect({0, 0, double(size.width), double(size.height)}, true);
  manager_.EndStroke();
}

// The dabs between the moves

void CloneBrushingTracker::Idle() {
  if (IsStroking()) LaySegments();
}

bool CloneBrushingTracker::LaySegments() {
  constexpr std::uint32_t kMilliseconds = 100;
  const std::uint32_t start = Progress::GetMilliseconds();
  while (next_ + 1 < pending_.size()) {
    const Segment segment{pending_[next_], pending_[next_ + 1]};
    // Counted before its dabs are laid, so a segment that throws is not tried again when the
    // stroke ends. With four points and next_ at 1, segments 1-2 and 2-3 follow and next_ stops at
    // 3.
    ++next_;
    DabAlongSegment(segment);
    if (Progress::GetMilliseconds() - start > kMilliseconds) return false;
  }
  return true;
}

// Ten dabs to the footprint's length, which changes with the perspective, but not more than pixels
// can tell apart. The second point has got its own dab from the mouse.
void CloneBrushingTracker::DabAlongSegment(const Segment& segment) {
  const BrushModeManager::KeepFootprint keep(manager_);
  const auto getStep = [&](bool atStart) {
    // A footprint 50 pixels long gives a step of 5; one of 3 gives 0.3, raised to 0.5. The lower
    // limit also keeps the loop below moving if the measure is 0.
    return std::max(manager_.MeasureFootprint(segment, atStart) / 10.0, 0.5);
  };
  const double length = Distance(segment.first, segment.second);
  const Point<double> way = segment.second - segment.first;
  // At a length of 20 and a step of 5 the dabs lie at 5, 10 and 15. A segment no longer than its
  // first step gets none, so a length of 0 is never divided by.
  for (double done = getStep(true); done < length; done += getStep(false)) {
    const Point<double> point = segment.first + way * (done / length);
    const SurfaceSelection& footprint = *manager_.GetBrushSelection();
    Surface* plane = footprint.GetMultiSurface() ? FindPlaneUnderPoint(point)
                                                 : footprint.GetDestinationSurface();
    manager_.ContinueStroke(plane, MapOnto(*plane, footprint, point), false);
  }
}

void CloneBrushingTracker::LayPendingDabs() {
  manager_.SetLastStrokeEnd(pending_.back());
  const std::unique_ptr<PlatformCursors::WaitCursor> wait = PlatformCursors::NewWaitCursor();
  Progress progress;
  const auto start = static_cast<double>(next_);
  while (!LaySegments()) {
    // With 10 points and start at 4, next_ at 7 shows 3 / 6, a half.
    progress.SetValue((next_ - start) / (pending_.size() - start));
  }
}

// The paint brush

void PaintBrushingTracker::Hover(const Point<double>& point) {
  const SurfaceSelection* footprint = manager_.GetBrushSelection();
  Surface* plane = SelectPlaneAt(GetDocument(), point);
  if (!plane && footprint) plane = footprint->GetDestinationSurface();
  if (!plane) plane = GetDocument().GetData().GetSurfacesModeManager()->GetSurfaces().front();
  // Among planes with the same relations the footprint is kept and only moves; otherwise a new one
  // is set first, because ShowPreview asks the manager for it.
  if (!footprint || footprint->GetSourceSurface()->GetRelations() != plane->GetRelations()) {
    manager_.SetBrushSelection(manager_.MakeFootprint(*plane, point, manager_.GetSizeOn(*plane)));
  }
  ShowPreview(plane, point);
}

}  // namespace Calvora

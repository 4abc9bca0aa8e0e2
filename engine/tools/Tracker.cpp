/*
 * Scrolls the canvas along with a drag, and holds small helpers for trackers, one of which
 * announces itself to its layer while it lives.
 */
#include "engine/tools/Tracker.h"

#include <cmath>
#include <numbers>

#include "engine/tools/LayeredView.h"

namespace Calvora {

void Tracker::Track(int /*modifiers*/, const Point<double>& point) {
  FrameworkView& frameworkView = view_.GetFrameworkView();
  const Point<double> before = frameworkView.GetVisibleOrigin();
  if (!view_.ScrollToShow({point.x - 5, point.y - 5, 10, 10})) return;
  // The mouse rests while the canvas moves, so its image point shifts by as much.
  frameworkView.ScrolledUnderMouse(point + (frameworkView.GetVisibleOrigin() - before));
}

void Tracker::KeepLarger(double& first, double& second) {
  (std::abs(first) > std::abs(second) ? second : first) = 0;
}

int GetOctant(const Point<double>& point, const Point<double>& centre) {
  const Point<double> way = point - centre;
  constexpr double kEighth = std::numbers::pi / 4;
  // The mask wraps negative eighths: straight up is -2 and becomes 6.
  return static_cast<int>(std::round(std::atan2(way.y, way.x) / kEighth)) & 7;
}

IdleTracker::IdleTracker(LayeredView& view, IdleLayer& layer) : Tracker(view), layer_(layer) {
  layer_.SetIdleTracker(true, this);
}

IdleTracker::~IdleTracker() { layer_.SetIdleTracker(false, this); }

}  // namespace Calvora

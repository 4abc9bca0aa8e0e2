/*
 * Collects clicked corners in the plane manager's creation nodes and makes a plane once there are
 * four. Start adds or replaces the node under the mouse, or takes hold of a corner; Track moves
 * that node; Finish makes the plane or puts back the following node after a corner was dragged.
 * The nodes outlive the trackers, so each Start must work out from the list how far things have
 * got. RefreshNodes is called before and after a change, to repaint both the old and the new
 * outline.
 */
#include "engine/tools/CreateSurfaceTracker.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/Lines.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

namespace {

constexpr std::size_t kCorners = 4;
constexpr double kLeastTurn = 0.001;  // degrees

// Counter-clockwise from straight up, which itself comes last.
double GetTurnFromTop(const Point<double>& corner, const Point<double>& middle) {
  const double degrees =
      std::atan2(corner.x - middle.x, corner.y - middle.y) * 180 / std::numbers::pi + 180;
  // A corner a hair to the left of straight up would come first and one a hair to the right last.
  // Adding 360 puts both at the end.
  return degrees > kLeastTurn ? degrees : degrees + 360;
}

void SortAround(const Point<double>& middle, std::array<Point<double>, kCorners>& corners) {
  std::ranges::stable_sort(
      corners, {}, [&](const Point<double>& corner) { return GetTurnFromTop(corner, middle); });
}

}  // namespace

std::optional<SurfaceBox> MakeSurfaceBoxFromClicks(const std::array<Point<double>, 4>& corners,
                                                   const Point<double>& centre) {
  std::array<Point<double>, 4> ordered = corners;
  // The mean is good enough to find the order round the outline, whatever the order of the clicks.
  SortAround((corners[0] + corners[1] + corners[2] + corners[3]) * 0.25, ordered);
  // Now that they go round the outline, the diagonals are known.
  const Point<double> middle = MeetingPoint({ordered[0], ordered[2]}, {ordered[1], ordered[3]});
  SortAround(middle, ordered);
  // Where one corner lies between the others, two are behind one another.
  for (int i = 1; i < 4; ++i) {
    const double turn = GetTurnFromTop(ordered[i], middle) - GetTurnFromTop(ordered[i - 1], middle);
    if (turn <= kLeastTurn) return std::nullopt;
  }
  // The sorted order is counter-clockwise and is passed on clockwise. For an upright square it is
  // top left, bottom left, bottom right, top right, so 0, 3, 2, 1 starts at the top left and goes
  // right.
  const SurfaceBox box = MakeMeasurableBox(
      MakeSurfaceBoxFromCorners(ordered[0], ordered[3], ordered[2], ordered[1]), centre);
  return box.IsValid() ? std::optional(box) : std::nullopt;
}

void CreateSurfaceTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  last_ = anchor_ = point;
  if (!hover) GetDocument().GetData().SetShowEdges(true);
  std::vector<Point<double>>& nodes = GetPlanes().GetCreationNodes();
  draggedNode_ = FindNode(point);
  if (nodes.empty()) {
    HelperText::Get().Restore();  // what a plane nearby or corners given up have left there
  } else {
    HelperText::Get().ShowTemporary(kHelpCreatingPlane);
  }
  if (hover) {
    PlatformCursors::SetCursor(draggedNode_ ? CursorID::kNode : CursorID::kCreatePlane);
    if (draggedNode_) HelperText::Get().ShowTemporary(kHelpCreatingPlaneNode);
    if (draggedNode_ || nodes.empty()) return;
  }

  RefreshNodes();
  if (draggedNode_) {
    // Takes away the node that follows the mouse. FindNode never returns the last index, so
    // draggedNode_ stays valid.
    nodes.pop_back();
  } else if (hover) {
    // A single node is the first corner and must stay; with more, the last one is an earlier
    // hover's.
    if (nodes.size() > 1) nodes.pop_back();
    nodes.push_back(point);
  } else {
    GetPlanes().DeselectAll();
    // The former following node now counts as a corner. With hovers in between, the presses leave
    // 1, 3, 4 and 5 nodes, so the fourth one passes kCorners in Finish.
    nodes.push_back(point);
  }
  RefreshNodes();
  if (hover) Tracker::Track(modifiers, point);
}

void CreateSurfaceTracker::Track(int modifiers, const Point<double>& point) {
  if (IsSamePoint(last_, point)) return;
  Tracker::Track(modifiers, point);
  last_ = point;
  std::vector<Point<double>>& nodes = GetPlanes().GetCreationNodes();
  if (nodes.empty()) return;
  RefreshNodes();
  (draggedNode_ ? nodes.at(*draggedNode_) : nodes.back()) = point;
  RefreshNodes();
}

void CreateSurfaceTracker::Finish(int, const Point<double>& point) {
  std::vector<Point<double>>& nodes = GetPlanes().GetCreationNodes();
  if (nodes.size() > kCorners) {
    MakeSurface();
  } else if (draggedNode_) {
    // Start took the following node away; without a new one the last corner would pass for it.
    nodes.push_back(point);
    RefreshNodes();
  }
}

// A corner near the point. The node that follows the mouse is no corner yet.
std::optional<std::size_t> CreateSurfaceTracker::FindNode(const Point<double>& point) const {
  constexpr double kReach = 3;
  const std::vector<Point<double>>& nodes = GetPlanes().GetCreationNodes();
  // Written as i + 1 because size() - 1 would wrap round on an empty list.
  for (std::size_t i = 0; i + 1 < nodes.size(); ++i) {
    const Point<double> way = point - nodes[i];
    if (std::abs(way.x) <= kReach && std::abs(way.y) <= kReach) return i;
  }
  return std::nullopt;
}

// Left to the next painting: drawn at once, the planes around would lie over what is above them.
void CreateSurfaceTracker::RefreshNodes() const {
  const std::vector<Point<double>>& nodes = GetPlanes().GetCreationNodes();
  if (nodes.empty()) return;
  XYRect bounds;
  GetPointListBounds(bounds, nodes);
  GetView().RefreshRect(Grow(bounds, GetRedrawMargin(GetView().GetZoom().x)), true);
}

void CreateSurfaceTracker::MakeSurface() {
  RefreshNodes();
  std::array<Point<double>, kCorners> corners;
  // Empties the shared list before the plane is made, so the clicks are gone even if no plane fits
  // them. The fifth node, under the mouse, is left out.
  std::copy_n(std::exchange(GetPlanes().GetCreationNodes(), {}).begin(), kCorners, corners.begin());
  const std::optional<SurfaceBox> box =
      MakeSurfaceBoxFromClicks(corners, GetDocument().GetViewCenter());
  if (box) GetPlanes().CreateSurface(*box);
}

}  // namespace Calvora

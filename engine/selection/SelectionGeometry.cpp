/*
 * Brings the outline and handles of a selection from image coordinates into those of a view, with
 * one matrix. Drawing, hit testing and looking up a handle's centre all go through GetHandles, so
 * they agree on where a handle is. The selection is held by reference and has to outlive this
 * object.
 */
#include "engine/selection/SelectionGeometry.h"

#include <algorithm>

#include "engine/geometry/SurfaceGeometry.h"

namespace Calvora {

SelectionGeometry::SelectionGeometry(const SurfaceSelection& selection, const Matrix3& imageToView)
    : selection_(selection), imageToView_(imageToView) {}

std::vector<Segment> SelectionGeometry::GetOutlineSegments() const {
  std::vector<Segment> segments = selection_.GetOutlineSegments(true);
  for (Segment& segment : segments) TransformSegment(segment, segment, imageToView_);
  return segments;
}

Quad SelectionGeometry::GetImageOutline() const {
  // A floating selection is outlined where it lies now, any other where its pixels come from.
  return selection_.IsFloating() ? selection_.GetDestinationQuad(true)
                                 : selection_.GetSourceQuad(true);
}

SelectionHandle SelectionGeometry::MakeHandle(NodeID node, const Point<double>& imagePoint) const {
  Point<double> point;
  TransformPoint(imagePoint, point, imageToView_);
  return {node, GetHandleBox(point)};
}

std::vector<SelectionHandle> SelectionGeometry::GetHandles(bool perPiece) const {
  if (!perPiece) {
    const Quad q = GetImageOutline();
    // Corners run 0, 1, 3, 2 round the quad, and nodes count along with them: even ones are
    // corners, odd ones sides. Node 3 is thus halfway between corners 1 and 3.
    const auto middle = [&](int a, int b) { return (q[a] + q[b]) * 0.5; };
    return {MakeHandle(1, middle(0, 1)), MakeHandle(3, middle(1, 3)), MakeHandle(5, middle(3, 2)),
            MakeHandle(7, middle(2, 0)), MakeHandle(0, q[0]),         MakeHandle(2, q[1]),
            MakeHandle(4, q[3]),         MakeHandle(6, q[2])};
  }
  std::vector<SelectionHandle> handles = selection_.GetPieceHandles(true);
  for (SelectionHandle& handle : handles) {
    // Up to here the box's x and y are the handle's point in the image; its width and height are
    // not read.
    handle = MakeHandle(handle.node, {handle.box.x, handle.box.y});
  }
  return handles;
}

NodeID SelectionGeometry::HitTestHandle(const Point<double>& point, double zoom) const {
  // Where handles overlap, the first in the list wins.
  for (const auto& [node, box] : GetHandles(true)) {
    if (IsOnHandle(box, point, zoom)) return node;
  }
  return kNoNode;
}

SelectionGeometry::OutlineAndHandles SelectionGeometry::GetOutlineAndHandles() const {
  OutlineAndHandles result{{}, GetHandles(true)};
  TransformQuad(GetImageOutline(), result.outline, imageToView_);
  return result;
}

Point<double> SelectionGeometry::GetHandleCentre(NodeID node, bool perPiece) const {
  const std::vector<SelectionHandle> handles = GetHandles(perPiece);
  const auto found = std::ranges::find(handles, node, &SelectionHandle::node);
  if (found == handles.end()) return {};
  return {found->box.x + found->box.width / 2, found->box.y + found->box.height / 2};
}

}  // namespace Calvora

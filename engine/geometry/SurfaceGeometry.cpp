/*
 * Maps a plane's corners into a view and derives handles, bounds and hit tests from them.
 * GetOutline does the main work, and the other queries on outline or handles call it anew, so
 * nothing is cached between calls. Side handles are found in image coordinates and then
 * transformed, while corner handles use the transformed outline directly.
 */
#include "engine/geometry/SurfaceGeometry.h"

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>

#include "engine/geometry/Lines.h"
#include "engine/geometry/Polygons.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

constexpr double kHandleReach = 3;  // from its middle to its edge

}  // namespace

SurfaceGeometry::SurfaceGeometry(const Surface* surface, const Matrix3& imageToView)
    : surface_(surface), imageToView_(imageToView) {}

Quad SurfaceGeometry::GetOutline(std::vector<Handle>* handles) const {
  const SurfaceBox& box = surface_->GetBox();
  const Quad& q = box.GetQuad();
  Quad outline;
  TransformQuad(q, outline, imageToView_);
  if (!handles) return outline;

  std::array<bool, 8> hinged{};
  const std::shared_ptr<SurfaceRelations> relations = surface_->GetRelations();
  // Sides shared with a parent or child are marked here, which later leaves out their handles and
  // those of their corners.
  for (const NodeID side :
       relations->GetRelationsProjectionData().GetProjectionData(surface_).GetHingeSides()) {
    hinged[side] = true;
  }

  handles->clear();
  const auto add = [&](NodeID node, const Point<double>& at) {
    handles->push_back({node, GetHandleBox(at)});
  };
  // The middle of a side in perspective lies on a line through the plane's middle.
  const Point<double> middle = MeetingPoint({q[0], q[3]}, {q[1], q[2]});
  // Side 1 is crossed by the line to the vanishing point of side 7, and the other way round. Sides
  // 5 and 3 follow their opposites.
  const Segment toVP1{middle, box.GetVanishRay(1).end}, toVP7{middle, box.GetVanishRay(7).end};
  const auto addSide = [&](NodeID side, const Segment& through, int from, int to) {
    if (hinged[side]) return;
    Point<double> point = MeetingPoint(through, {q[from], q[to]});
    TransformPoint(point, point, imageToView_);
    add(side, point);
  };
  addSide(1, toVP7, 0, 1);
  addSide(3, toVP1, 1, 3);
  addSide(5, toVP7, 2, 3);
  addSide(7, toVP1, 0, 2);
  // Nodes count round the outline while corners do not, so node 4 belongs to corner 3 and node 6
  // to corner 2. A corner needs both of its sides free.
  if (!hinged[1] && !hinged[7]) add(0, outline[0]);
  if (!hinged[1] && !hinged[3]) add(2, outline[1]);
  if (!hinged[5] && !hinged[3]) add(4, outline[3]);
  if (!hinged[5] && !hinged[7]) add(6, outline[2]);
  return outline;
}

XYRect SurfaceGeometry::GetBounds() const {
  XYRect bounds;
  Quad::GetBounds(bounds, GetOutline());
  // Room for the half of a handle that sticks out: bounds from 10 with a width of 100 become 7 and
  // 106.
  return {bounds.x - kHandleReach, bounds.y - kHandleReach, bounds.width + 2 * kHandleReach,
          bounds.height + 2 * kHandleReach};
}

VanishRay SurfaceGeometry::GetSide(NodeID side) const {
  if (side != 1 && side != 3 && side != 5 && side != 7) {
    throw std::logic_error("Invalid node <SurfaceGeometry::GetSide>");
  }
  return surface_->GetBox().GetVanishRay(side);
}

Point<double> SurfaceGeometry::GetHandleCenter(NodeID node) const {
  std::vector<Handle> handles;
  GetOutline(&handles);
  for (const auto& [id, box] : handles) {
    if (id == node) return {box.x + box.width / 2, box.y + box.height / 2};
  }
  return {};
}

NodeID SurfaceGeometry::HitTestHandle(const Point<double>& point, double zoom) const {
  std::vector<Handle> handles;
  GetOutline(&handles);
  // The first hit wins. Side handles come first in the list, so they go before corner handles
  // where the two overlap.
  for (const auto& [id, box] : handles) {
    if (IsOnHandle(box, point, zoom)) return id;
  }
  return kNoNode;
}

bool SurfaceGeometry::ContainsPoint(const Point<double>& point) const {
  return QuadContainsPoint(GetOutline(), point);
}

XYRect GetHandleBox(const Point<double>& middle) {
  return {middle.x - kHandleReach, middle.y - kHandleReach, 2 * kHandleReach, 2 * kHandleReach};
}

bool IsOnHandle(const XYRect& box, const Point<double>& point, double zoom) {
  // Below a zoom of 1 the box grows on every side: a width of 6 at zoom 0.5 adds 12, so the target
  // is 30 wide. Points on the edge count as hits.
  const double growth = zoom < 1 ? box.width / zoom : 0;
  return point.x >= box.x - growth && point.x <= box.Right() + growth &&
         point.y >= box.y - growth && point.y <= box.Bottom() + growth;
}

int GetRedrawMargin(double zoom, double reach) {
  if (!(zoom < 1)) return static_cast<int>(reach);
  // A reach of 4 at zoom 0.3 is 13.3 image pixels, rounded to 13.
  const double margin = RoundHalfAway(reach / zoom);
  constexpr double kMost = std::numeric_limits<int>::max();
  // Clamped before the cast, because converting a double outside the range of int is undefined; a
  // tiny zoom can lead there.
  return static_cast<int>(std::clamp(margin, -kMost, kMost));
}

}  // namespace Calvora

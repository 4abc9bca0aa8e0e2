#include "engine/tools/EditSurfaceTracker.h"

#include <array>
#include <utility>

#include "engine/document/Transaction.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

std::unique_ptr<Tracker> EditSurfaceTracker::MakeFor(Document& document, Surface& surface,
                                                     LayeredView& view) {
  const SurfaceRelations::NetworkKind kind = surface.GetRelations()->ClassifyNetwork();
  const bool joined = kind == SurfaceRelations::kTwoAtRightAngle;
  if (kind == SurfaceRelations::kSinglePlane || joined) {
    return std::make_unique<EditSurfaceTracker>(document, surface, view, joined);
  }
  PlatformCursors::SetCursor(CursorID::kImpossible);
  return nullptr;
}

EditSurfaceTracker::~EditSurfaceTracker() {
  if (!restoresCalcProjection_) return;
  try {
    GetDocument().GetData().SetCalcProjection(true);
  } catch (...) {
    // The setting is on again; a listener's trouble with it can't leave a destructor.
  }
}

void EditSurfaceTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  last_ = anchor_ = point;
  modifiers_ = modifiers;
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kNode);
    HelperText::Get().ShowTemporary(kHelpReformPlane);
    return;
  }
  // Both keys hold the principal point fast, in the middle of the picture, for this drag.
  DocumentData& data = GetDocument().GetData();
  constexpr int kHoldCentre = kControl | kAlt;
  if ((modifiers & kHoldCentre) == kHoldCentre && data.GetCalcProjection()) {
    restoresCalcProjection_ = true;
    data.SetCalcProjection(false);
  }
  handle_ = HitTestHandle(GetSurface(), point);
  handlePoint_ = SurfaceGeometry(&GetSurface()).GetHandleCenter(handle_);
  RememberShapes();
  DropMarquee();
}

void EditSurfaceTracker::Track(int modifiers, const Point<double>& point) {
  if (IsSamePoint(last_, point) && modifiers == modifiers_) return;
  Tracker::Track(modifiers, point);
  const SurfaceBoxList restored = RestoreShapes();
  const Transaction transaction(GetDocument());
  const SurfaceBox box =
      MakeBoxWithCorner(GetCornerOffset(point, alongSides_ || (modifiers & kShift)));
  PlatformCursors::SetCursor(SetBox(box, restored) ? CursorID::kNode : CursorID::kImpossible);
  last_ = point;
  modifiers_ = modifiers;
}

// The way of the mouse, carried over to the corner in true lengths where they can be measured.
Point<double> EditSurfaceTracker::GetCornerOffset(const Point<double>& point,
                                                  bool oneDirection) const {
  const SurfaceProjectionData& data =
      GetSurface().GetRelations()->GetRelationsProjectionData().GetProjectionData(&GetSurface());
  if (data.valid) {
    VPMeasures way = data.MeasureAlongVPs(anchor_, point, SurfaceProjectionData::kGridUnits, true);
    if (oneDirection) KeepLarger(way.begin()->second, way.rbegin()->second);
    return data.PointFromVPMeasures(handlePoint_, way, SurfaceProjectionData::kGridUnits) -
           handlePoint_;
  }
  if (!oneDirection) return point - anchor_;
  Point<double> way = GetPlaneOffset(point);
  KeepLarger(way.x, way.y);
  Point<double> moved;
  TransformPoint(anchor_, moved, imageToSurface_);
  moved = moved + way;
  TransformPoint(moved, moved, surfaceToImage_);
  return moved - anchor_;
}

SurfaceBox EditSurfaceTracker::MakeBoxWithCorner(const Point<double>& offset) const {
  const SurfaceBox& box = GetPressBox();
  if (handle_ == kNoNode) return box;
  VanishRay r1 = box.GetVanishRay(1), r3 = box.GetVanishRay(3);
  VanishRay r5 = box.GetVanishRay(5), r7 = box.GetVanishRay(7);
  // Of each pair of sides, the one through the corner is dragged along.
  const auto drag = [&](VanishRay& side, VanishRay& opposite, NodeID crossing) {
    const auto dragCorner = side.GetOriginNodeID() == handle_ ? DragRayOrigin : DragRayEnd;
    return dragCorner(side, opposite, box.GetVanishRay(crossing), box, offset);
  };
  const bool flipped15 = handle_ == 0 || handle_ == 2 ? drag(r1, r5, 3) : drag(r5, r1, 3);
  const bool flipped37 = handle_ == 0 || handle_ == 6 ? drag(r7, r3, 5) : drag(r3, r7, 5);
  // Parallel sides run from corner to corner, wherever the others vanish now.
  constexpr std::array<int, 4> kCornerOfHandle{0, 1, 3, 2};
  Quad corners = box.GetQuad();
  Point<double>& dragged = corners[kCornerOfHandle[handle_ / 2]];
  dragged = dragged + offset;
  const auto span = [&](VanishRay& ray, int from, int to) {
    if (!ray.spoofed) return;
    ray.origin = corners[from];
    ray.end = corners[to];
  };
  span(r1, 0, 1);
  span(r5, 2, 3);
  span(r7, 0, 2);
  span(r3, 1, 3);
  // Sides that run the other way now begin where the others lie.
  if (flipped37) std::swap(r1.side, r5.side);
  if (flipped15) std::swap(r7.side, r3.side);
  const SurfaceBox changed = RememberOwnVP({box.GetAngle(), box.GetCachedVP(), {}, r1, r5, r7, r3});
  // Joined planes have a principal point of their own.
  const bool isAlone =
      GetSurface().GetRelations()->ClassifyNetwork() == SurfaceRelations::kSinglePlane;
  return isAlone ? MakeMeasurableBox(changed, GetDocument().GetViewCenter()) : changed;
}

}  // namespace Calvora

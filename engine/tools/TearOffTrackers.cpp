/*
 * Makes and reshapes a plane while a side of another one is dragged. Track asks the derived
 * tracker's MakeBox for a shape; that finds the far side from the mouse and has JoinToHinge close
 * it with the hinge. The result adds a plane, reshapes the one there or takes it away. The derived
 * trackers differ in how they find the far side, depending on the vanishing points they can use.
 * step_ and surface_ are set and cleared together, and Finish hands the step to the undoer.
 */
#include "engine/tools/TearOffTrackers.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/document/Transaction.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/Lines.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/MeasureText.h"

namespace Calvora {

namespace {

// Lines through a point: along a direction of the picture, and square to it.
Segment Along(const Point<double>& point, const Point<double>& way) { return {point, point + way}; }

Segment Across(const Point<double>& point, const Point<double>& way) {
  return GetPerpendicularSegment(Along(point, way));
}

}  // namespace

TearOffTracker::TearOffTracker(Document& document, Surface& parent, LayeredView& view, NodeID side)
    : SurfaceTracker(document, view),
      hinge_(parent.GetBox().GetVanishRay(side)),
      hingeEnd_(parent.GetBox().GetSideEndPoint(side)),
      freeVP_(parent.GetBox().GetThirdVP()),
      parent_(parent),
      parentBox_(parent.GetBox()) {}

void TearOffTracker::Start(int, const Point<double>& point, bool) {
  last_ = anchor_ = point;
  PlatformCursors::SetCursor(CursorID::kTearOff);
  HelperText::Get().ShowTemporary(kHelpTearOffPlane);
}

// A point equal to the last one ends here, so the call that follows Start at the same place adds
// no plane, and neither does a plain click.
void TearOffTracker::Track(int modifiers, const Point<double>& point) {
  if (IsSamePoint(last_, point)) return;
  Tracker::Track(modifiers, point);
  last_ = point;
  const std::optional<SurfaceBox> box = MakeBox(point);
  if (!box) {
    RemoveSurface();
  } else if (surface_) {
    GetPlanes().SetSurfaceBox(surface_, *box);
  } else if (box->IsValid()) {
    AddSurface(*box);
  }
}

void TearOffTracker::AddSurface(const SurfaceBox& box) {
  const Transaction transaction(GetDocument());
  DropMarquee();
  auto surface = std::make_unique<Surface>(box, parent_.GetRelations(), &parent_, false);
  Surface* added = surface.get();
  step_ = std::make_shared<AddSurfaceDeed>(GetDocument(), std::move(surface));
  step_->Do();
  surface_ = added;
}

// Undoes a step that the undoer hasn't been given yet. With step_ emptied, a Finish at the hinge
// records nothing, and a later Track can add a plane anew.
void TearOffTracker::RemoveSurface() {
  if (!step_) return;
  const Transaction transaction(GetDocument());
  surface_ = nullptr;
  std::exchange(step_, nullptr)->Undo();
}

// The plane keeps the shape of the last Track, as the release point makes no new box. The step was
// done in AddSurface already; the angle is set before the undoer gets it.
void TearOffTracker::Finish(int, const Point<double>& point) {
  last_ = point;
  if (!step_) return;
  MeasureAngle();
  DocumentData& data = GetDocument().GetData();
  data.GetUndoer().AddDeed(step_);
  if (data.GetAutoRevert()) data.SetTool(ToolID::kEditPlane);
}

// A plane whose construction didn't tell its angle gets it now. Edits and measures rely on it.
void TearOffTracker::MeasureAngle() {
  const SurfaceBox& box = surface_->GetBox();
  if (box.GetAngle() != SurfaceBox::kNoAngle) return;
  const Point<double> vp = box.GetVPLocationCache(freeVP_, false);
  const SurfaceBox seen = box.WithAngle(SurfaceBox::kNoAngle, freeVP_, vp);
  const Point<double> centre = parent_.GetRelations()->GetRelationsProjectionData().centre;
  const double angle = MeasureBoxAngle(parent_.GetBox(), seen, centre);
  GetPlanes().SetSurfaceBox(surface_, seen.WithAngle(angle, freeVP_, vp));
}

std::optional<SurfaceBox> TearOffTracker::JoinToHinge(const Segment& farSide, bool startAtHinge,
                                                      const Segment& ends, bool spoofed) const {
  constexpr double kHalfHandle = 3;  // view pixels
  const Segment side{hinge_.origin, hingeEnd_};
  const Point<double> foot =
      MeetingPoint(side, GetPerpendicularThrough(farSide.first, side), farSide.first);
  // The distance is taken square to the hinge's line and in view pixels: at zoom 2 the far side
  // must be more than 1.5 image units away, at zoom 0.5 more than 6.
  if (Distance(farSide.first, foot) * GetView().GetZoom().x <= kHalfHandle) return std::nullopt;

  VanishRay hinge = hinge_;
  hinge.side =
      hinge_.IsPrimary() == startAtHinge ? hinge_.GetAdjacentID() : hinge_.GetOtherAdjacentID();
  // Names the side through the hinge's origin; its opposite runs through hingeEnd_. Sides that
  // start at the far side run the other way, so the hinge's neighbours swap.
  const NodeID atOrigin = startAtHinge ? hinge.GetAdjacentID() : hinge.GetOtherAdjacentID();
  const Segment starts = startAtHinge ? Segment{hinge_.origin, hingeEnd_} : farSide;
  // With a real vanishing point the far side ends in the same point as the hinge; otherwise it
  // ends at its own corner.
  return SurfaceBox{
      {farSide.first, hinge.spoofed ? farSide.second : hinge.end, hinge.spoofed, hinge.vanishPoint,
       hinge.GetOppositeID()},
      hinge,
      {starts.first, ends.first, spoofed, freeVP_, atOrigin},
      {starts.second, ends.second, spoofed, freeVP_, VanishRay::GetOppositeID(atOrigin)}};
}

std::optional<SurfaceBox> TearOffParallelSurfaceTracker::MakeBox(const Point<double>& point) const {
  const Point<double> way = hingeEnd_ - hinge_.origin;
  const Segment farLine = Along(point, way);
  // Hinge (0,0) to (10,0) and mouse (4,7) give the far side (0,7) to (10,7). Sliding along the
  // hinge changes nothing.
  const Segment farSide{MeetingPoint(Across(hinge_.origin, way), farLine),
                        MeetingPoint(Across(hingeEnd_, way), farLine)};
  return JoinToHinge(farSide, true, farSide, true);
}

TearOffToVanishPointTracker::TearOffToVanishPointTracker(Document& document, Surface& parent,
                                                         LayeredView& view, NodeID side, bool free)
    : TearOffTracker(document, parent, view, side),
      free_(free && GetParentBox().CountRealVPs() < 2),
      vp_(parent.GetRelations()->GetVPCache(freeVP_).location) {
  // The parent's vanishing line when it is known. New sides square to it are upright on screen as
  // in the scene.
  const VanishRay crossing = GetParentBox().GetVanishRay((side + 2) % 8);
  baseWay_ = crossing.end - (crossing.spoofed ? crossing.origin : hinge_.end);
}

std::optional<SurfaceBox> TearOffToVanishPointTracker::MakeBox(const Point<double>& point) const {
  return free_ ? MakeBoxTowardVP(point) : MakeBoxAcrossHinge(point);
}

std::optional<SurfaceBox> TearOffToVanishPointTracker::MakeBoxAcrossHinge(
    const Point<double>& point) const {
  // Only the part of the drag square to baseWay_ counts: with baseWay_ (1,0), a press at (5,5) and
  // the mouse at (8,2), this is (5,2).
  const Point<double> under = MeetingPoint(Across(anchor_, baseWay_), Along(point, baseWay_));
  const Segment upright = Across(hinge_.origin, baseWay_);
  Segment farSide{MeetingPoint(upright, {under, hinge_.end}, under), hinge_.end};
  IntersectLineWithLines(farSide, upright, Across(hingeEnd_, baseWay_));
  return JoinToHinge(farSide, false, {hinge_.origin, hingeEnd_}, true);
}

std::optional<SurfaceBox> TearOffToVanishPointTracker::MakeBoxTowardVP(
    const Point<double>& point) const {
  constexpr double kClearance = 20;  // from the vanishing point, in image units
  const Point<double> way = vp_ - hinge_.origin;
  const double length = Distance(vp_, hinge_.origin);
  const Point<double> hingeWay = hingeEnd_ - hinge_.origin;
  const Point<double> under =
      MeetingPoint(Along(point, hingeWay), Along(hinge_.origin, way), hinge_.origin);
  const bool toward = Distance(vp_, under) <= length;
  // Measured from the hinge along the way to the vanishing point, negative when pulled away from
  // it. With length 100, a mouse at 90 gives 80, so the far side stays 20 short of the point; one
  // 30 behind the hinge gives -30.
  const double reach = toward ? std::min(Distance(under, hinge_.origin), length - kClearance)
                              : -Distance(under, hinge_.origin);
  const Point<double> shift = way * (reach / length);
  Segment farSide{hinge_.origin + shift, hingeEnd_ + shift};
  // Both corners got the same shift, which keeps the far side parallel to the hinge. The second
  // now moves along it onto its own line to the vanishing point.
  farSide.second = MeetingPoint({hingeEnd_, vp_}, farSide, farSide.second);
  return JoinToHinge(farSide, toward, {vp_, vp_}, false);
}

TearOffTo2VanishPointsTracker::TearOffTo2VanishPointsTracker(Document& document, Surface& parent,
                                                             LayeredView& view, NodeID side)
    : TearOffTracker(document, parent, view, side), vp_(LocateFreeVP(parent, freeVP_)) {}

std::optional<SurfaceBox> TearOffTo2VanishPointsTracker::MakeBox(const Point<double>& point) const {
  const Point<double> way = vp_ - anchor_;
  // The mouse is brought square onto the line from the press to the free vanishing point. The line
  // from there to the hinge's vanishing point then holds the far side.
  const Point<double> under = MeetingPoint(Along(anchor_, way), Across(point, way));
  const Segment farLine{under, GetParentBox().GetVPLocationCache(hinge_.vanishPoint, false)};
  const Segment farSide{MeetingPoint({hinge_.origin, vp_}, farLine, vp_),
                        MeetingPoint({hingeEnd_, vp_}, farLine, vp_)};
  const bool toward = Distance(vp_, under) < Distance(vp_, anchor_);
  const bool alongSide1 = GetParentBox().GetVPs().first == hinge_.vanishPoint;
  // A hinge along the first vanishing point, dragged toward the free one, gets 90 + 180 = 270.
  // With the angle told here, MeasureAngle has nothing left to do.
  const double angle = (alongSide1 ? 90 : 0) + (toward ? 180 : 0);
  std::optional<SurfaceBox> box = JoinToHinge(farSide, toward, {vp_, vp_}, false);
  if (box) box = box->WithAngle(angle, freeVP_, vp_);
  return box;
}

void TearOffTo2VanishPointsTracker::Track(int modifiers, const Point<double>& point) {
  TearOffTracker::Track(modifiers, point);
  if (GetNewSurface()) ShowSurfaceSize(*GetNewSurface());
}

void TearOffTo2VanishPointsTracker::Finish(int modifiers, const Point<double>& point) {
  TearOffTracker::Finish(modifiers, point);
  if (GetNewSurface()) GetPlanes().SetSelection({GetNewSurface()});
  HelperText::Get().Restore();
}

Point<double> LocateFreeVP(const Surface& parent, EVanishPoint vanish) {
  const std::shared_ptr<SurfaceRelations> network = parent.GetRelations();
  if (!parent.GetParent()) return network->GetVPCache(vanish).location;

  // The parent may be turned about its own hinge. What stands square to it lies in the plane across
  // that hinge, a quarter turn further.
  constexpr double kLength = 1000;
  Point<double> corner;
  const SurfaceBox across = GetPerpendicularBoxForMeasure(&parent, corner);
  VanishGeometry geometry;
  ComputeVanishGeometry(network->GetRelationsProjectionData().centre, across, geometry);
  AnchorVanishLine(across, geometry.lines, corner);
  const Point<double> start = across.GetQuad()[0];
  const Point<double> upright = PointFromAngleAndLength(
      across, geometry, start, WholeTurn(parent.GetBox().GetAngle() + 90), kLength, 1);
  const auto [a, b] = across.GetVPs();
  // Lines of one direction in a plane vanish on that plane's vanishing line, here the one through
  // its two vanishing points. The upright is followed to it.
  return MeetingPoint({start, upright},
                      {across.GetVPLocationCache(a, false), across.GetVPLocationCache(b, false)});
}

}  // namespace Calvora

/*
 * Turns a plane about its hinge, the side it shares with its parent. Start remembers the shapes
 * only if the plane may turn, and Track does nothing without them. Each Track restores the shapes,
 * measures the angle under the mouse, and gives the plane a box turned to that angle. The help
 * line and the options bar then show the angle the plane really got.
 */
#include "engine/tools/RotateSurfaceTracker.h"

#include <cmath>

#include "engine/document/Transaction.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/CommonSides.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/MeasureText.h"

namespace Calvora {

bool RotateSurfaceTracker::CanRotate() const {
  return GetSurface().GetParent() && GetSurface().GetChildren(true).empty();
}

void RotateSurfaceTracker::Start(int, const Point<double>& point, bool hover) {
  last_ = anchor_ = point;
  if (CanRotate()) {
    // Octant 3 gives 1024 + 3 = 1027. If the plane can't turn, cursor_ stays kImpossible.
    cursor_ = CursorID{static_cast<int>(CursorID::kRotateFirst) + GetOctant(point)};
  }
  if (hover) {
    PlatformCursors::SetCursor(cursor_);
    HelperText::Get().ShowTemporary(kHelpRotatePlane);
  } else if (CanRotate()) {
    RememberShapes();
    DropMarquee();
  }
}

void RotateSurfaceTracker::Track(int modifiers, const Point<double>& point) {
  constexpr double kStep = 15;
  if (IsSamePoint(last_, point)) return;
  Tracker::Track(modifiers, point);
  if (!HasShapes()) return;

  const SurfaceBoxList restored = RestoreShapes();
  // Copied, and read only after the restore, so that it goes with the shapes from which the turn
  // starts.
  const Point<double> centre = GetSurface().GetRelations()->GetRelationsProjectionData().centre;
  double angle = MeasureBoxAngleAt(point, centre);
  // Shift rounds to whole degrees first and then cuts down to a multiple of 15: 44.6 gives 45, but
  // 44.4 gives 30.
  if (modifiers & kShift) angle = std::trunc(std::round(angle) / kStep) * kStep;

  const Transaction transaction(GetDocument());
  const SurfaceBox box = MakeRotatedSurfaceBox(&GetSurface(), angle, centre);
  PlatformCursors::SetCursor(SetBox(box, restored) ? cursor_ : CursorID::kImpossible);
  // Read back from the plane after SetBox, so the text doesn't claim an angle that was refused.
  HelperText::Get().ShowTemporary(kHelpPlaneAngle,
                                  {FormatMeasure(PlaneAngleFromBoxAngle(&GetSurface()))});
  GetDocument().GetData().NotifySettingsChanged();  // the options bar shows the angle as well
  last_ = point;
}

// The angle at which the plane would lie under the mouse: seen along the hinge, from the place
// beside the press point.
double RotateSurfaceTracker::MeasureBoxAngleAt(const Point<double>& point,
                                               const Point<double>& centre) const {
  const Surface* surface = &GetSurface();
  const SurfaceBox& box = GetPressBox();
  // The parent and the plane tell which side is the hinge; its ray comes from the press box, so it
  // stays the same during the drag.
  const VanishRay hinge =
      box.GetVanishRay(FindCommonRayForSurfaces(surface->GetParent(), surface).second);

  VanishGeometry geometry;
  ComputeVanishGeometry(centre, box, geometry);
  AnchorMeasureLine(surface, geometry.lines);
  VPMeasures way = MeasureAlongVPs(box, geometry, hinge.origin, anchor_, 1, true);
  // Without the part that leads away from the hinge, the way from the hinge's origin ends on the
  // hinge, beside the press point.
  way[GetOtherVPInSet(box.GetVPSet(), hinge.vanishPoint)] = 0;
  const Point<double> onHinge = PointFromVPMeasures(box, geometry, hinge.origin, way, 1);

  Point<double> parentCorner;
  // The angle is measured in a plane that stands across the hinge, between the point on the hinge
  // and the mouse.
  const SurfaceBox across = GetPerpendicularBoxForMeasure(surface, parentCorner);
  VanishGeometry acrossGeometry;
  ComputeVanishGeometry(centre, across, acrossGeometry);
  AnchorVanishLine(across, acrossGeometry.lines, parentCorner);
  return MeasureAngle(across, acrossGeometry, onHinge, point);
}

void RotateSurfaceTracker::Finish(int modifiers, const Point<double>& point) {
  ReshapeTracker::Finish(modifiers, point);
  HelperText::Get().Restore();
}

}  // namespace Calvora

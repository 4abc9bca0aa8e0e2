/*
 * Spans a marquee from the press to the mouse, measured on the plane and not in the picture. Start
 * saves and clears the old selection, and each Track builds a complete new one from anchor_ and
 * the mouse, so nothing adds up over a drag. When the mouse reaches a joined plane, anchor_ and
 * plane_ change together, since the one is mapped through the other. EndDrag records what is left.
 */
#include "engine/selection/MarqueeSelectTracker.h"

#include <cmath>

#include "engine/geometry/PointTransfer.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/MeasureText.h"

namespace Calvora {

void MarqueeSelectTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kCross);
    HelperText::Get().Restore();  // what a selection showed, which isn't under the mouse any more
    return;
  }
  BeginDrag(modifiers, point);
  const Transaction transaction(GetDocument());
  // Saved before it is cleared, or the selection from before the drag would be lost.
  GetMarquee().SaveSelection();
  GetMarquee().ClearSelection();
  ShowEdges();
}

void MarqueeSelectTracker::Track(int modifiers, const Point<double>& point) {
  if (!FollowMouse(modifiers, point)) return;
  FollowToSurface(point);

  const Matrix3 toPlane = plane_->GetImageToSurfaceMatrix(nullptr);
  const Point<double> start = MapPoint(anchor_, toPlane);
  Point<double> size = MapPoint(point, toPlane) - start;
  if (modifiers & kShift) {
    // The shorter side wins and each direction is kept: a drag of (30, -50) becomes (30, -30).
    const double side = std::min(std::abs(size.x), std::abs(size.y));
    size = {std::copysign(side, size.x), std::copysign(side, size.y)};
  }
  SourceImage* picture = GetDocument().GetData().GetSourceImage();
  const SurfaceSelection selection(picture, picture, plane_, {start.x, start.y, size.x, size.y},
                                   nullptr, GetMarquee().GetMultiSurface(),
                                   GetMarquee().GetClipToSurface());
  const Transaction transaction(GetDocument());
  PlatformCursors::SetCursor(GetMarquee().InstallSelection(selection) ? CursorID::kCross
                                                                      : CursorID::kImpossible);
  // The corner comes from the size used, not from the mouse, so with Shift the text gives the
  // lengths of the square.
  ShowSize(MapPoint(start + size, plane_->GetSurfaceToImageMatrix(nullptr)));
}

// Does nothing until a first selection exists, or while the mouse is over the selection's own
// plane. Otherwise the selection goes to a plane under the mouse that shares the home plane's
// relations and isn't selected.
void MarqueeSelectTracker::FollowToSurface(const Point<double>& point) {
  const SurfaceSelection* selection = GetMarquee().GetSelection();
  if (!selection) return;
  for (Surface* surface : GetDocument().GetData().GetSurfacesModeManager()->GetSurfaces()) {
    if (!IsPointInQuad(surface->GetBox().GetQuad(), point)) continue;
    if (surface == selection->GetSourceSurface()) return;
    if (surface->GetRelations() != selection->GetHomeSurface()->GetRelations() ||
        surface->IsSelected()) {
      continue;
    }
    SelectOnly(GetDocument(), surface);
    SurfaceSelection carried = *selection;
    carried.TransferToSurface(surface);
    // Needs the old plane in plane_, so it comes before the assignment.
    anchor_ = TransferPointToSurfaceByMeasure(plane_, surface, anchor_);
    plane_ = surface;
    GetMarquee().PutSelection(carried, true);
    return;
  }
}

void MarqueeSelectTracker::ShowSize(const Point<double>& corner) const {
  const SurfaceProjectionData& data =
      plane_->GetRelations()->GetRelationsProjectionData().GetProjectionData(plane_);
  if (!data.valid) return;
  HelperText::Parameters lengths;
  for (const auto& [vanish, length] :
       data.MeasureAlongVPs(anchor_, corner, SurfaceProjectionData::kMeasurementUnits, false)) {
    lengths.push_back(FormatMeasure(length));
  }
  HelperText::Get().ShowTemporary(kHelpSelectionSize, lengths);
}

void MarqueeSelectTracker::EndDrag() {
  // Start has cleared the old selection, so a drag that leaves none is recorded as a deselection.
  GetMarquee().RecordSelection(GetMarquee().GetSelection() ? MarqueeModeManager::kSelected
                                                           : MarqueeModeManager::kDeselected);
  HelperText::Get().Restore();
}

}  // namespace Calvora

/*
 * Picks the tracker for a press or a hover by what lies under the point. Measurements are tried
 * before planes, and a hit on a line goes through ChooseForLine, which also settles the selection.
 * Edit builds the tracker in each case that starts one; null means that there is nothing to drag.
 * Hovering takes the same path, but leaves the selection of measurements alone.
 */
#include "engine/measure/MeasureTool.h"

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/measure/MeasurementEditTracker.h"
#include "engine/measure/MeasurementGeometry.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

std::unique_ptr<Tracker> MeasureTool::Choose(int modifiers, const Point<double>& point,
                                             bool hover) {
  MeasurementManager& measurements = *document_.GetData().GetMeasurementManager();
  for (Measurement* measurement : measurements.GetMeasurementsSelectedFirst()) {
    const MeasurementGeometry geometry{*measurement};
    // Ends lie on the line as well, so they are tried first; an unselected measurement offers only
    // its line.
    if (measurement->IsSelected() &&
        HitTestMeasurementEnds(geometry, point, GetView().GetZoom().x) != kNoEnd) {
      return Edit(measurement, measurement->GetSurface());
    }
    if (HitTestMeasurementLine(geometry, point)) {
      return ChooseForLine(*measurement, modifiers, hover);
    }
  }
  // A press beside the measurements deselects them even when a plane is hit next.
  if (!hover) measurements.DeselectAll();
  for (Surface* surface : document_.GetData().GetSurfacesModeManager()->GetSurfaces()) {
    if (SurfaceGeometry(surface).ContainsPoint(point)) return Edit(nullptr, surface);
  }
  if (hover) PlatformCursors::SetCursor(CursorID::kArrow);
  return nullptr;
}

std::unique_ptr<Tracker> MeasureTool::ChooseForLine(Measurement& measurement, int modifiers,
                                                    bool hover) {
  MeasurementManager& measurements = *document_.GetData().GetMeasurementManager();
  const bool wasSelected = measurement.IsSelected();
  if (wasSelected && !(modifiers & kShift)) return Edit(&measurement, measurement.GetSurface());
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kSelect);
    if (!wasSelected) HelperText::Get().ShowTemporary(kHelpSelectMeasurement);
    return nullptr;
  }
  if (!wasSelected) PlatformCursors::SetCursor(CursorID::kArrow);
  if (modifiers & kShift) {
    measurements.ToggleItems({&measurement});
  } else {
    measurements.SetSelection({&measurement});
  }
  // wasSelected can be true here only with Shift, which has just taken the measurement out of the
  // selection, so no drag starts.
  return wasSelected ? nullptr : Edit(&measurement, measurement.GetSurface());
}

// The plane is highlighted, also when the mouse only passes over it.
std::unique_ptr<Tracker> MeasureTool::Edit(Measurement* measurement, Surface* plane) {
  SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
  if (planes.GetSelected() != SelectionManager::Items{plane}) planes.SetSelection({plane});
  return std::make_unique<MeasurementEditTracker>(document_, GetView(), measurement, plane);
}

}  // namespace Calvora

/*
 * Draws the document's measurements over the picture and turns clicks and keys into changes of
 * them. Adding and deleting go to the undoer as deeds, while nudging and selecting go straight to
 * the measurement manager. The layer does not redraw after its own changes: the manager's messages
 * come back through the HandleMessage overloads, which invalidate the areas concerned. Draw and
 * RefreshAround take these areas from the same function at the same zoom, and the two must stay in
 * step or parts of a line would be left behind or missing.
 */
#include "engine/measure/MeasureLayer.h"

#include <cmath>
#include <ranges>
#include <string>

#include "engine/geometry/Polygons.h"
#include "engine/measure/MeasureTool.h"
#include "engine/measure/MeasurementColors.h"
#include "engine/measure/MeasurementDeeds.h"
#include "engine/measure/MeasurementGeometry.h"
#include "engine/tools/MeasureText.h"
#include "engine/tools/SurfacesModeManager.h"
#include "engine/tools/ViewLines.h"

namespace Calvora {

namespace {

constexpr unsigned kOrderNumber = 1;

// A row of the table for nudging. The direction is the sign of the step along its axis, so left
// and up are negative.
struct ArrowKey {
  int key;
  int direction;
  bool isHorizontal;
};
constexpr ArrowKey kArrowKeys[] = {
    {kKeyLeft, -1, true}, {kKeyUp, -1, false}, {kKeyRight, 1, true}, {kKeyDown, 1, false}};

// Centres the box on the rounded middle by building it from half sizes. A text of 41 by 12 gets
// reaches of 22 and 7, and so a box of 44 by 14.
void DrawLabel(const Point<double>& middle, const std::u16string& text, PlatformDrawer& drawer) {
  const IntSize size = drawer.MeasureText(text);
  const IntPoint center = RoundPoint(middle);
  const int reachX = size.width / 2 + 2, reachY = size.height / 2 + 1;
  drawer.FillFrameRect({center.x - reachX, center.y - reachY, 2 * reachX, 2 * reachY},
                       kMeasurementBlue, kMeasurementWhite);
  drawer.DrawText(center, text);
}

}  // namespace

// Signs up for the tool and for the five kinds of measurement message. The casts pick one of the
// Listener bases, as the layer has several. The document must already have its measurement
// manager.
MeasureLayer::MeasureLayer(Document& document, LayeredView& view)
    : Layer(kOrderNumber, true), document_(document), view_(view) {
  document.GetData().AddToolListener(this);
  MeasurementManager& measurements = *document.GetData().GetMeasurementManager();
  measurements.AddListener(static_cast<Listener<AddMeasurementMessage const&>*>(this));
  measurements.AddListener(static_cast<Listener<RemoveMeasurementMessage const&>*>(this));
  measurements.AddListener(static_cast<Listener<ChangeMeasurementMessage const&>*>(this));
  measurements.AddListener(static_cast<Listener<EnableMeasurementMessage const&>*>(this));
  measurements.AddListener(static_cast<Listener<MeasurementSelectionMessage const&>*>(this));
}

// Drawing

void MeasureLayer::Draw(const XYRect& imageRect, PlatformDrawer& drawer) {
  if (!document_.GetData().GetShowMeasurements()) return;
  const Matrix3 toView = view_.GetImageToViewMatrix();
  // Those selected come last, on top.
  const MeasurementList measurements =
      document_.GetData().GetMeasurementManager()->GetMeasurementsSelectedFirst();
  for (const Measurement* measurement : measurements | std::views::reverse) {
    // The area depends on the zoom as well as on the ends, so it is worked out anew at each
    // drawing.
    const XYRect area =
        GetMeasurementArea(measurement->GetSurface(), measurement->GetEnds(), view_.GetZoom().x);
    if (Overlap(area, imageRect)) DrawMeasurement(*measurement, toView, drawer);
  }
}

void MeasureLayer::DrawMeasurement(const Measurement& measurement, const Matrix3& imageToView,
                                   PlatformDrawer& drawer) const {
  const SurfaceProjectionData* projection = FindProjection(measurement.GetSurface());
  // Without a projection for the surface there is neither a length nor an angle to show, so the
  // whole measurement is left out.
  if (!projection) return;
  const MeasurementGeometry geometry{measurement, imageToView};
  const Segment ends = geometry.GetEnds();
  // Worked out from the ends in the image and only then moved to the view, as is the length below.
  // The zoom is passed along for the marker.
  const AngleMarker marker = ComputeAngleMarker(measurement.GetSurface(), measurement.GetEnds(),
                                                *projection, view_.GetZoom().x);
  Segment markerLine;
  TransformSegment(marker.line, markerLine, imageToView);
  // With its own tool, only what is selected stands out.
  const bool isFull =
      measurement.IsSelected() || document_.GetData().GetEditingMode() != EditingMode::kMeasure;

  // A wide blue line with a thin white one on top gives a white line with blue edges. Measurements
  // not drawn in full keep the plain blue line and get no marker line.
  drawer.SetPenWidth(3);
  drawer.SetColor(kMeasurementBlue);
  if (isFull) DrawSegment(markerLine, drawer);
  DrawSegment(ends, drawer);
  drawer.SetPenWidth(1);
  if (isFull) {
    drawer.SetColor(kMeasurementWhite);
    DrawSegment(markerLine, drawer);
    DrawSegment(ends, drawer);
  }
  // Either label may have no place, and is then left out. Both are drawn before the handles, which
  // therefore lie on top.
  const LabelPlaces places = PlaceLabels(ends);
  if (places.length) {
    DrawLabel(*places.length, FormatMeasure(GetMeasuredLength(*projection, measurement.GetEnds())),
              drawer);
  }
  if (places.angle) DrawLabel(*places.angle, FormatMeasure(marker.angle, 1) + u'\u00B0', drawer);
  if (!isFull) return;
  for (const auto& [id, box] : GetMeasurementHandles(geometry)) {
    // Only the corner is rounded. The size is cut to whole numbers on its own, so it does not
    // change with the place of the handle.
    const IntPoint corner = RoundPoint({box.x, box.y});
    drawer.FillFrameOval(
        {corner.x, corner.y, static_cast<int>(box.width), static_cast<int>(box.height)},
        kMeasurementBlue, kMeasurementWhite);
  }
}

// Mouse and keys

bool MeasureLayer::HandleMouse(int, const Point<double>&) {
  DocumentData& data = document_.GetData();
  if (!IsEnabled() || data.GetTool() != ToolID::kMeasure) return false;
  const std::vector<Surface*> planes = data.GetSurfacesModeManager()->GetSurfaces();
  // Looks at the first plane only, and leaves the click to others if that one is not selected.
  if (planes.empty() || !planes.front()->IsSelected()) return false;
  data.GetMeasurementManager()->DeselectAll();
  const Quad& quad = planes.front()->GetBox().GetQuad();
  std::vector<std::unique_ptr<Measurement>> sides;
  // Both measurements start at corner 0 and run to corners 1 and 2. They go into one deed, which
  // takes them over.
  for (const int corner : {1, 2}) {
    sides.push_back(std::make_unique<Measurement>(planes.front(), quad[0], quad[corner]));
  }
  data.GetUndoer().AddDeed(std::make_shared<AddMeasurementDeed>(document_, std::move(sides)));
  return true;
}

std::unique_ptr<Tracker> MeasureLayer::MakeTool(const Point<double>&, bool) {
  if (document_.GetData().GetEditingMode() != EditingMode::kMeasure) return nullptr;
  return std::make_unique<MeasureTool>(document_, view_);
}

bool MeasureLayer::HandleKey(const KeyEvent& event) {
  DocumentData& data = document_.GetData();
  if (data.GetEditingMode() != EditingMode::kMeasure) return false;
  // Arrows come before the test for a press below, because the manager is told of presses, repeats
  // and releases alike.
  for (const auto& [key, direction, isHorizontal] : kArrowKeys) {
    if (key != event.key) continue;
    using Manager = MeasurementManager;
    // Shift sets the size of the step and Control the kind of change, so they combine. Shift with
    // Left moves by (-10, 0); Control with Up rotates with a step of -1.
    const double step = direction * ((event.modifiers & kShift) ? 10 : 1);
    const Manager::NudgeMode mode = !(event.modifiers & kControl) ? Manager::NudgeMode::kMove
                                    : isHorizontal                ? Manager::NudgeMode::kLength
                                                                  : Manager::NudgeMode::kRotate;
    const Manager::KeyPhase phase = event.kind == KeyEvent::kRepeated ? Manager::KeyPhase::kRepeat
                                    : event.kind == KeyEvent::kReleased
                                        ? Manager::KeyPhase::kRelease
                                        : Manager::KeyPhase::kPress;
    data.GetMeasurementManager()->NudgeSelected(
        mode, step, isHorizontal ? Point<double>{step, 0} : Point<double>{0, step}, phase);
    return true;
  }
  if (event.kind != KeyEvent::kPressed) return false;
  // Returns for every key held with Control, so Control with Delete or Backspace removes nothing.
  if (event.modifiers & kControl) return HandleCommandKey(event.key);
  if (event.key == kKeyBackspace || event.key == kKeyDelete) DeleteSelected();
  return false;  // other layers delete things of their own
}

bool MeasureLayer::HandleCommandKey(int key) {
  MeasurementManager& measurements = *document_.GetData().GetMeasurementManager();
  // Other keys are reported as not handled, so that they stay free for other commands.
  if (key != 'A' && key != 'D') return false;
  key == 'A' ? measurements.SelectAll() : measurements.DeselectAll();
  return true;
}

void MeasureLayer::DeleteSelected() {
  MeasurementList selected = MeasurementManager::ToMeasurementList(
      document_.GetData().GetMeasurementManager()->GetSelected());
  // With nothing selected no deed is made, so the undoer gets no empty step.
  if (selected.empty()) return;
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<RemoveMeasurementDeed>(document_, std::move(selected)));
}

// Notices

void MeasureLayer::HandleMessage(ToolID const tool) {
  FrameworkView& frameworkView = view_.GetFrameworkView();
  // Invalidates all that is visible instead of single areas, since the look of a measurement
  // depends on more than its own data.
  if (tool == ToolID::kMeasure) frameworkView.InvalidateImageRect(frameworkView.GetVisibleRect());
}

void MeasureLayer::HandleMessage(AddMeasurementMessage const& message) {
  Refresh(message.measurements);
}
void MeasureLayer::HandleMessage(RemoveMeasurementMessage const& message) {
  // The removed measurements must still exist when this message arrives, because Refresh reads
  // their surfaces and ends.
  Refresh(message.measurements);
}
void MeasureLayer::HandleMessage(EnableMeasurementMessage const& message) {
  Refresh(message.measurements);
}
void MeasureLayer::HandleMessage(MeasurementSelectionMessage const& message) {
  Refresh(message.measurements);
}

void MeasureLayer::HandleMessage(ChangeMeasurementMessage const& message) {
  // Both the new and the previous place need drawing again, or the line would stay visible where
  // it was.
  for (const auto& [measurement, previousEnds] : message.changes) {
    RefreshAround(measurement->GetSurface(), measurement->GetEnds());
    RefreshAround(measurement->GetSurface(), previousEnds);
  }
}

void MeasureLayer::Refresh(const MeasurementList& measurements) {
  for (const Measurement* measurement : measurements) {
    RefreshAround(measurement->GetSurface(), measurement->GetEnds());
  }
}

void MeasureLayer::RefreshAround(const Surface* surface, const Segment& ends) {
  // Draw shows nothing under the same condition, so there is nothing to refresh.
  if (!document_.GetData().GetShowMeasurements()) return;
  view_.GetFrameworkView().InvalidateImageRect(
      GetMeasurementArea(surface, ends, view_.GetZoom().x));
}

}  // namespace Calvora

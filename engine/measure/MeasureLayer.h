// Shows the measurements with their lengths and angles, offers the measure tool, and has the keys
// that select, move and delete measurements.
#pragma once

#include "engine/document/Document.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/tools/LayeredView.h"

namespace Calvora {

// Connects the view with the document's measurement manager. It holds no measurements itself: Draw
// asks the manager for them each time, and input is turned into deeds or calls on the manager. The
// Listener bases bring back the news of every such change, for which the matching HandleMessage
// invalidates part of the view.
class MeasureLayer final : public Layer,
                           public Listener<ToolID const>,
                           public Listener<AddMeasurementMessage const&>,
                           public Listener<RemoveMeasurementMessage const&>,
                           public Listener<ChangeMeasurementMessage const&>,
                           public Listener<EnableMeasurementMessage const&>,
                           public Listener<MeasurementSelectionMessage const&> {
 public:
  MeasureLayer(Document& document, LayeredView& view);

  void Draw(const XYRect& imageRect, PlatformDrawer& drawer) override;
  // Measures the two sides of the selected plane.
  bool HandleMouse(int modifiers, const Point<double>& point) override;
  // Gives null outside the measure mode.
  std::unique_ptr<Tracker> MakeTool(const Point<double>& point, bool flag) override;
  // The result tells whether the key was used up. Delete and Backspace give false even after
  // removing measurements.
  bool HandleKey(const KeyEvent& event) override;

  void HandleMessage(ToolID const tool) override;
  void HandleMessage(AddMeasurementMessage const& message) override;
  void HandleMessage(RemoveMeasurementMessage const& message) override;
  // Unlike the other messages, this one carries the previous ends, which are refreshed too.
  void HandleMessage(ChangeMeasurementMessage const& message) override;
  void HandleMessage(EnableMeasurementMessage const& message) override;
  void HandleMessage(MeasurementSelectionMessage const& message) override;

 private:
  void DrawMeasurement(const Measurement& measurement, const Matrix3& imageToView,
                       PlatformDrawer& drawer) const;
  bool HandleCommandKey(int key);
  void DeleteSelected();
  void Refresh(const MeasurementList& measurements);
  void RefreshAround(const Surface* surface, const Segment& ends);

  // Both are held by reference and must outlive the layer.
  Document& document_;
  LayeredView& view_;
};

}  // namespace Calvora

// Turn the mouse into dabs. A move lays one dab at the mouse at once; those between the moves are
// laid a little later, while the mouse rests or when the button is let go, so that a fast stroke is
// continuous and the brush still keeps up with the hand.
//
// Hovering shows what a dab would do here.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/document/Document.h"
#include "engine/selection/BrushModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "engine/tools/Layer.h"
#include "engine/tools/Tracker.h"

namespace Calvora {

// The first plane at an image point, which becomes the only selected one unless it is selected
// already. Null: there is none.
Surface* SelectPlaneAt(Document& document, const Point<double>& point);

class CloneBrushingTracker : public IdleTracker, private DabSource {
 public:
  CloneBrushingTracker(Document& document, LayeredView& view, IdleLayer& layer,
                       BrushModeManager& manager);
  ~CloneBrushingTracker() override;  // ends a stroke whose end got lost

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  // With Shift the stroke keeps to one direction of the plane, until Shift is let go.
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;
  void Idle() override;

 protected:
  virtual void Hover(const Point<double>& point);

  // Shows the preview on a plane.
  void ShowPreview(Surface* plane, const Point<double>& point);

  Document& GetDocument() const { return document_; }

 private:
  enum class AxisLock { kUndecided, kAlongX, kAlongY, kReleased };

  bool IsStroking() const { return manager_.GetDabSource() == this; }
  Surface* FindPlaneUnderPoint(const Point<double>& point) const;
  Point<double> LockToAxis(bool shift, const Point<double>& center, const Point<double>& anchor);
  bool LaySegments();  // false: it is time to look after the mouse, and some are left
  void DabAlongSegment(const Segment& segment);
  void LayPendingDabs() override;

  Document& document_;
  BrushModeManager& manager_;
  AxisLock axisLock_ = AxisLock::kUndecided;
  std::vector<Point<double>> pending_;  // the stroke's points in the picture
  std::size_t next_ = 0;                // where the first segment without dabs starts
};

class PaintBrushingTracker final : public CloneBrushingTracker {
 public:
  PaintBrushingTracker(Document& document, LayeredView& view, IdleLayer& layer,
                       PaintBrushModeManager& manager)
      : CloneBrushingTracker(document, view, layer, manager), manager_(manager) {}

 protected:
  void Hover(const Point<double>& point) override;

 private:
  PaintBrushModeManager& manager_;
};

}  // namespace Calvora

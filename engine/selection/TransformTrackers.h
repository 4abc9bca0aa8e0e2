// Turn and scale the floating selection on its plane.
#pragma once

#include <optional>

#include "engine/selection/SelectionTracker.h"

namespace Calvora {

class MarqueeRotateTracker final : public SelectionTracker {
 public:
  MarqueeRotateTracker(Document& document, LayeredView& view) : SelectionTracker(document, view) {}
  ~MarqueeRotateTracker() override { EndUnfinishedDrag(); }

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  void EndDrag() override;

  std::optional<SurfaceSelection> press_;  // the selection at the press
  double turn_ = 0;                        // since then, in degrees; also more than once round
};

// Drags a handle. The one across from it stays, or with Alt the centre; Shift keeps the
// proportions.
class MarqueeScaleTracker final : public SelectionTracker {
 public:
  MarqueeScaleTracker(Document& document, LayeredView& view) : SelectionTracker(document, view) {}
  ~MarqueeScaleTracker() override { EndUnfinishedDrag(); }

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  void EndDrag() override;
  Surface* FindOtherSurface(const Point<double>& point) const;
  Point<double> GetScale(Point<double> way, int modifiers) const;

  std::optional<SurfaceSelection> press_;  // the selection at the press, carried along
  NodeID handle_ = kNoNode;
  Point<double> fixedPoint_;  // where the handle across from the dragged one stays
};

}  // namespace Calvora

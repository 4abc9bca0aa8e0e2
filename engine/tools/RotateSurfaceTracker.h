// Turns a torn-off plane about the side where it meets its parent.
#pragma once

#include "engine/tools/SurfaceTracker.h"

namespace Calvora {

class RotateSurfaceTracker final : public ReshapeTracker {
 public:
  RotateSurfaceTracker(Document& document, Surface& surface, LayeredView& view)
      : ReshapeTracker(document, surface, view) {}

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;

 private:
  // Planes that hang from this one would lose their hold.
  bool CanRotate() const;

  double MeasureBoxAngleAt(const Point<double>& point, const Point<double>& centre) const;

  CursorID cursor_ = CursorID::kImpossible;
};

}  // namespace Calvora

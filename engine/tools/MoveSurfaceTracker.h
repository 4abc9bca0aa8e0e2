// Slides a plane within itself, along its own perspective.
#pragma once

#include "engine/tools/SurfaceTracker.h"

namespace Calvora {

class MoveSurfaceTracker final : public ReshapeTracker {
 public:
  MoveSurfaceTracker(Document& document, Surface& surface, LayeredView& view)
      : ReshapeTracker(document, surface, view) {}

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  bool moving_ = false;  // a click may shake a little without moving anything
};

}  // namespace Calvora

// Moves one side of a plane.
#pragma once

#include "engine/tools/SurfaceTracker.h"

namespace Calvora {

class ResizeSurfaceTracker final : public ReshapeTracker {
 public:
  ResizeSurfaceTracker(Document& document, Surface& surface, LayeredView& view)
      : ReshapeTracker(document, surface, view) {}

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;

 private:
  // Found once in Start and kept for the whole drag, so passing over another handle doesn't change
  // the side.
  NodeID handle_ = kNoNode;
  // Kept so that Track can return to it after showing kImpossible.
  CursorID cursor_ = CursorID::kImpossible;
};

}  // namespace Calvora

// Drags a corner of a plane. The sides through it, and the vanishing points they run to, follow.
#pragma once

#include "engine/tools/SurfaceTracker.h"

namespace Calvora {

class EditSurfaceTracker final : public ReshapeTracker {
 public:
  // Null, with the cursor that says so, when a dragged corner would pull the plane's network apart.
  static std::unique_ptr<Tracker> MakeFor(Document& document, Surface& surface, LayeredView& view);

  // With alongSides, as with Shift, the corner moves in one of the plane's directions only.
  EditSurfaceTracker(Document& document, Surface& surface, LayeredView& view, bool alongSides)
      : ReshapeTracker(document, surface, view), alongSides_(alongSides) {}
  ~EditSurfaceTracker() override;

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  Point<double> GetCornerOffset(const Point<double>& point, bool oneDirection) const;
  SurfaceBox MakeBoxWithCorner(const Point<double>& offset) const;

  bool alongSides_;
  bool restoresCalcProjection_ = false;
  int modifiers_ = 0;
  NodeID handle_ = kNoNode;
  Point<double> handlePoint_;
};

}  // namespace Calvora

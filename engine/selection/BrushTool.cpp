/*
 * Chooses what the mouse does in clone stamp mode. With Alt over a plane, Choose hands out a
 * tracker that puts the source footprint under the mouse; without Alt, once a footprint exists, it
 * hands out the brushing tracker that previews or paints. In the remaining cases it returns null,
 * and a press then commits the brush and drops the footprint. Both trackers work through the
 * document's clone manager, so the footprint set by the first is the one the second starts from.
 */
#include "engine/selection/BrushTool.h"

#include <algorithm>

#include "engine/document/Transaction.h"
#include "engine/selection/BrushingTrackers.h"
#include "engine/selection/CloneBrushModeManager.h"
#include "engine/tools/PlatformCursors.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

// Puts the source of the clone stamp where the mouse is.
class SetCloneBrushSourceTracker final : public Tracker {
 public:
  SetCloneBrushSourceTracker(Document& document, Surface& plane, LayeredView& view)
      : Tracker(view),
        document_(document),
        plane_(plane),
        manager_(*document.GetData().GetCloneBrushModeManager()) {}

  void Start(int /*modifiers*/, const Point<double>& /*point*/, bool hover) override {
    if (hover) return PlatformCursors::SetCursor(CursorID::kCross);
    const Transaction transaction(document_);
    manager_.CommitBrush(true, true);
  }

  void Track(int modifiers, const Point<double>& point) override {
    // The tracker holds the plane by reference for the whole drag, so it first makes sure that the
    // document still has it. The check compares addresses and reads nothing from the plane.
    if (!IsPlaneThere()) return;
    Tracker::Track(modifiers, point);
    const Transaction transaction(document_);
    manager_.SetBrushSelection(
        manager_.MakeFootprint(plane_, point, manager_.ComputeBrushSize(point, plane_)));
  }

  void Finish(int /*modifiers*/, const Point<double>& /*point*/) override {}

 private:
  bool IsPlaneThere() const {
    const SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
    return std::any_of(planes.SurfacesBegin(), planes.SurfacesEnd(),
                       [&](const auto& surface) { return surface.get() == &plane_; });
  }

  Document& document_;
  Surface& plane_;
  CloneBrushModeManager& manager_;
};

}  // namespace

std::unique_ptr<Tracker> BrushTool::Choose(int modifiers, const Point<double>& point, bool hover) {
  CloneBrushModeManager& manager = *document_.GetData().GetCloneBrushModeManager();
  if (modifiers & kAlt) {
    if (Surface* plane = SelectPlaneAt(document_, point)) {
      return std::make_unique<SetCloneBrushSourceTracker>(document_, *plane, GetView());
    }
    // From here it goes on to the end: with Alt beside the planes a press drops the footprint,
    // while hovering only deselects.
    document_.GetData().GetSurfacesModeManager()->DeselectAll();
  } else if (const SurfaceSelection* footprint = manager.GetBrushSelection()) {
    if (!IsPointInQuad(footprint->GetSourceQuad(true), point)) SelectPlaneAt(document_, point);
    return std::make_unique<CloneBrushingTracker>(document_, GetView(), layer_, manager);
  }
  PlatformCursors::SetCursor(CursorID::kArrow);
  if (!hover) {
    const Transaction transaction(document_);
    manager.CommitBrush(true, true);
  }
  return nullptr;
}

}  // namespace Calvora

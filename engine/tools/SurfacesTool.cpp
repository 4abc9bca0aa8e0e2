/*
 * Decides, for a mouse event in plane editing, which tracker takes it. Choose asks the planes one
 * by one in the order of the manager's GetSurfaces, and the first that claims the event ends the
 * search. Which of the three helpers is asked depends on whether the plane is selected and whether
 * a tear-off is wanted. The same path serves hovering and pressing, so the selection and the root
 * are changed only when hover is false.
 */
#include "engine/tools/SurfacesTool.h"

#include "engine/tools/CreateSurfaceTracker.h"
#include "engine/tools/EditSurfaceTracker.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/MoveSurfaceTracker.h"
#include "engine/tools/ResizeSurfaceTracker.h"
#include "engine/tools/RotateSurfaceTracker.h"
#include "engine/tools/TearOffSurfaceTool.h"

namespace Calvora {

namespace {

// Handles with even numbers are corners and those with odd numbers are sides. kNoNode is ruled out
// first, so that its own value can't pass for a corner.
bool IsCorner(NodeID handle) { return handle != kNoNode && handle % 2 == 0; }

bool CanRotateInNetwork(const Surface& surface) {
  SurfaceRelationsProjectionData& network = surface.GetRelations()->GetRelationsProjectionData();
  return network.cameraStatus == SurfaceRelationsProjectionData::kSolved &&
         network.GetProjectionData(&surface).valid;
}

bool IsAlone(const Surface& surface) {
  return surface.GetRelations()->ClassifyNetwork() == SurfaceRelations::kSinglePlane;
}

}  // namespace

std::unique_ptr<Tracker> SurfacesTool::Choose(int modifiers, const Point<double>& point,
                                              bool hover) {
  SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
  const auto create = [&] { return std::make_unique<CreateSurfaceTracker>(document_, GetView()); };
  // Once a first corner is set, the planes under the mouse are not asked, so that new corners can
  // be set on top of them.
  if (!planes.GetCreationNodes().empty()) return create();

  const ToolID tool = document_.GetData().GetTool();
  const bool tearsOff = (modifiers & kControl) || tool == ToolID::kCreatePlane;
  for (Surface* surface : planes.GetSurfaces()) {
    const SurfaceGeometry geometry(surface);
    const NodeID handle =
        surface->IsSelected() ? geometry.HitTestHandle(point, GetView().GetZoom().x) : kNoNode;
    const Event event{modifiers, point, hover, *surface, geometry, handle};
    Choice choice = !surface->IsSelected() ? ChooseForUnselected(event)
                    : tearsOff             ? ChooseTearOff(event)
                                           : ChooseForSelected(event);
    // This tests the optional, not the pointer in it. A helper that returns nullptr has claimed
    // the event without needing a tracker, and the search ends; only std::nullopt lets the next
    // plane, or the creation of a new one, have its turn.
    if (choice) return std::move(*choice);
  }
  if (tool == ToolID::kCreatePlane) return create();
  if (tool == ToolID::kEditPlane) {
    PlatformCursors::SetCursor(CursorID::kArrow);
    if (!hover) planes.DeselectAll();
  }
  return nullptr;
}

SurfacesTool::Choice SurfacesTool::ChooseForUnselected(const Event& event) {
  if (!event.geometry.ContainsPoint(event.point)) return std::nullopt;
  if (event.hover) {
    PlatformCursors::SetCursor(CursorID::kSelect);
    HelperText::Get().ShowTemporary(kHelpSelectPlane);
    return nullptr;
  }
  PlatformCursors::SetCursor(CursorID::kArrow);
  SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
  if (event.modifiers & kShift) {
    planes.ToggleItems({&event.surface});
  } else {
    planes.SetSelection({&event.surface});
  }
  // The press that selects a plane can go straight on to drag it, but only if no other plane is
  // joined to it.
  if (!IsAlone(event.surface)) return nullptr;
  return std::make_unique<MoveSurfaceTracker>(document_, event.surface, GetView());
}

SurfacesTool::Choice SurfacesTool::ChooseForSelected(const Event& event) {
  Surface& surface = event.surface;
  // Handles are tested before the plane's inside, because part of a handle lies beyond the
  // outline.
  if (IsCorner(event.handle)) {
    return EditSurfaceTracker::MakeFor(document_, surface, GetView());
  }
  if (event.handle != kNoNode) {
    if (!(event.modifiers & kAlt)) {
      return std::make_unique<ResizeSurfaceTracker>(document_, surface, GetView());
    }
    if (CanRotateInNetwork(surface)) {
      return std::make_unique<RotateSurfaceTracker>(document_, surface, GetView());
    }
    PlatformCursors::SetCursor(CursorID::kImpossible);
    return nullptr;
  }
  if (!event.geometry.ContainsPoint(event.point)) return std::nullopt;
  if (event.modifiers & kShift) {
    if (event.hover) {
      PlatformCursors::SetCursor(CursorID::kSelect);
    } else {
      document_.GetData().GetSurfacesModeManager()->ToggleItems({&surface});
    }
    return nullptr;
  }
  if (IsAlone(surface)) return std::make_unique<MoveSurfaceTracker>(document_, surface, GetView());
  if (event.hover) PlatformCursors::SetCursor(CursorID::kArrow);
  return nullptr;
}

SurfacesTool::Choice SurfacesTool::ChooseTearOff(const Event& event) {
  Surface& surface = event.surface;
  if (event.handle != kNoNode) {
    // Corners come here as well as sides; the tool that is made tells them apart itself.
    return std::make_unique<TearOffSurfaceTool>(document_, surface, GetView());
  }
  const bool canBecomeRoot = surface.GetRelations()->GetRootSurface() != &surface;
  if (!(event.modifiers & kAlt) || !canBecomeRoot || !event.geometry.ContainsPoint(event.point)) {
    return std::nullopt;
  }
  // While hovering, the event is claimed all the same, so that no plane below reacts to it.
  if (!event.hover) document_.GetData().GetSurfacesModeManager()->MakeRoot(&surface);
  return nullptr;
}

}  // namespace Calvora

/*
 * Starts the dragging of a new plane out of a selected one. The tool sends odd handles, the sides,
 * to TearOffSurfaceTracker and corners to ordinary editing. The tracker then picks the kind of
 * tear-off from the vanishing points that the network knows and those that the parent has itself.
 */
#include "engine/tools/TearOffSurfaceTool.h"

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/tools/EditSurfaceTracker.h"
#include "engine/tools/TearOffTrackers.h"

namespace Calvora {

std::unique_ptr<Tracker> TearOffSurfaceTool::Choose(int, const Point<double>& point, bool) {
  const NodeID handle = SurfaceGeometry(&surface_).HitTestHandle(point, GetView().GetZoom().x);
  if (handle == kNoNode) return nullptr;
  if (handle % 2) return std::make_unique<TearOffSurfaceTracker>(document_, surface_, GetView());
  return EditSurfaceTracker::MakeFor(document_, surface_, GetView());
}

std::unique_ptr<Tracker> TearOffSurfaceTracker::Choose(int, const Point<double>& point, bool) {
  const NodeID side = SurfaceGeometry(&parent_).HitTestHandle(point, GetView().GetZoom().x);
  const bool hingeVanishes = !parent_.GetBox().GetVanishRay(side).spoofed;
  const int ownVPs = parent_.GetBox().CountRealVPs();

  const auto parallel = [&] {
    return std::make_unique<TearOffParallelSurfaceTracker>(document_, parent_, GetView(), side);
  };
  const auto toVP = [&](bool free) {
    return std::make_unique<TearOffToVanishPointTracker>(document_, parent_, GetView(), side, free);
  };
  const auto toTwoVPs = [&] {
    return std::make_unique<TearOffTo2VanishPointsTracker>(document_, parent_, GetView(), side);
  };
  // Takes the network's count first, then the parent's own. With two known and one of them the
  // parent's, a side that really vanishes leads to toTwoVPs and another side to toVP(true). Null
  // means that no tear-off starts.
  switch (parent_.GetRelations()->GetKnownVPCount()) {
    case 0:
      return toVP(true);
    case 1:
      if (ownVPs == 0) return toVP(true);
      if (ownVPs == 2) return nullptr;
      if (hingeVanishes) return toVP(false);
      return parallel();
    case 2:
      if (ownVPs == 2) return toVP(false);
      if (ownVPs == 0) return nullptr;
      if (hingeVanishes) return toTwoVPs();
      return toVP(true);
    default:
      return toTwoVPs();
  }
}

}  // namespace Calvora

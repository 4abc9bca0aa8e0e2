/*
 * Records a network's tree, boxes and units as plain values, and later puts them back onto the
 * planes that still live. Links refer to planes by position instead of by pointer, so a single
 * check for each plane tells which links can be restored. Restoring goes in a fixed order: the
 * tree, the boxes, the units, and last the vanishing points.
 */
#include "engine/document/NetworkState.h"

#include <algorithm>

namespace Calvora {

NetworkState::NetworkState(const SurfaceRelations& network)
    : gridSize_(network.GetGridSize()), measureLength_(network.GetMeasureLength()) {
  const std::vector<Surface*> surfaces = network.GetSurfaces(false);
  const auto positionOf = [&](const Surface* surface) -> std::size_t {
    return std::find(surfaces.begin(), surfaces.end(), surface) - surfaces.begin();
  };
  for (std::size_t parent = 0; parent < surfaces.size(); ++parent) {
    Surface* surface = surfaces[parent];
    planes_.push_back({surface, surface->GetSerial(), surface->GetBox()});
    for (const Surface* child : surface->GetChildren(false)) {
      links_.push_back({positionOf(child), parent});
    }
  }
}

void NetworkState::Restore(SurfaceRelations& network) const {
  const std::vector<Surface*> members = network.GetSurfaces(false);
  std::vector<Surface*> surfaces;  // by position in planes_; null for one that has died
  for (const Plane& plane : planes_) {
    // The search comes first: the serial may be read only through a pointer that is still a
    // member, since another one may point to freed memory.
    const bool alive = std::find(members.begin(), members.end(), plane.surface) != members.end() &&
                       plane.surface->GetSerial() == plane.serial;
    surfaces.push_back(alive ? plane.surface : nullptr);
  }
  std::vector<Surface*> newer;
  for (const Surface* parent : members) {
    for (Surface* child : parent->GetChildren(false)) {
      if (std::find(surfaces.begin(), surfaces.end(), child) == surfaces.end()) {
        newer.push_back(child);
      }
    }
  }

  // All recorded planes are detached before any is attached, so the old and new trees never mix,
  // and attaching in the recorded order brings back the order of siblings.
  for (std::size_t i = 0; i < surfaces.size(); ++i) {
    if (surfaces[i]) surfaces[i]->SetParent(nullptr);
  }
  for (const Link& link : links_) {
    if (surfaces[link.child] && surfaces[link.parent]) {
      surfaces[link.child]->SetParent(surfaces[link.parent]);
    }
  }
  for (std::size_t i = 0; i < surfaces.size(); ++i) {
    if (surfaces[i]) surfaces[i]->SetBox(planes_[i].box, true);
  }
  // Setting the same parent again moves the plane behind the siblings that were just attached.
  for (Surface* surface : newer) surface->SetParent(surface->GetParent());
  network.SetGridSize(gridSize_);
  if (!network.GetLinkMeasureWithGridSize()) network.SetMeasureLength(measureLength_);
  network.UpdateVPLocations();
}

}  // namespace Calvora

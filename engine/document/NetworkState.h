// All that a change of a network's root changes: how its planes hang from one another, their
// shapes, and the units.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

class NetworkState {
 public:
  explicit NetworkState(const SurfaceRelations& network);

  // Planes that have died since are passed over. Those that joined since, and wait for their step
  // to be made again, stay behind their siblings.
  void Restore(SurfaceRelations& network) const;

 private:
  struct Plane {
    Surface* surface;
    std::uint64_t serial;  // tells the plane from a later one at the same address
    SurfaceBox box;
  };
  struct Link {  // by position in planes_
    std::size_t child;
    std::size_t parent;
  };

  std::vector<Plane> planes_;
  std::vector<Link> links_;  // earlier children first: their order tells how the tree is walked
  double gridSize_;
  double measureLength_;
};

}  // namespace Calvora

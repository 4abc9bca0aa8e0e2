// Copies of plane shapes, to go back to.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/geometry/SurfaceBox.h"

namespace Calvora {

class Surface;

// The shapes of a network's enabled planes at one moment, in network order. It may outlive the
// planes: one that has died since is passed over.
class SurfaceBoxSnapshot {
 public:
  struct Entry {
    Surface* surface;
    std::uint64_t serial;        // tells the plane from a later one at the same address
    std::uint64_t parentSerial;  // 0 for a root: angles are told from the parent
    SurfaceBox box;
  };

  // centre is the network's principal point.
  explicit SurfaceBoxSnapshot(const Point<double>& centre) : centre_(centre) {}

  void Add(Surface* surface);

  // The shape that the plane had, or null.
  const SurfaceBox* Find(const Surface* surface) const;

  const std::vector<Entry>& GetEntries() const { return entries_; }

  // The shape of an entry as it has to be told now, when the plane hangs from another one since.
  SurfaceBox GetBoxForParent(const Entry& entry, const Surface* parent) const;

 private:
  Point<double> centre_;
  std::vector<Entry> entries_;
};

// Planes that an operation has changed, each with the shape it had before. Empty: no change.
struct SurfaceBoxChange {
  Surface* surface;
  SurfaceBox before;
};
using SurfaceBoxList = std::vector<SurfaceBoxChange>;

}  // namespace Calvora

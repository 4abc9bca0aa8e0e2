/*
 * Stores plane shapes with the serials of plane and parent, finds them again, and restates a shape
 * when the plane's parent has changed since.
 */
#include "engine/geometry/SurfaceBoxSnapshot.h"

#include <algorithm>

#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/Surface.h"

namespace Calvora {

void SurfaceBoxSnapshot::Add(Surface* surface) {
  const Surface* parent = surface->GetParent();
  entries_.push_back(
      {surface, surface->GetSerial(), parent ? parent->GetSerial() : 0, surface->GetBox()});
}

SurfaceBox SurfaceBoxSnapshot::GetBoxForParent(const Entry& entry, const Surface* parent) const {
  const SurfaceBox& box = entry.box;
  if ((parent ? parent->GetSerial() : 0) == entry.parentSerial) return box;
  if (!parent) {
    const EVanishPoint cached = box.GetCachedVP();
    // A root has no angle, and its remembered vanishing point goes back to where the sides run.
    return box.WithAngle(SurfaceBox::kNoAngle, cached, box.GetVPLocationCache(cached, false));
  }
  // Links between planes are only ever turned round: the parent was a child of this plane.
  const SurfaceBox* parentBox = Find(parent);
  return MakeChildOfFormerChild(box, parentBox ? *parentBox : parent->GetBox(), centre_);
}

const SurfaceBox* SurfaceBoxSnapshot::Find(const Surface* surface) const {
  const auto found = std::find_if(entries_.begin(), entries_.end(), [=](const Entry& entry) {
    // Only the plane asked about is dereferenced, so it must be alive. The stored pointer is
    // merely compared, as its plane may be gone.
    return entry.surface == surface && entry.serial == surface->GetSerial();
  });
  return found == entries_.end() ? nullptr : &found->box;
}

}  // namespace Calvora

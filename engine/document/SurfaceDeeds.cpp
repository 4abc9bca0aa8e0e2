/*
 * Pairs each edit with its reverse. Steps that add or remove planes pass ownership to and from the
 * plane manager, while those for shapes and roots hold two snapshots of a network and put one of
 * them back. Where the selection is involved, redo sets it before the planes change and undo
 * after, so that undo mirrors redo.
 */
#include "engine/document/SurfaceDeeds.h"

#include <algorithm>
#include <utility>

#include "engine/document/Document.h"

namespace Calvora {

// surface_ is declared before removed_, so the plain pointer is taken before the move empties the
// parameter.
AddSurfaceDeed::AddSurfaceDeed(Document& document, std::unique_ptr<Surface> surface)
    : SelectionDeed(document, 0, false), surface_(surface.get()), removed_(std::move(surface)) {}

void AddSurfaceDeed::Apply() {
  SelectionDeed::Apply();
  // Moving from removed_ leaves it null, which marks the plane as being in the document.
  if (removed_) GetPlanes().AddSurface(std::move(removed_));
}

void AddSurfaceDeed::Revert() {
  if (!removed_) removed_ = GetPlanes().RemoveSurface(surface_, false);
  SelectionDeed::Revert();
}

RemoveSurfaceDeed::RemoveSurfaceDeed(Document& document, std::vector<Surface*> surfaces)
    : SelectionDeed(document, 0, false), surfaces_(std::move(surfaces)) {
  const auto serial = [](const Surface* surface) { return surface->GetSerial(); };
  std::ranges::sort(surfaces_, {}, serial);
  // unique only drops neighbours, so it needs the sort: planes with serials 4, 2, 4 become 2, 4.
  const auto repeated = std::ranges::unique(surfaces_);
  surfaces_.erase(repeated.begin(), repeated.end());
}

RemoveSurfaceDeed::RemoveSurfaceDeed(Document& document,
                                     std::vector<std::unique_ptr<Surface>> removed)
    : SelectionDeed(document, 0, true), removed_(std::move(removed)) {
  for (const auto& surface : removed_) surfaces_.push_back(surface.get());
}

void RemoveSurfaceDeed::Apply() {
  SelectionDeed::Apply();
  removed_.reserve(surfaces_.size());
  for (Surface* surface : surfaces_) {
    if (auto removed = GetPlanes().RemoveSurface(surface, false)) {
      removed_.push_back(std::move(removed));
    }
  }
}

void RemoveSurfaceDeed::Revert() {
  for (auto& surface : removed_) {
    if (surface) GetPlanes().AddSurface(std::move(surface));
  }
  // The moves left null pointers behind; without clearing, the next removal would append after
  // them.
  removed_.clear();
  SelectionDeed::Revert();
}

EditSurfaceDeed::EditSurfaceDeed(Document& document, SurfaceBoxSnapshot before,
                                 const std::shared_ptr<SurfaceRelations>& network)
    : SelectionDeed(document, 0, true),
      network_(network),
      before_(std::move(before)),
      after_(network->GetBoxSnapshot()) {}

void EditSurfaceDeed::Apply() {
  SelectionDeed::Apply();
  // The step doesn't keep its network alive; once that is gone, only the selection changes.
  if (const auto network = network_.lock()) GetPlanes().ApplySurfaceEdit(*network, after_);
}

void EditSurfaceDeed::Revert() {
  if (const auto network = network_.lock()) GetPlanes().ApplySurfaceEdit(*network, before_);
  SelectionDeed::Revert();
}

MakeRootDeed::MakeRootDeed(PlaneService& planes, NetworkState before,
                           const std::shared_ptr<SurfaceRelations>& network)
    : Deed(true),
      planes_(planes),
      network_(network),
      before_(std::move(before)),
      after_(*network) {}

void MakeRootDeed::Apply() {
  if (const auto network = network_.lock()) planes_.RestoreNetwork(*network, after_);
}

void MakeRootDeed::Revert() {
  if (const auto network = network_.lock()) planes_.RestoreNetwork(*network, before_);
}

ActionListDeed::ActionListDeed(Actions doActions, Actions undoActions, bool done)
    : Deed(done), doActions_(std::move(doActions)), undoActions_(std::move(undoActions)) {}

void ActionListDeed::Apply() {
  for (const auto& action : doActions_) action();
}

// Nothing is reversed here, so the caller lists undo actions in the order that undoing needs.
void ActionListDeed::Revert() {
  for (const auto& action : undoActions_) action();
}

}  // namespace Calvora

/*
 * Holds the planes, the list of their networks and the broadcasters that tell of changes. For a
 * new shape, the network works out which boxes differ, and the manager then broadcasts them, so
 * listeners hear of it when it is already done. AddSurface takes a plane over; RemoveSurface
 * either destroys it or hands it back disabled, so that it can be added again. Change and
 * selection messages point to lists that are local to the sender and are valid only during the
 * broadcast. Commands leave a deed with the undoer.
 */
#include "engine/tools/SurfacesModeManager.h"

#include <algorithm>
#include <utility>

#include "engine/document/SurfaceDeeds.h"
#include "engine/document/Transaction.h"

namespace Calvora {

namespace {

int GetCameraStatus(const SurfaceRelations& network) {
  return network.GetRelationsProjectionData().cameraStatus;
}

}  // namespace

// options_ is built before surfaces_, so its constructor may keep the reference to the manager but
// must not ask it for planes.
SurfacesModeManager::SurfacesModeManager(Document& document)
    : document_(document), options_(*this, document) {
  document.GetData().GetUndoer().AddListener(this);
}

SurfacesModeManager::~SurfacesModeManager() {
  // Dying planes are announced, and who hears of it may look at the planes that are left.
  while (!surfaces_.empty()) {
    // The plane leaves the list first and dies at the end of the round, while the broadcasters
    // that SurfaceDied uses still exist.
    const std::unique_ptr<Surface> surface = std::move(surfaces_.front());
    surfaces_.erase(surfaces_.begin());
  }
}

void SurfacesModeManager::MakeFor(Document& document) {
  document.GetData().SetManager(std::make_unique<SurfacesModeManager>(document));
}

// The list is walked backwards because the plane drawn last lies on top. For planes A, B, C, D
// with only B selected, the first pass gives B, D, C, A. If A is B's parent and D its child, both
// are taken out and put back right behind B, which makes B, A, D, C.
std::vector<Surface*> SurfacesModeManager::GetSurfaces() const {
  std::vector<Surface*> result = GetSelectedSurfaces();
  const bool single = result.size() == 1;
  for (auto surface = surfaces_.rbegin(); surface != surfaces_.rend(); ++surface) {
    if (!(*surface)->IsSelected()) result.push_back(surface->get());
  }
  if (!single) return result;

  std::vector<Surface*> joined = result.front()->GetChildren(true);
  Surface* parent = result.front()->GetParent();
  if (parent && parent->IsEnabled()) joined.insert(joined.begin(), parent);
  std::erase_if(result, [&](const Surface* surface) {
    return std::find(joined.begin(), joined.end(), surface) != joined.end();
  });
  result.insert(result.begin() + 1, joined.begin(), joined.end());
  return result;
}

std::vector<SurfaceRelations*> SurfacesModeManager::GetSurfaceGroups(bool all) const {
  std::vector<SurfaceRelations*> networks = networks_;
  if (!all) {
    // A network can outlive the removal of its planes, since a plane that was handed back still
    // holds it. Its root is then disabled, and this leaves it out.
    std::erase_if(networks, [](const SurfaceRelations* network) {
      const Surface* root = network->GetRootSurface();
      return !root || !root->IsEnabled();
    });
  }
  return networks;
}

void SurfacesModeManager::AddSurface(std::unique_ptr<Surface> surface) {
  Surface* added = surface.get();
  const std::shared_ptr<SurfaceRelations> network = added->GetRelations();
  // Both values are read before the plane is enabled, so that the message can tell whether its
  // coming changed the camera status. The first plane of a network is never reported as such a
  // change.
  const bool hadPlanes = !network->GetSurfaces(true).empty();
  const int statusBefore = GetCameraStatus(*network);
  // First of all it gets its owner: a listener that throws must not lose it.
  surfaces_.insert(surfaces_.begin(), std::move(surface));
  network->SetSurfaceEnabled(added, true);
  added_.Broadcast({hadPlanes && GetCameraStatus(*network) != statusBefore, added});
}

// Returns null when the plane isn't in the list and also when it was destroyed; otherwise the
// caller becomes its owner.
std::unique_ptr<Surface> SurfacesModeManager::RemoveSurface(Surface* surface, bool destroy) {
  const auto found =
      std::find_if(surfaces_.begin(), surfaces_.end(),
                   [surface](const auto& candidate) { return candidate.get() == surface; });
  if (found == surfaces_.end()) return nullptr;
  std::unique_ptr<Surface> removed = std::move(*found);
  surfaces_.erase(found);

  // Keeps the network alive to the end of the function, even if the plane destroyed below was the
  // last to hold it.
  const std::shared_ptr<SurfaceRelations> network = removed->GetRelations();
  try {
    const int statusBefore = GetCameraStatus(*network);
    if (!destroy) network->SetSurfaceEnabled(surface, false);
    const bool changed =
        !network->GetSurfaces(true).empty() && GetCameraStatus(*network) != statusBefore;
    removed_.Broadcast({changed, surface});
  } catch (...) {
    surfaces_.insert(surfaces_.begin(), std::move(removed));  // undo steps rely on the plane
    throw;
  }
  // The plane may die only now, because the message pointed to it.
  if (destroy) removed.reset();
  return removed;
}

void SurfacesModeManager::RemoveAllSurfaces() {
  while (!surfaces_.empty()) RemoveSurface(surfaces_.front().get(), true);
}

bool SurfacesModeManager::SetSurfaceBox(Surface* surface, const SurfaceBox& box,
                                        const SurfaceBoxList& earlier) {
  const SurfaceBoxList adjusted = surface->GetRelations()->GetAdjustedBoxes(surface, box);
  // The earlier changes go out even when the network adjusts nothing for the new box, since no
  // listener knows of them yet.
  SurfaceBoxList changes = earlier;
  changes.insert(changes.end(), adjusted.begin(), adjusted.end());
  if (!changes.empty()) changed_.Broadcast({&changes});
  // No change is also what becomes of a shape that the plane has already.
  return !adjusted.empty() || (surface->IsEnabled() && box.IsValid() && surface->GetBox() == box);
}

void SurfacesModeManager::ApplySurfaceEdit(SurfaceRelations& network,
                                           const SurfaceBoxSnapshot& boxes) {
  const SurfaceBoxList changes = network.ApplyBoxes(boxes);
  if (!changes.empty()) changed_.Broadcast({&changes});
}

void SurfacesModeManager::RestoreNetwork(SurfaceRelations& network, const NetworkState& state) {
  ChangeUnits(network, [&] { state.Restore(network); });
}

// When there is a marquee service, the change runs inside its ChangeUnits. Afterwards each plane
// of the network is listed with the box it has now as its `before`, so listeners treat all of them
// as changed even where no box moved.
void SurfacesModeManager::ChangeUnits(const SurfaceRelations& network,
                                      const std::function<void()>& change) {
  MarqueeService* marquee = document_.GetData().GetMarquee();
  marquee ? marquee->ChangeUnits(change) : change();
  SurfaceBoxList planes;
  for (Surface* surface : network.GetSurfaces(false))
    planes.push_back({surface, surface->GetBox()});
  if (!planes.empty()) changed_.Broadcast({&planes});
}

void SurfacesModeManager::SetGroupGridSize(double value, SurfaceRelations* network) {
  // A value that is already set stops here too, so that listeners don't hear of a change that is
  // none.
  if (!IsUsableLength(value) || value == network->GetGridSize()) return;
  ChangeUnits(*network, [&] { network->SetGridSize(value); });
}

void SurfacesModeManager::SetGroupMeasureLength(double value, SurfaceRelations* network) {
  if (!IsUsableLength(value) || value == network->GetMeasureLength()) return;
  ChangeUnits(*network, [&] { network->SetMeasureLength(value); });
}

void SurfacesModeManager::SetGroupLinkMeasureWithGridSize(bool linked, SurfaceRelations* network) {
  if (linked == network->GetLinkMeasureWithGridSize()) return;
  const double measureLength = network->GetMeasureLength();
  const double gridSize = network->GetGridSize();
  ChangeUnits(*network, [&] {
    network->SetLinkMeasureWithGridSize(linked);
    if (linked) {
      network->SetGridSize(measureLength);
    } else {
      network->SetMeasureLength(gridSize);
    }
  });
}

void SurfacesModeManager::CreateSurface(const SurfaceBox& box) {
  const Transaction transaction(document_);
  DocumentData& data = document_.GetData();
  if (MarqueeService* marquee = data.GetMarquee()) marquee->Deselect(false);
  const double gridSize = GetGridSize();
  const auto network = std::make_shared<SurfaceRelations>(this, &document_, gridSize, gridSize,
                                                          GetLinkMeasureWithGridSize(), nullptr);
  data.GetUndoer().AddDeed(std::make_shared<AddSurfaceDeed>(
      document_, std::make_unique<Surface>(box, network, nullptr, false)));
  if (data.GetAutoRevert()) data.SetTool(ToolID::kEditPlane);
}

void SurfacesModeManager::MakeRoot(Surface* surface) {
  const std::shared_ptr<SurfaceRelations> network = surface->GetRelations();
  if (network->GetRootSurface() == surface) return;
  // The state has to be copied before the change, as the deed goes back to it. It is moved into
  // the deed only after the change has succeeded; if that throws, no undo step is left behind.
  NetworkState before(*network);
  ChangeUnits(*network, [&] { network->MakeRoot(surface); });
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<MakeRootDeed>(*this, std::move(before), network));
}

SelectionManager::Items SurfacesModeManager::GetItems() const {
  Items items;
  for (const auto& surface : surfaces_) items.push_back(surface.get());
  return items;
}

void SurfacesModeManager::ToggleItems(const Items& items) {
  SelectionManager::ToggleItems(items);
  // The message names the planes that were toggled, not those that are selected now.
  const std::vector<Surface*> surfaces = ToSurfaceList(items);
  selected_.Broadcast({&surfaces});
}

std::vector<Surface*> SurfacesModeManager::ToSurfaceList(const Items& items) {
  std::vector<Surface*> surfaces;
  // The cast is unchecked, so items must hold nothing but planes, as those from GetItems do.
  for (Selectable* item : items) surfaces.push_back(static_cast<Surface*>(item));
  return surfaces;
}

void SurfacesModeManager::RelationsBorn(SurfaceRelations* network) { networks_.push_back(network); }

// The list holds bare pointers, so a dying network must be taken out, or GetSurfaceGroups would
// hand out a dangling one.
void SurfacesModeManager::RelationsDied(SurfaceRelations* network) {
  std::erase(networks_, network);
}

void SurfacesModeManager::SurfaceBorn(Surface* surface) { born_.Broadcast({surface}); }

void SurfacesModeManager::SurfaceDied(Surface* surface) {
  try {
    died_.Broadcast({surface});
  } catch (...) {
    // The plane's destructor is running: nothing may leave it.
  }
}

void SurfacesModeManager::SurfaceEnable(Surface* surface) { enabled_.Broadcast({surface}); }

void SurfacesModeManager::HandleMessage(MultiUndoer::UndoerNotifyState state) {
  if (state == MultiUndoer::kCleared) options_.ForgetGesture();
}

}  // namespace Calvora

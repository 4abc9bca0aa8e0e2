// What the options bar shows of the selected planes and changes about them.
#include <algorithm>
#include <utility>

#include "engine/document/SurfaceDeeds.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/Lines.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

// What the scene tells of a torn-off plane, or null while it isn't known.
const SurfaceProjectionData* FindProjection(const Surface* surface) {
  if (!surface->GetParent()) return nullptr;
  SurfaceRelationsProjectionData& network = surface->GetRelations()->GetRelationsProjectionData();
  if (network.cameraStatus != SurfaceRelationsProjectionData::kSolved) return nullptr;
  const SurfaceProjectionData& projection = network.GetProjectionData(surface);
  return projection.valid ? &projection : nullptr;
}

}  // namespace

double PlaneAngleFromBoxAngle(const Surface* surface) {
  double angle = surface->GetBox().GetAngle();
  if (const SurfaceProjectionData* projection = FindProjection(surface)) {
    angle -= projection->hingeAngle;
    if (projection->perpendicularOrientation) angle = -angle;
  }
  return WholeTurn(angle);
}

double BoxAngleFromPlaneAngle(const Surface* surface, double shown) {
  double angle = shown;
  if (const SurfaceProjectionData* projection = FindProjection(surface)) {
    if (projection->perpendicularOrientation) angle = -angle;
    angle += projection->hingeAngle;
  }
  return WholeTurn(angle);
}

double SurfacesModeManager::GetGridSize() {
  const std::vector<Surface*> selected = GetSelectedSurfaces();
  if (!selected.empty()) gridSize_ = selected.front()->GetRelations()->GetGridSize();
  return gridSize_;
}

void SurfacesModeManager::SetGridSize(double value) {
  if (IsUsableLength(value)) gridSize_ = value;
}

bool SurfacesModeManager::GetLinkMeasureWithGridSize() {
  const std::vector<Surface*> selected = GetSelectedSurfaces();
  if (!selected.empty()) {
    linkMeasureWithGridSize_ = selected.front()->GetRelations()->GetLinkMeasureWithGridSize();
  }
  return linkMeasureWithGridSize_;
}

std::vector<std::shared_ptr<SurfaceRelations>> SurfacesModeManager::GetSelectedNetworks() const {
  std::vector<std::shared_ptr<SurfaceRelations>> networks;
  for (const Surface* surface : GetSelectedSurfaces()) {
    const std::shared_ptr<SurfaceRelations> network = surface->GetRelations();
    if (std::find(networks.begin(), networks.end(), network) == networks.end()) {
      networks.push_back(network);
    }
  }
  return networks;
}

SurfacesModeManager::Units SurfacesModeManager::GetUnits(
    const std::shared_ptr<SurfaceRelations>& network) {
  return {network, network->GetGridSize(), network->GetLinkMeasureWithGridSize()};
}

// One undo step that leads from some units to others.
void SurfacesModeManager::ChangeUnits(const std::vector<Units>& before,
                                      const std::vector<Units>& after) {
  const auto makeActions = [this](const std::vector<Units>& units) {
    ActionListDeed::Actions actions;
    for (const Units& each : units) {
      actions.emplace_back([this, each] {
        const std::shared_ptr<SurfaceRelations> network = each.network.lock();
        if (!network) return;
        SetGroupLinkMeasureWithGridSize(each.linked, network.get());
        SetGroupGridSize(each.gridSize, network.get());
      });
    }
    return actions;
  };
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<ActionListDeed>(makeActions(after), makeActions(before), false));
}

void SurfacesModeManager::ChangeGridSize(double value, bool gestureBegins, bool gestureEnds) {
  if (!IsUsableLength(value)) return;
  gridSize_ = value;
  const std::vector<std::shared_ptr<SurfaceRelations>> networks = GetSelectedNetworks();
  if (networks.empty()) return;
  if (gestureBegins) gridGesture_.clear();
  std::erase_if(gridGesture_, [](const Units& units) { return units.network.expired(); });

  // A network that isn't recorded yet begins its gesture now, whether we were told so or not.
  for (const auto& network : networks) {
    const bool recorded =
        std::any_of(gridGesture_.begin(), gridGesture_.end(),
                    [&](const Units& units) { return units.network.lock() == network; });
    if (!recorded) gridGesture_.push_back(GetUnits(network));
  }
  // The measure length stays what it is.
  if (!gestureEnds) {
    for (const auto& network : networks) {
      SetGroupLinkMeasureWithGridSize(false, network.get());
      SetGroupGridSize(value, network.get());
    }
    return;
  }
  const std::vector<Units> before = std::exchange(gridGesture_, {});
  std::vector<Units> after;
  for (const Units& units : before) {
    const std::shared_ptr<SurfaceRelations> network = units.network.lock();
    const bool selected = std::find(networks.begin(), networks.end(), network) != networks.end();
    after.push_back(selected ? Units{network, value, false} : GetUnits(network));
  }
  ChangeUnits(before, after);
}

void SurfacesModeManager::ChangeLinkMeasureWithGridSize(bool linked) {
  linkMeasureWithGridSize_ = linked;
  std::vector<Units> before, after;
  for (const auto& network : GetSelectedNetworks()) {
    before.push_back(GetUnits(network));
    after.push_back(
        {network, linked ? network->GetMeasureLength() : network->GetGridSize(), linked});
  }
  if (!before.empty()) ChangeUnits(before, after);
}

bool SurfacesModeManager::CanEditPlaneAngle() const {
  const std::vector<Surface*> selected = GetSelectedSurfaces();
  return selected.size() == 1 && selected.front()->GetChildren(true).empty() &&
         FindProjection(selected.front());
}

double SurfacesModeManager::GetPlaneAngle() const {
  const std::vector<Surface*> selected = GetSelectedSurfaces();
  const bool tornOff = selected.size() == 1 && selected.front()->GetParent();
  return tornOff ? PlaneAngleFromBoxAngle(selected.front()) : 0;
}

void SurfacesModeManager::ChangePlaneAngle(double shown, bool gestureBegins, bool gestureEnds) {
  const std::vector<Surface*> selected = GetSelectedSurfaces();
  if (selected.size() != 1) return;
  Surface* surface = selected.front();
  const std::shared_ptr<SurfaceRelations> network = surface->GetRelations();

  // Each value turns the plane from where it was at first. Errors don't add up, and a value at
  // which the scene can't be told doesn't end the gesture. Without a record of this plane the
  // gesture begins now, whether we were told so or not.
  const bool continues =
      !gestureBegins && angleGesture_ && angleGesture_->surfaceSerial == surface->GetSerial();
  SurfaceBoxList restored;
  if (continues) restored = network->ApplyBoxes(angleGesture_->boxes);
  if (!CanEditPlaneAngle()) {
    if (!restored.empty()) changed_.Broadcast({&restored});
    return;
  }
  if (!continues) angleGesture_.emplace(surface->GetSerial(), network->GetBoxSnapshot());

  const Point<double> centre = network->GetRelationsProjectionData().centre;
  const double angle = BoxAngleFromPlaneAngle(surface, shown);
  SetSurfaceBox(surface, MakeRotatedSurfaceBox(surface, angle, centre), restored);
  if (!gestureEnds) return;
  SurfaceBoxSnapshot before = std::exchange(angleGesture_, std::nullopt)->boxes;
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<EditSurfaceDeed>(document_, std::move(before), network));
}

void SurfacesModeManager::HandleMessage(MultiUndoer::UndoerNotifyState state) {
  if (state != MultiUndoer::kCleared) return;
  gridGesture_.clear();
  angleGesture_.reset();
}

}  // namespace Calvora

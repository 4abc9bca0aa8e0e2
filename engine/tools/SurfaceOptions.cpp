/*
 * Reads and changes the grid units and the angle of the selected planes. A gesture first records
 * how things were, shows each value directly, and at its end writes one undo step from that
 * record. Grid gestures hold units for each network, while an angle gesture holds the boxes of one
 * network and the serial of the plane being turned. Networks are held weakly, so neither an open
 * gesture nor an undo step for units keeps one alive.
 */
#include "engine/tools/SurfaceOptions.h"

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
  // The tests go from cheap to dear: a plane without a parent has no hinge, and projection data
  // counts only once the camera is solved.
  if (!surface->GetParent()) return nullptr;
  SurfaceRelationsProjectionData& network = surface->GetRelations()->GetRelationsProjectionData();
  if (network.cameraStatus != SurfaceRelationsProjectionData::kSolved) return nullptr;
  const SurfaceProjectionData& projection = network.GetProjectionData(surface);
  return projection.valid ? &projection : nullptr;
}

}  // namespace

// With a hinge angle of 90, a box angle of 120 is shown as 30, or as 330 when the orientation is
// perpendicular. Without projection data the box angle itself is shown.
double PlaneAngleFromBoxAngle(const Surface* surface) {
  double angle = surface->GetBox().GetAngle();
  if (const SurfaceProjectionData* projection = FindProjection(surface)) {
    angle -= projection->hingeAngle;
    if (projection->perpendicularOrientation) angle = -angle;
  }
  return WholeTurnOfPlanes(angle);
}

// Undoes PlaneAngleFromBoxAngle by taking its steps in reverse: a shown 330 with perpendicular
// orientation and hinge angle 90 gives -330 + 90 = -240, which is 120.
double BoxAngleFromPlaneAngle(const Surface* surface, double shown) {
  double angle = shown;
  if (const SurfaceProjectionData* projection = FindProjection(surface)) {
    if (projection->perpendicularOrientation) angle = -angle;
    angle += projection->hingeAngle;
  }
  return WholeTurnOfPlanes(angle);
}

double SurfaceOptions::GetGridSize() {
  const std::vector<Surface*> selected = planes_.GetSelectedSurfaces();
  // Asking also stores the value, so after a deselection the size of the last plane asked about
  // remains for new networks.
  if (!selected.empty()) gridSize_ = selected.front()->GetRelations()->GetGridSize();
  return gridSize_;
}

void SurfaceOptions::SetGridSize(double value) {
  if (PlaneService::IsUsableLength(value)) gridSize_ = value;
}

bool SurfaceOptions::GetLinkMeasureWithGridSize() {
  const std::vector<Surface*> selected = planes_.GetSelectedSurfaces();
  if (!selected.empty()) {
    linkMeasureWithGridSize_ = selected.front()->GetRelations()->GetLinkMeasureWithGridSize();
  }
  return linkMeasureWithGridSize_;
}

// Several selected planes may share a network. Each network is listed once, so that an edit and
// its undo record hold it once.
std::vector<SurfaceOptions::Network> SurfaceOptions::GetSelectedNetworks() const {
  std::vector<Network> networks;
  for (const Surface* surface : planes_.GetSelectedSurfaces()) {
    const Network network = surface->GetRelations();
    if (std::find(networks.begin(), networks.end(), network) == networks.end()) {
      networks.push_back(network);
    }
  }
  return networks;
}

SurfaceOptions::Units SurfaceOptions::GetUnits(const Network& network) {
  return {network, network->GetGridSize(), network->GetLinkMeasureWithGridSize()};
}

void SurfaceOptions::SetUnits(const Units& units) const {
  // The network may be gone by the time an undo step or an abandoned gesture gets here; then there
  // is nothing to set.
  const Network network = units.network.lock();
  if (!network) return;
  // The link goes first, so that the size is set under the link state that belongs to it.
  planes_.SetGroupLinkMeasureWithGridSize(units.linked, network.get());
  planes_.SetGroupGridSize(units.gridSize, network.get());
}

// One undo step that leads from some units to others.
void SurfaceOptions::AddStep(const std::vector<Units>& before,
                             const std::vector<Units>& after) const {
  const auto makeActions = [this](const std::vector<Units>& units) {
    ActionListDeed::Actions actions;
    // Each action has its own copy of the units but also keeps this object's address, so the
    // object must outlive the undo steps.
    for (const Units& each : units) actions.emplace_back([this, each] { SetUnits(each); });
    return actions;
  };
  // The callers don't set the final units themselves; they leave that to the deed's first list.
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<ActionListDeed>(makeActions(after), makeActions(before), false));
}

void SurfaceOptions::ChangeGridSize(double value, bool gestureBegins, bool gestureEnds) {
  if (!PlaneService::IsUsableLength(value)) return;
  // Stored before the selection is looked at, so without selected planes the value still serves
  // new networks.
  gridSize_ = value;
  const std::vector<Network> networks = GetSelectedNetworks();
  if (networks.empty()) return;
  if (gestureBegins) gridGesture_.clear();
  // Must come before the loops below, because GetUnits dereferences the network it is given.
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
    for (const auto& network : networks) SetUnits({network, value, false});
    return;
  }
  // Emptying the record closes the gesture. Dragging from 30 over 40 to 50 leaves one step, from
  // 30 to 50.
  const std::vector<Units> before = std::exchange(gridGesture_, {});
  std::vector<Units> after;
  for (const Units& units : before) {
    const Network network = units.network.lock();
    const bool selected = std::find(networks.begin(), networks.end(), network) != networks.end();
    // A network deselected during the gesture keeps its present units, but is still part of the
    // step, so undo also takes back what the drag did to it.
    after.push_back(selected ? Units{network, value, false} : GetUnits(network));
  }
  AddStep(before, after);
}

void SurfaceOptions::ChangeLinkMeasureWithGridSize(bool linked) {
  linkMeasureWithGridSize_ = linked;
  std::vector<Units> before, after;
  for (const auto& network : GetSelectedNetworks()) {
    before.push_back(GetUnits(network));
    // Linking makes the measure length the grid size: with grid 30 and length 100 the grid becomes
    // 100. Unlinking leaves the grid as it is.
    after.push_back(
        {network, linked ? network->GetMeasureLength() : network->GetGridSize(), linked});
  }
  if (!before.empty()) AddStep(before, after);
}

bool SurfaceOptions::CanEditPlaneAngle() const {
  const std::vector<Surface*> selected = planes_.GetSelectedSurfaces();
  return selected.size() == 1 && selected.front()->GetChildren(true).empty() &&
         FindProjection(selected.front());
}

double SurfaceOptions::GetPlaneAngle() const {
  const std::vector<Surface*> selected = planes_.GetSelectedSurfaces();
  const bool tornOff = selected.size() == 1 && selected.front()->GetParent();
  // No plane, several planes or a plane without a parent all give 0.
  return tornOff ? PlaneAngleFromBoxAngle(selected.front()) : 0;
}

void SurfaceOptions::ChangePlaneAngle(double shown, bool gestureBegins, bool gestureEnds) {
  const std::vector<Surface*> selected = planes_.GetSelectedSurfaces();
  if (selected.size() != 1) return;
  Surface* surface = selected.front();
  const Network network = surface->GetRelations();

  // Each value turns the plane from where it was at first. Errors don't add up, and a value at
  // which the scene can't be told doesn't end the gesture. Without a record of this plane the
  // gesture begins now, whether we were told so or not.
  const bool continues =
      !gestureBegins && angleGesture_ && angleGesture_->surfaceSerial == surface->GetSerial();
  SurfaceBoxList restored;
  // Has to come before CanEditPlaneAngle, which would otherwise judge the scene by the last value
  // and not by the first shapes.
  if (continues) restored = network->ApplyBoxes(angleGesture_->boxes);
  if (!CanEditPlaneAngle()) {
    // The plane keeps its box, but the call is still needed to pass on what the restore changed.
    // The record stays for the next value.
    planes_.SetSurfaceBox(surface, surface->GetBox(), restored);
    return;
  }
  if (!continues) {
    if (MarqueeService* marquee = document_.GetData().GetMarquee()) marquee->Deselect(false);
    // Taken before the first turn; it holds the whole network, since planes joined to this one may
    // change too.
    angleGesture_.emplace(surface->GetSerial(), network, network->GetBoxSnapshot());
  }

  const Point<double> centre = network->GetRelationsProjectionData().centre;
  // The centre and the hinge angle are both read after the restore, so each value is converted
  // from the same starting scene.
  const double angle = BoxAngleFromPlaneAngle(surface, shown);
  planes_.SetSurfaceBox(surface, MakeRotatedSurfaceBox(surface, angle, centre), restored);
  if (!gestureEnds) return;
  // The exchange closes the gesture, and the boxes are taken out before the temporary record dies.
  SurfaceBoxSnapshot before = std::exchange(angleGesture_, std::nullopt)->boxes;
  document_.GetData().GetUndoer().AddDeed(
      std::make_shared<EditSurfaceDeed>(document_, std::move(before), network));
}

void SurfaceOptions::AbandonGesture() {
  // The records are moved out before they are applied, so no gesture counts as open while things
  // are put back. No undo step is written.
  for (const Units& units : std::exchange(gridGesture_, {})) SetUnits(units);
  const std::optional gesture = std::exchange(angleGesture_, std::nullopt);
  const Network network = gesture ? gesture->network.lock() : nullptr;
  if (network) planes_.ApplySurfaceEdit(*network, gesture->boxes);
}

void SurfaceOptions::ForgetGesture() {
  gridGesture_.clear();
  angleGesture_.reset();
}

}  // namespace Calvora

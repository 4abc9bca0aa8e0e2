/*
 * Keeps the document's measurements in lists by plane and broadcasts what happens to them. Put and
 * Take move single measurements into and out of a list and find it by their plane, so plane_ must
 * match the list that holds them. Drags, undo steps and nudges all change places through
 * ApplyMeasurementEdits. On top of that stand two inputs that gather many small changes into one
 * undo step: a typed length, which rescales the network's unit, and nudging by keys. Notices from
 * the planes arrive only after Connect.
 */
#include "engine/measure/MeasurementManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/document/SurfaceDeeds.h"
#include "engine/geometry/Lines.h"
#include "engine/measure/MeasurementDeeds.h"
#include "engine/measure/MeasurementGeometry.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

// A point near the plane's horizon can come out infinite or not a number; such ends are refused as
// a whole.
bool IsFinite(const Segment& ends) {
  return std::isfinite(ends.first.x) && std::isfinite(ends.first.y) &&
         std::isfinite(ends.second.x) && std::isfinite(ends.second.y);
}

MeasurementList ToList(const std::vector<std::unique_ptr<Measurement>>& measurements) {
  MeasurementList list;
  for (const auto& measurement : measurements) list.push_back(measurement.get());
  return list;
}

}  // namespace

MeasurementManager::MeasurementManager(Document& document) : document_(document) {}

MeasurementManager::~MeasurementManager() = default;

void MeasurementManager::MakeFor(Document& document) {
  document.GetData().SetManager(std::make_unique<MeasurementManager>(document));
}

void MeasurementManager::Connect() {
  SurfacesModeManager& planes = *document_.GetData().GetSurfacesModeManager();
  planes.AddListener(static_cast<Listener<ChangeSurfaceMessage const&>*>(this));
  planes.AddListener(static_cast<Listener<SurfaceDiedMessage const&>*>(this));
  planes.AddListener(static_cast<Listener<SurfaceEnableMessage const&>*>(this));
}

// The measurements

void MeasurementManager::AddMeasurement(std::vector<std::unique_ptr<Measurement>> measurements) {
  const MeasurementList added = ToList(measurements);
  for (auto& measurement : measurements) Put(std::move(measurement));
  added_.Broadcast({added});
}

void MeasurementManager::Put(std::unique_ptr<Measurement> measurement) {
  // One that comes back by undo was disabled when it was taken out.
  measurement->SetEnabled(true);
  measurements_[measurement->GetSurface()].push_back(std::move(measurement));
}

std::unique_ptr<Measurement> MeasurementManager::Take(Measurement* measurement) {
  const auto plane = measurements_.find(measurement->GetSurface());
  if (plane == measurements_.end()) return nullptr;
  const auto found =
      std::ranges::find(plane->second, measurement, &std::unique_ptr<Measurement>::get);
  if (found == plane->second.end()) return nullptr;
  std::unique_ptr<Measurement> taken = std::move(*found);
  plane->second.erase(found);
  return taken;
}

std::vector<std::unique_ptr<Measurement>> MeasurementManager::RemoveMeasurements(
    const MeasurementList& measurements) {
  std::vector<std::unique_ptr<Measurement>> removed;
  for (Measurement* measurement : measurements) {
    measurement->SetEnabled(false);
    if (auto taken = Take(measurement)) removed.push_back(std::move(taken));
  }
  try {
    // removed owns the measurements here, so listeners still get live objects.
    enabled_.Broadcast({measurements});
  } catch (...) {
    for (auto& measurement : removed) Put(std::move(measurement));  // undo steps rely on them
    throw;
  }
  return removed;
}

void MeasurementManager::ApplyMeasurementEdits(const std::vector<MeasurementState>& states) {
  std::vector<MeasurementChange> changes;
  for (const auto& [measurement, plane, ends] : states) {
    if (!IsFinite(ends)) continue;
    // The old ends are noted, and a change of plane is announced, before SetEnds, so listeners to
    // removed_ still see the measurement where it was.
    changes.push_back({measurement, measurement->GetEnds()});
    if (plane != measurement->GetSurface()) MoveToSurface(*measurement, plane);
    measurement->SetEnds(ends.first, ends.second);
  }
  if (!changes.empty()) changed_.Broadcast({changes});
}

void MeasurementManager::MoveToSurface(Measurement& measurement, Surface* plane) {
  // Order matters: listeners and Take both need the old plane, Put the new one. No added_ follows;
  // the caller's changed_ tells of the new place.
  removed_.Broadcast({{&measurement}});
  std::unique_ptr<Measurement> moved = Take(&measurement);
  if (!moved) return;
  measurement.plane_ = plane;
  Put(std::move(moved));
}

MeasurementList MeasurementManager::GetMeasurementsOf(const Surface* surface) const {
  const auto found = measurements_.find(surface);
  return found == measurements_.end() ? MeasurementList() : ToList(found->second);
}

MeasurementList MeasurementManager::GetMeasurementsSelectedFirst() const {
  MeasurementList result = ToMeasurementList(GetItems());
  // Stable, so that the order among the selected, and among the rest, stays as it was.
  std::ranges::stable_partition(result, &Measurement::IsSelected);
  return result;
}

SelectionManager::Items MeasurementManager::GetItems() const {
  Items items;
  for (const auto& [plane, measurements] : measurements_) {
    for (const auto& measurement : measurements) {
      if (measurement->IsEnabled()) items.push_back(measurement.get());
    }
  }
  return items;
}

void MeasurementManager::ToggleItems(const Items& items) {
  SelectionManager::ToggleItems(items);
  const MeasurementList measurements = ToMeasurementList(items);
  selected_.Broadcast({measurements});
}

MeasurementList MeasurementManager::ToMeasurementList(const Items& items) {
  MeasurementList measurements;
  for (Selectable* item : items) measurements.push_back(static_cast<Measurement*>(item));
  return measurements;
}

std::vector<Segment> MeasurementManager::GetMeasuredSegments(const Surface* surface) const {
  std::vector<Segment> segments;
  for (const Measurement* measurement : GetMeasurementsOf(surface)) {
    segments.push_back(measurement->GetEnds());
  }
  return segments;
}

void MeasurementManager::AddMeasuredSegment(Surface* surface, const Segment& segment) {
  std::vector<std::unique_ptr<Measurement>> measurements;
  measurements.push_back(std::make_unique<Measurement>(surface, segment.first, segment.second));
  // Goes straight into the lists; no undo step is recorded here.
  AddMeasurement(std::move(measurements));
}

// The first measurement

Measurement* MeasurementManager::FindFirst() const {
  // With nothing selected this is the first enabled one.
  const MeasurementList measurements = GetMeasurementsSelectedFirst();
  return measurements.empty() ? nullptr : measurements.front();
}

double MeasurementManager::GetMeasurementLength() const {
  const Measurement* first = FindFirst();
  const SurfaceProjectionData* projection = first ? FindProjection(first->GetSurface()) : nullptr;
  return projection ? GetMeasuredLength(*projection, first->GetEnds()) : 1;
}

void MeasurementManager::SetMeasurementLength(double typed, bool begin, bool commit) {
  if (begin) RecordCalibration();
  const Measurement* first = FindFirst();
  const SurfaceProjectionData* projection = first ? FindProjection(first->GetSurface()) : nullptr;
  if (projection && typed > 0) {
    const std::shared_ptr<SurfaceRelations> network = first->GetSurface()->GetRelations();
    const double before = network->GetMeasureLength();
    // The segment stays and the unit changes: with a unit of 100, a reading of 4 that is typed as
    // 8 makes the unit 50.
    const double unit = before * GetMeasuredLength(*projection, first->GetEnds()) / typed;
    // The first change on a network ends the series on another one and keeps the unit from before
    // it; later changes leave that value, so typing digit by digit makes one undo step.
    if (calibration_.network.lock() != network) {
      RecordCalibration();
      calibration_ = {network, before};
    }
    if (PlaneService::IsUsableLength(unit) && unit != before) {
      document_.GetData().GetSurfacesModeManager()->SetGroupMeasureLength(unit, network.get());
    }
  }
  if (commit) RecordCalibration();
}

void MeasurementManager::RecordCalibration() {
  // Emptied at once, so a second call does nothing until a new series starts.
  const auto [weak, before] = std::exchange(calibration_, {});
  const std::shared_ptr<SurfaceRelations> network = weak.lock();
  if (!network) return;
  const double after = network->GetMeasureLength();
  // The step may outlive the network, so it holds it weakly and does nothing once it is gone.
  const auto set = [&planes = *document_.GetData().GetSurfacesModeManager(), weak](double value) {
    if (const auto locked = weak.lock()) planes.SetGroupMeasureLength(value, locked.get());
  };
  if (std::abs(after - before) <= 1e-9 * before) {
    if (after != before) set(before);  // the way there and back leaves traces in the last digits
    return;
  }
  document_.GetData().GetUndoer().AddDeed(std::make_shared<ActionListDeed>(
      ActionListDeed::Actions{[set, after] { set(after); }},
      ActionListDeed::Actions{[set, before] { set(before); }}, false));
}

void MeasurementManager::NudgeSelected(NudgeMode mode, double step, const Point<double>& offset,
                                       KeyPhase phase) {
  Measurement* first = FindFirst();
  if (first && !first->IsSelected()) first = nullptr;
  std::shared_ptr<EditMeasurementDeed> last = FindLastNudge(first);
  // A second key without the first one's release only ends what that one does.
  const bool isHeld = std::exchange(isNudging_, false) && last;
  // A press starts, a repeat goes on only while held, and a release, which matches neither, just
  // leaves isNudging_ cleared. If another step was done in between, last is null and repeats are
  // ignored until the next press.
  const bool goesOn = phase == KeyPhase::kRepeat ? isHeld : phase == KeyPhase::kPress && !isHeld;
  if (!goesOn || !first) return;
  isNudging_ = true;
  // Another mode needs its own start, since Nudge takes from it what the mode must keep.
  if (mode != nudgeMode_) last = nullptr;
  nudgeMode_ = mode;

  // A run of nudges keeps the start of its first one, also across several presses, and so ends as
  // one undo step.
  const MeasurementState start =
      last ? last->GetBefore().front()
           : MeasurementState{first, first->GetSurface(), first->GetEnds()};
  Nudge(start, mode, step, offset);
  // A first nudge that moves nothing, as on a plane that can't be measured, records no step.
  if (last) {
    last->Extend();
  } else if (!IsSamePoint(start.ends.first, first->GetEnds().first) ||
             !IsSamePoint(start.ends.second, first->GetEnds().second)) {
    last = std::make_shared<EditMeasurementDeed>(document_, std::vector{start});
    document_.GetData().GetUndoer().AddDeed(last);
    nudge_ = last;
  }
}

// Null once anything else has been done, or when it was another measurement's.
std::shared_ptr<EditMeasurementDeed> MeasurementManager::FindLastNudge(
    const Measurement* measurement) const {
  const MultiUndoer& undoer = document_.GetData().GetUndoer();
  std::shared_ptr<EditMeasurementDeed> last = nudge_.lock();
  const bool isLast = last && last.get() == undoer.GetUndoDeed() && !undoer.FindDeed(true);
  return isLast && last->GetBefore().front().measurement == measurement ? last : nullptr;
}

void MeasurementManager::Nudge(const MeasurementState& start, NudgeMode mode, double step,
                               const Point<double>& offset) {
  const SurfaceProjectionData* projection = FindProjection(start.plane);
  if (!projection) return;
  const Segment ends = start.measurement->GetEnds();
  const double startLength = GetMeasuredLength(*projection, start.ends);
  const double startAngle = projection->MeasureAngle(start.ends.first, start.ends.second);
  // What a pixel is worth at the end that moves.
  const double unit =
      GetMeasuredLength(*projection, {ends.second, ends.second + Point<double>{1, 1}});

  // What the mode doesn't change comes from the start, and what it changes from the present ends.
  // So a hundred turns still use the start's length, and rounding doesn't creep in.
  Point<double> from = start.ends.first;
  double angle = startAngle;
  double length = startLength;
  switch (mode) {
    case NudgeMode::kMove:
      // Only the first end is shifted by pixels; the second follows from the angle and length kept
      // on the plane.
      from = ends.first + offset;
      break;
    case NudgeMode::kRotate:
      angle = WholeTurn(projection->MeasureAngle(ends.first, ends.second) + unit * step);
      break;
    case NudgeMode::kLength:
      // With a pixel worth 0.02 and a step of 5, a length of 3 becomes 3.1; shrinking stops at 0.
      length = std::max(0.0, GetMeasuredLength(*projection, ends) + unit * step);
      break;
  }
  const Point<double> to = projection->PointFromAngleAndLength(
      from, angle, length, SurfaceProjectionData::kMeasurementUnits);
  ApplyMeasurementEdits({{start.measurement, start.plane, {from, to}}});
}

// Notices

void MeasurementManager::HandleMessage(ChangeSurfaceMessage const& message) {
  std::vector<MeasurementChange> changes;
  for (const SurfaceBoxChange& change : *message.changes) {
    for (Measurement* measurement : GetMeasurementsOf(change.surface)) {
      // The ends in the picture stay, but what they read changes with the plane, so previous and
      // present ends are equal here.
      changes.push_back({measurement, measurement->GetEnds()});
    }
  }
  if (!changes.empty()) changed_.Broadcast({changes});
}

void MeasurementManager::HandleMessage(SurfaceDiedMessage const& message) {
  // The extracted entry owns the measurements until the end of the function, so listeners get live
  // pointers; after that they are destroyed.
  const auto entry = measurements_.extract(message.surface);
  if (entry) removed_.Broadcast({ToList(entry.mapped())});
}

void MeasurementManager::HandleMessage(SurfaceEnableMessage const& message) {
  // Disabled ones stay in their list and are found here too, so they can come back with their
  // plane.
  const MeasurementList measurements = GetMeasurementsOf(message.surface);
  if (measurements.empty()) return;
  for (Measurement* measurement : measurements) {
    measurement->SetEnabled(message.surface->IsEnabled());
  }
  enabled_.Broadcast({measurements});
}

}  // namespace Calvora

// Owns the document's measurements, by plane, and tells of every change. It also carries what the
// user does with the first one, the first of those selected or else of all: reading its length,
// calibrating by it, moving it with the arrow keys.
//
// A measurement that an undo step has taken out belongs to the step.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/document/Deed.h"
#include "engine/document/ManagerServices.h"
#include "engine/measure/Measurement.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class Document;
class EditMeasurementDeed;

using MeasurementList = std::vector<Measurement*>;

struct AddMeasurementMessage {
  const MeasurementList& measurements;
};
struct RemoveMeasurementMessage {  // their plane is gone, or they are about to move to another
  const MeasurementList& measurements;
};
struct ChangeMeasurementMessage {
  const std::vector<MeasurementChange>& changes;
};
struct EnableMeasurementMessage {
  const MeasurementList& measurements;
};
struct MeasurementSelectionMessage {
  const MeasurementList& measurements;
};

class MeasurementManager final : public MeasurementService,
                                 public Listener<ChangeSurfaceMessage const&>,
                                 public Listener<SurfaceDiedMessage const&>,
                                 public Listener<SurfaceEnableMessage const&> {
 public:
  explicit MeasurementManager(Document& document);
  ~MeasurementManager() override;

  // For the constructor of a Document.
  static void MakeFor(Document& document);

  void Connect() override;

  // ---- The measurements ----

  void AddMeasurement(std::vector<std::unique_ptr<Measurement>> measurements);
  // Gives those back that were there, disabled.
  std::vector<std::unique_ptr<Measurement>> RemoveMeasurements(const MeasurementList& measurements);
  // One that would lie at infinity stays where it is.
  void ApplyMeasurementEdits(const std::vector<MeasurementState>& states);

  MeasurementList GetMeasurementsOf(const Surface* surface) const;
  MeasurementList GetMeasurementsSelectedFirst() const;  // only those enabled
  Items GetItems() const override;                       // likewise
  void ToggleItems(const Items& items) override;
  static MeasurementList ToMeasurementList(const Items& items);

  std::vector<Segment> GetMeasuredSegments(const Surface* surface) const override;
  void AddMeasuredSegment(Surface* surface, const Segment& segment) override;

  // ---- The first measurement ----

  double GetMeasurementLength() const;  // 1 when there is none

  // Makes it read as typed, by the unit of its planes. A gesture has a first call with `begin` and
  // a last one with `commit`, which makes one undo step of it; none when it ends where it began.
  void SetMeasurementLength(double typed, bool begin, bool commit);
  bool HasOpenGesture() const { return !calibration_.network.expired(); }

  enum class NudgeMode { kMove = 1, kRotate = 2, kLength = 3 };
  enum class KeyPhase { kPress = 1, kRepeat = 2, kRelease = 3 };
  // Presses of the same mode that follow each other are one undo step, too, however long a key is
  // held. What is done meanwhile ends it.
  void NudgeSelected(NudgeMode mode, double step, const Point<double>& offset, KeyPhase phase);

  // ---- Notices ----

  void AddListener(Listener<AddMeasurementMessage const&>* listener) {
    added_.AddListener(listener);
  }
  void AddListener(Listener<RemoveMeasurementMessage const&>* listener) {
    removed_.AddListener(listener);
  }
  void AddListener(Listener<ChangeMeasurementMessage const&>* listener) {
    changed_.AddListener(listener);
  }
  void AddListener(Listener<EnableMeasurementMessage const&>* listener) {
    enabled_.AddListener(listener);
  }
  void AddListener(Listener<MeasurementSelectionMessage const&>* listener) {
    selected_.AddListener(listener);
  }
  void HandleMessage(ChangeSurfaceMessage const& message) override;
  void HandleMessage(SurfaceDiedMessage const& message) override;
  void HandleMessage(SurfaceEnableMessage const& message) override;

 private:
  struct BySerial {
    bool operator()(const Surface* a, const Surface* b) const {
      return a->GetSerial() < b->GetSerial();
    }
  };
  using OwnedList = std::vector<std::unique_ptr<Measurement>>;

  // The planes that a gesture calibrates, and their unit before it.
  struct Calibration {
    std::weak_ptr<SurfaceRelations> network;
    double before = 0;
  };

  Measurement* FindFirst() const;  // null: there is none
  std::shared_ptr<EditMeasurementDeed> FindLastNudge(const Measurement* measurement) const;
  void Put(std::unique_ptr<Measurement> measurement);
  std::unique_ptr<Measurement> Take(Measurement* measurement);
  void MoveToSurface(Measurement& measurement, Surface* plane);
  void RecordCalibration();
  void Nudge(const MeasurementState& start, NudgeMode mode, double step,
             const Point<double>& offset);

  Document& document_;
  std::map<const Surface*, OwnedList, BySerial> measurements_;
  Calibration calibration_;
  std::weak_ptr<EditMeasurementDeed> nudge_;  // the last step of an arrow key
  NudgeMode nudgeMode_ = NudgeMode::kMove;    // in which it was made
  bool isNudging_ = false;                    // the key is held

  Broadcaster<AddMeasurementMessage const&> added_;
  Broadcaster<RemoveMeasurementMessage const&> removed_;
  Broadcaster<ChangeMeasurementMessage const&> changed_;
  Broadcaster<EnableMeasurementMessage const&> enabled_;
  Broadcaster<MeasurementSelectionMessage const&> selected_;
};

}  // namespace Calvora

// Owns the document's measurements, by plane, and tells of every change. It also carries what the
// user does with the first one, the first of those selected or else of all: reading its length,
// calibrating by it, moving it with the arrow keys.
//
// A measurement that an undo step has taken out belongs to the step.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/document/ManagerServices.h"
#include "engine/measure/Measurement.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class Document;

using MeasurementList = std::vector<Measurement*>;

struct AddMeasurementMessage {
  const MeasurementList& measurements;
};
struct RemoveMeasurementMessage {  // their plane is gone, or they move to another one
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

  void Connect() override;

  // ---- The measurements ----

  void AddMeasurement(std::vector<std::unique_ptr<Measurement>> measurements);
  // Gives them back, disabled.
  std::vector<std::unique_ptr<Measurement>> RemoveMeasurements(const MeasurementList& measurements);
  void ApplyMeasurementEdits(const std::vector<MeasurementState>& states);

  MeasurementList GetMeasurementsOf(const Surface* surface) const;
  MeasurementList GetMeasurementsSelectedFirst() const;  // only those enabled
  Items GetItems() const override;                       // likewise
  void ToggleItems(const Items& items) override;

  std::vector<Segment> GetMeasuredSegments(const Surface* surface) const override;
  void AddMeasuredSegment(Surface* surface, const Segment& segment) override;

  // ---- The first measurement ----

  static constexpr std::int32_t kShortestLength = 1;  // what the user may type
  static constexpr std::int32_t kLongestLength = 999;
  double GetMeasurementLength() const;  // 1 when there is none

  // Makes it read as typed, by the unit of its planes. A gesture has a first call with `begin` and
  // a last one with `commit`, which records it.
  void SetMeasurementLength(double typed, bool begin, bool commit);

  enum class NudgeMode { kMove = 1, kRotate = 2, kLength = 3 };
  enum class KeyPhase { kPress = 1, kRepeat = 2, kRelease = 3 };
  void NudgeSelected(NudgeMode mode, double step, const Point<double>& offset, KeyPhase phase);

  // ---- Notices ----

  void AddListener(Listener<AddMeasurementMessage const&>* listener);
  void AddListener(Listener<RemoveMeasurementMessage const&>* listener);
  void AddListener(Listener<ChangeMeasurementMessage const&>* listener);
  void AddListener(Listener<EnableMeasurementMessage const&>* listener);
  void AddListener(Listener<MeasurementSelectionMessage const&>* listener);
  void HandleMessage(ChangeSurfaceMessage const& message) override;
  void HandleMessage(SurfaceDiedMessage const& message) override;
  void HandleMessage(SurfaceEnableMessage const& message) override;

 private:
  Document& document_;
};

}  // namespace Calvora

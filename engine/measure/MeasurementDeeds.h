// Undo steps for measurements. A measurement belongs to the manager while it is in the document,
// and to a step while that keeps it out.
#pragma once

#include <memory>
#include <vector>

#include "engine/document/Deed.h"
#include "engine/measure/MeasurementManager.h"

namespace Calvora {

class MeasurementListDeed : public Deed {
 protected:
  explicit MeasurementListDeed(Document& document) : Deed(false), document_(document) {}

  void PutIn();
  void TakeOut();

  Document& document_;
  MeasurementList all_;
  std::vector<std::unique_ptr<Measurement>> removed_;  // the same, while the step has them
};

class AddMeasurementDeed final : public MeasurementListDeed {
 public:
  AddMeasurementDeed(Document& document, std::vector<std::unique_ptr<Measurement>> measurements);
  AddMeasurementDeed(Document& document, std::unique_ptr<Measurement> measurement);

  void Apply() override { PutIn(); }
  void Revert() override { TakeOut(); }
};

class RemoveMeasurementDeed final : public MeasurementListDeed {
 public:
  RemoveMeasurementDeed(Document& document, MeasurementList measurements);

  void Apply() override { TakeOut(); }
  void Revert() override { PutIn(); }
};

// Records that measurements have been moved.
class EditMeasurementDeed final : public Deed {
 public:
  // before: where they were. Where they are is read now.
  EditMeasurementDeed(Document& document, std::vector<MeasurementState> before);

  const std::vector<MeasurementState>& GetBefore() const { return before_; }

  // The same edit has gone on: it ends where they are now.
  void Extend();

  void Apply() override;
  void Revert() override;

 private:
  Document& document_;
  std::vector<MeasurementState> before_;
  std::vector<MeasurementState> after_;
};

}  // namespace Calvora

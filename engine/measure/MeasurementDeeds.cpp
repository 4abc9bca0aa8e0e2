/*
 * Puts measurements in and takes them out of the document, and replays their moves. Adding and
 * removing share PutIn and TakeOut, which pass ownership between removed_ and the manager; all_
 * holds plain pointers, which stay good because the same objects go back and forth.
 */
#include "engine/measure/MeasurementDeeds.h"

#include <utility>

#include "engine/document/Document.h"

namespace Calvora {

namespace {

MeasurementManager& GetManager(Document& document) {
  return *document.GetData().GetMeasurementManager();
}

}  // namespace

void MeasurementListDeed::PutIn() {
  GetManager(document_).AddMeasurement(std::exchange(removed_, {}));
}

void MeasurementListDeed::TakeOut() { removed_ = GetManager(document_).RemoveMeasurements(all_); }

AddMeasurementDeed::AddMeasurementDeed(Document& document,
                                       std::vector<std::unique_ptr<Measurement>> measurements)
    : MeasurementListDeed(document) {
  removed_ = std::move(measurements);
  // Reads removed_, as the parameter is empty after the move.
  for (const auto& measurement : removed_) all_.push_back(measurement.get());
}

AddMeasurementDeed::AddMeasurementDeed(Document& document, std::unique_ptr<Measurement> measurement)
    : MeasurementListDeed(document) {
  all_.push_back(measurement.get());
  removed_.push_back(std::move(measurement));
}

RemoveMeasurementDeed::RemoveMeasurementDeed(Document& document, MeasurementList measurements)
    : MeasurementListDeed(document) {
  all_ = std::move(measurements);
}

// after_ starts as a copy of before_ to name the same measurements in the same order; Extend then
// overwrites plane and ends with the present ones.
EditMeasurementDeed::EditMeasurementDeed(Document& document, std::vector<MeasurementState> before)
    : Deed(true), document_(document), before_(std::move(before)), after_(before_) {
  Extend();
}

void EditMeasurementDeed::Extend() {
  for (MeasurementState& state : after_) {
    state.plane = state.measurement->GetSurface();
    state.ends = state.measurement->GetEnds();
  }
}

void EditMeasurementDeed::Apply() { GetManager(document_).ApplyMeasurementEdits(after_); }

void EditMeasurementDeed::Revert() { GetManager(document_).ApplyMeasurementEdits(before_); }

}  // namespace Calvora

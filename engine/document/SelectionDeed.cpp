#include "engine/document/SelectionDeed.h"

#include <utility>

#include "engine/document/Document.h"

namespace Calvora {

SelectionDeed::SelectionDeed(Document& document, std::int32_t kind, bool done)
    : Deed(done), document_(document), kind_(kind) {
  if (const MarqueeService* marquee = document.GetData().GetMarquee()) {
    after_ = marquee->CopySelection();
    before_ = marquee->CopySavedSelection();
  }
}

PlaneService& SelectionDeed::GetPlanes() const { return *document_.GetData().GetPlanes(); }

void SelectionDeed::PutSelection(const MarqueeService::SelectionCopy& selection) const {
  MarqueeService* marquee = document_.GetData().GetMarquee();
  if (!marquee) return;
  marquee->WithoutMatte([&] {
    if (selection) {
      marquee->PutSelection(*selection, true);
    } else {
      marquee->ClearSelection();
    }
  });
}

void SelectionDeed::Apply() {
  document_.GetData().CommitBrushWork();
  PutSelection(after_);
}

void SelectionDeed::Revert() {
  document_.GetData().CommitBrushWork();
  MarqueeService* marquee = document_.GetData().GetMarquee();
  if (!revertsSavedOnly_ || !marquee) {
    PutSelection(before_);
  } else if (before_) {
    marquee->RestoreSavedSelection(*before_);
  } else {
    marquee->ClearSavedSelection();
  }
}

DeleteAreaDeed::DeleteAreaDeed(Document& document, std::shared_ptr<DetachableStep> stamp)
    : SelectionDeed(document, 0, false), stamp_(std::move(stamp)) {}

void DeleteAreaDeed::Apply() {
  if (stamp_) stamp_->RevertAlone();
  SelectionDeed::Apply();
}

void DeleteAreaDeed::Revert() {
  SelectionDeed::Revert();
  if (stamp_) stamp_->ApplyAlone();
}

}  // namespace Calvora

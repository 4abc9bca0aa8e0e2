/*
 * Moves the marquee between two selections copied when a step is constructed, one for redo and one
 * for undo. Either way, pending brush work is committed before the selection is touched.
 * DeleteAreaDeed runs the same moves, but takes its stamp out before them on redo and puts it back
 * after them on undo.
 */
#include "engine/document/SelectionDeed.h"

#include <utility>

#include "engine/document/Document.h"

namespace Calvora {

SelectionDeed::SelectionDeed(Document& document, std::int32_t kind, bool done)
    : Deed(done), document_(document), kind_(kind) {
  // Without a marquee both copies stay as constructed, and PutSelection later does nothing.
  if (const MarqueeService* marquee = document.GetData().GetMarquee()) {
    after_ = marquee->CopySelection();
    before_ = marquee->CopySavedSelection();
  }
}

PlaneService& SelectionDeed::GetPlanes() const { return *document_.GetData().GetPlanes(); }

void SelectionDeed::PutSelection(const MarqueeService::SelectionCopy& selection) const {
  MarqueeService* marquee = document_.GetData().GetMarquee();
  if (marquee) marquee->WithoutMatte([&] { marquee->ReplaceSelection(selection); });
}

void SelectionDeed::Apply() {
  document_.GetData().CommitBrushWork();
  PutSelection(after_);
}

void SelectionDeed::Revert() {
  document_.GetData().CommitBrushWork();
  MarqueeService* marquee = document_.GetData().GetMarquee();
  if (revertsSavedOnly_ && marquee) {
    marquee->RestoreSavedSelection(before_);
  } else {
    PutSelection(before_);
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

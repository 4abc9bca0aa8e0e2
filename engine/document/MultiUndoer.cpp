/*
 * Keeps the undo history as one list in which the done steps come first and the undone ones last.
 * Undo takes back the last done step, Redo makes the first undone one again, and a new step cuts
 * off the undone tail, so that this order holds. Listeners hear of each change after it has been
 * made.
 */
#include "engine/document/MultiUndoer.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace Calvora {

void Deed::Do() {
  // A deed that is already done passes through unchanged. done_ is set only after Apply returns,
  // so one that throws still counts as not made.
  if (done_) return;
  Apply();
  done_ = true;
}

void Deed::Undo() {
  if (!done_) return;
  Revert();
  done_ = false;
}

void MultiUndoer::AddDeed(std::shared_ptr<Deed> deed) {
  // Room for the 20 kept steps and the new one is made before the change, so that push_back
  // needn't allocate once the document has changed.
  steps_.reserve(kMostSteps + 1);
  deed->Do();

  const auto undone =
      std::find_if(steps_.begin(), steps_.end(), [](const auto& step) { return !step->IsDone(); });
  const Steps forgotten(std::make_move_iterator(undone), std::make_move_iterator(steps_.end()));
  steps_.erase(undone, steps_.end());
  steps_.push_back(std::move(deed));
  notifier_.Broadcast(kAdded);

  while (steps_.size() > kMostSteps) {
    const std::shared_ptr<Deed> oldest = std::move(steps_.front());
    steps_.erase(steps_.begin());
    droppedSteps_ = true;
    oldest->ForgetPredecessors();
  }
}

void MultiUndoer::Undo() {
  const std::shared_ptr<Deed> deed = FindDeed(false);
  if (!deed) return;
  deed->Undo();
  notifier_.Broadcast(kUndone);
}

void MultiUndoer::Redo() {
  const std::shared_ptr<Deed> deed = FindDeed(true);
  if (!deed) return;
  deed->Do();
  notifier_.Broadcast(kRedone);
}

void MultiUndoer::Clear() {
  // The list is emptied before the steps are told.
  for (const auto& step : std::exchange(steps_, {})) step->ForgetPredecessors();
  droppedSteps_ = false;
  notifier_.Broadcast(kCleared);
}

std::shared_ptr<Deed> MultiUndoer::FindDeed(bool redo) const {
  if (redo) {
    const auto found = std::find_if(steps_.begin(), steps_.end(),
                                    [](const auto& step) { return !step->IsDone(); });
    return found == steps_.end() ? nullptr : *found;
  }
  const auto found =
      std::find_if(steps_.rbegin(), steps_.rend(), [](const auto& step) { return step->IsDone(); });
  return found == steps_.rend() ? nullptr : *found;
}

}  // namespace Calvora

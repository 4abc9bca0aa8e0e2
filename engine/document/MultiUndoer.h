// The undo history of a document.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/document/Broadcaster.h"
#include "engine/document/Deed.h"

namespace Calvora {

class MultiUndoer {
 public:
  enum UndoerNotifyState : std::int32_t { kAdded = 0, kUndone = 1, kRedone = 2, kCleared = 3 };

  static constexpr std::size_t kMostSteps = 20;

  // Makes the step's change, unless it is done, and forgets all that had been undone. The oldest
  // step goes when there are too many. A step that throws is not recorded.
  void AddDeed(std::shared_ptr<Deed> deed);

  // Nothing happens when there is no such step.
  void Undo();
  void Redo();

  void Clear();  // forgets all steps; the document stays as it is

  bool CanUndo() const { return GetUndoDeed() != nullptr; }

  // Whether the document differs from what it was when the history was last cleared, as far as the
  // history knows: also when the steps that made the difference have been dropped for their age.
  bool HasChanges() const { return droppedSteps_ || CanUndo(); }

  // The step that Undo takes back, or that Redo makes again; null when there is none.
  std::shared_ptr<Deed> FindDeed(bool redo) const;
  Deed* GetUndoDeed() const { return FindDeed(false).get(); }
  std::shared_ptr<Deed> GetUndoDeedShared() const { return FindDeed(false); }

  bool IsEmpty() const { return steps_.empty(); }

  void AddListener(Listener<UndoerNotifyState>* listener) { notifier_.AddListener(listener); }

 private:
  using Steps = std::vector<std::shared_ptr<Deed>>;

  Steps steps_;  // oldest first; those that have been undone come last
  bool droppedSteps_ = false;
  Broadcaster<UndoerNotifyState> notifier_;
};

}  // namespace Calvora

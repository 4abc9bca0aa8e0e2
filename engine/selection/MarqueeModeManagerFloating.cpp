// The stamp of the floating selection: how it is made, changed, and given to the undo history.
#include <utility>

#include "engine/document/Document.h"
#include "engine/selection/DuplicateSurfaceAreaDeed.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PixelArea.h"
#include "engine/tools/PlatformCursors.h"

namespace Calvora {

namespace {

// Where a selection is seen. It may reach out of the picture, but not endlessly.
IntRect GetVisibleArea(const SurfaceSelection& selection) {
  // Doubled, the limit is 33,554,432, which a 32-bit int still holds, so the clipping rectangle
  // can't overflow.
  constexpr int kFar = 1 << 24;
  return RoundToPixels(selection.GetBounds(true, false), {-kFar, -kFar, 2 * kFar, 2 * kFar});
}

}  // namespace

// stamp_ may still be set when nothing floats any more, so callers ask here and get null in that
// case.
std::shared_ptr<DuplicateSurfaceAreaDeed> MarqueeModeManager::GetStamp() const {
  return IsFloating() ? stamp_ : nullptr;
}

// pending_ is emptied before the undo runs, so nothing called from there finds a step that is half
// taken back. Without a pending step this does nothing.
void MarqueeModeManager::LiftPendingStamp() {
  if (const auto step = std::exchange(pending_, nullptr)) step->Undo();
}

// Clears the ground for the next stamp and returns the kind it must be made with, which can differ
// from the one passed in. A pending stamp is undone and hands on its kind. An open gesture without
// one keeps its own kind. Otherwise the recorded stamp is lifted and remembered in lifted_, so
// that PutBackStamp can restore it.
FloatingChange MarqueeModeManager::BeginFloatingChange(FloatingChange kind) {
  if (pending_) {
    kind = pending_->GetChange();
    LiftPendingStamp();
    return kind;
  }
  if (gesture_) return gesture_->kind;
  const std::shared_ptr<DuplicateSurfaceAreaDeed> stamp = GetStamp();
  if (!stamp) return kind;
  MultiUndoer& undoer = document_.GetData().GetUndoer();
  // A fresh copy and the move that brings it to its place are one step.
  if (kind == FloatingChange::kMove && stamp->GetChange() == FloatingChange::kFreshCopy) {
    kind = FloatingChange::kFreshCopy;
  }
  // The old deed is replaced only if it has the same kind and is the next to be undone. Two moves
  // in a row thus end as one step, while another deed between them keeps them apart.
  const bool replaces = stamp->GetChange() == kind && undoer.GetUndoDeed() == stamp.get();
  // The shown selection is copied before the undo below, which may change it.
  LiftedStamp lifted{stamp, replaces, *current_, nullptr};
  if (replaces) {
    const NestedScope nested(*stamp);
    undoer.Undo();
    const SurfaceSelection* before = stamp->GetSelectionBefore();
    // The merged step has to lead back to where the first one began, so saved_ becomes the
    // selection from before the undone stamp, or null if it had none. The value it held waits in
    // lifted for PutBackStamp.
    lifted.saved =
        std::exchange(saved_, before ? std::make_unique<SurfaceSelection>(*before) : nullptr);
  } else {
    // The deed keeps its place in the history here, and saved_ stays in use, so it is copied
    // instead of moved.
    stamp->RevertAlone();
    if (saved_) lifted.saved = std::make_unique<SurfaceSelection>(*saved_);
  }
  lifted_ = std::move(lifted);
  return kind;
}

// Undoes what BeginFloatingChange did, by the same route: redo after an undo, ApplyAlone after
// RevertAlone. The redo brings back the right deed only while no other deed was added since the
// lift. The selection goes last, so that it wins over whatever the redo has set.
void MarqueeModeManager::PutBackStamp() {
  if (!lifted_) return;
  LiftedStamp lifted = *std::exchange(lifted_, std::nullopt);
  if (lifted.isUndone) {
    const NestedScope nested(*lifted.step);
    document_.GetData().GetUndoer().Redo();
  } else {
    lifted.step->ApplyAlone();
  }
  saved_ = std::move(lifted.saved);
  PutSelection(lifted.shown, true);
}

bool MarqueeModeManager::UpdateFloating(FloatingChange kind, const SurfaceSelection& selection,
                                        StampQuality quality) {
  if (!current_) return false;
  if (!selection.IsValid()) {
    // During a gesture an invalid selection is simply refused and the last good stamp stays.
    // Outside one the change is over, so the lifted stamp returns.
    if (!gesture_) PutBackStamp();
    return false;
  }
  // Held as a shared pointer because LiftPendingStamp lets go of the step, while Stamp and the
  // error path still need it.
  const std::shared_ptr<DuplicateSurfaceAreaDeed> former = pending_;
  if (former) {
    kind = former->GetChange();
    LiftPendingStamp();
  }
  const SurfaceSelection before = *current_;
  *current_ = selection;
  if (!current_->IsFloating()) return false;
  try {
    Stamp(kind, quality, former.get());
  } catch (...) {
    *current_ = before;
    // With a former stamp, that one is applied again. Without one, a lifted stamp comes back here,
    // but during a gesture this is left to the caller, as AbandonGesture does it.
    if (former) {
      former->Do();
      pending_ = former;
    } else if (!gesture_) {
      PutBackStamp();
    }
    throw;
  }
  NotifyModifyArea(GetVisibleArea(before), GetVisibleArea(*current_), false);
  return true;
}

// The former stamp of the same drag, if there is one.
void MarqueeModeManager::Stamp(FloatingChange kind, StampQuality quality,
                               DuplicateSurfaceAreaDeed* former) {
  SourceImage* picture = document_.GetData().GetSourceImage();
  if (!picture) return;
  std::unique_ptr<PlatformCursors::WaitCursor> waiting;
  if (quality == StampQuality::kFinal) waiting = PlatformCursors::NewWaitCursor();
  SelectionCopy previous;
  if (lifted_ && lifted_->isUndone) {
    previous = lifted_->step->GetPreviousSelection();  // this step takes the other's place
  } else if (previous_) {
    previous = std::make_shared<SurfaceSelection>(*previous_);
  }
  // The step is built from *current_, so the new selection must be in place before Stamp is
  // called.
  const auto step = std::make_shared<DuplicateSurfaceAreaDeed>(
      kind, document_, *current_, picture->GetWorkImage(), std::move(previous), quality);
  if (gesture_) step->TakeSavedCells(former);
  // If Do throws, pending_ is still null, and UpdateFloating can put the former step there.
  step->Do();
  pending_ = step;
}

// Turns the pending stamp into a recorded one. lifted_ is dropped even if nothing is pending, so
// after this call PutBackStamp has nothing to restore.
void MarqueeModeManager::CommitPendingDeed() {
  const std::optional<LiftedStamp> lifted = std::exchange(lifted_, std::nullopt);
  const std::shared_ptr<DuplicateSurfaceAreaDeed> step = std::exchange(pending_, nullptr);
  if (!step) return;
  step->SetNested(false);
  if (lifted && lifted->isUndone) {
    // A replacing step inherits the former of the one it replaces. With stamps A and B recorded
    // and C taking B's place, C points to A, since B is no longer in the history.
    step->SetFormer(lifted->step->GetFormer());
  } else {
    step->SetFormer({stamp_, lifted.has_value()});
  }
  stamp_ = step;
  document_.GetData().GetUndoer().AddDeed(step);
}

bool MarqueeModeManager::StartFloating(FloatingChange kind, const SurfaceSelection& selection,
                                       StampQuality quality) {
  SurfaceSelection started = selection;
  started.SetFeather(feather_);
  started.SetOpacity(opacity_);
  try {
    if (!UpdateFloating(kind, started, quality)) {
      RestoreSaved();
      return false;
    }
  } catch (...) {
    RestoreSaved();
    throw;
  }
  // Reached only after a successful stamp, so a failed start leaves heal_ and the previous
  // selection alone.
  heal_ = started.GetHeal();
  SetPreviousSelection(started);
  return true;
}

// Gestures

void MarqueeModeManager::BuildProxies(double zoom) {
  SourceImage* picture = document_.GetData().GetSourceImage();
  SourceImage* content = current_->GetContentImage();
  SelectionMatte* matte = document_.GetData().GetHostSelection();
  content->BuildProxy(zoom);
  if (picture && picture != content) picture->BuildProxy(zoom);
  if (matte) matte->SetScale(zoom);
  // All or none: one may have found no memory.
  if ((picture && picture->GetScale() != content->GetScale()) ||
      (matte && matte->GetMatte() && matte->GetScale() != content->GetScale())) {
    ReleaseProxies();
  }
}

// Reads gesture_->start, so it has to run before gesture_ is reset.
void MarqueeModeManager::ReleaseProxies() {
  gesture_->start.GetContentImage()->ReleaseProxy();
  if (SourceImage* picture = document_.GetData().GetSourceImage()) picture->ReleaseProxy();
  if (SelectionMatte* matte = document_.GetData().GetHostSelection()) matte->ClearReducedMatte();
}

void MarqueeModeManager::BeginInteractive(FloatingChange kind, double zoom) {
  FinishOpenGesture();
  if (!IsFloating()) return;
  SaveSelection();
  // Must come before gesture_ is set, because with a gesture open BeginFloatingChange returns
  // without lifting the recorded stamp.
  kind = BeginFloatingChange(kind);
  gesture_ = Gesture{kind, *current_};
  try {
    BuildProxies(zoom);
    UpdateFloating(kind, SurfaceSelection(*current_), StampQuality::kDragging);
  } catch (...) {
    AbandonGesture();
    throw;
  }
}

// The dragging stamp is undone first, then the proxies go, and the last stamp is made at final
// quality with no gesture open. Only this one reaches the history.
void MarqueeModeManager::EndInteractive(FloatingChange kind) {
  if (!gesture_) return;
  kind = BeginFloatingChange(kind);
  ReleaseProxies();
  gesture_.reset();
  UpdateFloating(kind, SurfaceSelection(*current_), StampQuality::kFinal);
  CommitPendingDeed();
}

// The selection is as it was before the gesture, and so are pixels and history.
void MarqueeModeManager::AbandonGesture() {
  LiftPendingStamp();
  ReleaseProxies();
  const SurfaceSelection start = std::exchange(gesture_, std::nullopt)->start;
  PutSelection(start, true);
  PutBackStamp();
}

// BeginInteractive calls this first, so two gestures never overlap. Repeated nudges that opened no
// gesture are recorded here as one move.
void MarqueeModeManager::FinishOpenGesture() {
  const NudgeState nudge = std::exchange(nudge_, NudgeState::kIdle);
  if (gesture_) {
    EndInteractive(gesture_->kind);
  } else if (nudge == NudgeState::kRepeating) {
    RecordSelection(kMoved);
  }
}

}  // namespace Calvora

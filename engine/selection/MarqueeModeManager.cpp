/*
 * Holds the current selection and the saved one, and tells listeners when the current one appears,
 * changes or goes. A checked change goes through InstallSelection, which adds the options and
 * hands over to PutSelection; changes to a floating selection are passed on to the floating copy.
 * Undo steps are recorded apart from that, so SaveSelection has to run before the selection is
 * replaced. Operations that must not cut into a drag or key repeat call FinishOpenGesture first.
 */
#include "engine/selection/MarqueeModeManager.h"

#include <typeinfo>

#include "engine/document/Document.h"
#include "engine/document/SelectionDeed.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

MarqueeModeManager::MarqueeModeManager(Document& document)
    : document_(document), floating_(document, *this) {}

void MarqueeModeManager::Connect() {
  if (SurfacesModeManager* planes = document_.GetData().GetSurfacesModeManager()) {
    // The casts pick the overload: this object is a listener of both kinds, so a bare pointer
    // would be ambiguous.
    planes->AddListener(static_cast<Listener<RemoveSurfaceMessage const&>*>(this));
    planes->AddListener(static_cast<Listener<SurfaceDiedMessage const&>*>(this));
  }
}

SelectionKind MarqueeModeManager::GetSelectionKind() const {
  if (!current_) return SelectionKind::kNone;
  return current_->IsFloating() ? SelectionKind::kFloating : SelectionKind::kPlain;
}

// Options

bool MarqueeModeManager::GetMultiSurface() const {
  return current_ ? current_->GetMultiSurface() : multiSurface_;
}

bool MarqueeModeManager::GetClipToSurface() const {
  return current_ ? current_->GetClipToSurface() : clipToSurface_;
}

void MarqueeModeManager::SetMultiSurface(bool multiSurface) {
  if (multiSurface == GetMultiSurface()) return;
  multiSurface_ = multiSurface;
  SetSurfaceOption(FloatingChange::kMultiSurface,
                   [=](SurfaceSelection& selection) { selection.SetMultiSurface(multiSurface); });
}

void MarqueeModeManager::SetClipToSurface(bool clip) {
  if (clip == GetClipToSurface()) return;
  clipToSurface_ = clip;
  SetSurfaceOption(FloatingChange::kClip,
                   [=](SurfaceSelection& selection) { selection.SetClipToSurface(clip); });
}

void MarqueeModeManager::SetSurfaceOption(FloatingChange kind,
                                          const std::function<void(SurfaceSelection&)>& edit) {
  // Taken with no selection at all, too; only a plain one is changed here, and without an undo
  // step.
  if (!HasPlainSelection()) return floating_.EditFloating(kind, true, edit);
  SurfaceSelection changed = *current_;
  edit(changed);
  InstallSelection(changed);
}

// The selection

bool MarqueeModeManager::InstallSelection(const SurfaceSelection& selection, bool broadcast) {
  // Checked before anything is touched, so a refused selection leaves options, move mode and
  // listeners as they were.
  if (!selection.IsValid()) return false;
  SurfaceSelection installed = selection;
  floating_.ApplyOptions(installed);
  moveMode_ = MoveMode::kDestination;
  PutSelection(installed, broadcast);
  return true;
}

void MarqueeModeManager::PutSelection(const SurfaceSelection& selection, bool broadcast) {
  // The messages carry bare pointers, so the former selection is held here until the broadcast is
  // over. The new one is built before the exchange, which lets a caller pass the current selection
  // itself.
  const SelectionCopy before =
      std::exchange(current_, std::make_shared<SurfaceSelection>(selection));
  if (!broadcast) return;
  if (before) {
    changeSelection_.Broadcast({before.get(), current_.get()});
  } else {
    newSelection_.Broadcast({current_.get()});
  }
}

void MarqueeModeManager::ClearSelection() {
  // Comes before the test for a selection, because abandoning a gesture can put another one in
  // place.
  floating_.AbandonGesture();
  nudge_ = NudgeState::kIdle;
  if (!current_) return;
  const SelectionCopy before = std::exchange(current_, nullptr);
  if (SelectionMatte* matte = document_.GetData().GetHostSelection()) matte->ClearMarqueeMatte();
  clearSelection_.Broadcast({before.get()});
}

void MarqueeModeManager::Deselect(bool record) {
  FinishOpenGesture();
  if (!current_) {
    saved_.reset();
    return;
  }
  WithoutMatte([&] {
    SaveSelection();
    ClearSelection();
    if (!record) return;
    document_.GetData().GetUndoer().AddDeed(
        std::make_shared<SelectionDeed>(document_, kDeselected, false));
  });
}

void MarqueeModeManager::RecordSelection(SelectionStep step) {
  MultiUndoer& undoer = document_.GetData().GetUndoer();
  const Deed* last = undoer.GetUndoDeed();
  // The exact type is asked for, as pixel steps derive from SelectionDeed and must not be merged.
  // Two kMoved steps in a row end up as one: the first is undone, the second added in its place.
  // The flag has to be set before Undo, which reverts the step.
  if (last && typeid(*last) == typeid(SelectionDeed)) {
    const auto former = std::static_pointer_cast<SelectionDeed>(undoer.GetUndoDeedShared());
    if (former->GetKind() == step) {
      former->SetRevertsSavedOnly(true);
      undoer.Undo();
    }
  }
  undoer.AddDeed(std::make_shared<SelectionDeed>(document_, step, false));
}

void MarqueeModeManager::FinishOpenGesture() {
  // Reset first, so that a nested call finds nothing left to finish. A key repeat on a floating
  // selection has a gesture of the floating copy, which ends it; one on a plain selection has
  // none, and its step is recorded here. A key that is merely pressed has moved nothing and leaves
  // no step.
  const NudgeState nudge = std::exchange(nudge_, NudgeState::kIdle);
  if (floating_.IsInteractive()) {
    floating_.EndInteractive();
  } else if (nudge == NudgeState::kRepeating) {
    RecordSelection(kMoved);
  }
}

void MarqueeModeManager::ChangeUnits(const std::function<void()>& change) {
  FinishOpenGesture();
  const auto changeAll = [&] { floating_.ChangeUnits(change); };
  if (!current_) return changeAll();
  // A new object, as others may still hold the current one. The change runs inside StayInPlace,
  // which needs the planes both before and after it; current_ is replaced only when that is done,
  // and nobody is notified.
  const auto moved = std::make_shared<SurfaceSelection>(*current_);
  moved->StayInPlace(changeAll);
  current_ = moved;
}

// Notices

void MarqueeModeManager::NotifyModifyArea(const IntRect& first, const IntRect& second,
                                          bool deferred) {
  modifyArea_.Broadcast({first, second, deferred});
}

void MarqueeModeManager::AddListener(Listener<ModifyAreaMessage const&>* listener) {
  modifyArea_.AddListener(listener);
}

void MarqueeModeManager::AddListener(Listener<NewMarqueeSelectionMessage const&>* listener) {
  newSelection_.AddListener(listener);
}

void MarqueeModeManager::AddListener(Listener<ClearMarqueeSelectionMessage const&>* listener) {
  clearSelection_.AddListener(listener);
}

void MarqueeModeManager::AddListener(Listener<ChangeMarqueeSelectionMessage const&>* listener) {
  changeSelection_.AddListener(listener);
}

void MarqueeModeManager::HandleMessage(RemoveSurfaceMessage const& message) {
  if (current_ && (message.surface == current_->GetSourceSurface() ||
                   message.surface == current_->GetDestinationSurface())) {
    ClearSelection();
  }
}

// Undo steps keep the planes that they need. Nobody else may ask for one that is gone.
void MarqueeModeManager::HandleMessage(SurfaceDiedMessage const& message) {
  // Unlike a removed plane, a dead one can't come back through undo, so the saved selection and
  // the floating copy have to let go of it as well.
  if (current_ && current_->LiesOn(message.surface)) ClearSelection();
  if (saved_ && saved_->LiesOn(message.surface)) saved_.reset();
  floating_.ForgetSurface(message.surface);
}

}  // namespace Calvora

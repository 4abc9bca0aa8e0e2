/*
 * Edits the floating selection by taking its stamp out of the picture and making a new one.
 * BeginFloatingChange lifts the committed stamp into lifted_, Restamp makes a pending one for each
 * state, and CommitPendingDeed gives the last of them to the undo history. If an edit is refused
 * or dropped, PutBackStamp restores what was lifted. A gesture keeps its starting selection and
 * its kind from the first change to the final one, so that many drag stamps end as one step.
 * Separately, previous_ holds the state that RepeatTransform measures the last change from.
 */
#include "engine/selection/FloatingCopy.h"

#include <algorithm>
#include <utility>

#include "engine/document/Transaction.h"
#include "engine/selection/DuplicateSurfaceAreaDeed.h"
#include "engine/selection/PixelArea.h"
#include "engine/selection/SelectionMatte.h"
#include "engine/tools/PlatformCursors.h"

namespace Calvora {

namespace {

// Where a selection is seen. It may reach out of the picture, but not endlessly.
IntRect GetVisibleArea(const SurfaceSelection& selection) {
  // The limits run from -16777216 to 16777216 both ways, and their width of 33554432 still fits an
  // int.
  constexpr int kFar = 1 << 24;
  return RoundToPixels(selection.GetBounds(true, false), {-kFar, -kFar, 2 * kFar, 2 * kFar});
}

}  // namespace

FloatingCopy::FloatingCopy(Document& document, MarqueeService& marquee)
    : document_(document), marquee_(marquee) {}

FloatingCopy::SelectionCopy FloatingCopy::GetFloating() const {
  SelectionCopy selection = marquee_.CopySelection();
  return selection && selection->IsFloating() ? selection : nullptr;
}

// Options

bool FloatingCopy::CanEditFloatOptions() const {
  const SelectionCopy selection = marquee_.CopySelection();
  // Content that keeps its alpha is stamped without a soft edge.
  return !selection || !selection->GetContentImage()->GetKeepAlpha();
}

std::int32_t FloatingCopy::GetFeather() const {
  const SelectionCopy selection = marquee_.CopySelection();
  // The selection's own value comes first, and the stored option serves when nothing is selected.
  // Undo changes the selection but not the option, so the two can differ.
  return selection ? selection->GetFeather() : feather_;
}

std::int32_t FloatingCopy::GetOpacity() const {
  const SelectionCopy selection = marquee_.CopySelection();
  return selection ? selection->GetOpacity() : opacity_;
}

std::int32_t FloatingCopy::GetHeal() const {
  const SelectionCopy selection = marquee_.CopySelection();
  return selection ? selection->GetHeal() : heal_;
}

bool FloatingCopy::GetFlip() const {
  const SelectionCopy floating = GetFloating();
  return floating && floating->GetFlip();
}

bool FloatingCopy::GetFlop() const {
  const SelectionCopy floating = GetFloating();
  return floating && floating->GetFlop();
}

// Values may come from stored settings: they are kept in their ranges.

void FloatingCopy::SetFeather(std::int32_t feather, bool final) {
  feather = std::clamp(feather, 0, SurfaceSelection::kHighestFeather);
  // A final call goes on even with an equal value, since it has to end the gesture that earlier
  // calls opened.
  if (feather == feather_ && !final) return;
  const Transaction transaction(document_);
  feather_ = feather;
  EditFloating(FloatingChange::kFeather, final,
               [=](SurfaceSelection& selection) { selection.SetFeather(feather); });
}

void FloatingCopy::SetOpacity(std::int32_t opacity, bool final) {
  opacity = std::clamp(opacity, 0, 100);
  if (opacity == opacity_ && !final) return;
  const Transaction transaction(document_);
  opacity_ = opacity;
  EditFloating(FloatingChange::kOpacity, final,
               [=](SurfaceSelection& selection) { selection.SetOpacity(opacity); });
}

void FloatingCopy::SetHeal(std::int32_t heal) {
  heal = std::clamp(heal, 0, 2);
  if (heal == heal_ && heal == GetHeal()) return;  // undo may have left the two apart
  const Transaction transaction(document_);
  heal_ = heal;
  EditFloating(FloatingChange::kHeal, true,
               [=](SurfaceSelection& selection) { selection.SetHeal(heal); });
}

void FloatingCopy::SetFlip(bool flip) {
  // Mirroring has no stored option, so without a floating selection there is nothing to set.
  if (!GetFloating() || flip == GetFlip()) return;
  const Transaction transaction(document_);
  EditFloating(FloatingChange::kMirror, true,
               [=](SurfaceSelection& selection) { selection.SetFlip(flip); });
}

void FloatingCopy::SetFlop(bool flop) {
  if (!GetFloating() || flop == GetFlop()) return;
  const Transaction transaction(document_);
  EditFloating(FloatingChange::kMirror, true,
               [=](SurfaceSelection& selection) { selection.SetFlop(flop); });
}

void FloatingCopy::ApplyOptions(SurfaceSelection& selection) const {
  selection.SetFeather(feather_);
  selection.SetOpacity(opacity_);
  selection.SetHeal(heal_);
}

// Whole edits

bool FloatingCopy::StartFloating(FloatingChange kind, const SurfaceSelection& selection,
                                 StampQuality quality) {
  // Callers save the selection first, because a refusal or an exception puts the saved one back.
  // Feather and opacity come from the options, while the heal mode comes from the selection and
  // becomes the option.
  const auto started = std::make_shared<SurfaceSelection>(selection);
  started->SetFeather(feather_);
  started->SetOpacity(opacity_);
  try {
    if (!Restamp(kind, *started, quality)) {
      marquee_.ReplaceSelection(marquee_.CopySavedSelection());
      return false;
    }
  } catch (...) {
    marquee_.ReplaceSelection(marquee_.CopySavedSelection());
    throw;
  }
  heal_ = started->GetHeal();
  // Has to come after Restamp, whose step takes the older value along for its own undo.
  previous_ = started;
  CommitPendingDeed();
  return true;
}

// Changes that the user goes on with are a gesture, which the final one ends.
void FloatingCopy::EditFloating(FloatingChange kind, bool final,
                                const std::function<void(SurfaceSelection&)>& edit) {
  if (!marquee_.CopySelection()) return;
  // Only the first call of a series saves the selection, so undo leads back to before the whole
  // series.
  if (!gesture_ || gesture_->kind != kind) {
    marquee_.FinishOpenGesture();
    marquee_.SaveSelection();
  }
  const SelectionCopy before = marquee_.CopySelection();
  SurfaceSelection changed = *before;
  edit(changed);
  // The values are back where the gesture began: opacity dragged from 100 to 40 and back to 100
  // leaves no undo step.
  if (final && gesture_ && changed.GetFeather() == gesture_->start->GetFeather() &&
      changed.GetOpacity() == gesture_->start->GetOpacity()) {
    return AbandonGesture();
  }
  // Has to run before gesture_ is set, because with an open gesture it takes the committed stamp
  // as lifted already.
  kind = BeginFloatingChange(kind);
  if (final) {
    // Closed before stamping, so that a refused or failing Restamp puts the lifted stamp back
    // itself.
    gesture_.reset();
  } else if (!gesture_ && before->IsFloating()) {
    gesture_ = Gesture{kind, before};
  }
  Restamp(kind, changed, final ? StampQuality::kFinal : StampQuality::kNormal);
  if (final) CommitPendingDeed();
}

bool FloatingCopy::DuplicateFloating(bool inPlace) {
  marquee_.FinishOpenGesture();
  const SelectionCopy floating = GetFloating();
  if (!floating) return false;
  const Transaction transaction(document_);
  marquee_.SaveSelection();
  SurfaceSelection copy = *floating;
  if (inPlace) {
    // From now on it shows the picture under itself.
    copy = SelectUnderFloating().FloatInPlace();
    // This selection is made anew, so the heal mode is carried over by hand; StartFloating sets
    // feather and opacity.
    copy.SetHeal(floating->GetHeal());
  }
  return StartFloating(FloatingChange::kFreshCopy, copy, StampQuality::kDragging);
}

void FloatingCopy::RepeatTransform() {
  marquee_.FinishOpenGesture();
  const SelectionCopy before = GetFloating();
  const SelectionCopy previous = previous_;
  if (!before || !previous) return;
  // If the earlier state was not floating yet, the copy set out from its source, so the source's
  // plane and centre serve as the start.
  const bool wasFloating = previous->IsFloating();
  const Surface* reference =
      wasFloating ? previous->GetDestinationSurface() : before->GetSourceSurface();
  // The centres are compared as plain coordinates, which makes sense on one plane only.
  if (before->GetDestinationSurface() != reference) return;

  const auto goOn = [](const Point<double>& now, const Point<double>& then) {
    // Adds the last change once more: from 60 to 100 goes on to 140.
    return now * 2 - then;
  };
  SurfaceSelection next = *before;
  next.SetCenter(
      goOn(before->GetCenter(), wasFloating ? previous->GetCenter() : previous->GetSourceCentre()));
  next.SetAngle(2 * before->GetAngle() - previous->GetAngle());
  next.SetScale(goOn(before->GetScale(), previous->GetScale()));

  const Transaction transaction(document_);
  marquee_.SaveSelection();
  // StartFloating has just stored the new copy here. Putting the state before it in its place lets
  // another repeat go on evenly, from 100 and 140 to 180.
  if (StartFloating(FloatingChange::kFreshCopy, next, StampQuality::kFinal)) previous_ = before;
}

void FloatingCopy::DeleteFloating() {
  marquee_.FinishOpenGesture();
  if (!GetFloating() || !stamp_) return;
  const std::shared_ptr<DuplicateSurfaceAreaDeed> stamp = stamp_;
  marquee_.SaveSelection();
  marquee_.ClearSelection();
  try {
    document_.GetData().GetUndoer().AddDeed(std::make_shared<DeleteAreaDeed>(document_, stamp));
  } catch (...) {
    // Adding the deed can fail when the selection is already cleared, and the saved one brings it
    // back.
    marquee_.ReplaceSelection(marquee_.CopySavedSelection());
    throw;
  }
}

// A plane that only the copied area has lives no longer than that: then there is a copy of the
// plane.
SurfaceSelection FloatingCopy::SelectUnderFloating() const {
  // Needs a floating selection; DuplicateFloating returns before this call when there is none.
  const SelectionCopy floating = GetFloating();
  SourceImage* picture = document_.GetData().GetSourceImage();
  Surface* plane = floating->GetDestinationSurface();
  const XYRect rect = GetRectOn(*plane, floating->GetDestinationQuad(true));
  std::shared_ptr<PseudoClipboard> owner = floating->GetClipboard();
  if (owner && owner->GetSurface()->GetRelations() == plane->GetRelations()) {
    owner = std::make_shared<PseudoClipboard>(owner->GetImage(), *plane, rect);
    // Read from the new owner, so that the selection lies on the plane which that owner keeps
    // alive.
    plane = owner->GetSurface();
  } else {
    owner.reset();
  }
  return SurfaceSelection(picture, picture, plane, rect, std::move(owner),
                          floating->GetMultiSurface(), floating->GetClipToSurface());
}

// Gestures

void FloatingCopy::BuildProxies(double zoom) {
  SourceImage* picture = document_.GetData().GetSourceImage();
  SourceImage* content = gesture_->start->GetContentImage();
  SelectionMatte* matte = document_.GetData().GetHostSelection();
  content->BuildProxy(zoom);
  // A copy made in place has the picture itself as its content, which then is reduced only once.
  if (picture && picture != content) picture->BuildProxy(zoom);
  if (matte) matte->SetScale(zoom);
  // All or none: one may have found no memory.
  if ((picture && picture->GetScale() != content->GetScale()) ||
      (matte && matte->GetMatte() && matte->GetScale() != content->GetScale())) {
    ReleaseProxies();
  }
}

void FloatingCopy::ReleaseProxies() {
  gesture_->start->GetContentImage()->ReleaseProxy();
  if (SourceImage* picture = document_.GetData().GetSourceImage()) picture->ReleaseProxy();
  if (SelectionMatte* matte = document_.GetData().GetHostSelection()) matte->ClearReducedMatte();
}

void FloatingCopy::BeginInteractive(FloatingChange kind, double zoom) {
  marquee_.FinishOpenGesture();
  const SelectionCopy floating = GetFloating();
  if (!floating) return;
  marquee_.SaveSelection();
  // BeginFloatingChange runs while gesture_ is still empty, so it does lift the committed stamp.
  gesture_ = Gesture{BeginFloatingChange(kind), floating};
  try {
    BuildProxies(zoom);
    // The committed stamp is out of the picture now, so one in drag quality takes its place before
    // anything moves.
    UpdateFloating(*floating);
  } catch (...) {
    // Works from gesture_, which is set already, and so takes back a start that got only halfway.
    AbandonGesture();
    throw;
  }
}

bool FloatingCopy::UpdateFloating(const SurfaceSelection& selection) {
  return gesture_ && Restamp(gesture_->kind, selection, StampQuality::kDragging);
}

void FloatingCopy::EndInteractive() {
  if (!gesture_) return;
  // The drag stamp was made on the reduced images, so it has to come out before they are released.
  LiftPendingStamp();
  ReleaseProxies();
  // With the gesture closed, a refused Restamp puts the lifted stamp back, and then nothing is
  // pending for the commit.
  const FloatingChange kind = std::exchange(gesture_, std::nullopt)->kind;
  Restamp(kind, *marquee_.CopySelection(), StampQuality::kFinal);
  CommitPendingDeed();
}

void FloatingCopy::AbandonGesture() {
  if (!gesture_) return;
  LiftPendingStamp();
  ReleaseProxies();
  // The start goes back first; if a stamp was lifted, PutBackStamp then restores the selection
  // shown with it.
  marquee_.PutSelection(*std::exchange(gesture_, std::nullopt)->start, true);
  PutBackStamp();
}

// The stamp: how it is made, changed, and given to the undo history

FloatingChange FloatingCopy::BeginFloatingChange(FloatingChange kind) {
  LiftPendingStamp();
  // Within a gesture the committed stamp is out already, and the kind stays what it was at the
  // start.
  if (gesture_) return gesture_->kind;
  const SelectionCopy floating = GetFloating();
  if (!floating || !stamp_) return kind;
  const std::shared_ptr<DuplicateSurfaceAreaDeed> stamp = stamp_;
  MultiUndoer& undoer = document_.GetData().GetUndoer();
  // A fresh copy and the move that brings it to its place are one step.
  if (kind == FloatingChange::kMove && stamp->GetChange() == FloatingChange::kFreshCopy) {
    kind = FloatingChange::kFreshCopy;
  }
  // Two feather changes in a row make one undo step: the second takes the place of the first,
  // provided that is still the newest step in the history.
  const bool replaces = stamp->GetChange() == kind && undoer.GetUndoDeed() == stamp.get();
  // Collected before the saved selection is overwritten below, so that PutBackStamp can restore
  // both selections.
  LiftedStamp lifted{stamp, replaces, floating, marquee_.CopySavedSelection()};
  if (replaces) {
    // Nested, the undo changes pixels only: stamp_ and the shown selection stay as they are.
    const NestedScope nested(*stamp);
    undoer.Undo();
    // Undoing the new step then leads to where the replaced one began, not to the state between
    // them.
    marquee_.RestoreSavedSelection(stamp->GetSelectionBefore());
  } else {
    // This step stays in the history, and only its pixels go. The new step will point back to it
    // as its former.
    stamp->RevertAlone();
  }
  lifted_ = std::move(lifted);
  return kind;
}

void FloatingCopy::LiftPendingStamp() {
  if (const auto step = std::exchange(pending_, nullptr)) step->Undo();
}

void FloatingCopy::PutBackStamp() {
  if (!lifted_) return;
  const LiftedStamp lifted = *std::exchange(lifted_, std::nullopt);
  // The stamp returns the way it went. Redo finds the right step because CommitPendingDeed adds a
  // new one only after it has emptied lifted_.
  if (lifted.isUndone) {
    const NestedScope nested(*lifted.step);
    document_.GetData().GetUndoer().Redo();
  } else {
    lifted.step->ApplyAlone();
  }
  marquee_.RestoreSavedSelection(lifted.saved);
  marquee_.PutSelection(*lifted.shown, true);
}

// False: refused. Then, and when it throws, the selection and its stamp are the last good ones.
bool FloatingCopy::Restamp(FloatingChange kind, const SurfaceSelection& selection,
                           StampQuality quality) {
  const SelectionCopy before = marquee_.CopySelection();
  if (!before) return false;
  if (!selection.IsValid()) {
    // During a gesture the last good drag stamp stays instead, and the lifted one waits for the
    // end of the gesture.
    if (!gesture_) PutBackStamp();
    return false;
  }
  // Held here because lifting empties pending_: the new step may take over its saved cells, and a
  // failure brings it back.
  const std::shared_ptr<DuplicateSurfaceAreaDeed> former = pending_;
  LiftPendingStamp();
  marquee_.PutSelection(selection, false);
  if (!selection.IsFloating()) return false;
  try {
    Stamp(kind, selection, quality, former.get());
  } catch (...) {
    marquee_.PutSelection(*before, false);
    if (former) {
      former->Do();
      pending_ = former;
    } else if (!gesture_) {
      PutBackStamp();
    }
    throw;
  }
  marquee_.NotifyModifyArea(GetVisibleArea(*before), GetVisibleArea(selection), false);
  return true;
}

// The former stamp of the same drag, if there is one.
void FloatingCopy::Stamp(FloatingChange kind, const SurfaceSelection& selection,
                         StampQuality quality, DuplicateSurfaceAreaDeed* former) {
  SourceImage* picture = document_.GetData().GetSourceImage();
  if (!picture) return;
  std::unique_ptr<PlatformCursors::WaitCursor> waiting;
  if (quality == StampQuality::kFinal) waiting = PlatformCursors::NewWaitCursor();
  const bool replaces = lifted_ && lifted_->isUndone;  // it takes the other step's place
  const auto step = std::make_shared<DuplicateSurfaceAreaDeed>(
      *this, kind, document_, selection, picture->GetWorkImage(),
      replaces ? lifted_->step->GetPreviousSelection() : previous_, quality);
  if (gesture_) step->TakeSavedCells(former);
  step->Do();
  // Set only once Do has succeeded. If it throws, pending_ stays null and Restamp brings back the
  // former stamp.
  pending_ = step;
}

void FloatingCopy::CommitPendingDeed() {
  const std::optional<LiftedStamp> lifted = std::exchange(lifted_, std::nullopt);
  const std::shared_ptr<DuplicateSurfaceAreaDeed> step = std::exchange(pending_, nullptr);
  if (!step) return;
  // From here on undo and redo of the step also set the current stamp, not just pixels.
  step->SetNested(false);
  if (lifted && lifted->isUndone) {
    // Takes over the link of the step it replaces: if B followed A and was undone, the new step
    // follows A as well.
    step->SetFormer(lifted->step->GetFormer());
  } else {
    // A lifted stamp has to return when this step is undone. For a new copy nothing was lifted, so
    // the older stamp stays in the picture beside it.
    step->SetFormer({stamp_, lifted.has_value()});
  }
  stamp_ = step;
  document_.GetData().GetUndoer().AddDeed(step);
}

// What is repeated

void FloatingCopy::ChangeUnits(const std::function<void()>& change) {
  // It may lie on a plane that has been deleted since.
  if (previous_ && !std::ranges::all_of(previous_->GetSurfaces(), &Surface::IsEnabled)) {
    previous_.reset();
  }
  if (!previous_) return change();
  // Changed on a copy, because steps in the history may share the present object.
  const auto previous = std::make_shared<SurfaceSelection>(*previous_);
  previous->StayInPlace(change);
  previous_ = previous;
}

void FloatingCopy::ForgetSurface(const Surface* surface) {
  // With nothing to start from, RepeatTransform then does nothing.
  if (previous_ && previous_->LiesOn(surface)) previous_.reset();
}

}  // namespace Calvora

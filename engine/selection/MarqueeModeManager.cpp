#include "engine/selection/MarqueeModeManager.h"

#include <algorithm>
#include <typeinfo>

#include "engine/document/Transaction.h"
#include "engine/selection/DuplicateSurfaceAreaDeed.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

std::unique_ptr<SurfaceSelection> CopyOf(const SurfaceSelection* selection) {
  return selection ? std::make_unique<SurfaceSelection>(*selection) : nullptr;
}

}  // namespace

MarqueeModeManager::MarqueeModeManager(Document& document) : document_(document) {}

MarqueeModeManager::~MarqueeModeManager() = default;

void MarqueeModeManager::Connect() {
  if (SurfacesModeManager* planes = document_.GetData().GetSurfacesModeManager()) {
    planes->AddListener(static_cast<Listener<RemoveSurfaceMessage const&>*>(this));
    planes->AddListener(static_cast<Listener<SurfaceDiedMessage const&>*>(this));
  }
}

SelectionKind MarqueeModeManager::GetSelectionKind() const {
  if (!current_) return SelectionKind::kNone;
  return current_->IsFloating() ? SelectionKind::kFloating : SelectionKind::kPlain;
}

// Options

bool MarqueeModeManager::CanEditFloatOptions() const {
  return !current_ || !current_->GetContentImage()->GetKeepAlpha();
}

std::int32_t MarqueeModeManager::GetFeather() const {
  return current_ ? current_->GetFeather() : feather_;
}

std::int32_t MarqueeModeManager::GetOpacity() const {
  return current_ ? current_->GetOpacity() : opacity_;
}

std::int32_t MarqueeModeManager::GetHeal() const { return current_ ? current_->GetHeal() : heal_; }

bool MarqueeModeManager::GetFlip() const { return IsFloating() && current_->GetFlip(); }

bool MarqueeModeManager::GetFlop() const { return IsFloating() && current_->GetFlop(); }

bool MarqueeModeManager::GetMultiSurface() const {
  return current_ ? current_->GetMultiSurface() : multiSurface_;
}

bool MarqueeModeManager::GetClipToSurface() const {
  return current_ ? current_->GetClipToSurface() : clipToSurface_;
}

// Changes that the user goes on with are a gesture, which the final one ends.
void MarqueeModeManager::EditFloating(FloatingChange kind, bool final,
                                      const std::function<void(SurfaceSelection&)>& edit) {
  if (!current_) return;
  if (!gesture_ || gesture_->kind != kind) {
    FinishOpenGesture();
    SaveSelection();
  }
  SurfaceSelection changed = *current_;
  edit(changed);
  if (final && gesture_ && changed.GetFeather() == gesture_->start.GetFeather() &&
      changed.GetOpacity() == gesture_->start.GetOpacity()) {
    return AbandonGesture();
  }
  kind = BeginFloatingChange(kind);
  if (final) {
    gesture_.reset();
  } else if (!gesture_ && IsFloating()) {
    gesture_ = Gesture{kind, *current_};
  }
  UpdateFloating(kind, changed, final ? StampQuality::kFinal : StampQuality::kNormal);
  if (final) CommitPendingDeed();
}

// Values may come from stored settings: they are kept in their ranges.

void MarqueeModeManager::SetFeather(std::int32_t feather, bool final) {
  feather = std::clamp(feather, 0, SurfaceSelection::kHighestFeather);
  if (feather == feather_ && !final) return;
  const Transaction transaction(document_);
  feather_ = feather;
  EditFloating(FloatingChange::kFeather, final,
               [=](SurfaceSelection& selection) { selection.SetFeather(feather); });
}

void MarqueeModeManager::SetOpacity(std::int32_t opacity, bool final) {
  opacity = std::clamp(opacity, 0, 100);
  if (opacity == opacity_ && !final) return;
  const Transaction transaction(document_);
  opacity_ = opacity;
  EditFloating(FloatingChange::kOpacity, final,
               [=](SurfaceSelection& selection) { selection.SetOpacity(opacity); });
}

void MarqueeModeManager::SetHeal(std::int32_t heal) {
  heal = std::clamp(heal, 0, 2);
  if (heal == heal_ && heal == GetHeal()) return;  // undo may have left the two apart
  const Transaction transaction(document_);
  heal_ = heal;
  EditFloating(FloatingChange::kHeal, true,
               [=](SurfaceSelection& selection) { selection.SetHeal(heal); });
}

void MarqueeModeManager::SetFlip(bool flip) {
  if (!IsFloating() || flip == GetFlip()) return;
  const Transaction transaction(document_);
  EditFloating(FloatingChange::kMirror, true,
               [=](SurfaceSelection& selection) { selection.SetFlip(flip); });
}

void MarqueeModeManager::SetFlop(bool flop) {
  if (!IsFloating() || flop == GetFlop()) return;
  const Transaction transaction(document_);
  EditFloating(FloatingChange::kMirror, true,
               [=](SurfaceSelection& selection) { selection.SetFlop(flop); });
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
  if (!HasPlainSelection()) return EditFloating(kind, true, edit);
  SurfaceSelection changed = *current_;
  edit(changed);
  InstallSelection(changed);
}

// The selection

bool MarqueeModeManager::InstallSelection(const SurfaceSelection& selection, bool broadcast) {
  if (!selection.IsValid()) return false;
  SurfaceSelection installed = selection;
  installed.SetFeather(feather_);
  installed.SetOpacity(opacity_);
  installed.SetHeal(heal_);
  moveMode_ = MoveMode::kDestination;
  PutSelection(installed, broadcast);
  return true;
}

void MarqueeModeManager::PutSelection(const SurfaceSelection& selection, bool broadcast) {
  const std::unique_ptr<SurfaceSelection> before = std::exchange(current_, CopyOf(&selection));
  if (!broadcast) return;
  if (before) {
    changeSelection_.Broadcast({before.get(), current_.get()});
  } else {
    newSelection_.Broadcast({current_.get()});
  }
}

void MarqueeModeManager::ClearSelection() {
  if (gesture_) AbandonGesture();
  nudge_ = NudgeState::kIdle;
  if (!current_) return;
  const std::unique_ptr<SurfaceSelection> before = std::move(current_);
  if (SelectionMatte* matte = document_.GetData().GetHostSelection()) matte->ClearMarqueeMatte();
  clearSelection_.Broadcast({before.get()});
}

void MarqueeModeManager::RestoreSaved() {
  if (!saved_) return ClearSelection();
  const SurfaceSelection saved = *saved_;
  PutSelection(saved, true);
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

void MarqueeModeManager::SaveSelection() { saved_ = CopyOf(current_.get()); }

void MarqueeModeManager::RestoreSavedSelection(const SurfaceSelection& selection) {
  saved_ = CopyOf(&selection);
}

void MarqueeModeManager::ClearSavedSelection() { saved_.reset(); }

void MarqueeModeManager::SetPreviousSelection(const SurfaceSelection& selection) {
  previous_ = CopyOf(&selection);
}

void MarqueeModeManager::RecordSelection(SelectionStep step) {
  MultiUndoer& undoer = document_.GetData().GetUndoer();
  const Deed* last = undoer.GetUndoDeed();
  if (last && typeid(*last) == typeid(SelectionDeed)) {
    const auto former = std::static_pointer_cast<SelectionDeed>(undoer.GetUndoDeedShared());
    if (former->GetKind() == step) {
      former->SetRevertsSavedOnly(true);
      undoer.Undo();
    }
  }
  undoer.AddDeed(std::make_shared<SelectionDeed>(document_, step, false));
}

MarqueeService::SelectionCopy MarqueeModeManager::CopySelection() const {
  return CopyOf(current_.get());
}

MarqueeService::SelectionCopy MarqueeModeManager::CopySavedSelection() const {
  return CopyOf(saved_.get());
}

void MarqueeModeManager::ChangeUnits(const std::function<void()>& change) {
  FinishOpenGesture();
  // What is repeated may lie on a plane that has been deleted since.
  const auto isThere = [](const Surface* surface) { return !surface || surface->IsEnabled(); };
  if (previous_ &&
      !(isThere(previous_->GetHomeSurface()) && isThere(previous_->GetSourceSurface()) &&
        isThere(previous_->GetDestinationSurface()))) {
    previous_.reset();
  }
  std::vector<std::pair<SurfaceSelection*, SurfaceSelection::PlaneMaps>> places;
  for (SurfaceSelection* selection : {current_.get(), previous_.get()}) {
    if (selection) places.emplace_back(selection, selection->GetPlaneMaps());
  }
  change();
  for (const auto& [selection, maps] : places) selection->StayInPlace(maps);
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
  const auto needs = [&](const std::unique_ptr<SurfaceSelection>& selection) {
    return selection && (message.surface == selection->GetHomeSurface() ||
                         message.surface == selection->GetSourceSurface() ||
                         message.surface == selection->GetDestinationSurface());
  };
  if (needs(current_)) ClearSelection();
  if (needs(saved_)) saved_.reset();
  if (needs(previous_)) previous_.reset();
}

}  // namespace Calvora

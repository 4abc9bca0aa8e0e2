// The marquee: the selection that the user works with, and what is done with the selected area.
// When a copy of it floats, the selection is that copy's, and FloatingCopy has all that changes it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>

#include "engine/document/ManagerServices.h"
#include "engine/selection/FloatingCopy.h"
#include "engine/selection/SelectionMatte.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/selection/SurfaceSelection.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class Document;

enum class SelectionKind : std::int32_t { kNone = 0, kPlain = 1, kFloating = 2 };

enum class MoveMode : std::int32_t { kDestination = 0, kSource = 1 };

class MarqueeModeManager final : public MarqueeService,
                                 public Listener<RemoveSurfaceMessage const&>,
                                 public Listener<SurfaceDiedMessage const&> {
 public:
  explicit MarqueeModeManager(Document& document);

  void Connect() override;

  const SurfaceSelection* GetSelection() const { return current_.get(); }  // null: none
  SelectionKind GetSelectionKind() const;
  bool IsFloating() const { return GetSelectionKind() == SelectionKind::kFloating; }
  bool HasPlainSelection() const { return GetSelectionKind() == SelectionKind::kPlain; }
  FloatingCopy& GetFloatingCopy() { return floating_; }

  // ---- Options: those of the current selection, else those for new ones ----

  MoveMode GetMoveMode() const { return moveMode_; }
  bool GetMultiSurface() const override;
  bool GetClipToSurface() const override;

  void SetMoveMode(MoveMode mode) { moveMode_ = mode; }
  void SetMultiSurface(bool multiSurface) override;
  void SetClipToSurface(bool clip) override;

  // ---- The selection ----

  // False: refused, nothing changes.
  bool InstallSelection(const SurfaceSelection& selection, bool broadcast = true);
  void PutSelection(const SurfaceSelection& selection, bool broadcast) override;  // unchecked
  void ClearSelection() override;
  void Deselect(bool record) override;
  void RestoreSavedSelection(SelectionCopy selection) override { saved_ = std::move(selection); }

  // As an undo step. It takes the place of a step of the same kind right before it.
  enum SelectionStep : std::int32_t { kSelected = 1, kMoved = 2, kDeselected = 3 };
  void RecordSelection(SelectionStep step);

  SelectionCopy CopySelection() const override { return current_; }
  SelectionCopy CopySavedSelection() const override { return saved_; }

  // ---- Whole edits ----

  // Float the selected area; false when that is refused. In place, the copy shows what lies under
  // its source, wherever that moves; else it keeps the pixels of now.
  bool Duplicate(bool interactive, bool inPlace);
  void Copy();
  void Paste();
  enum class KeyPhase { kPress = 1, kRepeat = 2, kRelease = 3 };
  void Nudge(const Point<double>& offset, KeyPhase phase, double zoom);  // in image pixels
  void SettleFloating();  // before a brush works on the same place

  // A drag or key repeat that began and has not ended.
  bool HasOpenGesture() const {
    return floating_.IsInteractive() || nudge_ == NudgeState::kRepeating;
  }
  void FinishOpenGesture() override;

  void ChangeUnits(const std::function<void()>& change) override;

  // ---- The matte ----

  void SuspendMatte() override;
  void ResumeMatte() override;
  void RebuildMatte();
  void SetMatteWanted(bool wanted);

  // ---- Notices ----

  void NotifyModifyArea(const IntRect& first, const IntRect& second, bool deferred) override;
  void AddListener(Listener<ModifyAreaMessage const&>* listener) override;
  void AddListener(Listener<NewMarqueeSelectionMessage const&>* listener);
  void AddListener(Listener<ClearMarqueeSelectionMessage const&>* listener);
  void AddListener(Listener<ChangeMarqueeSelectionMessage const&>* listener);
  void HandleMessage(RemoveSurfaceMessage const& message) override;
  void HandleMessage(SurfaceDiedMessage const& message) override;

 private:
  enum class NudgeState { kIdle, kPressed, kRepeating };

  void SetSurfaceOption(FloatingChange kind, const std::function<void(SurfaceSelection&)>& edit);
  bool InstallSnapshot();
  Surface* FindPasteSurface(const PseudoClipboard& clipboard) const;
  void NudgeFloating(const SurfaceSelection& moved, KeyPhase phase, bool isLast, double zoom);
  void NudgePlain(const SurfaceSelection& moved, bool isLast);
  std::unique_ptr<SelectionMatte::Matte> BuildSelectionMatte() const;

  Document& document_;
  SelectionCopy current_;  // replaced, never changed: whoever asked for it may still have it
  SelectionCopy saved_;
  FloatingCopy floating_;

  Broadcaster<NewMarqueeSelectionMessage const&> newSelection_;
  Broadcaster<ClearMarqueeSelectionMessage const&> clearSelection_;
  Broadcaster<ChangeMarqueeSelectionMessage const&> changeSelection_;
  Broadcaster<ModifyAreaMessage const&> modifyArea_;

  MoveMode moveMode_ = MoveMode::kDestination;
  bool multiSurface_ = false;
  bool clipToSurface_ = false;
  NudgeState nudge_ = NudgeState::kIdle;
  unsigned arrowsDown_ = 0;  // one bit for each direction
  bool matteWanted_ = false;
  int matteCount_ = 1;  // less while the matte is suspended
};

}  // namespace Calvora

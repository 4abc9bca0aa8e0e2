// The marquee: the selection that the user works with, its options, and the copy that floats.
//
// A floating selection is stamped into the work image; each change takes the stamp out and makes a
// new one. The step that made the last stamp is pending until CommitPendingDeed gives it to the
// undo history. While the user drags, all that happens on proxies at the scale of the view.
//
//   SaveSelection();
//   kind = BeginFloatingChange(kind);
//   UpdateFloating(kind, changed, quality);
//   CommitPendingDeed();
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "engine/document/ManagerServices.h"
#include "engine/selection/SelectionMatte.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/selection/SurfaceSelection.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class Document;
class DuplicateSurfaceAreaDeed;

enum class SelectionKind : std::int32_t { kNone = 0, kPlain = 1, kFloating = 2 };

enum class MoveMode : std::int32_t { kDestination = 0, kSource = 1 };

// What a floating selection is changed for. Steps of the same kind that follow each other become
// one.
enum class FloatingChange : std::int32_t {
  kNewCopy = 2,
  kFreshCopy = 3,  // of the floating selection: the stamp of the former one stays
  kMove = 4,
  kRotate = 5,
  kScale = 6,
  kMirror = 7,
  kFeather = 8,
  kOpacity = 9,
  kHeal = 10,
  kMultiSurface = 11,
  kClip = 12,
};

enum class StampQuality : std::int32_t { kDragging = 0, kNormal = 1, kFinal = 2 };  // final: healed

class MarqueeModeManager final : public MarqueeService,
                                 public Listener<RemoveSurfaceMessage const&>,
                                 public Listener<SurfaceDiedMessage const&> {
 public:
  explicit MarqueeModeManager(Document& document);
  ~MarqueeModeManager() override;

  void Connect() override;

  const SurfaceSelection* GetSelection() const { return current_.get(); }  // null: none
  SelectionKind GetSelectionKind() const;
  bool IsFloating() const { return GetSelectionKind() == SelectionKind::kFloating; }
  bool HasPlainSelection() const { return GetSelectionKind() == SelectionKind::kPlain; }

  // ---- Options: those of the current selection, else those for new ones ----

  bool CanEditFloatOptions() const;  // feather, opacity and heal
  std::int32_t GetFeather() const;   // 0 to 50
  std::int32_t GetOpacity() const;   // 0 to 100
  std::int32_t GetHeal() const;      // 0 off, 1 luminance, 2 on
  MoveMode GetMoveMode() const { return moveMode_; }
  bool GetFlip() const;
  bool GetFlop() const;
  bool GetMultiSurface() const override;
  bool GetClipToSurface() const override;

  // Not final: the user goes on changing it. An undo step is made by the final one, unless all is
  // then as it was before.
  void SetFeather(std::int32_t feather, bool final);
  void SetOpacity(std::int32_t opacity, bool final);
  void SetHeal(std::int32_t heal);
  void SetMoveMode(MoveMode mode) { moveMode_ = mode; }
  void SetFlip(bool flip);
  void SetFlop(bool flop);
  void SetMultiSurface(bool multiSurface) override;
  void SetClipToSurface(bool clip) override;

  // ---- The selection ----

  // False: refused, nothing changes.
  bool InstallSelection(const SurfaceSelection& selection, bool broadcast = true);
  void PutSelection(const SurfaceSelection& selection, bool broadcast) override;  // unchecked
  void ClearSelection() override;
  void Deselect(bool record) override;

  void SaveSelection();  // the current one becomes the saved one
  void RestoreSavedSelection(const SurfaceSelection& selection) override;
  void ClearSavedSelection() override;
  void SetPreviousSelection(const SurfaceSelection& selection);  // what RepeatTransform starts from

  // As an undo step. It takes the place of a step of the same kind right before it.
  enum SelectionStep : std::int32_t { kSelected = 1, kMoved = 2, kDeselected = 3 };
  void RecordSelection(SelectionStep step);

  SelectionCopy CopySelection() const override;
  SelectionCopy CopySavedSelection() const override;

  // ---- The floating copy ----

  // False: refused. Then, and when it throws, the selection and its stamp are the last good ones.
  bool UpdateFloating(FloatingChange kind, const SurfaceSelection& selection, StampQuality quality);
  FloatingChange BeginFloatingChange(FloatingChange kind);  // the kind to go on with
  void CommitPendingDeed();
  // False, or an exception: the selection is the saved one again.
  bool StartFloating(FloatingChange kind, const SurfaceSelection& selection, StampQuality quality);
  void BeginInteractive(FloatingChange kind, double zoom);
  void EndInteractive(FloatingChange kind);
  bool IsInteractive() const { return gesture_.has_value(); }  // between the two

  // Told by the steps when they are undone and redone. Null: there is none.
  void SetStamp(std::shared_ptr<DuplicateSurfaceAreaDeed> step) { stamp_ = std::move(step); }

  // ---- Whole edits ----

  // Float the selected area; false when that is refused. In place, the copy shows what lies under
  // its source, wherever that moves; else it keeps the pixels of now.
  bool Duplicate(bool interactive, bool inPlace);
  // The same for a floating selection, whose stamp stays where it is.
  bool DuplicateFloating(bool inPlace);
  void Copy();
  void Paste();
  void DeleteFloating();
  void RepeatTransform();
  enum class KeyPhase { kPress = 1, kRepeat = 2, kRelease = 3 };
  void Nudge(const Point<double>& offset, KeyPhase phase, double zoom);  // in image pixels
  void SettleFloating();  // before a brush works on the same place

  // A drag or key repeat that began and has not ended.
  bool HasOpenGesture() const { return gesture_ || nudge_ == NudgeState::kRepeating; }
  void FinishOpenGesture() override;

  void ChangeUnits(const std::function<void()>& change) override;

  // ---- The matte ----

  void SuspendMatte() override;
  void ResumeMatte() override;
  void RebuildMatte();
  void SetMatteWanted(bool wanted);

  // ---- Notices ----

  void NotifyModifyArea(const IntRect& first, const IntRect& second, bool deferred);
  void AddListener(Listener<ModifyAreaMessage const&>* listener) override;
  void AddListener(Listener<NewMarqueeSelectionMessage const&>* listener);
  void AddListener(Listener<ClearMarqueeSelectionMessage const&>* listener);
  void AddListener(Listener<ChangeMarqueeSelectionMessage const&>* listener);
  void HandleMessage(RemoveSurfaceMessage const& message) override;
  void HandleMessage(SurfaceDiedMessage const& message) override;

 private:
  // A stamp that was taken out of the picture for a change under way. Should the change fail, it is
  // put back.
  struct LiftedStamp {
    std::shared_ptr<DuplicateSurfaceAreaDeed> step;
    bool isUndone;  // in the history too: the change is to take the step's place
    SurfaceSelection shown;
    std::unique_ptr<SurfaceSelection> saved;  // what the saved selection was
  };
  struct Gesture {
    FloatingChange kind;
    SurfaceSelection start;
  };
  enum class NudgeState { kIdle, kPressed, kRepeating };

  void EditFloating(FloatingChange kind, bool final,
                    const std::function<void(SurfaceSelection&)>& edit);
  void SetSurfaceOption(FloatingChange kind, const std::function<void(SurfaceSelection&)>& edit);
  std::shared_ptr<DuplicateSurfaceAreaDeed> GetStamp() const;
  void Stamp(FloatingChange kind, StampQuality quality, DuplicateSurfaceAreaDeed* former);
  void LiftPendingStamp();
  void PutBackStamp();
  void AbandonGesture();
  void BuildProxies(double zoom);
  void ReleaseProxies();
  void RestoreSaved();
  bool InstallSnapshot();
  SurfaceSelection SelectUnderFloating() const;
  Surface* FindPasteSurface(const PseudoClipboard& clipboard) const;
  void NudgeFloating(const SurfaceSelection& moved, KeyPhase phase, bool isLast, double zoom);
  void NudgePlain(const SurfaceSelection& moved, bool isLast);
  std::unique_ptr<SelectionMatte::Matte> BuildSelectionMatte() const;

  Document& document_;
  std::unique_ptr<SurfaceSelection> current_;
  std::unique_ptr<SurfaceSelection> saved_;
  std::unique_ptr<SurfaceSelection> previous_;
  std::shared_ptr<DuplicateSurfaceAreaDeed> pending_;  // its stamp is in the picture
  std::optional<LiftedStamp> lifted_;
  std::optional<Gesture> gesture_;  // on proxies

  // The last stamp that was made and not undone. It shows the floating selection, if there is one.
  // The undo history may have dropped the step long ago.
  std::shared_ptr<DuplicateSurfaceAreaDeed> stamp_;

  Broadcaster<NewMarqueeSelectionMessage const&> newSelection_;
  Broadcaster<ClearMarqueeSelectionMessage const&> clearSelection_;
  Broadcaster<ChangeMarqueeSelectionMessage const&> changeSelection_;
  Broadcaster<ModifyAreaMessage const&> modifyArea_;

  std::int32_t heal_ = 0;
  std::int32_t feather_ = 1;
  std::int32_t opacity_ = 100;
  MoveMode moveMode_ = MoveMode::kDestination;
  bool multiSurface_ = false;
  bool clipToSurface_ = false;
  NudgeState nudge_ = NudgeState::kIdle;
  unsigned arrowsDown_ = 0;  // one bit for each direction
  bool matteWanted_ = false;
  int matteCount_ = 1;  // less while the matte is suspended
};

}  // namespace Calvora

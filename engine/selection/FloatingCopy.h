// The copy that floats over the picture: how it is blended in, and all that changes it.
//
// While the marquee's selection floats, one stamp of it is in the work image. Each change takes the
// stamp out and makes a new one; its step is pending until the change is complete, and then goes to
// the undo history. A gesture is a change that the user is still at. A drag is one on proxies at
// the scale of the view:
//
//   BeginInteractive(kind, zoom);
//   UpdateFloating(changed);  // again and again
//   EndInteractive();
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "engine/document/ManagerServices.h"
#include "engine/selection/SurfaceSelection.h"

namespace Calvora {

class Document;
class DuplicateSurfaceAreaDeed;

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

class FloatingCopy {
 public:
  using SelectionCopy = MarqueeService::SelectionCopy;

  FloatingCopy(Document& document, MarqueeService& marquee);

  // ---- Options: those of the current selection, floating or not, else those for new ones ----

  bool CanEditFloatOptions() const;  // feather, opacity and heal
  std::int32_t GetFeather() const;   // 0 to 50
  std::int32_t GetOpacity() const;   // 0 to 100
  std::int32_t GetHeal() const;      // 0 off, 1 luminance, 2 on
  bool GetFlip() const;
  bool GetFlop() const;

  // Not final: the user goes on changing it. An undo step is made by the final one, unless all is
  // then as it was before.
  void SetFeather(std::int32_t feather, bool final);
  void SetOpacity(std::int32_t opacity, bool final);
  void SetHeal(std::int32_t heal);
  void SetFlip(bool flip);
  void SetFlop(bool flop);
  void ApplyOptions(SurfaceSelection& selection) const;  // a new one

  // ---- Whole edits ----

  // Makes the selection the floating one. False, or an exception: it is the saved one again.
  bool StartFloating(FloatingChange kind, const SurfaceSelection& selection, StampQuality quality);
  // Final: see the options.
  void EditFloating(FloatingChange kind, bool final,
                    const std::function<void(SurfaceSelection&)>& edit);
  // Goes on with another copy; the stamp of this one stays where it is. In place, the new one shows
  // what lies under it, wherever its source then moves.
  bool DuplicateFloating(bool inPlace);
  void RepeatTransform();
  void DeleteFloating();
  SurfaceSelection SelectUnderFloating() const;  // the picture where it lies

  // ---- Gestures ----

  void BeginInteractive(FloatingChange kind, double zoom);
  bool IsInteractive() const { return gesture_.has_value(); }
  bool UpdateFloating(const SurfaceSelection& selection);  // false: refused, the last one stays
  void EndInteractive();
  void AbandonGesture();  // selection, pixels and history are as they were before it

  // ---- Told by the undo steps, and when planes change ----

  void SetStamp(std::shared_ptr<DuplicateSurfaceAreaDeed> step) { stamp_ = std::move(step); }
  // What RepeatTransform starts from.
  void SetPreviousSelection(SelectionCopy selection) { previous_ = std::move(selection); }
  void ChangeUnits(const std::function<void()>& change);
  void ForgetSurface(const Surface* surface);

 private:
  // A stamp that was taken out of the picture for a change under way. Should the change fail, it is
  // put back.
  struct LiftedStamp {
    std::shared_ptr<DuplicateSurfaceAreaDeed> step;
    bool isUndone;  // in the history too: the change is to take the step's place
    SelectionCopy shown;
    SelectionCopy saved;  // what the saved selection was
  };
  struct Gesture {
    FloatingChange kind;
    SelectionCopy start;
  };

  SelectionCopy GetFloating() const;                        // null: nothing floats
  FloatingChange BeginFloatingChange(FloatingChange kind);  // the kind to go on with
  bool Restamp(FloatingChange kind, const SurfaceSelection& selection, StampQuality quality);
  void Stamp(FloatingChange kind, const SurfaceSelection& selection, StampQuality quality,
             DuplicateSurfaceAreaDeed* former);
  void CommitPendingDeed();
  void LiftPendingStamp();
  void PutBackStamp();
  void BuildProxies(double zoom);
  void ReleaseProxies();

  Document& document_;
  MarqueeService& marquee_;
  SelectionCopy previous_;
  std::shared_ptr<DuplicateSurfaceAreaDeed> pending_;  // its stamp is in the picture
  std::optional<LiftedStamp> lifted_;
  std::optional<Gesture> gesture_;

  // The last stamp that was made and not undone. It shows the floating selection, if there is one.
  // The undo history may have dropped the step long ago.
  std::shared_ptr<DuplicateSurfaceAreaDeed> stamp_;

  std::int32_t heal_ = 0;
  std::int32_t feather_ = 1;
  std::int32_t opacity_ = 100;
};

}  // namespace Calvora

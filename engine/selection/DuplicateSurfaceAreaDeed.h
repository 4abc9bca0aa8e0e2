// Stamps the floating selection into the picture: its content in perspective, with soft edges,
// opacity and healing.
//
// Changes of the same floating selection follow each other as a chain. Each of its steps first
// takes the stamp of the step before it out of the picture, and puts it back when it is undone
// itself: one stamp of the selection is there at any time.
#pragma once

#include "engine/selection/FloatingCopy.h"
#include "engine/selection/ImageDeed.h"

namespace Calvora {

class DuplicateSurfaceAreaDeed final
    : public MultiSurfaceImageDeed,
      public DetachableStep,
      public std::enable_shared_from_this<DuplicateSurfaceAreaDeed> {
 public:
  // The stamp before this one, if there is any. When it shows the same selection, this one takes
  // its place in the picture.
  struct Former {
    std::shared_ptr<DuplicateSurfaceAreaDeed> step;
    bool isReplaced = false;
  };

  // previous: what RepeatTransform starts from at this time; may be null.
  DuplicateSurfaceAreaDeed(FloatingCopy& floating, FloatingChange change, Document& document,
                           const SurfaceSelection& selection, ImageVariant* image,
                           MarqueeService::SelectionCopy previous, StampQuality quality);

  void Apply() override;
  void Revert() override;
  void ForgetPredecessors() override { former_ = {}; }

  // The stamp alone: no selection is restored, and the step before is left out.
  void ApplyAlone() override;
  void RevertAlone() override;

  FloatingChange GetChange() const { return change_; }
  const MarqueeService::SelectionCopy& GetPreviousSelection() const { return previous_; }
  const Former& GetFormer() const { return former_; }
  void SetFormer(Former former) { former_ = std::move(former); }

 protected:
  void Prepare() override {}
  void RenderPiece(const Quad& sourcePiece, Polygon destinationPiece) override;
  void Finish() override;
  double GetFinishShare() const override;
  bool OwnsProgress() const override { return quality_ == StampQuality::kFinal; }

 private:
  void RestorePrevious(const MarqueeService::SelectionCopy& selection) const;

  FloatingCopy& floating_;
  FloatingChange change_;
  StampQuality quality_;
  MarqueeService::SelectionCopy previous_;
  Former former_;
};

// While it exists the step changes pixels only.
class NestedScope {
 public:
  explicit NestedScope(ImageDeed& deed) : deed_(deed), before_(deed.IsNested()) {
    deed.SetNested(true);
  }
  NestedScope(const NestedScope&) = delete;
  NestedScope& operator=(const NestedScope&) = delete;
  ~NestedScope() { deed_.SetNested(before_); }

 private:
  ImageDeed& deed_;
  bool before_;
};

}  // namespace Calvora

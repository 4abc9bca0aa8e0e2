// The clone stamp: copies what lies at its source to where it paints, through the perspective of
// both planes. Within a stroke the source moves along with the mouse.
//
// The next stroke goes on with the same way from source to destination when the brush is aligned,
// else it starts from the same source point again.
#pragma once

#include "engine/selection/BrushModeManager.h"

namespace Calvora {

class CloneBrushModeManager final : public BrushModeManager {
 public:
  using BrushModeManager::BrushModeManager;

  bool IsAligned() const { return aligned_; }
  void SetAligned(bool aligned);

 protected:
  std::unique_ptr<BrushDeed> MakePreviewDeed() override;
  std::unique_ptr<BrushDeed> MakeStrokeDeed() override;
  std::unique_ptr<BrushDeed> MakeDabDeed() override;
  bool UsesCloneSource() const override { return true; }
  Point<double> GetFootprintSize() const override;
  void AlignSource() override;
  void OnStrokeEnded() override;
  void OnBrushSelectionSet() override;
  void DropBrushSelection() override;
  void ForgetSurfaces(const IsGone& isGone) override;

 private:
  std::unique_ptr<BrushDeed> MakeDeed(SamplingMode sampling, StrokeImages* stroke) const;

  // The footprint when its source was chosen, and when the last stroke since then began.
  std::unique_ptr<SurfaceSelection> cloneSource_;
  std::unique_ptr<SurfaceSelection> anchor_;
  bool aligned_ = true;
};

}  // namespace Calvora

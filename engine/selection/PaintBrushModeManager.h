// The paint brush: lays a colour. Its footprint is made where the mouse first rests on a network of
// planes, and keeps its size, in the units of the planes, as long as the mouse stays on them.
#pragma once

#include "engine/selection/BrushModeManager.h"

namespace Calvora {

class PaintBrushModeManager final : public BrushModeManager, public PaintBrushService {
 public:
  PaintBrushModeManager(Document& document, const Color& color)
      : BrushModeManager(document), color_(color) {}

  const Color& GetColor() const { return color_; }
  void SetColor(const Color& color) override;  // from the next dab on

  // The size of a new footprint on a plane.
  Point<double> GetSizeOn(const Surface& plane) const;

  using BrushModeManager::AddListener;
  void AddListener(Listener<ChangeBrushColorMessage const&>* listener) {
    colorChanged_.AddListener(listener);
  }

 protected:
  std::unique_ptr<BrushDeed> MakePreviewDeed() override { return MakeDeed(nullptr); }
  std::unique_ptr<BrushDeed> MakeStrokeDeed() override { return MakeDeed(GetStroke()); }
  Point<double> GetFootprintSize() const override;

 private:
  std::unique_ptr<BrushDeed> MakeDeed(StrokeImages* stroke) const;

  Color color_;
  Broadcaster<ChangeBrushColorMessage const&> colorChanged_;
};

}  // namespace Calvora

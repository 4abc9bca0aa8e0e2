#include "engine/selection/PaintBrushModeManager.h"

namespace Calvora {

void PaintBrushModeManager::SetColor(const Color& color) {
  if (color == color_) return;
  color_ = color;
  colorChanged_.Broadcast({&color_});
}

std::unique_ptr<BrushDeed> PaintBrushModeManager::MakeDeed(StrokeImages* stroke) const {
  return std::make_unique<PaintBrushDeed>(color_, GetDocument(), *GetFootprint(), GetWorkImage(),
                                          GetTip(), stroke);
}

// Always measured at the same place, so that the brush is the same size wherever it first arrives.
Point<double> PaintBrushModeManager::GetSizeOn(const Surface& plane) const {
  const Surface* root = plane.GetRelations()->GetRootSurface();
  if (!root) root = &plane;
  return ComputeBrushSize(root->GetBox().GetQuad()[0], *root);
}

Point<double> PaintBrushModeManager::GetFootprintSize() const {
  return GetSizeOn(*GetFootprint()->GetSourceSurface());
}

}  // namespace Calvora

// The canvas layer of both brushes: hands out their tools, shows the planes and where the clone
// stamp copies from, and has the brush keys.
#pragma once

#include "engine/document/Document.h"
#include "engine/selection/SelectionMessages.h"
#include "engine/tools/LayeredView.h"

namespace Calvora {

class BrushModeManager;

class CloneBrushLayer final : public IdleLayer,
                              public Listener<EditingMode const>,
                              public Listener<NewBrushSelectionMessage const&>,
                              public Listener<ClearBrushSelectionMessage const&>,
                              public Listener<ChangeBrushSelectionMessage const&> {
 public:
  CloneBrushLayer(Document& document, LayeredView& view);
  ~CloneBrushLayer() override;  // takes back what only the canvas showed

  void Draw(const XYRect& imageRect, PlatformDrawer& drawer) override;
  std::unique_ptr<Tracker> MakeTool(const Point<double>& point, bool flag) override;
  // The brackets change the diameter, with Shift the hardness.
  bool HandleKey(const KeyEvent& event) override;
  void MouseLeave() override;

  void HandleMessage(EditingMode const mode) override;
  void HandleMessage(NewBrushSelectionMessage const& message) override;
  void HandleMessage(ClearBrushSelectionMessage const& message) override;
  void HandleMessage(ChangeBrushSelectionMessage const& message) override;

 private:
  void ListenTo(BrushModeManager& manager);
  void DrawSourceCross(const Point<double>& imagePoint, PlatformDrawer& drawer) const;
  void RefreshSource(const SurfaceSelection& previous, const SurfaceSelection& current,
                     bool immediate) const;
  void RefreshAll() const;

  Document& document_;
};

}  // namespace Calvora

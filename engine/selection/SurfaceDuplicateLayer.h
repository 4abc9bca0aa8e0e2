// The canvas layer of the marquee and the transform tool: hands them out, has the keys that edit
// the selected area, and shows the planes on which it can lie.
#pragma once

#include "engine/document/Document.h"
#include "engine/tools/LayeredView.h"

namespace Calvora {

class SurfaceDuplicateLayer final : public Layer, public Listener<EditingMode const> {
 public:
  SurfaceDuplicateLayer(Document& document, LayeredView& view);

  void Draw(const XYRect& imageRect, PlatformDrawer& drawer) override;
  std::unique_ptr<Tracker> MakeTool(const Point<double>& point, bool flag) override;
  bool HandleMouse(int modifiers, const Point<double>& point) override;  // selects a whole plane
  bool HandleKey(const KeyEvent& event) override;
  void MouseLeave() override;

  void HandleMessage(EditingMode const mode) override;

 private:
  bool HandleArrow(const KeyEvent& event);
  bool HandleCommandKey(const KeyEvent& event) const;

  Document& document_;
  LayeredView& view_;
  double arrowSteps_ = 1;  // image pixels for each press of an arrow key
};

}  // namespace Calvora

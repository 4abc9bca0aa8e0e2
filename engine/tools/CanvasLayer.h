// The bottom layer of the canvas: the picture and what surrounds it. It also has the view's tools
// and the keys that work whatever the tool.
#pragma once

#include <functional>

#include "engine/document/Document.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/SurfaceMessages.h"
#include "engine/tools/ViewPicture.h"

namespace Calvora {

class CanvasLayer final : public Layer,
                          public Listener<ModifyAreaMessage const&>,
                          public Listener<DocumentSettingMessage const&>,
                          public Listener<SurfaceSelectionMessage const&> {
 public:
  // The commands behind Ctrl+E and Ctrl+Shift+E.
  struct Exports {
    std::function<void(Document&)> exportDXF;
    std::function<void(Document&)> export3DS;
  };

  CanvasLayer(Document& document, LayeredView& view, Exports exports = {});

  void Draw(const XYRect& imageRect, PlatformDrawer& drawer) override;
  std::unique_ptr<Tracker> MakeTool(const Point<double>& point, bool flag) override;
  bool HandleKey(const KeyEvent& event) override;

  void HandleMessage(ModifyAreaMessage const& message) override;
  void HandleMessage(DocumentSettingMessage const& message) override;
  void HandleMessage(SurfaceSelectionMessage const& message) override;

  // Keeps the image point under the mouse in place.
  void TemporaryZoom(bool zoomIn, double factor);

 private:
  void DrawPicture(const IntRect& viewRect, PlatformDrawer& drawer);
  void DrawSurroundings(const IntRect& viewRect, PlatformDrawer& drawer) const;
  void HandleSpaceBar(const KeyEvent& event);
  void HandleZoomKey(const KeyEvent& event);
  bool HandleCommandKey(const KeyEvent& event);

  Document& document_;
  LayeredView& view_;
  Exports exports_;
  ViewPicture picture_;
  bool temporaryZoom_ = false;               // while X is held
  double zoomBefore_ = 0;                    // before X was pressed
  ToolID savedTool_ = ToolID::kCreatePlane;  // before the space bar was pressed
};

}  // namespace Calvora

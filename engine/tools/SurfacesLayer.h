// Shows the planes: their outlines, the grids and handles of the selected ones, and a plane that is
// being made. The colour of an outline tells how much of the scene is known. Offers the tool of
// plane editing and the keys that delete.
#pragma once

#include "engine/document/Document.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/SurfaceMessages.h"

namespace Calvora {

class SurfacesLayer final : public Layer,
                            public Listener<EditingMode const>,
                            public Listener<AddSurfaceMessage const&>,
                            public Listener<RemoveSurfaceMessage const&>,
                            public Listener<ChangeSurfaceMessage const&> {
 public:
  SurfacesLayer(Document& document, LayeredView& view);

  void Draw(const XYRect& imageRect, PlatformDrawer& drawer) override;
  std::unique_ptr<Tracker> MakeTool(const Point<double>& point, bool flag) override;
  bool HandleKey(const KeyEvent& event) override;

  void HandleMessage(EditingMode const mode) override;
  void HandleMessage(AddSurfaceMessage const& message) override;
  void HandleMessage(RemoveSurfaceMessage const& message) override;
  void HandleMessage(ChangeSurfaceMessage const& message) override;

 private:
  void DrawSurface(const Surface& surface, const XYRect& viewRect, PlatformDrawer& drawer) const;
  void DrawCreationNodes(PlatformDrawer& drawer) const;
  Color GetOutlineColor(const Surface& surface) const;
  void DeleteSelectedSurfaces();
  void RefreshNetwork(const Surface& surface, XYRect area);
  void RefreshAll();

  Document& document_;
  LayeredView& view_;
};

}  // namespace Calvora

// The picture of the room on a canvas, with the layers and tools of plane editing.
#pragma once

#include <memory>
#include <string>

#include "EditedRoom.h"
#include "TestCanvas.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/tools/CanvasLayer.h"
#include "engine/tools/SurfacesLayer.h"
#include "tests/engine/image/RoomImage.h"

namespace Calvora {

// Joins the room, the canvas and the tools' surroundings. canvas is declared last and so destroyed
// first, while the document its layers refer to still exists.
struct PlaneCanvas {
  static constexpr IntSize kSize{1000, 800};

  PlaneCanvas() {
    // Takes the place of the blank image from EditedRoom, which has the same size.
    room.document.GetData().SetSourceImage(std::make_unique<SourceImage>(
        std::make_unique<ImageVariant>(PaintRoom<ImagePixel>(room.scene, kSize, 255), nullptr),
        u""));
    LayeredView& view = canvas.GetView();
    view.AddLayer(std::make_unique<CanvasLayer>(room.document, view));
    view.AddLayer(std::make_unique<SurfacesLayer>(room.document, view));
    view.SetImageSize(kSize.width, kSize.height, false);
    // Image and canvas have the same size, so at zoom 1 around the middle image coordinates are
    // canvas pixels.
    view.SetZoom({1, 1}, {500, 400});
    UseTool(ToolID::kEditPlane);
  }

  void UseTool(ToolID tool) { room.document.GetData().SetTool(tool); }

  // Where a handle of the plane is, in image coordinates.
  static Point<double> FindHandle(const Surface* surface, NodeID handle) {
    return SurfaceGeometry(surface).GetHandleCenter(handle);
  }
  // The mean of the corners. In perspective this is not the middle of the rectangle in the room.
  static Point<double> FindMiddle(const Surface* surface) {
    const Quad& q = surface->GetBox().GetQuad();
    return (q[0] + q[1] + q[2] + q[3]) * 0.25;
  }
  // With the create-plane tool.
  Surface* ClickPlane(const std::vector<Point<double>>& corners) {
    // Chosen anew for each plane, because the tool changes back to kEditPlane once a plane is
    // finished.
    UseTool(ToolID::kCreatePlane);
    for (const Point<double>& corner : corners) canvas.Click(corner);
    return GetNewest();
  }
  // New planes are at the front of the list. There has to be one, since the iterator is
  // dereferenced unchecked.
  Surface* GetNewest() const { return room.planes.SurfacesBegin()->get(); }

  EditedRoom room;
  TestCursors cursors;
  TestHelperText help;
  TestCanvas canvas{kSize.width, kSize.height};
};

}  // namespace Calvora

// A user who lays planes over the picture of a room and measures on them. Positions of the room are
// in metres.
#pragma once

#include <memory>
#include <vector>

#include "engine/geometry/SurfaceGeometry.h"
#include "engine/measure/MeasureLayer.h"
#include "engine/measure/MeasurementManager.h"
#include "engine/tools/CanvasLayer.h"
#include "engine/tools/SurfacesLayer.h"
#include "engine/tools/SurfacesModeManager.h"
#include "tests/engine/image/RoomImage.h"
#include "tests/engine/tools/TestCanvas.h"

namespace Calvora {

// A test inherits from this or holds one, calls LayPlanes and then works through the mouse, with
// room positions turned into pixels by See. Heights are negative: z is 0 on the floor and -2 at
// the top of the walls.
struct MeasuredRoom {
  static constexpr IntSize kSize{1000, 800};

  // Both managers are made while the document is being constructed, because the references
  // declared after it are bound to them before this body runs.
  MeasuredRoom()
      : document([](Document& made) {
          SurfacesModeManager::MakeFor(made);
          MeasurementManager::MakeFor(made);
        }) {
    data.SetSourceImage(std::make_unique<SourceImage>(
        std::make_unique<ImageVariant>(PaintRoom<ImagePixel>(scene, kSize, 0), nullptr), u""));
    LayeredView& view = canvas.GetView();
    view.AddLayer(std::make_unique<CanvasLayer>(document, view));
    view.AddLayer(std::make_unique<SurfacesLayer>(document, view));
    view.AddLayer(std::make_unique<MeasureLayer>(document, view));
    view.SetImageSize(kSize.width, kSize.height, false);
    // See returns pixels of the picture and the tests use them as positions on the canvas. This
    // fits only at zoom 1 with the picture's middle, (500, 400), in the middle of the view.
    view.SetZoom({1, 1}, {500, 400});
    data.SetTool(ToolID::kEditPlane);
  }

  // The pixel that a user would aim at.
  Point<double> See(const XYZPoint& inRoom) const {
    const Point<double> point = scene.Project(inRoom);
    // Rounding moves a point by up to half a pixel in each direction, so lengths measured between
    // such points need a tolerance.
    return {std::round(point.x), std::round(point.y)};
  }

  // The floor is clicked, and the walls are torn off it. Selects the plane returned last.
  void LayPlanes() {
    floor = ClickPlane({See({0, 0, 0}), See({4, 0, 0}), See({4, 3, 0}), See({0, 3, 0})});
    sideWall = TearOff(floor, {4, 1.5, 0}, {4, 1.5, -2});
    backWall = TearOff(floor, {2, 3, 0}, {2, 3, -2});
  }
  Surface* ClickPlane(const std::vector<Point<double>>& corners) {
    data.SetTool(ToolID::kCreatePlane);
    for (const Point<double>& corner : corners) canvas.Click(corner);
    // Relies on the newest plane being first in the list, as TearOff does.
    return planes.SurfacesBegin()->get();
  }
  // By the middle of a side.
  Surface* TearOff(Surface* parent, const XYZPoint& from, const XYZPoint& to) {
    data.SetTool(ToolID::kEditPlane);
    // The parent has to be selected alone before its handle is dragged with Control.
    planes.SetSelection({parent});
    canvas.Drag(FindNearestHandle(parent, See(from)), See(to), kControl);
    return planes.SurfacesBegin()->get();
  }
  static Point<double> FindNearestHandle(const Surface* surface, const Point<double>& point) {
    Point<double> nearest;
    for (const NodeID side : {1, 3, 5, 7}) {
      const Point<double> handle = SurfaceGeometry(surface).GetHandleCenter(side);
      if (Distance(handle, point) < Distance(nearest, point)) nearest = handle;
    }
    return nearest;
  }

  // With the measure tool.
  Measurement* MeasureBetween(const Point<double>& from, const Point<double>& to) {
    data.SetTool(ToolID::kMeasure);
    // With nothing else selected, the new measurement is the one that comes first below. If the
    // drag makes none, an older one may be returned, and null only if there is none at all.
    measurements.DeselectAll();
    canvas.Drag(from, to);
    const MeasurementList all = measurements.GetMeasurementsSelectedFirst();
    return all.empty() ? nullptr : all.front();
  }
  Measurement* Measure(const XYZPoint& from, const XYZPoint& to) {
    return MeasureBetween(See(from), See(to));
  }
  void Undo() { data.GetUndoer().Undo(); }
  void Redo() { data.GetUndoer().Redo(); }

  PinholeScene scene;
  Document document;
  // The order of the members matters: these references need the finished document, and the canvas,
  // whose layers refer to the document, is destroyed before it.
  DocumentData& data = document.GetData();
  SurfacesModeManager& planes = *data.GetSurfacesModeManager();
  MeasurementManager& measurements = *data.GetMeasurementManager();
  TestCursors cursors;
  TestHelperText help;
  TestCanvas canvas{kSize.width, kSize.height};
  // Not owned, and null until LayPlanes has run. Reading the planes anew does not update them.
  Surface* floor = nullptr;
  Surface* backWall = nullptr;
  Surface* sideWall = nullptr;
};

}  // namespace Calvora

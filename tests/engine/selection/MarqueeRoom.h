// The textured room with the tools of the marquee. The side wall hangs from the back wall: what is
// copied goes round the corner between them.
#pragma once

#include <functional>

#include "engine/document/SurfaceDeeds.h"
#include "engine/selection/SelectionLayer.h"
#include "engine/selection/SurfaceDuplicateLayer.h"
#include "tests/engine/selection/BrushRoom.h"

namespace Calvora {

struct MarqueeRoom : BrushRoom {
  explicit MarqueeRoom(bool deep = false, int scale = 1) : BrushRoom(deep, scale) {
    marquee = data.GetMarqueeModeManager();
    floating = &marquee->GetFloatingCopy();
    planes.RemoveSurface(sideWall, true);
    sideWall = Add(scene.MakeTornOffBox(backWall->GetBox(), {4, 0, -2}, {0, 3, 0}, kVanishPoint1,
                                        {0, 0, 2}, kVanishPoint2),
                   backWall);
    LayeredView& view = canvas.GetView();
    view.AddLayer(std::make_unique<SurfaceDuplicateLayer>(document, view));
    view.AddLayer(std::make_unique<SelectionLayer>(document, view));
    data.SetTool(ToolID::kMarquee);
    floating->SetFeather(0, false);
  }

  // Draws a marquee over a rectangle of the room, from corner to corner.
  void Select(const XYZPoint& from, const XYZPoint& to) { canvas.Drag(At(from), At(to)); }

  using Origin = std::function<RoomPoint(const XYZPoint&)>;

  // How far the picture is from what it should be in a rectangle of the room, 0 to 1: there each
  // place shows the texture of another one. `shift` moves the truth by so many pixels.
  double GetError(RoomPlane plane, const XYZPoint& low, const XYZPoint& high, const Origin& origin,
                  const Point<double>& shift = {}) const {
    double sum = 0;
    int count = 0;
    for (int y = 0; y < size.height; ++y) {
      for (int x = 0; x < size.width; ++x) {
        const RoomPoint seen = See({double(x), double(y)});
        const XYZPoint& p = seen.place;
        const bool isInside = seen.plane == plane && p.x > low.x && p.y > low.y && p.z > low.z &&
                              p.x < high.x && p.y < high.y && p.z < high.z;
        if (!isInside) continue;
        const auto wanted =
            GetTexture(origin(See(Point<double>{double(x), double(y)} + shift).place));
        const auto is = GetPixel(x, y);
        for (int i = 0; i < 3; ++i) sum += std::abs(wanted[i] - is[i]);
        count += 3;
      }
    }
    EXPECT_GT(count, 1000);
    return sum / count;
  }

  // The truth fits, and clearly better than a pixel away.
  void ExpectCopy(RoomPlane plane, const XYZPoint& low, const XYZPoint& high,
                  const Origin& origin) const {
    const double error = GetError(plane, low, high, origin);
    EXPECT_LT(error, 0.01);
    for (const Point<double>& away : {Point<double>{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
      EXPECT_LT(error, 0.6 * GetError(plane, low, high, origin, away)) << away.x << " " << away.y;
    }
  }

  // Undoes and redoes everything. Returns how many steps there are.
  int ExpectReversible(const ImageVariant& original) {
    MultiUndoer& undoer = data.GetUndoer();
    std::vector<std::unique_ptr<ImageVariant>> states;
    for (; undoer.CanUndo(); undoer.Undo()) states.push_back(Copy());
    EXPECT_EQ(CountChanges(original), 0);
    for (auto state = states.rbegin(); state != states.rend(); ++state) {
      undoer.Redo();
      EXPECT_EQ(CountChanges(**state), 0) << "step " << state - states.rbegin();
    }
    return static_cast<int>(states.size());
  }

  MarqueeModeManager* marquee;
  FloatingCopy* floating;
};

}  // namespace Calvora

// Where the brushes take their pixels from and where they go, by the mouse and the keys.
#include <gtest/gtest.h>

#include "tests/engine/selection/BrushRoom.h"

namespace Calvora {
namespace {

// The tests drive the brushes as a user does: choose a tool, then press, move and release at
// places in the room, which the fixture turns into picture points. The results are read back in
// two ways, as the point the clone stamp would copy from and as the alpha that a stroke has left
// in a pixel. Undo and ticks of the canvas come between, because strokes are steps of the undo
// history and part of their dabs come later. Each test gets a fresh room.
struct BrushTools : testing::Test {
  // The clone stamp's source in the picture.
  Point<double> GetSource() const {
    // The selection is dereferenced unchecked, and it is null as long as the stamp has no source.
    // So Alt must have been clicked on a plane before this is called.
    return room.clone.GetBrushSelection()->GetSourcePlaneAtCentre().point;
  }
  double GetCoverage(const XYZPoint& place) const {
    // Alpha serves as the measure of paint, from 0 for an untouched pixel to 1. The point is
    // rounded to the nearest pixel, so small shifts between places may read the same one.
    const Point<double> pixel = room.At(place);
    return room.GetPixel(static_cast<int>(std::lround(pixel.x)),
                         static_cast<int>(std::lround(pixel.y)))[3];
  }
  BrushRoom room;
};

TEST_F(BrushTools, AlignedSourceKeepsItsDistance) {
  room.data.SetTool(ToolID::kCloneStamp);
  room.canvas.Click(room.At(OnFloor(1, 1)), kAlt);
  const auto hover = [&](const XYZPoint& place) {
    room.canvas.Move(room.At(place));
    return GetSource();
  };
  ExpectNear(hover(OnFloor(2, 2)), room.At(OnFloor(1, 1)), 0.01);  // not used yet
  // The first stroke fixes the distance. It begins at (2, 2) with the source at (1, 1), so from
  // now on the source lies (-1, -1) from the mouse, and a hover at (2.5, 1.5) gives (1.5, 0.5).
  room.Stroke({OnFloor(2, 2), OnFloor(2.5, 2.2)});
  ExpectNear(hover(OnFloor(2.5, 1.5)), room.At(OnFloor(1.5, 0.5)), 0.01);

  room.clone.SetDiameter(70);
  // Without alignment the source goes back to the place of the Alt click at once, before the mouse
  // moves.
  room.clone.SetAligned(false);
  ExpectNear(GetSource(), room.At(OnFloor(1, 1)), 0.01);
  // Two strokes with different starts and the same source show that each begins anew at (1, 1) and
  // that the source returns there after it.
  for (const XYZPoint& place : {OnFloor(3, 2), OnFloor(2, 1)}) {
    room.Stroke({place, place + XYZPoint{0.3, 0, 0}});
    ExpectNear(GetSource(), room.At(OnFloor(1, 1)), 0.01);
  }
  room.clone.SetAligned(true);  // as in the last stroke, which went from (2, 1) to (2.3, 1)
  ExpectNear(GetSource(), room.At(OnFloor(1.3, 1)), 0.01);
  ExpectNear(hover(OnFloor(2.5, 1.5)), room.At(OnFloor(1.5, 1.5)), 0.01);
  room.SetMultiSurface(true);
  // The distance of (-1, 0) from the last stroke must outlast the switch to several surfaces too.
  ExpectNear(hover(OnFloor(2, 1.2)), room.At(OnFloor(1, 1.2)), 0.01);
  EXPECT_EQ(room.canvas.CountLeftovers(), 0);
}

TEST_F(BrushTools, ShiftJoinsStrokesAndKeepsThemStraight) {
  room.data.SetTool(ToolID::kPaintBrush);
  room.paint.SetDiameter(30);
  room.canvas.Move(room.At(OnFloor(1, 2)));
  room.canvas.Click(room.At(OnFloor(1, 2)), kShift);  // there is no stroke before
  // This joins on to the click at (1, 2). The points checked below lie on the straight line
  // between the two, such as (2, 1.5) at t = 0.5.
  room.canvas.Click(room.At(OnFloor(3, 1)), kShift);
  for (const double t : {0.25, 0.5, 0.75, 1.0}) {
    EXPECT_GT(GetCoverage(OnFloor(1 + 2 * t, 2 - t)), 0.9) << t;
  }
  // One undo must take the whole joining line away, so its middle is bare again.
  room.canvas.Key('Z', kControl);
  EXPECT_EQ(GetCoverage(OnFloor(2, 1.5)), 0);

  room.canvas.Move(room.At(OnFloor(1, 1)));
  // The press comes without Shift, or it would be joined to the stroke before. Shift is held only
  // from the first move on and then keeps the stroke on the line y = 1, though the mouse strays to
  // 1.3 and 0.7.
  room.canvas.Press(room.At(OnFloor(1, 1)));
  room.canvas.Move(room.At(OnFloor(2, 1.3)), kShift);
  room.canvas.Move(room.At(OnFloor(3, 0.7)), kShift);
  room.canvas.Release(room.At(OnFloor(3, 0.7)), kShift);
  for (const double x : {1.5, 2.0, 2.5, 3.0}) EXPECT_GT(GetCoverage(OnFloor(x, 1)), 0.9) << x;
  EXPECT_EQ(GetCoverage(OnFloor(2, 1.3)), 0);
  room.Save("brush-straight");
}

TEST_F(BrushTools, NothingIsPaintedWithoutAPlaceForIt) {
  const auto before = room.Copy();
  // Called right after a press, while the cursor still shows how that press was received. The rest
  // of the drag is then played to its end, because a refused press must not start painting at a
  // later move either.
  const auto expect = [&](CursorID cursor) {
    EXPECT_EQ(room.cursors.shown, cursor);
    room.canvas.Move(room.At(OnFloor(2, 2)));
    room.canvas.Release(room.At(OnFloor(2, 2)));
    room.data.FinishPendingWork();
    EXPECT_EQ(room.CountChanges(*before), 0);
    EXPECT_FALSE(room.data.GetUndoer().CanUndo());
  };
  room.data.SetTool(ToolID::kPaintBrush);
  room.canvas.Press(room.At(OnFloor(1, 1)));  // without a hover before
  expect(CursorID::kImpossible);
  room.data.SetTool(ToolID::kCloneStamp);
  room.canvas.Press(room.At(OnFloor(1, 1)));  // without a source
  expect(CursorID::kArrow);
  // Now the stamp gets its source. The next press is still refused, but with the cursor the paint
  // brush had and no longer with the arrow for a missing source.
  room.canvas.Press(room.At(OnFloor(1, 1)), kAlt);
  room.canvas.Release(room.At(OnFloor(1, 1)), kAlt);
  room.canvas.Press(room.At(OnFloor(1, 1)));
  expect(CursorID::kImpossible);
  room.canvas.Click({5, 795}, kAlt);  // beside all planes
  EXPECT_EQ(room.clone.GetBrushSelection(), nullptr);
}

TEST_F(BrushTools, BracketsChangeDiameterAndHardness) {
  room.data.SetTool(ToolID::kPaintBrush);
  const struct {
    // The step depends on the size: 100 goes up by 25 but down by 10. 95 stops at 100 and doesn't
    // jump over it, and 10 and 500 are the ends, where the value stays.
    int before, key, after;
  } diameters[] = {{95, kKeyCloseBracket, 100},  {100, kKeyCloseBracket, 125},
                   {500, kKeyCloseBracket, 500}, {100, kKeyOpenBracket, 90},
                   {125, kKeyOpenBracket, 100},  {10, kKeyOpenBracket, 10}};
  for (const auto& [before, key, after] : diameters) {
    room.paint.SetDiameter(before);
    // The key counts as handled even at the ends, where it changes nothing.
    EXPECT_TRUE(room.canvas.Key(key));
    EXPECT_EQ(room.paint.GetDiameter(), after);
  }
  room.paint.SetHardness(95);
  // Two presses from 95 would pass 100 if hardness weren't limited there.
  for (int i = 0; i < 2; ++i) room.canvas.Key(kKeyCloseBracket, kShift);
  EXPECT_EQ(room.paint.GetHardness(), 100);
  room.data.SetTool(ToolID::kMarquee);
  EXPECT_FALSE(room.canvas.Key(kKeyOpenBracket));
}

TEST_F(BrushTools, DabsBetweenMovesFollowWhileTheMouseRests) {
  room.data.SetTool(ToolID::kPaintBrush);
  room.canvas.Move(room.At(OnFloor(1, 1)));
  room.canvas.Press(room.At(OnFloor(1, 1)));
  room.canvas.Move(room.At(OnFloor(3, 1)));
  // The move alone leaves the middle of the way bare. The tick then paints it with the button
  // still down and no further move.
  EXPECT_EQ(GetCoverage(OnFloor(2, 1)), 0);
  room.canvas.Tick();
  EXPECT_GT(GetCoverage(OnFloor(2, 1)), 0.9);
  room.canvas.Release(room.At(OnFloor(3, 1)));
  room.canvas.Tick();
}

// Out of the wall, along below it and back into it; and with the stamp's source likewise.
TEST_F(BrushTools, ClippedStrokesStayOnTheirPlane) {
  const auto original = room.Copy();
  const Quad& wall = room.backWall->GetBox().GetQuad();
  room.data.SetTool(ToolID::kPaintBrush);
  room.data.SetClipToSurfaceEdges(true);
  room.paint.SetDiameter(60);
  room.clone.SetDiameter(60);
  const auto expectOnWall = [&](const char* picture) {
    int inside = 0, outside = 0;
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 0; x < room.size.width; ++x) {
        // Any alpha at all counts, so even the faintest rim of a dab beyond the wall is found.
        if (room.GetPixel(x, y)[3] > 0)
          ++(IsNearQuad(wall, {double(x), double(y)}) ? inside : outside);
      }
    }
    room.Save(picture);
    // Without this lower limit a stroke that was clipped away entirely would pass as well.
    EXPECT_GT(inside, 5000);
    EXPECT_EQ(outside, 0);
  };
  const std::vector<XYZPoint> excursion{OnWall(1, 1), OnWall(1.5, -0.8), OnWall(3, -0.8),
                                        OnWall(3, 1)};
  for (const ToolID tool : {ToolID::kPaintBrush, ToolID::kCloneStamp}) {
    room.data.SetTool(tool);
    if (tool == ToolID::kCloneStamp) room.canvas.Click(room.At(OnWall(2, 0.5)), kAlt);
    room.Stroke(excursion);
    expectOnWall(tool == ToolID::kPaintBrush ? "brush-clipped-paint" : "brush-clipped-clone");
    // The undo history must be empty again here, since the next check is that the stroke beside
    // the wall adds nothing to it.
    room.canvas.Key('Z', kControl);

    room.Stroke(
        {OnWall(-0.6, 1), OnWall(-0.6, 0.5)});  // paints nothing, so there is nothing to undo
    EXPECT_FALSE(room.data.GetUndoer().CanUndo());
    // The stroke that was just undone can still be found for redo: one that paints nothing must
    // not push it out of the history.
    EXPECT_TRUE(room.data.GetUndoer().FindDeed(true));
    room.data.FinishPendingWork();
    EXPECT_EQ(room.CountChanges(*original), 0);
  }
  room.canvas.Click(room.At(OnWall(0.7, 1)), kAlt);
  // The source runs 2.3 to the left of the brush. At 2.5 it is at 0.2, still on the wall, but at
  // 2.1 it would be at -0.2. There it has left the wall, and nothing is painted although the brush
  // itself is on it.
  room.Stroke({OnWall(3, 1), OnWall(1.2, 1)});
  EXPECT_GT(GetCoverage(OnWall(2.5, 1)), 0.9);
  for (const double x : {2.1, 1.8, 1.2}) EXPECT_EQ(GetCoverage(OnWall(x, 1)), 0) << x;
}

// Beside the back wall lies one that isn't joined to it.
TEST_F(BrushTools, StrokeGoesOnOnOtherPlanes) {
  // It spans x from -1.5 to -0.1, so a narrow gap remains between it and the back wall, which
  // begins at 0.
  Surface* other = room.Add(
      room.scene.MakeBox({-1.5, 3, -2}, {0, 0, 2}, kVanishPoint2, {1.4, 0, 0}, kVanishPoint0));
  room.SetMultiSurface(true);
  for (const ToolID tool : {ToolID::kCloneStamp, ToolID::kPaintBrush}) {
    room.data.SetTool(tool);
    if (tool == ToolID::kCloneStamp) room.canvas.Click(room.At(OnFloor(3, 1)), kAlt);
    room.Stroke({OnWall(0.8, 1.2), OnWall(0.2, 1), OnWall(-0.6, 0.8)});
    EXPECT_TRUE(other->IsSelected());
    // The checked places lie near the path rather than on it, hence the low limit. At x = 0 the
    // height is 1, while the stroke passes at 0.95.
    for (const double x : {0.5, 0.0, -0.5}) EXPECT_GT(GetCoverage(OnWall(x, 1 + x * 0.25)), 0.5);
    room.Save(tool == ToolID::kCloneStamp ? "brush-other-clone" : "brush-other-paint");
    EXPECT_EQ(room.canvas.CountLeftovers(), 0);
  }
}

}  // namespace
}  // namespace Calvora

/*
 * Drives the tools for creating, selecting, moving, turning and tearing off planes as a user does,
 * with mouse and keys on a PlaneCanvas. A test places planes by clicks or through EditedRoom, acts
 * on handles found in image coordinates, and then looks at the boxes, cursor, help text and
 * selection. The saved text shows whether the document changed, and the number of undos needed
 * shows how many steps were recorded. CountLeftovers has to be 0 after painting, or something on
 * the screen was not refreshed. Only the test of tearing off with fewer vanishing points calls the
 * trackers directly.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "PlaneCanvas.h"
#include "engine/geometry/Lines.h"
#include "engine/tools/MeasureText.h"
#include "engine/tools/TearOffTrackers.h"

namespace Calvora {
namespace {

class PlaneTools : public testing::Test, public PlaneCanvas {
 protected:
  std::vector<Surface*> GetSelected() const { return room.planes.GetSelectedSurfaces(); }
  // Goes up when the marquee is dropped, which a mere click must not do.
  int CountDrops() const { return room.document.GetData().GetMarqueeModeManager()->drops; }
  void Undo() { canvas.Key('Z', kControl); }

  // A wall that narrows upward although it is seen from above: no camera shows it like that.
  Surface* ClickUnsolvedPlane() {
    // The left side leans from x = 300 at the bottom to 305 at the top, so the plane is 300 wide
    // below and 295 above.
    return ClickPlane({{305, 250}, {600, 300}, {600, 450}, {300, 500}});
  }
  // Both are needed: the camera of the whole network has to be solved, and this plane's own
  // projection has to be valid.
  static bool IsSolved(const Surface* surface) {
    SurfaceRelationsProjectionData& network = surface->GetRelations()->GetRelationsProjectionData();
    return network.cameraStatus == SurfaceRelationsProjectionData::kSolved &&
           network.GetProjectionData(surface).valid;
  }
};

TEST_F(PlaneTools, ClicksSelectPlanes) {
  Surface* left = ClickPlane({{100, 100}, {300, 120}, {310, 300}, {90, 320}});
  Surface* right = ClickPlane({{500, 100}, {700, 120}, {710, 300}, {490, 320}});
  const Point<double> inLeft{200, 200}, inRight{600, 200}, nowhere{400, 600};
  // A plane just created is the only one selected.
  EXPECT_EQ(GetSelected(), std::vector{right});

  canvas.Move(inLeft);
  EXPECT_EQ(cursors.shown, CursorID::kSelect);
  EXPECT_EQ(help.shown, 11U);
  canvas.Click(inLeft);
  EXPECT_EQ(GetSelected(), std::vector{left});
  canvas.Click(inRight, kShift);
  // The order is that of the list of planes, newest first, not that of the clicks.
  EXPECT_EQ(GetSelected(), (std::vector{right, left}));
  // Shift on a plane already selected takes it out again and leaves the others.
  canvas.Click(inLeft, kShift);
  EXPECT_EQ(GetSelected(), std::vector{right});
  canvas.Move(nowhere);
  EXPECT_EQ(cursors.shown, CursorID::kArrow);
  canvas.Click(nowhere);
  EXPECT_TRUE(GetSelected().empty());

  // The tool that creates planes selects one, too, before it would begin another on it.
  UseTool(ToolID::kCreatePlane);
  // Stands for the text the tool shows by itself. It is replaced over a plane and has to come back
  // beside it.
  help.SetText(kHelpCreatePlane);
  canvas.Move(inLeft);
  EXPECT_EQ(help.shown, kHelpSelectPlane);
  canvas.Move(nowhere);
  EXPECT_EQ(help.shown, kHelpCreatePlane);
  canvas.Click(inLeft);
  EXPECT_EQ(GetSelected(), std::vector{left});
  EXPECT_TRUE(room.planes.GetCreationNodes().empty());
  // Beside the planes the same click does two things: it clears the selection and places the first
  // corner.
  canvas.Click(nowhere);
  EXPECT_TRUE(GetSelected().empty());
  EXPECT_EQ(room.planes.GetCreationNodes().size(), 1U);
}

TEST_F(PlaneTools, WhatIsImpossibleShowsAndKeepsTheSelection) {
  Surface* plane = ClickUnsolvedPlane();
  canvas.Click(FindHandle(plane, 1), kAlt);
  EXPECT_EQ(cursors.shown, CursorID::kImpossible);
  EXPECT_EQ(GetSelected(), std::vector{plane});

  // A corner would pull a larger network apart.
  room.AddAll();
  room.planes.SetSelection({room.floor});
  // The braces turn the enumerator into an int, since the elements of such a list must have one
  // type.
  for (const int modifiers : {0, int{kControl}}) {
    // Reset in each round, or the second would pass with the cursor left by the first.
    cursors.shown = CursorID::kArrow;
    canvas.Click(FindHandle(room.floor, 0), modifiers);
    EXPECT_EQ(cursors.shown, CursorID::kImpossible);
    EXPECT_EQ(GetSelected(), std::vector{room.floor});
  }
}

TEST_F(PlaneTools, AnotherRootCanBeTakenBack) {
  room.AddAll();
  room.planes.SetSelection({room.sideWall});
  const std::string before = room.Save();
  // Control and Alt together on a plane make it the root of its network, so the floor hangs from
  // the side wall afterwards.
  canvas.Click(FindMiddle(room.sideWall), kControl | kAlt);
  EXPECT_EQ(room.floor->GetParent(), room.sideWall);
  Undo();
  EXPECT_EQ(room.sideWall->GetParent(), room.floor);
  EXPECT_EQ(room.Save(), before);
}

TEST_F(PlaneTools, CornersCanBeClickedInAnyOrder) {
  const std::vector<Point<double>> corners{{300, 200}, {620, 230}, {650, 500}, {250, 480}};
  // A copy, because Undo takes the plane away and the box is still compared below.
  const SurfaceBox box = ClickPlane(corners)->GetBox();
  Undo();
  // Starts sorted, so next_permutation goes through all 24 orders before it reports the end.
  std::array order{0, 1, 2, 3};
  do {
    UseTool(ToolID::kCreatePlane);
    for (const int corner : order) canvas.Click(corners[corner]);
    ASSERT_FALSE(room.planes.IsEmpty()) << testing::PrintToString(order);
    EXPECT_EQ(GetNewest()->GetBox(), box) << testing::PrintToString(order);
    Undo();
  } while (std::ranges::next_permutation(order).found);

  // One of them in the middle of the others.
  UseTool(ToolID::kCreatePlane);
  // (450, 300) lies inside the triangle of the other three, so they form no convex outline. No
  // plane is made, and the corners placed so far are dropped.
  for (const Point<double>& corner :
       {Point{300., 200.}, {620., 230.}, {450., 300.}, {470., 480.}}) {
    canvas.Click(corner);
  }
  EXPECT_TRUE(room.planes.IsEmpty());
  EXPECT_TRUE(room.planes.GetCreationNodes().empty());
  EXPECT_EQ(canvas.CountLeftovers(), 0);
}

TEST_F(PlaneTools, CornersCanBeMovedAndTakenBackWhilePlacingThem) {
  UseTool(ToolID::kCreatePlane);
  // A reference to the manager's own list, so it shows each later change.
  const std::vector<Point<double>>& nodes = room.planes.GetCreationNodes();
  for (const Point<double>& corner : {Point{300., 200.}, {620., 230.}, {650., 500.}}) {
    canvas.Click(corner);
  }
  // Close enough to the corner at (300, 200) to grab it instead of placing the fourth.
  canvas.Move({303, 197});
  EXPECT_EQ(cursors.shown, CursorID::kNode);
  EXPECT_EQ(help.shown, 25U);
  canvas.Press({303, 197});
  canvas.Move({200, 100});
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  canvas.Release({200, 100});
  // Three corners are placed. The fourth entry follows the mouse, which has just released the
  // first corner at (200, 100).
  EXPECT_EQ(nodes, (std::vector<Point<double>>{{200, 100}, {620, 230}, {650, 500}, {200, 100}}));

  canvas.Move({400, 600});
  // Holding the key down must not take back one corner after another, so repeats are not accepted.
  EXPECT_FALSE(canvas.Key(8, 0, KeyEvent::kRepeated));
  EXPECT_TRUE(canvas.Key(8));
  // The corner placed last is gone: two remain, and the third entry is the one under the mouse.
  EXPECT_EQ(nodes.size(), 3U);
  canvas.Move({640, 480});
  canvas.Click({640, 480});
  canvas.Move({250, 480});

  // The last press counts where it went down, however far the mouse goes before the release.
  canvas.Press({250, 480});
  canvas.Move({900, 700});
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  canvas.Release({900, 700});
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  ASSERT_FALSE(room.planes.IsEmpty());
  // The corners are at x = 200, 620, 640 and 250. Had the last one followed the mouse to 900, it
  // would exceed the limit.
  for (const Point<double>& corner : GetNewest()->GetBox().GetQuad().corners) {
    EXPECT_LT(corner.x, 660);
  }

  UseTool(ToolID::kCreatePlane);
  canvas.Click({900, 600});
  canvas.Move({950, 600});
  // Key 46 drops all corners at once, where key 8 took back one. Changing the tool below drops
  // them as well.
  EXPECT_TRUE(canvas.Key(46));
  EXPECT_TRUE(nodes.empty());
  canvas.Click({900, 600});
  UseTool(ToolID::kMeasure);
  EXPECT_TRUE(nodes.empty());
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  room.planes.SelectAll();
  canvas.Paint();
  canvas.Save("planes-while-measuring");
}

TEST_F(PlaneTools, AClickMovesNothing) {
  Surface* plane = room.Add(EditedRoom::kFloor);
  const std::string before = room.Save();
  const Point<double> middle = FindMiddle(plane);
  // Four pixels in both directions are still a click. With the fifth, further down, it becomes a
  // drag.
  canvas.Drag(middle, middle + Point<double>{4, -4});
  EXPECT_EQ(CountDrops(), 0);  // the marquee stays, too
  for (const int modifiers : {0, int{kControl}, int{kAlt}}) {
    canvas.Click(FindHandle(plane, 3), modifiers);
  }
  EXPECT_EQ(room.Save(), before);
  // One undo empties the room, so neither the short drag nor the clicks on the handle recorded a
  // step.
  Undo();
  EXPECT_TRUE(room.planes.IsEmpty());  // the plane was the last step

  plane = room.Add(EditedRoom::kFloor);
  const int drops = CountDrops();
  canvas.Drag(middle, middle + Point<double>{4, -5});
  // The floor was added again with the same shape, so the earlier text still serves for
  // comparison.
  EXPECT_NE(room.Save(), before);
  EXPECT_EQ(CountDrops(), drops + 1);
}

TEST_F(PlaneTools, ShiftKeepsToOneDirection) {
  Surface* floor = room.Add(EditedRoom::kFloor);
  const SurfaceBox box = floor->GetBox();
  // Drops a perpendicular from the point to the line through the side and measures its length. box
  // is a copy from before the drag, so this is the side's old place.
  const auto distanceFromSide = [&](NodeID side, const Point<double>& point) {
    const VanishRay ray = box.GetVanishRay(side);
    return Distance(point,
                    MeetingPoint({ray.origin, ray.end},
                                 GetPerpendicularSegment({point, point + ray.end - ray.origin})));
  };
  const Point<double> middle = FindMiddle(floor), corner = box.GetQuad()[0];
  canvas.Press(middle);
  canvas.Move(middle + Point<double>{60, -10}, kShift);
  // The release happens where the drag began, yet the plane stays moved: only the moves before it
  // count.
  canvas.Release(middle);
  // The plane slides along side 1. Its corner stays on the old line of that side but is more than
  // 20 pixels further on.
  EXPECT_LT(distanceFromSide(1, floor->GetBox().GetQuad()[0]), 0.01);
  EXPECT_GT(Distance(corner, floor->GetBox().GetQuad()[0]), 20);
  Undo();

  // Pressing the key alone is enough.
  canvas.Press(corner);
  canvas.Move(corner + Point<double>{-60, 30});
  EXPECT_GT(distanceFromSide(1, floor->GetBox().GetQuad()[0]), 5);
  // The same point as before with only the modifier changed, and the corner is back on the line.
  canvas.Move(corner + Point<double>{-60, 30}, kShift);
  EXPECT_LT(distanceFromSide(1, floor->GetBox().GetQuad()[0]), 0.01);
  canvas.Release(corner);
}

TEST_F(PlaneTools, ATornOffPlaneTurnsAboutItsHinge) {
  room.AddAll();
  Surface* wall = room.sideWall;
  room.planes.SetSelection({wall});
  // The middle of the wall's upper edge, opposite the hinge on the floor at z = 0.
  const Point<double> edge = room.scene.Project({4, 1.5, -2});
  canvas.Move(edge, kAlt);
  EXPECT_GE(cursors.shown, CursorID::kRotateFirst);
  canvas.Press(edge, kAlt);
  canvas.Move(edge + Point<double>{50, 20}, kAlt | kShift);
  const double angle = PlaneAngleFromBoxAngle(wall);
  EXPECT_NE(std::fmod(angle, 90), 0);
  // Shift rounds the box's angle to multiples of 15 degrees. The angle shown to the user is
  // another measure and need not be a right one.
  EXPECT_EQ(std::fmod(wall->GetBox().GetAngle(), 15), 0);
  EXPECT_EQ(help.shown, 28U);
  EXPECT_EQ(help.shownParameters, HelperText::Parameters{FormatMeasure(angle)});
  canvas.Release(edge, kAlt);
  EXPECT_EQ(help.shown, 0U);
  EXPECT_EQ(canvas.CountLeftovers(), 0);

  // What other planes hang from stays.
  room.planes.SetSelection({room.backWall});
  const std::string before = room.Save();
  // The ledge hangs from the back wall, so the wall can't be turned and the document stays as it
  // was.
  canvas.Drag(room.scene.Project({0, 3, -1}), {300, 300}, kAlt);
  EXPECT_EQ(cursors.shown, CursorID::kImpossible);
  EXPECT_EQ(room.Save(), before);
}

// The angle is measured, so it comes out as 360 or 2e-13; what is stored has six digits.
TEST_F(PlaneTools, AWallTurnedBackToARightAngleIsOneAgain) {
  // In the second round the planes go through saving and loading after each turn, so the rounded
  // angles have to be recognized, too.
  for (const bool reopened : {false, true}) {
    for (const NodeID hinge : {1, 3, 5, 7}) {
      SCOPED_TRACE(testing::Message() << reopened << ' ' << hinge);
      Surface* floor = ClickPlane({{311, 417}, {601, 386}, {827, 571}, {283, 702}});
      ASSERT_TRUE(IsSolved(floor));
      const Point<double> side = FindHandle(floor, hinge);
      canvas.Drag(side, side + Point<double>{0, -90}, kControl);
      // The plane angles are 123, 90, 0 and 90 degrees. Only the two of 90 count as a right angle.
      for (const double turn : {33.0, 0.0, -90.0, 0.0}) {
        // The newest plane is looked up each time, because loading has read the planes anew.
        room.planes.SetSelection({GetNewest()});
        room.planes.ChangePlaneAngle(90 + turn, true, true);
        EXPECT_EQ(FormatMeasure(room.planes.GetPlaneAngle()), FormatMeasure(90 + turn));
        if (reopened) room.Load(room.Save());
        EXPECT_EQ(
            GetNewest()->GetRelations()->ClassifyNetwork(),
            turn == 0 ? SurfaceRelations::kTwoAtRightAngle : SurfaceRelations::kTwoAtOtherAngle);
      }
      room.planes.SetSelection({GetNewest()});
      for (const NodeID corner : {0, 2, 4, 6}) {
        const Point<double> from = FindHandle(GetNewest(), corner);
        if (from == Point<double>{}) continue;  // on the hinge
        canvas.Drag(from, from + Point<double>{6, 5});
        EXPECT_NE(FindHandle(GetNewest(), corner), from);
      }
      room.planes.RemoveAllSurfaces();
      // The history goes along with the planes, so the next round starts from nothing.
      room.undoer.Clear();
    }
  }
}

TEST_F(PlaneTools, TheCentreIsHeldOnlyForTheDrag) {
  Surface* floor = room.Add(EditedRoom::kFloor);
  room.Add(EditedRoom::kBackWall, floor);
  room.planes.SetSelection({floor});
  const DocumentData& data = room.document.GetData();
  const Point<double> corner = FindHandle(floor, 0);
  // Control and Alt on a corner hold the centre. The projection is not calculated during the drag
  // and has to be switched on again by the release.
  canvas.Press(corner, kControl | kAlt);
  canvas.Move(corner + Point<double>{5, 9}, kControl | kAlt);
  EXPECT_FALSE(data.GetCalcProjection());
  canvas.Release(corner, kControl | kAlt);
  EXPECT_TRUE(data.GetCalcProjection());
  EXPECT_EQ(canvas.CountLeftovers(), 0);
}

// The hinge turns with the third vanishing point. Its two sides start at different places when one
// plane is shorter than the other.
TEST_F(PlaneTools, PlanesStayJoinedWhileTheCentreIsHeld) {
  int edits = 0;
  for (const NodeID hinge : {1, 3, 5, 7}) {
    // The two sides next to the hinge. For hinge 7 they are 1 and 5.
    for (const NodeID pulled : {(hinge + 2) % 8, (hinge + 6) % 8}) {
      for (const bool dragWall : {true, false}) {
        SCOPED_TRACE(testing::Message() << hinge << ' ' << pulled << ' ' << dragWall);
        Surface* floor = room.Add(EditedRoom::kFloor);
        const Point<double> side = FindHandle(floor, hinge);
        canvas.Drag(side, side + Point<double>{0, -90}, kControl);
        Surface* wall = GetNewest();
        room.planes.SetSelection({floor});
        const Point<double> crossing = FindHandle(floor, pulled);
        // Pulls a side that crosses the hinge 0.4 of the way to the middle. The floor then gets
        // shorter than the wall, which gives the hinge two different starts.
        canvas.Drag(crossing, crossing + (FindMiddle(floor) - crossing) * 0.4);

        Surface* edited = dragWall ? wall : floor;
        room.planes.SetSelection({edited});
        for (const NodeID corner : {0, 2, 4, 6}) {
          const Point<double> from = FindHandle(edited, corner);
          if (from == Point<double>{}) continue;  // on the hinge
          for (const Point<double>& way : {Point<double>{8, 3}, {-6, 9}, {-9, -9}}) {
            const std::string before = room.Save();
            canvas.Drag(from, from + way, kControl | kAlt);
            ExpectJoined(floor, wall);
            // A refused drag records no step. An undo here would take back the preparation
            // instead.
            if (room.Save() == before) continue;
            ++edits;
            Undo();
          }
        }
        room.planes.RemoveAllSurfaces();
        room.undoer.Clear();
      }
    }
  }
  // Refused drags prove nothing about the joint, so a fair share of the at most 16 * 4 * 3 = 192
  // has to succeed.
  EXPECT_GT(edits, 50);
}

TEST_F(PlaneTools, APlaneBroughtBackToTheHingeIsNone) {
  Surface* floor = room.Add(EditedRoom::kFloor);
  room.planes.SetSelection({floor});
  const std::string before = room.Save();
  const auto dragAndReturn = [&](const Point<double>& end) {
    // One pixel off the handle's centre still grabs it.
    canvas.Press(FindHandle(floor, 5) + Point<double>{1, -1}, kControl);
    canvas.Move(end + Point<double>{0, -90}, kControl);
    // The new plane is in the list during the drag already, so coming back has to remove it again.
    EXPECT_EQ(room.planes.GetItems().size(), 2U);
    canvas.Move(end, kControl);
    canvas.Release(end, kControl);
  };
  UseTool(ToolID::kCreatePlane);
  dragAndReturn(FindHandle(floor, 5));
  EXPECT_EQ(room.Save(), before);
  EXPECT_EQ(GetSelected(), std::vector{floor});
  // Without a new plane the tool stays the one that was chosen, and the selection stays with the
  // floor.
  EXPECT_EQ(room.document.GetData().GetTool(), ToolID::kCreatePlane);
  EXPECT_EQ(help.shown, 0U);
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  // Eight pixels from the handle are enough for a plane that is kept.
  dragAndReturn(FindHandle(floor, 5) + Point<double>{0, -8});
  EXPECT_EQ(room.planes.GetItems().size(), 2U);
  Undo();
  Undo();
  EXPECT_TRUE(room.planes.IsEmpty());  // the floor was the only other step
}

// Without a third vanishing point the new planes stand square to the parent's horizon. They are as
// good as others: they know their angle and can be edited.
TEST_F(PlaneTools, PlanesCanBeTornOffInAnUnsolvedScene) {
  Surface* parent = ClickUnsolvedPlane();
  EXPECT_EQ(parent->GetRelations()->GetKnownVPCount(), 2);
  canvas.Paint();
  canvas.Save("planes-unsolved");
  for (const NodeID side : {1, 3, 5, 7}) {
    for (const double way : {-60.0, 60.0}) {
      room.planes.SetSelection({parent});
      const Point<double> handle = FindHandle(parent, side);
      canvas.Press(handle, kControl);
      canvas.Move(handle + Point<double>{way, way}, kControl);
      // Back at the handle within the same drag: the plane made on the way must vanish, as the
      // count below shows.
      canvas.Move(handle, kControl);  // at once
      canvas.Release(handle, kControl);
      ASSERT_EQ(room.planes.GetItems().size(), 1U);
      canvas.Drag(handle, handle + Point<double>{way, way}, kControl);
      ASSERT_EQ(room.planes.GetItems().size(), 2U);
      const SurfaceBox& box = GetNewest()->GetBox();
      EXPECT_TRUE(box.IsValid());
      // The angle is known although the camera is not, and it is a multiple of 90 degrees.
      EXPECT_EQ(std::fmod(box.GetAngle(), 90), 0);
      EXPECT_EQ(parent->GetRelations()->ClassifyNetwork(), SurfaceRelations::kTwoAtRightAngle);
      EXPECT_EQ(canvas.CountLeftovers(), 0);
      Undo();
    }
  }
}

// Upright walls and frontal floors have exactly parallel sides when clicked on whole pixels.
TEST_F(PlaneTools, PlanesWithParallelSidesAreSolvedWithAllThatIsTornOff) {
  const std::vector<Point<double>> planes[] = {
      {{100, 60}, {300, 100}, {300, 240}, {100, 280}},   // above the horizon
      {{900, 60}, {700, 100}, {700, 240}, {900, 280}},   // mirrored
      {{100, 300}, {300, 340}, {300, 480}, {100, 520}},  // across it
      {{900, 300}, {700, 340}, {700, 480}, {900, 520}},
      {{100, 540}, {300, 570}, {300, 690}, {100, 760}},  // below
      {{900, 540}, {700, 570}, {700, 690}, {900, 760}},
      {{380, 600}, {480, 600}, {500, 700}, {340, 700}},  // floor
      {{540, 600}, {640, 600}, {680, 700}, {520, 700}},
      {{420, 360}, {580, 360}, {580, 460}, {420, 460}},  // seen from the front
      {{330, 90}, {470, 90}, {470, 210}, {330, 210}},    // the same up and left
      {{530, 90}, {650, 120}, {650, 230}, {530, 200}},   // both pairs parallel, but not square
  };
  // The planes stay until the end and share the picture. The corners of a new one have to lie
  // outside those before it, because a click on a plane selects it instead of placing a corner.
  for (const std::vector<Point<double>>& corners : planes) {
    SCOPED_TRACE(testing::Message() << corners[0].x << ", " << corners[0].y);
    Surface* parent = ClickPlane(corners);
    EXPECT_TRUE(IsSolved(parent));
    // Earlier planes are still there, so the number is compared with this one and not with 1.
    const std::size_t count = room.planes.GetItems().size();
    for (const NodeID side : {1, 3, 5, 7}) {
      for (const double way : {-30.0, 30.0}) {
        room.planes.SetSelection({parent});
        const Point<double> handle = FindHandle(parent, side);
        canvas.Drag(handle, handle + Point<double>{way, way}, kControl);
        ASSERT_EQ(room.planes.GetItems().size(), count + 1) << side << ' ' << way;
        EXPECT_TRUE(IsSolved(GetNewest())) << side << ' ' << way;
        // Tearing off must not cost the parent its own solution either.
        EXPECT_TRUE(IsSolved(parent)) << side << ' ' << way;
        Undo();
      }
    }
  }
  room.planes.SelectAll();
  canvas.Paint();
  canvas.Save("planes-with-parallel-sides");
}

TEST_F(PlaneTools, ACornerDraggedToParallelSidesLeavesThePlaneSolved) {
  const std::vector<Point<double>> highWall{{300, 250}, {600, 300}, {600, 450}, {300, 500}};
  const std::vector<Point<double>> lowWall{{300, 400}, {600, 450}, {600, 600}, {300, 650}};
  const std::vector<Point<double>> frontal{{473, 421}, {636, 421}, {636, 582}, {473, 582}};
  const std::vector<Point<double>> upperLeft{{120, 80}, {320, 80}, {320, 220}, {120, 220}};
  // corners is the shape to arrive at, and from is where the dragged corner begins. In the first
  // case it is clicked at (320, 250) and dragged 20 pixels left, which makes the left side
  // upright.
  const struct {
    std::vector<Point<double>> corners;
    int dragged;
    Point<double> from;
  } cases[] = {
      {highWall, 0, {320, 250}}, {highWall, 1, {620, 300}},
      {highWall, 2, {620, 450}}, {highWall, 3, {320, 500}},
      {lowWall, 0, {320, 400}},  {lowWall, 1, {620, 450}},
      {lowWall, 2, {620, 600}},  {lowWall, 3, {320, 650}},
      {lowWall, 0, {300, 300}},  // upright all the time; the horizon crosses the picture's middle
      {frontal, 0, {509, 464}},  // the other sides turn round meanwhile
      {upperLeft, 0, {130, 92}}, {upperLeft, 2, {330, 232}},
  };
  for (const auto& [corners, dragged, from] : cases) {
    SCOPED_TRACE(testing::Message() << from.x << ", " << from.y);
    std::vector<Point<double>> clicks = corners;
    clicks[dragged] = from;
    Surface* plane = ClickPlane(clicks);
    canvas.Drag(from, corners[dragged]);
    EXPECT_TRUE(IsSolved(plane));
    for (const Point<double>& corner : corners) {
      // The box may number its corners differently from the clicks, so any of its corners may
      // match, to within 0.6 pixels.
      EXPECT_TRUE(std::ranges::any_of(
          plane->GetBox().GetQuad().corners,
          [&](const Point<double>& own) { return Distance(own, corner) < 0.6; }));
    }
    // Two undos, one for the drag and one for the plane.
    Undo();
    Undo();
  }
}

// Planes whose sides look parallel get a far vanishing point as soon as they are made, so these
// drags hardly ever start from a handle.
TEST_F(PlaneTools, PlanesCanBeTornOffWithFewerVanishingPoints) {
  Surface* parent = room.Add(EditedRoom::kFloor);
  for (const NodeID side : {1, 3, 5, 7}) {
    for (const bool parallel : {true, false}) {
      for (const double way : {-60.0, 40.0}) {
        // Made and called by hand, without the layer that would otherwise choose a tracker for the
        // handle.
        std::unique_ptr<Tracker> tracker;
        if (parallel) {
          tracker = std::make_unique<TearOffParallelSurfaceTracker>(room.document, *parent,
                                                                    canvas.GetView(), side);
        } else {
          // An upright rectangle in the picture, 200 by 150 pixels. It is set directly on the
          // plane and not through a deed.
          SurfaceBox flat = MakeRectangleSurfaceBox(parent->GetBox(), {400, 300, 200, 150});
          parent->SetBox(flat, true);
          tracker = std::make_unique<TearOffToVanishPointTracker>(room.document, *parent,
                                                                  canvas.GetView(), side, true);
        }
        // Looked up only now, because the box may just have been replaced.
        const Point<double> start = FindHandle(parent, side);
        const Point<double> end = start + Point<double>{way / 2, way};
        tracker->Start(0, start, false);
        tracker->Track(0, end);
        tracker->Finish(0, end);
        ASSERT_EQ(room.planes.GetItems().size(), 2U) << side << ' ' << parallel << ' ' << way;
        EXPECT_TRUE(GetNewest()->GetBox().IsValid());
        Undo();
      }
    }
  }
}

TEST(MeasureText, HasTwoDecimalsAtMost) {
  EXPECT_EQ(FormatMeasure(12.5), u"12.5");
  // Rounds to zero and must lose its minus sign as well.
  EXPECT_EQ(FormatMeasure(-0.001), u"0");
  EXPECT_EQ(FormatMeasure(123456.789), u"123456.79");
  SetDecimalSeparator(u',');
  EXPECT_EQ(FormatMeasure(3.14159), u"3,14");
  // The separator outlives the test, so the point is put back for whatever formats numbers next.
  SetDecimalSeparator(u'.');
}

}  // namespace
}  // namespace Calvora

/*
 * Plays a user who lays planes in a painted room and measures on them, and checks the lengths
 * against the known metres of that room. Each test gets a fresh room, lays its planes first and
 * then acts by mouse, by key or directly through the manager. Undo is used throughout as a probe:
 * the number of undos needed to get back shows how many steps a gesture has left. Measurement
 * pointers are kept across undo and redo, so these have to bring back the same objects.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "MeasuredRoom.h"
#include "engine/measure/MeasurementGeometry.h"

namespace Calvora {
namespace {

class Measuring : public testing::Test, public MeasuredRoom {};

TEST_F(Measuring, OneKnownLengthTellsAllOthersInTheRoom) {
  LayPlanes();
  Measure({4, 0.5, -0.2}, {4, 0.5, -1.7});
  // The known length is the height from 0.2 to 1.7 on the side wall. The two flags say that the
  // change begins and ends with this call.
  measurements.SetMeasurementLength(1.5, true, true);
  EXPECT_NEAR(measurements.GetMeasurementLength(), 1.5, 1e-9);

  const struct {
    const Surface* plane;
    // The segments run along the edges and slantwise, on all three planes. Only the side wall was
    // calibrated, so the scale has to carry over to the floor and the back wall.
    XYZPoint from, to;
  } kSegments[] = {
      {sideWall, {4, 0.2, -0.1}, {4, 2.8, -0.1}}, {sideWall, {4, 0.2, -1.9}, {4, 2.8, -0.4}},
      {sideWall, {4, 2.8, -0.8}, {4, 2.8, -1.8}}, {floor, {0.2, 0.2, 0}, {3.8, 0.2, 0}},
      {floor, {0.5, 2.8, 0}, {3.5, 0.4, 0}},      {backWall, {0.2, 3, -0.2}, {3.8, 3, -0.2}},
      {backWall, {0.5, 3, -1.8}, {3.5, 3, -0.2}}, {backWall, {1, 3, -0.4}, {1, 3, -1.4}},
  };
  for (const auto& [plane, from, to] : kSegments) {
    const Measurement* measured = Measure(from, to);
    ASSERT_TRUE(measured);
    EXPECT_EQ(measured->GetSurface(), plane);
    const double length = (to - from).GetLength();
    // The ends were rounded to whole pixels, hence one percent. The slanted line on the floor
    // spans 3 by 2.4 metres, so its 3.84 metres may be off by 0.038.
    EXPECT_NEAR(measurements.GetMeasurementLength(), length, length * 0.01);
  }
  measurements.SelectAll();
  canvas.Paint();
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  canvas.Save("measured-room");
}

TEST_F(Measuring, CalibratesInOneStepForEachGesture) {
  LayPlanes();
  Measurement* measured = Measure({4, 0.5, -0.2}, {4, 0.5, -1.7});
  const double before = measurements.GetMeasurementLength();
  // Begins a gesture that goes on until a call with the last flag set. The values in between can't
  // be undone one by one.
  measurements.SetMeasurementLength(2, true, false);
  measurements.SetMeasurementLength(3, false, false);
  measurements.SetMeasurementLength(0, false, false);  // what can't be changes nothing
  measurements.SetMeasurementLength(4, false, true);
  // Without a beginning, the call still counts as a complete step, so the first undo leads to 4
  // and the second to the length before both.
  measurements.SetMeasurementLength(8, false, true);  // nobody said that this one began
  EXPECT_NEAR(measurements.GetMeasurementLength(), 8, 1e-9);
  Undo();
  EXPECT_NEAR(measurements.GetMeasurementLength(), 4, 1e-9);
  Undo();
  EXPECT_NEAR(measurements.GetMeasurementLength(), before, 1e-9);
  measurements.SetMeasurementLength(2, true, false);
  // A gesture that ends at its first value leaves no step. Had it left one, the redo below would
  // have nothing to bring back.
  measurements.SetMeasurementLength(before, false, true);  // back where it began
  Redo();
  EXPECT_NEAR(measurements.GetMeasurementLength(), 4, 1e-9);

  const Point<double> here = measured->GetEnds().first;
  // Puts both ends on the same point. No scale can be derived from a length of 0, so setting 5
  // must leave the measure lengths of the connected walls equal and positive.
  measurements.ApplyMeasurementEdits({{measured, sideWall, {here, here}}});
  measurements.SetMeasurementLength(5, true, true);
  EXPECT_EQ(sideWall->GetRelations()->GetMeasureLength(),
            backWall->GetRelations()->GetMeasureLength());
  EXPECT_GT(sideWall->GetRelations()->GetMeasureLength(), 0);
}

TEST_F(Measuring, EndsFollowTheMouseAndItsKeys) {
  LayPlanes();
  Measurement* measured = Measure({0.5, 3, -0.5}, {2.5, 3, -0.5});
  measurements.SetMeasurementLength(2, true, true);
  const Segment start = measured->GetEnds();
  // Measured within the plane, in degrees, so perspective does not matter.
  const auto angle = [&] {
    return FindProjection(backWall)->MeasureAngle(measured->GetEnds().first,
                                                  measured->GetEnds().second);
  };
  const double level = angle();

  canvas.Move(start.second);
  EXPECT_EQ(static_cast<int>(cursors.shown), 1033);
  EXPECT_EQ(help.shown, 32u);
  // Without keys the end goes where the mouse goes, and the other end stays exactly in place. The
  // undo that follows each drag lets the next one start from the same line.
  canvas.Drag(start.second, See({3.4, 3, -1.3}));
  ExpectNear(measured->GetEnds().second, See({3.4, 3, -1.3}));
  EXPECT_EQ(measured->GetEnds().first, start.first);
  EXPECT_EQ(help.shown, 33u);
  Undo();
  EXPECT_EQ(measured->GetEnds().second, start.second);
  Redo();
  ExpectNear(measured->GetEnds().second, See({3.4, 3, -1.3}));
  Undo();

  // Shift keeps the length, and the mouse only gives the direction.
  canvas.Drag(start.second, See({3.4, 3, -1.3}), kShift);
  EXPECT_NEAR(measurements.GetMeasurementLength(), 2, 1e-6);
  Undo();
  // Control snaps the angle to multiples of 15. The mouse is 2.1 metres along and 1.1 up from the
  // first end, about 27.6 degrees, which becomes 30.
  canvas.Drag(start.second, See({2.6, 3, -1.6}), kControl);
  EXPECT_NEAR(std::remainder(angle(), 15), 0, 1e-6);
  // Taking the remainder by 90 makes the check independent of which way angles are counted. The
  // tolerance is for the starting line, which is level only up to the rounding of its ends.
  EXPECT_NEAR(std::abs(std::remainder(angle() - level, 90)), 30, 1);
  Undo();
  // Alt keeps the direction. The cross product of the new and the former line is 0 if they are
  // parallel, and the larger x shows that the line grew.
  canvas.Drag(start.second, start.second + Point<double>{40, 30}, kAlt);
  const Point<double> along = measured->GetEnds().second - start.first;
  const Point<double> former = start.second - start.first;
  EXPECT_NEAR(along.x * former.y - along.y * former.x, 0, 1e-6);
  EXPECT_GT(along.x, former.x);
}

TEST_F(Measuring, AWholeMeasurementKeepsItsMeasuresOnOtherPlanes) {
  LayPlanes();
  Measurement* measured = Measure({2, 3, -0.3}, {3, 3, -1.3});
  measurements.SetMeasurementLength(std::sqrt(2), true, true);
  const Segment start = measured->GetEnds();
  // Taking hold of a line between its ends moves it as a whole.
  const Point<double> middle = (start.first + start.second) * 0.5;
  canvas.Move(middle);
  EXPECT_EQ(static_cast<int>(cursors.shown), 1034);

  // Down onto the floor, which goes on along the same edge.
  canvas.Drag(middle, See({2.5, 2, 0}));
  EXPECT_EQ(measured->GetSurface(), floor);
  EXPECT_NEAR(measurements.GetMeasurementLength(), std::sqrt(2), 1e-6);
  // The measurement also has to change lists, since those lists decide which measurements go with
  // a plane.
  EXPECT_EQ(measurements.GetMeasurementsOf(floor), MeasurementList{measured});
  EXPECT_TRUE(measurements.GetMeasurementsOf(backWall).empty());
  canvas.Paint();
  EXPECT_EQ(canvas.CountLeftovers(), 0);
  Undo();
  EXPECT_EQ(measured->GetSurface(), backWall);
  EXPECT_EQ(measured->GetEnds().first, start.first);

  // Alt leaves it there and takes a copy along.
  canvas.Drag(middle, See({1.5, 3, -0.8}), kAlt);
  ASSERT_EQ(measurements.GetMeasurementsOf(backWall).size(), 2u);
  EXPECT_EQ(measured->GetEnds().first, start.first);
  // The copy comes after the original in the list.
  const Measurement* copy = measurements.GetMeasurementsOf(backWall)[1];
  // The middle went from 2.5 to 1.5 along the wall, so the first end moved from 2 to 1. Two pixels
  // are allowed for the rounding of the mouse positions.
  ExpectNear(copy->GetEnds().first, scene.Project({1, 3, -0.3}), 2);
  Undo();
  EXPECT_EQ(measurements.GetMeasurementsOf(backWall), MeasurementList{measured});
  canvas.Paint();
  EXPECT_EQ(canvas.CountLeftovers(), 0);
}

TEST_F(Measuring, SelectsByClicksAndKeys) {
  LayPlanes();
  Measurement* first = Measure({0.5, 3, -0.5}, {2.5, 3, -0.5});
  Measurement* second = Measure({0.5, 3, -1.5}, {2.5, 3, -1.5});
  // Both points lie on their lines but away from the middle at 1.5, so a hit must count anywhere
  // along a line.
  const Point<double> onFirst = scene.Project({1.2, 3, -0.5}),
                      onSecond = scene.Project({1.2, 3, -1.5});
  const auto selected = [&] { return measurements.GetSelected(); };
  using Items = SelectionManager::Items;
  canvas.Click(onFirst);
  EXPECT_EQ(selected(), Items{first});
  canvas.Click(onSecond, kShift);
  EXPECT_EQ(selected(), (Items{first, second}));
  canvas.Click(onFirst, kShift);
  EXPECT_EQ(selected(), Items{second});

  // A click without a drag selects the plane even though the measure tool is active.
  canvas.Click(See({3, 2, 0}));  // on the floor: nothing is made
  EXPECT_EQ(selected(), Items{});
  EXPECT_EQ(planes.GetSelected(), Items{floor});
  EXPECT_EQ(measurements.GetItems().size(), 2u);

  EXPECT_TRUE(canvas.Key('A', kControl));
  // Delete removes the measurements but returns false, unlike the two Control keys.
  EXPECT_FALSE(canvas.Key(kKeyDelete));
  EXPECT_TRUE(measurements.GetItems().empty());
  Undo();
  // Undoing the deletion restores the selection too.
  EXPECT_EQ(selected(), (Items{first, second}));
  EXPECT_TRUE(canvas.Key('D', kControl));
  EXPECT_EQ(selected(), Items{});

  // Hidden ones show while the mouse draws.
  data.SetShowMeasurements(false);
  canvas.Press(See({1, 1, 0}));
  canvas.Move(See({2, 2, 0}));
  // Showing is switched on for the duration of the drag only, and the release restores the user's
  // setting.
  EXPECT_TRUE(data.GetShowMeasurements());
  canvas.Release(See({2, 2, 0}));
  EXPECT_FALSE(data.GetShowMeasurements());
  EXPECT_EQ(measurements.GetItems().size(), 3u);

  // Both sides of the selected plane.
  data.SetShowMeasurements(true);
  EXPECT_TRUE(canvas.GetView().DispatchMouse(0, See({2, 2, 0})));
  ASSERT_EQ(selected().size(), 2u);
  // With two lines selected this is the length of one of them, and deselecting one below gives
  // that of the other. Which comes first is left open, hence the larger over the smaller: the
  // floor is 4 by 3 metres.
  const double along = measurements.GetMeasurementLength();
  measurements.ToggleItems({selected().front()});
  EXPECT_NEAR(std::max(along, measurements.GetMeasurementLength()) /
                  std::min(along, measurements.GetMeasurementLength()),
              4.0 / 3, 0.02);
}

TEST_F(Measuring, ArrowKeysMakeOneStepFromPressToRelease) {
  LayPlanes();
  Measurement* measured = Measure({0.5, 3, -0.5}, {2.5, 3, -0.5});
  const Segment start = measured->GetEnds();
  const double length = measurements.GetMeasurementLength();

  // Shift moves by 10 pixels each time, so the press and one repeat make 20. They form one step
  // that ends with the release.
  canvas.Key(kKeyLeft, kShift);
  canvas.Key(kKeyLeft, kShift, KeyEvent::kRepeated);
  canvas.Key(kKeyLeft, kShift, KeyEvent::kReleased);
  EXPECT_EQ(measured->GetEnds().first, (start.first - Point<double>{20, 0}));
  // Pixels cover different distances in different places, so moving must adjust the ends to keep
  // the length in metres.
  EXPECT_NEAR(measurements.GetMeasurementLength(), length, 1e-6);
  canvas.Key(kKeyRight, kControl);
  EXPECT_GT(measurements.GetMeasurementLength(), length);
  // The Right key has not been released. Up ends its step but moves nothing itself, neither on the
  // press nor on the repeat, so two undos are enough to get back to the start.
  canvas.Key(kKeyUp);  // a second key ends it
  canvas.Key(kKeyUp, 0, KeyEvent::kRepeated);
  EXPECT_EQ(measured->GetEnds().first, (start.first - Point<double>{20, 0}));
  Undo();
  EXPECT_NEAR(measurements.GetMeasurementLength(), length, 1e-6);
  Undo();
  EXPECT_EQ(measured->GetEnds().first, start.first);
  EXPECT_EQ(measured->GetEnds().second, start.second);

  // Taps that follow each other are one step too, as long as they do the same.
  const auto tap = [&](int key, int modifiers) {
    canvas.Key(key, modifiers);
    canvas.Key(key, modifiers, KeyEvent::kReleased);
  };
  // These taps leave three steps: three to the right, three that change the length, and one down.
  // The first end is then 3 pixels to the right and 1 down, because Control leaves it in place.
  for (int i = 0; i < 3; ++i) tap(kKeyRight, 0);
  for (int i = 0; i < 3; ++i) tap(kKeyUp, kControl);
  tap(kKeyDown, 0);
  EXPECT_EQ(measured->GetEnds().first, (start.first + Point<double>{3, 1}));
  Undo();
  // Must not join the earlier Control taps, although it is the same key. The redo has nothing to
  // bring back, and the two undos then remove this tap and the three before it.
  tap(kKeyUp, kControl);  // what was undone is gone now, and this is a step of its own
  Redo();
  Undo();
  Undo();
  EXPECT_EQ(measured->GetEnds().first, (start.first + Point<double>{3, 0}));
  EXPECT_NEAR(measurements.GetMeasurementLength(), length, 1e-6);
  Undo();
  EXPECT_EQ(measured->GetEnds().first, start.first);
  EXPECT_EQ(measured->GetEnds().second, start.second);

  // Deleted, or taken back, with the key still down.
  canvas.Key(kKeyLeft);
  canvas.Key(kKeyDelete);
  // The held key has nothing left to move. After the two undos, of the deletion and of the first
  // press, a further repeat must not move the restored measurement either.
  canvas.Key(kKeyLeft, 0, KeyEvent::kRepeated);
  Undo();
  Undo();
  canvas.Key(kKeyLeft, 0, KeyEvent::kRepeated);
  EXPECT_EQ(measured->GetEnds().first, start.first);
}

TEST_F(Measuring, MeasurementsShareTheFateOfTheirPlane) {
  LayPlanes();
  const Measurement* measured = Measure({0.5, 3, -0.5}, {2.5, 3, -0.5});
  planes.SetSelection({backWall});
  data.SetTool(ToolID::kEditPlane);
  canvas.Key(kKeyDelete);
  EXPECT_TRUE(measurements.GetItems().empty());
  Undo();
  // The same object comes back, not an equal one, so pointers held elsewhere stay valid.
  EXPECT_EQ(measurements.GetItems(), SelectionManager::Items{const_cast<Measurement*>(measured)});

  const auto stream = document.OpenWriteStream();
  document.WritePlanes(*stream);
  data.SetSavedPlanes(stream->str());
  const double length = measurements.GetMeasurementLength();
  // Replaces the planes and measurements by what was stored. From here on the test goes by count
  // and length, not by the earlier pointers.
  document.ReadPlanes(*document.OpenReadStream());
  ASSERT_EQ(measurements.GetItems().size(), 1u);
  EXPECT_NEAR(measurements.GetMeasurementLength(), length, 1e-3);
  canvas.Paint();
  planes.RemoveAllSurfaces();
  EXPECT_TRUE(measurements.GetItems().empty());
  // The length is 1 when there is nothing to measure.
  EXPECT_EQ(measurements.GetMeasurementLength(), 1);
}

// Stored ends are rounded to thousandths of a pixel.
TEST_F(Measuring, RoundingDoesNotTurnALineAlongThePlane) {
  LayPlanes();
  const auto store = [](const Point<double>& point) {
    return Point<double>{std::round(point.x * 1000) / 1000, std::round(point.y * 1000) / 1000};
  };
  for (const Surface* plane : {floor, backWall, sideWall}) {
    const SurfaceProjectionData* projection = FindProjection(plane);
    const Point<double> middle =
        (plane->GetBox().GetQuad()[0] + plane->GetBox().GetQuad()[2]) * 0.5;
    // The starting points move on by a fraction of a pixel each time, so the rounding falls
    // differently in each round.
    for (int i = 0; i < 40; ++i) {
      const Point<double> from = store(middle + Point<double>{i * 0.37, i * 0.11});
      // Runs through 0, 90, 180 and 270. The marker is expected at 0 for the first and at 90 for
      // the other three.
      const double angle = i % 4 * 90;
      const Point<double> to = store(
          projection->PointFromAngleAndLength(from, angle, 2, SurfaceProjectionData::kGridUnits));
      EXPECT_NEAR(ComputeAngleMarker(plane, {from, to}, *projection, 1).angle, angle ? 90 : 0, 0.05)
          << from.x << ", " << from.y << " at " << angle;
    }
  }
}

// A wall that narrows upward although it is seen from above: no camera shows it like that.
TEST_F(Measuring, WhatCannotBeMeasuredStaysInPlace) {
  // The corners are given in pixels, since this plane has no counterpart in the room.
  // FindProjection returns null for it, and everything that needs a projection has to cope with
  // that.
  Surface* plane = ClickPlane({{305, 250}, {600, 300}, {600, 450}, {300, 500}});
  ASSERT_FALSE(FindProjection(plane));
  Measurement* measured = MeasureBetween({350, 400}, {500, 400});
  const Segment start = measured->GetEnds();
  // Moving the whole line needs a projection to keep its length, so it stays where it is. With Alt
  // no copy is made either.
  canvas.Drag({420, 400}, {460, 420});
  canvas.Drag({420, 400}, {460, 420}, kAlt);
  for (const int modifiers : {0, int{kControl}}) {
    canvas.Key(kKeyRight, modifiers);
    canvas.Key(kKeyRight, modifiers, KeyEvent::kReleased);
  }
  EXPECT_EQ(measured->GetEnds().first, start.first);
  EXPECT_EQ(measured->GetEnds().second, start.second);
  EXPECT_EQ(measurements.GetItems().size(), 1u);
  // There is no length that Shift could keep, so the end simply follows the mouse.
  canvas.Drag(start.second, {520, 380}, kShift);
  EXPECT_EQ(measured->GetEnds().second, (Point<double>{520, 380}));
  // A length can't be turned into a scale here, and the call must leave the plane's measure length
  // alone.
  measurements.SetMeasurementLength(5, true, true);
  EXPECT_EQ(plane->GetRelations()->GetMeasureLength(), 30);
}

}  // namespace
}  // namespace Calvora

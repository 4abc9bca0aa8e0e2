// A user draws planes over the picture of a room and changes them. Each step leaves a picture, and
// what was painted anew for it has to be all that changed.
#include <gtest/gtest.h>

#include <array>
#include <random>
#include <string>

#include "PlaneCanvas.h"
#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"

namespace Calvora {
namespace {

class PlaneEditing : public testing::Test, public PlaneCanvas {
 protected:
  void CheckScreen(const std::string& step) {
    EXPECT_EQ(canvas.CountLeftovers(), 0) << step;
    canvas.Save("planes-" + step);
  }
  void Undo() { canvas.Key('Z', kControl); }
  void Redo() { canvas.Key('Z', kControl | kShift); }

  // The plane has its corners where the room has them.
  void ExpectCorners(const Surface* surface, std::vector<XYZPoint> corners, double tolerance) {
    for (const XYZPoint& corner : corners) {
      const Point<double> expected = room.scene.Project(corner);
      double nearest = 1e9;
      for (const Point<double>& p : surface->GetBox().GetQuad().corners) {
        nearest = std::min(nearest, Distance(p, expected));
      }
      EXPECT_LT(nearest, tolerance) << corner.x << ' ' << corner.y << ' ' << corner.z;
    }
  }
  Surface* ClickFloor() {
    std::vector<Point<double>> clicks;
    for (const XYZPoint& corner : kFloorCorners) clicks.push_back(room.scene.Project(corner));
    return ClickPlane(clicks);
  }
  static inline const std::vector<XYZPoint> kFloorCorners{
      {0, 0, 0}, {4, 0, 0}, {4, 3, 0}, {0, 3, 0}};
};

TEST_F(PlaneEditing, TourOfTheRoom) {
  UseTool(ToolID::kCreatePlane);
  for (int i = 0; i < 3; ++i) canvas.Click(room.scene.Project(kFloorCorners[i]));
  canvas.Move(room.scene.Project(kFloorCorners[3]) + Point<double>{-60, 10});
  CheckScreen("01-creating");
  canvas.Click(room.scene.Project(kFloorCorners[3]));
  Surface* floor = GetNewest();
  ExpectCorners(floor, kFloorCorners, 0.5);
  EXPECT_EQ(room.document.GetData().GetTool(), ToolID::kEditPlane);
  CheckScreen("02-floor");

  // Pull the front corner out, move a side, move it all; each undone again.
  const std::string before = room.Save();
  const struct {
    const char* name;
    Point<double> from, way;
  } drags[] = {{"03-corner", FindHandle(floor, 0), {30, 60}},
               {"04-side", FindHandle(floor, 7), {-70, 20}},
               {"05-moved", FindMiddle(floor), {40, 60}}};
  for (const auto& [name, from, way] : drags) {
    canvas.Drag(from, from + way);
    CheckScreen(name);
    const std::string after = room.Save();
    EXPECT_NE(after, before) << name;
    Undo();
    CheckScreen(std::string(name) + "-undone");
    EXPECT_EQ(room.Save(), before) << name;
    Redo();
    EXPECT_EQ(room.Save(), after) << name;
    Undo();
  }

  // A wall on each side, a metre high.
  for (int i = 0; i < 4; ++i) {
    const XYZPoint from = kFloorCorners[i], to = kFloorCorners[(i + 1) % 4], up{0, 0, -1};
    const XYZPoint middle = (from + to) * 0.5;
    room.planes.SetSelection({floor});
    canvas.Drag(room.scene.Project(middle), room.scene.Project(middle + up), kControl);
    CheckScreen("06-wall-" + std::to_string(i));
    EXPECT_EQ(GetNewest()->GetParent(), floor);
    ExpectCorners(GetNewest(), {from, to, from + up, to + up}, 1);
    EXPECT_EQ(room.planes.GetSelectedSurfaces(), std::vector{GetNewest()});
    EXPECT_EQ(help.shown, 0U);
  }
  EXPECT_EQ(room.planes.GetItems().size(), 5U);

  // Open the last one like a door.
  Surface* door = GetNewest();
  const NodeID free = VanishRay::GetOppositeID(FindCommonRayForSurfaces(floor, door).second);
  const Point<double> edge = FindHandle(door, free);
  const double upright = PlaneAngleFromBoxAngle(door);
  canvas.Drag(edge, edge + Point<double>{-60, 10}, kAlt);
  CheckScreen("07-rotated");
  EXPECT_NE(PlaneAngleFromBoxAngle(door), upright);
  Undo();
  CheckScreen("07-rotated-undone");
  Redo();

  const std::string full = room.Save();
  canvas.Key(46);
  CheckScreen("08-door-deleted");
  EXPECT_EQ(room.planes.GetItems().size(), 4U);
  room.planes.SetSelection({floor});
  canvas.Key(8);
  CheckScreen("09-all-deleted");
  EXPECT_TRUE(room.planes.IsEmpty());
  Undo();
  Undo();
  CheckScreen("10-all-back");
  EXPECT_EQ(room.Save(), full);
}

// Whatever a user does: the screen shows what is there, every edit is one undo step at most, and
// taking it back leads to where it began.
class RandomUser : public PlaneEditing, public Listener<MultiUndoer::UndoerNotifyState> {
 protected:
  void HandleMessage(MultiUndoer::UndoerNotifyState state) override {
    added_ += state == MultiUndoer::kAdded;
  }
  int Pick(int count) { return static_cast<int>(random_() % count); }

  Point<double> PickPlace() {
    const std::vector<Surface*> planes = room.planes.GetSurfaces();
    if (Pick(4) == 0) return {250.0 + Pick(500), 100.0 + Pick(300)};
    Surface* plane = planes[Pick(static_cast<int>(planes.size()))];
    if (Pick(2)) room.planes.SetSelection({plane});
    return FindHandle(plane, Pick(8));
  }
  // Leftovers at any moment show in the end: nothing cleans them up in between but a full painting.
  void Act() {
    if (Pick(25) == 0) {
      canvas.Key(Pick(2) ? 8 : 46);
      return;
    }
    const int modifiers = std::array{0, 0, 0, 1, 1, 2, 2, 3, 4, 5, 6}[Pick(11)];
    Point<double> place = PickPlace();
    canvas.Move(place, modifiers);
    canvas.Press(place, modifiers);
    for (int move = Pick(4); move > 0; --move) {
      place = place + Point<double>{Pick(121) - 60.0, Pick(121) - 60.0};
      canvas.Move(place, modifiers);
      canvas.Paint();
    }
    canvas.Release(place, modifiers);
  }

  std::mt19937 random_{7};
  int added_ = 0;
};

TEST_F(RandomUser, SeesWhatIsThereAndCanTakeItBack) {
  room.undoer.AddListener(this);
  canvas.Resize(200, 160);
  int edits = 0;
  for (int step = 0; step < 500; ++step) {
    SCOPED_TRACE(step);
    if (step % 40 == 0) {
      const double zoom = std::array{0.5, 1.0, 1.7, 4.0}[Pick(4)];
      canvas.GetView().SetZoom({zoom, zoom}, room.scene.Project({2, 1.5, 0}));
      UseTool(Pick(3) ? ToolID::kEditPlane : ToolID::kCreatePlane);
    }
    if (room.planes.IsEmpty()) {
      canvas.Key(190);  // drops what was begun
      ClickFloor();
    }
    const std::string before = room.Save();
    added_ = 0;
    Act();
    const std::string after = room.Save();
    ASSERT_EQ(canvas.CountLeftovers(), 0);
    ASSERT_LE(added_, 1);
    for (const Surface* surface : room.planes.GetSurfaces()) {
      if (surface->GetParent()) ExpectJoined(surface->GetParent(), surface);
    }
    ASSERT_FALSE(HasFailure());
    if (added_ == 0) {
      ASSERT_EQ(after, before);
      continue;
    }
    ++edits;
    Undo();
    ASSERT_EQ(room.Save(), before);
    ASSERT_EQ(canvas.CountLeftovers(), 0);
    Redo();
    ASSERT_EQ(room.Save(), after);
  }
  EXPECT_GT(edits, 30);
}

}  // namespace
}  // namespace Calvora

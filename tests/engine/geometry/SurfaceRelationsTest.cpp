/*
 * Checks the network that joins planes into a tree: the way between planes, its vanishing points,
 * and what it measures while roots change, planes die and settings vary. Scenes come from a known
 * camera, so results can be compared with the true room. Projection data is fetched through the
 * network, kept while the settings stay the same and discarded when they change. Several tests
 * therefore fetch it before an edit, so that anything left over from the old state would show. The
 * last test covers the handles drawn on a plane.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <numeric>
#include <string>

#include "PinholeScene.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {
namespace {

using Planes = std::vector<Surface*>;

// Writes one letter for each event, so that the lives of a network and its planes can be compared
// as a single string.
struct Journal : SurfaceLifetimeNotify {
  std::string events;
  void RelationsBorn(SurfaceRelations*) override { events += "R"; }
  void RelationsDied(SurfaceRelations*) override { events += "r"; }
  void SurfaceBorn(Surface*) override { events += "S"; }
  void SurfaceDied(Surface* surface) override {
    events += "s";
    // The network is in order again when the listener hears of it.
    const Surface* root = surface->GetRelations()->GetRootSurface();
    // Once the last plane has gone there is no root to ask about. Until then, fetching the data
    // during the notice would fail on a tree that still held the dying plane.
    if (root) surface->GetRelations()->GetRelationsProjectionData().GetProjectionData(root);
  }
  void SurfaceEnable(Surface*) override { events += "e"; }
};

// The room with a ledge on top of the back wall.
struct FourPlanes : RoomCorner {
  FourPlanes() {
    // The ledge lies level with the floor, two units up, and hangs on the wall's upper edge. It
    // gives the tree a third level: floor, back wall, ledge, with the side wall beside the back
    // wall.
    ledge = Add(scene.MakeTornOffBox(backWall->GetBox(), {0, 2, -2}, {4, 0, 0}, kVanishPoint0,
                                     {0, 1, 0}, kVanishPoint1),
                backWall);
  }
  Surface* ledge;
};

// Parallel sides vanish far away. A network that took one of their corners for that place would
// lead astray what is torn off the plane.
TEST(SurfaceRelations, ARootWithParallelSidesKnowsWhereTheyVanish) {
  const SurfaceBox box = MakeSurfaceBoxFromCorners({300, 200}, {700, 200}, {700, 600}, {300, 600});
  JoinedPlanes planes;
  Surface* root = planes.Add(box, nullptr);
  const auto expectFar = [&] {
    for (const EVanishPoint vanish : {kVanishPoint0, kVanishPoint1}) {
      const Point<double> location = planes.relations->GetVPCache(vanish).location;
      // Passing false asks for the far meeting point. The ray's own end would be a corner of the
      // square, which is the mistake this test guards against.
      EXPECT_EQ(location, root->GetBox().GetVPLocationCache(vanish, false));
      EXPECT_GT(Distance(location, {500, 400}), 1e4);
    }
  };
  expectFar();
  root->SetBox(MakeRectangleSurfaceBox(box, {100, 100, 300, 200}), false);
  // The network keeps its own record of the locations, so it is refreshed after the shape was set
  // directly on the plane.
  planes.relations->UpdateVPLocations();
  expectFar();
}

TEST(SurfaceRelations, FindsTheWayBetweenPlanes) {
  FourPlanes room;
  const SurfaceRelations& relations = *room.relations;
  // The path holds only the planes in between, from start to target, so it is empty for neighbours
  // and for a plane and itself.
  EXPECT_EQ(relations.FindPath(room.floor, room.backWall), Planes{});
  EXPECT_EQ(relations.FindPath(room.backWall, room.backWall), Planes{});
  EXPECT_EQ(relations.FindPath(room.ledge, room.floor), Planes{room.backWall});
  EXPECT_EQ(relations.FindPath(room.backWall, room.sideWall), Planes{room.floor});
  EXPECT_EQ(relations.FindPath(room.sideWall, room.ledge), (Planes{room.floor, room.backWall}));
  EXPECT_EQ(relations.FindPath(room.ledge, room.sideWall), (Planes{room.backWall, room.floor}));
  // The root comes first, but the ledge stands before the wall that it hangs from, so the list
  // can't be read as parents before children.
  EXPECT_EQ(relations.GetSurfaces(true),
            (Planes{room.floor, room.ledge, room.backWall, room.sideWall}));
  JoinedPlanes others;
  // Planes of different networks give an empty path as well. An empty path is no proof that two
  // planes touch.
  EXPECT_EQ(relations.FindPath(room.floor, others.Add(room.floor->GetBox(), nullptr)), Planes{});

  room.relations->SetSurfaceEnabled(room.backWall, false);
  // Disabling the wall takes the ledge out of the list too. The way down from the floor stops at
  // the disabled wall, while the way up from the ledge still passes through it.
  EXPECT_EQ(relations.GetSurfaces(true), (Planes{room.floor, room.sideWall}));
  EXPECT_EQ(relations.FindPath(room.floor, room.ledge), Planes{});
  EXPECT_EQ(relations.FindPath(room.ledge, room.floor), Planes{room.backWall});

  room.relations->SetSurfaceEnabled(room.backWall, true);
  room.relations->MakeRoot(room.ledge);
  // The links along the way from the old root to the new one turn round. The side wall is not on
  // that way and keeps its parent.
  EXPECT_EQ(room.floor->GetParent(), room.backWall);
  EXPECT_EQ(room.backWall->GetParent(), room.ledge);
  EXPECT_EQ(room.sideWall->GetParent(), room.floor);
}

// Whichever plane the others hang from, the scene is the same but for its unit, and so is the grid.
TEST(SurfaceRelations, TheSceneStaysWhenTheRootChanges) {
  FourPlanes room;
  const auto getDistances = [&] {
    std::vector<XYZPoint> corners;
    for (const auto& plane : room.planes) {
      const PlaneCorners& own = room.DataOf(plane.get()).corners;
      corners.insert(corners.end(), own.begin(), own.end());
    }
    // The unit of the corners depends on the root. Dividing by the length between the floor's
    // first two corners cancels it, and the floor is first in the list whichever plane is the
    // root.
    const double unit = (corners[1] - corners[0]).GetLength();
    std::vector<double> distances;
    for (const XYZPoint& a : corners) {
      for (const XYZPoint& b : corners) distances.push_back((a - b).GetLength() / unit);
    }
    return distances;
  };
  const auto getGridPosition = [&] {
    Point<double> position;
    TransformPoint(room.scene.Project({3, 2, 0}), position,
                   room.floor->GetImageToSurfaceMatrix(nullptr));
    return position;
  };
  const auto measure = [&] {
    return room.DataOf(room.floor)
        .MeasureAlongVPs(room.scene.Project({1, 1, 0}), room.scene.Project({3, 1, 0}), 1, false)
        .at(kVanishPoint0);
  };
  // The measure length is bound to the root's unit, so MakeRoot must convert it, or the same
  // stretch of floor would measure differently afterwards.
  room.relations->SetMeasureLength(70);
  const double length = measure();
  const std::vector<double> distances = getDistances();
  const Point<double> position = getGridPosition();
  // Each root takes over from the one before, so errors would add up, and the last step returns to
  // the floor.
  for (Surface* root : {room.ledge, room.sideWall, room.backWall, room.floor}) {
    room.relations->MakeRoot(root);
    EXPECT_EQ(room.relations->GetRootSurface(), root);
    const std::vector<double> now = getDistances();
    for (std::size_t i = 0; i < now.size(); ++i) ASSERT_NEAR(now[i], distances[i], 1e-6);
    ExpectNear(getGridPosition(), position);
    EXPECT_NEAR(measure(), length, 1e-6);
  }
}

// In every order of destruction: planes, their network, what was built about them.
TEST(SurfaceRelations, PlanesDieInAnyOrder) {
  std::array<int, 4> order;
  std::iota(order.begin(), order.end(), 0);
  // All 24 orders are tried, each with a new journal, network and set of planes.
  do {
    Journal journal;
    FourPlanes room;
    auto relations =
        std::make_shared<SurfaceRelations>(&journal, &room.document, 30, 30, false, nullptr);
    std::array<std::unique_ptr<Surface>, 4> planes;
    // Index of each plane's parent: 0 is the root, 1 and 2 hang from it, and 3 hangs from 1.
    const std::array<int, 4> parents{-1, 0, 0, 1};
    for (int i = 0; i < 4; ++i) {
      planes[i] = std::make_unique<Surface>(room.planes[i]->GetBox(), relations,
                                            i ? planes[parents[i]].get() : nullptr, true);
    }
    SurfaceRelations* network = relations.get();
    const SurfaceBoxSnapshot snapshot = network->GetBoxSnapshot();
    for (const int each : order) {
      // Asking every living plane for its matrix and hinges fills the network's stored data, so
      // the next death has to clear away something that was in use.
      for (const auto& plane : planes) {
        if (!plane) continue;
        plane->GetSurfaceToImageMatrix(nullptr);
        network->GetRelationsProjectionData().GetProjectionData(plane.get()).GetHingeSides();
      }
      network->SetSurfaceEnabled(planes[each].get(), each != 2);
      planes[each].reset();
      // The snapshot was taken with all four planes alive, so from the first round on it lists
      // dead ones.
      network->ApplyBoxes(snapshot);
    }
    // The local shared pointer still keeps the network alive, now without planes. Only the reset
    // below ends it and writes the final r.
    EXPECT_EQ(network->GetRootSurface(), nullptr);
    relations.reset();
    // Each round adds e for the switch and s for the death. The e comes whether the plane is
    // switched off, as number 2 is, or on.
    EXPECT_EQ(journal.events, "RSSSSesesesesr");
  } while (std::next_permutation(order.begin(), order.end()));
}

TEST(SurfaceRelations, ChildrenOfADeadRootCarryOn) {
  FourPlanes room;
  // Builds the data while the floor is still the root, so that the wall's new role has to replace
  // it.
  room.DataOf(room.backWall);
  const Point<double> centre = room.scene.centre;
  room.planes.erase(room.planes.begin());
  EXPECT_EQ(room.backWall->GetParent(), nullptr);
  EXPECT_EQ(room.relations->GetRootSurface(), room.backWall);
  EXPECT_EQ(room.relations->GetKnownVPCount(), 3);  // the ledge has the one that the wall lacks
  EXPECT_TRUE(room.DataOf(room.ledge).valid);
  ExpectNear(room.relations->GetRelationsProjectionData().centre, centre);
}

TEST(SurfaceRelations, RefusesDamagedPlanesWithoutATrace) {
  JoinedPlanes planes;
  EXPECT_THROW(planes.Add(SurfaceBox(), nullptr), std::logic_error);
  const SurfaceBox good =
      PinholeScene().MakeBox({}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1);
  const auto bad = static_cast<EVanishPoint>(-5);
  VanishRay side7 = good.GetVanishRay(7), side3 = good.GetVanishRay(3);
  side7.vanishPoint = side3.vanishPoint = bad;
  // Sides 7 and 3 carry the same bad vanishing point, so they still match as a pair and only the
  // value itself is wrong.
  EXPECT_THROW(planes.Add({good.GetVanishRay(1), good.GetVanishRay(5), side7, side3}, nullptr),
               std::logic_error);
  // Passing false lists disabled planes too, so this shows that a failed construction leaves no
  // plane behind in the network.
  EXPECT_TRUE(planes.relations->GetSurfaces(false).empty());
}

// Ordinary whole-number clicks put the horizon exactly through the middle of the picture.
TEST(SurfaceRelations, MeasuresWithTheHorizonThroughTheCentre) {
  JoinedPlanes planes;
  planes.document.centre = {500, 400};
  const Surface* plane = planes.Add(SurfaceBox({{500, 800}, {1500, 400}, false, kVanishPoint0, 1},
                                               {{250, 700}, {1500, 400}, false, kVanishPoint0, 5},
                                               {{500, 800}, {-500, 400}, false, kVanishPoint1, 7},
                                               {{750, 700}, {-500, 400}, false, kVanishPoint1, 3}),
                                    nullptr);
  // The centre (500, 400) lies on the line between both points, 1000 pixels from each. The focal
  // length still follows, as the root of 1000 * 1000, so lengths can be measured although the
  // third point doesn't exist.
  EXPECT_EQ(planes.relations->GetKnownVPCount(), 2) << "the third direction vanishes nowhere";
  EXPECT_FALSE(planes.relations->GetVPCache(kVanishPoint2).valid);
  const SurfaceProjectionData& data = planes.DataOf(plane);
  EXPECT_TRUE(data.valid);
  // The plane is symmetric: both sides are as long.
  EXPECT_GT(data.unitLengths.at(kVanishPoint0), 1);
  EXPECT_NEAR(data.unitLengths.at(kVanishPoint0), data.unitLengths.at(kVanishPoint1), 1e-6);
  EXPECT_FALSE(data.GetGridLines().at(kVanishPoint0).empty());
}

TEST(SurfaceRelations, TheThirdVanishingPointCompletesTheTriangle) {
  bool valid;
  // The centre is where the triangle's altitudes meet. Above the middle of a base of 1000 that
  // puts the third point at 500 * 500 / 312.5 = 800.
  ExpectNear(ComputeThirdVP({0, 0}, {1000, 0}, {500, 312.5}, valid), {500, 800});
  EXPECT_TRUE(valid);
  // The centre must lie inside the circle drawn over the two points, here of radius 500, and off
  // the line between them. (500, 0) fails because it is on the line, the others because they are
  // outside the circle.
  for (const Point<double>& outside : {Point<double>{-1, 300}, {500, 0}, {1200, 10}, {500, 900}}) {
    ComputeThirdVP({0, 0}, {1000, 0}, outside, valid);
    EXPECT_FALSE(valid) << outside.x << ", " << outside.y;
  }
  // With true as the last argument the centre is computed from the three points and the one passed
  // in is ignored. With false the given centre is held, and (-9, 0) doesn't fit the triangle.
  const SurfaceRelationsProjectionData solved({true, {0, 0}}, {true, {1000, 0}}, {true, {500, 800}},
                                              {0, 0}, 30, 30, true);
  ExpectNear(solved.centre, {500, 312.5});
  EXPECT_EQ(solved.cameraStatus, SurfaceRelationsProjectionData::kSolved);
  const SurfaceRelationsProjectionData held({true, {0, 0}}, {true, {1000, 0}}, {true, {500, 800}},
                                            {-9, 0}, 30, 30, false);
  EXPECT_EQ(held.cameraStatus, SurfaceRelationsProjectionData::kUnsolved);
}

TEST(SurfaceRelations, SettingsDiscardWhatWasBuiltOnlyWhenTheyChange) {
  RoomCorner room;
  const auto steps = [&] {
    return room.DataOf(room.floor).GetGridLines().at(kVanishPoint0).size();
  };
  const std::size_t before = steps();
  const SurfaceProjectionData* data = &room.DataOf(room.floor);
  room.relations->SetGridSize(30);
  room.relations->SetMeasureLength(30);
  // The same address shows that setting the values already in force rebuilt nothing.
  EXPECT_EQ(&room.DataOf(room.floor), data);
  room.relations->SetLinkMeasureWithGridSize(true);
  room.relations->SetMeasureLength(15);
  EXPECT_EQ(room.relations->GetGridSize(), 15);
  // Linked to the measure length, the grid step falls from 30 to 15 and the lines double. The
  // tolerance leaves room for one line more or less at the plane's edge.
  EXPECT_NEAR(static_cast<double>(steps()), 2.0 * static_cast<double>(before), 1.1);

  // A tiny step would ask for an enormous number of lines and a huge one for none, so fetching the
  // grid must come to an end and the matrix stay finite for each size.
  for (const double size : {0., -4., std::nan(""), 1e-9, 1e300}) {
    room.relations->SetGridSize(size);
    steps();
    const Matrix3 matrix = room.floor->GetSurfaceToImageMatrix(nullptr);
    for (const double entry : matrix.m) EXPECT_TRUE(std::isfinite(entry)) << size;
  }
  // A grid that can't be measured is not handed on to the new root.
  room.relations->SetGridSize(0);
  room.relations->MakeRoot(room.backWall);
  EXPECT_EQ(room.relations->GetGridSize(), 0);
}

TEST(SurfaceGeometry, ShowsHandlesWhereAPlaneIsFree) {
  RoomCorner room;
  const auto getHandles = [&](const Surface* plane) {
    std::vector<SurfaceGeometry::Handle> handles;
    SurfaceGeometry(plane).GetOutline(&handles);
    std::vector<NodeID> ids;
    for (const auto& handle : handles) ids.push_back(handle.id);
    return ids;
  };
  EXPECT_EQ(getHandles(room.floor), (std::vector<NodeID>{1, 7, 0}));  // walls on 5 and 3
  // A corner has a handle only if both its sides are free. The wall has one hinge, which leaves
  // three sides and the two corners between them: 3 + 2 = 5.
  EXPECT_EQ(getHandles(room.backWall).size(), 5u);

  Matrix3 half;
  Matrix3::MakeScale(half, 0.5, 0.5);
  const SurfaceGeometry view(room.floor, half);
  const Point<double> corner = room.scene.Project({0, 0, 0}) * 0.5;
  ExpectNear(view.GetHandleCenter(0), corner);
  // Corner 4 lies between the hinged sides 3 and 5 and has no handle, so the answer is a zero
  // point. Check that a handle exists before using its centre.
  EXPECT_EQ(view.GetHandleCenter(4), Point<double>{});
  // Given 0.5, the reach ends between 14.9 and 15.1 in the view's own coordinates. Given 1, it is
  // already less than 3.1.
  EXPECT_EQ(view.HitTestHandle(corner + Point<double>{0, 14.9}, 0.5), 0);
  EXPECT_EQ(view.HitTestHandle(corner + Point<double>{0, 15.1}, 0.5), kNoNode);
  EXPECT_EQ(view.HitTestHandle(corner + Point<double>{0, 3.1}, 1), kNoNode);
  EXPECT_TRUE(view.ContainsPoint(room.scene.Project({2, 1, 0}) * 0.5));
  EXPECT_FALSE(view.ContainsPoint(room.scene.Project({2, -1, 0}) * 0.5));
  // The handle sits at the middle of the side as it lies in the scene, which perspective moves
  // away from the middle of the drawn line.
  ExpectNear(room.scene.Project({2, 0, 0}) * 0.5, view.GetHandleCenter(1));
  EXPECT_THROW(view.GetSide(2), std::logic_error);

  for (const auto& [zoom, margin] :
       {std::pair{1., 4}, {2., 4}, {0.5, 8}, {0.3, 13}, {std::nan(""), 4}}) {
    // The margin is 4 / zoom without its fraction and at least 4: 4 / 0.3 = 13.3 gives 13, while a
    // zoom of 2 or one that is not a number gives 4.
    EXPECT_EQ(GetRedrawMargin(zoom), margin) << zoom;
  }
  // Here 4 / zoom is far beyond the range of an int, and the margin must still come out large and
  // positive.
  EXPECT_GT(GetRedrawMargin(1e-30), 1000);
}

}  // namespace
}  // namespace Calvora

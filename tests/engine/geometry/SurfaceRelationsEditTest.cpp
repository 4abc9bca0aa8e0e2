/*
 * Edits planes that are joined in a network and checks that the others follow or that nothing
 * moves. DragCorner turns a drag into a proposed box without touching the plane. GetAdjustedBoxes
 * then either fits the network to the proposal and returns a list of changes, or returns an empty
 * list and leaves the shapes alone. Most tests take the shapes beforehand with GetShapes and
 * compare them afterwards. The last ones cover sides made parallel and going back to a snapshot.
 */
#include <gtest/gtest.h>

#include <utility>

#include "PinholeScene.h"
#include "engine/geometry/Lines.h"

namespace Calvora {
namespace {

// A plane's shape with one corner dragged, the way the edit tool drags it.
SurfaceBox DragCorner(const SurfaceBox& box, NodeID corner, const Point<double>& delta) {
  VanishRay r1 = box.GetVanishRay(1), r3 = box.GetVanishRay(3);
  VanishRay r5 = box.GetVanishRay(5), r7 = box.GetVanishRay(7);
  // Side 3 as it lay before the drag. The call that moves side 1 or 5 takes this copy, so it
  // doesn't matter whether the other call has changed r3 already.
  const VanishRay old3 = r3;
  bool flipped37 = false, flipped15 = false;
  // A corner lies on one side of each pair, at the origin or the end of its ray: corner 0 is the
  // origin of 1 and 7, corner 2 the end of 1 and the origin of 3, corner 4 the end of 3 and 5,
  // corner 6 the origin of 5 and the end of 7.
  switch (corner) {
    case 0:
      flipped37 = DragRayOrigin(r7, r3, r5, box, delta);
      flipped15 = DragRayOrigin(r1, r5, old3, box, delta);
      break;
    case 2:
      flipped15 = DragRayEnd(r1, r5, old3, box, delta);
      flipped37 = DragRayOrigin(r3, r7, r5, box, delta);
      break;
    case 4:
      flipped37 = DragRayEnd(r3, r7, r5, box, delta);
      flipped15 = DragRayEnd(r5, r1, old3, box, delta);
      break;
    case 6:
      flipped15 = DragRayOrigin(r5, r1, old3, box, delta);
      flipped37 = DragRayEnd(r7, r3, r5, box, delta);
      break;
  }
  // When rays 3 and 7 turn round, the side that they started from becomes the one they end on, so
  // 1 and 5 trade numbers. The same holds the other way about.
  if (flipped37) std::swap(r1.side, r5.side);
  if (flipped15) std::swap(r7.side, r3.side);
  // Opposite sides share a vanishing point, so ray 1 or ray 7 has the cached one. Its location is
  // read after the drag, because the drag may have moved it.
  const VanishRay& cached = r1.vanishPoint == box.GetCachedVP() ? r1 : r7;
  return {box.GetAngle(), box.GetCachedVP(), cached.end, r1, r5, r7, r3};
}

std::vector<SurfaceBox> GetShapes(const JoinedPlanes& planes) {
  // The shapes come in the order in which the planes were added, the floor first and the back wall
  // second.
  std::vector<SurfaceBox> shapes;
  for (const auto& plane : planes.planes) shapes.push_back(plane->GetBox());
  return shapes;
}

TEST(SurfaceRelationsEdit, TwoPlanesStayJoinedWhicheverFreeCornerIsDragged) {
  int accepted = 0;
  for (const double turn : {0., 40.}) {
    for (const bool calcProjection : {true, false}) {
      // The back wall hangs on the floor's side 5, so corners 0 and 2, the ends of side 1, are the
      // free ones.
      for (const NodeID corner : {0, 2}) {
        for (const Point<double>& delta :
             {Point<double>{6, 0}, {0, 6}, {-5, 3}, {-30, -20}, {80, 60}, {0, -90}}) {
          SCOPED_TRACE(testing::Message() << turn << " " << calcProjection << " " << corner << " "
                                          << delta.x << " " << delta.y);
          RoomCorner room(false);
          room.document.calcProjection = calcProjection;
          // The setting is written straight into the document, so the network has to be told to
          // drop what it has built from the old one.
          room.relations->InvalidateProjection();
          const double angle = room.backWall->GetBox().GetAngle() + turn;
          room.relations->GetAdjustedBoxes(
              room.backWall, MakeRotatedSurfaceBox(room.backWall, angle, room.scene.centre));
          ExpectJoined(room.floor, room.backWall);

          const std::vector<SurfaceBox> before = GetShapes(room);
          const SurfaceBoxList changes = room.relations->GetAdjustedBoxes(
              room.floor, DragCorner(room.floor->GetBox(), corner, delta));
          if (changes.empty()) {  // refused
            EXPECT_EQ(GetShapes(room), before);
            continue;
          }
          ++accepted;
          ASSERT_EQ(changes.size(), 2u);
          EXPECT_EQ(changes[0].before, before[0]);
          EXPECT_EQ(changes[1].before, before[1]);
          ExpectJoined(room.floor, room.backWall);
          EXPECT_EQ(room.backWall->GetBox().GetAngle(), angle);
          // A wall turned by 40 degrees no longer runs towards the vanishing point that belongs to
          // the floor's upright direction, so only the unturned wall can be checked against it.
          if (turn != 0 || calcProjection) continue;
          // The principal point is held fast, so the third vanishing point has followed, and the
          // network has it where the wall's sides run.
          const VPCache third = room.relations->GetVPCache(kVanishPoint2);
          ExpectNear(third.location,
                     room.backWall->GetBox().GetVPLocationCache(kVanishPoint2, false));
          bool valid;
          ExpectNear(ComputeThirdVP(room.relations->GetVPCache(kVanishPoint0).location,
                                    room.relations->GetVPCache(kVanishPoint1).location,
                                    room.document.centre, valid),
                     third.location, 1e-3);
        }
      }
    }
  }
  // There are 2 * 2 * 2 * 6 = 48 drags. Without this bound the test would also pass if every one
  // of them were refused.
  EXPECT_GT(accepted, 30);
}

// A vanishing point that comes out on the other side turns the plane's sides round.
TEST(SurfaceRelationsEdit, ThePlaneStaysWholeWhenItsSidesRunTheOtherWay) {
  for (const bool cornersMoved : {false, true}) {
    const RoomCorner room(false);
    const SurfaceBox before = room.floor->GetBox();
    const Point<double> corner = before.GetVanishRay(1).origin;
    // The new point lies six side lengths behind the corner, away from the side's old end, and 90
    // pixels lower, so it is off the side's own line.
    const Point<double> behind = corner + (corner - before.GetSideEndPoint(1)) * 6 + Point{0., 90.};
    ASSERT_TRUE(SurfaceRelations::MoveVP(room.floor, kVanishPoint0, behind, cornersMoved));
    const SurfaceBox& box = room.floor->GetBox();
    // Corner 0 has moved to another place, yet sides 1 and 7 must still start from the same point.
    EXPECT_NE(box.GetVanishRay(7).origin, corner);
    ExpectNear(box.GetVanishRay(1).origin, box.GetVanishRay(7).origin);
  }
}

TEST(SurfaceRelationsEdit, ARefusedEditMovesNothing) {
  RoomCorner three;
  const SurfaceBox floor = three.floor->GetBox();
  const std::vector<SurfaceBox> before = GetShapes(three);
  const auto expectRefused = [&](const SurfaceBox& proposed) {
    EXPECT_TRUE(three.relations->GetAdjustedBoxes(three.floor, proposed).empty());
    EXPECT_EQ(GetShapes(three), before);
    EXPECT_EQ(three.relations->GetKnownVPCount(), 3);
  };
  expectRefused(DragCorner(floor, 0, {6, 2}));  // would pull three planes apart
  expectRefused(DragCorner(floor, 0, {2000, 0}));
  expectRefused(DragCorner(floor, 0, {std::nan(""), 0}));
  // Proposing the present shape gives an empty list too, so an empty list alone doesn't tell a
  // refusal from an edit that changes nothing.
  expectRefused(floor);

  // Sliding within itself moves no vanishing point, so it moves no other plane either.
  VanishRay rays[] = {floor.GetVanishRay(1), floor.GetVanishRay(5), floor.GetVanishRay(7),
                      floor.GetVanishRay(3)};
  for (VanishRay& ray : rays) {
    // The shift counts in the plane's own coordinates, which is why each ray needs the matrices
    // both ways.
    ray.Translate({0.5, 0}, three.floor->GetImageToSurfaceMatrix(nullptr),
                  three.floor->GetSurfaceToImageMatrix(nullptr));
  }
  const SurfaceBox slid(rays[0], rays[1], rays[2], rays[3]);
  EXPECT_EQ(three.relations->GetAdjustedBoxes(three.floor, slid).size(), 1u);
  EXPECT_EQ(three.backWall->GetBox(), before[1]);

  three.relations->SetSurfaceEnabled(three.sideWall, false);
  // The floor's shape differs from the side wall's, so the list is empty because the plane is
  // disabled and not because nothing would change.
  EXPECT_TRUE(three.relations->GetAdjustedBoxes(three.sideWall, floor).empty());
}

// The third vanishing point is asked of a plane that no longer has it.
TEST(SurfaceRelationsEdit, AnErrorHalfWayMovesNothing) {
  RoomCorner room(false);
  room.document.calcProjection = false;
  // The proposal drags a point and, by mistake, renames the other: nobody is left with it.
  const SurfaceBox floor = room.floor->GetBox();
  const SurfaceBox dragged = DragCorner(floor, 0, {6, 2});
  const auto rename = [&](NodeID side) {
    VanishRay ray = dragged.GetVanishRay(side);
    if (ray.vanishPoint == kVanishPoint1) ray.vanishPoint = kVanishPoint2;
    return ray;
  };
  const SurfaceBox renamed(rename(1), rename(5), rename(7), rename(3));
  // The proposal is sound taken by itself, so the error comes from fitting the network to it.
  ASSERT_TRUE(renamed.IsValid());
  const std::vector<SurfaceBox> before = GetShapes(room);
  EXPECT_THROW(room.relations->GetAdjustedBoxes(room.floor, renamed), std::logic_error);
  EXPECT_EQ(GetShapes(room), before);
  EXPECT_EQ(room.relations->GetKnownVPCount(), 3);
}

TEST(SurfaceRelationsEdit, ParallelSidesAreSharedToo) {
  RoomCorner room(false);
  EXPECT_TRUE(SurfaceRelations::SpoofVP(room.floor, kVanishPoint2)) << "not one of its own";
  ASSERT_TRUE(SurfaceRelations::SpoofVP(room.backWall, kVanishPoint2));
  const SurfaceBox& wall = room.backWall->GetBox();
  const VanishRayPair rays = wall.GetPrimarySecondaryVanishRays(kVanishPoint2);
  EXPECT_GT(Distance(rays.first.origin, rays.first.end), 1e3);
  EXPECT_TRUE(wall.IsValid());
}

TEST(SurfaceRelationsEdit, ASnapshotOutlivesItsPlanes) {
  RoomCorner room;
  const SurfaceBoxSnapshot snapshot = room.relations->GetBoxSnapshot();
  const SurfaceBox wall = room.backWall->GetBox();
  EXPECT_EQ(*snapshot.Find(room.backWall), wall);
  EXPECT_TRUE(room.relations->ApplyBoxes(snapshot).empty());
  // The side wall was added last and dies here, while the snapshot still lists it. Applying the
  // snapshot has to pass over it and restore only the back wall.
  room.planes.pop_back();
  room.backWall->SetBox(wall.WithAngle(12, wall.GetCachedVP(), {}), false);
  const SurfaceBoxList changes = room.relations->ApplyBoxes(snapshot);
  ASSERT_EQ(changes.size(), 1u);
  EXPECT_EQ(changes[0].before.GetAngle(), 12);
  EXPECT_EQ(room.backWall->GetBox(), wall);
}

}  // namespace
}  // namespace Calvora

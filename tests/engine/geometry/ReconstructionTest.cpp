// The scene that a pinhole camera saw has to come back out of the planes drawn over its picture.
#include <gtest/gtest.h>

#include <cmath>

#include "PinholeScene.h"
#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/PointTransfer.h"

namespace Calvora {
namespace {

const double kPi = std::acos(-1.0);

// Scene axes run away from the vanishing points, in pixels of the root's measure line.
double GetSceneScale(const RoomCorner& room) {
  return -room.DataOf(room.floor).unitLengths.at(kVanishPoint0) / 4;
}

std::vector<double> GetLengths(const PlaneCorners& c) {
  const auto length = [&](int a, int b) { return (c[a] - c[b]).GetLength(); };
  return {length(0, 1), length(2, 3), length(0, 2), length(1, 3), length(0, 3), length(1, 2)};
}

TEST(Reconstruction, GivesBackCornersOnEverySideOfAPlane) {
  const PinholeScene scene;
  const SurfaceBox floor =
      scene.MakeBox({0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1);
  const XYZPoint x{4, 0, 0}, y{0, 3, 0}, z{0, 0, 2};
  const struct {
    XYZPoint corner, along;
    EVanishPoint hinge;
    NodeID side;
  } walls[] = {
      {{0, 0, 0}, x, kVanishPoint0, 1}, {{0, 0, -2}, x, kVanishPoint0, 1},
      {{0, 3, 0}, x, kVanishPoint0, 5}, {{0, 3, -2}, x, kVanishPoint0, 5},
      {{0, 0, 0}, y, kVanishPoint1, 7}, {{0, 0, -2}, y, kVanishPoint1, 7},
      {{4, 0, 0}, y, kVanishPoint1, 3}, {{4, 0, -2}, y, kVanishPoint1, 3},
  };
  for (const auto& wall : walls) {
    for (const bool hingeFirst : {true, false}) {
      JoinedPlanes planes;
      Surface* root = planes.Add(floor, nullptr);
      const XYZPoint a = hingeFirst ? wall.along : z, b = hingeFirst ? z : wall.along;
      const Surface* child = planes.Add(
          scene.MakeTornOffBox(floor, wall.corner, a, hingeFirst ? wall.hinge : kVanishPoint2, b,
                               hingeFirst ? kVanishPoint2 : wall.hinge),
          root);
      EXPECT_EQ(FindCommonRayForSurfaces(root, child).first, wall.side);
      const double scale = -planes.DataOf(root).unitLengths.at(kVanishPoint0) / 4;
      const PlaneCorners& corners = planes.DataOf(child).corners;
      const XYZPoint truth[] = {wall.corner, wall.corner + a, wall.corner + b, wall.corner + a + b};
      for (int i = 0; i < 4; ++i) ExpectNear(corners[i] * (1 / scale), truth[i]);
    }
  }
}

TEST(Reconstruction, GivesBackTheCamera) {
  const RoomCorner room;
  const double scale = GetSceneScale(room);
  SurfaceRelationsProjectionData& data = room.relations->GetRelationsProjectionData();
  EXPECT_EQ(data.cameraStatus, SurfaceRelationsProjectionData::kSolved);
  ExpectNear(data.centre, room.scene.centre);
  const SceneCamera& camera = data.GetCamera(*room.relations, 1000, 800);

  const XYZPoint eye = room.scene.room * -1;  // from the room's origin
  const XYZPoint inRoom{Dot(eye, room.scene.axes[0]), Dot(eye, room.scene.axes[1]),
                        Dot(eye, room.scene.axes[2])};
  ExpectNear(camera.location * (1 / scale), inRoom);
  ExpectNear(camera.pointOfInterest * (1 / scale), {});  // the camera looks at the room's origin
  EXPECT_EQ(&data.GetCamera(*room.relations, 10, 8), &camera);

  // The angle of view doesn't depend on where the root's first corner lies.
  const double angle = 2 * std::atan(1000 / (2 * room.scene.focalLength)) * 180 / kPi;
  EXPECT_NEAR(camera.horizontalAngleOfView, angle, 1e-6);
  JoinedPlanes aside;
  aside.Add(room.scene.MakeBox({1, 2, 0}, {3, 0, 0}, kVanishPoint0, {0, 1, 0}, kVanishPoint1),
            nullptr);
  EXPECT_NEAR(aside.relations->GetRelationsProjectionData()
                  .GetCamera(*aside.relations, 1000, 800)
                  .horizontalAngleOfView,
              angle, 1e-6);
}

TEST(Reconstruction, MeasuresInTheSameUnitsOnEveryPlane) {
  const RoomCorner room;
  const double meter = -GetSceneScale(room);
  room.relations->SetGridSize(meter / 2);
  const auto lengthOf = [&](const Surface* plane, const XYZPoint& from, const XYZPoint& to) {
    double squared = 0;
    for (const auto& [vanish, measure] : room.DataOf(plane).MeasureAlongVPs(
             room.scene.Project(from), room.scene.Project(to), 0, true)) {
      squared += measure * measure;
    }
    return std::sqrt(squared) / 2;
  };
  EXPECT_NEAR(lengthOf(room.floor, {1, 1, 0}, {4, 3, 0}), std::hypot(3, 2), 1e-6);
  EXPECT_NEAR(lengthOf(room.backWall, {1, 3, -1}, {4, 3, 0}), std::hypot(3, 1), 1e-6);
  EXPECT_NEAR(lengthOf(room.sideWall, {4, 0, -2}, {4, 3, 0}), std::hypot(3, 2), 1e-6);

  // From point to angle and length and back.
  const SurfaceProjectionData& data = room.DataOf(room.backWall);
  const Point<double> from = room.scene.Project({1, 3, -1}), to = room.scene.Project({3, 3, -1.5});
  const double angle = data.MeasureAngle(from, to);
  ExpectNear(data.PointFromAngleAndLength(from, angle, std::hypot(2, 0.5) * 2, 0), to);
  EXPECT_NEAR(std::abs(std::tan(angle * kPi / 180)), 4, 1e-6);

  // Plane coordinates count grid steps, and a grid line lies on each.
  Point<double> corner;
  TransformPoint(room.scene.Project({4, 3, 0}), corner,
                 room.floor->GetImageToSurfaceMatrix(nullptr));
  ExpectNear(corner, {8, 6});
  room.relations->SetGridSize(meter * 0.4);
  EXPECT_EQ(room.DataOf(room.floor).GetGridLines().at(kVanishPoint1).size(), 8u);  // 7.5 steps
}

TEST(Reconstruction, CarriesPointsRoundTheCorner) {
  const RoomCorner room;
  // The floor continues on the wall: a metre beyond the floor's edge is a metre up.
  const Point<double> beyond = room.scene.Project({1, 4, 0});
  ExpectNear(TransferPointToSurfaceByMeasure(room.floor, room.backWall, beyond),
             room.scene.Project({1, 3, -1}));
  const Point<double> hinge = room.scene.Project({2, 3, 0});
  ExpectNear(TransferPointToSurfaceByMeasure(room.floor, room.backWall, hinge), hinge);
  ExpectNear(TransferPointToSurface(room.floor, room.backWall, hinge), hinge);

  // Across two hinges and back again.
  const Point<double> onWall = room.scene.Project({3, 3, -1});
  for (const auto transfer : {TransferPointToSurface, TransferPointToSurfaceByMeasure}) {
    const Point<double> there = transfer(room.backWall, room.sideWall, onWall);
    EXPECT_GT(Distance(there, onWall), 1);
    ExpectNear(transfer(room.sideWall, room.backWall, there), onWall);
    EXPECT_EQ(transfer(room.floor, room.floor, onWall), onWall);
  }

  // With the axes of the floor, a wall's coordinates continue those of the floor along the hinge.
  const Matrix3 relative = room.backWall->GetImageToSurfaceMatrix(room.floor);
  Point<double> a, b;
  TransformPoint(room.scene.Project({1, 3, -1}), a, relative);
  TransformPoint(room.scene.Project({3, 3, -1}), b, relative);
  const double step = 30 / -GetSceneScale(room);
  ExpectNear(b - a, {2 / step, 0});
}

// Both vanishing points lie on one side of the picture's middle: no camera saw that, so there are
// no lengths to keep.
TEST(Reconstruction, CarriesPointsWhereNothingCanBeMeasured) {
  RoomCorner room;
  room.document.calcProjection = false;
  room.document.centre = {9000, 400};
  room.relations->InvalidateProjection();
  ASSERT_FALSE(room.DataOf(room.floor).valid);
  const Point<double> point = room.scene.Project({1, 2, 0});
  ExpectNear(TransferPointToSurfaceByMeasure(room.floor, room.backWall, point),
             TransferPointToSurface(room.floor, room.backWall, point));
}

// Turned about its hinge to any angle, a plane keeps its size and its place, and the angle that it
// was given can be told from its shape. It stays so when the other plane becomes the root.
TEST(Reconstruction, PlanesKeepTheirAngleWhenTheRootChanges) {
  for (const double turn : {0., 35., -50., 80., 90., -90.}) {
    for (const bool side : {false, true}) {
      SCOPED_TRACE(turn);
      RoomCorner room;
      Surface* wall = side ? room.sideWall : room.backWall;
      room.relations->SetSurfaceEnabled(side ? room.backWall : room.sideWall, false);
      const std::vector<double> lengths = GetLengths(room.DataOf(wall).corners);
      const double angle = std::fmod(wall->GetBox().GetAngle() + turn + 360, 360);
      const Point<double> centre = room.relations->GetRelationsProjectionData().centre;
      room.relations->GetAdjustedBoxes(wall, MakeRotatedSurfaceBox(wall, angle, centre));
      EXPECT_EQ(wall->GetBox().GetAngle(), angle);
      const std::vector<double> turned = GetLengths(room.DataOf(wall).corners);
      for (std::size_t i = 0; i < lengths.size(); ++i) EXPECT_NEAR(turned[i], lengths[i], 1e-6);

      // The free ends of both planes, which the hinge's two ends tell apart from the corners.
      const auto getSpan = [&] {
        const auto [a, b] =
            wall->GetParent() ? std::pair{room.floor, wall} : std::pair{wall, room.floor};
        const auto [sideA, sideB] = FindCommonRayForSurfaces(a, b);
        const auto freeEnd = [&](const Surface* plane, NodeID hinge) {
          return XYZPoint::GetByOriginRay(std::as_const(room.DataOf(plane).corners),
                                          VanishRay::GetOppositeID(hinge));
        };
        const double span = (freeEnd(a, sideA) - freeEnd(b, sideB)).GetLength();
        const XYZPoint hinge = XYZPoint::GetByOriginRay(std::as_const(room.DataOf(wall).corners),
                                                        wall->GetParent() ? sideB : sideA);
        return span / (freeEnd(wall, wall->GetParent() ? sideB : sideA) - hinge).GetLength();
      };
      const double span = getSpan();
      const auto kind = room.relations->ClassifyNetwork();
      EXPECT_EQ(kind, turn == 0 ? SurfaceRelations::kTwoAtRightAngle
                                : SurfaceRelations::kTwoAtOtherAngle);
      const SurfaceBoxSnapshot before = room.relations->GetBoxSnapshot();

      room.relations->MakeRoot(wall);
      EXPECT_EQ(room.relations->GetRootSurface(), wall);
      EXPECT_EQ(room.floor->GetParent(), wall);
      EXPECT_EQ(room.relations->ClassifyNetwork(), kind);
      EXPECT_NEAR(getSpan(), span, 1e-6);

      // An older state that is undone back to tells the angle from its own parent.
      room.relations->ApplyBoxes(before);
      EXPECT_EQ(room.relations->ClassifyNetwork(), kind);
      EXPECT_NEAR(getSpan(), span, 1e-6);

      room.relations->MakeRoot(room.floor);
      EXPECT_NEAR(wall->GetBox().GetAngle(), angle, 1e-6);
    }
  }
}

}  // namespace
}  // namespace Calvora

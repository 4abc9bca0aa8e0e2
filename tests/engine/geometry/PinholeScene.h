// A pinhole camera and the planes it sees, to check the reconstruction against: true 3-D corners go
// in, the planes drawn over their pictures have to give them back.
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <memory>
#include <vector>

#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

struct TestDocument : PlaneDocument {
  Point<double> centre{500, 400};
  bool calcProjection = true;
  Point<double> GetViewCenter() const override { return centre; }
  bool GetCalcProjection() const override { return calcProjection; }
};

inline double Dot(const XYZPoint& a, const XYZPoint& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}

struct PinholeScene {
  double focalLength = 900;
  Point<double> centre{500, 400};
  XYZPoint room{0, 0, 8};        // the room's origin as the camera has it: x right, y down, z away
  std::array<XYZPoint, 3> axes;  // of the room, each leading away from the camera

  // Turned about the vertical, then nodding.
  explicit PinholeScene(double turn = 0.7, double nod = 0.4) {
    const double c = std::cos(turn), s = std::sin(turn);
    const double cn = std::cos(nod), sn = std::sin(nod);
    const auto see = [&](const XYZPoint& p) {
      const XYZPoint turned{c * p.x - s * p.z, p.y, s * p.x + c * p.z};
      return XYZPoint{turned.x, cn * turned.y - sn * turned.z, sn * turned.y + cn * turned.z};
    };
    axes = {see({1, 0, 0}), see({0, 0, 1}), see({0, 1, 0})};
    for (XYZPoint& axis : axes) {
      if (axis.z < 0) axis = axis * -1;
    }
  }

  XYZPoint ToCamera(const XYZPoint& p) const {
    return room + axes[0] * p.x + axes[1] * p.y + axes[2] * p.z;
  }
  Point<double> Project(const XYZPoint& inRoom) const {
    const XYZPoint p = ToCamera(inRoom);
    return centre + Point<double>{p.x, p.y} * (focalLength / p.z);
  }
  Point<double> Vanish(const XYZPoint& direction) const {
    const XYZPoint d = axes[0] * direction.x + axes[1] * direction.y + axes[2] * direction.z;
    return centre + Point<double>{d.x, d.y} * (focalLength / d.z);
  }

  // The shape of a rectangle of the room. Sides 1 and 5 run along a, 7 and 3 along b.
  SurfaceBox MakeBox(const XYZPoint& corner, const XYZPoint& a, EVanishPoint vpA, const XYZPoint& b,
                     EVanishPoint vpB) const {
    const Point<double> toA = Vanish(a), toB = Vanish(b);
    return {{Project(corner), toA, false, vpA, 1},
            {Project(corner + b), toA, false, vpA, 5},
            {Project(corner), toB, false, vpB, 7},
            {Project(corner + a), toB, false, vpB, 3}};
  }

  // The same for a plane at a right angle to its parent.
  SurfaceBox MakeTornOffBox(const SurfaceBox& parent, const XYZPoint& corner, const XYZPoint& a,
                            EVanishPoint vpA, const XYZPoint& b, EVanishPoint vpB) const {
    const SurfaceBox box = MakeBox(corner, a, vpA, b, vpB);
    const EVanishPoint free = parent.GetThirdVP();
    const Point<double> location = box.GetVPLocationCache(free, false);
    const SurfaceBox seen = box.WithAngle(SurfaceBox::kNoAngle, free, location);
    return seen.WithAngle(MeasureBoxAngle(parent, seen, centre), free, location);
  }
};

// Planes of one network in a document.
struct JoinedPlanes {
  explicit JoinedPlanes(SurfaceLifetimeNotify* listener = nullptr)
      : relations(std::make_shared<SurfaceRelations>(listener, &document, 30, 30, false, nullptr)) {
  }

  Surface* Add(const SurfaceBox& box, Surface* parent) {
    planes.push_back(std::make_unique<Surface>(box, relations, parent, true));
    return planes.back().get();
  }
  SurfaceProjectionData& DataOf(const Surface* surface) const {
    return relations->GetRelationsProjectionData().GetProjectionData(surface);
  }

  TestDocument document;
  std::shared_ptr<SurfaceRelations> relations;
  std::vector<std::unique_ptr<Surface>> planes;
};

// A floor of 4 by 3 with a wall of height 2 on its far side along x, and one on its far side
// along y. The room's third axis points down.
struct RoomCorner : JoinedPlanes {
  explicit RoomCorner(bool secondWall = true) {
    const SurfaceBox box =
        scene.MakeBox({0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1);
    floor = Add(box, nullptr);
    backWall = Add(
        scene.MakeTornOffBox(box, {0, 3, -2}, {0, 0, 2}, kVanishPoint2, {4, 0, 0}, kVanishPoint0),
        floor);
    if (secondWall) {
      sideWall = Add(
          scene.MakeTornOffBox(box, {4, 0, -2}, {0, 3, 0}, kVanishPoint1, {0, 0, 2}, kVanishPoint2),
          floor);
    }
  }

  PinholeScene scene;
  Surface* floor;
  Surface* backWall;
  Surface* sideWall = nullptr;
};

inline void ExpectNear(const Point<double>& a, const Point<double>& b, double tolerance = 1e-6) {
  EXPECT_NEAR(a.x, b.x, tolerance);
  EXPECT_NEAR(a.y, b.y, tolerance);
}

inline void ExpectNear(const XYZPoint& a, const XYZPoint& b, double tolerance = 1e-6) {
  EXPECT_NEAR(a.x, b.x, tolerance);
  EXPECT_NEAR(a.y, b.y, tolerance);
  EXPECT_NEAR(a.z, b.z, tolerance);
}

// The child's hinge side lies on the parent's, and both run to one point.
inline void ExpectJoined(const Surface* parent, const Surface* child) {
  const auto [parentSide, childSide] = FindCommonRayForSurfaces(parent, child);
  const VanishRay a = parent->GetBox().GetVanishRay(parentSide);
  const VanishRay b = child->GetBox().GetVanishRay(childSide);
  EXPECT_EQ(a.vanishPoint, b.vanishPoint);
  ExpectNear(a.end, b.end);
  for (const Point<double>& point : {b.origin, child->GetBox().GetSideEndPoint(childSide)}) {
    const Point<double> line = a.end - a.origin, offset = point - a.origin;
    EXPECT_NEAR((line.x * offset.y - line.y * offset.x) / Distance(a.origin, a.end), 0, 1e-6);
  }
}

}  // namespace Calvora

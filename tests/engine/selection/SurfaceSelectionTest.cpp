/*
 * Checks what a selection on perspective planes does when it changes planes, runs past a plane's
 * end, is tested for validity or is grabbed by its handles. Each test gets a fresh fixture with a
 * picture and a room of joined planes, and builds its selections through Make, mostly from
 * rectangles that Part measures out on a plane. The results are compared with sizes worked out by
 * hand or with points projected from the room's scene. Selections get the addresses of the
 * fixture's picture and planes, so they must not outlive it.
 */
#include "engine/selection/SelectionGeometry.h"
#include "engine/selection/SurfaceSelection.h"
#include "tests/engine/geometry/PinholeScene.h"

namespace Calvora {
namespace {

// Planes that no document has, and a picture without pixels.
struct SurfaceSelectionTest : testing::Test {
  SurfaceSelection Make(Surface* plane, const XYRect& rect, bool multiSurface = false,
                        bool clip = false) {
    return {&picture, &picture, plane, rect, nullptr, multiSurface, clip};
  }
  // In grid steps of the plane from the plane's corner 0.
  static XYRect Part(const Surface& plane, double x, double y, double width, double height) {
    const XYRect all = plane.GetExtent();
    // The arguments are shares of the extent and may leave the range 0 to 1: y 0.8 with height 0.4
    // ends at 1.2, beyond the plane.
    return {x * all.width, y * all.height, width * all.width, height * all.height};
  }

  SourceImage picture{std::make_unique<ImageVariant>(
                          std::make_unique<TiledImage<ImagePixel>>(IntSize{1000, 800}, false)),
                      u""};
  RoomCorner room;
};

TEST_F(SurfaceSelectionTest, TurnsWithItsPlane) {
  SurfaceSelection selection = Make(room.backWall, {5, 9, -2, -3});
  // A negative size is turned round without moving the area: 5 - 2 = 3 and 9 - 3 = 6.
  EXPECT_EQ(selection.GetSourceRect(), (XYRect{3, 6, 2, 3}));
  // Each fold crossed swaps width and height, so 2 by 3 becomes 3 by 2 on the floor and 2 by 3
  // again on the side wall.
  selection.SetSourceSurface(room.floor);  // one fold away
  EXPECT_EQ(selection.GetSourceSize(), (Point<double>{3, 2}));
  selection.SetSourceSurface(room.sideWall);  // two
  EXPECT_EQ(selection.GetSourceSize(), (Point<double>{2, 3}));

  JoinedPlanes other;  // shows everything at its own scale
  Surface* far = other.Add(
      room.scene.MakeBox({0, 0, 0}, {8, 0, 0}, kVanishPoint0, {0, 6, 0}, kVanishPoint1), nullptr);
  selection.SetSourceSurface(far);
  // No fold leads from the room to this plane, so the size is converted by the ratio of the two
  // centre scales instead.
  const double scale = room.floor->GetCenterScale().x / far->GetCenterScale().x;
  EXPECT_NEAR(selection.GetSourceSize().x, 2 * scale, 1e-9);
  // The reset is tried on a copy, because the selection itself must still be on the far plane for
  // the way back below.
  SurfaceSelection reset = selection;
  reset.SetSourceCentre({1, 1});
  reset.ResetSourceToHome();
  EXPECT_EQ(reset.GetSourceSurface(), room.backWall);
  EXPECT_EQ(reset.GetSourceRect(), (XYRect{3, 6, 2, 3}));
  selection.SetSourceSurface(room.backWall);
  EXPECT_EQ(selection.GetSourceSize(), (Point<double>{2, 3}));
}

TEST_F(SurfaceSelectionTest, KeepsItsPlaceFromPlaneToPlane) {
  SurfaceSelection selection = Make(room.floor, Part(*room.floor, 0.4, 0.4, 0.2, 0.3));
  // The rectangle's middle is at 0.5 and 0.55 of the floor, which is 4 by 3 in the scene: 0.5 * 4
  // = 2, 0.55 * 3 = 1.65.
  const Point<double> middle = room.scene.Project({2, 1.65, 0});
  selection.SetDestinationSurface(room.floor);
  selection.SetCenter(selection.GetSourceCentre());
  selection.SetAngle(30);
  // Asks for the matrix at each call, since a transfer changes both it and the centre.
  const auto getMiddle = [&] {
    Point<double> point;
    TransformPoint(selection.GetCenter(), point, selection.GetDestinationMatrix());
    return point;
  };
  ExpectNear(getMiddle(), middle);
  // The middle is 3 - 1.65 = 1.35 before the fold, and unfolding keeps that distance on the wall's
  // plane.
  selection.TransferToSurface(room.backWall);
  ExpectNear(getMiddle(), room.scene.Project({2, 3, 1.35}));  // the wall goes on below the floor
  selection.TransferToSurface(room.floor);
  ExpectNear(getMiddle(), middle);
}

TEST_F(SurfaceSelectionTest, IsCutWherePlanesEnd) {
  struct Case {
    bool multiSurface;
    bool clip;
    std::vector<Surface*> planes;
    std::size_t edges;  // of the selection's own outline
  };
  // Half of it lies on the floor, half beyond the edge that the back wall rises from.
  const XYRect rect = Part(*room.floor, 0.2, 0.8, 0.3, 0.4);
  // Uncut, the outline has four edges. Cutting drops the one beyond the fold, and the cut itself
  // does not count: three. Across both planes, three on each make six.
  for (const Case& test : {Case{false, false, {room.floor}, 4}, Case{false, true, {room.floor}, 3},
                           Case{true, false, {room.floor, room.backWall}, 6},
                           Case{true, true, {room.floor, room.backWall}, 6}}) {
    const SurfaceSelection selection = Make(room.floor, rect, test.multiSurface, test.clip);
    std::vector<Surface*> planes;
    for (const SelectionPiece& piece : selection.GetPieces(true, false)) {
      planes.push_back(piece.plane);
    }
    EXPECT_EQ(planes, test.planes);
    EXPECT_EQ(selection.GetOutlineSegments(true).size(), test.edges);
    EXPECT_TRUE(selection.HitTest(true, room.scene.Project({1.4, 2.7, 0})));
    // This point is 0.3 up the wall, within the 0.6 by which the selection passes the fold.
    EXPECT_EQ(selection.HitTest(true, room.scene.Project({1.4, 3, -0.3})), test.multiSurface);
  }
  // Its near edge is free. There the selection goes on, unless it is to be cut.
  const XYRect near = Part(*room.floor, 0.2, -0.1, 0.3, 0.4);
  // The selection starts at -0.1 * 3 = -0.3, so y = -0.2 lies inside it but off the floor.
  const Point<double> outside = room.scene.Project({1.4, -0.2, 0});
  EXPECT_TRUE(Make(room.floor, near, true, false).HitTest(true, outside));
  EXPECT_FALSE(Make(room.floor, near, true, true).HitTest(true, outside));
}

TEST_F(SurfaceSelectionTest, AcceptsWhatCanBeSeenInPerspective) {
  EXPECT_TRUE(Make(room.floor, Part(*room.floor, 0.1, 0.1, 0.5, 0.5)).IsValid());
  EXPECT_TRUE(Make(room.floor, Part(*room.floor, 0.5, 0.5, 0.01, 0.01)).IsValid());
  EXPECT_FALSE(Make(room.floor, Part(*room.floor, 0.5, 0.5, 0, 0.5)).IsValid());
  EXPECT_FALSE(Make(room.floor, Part(*room.floor, -9, 0, 9.5, 0.5)).IsValid());  // behind us

  JoinedPlanes flat;
  Surface* plane =
      flat.Add(MakeSurfaceBoxFromCorners({0, 0}, {500, 0}, {500, 400}, {0, 400}), nullptr);
  EXPECT_TRUE(Make(plane, Part(*plane, 0, 0, 0.1, 0.1)).IsValid());
  EXPECT_TRUE(Make(plane, Part(*plane, -0.1, -0.1, 0.3, 0.3)).IsValid());
}

TEST_F(SurfaceSelectionTest, HandlesAreFoundInReducedViews) {
  SurfaceSelection selection = Make(room.floor, Part(*room.floor, 0.2, 0.2, 0.3, 0.4));
  const SelectionGeometry geometry(selection);
  const Quad outline = selection.GetSourceQuad(true);
  ExpectNear(geometry.GetHandleCentre(4, false), outline[3]);
  // Handles and corners are numbered differently: handle 4 sits on corner 3, handle 1 halfway
  // between corners 0 and 1.
  ExpectNear(geometry.GetHandleCentre(1, false), (outline[0] + outline[1]) * 0.5);
  // The reach of a handle is measured on the screen: 20 picture pixels are too far at zoom 1, but
  // only 5 view pixels at 0.25.
  const Point<double> near = outline[0] - Point<double>{20, 0};
  EXPECT_EQ(geometry.HitTestHandle(outline[0], 1), 0);
  EXPECT_EQ(geometry.HitTestHandle(near, 1), kNoNode);
  EXPECT_EQ(geometry.HitTestHandle(near, 0.25), 0);
  EXPECT_EQ(geometry.GetHandles(true).size(), 8u);
}

}  // namespace
}  // namespace Calvora

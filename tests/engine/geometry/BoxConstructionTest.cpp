/*
 * Checks how four corners, clicked in any order round the shape, become a SurfaceBox, and how that
 * box behaves once planes are built on it. Shapes run from ordinary quads through degenerate and
 * non-finite ones to exactly parallel sides, some of them rounded from the pinhole camera of
 * PinholeScene.h. Most tests build the box through MakeFrom; where the plane has to be measured,
 * MakeMeasurableBox reworks the result for a given view centre. The later tests drag a side to a
 * new vanishing point and derive a rectangle from an existing plane.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "PinholeScene.h"
#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceGeometry.h"

namespace Calvora {
namespace {

using Corners = std::array<Point<double>, 4>;

// The corners go in as they follow each other round the shape, not row by row as a Quad holds
// them.
SurfaceBox MakeFrom(const Corners& c) { return MakeSurfaceBoxFromCorners(c[0], c[1], c[2], c[3]); }

// The box may not depend on which corner was clicked first, nor on the direction. Corners 0 and 3
// of a Quad lie across from each other, so comparing these two pins the place where the plane
// starts and the corner opposite.
TEST(BoxConstruction, FindsTheSamePlaneFromEveryCornerAndEitherWayRound) {
  const Corners clicked{{{120, 100}, {430, 160}, {400, 330}, {100, 380}}};
  const Quad expected = MakeFrom(clicked).GetQuad();
  for (int first = 0; first < 4; ++first) {
    for (const int step : {1, 3}) {
      Corners turned;
      // A step of 3 modulo 4 walks backwards: first = 1 with step = 3 picks the clicked corners 1,
      // 0, 3, 2.
      for (int i = 0; i < 4; ++i) turned[i] = clicked[(first + i * step) % 4];
      const SurfaceBox box = MakeFrom(turned);
      EXPECT_TRUE(box.IsValid());
      ExpectNear(box.GetQuad()[0], expected[0]);
      ExpectNear(box.GetQuad()[3], expected[3]);
    }
  }
}

// Whatever the user clicks, the shape is refused or every question about the plane has an answer.
TEST(BoxConstruction, BadCornersAreRefusedOrHarmless) {
  // A NaN compares false with everything, so a range check written the wrong way round would let
  // it through; infinity and 1e300 try the upper end of the range.
  const double nan = std::nan(""), infinity = std::numeric_limits<double>::infinity();
  enum Verdict { kRefused, kHarmless };
  const struct {
    const char* name;
    Corners corners;
    Verdict verdict;
  } cases[] = {
      {"crossed", {{{0, 0}, {100, 100}, {100, 0}, {0, 90}}}, kHarmless},
      {"collinear", {{{0, 0}, {50, 50}, {100, 100}, {150, 150}}}, kHarmless},
      {"three collinear", {{{0, 0}, {50, 0}, {100, 0}, {50, 80}}}, kHarmless},
      {"two coincide", {{{10, 10}, {10, 10}, {100, 90}, {20, 100}}}, kHarmless},
      {"all coincide", {{{10, 10}, {10, 10}, {10, 10}, {10, 10}}}, kRefused},
      {"concave", {{{0, 0}, {100, 0}, {20, 20}, {0, 100}}}, kHarmless},
      {"far away", {{{0, 0}, {1e18, 3}, {1e18, 1e18}, {5, 1e18}}}, kHarmless},
      {"out of range", {{{0, 0}, {1e300, 0}, {1e300, 1e300}, {0, 1e300}}}, kRefused},
      {"no number", {{{0, 0}, {100, nan}, {100, 100}, {0, 100}}}, kRefused},
      {"infinite", {{{0, 0}, {100, 0}, {infinity, 100}, {0, 100}}}, kRefused},
  };
  for (const auto& [name, corners, verdict] : cases) {
    SCOPED_TRACE(name);
    const SurfaceBox box = MakeFrom(corners);
    // Only kRefused demands a verdict. A kHarmless box may be valid or not, as long as the calls
    // below cope with it.
    if (verdict == kRefused) {
      EXPECT_FALSE(box.IsValid());
    }
    // Each case gets a fresh floor and back wall, because a box that is taken over changes the
    // floor for whatever comes next.
    RoomCorner room(false);
    // This has to be a copy taken before the call. The list of adjusted boxes must be non-empty
    // exactly when the floor ends up with another box, and a refused box must leave the floor as
    // it was.
    const SurfaceBox before = room.floor->GetBox();
    const bool changed = !room.relations->GetAdjustedBoxes(room.floor, box).empty();
    EXPECT_EQ(changed, room.floor->GetBox() != before);
    if (!box.IsValid()) {
      EXPECT_FALSE(changed);
    }

    // The box becomes a plane without a parent even if it was refused, so the code below also runs
    // on invalid boxes.
    JoinedPlanes alone;  // as a damaged file may bring it in
    const Surface* plane = alone.Add(box, nullptr);
    std::vector<SurfaceGeometry::Handle> handles;
    const SurfaceGeometry geometry(plane);
    geometry.GetOutline(&handles);
    // The outline has its eight handles whatever the shape, so callers can rely on the count even
    // for a refused box.
    EXPECT_EQ(handles.size(), 8u);
    // From here on the results are dropped: the calls only have to come back for every shape in
    // the table.
    geometry.HitTestHandle({50, 50}, 0.1);
    plane->GetImageToSurfaceMatrix(nullptr);
    plane->GetCenterScale();
    box.GetOriginCornerIndex();
    box.GetTopLeftCornerIndex();
    alone.DataOf(plane).GetGridLines();
    alone.relations->GetRelationsProjectionData().GetCamera(*alone.relations, 1000, 800);
  }
}

// It can be measured, and planes at a right angle to it have a third vanishing point.
bool IsSolvable(const SurfaceBox& box, const Point<double>& centre) {
  // Both conditions are needed: the geometry has to be computable for this centre, and a third
  // vanishing point has to exist. ComputeThirdVP is called only for hasThird, which it fills in
  // before the return statement reads it; the point itself is not used.
  VanishGeometry geometry;
  const auto [a, b] = box.GetVPs();
  bool hasThird;
  ComputeThirdVP(box.GetVPLocationCache(a, false), box.GetVPLocationCache(b, false), centre,
                 hasThird);
  return ComputeVanishGeometry(centre, box, geometry) && hasThird;
}

// Clicks on whole pixels often give exactly parallel sides. Such a plane has to be one that a
// camera can see, too.
TEST(BoxConstruction, ParallelSidesVanishWhereThePlaneCanBeMeasured) {
  const Point<double> centre{500, 400};
  // The upright sides at x = 300 and x = 600 are exactly parallel, while top and bottom meet at
  // (1050, 125). The floor below is the other way round: its level sides are parallel and the
  // slanting ones meet at (100, -150). In the frontal shape both pairs are parallel.
  const Corners wall{{{300, 0}, {600, 50}, {600, 200}, {300, 250}}};
  const Corners floor{{{0, 0}, {200, 0}, {300, 150}, {-100, 150}}};
  const Corners frontal{{{0, 0}, {90, 0}, {90, 60}, {0, 60}}};
  const struct {
    const char* name;
    Corners corners;
    std::vector<Point<double>> places;
  } cases[] = {
      {"upright wall", wall, {{0, -200}, {0, 0}, {0, 250}, {0, 300}, {0, 600}}},
      {"floor", floor, {{50, 500}, {350, 500}, {450, 500}, {750, 500}}},
      {"frontal", frontal, {{455, 370}, {10, 10}, {900, 10}, {10, 700}, {900, 700}}},
  };
  for (const auto& [name, corners, places] : cases) {
    for (const Point<double>& place : places) {
      for (const bool mirrored : {false, true}) {
        SCOPED_TRACE(testing::Message() << name << ' ' << place.x << ' ' << place.y << mirrored);
        Corners c = corners;
        for (Point<double>& corner : c) {
          corner = corner + place;
          // Reflection about the upright line through the centre, so x = 300 becomes 700. It also
          // reverses the direction in which the corners run.
          if (mirrored) corner.x = 2 * centre.x - corner.x;
        }
        const SurfaceBox box =
            MakeMeasurableBox(MakeSurfaceBoxFromCorners(c[0], c[1], c[2], c[3]), centre);
        ASSERT_TRUE(box.IsValid());
        for (const Point<double>& corner : c) {
          // The box may start at another corner than the clicks did, so each click is looked up
          // among all four. Half a pixel is all that making the plane measurable may move a
          // corner.
          EXPECT_TRUE(std::ranges::any_of(box.GetQuad().corners, [&](const Point<double>& own) {
            return Distance(own, corner) < 0.5;
          }));
        }
        const SurfaceBox usual = MakeFrom(c);
        // MakeMeasurableBox may replace a box only when the plain one cannot be solved, and has to
        // when it cannot. The equality therefore has to match IsSolvable in both directions.
        EXPECT_EQ(box == usual, IsSolvable(usual, centre)) << "the usual way stays where it serves";
        EXPECT_TRUE(IsSolvable(box, centre));
      }
    }
  }
}

// Nothing but whole pixels tells how far away upright sides meet. In a level photograph the
// measures come out within a factor of two.
TEST(BoxConstruction, AWallClickedInALevelPhotographIsMeasuredRoughly) {
  constexpr double kWidth = 3, kHeight = 2.5;
  const Point<double> centre{500, 400};
  for (const double turn : {-0.7, 0.5, 0.9}) {
    for (const double horizon : {-4.0, 4.0}) {
      SCOPED_TRACE(testing::Message() << turn << ' ' << horizon);
      // Without a nod the room's vertical has no depth, so Vanish would divide by zero for it.
      // Only projected corners are used here, never MakeBox.
      PinholeScene scene(turn, 0);
      // The scene's centre moves by four pixels while the box is still measured about the unmoved
      // one, so the true horizon is slightly off the assumed one.
      scene.centre.y += horizon;
      const auto click = [&](double x, double y) {
        const Point<double> seen = scene.Project({x, 0, y});
        // Rounding to whole pixels is what makes the upright sides parallel or lets them meet at
        // an arbitrary distance.
        return Point<double>{std::round(seen.x), std::round(seen.y)};
      };
      const double left = -1, top = -1.5;
      const SurfaceBox box =
          MakeMeasurableBox(MakeSurfaceBoxFromCorners(click(left, top), click(left + kWidth, top),
                                                      click(left + kWidth, top + kHeight),
                                                      click(left, top + kHeight)),
                            centre);
      JoinedPlanes planes;
      const SurfaceProjectionData& data = planes.DataOf(planes.Add(box, nullptr));
      ASSERT_TRUE(data.valid);
      // The true ratio is 3 / 2.5 = 1.2, so anything between 0.6 and 2.4 passes.
      const double ratio = data.unitLengths.at(kVanishPoint0) / data.unitLengths.at(kVanishPoint1);
      EXPECT_GT(ratio, kWidth / kHeight / 2);
      EXPECT_LT(ratio, kWidth / kHeight * 2);
    }
  }
}

TEST(BoxConstruction, DraggedSidesMeetInANewVanishingPoint) {
  // The top side has slope 0.1 and the bottom one -2/9, so they meet on the right, near x = 310.
  const SurfaceBox box = MakeFrom({{{0, 0}, {100, 10}, {90, 80}, {0, 100}}});
  const auto drag = [&](const Point<double>& delta) {
    // DragRayOrigin changes both rays in place, so every drag starts from fresh copies and the box
    // itself stays as it was.
    VanishRay a = box.GetVanishRay(1), b = box.GetVanishRay(5);
    const bool flipped = DragRayOrigin(a, b, box.GetVanishRay(3), box, delta);
    return std::tuple{flipped, a, b};
  };
  const Point<double> vp = box.GetVanishRay(1).end;
  {
    const auto [flipped, a, b] = drag({0, 1e-3});
    EXPECT_FALSE(flipped);
    EXPECT_EQ(a.end, vp) << "a move too small to matter keeps the point";
  }
  {
    const auto [flipped, a, b] = drag({0, -8});
    EXPECT_NE(a.end, vp);
    EXPECT_EQ(a.end, b.end);
    EXPECT_FALSE(a.spoofed);
  }
  {
    // Past parallel, the sides run the other way and start at their old ends.
    const Point<double> corner = box.GetSideEndPoint(1);
    // With the corner moved from (0, 0) to (0, 60), the side through (100, 10) has slope -0.5. It
    // now meets the bottom line near x = -144, on the left instead of the right.
    const auto [flipped, a, b] = drag({0, 60});
    EXPECT_TRUE(flipped);
    EXPECT_EQ(a.origin, corner);
    EXPECT_EQ(b.origin, box.GetSideEndPoint(5));
  }
}

// From (-100, 50) the vanishing point jumps to (100, 50): far apart, however alike the coordinates
// look without their sign.
TEST(BoxConstruction, AMirroredVanishingPointIsANewOne) {
  const SurfaceBox box({{0, 0}, {-100, 50}, false, kVanishPoint0, 1},
                       {{0, 100}, {-100, 50}, false, kVanishPoint0, 5},
                       {{0, 0}, {0, 1000}, false, kVanishPoint1, 7},
                       {{-20, 10}, {0, 1000}, false, kVanishPoint1, 3});
  VanishRay a = box.GetVanishRay(1);
  // This ray is written out instead of taken from the box, because it already aims at (100, 50).
  // The dragged side crosses its line exactly there.
  VanishRay b{{0, 100}, {100, 50}, false, kVanishPoint0, 5};
  // (-140, -30), the side's end at (-20, 10) and (100, 50) lie on one line.
  DragRayOrigin(a, b, box.GetVanishRay(3), box, {-140, -30});
  ExpectNear(a.end, {100, 50}, 1e-9);
}

TEST(BoxConstruction, ARectangleIsTurnedLikeThePlane) {
  const SurfaceBox like = MakeFrom({{{120, 100}, {430, 160}, {400, 330}, {100, 380}}});
  // The rectangle supplies only place and size. Vanishing points, origin corner and the direction
  // in which corners 0, 1 and 3 turn have to come from the other plane.
  const SurfaceBox flat = MakeRectangleSurfaceBox(like, {10, 20, 300, 200});
  EXPECT_TRUE(flat.IsValid());
  EXPECT_EQ(flat.GetVPs(), like.GetVPs());
  EXPECT_EQ(flat.GetOriginCornerIndex(), like.GetOriginCornerIndex());
  const Quad a = flat.GetQuad(), b = like.GetQuad();
  EXPECT_EQ(IsPositiveOrientation(a[0], a[1], a[3]), IsPositiveOrientation(b[0], b[1], b[3]));
}

}  // namespace
}  // namespace Calvora

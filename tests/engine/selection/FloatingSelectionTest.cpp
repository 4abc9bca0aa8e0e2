// Floating copies in a room whose texture is known at every point.
#include <numbers>

#include "tests/engine/selection/MarqueeRoom.h"

namespace Calvora {
namespace {

// How far the picture is from another one along the edge of an area.
double GetSeam(const MarqueeRoom& room, const ImageVariant& other, const Quad& outline) {
  double sum = 0;
  int count = 0;
  const Point<double> middle = (outline[0] + outline[1] + outline[2] + outline[3]) * 0.25;
  // The corners are stored row by row, so 3 comes before 2 on the way round. Taking them as 0, 1,
  // 2, 3 would cross the area along its diagonals.
  for (const auto& [from, to] : {std::pair{0, 1}, {1, 3}, {3, 2}, {2, 0}}) {
    for (double t = 0.02; t < 1; t += 0.02) {
      const Point<double> edge = outline[from] + (outline[to] - outline[from]) * t;
      // The sample lies three hundredths of the way to the middle, so that it falls on the copy
      // and not on the picture around it.
      const Point<double> inside = edge + (middle - edge) * 0.03;
      const int x = static_cast<int>(inside.x), y = static_cast<int>(inside.y);
      // Green alone is compared. The other picture holds bytes, so it is scaled to the 0 to 1 of
      // the room's pixels.
      sum += std::abs(room.GetPixel(x, y)[1] - other.Get8()->GetPixel(x, y).green / 255.0);
      ++count;
    }
  }
  return sum / count;
}

TEST(FloatingSelection, LiesInThePerspectiveOfItsWall) {
  for (const bool deep : {false, true}) {
    MarqueeRoom room(deep);
    const auto original = room.Copy();
    room.Select({1, 3, -1.7}, {1.8, 3, -1.1});
    // The drag moves the window by 1.23 along and 0.13 down. A place in the copy therefore shows
    // the texture from that much further left and up, and the checked rectangle is the copy less a
    // margin of 0.02.
    room.canvas.Drag(room.At({1.4, 3, -1.4}), room.At({2.63, 3, -1.27}), kAlt);
    if (!deep) room.Save("marquee-copy-along-wall");
    room.ExpectCopy(kBackWall, {2.25, 2.9, -1.55}, {3.01, 3.1, -0.99}, [](const XYZPoint& p) {
      return RoomPoint{kBackWall, {p.x - 1.23, 3, p.z - 0.13}};
    });
    EXPECT_EQ(room.canvas.CountLeftovers(), 0);

    room.canvas.Drag(room.At({2.63, 3, -1.27}), room.At({4, 2.2, -1.1}));
    if (!deep) room.Save("marquee-copy-round-corner");
    // On the side wall y falls on the way from the corner, so the origin runs against it. The
    // grabbed point shows this: it lies at y = 2.2, and 3.6 - 2.2 = 1.4 is where it was taken
    // from.
    room.ExpectCopy(kSideWall, {3.9, 1.82, -1.38}, {4.1, 2.58, -0.82}, [](const XYZPoint& p) {
      return RoomPoint{kBackWall, {3.6 - p.y, 3, p.z - 0.3}};
    });
    room.ExpectCopy(kBackWall, {2.25, 2.9, -1.55}, {3.01, 3.1, -0.99}, [](const XYZPoint& p) {
      return RoomPoint{kBackWall, p};  // what had lain under the copy is back
    });
    EXPECT_EQ(room.canvas.CountLeftovers(), 0);
    EXPECT_EQ(room.ExpectReversible(*original), 3);  // selected, floated, moved
  }
}

// The two walls laid flat: the corner is at 4, and the side wall goes on from there.
RoomPoint OnWalls(double along, double z) {
  // A place 4.4 along is 0.4 past the corner, which is y = 2.6 on the side wall. At 4 both forms
  // name the same edge, y = 3.
  return along < 4 ? RoomPoint{kBackWall, {along, 3, z}} : RoomPoint{kSideWall, {4, 7 - along, z}};
}

TEST(FloatingSelection, GoesRoundTheCornerOnBothSides) {
  MarqueeRoom room;
  const auto original = room.Copy();
  // This has to be on before the marquee is drawn, for the area itself must already reach over
  // both walls.
  room.data.SetMultiSurfaceOperations(true);
  room.canvas.Drag(room.At({3.2, 3, -1.7}), room.At({4, 2.6, -1.1}));  // from 3.2 to 4.4
  ASSERT_TRUE(room.marquee->HasPlainSelection());
  room.canvas.Drag(room.At({3.8, 3, -1.4}), room.At({3.6, 3, -0.65}), kAlt);  // 3 to 4.2

  // The origin is given in the flat coordinates of OnWalls. On the side wall 7 - y turns a place
  // into its distance along. Both rectangles stop short of the corner, where a pixel may show
  // either wall.
  const auto expectOnBoth = [&](const std::function<RoomPoint(double, double)>& origin) {
    room.ExpectCopy(kBackWall, {3.05, 2.9, -0.9}, {3.95, 3.1, -0.4},
                    [&](const XYZPoint& p) { return origin(p.x, p.z); });
    room.ExpectCopy(kSideWall, {3.9, 2.83, -0.9}, {4.1, 2.97, -0.4},
                    [&](const XYZPoint& p) { return origin(7 - p.y, p.z); });
  };
  // The copy was dragged 0.2 back and 0.75 down, so its texture comes from 0.2 further on and 0.75
  // higher.
  expectOnBoth([](double along, double z) { return OnWalls(along + 0.2, z - 0.75); });
  room.floating->SetFlip(true);
  room.Save("marquee-mirrored-round-corner");
  // The copy covers 3 to 4.2 and the source 3.2 to 4.4. Mirrored, its left end shows the source's
  // right one: 7.4 - 3 = 4.4. The mirror runs across the corner as one area, not wall by wall.
  expectOnBoth([](double along, double z) { return OnWalls(7.4 - along, z - 0.75); });
  room.floating->SetFlop(true);
  // Likewise in height: the copy's top at -0.95 now shows -1.1, the bottom of the source. The
  // mirroring from before stays.
  expectOnBoth([](double along, double z) { return OnWalls(7.4 - along, -2.05 - z); });
  room.ExpectReversible(*original);
}

// A copy of the one wall fits into the other, which is lit and painted differently.
TEST(FloatingSelection, HealedCopyShowsNoSeam) {
  for (const std::int32_t heal : {1, 2}) {
    MarqueeRoom room;
    const auto original = room.Copy();
    room.floating->SetHeal(heal);
    room.Select({1.2, 3, -1.63}, {2.2, 3, -0.88});
    room.canvas.Press(room.At({1.5, 3, -1.5}), kAlt);
    room.canvas.Move(room.At({4, 2, -1.25}), kAlt);
    // The outline is taken during the drag, and the release comes at the same point. So both
    // measurements sample the same pixels, before and after healing.
    const Quad outline = room.marquee->GetSelection()->GetDestinationQuad(true);
    const double seam = GetSeam(room, *original, outline);  // not healed while it is dragged
    room.canvas.Release(room.At({4, 2, -1.25}), kAlt);
    room.data.SetShowEdges(false);
    room.Save(heal == 1 ? "marquee-healed-luminance" : "marquee-healed");
    // Two limits are needed. The seam has to shrink clearly against the unhealed one, and what is
    // left must also be small in itself.
    EXPECT_LT(GetSeam(room, *original, outline), seam * 0.3) << heal;
    EXPECT_LT(GetSeam(room, *original, outline), 0.02) << heal;
    room.ExpectReversible(*original);
  }
}

// On a wall that faces the camera, from the picture's very corner.
TEST(FloatingSelection, HealsAnUprightRectangle) {
  MarqueeRoom room;
  room.planes.RemoveAllSurfaces();
  TiledImage<ImagePixel>& picture = *room.GetImage().Get8();
  for (int y = 0; y < 800; ++y) {
    for (int x = 0; x < 1000; ++x) {
      // A ramp of one level in ten pixels under a fine pattern of 0 to 6. The highest value is 60
      // + 99 + 6 = 165, so nothing overflows the byte.
      const auto level = static_cast<std::uint8_t>(60 + x / 10 + (x + 2 * y) % 7);
      picture.SetPixel(x, y, {level, level, level, 0});
    }
  }
  // Taken only now, because the room's own texture has just been painted over.
  const auto original = room.Copy();
  room.planes.CreateSurface(MakeSurfaceBoxFromCorners({0, 0}, {1000, 0}, {1000, 800}, {0, 800}));
  room.data.SetTool(ToolID::kMarquee);
  room.floating->SetHeal(2);
  room.canvas.Drag({1, 1}, {200, 200});
  // Moved 600 pixels to the right, the copy would be about 60 levels too dark without healing, or
  // 0.24 of the range. The limit of 0.03 leaves room for little more than the fine pattern.
  room.canvas.Drag({100, 100}, {700, 350}, kAlt);
  room.Save("marquee-healed-upright");
  EXPECT_LT(GetSeam(room, *original, room.marquee->GetSelection()->GetDestinationQuad(true)), 0.03);
}

// Whatever direction the mouse comes from, and either way round.
TEST(FloatingSelection, TurnsEvenlyInSteps) {
  MarqueeRoom room;
  room.Select({1.6, 3, -1.3}, {2.2, 3, -0.9});
  room.canvas.Drag(room.At({1.9, 3, -1.1}), room.At({2, 3, -1.1}), kAlt);
  room.data.SetTool(ToolID::kTransform);
  const auto see = [&](double degrees) {
    const double angle = degrees * std::numbers::pi / 180;
    // Points on a circle of 0.8 about the copy's middle at (2, -1.1), measured on the wall and so
    // seen in its perspective. That is well outside the copy, which reaches 0.3 and 0.2 from its
    // middle.
    return room.At({2 + 0.8 * std::cos(angle), 3, -1.1 + 0.8 * std::sin(angle)});
  };
  for (const double start : {20.0, 110.0, 200.0, 290.0}) {
    for (const int sense : {1, -1}) {
      const double before = room.marquee->GetSelection()->GetAngle();
      room.canvas.Press(see(start));
      double last = before;
      for (int turn = 5; turn <= 355; turn += 10) {
        room.canvas.Move(see(start + sense * turn), kShift);
        const double angle = room.marquee->GetSelection()->GetAngle();
        // The mouse goes on by 10 degrees, so the angle may change by one step of 15 at most. The
        // remainder keeps a passage from 360 to 0 from looking like a jump.
        EXPECT_LE(std::abs(std::remainder(angle - last, 360)), 15.001)
            << start << " by " << sense * turn;
        last = angle;
      }
      // After 355 degrees the angle is one step away from its start and not yet back at it.
      EXPECT_NEAR(std::abs(std::remainder(last - before, 360)), 15, 0.001);
      room.canvas.Release(see(start + sense * 355), kShift);
      room.data.GetUndoer().Undo();
    }
  }
}

TEST(FloatingSelection, TurnsAndScalesOnItsWall) {
  MarqueeRoom room;
  const auto original = room.Copy();
  room.Select({1, 3, -1.7}, {1.8, 3, -1.1});
  room.canvas.Drag(room.At({1.4, 3, -1.4}), room.At({2.4, 3, -1.2}), kAlt);
  room.data.SetTool(ToolID::kTransform);

  // The lower right handle, twice as far from the upper left one.
  room.canvas.Drag(room.At({2.8, 3, -0.9}), room.At({3.2, 3, -0.6}), kShift);
  // The side from the fixed corner at 2 grows from 0.8 to 1.2, and the height from 0.6 to 0.9:
  // both by 1.5.
  EXPECT_NEAR(room.marquee->GetSelection()->GetScale().x, 1.5, 0.01);
  // The upper left corner, (2, -1.5), stays in place, so the origin is measured from it and
  // divided by the scale.
  room.ExpectCopy(kBackWall, {2.05, 2.9, -1.45}, {3.15, 3.1, -0.65}, [](const XYZPoint& p) {
    return RoomPoint{kBackWall, {1 + (p.x - 2) / 1.5, 3, -1.7 + (p.z + 1.5) / 1.5}};
  });

  // A right angle about its middle, (2.6, -1.05), and a little more.
  room.canvas.Drag(room.At({3.6, 3, -1.05}), room.At({2.45, 3, -0.05}), kShift);
  room.Save("marquee-turned");
  // The mouse ends 0.15 beyond the vertical at a distance of 1, which is about 98.5 degrees. Shift
  // brings that down to 90.
  EXPECT_NEAR(std::abs(room.marquee->GetSelection()->GetAngle()), 90, 1e-9);
  // Turned, the copy's height runs along the source's width. Its lower end is 0.6 below the middle
  // and shows 1.4 + 0.6 / 1.5 = 1.8, the right edge of the window.
  room.ExpectCopy(kBackWall, {2.2, 2.9, -1.6}, {3, 3.1, -0.5}, [](const XYZPoint& p) {
    return RoomPoint{kBackWall, {1.4 + (p.z + 1.05) / 1.5, 3, -1.4 - (p.x - 2.6) / 1.5}};
  });
  room.ExpectReversible(*original);
}

}  // namespace
}  // namespace Calvora

// The brushes in the hands of a user who doesn't finish what he began, changes his mind and runs
// out of memory.
#include <gtest/gtest.h>

#include <functional>

#include "engine/document/SurfaceDeeds.h"
#include "tests/engine/image/FailingMemory.h"
#include "tests/engine/selection/BrushRoom.h"

namespace Calvora {
namespace {

// Goes back to the beginning and then forward by as many steps, so the history ends where it was,
// apart from steps that had already been undone: those stay undone.
int CountSteps(Document& document) {
  MultiUndoer& undoer = document.GetData().GetUndoer();
  int steps = 0;
  for (; undoer.CanUndo(); ++steps) undoer.Undo();
  for (int i = 0; i < steps; ++i) undoer.Redo();
  return steps;
}

void ChooseBrush(BrushRoom& room, ToolID tool) {
  room.data.SetTool(tool);
  // The stamp needs a source before it can paint, and the click with Alt sets it. The tool is
  // chosen first so that the stamp gets the click.
  if (tool == ToolID::kCloneStamp) room.canvas.Click(room.At(OnFloor(0.8, 1)), kAlt);
}

constexpr ToolID kBrushes[] = {ToolID::kCloneStamp, ToolID::kPaintBrush};

TEST(BrushSession, UndoAndRedoAreExact) {
  for (const bool deep : {false, true}) {
    for (const ToolID tool : kBrushes) {
      BrushRoom room(deep);
      // The first stroke goes from the floor up the wall, which takes more than one plane.
      room.SetMultiSurface(true);
      // Neither brush just covers what lies below it with these settings, so the second stroke
      // depends on the first, and a redo has to find the right picture beneath.
      room.clone.SetOpacity(60);
      room.paint.SetHealMode(2);
      ChooseBrush(room, tool);
      // Number i is the picture after i strokes.
      std::vector<std::unique_ptr<ImageVariant>> states;
      states.push_back(room.Copy());
      const std::vector<XYZPoint> strokes[] = {
          {OnFloor(1.5, 2), OnFloor(2, 2.8), OnWall(2.2, 0.7)},
          {OnFloor(2, 2), OnFloor(1.2, 2.5)},  // over the first
      };
      for (const auto& stroke : strokes) {
        room.Stroke(stroke);
        states.push_back(room.Copy());
        EXPECT_GT(room.CountChanges(*states[states.size() - 2]), 1000);
      }
      room.canvas.Move(room.At(OnFloor(2, 2)));  // there is a preview now
      int shown = 2;
      // Lower numbers are reached by undo and higher ones by redo: undo, undo, redo, redo, undo,
      // redo. Neighbours in the list must differ by one, since there is one key press for each.
      for (const int state : {1, 0, 1, 2, 1, 2}) {
        room.canvas.Key('Z', state < shown ? kControl : kControl | kShift);
        shown = state;
        // A preview is drawn into this same picture, so no change also means that none is left in
        // it.
        EXPECT_EQ(room.CountChanges(*states[state]), 0) << state;
        EXPECT_EQ(room.canvas.CountLeftovers(), 0);
      }
    }
  }
}

TEST(BrushSession, PreviewLeavesNoTrace) {
  for (const ToolID tool : kBrushes) {
    BrushRoom room;
    room.SetMultiSurface(true);
    const auto before = room.Copy();
    ChooseBrush(room, tool);
    // Not separate cases: they run in this order, each on the preview that the one before has
    // left, so that it is moved, changed by keys and options, and carried off the planes.
    const std::function<void()> events[] = {
        [&] { room.canvas.Move(room.At(OnFloor(2, 2.9))); },
        [&] { room.canvas.Move(room.At(OnWall(3.8, 0.3))); },  // on three planes
        [&] { room.canvas.Key(kKeyCloseBracket); },
        [&] { room.canvas.Key(kKeyOpenBracket, kShift); },
        [&] { room.SetMultiSurface(false); },
        [&] {
          // A little beside the last place, now with a single plane to paint on.
          room.canvas.Move(room.At(OnWall(3.8, 0.3)) + Point<double>{5, 5});
        },
        [&] {
          room.canvas.Move({2, 2});
        },  // beside the planes, half outside the picture
    };
    for (const auto& event : events) {
      event();
      EXPECT_EQ(room.canvas.CountLeftovers(), 0) << &event - events;
    }
    // The preview stands in the picture itself until another tool is chosen.
    EXPECT_GT(room.CountChanges(*before), 100);
    room.data.SetTool(ToolID::kMarquee);
    EXPECT_EQ(room.CountChanges(*before), 0);
    EXPECT_EQ(room.canvas.CountLeftovers(), 0);
    // Neither the previews nor the click that set the source may have become a step.
    EXPECT_FALSE(room.data.GetUndoer().CanUndo());
  }
}

TEST(BrushSession, InterruptedStrokeEndsAsIfTheButtonHadBeenLetGo) {
  // The interruption comes with the button down and one piece of the stroke painted. What has been
  // painted stays as a step of its own, except when it is undone; what the mouse does afterwards
  // must add nothing.
  const struct {
    const char* what;
    std::function<void(BrushRoom&)> interrupt;
    int steps;  // in the history afterwards
  } cases[] = {
      {"release lost",
       [](BrushRoom& room) {
         // A second press while the first stroke is still open: the first ends there and is kept,
         // and the new dab is the second step.
         room.canvas.Press(room.At(OnFloor(3, 1)));
         room.canvas.Release(room.At(OnFloor(3, 1)));
       },
       2},
      {"tool changed", [](BrushRoom& room) { room.data.SetTool(ToolID::kMarquee); }, 1},
      {"accepted", [](BrushRoom& room) { room.data.FinishPendingWork(); }, 1},
      {"undone", [](BrushRoom& room) { room.canvas.Key('Z', kControl); }, 0},
      {"option changed", [](BrushRoom& room) { room.canvas.Key(kKeyCloseBracket); }, 1},
      {"plane deleted",
       [](BrushRoom& room) {
         // All planes go at once. The stroke and the removal are a step each, and nothing is left
         // to paint on.
         room.data.GetUndoer().AddDeed(std::make_shared<RemoveSurfaceDeed>(
             room.document, std::vector<Surface*>{room.floor, room.backWall, room.sideWall}));
       },
       2},
  };
  for (const ToolID tool : kBrushes) {
    for (const auto& test : cases) {
      SCOPED_TRACE(test.what);
      BrushRoom room;
      const auto before = room.Copy();
      ChooseBrush(room, tool);
      room.canvas.Move(room.At(OnFloor(1.5, 1.5)));
      room.canvas.Press(room.At(OnFloor(1.5, 1.5)));
      room.canvas.Move(room.At(OnFloor(2.5, 1.5)));
      test.interrupt(room);
      // The hand goes on as if nothing had happened: a move, a tick of the timer and the release
      // that belongs to the first press.
      room.canvas.Move(room.At(OnFloor(2.5, 2.5)));
      room.canvas.Tick();
      room.canvas.Release(room.At(OnFloor(2.5, 2.5)));
      // Whatever is still open has to be in the history before the steps are counted.
      room.data.FinishPendingWork();
      EXPECT_EQ(CountSteps(room.document), test.steps);
      // Between the two moves, unless there was nothing left to paint on.
      const Point<double> between = room.At(OnFloor(2, 1.5));
      // The std::string makes this compare letters; two char pointers would be compared as
      // addresses.
      if (test.steps > 0 && test.what != std::string("plane deleted")) {
        EXPECT_GT(room.GetPixel(int(between.x), int(between.y))[3], 0.9);
      }
      while (room.data.GetUndoer().CanUndo()) room.data.GetUndoer().Undo();
      // Undoing all of it brings the picture back, whichever way the stroke ended.
      EXPECT_EQ(room.CountChanges(*before), 0);
      EXPECT_EQ(room.canvas.CountLeftovers(), 0);
    }
  }
}

TEST(BrushSession, StrokeThatRunsOutOfMemoryCanBeTakenBack) {
  for (const ToolID tool : kBrushes) {
    BrushRoom room;
    room.clone.SetHealMode(1);
    room.paint.SetHealMode(2);
    const auto before = room.Copy();
    ChooseBrush(room, tool);
    bool failed = true;
    // Starts with no allocation succeeding and goes on until a whole stroke gets through. Up to 20
    // the count rises by 1, then by 2, from 40 by 3, so that the early points of failure are tried
    // one by one and the later ones in growing steps.
    for (int successes = 0; failed; successes += 1 + successes / 20) {
      // Outside the try block, so the preview is made with enough memory.
      room.canvas.Move(room.At(OnFloor(1.5, 1.5)));
      try {
        // Ends with the try block, also when an exception leaves it, so there is memory again for
        // taking the stroke back.
        const FailingMemory memory(successes);
        room.canvas.Press(room.At(OnFloor(1.5, 1.5)));
        room.canvas.Move(room.At(OnFloor(2, 1.8)));
        room.canvas.Release(room.At(OnFloor(2, 1.8)));
        // Reached when nothing has been thrown, which ends the loop.
        failed = false;
      } catch (const std::bad_alloc&) {
      }
      // The exception may have come before the release, and the button must not stay down for the
      // next round.
      room.canvas.Release({});
      room.data.FinishPendingWork();
      while (room.data.GetUndoer().CanUndo()) room.data.GetUndoer().Undo();
      // The same room serves for the next round, so a picture that isn't restored has to end the
      // test here.
      ASSERT_EQ(room.CountChanges(*before), 0) << successes;
    }
  }
}

TEST(BrushSession, FloatingCopySettlesUnderTheBrush) {
  BrushRoom room;
  MarqueeModeManager& marquee = *room.data.GetMarqueeModeManager();
  const auto before = room.Copy();
  // The footprint of a brush serves as the marquee, so no mouse is needed to draw one.
  ASSERT_TRUE(marquee.InstallSelection(
      room.paint.MakeFootprint(*room.floor, room.At(OnFloor(1, 1)), {0.2, 0.2})));
  marquee.Duplicate(false, false);
  marquee.GetFloatingCopy().EditFloating(FloatingChange::kMove, true, [](SurfaceSelection& copy) {
    copy.SetCenter(copy.GetCenter() + Point<double>{0.3, 0});
  });
  // The copy is still floating here, at its new place. This is what one undo must bring back
  // later.
  const auto floating = room.Copy();

  room.data.SetTool(ToolID::kPaintBrush);
  // Straight across the floor at the depth where the copy lies.
  room.Stroke({OnFloor(0.5, 1), OnFloor(3.5, 1)});
  EXPECT_FALSE(marquee.IsFloating());
  EXPECT_GT(room.CountChanges(*floating), 100);
  // One step takes back both the stroke and the settling: the copy floats again, with the same
  // pixels around and in it.
  room.canvas.Key('Z', kControl);
  EXPECT_TRUE(marquee.IsFloating());
  EXPECT_EQ(room.CountChanges(*floating), 0);
  while (room.data.GetUndoer().CanUndo()) room.data.GetUndoer().Undo();
  EXPECT_EQ(room.CountChanges(*before), 0);
}

// The marquee and the host's selection together: all of the left is selected there, half of the
// middle, and nothing of the right.
TEST(BrushSession, SelectionLimitsBothBrushes) {
  for (const ToolID tool : kBrushes) {
    BrushRoom room;
    MarqueeModeManager& marquee = *room.data.GetMarqueeModeManager();
    const int middle = int(room.At(OnFloor(2, 1.5)).x);
    // With the middle at 500, columns up to 479 get 255, those from 480 to 519 get 128, and the
    // rest get 0.
    const auto getHostLevel = [=](int x) {
      return x < middle - 20 ? 255 : x < middle + 20 ? 128 : 0;
    };
    auto host = std::make_unique<SelectionMatte::Matte>(room.size, true);
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 0; x < room.size.width; ++x)
        host->SetPixel(x, y, {std::uint8_t(getHostLevel(x))});
    }
    // Shared, because the test goes on to scale the matte and read it after the room has got it.
    const auto limits = std::make_shared<SelectionMatte>(std::move(host));
    room.data.SetHostSelection(limits);
    marquee.SetMatteWanted(true);
    const SurfaceSelection window = [&] {
      room.paint.SetDiameter(120);
      const Point<double> center = room.At(OnFloor(2, 1.5));
      return room.paint.MakeFootprint(*room.floor, center,
                                      room.paint.ComputeBrushSize(center, *room.floor));
    }();
    ASSERT_TRUE(marquee.InstallSelection(window));
    // After the marquee is installed, since the matte has to hold both limits by the time the
    // brush paints.
    marquee.RebuildMatte();
    ChooseBrush(room, tool);
    room.Stroke({OnFloor(1, 1.4), OnFloor(3, 1.6)});
    room.Save(tool == ToolID::kPaintBrush ? "brush-selection-paint" : "brush-selection-clone");

    const Quad quad = window.GetSourceQuad(true);
    int whole = 0, half = 0;
    for (int y = 0; y < room.size.height; ++y) {
      for (int x = 0; x < room.size.width; ++x) {
        if (room.GetPixel(x, y)[3] == 0) continue;
        ASSERT_TRUE(IsNearQuad(quad, {double(x), double(y)})) << x << ", " << y;
        // Coverage must not exceed the host's level. On the right that level is 0, so any painted
        // pixel there fails.
        ASSERT_LE(room.GetPixel(x, y)[3] * 255, getHostLevel(x)) << x << ", " << y;
        // Level 0 can't get this far, so what isn't 255 is 128.
        ++(getHostLevel(x) == 255 ? whole : half);
      }
    }
    EXPECT_GT(whole, 500);
    EXPECT_GT(half, 500);

    limits->SetScale(0.5);
    const int y = int(room.At(OnFloor(2, 1.5)).y);
    // At 30 pixels from the middle the columns are 10 away from the step between two levels, far
    // enough for the halved matte to show the pure level.
    for (const int x : {middle - 30, middle, middle + 30}) {
      EXPECT_EQ(limits->GetMatte()->GetPixel(x / 2, y / 2).alpha, getHostLevel(x));
    }
    // This is column 20 of the picture, where the host's level is 255, so the 0 comes from the
    // marquee.
    EXPECT_EQ(limits->GetMatte()->GetPixel(10, y / 2).alpha, 0);  // beside the marquee
  }
}

}  // namespace
}  // namespace Calvora

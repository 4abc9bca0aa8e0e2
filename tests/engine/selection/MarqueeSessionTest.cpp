// Whole edits with the marquee, and what can come between.
#include "tests/engine/image/FailingMemory.h"
#include "tests/engine/selection/MarqueeRoom.h"

namespace Calvora {
namespace {

// The tests play whole sessions in the textured room: draw a marquee, float or fill it, change
// tools, planes or the undo history in between, and look at what is left. Events go in through the
// canvas where a user would cause them, and straight to the marquee's manager otherwise. Pixels
// are compared with the untouched picture or with the room's texture, and the selection with
// places projected into the picture. Many tests end by undoing and redoing everything, so each
// edit must leave a history that leads back to the original exactly.
constexpr XYZPoint kGrab{1.4, 3, -1.4};  // the middle of the window

struct MarqueeSession : testing::Test {
  void SelectWindow() { room.Select({1, 3, -1.7}, {1.8, 3, -1.1}); }
  // The copy lies 1 to the right and 0.2 down from the window, so it covers x from 2 to 2.8 and z
  // from -1.5 to -0.9. Many places used below follow from this.
  void FloatWindow() {
    SelectWindow();
    room.canvas.Drag(room.At(kGrab), room.At({2.4, 3, -1.2}), kAlt);
  }
  // There must be a selection, for it is dereferenced unchecked. After a deselection ask the
  // manager itself.
  const SurfaceSelection& Selection() const { return *room.marquee->GetSelection(); }
  // In the picture.
  Point<double> GetMiddle() const {
    Point<double> middle;
    // A floating copy has a place of its own, apart from the area it came from. A plain marquee
    // has only that area, so its middle goes through the matrix of the source plane.
    if (Selection().IsFloating()) {
      TransformPoint(Selection().GetCenter(), middle, Selection().GetDestinationMatrix());
    } else {
      TransformPoint(Selection().GetSourceCentre(), middle, Selection().GetSourceSurfaceToImage());
    }
    return middle;
  }
  // This really walks the whole history back and forth and ends in the state it began in. It fails
  // once the history no longer reaches back to the original picture.
  int CountSteps() { return room.ExpectReversible(*original); }
  void Key(int key, KeyEvent::Kind kind, int modifiers = 0) {
    room.canvas.Key(key, modifiers, kind);
  }
  void Tap(int key, int modifiers = 0) {
    Key(key, KeyEvent::kPressed, modifiers);
    Key(key, KeyEvent::kReleased, modifiers);
  }

  MarqueeRoom room;
  // It must stay below the room, since members are initialised in the order of their declaration
  // and this one copies the room's picture.
  std::unique_ptr<ImageVariant> original = room.Copy();
};

// However a drag ends, the result is that of its last move, and nothing stays behind.
TEST_F(MarqueeSession, InterruptedDragEndsAsIfLetGo) {
  using Interrupt = std::function<void(MarqueeRoom&)>;
  // The release comes at another place than the last move, which was to 2.4. The result must still
  // be the one for 2.4.
  const Interrupt release = [](MarqueeRoom& r) { r.canvas.Release(r.At({2.9, 3, -1.3})); };
  std::unique_ptr<ImageVariant> expected;
  for (const Interrupt& interrupt :
       std::initializer_list<Interrupt>{release,
                                        [](MarqueeRoom& r) {
                                          r.canvas.Press({20, 20});
                                        },  // the release was lost
                                        [](MarqueeRoom& r) { r.data.SetTool(ToolID::kPaintBrush); },
                                        [](MarqueeRoom& r) { r.data.FinishPendingWork(); },
                                        [](MarqueeRoom& r) {  // a double click
                                          r.canvas.GetView().DispatchMouse(0, r.At({2, 1.5, 0}));
                                        },
                                        [](MarqueeRoom& r) { r.marquee->Deselect(true); }}) {
    for (const double zoom : {0.5, 1.0}) {
      MarqueeRoom interrupted;
      interrupted.canvas.GetView().SetZoom({zoom, zoom}, {500, 400});
      interrupted.Select({1, 3, -1.7}, {1.8, 3, -1.1});
      interrupted.canvas.Press(interrupted.At(kGrab), kAlt);
      interrupted.canvas.Move(interrupted.At({2.2, 3, -1.2}), kAlt);
      interrupted.canvas.Move(interrupted.At({2.4, 3, -1.2}), kAlt);
      // In a reduced view a drag works on a smaller picture. The selection is made before, so the
      // proxy belongs to the open drag, and every way of ending it has to bring back the full
      // size.
      EXPECT_EQ(interrupted.data.GetSourceImage()->HasProxy(), zoom < 1);
      interrupt(interrupted);
      EXPECT_FALSE(interrupted.data.GetSourceImage()->HasProxy());
      // The plain release in the reduced view comes first and sets the standard. All other
      // endings, and both zooms, must match it pixel by pixel.
      if (!expected) expected = interrupted.Copy();
      EXPECT_EQ(interrupted.CountChanges(*expected), 0);
      EXPECT_EQ(interrupted.canvas.CountLeftovers(), 0);
      // The mouse may still report a move and a release after the drag has been ended from
      // elsewhere. They must neither go on with it nor begin anything.
      interrupted.canvas.Move({300, 300});  // a tracker that doesn't know yet
      interrupted.canvas.Release({300, 300});
      EXPECT_EQ(interrupted.CountChanges(*expected), 0);
      interrupted.ExpectReversible(*original);
    }
  }
}

TEST_F(MarqueeSession, ArrowKeysMoveByPixels) {
  for (const bool floats : {false, true}) {
    floats ? FloatWindow() : SelectWindow();
    // The steps so far are counted first, because those of the first round are still there in the
    // second.
    const int steps = CountSteps();
    const Point<double> start = GetMiddle();
    Tap(kKeyRight);
    ExpectNear(GetMiddle(), start + Point<double>{1, 0});
    Tap(kKeyUp, kShift);
    ExpectNear(GetMiddle(), start + Point<double>{1, -10});
    // The press moves by 10 with Shift, which makes up for the 10 upwards before. The release must
    // end the gesture although its modifiers differ, and must not move anything.
    Key(kKeyDown, KeyEvent::kPressed, kShift);
    Key(kKeyDown, KeyEvent::kReleased);  // Shift came up first
    ExpectNear(GetMiddle(), start + Point<double>{1, 0});

    // Held, and another one meanwhile.
    Key(kKeyRight, KeyEvent::kPressed);
    // One press and three repeats to the right make 4, and one press and one repeat down make 2.
    // With the 1 from before that gives (5, 2).
    for (int i = 0; i < 3; ++i) Key(kKeyRight, KeyEvent::kRepeated);
    Key(kKeyDown, KeyEvent::kPressed);
    Key(kKeyDown, KeyEvent::kRepeated);
    Key(kKeyRight, KeyEvent::kReleased);
    // The first key is up but the other is still held, so the gesture stays open until the last
    // one is released.
    EXPECT_TRUE(room.marquee->HasOpenGesture());
    Key(kKeyDown, KeyEvent::kReleased);
    EXPECT_FALSE(room.marquee->HasOpenGesture());
    ExpectNear(GetMiddle(), start + Point<double>{5, 2});
    // The plain marquee gets one step for all its moves. Those of the floating copy join the drag
    // that floated it, so no step is added.
    EXPECT_EQ(CountSteps(), steps + (floats ? 0 : 1));  // moves that follow each other are one
    // With Ctrl the arrow isn't the marquee's key, and the canvas must report it as unhandled.
    EXPECT_FALSE(room.canvas.Key(kKeyRight, kControl));
  }
  // Released with Ctrl, which makes another command of a press.
  Key(kKeyLeft, KeyEvent::kPressed);
  Key(kKeyLeft, KeyEvent::kRepeated);
  Key(kKeyLeft, KeyEvent::kReleased, kControl);
  EXPECT_FALSE(room.marquee->HasOpenGesture());
  // A release that never comes.
  Key(kKeyLeft, KeyEvent::kPressed);
  Key(kKeyLeft, KeyEvent::kRepeated);
  // Changing the tool has to close the gesture that still waits for its release.
  room.data.SetTool(ToolID::kCloneStamp);
  EXPECT_FALSE(room.marquee->HasOpenGesture());
  CountSteps();
}

// Where the selection can't go, its last stamp and its undo step stay.
TEST_F(MarqueeSession, RefusedMoveLeavesTheCopyInPlace) {
  FloatWindow();
  for (const bool isFirst : {true, false}) {
    const int steps = CountSteps();
    const auto before = room.Copy();
    const Point<double> middle = GetMiddle();
    // The key is tapped in the first round and held in the second, so that a refused repeat is
    // tried as well as a refused press.
    for (const KeyEvent::Kind kind : {KeyEvent::kReleased, KeyEvent::kRepeated}) {
      using Phase = MarqueeModeManager::KeyPhase;
      // A million pixels upwards is far beyond where the plane can be seen, so the move is
      // refused.
      room.marquee->Nudge({0, -1e6}, Phase::kPress, 0.5);
      if (kind == KeyEvent::kRepeated) room.marquee->Nudge({0, -1e6}, Phase::kRepeat, 0.5);
      room.marquee->Nudge({0, -1e6}, Phase::kRelease, 0.5);
      EXPECT_EQ(room.CountChanges(*before), 0) << isFirst;
      ExpectNear(GetMiddle(), middle);
    }
    // In the first round the presses join the move that floated the copy. In the second the change
    // of opacity lies between, so they make one step of their own, even though nothing moved.
    EXPECT_EQ(CountSteps(), steps + (isFirst ? 0 : 1));  // the held key's
    if (isFirst) room.floating->SetOpacity(60, true);    // the next move is of another kind
  }
}

// The stamp is found behind steps that have nothing to do with it, and other units of the planes
// move nothing.
TEST_F(MarqueeSession, GridChangesInBetweenLeaveOneCopy) {
  const auto changeGrid = [&](double size) {
    const Quad outline = Selection().GetDestinationQuad(true);
    // The grid size is changed for the selected planes, so the back wall that carries the copy has
    // to be selected first.
    room.planes.SetSelection({room.backWall});
    room.planes.ChangeGridSize(size, true, true);
    // The selection is kept in units of its plane. When these change it must be converted, or its
    // outline in the picture would jump.
    for (int i = 0; i < 4; ++i) ExpectNear(Selection().GetDestinationQuad(true)[i], outline[i]);
  };
  FloatWindow();
  changeGrid(70);
  room.canvas.Drag(room.At({2.4, 3, -1.2}), room.At({2.4, 3, -0.6}));
  // The checked area ends at -0.95, just above the copy's new place, which begins at -0.9. What
  // was under the old stamp must be back, although the step that made it lies behind a change of
  // the grid.
  room.ExpectCopy(kBackWall, {2, 2.9, -1.5}, {2.8, 3.1, -0.95}, [](const XYZPoint& p) {
    return RoomPoint{kBackWall, p};
  });
  changeGrid(20);
  // A refused move must find the last stamp too, here behind another change of the grid.
  room.marquee->Nudge({0, -1e6}, MarqueeModeManager::KeyPhase::kPress, 1);  // refused
  room.marquee->Nudge({0, -1e6}, MarqueeModeManager::KeyPhase::kRelease, 1);
  changeGrid(50);
  // A plane that is turned drops the selection, and undo brings it back.
  room.planes.SetSelection({room.sideWall});
  room.planes.ChangePlaneAngle(80, true, true);
  EXPECT_FALSE(room.marquee->GetSelection());
  room.data.GetUndoer().Undo();
  EXPECT_TRUE(room.marquee->IsFloating());
  room.canvas.Key(kKeyDelete);
  // The whole picture is compared: a stamp that had been lost track of on the way would still
  // show.
  EXPECT_EQ(room.CountChanges(*original), 0);
  EXPECT_FALSE(room.marquee->GetSelection());
  CountSteps();
}

// What shows the copy is known also when the undo history has forgotten it.
TEST_F(MarqueeSession, CopyOutlivesItsUndoSteps) {
  // Each round makes a flip and a nudge, 24 edits in all, which is enough to push the floating of
  // the copy out of the history.
  constexpr int kEdits = 12;
  const std::function<void()> goOn[] = {
      [] {},
      [&] {
        room.canvas.Drag(room.At({2.4, 3, -1.2}), room.At({2.4, 3, -0.6}));
      },
      [&] { Tap(kKeyRight); },
      [&] { room.floating->SetOpacity(50, true); },
      [&] {
        // More redos than there are steps, so those at the end find nothing to do and must leave
        // the state alone.
        for (int i = 0; i < 30; ++i) room.data.GetUndoer().Redo();
      },
  };
  for (const auto& edit : goOn) {
    SCOPED_TRACE(&edit - goOn);
    FloatWindow();
    for (int i = 0; i < kEdits; ++i) {
      // The flip stands between the nudges, because moves that follow each other would join into
      // one step and the history would never fill up.
      room.floating->SetFlip(!room.floating->GetFlip());
      Tap(i % 2 ? kKeyUp : kKeyDown);
    }
    while (room.data.GetUndoer().CanUndo()) room.data.GetUndoer().Undo();
    // All that can be undone is undone, and still the copy floats: the step that made it is gone.
    // Deleting it must nevertheless restore the pixels underneath.
    ASSERT_TRUE(room.marquee->IsFloating());
    edit();
    room.canvas.Key(kKeyDelete);
    EXPECT_FALSE(room.marquee->GetSelection());
    EXPECT_EQ(room.CountChanges(*original), 0);
    EXPECT_EQ(room.canvas.CountLeftovers(), 0);
  }
}

// Wherever memory runs out, the picture and the selection are those of before or of after.
TEST_F(MarqueeSession, FailuresLeaveNothingHalfDone) {
  constexpr std::size_t kPixels = 100000;  // bytes; only pictures are that large
  using Edit = std::function<void(MarqueeRoom&)>;
  // The order matters. Each edit starts from what the one before has left, and the fourth one, the
  // drag, gets special treatment by its index below.
  const std::vector<Edit> edits{[](MarqueeRoom& r) { r.marquee->Duplicate(false, false); },
                                [](MarqueeRoom& r) { r.marquee->Copy(); },
                                [](MarqueeRoom& r) { r.marquee->Paste(); },
                                [](MarqueeRoom& r) {
                                  r.canvas.Drag(r.At(kGrab), r.At({2.4, 3, -1}), kAlt);
                                },
                                [](MarqueeRoom& r) { r.floating->SetHeal(2); },
                                [](MarqueeRoom& r) { r.floating->SetHeal(1); },
                                [](MarqueeRoom& r) { r.floating->RepeatTransform(); },
                                [](MarqueeRoom& r) { r.floating->DeleteFloating(); }};
  room.canvas.GetView().SetZoom({0.5, 0.5}, {500, 400});
  SelectWindow();
  for (std::size_t i = 0; i < edits.size(); ++i) {
    // The pasted copy still floats over the window, and a drag that begins on it would move it. A
    // marquee drawn elsewhere replaces it first, and then the window can be selected anew.
    if (i == 3) room.canvas.Drag(room.At({0.3, 3, -0.2}), room.At({0.9, 3, -0.5}));
    if (i == 3) SelectWindow();
    const auto before = room.Copy();
    const SelectionKind kind = room.marquee->GetSelectionKind();
    const auto clipboard = room.data.pseudoClipboard;
    // Each round lets one more large allocation succeed, so the failure moves through the edit
    // from its first picture to its last. The loop ends when the edit gets through.
    for (int successes = 0;; ++successes) {
      bool failed = false;
      try {
        // It lives only inside the try block. The checks after it copy and compare pictures and
        // need memory that works.
        const FailingMemory memory(successes, kPixels);
        edits[i](room);
      } catch (const std::bad_alloc&) {
        failed = true;
      }
      if (!failed) break;
      // A failed drag has pressed the button but never came to its release, so this is made up for
      // here. For the other edits it finds nothing to end.
      room.canvas.Release({});
      EXPECT_FALSE(room.marquee->HasOpenGesture());
      EXPECT_FALSE(room.data.GetSourceImage()->HasProxy());
      // The pointers are compared: a failed copy must leave the very clipboard that was there
      // before.
      EXPECT_EQ(room.data.pseudoClipboard, clipboard);
      if (i == 3) {  // the copy may float already: that is a step of its own
        while (room.marquee->IsFloating()) room.data.GetUndoer().Undo();
      }
      // The next round repeats the same edit, so it depends on this state as much as the user
      // does.
      EXPECT_EQ(room.marquee->GetSelectionKind(), kind) << i << " " << successes;
      ASSERT_EQ(room.CountChanges(*before), 0) << i << " " << successes;
    }
    room.ExpectReversible(*original);
  }
}

TEST_F(MarqueeSession, PasteFindsItsPlaneAgain) {
  SelectWindow();
  const Point<double> middle = GetMiddle();
  EXPECT_TRUE(room.canvas.Key('C', kControl));
  room.data.SetTool(ToolID::kEditPlane);
  // The plane's units change between copying and pasting, so the copied area can't be used with
  // its old numbers.
  room.planes.SetGroupGridSize(50, room.backWall->GetRelations().get());
  EXPECT_TRUE(room.canvas.Key('V', kControl));
  EXPECT_EQ(room.data.GetTool(), ToolID::kMarquee);
  // The copy has to lie on one of the room's own planes and not on one that the clipboard keeps
  // for itself.
  EXPECT_EQ(std::ranges::count(room.planes.GetSurfaces(), Selection().GetDestinationSurface()), 1);
  ExpectNear(GetMiddle(), middle, 0.01);
  EXPECT_LT(room.CountChanges(*original), 100 * 100);  // alphas, for the pixels are the same
  room.ExpectCopy(kBackWall, {1, 2.9, -1.7}, {1.8, 3.1, -1.1}, [](const XYZPoint& p) {
    return RoomPoint{kBackWall, p};
  });

  // Gone, the planes still serve the copied area; and it goes onto others.
  room.marquee->Deselect(true);
  // With no plane left to find again, the paste must fall back on what the clipboard holds, and
  // still land in the same place.
  room.planes.RemoveAllSurfaces();
  room.marquee->Paste();
  ASSERT_TRUE(room.marquee->IsFloating());
  ExpectNear(GetMiddle(), middle, 0.01);
  // This floor belongs to no plane of the clipboard. The drag has to carry the copy from its own
  // plane onto it, with its middle under the mouse.
  Surface* floor =
      room.Add(room.scene.MakeBox({0, 0, 0}, {4, 0, 0}, kVanishPoint0, {0, 3, 0}, kVanishPoint1));
  room.canvas.Drag(room.At(kGrab), room.At({2, 1.5, 0}));
  room.Save("marquee-pasted-on-other-plane");
  EXPECT_EQ(Selection().GetDestinationSurface(), floor);
  ExpectNear(GetMiddle(), room.At({2, 1.5, 0}), 1);
  room.data.GetUndoer().Undo();
  room.data.GetUndoer().Undo();
}

TEST_F(MarqueeSession, CopiedAreaOutlivesTheRun) {
  SelectWindow();
  room.marquee->Copy();
  std::ostringstream kept;
  room.document.WritePseudoClipboard(kept);

  // A second room stands for the next run. Its planes are removed, so the area can only come with
  // a plane from the record.
  MarqueeRoom next;
  next.planes.RemoveAllSurfaces();
  std::istringstream record(kept.str());
  std::uint32_t stamp = 0;
  bool hasArea = false;
  // The record begins with these two values, and they have to be taken off the stream before the
  // clipboard reads the rest.
  record >> stamp >> hasArea;
  ASSERT_TRUE(next.document.ReadPseudoClipboard(record));
  next.marquee->Paste();
  next.canvas.Drag(next.At(kGrab), next.At({2.4, 3, -1.2}));
  // The copied area comes from the first room, but both rooms have the same texture. So the drag
  // by (1, 0.2) can be checked as usual.
  next.ExpectCopy(kBackWall, {2.05, 2.9, -1.45}, {2.75, 3.1, -0.95}, [](const XYZPoint& p) {
    return RoomPoint{kBackWall, {p.x - 1, 3, p.z - 0.2}};
  });

  // Only the copied area has its plane. The place where it lay stays selected without it.
  next.marquee->SettleFloating();
  ASSERT_TRUE(next.marquee->HasPlainSelection());
  next.marquee->SaveSelection();
  // The selection is kept in further places, and then the clipboard and the history are dropped.
  // The outline must still be found at (2, -1.5), so the selection can't depend on either of them
  // to keep its plane alive.
  next.floating->SetPreviousSelection(next.marquee->CopySelection());
  next.data.pseudoClipboard.reset();
  next.data.GetUndoer().Clear();
  ExpectNear(next.marquee->GetSelection()->GetSourceQuad(true)[0], next.At({2, 3, -1.5}), 0.01);
}

// A picture that the host had on its clipboard hangs upright on each wall.
TEST_F(MarqueeSession, HostsPictureGoesOntoTheWalls) {
  constexpr IntSize kPoster{200, 120};
  auto poster = std::make_unique<TiledImage<ImagePixel>>(kPoster, true);
  for (int y = 0; y < kPoster.height; ++y) {
    for (int x = 0; x < kPoster.width; ++x) {
      // A round hole of radius 20 in the middle, by which the test sees whether transparency
      // survives.
      const std::uint8_t hole = std::hypot(x - 100, y - 60) < 20 ? 0 : 255;
      // The colour tells the place: red is x and half of green is y. With 120 rows green goes up
      // to 238, so it fits the byte.
      poster->SetPixel(x, y, {0, std::uint8_t(y * 2), std::uint8_t(x), hole});
    }
  }
  const auto network =
      std::make_shared<SurfaceRelations>(nullptr, nullptr, 30, 30, true, &room.scene.centre);
  // A plane that faces the viewer, with the poster's pixels as its corners, for a picture from
  // outside has no perspective.
  const Surface flat(MakeSurfaceBoxFromCorners({0, 0}, {200, 0}, {200, 120}, {0, 120}), network,
                     nullptr, true);
  const auto image =
      std::make_shared<SourceImage>(std::make_unique<ImageVariant>(std::move(poster)), u"clip");
  image->SetKeepAlpha(true);
  room.data.pseudoClipboard =
      std::make_shared<PseudoClipboard>(image, flat, flat.GetExtent(), IntRect::Of(kPoster));
  room.marquee->Paste();
  EXPECT_FALSE(room.floating->CanEditFloatOptions());

  // The poster is pasted at its own pixel coordinates, so its middle can first be grabbed at (100,
  // 60), half its size.
  Point<double> from{100, 60};
  for (const XYZPoint& place : {XYZPoint{1.5, 3, -1}, {4, 1.5, -1}, {2, 1.5, 0}}) {
    const Point<double> to = room.At(place);
    room.canvas.Drag(from, to);
    from = to;
    ExpectNear(GetMiddle(), to, 1);
    if (place.z == 0) break;  // on the floor nothing is upright
    const auto getColor = [&](int x, int y) {
      const auto pixel = room.GetPixel(int(to.x) + x, int(to.y) + y);
      return std::pair{pixel[2] * 255, pixel[1] * 255 / 2};  // the place in the picture
    };
    // 50 pixels left of the middle shows a low x and 50 right of it a high one, and so with y
    // above and below. A poster that was mirrored, turned or upside down would fail one of the
    // four.
    EXPECT_LT(getColor(-50, 0).first, 60);
    EXPECT_GT(getColor(50, 0).first, 140);
    EXPECT_LT(getColor(0, -35).second, 35);
    EXPECT_GT(getColor(0, 35).second, 85);
    // The hole is still open in the picture: the alpha of the poster replaces what was there.
    EXPECT_EQ(room.GetPixel(int(to.x), int(to.y))[3], 0);
  }
  room.Save("marquee-hosts-picture");
  CountSteps();
}

TEST_F(MarqueeSession, RepeatsTheLastTransform) {
  SelectWindow();
  EXPECT_TRUE(room.canvas.Key('T', kControl | kAlt));
  // The drag moves by 0.4 along the wall, and this is the transform that gets repeated: 1.8, then
  // 2.2, 2.6 and 3.
  room.canvas.Drag(room.At(kGrab), room.At({1.8, 3, -1.4}));
  const auto next = [&] {
    EXPECT_TRUE(room.canvas.Key('T', kControl | kShift));
    return GetMiddle();
  };
  ExpectNear(next(), room.At({2.2, 3, -1.4}), 1e-3);
  ExpectNear(next(), room.At({2.6, 3, -1.4}), 1e-3);
  // Undo and redo must leave the remembered transform as it was, so the next repeat goes on from
  // 2.6 by the same 0.4.
  room.data.GetUndoer().Undo();
  room.data.GetUndoer().Redo();
  ExpectNear(next(), room.At({3, 3, -1.4}), 1e-3);
  room.Save("marquee-repeated");
  CountSteps();
}

// The source moves under a copy that stays.
TEST_F(MarqueeSession, FillsFromTheSource) {
  SelectWindow();
  // With Ctrl the window stays and the place it is filled from moves with the mouse, from 1.4 to
  // 2.53 and from -1.4 to -1.18.
  room.canvas.Drag(room.At(kGrab), room.At({2.53, 3, -1.18}), kControl);
  // The window itself is checked, less a margin of 0.05. The signs are the reverse of those for a
  // dragged copy, since here the origin lies in the direction of the drag.
  const auto expectFilled = [&](double along, double down) {
    room.ExpectCopy(kBackWall, {1.05, 2.9, -1.65}, {1.75, 3.1, -1.15}, [=](const XYZPoint& p) {
      return RoomPoint{kBackWall, {p.x + along, 3, p.z + down}};
    });
  };
  expectFilled(1.13, 0.22);
  // Likewise from where the floating copy lies.
  room.marquee->SetMoveMode(MoveMode::kSource);
  room.canvas.Drag(room.At(kGrab), room.At({2.4, 3, -0.7}));
  room.Save("marquee-filled");
  expectFilled(1, 0.7);
  CountSteps();
}

// Wherever it is dragged, the mouse stays in the same place of it: on planes one fold away and two,
// and on those of another network.
TEST_F(MarqueeSession, StaysUnderTheMouseOnOtherPlanes) {
  room.planes.RemoveSurface(room.sideWall, true);
  const SurfaceBox& floor = room.floor->GetBox();
  // Hung from the floor, the side wall can be reached from the back wall only over two folds.
  room.sideWall = room.Add(room.scene.MakeTornOffBox(floor, {4, 0, -2}, {0, 3, 0}, kVanishPoint1,
                                                     {0, 0, 2}, kVanishPoint2),
                           room.floor);
  Surface* other = room.Add(
      room.scene.MakeBox({-1.1, 1, 0}, {0.9, 0, 0}, kVanishPoint0, {0, 1.2, 0}, kVanishPoint1));
  // Off the middle by 0.3 of a width of 0.8 and 0.1 of a height of 0.6. The two parts differ,
  // about 0.38 and 0.17, so a mix-up of the sides would show.
  const XYZPoint grab{1.7, 3, -1.5};
  const struct {
    const Surface* plane;
    XYZPoint mouse;
  } stops[] = {{room.floor, {2, 1.5, 0}}, {room.sideWall, {4, 2, -1.2}}, {other, {-0.5, 1.6, 0}}};
  for (const auto& [plane, mouse] : stops) {
    SCOPED_TRACE(mouse.x);
    SelectWindow();
    // How far from its middle the mouse is, as a part of the width and of the height.
    const auto getPlace = [&] {
      Point<double> at;
      TransformPoint(room.canvas.GetMouseImagePoint(), at,
                     Selection().GetSourceSurface()->GetImageToSurfaceMatrix(nullptr));
      const Point<double> way = at - Selection().GetSourceCentre();
      const Point<double> size = Selection().GetSourceSize();
      // Sizes differ from plane to plane, so only parts of them can be compared. The signs are
      // dropped because the axes of another plane may run the other way.
      const Point<double> place{std::abs(way.x / size.x), std::abs(way.y / size.y)};
      // Laid onto another plane, the width may run along that plane's height. The parts are then
      // exchanged so that they mean the same sides as before.
      return Selection().HasSwappedSides() ? Point<double>{place.y, place.x} : place;
    };
    room.canvas.Press(room.At(grab));
    const Point<double> before = getPlace();
    room.canvas.Move(room.At(mouse));
    EXPECT_EQ(Selection().GetSourceSurface(), plane);
    ExpectNear(getPlace(), before);
    room.canvas.Release(room.At(mouse));

    // Filled from there, the grabbed place shows what the mouse points at.
    SelectWindow();
    room.canvas.Drag(room.At(grab), room.At(mouse), kControl);
    const Point<double> from = room.At(mouse), to = room.At(grab);
    const auto wanted = original->Get8()->GetPixel(int(from.x), int(from.y));
    const auto is = room.GetPixel(int(to.x), int(to.y));
    // The wanted colour is read from the untouched picture, since the fill may have changed the
    // present one. The small tolerance covers the rounding to whole pixels on both sides.
    EXPECT_NEAR(is[0], wanted.blue / 255.0, 0.02);
    EXPECT_NEAR(is[1], wanted.green / 255.0, 0.02);
    EXPECT_NEAR(is[2], wanted.red / 255.0, 0.02);
    while (room.data.GetUndoer().CanUndo()) room.data.GetUndoer().Undo();
  }
}

TEST_F(MarqueeSession, DrawsMarquees) {
  room.data.SetShowEdges(false);
  room.canvas.Press(room.At({3.2, 3, -1.7}));
  room.canvas.Move(room.At({3.6, 3, -1.6}), kShift);
  // Drawing needs the edges to be seen, so they are shown during the drag and hidden again after
  // it, as the user had set them.
  EXPECT_TRUE(room.data.GetShowEdges());
  const Point<double> size = Selection().GetSourceSize();
  // The mouse went 0.4 along and 0.1 down. Shift makes a square of that, measured on the plane and
  // not in the picture.
  EXPECT_NEAR(size.x, size.y, 1e-9);
  EXPECT_EQ(room.help.shown, kHelpSelectionSize);

  // Over the corner, onto the other wall.
  room.canvas.Move(room.At({4, 2.4, -1.2}));
  // Operations on several surfaces are off here, so the area isn't spread over the corner but goes
  // over to the other wall as a whole.
  EXPECT_EQ(Selection().GetSourceSurface(), room.sideWall);
  EXPECT_TRUE(room.sideWall->IsSelected());
  room.canvas.Release(room.At({4, 2.4, -1.2}));
  EXPECT_FALSE(room.data.GetShowEdges());

  SelectWindow();
  room.canvas.Move(room.At(kGrab));
  EXPECT_EQ(room.help.shown, kHelpMoveSelection);
  room.canvas.Move(room.At({3.6, 3, -1.6}));
  EXPECT_EQ(room.help.shown, kNoHelp);  // the tool's own text
  // Two marquees have been drawn, but the second joins the first in the history, so there is one
  // step.
  EXPECT_EQ(CountSteps(), 1);
  EXPECT_TRUE(room.canvas.GetView().DispatchMouse(0, room.At({2, 1.5, 0})));  // double click
  EXPECT_EQ(Selection().GetSourceSurface(), room.floor);
  // The double click selects the whole plane under the mouse, so the last corner of the selection
  // is that of the floor.
  ExpectNear(Selection().GetSourceQuad(true)[3], room.floor->GetBox().GetQuad()[3]);
  room.canvas.Click(room.At({2, 3, -0.5}));  // replaced by nothing
  EXPECT_FALSE(room.marquee->GetSelection());
  room.data.GetUndoer().Undo();
  EXPECT_EQ(Selection().GetSourceSurface(), room.floor);
  // A click beside all planes drops the selection just as one on a plane does.
  room.canvas.Click({20, 20});
  EXPECT_FALSE(room.marquee->GetSelection());
  EXPECT_EQ(room.cursors.shown, CursorID::kArrow);
  EXPECT_EQ(room.canvas.CountLeftovers(), 0);
}

// While it is dragged in a reduced view as well as afterwards.
TEST_F(MarqueeSession, HostsSelectionLimitsTheCopy) {
  const int edge = int(room.At({2.4, 3, -1.2}).x);  // through the middle of the copy
  auto host = std::make_unique<SelectionMatte::Matte>(room.size, true);
  for (int y = 0; y < room.size.height; ++y) {
    for (int x = 0; x < room.size.width; ++x) {
      // Full to the left of the edge and nothing to the right of it, so half of the copy may show.
      host->SetPixel(x, y, {std::uint8_t(x < edge ? 255 : 0)});
    }
  }
  room.data.SetHostSelection(std::make_shared<SelectionMatte>(std::move(host)));
  room.canvas.GetView().SetZoom({0.5, 0.5}, {500, 400});
  const auto expectLimited = [&](int reduction) {
    const TiledImage<ImagePixel>& now = *room.GetImage().Get8();
    int changes[2] = {};
    for (int y = 0; y < room.size.height; y += reduction) {
      for (int x = 0; x < room.size.width; x += reduction) {
        // While the drag is open the picture is the reduced one, so its pixel (x / 2, y / 2) is
        // held against pixel (x, y) of the original.
        const ImagePixel is = now.GetPixel(x / reduction, y / reduction);
        const ImagePixel was = original->Get8()->GetPixel(x, y);
        // The comparison gives the index: 0 left of the edge, 1 right of it. Alpha is left out,
        // for only the colours matter here.
        changes[x >= edge] += is.blue != was.blue || is.green != was.green || is.red != was.red;
      }
    }
    // A quarter of the pixels is left at a reduction of 2, so the limit falls from 2000 to 500.
    EXPECT_GT(changes[0], 2000 / (reduction * reduction));
    EXPECT_EQ(changes[1], 0);
  };
  SelectWindow();
  room.canvas.Press(room.At(kGrab), kAlt);
  room.canvas.Move(room.At({2.2, 3, -1.2}), kAlt);
  room.canvas.Move(room.At({2.4, 3, -1.2}), kAlt);
  ASSERT_TRUE(room.data.GetSourceImage()->HasProxy());
  expectLimited(2);
  room.canvas.Release(room.At({2.4, 3, -1.2}), kAlt);
  expectLimited(1);
}

// Outside its own tools the marquee limits the brushes, in the perspective of each plane.
TEST_F(MarqueeSession, MakesASoftMatte) {
  // It starts without a matte of its own, so whatever it holds later has been put there by the
  // marquee.
  const auto limits = std::make_shared<SelectionMatte>(nullptr);
  room.data.SetHostSelection(limits);
  room.data.SetMultiSurfaceOperations(true);
  room.floating->SetFeather(6, false);
  room.canvas.Drag(room.At({3.2, 3, -1.7}), room.At({4, 2.4, -1}));
  // While the marquee's own tool is active no matte is made. It appears with the change to the
  // brush.
  EXPECT_EQ(limits->GetMatte(), nullptr);
  room.data.SetTool(ToolID::kPaintBrush);
  ASSERT_NE(limits->GetMatte(), nullptr);
  const auto getLevel = [&](const XYZPoint& place) {
    const Point<double> at = room.At(place);
    return int{limits->GetMatte()->GetPixel(int(at.x), int(at.y)).alpha};
  };
  EXPECT_GE(getLevel({3.7, 3, -1.35}), 250);
  EXPECT_GE(getLevel({4, 2.8, -1.35}), 250);
  // This is 0.06 inside the upper edge at -1.7, within the feathered rim. The level depends on the
  // perspective there, so only a wide range between none and full is asked for.
  EXPECT_NEAR(getLevel({3.7, 3, -1.64}), 128, 100);
  EXPECT_EQ(getLevel({3.7, 3, -1.75}), 0);
  // The area ends at y = 2.4 on the side wall, so the matte must have gone round the corner and
  // stopped there.
  EXPECT_EQ(getLevel({4, 2.3, -1.35}), 0);

  room.marquee->Deselect(true);
  // The same object is emptied and filled again by undo, so whoever holds it sees the change.
  EXPECT_EQ(limits->GetMatte(), nullptr);
  room.data.GetUndoer().Undo();
  EXPECT_GE(getLevel({3.7, 3, -1.35}), 250);
}

}  // namespace
}  // namespace Calvora

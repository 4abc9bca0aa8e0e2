/*
 * Plays a user's keys and mouse on the editor's canvas and checks tools, cursors, drags,
 * repainting and zoom. A test sends input through the session, which returns once the program has
 * dealt with it, so the outcome can be checked on the next line. Room positions become canvas
 * positions at the zoom and scroll of that moment, so they have to be worked out again once either
 * changes. Whole states are compared through a text of planes, view, selection and picture, or
 * through pictures of the window.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "EditorSession.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/selection/MarqueeModeManager.h"
#include "engine/selection/PaintBrushModeManager.h"
#include "framework/draw/CCursor.h"
#include "platform/Dialogs.h"

namespace Project {
namespace {

using Calvora::Point;
using Calvora::Surface;
using Calvora::ToolID;
using Vantor::CPoint;
using Vantor::CSystemCursor;

class CanvasTest : public testing::Test {
 protected:
  // Where a point of the room's floor is on the canvas.
  CPoint See(double x, double y, double z = 0) const {
    Point<double> p = host.scene.Project({x, y, z});
    // The origin is in the picture's pixels, so it is taken off before the zoom. With origin (100,
    // 50) and zoom 1.5, the picture's point (400, 300) is at (450, 375) on the canvas.
    p = p - session.GetCanvas().GetVisibleOrigin();
    const double zoom = session.GetCanvas().GetZoom();
    return {int(std::lround(p.x * zoom)), int(std::lround(p.y * zoom))};
  }
  void MakeFloor() {
    session.Key('C');
    // The corners go round the outline; taken row by row, the sides would cross. The middle is (2,
    // 1.5), where later clicks select the plane.
    for (const auto& [x, y] : {std::pair{0.5, 0.5}, {3.5, 0.5}, {3.5, 2.5}, {0.5, 2.5}}) {
      session.Click(See(x, y));
    }
  }
  Calvora::DocumentData& GetData() { return host.document.GetData(); }
  std::size_t CountPlanes() { return GetData().GetSurfacesModeManager()->GetSurfaces().size(); }
  ToolID GetTool() { return GetData().GetTool(); }
  // Folds the picture into one number that depends on the order of pixels: packed values 1 and 2
  // give 1 * 31 + 2 = 33, the other way round 63. Overflow just wraps. It reads the 8-bit picture,
  // which the fixture's host has because it isn't deep.
  std::size_t SumPicture() {
    const auto& picture = *GetData().GetSourceImage()->GetWorkImage()->Get8();
    std::size_t sum = 0;
    for (int y = 0; y < picture.GetHeight(); ++y) {
      for (int x = 0; x < picture.GetWidth(); ++x) {
        const Calvora::ImagePixel pixel = picture.GetPixel(x, y);
        sum = sum * 31 + pixel.red + pixel.green * 256 + pixel.blue * 65536;
      }
    }
    return sum;
  }
  // The planes, the picture, the selection and what shows of it all.
  std::string Describe() {
    // Has to come before the picture is summed, or two equal states could differ by work still
    // pending.
    GetData().FinishPendingWork();  // what shows under a resting brush
    const auto text = host.document.OpenWriteStream();
    host.document.WritePlanes(*text);
    const Point<double> origin = session.GetCanvas().GetVisibleOrigin();
    *text << ' ' << origin.x << ' ' << origin.y << ' ' << session.GetCanvas().GetZoom() << ' '
          << (GetData().GetMarqueeModeManager()->GetSelection() != nullptr) << ' ' << SumPicture();
    return text->str();
  }
  static bool IsShown(CSystemCursor& cursor) {
    return Platform::PresentCursor() == cursor.GetHandle();
  }

  // Declared before the session, whose dialog works on it, so that it is made first and destroyed
  // last.
  TestHost host;
  // Mutable because See is const but the session's GetCanvas is not.
  mutable EditorSession session{host};
};

// Stands outside the fixture, whose host has a picture of fixed size.
TEST(CanvasSize, OpensWithTheWholePicture) {
  // A picture that fits opens at 1 and is not enlarged, even when it fills the canvas exactly. A
  // larger one is shrunk to leave 4 pixels in the tighter direction: 801 wide gives (800 - 4) /
  // 801, 1200 high gives (600 - 4) / 1200.
  const struct {
    Calvora::IntSize picture;
    double zoom;
  } cases[] = {
      {{300, 200}, 1}, {{800, 600}, 1}, {{801, 300}, 796 / 801.0}, {{100, 1200}, 596 / 1200.0}};
  for (const auto& [picture, zoom] : cases) {
    TestHost host(picture);
    EditorSession session(host, {800, 600});
    EXPECT_DOUBLE_EQ(session.GetCanvas().GetZoom(), zoom) << picture.width;
  }
}

// Lines reach beyond what is drawn at once, and would cover those of others there.
TEST_F(CanvasTest, DrawsAtOnceOnlyWhatWasAskedFor) {
  const std::vector<std::uint32_t> before = session.TakePicture();
  VantorFrameworkView& canvas = session.GetCanvas();
  {
    const Calvora::ImmediateDrawing drawing(canvas, {100, 100, 50, 40});
    const auto drawer = canvas.MakeDrawer();
    drawer->SetColor({255, 1, 2, 3});
    // Covers the whole canvas, far more than the 50 by 40 pixels asked for above.
    drawer->FillRect({0, 0, 1000, 800});
  }
  const std::vector<std::uint32_t> after = session.TakePicture();
  int changed = 0;
  for (std::size_t i = 0; i < before.size(); ++i) changed += before[i] != after[i];
  // Pixels count only if their colour differs, so the fill must be a colour that the picture
  // doesn't have there.
  EXPECT_EQ(changed, 50 * 40);
}

// What is drawn anew bit by bit is in the end what a whole painting shows, at every zoom.
TEST_F(CanvasTest, RepaintsWithoutLeftovers) {
  MakeFloor();
  EXPECT_EQ(CountPlanes(), 1U);
  for (const double zoom : {0.4, 2 / 3.0, 1.0, 3.0}) {
    session.GetCanvas().SetZoom(zoom);
    // SetZoom is called directly, not played as input, so the repainting has to be waited for
    // here.
    session.Settle();
    const std::string name = "canvas-zoom-" + std::to_string(std::lround(zoom * 100));
    // Counting repaints the whole window, so what one step leaves behind can't be blamed on the
    // next.
    const auto expectClean = [&](const char* step) {
      EXPECT_EQ(session.CountLeftovers(), 0U) << step << " at " << zoom;
    };
    expectClean("zoom");
    session.Key('V');
    session.Click(See(2, 1.5));
    session.Press(See(0.5, 0.5));
    session.Move(See(0.7, 0.8));
    expectClean("corner drag");
    // Back where the drag began, so that the plane has its old shape for the next step.
    session.Release(See(0.5, 0.5));
    session.Hold(VK_CONTROL);
    // The middle of the side from (0.5, 2.5) to (3.5, 2.5), not a corner.
    session.Press(See(2, 2.5));
    session.Move(See(2, 2.5, -1));
    expectClean("tear-off");
    session.Release(See(2, 2.5, -1.2));
    session.Let(VK_CONTROL);
    session.TakePicture(name);
    session.Key(VK_DELETE);
    expectClean("delete");
    session.Key('C');
    session.Click(See(1, 1));
    session.Click(See(2, 1));
    // Two of four corners are set; what gets checked is the preview that follows the mouse.
    session.Move(See(2, 2));
    expectClean("creation");
    session.Key(VK_BACK);
    session.Key(VK_BACK);
    session.Key(VK_BACK);
    session.Hold(VK_SPACE);
    session.Drag({500, 400}, {430, 350});
    session.Let(VK_SPACE);
    expectClean("pan");
    session.Key('Z');
    session.Press({300, 200});
    session.Move({600, 500});
    session.TakePicture(name + "-band");
    // Release moves there first, so the band shrinks to one pixel's width and no height before the
    // button goes up.
    session.Release({301, 200});
  }
}

TEST_F(CanvasTest, SpaceBarLendsTheHand) {
  session.Move({300, 300});
  session.Hold(VK_SPACE);
  EXPECT_EQ(GetTool(), ToolID::kHand);
  EXPECT_TRUE(IsShown(CSystemCursor::GetOpenHand()));
  session.Hold(VK_MENU);
  session.Move({301, 300});
  EXPECT_EQ(GetTool(), ToolID::kZoom);
  session.Let(VK_MENU);
  session.Move({302, 300});
  EXPECT_EQ(GetTool(), ToolID::kHand);

  // Let go in the middle of the drag.
  session.Press({300, 300});
  session.Let(VK_SPACE);
  session.Release({310, 310});
  EXPECT_EQ(GetTool(), ToolID::kCreatePlane);

  // Pressed in the middle of one, and let go after it.
  session.Key('H');
  session.Press({300, 300});
  session.Hold(VK_SPACE);
  session.Release({310, 310});
  session.Let(VK_SPACE);
  EXPECT_EQ(GetTool(), ToolID::kHand);
  // The tool alone can't tell a hand that was chosen from one that is lent, so the flag is checked
  // too.
  EXPECT_FALSE(GetData().IsTemporaryTool());
}

TEST_F(CanvasTest, DeleteRemovesThePlane) {
  MakeFloor();
  // Nothing is clicked in between, so this relies on a new plane being selected.
  session.Key(VK_DELETE);
  EXPECT_EQ(CountPlanes(), 0U);
  session.Hold(VK_CONTROL);
  session.Key('Z');
  session.Let(VK_CONTROL);
  EXPECT_EQ(CountPlanes(), 1U);
}

// The drag is over even when its last step fails.
TEST_F(CanvasTest, FailedDragLetsTheMouseGo) {
  // Throws when the undoer reports a change, which happens while the drag is being finished.
  struct Failure : Calvora::Listener<Calvora::MultiUndoer::UndoerNotifyState> {
    void HandleMessage(Calvora::MultiUndoer::UndoerNotifyState) override {
      throw std::runtime_error("no");
    }
  };
  MakeFloor();
  {
    Failure failure;
    GetData().GetUndoer().AddListener(&failure);
    session.Drag(See(0.5, 0.5), See(0.6, 0.6));
  }
  // The exception ends as a single notice to the user; the session answers a message box with OK
  // by itself.
  EXPECT_EQ(session.notices.size(), 1U);
  EXPECT_FALSE(session.GetCanvas().IsTracking());
  EXPECT_EQ(GetCapture(), nullptr);
}

// Beyond the window, and with keys that would end the edit.
TEST_F(CanvasTest, DragGoesOnUntilTheRelease) {
  MakeFloor();
  session.Press(See(0.5, 0.5));
  session.Key(VK_RETURN);
  session.Key(VK_ESCAPE);
  session.Key('M');
  // 30 pixels below the canvas, which is 800 high.
  session.Move({400, 830});
  const Surface* floor = GetData().GetSurfacesModeManager()->GetSurfaces().front();
  Calvora::XYRect bounds;
  // Measured before the release, which first moves the corner back up to 700.
  Calvora::Quad::GetBounds(bounds, floor->GetBox().GetQuad());
  EXPECT_GT(bounds.Bottom(), 800);
  session.Release({400, 700});
  // A close may have been requested without being carried out yet, so both are checked.
  EXPECT_TRUE(session.GetDialog().IsOpen() && !session.GetDialog().IsCloseRequested());
  EXPECT_EQ(GetTool(), ToolID::kEditPlane);
}

// After Alt+Tab, or when a question comes up, nobody hears of the button's release.
TEST_F(CanvasTest, BrokenOffDragIsOver) {
  MakeFloor();
  // At 1.5 the picture takes 1500 by 1200 pixels, so the hand has something to scroll. This must
  // precede the table, whose positions are worked out when it is built. The hand comes after the
  // tools that use such positions, since its scrolling would make them stale.
  session.GetCanvas().SetZoom(1.5);
  const struct {
    char tool;
    CPoint from;
    CPoint to;
    bool changesDocument;
  } drags[] = {{'B', See(1, 1), See(2, 2), true},    {'S', See(1, 1), See(2, 2), true},
               {'M', See(1, 1), See(2, 2), true},    {'V', See(0.5, 0.5), See(0.7, 0.8), true},
               {'H', {500, 400}, {430, 350}, false}, {'Z', {300, 200}, {600, 500}, false}};
  for (const auto& [tool, from, to, changesDocument] : drags) {
    for (const bool asks : {false, true}) {
      SCOPED_TRACE(tool);
      session.Key(static_cast<WORD>(tool));
      if (tool == 'S') {
        // Alt and a click set the place that the stamp copies from; without it the stroke would
        // have no source.
        session.Hold(VK_MENU);
        session.Click(See(3, 1));
        session.Let(VK_MENU);
      }
      if (tool == 'V') session.Click(See(2, 1.5));  // selects the plane
      session.Wait(1000);                           // no double click
      const std::string before = Describe();
      session.Press(from);
      session.Move(to);
      EXPECT_TRUE(session.GetCanvas().IsTracking());
      if (asks) {
        // Opened while the button is down. The session answers it, and the button goes up only
        // afterwards.
        MessageBoxW(session.GetDialog().GetHandle(), u"Really?", u"Question", MB_OK);
        session.Release({0, 0});
      } else {
        session.TurnAway();
        EXPECT_EQ(GetAsyncKeyState(VK_LBUTTON), 0);
        session.Return();
      }
      EXPECT_FALSE(session.GetCanvas().IsTracking());
      const std::string after = Describe();
      // A broken-off drag keeps what it has done so far: paint, selection, corner or scrolling.
      // The zoom band alone leaves no trace, as it would act on the release.
      EXPECT_EQ(after == before, tool == 'Z');
      // A drag that was still alive would follow these moves and change the state.
      session.Move(from);
      session.Move({700, 300});
      EXPECT_EQ(Describe(), after);
      if (changesDocument) {
        // One undo has to suffice, so the broken-off drag must have become a single complete step.
        // Scrolling is no such step.
        GetData().GetUndoer().Undo();
        EXPECT_EQ(Describe(), before);
      }
    }
  }
}

TEST_F(CanvasTest, LentToolsGoBackWhenTheirKeysAreLetGoElsewhere) {
  session.Key('Z');
  const double zoom = session.GetCanvas().GetZoom();
  session.Hold(VK_SPACE);
  session.Hold('X');
  EXPECT_EQ(GetTool(), ToolID::kHand);
  EXPECT_NE(session.GetCanvas().GetZoom(), zoom);
  // The session lets go of neither key; the message box alone has to end both loans.
  MessageBoxW(session.GetDialog().GetHandle(), u"Really?", u"Question", MB_OK);
  EXPECT_EQ(GetTool(), ToolID::kZoom);
  EXPECT_EQ(session.GetCanvas().GetZoom(), zoom);
}

// Wherever they lie on the keyboard, and whatever must be held to type them.
TEST_F(CanvasTest, BracketsChangeTheBrush) {
  MakeFloor();
  session.Key('B');
  const Calvora::PaintBrushModeManager& brush = *GetData().GetPaintBrushModeManager();
  // Goes by the key's place, with Shift really held, whereas the next helper sends a character
  // that belongs to no key.
  const auto press = [&](WORD key, bool shift) {
    if (shift) session.Hold(VK_SHIFT);
    session.Key(key);
    if (shift) session.Let(VK_SHIFT);
    return std::pair(brush.GetDiameter(), brush.GetHardness());
  };
  const auto type = [&](char16_t character) {
    session.Type(character);
    return std::pair(brush.GetDiameter(), brush.GetHardness());
  };
  const auto start = std::pair(brush.GetDiameter(), brush.GetHardness());
  const auto larger = press(VK_OEM_6, false);
  EXPECT_GT(larger.first, start.first);
  const auto harder = press(VK_OEM_6, true);
  EXPECT_EQ(harder.first, larger.first);
  EXPECT_GT(harder.second, larger.second);
  // Diameter and hardness are compared as a pair, so a step back must restore one exactly and
  // leave the other alone.
  EXPECT_EQ(type(u'{'), larger);
  EXPECT_EQ(type(u'['), start);
  EXPECT_EQ(type(u']'), larger);
  EXPECT_EQ(type(u'}'), harder);
  EXPECT_EQ(type(u'\u00FC'), harder);  // u umlaut, on the bracket's place
  EXPECT_EQ(GetTool(), ToolID::kPaintBrush);
}

TEST_F(CanvasTest, ToolsHaveKeysAndCursors) {
  const auto press = [this](char key) {
    session.Key(static_cast<WORD>(key));
    return GetTool();
  };
  EXPECT_EQ(press('M'), ToolID::kCreatePlane);  // there are no planes
  EXPECT_EQ(press('Z'), ToolID::kZoom);
  session.Move({200, 200});
  EXPECT_TRUE(IsShown(CSystemCursor::GetZoomIn()));
  EXPECT_EQ(press('I'), ToolID::kEyedropper);
  session.Move({201, 200});
  EXPECT_TRUE(IsShown(CSystemCursor::Get<Vantor::kCursor_Eyedropper>()));
  MakeFloor();
  EXPECT_EQ(press('M'), ToolID::kMarquee);
  session.Hold(VK_CONTROL);
  // With Control held, B must not choose the brush, while T does choose the transform tool.
  EXPECT_EQ(press('B'), ToolID::kMarquee);
  EXPECT_EQ(press('T'), ToolID::kTransform);
  session.Let(VK_CONTROL);
  EXPECT_EQ(press('V'), ToolID::kEditPlane);

  // The buttons of three tools do something on a double click.
  GetData().NotifyToolDoubleClick(ToolID::kCreatePlane);
  EXPECT_EQ(CountPlanes(), 2U);
  session.GetCanvas().SetZoom(4);
  GetData().NotifyToolDoubleClick(ToolID::kHand);
  // The canvas and the picture are both 1000 by 800. Fitting leaves 4 pixels, and the smaller of
  // 996 / 1000 and 796 / 800 = 0.995 wins.
  EXPECT_DOUBLE_EQ(session.GetCanvas().GetZoom(), 0.995);
  GetData().NotifyToolDoubleClick(ToolID::kZoom);
  EXPECT_EQ(session.GetCanvas().GetZoom(), 1);
}

// A dab that only shows what the brush would do is in the picture, and looks like paint.
TEST_F(CanvasTest, NothingHoversWhereTheMouseHasLeft) {
  MakeFloor();
  session.GetCanvas().SetZoom(3);
  const CPoint edge{500, 3}, outside{500, -20};
  for (const char tool : {'B', 'M'}) {
    SCOPED_TRACE(tool);
    // The mouse leaves before the tool is chosen, so that the sum taken next holds no dab.
    session.Move(outside);
    session.Key(static_cast<WORD>(tool));
    const std::size_t before = SumPicture();
    const auto expectHovering = [&](bool hovers) {
      // Both tools select the plane under the mouse, but only the brush changes the picture.
      EXPECT_EQ(SumPicture() != before, hovers && tool == 'B');
      EXPECT_EQ(GetData().GetSurfacesModeManager()->GetSelectedSurfaces().empty(), !hovers);
    };
    // The plane goes on beyond the canvas.
    session.GetCanvas().ScrollTo(host.scene.Project({2, 1.5, 0}) - Point<double>{500 / 3.0, 0},
                                 true);
    // The scroll has put the plane's middle at (500, 0), since 500 / 3 picture pixels are 500 at
    // zoom 3. This point is just inside the canvas; the other is 20 pixels above it.
    session.Move(edge);
    expectHovering(true);
    session.Move(outside);
    expectHovering(false);
    // A drag that ends there leaves no more.
    session.Press(edge);
    session.Move(outside);
    session.Release(outside);
    // Takes back what the drag itself did, so that a difference left in the picture could only be
    // a hovering dab.
    GetData().GetUndoer().Undo();
    expectHovering(false);
  }
}

TEST_F(CanvasTest, HoversAgainAtTheEndOfADrag) {
  MakeFloor();
  session.Key('B');
  const CPoint from = See(1, 1), to = See(2, 2);
  session.Press(from);
  session.Move(to);
  session.Release(to);
  EXPECT_TRUE(IsShown(CSystemCursor::Get<Vantor::kCursor_Cross>()));
  const std::vector<std::uint32_t> rests = session.TakePicture();
  // One pixel away and back makes the brush hover afresh. An equal picture shows that it did so on
  // the release already, without waiting for a move.
  session.Move({to.x + 1, to.y});
  session.Move(to);
  EXPECT_TRUE(session.TakePicture() == rests);

  session.Key('M');
  session.Drag(See(1, 1), See(1.6, 1.6));
  session.Hold(VK_MENU);
  // Dragging from inside the selection with Alt held makes a floating copy, which the transform
  // tool then has handles for.
  session.Drag(See(1.3, 1.3), See(2, 1.5));
  session.Let(VK_MENU);
  session.Key('T');
  const Point<double> corner =
      GetData().GetMarqueeModeManager()->GetSelection()->GetDestinationQuad(true)[3];
  // Needs no conversion: at zoom 1, with the canvas as large as the picture, both have the same
  // positions.
  const CPoint handle{int(std::lround(corner.x)), int(std::lround(corner.y))};
  session.Press(handle);
  session.Move({handle.x + 30, handle.y + 20});
  const HCURSOR scales = Platform::PresentCursor();
  session.Release({handle.x + 30, handle.y + 20});
  // The handle has moved along by (30, 20) and still lies under the mouse, so its cursor must
  // stay.
  EXPECT_EQ(Platform::PresentCursor(), scales);
}

TEST_F(CanvasTest, EveryCursorIsThere) {
  using Calvora::CursorID;
  using Calvora::PlatformCursors;
  std::set<HCURSOR> seen;
  // 36 numbers, 1000 to 1035; the set counts cursors that differ.
  for (int id = 1000; id < 1036; ++id) {
    PlatformCursors::SetCursor(CursorID{id});
    seen.insert(Platform::PresentCursor());
  }
  EXPECT_EQ(seen.size(), 35U);  // two of them are the cross
  PlatformCursors::SetCursor(CursorID::kHand);
  // This number and the next lie just outside the range and must leave the hand showing.
  PlatformCursors::SetCursor(CursorID{1036});
  PlatformCursors::SetCursor(CursorID{999});
  EXPECT_TRUE(IsShown(CSystemCursor::GetOpenHand()));
  {
    const auto wait = PlatformCursors::NewWaitCursor();
    EXPECT_TRUE(IsShown(CSystemCursor::GetWait()));
  }
  // When the wait cursor's object goes, the arrow follows, not the hand that showed before.
  EXPECT_TRUE(IsShown(CSystemCursor::GetArrow()));
}

}  // namespace
}  // namespace Project

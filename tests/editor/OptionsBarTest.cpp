// The options bar under a user's hands.
#include <gtest/gtest.h>

#include "EditorSession.h"
#include "editor/EditorIDs.h"
#include "editor/EditorOptions.h"
#include "engine/selection/MarqueeModeManager.h"
#include "framework/panes/CSliderControl.h"

namespace Project {
namespace {

using namespace Vantor;
using Calvora::ToolID;

// Tests start with one selected plane and an empty history, so the steps they count are their own.
// At finds a control's place on the desktop, and Drag and TypeInto work it with mouse and keys as
// a user would.
class OptionsBarTest : public testing::Test {
 protected:
  OptionsBarTest() {
    GetData().NotifyToolDoubleClick(ToolID::kCreatePlane);
    GetPlanes().SelectAll();
    GetData().GetUndoer().Clear();
  }

  Calvora::DocumentData& GetData() { return host.document.GetData(); }
  Calvora::SurfacesModeManager& GetPlanes() { return *GetData().GetSurfacesModeManager(); }

  // A place in the control that shows, on the desktop.
  CPoint At(CObjID id, CPoint offset) {
    // Searches depth first and turns back at a hidden view, so a control of the same ID in a
    // hidden part is passed over. The result is used unchecked: set the tool that shows the
    // control before asking for its place.
    const std::function<CView*(CView&)> find = [&](CView& view) -> CView* {
      if (!view.IsShown() || view.GetID() == id) return view.IsShown() ? &view : nullptr;
      for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) {
        if (CView* found = find(*view.GetSubview(i))) return found;
      }
      return nullptr;
    };
    const CView* control = find(session.GetDialog());
    return control->LocalToScreen(control->GetBounds().GetTopLeft() + offset);
  }
  // A way with a single point is a click. The wait keeps it apart from the next press, while
  // DragAhead alone leaves no pause.
  void Drag(const std::vector<CPoint>& way) {
    session.DragAhead(way);
    session.Settle();
    session.Wait(1000);
  }
  // Control+A selects the old number, so the digits replace it, and with no digits it is left as
  // it was. Return isn't pressed: the number is still being typed afterwards. Characters are sent
  // as key codes, which are the same for digits but not for a period.
  void TypeInto(CObjID id, const std::string& digits) {
    Drag({At(id, {10, 8})});
    session.Hold(VK_CONTROL);
    session.Key('A');
    session.Let(VK_CONTROL);
    for (const char digit : digits) session.Key(static_cast<WORD>(digit));
  }
  // Takes all steps back.
  int CountSteps() {
    // Work that is still pending would otherwise be missing from the count.
    GetData().FinishPendingWork();
    int count = 0;
    // Afterwards the document is as it was when the history was last cleared, so read new values
    // before the call and old ones after it.
    for (; GetData().GetUndoer().CanUndo(); ++count) GetData().GetUndoer().Undo();
    return count;
  }

  double GetValue(CObjID id) { return GetOption(host.document, id)->value; }
  // The tool that the space bar stands for.
  ToolID GetToolUnderSpace() {
    // The tool is read while the key is down. It is the hand if the canvas gets the key. A control
    // that kept the space bar for itself would leave the tool as it was.
    session.Hold(VK_SPACE);
    const ToolID tool = GetData().GetTool();
    session.Let(VK_SPACE);
    return tool;
  }
  // A part of the plane is copied to another place, and stays in the hand.
  void FloatCopy() {
    // The first drag selects a square of 200 pixels, and the second, with Alt held, carries a copy
    // of it 300 to the right. The ASSERT at the end leaves only this function, not the test that
    // called it.
    GetData().SetTool(ToolID::kMarquee);
    session.Drag({200, 300}, {400, 500});
    session.Hold(VK_MENU);
    session.Drag({300, 400}, {600, 400});
    session.Let(VK_MENU);
    ASSERT_TRUE(GetData().GetMarqueeModeManager()->IsFloating());
  }

  // A floor with a wall, which is selected, and a measurement on it.
  void LayRoom() {
    const auto see = [&](double x, double y, double z) {
      const Calvora::Point<double> point = host.scene.Project({x, y, z});
      return CPoint{static_cast<int>(std::lround(point.x)), static_cast<int>(std::lround(point.y))};
    };
    // The fixture's plane goes first, so the floor becomes the front one of the surfaces. What is
    // done here enters the history too, so clear that before counting steps.
    GetPlanes().RemoveAllSurfaces();
    GetData().SetTool(ToolID::kCreatePlane);
    for (const auto& corner : {see(0, 0, 0), see(4, 0, 0), see(4, 3, 0), see(0, 3, 0)}) {
      session.Click(corner);
    }
    session.Hold(VK_CONTROL);
    session.Drag(see(2, 3, 0), see(2, 3, -2));
    session.Let(VK_CONTROL);
    GetData().SetTool(ToolID::kMeasure);
    session.Drag(see(0.5, 3, -0.4), see(3.5, 3, -1.6));
  }

  static constinit inline const CNamedObjID kFlyout{"calvora/optionsbar/shared/Flyout"};
  static constinit inline const CNamedObjID kGridSize{"calvora/optionsbar/shared/gridsize"};
  static constinit inline const CNamedObjID kGridLabel{"calvora/optionsbar/shared/gridsize/label"};

  // The session is built on the host and has to go before it, so the order of these two members
  // matters.
  TestHost host;
  EditorSession session{host};
};

// However long a change takes, and however it ends, it is one step.
TEST_F(OptionsBarTest, MakesOneStepOfARowOfChanges) {
  // A number that no text shows in full. If a field that was only looked at wrote its rounded text
  // back, the size would change and a step would appear.
  const double before = 100 / 3.0;
  const CPoint canvas = session.GetCanvas().LocalToScreen(CPoint{5, 5});
  const CPoint label = At(kGridLabel, {20, 5});
  const struct {
    const char* what;
    std::function<void()> change;
    double size;  // 0: another one than before
    int steps;
  } cases[] = {
      {"typed", [&] { TypeInto(kGridSize, "250"), session.Key(VK_RETURN); }, 250, 1},
      {"left for the canvas", [&] { TypeInto(kGridSize, "250"), Drag({canvas}); }, 250, 1},
      {"only looked at", [&] { TypeInto(kGridSize, ""), session.Key(VK_RETURN); }, before, 0},
      {"another tool",
       [&] {
         TypeInto(kGridSize, "40");
         GetData().SetTool(ToolID::kMeasure);
         GetData().SetTool(ToolID::kEditPlane);
       },
       40, 1},
      {"scrubbed",
       [&] {
         Drag({label, label + CPoint{20, 0}, label + CPoint{40, 0}});
       },
       0, 1},
      {"scrubbed back",
       [&] {
         Drag({label, label + CPoint{40, 0}, label});
       },
       before, 0},
  };
  for (const auto& [what, change, size, steps] : cases) {
    GetPlanes().ChangeGridSize(before, true, true);
    GetData().GetUndoer().Clear();
    change();
    // Read before CountSteps, which takes the change back.
    const double changed = GetPlanes().GetGridSize();
    EXPECT_TRUE(size == 0 ? changed != before : changed == size) << what << ' ' << changed;
    EXPECT_EQ(CountSteps(), steps) << what;
    EXPECT_EQ(GetPlanes().GetGridSize(), before) << what;
    GetPlanes().SelectAll();
  }
}

// Whatever happens in a field until it is left is one step, and OK is there for it at once.
TEST_F(OptionsBarTest, KeepsTheHistoryWhileAKeyIsHeld) {
  LayRoom();
  const struct {
    ToolID tool;
    const char* id;
  } fields[] = {{ToolID::kEditPlane, "calvora/optionsbar/shared/gridsize"},
                {ToolID::kEditPlane, "calvora/optionsbar/shared/planeangle"},
                {ToolID::kMeasure, "calvora/optionsbar/measure/length"}};
  // OK is enabled only once there is something to keep, so clearing the history disables it for
  // the next field.
  const CView* ok = session.GetDialog().FindSubview(kOKButton, true);
  for (const auto& [tool, id] : fields) {
    SCOPED_TRACE(id);
    GetData().SetTool(tool);
    GetData().GetUndoer().Clear();
    const double before = GetValue(CObjID(id));
    EXPECT_FALSE(ok->IsEnabled());
    TypeInto(CObjID(id), "40");
    EXPECT_TRUE(ok->IsEnabled());
    // A key held down repeats, so there are many presses and a single release. Thirty steps of 1
    // lead from 40 to 70.
    for (int i = 0; i < 30; ++i) session.Hold(VK_UP);
    session.Let(VK_UP);
    EXPECT_NEAR(GetValue(CObjID(id)), 70, 1e-6);
    const CPoint label = At(CObjID((std::string(id) + "/label").c_str()), {20, 5});
    // Scrubbing the label to the right adds more than the Down key takes away, so the value ends
    // above 70.
    Drag({label, label + CPoint{20, 0}});
    session.Key(VK_DOWN);
    const double after = GetValue(CObjID(id));
    EXPECT_GT(after, 70);
    session.Key(VK_RETURN);
    EXPECT_NEAR(GetValue(CObjID(id)), after, 1e-6);
    // Typing, the held key, scrubbing and the Down key all belong to one visit to the field, so
    // they are one step together.
    EXPECT_EQ(CountSteps(), 1);
    EXPECT_NEAR(GetValue(CObjID(id)), before, 1e-6);
  }
}

// Another edit is a step after that of the field, and what comes next in the field is a new one.
TEST_F(OptionsBarTest, EndsTheFieldsStepBeforeAnotherEdit) {
  static constinit const CNamedObjID kLength{"calvora/optionsbar/measure/length"};
  static constinit const CNamedObjID kLink{"calvora/optionsbar/measure/linkMeasureWithGridSize"};
  LayRoom();
  // A second measurement beside the one from LayRoom.
  session.Drag({470, 330}, {530, 340});
  Calvora::MeasurementManager& measurements = *GetData().GetMeasurementManager();
  ASSERT_EQ(measurements.GetItems().size(), 2U);
  const auto hold = [&](WORD key) {
    for (int i = 0; i < 30; ++i) session.Hold(key);
    session.Let(key);
  };
  const CPoint canvas = session.GetCanvas().LocalToScreen(CPoint{5, 5});
  const CPoint tool = At(CObjID("calvora/tool/create"), {10, 10});
  const struct {
    const char* what;
    ToolID tool;
    std::function<void()> change;
    CObjID field;
    double value;  // once everything but the first step is undone
    int steps;
  } cases[] = {
      {"a switch", ToolID::kMeasure,
       [&] {
         TypeInto(kLength, "5"), Drag({At(kLink, {6, 6})});
       },
       kLength, 5, 2},
      {"another plane", ToolID::kCreatePlane,
       [&] {
         TypeInto(kGridSize, "40");
         // Two presses on the tool's button with no pause between them make a double click, which
         // adds a plane. That is the second step, after the one for the typed 40.
         session.DragAhead({tool});
         Drag({tool});
       },
       kGridSize, 40, 2},
      {"a click beside the open slider", ToolID::kEditPlane,
       [&] {
         // This far to the right the click opens the slider instead of placing the caret. The
         // click on the canvas later closes it and keeps its value, without being a step itself.
         Drag({At(kGridSize, {55, 8})});
         hold(VK_UP);
         Drag({canvas});
       },
       kGridSize, 60, 1},
  };
  for (const auto& [what, toolID, change, field, value, steps] : cases) {
    SCOPED_TRACE(what);
    GetData().SetTool(toolID);
    GetPlanes().SelectAll();
    GetData().GetUndoer().Clear();
    const double before = GetValue(field);
    change();
    // Takes back everything after the field's own step. With 2 steps that is one Undo, and
    // CountSteps must then find exactly one more.
    for (int i = 1; i < steps; ++i) GetData().GetUndoer().Undo();
    GetPlanes().SelectAll();
    EXPECT_NEAR(GetValue(field), value, 1e-6);
    EXPECT_EQ(CountSteps(), 1);
    GetPlanes().SelectAll();
    EXPECT_NEAR(GetValue(field), before, 1e-6);
  }

  // The number was that of the measurement selected then.
  GetData().SetTool(ToolID::kMeasure);
  // Telling a measurement its length changes the scale of the plane. If it was 10 and 5 is typed,
  // the relation becomes unit * 10 / 5, twice what it was.
  const double unit = GetPlanes().GetSurfaces().front()->GetRelations()->GetMeasureLength();
  const double length = measurements.GetMeasurementLength();
  TypeInto(kLength, "5");
  session.Hold(VK_CONTROL);
  // The selection is dropped while the 5 is still being typed, and only then comes Return. The
  // number must neither get lost nor be applied a second time.
  session.Key('D');
  session.Let(VK_CONTROL);
  session.Key(VK_RETURN);
  EXPECT_NEAR(GetPlanes().GetSurfaces().front()->GetRelations()->GetMeasureLength(),
              unit * length / 5, 1e-6);
}

TEST_F(OptionsBarTest, OkTakesTheNumberThatIsBeingTyped) {
  TypeInto(kGridSize, "50");
  // No Return was pressed, so the click on OK has to take the typed 50 before the document is
  // stored. It is the third line of what is stored.
  Drag({At(kOKButton, {10, 8})});
  EXPECT_TRUE(session.GetDialog().IsCloseRequested());
  EXPECT_TRUE(host.stored.starts_with("203\n1\n50\n")) << host.stored;
}

// A window is less than a metre wide.
TEST_F(OptionsBarTest, TellsAndTakesLengthsBelowOne) {
  static constinit const CNamedObjID kLength{"calvora/optionsbar/measure/length"};
  Calvora::MeasurementManager& measurements = *GetData().GetMeasurementManager();
  GetData().SetTool(ToolID::kMeasure);
  session.Drag({300, 300}, {500, 300});
  measurements.SetMeasurementLength(0.85, true, true);
  auto* field = dynamic_cast<CSliderControl*>(session.GetDialog().FindSubview(kLength, true));
  ASSERT_TRUE(field);
  EXPECT_NEAR(field->GetValue(), 0.85, 1e-6);

  TypeInto(kLength, "0");
  // The period needs its own key, because its character code is that of the Delete key.
  session.Key(VK_OEM_PERIOD);
  session.Key('9');
  session.Key(VK_RETURN);
  EXPECT_NEAR(measurements.GetMeasurementLength(), 0.9, 1e-6);
}

// A floating copy changes while its sliders move, and the history only when they are let go of.
TEST_F(OptionsBarTest, ForgetsSlidersThatCameBack) {
  FloatCopy();
  GetData().SetTool(ToolID::kTransform);
  // Flipping and undoing leaves one step that can be redone. A new step would discard it, which is
  // how the test notices one.
  GetData().GetMarqueeModeManager()->GetFloatingCopy().SetFlip(true);
  GetData().GetUndoer().Undo();
  GetData().SetTool(ToolID::kMarquee);
  const auto takePicture = [&](const std::string& name) {
    // Moves the pointer to the same corner each time, so that the pictures differ only by the
    // copy.
    session.Move({5, 5});
    return session.TakePicture(name);
  };
  const std::vector<std::uint32_t> before = takePicture("options-copy");
  for (const char* id :
       {"calvora/optionsbar/marquee/opacity/label", "calvora/optionsbar/marquee/hardness/label"}) {
    const CPoint label = At(CObjID(id), {20, 5});
    // The character at 27 is the first one after "calvora/optionsbar/marquee/", so opacity is
    // dragged to the left and hardness to the right.
    const CPoint away = label + CPoint{id[27] == 'o' ? -40 : 40, 0};
    Drag({label, away, label});
    EXPECT_TRUE(takePicture("options-back") == before) << id;
    // Works only if the drag there and back added no step. The Undo below restores the state for
    // the next slider.
    GetData().GetUndoer().Redo();
    EXPECT_TRUE(GetData().GetMarqueeModeManager()->GetFloatingCopy().GetFlip()) << id;
    GetData().GetUndoer().Undo();
  }
  const CPoint label = At(CObjID("calvora/optionsbar/marquee/opacity/label"), {20, 5});
  // This time the slider is let go of away from its start, so the copy stays fainter and a single
  // Undo brings the old picture back.
  Drag({label, label + CPoint{-20, 0}, label + CPoint{-40, 0}});
  EXPECT_FALSE(takePicture("options-faint-copy") == before);
  GetData().GetUndoer().Undo();
  EXPECT_TRUE(takePicture("options-undone") == before);
}

// Only a text that is edited and an open list keep the keys that are typed.
TEST_F(OptionsBarTest, LeavesTheKeysToTheCanvas) {
  FloatCopy();
  const struct {
    ToolID tool;
    const char* id;
  } boxes[] = {{ToolID::kTransform, "calvora/optionsbar/transform/flip"},
               {ToolID::kCloneStamp, "calvora/optionsbar/clone/align"},
               {ToolID::kMeasure, "calvora/optionsbar/measure/linkMeasureWithGridSize"}};
  for (const auto& [tool, id] : boxes) {
    GetData().SetTool(tool);
    const double before = GetValue(CObjID(id));
    Drag({At(CObjID(id), {6, 6})});
    EXPECT_NE(GetValue(CObjID(id)), before) << id;
    EXPECT_EQ(GetToolUnderSpace(), ToolID::kHand) << id;
    // If the box had also taken the space bar, it would have switched back to the old value.
    EXPECT_NE(GetValue(CObjID(id)), before) << id;
  }

  static constinit const CNamedObjID kHeal{"calvora/optionsbar/marquee/blending"};
  GetData().SetTool(ToolID::kMarquee);
  const auto getPlace = [&] {
    return GetData().GetMarqueeModeManager()->GetSelection()->GetBounds(true, false);
  };
  Drag({At(kHeal, {20, 8})});
  // The first click opens the list, and this one hits the entry two rows of 18 pixels further
  // down.
  Drag({At(kHeal, {20, 8 + 2 * 18})});
  EXPECT_NE(GetValue(kHeal), 0);
  const double chosen = GetValue(kHeal);
  const auto place = getPlace();
  // The list is closed again, so the arrow has to move the selection up by the canvas's rules and
  // not change the entry.
  session.Key(VK_UP);
  EXPECT_EQ(GetValue(kHeal), chosen);
  EXPECT_LT(getPlace().y, place.y);
  // By the keyboard it is reached all the same.
  Drag({At(kHeal, {20, 8})});
  session.Key(VK_HOME);
  // With the list open, the first Return only takes the entry. The next one reaches the dialog and
  // asks it to close.
  session.Key(VK_RETURN);
  EXPECT_EQ(GetValue(kHeal), 0);
  EXPECT_FALSE(session.GetDialog().IsCloseRequested());
  session.Key(VK_RETURN);
  EXPECT_TRUE(session.GetDialog().IsCloseRequested());
}

TEST_F(OptionsBarTest, CanBeWorkedWithTheTabKey) {
  static constinit const CNamedObjID kAlign{"calvora/optionsbar/clone/align"};
  GetData().SetTool(ToolID::kCloneStamp);
  const double before = GetValue(kAlign);
  CView* box = session.GetDialog().FindSubview(kAlign, true);
  // The limit ends the loop if the box is never reached, and the ASSERT then reports it.
  for (int i = 0; i < 20 && !box->IsTarget(); ++i) session.Key(VK_TAB);
  ASSERT_TRUE(box->IsTarget());
  // A box reached by Tab does keep the space bar, unlike one that was clicked with the mouse.
  session.Key(VK_SPACE);
  EXPECT_NE(GetValue(kAlign), before);
}

TEST_F(OptionsBarTest, ScrollsByPagesWhoeverHasTheKeys) {
  VantorFrameworkView& canvas = session.GetCanvas();
  // Enlarged like this, the picture is taller than the view and there is room to scroll.
  canvas.SetZoom(4);
  const auto scrollsBy = [&](WORD key) {
    const std::int32_t before = canvas.GetScrollPosition().y;
    session.Key(key);
    return canvas.GetScrollPosition().y - before;
  };
  EXPECT_GT(scrollsBy(VK_NEXT), 0);
  TypeInto(kGridSize, "40");
  session.Key(VK_RETURN);
  // Return has ended the typing, so the key must scroll back up rather than go to the field.
  EXPECT_LT(scrollsBy(VK_PRIOR), 0);
  Drag({canvas.LocalToScreen(canvas.GetBounds().GetTopLeft() + CPoint{9, 9})});
  EXPECT_GT(scrollsBy(VK_END), 0);
}

// Escape takes back what is being typed, and only the next one all edits. A held one is one.
TEST_F(OptionsBarTest, TakesBackANumberOnEscape) {
  const double before = GetValue(kGridSize);
  // Nothing typed, a number that could be taken and one out of range: Escape has to treat them
  // alike and without a notice.
  for (const char* typed : {"", "250", "99999"}) {
    TypeInto(kGridSize, typed);
    // Three presses and one release are a key held down. If the repeats counted, the second would
    // already ask the dialog to close.
    for (int i = 0; i < 3; ++i) session.Hold(VK_ESCAPE);
    session.Let(VK_ESCAPE);
    EXPECT_EQ(GetValue(kGridSize), before) << typed;
    EXPECT_EQ(CountSteps(), 0) << typed;
    EXPECT_TRUE(session.notices.empty()) << typed;
    EXPECT_EQ(GetToolUnderSpace(), ToolID::kHand) << typed;
    ASSERT_FALSE(session.GetDialog().IsCloseRequested()) << typed;
  }
  session.Wait(100);  // the button is labelled anew after the Control key
  session.Settle();
  // Nothing is being typed any more, so this Escape goes to the dialog.
  session.Key(VK_ESCAPE);
  EXPECT_TRUE(session.GetDialog().IsCloseRequested());
}

// The window's cross drops an unfinished number like everything else: nobody is asked to mend it.
TEST_F(OptionsBarTest, ClosesOverAnOutOfRangeNumber) {
  TypeInto(kGridSize, "99999");
  // The message is only queued here. Settle lets the window work through it before the result is
  // asked for.
  PostMessageW(session.GetDialog().GetHandle(), WM_CLOSE, 0, 0);
  session.Settle();
  bool requested = false;
  EXPECT_FALSE(session.GetDialog().ProcessCloseRequest(requested));  // closed
  EXPECT_TRUE(session.notices.empty());
}

// Who only wants the menu gone doesn't want a dab of paint.
TEST_F(OptionsBarTest, ClickOnTheCanvasClosesTheMenuAndPaintsNothing) {
  GetData().SetTool(ToolID::kPaintBrush);
  const CPoint canvas = session.GetCanvas().LocalToScreen(CPoint{300, 400});
  // Opens the menu. The click on the canvas that follows may only close it, so no step is counted.
  session.DragAhead({At(kFlyout, {10, 8})});
  Drag({canvas});
  EXPECT_EQ(CountSteps(), 0);
  // The same click with no menu open does paint, which shows that the first one was held back by
  // the menu and not by its place.
  Drag({canvas});
  EXPECT_EQ(CountSteps(), 1);
}

}  // namespace
}  // namespace Project

// Controls that open menus.
#include "framework/controls/CFlyoutPopup.h"
#include "framework/controls/CIconButton.h"
#include "framework/controls/CMenuBarPane.h"
#include "framework/controls/CWellPopup.h"
#include "framework/controls/CZoomProgressCombo.h"
#include "framework/menus/CMenu.h"
#include "framework/panes/CSystemProgress.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// Holds one menu with two commands for all the tests. As a member it outlives each window that a
// test plays, so the controls may keep a plain pointer to it.
class MenuControlsTest : public ControlsTest {
 protected:
  MenuControlsTest() {
    // The menu is a member and so is already built when this body runs. The items join it through
    // the first argument, and the test keeps no pointer to them.
    new CCommandItem(&menu, "First", CCommandID("first"), kMenuItem_EnabledByDefault);
    new CCommandItem(&menu, "Second", CCommandID("second"), kMenuItem_EnabledByDefault);
  }
  CMenu menu{CMenuID("menu"), kMenuItem_EnabledByDefault};
};

// Below their lower left corner, unless the layout names another place.
TEST_F(MenuControlsTest, OpenTheirMenus) {
  // The controls stand at (10, 10). A well 20 pixels high has its lower left corner at (10, 30),
  // so (30, 40) hits the first entry. The menu pop-up asks for half its width and height, which
  // puts its menu at (10 + 20, 10 + 10) = (30, 20), and there the first entry is pressed at (50,
  // 25).
  const struct {
    const char* layout;
    std::function<void(Window&)> setMenu;
    const char* place;  // to press
    const char* first;  // the menu's first entry
  } controls[] = {
      {"CFlyoutPopup(view_id: 'p')",
       [this](Window& window) { window.Find<CFlyoutPopup>("p")->SetMenu(&menu); }, "15 15",
       "30 33"},
      {"CMenuPopup(view_id: 'p', width: 40, height: 20, popup_pos_x: '0.5', popup_pos_y: '0.5')",
       [this](Window& window) { window.Find<CMenuPopup>("p")->SetMenu(&menu); }, "15 15", "50 25"},
      {"CIconButtonDropDown(view_id: 'p', icon: 'TB_hand.png')",
       [this](Window& window) { window.Find<CIconButtonDropDown>("p")->SetMenu(&menu); }, "15 15",
       "30 43"},
      {"CWellPopup(view_id: 'p', width: 60, height: 20)",
       [this](Window& window) { window.Find<CWellPopup>("p")->SetMenu(&menu); }, "60 15", "30 40"},
  };
  for (const auto& [layout, setMenu, place, first] : controls) {
    const std::string press = std::string("click ") + place + "\n";
    const std::string choose = std::string("click ") + first + "\n";
    const std::string text = std::string(layout) + ";";
    // Adds the command's name to those the window knows and then connects the menu to the control.
    const auto prepare = [&setMenu](Window& window) {
      window.names.push_back("first");
      setMenu(window);
    };
    EXPECT_EQ(Play(text, press + choose, prepare), "first") << layout;
    // The click that closes the menu doesn't open it again.
    EXPECT_EQ(Play(text, press + press + choose, prepare), "") << layout;
    // Without the preparation there is no menu, and the same two clicks must pass without any
    // entry in the log.
    EXPECT_EQ(Play(text, press + choose), "") << layout;

    // The command may delete the control.
    Play(text, press + choose, [&setMenu](Window& window) {
      setMenu(window);
      // The control is deleted from inside the answer, while its own click is still being handled.
      // There is no value to compare; the test is that the control touches nothing of itself
      // afterwards and Play comes to its end.
      window.answer = [&window](const std::string&) { delete window.Find<CPane>("p"); };
    });
  }
}

TEST_F(MenuControlsTest, ClickInTheWell) {
  const std::string well = "CWellPopup(view_id: 'well', width: 60, height: 20);";
  // The left part of the control is the well and acts as a button. The press at x = 60 in the test
  // above lands in the part that opens the menu.
  EXPECT_EQ(Play(well, "click 20 20"), "well");
  // A press in the well that is let go over the menu's part counts as no click.
  EXPECT_EQ(Play(well, "drag 20 20 60 20"), "");
}

TEST_F(MenuControlsTest, StandInABar) {
  // The two menus are enabled in different ways, and both must open from the bar.
  auto* file = new CMenu(CMenuID("file"), kMenuItem_Enabled);
  auto* edit = new CMenu(CMenuID("edit"), kMenuItem_Enabled | kMenuItem_EnabledByDefault);
  file->SetText("&File");
  edit->SetText("&Edit");
  new CCommandItem(edit, "Undo", CCommandID("undo"), kMenuItem_EnabledByDefault);
  // The bar is declared outside the loop because both windows point to it.
  CMenu bar(CMenuID("bar"), kMenuItem_EnabledByDefault);
  bar.AppendItem(file);
  bar.AppendItem(edit);
  // This item is added when its menu already hangs in the bar, while Edit was filled beforehand;
  // both orders must work.
  new CCommandItem(file, "New", CCommandID("new"), kMenuItem_EnabledByDefault);
  // The click that closes one menu opens the next.
  for (const char* clicks : {"click 60 20\nclick 60 45", "click 25 20\nclick 60 20\nclick 60 45"}) {
    // The picture is taken before the clicks, with the mouse over Edit and no menu open. The
    // pane's identifier equals the command's, "undo", which is what the log shows.
    EXPECT_EQ(Play(
                  "CMenuBarPane(view_id: 'undo', width: 300);",
                  "move 60 20\nwait 50" + Shot("controls-menu-bar") + clicks + "\nmove 25 20",
                  [&bar](Window& window) { window.Find<CMenuBarPane>("undo")->SetBarMenu(&bar); },
                  [](Window& window) {
                    std::int32_t hot, open;
                    window.Find<CMenuBarPane>("undo")->GetHighlight(hot, open);
                    // The last move ends over File, at index 0, and must highlight it without
                    // opening it.
                    EXPECT_EQ(hot, 0);
                    EXPECT_EQ(open, CMenuBarPane::kNone);
                  }),
              "undo");
  }
}

TEST_F(MenuControlsTest, ShowTheZoom) {
  const std::string combo = "CZoomProgressCombo(view_id: 'Vantor/ZoomPanel/IncButton');";
  const auto prepare = [this](Window& window) {
    // The layout's identifier is already that of one zoom button. The other button and the menu's
    // command have to be named here to appear in the log.
    window.names.push_back("Vantor/ZoomPanel/DecButton");
    window.names.push_back("first");
    // The strip is found by its place in the window, since its identifier is meant for the button.
    auto* strip = dynamic_cast<CZoomProgressCombo*>(window.GetSubview(0));
    strip->GetZoomPanel()->SetZoomMenu(&menu);
    strip->GetZoomPanel()->SetZoom(0.0625);
    strip->GetProgressBar()->SetProgress(0.4, false);
    // The layout names no size, so this is the one that the strip takes by itself.
    EXPECT_EQ(strip->GetBounds(), (CRect{0, 0, 233, 18}));
  };
  // The clicks at x = 20 and 40 hit the two buttons, and the one at 80 opens the menu. The last is
  // only 5 pixels lower and already finds the first entry.
  EXPECT_EQ(
      Play(combo,
           "click 20 20\nclick 40 20\nclick 80 20\nwait 50" + Shot("controls-zoom") + "click 80 25",
           prepare),
      "Vantor/ZoomPanel/DecButton, Vantor/ZoomPanel/IncButton, first");
}

TEST_F(MenuControlsTest, StandBesideAScrollBar) {
  Play(
      "CScroller(width: 380, height: 100, view_id: 's', placement: place_offscreen, "
      "scroller_attributes: kScroller_XBar + kScroller_YBar + kScroller_SizeBox + "
      "kScroller_WellFrame, scroller_gap_left: kZoomCombo_DefaultWidth) {"
      "CZoomProgressCombo(frame_interior: kInterior_ScrollerGapLeft, view_binding: "
      "kBind_FixedBottomLeft, view_id: 'z', in_scroll_gap: true);"
      "CScrollPane(width: 340, height: 70, frame_interior: kInterior_ScrollerPane, "
      "view_binding: kBind_Sizeable + kBind_Scrollable); }",
      "wait 100" + Shot("controls-zoom-in-gap"), {}, [](Window& window) {
        const CView& scroller = *window.Find<CPane>("s");
        // The picture exists only because the script has taken it, so it is read here, after the
        // script.
        const SavedPicture picture("controls-zoom-in-gap");
        Looks looks;
        CRect whole;
        int area = 0;
        // Adds up the areas of the parts and, beside that, the rectangle around them all. The
        // empty rectangle at the start must not widen that union, or the two areas could not be
        // equal.
        for (std::uint32_t i = 0; i < scroller.CountSubviews(); ++i) {
          const CRect part = scroller.GetSubview(i)->GetFrame();
          looks.Add(picture, scroller.LocalToContext(part), 0);
          whole = whole.Union(part);
          area += part.GetWidth() * part.GetHeight();
        }
        // Four parts look different from each other, and the point stands for one with nothing
        // drawn in it.
        EXPECT_EQ(looks.Take(), "abcd.");                       // the sheet is empty
        EXPECT_EQ(area, whole.GetWidth() * whole.GetHeight());  // no gap and no overlap
      });
}

}  // namespace
}  // namespace Vantor

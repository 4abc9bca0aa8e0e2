/*
 * Plays scripted mouse input to a window with three tabs and checks which tab is current, which
 * page shows, how the tabs share a narrow frame and what menus and commands they give. Layout
 * writes the window as text, Play runs the script on it, and two callbacks look at the live
 * window, the first before the script and the second after it. What Play returns is the log of
 * commands, such as tabs:2.
 */
#include <set>
#include <tuple>

#include "framework/controls/CTabPane.h"
#include "framework/controls/CTabbedFrame.h"
#include "framework/draw/CDrawTools.h"
#include "framework/menus/CMenu.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

class TabbedFrameTest : public ControlsTest {
 protected:
  // keys goes in right after case_id, so it has to be empty or begin with a comma. The panes get
  // the ids 1 to 3, and case_id 1 starts with the first.
  static std::string Layout(const std::string& keys) {
    std::string tabs;
    const char* const icons[] = {"Eye", "New", "Trash"};
    const char* const titles[] = {"Planes", "A longer title", "Measure"};
    for (int i = 0; i < 3; ++i) {
      tabs += "CTabbedPane(width: 240, height: 60, view_id: '" + std::to_string(i + 1) +
              "', title: '" + titles[i] + "', icon: '" + icons[i] + ".png') { CStaticText(text: '" +
              titles[i] + "'); }";
    }
    return "CTabbedFrame(view_id: 'tabs', placement: place_offscreen, case_id: '1'" + keys + ") {" +
           tabs + "}";
  }
  static std::string CurrentTitle(CTabbedFrame& frame) {
    CTabbedPane* tab = frame.GetCurrentTab();
    return tab ? std::string(tab->GetTitle().GetUTF8()) : "";
  }
};

TEST_F(TabbedFrameTest, ShowsTheTabThatIsPressed) {
  for (const auto& [style, second, name] :
       {std::tuple{"", "80 20", "controls-tabs"},
        std::tuple{", tab_style: kTabStyle_IconBar", "48 22", "controls-icon-tabs"}}) {
    // The second tab is pressed twice, by press and release and again by the click at the end, yet
    // the log must hold tabs:2 once: pressing the current tab sends nothing more.
    const std::string press = std::string("move ") + second + "\npress\nwait 50" +
                              Shot(std::string(name) + "-pressed") + "release\nmove 200 90" +
                              Shot(name);
    EXPECT_EQ(Play(Layout(style), press + "click " + second, {},
                   [](Window& window) {
                     auto* frame = window.Find<CTabbedFrame>("tabs");
                     EXPECT_EQ(CurrentTitle(*frame), "A longer title");
                     EXPECT_TRUE(window.Find<CPane>("2")->IsShown());
                     EXPECT_FALSE(window.Find<CPane>("1")->IsShown());
                   }),
              "tabs:2");
  }
}

// The light edge of the body goes on beside the current tab, but not to the left of the first.
TEST_F(TabbedFrameTest, StandsOnTheEdgeOfTheBody) {
  for (const auto& [script, edge] : {std::pair{"", "..#"}, {"click 80 20", "###"}}) {
    Play(Layout(""), script + Shot("controls-first-tab"));
    const SavedPicture picture("controls-first-tab");
    std::string seen;
    // One sign for each place in row 26, # for white: ..# means no light edge at 11 and 12 while
    // the first tab is current, ### that it is there once the second is.
    for (const int x : {11, 12, 240}) seen += picture.At(x, 26) == 0xFFFFFF ? '#' : '.';
    EXPECT_EQ(seen, edge) << script;
  }
}

TEST_F(TabbedFrameTest, GoesOnToTheNextWhenATabGoes) {
  Play(Layout(""), "", {}, [](Window& window) {
    auto* frame = window.Find<CTabbedFrame>("tabs");
    frame->SelectTab(2);
    frame->SetTabShown(frame->GetTab(2), false);
    EXPECT_EQ(CurrentTitle(*frame), "Planes");
    frame->SetTabShown(frame->GetTab(1), false);
    EXPECT_EQ(CurrentTitle(*frame), "Measure");
    frame->SetTabShown(frame->GetTab(3), false);
    EXPECT_EQ(frame->GetCurrentTab(), nullptr);
    // One entry for SelectTab and one for each current tab that was hidden. The number stays 2
    // while the current tab is 1, then 3, then none, so it is not the tab's number.
    EXPECT_EQ(window.log, "tabs:2, tabs:2, tabs:2, tabs:2");
  });
}

// All tabs can be seen and reached however narrow the frame is.
TEST_F(TabbedFrameTest, SqueezesItsTabs) {
  Play(Layout(""), "wait 100" + Shot("controls-tabs-squeezed"), [](Window& window) {
    auto* frame = window.Find<CTabbedFrame>("tabs");
    frame->SetSize(120, 80);
    for (const std::uint32_t current : {1, 2, 3}) {
      frame->SelectTab(current);
      std::set<const CTabbedPane*> found;
      for (std::int32_t x = 0; x < 120; ++x) found.insert(frame->FindTabAt({x, 10}));
      found.erase(nullptr);
      EXPECT_EQ(found.size(), 3U);
      EXPECT_LE(frame->GetTab(3)->GetTabRect().right, 118);
    }
  });
}

TEST_F(TabbedFrameTest, LiesBehindItsTabs) {
  for (const char* style : {"", ", tab_style: kTabStyle_IconBar"}) {
    Play(Layout(style), "", {}, [](Window& window) {
      auto* tab = window.Find<CPane>("1");
      EXPECT_EQ(tab->GetFrame(), window.Find<CPane>("tabs")->GetInterior(0));
      CPoint origin;
      EXPECT_EQ(tab->GetBackgroundBrush(origin), CDrawTools::Get()->GetTabBrush());
      EXPECT_EQ(origin, -tab->GetFrame().GetTopLeft());
    });
  }
}

TEST_F(TabbedFrameTest, OpensTheMenuOfATab) {
  CMenu menu(CMenuID("menu"), kMenuItem_EnabledByDefault);
  // The command has the same name as the frame, so in the log a choice from the menu is told from
  // a pressed tab by the missing :2.
  new CCommandItem(&menu, "Options", CCommandID("tabs"), kMenuItem_EnabledByDefault);
  const auto prepare = [&menu](Window& window) {
    window.Find<CTabbedPane>("1")->SetOptionMenu(&menu);
  };
  EXPECT_EQ(Play(Layout(""), "click 245 20\nwait 50" + Shot("controls-tab-menu") + "click 250 35",
                 prepare),
            "tabs");
  // Pressing a tab may delete the whole frame.
  Play(Layout(""), "click 80 20", [](Window& window) {
    // Nothing is compared here: the click just has to get through, although its own command
    // deletes the frame while the press is still being handled.
    window.answer = [&window](const std::string&) { delete window.Find<CPane>("tabs"); };
  });
}

TEST_F(TabbedFrameTest, KnowsPanelsWithoutADock) {
  Play(
      "CTabPane(); CTabPane(view_id: 'own'); CTabEnclosurePane(view_id: 'e', height: 20, "
      "enclosure_index: 3);",
      "", {}, [](Window& window) {
        auto* pane = dynamic_cast<CTabPane*>(window.GetSubview(0));
        // An index also gives a panel its id, kTabPane plus 4, unless the layout has named it: own
        // can still be found afterwards.
        pane->SetIndex(4);
        EXPECT_FALSE(pane->IsVisible());
        EXPECT_EQ(pane->GetID().GetValue(), kTabPane.GetValue() + 4);
        window.Find<CTabPane>("own")->SetIndex(4);
        EXPECT_NE(window.Find<CTabPane>("own"), nullptr);
        EXPECT_EQ(window.Find<CTabEnclosurePane>("e")->GetIndex(), 3U);
        EXPECT_EQ(window.Find<CPane>("e")->GetBounds().GetWidth(), 206);
      });
}

}  // namespace
}  // namespace Vantor

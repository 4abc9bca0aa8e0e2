// A scroller, its bars and the pane in it, in a window that a user works in.
#include "framework/panes/CScrollBar.h"
#include "framework/panes/CScroller.h"
#include "framework/panes/CSizeBox.h"
#include "tests/framework/panes/StripedPane.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

using ScrollerTest = ControlsTest;
using Window = ControlsTest::Window;

// 200 x 150 pixels at (10, 10); the pane in it shows 184 x 134 of 600 x 500.
std::string Scroller(const std::string& keys = "", const std::string& width = "600") {
  // `keys` is spliced in right behind the view options, so it is either empty or starts with a
  // comma. Each bar takes 16 pixels off the pane, which leaves scroll positions up to 600 - 184 =
  // 416 and 500 - 134 = 366.
  return "CScroller(view_id: 'scroller', width: 200, height: 150, view_options: kView_Target" +
         keys +
         ") { CScrollPane(view_id: 'pane', frame_interior: kInterior_ScrollerPane, "
         "view_options: kView_Bullseye, view_binding: kBind_Sizeable + kBind_Scrollable, "
         "view_bounds_width: " +
         width + ", view_bounds_height: 500); }";
}

TEST_F(ScrollerTest, FollowsTheUser) {
  const struct {
    const char* script;
    // Where the pane stands once the script is through. A line is 16 pixels and a wheel notch
    // moves 48; a page leaves 16 pixels of the old view in sight, so it is 184 - 16 = 168 across
    // and 134 - 16 = 118 down. Two pages down and one up therefore end at 118.
    CPoint position;
  } cases[] = {
      {"click 202 152", {0, 0}},  // the grip of a window that can't be resized
      {"click 186 152", {16, 0}},
      {"click 150 152", {168, 0}},
      {"drag 202 40 202 400 5", {0, 366}},
      {"move 50 50\nwheel -1", {0, 48}},
      {"move 202 50\nwheel -1", {0, 48}},  // over a bar, too
      {"move 50 50\nhold Shift\nwheel -1\nlet Shift", {48, 0}},
      {"click 50 50\nkey End", {416, 366}},
      {"click 50 50\nkey PageDown\nkey PageDown\nkey PageUp", {0, 118}},
      {"click 50 50\nkey End\nkey Home", {0, 0}},
  };
  for (const std::string style : {"", ", scrollbar_style: kScrollbarStyle_Outline"}) {
    for (const auto& [script, position] : cases) {
      Play(Scroller(style), script, {}, [&](Window& window) {
        const auto* scroller = window.Find<CScroller>("scroller");
        const CPoint present = window.Find<CScrollPane>("pane")->GetScrollPosition();
        // The exact positions hold for the default bars; with the outlined ones only the agreement
        // of pane and bars is checked.
        if (style.empty()) {
          EXPECT_EQ(present, position) << script;
        }
        EXPECT_EQ(scroller->GetHorizontalBar()->GetValue(), present.x) << script;
        EXPECT_EQ(scroller->GetVerticalBar()->GetValue(), present.y) << script;
      });
    }
  }
}

TEST_F(ScrollerTest, HidesBarsWithoutUse) {
  const auto check = [](Window& window) {
    auto* scroller = window.Find<CScroller>("scroller");
    auto* pane = window.Find<CScrollPane>("pane");
    const auto bars = [&] {
      return std::string(scroller->FindSubview(kScrollerHorizontalBar, false)->IsShown() ? "x"
                                                                                         : "") +
             (scroller->FindSubview(kScrollerVerticalBar, false)->IsShown() ? "y" : "") +
             (scroller->GetSizeBox()->IsShown() ? "+" : "");
    };
    EXPECT_EQ(bars(), "y+");
    EXPECT_EQ(pane->GetFrame(), (CRect{0, 0, 184, 150}));
    // Beside the vertical bar only 184 of the 190 pixels fit, and under a horizontal one only 134
    // of the 140, so each bar would be the reason for the other. Without both, 200 x 150 is
    // enough.
    pane->SetContentRect({0, 0, 190, 140}, true);  // would fit without the bar that it needs
    EXPECT_EQ(bars(), "");
    EXPECT_EQ(pane->GetFrame(), (CRect{0, 0, 200, 150}));
    // 160 exceeds 150, which brings back the vertical bar; that leaves 184 for a width of 190 and
    // so calls for the horizontal one.
    pane->SetContentRect({0, 0, 190, 160}, true);  // one bar takes the room that the other one had
    EXPECT_EQ(bars(), "xy+");
    EXPECT_EQ(pane->GetFrame(), (CRect{0, 0, 184, 134}));
    scroller->ResizeFrameBy({0, 0, 100, 100});
    EXPECT_EQ(bars(), "");
    EXPECT_EQ(pane->GetFrame(), (CRect{0, 0, 300, 250}));
  };
  Play(Scroller(", scroller_attributes: kScroller_AllControls + kScroller_AutoHideScrollBars",
                "100"),
       "", {}, check);
}

TEST_F(ScrollerTest, KeepsGapsAndAFrame) {
  Play(Scroller(", scroller_attributes: kScroller_XBar + kScroller_YBar + kScroller_WellFrame, "
                "scrollbar_style: kScrollbarStyle_TrestleMini, scroller_gap_left: 50"),
       Shot("scroller-mini"), {}, [](Window& window) {
         auto* scroller = window.Find<CScroller>("scroller");
         // The frame takes 2 pixels a side and these bars 9, so the pane ends at 200 - 2 - 9 = 189
         // and 150 - 2 - 9 = 139. The gap moves the start of the horizontal bar from 2 to 52.
         EXPECT_EQ(window.Find<CScrollPane>("pane")->GetFrame(), (CRect{2, 2, 189, 139}));
         EXPECT_EQ(scroller->FindSubview(kScrollerHorizontalBar, false)->GetFrame(),
                   (CRect{52, 139, 189, 148}));
         EXPECT_EQ(scroller->GetInterior(kInterior_ScrollerGapLeft), (CRect{2, 139, 52, 148}));
       });
}

// A native control ends where the pane ends, for the eye and for the mouse.
TEST_F(ScrollerTest, CutsOffNativeControls) {
  std::string layout = Scroller();
  // The last semicolon ends the pane, so the block that replaces it makes the button a child of
  // the pane.
  layout.replace(layout.rfind(';'), 1,
                 " { CPushButton(view_id: 'button', width: 100, height: 40, "
                 "view_binding: kBind_FixedTopLeft); }");
  const auto scroll = [](Window& window) {
    // This puts the button at (-20, -10) to (80, 30) in the window, while the pane begins at (10,
    // 10). The three clicks all lie in that rectangle, but only (40, 15) is in the pane as well.
    window.Find<CScrollPane>("pane")->ScrollTo({30, 20}, true);
  };
  EXPECT_EQ(Play(layout, "click 40 5\nclick 40 15\nclick 5 15" + Shot("scrolled-button"), scroll),
            "button");
  const SavedPicture picture("scrolled-button");
  const std::uint32_t background = picture.At(390, 290);
  int strays = 0;
  for (int i = 0; i < 60; ++i) {
    // Row 9 and column 9 are the pixels just outside the pane's top and left edges.
    strays += (picture.At(i, 9) != background) + (picture.At(9, i) != background);
  }
  EXPECT_EQ(strays, 0);
  EXPECT_NE(picture.At(40, 12), background);
}

// A scrolling pane inside another one has nothing to do with the bars.
TEST_F(ScrollerTest, BelongsToTheOuterPane) {
  Play(Scroller(), "", {}, [](Window& window) {
    auto* pane = window.Find<CScrollPane>("pane");
    new CScrollPane(pane, {0, 0, 50, 50}, 0, kBind_Scrollable, 70, 70, CObjID("inner"));
    EXPECT_EQ(window.Find<CScroller>("scroller")->GetScrollPane(), pane);
    // Two lines down and one up make 16 + 16 - 16 = 16, and the delta further below is added in
    // pixels: (0, 16) + (3, 7) = (3, 23).
    window.Find<CScroller>("scroller")->ScrollLineDown();
    window.Find<CScroller>("scroller")->ScrollLineDown();
    window.Find<CScroller>("scroller")->ScrollLineUp();
    EXPECT_EQ(pane->GetScrollPosition(), (CPoint{0, 16}));
    window.Find<CScroller>("scroller")->HandleScrollDelta({}, {3, 7});
    EXPECT_EQ(pane->GetScrollPosition(), (CPoint{3, 23}));
    delete pane;
    // With the pane gone, the update has to leave the bar an empty range.
    window.Find<CScroller>("scroller")->UpdateScrollBars();
    EXPECT_EQ(window.Find<CScroller>("scroller")->GetVerticalBar()->GetMaximum(), 0);
  });
}

}  // namespace
}  // namespace Vantor

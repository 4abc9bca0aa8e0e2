/*
 * Puts a bar between two panes, moves it by mouse scripts or by calls, and checks how the panes
 * share the room. Most results are the two widths as text, such as "70 130", with a dash for a
 * hidden pane. The bar is 7 pixels thick and the panes have 200 between them, so a change on one
 * side has to show on the other.
 */
#include "framework/controls/CSizeBar.h"
#include "framework/panes/CFramePane.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

class SizeBarTest : public ControlsTest {
 protected:
  // 100 pixels on the left (from x = 10), the bar, 100 pixels on the right.
  static std::string Layout(const std::string& keys) {
    // The keys land inside the bar's own list of attributes, so they have to begin with a comma or
    // be empty.
    return "CPane(placement: place_row, spacing: 0) {"
           "CFramePane(view_id: 'a', width: 100, height: 80, frame_style: kFrameIn3D);"
           "CVerticalSizeBar(view_id: 'bar', height: 80, left_id: 'a', right_id: 'b'" +
           keys + ");" +
           "CFramePane(view_id: 'b', width: 100, height: 80, frame_style: kFrameIn3D); }";
  }
  static std::string Widths(Window& window) {
    const auto width = [&window](const char* id) {
      auto* pane = window.Find<CPane>(id);
      return pane->IsVisible() ? std::to_string(pane->GetFrame().GetWidth()) : "-";
    };
    return width("a") + " " + width("b");
  }
  // The widths are read in the last callback, while the window still exists, and carried out in a
  // string; the log of Play isn't used.
  static std::string WidthsAfter(const std::string& keys, const std::string& script) {
    std::string widths;
    Play(Layout(keys), script, {}, [&widths](Window& window) { widths = Widths(window); });
    return widths;
  }
  // The bar starts at x = 110 in the window, so 113 is on it. A distance of -30 gives "drag 113 40
  // 83 40 4"; the line break at the end lets another command follow.
  static std::string Drag(int distance) {
    return "drag 113 40 " + std::to_string(113 + distance) + " 40 4\n";
  }
};

TEST_F(SizeBarTest, DragsItsNeighbours) {
  const std::string soft = ", limit_kind: kSizeBar_LimitSoft, left_min: 60";
  const std::string hard = ", limit_kind: kSizeBar_LimitHard, left_min: 60";
  // With a least width of 60, the hard limit stops the left pane there: -80 would leave 20 and
  // gives 60. The soft one lets it close once less than half is left: -65 leaves 35 and goes back
  // to 60, -75 leaves 25 and hides the pane. In the last case the right pane wants 400, gets all
  // 200, and the left one closes.
  const struct {
    std::string keys;
    int distance;
    const char* widths;
  } cases[] = {
      {"", -30, "70 130"},
      {"", -150, "- 200"},
      {"", 150, "200 -"},
      {hard, -80, "60 140"},
      {soft, -33, "60 140"},  // drawn to the least size
      {soft, -65, "60 140"},  // more than half of it
      {soft, -75, "- 200"},
      {soft, -92, "- 200"},
      // Sizes that don't both fit: the bar stays between its neighbours.
      {hard + ", right_min: 400", -20, "- 200"},
  };
  for (const auto& [keys, distance, widths] : cases) {
    EXPECT_EQ(WidthsAfter(keys, Drag(distance)), widths) << keys << distance;
  }
}

TEST_F(SizeBarTest, LiesAcrossToo) {
  Play(
      "CPane(placement: place_column, spacing: 0) {"
      "CPane(view_id: 'a', width: 80, height: 100);"
      "CHorizontalSizeBar(view_id: 'bar', width: 80, top_id: 'a', bottom_id: 'b',"
      " limit_kind: kSizeBar_LimitHard, bottom_min: 60, snap_direction: kHorizontalSizeBar_SnapUp);"
      "CPane(view_id: 'b', width: 80, height: 100); }",
      "drag 40 113 40 193 4", {}, [](Window& window) {
        // The drag of 80 would leave the lower pane 20 of its 100. Its limit keeps 60, so the
        // upper one ends at 140, the bar takes 140 to 147 and the lower pane 147 to 207.
        EXPECT_EQ(window.Find<CPane>("a")->GetFrame(), (CRect{0, 0, 80, 140}));
        EXPECT_EQ(window.Find<CPane>("b")->GetFrame(), (CRect{0, 147, 80, 207}));
        auto* bar = window.Find<CSizeBar>("bar");
        bar->ToggleSnap();
        EXPECT_TRUE(bar->IsSnapped());
        EXPECT_EQ(bar->GetPosition(), 0);
      });
}

TEST_F(SizeBarTest, TakesItsDirectionFromTheLayout) {
  // The bar gets no size here, so its frame shows the default: 7 across and 11 along. In both
  // directions left_id names the pane that comes first, which is the upper one in a column.
  const struct {
    const char* direction;
    const char* placement;
    CRect bar;
    CRect left;  // when the bar is at 30
  } cases[] = {
      {"kSizeBar_Vertical", "place_row", {50, 0, 57, 11}, {0, 0, 30, 50}},
      {"kSizeBar_Horizontal", "place_column", {0, 50, 11, 57}, {0, 0, 50, 30}},
  };
  for (const auto& [direction, placement, bar, left] : cases) {
    Play("CPane(placement: " + std::string(placement) +
             ", spacing: 0, child_horizontal: align_left, child_vertical: align_top) {"
             "CPane(view_id: 'a', width: 50, height: 50);"
             "CSizeBar(view_id: 'bar', left_id: 'a', right_id: 'b', snap_direction: "
             "kSizeBar_SnapLeft, orientation: " +
             direction + "); CPane(view_id: 'b', width: 50, height: 50); }",
         "", {}, [&bar = bar, &left = left](Window& window) {
           auto* sizeBar = window.Find<CSizeBar>("bar");
           EXPECT_EQ(sizeBar->GetFrame(), bar);
           sizeBar->SetPosition(30);
           EXPECT_EQ(window.Find<CPane>("a")->GetFrame(), left);
           sizeBar->ToggleSnap();
           EXPECT_EQ(sizeBar->GetPosition(), 0);
           EXPECT_FALSE(window.Find<CPane>("a")->IsVisible());
         });
  }
}

TEST_F(SizeBarTest, Snaps) {
  const std::string snap = ", snap_direction: kVerticalSizeBar_SnapRight, animated: true";
  // Waits for the animation to end. By then the bar is at 210 to 217 in the window, which is why
  // the next double click goes to 213.
  const std::string twice = "doubleclick 113 40\nwait 1000\n";
  EXPECT_EQ(WidthsAfter(snap, twice), "200 -");
  EXPECT_EQ(WidthsAfter(snap, twice + "doubleclick 213 40" + Shot("controls-size-bar")), "100 100");
  EXPECT_EQ(WidthsAfter(snap, Drag(150) + "wait 1000\ndoubleclick 213 40"), "100 100");

  // There is less room than before when it comes back.
  Play(Layout(snap), twice, {}, [](Window& window) {
    // Leaves 40 pixels for both panes, with the bar still at the right end. Giving the right pane
    // its former 100 would put the bar at 40 - 100 = -60; it has to stop at 0, with the left pane
    // hidden.
    window.Find<CPane>("a")->SetFrame({0, 0, 40, 80});
    window.Find<CPane>("bar")->SetFrame({40, 0, 47, 80});
    window.Find<CPane>("b")->SetFrame({47, 0, 47, 80});
    window.Find<CSizeBar>("bar")->ToggleSnap();
    EXPECT_EQ(Widths(window), "- 40");
    EXPECT_EQ(window.Find<CSizeBar>("bar")->GetPosition(), 0);
  });
}

// The bar has gone with the mouse, which then presses it again at once.
TEST_F(SizeBarTest, IsDraggedAgainAtOnce) {
  // The second drag starts where the first one let go: 30 and then 20 make 150 and 50.
  const std::string twice = Drag(30) + "drag 143 40 163 40 4\n";
  EXPECT_EQ(WidthsAfter("", twice), "150 50");
  // Now a double click would snap, so two quick presses 30 pixels apart must count as two drags.
  // Below, both presses are at 113 with a slip of 2 pixels between them, and the bar does snap.
  const std::string snap = ", snap_direction: kVerticalSizeBar_SnapRight";
  EXPECT_EQ(WidthsAfter(snap, twice), "150 50");
  // A double click by an unsteady hand.
  EXPECT_EQ(WidthsAfter(snap, "drag 113 40 115 40 1\nclick 113 40"), "200 -");
}

// The answer is set before the script runs and deletes the right pane while the bar is in use. No
// result is compared: the test is that the drag gets to its end with a neighbor gone.
TEST_F(SizeBarTest, MayLoseANeighbourInADrag) {
  Play(Layout(""), Drag(-50), [](Window& window) {
    window.answer = [&window](const std::string&) { delete window.Find<CPane>("b"); };
  });
}

}  // namespace
}  // namespace Vantor

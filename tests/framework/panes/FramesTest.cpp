// Panes that hold others: frames, inserts in them, and cases of which one shows.
#include "framework/panes/CEditString.h"
#include "framework/panes/CFrameInsert.h"
#include "framework/panes/CFramePane.h"
#include "framework/panes/CSwitchPane.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

using FramesTest = ControlsTest;
using Window = ControlsTest::Window;

// On the left 10 pixels are asked for and the line takes 2, so 8 are left: 4 outside it (outer 4,
// inner 6) and 4 inside (interior 10). At the top 5 less 2 leaves 3, of which 2 go outside. The
// right side asks for 0, but the line still takes its 2, so the interior ends at 98.
TEST_F(FramesTest, LieInTheMiddleOfTheirSides) {
  const CRect all = {0, 0, 100, 80};
  const auto rects = CFramePane::ComputeFrameRects(kFrameScrollerWell, {10, 5, 0, 2}, all);
  EXPECT_EQ(rects.outer, (CRect{4, 2, 100, 80}));  // an odd pixel stays outside
  EXPECT_EQ(rects.inner, (CRect{6, 4, 98, 78}));
  EXPECT_EQ(rects.interior, (CRect{10, 5, 98, 78}));
}

TEST_F(FramesTest, GiveTheirSidesToTheLayout) {
  Play(
      "CFramePane(view_id: 'plain') { CPane(width: 30, height: 24); }"
      "CFramePane(view_id: 'framed', frame_style: kFrameSolidDark, frame_size: 10)"
      " { CPane(width: 30, height: 24); }"
      "CFramePane(view_id: 'tight', frame_style: kFrameSolidDark, frame_size: 10, margin: 0)"
      " { CPane(width: 30, height: 24); }"
      "CFramePane(view_id: 'wide', frame_style: kFrameSolidDark, margin_width: 3)"
      " { CPane(width: 30, height: 24); }",
      "", {}, [](Window& window) {
        // A child of 30 by 24 with 10 on each side makes 50 by 44. A margin of 0 wins over
        // frame_size, so 'tight' is as small as its child. 'wide' has its margin of 3 at left and
        // right, while top and bottom, for which the layout names none, still get 1 each.
        const struct {
          const char* id;
          CPoint size;
          CPoint child;
        } cases[] = {{"plain", {30, 24}, {0, 0}},
                     {"framed", {50, 44}, {10, 10}},
                     {"tight", {30, 24}, {0, 0}},
                     {"wide", {36, 26}, {3, 1}}};
        for (const auto& [id, size, child] : cases) {
          const auto* frame = window.Find<CFramePane>(id);
          EXPECT_EQ((CPoint{frame->GetBounds().GetWidth(), frame->GetBounds().GetHeight()}), size)
              << id;
          EXPECT_EQ(frame->GetSubview(0)->GetFrame().GetTopLeft(), child) << id;
        }
        const auto* framed = window.Find<CFramePane>("framed");
        // The bottom insert has the whole strip below the content, corners included: 50 wide, from
        // 44 - 10 = 34 down.
        EXPECT_EQ(framed->GetInterior(kInterior_FrameInsertBottom), (CRect{0, 34, 50, 44}));
        // Here it is the room inside the frame, just the 30 by 24 that the child asked for.
        EXPECT_EQ(framed->GetInterior(7), (CRect{10, 10, 40, 34}));
      });
}

TEST_F(FramesTest, MakeRoomForInserts) {
  const std::string picture = Shot("frames");
  Play(
      "CFramePane(view_id: 'group', frame_style: kFramePrimaryGroup, frame_size: 6, "
      "frame_size_top: 16, width: 160, height: 60) {"
      " CFrameInsert(frame_interior: kInterior_FrameInsertTop, vertical: align_top, "
      "margin_left: 10) { CStaticText(text: 'Planes'); } }"
      "CFramePane(frame_style: kFrameScrollerWell, width: 160, height: 30);"
      "CFramePane(frame_style: kFrameEtched, width: 160, height: 30);"
      "CFramePane(frame_style: kFramePlacard, width: 160, height: 30);",
      picture, {}, [](Window& window) {
        // The size for the top replaces the general 6 on that side alone; the order is left, top,
        // right, bottom.
        EXPECT_EQ(window.Find<CFramePane>("group")->GetFrameSizes(), (CRect{6, 16, 6, 6}));
        Looks looks;
        LookAt("frames", window, looks);
        // A letter stands for one look, given out in the order in which looks first turn up. The
        // repeated c says that the last two panes, etched and placard, look the same.
        EXPECT_EQ(looks.Take(), "abcc");
      });
}

// What is clicked in them has the keyboard, and the Tab key comes by.
TEST_F(FramesTest, PassTheKeyboardOn) {
  for (const std::string pane :
       {"CPane(", "CGridPane(cell_size_x: 200, cell_size_y: 80", "CScrollPane(", "CScalePane("}) {
    // The names that end in a bracket have no arguments yet, so the width follows directly; the
    // others need a comma before it. The default button 'ok' stands outside the pane, ready to
    // catch an Enter that no focused button answers.
    const std::string layout =
        "CPushButton(view_id: 'ok', button_label: 'OK', default_button: true);" + pane +
        (pane.back() == '(' ? "" : ", ") +
        "width: 200, height: 80) { CEditString(view_id: 'field', width: 100, height: 20);"
        " CPushButton(view_id: 'button', width: 100, height: 20); }";
    // The click puts the keyboard into the field and Tab moves it to 'button'. If Tab got stuck in
    // the pane, Enter wouldn't reach that button and its name would be missing from the log.
    Play(layout, "click 60 60\ntype abc\nkey Tab\nkey Enter", {}, [&](Window& window) {
      EXPECT_EQ(std::string(window.Find<CEditString>("field")->GetText().GetUTF8()), "abc") << pane;
      EXPECT_NE(window.log.find("button"), std::string::npos) << pane << window.log;
    });
  }
}

// Case numbers start at 1 and pass over children that are no CCasePane: 'one' is 1, 'two' is 2 and
// 'three' is 3, though 'other' lies between the first two. That plain pane shows whichever case is
// chosen.
TEST_F(FramesTest, ShowOneCase) {
  Play(
      "CSwitchPane(view_id: 'switch', case_id: 'two') {"
      " CCasePane(view_id: 'one', title: '$$$/Test/One=First') { CPane(width: 20, height: 10); }"
      " CPane(view_id: 'other', width: 20, height: 10);"
      " CCasePane(view_id: 'two') { CPane(width: 20, height: 10); }"
      " CCasePane(view_id: 'three') { CPane(width: 20, height: 10); } }",
      "", {}, [](Window& window) {
        auto* pane = window.Find<CSwitchPane>("switch");
        // Lists the visible panes in layout order, with a space after each, hence the one at the
        // end of the expected strings.
        const auto shown = [&] {
          std::string result;
          for (const char* id : {"one", "other", "two", "three"}) {
            if (window.Find<CPane>(id)->IsVisible()) result += id + std::string(" ");
          }
          return result;
        };
        EXPECT_EQ(shown(), "other two ");
        EXPECT_EQ(pane->GetCurrentCasePosition(), 2U);
        // The title is what follows the equals sign; the key in front of it isn't shown.
        EXPECT_EQ(std::string(pane->GetCaseByIndex(1)->GetTitle().GetUTF8()), "First");
        pane->SetCurrentCaseAtPosition(3);
        EXPECT_EQ(shown(), "other three ");
        EXPECT_TRUE(pane->GetCurrentCaseID().IsNamed("three"));
        // The ID does exist in the pane, but not as a case, so the case shown before is hidden and
        // none takes its place.
        pane->SetCurrentCase(CObjID("other"));  // no case
        EXPECT_EQ(shown(), "other ");
        EXPECT_EQ(pane->GetCurrentCase(), nullptr);
        // There are three cases, so 4 is one past the last and gives null instead of failing.
        EXPECT_EQ(pane->GetCaseByIndex(4), nullptr);
      });
}

}  // namespace
}  // namespace Vantor

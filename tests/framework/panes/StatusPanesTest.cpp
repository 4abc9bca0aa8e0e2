// Progress bars, the size box, tips and panes around foreign windows.
#include "framework/menus/CMenu.h"
#include "framework/menus/MenuMessages.h"
#include "framework/panes/CMDIPane.h"
#include "framework/panes/CProgressBar.h"
#include "framework/panes/CSizeBox.h"
#include "framework/panes/CSystemPane.h"
#include "framework/panes/CSystemProgress.h"
#include "framework/window/CTimer.h"
#include "framework/window/CTipWindow.h"
#include "platform/Clock.h"
#include "platform/Controls.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

using StatusPanesTest = ControlsTest;
using Window = ControlsTest::Window;

// The colours of the middle row of a pane, as runs.
std::vector<std::pair<std::uint32_t, int>> RunsOf(Window& window, const CPane& pane) {
  // Redraws first so that the picture holds the latest state of the pane. A half-filled bar 101
  // wide then gives two runs, 51 and 50 pixels long.
  window.RedrawContent();
  const Platform::Raster picture = Platform::ClientPicture(window.GetHandle());
  // The picture covers the whole client area, so the bounds of the pane must be turned into window
  // coordinates before they can index it.
  const CRect rect = pane.LocalToContext(pane.GetBounds());
  const int y = (rect.top + rect.bottom) / 2;
  std::vector<std::pair<std::uint32_t, int>> runs;
  for (int x = rect.left; x < rect.right; ++x) {
    // The mask drops the top byte, so pixels that differ in nothing but that byte fall into one
    // run.
    const std::uint32_t color = picture.Row(y)[x] & 0xFFFFFF;
    if (runs.empty() || runs.back().first != color) runs.emplace_back(color, 0);
    ++runs.back().second;
  }
  return runs;
}

TEST_F(StatusPanesTest, ProgressFillsTheBar) {
  Play(
      "CProgressBar(view_id: 'bar', width: 101, height: 10);"
      "CSystemProgress(view_id: 'system', width: 104);"
      "CProgressBar(view_id: 'hiding', width: 50, height: 10, progress_auto_hide: true);"
      "CSystemProgress(view_id: 'stripes');",
      "", {}, [](Window& window) {
        auto* bar = window.Find<CProgressBar>("bar");
        // Half of 101 is 50.5, and the filled part gets the odd pixel: 51. Progress beyond the
        // end, such as 1.7, is cut to 1, which leaves one colour across the row.
        bar->SetProgress(0.5, false);
        const auto half = RunsOf(window, *bar);
        ASSERT_EQ(half.size(), 2U);
        EXPECT_EQ(half[0].second, 51);
        bar->SetProgress(1.7, false);
        EXPECT_EQ(bar->GetProgress(), 1);
        EXPECT_EQ(RunsOf(window, *bar).size(), 1U);

        auto* system = window.Find<CSystemProgress>("system");
        // An eighth of 104 is 13, the length of the third run. Two runs lie before it and two
        // behind it.
        system->SetProgress(0.125, false);
        const auto eighth = RunsOf(window, *system);
        ASSERT_EQ(eighth.size(), 5U);
        EXPECT_EQ(eighth[2].second, 13);

        auto* hiding = window.Find<CProgressBar>("hiding");
        hiding->SetProgress(0.5, false);
        EXPECT_EQ(RunsOf(window, *hiding).size(), 2U);
        hiding->SetProgress(1, false);
        EXPECT_EQ(RunsOf(window, *hiding).size(), 1U);

        // The stripes move no faster than 20 times a second, and come round.
        auto* stripes = window.Find<CSystemProgress>("stripes");
        // A progress of -1 asks for the moving stripes. They step when this is called after enough
        // time, so each report passes time first and then looks at the row.
        const auto report = [&](int milliseconds) {
          Platform::PassTime(milliseconds);
          stripes->SetProgress(-1, false);
          return RunsOf(window, *stripes);
        };
        report(0);
        const auto first = report(60);
        // The shortest step takes 1000 / 20 = 50 ms. After 30 ms the picture is still the same;
        // another 30 ms make 60, and the stripes have moved.
        EXPECT_EQ(report(30), first);
        EXPECT_NE(report(30), first);
        hiding->SetProgress(0.8, false);
        system->SetProgress(0.6, false);
        bar->SetProgress(0.3, false);
        window.RedrawContent();
        SavePicture("progress", Platform::ClientPicture(window.GetHandle()));
        // With the move above, these six and the last report make eight steps after the first
        // picture, and the pattern is back where it was.
        for (int i = 0; i < 6; ++i) report(60);
        EXPECT_EQ(report(60), first);
      });
}

// How often a tip has come up.
class TipCount : public CTimer {
 public:
  // Starts at once, so a tip is seen from the moment the counter exists. Play's third argument
  // creates it before the script runs.
  explicit TipCount(CWindow* window) : CTimer(0.01, window) { Start(); }
  int Get() const { return count_; }

 protected:
  void Fire(double, double) override {
    HWND shown = nullptr;
    for (const Platform::TopLevelWindow& window : Platform::VisibleWindows()) {
      // A longer class name is cut at 31 characters and then can't match, and a failed call leaves
      // the empty string. Building a u16string compares the characters rather than two pointers.
      char16_t name[32]{};
      GetClassNameW(window.window, name, 32);
      if (name == std::u16string(TOOLTIPS_CLASSW)) shown = window.window;
    }
    // Counts changes, not sightings: none, A, A, none, A gives 2. A tip that stays up counts once,
    // and one that returns in the same window counts again, provided a tick fell into the gap.
    if (shown && shown != shown_) ++count_;
    shown_ = shown;
  }

 private:
  HWND shown_ = nullptr;
  int count_ = 0;
};

TEST_F(StatusPanesTest, TipsComeWhenTheMouseRests) {
  const std::string layout =
      "CPane(view_id: 'first', width: 100, height: 20, view_tip: 'Draws a plane by its corners');"
      "CPushButton(view_id: 'second', button_label: 'Apply', view_tip: 'Another one');"
      "CPane(view_id: 'plain', width: 100, height: 20);"
      "CPushButton(button_label: 'Off', view_disabled: true, view_tip_disabled: 'Not now');";
  // The scripts reach the four panes by their height: 20 is first, 48 second, 80 the one without a
  // tip and 110 the disabled button, which shows its other text. Resting for 100 is too short for
  // a tip and 1000 is enough. After a key the tip comes again once the mouse moves, hence 2, but
  // after a click resting brings no second one.
  const struct {
    const char* script;
    int tips;
  } cases[] = {
      {"move 20 20\nmove 25 20\nwait 100", 0},
      {"move 20 20\nmove 25 20\nwait 1000", 1},
      {"move 20 20\nwait 1000", 1},
      {"move 20 48\nmove 25 48\nwait 1000", 1},
      {"move 20 20\nwait 1000\nmove 20 80\nwait 1000", 1},
      {"move 20 110\nwait 1000", 1},
      {"move 20 20\nwait 1000\nkey A\nwait 1000\nmove 25 20\nwait 1000", 2},
      {"move 20 20\nwait 1000\nclick 20 20\nwait 1000", 1},
      // At once when it follows on another one, but not much later.
      {"move 20 20\nwait 1000\nmove 20 48\nmove 21 48\nwait 50", 2},
      {"move 20 20\nwait 1000\nmove 20 80\nwait 1500\nmove 20 48\nmove 21 48\nwait 50", 1},
  };
  for (const auto& [script, tips] : cases) {
    std::unique_ptr<TipCount> count;
    Play(
        layout, script, [&](Window& window) { count = std::make_unique<TipCount>(&window); },
        [&](Window&) {
          EXPECT_EQ(count->Get(), tips) << script;
          // Ends the timer while the window it was made for is still there.
          count.reset();
        });
  }
  Play(layout, "move 20 20\nwait 1000" + DesktopShot("tip"));

  // Supplies its text when asked, instead of storing it in the tip.
  struct Telling : CPane {
    using CPane::CPane;
    CString GetTipText() const override { return text; }
    CString text;
  };
  for (const char* text : {"", "What it is just now"}) {
    std::unique_ptr<TipCount> count;
    Play(
        "", "move 20 20\nwait 1000",
        [&](Window& window) {
          auto* pane = new Telling(&window, {10, 10, 50, 50}, 0, 0, CObjID());
          pane->text = text;
          // The tip itself has no text, so whatever shows comes from GetTipText. If that is empty
          // too, no tip comes up and the count stays 0.
          pane->AddTip("", kTip_Always);
          count = std::make_unique<TipCount>(&window);
        },
        [&](Window&) {
          EXPECT_EQ(count->Get(), *text ? 1 : 0);
          count.reset();
        });
  }
}

TEST(HelpTextTest, GoesToTheProcessAndAwayAgain) {
  struct Process : CProcess {
    void ShowHelpText(const CString& text, CView* view) override {
      // The sign tells whether a view came along. Showing the tip gives the text and +, clearing
      // it gives no text and no view, so a lone - follows.
      log += std::string(text.GetUTF8()) + (view ? "+" : "-");
    }
    std::string log;
  };
  ScriptedDesktop desktop("");
  Process process;
  Window window(&process);
  CTip tip(&window, "Moves a corner", kTip_HelpAlways);
  CTip::ShowHelp(&tip);
  CTip::ClearHelp();
  EXPECT_EQ(process.log, "Moves a corner+-");
}

TEST_F(StatusPanesTest, TheGripResizesTheWindow) {
  // Plays one script from a window of 400 by 300 and compares the final size. The log is copied to
  // told because the window belongs to the callback, while the checks on its start and end come
  // after Play.
  const auto play = [](const std::string& script, CPoint size) {
    std::string told;
    Play(
        "CSizeBox(view_id: 'grip');", script,
        [&](Window& window) {
          window.names = {"vantor/message/sizeBoxBegin", "vantor/message/sizeBoxEnd"};
        },
        [&](Window& window) {
          EXPECT_EQ(window.GetClientSize(), size) << script;
          EXPECT_FALSE(window.IsResizing());
          told = window.log;
        });
    EXPECT_TRUE(told.starts_with("vantor/message/sizeBoxBegin")) << told;
    EXPECT_TRUE(told.ends_with("vantor/message/sizeBoxEnd")) << told;
  };
  // A click without movement still sends both the begin and the end message, and the size stays as
  // it was.
  play("click 15 15", {400, 300});
  // The mouse goes 45 - 15 = 30 to the right and 5 - 15 = -10 down, so 400 by 300 becomes 430 by
  // 290.
  play("drag 15 15 45 5 3", {430, 290});
  // With Shift one direction counts, here the one with the longer way: 30 down are added to the
  // height, and the 10 to the right are dropped.
  play("hold Shift\ndrag 15 15 25 45 3\nlet Shift", {400, 330});
}

TEST_F(StatusPanesTest, ForeignWindowsKeepTheKeyboard) {
  Play(
      "CPushButton(view_id: 'before', button_label: 'Before');"
      "CSystemPane(view_id: 'pane', width: 100, height: 50);"
      "CPushButton(view_id: 'after', button_label: 'After');",
      "",
      [](Window& window) {
        window.Find<CSystemPane>("pane")->SetTabStopCallback([] { return true; });
      },
      [](Window& window) {
        auto* pane = window.Find<CSystemPane>("pane");
        const HWND hosted = CreateWindowExW(0, u"EDIT", u"", WS_CHILD | WS_VISIBLE, 0, 0, 80, 20,
                                            pane->GetNativeControl(), nullptr, nullptr, nullptr);
        std::string log;
        // Passes the focus on to the hosted window and returns true to say it was taken. The log
        // shows from which side the pane was entered.
        pane->SetFocusCallback([&](bool forward) {
          log += forward ? "forward " : "backward ";
          SetFocus(hosted);
          return true;
        });
        pane->SetTargetLostCallback([&] { log += "lost "; });
        pane->SetActivateCallback([&](bool active) { log += active ? "active " : "inactive "; });
        window.Find<CPane>("before")->SwitchTarget(true);
        SendMessageW(window.GetHandle(), WM_CHAR, '\t', 1);
        EXPECT_TRUE(pane->IsTarget());
        EXPECT_EQ(GetFocus(), hosted);
        // The pane deals with Undo itself, as the empty window log shows. The menu item ends up
        // disabled because a fresh edit control has nothing to undo.
        EXPECT_TRUE(pane->HandleCommand(CCommandMessage(kCommandUndo)));
        EXPECT_EQ(window.log, "");
        CMenu menu(CMenuID("test/menu"), kMenuItem_EnabledByDefault);
        auto* undo = new CCommandItem(&menu, "Undo", kCommandUndo, kMenuItem_EnabledByDefault);
        const CMenuMessage asked(CObjID(kCommandUndo.GetValue()), undo, &menu, 1, false);
        EXPECT_TRUE(pane->HandleMenu(asked));
        EXPECT_FALSE(undo->IsEnabled());
        // Moving on by TargetNext calls no lost callback: the log still holds just the entry from
        // the Tab key.
        EXPECT_TRUE(pane->TargetNext(false));
        EXPECT_TRUE(window.Find<CPane>("after")->IsTarget());
        EXPECT_EQ(log, "forward ");
        // Going backward from the last button enters the pane again, now with forward false.
        // Switching the target straight to another pane is what calls the lost callback.
        window.Find<CPane>("after")->FocusFirstTabStop(false);
        window.Find<CPane>("before")->SwitchTarget(true);
        EXPECT_EQ(log, "forward backward lost ");
        log.clear();
        window.Deactivate();
        window.Activate();
        EXPECT_EQ(log, "inactive active ");
        // The callback refers to log, which ends with this function, while the pane lives on and
        // may still be deactivated when its window closes.
        pane->SetActivateCallback({});
      });
}

}  // namespace
}  // namespace Vantor

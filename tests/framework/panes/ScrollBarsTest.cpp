// What scroll bars tell of the user's gestures: those of the system and those that the framework
// draws.
#include "framework/panes/CCustomScrollbar.h"
#include "framework/panes/CScrollBar.h"
#include "platform/Controls.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

using ScrollBarsTest = ControlsTest;
using Window = ControlsTest::Window;

// Value 40 between 0 and 100 with pages of 25: the tests that use it expect a page up to give 15
// and a line down 41.
constexpr const char* kNative =
    "CScrollBar(view_id: 'bar', width: 200, slider_orientation: 1, number_maximum: 100, "
    "scroll_page: 25, number_value: 40, scroll_page_increment: 25);";

TEST_F(ScrollBarsTest, TellOfEachStepOfAGesture) {
  // An entry reads code, value, value before, value at the start of the gesture. Code 6 opens a
  // gesture, 7 is a step in it, 2 tells the new value and 8 closes it. Code 2 is left out if the
  // value ends where it began, and 7 if a step changes nothing, as with the second 50 or a line
  // down at 100.
  const struct {
    std::vector<std::pair<int, int>> notices;  // code and position
    const char* log;
  } cases[] = {
      {{{SB_LINEDOWN, 0}, {SB_ENDSCROLL, 0}},
       "bar:6 40 40 40, bar:7 41 40 40, bar:2 41 40 40, bar:8 41 40 40"},
      {{{SB_PAGEUP, 0}}, "bar:6 40 40 40, bar:7 15 40 40, bar:2 15 40 40, bar:8 15 40 40"},
      {{{SB_THUMBTRACK, 50}, {SB_THUMBTRACK, 50}, {SB_THUMBTRACK, 60}, {SB_THUMBPOSITION, 60}},
       "bar:6 40 40 40, bar:7 50 40 40, bar:7 60 50 40, bar:2 60 40 40, bar:8 60 60 40"},
      // Back where it was.
      {{{SB_THUMBTRACK, 50}, {SB_THUMBPOSITION, 40}},
       "bar:6 40 40 40, bar:7 50 40 40, bar:7 40 50 40, bar:8 40 50 40"},
      {{{SB_BOTTOM, 0}, {SB_LINEDOWN, 0}},
       "bar:6 40 40 40, bar:7 100 40 40, bar:2 100 40 40, bar:8 100 40 40, "
       "bar:6 100 100 100, bar:8 100 100 100"},
      {{{SB_ENDSCROLL, 0}}, ""},
  };
  for (const auto& [notices, log] : cases) {
    EXPECT_EQ(Play(kNative, "", {},
                   [&](Window& window) {
                     for (const auto& [code, position] : notices) {
                       // Calls the handler directly, as if the system had sent these codes; the
                       // position counts for the thumb codes only.
                       window.Find<CScrollBar>("bar")->HandleScroll(
                           static_cast<std::uint16_t>(code), static_cast<std::int16_t>(position));
                     }
                   }),
              log);
  }
}

// The program may change each number alone; only a new value is told, and only as it has become.
TEST_F(ScrollBarsTest, KeepTheirNumbersInOrder) {
  const std::string numbers =
      "(view_id: 'bar', width: 200, slider_orientation: 1, "
      "number_maximum: 100, number_value: 40);";
  for (const char* kind : {"CScrollBar", "CCustomScrollbar"}) {
    const auto change = [](Window& window) {
      // Both kinds are used through their common base, so that one list of changes holds for the
      // two.
      auto& bar = dynamic_cast<CScrollbarControl&>(*window.Find<CPane>("bar"));
      // The value of 40 is lifted to the new minimum without a message. A maximum of 50 below that
      // minimum then becomes 60.
      bar.SetMinimum(60);
      EXPECT_EQ(bar.GetValue(), 60);
      bar.SetMaximum(50);
      EXPECT_EQ(bar.GetMaximum(), 60);
      bar.SetMaximum(90);
      bar.SetPageSize(12);
      EXPECT_EQ(bar.GetPageSize(), 12);
      // 300 is cut to the maximum and told as 90. The next call asks for what is already there and
      // stays silent, so the log has one entry.
      bar.SetValue(300, false);
      bar.SetValue(90, false);
    };
    EXPECT_EQ(Play(kind + numbers, "", {}, change), "bar:2 90 60 60") << kind;
  }
}

TEST_F(ScrollBarsTest, GiveTheSystemWholeSteps) {
  Play(kNative, "", {}, [](Window& window) {
    auto* bar = window.Find<CScrollBar>("bar");
    const HWND handle = bar->GetNativeControl();
    const auto get = [&] {
      SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, 0, 0, 0, 0};
      GetScrollInfo(handle, SB_CTL, &info);
      return info;
    };
    EXPECT_EQ(get().nPage, 25U);
    // Windows lets the position go up to nMax - nPage + 1, so nMax is 100 + 25 - 1.
    EXPECT_EQ(get().nMax, 124);  // so that the last position is 100
    bar->SetValues4(50000, 0, 100000, 0);
    // The range is too large for the system and is scaled to 32767: 50000 of 100000 is 16383.5,
    // rounded up.
    EXPECT_EQ(get().nPos, 16384);
    EXPECT_EQ(get().nMax, 32767);
    // With nowhere to scroll the control is disabled, and enabling the pane doesn't change that
    // until there is a range again.
    bar->SetRange(5, 5);
    EXPECT_FALSE(IsWindowEnabled(handle));
    bar->Disable();
    bar->Enable();
    EXPECT_FALSE(IsWindowEnabled(handle));
    bar->SetRange(0, 10);
    EXPECT_TRUE(IsWindowEnabled(handle));
  });
}

// Whoever hears of a change may close the window's half.
TEST_F(ScrollBarsTest, MayBeDeletedByWhoListens) {
  const std::string custom =
      "CCustomScrollbar(view_id: 'bar', width: 200, slider_orientation: 1, number_maximum: 100);";
  for (const std::string& layout : {std::string(kNative), custom}) {
    // The click gives four messages: start, step, new value and end. The bar is deleted at each of
    // them in turn, and heard must stay at that number, for a deleted bar may tell nothing more.
    for (const int message : {1, 2, 3, 4}) {
      int heard = 0;
      // The third argument of Play runs before the script, so the answer is in place when the
      // click comes; the fourth runs after it.
      Play(layout, "click 202 18\nwait 100", [&](Window& window) {
        window.answer = [&](const std::string&) {
          if (++heard == message) delete window.Find<CPane>("bar");
        };
      });
      EXPECT_EQ(heard, message);
    }
  }
}

// A vertical bar of 15 by 100. It names no scroll_page_increment, and its page steps turn out as
// 10 and not as the 25 of scroll_page.
std::string Custom(const std::string& keys) {
  return "CCustomScrollbar(view_id: 'bar', width: 15, height: 100, number_maximum: 100, "
         "scroll_page: 25, scrollbar_style: kScrollbarStyle_Trestle, " +
         keys + ");";
}

TEST_F(ScrollBarsTest, AreDrawnInProportion) {
  Play(Custom("number_value: 0"), "", {}, [](Window& window) {
    auto* bar = window.Find<CCustomScrollbar>("bar");
    // The buttons take 14 at both ends, which leaves a track of 72. The thumb is 15 long and at
    // the value 100 lies against the end, from 71 to 86.
    const auto parts = bar->CalcParts(100, 0, 100, 25);
    EXPECT_EQ(parts.track, (CRect{0, 14, 15, 86}));
    EXPECT_EQ(parts.thumb, (CRect{0, 71, 15, 86}));
    // The thumb has 72 - 15 = 57 pixels to go, so 50 lies at 28.5, rounded to 29. Backwards, 29 of
    // 57 is 50.9 and gives 51, and offsets past the end give the maximum.
    EXPECT_EQ(bar->GetThumbOffset(50), 29);
    EXPECT_EQ(bar->GetValueAtOffset(1000), 100);
    EXPECT_EQ(bar->GetValueAtOffset(29), 51);  // a whole number
    // At the value 0 the thumb covers 14 to 28. A part's first pixel belongs to it and its end
    // doesn't, so 29 is already the page area and x = 15 is outside the bar.
    EXPECT_EQ(bar->HitTest({5, 13}), kScrollbarPart_Decrement);
    EXPECT_EQ(bar->HitTest({5, 14}), kScrollbarPart_Thumb);
    EXPECT_EQ(bar->HitTest({5, 29}), kScrollbarPart_PageIncrement);
    EXPECT_EQ(bar->HitTest({15, 29}), kScrollbarPart_None);

    bar->SetSize(15, 30);  // no way to go for the thumb
    // The track is down to 2 pixels, less than the thumb. The answer is the minimum, with no
    // division by the way that isn't there.
    EXPECT_EQ(bar->GetValueAtOffset(5), 0);
    bar->SetRange(7, 7);
    // An empty range has neither buttons nor thumb: the track fills the bar and is hit as the page
    // area.
    EXPECT_EQ(bar->GetParts().track, bar->GetBounds());
    EXPECT_EQ(bar->HitTest({5, 5}), kScrollbarPart_PageIncrement);
  });
}

// These go through real mouse input, where the test of single steps called the handler. A drag far
// past the end stops at 100 and is told as one step.
TEST_F(ScrollBarsTest, FollowTheMouse) {
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      {"click 17 103", "bar:6 40 40 40, bar:7 41 40 40, bar:2 41 40 40, bar:8 41 40 40"},
      // The thumb comes to the mouse and no further.
      {"move 17 70\npress\nwait 1500\nrelease",
       "bar:6 40 40 40, bar:7 50 40 40, bar:7 60 50 40, bar:2 60 40 40, bar:8 60 40 40"},
      {"drag 17 52 17 152 1", "bar:6 40 40 40, bar:7 100 40 40, bar:2 100 40 40, bar:8 100 40 40"},
  };
  for (const auto& [script, log] : cases) {
    EXPECT_EQ(Play(Custom("number_value: 40"), script), log) << script;
  }
}

// As when a message box comes up in the middle of it.
TEST_F(ScrollBarsTest, GoBackWhenADragIsCancelled) {
  EXPECT_EQ(Play(Custom("number_value: 40"), "drag 17 52 17 152 1",
                 [](Window& window) {
                   window.answer = [&, cancels = true](const std::string&) mutable {
                     const auto* bar = window.Find<CCustomScrollbar>("bar");
                     // The first test lets the opening message pass, while the value is still 40,
                     // without using up the flag. The exchange then allows one cancel, sent from
                     // within the message about the step to 100. The bar goes back to 40 and tells
                     // no new value.
                     if (bar->GetValue() == 40 || !std::exchange(cancels, false)) return;
                     SendMessageW(window.GetHandle(), WM_CANCELMODE, 0, 0);
                   };
                 }),
            "bar:6 40 40 40, bar:7 100 40 40, bar:7 40 100 40, bar:8 40 40 40");
}

// Each at rest, under the mouse, pressed and disabled; the system's first.
TEST_F(ScrollBarsTest, HaveALookForEachState) {
  std::string layout;
  for (const char* bar :
       {"CScrollBar(", "CCustomScrollbar(scrollbar_style: kScrollbarStyle_Trestle, ",
        "CCustomScrollbar(scrollbar_style: kScrollbarStyle_TrestleMini, ", "CCustomScrollbar("}) {
    for (const char* state : {"", ", view_disabled: true"}) {
      layout += bar + std::string("width: 200, slider_orientation: 1, number_maximum: 100, ") +
                "scroll_page: 25, number_value: 40" + state + ");";
    }
  }
  std::string script = Shot("scroll-bars");
  std::vector<std::string> pictures = {"scroll-bars"};
  // The heights of the first three enabled bars; the disabled ones between them are not pointed
  // at.
  for (const char* y : {"18", "70", "119"}) {
    const std::string name = std::string("scroll-bars-") + y;
    // Shot brings its own line breaks before and after, so the commands can be joined directly.
    // The hot picture is taken over the middle of the bar, the pressed one on the button at its
    // end.
    script += std::string("move 100 ") + y + Shot(name + "-hot") + "move 202 " + y + "\npress" +
              Shot(name + "-pressed") + "release\n";
    // Listed in the order in which the script takes them, since letters are given out in the order
    // of looking.
    pictures.insert(pictures.end(), {name + "-hot", name + "-pressed"});
  }
  Play(layout, script, {}, [&pictures](Window& window) {
    Looks looks;
    for (const std::string& name : pictures) LookAt(name, window, looks);
    // A row is a picture and a column a bar, enabled and disabled by turns. After its press the
    // first bar shows j and not a again, because the click has moved it on by a step. The last two
    // are alike: that style doesn't show that it is disabled.
    EXPECT_EQ(looks.Take(),
              "abcdefgg"
              "hbcdefgg"
              "ibcdefgg"
              "jbkdefgg"
              "jbldefgg"
              "jbmdefgg"  // a small one has no hot look
              "jbmdnfgg");
  });
}

}  // namespace
}  // namespace Vantor

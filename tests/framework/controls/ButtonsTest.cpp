// Buttons of all sorts, as the user meets them.
#include "framework/controls/CIconButton.h"
#include "framework/controls/CWellPopup.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

using ButtonsTest = ControlsTest;

// Builds small windows from layout text, plays mouse scripts on them or calls the controls
// directly, and compares the log of what the controls reported. An entry begins with the view_id;
// for a check button it ends with the old and new value, as in 2>1.
const std::string kButtons = R"(
  CIconButton(view_id: 'push', icon: 'TB_zoom.png', button_style: kButtonStyle_Bevel);
  CIconButton(view_id: 'check', icon: 'TB_hand.png', button_kind: kCheckButton,
              button_value: kNeutral, button_style: kButtonStyle_Tool);
)";

// The last two push scripts differ in their first move alone: a press counts if it began on the
// button, even when the mouse leaves and comes back before the release. A release outside reports
// nothing. The check button goes from neutral, 2, to 1 and then to 0.
TEST_F(ButtonsTest, Click) {
  const struct {
    const char* script;
    const char* log;
  } cases[] = {
      {"click 20 20", "push"},
      {"click 20 20 right", "push"},
      {"doubleclick 20 20", "push, push"},
      {"drag 20 20 200 200 3", ""},
      {"press\nmove 200 200\nmove 20 20\nrelease", ""},
      {"move 20 20\npress\nmove 200 200\nmove 20 20\nrelease", "push"},
      {"click 20 55\nclick 20 55", "check:2 2>1, check:2 1>0"},
  };
  for (const auto& [script, log] : cases) EXPECT_EQ(Play(kButtons, script), log) << script;
}

// Without a face of their own they are there for what is drawn below them.
TEST_F(ButtonsTest, MayHaveNoFace) {
  const std::string button = "CCustomButton(view_id: 'b', ";
  // Three clicks give two entries, which fits a button whose default width ends between x = 25 and
  // x = 27. With a width of 40, x = 45 is a hit.
  EXPECT_EQ(Play(button + "button_kind: kCheckButton, button_value: kNeutral);",
                 "click 25 25\nclick 27 25\nclick 25 25"),
            "b:2 2>1, b:2 1>0");
  EXPECT_EQ(Play(button + "width: 40);", "click 45 15 right"), "b");
}

TEST_F(ButtonsTest, ArePressedByTheProgram) {
  const std::string well = "CWellPopup(view_id: 'well', width: 60, height: 30);";
  EXPECT_EQ(Play(kButtons + well, "", {},
                 [](Window& window) {
                   EXPECT_TRUE(window.Find<CCustomButton>("push")->Press());
                   EXPECT_TRUE(window.Find<CCustomButton>("check")->Press());
                   EXPECT_TRUE(window.Find<CWellPopup>("well")->Press());
                   // Disabled only after its first press, so the log holds one push: the second
                   // call returns false and adds no entry.
                   window.Find<CPane>("push")->Disable();
                   EXPECT_FALSE(window.Find<CCustomButton>("push")->Press());
                 }),
            "push, check:2 2>1, well");
}

// Whatever comes in the middle of a press: the system breaks it off, or the control goes.
TEST_F(ButtonsTest, ClickOnlyWhenAPressIsCompleted) {
  using Action = void (*)(Window&);
  const Action actions[] = {
      [](Window& window) { SendMessageW(window.GetHandle(), WM_CANCELMODE, 0, 0); },
      [](Window& window) { delete window.Find<CPane>("push"); },
  };
  // The well bears the id 'push' too, so the same actions and lookups serve both layouts.
  for (const std::string& layout :
       {kButtons, std::string("CWellPopup(view_id: 'push', width: 60, height: 30);")}) {
    for (const Action action : actions) {
      const std::string log = Play(
          layout, "move 20 20\npress\nwait 500\nmove 21 20\nrelease",
          [action](Window& window) { window.InterruptDrag([&window, action] { action(window); }); },
          [](Window& window) {
            EXPECT_FALSE(window.interruption->IsRunning());
            auto* button = window.Find<CCustomButton>("push");
            // A deleted button isn't found any more, which is right for the second action. After a
            // cancel the mouse is still above it, hence the rollover state and not the pressed
            // one.
            EXPECT_TRUE(!button || button->GetStateIndex() == EIconState::kRollover);
          });
      EXPECT_EQ(log, "");
    }
  }
}

}  // namespace
}  // namespace Vantor

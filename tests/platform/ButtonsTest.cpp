/*
 * Plays mouse and keyboard input on button controls and compares the WM_COMMAND notices that reach
 * their parent with the expected ones. Played input waits in a queue until Settle, so checks on it
 * come after that call, while SetFocus and SendMessageW take effect at once. Notices empties the
 * shared log, which makes an expectation cover just the steps since the previous one. The last two
 * tests read pixels from the picture of the parent instead.
 */
#include "tests/platform/ControlWindow.h"

namespace {

class ButtonsTest : public ControlWindow {
 protected:
  HWND MakeButton(DWORD style, RECT place, LPCWSTR label = u"&Press") const {
    return MakeControl(u"BUTTON", style, place, label);
  }

  // The notifications since the last call, as "clicked focus".
  std::string Notices() {
    // The low word of wParam is the control's number and the high word the notice. A code that is
    // neither a click nor a gain of focus is written as "left". Other messages are dropped from
    // the log along with the notices.
    std::string text;
    for (const Entry& entry : std::exchange(log, {})) {
      if (entry.message != WM_COMMAND) continue;
      EXPECT_EQ(LOWORD(entry.wParam), 7);
      const WORD code = HIWORD(entry.wParam);
      text += code == BN_CLICKED ? "clicked " : code == BN_SETFOCUS ? "focus " : "left ";
    }
    return text;
  }
};

TEST_F(ButtonsTest, TellTheirParentOfClicks) {
  // BS_NOTIFY is what makes a button report its focus. The other one lacks it and stays silent,
  // which matters because both have the same number and Notices could not tell them apart.
  const HWND button = MakeButton(BS_NOTIFY, {10, 10, 90, 34});
  const HWND other = MakeButton(0, {10, 50, 90, 74});
  user.Click(20, 20);
  Settle();
  EXPECT_EQ(Notices(), "focus clicked ");
  EXPECT_EQ(GetCapture(), nullptr);

  // Released beside it, and back in it.
  user.Press(20, 20);
  user.Move(200, 20);
  // x = 200 lies outside the button, which ends at 90, so this release cancels the press. In the
  // next round the mouse is back at 30 before the release, and that counts as a click.
  user.Release(200, 20);
  Settle();
  EXPECT_EQ(Notices(), "");
  user.Press(20, 20);
  user.Move(200, 20);
  user.Move(30, 20);
  user.Release(30, 20);
  Settle();
  EXPECT_EQ(Notices(), "clicked ");

  // The space bar presses until it is let go, once however long it is held.
  user.Key(VK_SPACE, true, u" ");
  user.Key(VK_SPACE, true, u" ");
  Settle();
  EXPECT_EQ(Notices(), "");
  user.Key(VK_SPACE, false);
  Settle();
  EXPECT_EQ(Notices(), "clicked ");

  // Neither when the focus goes first, nor when it is disabled.
  user.Key(VK_SPACE, true, u" ");
  // The key has to be down before the focus moves, and SetFocus does not wait for queued input.
  Settle();
  SetFocus(other);
  SetFocus(button);
  user.Key(VK_SPACE, false);
  Settle();
  EXPECT_EQ(Notices(), "left focus ");
  user.Press(20, 20);
  Settle();
  EnableWindow(button, FALSE);
  user.Release(20, 20);
  user.Click(20, 20);
  Settle();
  // Looks for clicks alone, so a focus notice caused by disabling the button does not matter here.
  EXPECT_EQ(Notices().find("clicked"), std::string::npos);
}

// The program that gets the click says what it means.
TEST_F(ButtonsTest, KeepTheCheckThatTheyAreGiven) {
  const HWND box = MakeButton(BS_CHECKBOX, {10, 10, 90, 25});
  user.Click(15, 15);
  Settle();
  EXPECT_EQ(Notices(), "clicked ");
  // BS_CHECKBOX does not check itself: the click is reported and the state stays 0 until
  // BM_SETCHECK.
  EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), 0);
  SendMessageW(box, BM_SETCHECK, BST_CHECKED, 0);
  EXPECT_EQ(SendMessageW(box, BM_GETCHECK, 0, 0), 1);

  // A sign clicks only when that makes a change.
  SendMessageW(box, WM_CHAR, u'+', 0);
  EXPECT_EQ(Notices(), "");
  // The box is still checked, so '-' would change it and gives a click, while '+' had nothing to
  // change.
  SendMessageW(box, WM_CHAR, u'-', 0);
  EXPECT_EQ(Notices(), "clicked ");
}

// A radio button that the keyboard comes to is chosen, unless it is already.
TEST_F(ButtonsTest, AreChosenByTheFocus) {
  const HWND radio = MakeButton(BS_RADIOBUTTON | BS_NOTIFY, {10, 10, 90, 25});
  SetFocus(radio);
  EXPECT_EQ(Notices(), "focus clicked ");
  SendMessageW(radio, BM_SETCHECK, BST_CHECKED, 0);
  SetFocus(parent_);
  SetFocus(radio);
  EXPECT_EQ(Notices(), "left focus ");
  SendMessageW(radio, BM_SETCHECK, BST_UNCHECKED, 0);
  SetFocus(parent_);
  // Throws away the "left " of the line above, so that the next check starts empty.
  Notices();
  // Focus that comes with a mouse press does not choose the button. The click follows at the
  // release, and there is just one.
  user.Press(15, 15);
  Settle();
  EXPECT_EQ(Notices(), "focus ");
  user.Release(15, 15);
  Settle();
  EXPECT_EQ(Notices(), "clicked ");
}

TEST_F(ButtonsTest, ShowThatTheMouseIsOverThem) {
  MakeButton(0, {10, 10, 90, 34});
  // The pixel at (10, 20) is on the left edge of the button, which changes colour under the mouse.
  const auto edge = [this] { return Platform::ClientPicture(parent_).Row(20)[10]; };
  Settle();
  const std::uint32_t usual = edge();
  for (const bool leavesDesktop : {false, true}) {
    user.Move(20, 20);
    Settle();
    EXPECT_NE(edge(), usual);
    if (leavesDesktop) {
      // Leaving the desktop has no position to move to, so the action is queued directly. The
      // other way out, y = 50, is below the button's end at 34.
      user.actions.push_back({.kind = PlayedUser::Action::Kind::kMouseLeft});
    } else {
      user.Move(20, 50);
    }
    Settle();
    EXPECT_EQ(edge(), usual) << leavesDesktop;
  }
}

TEST_F(ButtonsTest, DrawTheirStates) {
  const struct {
    DWORD style;
    WPARAM check;
  } boxes[] = {{BS_CHECKBOX, 0},    {BS_CHECKBOX, 1},    {BS_3STATE, 2},
               {BS_RADIOBUTTON, 0}, {BS_RADIOBUTTON, 1}, {BS_CHECKBOX, 1}};
  HWND last = nullptr;
  for (int i = 0; i < 6; ++i) {
    last = MakeButton(boxes[i].style, {10, 10 + i * 20, 100, 25 + i * 20}, u"&Choice");
    SendMessageW(last, BM_SETCHECK, boxes[i].check, 0);
  }
  // After the loop this is the sixth box, so a checked box is drawn both enabled and disabled.
  EnableWindow(last, FALSE);
  const HWND usual = MakeButton(BS_DEFPUSHBUTTON, {120, 10, 200, 33});
  MakeButton(0, {120, 43, 200, 66});
  EnableWindow(MakeButton(0, {120, 76, 200, 99}), FALSE);
  MakeButton(BS_MULTILINE, {120, 109, 200, 145}, u"A label of two lines");
  MakeButton(0, {120, 155, 200, 178});
  // Clears the flags that hide access keys and the focus, so that the picture shows them.
  SendMessageW(parent_, WM_CHANGEUISTATE, MAKELONG(UIS_CLEAR, UISF_HIDEACCEL | UISF_HIDEFOCUS), 0);
  // Held and not released, so the picture has the lowest button pressed.
  user.Press(130, 160);
  Settle();
  const Platform::Raster pressed = Platform::ClientPicture(parent_);
  SavePicture("buttons", pressed);

  // The default look goes without a trace.
  const auto edge = [this] { return Platform::ClientPicture(parent_).Row(20)[120]; };
  // Both pixels are on a left edge, 10 below the top of their button: 20 - 10 for the default one
  // and 53 - 43 for the plain one. They differ until BM_SETSTYLE takes the default look away.
  EXPECT_NE(edge(), pressed.Row(53)[120]);
  SendMessageW(usual, BM_SETSTYLE, BS_PUSHBUTTON, TRUE);
  Settle();
  EXPECT_EQ(edge(), pressed.Row(53)[120]);
}

}  // namespace

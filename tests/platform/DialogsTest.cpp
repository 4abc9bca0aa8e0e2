/*
 * Runs message boxes against played users and checks both the answer and what the box leaves
 * behind. Most cases go through Ask, which opens an owner with a focused child, lets a script
 * operate the box and returns the button's number. The death tests expect the process to exit with
 * a message when no usable answer comes, since the box would otherwise wait on. The user has to be
 * in place before MessageBoxW, which returns only once it is answered.
 */
#include <gtest/gtest.h>

#include "platform/Dialogs.h"
#include "platform/Windows.h"
#include "tests/platform/PlayedUser.h"
#include "tests/support/ScriptedDesktop.h"

namespace {

int Ask(const std::string& script, UINT style) {
  ScriptedDesktop desktop(script);
  const HWND owner = ScriptedDesktop::OpenOwner();
  const HWND child = CreateWindowExW(0, u"Owner", u"", WS_CHILD | WS_VISIBLE, 0, 0, 50, 50, owner,
                                     nullptr, nullptr, nullptr);
  SetFocus(child);
  const int answer = MessageBoxW(owner, u"Save the planes?", u"Planes", style);
  // Whatever closed the box, the owner must be enabled again, the focus back on the child, and the
  // owner the one visible window left.
  EXPECT_TRUE(IsWindowEnabled(owner));
  EXPECT_EQ(GetFocus(), child);
  EXPECT_EQ(Platform::VisibleWindows().size(), 1u);
  return answer;
}

TEST(MessageBox, AnswersWithTheButtonThatClosedIt) {
  const struct {
    const char* script;
    UINT style;
    int answer;
  } cases[] = {
      {"key Enter", MB_YESNOCANCEL, IDYES},
      {"key Enter", MB_YESNOCANCEL | MB_DEFBUTTON2, IDNO},
      {"key Enter", MB_YESNO | MB_DEFBUTTON3, IDYES},  // there is no third one
      {"key Tab\nkey Space", MB_YESNOCANCEL, IDNO},
      {"key Shift+Tab\nkey Space", MB_ABORTRETRYIGNORE, IDIGNORE},
      {"key Alt+N", MB_YESNO, IDNO},
      {"key r", MB_RETRYCANCEL, IDRETRY},
      {"key Escape", MB_OKCANCEL, IDCANCEL},
      {"key Escape", MB_OK, IDOK},
      {"key Escape\nkey n", MB_YESNO, IDNO},  // no way round an answer
      {"answer no", MB_YESNOCANCEL, IDNO},
      {"wait 1", MB_OKCANCEL, IDCANCEL},  // closed at the end of the script
  };
  for (const auto& [script, style, answer] : cases) {
    EXPECT_EQ(Ask(script, style), answer) << script << ' ' << style;
  }
}

TEST(MessageBoxDeathTest, RefusesAnAnswerThatItHasNoButtonFor) {
  EXPECT_EXIT(Ask("answer Maybe", MB_YESNO), testing::ExitedWithCode(2),
              ":1: the message box \"Planes\" has no button \"Maybe\", only YES, NO");
}

// What nobody answers would keep a test for ever.
TEST(MessageBoxDeathTest, EndsATestWhoseUserHasNoAnswer) {
  // This user offers an answer, but a Yes/No box has no OK button, so it fails differently from
  // the plain PlayedUser.
  struct Clerk : PlayedUser {
    std::optional<std::u16string> TakeAnswer() override { return u"OK"; }
  };
  const auto ask = [](PlayedUser&& user) {
    Platform::SetUser(&user);
    MessageBoxW(nullptr, u"Save the planes?", u"Planes", MB_YESNO);
  };
  EXPECT_EXIT(ask(PlayedUser()), testing::ExitedWithCode(1), "\"Planes\" gets no answer");
  EXPECT_EXIT(ask(Clerk()), testing::ExitedWithCode(1), "\"Planes\" has no button \"OK\"");
}

// The owner is a child that follows the mouse: all of its window has to wait, and the dialog gets
// the mouse.
TEST(MessageBox, TakesTheMouseFromItsOwner) {
  const ScriptedDesktop desktop("window \"Planes\"\nclick 120 68");
  // Static because a lambda with captures can't become a window procedure. It outlives the test,
  // hence the reset.
  static bool wasDisabled;
  wasDisabled = false;
  const HWND owner =
      ScriptedDesktop::OpenOwner([](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
        if (message == WM_ENABLE && !wParam) wasDisabled = true;
        return DefWindowProcW(window, message, wParam, lParam);
      });
  const HWND child = CreateWindowExW(0, u"STATIC", u"", WS_CHILD | WS_VISIBLE, 0, 0, 600, 400,
                                     owner, nullptr, nullptr, nullptr);
  // While the child holds the capture, mouse input goes to it; the scripted click closes the box
  // only if the box takes the mouse away.
  SetCapture(child);
  EXPECT_EQ(MessageBoxW(child, u"Save?", u"Planes", MB_OK), IDOK);
  EXPECT_TRUE(wasDisabled);
  EXPECT_TRUE(IsWindowEnabled(owner));
}

}  // namespace

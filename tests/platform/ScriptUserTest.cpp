/*
 * Runs short scripts of mouse and key commands against a window and compares what the window was
 * sent with what was expected. NotesOf sets up the scripted desktop, opens the window and handles
 * messages until it is destroyed, while the window procedure appends a note for each message of
 * interest. Scripts that can't be read fail with an exception when the desktop is constructed.
 * Commands that fail later end the whole process, so those tests run as death tests.
 */
#include <gtest/gtest.h>

#include <cctype>

#include "platform/ScriptUser.h"
#include "platform/Windows.h"
#include "tests/support/ScriptedDesktop.h"

namespace {

// A window that notes the messages of mouse and keys.
std::string notes;

LRESULT CALLBACK NoteProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto note = [&](const std::string& text) { notes += text + ' '; };
  // Coordinates are signed: 65535 in the low word means -1, a place left of the client area. For
  // keys lParam holds no place, and this text goes unused.
  const std::string at = std::to_string(static_cast<SHORT>(LOWORD(lParam))) + ',' +
                         std::to_string(static_cast<SHORT>(HIWORD(lParam)));
  switch (message) {
    case WM_MOUSEMOVE:
      note((wParam & MK_LBUTTON ? "drag:" : "move:") + at);
      break;
    case WM_LBUTTONDOWN:
      // The release must not be known yet.
      note((GetAsyncKeyState(VK_LBUTTON) < 0 ? "down:" : "down-but-up:") + at);
      break;
    case WM_LBUTTONUP:
      note("up:" + at);
      break;
    case WM_LBUTTONDBLCLK:
      note("double:" + at);
      break;
    case WM_RBUTTONDOWN:
      note("right:" + at);
      break;
    case WM_MOUSEWHEEL:
      // The turn is in the high word, signed and in units of WHEEL_DELTA: -240 / 120 gives -2.
      note("wheel:" + std::to_string(static_cast<SHORT>(HIWORD(wParam)) / WHEEL_DELTA));
      break;
    case WM_CHAR:
      // Control characters are noted by number, so Ctrl+Z appears as ^26, and others in quotes.
      note(wParam < ' ' ? "^" + std::to_string(wParam)
                        : "'" + std::string(1, static_cast<char>(wParam)) + "'");
      break;
    case WM_KEYDOWN:
      note("+" + std::to_string(wParam));
      break;
    case WM_KEYUP:
      note("-" + std::to_string(wParam));
      break;
    case WM_DESTROY:
      // Ends the GetMessageW loop in NotesOf, which would otherwise go on waiting.
      PostQuitMessage(0);
      break;
    default:
      break;
  }
  // Noted messages get their usual treatment too, so that WM_CLOSE still destroys the window.
  return DefWindowProcW(window, message, wParam, lParam);
}

// The notes of a window whose client area has its corner at (100, 50).
std::string NotesOf(const std::string& script) {
  // Comes first and stays until the notes are returned, since the window and the message loop need
  // the desktop.
  ScriptedDesktop desktop(script);
  WNDCLASSW windowClass{};
  // Without this style the second press of a double click would arrive as another WM_LBUTTONDOWN.
  windowClass.style = CS_DBLCLKS;
  windowClass.lpfnWndProc = NoteProcedure;
  windowClass.lpszClassName = u"Notes";
  RegisterClassW(&windowClass);
  // A popup has no frame, so the client area starts right at (100, 50), and a click at 110 70 is
  // noted as 10,20.
  CreateWindowExW(0, u"Notes", u"Notes", WS_POPUP | WS_VISIBLE, 100, 50, 300, 200, nullptr, nullptr,
                  nullptr, nullptr);
  // Drops the notes of an earlier script and those made during creation.
  notes.clear();
  MSG message;
  while (GetMessageW(&message, nullptr, 0, 0)) {
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
  return notes;
}

TEST(ScriptUser, DoesWhatTheScriptSays) {
  // Places count from the desktop's corner until a window command makes them count from that
  // window. A drag from 110 to 116 in 2 steps stops at 113 and 116, noted as 13 and 16. Two clicks
  // on neighbouring pixels are no double click. In typed text a # only starts a comment after a
  // space, so a#B is typed in full.
  const struct {
    const char* script;
    const char* notes;
  } cases[] = {
      {"click 110 70  # a comment", "move:10,20 down:10,20 up:10,20 "},
      {"window \"Notes\"\nclick 10 20 right", "move:10,20 right:10,20 "},
      {"doubleclick 110 70", "move:10,20 down:10,20 up:10,20 double:10,20 up:10,20 "},
      {"click 110 70\nclick 111 70",
       "move:10,20 down:10,20 up:10,20 move:11,20 down:11,20 up:11,20 "},
      {"drag 110 70 116 70 2", "move:10,20 down:10,20 drag:13,20 drag:16,20 up:16,20 "},
      {"move 110 70\nwheel -2", "move:10,20 wheel:-2 "},
      {"key Ctrl+Z", "+17 +90 ^26 -90 -17 "},
      {"hold Shift\nkey a\nlet Shift", "+16 +65 'A' -65 -16 "},
      {"type a#B # c", "+65 'a' -65 +16 +51 '#' -51 -16 +16 +66 'B' -66 -16 "},
      {"move 110 70\npress", "move:10,20 down:10,20 up:10,20 "},  // let go of at the end
  };
  for (const auto& [script, expected] : cases) EXPECT_EQ(NotesOf(script), expected) << script;
}

TEST(ScriptUser, RefusesWhatMakesNoSense) {
  // Each reason is only a part of the message. Empty lines and comments count as lines, which puts
  // jump on the third.
  const struct {
    const char* script;
    const char* reason;
  } cases[] = {
      {"\n# fine\njump 1 2", ":3: unknown command jump"},
      {"click 10", ":1: a y coordinate is missing"},
      {"click 10 1x", "\"1x\" is not a y coordinate"},
      {"click 10 10 leftish", "unknown mouse button leftish"},
      {"wait -5", "\"-5\" is not milliseconds"},
      {"key Ctrl+Hyper", "unknown key Hyper"},
      {"window Notes", "a window's title stands in quotes"},
      {"window \"Notes", "a quotation mark is missing"},
      {"windows now", "windows doesn't take \"now\""},
      {"drag 1 1 5 5 0", "\"0\" is not a number of steps"},
      {"wheel 99999999", "\"99999999\" is not a number of notches"},
  };
  for (const auto& [script, reason] : cases) {
    try {
      ScriptedDesktop desktop(script);
      // Reached only if the constructor accepts the script.
      ADD_FAILURE() << script;
    } catch (const std::runtime_error& error) {
      EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
    }
  }
}

TEST(ScriptUserDeathTest, EndsTheRunWhenACommandCannotBeCarriedOut) {
  // The script itself is well formed, so the mistake shows only when its second line is carried
  // out. EXPECT_EXIT runs this in a process of its own and compares the exit code and what is
  // written to stderr.
  EXPECT_EXIT(NotesOf("wait 10\nwindow \"Other\""), testing::ExitedWithCode(2),
              ":2: no window is called \"Other\"");
  EXPECT_EXIT(NotesOf("shot /nowhere/at/all.png"), testing::ExitedWithCode(2),
              ":1: can't write /nowhere/at/all.png");
}

// Swallows WM_CLOSE, so the window is never destroyed by being asked to close.
LRESULT CALLBACK StubbornProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  return message == WM_CLOSE ? 0 : DefWindowProcW(window, message, wParam, lParam);
}

TEST(ScriptUserDeathTest, GivesUpOnWindowsThatStayOpen) {
  // Nothing here posts WM_QUIT, so the loop has no end of its own. It takes the scripted user to
  // end the process with code 2 after the script has run out.
  const auto run = [] {
    ScriptedDesktop desktop("wait 1");
    WNDCLASSW windowClass{};
    windowClass.lpfnWndProc = StubbornProcedure;
    windowClass.lpszClassName = u"Stubborn";
    RegisterClassW(&windowClass);
    CreateWindowExW(0, u"Stubborn", u"Stubborn", WS_POPUP | WS_VISIBLE, 0, 0, 50, 50, nullptr,
                    nullptr, nullptr, nullptr);
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) DispatchMessageW(&message);
  };
  EXPECT_EXIT(run(), testing::ExitedWithCode(2), "the window \"Stubborn\" still stands");
}

}  // namespace

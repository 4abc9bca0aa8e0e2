/*
 * Checks when a tool tip comes and goes and how it asks the parent for its text. The tool is added
 * without TTF_SUBCLASS, so the tip learns of the mouse only from the messages that Run relays to
 * it. A test therefore adds the tool, moves the mouse and then calls Run, which also lets the time
 * pass that the tip waits for.
 */
#include "tests/platform/ControlWindow.h"

namespace {

class ToolTip : public ControlWindow {
 protected:
  ToolTip() {
    tip_ = CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, TTS_ALWAYSTIP, CW_USEDEFAULT, CW_USEDEFAULT,
                           CW_USEDEFAULT, CW_USEDEFAULT, nullptr, nullptr, nullptr, nullptr);
  }
  void Add(char16_t* text) {
    // The tool reaches from (50, 50) to (100, 80): x at 60 and 90 is on it, 120 is off.
    TOOLINFOW tool{sizeof tool, TTF_TRANSPARENT, parent_, 5, {50, 50, 100, 80}, nullptr, text, 0};
    SendMessageW(tip_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
  }
  // Shows the tip each message, as a program does.
  void Run(int milliseconds) {
    const std::uint64_t end =
        Platform::ClockMilliseconds() + static_cast<std::uint64_t>(milliseconds);
    MSG message;
    do {
      while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        SendMessageW(tip_, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&message));
        DispatchMessageW(&message);
      }
      Platform::PassTime(10);
    } while (Platform::ClockMilliseconds() < end);
  }
  bool IsShown() const { return IsWindowVisible(tip_); }

  HWND tip_;
};

TEST_F(ToolTip, ComesWhenTheMouseRests) {
  char16_t text[] = u"Lays a plane";
  Add(text);
  user.Move(60, 60);
  Run(300);
  EXPECT_FALSE(IsShown());
  // The move starts the wait anew: 300 ms later the tip is still hidden, though the mouse has been
  // on the tool for 600.
  user.Move(61, 60);  // not at rest
  Run(300);
  EXPECT_FALSE(IsShown());
  Run(300);
  EXPECT_TRUE(IsShown());
  Save("tool-tip");
  EXPECT_EQ(GetActiveWindow(), parent_);
  EXPECT_EQ(WindowFromPoint({65, 85}), parent_);  // the mouse goes through it
  user.Move(90, 60);
  Run(10);
  EXPECT_TRUE(IsShown());
  user.Move(120, 60);
  Run(10);
  EXPECT_FALSE(IsShown());

  SendMessageW(tip_, TTM_SETDELAYTIME, TTDT_INITIAL, 0);
  user.Move(60, 60);
  Run(10);
  EXPECT_TRUE(IsShown());
  SendMessageW(tip_, TTM_POP, 0, 0);
  EXPECT_FALSE(IsShown());
}

TEST_F(ToolTip, AsksForItsText) {
  Add(LPSTR_TEXTCALLBACKW);
  SendMessageW(tip_, TTM_SETMAXTIPWIDTH, 0, 100);
  SendMessageW(tip_, TTM_SETDELAYTIME, TTDT_INITIAL, 0);
  int asked = 0;
  char16_t text[] = u"A text that needs more than one line";
  handler = [&](HWND, UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
    auto* request = reinterpret_cast<NMTTDISPINFOW*>(lParam);
    if (message != WM_NOTIFY || request->hdr.code != TTN_GETDISPINFOW) return std::nullopt;
    ++asked;
    // Twenty tools join while the tip waits for its answer, so it cannot count on its list staying
    // in place.
    for (UINT_PTR id = 100; id < 120; ++id) {  // the program may add others meanwhile
      TOOLINFOW other{sizeof other, 0, parent_, id, {}, nullptr, text, 0};
      SendMessageW(tip_, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&other));
    }
    request->lpszText = text;
    request->uFlags |= TTF_DI_SETITEM;
    return 0;
  };
  // On, off and on again shows the tip twice. TTF_DI_SETITEM made it keep the text, so it asks
  // once.
  for (const int x : {60, 120, 60}) {
    user.Move(x, 60);
    Run(10);
  }
  EXPECT_TRUE(IsShown());
  EXPECT_EQ(asked, 1);
  RECT frame{};
  GetWindowRect(tip_, &frame);
  EXPECT_LE(frame.right - frame.left, 110);
  EXPECT_GT(frame.bottom - frame.top, 30);
}

}  // namespace

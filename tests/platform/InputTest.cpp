/*
 * Queues mouse and key actions on a played user and checks which messages come out, in what order
 * and for which window. The actions wait until somebody asks for messages, so a test decides with
 * each peek how far the input gets. Settle lets waiting input run through to the windows, whose
 * messages are then compared through the log. Tests that clear the log do so to drop what creating
 * windows or earlier steps left there.
 */
#include <utility>

#include "platform/users/Input.h"
#include "tests/platform/PlayedUser.h"

namespace {

class Input : public DesktopTest {
 protected:
  // Each message found replaces the one before in the shared record, so checks on it have to come
  // before the next peek.
  static bool Peek(UINT first, UINT last, UINT flags = PM_REMOVE) {
    return PeekMessageW(&message, nullptr, first, last, flags);
  }
  static inline MSG message;
};

TEST_F(Input, ComesOneActionAtATime) {
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {100, 100, 400, 300});
  Settle();
  user.Press(150, 160);
  user.Move(170, 180);
  user.Release(170, 180);

  ASSERT_TRUE(Peek(0, 0, PM_NOREMOVE));
  EXPECT_EQ(message.message, WM_LBUTTONDOWN);
  // The asynchronous state changes once the press has come in, even if it was only looked at.
  // GetKeyState follows when the message is removed.
  EXPECT_TRUE(GetAsyncKeyState(VK_LBUTTON) & 0x8000);
  EXPECT_FALSE(GetKeyState(VK_LBUTTON) & 0x8000);  // not before the message is taken
  ASSERT_TRUE(Peek(0, 0));
  EXPECT_EQ(message.hwnd, window);
  // Relative to the window at (100, 100): 150 - 100 = 50 and 160 - 100 = 60.
  EXPECT_EQ(message.lParam, MAKELPARAM(50, 60));
  EXPECT_EQ(message.wParam, MK_LBUTTON);
  EXPECT_TRUE(GetKeyState(VK_LBUTTON) & 0x8000);

  // A tracker looks for mouse, key, paint and timer messages in turn.
  ASSERT_TRUE(Peek(WM_MOUSEFIRST, WM_MOUSELAST, PM_NOREMOVE));
  // The move is still waiting, so this fruitless search for keys must not bring in the release
  // behind it.
  EXPECT_FALSE(Peek(WM_KEYFIRST, WM_KEYLAST, PM_NOREMOVE));
  EXPECT_TRUE(GetAsyncKeyState(VK_LBUTTON) & 0x8000);  // the release has not been asked for
  ASSERT_TRUE(Peek(WM_MOUSEFIRST, WM_MOUSELAST));
  EXPECT_EQ(message.message, WM_MOUSEMOVE);
  ASSERT_TRUE(Peek(WM_MOUSEFIRST, WM_MOUSELAST));
  EXPECT_EQ(message.message, WM_LBUTTONUP);
  EXPECT_FALSE(GetAsyncKeyState(VK_LBUTTON) & 0x8000);
}

TEST_F(Input, IsNotHeldBackForEverByWhatNobodyTakes) {
  Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
  Settle();
  // The key comes before the press and the filter below never takes it. Repeated peeks must get
  // past it all the same, and the limit keeps the loop from running for ever.
  user.Key('A', true);
  user.Press(10, 10);
  int peeks = 0;
  while (!Peek(WM_MOUSEFIRST, WM_MOUSELAST) && peeks < 10'000) ++peeks;
  EXPECT_EQ(message.message, WM_LBUTTONDOWN);
}

TEST_F(Input, ReachesTheRightWindow) {
  const HWND back = Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 400});
  const HWND child = Make(WS_CHILD | WS_VISIBLE, {100, 100, 200, 200}, back);
  const HWND off = Make(WS_CHILD | WS_VISIBLE | WS_DISABLED, {200, 100, 300, 200}, back);
  const HWND front = Make(WS_POPUP | WS_VISIBLE, {300, 0, 700, 400});
  EXPECT_EQ(WindowFromPoint({150, 150}), child);
  EXPECT_EQ(WindowFromPoint({250, 150}), back);  // the disabled child is passed over
  // Unlike WindowFromPoint, this call takes points relative to the parent and also finds disabled
  // children.
  EXPECT_EQ(ChildWindowFromPoint(back, {250, 150}), off);
  EXPECT_EQ(WindowFromPoint({350, 150}), front);

  EXPECT_EQ(GetActiveWindow(), front);
  user.Click(150, 150);
  Settle();
  EXPECT_EQ(GetActiveWindow(), back);  // the press has activated it
  SetCapture(child);
  user.Move(90, 80);
  ASSERT_TRUE(Peek(0, 0));
  EXPECT_EQ(message.hwnd, child);
  // The captured child starts at (100, 100), so x = 90 becomes -10. The word has to be read as
  // signed, or it would be 65526.
  EXPECT_EQ(static_cast<SHORT>(LOWORD(static_cast<ULONG_PTR>(message.lParam))), -10);
  // A disabled window can't keep the mouse.
  EnableWindow(child, FALSE);
  EXPECT_EQ(GetCapture(), nullptr);

  EnableWindow(front, FALSE);
  log.clear();
  user.Click(500, 50);
  Settle();
  // The disabled window gets no press, but the press and the release each still ask for a cursor.
  EXPECT_EQ(Logged({{WM_LBUTTONDOWN, "DOWN"}, {WM_SETCURSOR, "CURSOR"}}), "CURSOR CURSOR");
}

TEST_F(Input, CountsDoubleClicksForThoseWhoAsk) {
  Register(u"Double", CS_DBLCLKS);
  Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100}, nullptr, u"A", 0, u"Double");
  Make(WS_POPUP | WS_VISIBLE, {100, 0, 200, 100}, nullptr, u"B");
  const std::vector<std::pair<UINT, const char*>> names = {{WM_LBUTTONDOWN, "DOWN"},
                                                           {WM_LBUTTONDBLCLK, "DOUBLE"}};
  // The second click is one pixel off and counts as double; the third starts afresh. The last two
  // hit B, whose class doesn't ask for double clicks.
  for (int x : {50, 51, 50, 150, 150}) user.Click(x, 50);
  Settle();
  EXPECT_EQ(Logged(names), "A:DOWN A:DOUBLE A:DOWN B:DOWN B:DOWN");
  log.clear();
  user.Click(50, 50);
  Settle();
  // Longer than the double-click time, so the next click at the same spot is a single one again.
  Platform::PassTime(600);
  user.Click(50, 50);
  Settle();
  EXPECT_EQ(Logged(names), "A:DOWN A:DOWN");
}

TEST_F(Input, MakesKeysAndCharacters) {
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
  Settle();
  log.clear();
  user.Key('Q', true, u"q");
  user.Key('Q', true, u"q");
  user.Key('Q', false);
  Settle();
  std::vector<Entry> keys;
  for (const Entry& entry : log) {
    if (entry.message >= WM_KEYFIRST && entry.message <= WM_KEYLAST) keys.push_back(entry);
  }
  ASSERT_EQ(keys.size(), 5u);
  const auto details = [&](std::size_t i) { return static_cast<DWORD>(keys[i].lParam); };
  // The low word is the repeat count, 0x10 above it the scan code. Bit 30 says that the key was
  // down before, bit 31 that it is being released, hence 0x40 for the repeat and 0xC0 for the
  // release.
  EXPECT_EQ(details(0), 0x00100001u);
  EXPECT_EQ(keys[1].message, WM_CHAR);
  EXPECT_EQ(keys[1].wParam, u'q');
  EXPECT_EQ(details(2), 0x40100001u);  // held on
  EXPECT_EQ(details(4), 0xC0100001u);
  EXPECT_EQ(keys[4].window, window);

  log.clear();
  user.Key(VK_MENU, true);
  user.Key('F', true, u"f");
  user.Key('F', false);
  user.Key(VK_MENU, false);
  Settle();
  // F is released while Alt is held and stays a system key; the release of Alt itself comes as a
  // plain one.
  EXPECT_EQ(Logged({{WM_SYSKEYDOWN, "SYSDOWN"},
                    {WM_SYSCHAR, "SYSCHAR"},
                    {WM_SYSKEYUP, "SYSUP"},
                    {WM_KEYUP, "UP"}}),
            "SYSDOWN SYSDOWN SYSCHAR SYSUP UP");
  EXPECT_EQ(SendMessageW(window, WM_QUERYUISTATE, 0, 0), UISF_HIDEFOCUS);  // Alt shows mnemonics

  // Each key must survive the way to its scan code and back, so no two of them may share a code.
  for (int key : {VK_RETURN, VK_ESCAPE, VK_LEFT, VK_F12, int{'Z'}, VK_OEM_4, VK_DELETE}) {
    EXPECT_EQ(
        MapVirtualKeyW(MapVirtualKeyW(static_cast<UINT>(key), MAPVK_VK_TO_VSC), MAPVK_VSC_TO_VK),
        static_cast<UINT>(key));
  }
  EXPECT_EQ(MapVirtualKeyW('Z', MAPVK_VK_TO_CHAR), UINT{'Z'});
  EXPECT_EQ(MapVirtualKeyW(VK_OEM_4, MAPVK_VK_TO_CHAR), UINT{'['});
}

TEST_F(Input, RespectsSwappedButtons) {
  Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
  Settle();
  Platform::SetSwappedButtons(true);
  user.Press(50, 50, 1);
  ASSERT_TRUE(Peek(0, 0));
  EXPECT_EQ(message.message, WM_LBUTTONDOWN);
  EXPECT_TRUE(GetAsyncKeyState(VK_RBUTTON) & 0x8000);  // the button itself
  EXPECT_TRUE(GetKeyState(VK_LBUTTON) & 0x8000);
}

TEST_F(Input, MovesSizesAndClosesWindowsByTheirFrames) {
  const HWND window = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {100, 100, 400, 300}, nullptr, u"A");
  Settle();
  log.clear();
  // Twelve pixels below the top edge, on the caption. The drag ends 20 to the right and 30 down,
  // which takes the corner from (100, 100) to (120, 130).
  user.Press(200, 112);
  user.Move(210, 122);
  user.Move(220, 142);
  user.Release(220, 142);
  Settle();
  EXPECT_EQ(Logged({{WM_ENTERSIZEMOVE, "ENTER"}, {WM_MOVE, "MOVE"}, {WM_EXITSIZEMOVE, "EXIT"}}),
            "A:ENTER A:MOVE A:MOVE A:EXIT");
  RECT rect;
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.left, 120);
  EXPECT_EQ(rect.top, 130);

  user.Press(120, 230);  // the left edge
  user.Move(1000, 230);
  user.Release(1000, 230);
  Settle();
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.right, 420);  // stays, however far the mouse goes
  EXPECT_EQ(rect.left, 420 - GetSystemMetrics(SM_CXMIN));

  user.Press(200, 142);  // off the close box again before the release
  // The rectangle is the one after sizing, so x is 420 - 15 = 405, on the close box. A press there
  // closes the window only if the release is there too.
  const int x = rect.right - 15;
  user.actions.clear();
  user.Press(x, 142);
  user.Move(x, 250);
  user.Release(x, 250);
  Settle();
  EXPECT_TRUE(IsWindow(window));
  user.Click(x, 142);
  Settle();
  EXPECT_FALSE(IsWindow(window));

  const HWND other = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
  user.Key(VK_MENU, true);
  user.Key(VK_F4, true);
  Settle();
  EXPECT_FALSE(IsWindow(other));
}

TEST_F(Input, LeavesTimersAndPaintsForLast) {
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
  Settle();
  SetTimer(window, 5, 20, nullptr);
  // Five periods of the timer go by, yet they may leave only one message.
  Platform::PassTime(100);
  InvalidateRect(window, nullptr, FALSE);
  user.Press(10, 10);
  PostMessageW(window, WM_USER, 0, 0);
  std::vector<UINT> order;
  while (Peek(0, 0)) {
    order.push_back(message.message);
    // Peeking doesn't take WM_PAINT away. It comes back until the window has painted, so without
    // the dispatch this loop would not end.
    DispatchMessageW(&message);
  }
  // One timer message however late. The paint goes before input that had not been asked for yet.
  EXPECT_EQ(order, (std::vector<UINT>{WM_USER, WM_PAINT, WM_LBUTTONDOWN, WM_TIMER}));
}

TEST_F(Input, WakesUpForTimersWithoutAWindow) {
  // Static, because a timer procedure can't be a lambda with captures.
  static int calls;
  calls = 0;
  const std::uint64_t start = Platform::ClockMilliseconds();
  const UINT_PTR timer = SetTimer(nullptr, 0, 67, [](HWND, UINT, UINT_PTR, DWORD) { ++calls; });
  ASSERT_TRUE(GetMessageW(&message, nullptr, 0, 0));
  EXPECT_EQ(message.message, WM_TIMER);
  // Exactly 67: waiting moves the clock to the moment the timer is due and no further.
  EXPECT_EQ(Platform::ClockMilliseconds() - start, 67u);
  DispatchMessageW(&message);
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(KillTimer(nullptr, timer));
  // The message still names the procedure, but it must not be called for a timer that is gone.
  DispatchMessageW(&message);
  EXPECT_EQ(calls, 1);
  EXPECT_FALSE(KillTimer(nullptr, timer));

  PostQuitMessage(3);
  EXPECT_FALSE(Peek(WM_MOUSEFIRST, WM_MOUSELAST));  // a tracker doesn't swallow it
  // WM_QUIT passes any filter here and makes GetMessageW return zero, with the exit code in
  // wParam.
  EXPECT_FALSE(GetMessageW(&message, nullptr, WM_MOUSEFIRST, WM_MOUSELAST));
  EXPECT_EQ(message.wParam, 3u);
}

TEST_F(Input, MayBeTakenWhileAWindowIsAskedForItsParts) {
  Make(WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
  Settle();
  handler = [](HWND, UINT asked, WPARAM, LPARAM) -> std::optional<LRESULT> {
    static bool isInside = false;
    // The exchange sets the flag and returns its old value. The first hit test therefore goes on
    // to fetch messages from within, while a nested one gets the default answer instead of
    // recursing without end.
    if (asked != WM_NCHITTEST || std::exchange(isInside, true)) return std::nullopt;
    Settle();
    isInside = false;
    return HTCLIENT;
  };
  user.Click(10, 10);
  log.clear();
  Settle();
  // The click was being looked up when it was asked for again, and still arrives once.
  EXPECT_EQ(Logged({{WM_LBUTTONDOWN, "DOWN"}, {WM_LBUTTONUP, "UP"}}), "DOWN UP");
}

}  // namespace

/*
 * Plays through the life of windows: the order of their messages, their limits, stacking,
 * activation, monitors, MDI children and drop targets. A test makes windows, often clears the log,
 * does one thing and compares the messages that Logged picks out, or asks for the state directly.
 * A handler that returns a value answers a message in place of the default procedure, and nullopt
 * lets the message go on. What the played user does takes effect when the messages are pumped, so
 * Settle or a loop has to come before the checks.
 */
#include "platform/DragDrop.h"
#include "platform/Windows.h"
#include "tests/platform/PlayedUser.h"

namespace {

using Windows = DesktopTest;

// Logged gives only the messages in the table it gets, as "A:SIZE" for the window titled A. Others
// may come between them unseen.
const std::vector<std::pair<UINT, const char*>> kPlaceMessages = {
    {WM_GETMINMAXINFO, "LIMITS"},
    {WM_NCCREATE, "NCCREATE"},
    {WM_NCCALCSIZE, "CALC"},
    {WM_CREATE, "CREATE"},
    {WM_SHOWWINDOW, "SHOW"},
    {WM_WINDOWPOSCHANGING, "CHANGING"},
    {WM_MOVE, "MOVE"},
    {WM_WINDOWPOSCHANGED, "CHANGED"},
    {WM_SIZE, "SIZE"},
    {WM_DESTROY, "DESTROY"},
    {WM_NCDESTROY, "NCDESTROY"}};

const std::vector<std::pair<UINT, const char*>> kActivationMessages = {
    {WM_NCACTIVATE, "NCACTIVATE"}, {WM_ACTIVATE, "ACTIVATE"}, {WM_ACTIVATEAPP, "APP"},
    {WM_SETFOCUS, "FOCUS"},        {WM_KILLFOCUS, "UNFOCUS"}, {WM_ENABLE, "ENABLE"},
    {WM_CANCELMODE, "CANCEL"}};

TEST_F(Windows, TellTheirLifeInOrder) {
  const HWND window = Make(WS_OVERLAPPEDWINDOW, {100, 50, 500, 350}, nullptr, u"A");
  // Made without WS_VISIBLE, the window hears nothing of its place yet; MOVE and SIZE come when it
  // is first shown.
  EXPECT_EQ(Logged(kPlaceMessages), "A:LIMITS A:NCCREATE A:CALC A:CREATE");
  log.clear();
  ShowWindow(window, SW_SHOW);
  EXPECT_EQ(Logged(kPlaceMessages), "A:SHOW A:CHANGING A:CHANGED A:MOVE A:SIZE");
  log.clear();
  // Both change, x from 100 to 120 and the width from 400 to 410, so MOVE and SIZE both follow.
  MoveWindow(window, 120, 50, 410, 300, TRUE);
  EXPECT_EQ(Logged(kPlaceMessages), "A:LIMITS A:CHANGING A:CALC A:CHANGED A:MOVE A:SIZE");
  log.clear();
  MoveWindow(window, 120, 50, 410, 300, TRUE);
  EXPECT_EQ(Logged(kPlaceMessages), "A:LIMITS A:CHANGING");  // nothing changes

  // Only the default procedure makes WM_MOVE and WM_SIZE.
  handler = [](HWND, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    return message == WM_WINDOWPOSCHANGED ? std::optional<LRESULT>(0) : std::nullopt;
  };
  log.clear();
  MoveWindow(window, 0, 0, 300, 300, TRUE);
  EXPECT_EQ(Logged(kPlaceMessages), "A:LIMITS A:CHANGING A:CALC A:CHANGED");
  handler = nullptr;

  Make(WS_CHILD | WS_VISIBLE, {0, 0, 10, 10}, window, u"B");
  log.clear();
  // A visible window is hidden first. DESTROY then goes from parent to child, and NCDESTROY from
  // child to parent.
  DestroyWindow(window);
  EXPECT_EQ(Logged(kPlaceMessages),
            "A:SHOW A:CHANGING A:CHANGED A:DESTROY B:DESTROY B:NCDESTROY A:NCDESTROY");
  EXPECT_FALSE(IsWindow(window));
}

TEST_F(Windows, KeepWithinTheLimitsThatTheySet) {
  handler = [](HWND, UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
    if (message != WM_GETMINMAXINFO) return std::nullopt;
    auto& limits = *reinterpret_cast<MINMAXINFO*>(lParam);
    limits.ptMinTrackSize = {200, 150};
    limits.ptMaxTrackSize = {600, 400};
    return 0;
  };
  // The limits hold from the start: 50 by 50 grows to the smallest size. Later the width of 2000
  // is cut to 600, while the height of 300 lies between 150 and 400 and stays.
  const HWND window = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 50, 50});
  RECT rect;
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.right, 200);
  MoveWindow(window, 10, 10, 2000, 300, TRUE);
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.right - rect.left, 600);
  EXPECT_EQ(rect.bottom - rect.top, 300);
}

TEST_F(Windows, MaximizeMinimizeAndComeBack) {
  const RECT place{100, 50, 500, 350};
  const HWND window = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, place);
  const HWND palette = Make(WS_POPUP | WS_VISIBLE, {0, 0, 90, 90}, window);
  ShowWindow(window, SW_MAXIMIZE);
  EXPECT_TRUE(IsZoomed(window));
  EXPECT_EQ(log.back().message, WM_SIZE);
  EXPECT_EQ(log.back().wParam, SIZE_MAXIMIZED);
  RECT rect;
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.right, 1280);
  // A maximized window follows its monitor when that changes size.
  Platform::SetMonitorSize(1000, 700);
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.right, 1000);

  ShowWindow(window, SW_MINIMIZE);
  EXPECT_TRUE(IsIconic(window));
  EXPECT_FALSE(IsWindowVisible(palette));
  WINDOWPLACEMENT placement{sizeof placement, 0, 0, {}, {}, {}};
  // The normal place is kept through both maximizing and minimizing, for the second SW_RESTORE
  // below. The first one only leads back to maximized.
  ASSERT_TRUE(GetWindowPlacement(window, &placement));
  EXPECT_EQ(placement.rcNormalPosition.right, place.right);
  ShowWindow(window, SW_RESTORE);
  EXPECT_TRUE(IsZoomed(window));  // as it was before
  EXPECT_TRUE(IsWindowVisible(palette));
  ShowWindow(window, SW_RESTORE);
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.left, place.left);
  EXPECT_EQ(rect.bottom, place.bottom);
}

TEST_F(Windows, KeepOwnedAndTopmostOnesInFront) {
  const RECT place{0, 0, 200, 200};
  const HWND owner = Make(WS_POPUP | WS_VISIBLE, place, nullptr, u"O");
  const HWND palette = Make(WS_POPUP | WS_VISIBLE, place, owner, u"P");
  const HWND other = Make(WS_POPUP | WS_VISIBLE, place, nullptr, u"X");
  const HWND top = Make(WS_POPUP | WS_VISIBLE, place, nullptr, u"T", WS_EX_TOPMOST);
  // First letters of the titles, from front to back.
  const auto order = [] {
    std::string text;
    for (const auto& window : Platform::VisibleWindows()) {
      text += static_cast<char>(window.title[0]);
    }
    return text;
  };
  EXPECT_EQ(order(), "TXPO");
  // The owner comes up with its palette still before it, but both stay behind the topmost window.
  BringWindowToTop(owner);
  EXPECT_EQ(order(), "TPOX");
  SetWindowPos(palette, HWND_BOTTOM, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
  EXPECT_EQ(order(), "TPOX");  // never behind its owner
  SetWindowPos(other, HWND_TOPMOST, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
  EXPECT_EQ(order(), "XTPO");  // among the topmost the last comes first
  EXPECT_EQ(GetParent(palette), owner);
  // Owned windows die with their owner.
  DestroyWindow(owner);
  EXPECT_FALSE(IsWindow(palette));
  EXPECT_EQ(order(), "XT");
  EXPECT_TRUE(IsWindow(top));
}

TEST_F(Windows, ActivateInOrder) {
  const HWND a = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 200, 200}, nullptr, u"A");
  log.clear();
  // The new window is owned by a and takes the activation from it. The focus moves only after both
  // have been told of the activation.
  const HWND b = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {50, 0, 250, 200}, a, u"B");
  EXPECT_EQ(Logged(kActivationMessages),
            "A:NCACTIVATE A:ACTIVATE B:NCACTIVATE B:ACTIVATE A:UNFOCUS B:FOCUS");
  log.clear();
  EnableWindow(a, FALSE);
  EXPECT_EQ(Logged(kActivationMessages), "A:CANCEL A:ENABLE");
  EXPECT_EQ(SetFocus(a), nullptr);
  EXPECT_EQ(GetFocus(), b);
  // Enabled before b goes, so that a can take the activation and the focus back.
  EnableWindow(a, TRUE);
  log.clear();
  DestroyWindow(b);
  EXPECT_EQ(GetActiveWindow(), a);
  EXPECT_EQ(GetFocus(), a);

  // The user turns to another program and comes back.
  log.clear();
  // Losing the program's focus leaves no window active. On return the application is told first,
  // and the focus comes last.
  user.actions = {{.kind = PlayedUser::Action::Kind::kFocusLost}};
  Settle();
  EXPECT_EQ(Logged(kActivationMessages), "A:NCACTIVATE A:ACTIVATE A:APP A:UNFOCUS");
  EXPECT_EQ(GetActiveWindow(), nullptr);
  log.clear();
  user.actions = {{.kind = PlayedUser::Action::Kind::kFocusGained}};
  Settle();
  EXPECT_EQ(Logged(kActivationMessages), "A:APP A:NCACTIVATE A:ACTIVATE A:FOCUS");
}

TEST_F(Windows, CarryWordsAndReplacedProcedures) {
  const HWND parent = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
  // For a child window the menu parameter carries its id, here one wider than 16 bits, which must
  // come back whole.
  const HWND window =
      CreateWindowExW(0, u"plain", nullptr, WS_CHILD, 0, 0, 9, 9, parent,
                      reinterpret_cast<HMENU>(UINT_PTR{0x5663746C}), nullptr, nullptr);
  EXPECT_EQ(GetWindowLongPtrW(window, GWLP_ID), 0x5663746C);
  SetWindowLongPtrW(window, 0, 0x123456789ABCDEF0);
  EXPECT_EQ(GetWindowLongPtrW(window, 0), 0x123456789ABCDEF0);
  EXPECT_EQ(SetWindowLongPtrW(window, 1, 5), 0);  // past the extra bytes

  // A lambda that captures nothing is needed to make a WNDPROC, so the old procedure has to be
  // kept in a static. All but WM_USER goes on to it; without that the text set below would not be
  // stored.
  static WNDPROC replaced;
  const WNDPROC replacement = [](HWND self, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_USER) return LRESULT{7};
    return CallWindowProcW(replaced, self, message, wParam, lParam);
  };
  replaced = reinterpret_cast<WNDPROC>(
      SetWindowLongPtrW(window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(replacement)));
  EXPECT_EQ(SendMessageW(window, WM_USER, 0, 0), 7);
  SetWindowTextW(window, u"Text");
  EXPECT_EQ(GetWindowTextLengthW(window), 4);
}

TEST_F(Windows, ShareTheirKeyboardCues) {
  const HWND top = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
  const HWND child = Make(WS_CHILD | WS_VISIBLE, {0, 0, 50, 50}, top);
  const HWND sibling = Make(WS_CHILD | WS_VISIBLE, {50, 0, 99, 50}, top);
  EXPECT_EQ(SendMessageW(sibling, WM_QUERYUISTATE, 0, 0), UISF_HIDEACCEL | UISF_HIDEFOCUS);
  // The cues belong to the whole tree: a change sent to one child also shows in its sibling and in
  // the top window. Only the flag named is cleared, so the focus stays hidden.
  SendMessageW(child, WM_CHANGEUISTATE, MAKELONG(UIS_CLEAR, UISF_HIDEACCEL), 0);
  EXPECT_EQ(SendMessageW(sibling, WM_QUERYUISTATE, 0, 0), UISF_HIDEFOCUS);
  EXPECT_EQ(SendMessageW(top, WM_QUERYUISTATE, 0, 0), UISF_HIDEFOCUS);
}

// Windows that die while they are gone through are left out, and nothing can be born in them.
TEST_F(Windows, SurviveEachOthersDeath) {
  // Static, because the callback captures nothing; cleared in case the test runs more than once.
  static std::vector<HWND> seen;
  seen.clear();
  const HWND a = Make(WS_POPUP, {0, 0, 9, 9});
  const HWND b = Make(WS_POPUP, {0, 0, 9, 9});
  static HWND victim;
  victim = a;
  // The window made last is met first. While b is visited a dies, so the walk must skip it and
  // seen holds b alone.
  EnumThreadWindows(
      GetWindowThreadProcessId(a, nullptr),
      [](HWND window, LPARAM) -> BOOL {
        seen.push_back(window);
        DestroyWindow(victim);
        return TRUE;
      },
      0);
  EXPECT_EQ(seen, std::vector<HWND>{b});

  // A window being destroyed refuses new children in both messages, and destroying it again from
  // within must not start its end over.
  handler = [](HWND window, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    if (message == WM_DESTROY || message == WM_NCDESTROY) {
      EXPECT_EQ(Make(WS_CHILD, {0, 0, 9, 9}, window), nullptr);
      DestroyWindow(window);
    }
    return std::nullopt;
  };
  Make(WS_CHILD, {0, 0, 9, 9}, b);
  EXPECT_TRUE(DestroyWindow(b));
  EXPECT_FALSE(IsWindow(b));
}

TEST_F(Windows, LieOnSeveralMonitors) {
  // The second monitor lies to the left of the first, so the desktop starts at x = -600 and is 600
  // + 1000 = 1600 wide. The first keeps 40 pixels at the bottom out of its work area.
  const Platform::Monitor monitors[] = {{{0, 0, 1000, 800}, {0, 0, 1000, 760}},
                                        {{-600, 0, 0, 500}, {-600, 0, 0, 500}}};
  Platform::SetMonitors(monitors);
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {-500, 100, -300, 200});
  Settle();
  EXPECT_EQ(Platform::DesktopOrigin().x, -600);
  EXPECT_EQ(Platform::ComposeDesktop().width, 1600);
  EXPECT_EQ(WindowFromPoint({-400, 150}), window);

  const HMONITOR left = MonitorFromWindow(window, MONITOR_DEFAULTTONULL);
  MONITORINFOEXW info{};
  // The size tells GetMonitorInfoW which of the two structures it gets, so it must be set before
  // the call.
  info.cbSize = sizeof info;
  ASSERT_TRUE(GetMonitorInfoW(left, &info));
  EXPECT_EQ(info.rcMonitor.left, -600);
  // Without MONITORINFOF_PRIMARY this is not the main monitor, whose work area SPI_GETWORKAREA
  // gives below.
  EXPECT_EQ(info.dwFlags, 0u);
  ShowWindow(window, SW_MAXIMIZE);
  RECT rect;
  GetWindowRect(window, &rect);
  EXPECT_EQ(rect.left, -600);
  EXPECT_EQ(rect.bottom, 500);
  RECT work;
  SystemParametersInfoW(SPI_GETWORKAREA, 0, &work, 0);
  EXPECT_EQ(work.bottom, 760);
}

TEST_F(Windows, HoldDocuments) {
  const HWND frame = Make(WS_OVERLAPPEDWINDOW | WS_VISIBLE, {0, 0, 600, 500});
  CLIENTCREATESTRUCT creation{};
  const HWND client = CreateWindowExW(0, u"MDICLIENT", nullptr, WS_CHILD | WS_VISIBLE, 0, 0, 500,
                                      400, frame, nullptr, nullptr, &creation);
  const DWORD style = WS_CHILD | WS_CAPTION | WS_SYSMENU | WS_VISIBLE;
  const HWND a = Make(style, {10, 10, 300, 200}, client, u"A", WS_EX_MDICHILD);
  const HWND b = Make(style, {50, 50, 350, 250}, client, u"B", WS_EX_MDICHILD);
  log.clear();
  // The child made last is active, so B is told that it loses its place before A is told that it
  // gains it.
  SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(a), 0);
  EXPECT_EQ(Logged({{WM_MDIACTIVATE, "MDI"}}), "B:MDI A:MDI");
  EXPECT_EQ(GetFocus(), a);
  SendMessageW(client, WM_MDIDESTROY, reinterpret_cast<WPARAM>(a), 0);
  EXPECT_FALSE(IsWindow(a));
  EXPECT_EQ(GetFocus(), b);

  const HWND c = Make(style, {90, 90, 390, 290}, client, u"C", WS_EX_MDICHILD);
  SendMessageW(client, WM_MDIACTIVATE, reinterpret_cast<WPARAM>(c), 0);

  // A click on the active one's caption leaves the keyboard where it is in it.
  const HWND field = Make(WS_CHILD | WS_VISIBLE, {10, 10, 90, 30}, c);
  SetFocus(field);
  // The answer of an MDI child decides here whether the click moves the focus.
  handler = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
    if (message != WM_MOUSEACTIVATE) return std::nullopt;
    return DefMDIChildProcW(window, message, wParam, lParam);
  };
  RECT place;
  GetWindowRect(c, &place);
  user.Click(place.left + 100, place.top + 10);
  Settle();
  EXPECT_EQ(GetFocus(), field);
  DestroyWindow(field);

  // A maximized one goes on filling the frame.
  ShowWindow(c, SW_MAXIMIZE);
  // Its client area has changed size, so the maximized child has to change with it. Its own width
  // of 390 - 90 = 300 is kept for the restore.
  MoveWindow(client, 0, 0, 450, 350, TRUE);
  GetWindowRect(c, &place);
  EXPECT_EQ(place.right - place.left, 450);
  EXPECT_EQ(place.bottom - place.top, 350);
  ShowWindow(c, SW_RESTORE);
  GetWindowRect(c, &place);
  EXPECT_EQ(place.right - place.left, 300);

  // Ctrl+F4 reaches the child as WM_CLOSE, which has to go to the MDI procedure to take the child
  // out of its client.
  handler = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> std::optional<LRESULT> {
    if (message != WM_CLOSE) return std::nullopt;
    return DefMDIChildProcW(window, message, wParam, lParam);
  };
  // Strikes the key and then pumps the queue. TranslateMDISysAccel sees each message first, and
  // one that it takes must not be dispatched as well.
  const auto strike = [&](int key, bool withControl) {
    if (withControl) user.Key(VK_CONTROL, true);
    user.Key(key, true);
    user.Key(key, false);
    if (withControl) user.Key(VK_CONTROL, false);
    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
      if (!TranslateMDISysAccel(client, &message)) DispatchMessageW(&message);
    }
  };
  constexpr int kF6 = VK_F1 + 5;
  // F6 alone does nothing. With Ctrl it goes to the next child, and as b and c are the only ones
  // left, a second stroke comes back to c.
  strike(kF6, false);
  EXPECT_EQ(GetFocus(), c);
  strike(kF6, true);
  EXPECT_EQ(GetFocus(), b);
  strike(kF6, true);
  EXPECT_EQ(GetFocus(), c);
  strike(VK_F4, true);
  EXPECT_FALSE(IsWindow(c));
  EXPECT_EQ(GetFocus(), b);
}

// A drop target on the test's stack: Release only counts and deletes nothing. The count starts at
// 1 for the test itself.
class CountedTarget : public IDropTarget {
 public:
  HRESULT QueryInterface(REFIID, void**) override { return E_NOINTERFACE; }
  ULONG AddRef() override { return ++references; }
  ULONG Release() override { return --references; }
  HRESULT DragEnter(IDataObject*, DWORD, POINTL, DWORD*) override { return S_OK; }
  HRESULT DragOver(DWORD, POINTL, DWORD*) override { return S_OK; }
  HRESULT DragLeave() override { return S_OK; }
  HRESULT Drop(IDataObject*, DWORD, POINTL, DWORD*) override { return S_OK; }
  ULONG references = 1;
};

TEST_F(Windows, RegisterDropTargets) {
  CountedTarget target;
  const HWND window = Make(WS_POPUP, {0, 0, 9, 9});
  EXPECT_EQ(RegisterDragDrop(window, &target), S_OK);
  // The refused second registration must not add a reference: one is the test's and one the
  // window's, which goes when the window is destroyed.
  EXPECT_EQ(RegisterDragDrop(window, &target), DRAGDROP_E_ALREADYREGISTERED);
  EXPECT_EQ(Platform::DropTargetOf(window), &target);
  EXPECT_EQ(target.references, 2u);
  DestroyWindow(window);
  EXPECT_EQ(target.references, 1u);
}

TEST_F(Windows, AreNotActiveAfterTheirEnd) {
  const HWND behind = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100}, nullptr, u"A");
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {0, 0, 100, 100}, nullptr, u"B");
  // The dying window asks for the focus in its own WM_DESTROY. Whatever it gets then must not
  // last: the activation and the focus pass to the window behind.
  handler = [](HWND ending, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    if (message == WM_DESTROY) SetFocus(ending);
    return std::nullopt;
  };
  DestroyWindow(window);
  EXPECT_EQ(GetActiveWindow(), behind);
  EXPECT_EQ(GetFocus(), behind);
}

}  // namespace

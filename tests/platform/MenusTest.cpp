/*
 * Builds menus and checks their entries, then opens them on a scripted desktop and compares the
 * chosen command with the expected one. TrackPopupMenu returns only when the menu has closed, so
 * the script has to exist before the call and supplies the input during it. With TPM_RETURNCMD the
 * answer is the command itself, or 0 if nothing was chosen. The owner window's procedure shows
 * what reaches the program while a menu is open.
 */
#include <gtest/gtest.h>

#include "platform/Menus.h"
#include "platform/Windows.h"
#include "tests/support/ScriptedDesktop.h"

namespace {

MENUITEMINFOW Info(UINT mask) {
  MENUITEMINFOW info{};
  info.cbSize = sizeof info;
  info.fMask = mask;
  return info;
}

// Answers 0 when there is no such entry, so a command of 0 can't be told from a missing one.
UINT CommandAt(HMENU menu, UINT position) {
  MENUITEMINFOW info = Info(MIIM_ID);
  return GetMenuItemInfoW(menu, position, TRUE, &info) ? info.wID : 0;
}

TEST(Menus, KeepTheirEntriesInOrder) {
  const HMENU menu = CreatePopupMenu();
  // Position -1 appends; position 1 below then pushes the last entry back to position 2.
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION, 10, u"First");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION, 0x12345678, u"Last\tCtrl+L");
  InsertMenuW(menu, 1, MF_BYPOSITION | MF_GRAYED, 20, u"Middle");
  EXPECT_EQ(GetMenuItemCount(menu), 3);
  EXPECT_EQ(CommandAt(menu, 1), 20u);
  EXPECT_EQ(CommandAt(menu, 2), 0x12345678u);

  char16_t text[8] = u"";
  MENUITEMINFOW info = Info(MIIM_TYPE | MIIM_STATE);
  info.dwTypeData = text;
  // The room includes the closing zero, so 7 characters fit, the tab being one of them.
  info.cch = 8;
  // FALSE looks the entry up by its command, which needs more than 16 bits here and must not be
  // cut.
  ASSERT_TRUE(GetMenuItemInfoW(menu, 0x12345678, FALSE, &info));
  EXPECT_EQ(std::u16string(text), u"Last\tCt");  // cut where the room ends
  EXPECT_EQ(info.fState, MFS_ENABLED);

  EXPECT_TRUE(RemoveMenu(menu, 1, MF_BYPOSITION));
  // Two entries are left, at 0 and 1, so position 2 is already past the end.
  EXPECT_FALSE(RemoveMenu(menu, 2, MF_BYPOSITION));
  EXPECT_EQ(CommandAt(menu, 1), 0x12345678u);
  EXPECT_TRUE(DestroyMenu(menu));
  EXPECT_FALSE(DestroyMenu(menu));
  EXPECT_EQ(GetMenuItemCount(menu), -1);
}

// A menu of "Cut" (11), "Copy" (12, disabled), a separator, "More" (21 "Left", 22 "Right") and
// "Close" (13).
HMENU MakeMenu() {
  const HMENU more = CreatePopupMenu();
  InsertMenuW(more, UINT(-1), MF_BYPOSITION, 21, u"&Left");
  InsertMenuW(more, UINT(-1), MF_BYPOSITION, 22, u"&Right");
  const HMENU menu = CreatePopupMenu();
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_CHECKED, 11, u"Cu&t\tCtrl+X");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_GRAYED, 12, u"&Copy");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_SEPARATOR, 0, nullptr);
  // For a submenu, its handle takes the place of the command. Destroying the outer menu destroys
  // the submenu with it.
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION | MF_POPUP, reinterpret_cast<UINT_PTR>(more), u"&More");
  InsertMenuW(menu, UINT(-1), MF_BYPOSITION, 13, u"C&lose");
  return menu;
}

int presses = 0;
HMENU doomedMenu = nullptr;  // destroyed as soon as one of its entries is marked

LRESULT CALLBACK OwnerProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_LBUTTONDOWN) ++presses;
  // Sent only when a menu is tracked without TPM_NONOTIFY, so the menus opened by Choose don't get
  // here.
  if (message == WM_MENUSELECT) DestroyMenu(doomedMenu);
  return DefWindowProcW(window, message, wParam, lParam);
}

// What TrackPopupMenu answers when the menu opens at (100, 100) and the script goes on from there.
int Choose(const std::string& script) {
  ScriptedDesktop desktop(script);
  const HWND owner = ScriptedDesktop::OpenOwner(OwnerProcedure);
  presses = 0;
  const HMENU menu = MakeMenu();
  const int chosen =
      TrackPopupMenu(menu, TPM_RETURNCMD | TPM_NONOTIFY, 100, 100, 0, owner, nullptr);
  // Nothing may be left behind: no capture, no window but the owner, and no characters from the
  // keys that worked the menu.
  EXPECT_EQ(GetCapture(), nullptr);
  EXPECT_EQ(Platform::VisibleWindows().size(), 1u);
  MSG left;
  EXPECT_FALSE(PeekMessageW(&left, nullptr, WM_CHAR, WM_CHAR, PM_NOREMOVE)) << script;
  DestroyMenu(menu);
  return chosen;
}

TEST(Menus, AreChosenFromByMouseAndKeys) {
  // Up from nothing marks the last entry. The letter c belongs to the disabled "Copy" and leaves
  // the menu open for Escape. After m, Escape closes just the submenu; the next Up skips the
  // separator to "Copy", and another reaches "Cut", hence 11.
  const struct {
    const char* script;
    int command;
  } cases[] = {
      {"click 130 112", 11},
      {"drag 90 90 130 112", 0},             // a press beside the menu closes it
      {"click 130 131\nclick 130 112", 11},  // a disabled entry does nothing
      {"key Down\nkey Enter", 11},
      {"key Up\nkey Enter", 13},
      {"key t", 11},
      {"key l", 13},
      {"key c\nkey Escape", 0},
      {"key m\nkey r", 22},
      {"key m\nkey Escape\nkey Up\nkey Up\nkey Enter", 11},
      {"key Escape", 0},
      {"wait 10", 0},  // closed at the end of the script
  };
  for (const auto& [script, command] : cases) {
    EXPECT_EQ(Choose(script), command) << script;
    EXPECT_EQ(presses, 0) << script;
  }
}

// As when somebody double-clicks whatever opens menus.
TEST(Menus, StayOpenAfterADoubleClick) {
  // The second press of a double click leaves the menu open. A press after 600 milliseconds or 10
  // pixels away is a new one: it closes the first menu with 0, and the owner opens another, where
  // 11 is chosen.
  const struct {
    const char* script;
    const char* chosen;
  } cases[] = {
      {"doubleclick 50 50\nkey Down\nkey Enter", "11 "},
      {"click 50 50\nwait 600\nclick 50 50\nkey Down\nkey Enter", "0 11 "},
      {"click 50 50\nclick 60 50\nkey Down\nkey Enter", "0 11 "},
  };
  // Static, because a window procedure can't be a lambda with captures; cleared for each case.
  static std::string chosen;
  for (const auto& [script, expected] : cases) {
    const ScriptedDesktop desktop(script);
    chosen.clear();
    const HWND owner =
        ScriptedDesktop::OpenOwner([](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
          if (message != WM_LBUTTONDOWN) return DefWindowProcW(window, message, wParam, lParam);
          const HMENU menu = MakeMenu();
          constexpr UINT kFlags = TPM_RETURNCMD | TPM_NONOTIFY;
          chosen +=
              std::to_string(TrackPopupMenu(menu, kFlags, 100, 100, 0, window, nullptr)) + ' ';
          DestroyMenu(menu);
          return LRESULT{0};
        });
    // The loop checks for the owner first, so that it doesn't wait for messages once the window is
    // gone.
    MSG message;
    while (IsWindow(owner) && GetMessageW(&message, nullptr, 0, 0)) DispatchMessageW(&message);
    EXPECT_EQ(chosen, expected) << script;
  }
}

TEST(Menus, MayGoWhileTheyAreOpen) {
  // Down marks "Cut", and the owner destroys the menu at once. Up must still go round to "Close"
  // and Enter still choose its 13.
  const ScriptedDesktop desktop("key Down\nkey Up\nkey Enter");
  const HWND owner = ScriptedDesktop::OpenOwner(OwnerProcedure);
  doomedMenu = MakeMenu();
  EXPECT_EQ(TrackPopupMenu(doomedMenu, TPM_RETURNCMD, 100, 100, 0, owner, nullptr), 13);
}

}  // namespace

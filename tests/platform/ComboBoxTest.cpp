/*
 * Drives combo boxes by mouse, keys and messages, and checks the choice, the list window and the
 * notices to the parent. MakeBox gives the tests four items, rows of 20 and the first item chosen,
 * and the click positions are worked out from that. Listen installs a handler that records notices
 * in told_, and Told returns and empties them. Clicks and moves wait for Settle, while Strike and
 * SendMessageW show their effect without it.
 */
#include "tests/platform/ControlWindow.h"

namespace {

class ComboBox : public ControlWindow {
 protected:
  HWND MakeBox(DWORD style = CBS_DROPDOWNLIST) {
    const HWND box = MakeControl(u"COMBOBOX", style, {10, 10, 110, 31});
    for (const LPCWSTR text : {u"Alpha", u"Beta", u"Gamma", u"Delta"}) {
      // An index of -1 appends, so the items keep the order of the list above.
      SendMessageW(box, CB_INSERTSTRING, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(text));
    }
    SendMessageW(box, CB_SETITEMHEIGHT, 0, 20);
    SendMessageW(box, CB_SETCURSEL, 0, 0);
    log.clear();
    return box;
  }
  static LRESULT Current(HWND box) { return SendMessageW(box, CB_GETCURSEL, 0, 0); }
  static bool IsOpen(HWND box) { return SendMessageW(box, CB_GETDROPPEDSTATE, 0, 0) != 0; }

  // The notifications by their numbers, with what was chosen at each.
  void Listen(HWND box) {
    // The numbers are the CBN_ codes: 1 selection changed, 3 and 4 focus gained and lost, 5 text
    // edited, 7 list opened, 8 closed, 9 choice accepted, 10 cancelled. "9:2" thus means that a
    // choice was accepted and that item 2 was already current when the parent heard of it.
    handler = [this, box](HWND, UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
      if (message == WM_COMMAND) {
        told_ += std::to_string(HIWORD(wParam)) + ":" + std::to_string(Current(box)) + " ";
      }
      return std::nullopt;
    };
  }
  std::string Told() { return std::exchange(told_, ""); }

 private:
  std::string told_;
};

TEST_F(ComboBox, IsChosenFromByMouse) {
  const HWND box = MakeBox();
  Listen(box);
  user.Click(30, 20);
  Settle();
  EXPECT_TRUE(IsOpen(box));
  EXPECT_EQ(GetActiveWindow(), parent_);
  // The field ends at 31 and the list has a border of 1, so its rows start at 32. 50 further down
  // is row 50 / 20 = 2, "Gamma".
  user.Click(30, 31 + 1 + 50);
  Settle();
  EXPECT_FALSE(IsOpen(box));
  EXPECT_EQ(Told(), "3:0 7:0 9:2 8:2 ");

  // In one go, and beside it.
  user.Press(30, 20);
  user.Move(30, 31 + 1 + 30);
  user.Release(30, 31 + 1 + 30);
  Settle();
  EXPECT_EQ(Told(), "7:2 9:1 8:1 ");
  user.Click(30, 20);
  // Passing over row 2 does not choose it: the click beside the list cancels, and item 1 stays
  // current.
  user.Move(30, 31 + 1 + 50);
  user.Click(300, 200);
  Settle();
  EXPECT_EQ(Told(), "7:1 10:1 8:1 ");
  EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(ComboBox, IsChosenFromByKeys) {
  const HWND box = MakeBox();
  SetFocus(box);
  // Listening starts after SetFocus, so no "3:0" comes first.
  Listen(box);
  Strike(VK_DOWN);
  Strike('D', "", u"d");
  EXPECT_EQ(Told(), "9:1 9:3 ");
  Strike(VK_F4);
  Strike(VK_UP);
  Strike(VK_ESCAPE, "", u"\x1b");
  // With the list open an arrow key changes the current item at once, which gives "1:2". Escape
  // puts item 3 back before the parent is told of the cancel. With the list closed, as above, the
  // same keys report 9 directly.
  EXPECT_EQ(Told(), "7:3 1:2 10:3 8:3 ");
  Strike(VK_F4);
  Strike(VK_HOME);
  Strike(VK_RETURN, "", u"\r");
  EXPECT_EQ(Told(), "7:3 1:0 9:0 8:0 ");
  SendMessageW(box, CB_SETCURSEL, 2, 0);
  EXPECT_EQ(Told(), "");
  Strike(VK_F4);
  SetFocus(parent_);
  // Losing the focus cancels and closes the list first, and the loss itself is told last.
  EXPECT_EQ(Told(), "7:2 10:2 8:2 4:2 ");
}

TEST_F(ComboBox, KeepsItsItems) {
  const HWND box = MakeBox();
  SendMessageW(box, CB_SETITEMDATA, 1, 77);
  SendMessageW(box, CB_SETCURSEL, 1, 0);
  SendMessageW(box, CB_INSERTSTRING, 0, reinterpret_cast<LPARAM>(u"First"));
  // The choice stays with its item: "Beta" moves from 1 to 2 when "First" goes in before it, and
  // its data moves along. Deleting the chosen item leaves none chosen.
  EXPECT_EQ(Current(box), 2);
  EXPECT_EQ(SendMessageW(box, CB_GETITEMDATA, 2, 0), 77);
  SendMessageW(box, CB_DELETESTRING, 2, 0);
  EXPECT_EQ(Current(box), CB_ERR);
  // Four items are left, so index 9 is past the end and is refused.
  EXPECT_EQ(SendMessageW(box, CB_INSERTSTRING, 9, 0), CB_ERR);
  SendMessageW(box, CB_RESETCONTENT, 0, 0);
  EXPECT_EQ(SendMessageW(box, CB_GETCOUNT, 0, 0), 0);

  // Its height is that of the closed field, whatever it was made with.
  SendMessageW(box, CB_SETITEMHEIGHT, static_cast<WPARAM>(-1), 18);
  RECT frame{};
  GetWindowRect(box, &frame);
  EXPECT_EQ(frame.bottom - frame.top, 24);
}

// The size of the list follows from items and rows; the parent measures and draws them.
TEST_F(ComboBox, LetsItsParentDraw) {
  const HWND box = MakeBox(CBS_DROPDOWNLIST | CBS_OWNERDRAWFIXED | CBS_HASSTRINGS);
  SendMessageW(box, CB_SETMINVISIBLE, 3, 0);
  std::string drawn;
  // Installed after MakeBox has set rows of 20, so the 30 given here has to be asked for later and
  // replace them.
  handler = [&](HWND, UINT message, WPARAM, LPARAM lParam) -> std::optional<LRESULT> {
    if (message == WM_MEASUREITEM) {
      reinterpret_cast<MEASUREITEMSTRUCT*>(lParam)->itemHeight = 30;
      return TRUE;
    }
    if (message != WM_DRAWITEM) return std::nullopt;
    const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
    EXPECT_EQ(item.hwndItem, box);
    SIZE extent{};
    GetViewportExtEx(item.hDC, &extent);
    EXPECT_GE(extent.cx, item.rcItem.right);
    drawn += std::to_string(item.itemID) + (item.itemState & ODS_COMBOBOXEDIT ? "f" : "") +
             (item.itemState & ODS_SELECTED ? "s " : " ");
    return TRUE;
  };
  SendMessageW(box, CB_SETCURSEL, 3, 0);
  SendMessageW(box, CB_SHOWDROPDOWN, TRUE, 0);
  drawn.clear();
  Settle();
  // Three rows are in view and item 3 is chosen, so the list starts at 1. The chosen item is drawn
  // twice: "3s" in the list and "3f" in the closed field.
  EXPECT_EQ(drawn, "1 2 3s 3f ");
  EXPECT_EQ(Platform::VisibleWindows().front().frame.bottom, 31 + 3 * 30 + 2);
}

TEST_F(ComboBox, ScrollsItsListByTheBar) {
  const HWND box = MakeBox();
  SendMessageW(box, CB_SETMINVISIBLE, 2, 0);
  constexpr int kTop = 31 + 1;  // of the first of two rows of 20
  const int bar = 110 - 1 - GetSystemMetrics(SM_CXVSCROLL) / 2;
  const struct {
    std::vector<int> clicks;  // on the bar
    int chosen;               // by a click on the first row
  } cases[] = {{{kTop + 37}, 1}, {{kTop + 37, kTop + 37, kTop + 37}, 2}, {{kTop + 2}, 0}};
  // The cases build on each other. One click on the lower arrow brings item 1 to the top; three
  // stop at 2, since the last two of four items then fill the list. The third case opens with item
  // 2 chosen and in view below item 1, and one click up brings back item 0.
  for (const auto& test : cases) {
    user.Click(30, 20);
    for (const int y : test.clicks) user.Click(bar, y);
    Settle();
    EXPECT_TRUE(IsOpen(box));
    user.Click(30, kTop + 10);
    Settle();
    EXPECT_FALSE(IsOpen(box));
    EXPECT_EQ(Current(box), test.chosen);
  }
  // The list still has the mouse after the bar had it.
  user.Click(30, 20);
  user.Click(bar, kTop + 37);
  user.Click(300, 200);
  Settle();
  EXPECT_FALSE(IsOpen(box));
  EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(ComboBox, CanBeTypedInto) {
  const HWND box = MakeBox(CBS_DROPDOWN | CBS_AUTOHSCROLL);
  EXPECT_EQ(TextOf(box), u"Alpha");
  Listen(box);
  SetFocus(box);
  const HWND edit = ChildWindowFromPoint(box, {4, 4});
  // ChildWindowFromPoint returns the box itself where it has no child, so this makes sure that
  // there is an edit field.
  ASSERT_NE(edit, box);
  EXPECT_EQ(GetFocus(), edit);
  // Focus selects the five letters of "Alpha", which is why the typed "x" replaces the whole text.
  EXPECT_EQ(SendMessageW(box, CB_GETEDITSEL, 0, 0), MAKELONG(0, 5));
  Type(u"x");
  EXPECT_EQ(TextOf(box), u"x");
  EXPECT_EQ(Told(), "3:0 5:0 ");
  Strike(VK_DOWN);
  EXPECT_EQ(TextOf(box), u"Beta");
  SetWindowTextW(box, u"free");
  // The 9 is from the arrow key; text set by the program is not reported.
  EXPECT_EQ(Told(), "9:1 ");
}

TEST_F(ComboBox, SurvivesWhatItsParentDoesWithANotice) {
  for (const int code : {CBN_DROPDOWN, CBN_SELENDOK, CBN_CLOSEUP}) {
    const HWND box = MakeBox();
    handler = [box, code](HWND, UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
      // Destroys the box in the middle of its own notice. The codes come at the opening, the
      // choice and the closing, so the control must touch nothing of itself after any of these.
      if (message == WM_COMMAND && HIWORD(wParam) == code) DestroyWindow(box);
      return std::nullopt;
    };
    user.Click(30, 20);
    // 30 below the first row's top is item 1. For CBN_DROPDOWN the box is already gone by then,
    // and the click has no list to meet.
    user.Click(30, 62);
    Settle();
    EXPECT_FALSE(IsWindow(box)) << code;
    // The parent alone remains, so the list window has gone with its box.
    EXPECT_EQ(Platform::VisibleWindows().size(), 1u) << code;
    // The handler holds the destroyed box and must not see the messages of the next one.
    handler = nullptr;
  }
}

}  // namespace

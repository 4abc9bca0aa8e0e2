/*
 * Drives a Win32 edit control with simulated keys, mouse moves and messages, and compares its
 * text, selection, notices and pixels with what is expected. MakeField places a control, gives it
 * the focus and empties the log, so that a test sees only what follows. The steps of a test build
 * on one another: caret, undo steps and clipboard carry over from one check to the next. After
 * mouse input the tests let the control settle or rest before they read its state.
 */
#include "platform/Clipboard.h"
#include "tests/platform/ControlWindow.h"

namespace {

class EditField : public ControlWindow {
 protected:
  HWND MakeField(LPCWSTR text, DWORD style = ES_AUTOHSCROLL, RECT place = {10, 10, 110, 30}) {
    const HWND field = MakeControl(u"EDIT", style, place, text);
    SetFocus(field);
    log.clear();
    return field;
  }
  // Gives "start-end" in UTF-16 units, with the end not included; equal numbers are a bare caret.
  // It does not tell at which end of a selection the caret stands.
  static std::string Selection(HWND field) {
    DWORD start = 0;
    DWORD end = 0;
    SendMessageW(field, EM_GETSEL, reinterpret_cast<WPARAM>(&start),
                 reinterpret_cast<LPARAM>(&end));
    return std::to_string(start) + "-" + std::to_string(end);
  }
  static int CountChanges() {
    int count = 0;
    // Taking the entries out empties the log, so a call counts only the changes since the one
    // before.
    for (const Entry& entry : std::exchange(log, {})) {
      count += entry.message == WM_COMMAND && HIWORD(entry.wParam) == EN_CHANGE;
    }
    return count;
  }
  // Where a column of pixels has any of a colour, in the row of a field at (10, 10).
  static int FirstColumn(COLORREF color) {
    // A COLORREF keeps red in its low byte, a pixel keeps blue there: 0x112233 becomes 0x332211.
    const std::uint32_t pixel = (color & 0xFF) << 16 | (color & 0xFF00) | color >> 16;
    const Platform::Raster& desktop = Platform::ComposeDesktop();
    for (int x = 10; x < 110; ++x) {
      if ((desktop.Row(20)[x] & 0xFFFFFF) == pixel) return x;
    }
    return -1;
  }
};

TEST_F(EditField, IsEditedByKeys) {
  const HWND field = MakeField(u"one two, three");
  // Each row goes on from where the one before left the caret. Ctrl+Right takes it from 1 to 4,
  // the start of "two"; with Shift it then reaches 7, as the comma is a stop of its own. A plain
  // arrow only collapses a selection to its side: Left turns 4-8 into 4-4.
  const struct {
    int key;
    const char* held;
    const char* selection;
  } moves[] = {{VK_RIGHT, "", "1-1"},   {VK_RIGHT, "C", "4-4"},  {VK_RIGHT, "CS", "4-7"},
               {VK_RIGHT, "S", "4-8"},  {VK_LEFT, "", "4-4"},    {VK_END, "", "14-14"},
               {VK_LEFT, "CS", "9-14"}, {VK_RIGHT, "", "14-14"}, {VK_HOME, "S", "0-14"},
               {VK_HOME, "", "0-0"},    {VK_LEFT, "", "0-0"}};
  for (const auto& move : moves) {
    Strike(move.key, move.held);
    EXPECT_EQ(Selection(field), move.selection) << move.key << move.held;
  }
  EXPECT_EQ(CountChanges(), 0);

  // "A one two, three" loses the o after the caret, then the space before it. Two characters and
  // two removals make four notices.
  Type(u"A ");
  Strike(VK_DELETE);
  Strike(VK_BACK, "", u"\b");
  EXPECT_EQ(TextOf(field), u"Ane two, three");
  EXPECT_EQ(CountChanges(), 4);
  Strike(VK_BACK, "C", u"\x7f");
  Strike(VK_DELETE, "C");
  EXPECT_EQ(TextOf(field), u"two, three");
  Strike(VK_RETURN, "", u"\r");
  EXPECT_EQ(TextOf(field), u"two, three");

  SendMessageW(field, EM_SETSEL, 0, 1);
  Type(u"t+");  // what was there already, and more
  EXPECT_EQ(TextOf(field), u"t+wo, three");
}

TEST_F(EditField, IsSelectedByMouse) {
  const HWND field = MakeField(u"one two three", ES_AUTOHSCROLL, {10, 10, 210, 30});
  user.Click(11, 20);
  Settle();
  EXPECT_EQ(Selection(field), "0-0");
  user.Press(11, 20);
  user.Move(400, 20);
  user.Release(400, 20);
  // Long enough that the next click starts a new count.
  Rest(600);
  EXPECT_EQ(Selection(field), "0-13");

  // A word with two clicks, further words while the button is held, and everything with three.
  user.Click(40, 20);
  user.Press(40, 20);
  Settle();
  EXPECT_EQ(Selection(field), "4-7");
  // The button is still down, so the selection grows by whole words and keeps "two", where it
  // began.
  user.Move(12, 20);
  Settle();
  EXPECT_EQ(Selection(field), "0-7");
  user.Release(12, 20);
  Rest(600);
  user.Click(40, 20);
  user.Click(40, 20);
  user.Click(40, 20);
  Settle();
  EXPECT_EQ(Selection(field), "0-13");

  // A number is one word with all its decimals.
  SetWindowTextW(field, u"4.52.");
  Rest(600);
  user.Click(13, 20);
  user.Click(13, 20);
  Settle();
  EXPECT_EQ(Selection(field), "0-4");
  EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(EditField, UsesTheClipboardAndTakesBack) {
  const HWND field = MakeField(u"one two");
  Control('A');
  Control('X');
  EXPECT_EQ(TextOf(field), u"");
  Control('V');
  Strike(VK_INSERT, "S");
  EXPECT_EQ(TextOf(field), u"one twoone two");
  Control('Z');
  EXPECT_EQ(TextOf(field), u"one two");

  // What was typed goes word by word.
  Type(u" red fox");
  Strike(VK_BACK, "", u"\b");
  Strike(VK_BACK, "", u"\b");
  // The first step brings back what both backspaces took. Then "fox", "red " and the space go one
  // by one, and the last two steps undo the paste and the cut.
  const LPCWSTR steps[] = {u"one two red fox", u"one two red ", u"one two ", u"one two", u"",
                           u"one two"};
  for (const LPCWSTR step : steps) {
    EXPECT_EQ(SendMessageW(field, EM_CANUNDO, 0, 0), TRUE);
    SendMessageW(field, EM_UNDO, 0, 0);
    EXPECT_EQ(TextOf(field), step);
  }
  EXPECT_EQ(SendMessageW(field, EM_CANUNDO, 0, 0), FALSE);
  for (int i = 0; i < 3; ++i) Control('Y');
  Control('Z', "CS");
  EXPECT_EQ(TextOf(field), u"one two red ");

  Platform::SetClipboardText(u"first\nsecond");
  Control('A');
  Control('V');
  EXPECT_EQ(TextOf(field), u"first");
}

TEST_F(EditField, KeepsAMaskedTextToItself) {
  const HWND field = MakeField(u"top secret", ES_PASSWORD | ES_AUTOHSCROLL);
  Platform::SetClipboardText(u"before");
  Control('A');
  Control('C');
  Control('X');
  Strike(VK_INSERT, "C");
  SendMessageW(field, WM_COPY, 0, 0);
  SendMessageW(field, WM_CUT, 0, 0);
  EXPECT_EQ(Platform::ClipboardText(), u"before");
  EXPECT_EQ(TextOf(field), u"top secret");
  Strike(VK_HOME);
  Strike(VK_RIGHT, "C");  // nor does it show where a word ends
  EXPECT_EQ(Selection(field), "10-10");
}

TEST_F(EditField, RefusesWhatItMayNotTake) {
  const HWND field = MakeField(u"abcde", ES_READONLY);
  Control('A');
  Type(u"x");
  Strike(VK_DELETE);
  Control('X');
  Control('V');
  SendMessageW(field, WM_CLEAR, 0, 0);
  EXPECT_EQ(TextOf(field), u"abcde");
  Control('C');
  EXPECT_EQ(Platform::ClipboardText(), u"abcde");

  SendMessageW(field, EM_SETREADONLY, FALSE, 0);
  // Five units are there, so a limit of six leaves room for one: the paste is shortened to "x",
  // not refused as a whole.
  SendMessageW(field, EM_LIMITTEXT, 6, 0);
  SendMessageW(field, EM_SETSEL, 5, 5);
  Platform::SetClipboardText(u"x\U0001F600");
  Control('V');  // half a character has no place
  EXPECT_EQ(TextOf(field), u"abcdex");
  Type(u"y");
  EXPECT_EQ(TextOf(field), u"abcdex");
}

// Accents that stand alone, pairs of units, and several signs that make one.
TEST_F(EditField, TakesWholeCharacters) {
  const HWND field = MakeField(u"");
  Type(u"e\u0301\U0001F600a\U0001F469\u200D\U0001F680");
  ASSERT_EQ(TextOf(field).size(), 10u);
  // The accented e has two units, the first emoji two, the a one and the joined emoji five, so
  // from 10 the caret stops at 5, 4, 2 and 0.
  const char* const places[] = {"5-5", "4-4", "2-2", "0-0"};
  for (const char* place : places) {
    Strike(VK_LEFT);
    EXPECT_EQ(Selection(field), place);
  }
  Strike(VK_DELETE);
  EXPECT_EQ(TextOf(field), u"\U0001F600a\U0001F469\u200D\U0001F680");
  // Both ends lie inside a character, 1 in the first emoji and 4 in the joined one, and move back
  // to its start.
  SendMessageW(field, EM_SETSEL, 1, 4);
  EXPECT_EQ(Selection(field), "0-3");
}

TEST_F(EditField, ScrollsWithTheCaretAndAligns) {
  const HWND field = MakeField(u"Much more text than there is room for in a field of 100 pixels");
  Settle();
  const COLORREF ink = GetSysColor(COLOR_WINDOWTEXT);
  EXPECT_EQ(FirstColumn(ink), 11);  // the caret
  Strike(VK_END);
  EXPECT_GT(FirstColumn(ink), 11);
  SendMessageW(field, EM_SETSEL, 0, 0);
  Settle();
  EXPECT_EQ(FirstColumn(ink), 11);
  Rest(static_cast<int>(GetCaretBlinkTime()));
  EXPECT_NE(FirstColumn(ink), 11);  // it blinks
  DestroyWindow(field);

  const HWND centred = MakeField(u"", ES_CENTER);
  Settle();
  EXPECT_NEAR(FirstColumn(ink), 60, 1);
  DestroyWindow(centred);
  MakeField(u"", ES_RIGHT);
  Settle();
  EXPECT_EQ(FirstColumn(ink), 108);
}

TEST_F(EditField, BreaksLines) {
  const HWND field = MakeField(u"", ES_MULTILINE | WS_VSCROLL, {10, 10, 110, 60});
  Type(u"one");
  Strike(VK_RETURN, "", u"\r");
  Type(u"two");
  EXPECT_EQ(TextOf(field), u"one\r\ntwo");
  EXPECT_EQ(SendMessageW(field, EM_GETLINECOUNT, 0, 0), 2);
  Strike(VK_LEFT);
  Strike(VK_UP);
  EXPECT_EQ(Selection(field), "2-2");
  Strike(VK_END);
  // The line break is two units but one step: the caret goes from 3 to 5, and Backspace then takes
  // both.
  Strike(VK_RIGHT);
  EXPECT_EQ(Selection(field), "5-5");
  Strike(VK_BACK, "", u"\b");
  EXPECT_EQ(TextOf(field), u"onetwo");

  SetWindowTextW(field, u"A long line that wraps where words end, and averyveryverylongwordindeed");
  const LRESULT lines = SendMessageW(field, EM_GETLINECOUNT, 0, 0);
  EXPECT_GT(lines, 4);
  for (int i = 1; i < lines; ++i) Strike(VK_DOWN);
  Strike(VK_END);
  EXPECT_EQ(Selection(field), "71-71");
  const HWND bar = GetWindow(field, GW_CHILD);
  SCROLLINFO info{sizeof info, SIF_ALL, 0, 0, 0, 0, 0};
  GetScrollInfo(bar, SB_CTL, &info);
  EXPECT_EQ(info.nMax, lines - 1);
  // The highest position puts the last line at the bottom: 7 lines with a page of 3 would give 4.
  const int last = static_cast<int>(lines) - static_cast<int>(info.nPage);
  EXPECT_EQ(info.nPos, last);

  // By the bar, which leaves the caret where it is.
  const int x = 110 - GetSystemMetrics(SM_CXVSCROLL) / 2;
  const auto scroll = [&](int fromY, int toY) {
    user.Press(x, fromY);
    user.Move(x, toY);
    user.Release(x, toY);
    Settle();
    GetScrollInfo(bar, SB_CTL, &info);
    return info.nPos;
  };
  EXPECT_EQ(scroll(12, 12), last - 1);
  EXPECT_EQ(scroll(58, 58), last);
  EXPECT_EQ(scroll(40, 10), 0);
  EXPECT_EQ(Selection(field), "71-71");
  // Reaches the first character only if the text has scrolled to the top along with the bar.
  user.Click(12, 15);
  Settle();
  EXPECT_EQ(Selection(field), "0-0");
}

TEST_F(EditField, SurvivesWhatItsParentDoesWithANotice) {
  HWND field = MakeField(u"");
  handler = [&](HWND, UINT message, WPARAM wParam, LPARAM) -> std::optional<LRESULT> {
    // The notice for "b" arrives while Type is still at work, so the field is gone before "c" is
    // handled.
    if (message == WM_COMMAND && HIWORD(wParam) == EN_CHANGE && TextOf(field) == u"ab") {
      DestroyWindow(field);
    }
    return std::nullopt;
  };
  Type(u"abc");
  EXPECT_FALSE(IsWindow(field));
}

}  // namespace

// All controls in all their states.
#include "tests/platform/ControlWindow.h"
#include "tests/support/Looks.h"

namespace {

class ControlSheet : public ControlWindow {
 protected:
  // Reads back a picture by name, so Save has to come first with the same name. The children are
  // visited in their stacking order, which here is the order they were made in, and that fixes the
  // place of each letter in the result.
  void LookAt(const std::string& name) {
    const SavedPicture picture(name);
    for (HWND control = GetWindow(parent_, GW_CHILD); control;
         control = GetWindow(control, GW_HWNDNEXT)) {
      RECT place;
      GetWindowRect(control, &place);
      looks.Add(picture, place);
    }
  }

  Looks looks;
};

TEST_F(ControlSheet, ShowsOneFamily) {
  constexpr DWORD kFrame = WS_EX_CLIENTEDGE;
  MakeControl(u"EDIT", ES_AUTOHSCROLL, {10, 10, 110, 31}, u"At rest", kFrame);
  const HWND focused =
      MakeControl(u"EDIT", ES_AUTOHSCROLL, {10, 38, 110, 59}, u"Some words", kFrame);
  MakeControl(u"EDIT", ES_AUTOHSCROLL | ES_PASSWORD, {10, 66, 110, 87}, u"secret", kFrame);
  EnableWindow(MakeControl(u"EDIT", ES_CENTER, {10, 94, 110, 115}, u"Disabled", kFrame), FALSE);
  MakeControl(u"EDIT", ES_READONLY | ES_RIGHT, {10, 122, 110, 143}, u"Read only", kFrame);
  const HWND lines = MakeControl(
      u"EDIT", ES_MULTILINE | ES_AUTOVSCROLL | WS_VSCROLL, {10, 150, 150, 210},
      u"Lines are broken where a word ends, as long as there is room.\r\nThen they scroll.",
      kFrame);
  SendMessageW(lines, EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN, MAKELPARAM(2, 2));

  // One box at rest, one disabled and one with an edit field, each with a different item chosen.
  HWND boxes[3];
  for (int i = 0; i < 3; ++i) {
    boxes[i] = MakeControl(u"COMBOBOX", i == 2 ? CBS_DROPDOWN : CBS_DROPDOWNLIST,
                           {130, 10 + i * 28, 240, 31 + i * 28});
    for (const LPCWSTR text : {u"Marquee", u"Stamp", u"Brush", u"Transform", u"Measure"}) {
      SendMessageW(boxes[i], CB_INSERTSTRING, static_cast<WPARAM>(-1),
                   reinterpret_cast<LPARAM>(text));
    }
    SendMessageW(boxes[i], CB_SETCURSEL, static_cast<WPARAM>(i), 0);
  }
  SendMessageW(boxes[0], CB_SETMINVISIBLE, 4, 0);
  EnableWindow(boxes[1], FALSE);

  // The six bars share these values, so they differ only in direction and state.
  const SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, 99, 30, 20, 0};
  for (int i = 0; i < 3; ++i) {
    const HWND upright = MakeControl(u"SCROLLBAR", SBS_VERT, {260 + i * 24, 10, 276 + i * 24, 130});
    SetScrollInfo(upright, SB_CTL, &info, FALSE);
    if (i == 1) EnableWindow(upright, FALSE);
    const HWND lying = MakeControl(u"SCROLLBAR", SBS_HORZ, {170, 150 + i * 22, 330, 166 + i * 22});
    SetScrollInfo(lying, SB_CTL, &info, FALSE);
  }
  MakeControl(u"BUTTON", BS_DEFPUSHBUTTON, {10, 220, 90, 243}, u"OK");
  MakeControl(u"BUTTON", 0, {100, 220, 180, 243}, u"Cancel");
  MakeControl(u"BUTTON", BS_CHECKBOX, {200, 224, 300, 239}, u"Show grid");

  SetFocus(focused);
  // Characters 5 to 10 of "Some words" are "words", so the picture has a selection in the focused
  // field.
  SendMessageW(focused, EM_SETSEL, 5, 10);
  user.Move(320, 100);
  // x = 320 is on the third upright bar, which spans 308 to 324. The button stays down while the
  // picture is saved.
  user.Press(320, 60);
  Settle();
  Save("controls-dragged");
  LookAt("controls-dragged");
  user.Release(320, 60);
  // Near the upper end of the same bar, now with no button down.
  user.Move(315, 20);
  Settle();
  Save("controls-hot");
  LookAt("controls-hot");
  // Opens the first box and takes the focus from the edit field; the move then rests on a row of
  // the list.
  user.Click(200, 20);
  user.Move(170, 55);
  Settle();
  Save("controls-list");
  LookAt("controls-list");
  // One letter stands for one look, and a row has 18 places: six edits, three boxes, six bars in
  // pairs of upright and lying, three buttons. The third upright bar is "m" when dragged, "q" when
  // hot and at last "j" like the first. The second edit turns from "b" to "r" as it loses the
  // focus. A control that changes its look, or is added in between, shifts the letters after it.
  EXPECT_EQ(looks.Take(),
            "abcdefghijklkmknop"
            "abcdefghijklkqknop"
            "arcdef!!!jklkjknop");  // the list lies over the boxes
  EXPECT_EQ(SendMessageW(boxes[0], CB_GETDROPPEDSTATE, 0, 0), TRUE);
}

}  // namespace

/*
 * Keeps the items of a combo box and turns messages into changes of the chosen one. Handle offers
 * each message to HandleContents first, which answers those about items, selection and list; the
 * rest are window messages. Keys typed in the edit field come back to the box, so with or without
 * a field they run through HandleKey and GoTo to SetCurrent. The text lives in the field if there
 * is one, and isSettingText_ keeps the box's own changes to it from being reported as typing.
 * RegisterParts has to run before an editable box is created.
 */
#include "platform/controls/ComboBox.h"

#include <algorithm>
#include <utility>

#include "platform/Rects.h"
#include "platform/Text.h"
#include "platform/controls/EditField.h"
#include "platform/windows/WindowClasses.h"

namespace Platform {
namespace {

constexpr LPCWSTR kEditClass = u"ComboEdit";

// Leaves to the list what a text of one line has no use for.
class ComboEdit : public EditField {
 public:
  using EditField::EditField;

 private:
  LRESULT Handle(UINT message, WPARAM wParam, LPARAM lParam) override {
    const HWND box = GetParent(Window());
    const bool isOpen = SendMessageW(box, CB_GETDROPPEDSTATE, 0, 0) != 0;
    // Return and Escape go to the list only while it is open; otherwise they stay with the field.
    const bool isForList = wParam == VK_UP || wParam == VK_DOWN || wParam == VK_PRIOR ||
                           wParam == VK_NEXT || wParam == VK_F4 ||
                           (isOpen && (wParam == VK_RETURN || wParam == VK_ESCAPE));
    if ((message == WM_KEYDOWN || message == WM_SYSKEYDOWN) && isForList) {
      // The field's own handler is skipped, so these keys do not move the caret as well.
      return SendMessageW(box, message, wParam, lParam);
    }
    return EditField::Handle(message, wParam, lParam);
  }
};

}  // namespace

void ComboBox::RegisterParts() {
  Register<ComboEdit>(kEditClass, CS_DBLCLKS, IDC_IBEAM);
  WNDCLASSW info{};
  info.lpfnWndProc = ListProcedure;
  info.cbWndExtra = sizeof(HWND);
  info.lpszClassName = kListClass;
  RegisterClassW(&info);
}

// ---- The items and the one that is chosen -------------------------------------------------------

LRESULT ComboBox::Insert(int index, LPCWSTR text) {
  // A negative index appends. An index equal to the count does so too, and a greater one is
  // refused.
  if (index < 0) index = Count();
  if (index > Count()) return CB_ERR;
  items_.insert(items_.begin() + index, {text ? text : u"", 0});
  // Keeps both places on the same items: with item 2 chosen, an insertion at 2 makes it 3. A place
  // of -1 stays, as index is not negative here.
  if (current_ >= index) ++current_;
  if (before_ >= index) ++before_;
  Redraw();
  return index;
}

// What is chosen is chosen no more when it goes.
LRESULT ComboBox::Remove(int index) {
  if (index < 0 || index >= Count()) return CB_ERR;
  items_.erase(items_.begin() + index);
  for (int* place : {&current_, &before_}) {
    if (*place == index) {
      *place = -1;
    } else if (*place > index) {
      // The items behind the gap move up by one: with item 5 chosen, removing item 2 makes it 4. A
      // place of -1 meets neither condition and stays.
      --*place;
    }
  }
  ScrollTo(first_);
  Redraw();
  return Count();
}

void ComboBox::Clear() {
  items_.clear();
  current_ = before_ = -1;
  // An index of -1 stands for an empty text, so this clears the field.
  ShowInField(-1);
  ScrollTo(0);
  Redraw();
}

// An index that does not exist, -1 among them, clears the choice and returns CB_ERR. No notice is
// sent from here; GoTo adds one for choices made by the user.
LRESULT ComboBox::SetCurrent(int index) {
  const bool exists = index >= 0 && index < Count();
  Highlight(exists ? index : -1);
  // While the list is open the field keeps its text, whatever is highlighted.
  if (!IsOpen()) ShowInField(current_);
  Redraw();
  return exists ? index : CB_ERR;
}

void ComboBox::ShowInField(int index) {
  if (!edit_) return;
  const std::u16string text(TextOf(index));
  // The field sends EN_CHANGE while its text is being set, and HandleEdit must not pass that on as
  // an edit by the user.
  isSettingText_ = true;
  SetWindowTextW(edit_, text.c_str());
  isSettingText_ = false;
  // Selects the whole text, so that typing replaces it.
  SendMessageW(edit_, EM_SETSEL, 0, -1);
}

// Only negative indexes are caught; others must be below Count(). The view points into items_ and
// must not be kept across a change of the items.
std::u16string_view ComboBox::TextOf(int index) const {
  return index < 0 ? std::u16string_view() : items_[static_cast<std::size_t>(index)].text;
}

// The closed control is as high as its field asks for.
LRESULT ComboBox::SetItemHeight(int which, int height) {
  if (height < 1) return CB_ERR;
  // All rows share one height, so any index from 0 up sets it for the whole list. A negative one
  // means the closed control.
  if (which >= 0) {
    itemHeight_ = height;
    return 0;
  }
  RECT frame{};
  GetWindowRect(Window(), &frame);
  // The width is read back only to be passed on unchanged. The new size brings a WM_SIZE, which
  // lays out the field again.
  SetWindowPos(Window(), nullptr, 0, 0, frame.right - frame.left, height + 2 * kBorder,
               SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
  return 0;
}

// An empty result means that the message is not one of these and Handle must go on. An answer of 0
// is a result like any other.
std::optional<LRESULT> ComboBox::HandleContents(UINT message, WPARAM wParam, LPARAM lParam) {
  const auto index = static_cast<int>(wParam);
  const bool exists = index >= 0 && index < Count();
  switch (message) {
    case CB_INSERTSTRING:
      return Insert(index, reinterpret_cast<LPCWSTR>(lParam));
    case CB_DELETESTRING:
      return Remove(index);
    case CB_RESETCONTENT:
      Clear();
      return 0;
    case CB_GETCOUNT:
      return Count();
    case CB_GETCURSEL:
      return current_;
    case CB_SETCURSEL:
      return SetCurrent(index);
    case CB_GETITEMDATA:
      return exists ? static_cast<LRESULT>(items_[wParam].data) : CB_ERR;
    case CB_SETITEMDATA:
      if (!exists) return CB_ERR;
      items_[wParam].data = static_cast<ULONG_PTR>(lParam);
      return 0;
    case CB_SETITEMHEIGHT:
      return SetItemHeight(index, static_cast<int>(lParam));
    case CB_SETMINVISIBLE:
      mostRows_ = std::max(index, 1);
      return TRUE;
    case CB_SETDROPPEDWIDTH:
      return listWidth_ = std::max(index, 0);
    case CB_SETEXTENDEDUI:
      opensByDown_ = wParam != 0;
      return 0;
    case CB_GETDROPPEDSTATE:
      return IsOpen();
    case CB_SHOWDROPDOWN:
      wParam ? Open() : Close(false);
      return TRUE;
    case CB_GETEDITSEL: {
      DWORD start = 0;
      DWORD end = 0;
      if (edit_) {
        SendMessageW(edit_, EM_GETSEL, reinterpret_cast<WPARAM>(&start),
                     reinterpret_cast<LPARAM>(&end));
      }
      // Start and end share one result, 16 bits each. Without a field both are 0.
      return MAKELONG(static_cast<WORD>(start), static_cast<WORD>(end));
    }
    case CB_SETEDITSEL:
      if (!edit_) return CB_ERR;
      // Half as wide as the field's own, and with the same end.
      SendMessageW(edit_, EM_SETSEL, static_cast<WPARAM>(static_cast<SHORT>(LOWORD(lParam))),
                   static_cast<SHORT>(HIWORD(lParam)));
      return TRUE;
    default:
      return std::nullopt;
  }
}

// ---- Keys ---------------------------------------------------------------------------------------

// Tells of the new highlight in the list; without a list the item is chosen.
void ComboBox::GoTo(int index) {
  index = std::clamp(index, 0, Count() - 1);
  if (items_.empty() || index == current_) return;
  // The choice is changed before the notice goes out, so an owner that asks for CB_GETCURSEL in
  // reply gets the new item.
  SetCurrent(index);
  Notify(IsOpen() ? CBN_SELCHANGE : CBN_SELENDOK);
}

bool ComboBox::HandleKey(int key, bool alt) {
  const bool toggles = key == VK_F4 || (alt && (key == VK_UP || key == VK_DOWN));
  // Plain Down opens the list only if CB_SETEXTENDEDUI asked for it, and only while it is closed;
  // otherwise it moves by one item below.
  if (toggles || (key == VK_DOWN && opensByDown_ && !IsOpen())) {
    IsOpen() ? Close(true) : Open();
    return true;
  }
  // Other keys held with Alt are left to the default handling.
  if (alt) return false;
  // An open list moves by one row less than it shows, so that one row stays in sight, but by at
  // least one. With 6 rows in sight a page is 5.
  const int page = IsOpen() ? std::max(RowsInSight() - 1, 1) : 8;
  switch (key) {
    case VK_UP:
      GoTo(current_ - 1);
      return true;
    case VK_DOWN:
      GoTo(current_ + 1);
      return true;
    case VK_PRIOR:
      GoTo(current_ - page);
      return true;
    case VK_NEXT:
      // Steps beyond the ends are cut off in GoTo: in a list of ten with item 7 chosen, a page of
      // 8 asks for 15 and gets 9.
      GoTo(current_ + page);
      return true;
    case VK_HOME:
      GoTo(0);
      return true;
    case VK_END:
      GoTo(Count() - 1);
      return true;
    case VK_RETURN:
    case VK_TAB:
    case VK_ESCAPE:
      // Return and Tab take the highlighted item, Escape does not.
      Close(key != VK_ESCAPE);
      return true;
    default:
      return false;
  }
}

// The next item that begins so.
void ComboBox::HandleCharacter(char16_t character) {
  // Return, Escape and the like also arrive as characters and must not start a search.
  if (character < u' ') return;
  for (int step = 1; step <= Count(); ++step) {
    // Starts behind the chosen item and wraps around: with five items and item 3 chosen the order
    // is 4, 0, 1, 2, 3. With none chosen, -1 + 1 starts at 0.
    const int index = (current_ + step) % Count();
    const std::u16string& text = items_[static_cast<std::size_t>(index)].text;
    if (!text.empty() && ToUpper(text[0]) == ToUpper(character)) return GoTo(index);
  }
}

// ---- Messages -----------------------------------------------------------------------------------

void ComboBox::HandleEdit(WORD notice) {
  if (notice == EN_CHANGE && !isSettingText_) Notify(CBN_EDITCHANGE);
  if (notice == EN_SETFOCUS) Notify(CBN_SETFOCUS);
  if (notice != EN_KILLFOCUS) return;
  Close(false);
  Notify(CBN_KILLFOCUS);
}

void ComboBox::HandleMouse(UINT message, WPARAM keys, LPARAM place) {
  const POINT point = PointOf(place);
  const bool isPress = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK;
  if (!IsOpen()) {
    if (!isPress) return;
    // An editable box gives the focus straight to its field, where the typing goes.
    SetFocus(edit_ ? edit_ : Window());
    if (IsUsable()) Open();
    return;
  }
  if (IsOnBar(point)) return PassToBar(message, keys, point);
  const int item = ItemAt(point);
  if (item >= 0) {
    usedByMouse_ = true;
    Highlight(item);
    // Letting go over an item takes it, so both a click and a drag from the box into the list
    // work. Letting go elsewhere leaves the list open, or the click that opened it would close it
    // again.
    if (message == WM_LBUTTONUP) Close(true);
  } else if (isPress) {
    Close(false);
  }
}

LRESULT ComboBox::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  if (const auto answer = HandleContents(message, wParam, lParam)) return *answer;
  switch (message) {
    case WM_CREATE:
      if (IsEditable()) {
        // Created without a size; WM_SIZE gives the field its place.
        edit_ = CreateWindowExW(0, kEditClass, u"", WS_CHILD | WS_VISIBLE | ES_AUTOHSCROLL, 0, 0, 0,
                                0, Window(), nullptr, nullptr, nullptr);
      }
      return 0;
    case WM_DESTROY:
      DropWindow();
      return 0;
    case WM_NCCALCSIZE:  // the field draws its own edge
    case WM_NCPAINT:
      return 0;
    case WM_SIZE:
    case WM_MOVE:
    case WM_SHOWWINDOW:
    case WM_CANCELMODE:
      // The list is closed without taking the highlighted item when the box moves, changes size or
      // is shown or hidden.
      Close(false);
      if (edit_ && message == WM_SIZE) {
        const RECT field = FieldRect();
        MoveWindow(edit_, field.left, field.top, field.right - field.left, field.bottom - field.top,
                   TRUE);
      }
      return 0;
    case WM_ENABLE:
      // The field is a window of its own and would still take input if only the box were disabled.
      if (edit_) EnableWindow(edit_, static_cast<BOOL>(wParam));
      Redraw();
      return 0;

    case WM_SETFONT:
      if (edit_) SendMessageW(edit_, message, wParam, lParam);
      return Control::Handle(message, wParam, lParam);
    case WM_GETTEXT:
    case WM_GETTEXTLENGTH:
    case WM_SETTEXT:
    case WM_CUT:
    case WM_COPY:
    case WM_PASTE:
    case WM_CLEAR: {
      if (!edit_) return 0;
      // Only WM_SETTEXT is kept quiet: cutting and pasting change the text for the user and are
      // reported. The earlier value is put back, not false, so that a call from within ShowInField
      // does not end its silence early.
      const bool before = std::exchange(isSettingText_, message == WM_SETTEXT);
      const LRESULT answer = SendMessageW(edit_, message, wParam, lParam);
      isSettingText_ = before;
      return answer;
    }
    case WM_COMMAND:
      if (reinterpret_cast<HWND>(lParam) == edit_) HandleEdit(HIWORD(wParam));
      return 0;

    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
      if (HandleKey(static_cast<int>(wParam), message == WM_SYSKEYDOWN)) return 0;
      break;
    case WM_CHAR:
      HandleCharacter(static_cast<char16_t>(wParam));
      return 0;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_LBUTTONUP:
    case WM_MOUSEMOVE:
      HandleMouse(message, wParam, lParam);
      return 0;
    case WM_MOUSEWHEEL:
      if (!IsOpen()) break;
      // One notch of the wheel is WHEEL_DELTA, or 120: a turn of 120 goes back three rows, one of
      // -120 goes on by three.
      ScrollTo(first_ - 3 * static_cast<SHORT>(HIWORD(wParam)) / WHEEL_DELTA);
      return 0;
    case WM_CAPTURECHANGED:
      // lParam is the window that gains the capture. The list's own scroll bar may take it while
      // the list stays open; any other loss closes the list.
      if (!lParam || reinterpret_cast<HWND>(lParam) != bar_) Close(false);
      return 0;

    case WM_SETFOCUS:
      Redraw();
      if (edit_) {
        // No notice here: the field answers with EN_SETFOCUS, which HandleEdit passes on, so the
        // owner is told once.
        SetFocus(edit_);
      } else {
        Notify(CBN_SETFOCUS);
      }
      return 0;
    case WM_KILLFOCUS:
      // With a field, the box loses the focus by handing it on. The real loss arrives as
      // EN_KILLFOCUS.
      if (edit_) return 0;
      Redraw();
      Close(false);
      Notify(CBN_KILLFOCUS);
      return 0;

    case kPaintList:
      PaintList();
      return 0;
    case kScrollList:
      // The high half is read as signed, so a negative position stays negative.
      ScrollByBar(LOWORD(wParam), static_cast<SHORT>(HIWORD(wParam)));
      return 0;
    default:
      break;
  }
  return Control::Handle(message, wParam, lParam);
}

}  // namespace Platform

void Platform::RegisterComboBoxClass() {
  // The field's class has to exist by the time an editable box handles WM_CREATE.
  ComboBox::RegisterParts();
  Control::Register<ComboBox>(u"COMBOBOX", CS_DBLCLKS, IDC_ARROW);
}

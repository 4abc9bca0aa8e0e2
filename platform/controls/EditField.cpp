/*
 * Turns window messages into changes of an edit control's text, selection and scroll position.
 * Typing, the clipboard and EM_REPLACESEL lead to Insert, Erase or Undo; these change text_ and
 * end in Changed, which lays out the lines, brings the caret into sight and tells the parent.
 * SetText takes a way of its own and starts again at the top. Moves of the caret select without
 * changing the text. Keys, mouse and edits share wishedX_, the x that moves between lines aim for;
 * -1 means that there is none.
 */
#include "platform/controls/EditField.h"

#include <utility>

#include "platform/Clipboard.h"
#include "platform/Dialogs.h"
#include "platform/windows/WindowClasses.h"

namespace Platform {
namespace {

// The high bit means down, as of the message being handled and not of this instant.
bool IsHeld(int key) { return GetKeyState(key) & 0x8000; }

// Lines end with both signs; a field of one line takes only the first of several.
std::u16string Pasted(const std::u16string& text, bool hasLines) {
  // Control characters other than tabs and line ends are dropped. A field of one line makes "one"
  // of "one\r\ntwo", and nothing of a text that begins with a line end.
  std::u16string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == u'\r' || text[i] == u'\n') {
      if (!hasLines) break;
      result += u"\r\n";
      // Skips the second sign of a pair, which would otherwise count as another line end.
      if (text.compare(i, 2, u"\r\n") == 0) ++i;
    } else if (text[i] >= u' ' || text[i] == u'\t') {
      result += text[i];
    }
  }
  return result;
}

}  // namespace

// ---- The text -----------------------------------------------------------------------------------

void EditField::Create(const CREATESTRUCTW& creation) {
  if (creation.lpszName) text_.Reset(creation.lpszName);
  if (Has(WS_VSCROLL) && Has(ES_MULTILINE)) {
    bar_ = CreateWindowExW(0, u"SCROLLBAR", u"", WS_CHILD | WS_VISIBLE | SBS_VERT, 0, 0, 0, 0,
                           Window(), nullptr, creation.hInstance, nullptr);
  }
  Arrange();
}

void EditField::SetText(LPCWSTR text) {
  text_.Reset(text ? text : u"");
  scrollX_ = firstLine_ = 0;
  Arrange();
  Notify(EN_CHANGE);
}

LRESULT EditField::GetText(std::size_t capacity, LPWSTR buffer) const {
  // The capacity includes the closing zero: with 5, "Hello" is copied as "Hell" and 4 is returned.
  if (capacity == 0 || !buffer) return 0;
  const std::size_t length = text_.Get().copy(buffer, capacity - 1);
  buffer[length] = 0;
  return static_cast<LRESULT>(length);
}

void EditField::Insert(std::u16string_view text, EditText::Cause cause) {
  if (IsReadOnly()) return;
  // What stays once the selection is replaced. With a limit of 10, 8 units of text and 3 of them
  // selected, the rest is 5 and 5 more fit. A limit of 0 means none.
  const std::size_t rest = text_.Get().size() - text_.Selected().size();
  if (limit_ && rest + text.size() > limit_) {
    MessageBeep(0);
    EditText cut;
    cut.Reset(std::u16string(text));
    // The caret may end up before the place asked for, so the cut is made where it really stands.
    cut.Select(0, limit_ > rest ? limit_ - rest : 0);  // no half characters
    text = text.substr(0, cut.Caret());
    // When nothing fits, the selected text stays too.
    if (text.empty()) return;
  }
  text_.Replace(text_.Selection(), text, cause);
  Changed();
}

void EditField::Erase(Place from, Place to) {
  // At either end of the text there is nothing to erase, and the parent gets no EN_CHANGE.
  if (IsReadOnly() || from == to) return;
  text_.Replace({from, to}, {}, EditText::Cause::kKey);
  Changed();
}

void EditField::EraseBefore(bool word) {
  // A selection goes as a whole, whatever `word` says.
  if (text_.HasSelection()) return Insert({}, EditText::Cause::kOther);
  Erase(PlaceBefore(word), text_.Caret());
}

void EditField::EraseAfter(bool word) {
  if (text_.HasSelection()) return Insert({}, EditText::Cause::kOther);
  Erase(text_.Caret(), PlaceAfter(word));
}

// What is masked on the screen must not be read elsewhere.
void EditField::Copy() const {
  if (!Has(ES_PASSWORD) && text_.HasSelection()) {
    SetClipboardText(std::u16string(text_.Selected()));
  }
}

void EditField::Cut() {
  // Asked before copying, so that a field that cannot be changed leaves the clipboard alone too.
  if (Has(ES_PASSWORD) || IsReadOnly() || !text_.HasSelection()) return;
  Copy();
  Insert({}, EditText::Cause::kOther);
}

void EditField::Paste() {
  const std::u16string text = Pasted(ClipboardText(), Has(ES_MULTILINE));
  if (!text.empty()) Insert(text, EditText::Cause::kOther);
}

void EditField::Undo(bool again) {
  // `again` means redo. Without a step to take, the parent hears nothing.
  if (IsReadOnly() || !(again ? text_.CanRedo() : text_.CanUndo())) return;
  again ? text_.Redo() : text_.Undo();
  Changed();
}

void EditField::Changed() {
  // The lines are laid out before the caret is looked for in them. The notice comes last, since
  // the parent may read or change the text in its answer.
  wishedX_ = -1;
  Arrange();
  ScrollToCaret();
  ShowCaret();
  Notify(EN_CHANGE);
}

// ---- The selection ------------------------------------------------------------------------------

void EditField::GetSelection(DWORD* start, DWORD* end) const {
  const auto [first, last] = text_.Selection();
  // The caller may pass null for the end that it does not need.
  if (start) *start = static_cast<DWORD>(first);
  if (end) *end = static_cast<DWORD>(last);
}

void EditField::SetSelection(LONG_PTR start, LONG_PTR end) {
  // 0 and -1 select everything without scrolling. A negative start drops the selection at the
  // caret, and a negative end means the end of the text: 3 and -1 in a text of 10 select from 3 to
  // 10.
  if (start == 0 && end < 0) return SelectAll();
  const Place caret = start < 0 ? text_.Caret()
                      : end < 0 ? text_.Get().size()
                                : static_cast<Place>(end);
  // The first place is the anchor, the second the caret, so 5 and 2 select backwards.
  text_.Select(start < 0 ? caret : static_cast<Place>(start), caret);
  wishedX_ = -1;
  ScrollToCaret();
  ShowCaret();
}

// Shows what it has shown.
void EditField::SelectAll() {
  text_.Select(0, text_.Get().size());
  wishedX_ = -1;
  ShowCaret();
}

void EditField::MoveTo(Place place, bool extends) {
  // Extending keeps the anchor; otherwise both ends meet at the new place. wishedX_ is left to the
  // callers.
  text_.Select(extends ? text_.Anchor() : place, place);
  ScrollToCaret();
  ShowCaret();
}

// ---- Keys ---------------------------------------------------------------------------------------

// The words of a masked text are nobody's business.
EditField::Place EditField::PlaceAfter(bool word) const {
  if (!word) return text_.Next(text_.Caret());
  return Has(ES_PASSWORD) ? text_.Get().size() : text_.NextWord(text_.Caret());
}

EditField::Place EditField::PlaceBefore(bool word) const {
  if (!word) return text_.Previous(text_.Caret());
  return Has(ES_PASSWORD) ? 0 : text_.PreviousWord(text_.Caret());
}

void EditField::HandleKey(int key) {
  const bool shift = IsHeld(VK_SHIFT);
  const bool control = IsHeld(VK_CONTROL);
  // With "bcd" selected in "abcde", Left goes to 1 and Right to 4, wherever the caret stood.
  const bool leaves = text_.HasSelection() && !shift && !control;  // to the selection's end
  const auto [start, end] = text_.Selection();
  const std::size_t line = layout_.LineOf(text_.Caret());
  // Just the keys that move between lines keep the x that they aim for.
  if (key != VK_UP && key != VK_DOWN && key != VK_PRIOR && key != VK_NEXT) wishedX_ = -1;
  switch (key) {
    case VK_LEFT:
      return MoveTo(leaves ? start : PlaceBefore(control), shift);
    case VK_RIGHT:
      return MoveTo(leaves ? end : PlaceAfter(control), shift);
    case VK_HOME:
      return MoveTo(control ? 0 : layout_.Lines()[line].start, shift);
    case VK_END:
      return MoveTo(control ? text_.Get().size() : layout_.EndOf(line), shift);
    case VK_DELETE:
      // Shift+Delete, Ctrl+Insert and Shift+Insert are the older keys for cut, copy and paste.
      return shift ? Cut() : EraseAfter(control);
    case VK_INSERT:
      if (control) Copy();
      if (shift) Paste();
      return;
    default:
      if (Has(ES_MULTILINE)) HandleLineKey(key, shift);
  }
}

void EditField::HandleLineKey(int key, bool shift) {
  // One row of the old page stays in sight: with 10 rows a page moves by 9.
  const int page = std::max(RowsInSight() - 1, 1);
  const int way = key == VK_UP      ? -1
                  : key == VK_DOWN  ? 1
                  : key == VK_PRIOR ? -page
                  : key == VK_NEXT  ? page
                                    : 0;
  if (way == 0) return;
  const auto from = static_cast<int>(layout_.LineOf(text_.Caret()));
  const auto last = static_cast<int>(layout_.Lines().size()) - 1;
  // On the first or last line the move ends there instead of going beyond the text.
  const auto to = static_cast<std::size_t>(std::clamp(from + way, 0, last));
  const int x =
      wishedX_ >= 0 ? wishedX_ : layout_.Lines()[static_cast<std::size_t>(from)].X(text_.Caret());
  MoveTo(layout_.PlaceAt(to, x), shift);
  // Kept so that short lines do not shift the column: from x 80 across a line that ends at 30, the
  // caret comes back to 80 on the next long one.
  wishedX_ = x;
}

void EditField::HandleCharacter(char16_t unit) {
  // Ctrl with a letter arrives as the letter's number in the alphabet: A is 1, Z is 26.
  constexpr auto kControl = [](char letter) { return static_cast<char16_t>(letter - 'A' + 1); };
  // Ctrl+Backspace arrives as this character.
  constexpr char16_t kEraseWord = 0x7F;
  // Taken out whatever comes now, so a first half waits for just one more unit.
  const char16_t first = std::exchange(pending_, u'\0');
  switch (unit) {
    case kControl('A'):
      return SelectAll();
    case kControl('C'):
      return Copy();
    case kControl('V'):
      return Paste();
    case kControl('X'):
      return Cut();
    case kControl('Y'):
      return Undo(true);
    case kControl('Z'):
      return Undo(IsHeld(VK_SHIFT));
    case u'\b':
      return EraseBefore(false);
    case kEraseWord:
      return EraseBefore(true);
    case u'\r':
    case u'\n':
      if (Has(ES_MULTILINE)) Insert(u"\r\n", EditText::Cause::kKey);
      return;
    case u'\t':
      if (Has(ES_MULTILINE)) Insert(u"\t", EditText::Cause::kKey);
      return;
    default:
      break;
  }
  if (unit < u' ') return;
  // A character beyond U+FFFF comes in two messages: U+1F600 as 0xD83D and then 0xDE00. The first
  // is held back so that both go into the text together.
  if (unit >= 0xD800 && unit < 0xDC00) {
    pending_ = unit;
    return;
  }
  const bool isSecond = unit >= 0xDC00 && unit < 0xE000;
  if (isSecond != (first != 0)) return;  // half a character
  const char16_t units[] = {first, unit};
  Insert(isSecond ? std::u16string_view(units, 2) : std::u16string_view(&unit, 1),
         EditText::Cause::kKey);
}

// ---- The mouse ----------------------------------------------------------------------------------

EditField::Place EditField::PlaceAt(POINT point) const {
  const RECT room = Room();
  // Division rounds towards zero, so a point 5 above the room would still count as row 0; the -1
  // lets a drag reach the line above.
  const int row = firstLine_ + (point.y < room.top ? -1 : (point.y - room.top) / rowHeight_);
  const int last = static_cast<int>(layout_.Lines().size()) - 1;
  const auto line = static_cast<std::size_t>(std::clamp(row, 0, last));
  return layout_.PlaceAt(line, point.x - room.left + scrollX_);
}

// Two clicks select a word, three everything.
void EditField::Press(POINT point, bool isDouble) {
  SetFocus(Window());
  if (!IsUsable()) return;
  const auto now = static_cast<DWORD>(GetMessageTime());
  // The system reports a third click as a plain press, so it is known by its time after the double
  // click. The unsigned difference stays right when the clock wraps around.
  const bool isTriple = !isDouble && lastDouble_ && now - lastDouble_ < GetDoubleClickTime();
  // A third click clears this, so a fourth is a plain press again.
  lastDouble_ = isDouble ? now : 0;
  wishedX_ = -1;
  if (isTriple) return SelectAll();
  mouse_ = point;
  const Place place = PlaceAt(point);
  if (isDouble) {
    // A masked text counts as one word, so that its gaps do not show.
    firstWord_ = Has(ES_PASSWORD) ? EditText::Span{0, text_.Get().size()} : text_.WordAt(place);
    text_.Select(firstWord_.first, firstWord_.second);
    ShowCaret();
  } else {
    MoveTo(place, IsHeld(VK_SHIFT));
  }
  drag_ = isDouble ? Drag::kWords : Drag::kCharacters;
  SetCapture(Window());
  // While the mouse rests outside no moves arrive; the timer repeats DragTo with the last point,
  // and the selection goes on growing.
  SetTimer(Window(), kDragTimer, 50, nullptr);
}

void EditField::DragTo(POINT point) {
  mouse_ = point;
  const Place place = PlaceAt(point);
  if (drag_ == Drag::kCharacters && place != text_.Caret()) MoveTo(place, true);
  if (drag_ != Drag::kWords) return;
  const EditText::Span word = Has(ES_PASSWORD) ? firstWord_ : text_.WordAt(place);
  const bool isBefore = place < firstWord_.first;
  // The first word stays selected and the anchor changes sides. If it spans 6 to 11, dragging back
  // to a word at 0 to 5 selects from 11 to 0, and forward to one at 12 to 17 from 6 to 17.
  text_.Select(isBefore ? firstWord_.second : firstWord_.first,
               isBefore ? word.first : std::max(word.second, firstWord_.second));
  ScrollToCaret();
  ShowCaret();
}

void EditField::EndDrag() {
  // ReleaseCapture sends WM_CAPTURECHANGED, which leads back here; the state is already cleared
  // then and the second call returns.
  if (std::exchange(drag_, Drag::kNone) == Drag::kNone) return;
  KillTimer(Window(), kDragTimer);
  if (GetCapture() == Window()) ReleaseCapture();
}

// ---- Messages -----------------------------------------------------------------------------------

LRESULT EditField::Handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_CREATE:
      Create(*reinterpret_cast<const CREATESTRUCTW*>(lParam));
      return 0;
    case WM_SETTEXT:
      SetText(reinterpret_cast<LPCWSTR>(lParam));
      return TRUE;
    case WM_GETTEXT:
      return GetText(wParam, reinterpret_cast<LPWSTR>(lParam));
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(text_.Get().size());
    case WM_SETFONT:
      // The base class stores the font, which must be there before the lines are arranged with it.
      Control::Handle(message, wParam, lParam);
      Arrange();
      return 0;
    case WM_SIZE:
      Arrange();
      ScrollTo(scrollX_, firstLine_);
      return 0;

    case EM_GETSEL:
      GetSelection(reinterpret_cast<DWORD*>(wParam), reinterpret_cast<DWORD*>(lParam));
      return 0;
    case EM_SETSEL:
      // The cast to 32 bits makes a -1 negative again if it came as 0xFFFFFFFF in a wider
      // parameter.
      SetSelection(static_cast<LONG>(wParam), static_cast<LONG>(lParam));
      return 0;
    case EM_REPLACESEL: {
      const auto text = reinterpret_cast<LPCWSTR>(lParam);
      Insert(text ? text : u"", EditText::Cause::kOther);
      return 0;
    }
    case EM_SETMARGINS:
      SetMargins(wParam, lParam);
      return 0;
    case EM_GETLINECOUNT:
      return static_cast<LRESULT>(layout_.Lines().size());
    case EM_LIMITTEXT:
      // Holds for later insertions; a longer text that is already there is not cut.
      limit_ = wParam;
      return 0;
    case EM_SETREADONLY:
      SetWindowLongW(Window(), GWL_STYLE,
                     static_cast<LONG>(wParam ? Style() | ES_READONLY : Style() & ~ES_READONLY));
      Redraw();
      return TRUE;
    case EM_CANUNDO:
      return text_.CanUndo() && !IsReadOnly();
    case EM_UNDO:
    case WM_UNDO:
      Undo(false);
      return TRUE;
    case WM_CUT:
      Cut();
      return 0;
    case WM_COPY:
      Copy();
      return 0;
    case WM_PASTE:
      Paste();
      return 0;
    case WM_CLEAR:
      if (text_.HasSelection()) Insert({}, EditText::Cause::kOther);
      return 0;

    case WM_KEYDOWN:
      HandleKey(static_cast<int>(wParam));
      return 0;
    case WM_CHAR:
      HandleCharacter(static_cast<char16_t>(wParam));
      return 0;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
      Press(PointOf(lParam), message == WM_LBUTTONDBLCLK);
      return 0;
    case WM_MOUSEMOVE:
      // A move without the button means that its release went elsewhere.
      if (!(wParam & MK_LBUTTON)) EndDrag();
      if (drag_ != Drag::kNone) DragTo(PointOf(lParam));
      return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
      EndDrag();
      return 0;
    case WM_TIMER:
      // Two timers arrive here: one blinks the caret, the other carries on a drag.
      wParam == kBlinkTimer ? Blink() : DragTo(mouse_);
      return 0;
    case WM_VSCROLL:
      ScrollByBar(LOWORD(wParam), static_cast<SHORT>(HIWORD(wParam)));
      return 0;
    case WM_MOUSEWHEEL:
      // With all lines in sight the wheel goes to the default procedure, which hands it to the
      // parent.
      if (static_cast<int>(layout_.Lines().size()) <= RowsInSight()) break;
      // Three lines a notch. Multiplying first lets finer wheels count: a turn of 40 gives 120 /
      // 120 = 1 line.
      ScrollTo(scrollX_, firstLine_ - 3 * static_cast<SHORT>(HIWORD(wParam)) / WHEEL_DELTA);
      return 0;

    case WM_SETFOCUS:
      ShowCaret();
      PaintFrame();
      Notify(EN_SETFOCUS);
      return 0;
    case WM_KILLFOCUS:
      EndDrag();
      KillTimer(Window(), kBlinkTimer);
      isCaretShown_ = false;
      Redraw();
      PaintFrame();
      Notify(EN_KILLFOCUS);
      return 0;
    case WM_MOUSELEAVE:
    case WM_ENABLE:
      // Dispatch has run NoteMouse before this, so IsHot is already false.
      Redraw();
      PaintFrame();
      return 0;
    case WM_NCPAINT:
      PaintFrame();
      return 0;
    default:
      break;
  }
  return Control::Handle(message, wParam, lParam);
}

}  // namespace Platform

// Without CS_DBLCLKS the system sends no WM_LBUTTONDBLCLK, and Press could select neither words
// nor, by a third click, everything.
void Platform::RegisterEditClass() { Control::Register<EditField>(u"EDIT", CS_DBLCLKS, IDC_IBEAM); }

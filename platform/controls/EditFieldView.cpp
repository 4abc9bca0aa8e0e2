// Where the text of an EditField is, and how it looks.
#include <algorithm>

#include "platform/Rects.h"
#include "platform/controls/EditField.h"

namespace Platform {
namespace {

constexpr int kSideInset = 1;  // beside the margins

Platform::Font& FontOf(HFONT handle) {
  LOGFONTW description{};
  GetObjectW(handle, sizeof description, &description);
  return FontFor(description);
}

}  // namespace

// ---- Place of the text --------------------------------------------------------------------------

// The single line of a field stands in the middle of its height.
RECT EditField::Room() const {
  RECT room = Client();
  if (bar_) room.right -= GetSystemMetrics(SM_CXVSCROLL);
  room.left += kSideInset + margins_.cx;
  // cx is the left margin and cy the right one. Margins wider than the field leave a room of width
  // 0, never a negative one.
  room.right = std::max(room.right - kSideInset - margins_.cy, room.left);
  // Rounded up: a row of 15 in a height of 20 starts (20 - 15 + 1) / 2 = 3 pixels lower. Since
  // this needs rowHeight_, Arrange sets that before it asks for the room.
  if (!Has(ES_MULTILINE)) room.top += (room.bottom - room.top - rowHeight_ + 1) / 2;
  return room;
}

void EditField::SetMargins(WPARAM which, LPARAM margins) {
  const auto packed = static_cast<ULONG_PTR>(margins);
  // Both margins come packed in one value; the one whose flag is missing keeps its old width.
  if (which & EC_LEFTMARGIN) margins_.cx = LOWORD(packed);
  if (which & EC_RIGHTMARGIN) margins_.cy = HIWORD(packed);
  Arrange();
}

void EditField::Arrange() {
  Platform::Font& font = FontOf(GetFont());
  rowHeight_ = font.Height();
  const RECT room = Room();
  const bool hasLines = Has(ES_MULTILINE);
  // Text wraps only in a field of several lines without ES_AUTOHSCROLL. The bar is placed after
  // the layout, because its range comes from the number of lines.
  layout_.Update(text_, font,
                 {.width = room.right - room.left,
                  .hasLines = hasLines,
                  .wraps = hasLines && !Has(ES_AUTOHSCROLL),
                  .isMasked = Has(ES_PASSWORD),
                  .alignment = Style() & (ES_CENTER | ES_RIGHT)});
  PlaceBar();
  Redraw();
}

int EditField::RowsInSight() const {
  const RECT room = Room();
  // Counts whole rows: 50 pixels hold 3 rows of 15. At least 1, however low the field is.
  return std::max((room.bottom - room.top) / rowHeight_, 1);
}

void EditField::PlaceBar() {
  if (!bar_) return;
  const RECT client = Client();
  const int width = GetSystemMetrics(SM_CXVSCROLL);
  MoveWindow(bar_, client.right - width, 0, width, client.bottom, TRUE);
  // A scroll bar stops at last - page + 1: with 10 lines and 4 in sight that is 9 - 4 + 1 = 6,
  // just the lowest line that ScrollTo allows.
  const int last = static_cast<int>(layout_.Lines().size()) - 1;
  const SCROLLINFO info{sizeof(SCROLLINFO), SIF_ALL, 0, last, static_cast<UINT>(RowsInSight()),
                        firstLine_,         0};
  SetScrollInfo(bar_, SB_CTL, &info, TRUE);
}

void EditField::ScrollTo(int x, int line) {
  const RECT room = Room();
  const int caretRoom = 1;
  // A text of 120 pixels in a room of 100 scrolls up to 120 + 1 - 100 = 21, which leaves a pixel
  // for the caret behind the last letter.
  const int widest = std::max(layout_.Width() + caretRoom - (room.right - room.left), 0);
  const int lowest = std::max(static_cast<int>(layout_.Lines().size()) - RowsInSight(), 0);
  scrollX_ = std::clamp(x, 0, widest);
  firstLine_ = std::clamp(line, 0, lowest);
  if (bar_) SetScrollPos(bar_, SB_CTL, firstLine_, TRUE);
  Redraw();
}

void EditField::ScrollToCaret() {
  const RECT room = Room();
  const auto line = layout_.LineOf(text_.Caret());
  const int x = layout_.Lines()[line].X(text_.Caret());
  const int row = static_cast<int>(line);
  // Scrolls no further than needed. With the caret at 150 in a room of 100, scrollX_ must lie in
  // 51 to 150: 0 becomes 51, while 80 stays. Rows work alike: row 10 with 4 in sight wants
  // firstLine_ in 7 to 10.
  ScrollTo(std::clamp(scrollX_, x + 1 - (room.right - room.left), std::max(x, 0)),
           std::clamp(firstLine_, row - RowsInSight() + 1, row));
}

void EditField::ScrollByBar(WORD code, int position) {
  const int page = std::max(RowsInSight() - 1, 1);
  ScrollTo(scrollX_, FirstRowAfter(code, position, firstLine_, page));
}

// ---- The caret ----------------------------------------------------------------------------------

void EditField::ShowCaret() {
  // Comes before the test of the focus, so that a field without it is painted anew too.
  Redraw();
  if (!HasFocus()) return;
  isCaretShown_ = true;
  // Setting a timer that already runs starts its period again, so the caret stays visible while
  // keys keep coming.
  SetTimer(Window(), kBlinkTimer, GetCaretBlinkTime(), nullptr);
}

void EditField::Blink() {
  isCaretShown_ = !isCaretShown_;
  const RECT caret = CaretRect();
  // Nothing needs erasing, as Paint fills the background itself.
  InvalidateRect(Window(), &caret, FALSE);
}

RECT EditField::CaretRect() const {
  const RECT room = Room();
  const std::size_t line = layout_.LineOf(text_.Caret());
  const int left = room.left - scrollX_ + layout_.Lines()[line].X(text_.Caret());
  const int top = room.top + (static_cast<int>(line) - firstLine_) * rowHeight_;
  return {left, top, left + 1, top + rowHeight_};
}

// ---- The look -----------------------------------------------------------------------------------

Mood EditField::GetMood() const { return MoodOf(!IsUsable(), false, IsHot() || HasFocus()); }

void EditField::PaintFrame() const {
  if (!(GetWindowLongW(Window(), GWL_EXSTYLE) & WS_EX_CLIENTEDGE)) return;
  RECT frame{};
  GetWindowRect(Window(), &frame);
  frame = Moved(frame, {-frame.left, -frame.top});
  const HDC context = GetWindowDC(Window());
  FillRect(context, &frame, GetSysColorBrush(COLOR_BTNFACE));
  DrawField(context, frame, GetMood());
  if (IsReadOnly()) {
    const RECT inner = Inset(frame, 1);
    FrameRect(context, &inner, GetSysColorBrush(COLOR_BTNFACE));
  }
  ReleaseDC(Window(), context);
}

void EditField::Paint(HDC context, const RECT& client) {
  const bool isWritable = IsUsable() && !IsReadOnly();
  FillRect(context, &client, GetSysColorBrush(isWritable ? COLOR_WINDOW : COLOR_BTNFACE));
  const RECT room = Room();
  // Set after the background is filled, or the margins would stay unpainted. From here on scrolled
  // text can't run into them.
  IntersectClipRect(context, room.left, client.top, room.right, client.bottom);
  // One row more than fit whole, for the one that the bottom edge cuts off.
  const int last =
      std::min(firstLine_ + RowsInSight() + 1, static_cast<int>(layout_.Lines().size()));
  for (int i = firstLine_; i < last; ++i) {
    PaintLine(context, static_cast<std::size_t>(i), room.top + (i - firstLine_) * rowHeight_, room);
  }
  if (!isCaretShown_ || !HasFocus()) return;
  const RECT caret = CaretRect();
  FillRect(context, &caret, GetSysColorBrush(COLOR_WINDOWTEXT));
}

void EditField::PaintLine(HDC context, std::size_t index, int top, const RECT& room) const {
  const EditLayout::Line& line = layout_.Lines()[index];
  const int left = room.left - scrollX_ + line.left;
  const auto draw = [&](int color) {
    SetTextColor(context, GetSysColor(color));
    TextOutW(context, left, top, line.shown.data(), static_cast<int>(line.shown.size()));
  };
  draw(IsUsable() ? COLOR_WINDOWTEXT : COLOR_GRAYTEXT);

  const auto [start, end] = text_.Selection();
  const bool showsSelection = HasFocus() || Has(ES_NOHIDESEL);
  // The part of the selection in this line: when 3 to 20 is selected, a line from 10 to 15 marks
  // all of itself. Where the two don't meet, from is not below to.
  const Place from = std::max(start, line.start);
  const Place to = std::min(end, line.end);
  if (!showsSelection || from >= to) return;
  // The same text again, so that no letter moves when it is selected.
  const int saved = SaveDC(context);
  const RECT marked{left + line.edges[from - line.start], top, left + line.edges[to - line.start],
                    top + rowHeight_};
  IntersectClipRect(context, marked.left, marked.top, marked.right, marked.bottom);
  FillRect(context, &marked, GetSysColorBrush(COLOR_HIGHLIGHT));
  draw(COLOR_HIGHLIGHTTEXT);
  // Takes back the narrow clip, which would hide the lines painted next.
  RestoreDC(context, saved);
}

}  // namespace Platform

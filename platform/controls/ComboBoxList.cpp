// The list that a ComboBox drops down, and how both look.
#include <algorithm>
#include <utility>

#include "platform/Rects.h"
#include "platform/controls/ComboBox.h"
#include "platform/windows/Monitors.h"

namespace Platform {
namespace {

constexpr int kArrowWidth = 19;
constexpr int kEdge = 1;  // around the list

int HeightOf(const RECT& rect) { return rect.bottom - rect.top; }

}  // namespace

// ---- Opening and closing ------------------------------------------------------------------------

int ComboBox::MeasureRow() const {
  // The list's window does not exist yet, so the font is measured on the screen's context. The old
  // font is selected again before the context goes back.
  const HDC context = GetDC(nullptr);
  const HGDIOBJ before = SelectObject(context, GetFont());
  TEXTMETRICW metrics{};
  GetTextMetricsW(context, &metrics);
  SelectObject(context, before);
  ReleaseDC(nullptr, context);
  // A font 13 high gives rows of 17.
  const int usual = itemHeight_ ? itemHeight_ : metrics.tmHeight + 4;
  if (!IsOwnerDrawn()) return usual;
  MEASUREITEMSTRUCT item{};
  item.CtlType = ODT_COMBOBOX;
  item.CtlID = static_cast<UINT>(GetDlgCtrlID(Window()));
  // The usual height goes in first, so it stands if the parent leaves the record alone. One answer
  // serves for the rows of the whole list.
  item.itemHeight = static_cast<UINT>(usual);
  AskParent(WM_MEASUREITEM, &item);
  // RowsInSight, ItemAt and PlaceOfList divide by this height, so it must not be 0.
  return std::max(static_cast<int>(item.itemHeight), 1);
}

// Below the field, or above it when there is more room.
RECT ComboBox::PlaceOfList() {
  RECT field{};
  GetWindowRect(Window(), &field);
  const RECT area = MonitorOf(field).workArea;

  // An empty list still gets one row. With 40 items, at most 32 rows and a row height of 17, this
  // is 32 * 17 + 2 = 546.
  const int wanted = std::clamp(Count(), 1, mostRows_) * rowHeight_ + 2 * kEdge;
  const int below = area.bottom - field.bottom;
  const int above = field.top - area.top;
  const bool opensUp = wanted > below && above > below;
  // Only whole rows are shown. If 546 is wanted with 300 below and 500 above, the list opens
  // upwards with 498 / 17 = 29 rows and is 495 high.
  const int rows = (std::min(wanted, opensUp ? above : below) - 2 * kEdge) / rowHeight_;
  const int height = std::max(rows, 1) * rowHeight_ + 2 * kEdge;
  const int width = std::max<int>(field.right - field.left, listWidth_);
  // The left edge is applied last, so a list wider than the work area begins at its left and runs
  // out at the right.
  const int left = std::max(std::min(field.left, area.right - width), area.left);
  const int top = opensUp ? field.top - height : field.bottom;
  return {left, top, left + width, top + height};
}

void ComboBox::Open() {
  if (IsOpen() || !IsUsable()) return;
  Notify(CBN_DROPDOWN);  // the program may fill the list now
  // The program's answer runs inside Notify and may have opened the list or hidden the field, so
  // both are asked again.
  if (IsOpen() || !IsWindowVisible(Window())) return;
  // PlaceOfList counts in rowHeight_, so this comes first; both wait for the notice because it may
  // change the items.
  rowHeight_ = MeasureRow();
  const RECT place = PlaceOfList();
  before_ = current_;
  first_ = 0;
  usedByMouse_ = false;
  list_ = CreateWindowExW(WS_EX_TOOLWINDOW | WS_EX_TOPMOST | WS_EX_NOACTIVATE, kListClass, u"",
                          WS_POPUP, place.left, place.top, place.right - place.left,
                          HeightOf(place), Window(), nullptr, nullptr, nullptr);
  if (!list_) return;
  // ListProcedure finds the field through this value. Messages sent while the window is being
  // created come before it and find null there.
  SetWindowLongPtrW(list_, 0, reinterpret_cast<LONG_PTR>(Window()));
  if (RowsInSight() < Count()) {
    const int width = GetSystemMetrics(SM_CXVSCROLL);
    bar_ = CreateWindowExW(0, u"SCROLLBAR", u"", WS_CHILD | WS_VISIBLE | SBS_VERT,
                           place.right - place.left - kEdge - width, kEdge, width,
                           HeightOf(place) - 2 * kEdge, list_, nullptr, nullptr, nullptr);
    // The bar's last position is the range's end less the page plus one: for 40 items and 29 rows
    // 39 - 29 + 1 = 11, the same limit as in ScrollTo.
    const SCROLLINFO info{
        sizeof(SCROLLINFO), SIF_ALL, 0, Count() - 1, static_cast<UINT>(RowsInSight()), 0, 0};
    SetScrollInfo(bar_, SB_CTL, &info, FALSE);
  }
  // The index is the one already held, so this call only scrolls the chosen item into sight.
  Highlight(current_);
  ShowWindow(list_, SW_SHOWNOACTIVATE);
  // From here the field gets the mouse even over the list, which is why ItemAt, IsOnBar and
  // PassToBar take points of the field.
  SetCapture(Window());
  Redraw();
}

void ComboBox::Close(bool chosen) {
  // The program may cause another Close while it answers the notice; the flag makes that one
  // return at once. A closed list returns before the flag is touched.
  if (!IsOpen() || std::exchange(isClosing_, true)) return;
  // Put back before the notice, so that a program that asks for the choice during a cancel gets
  // the old one.
  if (!chosen) current_ = before_;
  Notify(chosen ? CBN_SELENDOK : CBN_SELENDCANCEL);
  isClosing_ = false;
  // The answer may have dropped the list already.
  if (!IsOpen()) return;
  DropWindow();
  if (chosen) ShowInField(current_);
  Redraw();
  Notify(CBN_CLOSEUP);
}

void ComboBox::DropWindow() {
  // Cleared first, because releasing the capture and destroying the window send messages at once,
  // and their handlers must find the list closed.
  const HWND list = std::exchange(list_, nullptr);
  if (!list) return;
  // The bar is a child of the list and is destroyed with it.
  bar_ = nullptr;
  if (GetCapture() == Window()) ReleaseCapture();
  DestroyWindow(list);
}

LRESULT CALLBACK ComboBox::ListProcedure(HWND list, UINT message, WPARAM wParam, LPARAM lParam) {
  const auto field = reinterpret_cast<HWND>(GetWindowLongPtrW(list, 0));
  switch (message) {
    case WM_PAINT:
      // The field paints, since it has the items and the font. Without a field the default
      // procedure validates the window, so that WM_PAINT does not come again and again.
      if (field) return SendMessageW(field, kPaintList, 0, 0);
      break;
    case WM_VSCROLL:
      return SendMessageW(field, kScrollList, wParam, 0);
    case WM_ERASEBKGND:
      // PaintList fills the whole client area itself; erasing before that would flicker.
      return TRUE;
    case WM_MOUSEACTIVATE:
      return MA_NOACTIVATE;
    default:
      break;
  }
  return DefWindowProcW(list, message, wParam, lParam);
}

// ---- Inside the list ----------------------------------------------------------------------------

int ComboBox::RowsInSight() const {
  RECT client{};
  GetClientRect(list_, &client);
  return std::max((HeightOf(client) - 2 * kEdge) / rowHeight_, 1);
}

int ComboBox::ItemAt(POINT point) const {
  // Row 0 begins below the edge. With first_ 5, rows of 17 and y 40, the item is 5 + 39 / 17 = 7.
  // A point on the scroll bar counts as part of its row; IsOnBar tells the two apart.
  MapWindowPoints(Window(), list_, &point, 1);
  RECT client{};
  GetClientRect(list_, &client);
  if (!Holds(Inset(client, kEdge), point)) return -1;
  const int item = first_ + (point.y - kEdge) / rowHeight_;
  return item < Count() ? item : -1;
}

void ComboBox::Highlight(int index) {
  // With the list closed this only stores the index.
  const bool isSame = std::exchange(current_, index) == index;
  if (!IsOpen()) return;
  // Scrolls no further than needed: with 8 rows in sight from 0, index 10 makes the first row 3.
  // An index of -1 leaves the scrolling as it is.
  if (index >= 0) ScrollTo(std::clamp(first_, index - RowsInSight() + 1, index));
  if (!isSame) InvalidateRect(list_, nullptr, FALSE);
}

void ComboBox::ScrollTo(int first) {
  if (!IsOpen()) return;
  // Callers may ask for a row beyond either end. If all items fit, the result is 0.
  first = std::clamp(first, 0, std::max(Count() - RowsInSight(), 0));
  if (std::exchange(first_, first) == first) return;
  if (bar_) SetScrollPos(bar_, SB_CTL, first_, TRUE);
  InvalidateRect(list_, nullptr, FALSE);
}

void ComboBox::ScrollByBar(WORD code, int position) {
  if (!IsOpen()) return;
  ScrollTo(FirstRowAfter(code, position, first_, RowsInSight()));
  if (code == SB_ENDSCROLL) SetCapture(Window());  // the bar had the mouse
}

bool ComboBox::IsOnBar(POINT point) const {
  if (!bar_) return false;
  // Compared on the screen, because GetWindowRect answers in those coordinates.
  MapWindowPoints(Window(), nullptr, &point, 1);
  RECT rect{};
  GetWindowRect(bar_, &rect);
  return Holds(rect, point);
}

void ComboBox::PassToBar(UINT message, WPARAM keys, POINT point) const {
  // The capture keeps the mouse from reaching the bar by itself. There must be a bar here, which
  // IsOnBar tells.
  MapWindowPoints(Window(), bar_, &point, 1);
  SendMessageW(bar_, message, keys,
               MAKELPARAM(static_cast<WORD>(point.x), static_cast<WORD>(point.y)));
}

// ---- The look -----------------------------------------------------------------------------------

RECT ComboBox::FieldRect() const {
  const RECT client = Client();
  // A client area of 100 by 24 gives 3, 3, 81, 21. In a very small control the field becomes empty
  // instead of turning inside out.
  return {kBorder, kBorder, std::max<int>(client.right - kArrowWidth, kBorder),
          std::max<int>(client.bottom - kBorder, kBorder)};
}

LRESULT ComboBox::AskParent(UINT message, void* record) const {
  return SendMessageW(GetParent(Window()), message, static_cast<WPARAM>(GetDlgCtrlID(Window())),
                      reinterpret_cast<LPARAM>(record));
}

void ComboBox::Paint(HDC context, const RECT& client) {
  FillRect(context, &client, GetSysColorBrush(COLOR_BTNFACE));
  const bool hasFocus = HasFocus() || (edit_ && GetFocus() == edit_);
  DrawField(context, client, Platform::MoodOf(!IsUsable(), false, IsHot() || hasFocus));
  const RECT arrow{client.right - kArrowWidth + 1, client.top, client.right, client.bottom};
  const Mood mood = Platform::MoodOf(!IsUsable(), IsOpen(), IsHot());
  DrawFace(context, arrow, mood);
  DrawArrow(context, arrow, DFCS_SCROLLDOWN, InkOn(mood));
  // The edit window shows the text itself.
  if (edit_) return;
  UINT state = ODS_COMBOBOXEDIT;
  if (!IsUsable()) state |= ODS_DISABLED;
  if (hasFocus && !HidesCue(UISF_HIDEFOCUS) && !IsOpen()) state |= ODS_FOCUS;
  // While the list is open current_ follows the highlight, so the field keeps showing the choice
  // from before.
  PaintItem(context, IsOpen() ? before_ : current_, FieldRect(), state);
}

void ComboBox::PaintList() {
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(list_, &paint);
  const int saved = SaveDC(context);
  RECT client{};
  GetClientRect(list_, &client);
  FillRect(context, &client, GetSysColorBrush(COLOR_WINDOW));
  FrameRect(context, &client, GetSysColorBrush(COLOR_BTNSHADOW));
  SelectObject(context, GetFont());
  SetBkMode(context, TRANSPARENT);
  // The rows end where the bar begins, so that they do not paint under it.
  const int right = client.right - kEdge - (bar_ ? GetSystemMetrics(SM_CXVSCROLL) : 0);
  const int end = std::min(first_ + RowsInSight(), Count());
  for (int i = first_; i < end; ++i) {
    const int top = kEdge + (i - first_) * rowHeight_;
    PaintItem(context, i, {kEdge, top, right, top + rowHeight_}, i == current_ ? ODS_SELECTED : 0);
  }
  RestoreDC(context, saved);
  EndPaint(list_, &paint);
}

void ComboBox::PaintItem(HDC context, int index, const RECT& rect, UINT state) const {
  const int saved = SaveDC(context);
  // Neither a long text nor a drawing of the parent's gets beyond the rectangle.
  IntersectClipRect(context, rect.left, rect.top, rect.right, rect.bottom);
  if (IsOwnerDrawn()) {
    DRAWITEMSTRUCT item{ODT_COMBOBOX,
                        static_cast<UINT>(GetDlgCtrlID(Window())),
                        static_cast<UINT>(index),
                        ODA_DRAWENTIRE,
                        state,
                        Window(),
                        context,
                        rect,
                        index < 0 ? 0 : items_[static_cast<std::size_t>(index)].data};
    AskParent(WM_DRAWITEM, &item);
    RestoreDC(context, saved);
    return;
  }
  const bool isChosen = state & ODS_SELECTED;
  if (isChosen) FillRect(context, &rect, GetSysColorBrush(COLOR_HIGHLIGHT));
  SetTextColor(context, GetSysColor(state & ODS_DISABLED ? COLOR_GRAYTEXT
                                    : isChosen           ? COLOR_HIGHLIGHTTEXT
                                                         : COLOR_WINDOWTEXT));
  // The field begins at 3 and the rows at 1, so both texts start 4 from the left edge of their
  // window.
  const int padding = state & ODS_COMBOBOXEDIT ? 1 : 3;  // one below the other
  RECT place{rect.left + padding, rect.top, rect.right - 2, rect.bottom};
  const std::u16string text(TextOf(index));
  DrawTextW(context, text.c_str(), static_cast<int>(text.size()), &place,
            DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
  if (state & ODS_FOCUS) DrawFocusRect(context, &rect);
  RestoreDC(context, saved);
}

}  // namespace Platform

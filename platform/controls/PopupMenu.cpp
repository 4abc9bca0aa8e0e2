/*
 * Shows one level of a menu in a topmost window that never takes the activation, and answers which
 * entry lies under a point. The constructor measures the rows, lets the caller's placer choose a
 * corner and keeps the window inside the work area; a menu too tall for it is cut and scrolls.
 * Rows are stored without border or scroll offset, and painting, hit tests and selection all turn
 * them into client coordinates the same way. Input is not handled here: selecting, stepping and
 * scrolling are left to calls from outside.
 */
#include "platform/controls/PopupMenu.h"

#include <algorithm>

#include "platform/Drawing.h"
#include "platform/Rects.h"
#include "platform/Windows.h"

namespace Platform {
namespace {

constexpr int kBorder = 3;  // a thin line and some air
constexpr int kCheckColumn = 24;
constexpr int kArrowColumn = 18;
constexpr int kShortcutGap = 24;
constexpr int kRowPadding = 3;  // above and below the text
constexpr int kSeparatorHeight = 7;
constexpr int kMinimumWidth = 80;

void UseMenuFont(HDC context) { SelectObject(context, GetStockObject(DEFAULT_GUI_FONT)); }

int TextWidth(HDC context, std::u16string_view text) {
  RECT rect{};
  DrawTextW(context, text.data(), static_cast<int>(text.size()), &rect,
            DT_SINGLELINE | DT_CALCRECT);
  return rect.right;
}

std::u16string_view Label(const MenuRecord::Entry& entry) {
  // "Open\tCtrl+O" has the label "Open" and the shortcut "Ctrl+O". With no tab, `find` gives npos
  // and the whole text is the label.
  return std::u16string_view(entry.text).substr(0, entry.text.find(u'\t'));
}

std::u16string_view Shortcut(const MenuRecord::Entry& entry) {
  const std::size_t tab = entry.text.find(u'\t');
  if (tab == std::u16string::npos) return {};
  return std::u16string_view(entry.text).substr(tab + 1);
}

RECT WorkAreaAt(POINT point) {
  MONITORINFO info{};
  info.cbSize = sizeof info;
  GetMonitorInfoW(MonitorFromPoint(point, MONITOR_DEFAULTTONEAREST), &info);
  return info.rcWork;
}

}  // namespace

PopupMenu::PopupMenu(HMENU menu, HWND owner, POINT near, const Placer& placer) : menu_(menu) {
  // The count is -1 for a dead handle, so `menu` is followed only when it is alive and has
  // entries.
  if (GetMenuItemCount(menu) > 0) entries_ = menu->entries;
  WNDCLASSW windowClass{};
  windowClass.style = CS_SAVEBITS;
  windowClass.lpfnWndProc = WindowProcedure;
  windowClass.cbWndExtra = sizeof(PopupMenu*);
  windowClass.lpszClassName = u"#32768";
  RegisterClassW(&windowClass);  // fails when it is there already

  const RECT workArea = WorkAreaAt(near);
  SIZE size = Measure();
  // The height is cut before the placer is asked, so it works with the size the window will really
  // have.
  size.cy = std::min(size.cy, workArea.bottom - workArea.top);
  POINT corner = placer(size, workArea);
  // Whatever the placer says, the menu stays in the work area: with a right edge of 1920 and a
  // width of 200, a corner at 1800 moves to 1720. If the width doesn't fit at all, the left edge
  // wins.
  corner.x = std::max(std::min(corner.x, workArea.right - size.cx), workArea.left);
  corner.y = std::max(std::min(corner.y, workArea.bottom - size.cy), workArea.top);

  window_ =
      CreateWindowExW(WS_EX_TOOLWINDOW | WS_EX_TOPMOST | WS_EX_NOACTIVATE, u"#32768", u"", WS_POPUP,
                      corner.x, corner.y, size.cx, size.cy, owner, nullptr, nullptr, nullptr);
  if (!window_) return;
  SetWindowLongPtrW(window_, 0, reinterpret_cast<LONG_PTR>(this));
  ShowWindow(window_, SW_SHOWNOACTIVATE);
}

PopupMenu::~PopupMenu() {
  // The window may be gone already, for instance destroyed along with its owner.
  if (!IsWindow(window_)) return;
  // Cuts the tie first, so that messages sent during destruction no longer reach this object.
  SetWindowLongPtrW(window_, 0, 0);
  DestroyWindow(window_);
}

LRESULT CALLBACK PopupMenu::WindowProcedure(HWND window, UINT message, WPARAM wParam,
                                            LPARAM lParam) {
  auto* menu = reinterpret_cast<PopupMenu*>(GetWindowLongPtrW(window, 0));
  if (!menu) return DefWindowProcW(window, message, wParam, lParam);
  switch (message) {
    case WM_PAINT:
      menu->Paint();
      return 0;
    case WM_ERASEBKGND:
      return 1;
    case WM_CLOSE:
      // Only a note for whoever runs the menu; the window stays until the destructor.
      menu->wantsToClose_ = true;
      return 0;
    case WM_MOUSEACTIVATE:
      return MA_NOACTIVATE;
    default:
      return DefWindowProcW(window, message, wParam, lParam);
  }
}

// Appends to `rows_`, so it may run only once per object. With text 13 high a row takes 19, and
// two entries around a separator need 19 + 7 + 19 plus 6 for the borders, 51 in all.
SIZE PopupMenu::Measure() {
  const HDC screen = GetDC(nullptr);
  const int saved = SaveDC(screen);
  UseMenuFont(screen);
  TEXTMETRICW metrics{};
  GetTextMetricsW(screen, &metrics);

  int labelWidth = 0;
  int shortcutWidth = 0;
  int top = 0;
  for (const MenuRecord::Entry& entry : entries_) {
    const int height = entry.IsSeparator() ? kSeparatorHeight : metrics.tmHeight + 2 * kRowPadding;
    rows_.push_back({top, height});
    top += height;
    labelWidth = std::max(labelWidth, TextWidth(screen, Label(entry)));
    if (!Shortcut(entry).empty()) {
      // The gap is counted only if some entry has a shortcut. A widest label of 60 and shortcut of
      // 40 give 24 + 60 + 64 + 18 + 6 = 172.
      shortcutWidth = std::max(shortcutWidth, kShortcutGap + TextWidth(screen, Shortcut(entry)));
    }
  }
  RestoreDC(screen, saved);
  ReleaseDC(nullptr, screen);
  const int width = kCheckColumn + labelWidth + shortcutWidth + kArrowColumn + 2 * kBorder;
  return {std::max(width, kMinimumWidth), top + 2 * kBorder};
}

bool PopupMenu::Contains(POINT screenPoint) const {
  RECT rect{};
  GetWindowRect(window_, &rect);
  return Holds(rect, screenPoint);
}

int PopupMenu::EntryAt(POINT screenPoint) const {
  if (!Contains(screenPoint)) return -1;
  POINT point = screenPoint;
  ScreenToClient(window_, &point);
  // Rows scrolled partly out of sight reach into the border, where they must not be hit.
  if (point.y < kBorder || point.y >= kBorder + VisibleHeight()) return -1;
  for (int i = 0; i < static_cast<int>(rows_.size()); ++i) {
    if (Holds(RectOfEntry(i), point)) return Entry(i).IsSeparator() ? -1 : i;
  }
  return -1;
}

// The one place where the scroll offset is applied. The result may lie outside the window for a
// row that is scrolled away.
RECT PopupMenu::RectOfEntry(int index) const {
  RECT client{};
  GetClientRect(window_, &client);
  const int top = kBorder + rows_[index].top - scroll_;
  return {kBorder, top, client.right - kBorder, top + rows_[index].height};
}

RECT PopupMenu::ScreenRectOfEntry(int index) const {
  POINT corner{};
  ClientToScreen(window_, &corner);
  return Moved(RectOfEntry(index), corner);
}

int PopupMenu::VisibleHeight() const {
  RECT client{};
  GetClientRect(window_, &client);
  return client.bottom - 2 * kBorder;
}

void PopupMenu::Select(int index) {
  if (index == selected_) return;
  // Both the row that loses the selection and the one that gains it need repainting; -1 stands for
  // no row.
  for (const int changed : {selected_, index}) {
    if (changed < 0) continue;
    const RECT rect = RectOfEntry(changed);
    InvalidateRect(window_, &rect, FALSE);
  }
  selected_ = index;
  if (index < 0) return;
  // The neighbours stay in sight, so that the mouse can go on to them.
  const Row& above = rows_[std::max(index - 1, 0)];
  const Row& below = rows_[std::min<std::size_t>(index + 1, rows_.size() - 1)];
  // Scrolls down just far enough for the row below, but never past the row above. With rows 20
  // high, 100 visible and no scrolling yet, selecting row 5 needs 140 - 100 = 40, less than the 80
  // where row 4 starts, so 40 it is.
  ScrollTo(std::min(std::max(scroll_, below.top + below.height - VisibleHeight()), above.top));
}

int PopupMenu::Next(int from, int direction) const {
  const int count = static_cast<int>(rows_.size());
  for (int step = 1; step <= count; ++step) {
    // The remainder of a negative number is negative in C++, hence the second one: with five rows,
    // a step back from 0 gives -1, then 4. Counting up to `count` lets the search return to `from`
    // if no other entry will do; -1 means there are only separators or no rows.
    const int index = ((from + direction * step) % count + count) % count;
    if (!Entry(index).IsSeparator()) return index;
  }
  return -1;
}

void PopupMenu::Scroll(int rows) {
  // The first row's height serves as the unit, even where a separator makes other rows lower.
  if (!rows_.empty()) ScrollTo(scroll_ + rows * rows_.front().height);
}

void PopupMenu::ScrollTo(int scroll) {
  // Needs at least one row. Scroll checks for that, and Select gets here only with a valid index.
  const int height = rows_.back().top + rows_.back().height;
  // If everything fits, the upper limit is 0 and the menu can't scroll.
  scroll = std::clamp(scroll, 0, std::max(height - VisibleHeight(), 0));
  if (scroll == scroll_) return;
  scroll_ = scroll;
  InvalidateRect(window_, nullptr, FALSE);
}

void PopupMenu::Paint() {
  PAINTSTRUCT paint;
  const HDC context = BeginPaint(window_, &paint);
  const int saved = SaveDC(context);
  RECT client{};
  GetClientRect(window_, &client);
  FillRect(context, &client, GetSysColorBrush(COLOR_MENU));
  FrameRect(context, &client, GetSysColorBrush(COLOR_BTNSHADOW));
  UseMenuFont(context);
  SetBkMode(context, TRANSPARENT);
  // Every row is painted, also those scrolled away; this clip keeps them off the frame and the air
  // above and below. RestoreDC lifts it again.
  IntersectClipRect(context, 1, kBorder, client.right - 1, client.bottom - kBorder);
  for (int i = 0; i < static_cast<int>(rows_.size()); ++i) PaintEntry(context, i);
  RestoreDC(context, saved);
  EndPaint(window_, &paint);
}

void PopupMenu::PaintEntry(HDC context, int index) const {
  const MenuRecord::Entry& entry = Entry(index);
  RECT rect = RectOfEntry(index);
  if (entry.IsSeparator()) {
    const int middle = (rect.top + rect.bottom) / 2;
    const RECT line{rect.left + kCheckColumn - 2, middle, rect.right - 2, middle + 1};
    FillRect(context, &line, GetSysColorBrush(COLOR_BTNSHADOW));
    return;
  }
  const bool chosen = index == selected_;
  if (chosen) FillRect(context, &rect, GetSysColorBrush(COLOR_HIGHLIGHT));
  // Being disabled outranks being chosen, so such an entry stays grey on the highlight.
  const int ink = !entry.IsEnabled() ? COLOR_GRAYTEXT
                  : chosen           ? COLOR_HIGHLIGHTTEXT
                                     : COLOR_MENUTEXT;
  SetTextColor(context, GetSysColor(ink));

  const auto draw = [&](std::u16string_view text, int left, UINT format) {
    RECT place{left, rect.top, rect.right - kArrowColumn, rect.bottom};
    DrawTextW(context, text.data(), static_cast<int>(text.size()), &place,
              DT_SINGLELINE | DT_VCENTER | format);
  };
  draw(Label(entry), rect.left + kCheckColumn, DT_LEFT);
  // Label and shortcut share one rectangle, aligned to opposite sides; the width from Measure
  // keeps them apart.
  draw(Shortcut(entry), rect.left + kCheckColumn, DT_RIGHT);

  const HPEN pen = CreatePen(PS_SOLID, 1, GetSysColor(ink));
  const HGDIOBJ before = SelectObject(context, pen);
  const int middle = (rect.top + rect.bottom) / 2;
  // LineTo leaves out its end point, so a column covers `top` up to `bottom - 1`.
  const auto column = [&](int x, int top, int bottom) {
    MoveToEx(context, x, top, nullptr);
    LineTo(context, x, bottom);
  };
  if (entry.state & MFS_CHECKED) {
    // A tick of seven short columns: down to its foot, then up.
    for (int i = 0; i < 7; ++i) {
      // The offsets run -1, 0, 1, 0, -1, -2, -3, which puts the foot in the third column.
      const int top = middle + (i < 2 ? i - 1 : 3 - i);
      column(rect.left + 8 + i, top, top + 3);
    }
  }
  if (entry.subMenu) {
    // Four columns, 7, 5, 3 and 1 high, form a triangle pointing right.
    for (int i = 0; i < 4; ++i) column(rect.right - 10 + i, middle - 3 + i, middle + 4 - i);
  }
  // A pen can't be deleted properly while it is selected, so the earlier one goes back first.
  SelectObject(context, before);
  DeleteObject(pen);
}

}  // namespace Platform

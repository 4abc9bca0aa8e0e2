// One pop-up window that shows a menu, as it is when it opens: the program may change or destroy it
// meanwhile. The window draws, measures and finds entries; MenuLoop in
// MenuTracking.cpp moves through them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/Types.h"
#include "platform/controls/MenuRecord.h"

namespace Platform {

class PopupMenu {
 public:
  // Where a menu may open, the best place first. The size is the window's.
  using Placer = std::function<POINT(SIZE size, const RECT& workArea)>;

  PopupMenu(HMENU menu, HWND owner, POINT near, const Placer& placer);
  ~PopupMenu();
  PopupMenu(const PopupMenu&) = delete;
  PopupMenu& operator=(const PopupMenu&) = delete;

  HMENU Menu() const { return menu_; }
  HWND Window() const { return window_; }
  bool Contains(POINT screenPoint) const;
  int EntryAt(POINT screenPoint) const;  // -1: none
  RECT ScreenRectOfEntry(int index) const;
  const std::vector<MenuRecord::Entry>& Entries() const { return entries_; }
  const MenuRecord::Entry& Entry(int index) const { return entries_[index]; }

  int Selected() const { return selected_; }  // -1: none
  void Select(int index);                     // scrolls there
  int Next(int from, int direction) const;    // the next entry that can be selected, in a circle
  void Scroll(int rows);

  bool WantsToClose() const { return wantsToClose_; }  // its window was told to close

 private:
  struct Row {
    int top;  // in the whole menu, from its first row
    int height;
  };

  static LRESULT CALLBACK WindowProcedure(HWND, UINT message, WPARAM, LPARAM);
  SIZE Measure();
  void Paint();
  void PaintEntry(HDC context, int index) const;
  RECT RectOfEntry(int index) const;
  int VisibleHeight() const;
  void ScrollTo(int scroll);

  HMENU menu_;
  std::vector<MenuRecord::Entry> entries_;
  HWND window_ = nullptr;
  std::vector<Row> rows_;
  int scroll_ = 0;  // pixels of rows hidden above
  int selected_ = -1;
  bool wantsToClose_ = false;
};

}  // namespace Platform

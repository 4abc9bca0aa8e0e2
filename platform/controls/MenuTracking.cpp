// The loop that runs while a pop-up menu is open.

#include <algorithm>
#include <memory>

#include "platform/Drawing.h"
#include "platform/Text.h"
#include "platform/Windows.h"
#include "platform/controls/PopupMenu.h"
#include "platform/users/Input.h"

namespace Platform {
namespace {

// Runs one menu from opening to closing and is used once. Run fetches the messages and hands them
// to the handlers, which move the selection, open and close sub-menus, or set done_ and chosen_;
// IsOver then ends the loop. open_ is a stack whose last menu takes the keys. It keeps at least
// its first menu until CloseAll, which IsOver and Top rely on.
class MenuLoop {
 public:
  MenuLoop(HWND owner, UINT flags) : owner_(owner), flags_(flags) {
    GetCursorPos(&opening_.place);
    // A mouse message without a real move must not select what happens to lie below the mouse.
    lastPoint_ = opening_.place;
  }

  // The chosen command, 0 for none.
  UINT Run(HMENU menu, POINT anchor);

 private:
  void Notify(UINT message, WPARAM wParam, LPARAM lParam) const;
  void Open(HMENU menu, POINT near, const PopupMenu::Placer& placer);
  void OpenSubMenu(bool selectFirst);
  void CloseDownTo(std::size_t count);
  void CloseAll();
  bool IsOver() const;

  bool IsSecondOfOpening(const MSG& message) const;
  bool IsPressBeside(const MSG& message) const;
  void Handle(MSG& message);
  void HandleMove(POINT point);
  void HandlePress(POINT point);
  void HandleRelease(POINT point);
  void HandleKey(int key);
  void HandleCharacter(char16_t character);

  std::size_t LevelAt(POINT point) const;  // open_.size(): none
  void Select(std::size_t level, int index, bool byMouse);
  void Choose(bool byMouse);
  PopupMenu& Top() { return *open_.back(); }

  HWND owner_;
  UINT flags_;
  std::vector<std::unique_ptr<PopupMenu>> open_;  // each the sub-menu of the one before
  bool done_ = false;
  UINT chosen_ = 0;
  // The release of the press that opened the menu chooses nothing until the mouse has gone on.
  bool usedByMouse_ = false;
  POINT lastPoint_{};

  // Filled in before the loop fetches its first message, because GetKeyState and GetMessageTime
  // speak of the message fetched last.
  struct {
    bool isPress = GetKeyState(VK_LBUTTON) < 0;
    DWORD time = static_cast<DWORD>(GetMessageTime());
    POINT place{};
  } opening_;  // what has opened the menu
};

UINT MenuLoop::Run(HMENU menu, POINT anchor) {
  Notify(WM_ENTERMENULOOP, TRUE, 0);
  // Sent before the window is made, so that the owner can still change the entries.
  Notify(WM_INITMENU, reinterpret_cast<WPARAM>(menu), 0);
  Open(menu, anchor, [&](SIZE size, const RECT& workArea) {
    POINT corner = anchor;
    if (flags_ & TPM_CENTERALIGN) corner.x -= size.cx / 2;
    if (flags_ & TPM_RIGHTALIGN) corner.x -= size.cx;
    if (flags_ & TPM_VCENTERALIGN) corner.y -= size.cy / 2;
    if (flags_ & TPM_BOTTOMALIGN) corner.y -= size.cy;
    // Above the anchor when there is room only there.
    const bool fits = corner.y + size.cy <= workArea.bottom;
    // With the anchor at 700, a height of 200 and a work area from 0 to 800, the menu would end at
    // 900 and so opens at 500. If neither side has room, the corner stays.
    if (!fits && anchor.y - size.cy >= workArea.top) corner.y = anchor.y - size.cy;
    return corner;
  });
  // Needs the window that Open has made, and must come before the loop, since IsOver takes a lost
  // capture for the end.
  SetCapture(open_.front()->Window());
  SetCursor(LoadCursorW(nullptr, IDC_ARROW));

  while (!IsOver()) {
    MSG message;
    WaitMessage();
    // Waiting can end without a message in the queue, for example after one sent directly; then
    // only IsOver is asked again. Looking without removing lets a press beside the menus stay.
    if (!PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE)) continue;
    const bool isSecond = IsSecondOfOpening(message);
    // A press beside the menus ends them, and stays in the queue for what lies there.
    if (!isSecond && IsPressBeside(message)) break;
    // The filter takes out the kind of message just looked at. The result is 0 for WM_QUIT, which
    // is now gone from the queue and has to be posted again.
    if (!GetMessageW(&message, nullptr, message.message, message.message)) {
      PostQuitMessage(static_cast<int>(message.wParam));  // for the program's own loop
      break;
    }
    if (!isSecond) Handle(message);
  }
  CloseAll();
  return chosen_;
}

bool MenuLoop::IsOver() const {
  const bool closing = std::ranges::any_of(
      open_, [](const auto& menu) { return menu->WantsToClose() || !IsWindow(menu->Window()); });
  return done_ || closing || GetCapture() != open_.front()->Window();
}

void MenuLoop::Notify(UINT message, WPARAM wParam, LPARAM lParam) const {
  if (!(flags_ & TPM_NONOTIFY)) SendMessageW(owner_, message, wParam, lParam);
}

void MenuLoop::Open(HMENU menu, POINT near, const PopupMenu::Placer& placer) {
  // Asked before the new menu is pushed, while Top is still the parent: the owner is told the
  // index of the entry that opens it.
  const LPARAM position = open_.empty() ? 0 : Top().Selected();
  Notify(WM_INITMENUPOPUP, reinterpret_cast<WPARAM>(menu), position);
  open_.push_back(std::make_unique<PopupMenu>(menu, owner_, near, placer));
}

void MenuLoop::OpenSubMenu(bool selectFirst) {
  const RECT row = Top().ScreenRectOfEntry(Top().Selected());
  const HMENU menu = Top().Entry(Top().Selected()).subMenu;
  Open(menu, {row.left, row.top}, [&](SIZE size, const RECT& workArea) {
    // Beside the row on the right, or else on the left: with the row's right edge at 500, a width
    // of 200 and a work area up to 600, the menu ends at the row's left edge.
    const bool fits = row.right + size.cx <= workArea.right;
    return POINT{fits ? row.right : row.left - size.cx, row.top - 3};
  });
  // Top is the new menu by now, so this marks an entry in it, not in its parent.
  if (selectFirst && !Top().Entries().empty()) Select(open_.size() - 1, Top().Next(-1, 1), false);
}

void MenuLoop::CloseDownTo(std::size_t count) {
  while (open_.size() > count) {
    // Read before the menu is popped; the owner hears of the closing when the PopupMenu is already
    // gone.
    const HMENU menu = Top().Menu();
    open_.pop_back();
    Notify(WM_UNINITMENUPOPUP, reinterpret_cast<WPARAM>(menu), 0);
  }
}

void MenuLoop::CloseAll() {
  // If another window has taken the capture meanwhile, it keeps it.
  if (GetCapture() == open_.front()->Window()) ReleaseCapture();
  CloseDownTo(0);
  // A high word of 0xFFFF and no menu tell the owner that the menu is closed.
  Notify(WM_MENUSELECT, 0xFFFF0000, 0);
  Notify(WM_EXITMENULOOP, TRUE, 0);
}

// Whoever opens the menu by a double click wants it open.
bool MenuLoop::IsSecondOfOpening(const MSG& message) const {
  return opening_.isPress && message.message == WM_LBUTTONDOWN &&
         MakeDoubleClick(opening_.time, opening_.place, message);
}

bool MenuLoop::IsPressBeside(const MSG& message) const {
  const UINT kind = message.message;
  const bool isPress = kind == WM_LBUTTONDOWN || kind == WM_RBUTTONDOWN || kind == WM_MBUTTONDOWN;
  return isPress && LevelAt(message.pt) == open_.size();
}

// Mouse and keys are the menu's; all else goes its way.
void MenuLoop::Handle(MSG& message) {
  switch (message.message) {
    case WM_MOUSEMOVE:
      return HandleMove(message.pt);
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONDBLCLK:
    case WM_MBUTTONDOWN:
      return HandlePress(message.pt);
    case WM_RBUTTONUP:
      // The right button chooses only when the caller asked for it, though its press always
      // selects.
      if (!(flags_ & TPM_RIGHTBUTTON)) return;
      [[fallthrough]];
    case WM_LBUTTONUP:
      return HandleRelease(message.pt);
    case WM_MOUSEWHEEL:
      // A positive turn is away from the user, which scrolls up.
      return Top().Scroll(static_cast<SHORT>(HIWORD(message.wParam)) > 0 ? -3 : 3);
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
      HandleKey(static_cast<int>(message.wParam));
      // The character of a key that closes the menu would go to the window below.
      if (!IsOver()) TranslateMessage(&message);
      return;
    case WM_CHAR:
    case WM_SYSCHAR:
      return HandleCharacter(static_cast<char16_t>(message.wParam));
    default:
      break;
  }
  // Other mouse and key messages are dropped here, so the windows below don't react while the menu
  // is open. Timers, painting and the like go on.
  const bool ours = (message.message >= WM_MOUSEFIRST && message.message <= WM_MOUSELAST) ||
                    (message.message >= WM_KEYFIRST && message.message <= WM_KEYLAST);
  if (!ours) DispatchMessageW(&message);
}

std::size_t MenuLoop::LevelAt(POINT point) const {
  // From the last menu to the first, as a sub-menu can lie over its parent.
  for (std::size_t level = open_.size(); level-- > 0;) {
    if (open_[level]->Contains(point)) return level;
  }
  return open_.size();
}

void MenuLoop::HandleMove(POINT point) {
  // Windows also sends WM_MOUSEMOVE when the mouse rests, which would undo a selection made by
  // key.
  if (point.x == lastPoint_.x && point.y == lastPoint_.y) return;
  lastPoint_ = point;
  const std::size_t level = LevelAt(point);
  if (level == open_.size()) {
    // A sub-menu's entry stays marked while its menu is open.
    Top().Select(-1);
    return;
  }
  usedByMouse_ = true;
  Select(level, open_[level]->EntryAt(point), true);
}

void MenuLoop::HandlePress(POINT point) {
  const std::size_t level = LevelAt(point);
  usedByMouse_ = true;
  Select(level, open_[level]->EntryAt(point), true);
}

void MenuLoop::HandleRelease(POINT point) {
  const std::size_t level = LevelAt(point);
  // Letting go over a parent menu chooses nothing, as its sub-menu is still open.
  if (!usedByMouse_ || level != open_.size() - 1) return;
  Select(level, Top().EntryAt(point), true);
  // Selecting may have opened a sub-menu. Then this level is no longer the last, and Choose would
  // act on the new menu instead.
  if (level == open_.size() - 1) Choose(true);
}

void MenuLoop::Select(std::size_t level, int index, bool byMouse) {
  PopupMenu& menu = *open_[level];
  // The mouse moving within one entry must not close the sub-menu which that entry has opened.
  if (index == menu.Selected()) return;
  // Sub-menus of the old entry go before the new one is marked; the menu at this level stays.
  CloseDownTo(level + 1);
  menu.Select(index);
  if (index < 0) return;
  const MenuRecord::Entry& entry = menu.Entry(index);
  const UINT state =
      entry.state | (entry.subMenu ? MF_POPUP : 0) | MF_HILITE | (byMouse ? MF_MOUSESELECT : 0);
  // WM_MENUSELECT names an entry with a sub-menu by its index and others by their command.
  const UINT item = entry.subMenu ? static_cast<UINT>(index) : entry.command;
  Notify(WM_MENUSELECT, MAKELONG(LOWORD(item), LOWORD(state)),
         reinterpret_cast<LPARAM>(menu.Menu()));
  // Keys only mark the entry; its sub-menu waits for Right, Return or its letter.
  if (byMouse && entry.subMenu && entry.IsEnabled()) OpenSubMenu(false);
}

void MenuLoop::Choose(bool byMouse) {
  if (Top().Selected() < 0) return;
  const MenuRecord::Entry& entry = Top().Entry(Top().Selected());
  if (!entry.IsEnabled()) return;
  // By key the first entry of the sub-menu is marked at once, so that the arrows go on from there.
  // By mouse nothing is marked yet.
  if (entry.subMenu) return OpenSubMenu(!byMouse);
  chosen_ = entry.command;
  done_ = true;
}

void MenuLoop::HandleKey(int key) {
  PopupMenu& menu = Top();
  const std::size_t level = open_.size() - 1;
  const bool empty = menu.Entries().empty();
  switch (key) {
    case VK_DOWN:
      return empty ? void() : Select(level, menu.Next(menu.Selected(), 1), false);
    case VK_UP:
      // With nothing selected, -1 becomes 0, so Up makes the same call as End.
      return empty ? void() : Select(level, menu.Next(std::max(menu.Selected(), 0), -1), false);
    case VK_HOME:
      return empty ? void() : Select(level, menu.Next(-1, 1), false);
    case VK_END:
      return empty ? void() : Select(level, menu.Next(0, -1), false);
    case VK_RIGHT:
      // Right opens sub-menus only; for a plain entry Choose would run its command.
      if (menu.Selected() >= 0 && menu.Entry(menu.Selected()).subMenu) Choose(false);
      return;
    case VK_LEFT:
      if (level > 0) CloseDownTo(level);
      return;
    case VK_ESCAPE:
      // The level is one less than the number of menus, so closing down to it takes away just the
      // last one.
      if (level > 0) return CloseDownTo(level);
      done_ = true;
      return;
    case VK_RETURN:
      return Choose(false);
    case VK_MENU:
    case VK_F10:
      done_ = true;
      return;
    default:
      return;
  }
}

// One entry with this mnemonic is chosen; among several the selection goes round.
void MenuLoop::HandleCharacter(char16_t character) {
  const auto& entries = Top().Entries();
  const int count = static_cast<int>(entries.size());
  int matches = 0;
  int next = -1;
  for (int step = 1; step <= count; ++step) {
    // Starts after the selected entry and ends with it: with 2 of 5 selected the order is 3, 4, 0,
    // 1, 2. With none, -1 + 1 + 5 gives 0. Adding count keeps the sum from being negative.
    const int index = (Top().Selected() + step + count) % count;
    // Entries without a letter have 0, which the test for control characters keeps from matching.
    if (entries[index].Mnemonic() != ToUpper(character) || character < u' ') continue;
    if (matches++ == 0) next = index;
  }
  if (matches == 0) return;
  Select(open_.size() - 1, next, false);
  if (matches == 1) Choose(false);
}

}  // namespace
}  // namespace Platform

BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int, HWND owner, const RECT*) {
  // The count is -1 when the handle is no menu; an empty menu passes.
  if (GetMenuItemCount(menu) < 0 || !IsWindow(owner)) return FALSE;
  const UINT command = Platform::MenuLoop(owner, flags).Run(menu, {x, y});
  // The caller gets the command itself, 0 when none was chosen, and no message is posted.
  if (flags & TPM_RETURNCMD) return static_cast<BOOL>(command);
  // Posted rather than sent, so the owner handles it from its own loop, after the menu has closed.
  if (command) PostMessageW(owner, WM_COMMAND, command, 0);
  return TRUE;
}

/*
 * Implements the Win32 menu calls on heap records, where a menu's handle is the address of its
 * record. A set of live handles decides whether a handle may be followed, so a stale one makes a
 * call fail instead of reaching freed memory. Calls that name an entry look it up by position or
 * command, and the lookup yields the record that holds it, perhaps a sub-menu's, and its index. A
 * window that is no child keeps its menu's handle in its identifier slot.
 */
#include "platform/Menus.h"

#include <unordered_set>

#include "platform/Text.h"
#include "platform/Windows.h"
#include "platform/controls/MenuRecord.h"

namespace {

// Handles may outlive their menus: a menu dies with its parent menu or window.
std::unordered_set<HMENU>& LiveMenus() {
  static auto* menus = new std::unordered_set<HMENU>;  // libraries leave after static objects
  return *menus;
}

bool IsAlive(HMENU menu) { return LiveMenus().contains(menu); }

// Holds an index, not a pointer to the entry, so it is good only until entries are inserted into
// or removed from that menu.
struct Place {
  HMENU menu = nullptr;  // null: there is no such entry
  std::size_t index = 0;

  explicit operator bool() const { return menu != nullptr; }
  MenuRecord::Entry& Entry() const { return menu->entries[index]; }
};

// By command, the sub-menus are searched too.
Place Find(HMENU menu, UINT item, bool byPosition) {
  // Also ends the search at a sub-menu that was destroyed on its own, since its handle stays
  // behind in the parent's entry.
  if (!IsAlive(menu)) return {};
  if (byPosition) return item < menu->entries.size() ? Place{menu, item} : Place{};
  for (std::size_t i = 0; i < menu->entries.size(); ++i) {
    const MenuRecord::Entry& entry = menu->entries[i];
    // An entry that opens a sub-menu never matches by its own command; only what lies beneath it
    // can.
    if (entry.subMenu) {
      if (const Place found = Find(entry.subMenu, item, false)) return found;
    } else if (entry.command == item && !entry.IsSeparator()) {
      return {menu, i};
    }
  }
  return {};
}

// Changes only the members the mask names. The type goes in before the text, so that the separator
// test sees the new type; MIIM_TYPE stands for type and text together.
void Apply(const MENUITEMINFOW& info, MenuRecord::Entry& entry) {
  if (info.fMask & (MIIM_TYPE | MIIM_FTYPE)) entry.type = info.fType;
  if (info.fMask & MIIM_STATE) entry.state = info.fState;
  if (info.fMask & MIIM_ID) entry.command = info.wID;
  if (info.fMask & MIIM_SUBMENU) entry.subMenu = info.hSubMenu;
  if (info.fMask & MIIM_DATA) entry.data = info.dwItemData;
  if (info.fMask & (MIIM_TYPE | MIIM_STRING) && !entry.IsSeparator()) {
    entry.text = info.dwTypeData ? info.dwTypeData : u"";
  }
}

// On entry `cch` is the buffer's room including the final zero, on return the length without it.
// "Open" with a `cch` of 3 gives "Op" and 2; without a buffer the full length, 4, comes back.
void ReadText(const std::u16string& text, MENUITEMINFOW& info) {
  if (!info.dwTypeData || info.cch == 0) {
    info.cch = static_cast<UINT>(text.size());
    return;
  }
  info.cch = static_cast<UINT>(text.copy(info.dwTypeData, info.cch - 1));
  info.dwTypeData[info.cch] = 0;
}

}  // namespace

char16_t MenuRecord::Entry::Mnemonic() const {
  // Stepping by two passes over a doubled mark, which stands for a plain "&": in "A&&B&c" the pair
  // at 1 is skipped and the mark at 4 gives "C". A mark at the very end gives nothing.
  for (std::size_t at = text.find(u'&'); at < text.size(); at = text.find(u'&', at + 2)) {
    if (at + 1 < text.size() && text[at + 1] != u'&') return Platform::ToUpper(text[at + 1]);
  }
  return 0;
}

HMENU CreatePopupMenu() {
  const HMENU menu = new MenuRecord;  // its handle owns it until DestroyMenu
  LiveMenus().insert(menu);
  return menu;
}

BOOL DestroyMenu(HMENU menu) {
  // Taking the handle out first also ends the recursion should a menu contain itself.
  if (LiveMenus().erase(menu) == 0) return FALSE;
  for (const MenuRecord::Entry& entry : menu->entries) {
    if (entry.subMenu) DestroyMenu(entry.subMenu);
  }
  delete menu;
  return TRUE;
}

BOOL InsertMenuItemW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info) {
  if (!IsAlive(menu) || !info || info->cbSize != sizeof(MENUITEMINFOW)) return FALSE;
  Place place = Find(menu, item, byPosition);
  // An unknown entry means the end of the menu that was passed in. A command found in a sub-menu
  // puts the new entry there, before the found one.
  if (!place) place = {menu, menu->entries.size()};
  MenuRecord::Entry entry;
  Apply(*info, entry);
  place.menu->entries.insert(place.menu->entries.begin() + place.index, std::move(entry));
  return TRUE;
}

BOOL InsertMenuW(HMENU menu, UINT item, UINT flags, UINT_PTR commandOrSubMenu, LPCWSTR text) {
  MENUITEMINFOW info{};
  info.cbSize = sizeof info;
  info.fMask = MIIM_TYPE | MIIM_STATE | MIIM_ID;
  info.fType = flags & MFT_SEPARATOR;
  info.fState = flags & (MFS_DISABLED | MFS_CHECKED);
  info.wID = static_cast<UINT>(commandOrSubMenu);
  info.dwTypeData = const_cast<LPWSTR>(text);  // only read
  if (flags & MF_POPUP) {
    info.fMask |= MIIM_SUBMENU;
    info.hSubMenu = reinterpret_cast<HMENU>(commandOrSubMenu);
  }
  return InsertMenuItemW(menu, item, (flags & MF_BYPOSITION) != 0, &info);
}

BOOL RemoveMenu(HMENU menu, UINT item, UINT flags) {
  const Place place = Find(menu, item, flags & MF_BYPOSITION);
  if (!place) return FALSE;
  // A sub-menu of the entry stays alive and is from now on the caller's to destroy.
  place.menu->entries.erase(place.menu->entries.begin() + place.index);
  return TRUE;
}

int GetMenuItemCount(HMENU menu) {
  return IsAlive(menu) ? static_cast<int>(menu->entries.size()) : -1;
}

BOOL GetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW* info) {
  const Place place = Find(menu, item, byPosition);
  if (!place || !info || info->cbSize != sizeof(MENUITEMINFOW)) return FALSE;
  const MenuRecord::Entry& entry = place.Entry();
  if (info->fMask & (MIIM_TYPE | MIIM_FTYPE)) info->fType = entry.type;
  if (info->fMask & MIIM_STATE) info->fState = entry.state;
  if (info->fMask & MIIM_ID) info->wID = entry.command;
  if (info->fMask & MIIM_SUBMENU) info->hSubMenu = entry.subMenu;
  if (info->fMask & MIIM_DATA) info->dwItemData = entry.data;
  if (info->fMask & (MIIM_TYPE | MIIM_STRING)) ReadText(entry.text, *info);
  return TRUE;
}

BOOL SetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info) {
  const Place place = Find(menu, item, byPosition);
  if (!place || !info || info->cbSize != sizeof(MENUITEMINFOW)) return FALSE;
  Apply(*info, place.Entry());
  return TRUE;
}

// A window that is no child has its menu where a child has its number.
BOOL SetMenu(HWND window, HMENU menu) {
  if (!IsWindow(window) || GetWindowLongPtrW(window, GWL_STYLE) & WS_CHILD) return FALSE;
  if (menu && !IsAlive(menu)) return FALSE;
  SetWindowLongPtrW(window, GWLP_ID, reinterpret_cast<LONG_PTR>(menu));
  return TRUE;
}

HMENU GetMenu(HWND window) {
  if (!IsWindow(window) || GetWindowLongPtrW(window, GWL_STYLE) & WS_CHILD) return nullptr;
  const HMENU menu = reinterpret_cast<HMENU>(GetWindowLongPtrW(window, GWLP_ID));
  // The handle is only looked up in the set, so one whose menu has died since SetMenu is never
  // followed.
  return IsAlive(menu) ? menu : nullptr;
}

BOOL DrawMenuBar(HWND window) {
  return RedrawWindow(window, nullptr, nullptr, RDW_FRAME | RDW_INVALIDATE);
}

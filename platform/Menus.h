// Pop-up menus: their entries, and showing one until the user has chosen.
#pragma once

#include "platform/Types.h"

// Where an entry is given by position or by its command (TrackPopupMenu's flags are further below).
inline constexpr UINT MF_BYCOMMAND = 0x0000;
inline constexpr UINT MF_BYPOSITION = 0x0400;

// Flags of InsertMenuW and CheckMenuItem; the states serve MENUITEMINFOW too.
inline constexpr UINT MF_STRING = 0x0000;
inline constexpr UINT MF_GRAYED = 0x0001;
inline constexpr UINT MF_DISABLED = 0x0002;
inline constexpr UINT MF_CHECKED = 0x0008;
inline constexpr UINT MF_POPUP = 0x0010;
inline constexpr UINT MF_HILITE = 0x0080;
inline constexpr UINT MF_SEPARATOR = 0x0800;
inline constexpr UINT MF_MOUSESELECT = 0x8000;  // in WM_MENUSELECT only

inline constexpr UINT MFT_STRING = MF_STRING;
inline constexpr UINT MFT_SEPARATOR = MF_SEPARATOR;
inline constexpr UINT MFS_ENABLED = 0;
inline constexpr UINT MFS_DISABLED = MF_GRAYED | MF_DISABLED;
inline constexpr UINT MFS_GRAYED = MFS_DISABLED;
inline constexpr UINT MFS_CHECKED = MF_CHECKED;

// Which fields of a MENUITEMINFOW count.
inline constexpr UINT MIIM_STATE = 0x01;
inline constexpr UINT MIIM_ID = 0x02;
inline constexpr UINT MIIM_SUBMENU = 0x04;
inline constexpr UINT MIIM_TYPE = 0x10;  // the type and the text
inline constexpr UINT MIIM_DATA = 0x20;
inline constexpr UINT MIIM_STRING = 0x40;
inline constexpr UINT MIIM_FTYPE = 0x100;

struct MENUITEMINFOW {
  UINT cbSize;  // sizeof(MENUITEMINFOW)
  UINT fMask;
  UINT fType;
  UINT fState;
  UINT wID;
  HMENU hSubMenu;
  HBITMAP hbmpChecked;
  HBITMAP hbmpUnchecked;
  ULONG_PTR dwItemData;
  LPWSTR dwTypeData;  // '&' marks the mnemonic, a tab sets the shortcut's text apart
  UINT cch;           // reading: room in dwTypeData, then the text's length
  HBITMAP hbmpItem;
};
static_assert(sizeof(MENUITEMINFOW) == 80);

HMENU CreatePopupMenu();
BOOL DestroyMenu(HMENU menu);  // with its sub-menus

// A position of -1, or past the end, appends.
BOOL InsertMenuItemW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info);
BOOL InsertMenuW(HMENU menu, UINT item, UINT flags, UINT_PTR commandOrSubMenu, LPCWSTR text);
BOOL RemoveMenu(HMENU menu, UINT item, UINT flags);  // leaves a sub-menu alive
int GetMenuItemCount(HMENU menu);                    // -1 when there is no such menu
BOOL GetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, MENUITEMINFOW* info);
BOOL SetMenuItemInfoW(HMENU menu, UINT item, BOOL byPosition, const MENUITEMINFOW* info);

inline constexpr UINT TPM_LEFTALIGN = 0x0000;
inline constexpr UINT TPM_RIGHTBUTTON = 0x0002;  // either button chooses, not just the left one
inline constexpr UINT TPM_CENTERALIGN = 0x0004;
inline constexpr UINT TPM_RIGHTALIGN = 0x0008;
inline constexpr UINT TPM_TOPALIGN = 0x0000;
inline constexpr UINT TPM_VCENTERALIGN = 0x0010;
inline constexpr UINT TPM_BOTTOMALIGN = 0x0020;
inline constexpr UINT TPM_NONOTIFY = 0x0080;
inline constexpr UINT TPM_RETURNCMD = 0x0100;

// Shows the menu at a screen point and returns when it has closed. With TPM_RETURNCMD the result is
// the chosen command, all 32 bits of it, or 0; otherwise the owner is posted a WM_COMMAND. A press
// beside the menu closes it and does nothing else. The last two arguments mean nothing.
BOOL TrackPopupMenu(HMENU menu, UINT flags, int x, int y, int reserved, HWND owner, const RECT*);

// Notes which menu a top-level window has; null for none. The window's frame has no bar for it:
// whoever wants one draws it inside.
BOOL SetMenu(HWND window, HMENU menu);
HMENU GetMenu(HWND window);
BOOL DrawMenuBar(HWND window);  // redraws the frame

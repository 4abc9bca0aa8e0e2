// The window classes of controls that the system brings along. They tell their parent what happens
// to them with WM_COMMAND: the control's number and the notification in wParam, its handle in
// lParam.
//
// "BUTTON"  a push button, check box or radio button with the window's text as its label. It never
//           changes its own check mark: whoever gets BN_CLICKED does.
// "STATIC"  an empty window to put others in.
// "EDIT"    a text field. Ctrl+A, C, V, X, Y and Z reach it as characters. WM_UNDO, WM_CUT,
//           WM_COPY, WM_PASTE and WM_CLEAR do what their names say.
// "SCROLLBAR"  tells its parent with WM_HSCROLL or WM_VSCROLL: the SB_ code and the position in
//           wParam, its handle in lParam. It moves its thumb only when the parent says so.
// "COMBOBOX"  a field that shows one item of a list and drops the list down. A change by a message
//           is told to nobody.
// "tooltips_class32"  a tip beside the mouse. It sees what it is relayed, and asks for its texts.
#pragma once

#include "platform/Types.h"

// Styles of a button: one kind, and flags.
inline constexpr DWORD BS_PUSHBUTTON = 0x0;
inline constexpr DWORD BS_DEFPUSHBUTTON = 0x1;  // looks like the one that Enter presses
inline constexpr DWORD BS_CHECKBOX = 0x2;
inline constexpr DWORD BS_RADIOBUTTON = 0x4;  // also clicked by getting the focus from the keyboard
inline constexpr DWORD BS_3STATE = 0x5;
inline constexpr DWORD BS_MULTILINE = 0x2000;  // breaks a label that is too long
inline constexpr DWORD BS_NOTIFY = 0x4000;     // also tells of the focus

inline constexpr UINT BM_GETCHECK = 0x00F0;
inline constexpr UINT BM_SETCHECK = 0x00F1;  // wParam: the state
inline constexpr UINT BM_SETSTYLE = 0x00F4;  // wParam: the styles above; lParam: redraw

inline constexpr WPARAM BST_UNCHECKED = 0;
inline constexpr WPARAM BST_CHECKED = 1;
inline constexpr WPARAM BST_INDETERMINATE = 2;

inline constexpr WORD BN_CLICKED = 0;
inline constexpr WORD BN_SETFOCUS = 6;
inline constexpr WORD BN_KILLFOCUS = 7;

// EDIT
inline constexpr DWORD ES_LEFT = 0x0;
inline constexpr DWORD ES_CENTER = 0x1;
inline constexpr DWORD ES_RIGHT = 0x2;
inline constexpr DWORD ES_MULTILINE = 0x4;
inline constexpr DWORD ES_PASSWORD = 0x20;
inline constexpr DWORD ES_AUTOVSCROLL = 0x40;
inline constexpr DWORD ES_AUTOHSCROLL = 0x80;
inline constexpr DWORD ES_NOHIDESEL = 0x100;
inline constexpr DWORD ES_READONLY = 0x800;
inline constexpr DWORD ES_WANTRETURN = 0x1000;

inline constexpr UINT EM_GETSEL = 0x00B0;  // wParam, lParam: DWORD* for start and end
inline constexpr UINT EM_SETSEL = 0x00B1;  // wParam: start, lParam: end; -1: the end of the text
inline constexpr UINT EM_GETLINECOUNT = 0x00BA;
inline constexpr UINT EM_REPLACESEL = 0x00C2;  // wParam: can be undone; lParam: LPCWSTR
inline constexpr UINT EM_LIMITTEXT = 0x00C5;   // wParam: characters; 0: no limit
inline constexpr UINT EM_CANUNDO = 0x00C6;
inline constexpr UINT EM_UNDO = 0x00C7;
inline constexpr UINT EM_SETREADONLY = 0x00CF;
inline constexpr UINT EM_SETMARGINS = 0x00D3;  // wParam: EC_ flags; lParam: left low, right high
inline constexpr WPARAM EC_LEFTMARGIN = 0x1;
inline constexpr WPARAM EC_RIGHTMARGIN = 0x2;

inline constexpr WORD EN_SETFOCUS = 0x0100;
inline constexpr WORD EN_KILLFOCUS = 0x0200;
inline constexpr WORD EN_CHANGE = 0x0300;  // also after WM_SETTEXT

// SCROLLBAR
inline constexpr DWORD SBS_HORZ = 0x0;
inline constexpr DWORD SBS_VERT = 0x1;

inline constexpr WORD SB_LINEUP = 0;  // or left
inline constexpr WORD SB_LINEDOWN = 1;
inline constexpr WORD SB_PAGEUP = 2;
inline constexpr WORD SB_PAGEDOWN = 3;
inline constexpr WORD SB_THUMBPOSITION = 4;  // the thumb has been let go
inline constexpr WORD SB_THUMBTRACK = 5;     // and while it is dragged
inline constexpr WORD SB_TOP = 6;
inline constexpr WORD SB_BOTTOM = 7;
inline constexpr WORD SB_ENDSCROLL = 8;  // the gesture is over, also when it was cancelled

inline constexpr int SB_CTL = 2;  // which bar: the control itself
inline constexpr UINT SIF_RANGE = 0x1;
inline constexpr UINT SIF_PAGE = 0x2;
inline constexpr UINT SIF_POS = 0x4;
inline constexpr UINT SIF_DISABLENOSCROLL = 0x8;
inline constexpr UINT SIF_TRACKPOS = 0x10;
inline constexpr UINT SIF_ALL = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_TRACKPOS;

struct SCROLLINFO {
  UINT cbSize;
  UINT fMask;
  int nMin;
  int nMax;
  UINT nPage;
  int nPos;
  int nTrackPos;
};
int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw);  // the new position
BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info);
int SetScrollPos(HWND window, int bar, int position, BOOL redraw);  // the former one

// COMBOBOX
inline constexpr DWORD CBS_DROPDOWN = 0x2;      // with a text that can be edited
inline constexpr DWORD CBS_DROPDOWNLIST = 0x3;  // with an item of the list, and nothing else
inline constexpr DWORD CBS_AUTOHSCROLL = 0x40;
inline constexpr DWORD CBS_OWNERDRAWFIXED = 0x10;
inline constexpr DWORD CBS_OWNERDRAWVARIABLE = 0x20;
inline constexpr DWORD CBS_HASSTRINGS = 0x200;

inline constexpr UINT CB_GETEDITSEL = 0x0140;  // start in the low word, end in the high one
inline constexpr UINT CB_SETEDITSEL = 0x0142;  // lParam: the same; an end of -1 is the text's
inline constexpr UINT CB_DELETESTRING = 0x0144;
inline constexpr UINT CB_GETCOUNT = 0x0146;
inline constexpr UINT CB_GETCURSEL = 0x0147;
inline constexpr UINT CB_INSERTSTRING = 0x014A;  // wParam: index, -1 the end; lParam: LPCWSTR
inline constexpr UINT CB_RESETCONTENT = 0x014B;
inline constexpr UINT CB_SETCURSEL = 0x014E;
inline constexpr UINT CB_SHOWDROPDOWN = 0x014F;
inline constexpr UINT CB_GETITEMDATA = 0x0150;
inline constexpr UINT CB_SETITEMDATA = 0x0151;
inline constexpr UINT CB_SETITEMHEIGHT = 0x0153;  // wParam: -1 the closed field, else the items
inline constexpr UINT CB_SETEXTENDEDUI = 0x0155;  // wParam: Down opens the list, as F4 does
inline constexpr UINT CB_GETDROPPEDSTATE = 0x0157;
inline constexpr UINT CB_SETDROPPEDWIDTH = 0x0160;
inline constexpr UINT CB_SETMINVISIBLE = 0x1701;  // wParam: how many items the open list shows
inline constexpr LRESULT CB_ERR = -1;

inline constexpr WORD CBN_SELCHANGE = 1;  // a key has moved the highlight in the open list
inline constexpr WORD CBN_SETFOCUS = 3;
inline constexpr WORD CBN_KILLFOCUS = 4;
inline constexpr WORD CBN_EDITCHANGE = 5;
inline constexpr WORD CBN_DROPDOWN = 7;
inline constexpr WORD CBN_CLOSEUP = 8;
inline constexpr WORD CBN_SELENDOK = 9;  // chosen, also by a key without the list; CB_GETCURSEL
                                         // is the new item already
inline constexpr WORD CBN_SELENDCANCEL = 10;

// WM_MEASUREITEM and WM_DRAWITEM, for items that the parent draws.
inline constexpr UINT ODT_COMBOBOX = 3;
inline constexpr UINT ODA_DRAWENTIRE = 0x1;
inline constexpr UINT ODA_SELECT = 0x2;
inline constexpr UINT ODA_FOCUS = 0x4;
inline constexpr UINT ODS_SELECTED = 0x1;
inline constexpr UINT ODS_DISABLED = 0x4;
inline constexpr UINT ODS_FOCUS = 0x10;
inline constexpr UINT ODS_COMBOBOXEDIT = 0x1000;  // the closed field

struct MEASUREITEMSTRUCT {
  UINT CtlType;
  UINT CtlID;
  UINT itemID;
  UINT itemWidth;
  UINT itemHeight;
  ULONG_PTR itemData;
};
struct DRAWITEMSTRUCT {
  UINT CtlType;
  UINT CtlID;
  UINT itemID;  // -1: none
  UINT itemAction;
  UINT itemState;
  HWND hwndItem;
  HDC hDC;
  RECT rcItem;
  ULONG_PTR itemData;
};

// WM_NOTIFY: lParam is a record that begins with this one.
struct NMHDR {
  HWND hwndFrom;
  UINT_PTR idFrom;
  UINT code;
};

// Tool tips
inline constexpr LPCWSTR TOOLTIPS_CLASSW = u"tooltips_class32";
inline constexpr DWORD TTS_ALWAYSTIP = 0x1;  // also in windows that aren't active
inline constexpr DWORD TTS_NOPREFIX = 0x2;   // "&" is a character like others

inline constexpr UINT TTM_ACTIVATE = 0x0401;
inline constexpr UINT TTM_SETDELAYTIME = 0x0403;  // wParam: TTDT_; lParam: milliseconds
inline constexpr UINT TTM_RELAYEVENT = 0x0407;    // lParam: const MSG*
inline constexpr UINT TTM_SETMAXTIPWIDTH = 0x0418;
inline constexpr UINT TTM_POP = 0x041C;  // hide it
inline constexpr UINT TTM_ADDTOOLW = 0x0432;
inline constexpr UINT TTM_NEWTOOLRECTW = 0x0434;
inline constexpr WPARAM TTDT_AUTOMATIC = 0;
inline constexpr WPARAM TTDT_RESHOW = 1;
inline constexpr WPARAM TTDT_AUTOPOP = 2;
inline constexpr WPARAM TTDT_INITIAL = 3;

inline constexpr UINT TTF_IDISHWND = 0x1;  // uId is a window, and the tool is all of it
inline constexpr UINT TTF_CENTERTIP = 0x2;
inline constexpr UINT TTF_TRANSPARENT = 0x100;  // for the mouse, which it always is
inline constexpr UINT TTF_DI_SETITEM = 0x8000;  // the answer to TTN_GETDISPINFOW holds from now on
inline constexpr LPWSTR LPSTR_TEXTCALLBACKW = nullptr;  // ask with TTN_GETDISPINFOW

inline constexpr UINT TTN_GETDISPINFOW = static_cast<UINT>(-530);
inline constexpr UINT TTN_SHOW = static_cast<UINT>(-521);
inline constexpr UINT TTN_POP = static_cast<UINT>(-522);

struct TOOLINFOW {
  UINT cbSize;
  UINT uFlags;
  HWND hwnd;  // who is asked for the text
  UINT_PTR uId;
  RECT rect;  // in its client area
  HINSTANCE hinst;
  LPWSTR lpszText;
  LPARAM lParam;
};
struct NMTTDISPINFOW {
  NMHDR hdr;
  LPWSTR lpszText;
  char16_t szText[80];
  HINSTANCE hinst;
  UINT uFlags;
  LPARAM lParam;
};

// The window classes of controls that the system brings along. They tell their parent what happens
// to them with WM_COMMAND: the control's number and the notification in wParam, its handle in
// lParam.
//
// "BUTTON"  a push button, check box or radio button with the window's text as its label. It never
//           changes its own check mark: whoever gets BN_CLICKED does.
// "STATIC"  an empty window to put others in.
#pragma once

#include "platform/Types.h"

// Styles of a button: one kind, and flags.
inline constexpr DWORD BS_PUSHBUTTON = 0x0;
inline constexpr DWORD BS_DEFPUSHBUTTON = 0x1;  // looks like the one that Enter presses
inline constexpr DWORD BS_CHECKBOX = 0x2;
inline constexpr DWORD BS_RADIOBUTTON = 0x4;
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

// The dialog that asks for a file to save. Programs find it by GetProcAddress in "comdlg32.dll".
#pragma once

#include "platform/Types.h"

inline constexpr DWORD OFN_OVERWRITEPROMPT = 0x2;  // asks before an existing file is chosen
inline constexpr DWORD OFN_HIDEREADONLY = 0x4;     // there is no such box anyway
inline constexpr DWORD OFN_PATHMUSTEXIST = 0x800;  // refuses names in folders that are not there

struct OPENFILENAMEW {
  DWORD lStructSize;
  HWND hwndOwner;
  HINSTANCE hInstance;
  LPCWSTR lpstrFilter;  // description and patterns ("*.a;*.b") in turn, the last one empty
  LPWSTR lpstrCustomFilter;
  DWORD nMaxCustFilter;
  DWORD nFilterIndex;  // counted from 1
  LPWSTR lpstrFile;    // in: the proposed name, out: the whole path
  DWORD nMaxFile;
  LPWSTR lpstrFileTitle;  // out: the name with its extension
  DWORD nMaxFileTitle;
  LPCWSTR lpstrInitialDir;
  LPCWSTR lpstrTitle;
  DWORD Flags;
  WORD nFileOffset;     // out: where the name begins in the path
  WORD nFileExtension;  // out: where its extension begins, or 0
  LPCWSTR lpstrDefExt;  // for names without one
  LPARAM lCustData;
  void* lpfnHook;
  LPCWSTR lpTemplateName;
};

// False when the user cancels or the answer does not fit. Custom filters, hooks and templates are
// not offered: a dialog that asks for them is refused.
BOOL GetSaveFileNameW(OPENFILENAMEW* dialog);

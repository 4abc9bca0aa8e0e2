/*
 * Answers GetSaveFileNameW, tied to comdlg32.dll by a static table: it turns down requests with
 * hooks, templates or custom filters, runs a SaveDialog, and copies the path and the bare name
 * into the caller's buffers.
 */
#include "platform/FileDialog.h"

#include <algorithm>

#include "platform/Modules.h"
#include "platform/Windows.h"
#include "platform/controls/SaveDialog.h"

namespace {

// Whether the text and its end mark fit.
bool Give(const std::u16string& text, LPWSTR buffer, DWORD size) {
  if (text.size() >= size) return false;
  *std::ranges::copy(text, buffer).out = 0;
  return true;
}

const Platform::SystemFunction kFunctions[] = {
    {"GetSaveFileNameW", reinterpret_cast<FARPROC>(&GetSaveFileNameW)}};
const Platform::SystemLibrary library(u"comdlg32.dll", kFunctions);

}  // namespace

BOOL GetSaveFileNameW(OPENFILENAMEW* dialog) {
  if (!dialog || dialog->lStructSize != sizeof *dialog || !dialog->lpstrFile ||
      dialog->lpstrCustomFilter || dialog->lpfnHook || dialog->lpTemplateName ||
      (dialog->hwndOwner && !IsWindow(dialog->hwndOwner))) {
    return FALSE;
  }
  const std::u16string path = Platform::SaveDialog(*dialog).Run();
  // Without a backslash npos + 1 wraps to 0, and the whole path is the name.
  const std::size_t nameStart = path.rfind(u'\\') + 1;
  const std::u16string name = path.substr(nameStart);
  if (path.empty() || !Give(path, dialog->lpstrFile, dialog->nMaxFile) ||
      (dialog->lpstrFileTitle && !Give(name, dialog->lpstrFileTitle, dialog->nMaxFileTitle))) {
    return FALSE;
  }
  const std::size_t dot = name.rfind(u'.');
  dialog->nFileOffset = static_cast<WORD>(nameStart);
  // Counted from the start of the path: in C:\a\b.txt the name is at 5 and the extension at 5 + 1
  // + 1 = 7.
  dialog->nFileExtension = static_cast<WORD>(dot == name.npos ? 0 : nameStart + dot + 1);
  return TRUE;
}

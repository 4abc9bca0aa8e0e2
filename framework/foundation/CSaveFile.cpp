/*
 * Runs the system's save dialog and turns its answer into a folder and a name. Ask fills buffers
 * with the proposed name, the filter text from BuildFilter and a default extension, all of which
 * stay alive through the call. The dialog function is looked up at run time, so a system without
 * it gives the same false as a cancelled dialog. Folder and name are written only after the dialog
 * has succeeded.
 */
#include "framework/foundation/CSaveFile.h"

#include <algorithm>
#include <string_view>

#include "framework/foundation/CActivationContext.h"
#include "framework/foundation/CMessenger.h"
#include "framework/foundation/Path.h"
#include "platform/FileDialog.h"
#include "platform/Modules.h"
#include "platform/Text.h"

namespace Vantor {
namespace {

constexpr std::size_t kPathSize = 4096;
constexpr std::size_t kTitleSize = 1024;

// Takes the bytes from the highest down: 0x33647320 gives "3ds", because the blank in the last
// byte ends the loop.
std::u16string GetExtensionText(std::uint32_t code) {
  std::u16string text;
  for (int shift = 24; shift >= 0; shift -= 8) {
    const auto unit = static_cast<std::uint8_t>(code >> shift);
    if (unit <= ' ') break;
    text += unit;
  }
  return text;
}

// Null when the system has no file dialogs.
decltype(&GetSaveFileNameW) FindSaveDialog() {
  // Looked up on the first call only. The library is not freed, so the pointer stays valid.
  static const FARPROC function = [] {
    const HMODULE library = LoadLibraryW(u"comdlg32.dll");
    return library ? GetProcAddress(library, "GetSaveFileNameW") : nullptr;
  }();
  return reinterpret_cast<decltype(&GetSaveFileNameW)>(function);
}

}  // namespace

std::shared_ptr<const FileKind> FileKind::Create(const CString& description,
                                                 std::uint32_t extension, std::uint32_t type,
                                                 std::uint32_t creator) {
  auto kind = std::make_shared<FileKind>();
  kind->description = description;
  if (extension) kind->extensions.push_back(extension);
  if (type) kind->types.push_back(type);
  if (creator) kind->creators.push_back(creator);
  return kind;
}

std::u16string CNavigator::BuildFilter() const {
  std::u16string filter;
  for (const auto& kind : kinds_) {
    // A copy, because Localize changes the string and the kinds are shared and const.
    CString description = kind->description;
    // An empty description would put two NULs in a row and so end the list before the kinds that
    // follow.
    if (kind->extensions.empty() || description.Localize().IsEmpty()) continue;
    filter += description.ToWide() + u'\0';
    for (const std::uint32_t extension : kind->extensions) {
      filter += u"*." + GetExtensionText(extension) + u';';
    }
    // The last semicolon becomes the NUL that closes the pair: "*.3ds;" turns into "*.3ds" and a
    // NUL.
    filter.back() = u'\0';
  }
  return filter.empty() ? std::u16string(2, u'\0') : filter + u'\0';
}

std::string CNavigator::BuildFilterA() const {
  std::string filter;
  CString(BuildFilter()).GetMultiByte(filter, CP_ACP);
  return filter;
}

bool CSaveFile::Ask(CDirectory& folder, CString& name) const {
  std::u16string path = name.ToWide();
  path.resize(std::min(path.size(), kPathSize - 1));  // leaves room for the end mark
  // The padding terminates the proposal and gives the dialog the full nMaxFile units to write its
  // path into.
  path.resize(kPathSize);
  std::u16string fileName(kTitleSize, u'\0');
  const std::u16string filter = BuildFilter();
  const std::u16string title = title_.ToWide();
  std::u16string extension;
  if (!kinds_.empty() && !kinds_.front()->extensions.empty()) {
    extension = GetExtensionText(kinds_.front()->extensions.front());
  }

  OPENFILENAMEW dialog{};
  dialog.lStructSize = sizeof dialog;
  dialog.hwndOwner = owner_ ? owner_->GetNativeWindow() : nullptr;
  dialog.lpstrFilter = filter.data();
  dialog.lpstrFile = path.data();
  dialog.nMaxFile = kPathSize;
  dialog.lpstrFileTitle = fileName.data();
  dialog.nMaxFileTitle = kTitleSize;
  dialog.lpstrInitialDir = folder_.empty() ? nullptr : folder_.c_str();
  dialog.lpstrTitle = title.empty() ? nullptr : title.c_str();
  dialog.Flags = OFN_HIDEREADONLY | OFN_OVERWRITEPROMPT | OFN_PATHMUSTEXIST;
  dialog.lpstrDefExt = extension.empty() ? nullptr : extension.c_str();

  const auto ask = FindSaveDialog();
  const CActivationContext context;
  if (!ask || !ask(&dialog) || !dialog.nFileOffset) return false;
  // nFileOffset is the index of the file name in the path: for "C:\a\b.3ds" it is 5, which leaves
  // "C:\a\".
  path.resize(dialog.nFileOffset);
  ConvertSlashes(path);
  AddTrailingBackslash(path);
  folder.SetPath(path);
  // c_str ends the name at its first NUL and so drops the buffer's padding.
  name = fileName.c_str();
  return true;
}

}  // namespace Vantor

#include "framework/foundation/CDirectory.h"

#include "framework/foundation/CException.h"
#include "framework/foundation/CFile.h"
#include "framework/foundation/CMessenger.h"
#include "framework/foundation/CProcessAccess.h"
#include "framework/foundation/CVolume.h"
#include "framework/foundation/Path.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

std::u16string GetShellFolder(int folder) {
  CMessenger* messenger = CProcessAccess::GetCurrentMessenger();
  const HWND owner = messenger ? messenger->GetNativeWindow() : nullptr;
  char16_t path[MAX_PATH + 1] = {};
  CSystemError::Check(SHGetSpecialFolderPathW(owner, path, folder, TRUE),
                      CSystemError::kPathNotFound);
  return path;
}

std::u16string GetFolder(EFolderKind kind) {
  char16_t path[MAX_PATH + 1] = {};
  constexpr DWORD kSize = MAX_PATH + 1;
  DWORD length = 0;
  switch (kind) {
    case EFolderKind::kApplicationData:
      return GetShellFolder(CSIDL_APPDATA);
    case EFolderKind::kProgramFiles:
      return GetShellFolder(CSIDL_PROGRAM_FILES);
    case EFolderKind::kCommonProgramFiles:
      return GetShellFolder(CSIDL_PROGRAM_FILES_COMMON);
    case EFolderKind::kLocalApplicationData:
      return GetShellFolder(CSIDL_LOCAL_APPDATA);
    case EFolderKind::kCommonApplicationData:
      return GetShellFolder(CSIDL_COMMON_APPDATA);
    case EFolderKind::kSystem:
      length = GetSystemDirectoryW(path, kSize);
      break;
    case EFolderKind::kTemporary:
      length = GetTempPathW(kSize, path);
      break;
    case EFolderKind::kWindows:
      length = GetWindowsDirectoryW(path, kSize);
      break;
    case EFolderKind::kCurrent:
      length = GetCurrentDirectoryW(kSize, path);
      break;
  }
  CSystemError::ThrowIfFalse(length != 0);
  CSystemError::Check(length < kSize, ERROR_FILENAME_EXCED_RANGE);
  return path;
}

}  // namespace

CDirectory::CDirectory(EFolderKind kind) {
  std::u16string path = GetFolder(kind);
  ConvertSlashes(path);
  AddTrailingBackslash(path);
  SetPath(path);
}

CDirectory::CDirectory(const CVolEntry& entry, std::uint32_t levels) {
  std::u16string path;
  GetAncestorPath(entry.GetWidePath(), levels, path);
  AddTrailingBackslash(path);
  SetPath(path);
}

CDirectory::CDirectory(const CVolume& volume) { SetPath(volume.GetRootPath()); }

CDirectory::CDirectory(const CDirectory& parent, const CString& name, bool create) {
  std::u16string path = JoinPath(parent.GetWidePath(), name);
  AddTrailingBackslash(path);
  SetPath(path);
  if (Exists()) return;
  // Asked without the backslash: with it a file of that name would not be found.
  RemoveTrailingBackslash(path);
  if (!create || GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES) {
    throw CSystemError(CSystemError::kNotADirectory);
  }
  CSystemError::ThrowIfFalse(CreateDirectoryW(path.c_str(), nullptr));
}

CDirectory CDirectory::ForTemporaryFiles(const CVolume& volume) {
  const CDirectory folder(EFolderKind::kTemporary);
  const bool isThere = SplitPath(folder.GetWidePath()).volume == volume.GetRootPath();
  return isThere ? folder : CDirectory(volume);
}

bool CDirectory::IsRoot() const {
  const std::u16string& path = GetWidePath();
  return !path.empty() && SplitPath(path).volume.size() == path.size();
}

}  // namespace Vantor

#include "framework/foundation/CVolEntry.h"

#include <limits>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CVolume.h"
#include "framework/foundation/Path.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

std::uint64_t ToNumber(FILETIME time) {
  return std::uint64_t{time.dwHighDateTime} << 32 | time.dwLowDateTime;
}

}  // namespace

bool CVolEntry::Exists() const {
  return GetFileAttributesW(path_.c_str()) != INVALID_FILE_ATTRIBUTES;
}

bool CVolEntry::IsFile() const {
  const DWORD attributes = GetFileAttributesW(path_.c_str());
  return attributes != INVALID_FILE_ATTRIBUTES && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

bool CVolEntry::IsDirectory() const {
  const DWORD attributes = GetFileAttributesW(path_.c_str());
  return attributes != INVALID_FILE_ATTRIBUTES && attributes & FILE_ATTRIBUTE_DIRECTORY;
}

std::u16string CVolEntry::GetWideName() const {
  std::u16string path = path_;
  const PathParts parts = SplitPath(path);
  if (parts.name.empty() && parts.directory.empty()) {
    return parts.volume.empty() ? std::u16string() : CVolume(*this).GetLabel().ToWide();
  }
  if (parts.name.empty()) RemoveTrailingBackslash(path);
  return std::u16string(SplitPath(path).GetFullName());
}

CString CVolEntry::GetName() const { return CString(GetWideName()); }

CString CVolEntry::GetBaseName() const {
  const std::u16string name = GetWideName();
  return CString(SplitPath(name).name);
}

CString CVolEntry::GetExtension() const {
  const std::u16string name = GetWideName();
  const std::u16string_view extension = SplitPath(name).extension;
  return CString(extension.substr(extension.empty() ? 0 : 1));
}

std::uint32_t CVolEntry::GetTypeCode() const {
  const std::u16string extension = GetExtension().ToWide();
  if (extension.size() > 4) return 0;
  std::uint32_t code = 0;
  for (std::size_t i = 0; i < 4; ++i) {
    const char16_t unit = i < extension.size() ? extension[i] : u'\0';
    code = code << 8 | (unit >= 32 && unit <= 126 ? unit : 0);
  }
  return code;
}

std::uint32_t CVolEntry::GetDepth() const {
  std::u16string root;
  return GetAncestorPath(path_, std::numeric_limits<std::uint32_t>::max(), root);
}

CDirectory CVolEntry::GetParent() const { return CDirectory(*this, 1); }

void CVolEntry::GetParentInto(CVolEntry& parent) const {
  parent.SetPath(GetParent().GetWidePath());
}

CVolEntry::Times CVolEntry::GetTimes() const {
  WIN32_FILE_ATTRIBUTE_DATA data;
  if (!GetFileAttributesExW(path_.c_str(), GetFileExInfoStandard, &data)) return {};
  return {ToNumber(data.ftCreationTime), ToNumber(data.ftLastWriteTime),
          ToNumber(data.ftLastAccessTime)};
}

void CVolEntry::Delete() {
  CSystemError::ThrowIfFalse(IsDirectory() ? RemoveDirectoryW(path_.c_str())
                                           : DeleteFileW(path_.c_str()));
}

}  // namespace Vantor

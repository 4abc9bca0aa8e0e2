// The process's own file, and the user's preferences.
#include <memory>
#include <vector>

#include "framework/foundation/CContainer.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Module.h"
#include "framework/window/CProcess.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

std::u16string ToLocalizedWide(CString text) { return text.Localize().ToWide(); }

struct KeyCloser {
  void operator()(HKEY key) const { RegCloseKey(key); }
};
using RegistryKey = std::unique_ptr<RegistryKeyRecord, KeyCloser>;

bool ReadRegistry(const std::u16string& path, const std::u16string& name,
                  CMemoryContainer& container) {
  HKEY opened = nullptr;
  if (RegOpenKeyExW(HKEY_CURRENT_USER, path.c_str(), 0, KEY_ALL_ACCESS, &opened)) return false;
  const RegistryKey key(opened);
  DWORD size = 0;
  if (RegQueryValueExW(opened, name.c_str(), nullptr, nullptr, nullptr, &size)) return false;
  std::vector<BYTE> bytes(size);
  if (size == 0 || RegQueryValueExW(opened, name.c_str(), nullptr, nullptr, bytes.data(), &size)) {
    return false;
  }
  container.Write(bytes.data(), size);
  return true;
}

bool WriteRegistry(const std::u16string& path, const std::u16string& name,
                   const CMemoryContainer& container) {
  HKEY opened = nullptr;
  if (RegCreateKeyExW(HKEY_CURRENT_USER, path.c_str(), 0, nullptr, REG_OPTION_NON_VOLATILE,
                      KEY_ALL_ACCESS, nullptr, &opened, nullptr)) {
    return false;
  }
  const RegistryKey key(opened);
  if (container.GetLength() == 0) return false;
  return RegSetValueExW(opened, name.c_str(), 0, REG_BINARY, container.GetBlock().GetData(),
                        static_cast<DWORD>(container.GetLength())) == ERROR_SUCCESS;
}

bool ReadFile(const CFile& file, CMemoryContainer& container) {
  CFileContainer source(file, EFileAccess::kRead);
  source.ReadContainer(container, source.GetLength());
  return container.GetLength() > 0;
}

// What was there comes back when the new bytes have no room on the disk. They are written over the
// old ones, whose room nobody can take meanwhile.
void WriteFile(const CFile& file, const CMemoryContainer& container) {
  CFilePort port(file, EFileAccess::kReadWrite);
  const auto replace = [&port](const std::uint8_t* bytes, std::uint64_t size) {
    port.WriteAt(bytes, size, 0);
    port.SetSize(size);
  };
  std::vector<std::uint8_t> old(port.GetSize());
  port.ReadAt(old.data(), old.size(), 0);
  try {
    replace(container.GetBlock().GetData(), container.GetLength());
  } catch (...) {
    replace(old.data(), old.size());
    throw;
  }
  port.Close();
}

}  // namespace

CFile CProcess::GetModuleFile() const {
  constexpr DWORD kLongestPath = 32768;
  std::u16string path(kLongestPath, u'\0');
  path.resize(GetModuleFileNameW(GetResourceModule(), path.data(), kLongestPath));
  if (path.empty()) throw CSystemError(GetLastError());
  CFile file;
  file.SetPath(path);
  return file;
}

CDirectory CProcess::GetModuleFolder() const { return CDirectory(GetModuleFile()); }

CDirectory CProcess::GetPreferencesFolder() const {
  return CDirectory(EFolderKind::kApplicationData);
}

bool CProcess::ReadPreferences(const CString& key, const CString& valueName,
                               const CString& fileName, CMemoryContainer& container,
                               bool useRegistry) const {
  container.SetLength(0);
  bool done = false;
  try {
    done = useRegistry ? ReadRegistry(ToLocalizedWide(key), ToLocalizedWide(valueName), container)
                       : ReadFile(CFile(GetPreferencesFolder(), fileName, false), container);
  } catch (...) {  // no preferences, then
  }
  if (!done) container.SetLength(0);
  container.SetPosition(0);
  return done;
}

bool CProcess::WritePreferences(const CString& key, const CString& valueName,
                                const CString& fileName, const CMemoryContainer& container,
                                bool useRegistry) const {
  try {
    if (useRegistry) {
      return WriteRegistry(ToLocalizedWide(key), ToLocalizedWide(valueName), container);
    }
    WriteFile(CFile(GetPreferencesFolder(), fileName, true), container);
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace Vantor

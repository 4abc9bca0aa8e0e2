#include "framework/foundation/Module.h"

#include "framework/foundation/ScopeExit.h"
#include "platform/Drawing.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

const OSVERSIONINFOEXW& GetVersion() {
  static const OSVERSIONINFOEXW version = [] {
    OSVERSIONINFOEXW record{};
    record.dwOSVersionInfoSize = sizeof(OSVERSIONINFOEXW);
    if (!GetVersionExW(&record)) {
      record.dwOSVersionInfoSize = sizeof(OSVERSIONINFOW);
      GetVersionExW(&record);
    }
    return record;
  }();
  return version;
}

bool CopyResource(HMODULE module, CBlock& out, HRSRC resource, bool free) {
  out.Free();
  if (!resource) return false;
  const DWORD size = SizeofResource(module, resource);
  if (!size) return true;
  const HGLOBAL data = LoadResource(module, resource);
  if (!data) return false;
  const ScopeExit release([=] {
    if (free) FreeResource(data);
  });
  const void* bytes = LockResource(data);
  if (bytes) out.AssignBytes(bytes, 0, size);
  return bytes;
}

struct IndexedLoad {
  CBlock& out;
  std::uint32_t remaining;  // names before the wanted one
  bool free;
  bool found = false;
};

BOOL LoadAtIndex(HMODULE module, LPCSTR type, LPSTR name, LONG_PTR parameter) {
  auto& load = *reinterpret_cast<IndexedLoad*>(parameter);
  if (load.remaining--) return TRUE;
  try {
    load.found = CopyResource(module, load.out, FindResourceA(module, name, type), load.free);
  } catch (...) {  // counts as not there
  }
  return FALSE;
}

BOOL CountOne(HMODULE, LPCSTR, LPSTR, LONG_PTR parameter) {
  ++*reinterpret_cast<std::uint32_t*>(parameter);
  return TRUE;
}

}  // namespace

HMODULE GetResourceModule() {
  static const HMODULE module = Platform::ModuleOf(reinterpret_cast<void*>(&GetVersion));
  return module;
}

HMODULE GetApplicationModule() {
  static const HMODULE module = GetModuleHandleW(nullptr);
  return module;
}

HANDLE GetFrameworkHeap() {
  static const HANDLE heap = GetProcessHeap();
  return heap;
}

bool IsWindowsNT() { return GetVersion().dwPlatformId == VER_PLATFORM_WIN32_NT; }

bool IsWindowsXPOrLater() {
  const OSVERSIONINFOEXW& version = GetVersion();
  return IsWindowsNT() && (version.dwMajorVersion > 5 ||
                           (version.dwMajorVersion == 5 && version.dwMinorVersion > 0));
}

std::uint8_t GetDefaultCharSet() {
  static const std::uint8_t charSet = [] {
    constexpr std::uint8_t kDefaultCharSet = 1;
    const HGDIOBJ font = GetStockObject(DEFAULT_GUI_FONT);
    LOGFONTW description{};
    const bool known = font && GetObjectW(font, sizeof description, &description);
    return known ? static_cast<std::uint8_t>(description.lfCharSet) : kDefaultCharSet;
  }();
  return charSet;
}

std::uint32_t CountResources(HMODULE module, const char* type) {
  std::uint32_t count = 0;
  EnumResourceNamesA(module, type, CountOne, reinterpret_cast<LONG_PTR>(&count));
  return count;
}

bool LoadResourceById(HMODULE module, CBlock& out, const char* type, std::uint16_t id, bool free) {
  return LoadResourceByName(module, out, type, MAKEINTRESOURCEA(id), free);
}

bool LoadResourceByName(HMODULE module, CBlock& out, const char* type, const char* name,
                        bool free) {
  return CopyResource(module, out, FindResourceA(module, name, type), free);
}

bool LoadResourceByIndex(HMODULE module, CBlock& out, const char* type, std::uint32_t index,
                         bool free) {
  IndexedLoad load{out, index, free};
  EnumResourceNamesA(module, type, LoadAtIndex, reinterpret_cast<LONG_PTR>(&load));
  if (!load.found) out.Free();
  return load.found;
}

}  // namespace Vantor

// Loaded programs and libraries, with the resources that each has registered.
#include "platform/Modules.h"

#include <dlfcn.h>
#include <link.h>
#include <sys/auxv.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "platform/system/Disk.h"
#include "platform/system/Failure.h"
#include "platform/system/Unicode.h"

using Platform::Fail;

// ---- Records ------------------------------------------------------------------------------------

namespace {

// A type or name: a number, or a text in upper case. Texts come before numbers.
struct ResourceKey {
  // Empty if the key is a number.
  std::u16string text;
  WORD number = 0;

  bool operator<(const ResourceKey& other) const {
    // The first member is false for a text and true for a number, which puts texts first.
    // EnumResourceNamesA reports names in this order.
    return std::tuple(text.empty(), std::u16string_view(text), number) <
           std::tuple(other.text.empty(), std::u16string_view(other.text), other.number);
  }
  bool operator==(const ResourceKey&) const = default;
};

}  // namespace

// One embedded resource; an HRSRC is the address of such a record. The bytes from begin up to, but
// not including, end are not copied, so they last only as long as their module stays loaded.
struct ResourceRecord {
  ResourceKey type;
  ResourceKey name;
  const unsigned char* begin = nullptr;
  const unsigned char* end = nullptr;
  const Platform::EmbeddedResource* source = nullptr;  // the first one of its table

  // The data plays no part, so a module holds one resource for each pair of type and name.
  bool operator<(const ResourceRecord& other) const {
    return std::tie(type, name) < std::tie(other.type, other.name);
  }
};

// An HMODULE is the address of such a record, so a record must not move while it is in use, and
// the map of modules ensures that. There are two kinds: a loaded file has a path, while a library
// of the system has a systemName and functions.
struct ModuleRecord {
  std::string loadedAs;                // the loader's name of the file
  std::string path;                    // the file's whole Linux path
  std::set<ResourceRecord> resources;  // does not move its elements
  void* library = nullptr;             // what dlopen answered, while LoadLibraryW holds it
  int loads = 0;
  std::u16string systemName;  // of a library of the system, which has no file
  std::span<const Platform::SystemFunction> functions;
};

namespace {

// By the address that a module is loaded at, or that of its functions for one of the system's. Made
// on first use, which may come before this file's own static objects are there, and never deleted,
// since libraries leave after them.
std::map<const void*, ModuleRecord>& Modules() {
  static auto* modules = new std::map<const void*, ModuleRecord>;
  return *modules;
}

// Finds the record for a load address or makes it. The loader may reuse an address after a library
// has left, so a different name renews the path.
HMODULE ModuleAt(const void* base, const char* path) {
  ModuleRecord& record = Modules()[base];
  if (record.loadedAs != path) {  // new, or where another library was before
    record.loadedAs = path;
    std::error_code error;
    const auto whole = std::filesystem::canonical(path, error);
    // If the path cannot be resolved, the loader's name has to do.
    record.path = error ? path : whole.string();
  }
  return &record;
}

const void* ProgramBase() {
  static const void* base = [] {
    Dl_info info{};
    // AT_PHDR is the address of the program's own headers, which lie inside its image, so dladdr
    // finds the base of the program and not of a library.
    dladdr(reinterpret_cast<const void*>(getauxval(AT_PHDR)), &info);
    return info.dli_fbase;
  }();
  return base;
}

// The link in /proc leads to the file itself, however the program was started.
HMODULE ProgramModule() { return ModuleAt(ProgramBase(), "/proc/self/exe"); }

ModuleRecord* FindModule(HMODULE module) {
  if (!module) return ProgramModule();
  // Compares addresses only and never looks into the handle, so one whose record is gone is
  // refused without touching its memory.
  const bool isKnown = std::ranges::any_of(
      Modules(), [module](const auto& entry) { return &entry.second == module; });
  return isKnown ? module : Fail<ModuleRecord*>(ERROR_MOD_NOT_FOUND);
}

ModuleRecord* FindSystemLibrary(std::u16string_view name) {
  for (auto& [base, record] : Modules()) {
    // The name must match as a whole, apart from case; a folder in front of it or a missing
    // extension makes it another name.
    if (!record.systemName.empty() && Platform::SameName(record.systemName, name)) return &record;
  }
  return nullptr;
}

}  // namespace

// ---- Modules ------------------------------------------------------------------------------------

HMODULE Platform::ModuleOf(const void* address) {
  Dl_info info;
  if (!dladdr(address, &info)) return Fail<HMODULE>(ERROR_MOD_NOT_FOUND);
  // The program always goes by its /proc name. With the loader's name for it, the record would
  // change its path back and forth.
  return info.dli_fbase == ProgramBase() ? ProgramModule()
                                         : ModuleAt(info.dli_fbase, info.dli_fname);
}

// The address of the function table is the key, so each library needs a table of its own. Only a
// view of it is kept, so it must live as long as the library can be asked for.
Platform::SystemLibrary::SystemLibrary(LPCWSTR name, std::span<const SystemFunction> functions) {
  ModuleRecord& record = Modules()[functions.data()];
  record.systemName = name;
  record.functions = functions;
}

// Null means the program. Libraries of the system come before loaded files, which are compared by
// the last part of their path, without regard to case. Only modules with a record are found.
HMODULE GetModuleHandleW(LPCWSTR name) {
  if (!name) return ProgramModule();
  if (ModuleRecord* system = FindSystemLibrary(name)) return system;
  for (auto& [base, record] : Modules()) {
    if (record.path.empty()) continue;
    const std::u16string path = Platform::FromLinuxPath(record.path);
    if (Platform::SameName(std::u16string_view(path).substr(path.rfind(u'\\') + 1), name))
      return &record;
  }
  return Fail<HMODULE>(ERROR_MOD_NOT_FOUND);
}

namespace {

std::u16string PathOf(const ModuleRecord& module) {
  // A library of the system has no file, so a path is made up for it.
  return module.systemName.empty() ? Platform::FromLinuxPath(module.path)
                                   : u"C:\\Windows\\System32\\" + module.systemName;
}

template <typename Text>
DWORD GivePath(const Text& text, typename Text::value_type* path, DWORD size) {
  // The size includes the closing null. A text of 10 units gives 10 with a size of 11. With a size
  // of 5, 4 units and a null are written and 5 comes back with an error, so an answer equal to the
  // size means that the path was cut.
  if (!path || !size) return Fail<DWORD>(ERROR_INSUFFICIENT_BUFFER);
  const std::size_t count = std::min<std::size_t>(text.size(), size - 1);
  *std::copy_n(text.data(), count, path) = 0;
  if (count == text.size()) return static_cast<DWORD>(count);
  return Fail(ERROR_INSUFFICIENT_BUFFER, size);
}

}  // namespace

DWORD GetModuleFileNameW(HMODULE module, LPWSTR path, DWORD size) {
  const ModuleRecord* record = FindModule(module);
  return record ? GivePath(PathOf(*record), path, size) : 0;
}

DWORD GetModuleFileNameA(HMODULE module, LPSTR path, DWORD size) {
  const ModuleRecord* record = FindModule(module);
  if (!record) return 0;
  const std::u16string wide = PathOf(*record);
  std::string text(wide.size(), 0);
  const int length = static_cast<int>(wide.size());
  WideCharToMultiByte(CP_ACP, 0, wide.data(), length, text.data(), length, nullptr, nullptr);
  return GivePath(text, path, size);
}

HMODULE LoadLibraryW(LPCWSTR path) {
  if (!path) return Fail<HMODULE>(ERROR_INVALID_PARAMETER);
  // These need no loading and are not counted.
  if (ModuleRecord* system = FindSystemLibrary(path)) return system;
  // Without a folder it would be a library of the system, and never one that happens to lie about.
  if (std::u16string_view(path).find_first_of(u"\\/") == std::u16string_view::npos) {
    return Fail<HMODULE>(ERROR_MOD_NOT_FOUND);
  }
  if (GetFileAttributesW(path) == INVALID_FILE_ATTRIBUTES) {
    return Fail<HMODULE>(ERROR_MOD_NOT_FOUND);
  }
  // RTLD_NOW makes a library with missing symbols fail here and not at some later call. RTLD_LOCAL
  // keeps its symbols from serving libraries loaded afterwards.
  void* library = dlopen(Platform::ToLinuxPath(path).c_str(), RTLD_NOW | RTLD_LOCAL);
  if (!library) return Fail<HMODULE>(ERROR_BAD_EXE_FORMAT);
  const link_map* link = nullptr;
  dlinfo(library, RTLD_DI_LINKMAP, &link);
  // The dynamic section lies inside the library, so its address leads to the record. If resources
  // were registered while dlopen ran, the record is already there and is used again.
  ModuleRecord* record = Platform::ModuleOf(link->l_ld);
  record->library = library;
  // Loading the same file again gives the same record. Each load is matched by one dlclose in
  // FreeLibrary.
  ++record->loads;
  return record;
}

BOOL FreeLibrary(HMODULE module) {
  // Null is refused here, although FindModule would take it for the program.
  ModuleRecord* record = module ? FindModule(module) : nullptr;
  if (!record) return Fail(ERROR_INVALID_HANDLE);
  if (!record->systemName.empty()) return TRUE;
  // The program and libraries that came in without LoadLibraryW have no loads to give back.
  if (!record->loads) return Fail(ERROR_INVALID_HANDLE);
  // Copied out, because the record may be gone once dlclose returns.
  void* library = record->library;
  if (--record->loads == 0) {
    // Its resources take the record away as they go; without any, this does.
    const bool hasResources = !record->resources.empty();
    // Must happen before dlclose: RemoveResources may erase the record during that call, and
    // afterwards it must not be touched if it had resources.
    record->library = nullptr;
    dlclose(library);
    if (!hasResources) {
      std::erase_if(Modules(), [record](const auto& entry) { return &entry.second == record; });
    }
    return TRUE;
  }
  // Other loads remain, so this only lowers the loader's own count.
  dlclose(library);
  return TRUE;
}

FARPROC GetProcAddress(HMODULE module, LPCSTR name) {
  ModuleRecord* record = FindModule(module);
  if (!record) return nullptr;
  // For a loaded file the table is empty and the search goes on with dlsym. The name is read as
  // text, so it must not be a number in place of a pointer.
  const auto system = std::ranges::find(record->functions, std::string_view(name),
                                        [](const auto& function) { return function.name; });
  if (system != record->functions.end()) return system->address;
  // Only a library held by LoadLibraryW can be searched; the program itself always answers that
  // the function was not found.
  void* address = record->library ? dlsym(record->library, name) : nullptr;
  return address ? reinterpret_cast<FARPROC>(address) : Fail<FARPROC>(ERROR_PROC_NOT_FOUND);
}

// ---- Resources ----------------------------------------------------------------------------------

namespace {

ResourceKey KeyOf(LPCWSTR text) {
  // A pointer value below 0x10000 is the number itself.
  if (IS_INTRESOURCE(text)) {
    return {.text = {}, .number = static_cast<WORD>(reinterpret_cast<ULONG_PTR>(text))};
  }
  ResourceKey key{.text = text};
  // Keys are stored and looked up in upper case, so the case of a name does not matter.
  std::ranges::transform(key.text, key.text.begin(), Platform::ToUpper);
  return key;
}

// Eight-bit names are UTF-8, as the files that they come from.
ResourceKey KeyOf(LPCSTR text) {
  // A number has no encoding, so it passes through unchanged.
  if (IS_INTRESOURCE(text)) return KeyOf(reinterpret_cast<LPCWSTR>(text));
  return KeyOf(Platform::ToUtf16(text).c_str());
}

// A folder or file name made of digits is a number.
ResourceKey KeyOfFile(std::string_view name) {
  // Five digits at most keep stoi within range. "101" and "00101" both give 101 and "65535" is
  // still a number, but "65536" does not fit a WORD and stays a text.
  const bool isNumber = name.size() <= 5 && std::ranges::all_of(name, [](char digit) {
                          return digit >= '0' && digit <= '9';
                        });
  const int number = isNumber ? std::stoi(std::string(name)) : -1;
  if (number >= 0 && number <= 0xFFFF) {
    return {.text = {}, .number = static_cast<WORD>(number)};
  }
  return KeyOf(Platform::ToUtf16(name).c_str());
}

// The answer points into the module's set and holds until the table that it came from is removed.
// The error tells whether the module has no resources at all, none of this type, or none of this
// name.
const ResourceRecord* Find(HMODULE module, const ResourceKey& type, ResourceKey name) {
  const ModuleRecord* record = FindModule(module);
  if (!record) return nullptr;
  if (record->resources.empty()) return Fail<HRSRC>(ERROR_RESOURCE_DATA_NOT_FOUND);
  const auto found = record->resources.find({.type = type, .name = std::move(name)});
  if (found != record->resources.end()) return &*found;
  const bool hasType = std::ranges::any_of(
      record->resources, [&](const ResourceRecord& other) { return other.type == type; });
  return Fail<HRSRC>(hasType ? ERROR_RESOURCE_NAME_NOT_FOUND : ERROR_RESOURCE_TYPE_NOT_FOUND);
}

// A copy: the callback may load and free modules.
std::vector<ResourceKey> NamesOf(HMODULE module, const ResourceKey& type) {
  std::vector<ResourceKey> names;
  if (const ModuleRecord* record = FindModule(module)) {
    for (const ResourceRecord& resource : record->resources) {
      if (resource.type == type) names.push_back(resource.name);
    }
    // An unknown module has already set its own error in FindModule.
    if (names.empty()) SetLastError(ERROR_RESOURCE_TYPE_NOT_FOUND);
  }
  return names;
}

}  // namespace

void Platform::AddResources(const EmbeddedResource* resources, std::size_t count) {
  // The table lies in the module that it belongs to, so its address is enough to find the owner.
  ModuleRecord* module = ModuleOf(resources);
  for (const EmbeddedResource& resource : std::span(resources, count)) {
    // If the type and name are already there, the earlier resource stays and this one is dropped.
    module->resources.insert({.type = KeyOfFile(resource.type),
                              .name = KeyOfFile(resource.name),
                              .begin = resource.begin,
                              .end = resource.end,
                              .source = resources});
  }
}

void Platform::RemoveResources(const EmbeddedResource* resources) {
  // The library must still be mapped, or its address could not be traced to a module.
  ModuleRecord* module = ModuleOf(resources);
  std::erase_if(module->resources,
                [resources](const auto& resource) { return resource.source == resources; });
  // With its last resource a library's record goes too, and its handle is no longer known.
  // FreeLibrary counts on this. The program keeps its record.
  if (module->resources.empty() && module != ProgramModule()) {
    std::erase_if(Modules(), [module](const auto& entry) { return &entry.second == module; });
  }
}

HRSRC FindResourceW(HMODULE module, LPCWSTR name, LPCWSTR type) {
  // Callers give the name first, but Find wants the type first.
  return Find(module, KeyOf(type), KeyOf(name));
}

HRSRC FindResourceA(HMODULE module, LPCSTR name, LPCSTR type) {
  return Find(module, KeyOf(type), KeyOf(name));
}

DWORD SizeofResource(HMODULE, HRSRC resource) {
  // The record leads to its data by itself, so the module is not needed.
  return resource ? static_cast<DWORD>(resource->end - resource->begin)
                  : Fail<DWORD>(ERROR_RESOURCE_NAME_NOT_FOUND);
}

HGLOBAL LoadResource(HMODULE, HRSRC resource) {
  // Hands out the embedded bytes themselves, not a copy. The cast only fits the return type.
  return resource ? const_cast<unsigned char*>(resource->begin)
                  : Fail<HGLOBAL>(ERROR_RESOURCE_NAME_NOT_FOUND);
}

// LoadResource has already given an address, so there is nothing left to lock.
void* LockResource(HGLOBAL data) { return data; }
// Nothing was allocated, and for this function FALSE means success.
BOOL FreeResource(HGLOBAL) { return FALSE; }

BOOL EnumResourceNamesA(HMODULE module, LPCSTR type, ENUMRESNAMEPROCA callback,
                        LONG_PTR parameter) {
  const std::vector<ResourceKey> names = NamesOf(module, KeyOf(type));
  for (const ResourceKey& name : names) {
    std::string narrow = Platform::ToUtf8(name.text);
    // The text lives for one turn of the loop, so a callback that wants to keep the name must copy
    // it.
    LPSTR text = narrow.empty() ? const_cast<LPSTR>(MAKEINTRESOURCEA(name.number)) : narrow.data();
    if (!callback(module, type, text, parameter)) return Fail(ERROR_RESOURCE_ENUM_USER_STOP);
  }
  // Finding nothing is a failure, with the last error set by NamesOf.
  return !names.empty();
}

// ---- Activation contexts ------------------------------------------------------------------------

namespace {

// The same manifest can be in here several times, once for each CreateActCtxW that has not been
// released.
std::multiset<HANDLE> contexts;      // of their manifests
std::vector<HANDLE> activeContexts;  // the cookie of each is its place, counted from 1

}  // namespace

HANDLE CreateActCtxW(const ACTCTXW* description) {
  constexpr DWORD kNeeded = ACTCTX_FLAG_RESOURCE_NAME_VALID | ACTCTX_FLAG_HMODULE_VALID;
  // Only a manifest held as a resource of a given module is supported, so both flags must be set.
  if (!description || (description->dwFlags & kNeeded) != kNeeded) {
    return Fail(ERROR_INVALID_PARAMETER, INVALID_HANDLE_VALUE);
  }
  const HRSRC manifest = FindResourceW(description->hModule, description->lpResourceName,
                                       MAKEINTRESOURCEW(kManifestResource));
  if (!manifest) return INVALID_HANDLE_VALUE;
  // The handle is the address of the manifest's resource record, so two contexts of the same
  // manifest have equal handles.
  return *contexts.insert(const_cast<ResourceRecord*>(manifest));
}

BOOL ActivateActCtx(HANDLE context, ULONG_PTR* cookie) {
  // A null context is allowed and takes a place on the stack like any other.
  if (!cookie || (context && !contexts.contains(context))) return Fail(ERROR_INVALID_PARAMETER);
  activeContexts.push_back(context);
  *cookie = activeContexts.size();
  return TRUE;
}

BOOL DeactivateActCtx(DWORD, ULONG_PTR cookie) {
  // Contexts must be left in the reverse order of entering: after three activations only cookie 3
  // is accepted. The test for 0 matters when the stack is empty, since 0 would then equal its size
  // and pop_back would have nothing to remove.
  if (!cookie || cookie != activeContexts.size()) return Fail(ERROR_INVALID_PARAMETER);
  activeContexts.pop_back();
  return TRUE;
}

void ReleaseActCtx(HANDLE context) {
  const auto found = contexts.find(context);
  // Erasing by iterator takes one entry; erasing by value would also drop the equal handles that
  // other callers still hold. An unknown handle is ignored.
  if (found != contexts.end()) contexts.erase(found);
}

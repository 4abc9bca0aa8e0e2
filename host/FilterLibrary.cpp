/*
 * Loads a filter's library, reads its property list and finds the entry point by the name which
 * that list holds for this processor. A file that can't be loaded, or has no such entry, ends in
 * an exception.
 */
#include "host/FilterLibrary.h"

#include <filesystem>
#include <stdexcept>

#include "platform/Files.h"
#include "platform/Modules.h"

namespace {

constexpr char kEntryName[] = "8664";  // the property for this kind of processor

HMODULE Open(const std::string& path) {
  const HMODULE module = LoadLibraryW(Platform::FromLinuxPath(path).c_str());
  if (!module) throw std::runtime_error(path + ": the filter can't be loaded");
  return module;
}

}  // namespace

void FilterLibrary::Unload::operator()(HMODULE module) const { FreeLibrary(module); }

// The members' order in the header matters: each is made from the one before. A throw further on
// still unloads the library, because module_ is complete by then.
FilterLibrary::FilterLibrary(const std::string& path)
    : module_(Open(path)),
      properties_(PropertyList::Load(module_.get())),
      entry_(reinterpret_cast<Canvara::EntryPoint>(
          GetProcAddress(module_.get(), properties_.GetText(kEntryName).c_str()))) {
  if (!entry_) throw std::runtime_error(path + ": the filter has no entry point");
}

std::string FilterLibrary::GetDefaultPath() {
  return std::filesystem::read_symlink("/proc/self/exe").replace_filename("quadrane.so").string();
}

std::string FilterLibrary::GetName() const {
  const std::string name = properties_.GetCountedText("name");
  return name.substr(0, name.find("..."));
}

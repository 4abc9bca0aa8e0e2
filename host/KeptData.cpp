/*
 * Stores each filter's data in a file of its own, named after the filter, in the user's
 * application data folder.
 */
#include "host/KeptData.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "host/FileWriting.h"
#include "platform/Files.h"

namespace KeptData {
namespace {

std::filesystem::path GetFile(const std::string& filter) {
  char16_t folder[MAX_PATH] = u"";
  // TRUE has the folder made when it is missing.
  if (!SHGetSpecialFolderPathW(nullptr, folder, CSIDL_APPDATA, TRUE)) {
    throw std::runtime_error("there is no folder for the user's data");
  }
  return std::filesystem::path(Platform::ToLinuxPath(folder)) / "Canvara" / "Filters" /
         (filter + ".data");
}

}  // namespace

std::string Read(const std::string& filter) {
  std::ifstream file(GetFile(filter), std::ios::binary);
  // A file that can't be opened yields no characters, hence the empty string.
  return {std::istreambuf_iterator<char>(file), {}};
}

void Write(const std::string& filter, const std::string& data) {
  const std::filesystem::path path = GetFile(filter);
  // Does nothing when the folders are there already.
  std::filesystem::create_directories(path.parent_path());
  WriteFile(path, data);
}

}  // namespace KeptData

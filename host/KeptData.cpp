#include "host/KeptData.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "platform/Files.h"

namespace KeptData {
namespace {

std::filesystem::path GetFile(const std::string& filter) {
  char16_t folder[MAX_PATH] = u"";
  if (!SHGetSpecialFolderPathW(nullptr, folder, CSIDL_APPDATA, TRUE)) {
    throw std::runtime_error("there is no folder for the user's data");
  }
  return std::filesystem::path(Platform::ToLinuxPath(folder)) / "Canvara" / "Filters" /
         (filter + ".data");
}

}  // namespace

std::string Read(const std::string& filter) {
  std::ifstream file(GetFile(filter), std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

void Write(const std::string& filter, const std::string& data) {
  const std::filesystem::path path = GetFile(filter);
  std::filesystem::create_directories(path.parent_path());
  std::filesystem::path unfinished = path;
  unfinished += ".part";
  std::ofstream file(unfinished, std::ios::binary);
  file.write(data.data(), static_cast<std::streamsize>(data.size()));
  file.close();
  if (!file) throw std::runtime_error(path.string() + ": can't be written");
  std::filesystem::rename(unfinished, path);
}

}  // namespace KeptData

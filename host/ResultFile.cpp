/*
 * Chooses where an edited picture is stored. The constructor checks the wanted place right away;
 * Store writes there and, if that fails, tries the photograph's folder, the home folder and the
 * folders for temporary files in turn. Without a given name, the picture gets the first free one
 * that can be made from the photograph's, counting up from 1.
 */
#include "host/ResultFile.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include "host/FileWriting.h"
#include "host/Layer3D.h"

namespace {

// "room.png", "room-edited.png" and "room-edited-2.png" are one picture.
std::string GetStem(const std::string& photograph) {
  constexpr std::string_view kMark = "-edited";
  std::string stem = std::filesystem::path(photograph).stem().string();
  const std::size_t mark = stem.rfind(kMark);
  // A mark at the very start is kept, or no name would remain. Further down, "room-edited-2" gives
  // "room", but "room-edited-old" stays whole, as just digits may follow the hyphen.
  if (mark == stem.npos || mark == 0) return stem;
  const std::string_view rest = std::string_view(stem).substr(mark + kMark.size());
  const bool isNumber =
      rest.size() > 1 && rest[0] == '-' && rest.find_first_not_of("0123456789", 1) == rest.npos;
  return rest.empty() || isNumber ? stem.substr(0, mark) : stem;
}

std::string GetName(const std::string& photograph, const std::filesystem::path& folder,
                    int number) {
  const std::string end = number > 1 ? "-" + std::to_string(number) : "";
  return (folder / (GetStem(photograph) + "-edited" + end + ".png")).string();
}

bool IsTaken(const std::string& path) {
  std::error_code error;
  // symlink_status doesn't follow links, so a link that points to nothing takes the name as well.
  return std::filesystem::symlink_status(path, error).type() !=
         std::filesystem::file_type::not_found;
}

// Nothing lies there, nor where the picture's 3D layer goes.
std::string FindFreeName(const std::string& photograph, const std::filesystem::path& folder) {
  for (int number = 1;; ++number) {
    std::string name = GetName(photograph, folder, number);
    if (!IsTaken(name) && !IsTaken(Layer3D::GetFolder(name))) return name;
  }
}

std::string StoreIn(const std::filesystem::path& folder, const std::string& photograph,
                    const std::string& picture) {
  for (;;) {  // somebody may be faster
    const std::string path = FindFreeName(photograph, folder);
    if (WriteNewFile(path, picture)) return path;
  }
}

}  // namespace

ResultFile::ResultFile(const std::string& name, const std::string& photograph)
    : name_(name), photograph_(photograph) {
  if (!name.empty()) {
    CheckWritable(name);
    return;
  }
  try {
    // The name found here is only checked, not remembered: Store searches again, as it may be
    // taken by then.
    CheckWritable(FindFreeName(photograph, std::filesystem::path(photograph).parent_path()));
  } catch (const std::runtime_error& error) {
    throw std::runtime_error(std::string(error.what()) + "; -o FILE stores elsewhere");
  }
}

std::string ResultFile::Store(const std::string& picture, std::string& fault) const {
  const std::filesystem::path own = std::filesystem::path(photograph_).parent_path();
  try {
    if (name_.empty()) return StoreIn(own, photograph_, picture);
    WriteFile(name_, picture);
    return name_;
  } catch (const std::runtime_error& error) {
    // Remains set when another folder takes the picture, so the caller can tell why it isn't where
    // it was wanted.
    fault = error.what();
  }
  // An hour's work is worth a search.
  std::vector<std::filesystem::path> folders{own};
  if (const char* home = std::getenv("HOME")) folders.emplace_back(home);
  std::error_code unknown;
  folders.push_back(std::filesystem::temp_directory_path(unknown));
  folders.emplace_back("/var/tmp");
  for (const std::filesystem::path& folder : folders) {
    try {
      // A given name_ plays no part here: the picture is named after the photograph. Whatever goes
      // wrong leads on to the next folder.
      return StoreIn(std::filesystem::absolute(folder), photograph_, picture);
    } catch (const std::exception&) {
    }
  }
  throw std::runtime_error(fault + ", and no other folder takes the picture either");
}

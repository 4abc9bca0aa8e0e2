// Where tests leave pictures.
#pragma once

#include <filesystem>
#include <string>

// The file of that name in build/pictures/, whose folder is there now.
inline std::string MakePicturePath(const std::string& name) {
  const std::filesystem::path path = std::string(PICTURES) + "/" + name + ".png";
  std::filesystem::create_directories(path.parent_path());
  return path;
}

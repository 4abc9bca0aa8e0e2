// Paths as text: UTF-16 with backslashes. A folder's path ends with a backslash, a file's does not.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/foundation/CString.h"

namespace Vantor {

// A path cut into four consecutive parts, any of which may be empty:
//
//   E:\dir\file.txt        "E:\"           "dir\"  "file"  ".txt"
//   \\srv\share\a\b.c      "\\srv\share\"  "a\"    "b"     ".c"
//   E:.profile             "E:"            ""      ".profile"  ""
struct PathParts {
  std::u16string_view volume;
  std::u16string_view directory;
  std::u16string_view name;
  std::u16string_view extension;  // from the name's last dot on, unless the name begins with it

  std::u16string_view GetFullName() const;  // name and extension
};
PathParts SplitPath(std::u16string_view path);  // valid while the path's text is

// A folder's path with a name behind it. A localisable key ("$$$/...") becomes its text; any other
// name is taken as it stands, since the user may have chosen it.
std::u16string JoinPath(std::u16string_view folder, CString name);

void ConvertSlashes(std::u16string& path);
void AddTrailingBackslash(std::u16string& path);  // an empty path stays empty
void RemoveTrailingBackslash(std::u16string& path);

// The folder that holds what the path names. A bare volume and an empty path have none: the answer
// is false and `parent` stays as it is. `parent` may be null.
bool GetParentPath(std::u16string_view path, std::u16string* parent);

// The folder that many levels up, or the root when that is nearer. Answers the levels taken.
std::uint32_t GetAncestorPath(std::u16string_view path, std::uint32_t levels,
                              std::u16string& ancestor);

}  // namespace Vantor

#include "framework/foundation/Path.h"

#include <algorithm>

namespace Vantor {
namespace {

std::size_t GetVolumeLength(std::u16string_view path) {
  if (path.size() >= 2 && path[1] == u':') return path.size() >= 3 && path[2] == u'\\' ? 3 : 2;
  if (!path.starts_with(u"\\\\")) return 0;
  const std::size_t serverEnd = path.find(u'\\', 2);
  const std::size_t shareEnd = serverEnd == path.npos ? path.npos : path.find(u'\\', serverEnd + 1);
  return shareEnd == path.npos ? 0 : shareEnd + 1;
}

}  // namespace

std::u16string_view PathParts::GetFullName() const {
  return {name.data(), name.size() + extension.size()};
}

PathParts SplitPath(std::u16string_view path) {
  PathParts parts;
  parts.volume = path.substr(0, GetVolumeLength(path));
  const std::u16string_view rest = path.substr(parts.volume.size());
  parts.directory = rest.substr(0, rest.rfind(u'\\') + 1);  // npos + 1 is 0
  const std::u16string_view name = rest.substr(parts.directory.size());
  const std::size_t dot = name.rfind(u'.');
  parts.name = name.substr(0, dot == 0 ? name.npos : dot);
  parts.extension = name.substr(parts.name.size());
  return parts;
}

std::u16string JoinPath(std::u16string_view folder, CString name) {
  if (name.BeginsWith("$$$/", true)) name.Localize();
  std::u16string path(folder);
  AddTrailingBackslash(path);
  return path + name.ToWide();
}

void ConvertSlashes(std::u16string& path) { std::ranges::replace(path, u'/', u'\\'); }

void AddTrailingBackslash(std::u16string& path) {
  if (!path.empty() && path.back() != u'\\') path += u'\\';
}

void RemoveTrailingBackslash(std::u16string& path) {
  if (path.ends_with(u'\\')) path.pop_back();
}

bool GetParentPath(std::u16string_view path, std::u16string* parent) {
  const PathParts parts = SplitPath(path);
  std::u16string_view directory = parts.directory;
  if (directory.empty() && parts.name.empty()) return false;
  if (!parent) return true;
  if (parts.name.empty()) {
    directory.remove_suffix(1);
    directory = directory.substr(0, directory.rfind(u'\\') + 1);
  }
  std::u16string result(parts.volume);
  result += directory;
  AddTrailingBackslash(result);
  *parent = std::move(result);
  return true;
}

std::uint32_t GetAncestorPath(std::u16string_view path, std::uint32_t levels,
                              std::u16string& ancestor) {
  std::u16string result(path);
  std::uint32_t taken = 0;
  while (taken < levels && GetParentPath(result, &result)) ++taken;
  ancestor = std::move(result);
  return taken;
}

}  // namespace Vantor

// Platform paths and Linux paths, and the drives that join them.
#include <dirent.h>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <memory>
#include <vector>

#include "platform/system/Disk.h"
#include "platform/system/Failure.h"
#include "platform/system/Unicode.h"

namespace Platform {
namespace {

// ---- Names --------------------------------------------------------------------------------------

// Linux names may hold what no platform name can: these characters, control characters and bytes
// that are no UTF-8. Each such byte stands as U+F000 plus the byte.
constexpr std::string_view kForbidden = "\\:*?\"<>|";
constexpr char16_t kByteBase = 0xF000;

bool NeedsEscape(unsigned char byte) {
  return byte < 0x20 || kForbidden.find(static_cast<char>(byte)) != kForbidden.npos;
}

// Only what ToPlatformName writes is taken back: no unit may turn into a slash or a dot.
bool IsEscape(char16_t unit) {
  if (unit <= kByteBase || unit > kByteBase + 0xFF) return false;
  const auto byte = static_cast<unsigned char>(unit - kByteBase);
  return byte >= 0x80 || NeedsEscape(byte);
}

std::u16string ToPlatformName(std::string_view name) {
  std::u16string result;
  while (!name.empty()) {
    const Character character = DecodeUtf8(name);
    const auto byte = static_cast<unsigned char>(name[0]);
    char16_t units[2];
    const int count = EncodeUtf16(character.codePoint, units);
    if (!character.valid || NeedsEscape(byte) || IsEscape(units[0])) {
      result += static_cast<char16_t>(kByteBase + byte);
      name.remove_prefix(1);
    } else {
      result.append(units, static_cast<std::size_t>(count));
      name.remove_prefix(static_cast<std::size_t>(character.length));
    }
  }
  return result;
}

// Empty when it is no name at all.
std::string ToLinuxName(std::u16string_view name) {
  std::string result;
  while (!name.empty()) {
    const Character character = DecodeUtf16(name);
    char bytes[4];
    if (IsEscape(name[0])) {
      result += static_cast<char>(name[0] - kByteBase);
    } else if (character.valid && character.codePoint &&
               !(character.codePoint < 0x80 && NeedsEscape(static_cast<unsigned char>(name[0])))) {
      result.append(bytes, static_cast<std::size_t>(EncodeUtf8(character.codePoint, bytes)));
    } else {
      return {};
    }
    name.remove_prefix(static_cast<std::size_t>(character.length));
  }
  return result;
}

bool Exists(const std::string& path) {
  struct stat status;
  return lstat(path.c_str(), &status) == 0;
}

// The name in the folder that differs from `name` in nothing but case, or `name` itself.
std::string FindName(const std::string& folder, const std::string& name) {
  if (Exists(folder + "/" + name)) return name;
  const std::unique_ptr<DIR, int (*)(DIR*)> listing(opendir((folder + "/").c_str()), closedir);
  if (!listing) return name;
  const std::u16string wanted = ToPlatformName(name);
  std::string found;
  while (const dirent* entry = readdir(listing.get())) {
    const std::string_view other = entry->d_name;
    if ((found.empty() || other < found) && SameName(ToPlatformName(other), wanted)) found = other;
  }
  return found.empty() ? name : found;
}

// ---- Drives -------------------------------------------------------------------------------------

std::string FindDataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  if (data && data[0] == '/') return std::string(data) + "/quadrane";
  const char* home = std::getenv("HOME");
  if (!home || home[0] != '/') {
    const passwd* user = getpwuid(getuid());
    home = user ? user->pw_dir : "";
  }
  return std::string(home) + "/.local/share/quadrane";
}

// The folder with all above it; those that are new are for the user alone.
bool MakePrivateFolder(const std::string& path) {
  if (mkdir(path.c_str(), S_IRWXU) == 0) return true;
  if (errno == ENOENT) {
    const std::size_t slash = path.find_last_of('/');
    return slash && slash != path.npos && MakePrivateFolder(path.substr(0, slash)) &&
           mkdir(path.c_str(), S_IRWXU) == 0;
  }
  struct stat status;
  return errno == EEXIST && stat(path.c_str(), &status) == 0 && S_ISDIR(status.st_mode);
}

// For a user whose own folder can't be written to. Nobody else may have prepared it.
std::string MakeTemporaryFolder() {
  const char* setting = std::getenv("TMPDIR");
  const std::string base = setting && setting[0] == '/' ? setting : "/tmp";
  const std::string lasting = base + "/quadrane-" + std::to_string(getuid());
  struct stat status;
  mkdir(lasting.c_str(), S_IRWXU);
  if (lstat(lasting.c_str(), &status) == 0 && S_ISDIR(status.st_mode) &&
      status.st_uid == getuid() && (status.st_mode & 0777) == S_IRWXU) {
    return lasting;
  }
  std::string fresh = lasting + "-XXXXXX";
  return mkdtemp(fresh.data()) ? fresh : lasting;
}

// QUADRANE_DRIVES: "D=/media/photos:E=/srv/scans". What is no such pair is passed over.
void AddDrivesOfEnvironment(std::map<char, Drive>& drives) {
  const char* setting = std::getenv("QUADRANE_DRIVES");
  std::string_view rest = setting ? setting : "";
  while (!rest.empty()) {
    const std::string_view item = rest.substr(0, rest.find(':'));
    rest.remove_prefix(std::min(rest.size(), item.size() + 1));
    if (item.size() < 3 || item[1] != '=' || item[2] != '/') continue;
    const char16_t letter = ToUpper(static_cast<unsigned char>(item[0]));
    if (letter < 'A' || letter >= 'Z' || letter == 'C') continue;
    drives[static_cast<char>(letter)] = {.root = std::string(item.substr(2))};
  }
}

std::map<char, Drive>& Drives() {
  // Never destroyed: libraries may still write files while the program ends.
  static auto* drives = [] {
    auto* made = new std::map<char, Drive>;
    std::map<char, Drive>& initial = *made;
    AddDrivesOfEnvironment(initial);
    const std::string system = DataFolder() + "/C";
    MakePrivateFolder(system);
    initial['C'] = {.root = system, .label = u"System"};
    // Remote, so that nobody looks for room for temporary files in the root folder.
    initial['Z'] = {.root = "/", .type = DRIVE_REMOTE, .label = u"Linux"};
    return made;
  }();
  return *drives;
}

// ---- Paths --------------------------------------------------------------------------------------

bool IsSeparator(char16_t unit) { return unit == '\\' || unit == '/'; }

std::string CurrentLinuxFolder() {
  const std::unique_ptr<char, void (*)(void*)> folder(getcwd(nullptr, 0), std::free);
  return folder ? folder.get() : "/";
}

// The path with its drive in front and from the root on.
std::u16string WholePath(std::u16string_view path) {
  const bool hasDrive = path.size() >= 2 && path[1] == ':';
  const std::u16string_view rest = hasDrive ? path.substr(2) : path;
  if (hasDrive && !rest.empty() && IsSeparator(rest[0])) return std::u16string(path);

  const std::u16string current = CurrentFolder();
  if (hasDrive && ToUpper(path[0]) != current[0]) {
    return std::u16string(path.substr(0, 2)) + u'\\' + std::u16string(rest);
  }
  if (!rest.empty() && IsSeparator(rest[0])) return current.substr(0, 2) + std::u16string(rest);
  return current + u'\\' + std::u16string(rest);
}

// The names between the separators, with "." and ".." carried out. At the root ".." stays there.
std::vector<std::u16string_view> SplitNames(std::u16string_view path) {
  std::vector<std::u16string_view> names;
  while (!path.empty()) {
    const std::u16string_view name(path.begin(), std::ranges::find_if(path, IsSeparator));
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    if (name == u"..") {
      if (!names.empty()) names.pop_back();
    } else if (!name.empty() && name != u".") {
      names.push_back(name);
    }
  }
  return names;
}

bool IsInside(std::string_view path, std::string_view root) {
  if (root.ends_with('/')) root.remove_suffix(1);
  return path.starts_with(root) && (path.size() == root.size() || path[root.size()] == '/');
}

}  // namespace

const std::string& DataFolder() {
  static const auto* folder = [] {
    auto* path = new std::string(FindDataFolder());
    if (!MakePrivateFolder(*path) || access(path->c_str(), W_OK | X_OK) != 0) {
      *path = MakeTemporaryFolder();
    }
    return path;
  }();
  return *folder;
}

const Drive* FindDrive(char letter) {
  const auto found = Drives().find(letter);
  return found == Drives().end() ? Fail<const Drive*>(ERROR_INVALID_DRIVE) : &found->second;
}

DWORD DriveBits() {
  DWORD bits = 0;
  for (const auto& [letter, drive] : Drives()) bits |= 1u << (letter - 'A');
  return bits;
}

std::u16string CurrentFolder() {
  const std::u16string folder = FromLinuxPath(CurrentLinuxFolder());
  return folder.empty() ? u"C:\\" : folder;  // no drive may hold it
}

void SetDrive(char letter, const Drive& drive) { Drives()[letter] = drive; }
void RemoveDrive(char letter) { Drives().erase(letter); }

std::u16string FromLinuxPath(std::string_view path) {
  std::string whole(path);
  if (!whole.starts_with('/')) whole = CurrentLinuxFolder() + "/" + whole;
  // Behind a link ".." is not the folder named before it.
  if ((whole + "/").find("/../") != whole.npos) {
    std::error_code error;
    const auto real = std::filesystem::weakly_canonical(whole, error);
    if (!error) whole = real.string();
  }

  auto best = Drives().find('Z');
  for (auto drive = Drives().begin(); drive != Drives().end(); ++drive) {
    const std::string& root = drive->second.root;
    if (IsInside(whole, root) && (best == Drives().end() || root.size() > best->second.root.size()))
      best = drive;
  }
  if (best == Drives().end()) return Fail<std::u16string>(ERROR_PATH_NOT_FOUND);

  std::u16string result{static_cast<char16_t>(best->first), u':', u'\\'};
  std::string_view rest = std::string_view(whole).substr(best->second.root.size());
  while (!rest.empty()) {
    const std::string_view name = rest.substr(0, rest.find('/'));
    rest.remove_prefix(std::min(rest.size(), name.size() + 1));
    if (name.empty() || name == ".") continue;
    if (!result.ends_with(u'\\')) result += u'\\';
    result += ToPlatformName(name);
  }
  if (whole.ends_with('/') && !result.ends_with(u'\\')) result += u'\\';
  return result;
}

std::string ToLinuxPath(std::u16string_view path) {
  if (path.empty()) return Fail<std::string>(ERROR_PATH_NOT_FOUND);
  if (path.size() >= 2 && IsSeparator(path[0]) && IsSeparator(path[1])) {
    return Fail<std::string>(ERROR_BAD_NETPATH);
  }
  const std::u16string whole = WholePath(path);
  const char16_t letter = ToUpper(whole[0]);
  if (letter < 'A' || letter > 'Z') return Fail<std::string>(ERROR_INVALID_NAME);
  const auto drive = Drives().find(static_cast<char>(letter));
  if (drive == Drives().end()) return Fail<std::string>(ERROR_PATH_NOT_FOUND);

  std::vector<std::string> names;
  for (std::u16string_view name : SplitNames(std::u16string_view(whole).substr(2))) {
    names.push_back(ToLinuxName(name));
    if (names.back().empty()) return Fail<std::string>(ERROR_INVALID_NAME);
  }

  std::string root = drive->second.root;
  if (root.ends_with('/')) root.pop_back();
  std::string exact = root;
  for (const std::string& name : names) exact += "/" + name;
  std::string result = exact;
  if (!Exists(exact)) {
    result = root;
    for (const std::string& name : names) {
      const std::string found = FindName(result, name);
      result += '/';
      result += found;
    }
  }
  // A separator at the end says that the path is a folder's, and Linux holds to it too.
  if (result.empty() || IsSeparator(whole.back())) result += '/';
  return result;
}

bool MakeFolders(std::u16string_view path) {
  std::string folder = ToLinuxPath(path);
  if (folder.ends_with('/')) folder.pop_back();
  return !folder.empty() && MakePrivateFolder(folder);
}

}  // namespace Platform

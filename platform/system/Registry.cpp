// The registry's file has one line for each key, "key", and for each value, "key<tab>name<tab>type
// <tab>bytes", the bytes in hexadecimal. Every call reads it afresh, and a change replaces the file
// as a whole, so that programs running side by side see and keep each other's values.
#include "platform/Registry.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/system/Disk.h"
#include "platform/system/Failure.h"
#include "platform/system/Unicode.h"

// Implements the registry calls on top of one text file in the data folder. A caller's handle is
// the address of a record in openKeys that holds nothing but a path; keys and values are not kept
// in memory between calls. A call that needs them turns its handle into a path, has ReadKeys parse
// the file into maps that ignore case, and looks the path up there. Creating a key or setting a
// value takes the FileLock first, then reads, changes the maps and hands them to WriteKeys;
// reading before the lock is held could lose another program's change.
struct RegistryKeyRecord {
  std::u16string path;  // below HKEY_CURRENT_USER, without a separator at either end
};

namespace {

// Compares unit by unit in upper case, so "Software" and "SOFTWARE" are one entry, which keeps the
// spelling it was first given.
struct IgnoresCase {
  bool operator()(const std::u16string& a, const std::u16string& b) const {
    return std::ranges::lexicographical_compare(a, b, {}, Platform::ToUpper, Platform::ToUpper);
  }
};

struct Value {
  DWORD type = REG_BINARY;
  std::vector<BYTE> data;
};
using Key = std::map<std::u16string, Value, IgnoresCase>;
using Keys = std::map<std::u16string, Key, IgnoresCase>;

// ---- The file -----------------------------------------------------------------------------------

// Held over a change, against other programs.
class FileLock {
 public:
  FileLock()
      : descriptor_(open((Platform::DataFolder() + "/registry.lock").c_str(),
                         O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    // Waits until no other holder is left. The lock lies on a file of its own because WriteKeys
    // replaces the registry file by renaming, and a lock on the replaced file would not hold off
    // those who open the new one.
    if (descriptor_ >= 0) flock(descriptor_, LOCK_EX);
  }
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;
  ~FileLock() {
    if (descriptor_ >= 0) close(descriptor_);
  }

 private:
  int descriptor_;
};

std::string RegistryFile() { return Platform::DataFolder() + "/registry"; }

// Names may hold anything but the two characters that part fields and lines.
std::string EscapeName(const std::u16string& name) {
  std::string result;
  for (char byte : Platform::ToUtf8(name)) {
    if (byte == '\t') {
      result += "%09";
    } else if (byte == '\n') {
      result += "%0A";
    } else if (byte == '%') {
      // The escape sign has to be escaped too, or a name that holds "%09" would come back from
      // ParseName with a tab in it.
      result += "%25";
    } else {
      result += byte;
    }
  }
  return result;
}

// Two digits make a byte, high half first: "0aff" gives 10 and 255. A single digit left at the end
// is dropped, and a pair that doesn't begin with a hexadecimal digit leaves its byte 0.
std::vector<BYTE> ParseHex(std::string_view text) {
  std::vector<BYTE> bytes(text.size() / 2);
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    std::from_chars(&text[i * 2], &text[i * 2] + 2, bytes[i], 16);
  }
  return bytes;
}

std::u16string ParseName(std::string_view text) {
  std::string name;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '%' && i + 2 < text.size()) {
      name += static_cast<char>(ParseHex(text.substr(i + 1, 2))[0]);
      i += 2;
    } else {
      name += text[i];
    }
  }
  return Platform::ToUtf16(name);
}

// None when there is a file that cannot be read: it must not be replaced by an empty one.
std::optional<Keys> ReadKeys() {
  Keys keys;
  std::ifstream file(RegistryFile(), std::ios::binary);
  if (!file) return access(RegistryFile().c_str(), F_OK) == 0 ? std::nullopt : std::optional(keys);
  for (std::string line; std::getline(file, line);) {
    std::string_view fields[4];
    std::string_view rest = line;
    std::size_t count = 0;
    // A value without bytes ends in its last tab, which leaves nothing for a fourth field, so
    // three fields already make a value. The first field is taken even when empty, as it is for
    // values directly in HKEY_CURRENT_USER.
    for (; count < 4 && (count == 0 || !rest.empty()); ++count) {
      fields[count] = rest.substr(0, rest.find('\t'));
      rest.remove_prefix(std::min(rest.size(), fields[count].size() + 1));
    }
    Key& key = keys[ParseName(fields[0])];
    if (count < 3) continue;
    Value value{.data = ParseHex(fields[3])};
    std::from_chars(fields[2].data(), fields[2].data() + fields[2].size(), value.type);
    key[ParseName(fields[1])] = std::move(value);
  }
  return file.bad() ? std::nullopt : std::optional(std::move(keys));
}

bool WriteKeys(const Keys& keys) {
  std::string text;
  for (const auto& [path, key] : keys) {
    text += EscapeName(path) + '\n';
    for (const auto& [name, value] : key) {
      text += EscapeName(path) + '\t' + EscapeName(name) + '\t' + std::to_string(value.type) + '\t';
      for (BYTE byte : value.data) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
      }
      text += '\n';
    }
  }
  // It lies in the same folder, so the rename swaps the file in one step, and readers, which take
  // no lock, find the old or the new content whole. The name is fixed, so callers must hold the
  // FileLock.
  const std::string fresh = RegistryFile() + ".new";
  std::ofstream file(fresh, std::ios::binary | std::ios::trunc);
  file << text;
  file.close();
  return file && std::rename(fresh.c_str(), RegistryFile().c_str()) == 0;
}

// ---- Open keys ----------------------------------------------------------------------------------

std::map<HKEY, std::unique_ptr<RegistryKeyRecord>> openKeys;

// Looks the handle up without following it, so one that isn't in openKeys gives nothing instead of
// a bad read.
std::optional<std::u16string> PathOf(HKEY key) {
  if (key == HKEY_CURRENT_USER) return u"";
  const auto found = openKeys.find(key);
  return found == openKeys.end() ? std::nullopt : std::optional(found->second->path);
}

// Empty names are skipped: below a key "A", the path "\B\\C\" gives "A\B\C", the form in which the
// file stores it.
std::optional<std::u16string> PathBelow(HKEY parent, LPCWSTR path) {
  std::optional<std::u16string> whole = PathOf(parent);
  std::u16string_view rest = path ? path : u"";
  while (whole && !rest.empty()) {
    const std::u16string_view name = rest.substr(0, rest.find(u'\\'));
    rest.remove_prefix(std::min(rest.size(), name.size() + 1));
    if (name.empty()) continue;
    if (!whole->empty()) *whole += u'\\';
    *whole += name;
  }
  return whole;
}

// Each call makes a record of its own, even for a path that is already open, so every handle needs
// its own RegCloseKey.
HKEY Open(std::u16string path) {
  auto record = std::make_unique<RegistryKeyRecord>(RegistryKeyRecord{std::move(path)});
  const HKEY key = record.get();
  openKeys.emplace(key, std::move(record));
  return key;
}

}  // namespace

LONG RegOpenKeyExW(HKEY parent, LPCWSTR path, DWORD, REGSAM, HKEY* key) {
  const auto whole = PathBelow(parent, path);
  if (!whole) return ERROR_INVALID_HANDLE;
  if (!key) return ERROR_INVALID_PARAMETER;
  const auto keys = ReadKeys();
  if (!keys) return ERROR_ACCESS_DENIED;
  if (!whole->empty() && !keys->contains(*whole)) return ERROR_FILE_NOT_FOUND;
  *key = Open(*whole);
  return ERROR_SUCCESS;
}

LONG RegCreateKeyExW(HKEY parent, LPCWSTR path, DWORD, LPWSTR, DWORD options, REGSAM,
                     void* security, HKEY* key, DWORD* disposition) {
  constexpr DWORD kCreated = 1;
  constexpr DWORD kOpened = 2;
  const auto whole = PathBelow(parent, path);
  if (!whole) return ERROR_INVALID_HANDLE;
  if (!key || options != REG_OPTION_NON_VOLATILE || security) return ERROR_INVALID_PARAMETER;
  const FileLock lock;
  auto keys = ReadKeys();
  if (!keys) return ERROR_ACCESS_DENIED;
  const bool existed = whole->empty() || keys->contains(*whole);
  if (!existed) {
    // With every key above it, which can be opened as well.
    for (std::size_t end = 0; end != whole->npos;) {
      // For "A\B\C" the ends are 1, 3 and npos, which adds "A", "A\B" and the whole path; keys
      // already there keep their values.
      end = whole->find(u'\\', end + 1);
      keys->try_emplace(whole->substr(0, end));
    }
    if (!WriteKeys(*keys)) return ERROR_ACCESS_DENIED;
  }
  *key = Open(*whole);
  if (disposition) *disposition = existed ? kOpened : kCreated;
  return ERROR_SUCCESS;
}

LONG RegCloseKey(HKEY key) {
  if (key == HKEY_CURRENT_USER || openKeys.erase(key)) return ERROR_SUCCESS;
  return ERROR_INVALID_HANDLE;
}

LONG RegQueryValueExW(HKEY key, LPCWSTR name, DWORD*, DWORD* type, BYTE* data, DWORD* size) {
  const auto path = PathOf(key);
  if (!path) return ERROR_INVALID_HANDLE;
  if (data && !size) return ERROR_INVALID_PARAMETER;
  const auto keys = ReadKeys();
  if (!keys) return ERROR_ACCESS_DENIED;
  const auto values = keys->find(*path);
  if (values == keys->end()) return ERROR_FILE_NOT_FOUND;
  const auto value = values->second.find(name ? name : u"");
  if (value == values->second.end()) return ERROR_FILE_NOT_FOUND;

  const std::vector<BYTE>& bytes = value->second.data;
  if (type) *type = value->second.type;
  // Read before *size is overwritten with the true length. With 10 bytes stored and room for 4,
  // the caller gets ERROR_MORE_DATA, 10 in *size and an untouched buffer.
  const DWORD room = size ? *size : 0;
  if (size) *size = static_cast<DWORD>(bytes.size());
  if (!data) return ERROR_SUCCESS;
  if (room < bytes.size()) return ERROR_MORE_DATA;
  std::ranges::copy(bytes, data);
  return ERROR_SUCCESS;
}

LONG RegSetValueExW(HKEY key, LPCWSTR name, DWORD, DWORD type, const BYTE* data, DWORD size) {
  const auto path = PathOf(key);
  if (!path) return ERROR_INVALID_HANDLE;
  if (!data && size) return ERROR_INVALID_PARAMETER;
  const FileLock lock;
  auto keys = ReadKeys();
  if (!keys) return ERROR_ACCESS_DENIED;
  (*keys)[*path][name ? name : u""] = {type, std::vector<BYTE>(data, data + size)};
  return WriteKeys(*keys) ? ERROR_SUCCESS : ERROR_ACCESS_DENIED;
}

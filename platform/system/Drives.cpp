// Drives, their room and labels, and the well-known folders on C:.
#include <sys/stat.h>
#include <sys/statvfs.h>

#include <algorithm>
#include <cerrno>
#include <iterator>
#include <utility>

#include "platform/system/Disk.h"
#include "platform/system/Failure.h"

using Platform::Fail;

// ---- Well-known folders -------------------------------------------------------------------------

namespace {

struct KnownFolder {
  int number;
  LPCWSTR path;
};
constexpr KnownFolder kShellFolders[] = {
    {CSIDL_APPDATA, u"C:\\Users\\User\\AppData\\Roaming"},
    {CSIDL_LOCAL_APPDATA, u"C:\\Users\\User\\AppData\\Local"},
    {CSIDL_COMMON_APPDATA, u"C:\\ProgramData"},
    {CSIDL_PROGRAM_FILES, u"C:\\Program Files"},
    {CSIDL_PROGRAM_FILES_COMMON, u"C:\\Program Files\\Common Files"},
};

// Makes the folder before naming it, so that a caller can use the path at once. This happens even
// when the buffer turns out too small.
DWORD GiveFolder(std::u16string_view path, LPWSTR buffer, DWORD size) {
  if (!Platform::MakeFolders(path)) return Fail<DWORD>(ERROR_PATH_NOT_FOUND);
  return Platform::GiveText(path, buffer, size);
}

}  // namespace

// The result has two meanings. When the text was copied it is the length without the final zero;
// when there is no buffer or too little room it is the size needed, with the zero, and nothing is
// written. "C:\Windows" has 10 characters: a size of 10 gives 11, a size of 11 gives 10.
DWORD Platform::GiveText(std::u16string_view text, LPWSTR buffer, DWORD size) {
  if (!buffer || size <= text.size()) return static_cast<DWORD>(text.size() + 1);
  *std::ranges::copy(text, buffer).out = 0;
  return static_cast<DWORD>(text.size());
}

UINT GetSystemDirectoryW(LPWSTR buffer, UINT size) {
  return GiveFolder(u"C:\\Windows\\System32", buffer, size);
}

UINT GetWindowsDirectoryW(LPWSTR buffer, UINT size) {
  return GiveFolder(u"C:\\Windows", buffer, size);
}

// Takes size and buffer in the opposite order to the two functions above, and its path ends with a
// backslash, so that a file name can follow directly.
DWORD GetTempPathW(DWORD size, LPWSTR buffer) {
  return GiveFolder(u"C:\\Users\\User\\AppData\\Local\\Temp\\", buffer, size);
}

DWORD GetCurrentDirectoryW(DWORD size, LPWSTR buffer) {
  return Platform::GiveText(Platform::CurrentFolder(), buffer, size);
}

BOOL SHGetSpecialFolderPathW(HWND, LPWSTR path, int folder, BOOL create) {
  const auto* found = std::ranges::find(kShellFolders, folder, &KnownFolder::number);
  if (found == std::end(kShellFolders) || !path) return Fail(ERROR_INVALID_PARAMETER);
  // With `create` the folder is made where needed; without it, a folder that does not exist is an
  // error.
  if (create ? !Platform::MakeFolders(found->path)
             : GetFileAttributesW(found->path) == INVALID_FILE_ATTRIBUTES) {
    return Fail(ERROR_PATH_NOT_FOUND);
  }
  // The call has no parameter for the buffer's size, so the caller must bring room for MAX_PATH
  // characters.
  Platform::GiveText(found->path, path, MAX_PATH);
  return TRUE;
}

// ---- Drives -------------------------------------------------------------------------------------

namespace {

UINT errorMode = 0;

// The drive of a root path such as "D:\"; null stands for the current drive.
const Platform::Drive* DriveAt(LPCWSTR root) {
  // Relies on the current folder starting with its drive's letter.
  if (!root) return Platform::FindDrive(static_cast<char>(Platform::CurrentFolder()[0]));
  const std::u16string_view path = root;
  const bool isRoot =
      (path.size() == 2 || (path.size() == 3 && (path[2] == '\\' || path[2] == '/')));
  // The size is tested first, so that the characters read here exist. Letters from 0x80 on are
  // refused because the cast to char below could turn them into others.
  if (!isRoot || path[1] != ':' || path[0] >= 0x80) {
    return Fail<const Platform::Drive*>(ERROR_INVALID_NAME);
  }
  return Platform::FindDrive(static_cast<char>(Platform::ToUpper(path[0])));
}

}  // namespace

DWORD GetLogicalDrives() { return Platform::DriveBits(); }

UINT GetDriveTypeW(LPCWSTR root) {
  const Platform::Drive* drive = DriveAt(root);
  // A malformed root and a drive that does not exist give the same answer.
  return drive ? drive->type : DRIVE_NO_ROOT_DIR;
}

BOOL GetDiskFreeSpaceW(LPCWSTR root, DWORD* sectorsPerCluster, DWORD* bytesPerSector,
                       DWORD* freeClusters, DWORD* totalClusters) {
  const Platform::Drive* drive = DriveAt(root);
  if (!drive) return FALSE;
  struct statvfs info;
  if (statvfs(drive->root.c_str(), &info) != 0) return Fail(Platform::ErrorOf(errno));
  std::uint64_t total = static_cast<std::uint64_t>(info.f_blocks) * info.f_frsize;
  // A capacity of 0 means no limit. The free room is held below the same total, so it never
  // exceeds it.
  if (drive->capacity) total = std::min(total, drive->capacity);
  const std::uint64_t free =
      std::min(total, static_cast<std::uint64_t>(info.f_bavail) * info.f_frsize);

  // Clusters grow with the disk, since their number has 32 bits.
  constexpr DWORD kSector = 512;
  // Doubles the cluster until the count fits. A disk of 4 TiB has 2^33 sectors of 512 bytes;
  // clusters of 1024 still give 2^32, one too many, and 2048 give 2^31, so four sectors make a
  // cluster.
  std::uint64_t cluster = kSector;
  while (total / cluster > 0xFFFFFFFF) cluster *= 2;
  if (sectorsPerCluster) *sectorsPerCluster = static_cast<DWORD>(cluster / kSector);
  if (bytesPerSector) *bytesPerSector = kSector;
  if (freeClusters) *freeClusters = static_cast<DWORD>(free / cluster);
  if (totalClusters) *totalClusters = static_cast<DWORD>(total / cluster);
  return TRUE;
}

BOOL GetVolumeInformationW(LPCWSTR root, LPWSTR label, DWORD labelSize, DWORD* serial,
                           DWORD* longestName, DWORD* flags, LPWSTR system, DWORD systemSize) {
  constexpr DWORD kKeepsCase = 2;
  constexpr DWORD kUnicodeNames = 4;
  constexpr std::u16string_view kSystem = u"Linux";
  const Platform::Drive* drive = DriveAt(root);
  if (!drive) return FALSE;
  struct stat status;
  if (stat(drive->root.c_str(), &status) != 0) return Fail(Platform::ErrorOf(errno));
  // Tests both buffers before writing to either, so that a call with too little room leaves both
  // as they were. Each needs a place for the final zero; a null one is passed over.
  if ((label && labelSize <= drive->label.size()) || (system && systemSize <= kSystem.size())) {
    return Fail(ERROR_INSUFFICIENT_BUFFER);
  }
  Platform::GiveText(drive->label, label, labelSize);
  Platform::GiveText(kSystem, system, systemSize);
  // The number of the device that holds the root, cut to 32 bits. Drives whose roots lie on one
  // file system therefore share it.
  if (serial) *serial = static_cast<DWORD>(status.st_dev);
  if (longestName) *longestName = 255;
  if (flags) *flags = kKeepsCase | kUnicodeNames;
  return TRUE;
}

// Gives back the mode set before, 0 at the first call, so that a caller can restore it.
UINT SetErrorMode(UINT mode) { return std::exchange(errorMode, mode); }

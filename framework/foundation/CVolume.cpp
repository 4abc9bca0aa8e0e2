#include "framework/foundation/CVolume.h"

#include <bit>

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Path.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

// No message box of the system, for instance about a drive without a disk.
class QuietErrors {
 public:
  QuietErrors() : mode_(SetErrorMode(SEM_FAILCRITICALERRORS)) {}
  QuietErrors(const QuietErrors&) = delete;
  QuietErrors& operator=(const QuietErrors&) = delete;
  ~QuietErrors() { SetErrorMode(mode_); }

 private:
  UINT mode_;
};

std::uint64_t GetBytes(const CVolume::DiskSpace& space, std::uint32_t clusters) {
  return std::uint64_t{clusters} * space.sectorsPerCluster * space.bytesPerSector;
}

}  // namespace

std::uint32_t GetLogicalDriveCount() {
  return static_cast<std::uint32_t>(std::popcount(GetLogicalDrives()));
}

CVolume CVolume::GetDrive(std::uint32_t index) {
  DWORD drives = GetLogicalDrives();
  for (; drives && index; --index) drives &= drives - 1;
  if (!drives) throw CSystemError(CSystemError::kInvalidDrive);
  return CVolume({static_cast<char16_t>(u'A' + std::countr_zero(drives)), u':', u'\\'});
}

CVolume CVolume::GetSystemVolume() { return CVolume(CDirectory(EFolderKind::kSystem)); }
CVolume CVolume::GetCurrentVolume() { return CVolume(CDirectory(EFolderKind::kCurrent)); }

CVolume::CVolume(const CVolEntry& entry) : root_(SplitPath(entry.GetWidePath()).volume) {
  AddTrailingBackslash(root_);
}

bool CVolume::Exists() const {
  return GetDriveType() != DRIVE_NO_ROOT_DIR && GetAttributes() != INVALID_FILE_ATTRIBUTES;
}

bool CVolume::IsFixed() const { return GetDriveType() == DRIVE_FIXED; }

bool CVolume::IsRemovableMedia() const {
  return GetDriveType() == DRIVE_REMOVABLE || GetDriveType() == DRIVE_CDROM;
}

bool CVolume::IsFloppy() const {
  constexpr std::uint64_t kDisketteBytes = 1'474'560;
  return GetDriveType() == DRIVE_REMOVABLE && Exists() && GetTotalBytes() <= kDisketteBytes;
}

bool CVolume::IsCDROM() const { return GetDriveType() == DRIVE_CDROM; }
bool CVolume::IsRemote() const { return GetDriveType() == DRIVE_REMOTE; }

std::uint64_t CVolume::GetTotalBytes() const {
  const DiskSpace space = GetDiskFreeSpace();
  return GetBytes(space, space.totalClusters);
}

std::uint64_t CVolume::GetFreeBytes() const {
  const DiskSpace space = GetDiskFreeSpace();
  return GetBytes(space, space.freeClusters);
}

CString CVolume::GetLabel() const {
  const QuietErrors quiet;
  char16_t label[256] = {};
  const BOOL known =
      GetVolumeInformationW(root_.c_str(), label, 256, nullptr, nullptr, nullptr, nullptr, 0);
  return known ? CString(label) : CString();
}

CDirectory CVolume::GetRootDirectory() const { return CDirectory(*this); }

std::uint32_t CVolume::GetAttributes() const {
  const QuietErrors quiet;
  return GetFileAttributesW(root_.c_str());
}

std::uint32_t CVolume::GetDriveType() const { return GetDriveTypeW(root_.c_str()); }

CVolume::DiskSpace CVolume::GetDiskFreeSpace() const {
  const QuietErrors quiet;
  DiskSpace space;
  const BOOL known =
      GetDiskFreeSpaceW(root_.c_str(), &space.sectorsPerCluster, &space.bytesPerSector,
                        &space.freeClusters, &space.totalClusters);
  return known ? space : DiskSpace();
}

}  // namespace Vantor

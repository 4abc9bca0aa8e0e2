// A disk: a drive letter or a share on the network. Asking about it never throws.
#pragma once

#include <cstdint>
#include <string>

#include "framework/foundation/CString.h"

namespace Vantor {

class CDirectory;
class CVolEntry;

std::uint32_t GetLogicalDriveCount();

class CVolume {
 public:
  // The index-th of the drives that are there; CSystemError 15 beyond them.
  static CVolume GetDrive(std::uint32_t index);
  static CVolume GetSystemVolume();
  static CVolume GetCurrentVolume();

  explicit CVolume(const CVolEntry& entry);  // the one that it lies on

  bool Exists() const;
  bool IsFixed() const;
  bool IsRemovableMedia() const;
  bool IsFloppy() const;
  bool IsCDROM() const;
  bool IsRemote() const;

  std::uint64_t GetTotalBytes() const;
  std::uint64_t GetFreeBytes() const;

  CString GetLabel() const;
  CString GetName() const { return GetLabel(); }
  CDirectory GetRootDirectory() const;
  const std::u16string& GetRootPath() const { return root_; }  // ends with a backslash

  std::uint32_t GetAttributes() const;
  std::uint32_t GetDriveType() const;  // DRIVE_...

  struct DiskSpace {  // all 0 when it cannot be read
    std::uint32_t sectorsPerCluster = 0;
    std::uint32_t bytesPerSector = 0;
    std::uint32_t freeClusters = 0;
    std::uint32_t totalClusters = 0;
  };
  DiskSpace GetDiskFreeSpace() const;

 private:
  explicit CVolume(std::u16string root) : root_(std::move(root)) {}

  std::u16string root_;
};

}  // namespace Vantor

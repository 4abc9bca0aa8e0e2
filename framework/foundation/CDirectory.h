#pragma once

#include "framework/foundation/CFile.h"

namespace Vantor {

class CVolume;

enum class EFolderKind : std::uint32_t {
  kCurrent = 0,
  kSystem = 1,
  kTemporary = 2,
  kWindows = 10,
  kApplicationData = 11,
  kProgramFiles = 12,
  kCommonProgramFiles = 13,
  kLocalApplicationData = 14,
  kCommonApplicationData = 15,
};

class CDirectory : public CVolEntry {
 public:
  CDirectory() = default;
  explicit CDirectory(EFolderKind kind);  // made when it is missing
  explicit CDirectory(const CFile& file) : CDirectory(file, 1) {}
  CDirectory(const CVolEntry& entry, std::uint32_t levels);  // that many above it, or the root
  explicit CDirectory(const CVolume& volume);                // its root

  // A folder in a folder. `name` may be a localisable key ("$$$/..."). When it is missing it is
  // made (but none above it), or without `create` refused with CSystemError 267, as is a file of
  // that name.
  CDirectory(const CDirectory& parent, const CString& name, bool create);

  // Where temporary files of that volume go: the user's folder for them when it lies there, else
  // the root.
  static CDirectory ForTemporaryFiles(const CVolume& volume);

  bool Exists() const override { return CVolEntry::IsDirectory(); }
  bool IsFile() const override { return false; }
  bool IsDirectory() const override { return true; }
  bool IsRoot() const;  // a bare volume
};

}  // namespace Vantor

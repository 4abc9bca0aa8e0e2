// What a path on a disk names: base of files and folders. Asking about it never throws.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "framework/foundation/CString.h"

namespace Vantor {

class CDirectory;

class CVolEntry {
 public:
  virtual ~CVolEntry() = default;

  virtual bool Exists() const;  // as what it is: a folder does not make a CFile exist
  virtual bool IsFile() const;
  virtual bool IsDirectory() const;

  CString GetPath() const { return CString(path_); }
  const std::u16string& GetWidePath() const { return path_; }
  void SetPath(std::u16string_view path) { path_ = path; }

  CString GetName() const;       // of a bare volume its label
  CString GetBaseName() const;   // up to the last dot
  CString GetExtension() const;  // behind the last dot
  // An extension of up to four characters as a number, the first one in the highest byte.
  std::uint32_t GetTypeCode() const;

  std::uint32_t GetDepth() const;  // folders above it, the root included
  CDirectory GetParent() const;    // of a root the root itself
  void GetParentInto(CVolEntry& parent) const;

  // In 100-nanosecond units since 1601; 0 when they cannot be read.
  struct Times {
    std::uint64_t creation = 0;
    std::uint64_t lastWrite = 0;
    std::uint64_t lastAccess = 0;
  };
  Times GetTimes() const;
  std::uint64_t GetCreationTime() const { return GetTimes().creation; }
  std::uint64_t GetModificationTime() const { return GetTimes().lastWrite; }
  std::uint64_t GetAccessTime() const { return GetTimes().lastAccess; }

  void Delete();  // from the disk; a folder must be empty

 protected:
  CVolEntry() = default;
  CVolEntry(const CVolEntry&) = default;
  CVolEntry& operator=(const CVolEntry&) = default;

 private:
  std::u16string GetWideName() const;

  std::u16string path_;
};

}  // namespace Vantor

#pragma once

#include "framework/foundation/CVolEntry.h"

namespace Vantor {

class CFile : public CVolEntry {
 public:
  CFile() = default;

  // A file in a folder. `name` may be a localisable key ("$$$/..."). When the file is missing it is
  // made empty, or without `create` refused with CSystemError 2, as is a folder of that name.
  CFile(const CDirectory& folder, const CString& name, bool create);

  bool Exists() const override { return CVolEntry::IsFile(); }
  bool IsFile() const override { return true; }
  bool IsDirectory() const override { return false; }
};

}  // namespace Vantor

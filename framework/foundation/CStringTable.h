// The dictionary of localised texts. It begins with the library's dictionary resources and keeps
// every key that is resolved, so that the host is asked for each at most once in a run.
#pragma once

#include <span>

#include "framework/foundation/CNameTable.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CString.h"

namespace Vantor {

class CStringTable {
 public:
  CStringTable();

  const CString* Find(std::string_view key) const { return texts_.Find(key); }
  bool Set(const char* key, const CString& value, bool replace);
  bool Set(std::string_view key, const CString& value, bool replace);

  // Adds a dictionary: UTF-16 lines of "$$$/key=text", with or without quotation marks around them.
  // Without a byte-order mark the units are big-endian. Later entries replace earlier ones.
  void AddDictionary(std::span<const std::uint8_t> bytes);

 private:
  CNameTable<CString> texts_;
};

}  // namespace Vantor

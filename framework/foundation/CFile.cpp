#include "framework/foundation/CFile.h"

#include "framework/foundation/CDirectory.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Path.h"
#include "platform/Files.h"

namespace Vantor {

CFile::CFile(const CDirectory& folder, const CString& name, bool create) {
  SetPath(JoinPath(folder.GetWidePath(), name));
  if (Exists()) return;
  if (!create || CVolEntry::Exists()) throw CSystemError(CSystemError::kFileNotFound);
  const HANDLE file =
      CreateFileW(GetWidePath().c_str(), GENERIC_READ | GENERIC_WRITE, 0, nullptr, OPEN_ALWAYS,
                  FILE_ATTRIBUTE_NORMAL | FILE_FLAG_RANDOM_ACCESS, nullptr);
  CSystemError::ThrowIfFalse(file != INVALID_HANDLE_VALUE);
  CloseHandle(file);
}

}  // namespace Vantor

#include "framework/foundation/CException.h"

#include "framework/foundation/Module.h"
#include "platform/Kernel.h"

namespace Vantor {

CString CException::GetTask() const {
  CString task;
  ReadTask(task);
  return task;
}

void CException::ReadTask(CString& task) const {
  task = "$$$/Vantor/Exception/Task=The operation could not be completed.";
}

CString CException::GetMessageText() const {
  CString message;
  ReadMessageText(message);
  return message;
}

void CSystemError::ReadMessageText(CString& message) const {
  message.Clear();
  if (code_ && IsWindowsNT()) {
    char16_t text[256];
    const DWORD length = FormatMessageW(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, code_,
                                        LOCALE_USER_DEFAULT, text, 256, nullptr);
    message.AssignUTF16(text, 0, length);
  } else if (code_) {
    char text[256];
    const DWORD length = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, code_,
                                        LOCALE_USER_DEFAULT, text, 256, nullptr);
    message.AssignMultiByte(text, 0, length, CP_ACP);
  }
  if (message.IsEmpty()) {
    message = "$$$/Vantor/SystemError/Win/Unknown=An unknown operating system error has occurred.";
  }
}

void CSystemError::ThrowIfError(std::uint32_t code) {
  if (code) throw CSystemError(code);
}

void CSystemError::ThrowLastError() { ThrowIfError(GetLastError()); }

void CSystemError::ThrowIfNull(const void* handle) {
  if (handle) return;
  const std::uint32_t code = GetLastError();
  throw CSystemError(code ? code : kOutOfMemory);
}

void CSystemError::ThrowIfFalse(int result) {
  if (!result) throw CSystemError(GetLastError());
}

void CSystemError::ThrowIfNoMemory(const void* memory) {
  if (!memory) throw CSystemError(kOutOfMemory);
}

void CSystemError::Check(int result, std::uint32_t code) {
  if (!result) throw CSystemError(code);
}

}  // namespace Vantor

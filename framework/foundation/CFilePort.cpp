#include "framework/foundation/CFilePort.h"

#include <algorithm>
#include <utility>

#include "framework/foundation/CException.h"
#include "framework/foundation/CVolEntry.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

constexpr std::uint64_t kLargestTransfer = 1 << 30;  // the system's counts have 32 bits

}  // namespace

CFilePort::~CFilePort() {
  try {
    Close();
  } catch (const CException&) {  // nobody is there to hear it
  }
}

void CFilePort::Open(const CVolEntry& file, EFileAccess access) {
  const bool writes = access == EFileAccess::kReadWrite;
  const bool sharesWriting = access == EFileAccess::kReadShared;
  OpenHandle(file, writes ? GENERIC_READ | GENERIC_WRITE : GENERIC_READ,
             sharesWriting ? FILE_SHARE_READ | FILE_SHARE_WRITE : FILE_SHARE_READ, OPEN_EXISTING);
  CSystemError::ThrowIfFalse(IsOpen());
}

bool CFilePort::CreateNew(const CVolEntry& file, bool isTemporary) {
  OpenHandle(file, GENERIC_READ | GENERIC_WRITE, FILE_SHARE_READ, CREATE_NEW,
             isTemporary ? FILE_FLAG_DELETE_ON_CLOSE : 0);
  if (!IsOpen() && GetLastError() == ERROR_FILE_EXISTS) return false;
  CSystemError::ThrowIfFalse(IsOpen());
  return true;
}

void CFilePort::OpenHandle(const CVolEntry& file, DWORD access, DWORD share, DWORD disposition,
                           DWORD flags) {
  Close();
  handle_ = CreateFileW(file.GetWidePath().c_str(), access, share, nullptr, disposition,
                        FILE_ATTRIBUTE_NORMAL | flags, nullptr);
  writes_ = access & GENERIC_WRITE;
}

void CFilePort::Close() {
  if (!IsOpen()) return;
  const HANDLE handle = std::exchange(handle_, INVALID_HANDLE_VALUE);
  const bool isSafe = !writes_ || FlushFileBuffers(handle);
  const DWORD error = GetLastError();
  CloseHandle(handle);
  if (!isSafe) throw CSystemError(error);
}

std::uint64_t CFilePort::GetSize() const {
  DWORD high = 0;
  const DWORD low = GetFileSize(handle_, &high);
  if (low == INVALID_FILE_SIZE) CSystemError::ThrowLastError();
  return std::uint64_t{high} << 32 | low;
}

void CFilePort::SetSize(std::uint64_t size) {
  SetPosition(size);
  CSystemError::ThrowIfFalse(SetEndOfFile(handle_));
}

std::uint64_t CFilePort::Seek(std::int64_t distance, DWORD origin) const {
  LONG high = static_cast<LONG>(distance >> 32);
  const DWORD low = SetFilePointer(handle_, static_cast<LONG>(distance), &high, origin);
  if (low == INVALID_SET_FILE_POINTER) CSystemError::ThrowLastError();
  return std::uint64_t{static_cast<DWORD>(high)} << 32 | low;
}

std::uint64_t CFilePort::GetPosition() const { return Seek(0, FILE_CURRENT); }

void CFilePort::SetPosition(std::uint64_t position) {
  Seek(static_cast<std::int64_t>(position), FILE_BEGIN);
}

void CFilePort::Move(std::int64_t distance) { Seek(distance, FILE_CURRENT); }

void CFilePort::ReadBytes(void* buffer, std::uint64_t count) {
  auto* bytes = static_cast<std::uint8_t*>(buffer);
  while (count) {
    const auto wanted = static_cast<DWORD>(std::min(count, kLargestTransfer));
    DWORD done = 0;
    CSystemError::ThrowIfFalse(ReadFile(handle_, bytes, wanted, &done, nullptr));
    CSystemError::Check(done == wanted, ERROR_HANDLE_EOF);
    bytes += done;
    count -= done;
  }
}

void CFilePort::WriteBytes(const void* buffer, std::uint64_t count) {
  const auto* bytes = static_cast<const std::uint8_t*>(buffer);
  while (count) {
    const auto wanted = static_cast<DWORD>(std::min(count, kLargestTransfer));
    DWORD done = 0;
    CSystemError::ThrowIfFalse(WriteFile(handle_, bytes, wanted, &done, nullptr));
    bytes += done;
    count -= done;
  }
}

void CFilePort::ReadAt(void* buffer, std::uint64_t count, std::uint64_t position) {
  SetPosition(position);
  ReadBytes(buffer, count);
}

void CFilePort::ReadAtRelative(void* buffer, std::uint64_t count, std::int64_t distance) {
  Move(distance);
  ReadBytes(buffer, count);
}

void CFilePort::WriteAt(const void* buffer, std::uint64_t count, std::uint64_t position) {
  SetPosition(position);
  WriteBytes(buffer, count);
}

void CFilePort::WriteAtRelative(const void* buffer, std::uint64_t count, std::int64_t distance) {
  Move(distance);
  WriteBytes(buffer, count);
}

}  // namespace Vantor

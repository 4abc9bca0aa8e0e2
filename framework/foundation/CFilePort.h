// An open file.
//
// Failures are CSystemErrors. Reading gives all the bytes that were asked for or fails: with code
// 38 when the file ends before.
#pragma once

#include <cstdint>

#include "platform/Files.h"

namespace Vantor {

class CVolEntry;

enum class EFileAccess : std::uint32_t {
  kReadWrite = 1,   // others may read meanwhile
  kRead = 2,        // others may read
  kReadShared = 3,  // others may read and write
};

class CFilePort {
 public:
  CFilePort() = default;
  CFilePort(const CVolEntry& file, EFileAccess access) { Open(file, access); }
  CFilePort(const CFilePort&) = delete;
  CFilePort& operator=(const CFilePort&) = delete;
  ~CFilePort();  // closes; use Close to hear of a failure

  bool IsOpen() const { return handle_ != INVALID_HANDLE_VALUE; }
  void Open(const CVolEntry& file, EFileAccess access);  // a file that exists
  // For reading and writing; false when it exists already. A temporary file goes with the port.
  bool CreateNew(const CVolEntry& file, bool isTemporary = false);
  void Close();  // throws when not all could be written to the disk

  std::uint64_t GetSize() const;
  void SetSize(std::uint64_t size);  // and goes to the new end
  std::uint64_t GetPosition() const;
  void SetPosition(std::uint64_t position);
  void Move(std::int64_t distance);

  void ReadBytes(void* buffer, std::uint64_t count);
  void ReadAt(void* buffer, std::uint64_t count, std::uint64_t position);
  void ReadAtRelative(void* buffer, std::uint64_t count, std::int64_t distance);
  void WriteBytes(const void* buffer, std::uint64_t count);
  void WriteAt(const void* buffer, std::uint64_t count, std::uint64_t position);
  void WriteAtRelative(const void* buffer, std::uint64_t count, std::int64_t distance);

 private:
  void OpenHandle(const CVolEntry& file, DWORD access, DWORD share, DWORD disposition,
                  DWORD flags = 0);
  std::uint64_t Seek(std::int64_t distance, DWORD origin) const;

  HANDLE handle_ = INVALID_HANDLE_VALUE;
  bool writes_ = false;
};

}  // namespace Vantor

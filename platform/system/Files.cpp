// Open files, and the names of files in folders.
#include "platform/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdio>
#include <limits>
#include <map>
#include <utility>

#include "platform/system/Disk.h"
#include "platform/system/Failure.h"

using Platform::Fail;

namespace {

// A Linux file descriptor that closes itself.
class Descriptor {
 public:
  // Minus one stands for no file, so a failed open can be stored as it is and tested with operator
  // bool.
  explicit Descriptor(int number = -1) : number_(number) {}
  // The source is left at -1, so that one object alone closes the number.
  Descriptor(Descriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
  Descriptor& operator=(Descriptor&&) = delete;
  ~Descriptor() {
    // For -1 no call is made, so destroying the result of a failed open leaves errno as it was.
    // CreateFileW relies on this when it reads errno after OpenOrMake.
    if (number_ >= 0) close(number_);
  }
  explicit operator bool() const { return number_ >= 0; }
  int Number() const { return number_; }

 private:
  int number_;
};

// What a handle stands for. The access is kept as the caller asked for it, because the descriptor
// may allow more: a file asked for only to be written is also opened for reading.
struct OpenFile {
  Descriptor descriptor;
  DWORD access = 0;
  std::int64_t position = 0;
};

// A map does not move its elements, so the pointers that FindFile gives out stay good until
// CloseHandle erases the entry.
std::map<HANDLE, OpenFile> openFiles;

// With the default of 0 any open file will do, even one opened without read or write access. When
// the answer is null the last error is already set, so callers just return their own failure
// value.
OpenFile* FindFile(HANDLE file, DWORD neededAccess = 0) {
  const auto found = openFiles.find(file);
  if (found == openFiles.end()) return Fail<OpenFile*>(ERROR_INVALID_HANDLE);
  if ((found->second.access & neededAccess) != neededAccess) {
    return Fail<OpenFile*>(ERROR_ACCESS_DENIED);
  }
  return &found->second;
}

// A new handle each time, so that a closed one does not become somebody else's file.
HANDLE Keep(OpenFile file) {
  // Handles run 4, 8, 12 and so on, and the first is already different from null.
  static ULONG_PTR lastHandle = 0;
  lastHandle += 4;
  const HANDLE handle = reinterpret_cast<HANDLE>(lastHandle);
  openFiles.emplace(handle, std::move(file));
  return handle;
}

// One write bit for anybody is enough to make a file writable: 0444 is read-only, 0644 is not.
// Folders and other things that are not regular files do not count as read-only.
bool IsReadOnly(const struct stat& status) {
  return S_ISREG(status.st_mode) && !(status.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH));
}

// ---- Sharing ------------------------------------------------------------------------------------

// Who has a file open, and for what, is told by locks on six bytes far beyond its end: one for each
// use that an opener makes of it, one for each that it denies to others. All are read locks, which
// never stand in each other's way: an opener sets its own, then looks for those that it conflicts
// with. The locks belong to the open file and go with it, whatever becomes of the program.
constexpr DWORD kDeleteAccess = 0x10000;

// Pairs the access bit that an opener asks for with the share bit by which others allow it.
struct Use {
  DWORD access;
  DWORD share;
};
// The place in this table is also the offset of the lock byte: 0 for reading, 1 for writing, 2 for
// deleting. Share depends on it, and programs that run side by side must agree on it.
constexpr std::array kUses = {Use{GENERIC_READ, FILE_SHARE_READ},
                              Use{GENERIC_WRITE, FILE_SHARE_WRITE},
                              Use{kDeleteAccess, FILE_SHARE_DELETE}};
// The bytes in use are max-16 to max-14 and, for what is denied, max-8 to max-6. A lock may lie
// beyond the end of a file, and staying below the maximum keeps start plus length from
// overflowing.
constexpr off_t kUsedBytes = std::numeric_limits<off_t>::max() - 16;
constexpr off_t kDeniedBytes = kUsedBytes + 8;

struct flock LockOn(off_t byte, short type) {
  // The braces set l_pid to zero, which the F_OFD commands demand; otherwise they fail.
  struct flock lock {};
  lock.l_type = type;
  lock.l_whence = SEEK_SET;
  lock.l_start = byte;
  lock.l_len = 1;
  return lock;
}

void SetLock(int descriptor, off_t byte) {
  // A read lock needs a descriptor that is open for reading, which is why OpenOrMake uses O_RDWR
  // and not O_WRONLY.
  struct flock lock = LockOn(byte, F_RDLCK);
  fcntl(descriptor, F_OFD_SETLK, &lock);  // a file system without locks shares everything
}

bool IsLockedByOthers(int descriptor, off_t byte) {
  // Asks whether a write lock could be set, without setting it. A write lock conflicts with the
  // read locks of others, so each of them shows up here, while locks of this same open file do not
  // count. If the question itself fails, nothing is taken to be locked.
  struct flock lock = LockOn(byte, F_WRLCK);
  return fcntl(descriptor, F_OFD_GETLK, &lock) == 0 && lock.l_type != F_UNLCK;
}

// Sets all of its own locks before it looks at those of others. Of two openers in conflict at the
// same moment, at least one then sees the other; looking first could let both in. Example: a first
// opener reads and shares only reading, so it locks used byte 0 and denied bytes 1 and 2. A second
// wants to write, finds denied byte 1 locked and gets false. Locks are not taken back here: the
// caller must close the descriptor after a false.
bool Share(int descriptor, DWORD access, DWORD share) {
  for (std::size_t i = 0; i < kUses.size(); ++i) {
    const auto byte = static_cast<off_t>(i);
    if (access & kUses[i].access) SetLock(descriptor, kUsedBytes + byte);
    if (!(share & kUses[i].share)) SetLock(descriptor, kDeniedBytes + byte);
  }
  for (std::size_t i = 0; i < kUses.size(); ++i) {
    const auto byte = static_cast<off_t>(i);
    if (access & kUses[i].access && IsLockedByOthers(descriptor, kDeniedBytes + byte)) return false;
    if (!(share & kUses[i].share) && IsLockedByOthers(descriptor, kUsedBytes + byte)) return false;
  }
  return true;
}

// ---- Opening ------------------------------------------------------------------------------------

struct Opened {
  // Empty if opening failed; errno then tells why.
  Descriptor descriptor;
  bool existed = true;
};

// These two dispositions drop the old contents. CreateFileW does that itself, after its checks, so
// no O_TRUNC is passed to open.
bool Empties(DWORD disposition) {
  return disposition == CREATE_ALWAYS || disposition == TRUNCATE_EXISTING;
}

// Tries to open what is there first and only then makes a file, so that the answer can tell the
// two cases apart. CREATE_NEW goes straight to making.
Opened OpenOrMake(const std::string& path, DWORD access, DWORD disposition, DWORD attributes) {
  // Emptying needs a writable descriptor even if the caller did not ask to write, as CREATE_ALWAYS
  // with GENERIC_READ may do.
  const bool writes = access & GENERIC_WRITE || Empties(disposition);
  // No waiting for the other end of a pipe, no file kept open in programs that we start.
  const int flags = (writes ? O_RDWR : O_RDONLY) | O_CLOEXEC | O_NOCTTY | O_NONBLOCK;
  if (disposition != CREATE_NEW) {
    Descriptor existing(open(path.c_str(), flags));
    const bool mayMake = disposition == CREATE_ALWAYS || disposition == OPEN_ALWAYS;
    // Only a missing file leads on to making one. Any other error goes back to the caller with
    // errno untouched.
    if (existing || errno != ENOENT || !mayMake) return {std::move(existing)};
  }
  // The mode governs later opens; the descriptor that makes the file can be written even with
  // 0444.
  const mode_t mode = attributes & FILE_ATTRIBUTE_READONLY ? 0444 : 0666;
  // With O_EXCL a file that somebody else made since the first attempt is an error, and is not
  // mistaken for one made here.
  Descriptor made(open(path.c_str(), flags | O_CREAT | O_EXCL, mode));
  // The name goes at once and the contents live until the last descriptor closes, so the file
  // vanishes even if the program dies. CreateFileW allows this flag only with CREATE_NEW, so a
  // file that was there before never loses its name here.
  if (made && attributes & FILE_FLAG_DELETE_ON_CLOSE) unlink(path.c_str());
  return {std::move(made), false};
}

// A missing folder above the file is another error than a missing file.
DWORD ErrorOfPath(int linuxError, const std::string& path) {
  if (linuxError == ENOENT) {
    // Starting at size - 2 skips a slash at the very end: both "/a/b" and "/a/b/" give the folder
    // "/a/".
    const std::string folder = path.substr(0, path.find_last_of('/', path.size() - 2) + 1);
    if (access(folder.c_str(), F_OK) != 0) return ERROR_PATH_NOT_FOUND;
  }
  return Platform::ErrorOf(linuxError);
}

}  // namespace

// The order of the steps matters: open, check the kind of file, check for read-only, take the
// sharing locks, and only then empty the file. A refusal on the way leaves old contents alone, and
// the descriptor closes itself and drops its locks on each return. On success it moves into the
// table of open files.
HANDLE CreateFileW(LPCWSTR path, DWORD access, DWORD share, void* security, DWORD disposition,
                   DWORD attributes, HANDLE model) {
  const auto refuse = [](DWORD code) { return Fail(code, INVALID_HANDLE_VALUE); };
  // Security attributes and a model file are refused, not ignored. TRUNCATE_EXISTING needs write
  // access.
  if (!path || security || model || disposition < CREATE_NEW || disposition > TRUNCATE_EXISTING ||
      (disposition == TRUNCATE_EXISTING && !(access & GENERIC_WRITE)) ||
      (attributes & FILE_FLAG_DELETE_ON_CLOSE && disposition != CREATE_NEW)) {
    return refuse(ERROR_INVALID_PARAMETER);
  }
  const std::string linuxPath = Platform::ToLinuxPath(path);
  // The last error stays as ToLinuxPath left it.
  if (linuxPath.empty()) return INVALID_HANDLE_VALUE;

  Opened opened = OpenOrMake(linuxPath, access, disposition, attributes);
  if (!opened.descriptor) return refuse(ErrorOfPath(errno, linuxPath));
  const int descriptor = opened.descriptor.Number();
  struct stat status;
  if (fstat(descriptor, &status) != 0) return refuse(Platform::ErrorOf(errno));
  // Folders that could be opened, pipes and devices end here. Thanks to O_NONBLOCK, opening a pipe
  // for reading has not hung before this check.
  if (!S_ISREG(status.st_mode)) return refuse(ERROR_ACCESS_DENIED);
  // The administrator may write what is read-only, but a program means it.
  const bool isEmptied = Empties(disposition);
  // A file just made with the read-only attribute is exempt, so its maker can still fill it.
  if (opened.existed && (access & GENERIC_WRITE || isEmptied) && IsReadOnly(status)) {
    return refuse(ERROR_ACCESS_DENIED);
  }
  if (!Share(descriptor, access, share)) return refuse(ERROR_SHARING_VIOLATION);
  if (opened.existed && isEmptied && ftruncate(descriptor, 0) != 0) {
    return refuse(Platform::ErrorOf(errno));
  }
  const bool mayExist = disposition == CREATE_ALWAYS || disposition == OPEN_ALWAYS;
  // The last error carries news on success too: with CREATE_ALWAYS or OPEN_ALWAYS it tells whether
  // the file was there before.
  SetLastError(opened.existed && mayExist ? ERROR_ALREADY_EXISTS : ERROR_SUCCESS);
  return Keep({std::move(opened.descriptor), access});
}

// Erasing the entry destroys its Descriptor, which closes the file and thereby gives up its
// sharing locks.
BOOL CloseHandle(HANDLE file) { return openFiles.erase(file) ? TRUE : Fail(ERROR_INVALID_HANDLE); }

// ---- Reading and writing ------------------------------------------------------------------------

BOOL ReadFile(HANDLE file, void* buffer, DWORD count, DWORD* done, void* overlapped) {
  // Cleared before any check, so a failed call does not leave an old count behind.
  if (done) *done = 0;
  OpenFile* open = FindFile(file, GENERIC_READ);
  if (!open) return FALSE;
  if (!done || overlapped) return Fail(ERROR_INVALID_PARAMETER);
  // Goes on until the count is full or the file ends, as one pread may give less. With 10 bytes in
  // the file, position 6 and a count of 8, the first turn reads 4, the second reads 0, and the
  // call succeeds with 4 done.
  while (*done < count) {
    // The position comes from the table; the kernel's own file offset is neither used nor moved.
    const ssize_t bytes = pread(open->descriptor.Number(), static_cast<BYTE*>(buffer) + *done,
                                count - *done, open->position);
    if (bytes < 0 && errno == EINTR) continue;
    if (bytes < 0) return Fail(Platform::ErrorOf(errno));
    if (bytes == 0) break;
    *done += static_cast<DWORD>(bytes);
    open->position += bytes;
  }
  return TRUE;
}

// The position and the reported count change only when everything is written. After an error the
// count is 0 and the position is the old one, even if some bytes have already reached the file.
BOOL WriteFile(HANDLE file, const void* buffer, DWORD count, DWORD* done, void* overlapped) {
  if (done) *done = 0;
  OpenFile* open = FindFile(file, GENERIC_WRITE);
  if (!open) return FALSE;
  if (!done || overlapped) return Fail(ERROR_INVALID_PARAMETER);
  DWORD written = 0;
  while (written < count) {
    const ssize_t bytes =
        pwrite(open->descriptor.Number(), static_cast<const BYTE*>(buffer) + written,
               count - written, open->position + written);
    if (bytes < 0 && errno == EINTR) continue;
    // A write of 0 bytes without an error counts as a full disk; trying again could loop for ever.
    if (bytes <= 0) return Fail(bytes < 0 ? Platform::ErrorOf(errno) : ERROR_DISK_FULL);
    written += static_cast<DWORD>(bytes);
  }
  open->position += written;
  *done = written;
  return TRUE;
}

// fdatasync waits for the data and for what is needed to read it back, such as a new size, but not
// for mere time stamps.
BOOL FlushFileBuffers(HANDLE file) {
  OpenFile* open = FindFile(file, GENERIC_WRITE);
  if (!open) return FALSE;
  return fdatasync(open->descriptor.Number()) == 0 ? TRUE : Fail(Platform::ErrorOf(errno));
}

namespace {

// After -1 errno is still that of fstat, and GetFileSize reports it.
std::int64_t SizeOf(const OpenFile& file) {
  struct stat status;
  return fstat(file.descriptor.Number(), &status) == 0 ? status.st_size : -1;
}

// A file that is read-only, or open without sharing that, keeps its name.
bool MayVanish(const std::string& linuxPath) {
  struct stat status;
  // A missing file or a folder passes: the unlink or rename that follows gives the proper error or
  // does its work.
  if (stat(linuxPath.c_str(), &status) != 0 || !S_ISREG(status.st_mode)) return true;
  if (IsReadOnly(status)) return Fail(ERROR_ACCESS_DENIED);
  // This descriptor lives only for the check, and its locks go with it on return.
  const Descriptor file(open(linuxPath.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK));
  constexpr DWORD kAll = FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE;
  // Asks for deletion and denies nothing, so the only conflict is with an opener that left out
  // FILE_SHARE_DELETE. A file that cannot be opened for this test is left to the system's own
  // answer.
  return !file || Share(file.Number(), kDeleteAccess, kAll) || Fail(ERROR_SHARING_VIOLATION);
}

}  // namespace

// Only moves the number in the table, so a position beyond the end is allowed and the file does
// not grow. On any refusal the old position stays.
DWORD SetFilePointer(HANDLE file, LONG distance, LONG* high, DWORD origin) {
  const auto refuse = [](DWORD code) { return Fail(code, INVALID_SET_FILE_POINTER); };
  OpenFile* open = FindFile(file);
  if (!open) return INVALID_SET_FILE_POINTER;
  if (origin > FILE_END) return refuse(ERROR_INVALID_PARAMETER);
  const std::int64_t start = origin == FILE_BEGIN     ? 0
                             : origin == FILE_CURRENT ? open->position
                                                      : SizeOf(*open);
  // With high, the two halves form one signed number: high -1 and distance -10 give -10, but high
  // 0 and distance -10 give 4294967286. Without high the distance itself is signed.
  const std::int64_t offset =
      high ? static_cast<std::int64_t>(static_cast<std::uint64_t>(*high) << 32 |
                                       static_cast<DWORD>(distance))
           : distance;
  std::int64_t position = 0;
  // A negative start means that SizeOf failed. The builtin does the addition and reports overflow,
  // which would be undefined for a plain signed sum.
  if (start < 0 || __builtin_add_overflow(start, offset, &position)) {
    return refuse(ERROR_INVALID_PARAMETER);
  }
  if (position < 0) return refuse(ERROR_NEGATIVE_SEEK);
  // Without high the caller could not be told the upper half.
  if (!high && position > 0xFFFFFFFF) return refuse(ERROR_INVALID_PARAMETER);
  open->position = position;
  if (high) *high = static_cast<LONG>(position >> 32);
  // A lower half of 0xFFFFFFFF looks just like INVALID_SET_FILE_POINTER; the last error is what
  // tells the two apart.
  SetLastError(ERROR_SUCCESS);
  return static_cast<DWORD>(position);
}

DWORD GetFileSize(HANDLE file, DWORD* high) {
  const OpenFile* open = FindFile(file);
  if (!open) return INVALID_FILE_SIZE;
  const std::int64_t size = SizeOf(*open);
  if (size < 0) return Fail(Platform::ErrorOf(errno), INVALID_FILE_SIZE);
  // A size of 5368709120 gives 1 in the upper half and 1073741824 in the lower.
  if (high) *high = static_cast<DWORD>(size >> 32);
  // As in SetFilePointer, the lower half of a proper size can equal the failure value.
  SetLastError(ERROR_SUCCESS);
  return static_cast<DWORD>(size);
}

BOOL SetEndOfFile(HANDLE file) {
  OpenFile* open = FindFile(file, GENERIC_WRITE);
  if (!open) return FALSE;
  // Cuts the file at the position or extends it with zeros up to there. The position itself stays.
  return ftruncate(open->descriptor.Number(), open->position) == 0 ? TRUE
                                                                   : Fail(Platform::ErrorOf(errno));
}

// ---- Names in folders ---------------------------------------------------------------------------

FILETIME Platform::FileTimeOf(std::int64_t since1970) {
  // Both times count steps of 100 nanoseconds, so the start of 1970 itself gives exactly this
  // constant.
  constexpr std::int64_t kFrom1601To1970 = 116'444'736'000'000'000;
  const std::int64_t time = since1970 + kFrom1601To1970;
  return {static_cast<DWORD>(time), static_cast<DWORD>(time >> 32)};
}

BOOL GetFileAttributesExW(LPCWSTR path, GET_FILEEX_INFO_LEVELS level, void* data) {
  if (!path || !data || level != GetFileExInfoStandard) return Fail(ERROR_INVALID_PARAMETER);
  const std::string linuxPath = Platform::ToLinuxPath(path);
  if (linuxPath.empty()) return FALSE;
  struct stat status;
  struct statx extended {};
  // The second call is made only if the first succeeds, so errno belongs to the one that failed.
  if (stat(linuxPath.c_str(), &status) != 0 ||
      statx(AT_FDCWD, linuxPath.c_str(), 0, STATX_BASIC_STATS | STATX_BTIME, &extended) != 0) {
    return Fail(ErrorOfPath(errno, linuxPath));
  }
  // One second and 500 nanoseconds become 10,000,005 steps.
  const auto timeOf = [](const statx_timestamp& time) {
    return Platform::FileTimeOf(time.tv_sec * 10'000'000 + time.tv_nsec / 100);
  };
  const bool isFolder = S_ISDIR(status.st_mode);
  const DWORD attributes = isFolder             ? FILE_ATTRIBUTE_DIRECTORY
                           : IsReadOnly(status) ? FILE_ATTRIBUTE_READONLY
                                                : FILE_ATTRIBUTE_NORMAL;
  // The size that Linux gives for a folder is that of its list of names, so 0 is reported instead.
  const auto size = isFolder ? 0 : static_cast<std::uint64_t>(status.st_size);
  // Some file systems do not know when a file was made.
  const bool knowsBirth = extended.stx_mask & STATX_BTIME;
  *static_cast<WIN32_FILE_ATTRIBUTE_DATA*>(data) = {
      .dwFileAttributes = attributes,
      .ftCreationTime = timeOf(knowsBirth ? extended.stx_btime : extended.stx_mtime),
      .ftLastAccessTime = timeOf(extended.stx_atime),
      .ftLastWriteTime = timeOf(extended.stx_mtime),
      .nFileSizeHigh = static_cast<DWORD>(size >> 32),
      .nFileSizeLow = static_cast<DWORD>(size)};
  return TRUE;
}

DWORD GetFileAttributesW(LPCWSTR path) {
  // Left unset, as it is read only after success.
  WIN32_FILE_ATTRIBUTE_DATA data;
  return GetFileAttributesExW(path, GetFileExInfoStandard, &data) ? data.dwFileAttributes
                                                                  : INVALID_FILE_ATTRIBUTES;
}

BOOL DeleteFileW(LPCWSTR path) {
  if (!path) return Fail(ERROR_INVALID_PARAMETER);
  const std::string linuxPath = Platform::ToLinuxPath(path);
  if (linuxPath.empty() || !MayVanish(linuxPath)) return FALSE;
  return unlink(linuxPath.c_str()) == 0 ? TRUE : Fail(ErrorOfPath(errno, linuxPath));
}

BOOL MoveFileExW(LPCWSTR from, LPCWSTR to, DWORD flags) {
  // Replacing must be asked for, because rename replaces an existing target anyway.
  if (!from || !to || flags != MOVEFILE_REPLACE_EXISTING) return Fail(ERROR_INVALID_PARAMETER);
  const std::string source = Platform::ToLinuxPath(from);
  // If the first name fails, the second is not converted, so the error of the first stays.
  const std::string target = source.empty() ? source : Platform::ToLinuxPath(to);
  // The target must be free too, since rename takes its name away from the old file. A target that
  // does not exist passes.
  if (target.empty() || !MayVanish(source) || !MayVanish(target)) return FALSE;
  // When rename finds something missing, the folder of the target is looked at: if it is absent
  // the path is at fault, otherwise a file.
  return std::rename(source.c_str(), target.c_str()) == 0 ? TRUE : Fail(ErrorOfPath(errno, target));
}

BOOL CreateDirectoryW(LPCWSTR path, void* security) {
  if (!path || security) return Fail(ERROR_INVALID_PARAMETER);
  const std::string linuxPath = Platform::ToLinuxPath(path);
  if (linuxPath.empty()) return FALSE;
  if (mkdir(linuxPath.c_str(), 0777) == 0) return TRUE;
  if (errno == EEXIST) return Fail(ERROR_ALREADY_EXISTS);
  // For mkdir ENOENT can only concern the folders above, since the new one is not expected to
  // exist.
  return Fail(errno == ENOENT ? ERROR_PATH_NOT_FOUND : Platform::ErrorOf(errno));
}

BOOL RemoveDirectoryW(LPCWSTR path) {
  if (!path) return Fail(ERROR_INVALID_PARAMETER);
  const std::string linuxPath = Platform::ToLinuxPath(path);
  if (linuxPath.empty()) return FALSE;
  if (rmdir(linuxPath.c_str()) == 0) return TRUE;
  if (errno == ENOTDIR) return Fail(ERROR_DIRECTORY);
  if (errno == EEXIST) return Fail(ERROR_DIR_NOT_EMPTY);
  return Fail(ErrorOfPath(errno, linuxPath));
}

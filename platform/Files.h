// Files, folders and drives under their usual paths.
//
// C: is a private folder in the user's data folder, Z: is the whole Linux file system. Further
// drives come from the environment: QUADRANE_DRIVES="D=/media/photos:E=/srv/scans". Names are found
// whatever their case, and no path leaves its drive by "..".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/Types.h"

struct FILETIME {  // 100-nanosecond steps since 1601
  DWORD dwLowDateTime;
  DWORD dwHighDateTime;
};

// ---- Files --------------------------------------------------------------------------------------

inline const HANDLE INVALID_HANDLE_VALUE = reinterpret_cast<HANDLE>(static_cast<INT_PTR>(-1));

inline constexpr DWORD GENERIC_READ = 0x80000000;
inline constexpr DWORD GENERIC_WRITE = 0x40000000;

inline constexpr DWORD FILE_SHARE_READ = 1;
inline constexpr DWORD FILE_SHARE_WRITE = 2;
inline constexpr DWORD FILE_SHARE_DELETE = 4;

inline constexpr DWORD CREATE_NEW = 1;         // fails when it exists
inline constexpr DWORD CREATE_ALWAYS = 2;      // emptied when it exists
inline constexpr DWORD OPEN_EXISTING = 3;      // fails when it does not exist
inline constexpr DWORD OPEN_ALWAYS = 4;        // made when it does not exist
inline constexpr DWORD TRUNCATE_EXISTING = 5;  // fails when it does not exist, else emptied

inline constexpr DWORD FILE_ATTRIBUTE_READONLY = 0x1;
inline constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
inline constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
inline constexpr DWORD FILE_FLAG_RANDOM_ACCESS = 0x10000000;
// With CREATE_NEW only. The file's name goes at once, so that it never outlives the program.
inline constexpr DWORD FILE_FLAG_DELETE_ON_CLOSE = 0x04000000;

inline constexpr DWORD INVALID_FILE_SIZE = 0xFFFFFFFF;
inline constexpr DWORD INVALID_SET_FILE_POINTER = 0xFFFFFFFF;
inline constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;

inline constexpr DWORD FILE_BEGIN = 0;
inline constexpr DWORD FILE_CURRENT = 1;
inline constexpr DWORD FILE_END = 2;

// Sharing holds between all programs of the platform, not only within this one. The two *_ALWAYS
// forms leave ERROR_ALREADY_EXISTS behind when the file was there before, and else no error.
// `security` and `model` are null.
HANDLE CreateFileW(LPCWSTR path, DWORD access, DWORD share, void* security, DWORD disposition,
                   DWORD attributes, HANDLE model);
BOOL CloseHandle(HANDLE file);

// `overlapped` is null. Reading at the end succeeds with 0 bytes; writing is whole or fails.
BOOL ReadFile(HANDLE file, void* buffer, DWORD count, DWORD* done, void* overlapped);
BOOL WriteFile(HANDLE file, const void* buffer, DWORD count, DWORD* done, void* overlapped);
BOOL FlushFileBuffers(HANDLE file);

// Both answer the low half, and take or give the high one when `high` is not null.
DWORD SetFilePointer(HANDLE file, LONG distance, LONG* high, DWORD origin);
DWORD GetFileSize(HANDLE file, DWORD* high);
BOOL SetEndOfFile(HANDLE file);  // at the file pointer

// ---- Names in folders ---------------------------------------------------------------------------

struct WIN32_FILE_ATTRIBUTE_DATA {
  DWORD dwFileAttributes;
  FILETIME ftCreationTime;
  FILETIME ftLastAccessTime;
  FILETIME ftLastWriteTime;
  DWORD nFileSizeHigh;
  DWORD nFileSizeLow;
};
enum GET_FILEEX_INFO_LEVELS { GetFileExInfoStandard };

DWORD GetFileAttributesW(LPCWSTR path);
BOOL GetFileAttributesExW(LPCWSTR path, GET_FILEEX_INFO_LEVELS level, void* data);
BOOL DeleteFileW(LPCWSTR path);

inline constexpr DWORD MOVEFILE_REPLACE_EXISTING = 1;
// Within a drive, and always with that flag: the new name has the old file or the new one at any
// time.
BOOL MoveFileExW(LPCWSTR from, LPCWSTR to, DWORD flags);

BOOL CreateDirectoryW(LPCWSTR path, void* security);  // only the last folder of the path
BOOL RemoveDirectoryW(LPCWSTR path);

// ---- Well-known folders -------------------------------------------------------------------------

// These four answer the length without the end mark; when the buffer is too small, the size that is
// needed with it.
UINT GetSystemDirectoryW(LPWSTR buffer, UINT size);
UINT GetWindowsDirectoryW(LPWSTR buffer, UINT size);
DWORD GetTempPathW(DWORD size, LPWSTR buffer);  // private to the user; ends with a backslash
DWORD GetCurrentDirectoryW(DWORD size, LPWSTR buffer);

inline constexpr int CSIDL_APPDATA = 26;
inline constexpr int CSIDL_LOCAL_APPDATA = 28;
inline constexpr int CSIDL_COMMON_APPDATA = 35;
inline constexpr int CSIDL_PROGRAM_FILES = 38;
inline constexpr int CSIDL_PROGRAM_FILES_COMMON = 43;

// `path` holds MAX_PATH characters. False when the folder does not exist and `create` is not set.
BOOL SHGetSpecialFolderPathW(HWND owner, LPWSTR path, int folder, BOOL create);

// ---- Drives -------------------------------------------------------------------------------------

inline constexpr UINT DRIVE_UNKNOWN = 0;
inline constexpr UINT DRIVE_NO_ROOT_DIR = 1;
inline constexpr UINT DRIVE_REMOVABLE = 2;
inline constexpr UINT DRIVE_FIXED = 3;
inline constexpr UINT DRIVE_REMOTE = 4;
inline constexpr UINT DRIVE_CDROM = 5;

inline constexpr UINT SEM_FAILCRITICALERRORS = 1;

DWORD GetLogicalDrives();          // bit 0 is A:
UINT GetDriveTypeW(LPCWSTR root);  // null: the current drive
BOOL GetDiskFreeSpaceW(LPCWSTR root, DWORD* sectorsPerCluster, DWORD* bytesPerSector,
                       DWORD* freeClusters, DWORD* totalClusters);
BOOL GetVolumeInformationW(LPCWSTR root, LPWSTR label, DWORD labelSize, DWORD* serial,
                           DWORD* longestName, DWORD* flags, LPWSTR system, DWORD systemSize);
UINT SetErrorMode(UINT mode);  // answers the former one

namespace Platform {

// A Linux path as a path of this platform, and back. Every file has one, and the way back gives the
// same file. ToLinuxPath answers an empty text for a path that names nothing, with the last error.
std::u16string FromLinuxPath(std::string_view path);
std::string ToLinuxPath(std::u16string_view path);

struct Drive {
  std::string root;  // a Linux folder
  UINT type = DRIVE_FIXED;
  std::u16string label = {};
  std::uint64_t capacity = 0;  // in bytes, where it shall seem smaller than it is; else 0
};
void SetDrive(char letter, const Drive& drive);
void RemoveDrive(char letter);

}  // namespace Platform

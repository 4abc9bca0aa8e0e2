/*
 * Checks Win32 calls for files, folders, paths and drives that work on Linux files underneath. The
 * tests also prepare and inspect these files from the Linux side, with streams, chmod and stat on
 * names from ToLinuxPath, so that a result does not rest on the calls under test alone. A refusal
 * shows in the return value and its reason in GetLastError, which has to be read before another
 * call replaces it. Files outlast the step that made them, so the order of steps within a test
 * matters.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "platform/Kernel.h"

namespace {

constexpr DWORD kReadWrite = GENERIC_READ | GENERIC_WRITE;

// The folder comes with a backslash at its end, so the name can follow directly.
std::u16string TempPath(std::u16string_view name) {
  char16_t folder[MAX_PATH];
  const DWORD length = GetTempPathW(MAX_PATH, folder);
  return std::u16string(folder, length) + std::u16string(name);
}

HANDLE Open(const std::u16string& path, DWORD access, DWORD share, DWORD disposition) {
  return CreateFileW(path.c_str(), access, share, nullptr, disposition, FILE_ATTRIBUTE_NORMAL,
                     nullptr);
}

// Writes from the Linux side, past CreateFileW and its sharing rules. The stream is a temporary,
// so the file is written and closed when the statement ends.
void WriteText(const std::u16string& path, std::string_view text) {
  std::ofstream(Platform::ToLinuxPath(path), std::ios::binary) << text;
}

// Goes past the sharing rules too, so it can read a file that is held open without sharing. A
// missing file gives "", the same as an empty one.
std::string ReadText(const std::u16string& path) {
  std::ifstream file(Platform::ToLinuxPath(path), std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

TEST(Files, MovingReplacesWhatMayBeReplaced) {
  const std::u16string from = TempPath(u"move-from.txt"), to = TempPath(u"move-to.txt");
  WriteText(from, "new");
  WriteText(to, "old");
  const auto move = [&] {
    return MoveFileExW(from.c_str(), to.c_str(), MOVEFILE_REPLACE_EXISTING);
  };
  // Linux itself would rename over a file without write permission, since there the folder's
  // permission counts; the refusal has to come from MoveFileExW.
  chmod(Platform::ToLinuxPath(to).c_str(), 0444);
  EXPECT_FALSE(move());
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  // Writable again, or the next refusal would be about access and not about the open handle.
  chmod(Platform::ToLinuxPath(to).c_str(), 0644);
  const HANDLE reader = Open(to, GENERIC_READ, FILE_SHARE_READ, OPEN_EXISTING);
  EXPECT_FALSE(move());
  EXPECT_EQ(GetLastError(), ERROR_SHARING_VIOLATION);
  CloseHandle(reader);
  EXPECT_EQ(ReadText(to), "old");
  EXPECT_TRUE(move());
  EXPECT_EQ(ReadText(to), "new");
  EXPECT_EQ(GetFileAttributesW(from.c_str()), INVALID_FILE_ATTRIBUTES);
  EXPECT_FALSE(move());
  EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
  EXPECT_TRUE(DeleteFileW(to.c_str()));
}

TEST(Files, DispositionsMakeOpenEmptyOrRefuse) {
  struct Case {
    DWORD disposition;
    bool exists;
    DWORD error;  // of a refusal, or what a success leaves
    bool opens;
    const char* content;
  };
  // CREATE_ALWAYS and OPEN_ALWAYS succeed on an existing file and still leave
  // ERROR_ALREADY_EXISTS, by which a caller can tell an old file from a new one.
  constexpr Case kCases[] = {
      {CREATE_NEW, false, 0, true, ""},
      {CREATE_NEW, true, ERROR_FILE_EXISTS, false, "old"},
      {CREATE_ALWAYS, false, 0, true, ""},
      {CREATE_ALWAYS, true, ERROR_ALREADY_EXISTS, true, ""},
      {OPEN_EXISTING, false, ERROR_FILE_NOT_FOUND, false, ""},
      {OPEN_EXISTING, true, 0, true, "old"},
      {OPEN_ALWAYS, false, 0, true, ""},
      {OPEN_ALWAYS, true, ERROR_ALREADY_EXISTS, true, "old"},
      {TRUNCATE_EXISTING, false, ERROR_FILE_NOT_FOUND, false, ""},
      {TRUNCATE_EXISTING, true, 0, true, ""},
  };
  const std::u16string path = TempPath(u"disposition.txt");
  for (const Case& c : kCases) {
    SCOPED_TRACE(std::to_string(c.disposition) + (c.exists ? " exists" : " missing"));
    // Brings each case back to a missing file. This needs the handle of the case before to be
    // closed, as an open file is not deleted.
    DeleteFileW(path.c_str());
    if (c.exists) WriteText(path, "old");
    // No case expects this value, so a success that fails to reset the error is noticed.
    SetLastError(77);
    const HANDLE file = Open(path, kReadWrite, 0, c.disposition);
    EXPECT_EQ(GetLastError(), c.error);
    ASSERT_EQ(file != INVALID_HANDLE_VALUE, c.opens);
    EXPECT_EQ(ReadText(path), c.content);
    if (c.opens) {
      EXPECT_TRUE(CloseHandle(file));
      EXPECT_FALSE(CloseHandle(file));
    }
  }
}

TEST(Files, SharingIsEnforced) {
  struct Case {
    DWORD firstAccess, firstShare, secondAccess, secondShare;
    bool opens;
  };
  constexpr DWORD kBoth = FILE_SHARE_READ | FILE_SHARE_WRITE;
  // Each handle must share what the other one accesses. In the second case the first handle shares
  // reading, but the second does not share the writing that the first one holds, and is refused.
  constexpr Case kCases[] = {
      {kReadWrite, FILE_SHARE_READ, GENERIC_READ, kBoth, true},
      {kReadWrite, FILE_SHARE_READ, GENERIC_READ, FILE_SHARE_READ, false},  // the first one writes
      {kReadWrite, FILE_SHARE_READ, kReadWrite, kBoth, false},
      {GENERIC_READ, FILE_SHARE_READ, GENERIC_READ, FILE_SHARE_READ, true},
      {GENERIC_READ, 0, GENERIC_READ, kBoth, false},
      {kReadWrite, kBoth, kReadWrite, kBoth, true},
  };
  const std::u16string path = TempPath(u"shared.txt");
  WriteText(path, "kept");
  for (const Case& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    const HANDLE first = Open(path, c.firstAccess, c.firstShare, OPEN_EXISTING);
    ASSERT_NE(first, INVALID_HANDLE_VALUE);
    const HANDLE second = Open(path, c.secondAccess, c.secondShare, OPEN_EXISTING);
    EXPECT_EQ(second != INVALID_HANDLE_VALUE, c.opens);
    if (!c.opens) {
      EXPECT_EQ(GetLastError(), ERROR_SHARING_VIOLATION);
    }
    // An open file is neither deleted nor emptied by others.
    EXPECT_FALSE(DeleteFileW(path.c_str()));
    EXPECT_EQ(GetLastError(), ERROR_SHARING_VIOLATION);
    // The refusal must come before the file is emptied, or the text read next would be gone.
    EXPECT_EQ(Open(path, GENERIC_WRITE, 0, CREATE_ALWAYS), INVALID_HANDLE_VALUE);
    EXPECT_EQ(ReadText(path), "kept");
    // A handle left open here would stand in the way of the next case and of the final deletion.
    CloseHandle(first);
    CloseHandle(second);
  }
  EXPECT_TRUE(DeleteFileW(path.c_str()));
}

TEST(Files, PointerSizeAndEnd) {
  const std::u16string path = TempPath(u"pointer.bin");
  const HANDLE file = Open(path, kReadWrite, 0, CREATE_ALWAYS);
  DWORD done = 0;
  ASSERT_TRUE(WriteFile(file, "0123456789", 10, &done, nullptr));
  EXPECT_EQ(done, 10u);
  // Ten bytes less four is position 6. The read asks for eight, gets the four that are left and
  // still succeeds.
  EXPECT_EQ(SetFilePointer(file, -4, nullptr, FILE_END), 6u);
  char text[8] = {};
  ASSERT_TRUE(ReadFile(file, text, 8, &done, nullptr));
  EXPECT_EQ(std::string(text, done), "6789");
  // At the end a read succeeds with no bytes; that is how a caller learns of the end.
  EXPECT_TRUE(ReadFile(file, text, 8, &done, nullptr));
  EXPECT_EQ(done, 0u);

  EXPECT_EQ(SetFilePointer(file, -1, nullptr, FILE_BEGIN), INVALID_SET_FILE_POINTER);
  EXPECT_EQ(GetLastError(), ERROR_NEGATIVE_SEEK);
  // The refused move has left the pointer at 10, where reading stopped.
  EXPECT_EQ(SetFilePointer(file, 0, nullptr, FILE_CURRENT), 10u);
  EXPECT_EQ(GetLastError(), ERROR_SUCCESS);

  // A true low half that looks like a failure leaves no error.
  LONG high = 1;
  SetLastError(77);
  // The high half 1 and the low half 0xFFFFFFFF make position 0x1FFFFFFFF. The low half equals
  // INVALID_SET_FILE_POINTER, so only the last error, reset from 77, tells it from a failure.
  EXPECT_EQ(SetFilePointer(file, -1, &high, FILE_BEGIN), 0xFFFFFFFFu);
  EXPECT_EQ(high, 1);
  EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
  // The pointer's position becomes the size, so GetFileSize meets the same ambiguous low half.
  ASSERT_TRUE(SetEndOfFile(file));
  DWORD sizeHigh = 0;
  SetLastError(77);
  EXPECT_EQ(GetFileSize(file, &sizeHigh), 0xFFFFFFFFu);
  EXPECT_EQ(sizeHigh, 1u);
  EXPECT_EQ(GetLastError(), ERROR_SUCCESS);
  // One further is 0x200000000, which does not fit into 32 bits; without a place for the high half
  // the move is refused.
  EXPECT_EQ(SetFilePointer(file, 1, nullptr, FILE_CURRENT), INVALID_SET_FILE_POINTER);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  CloseHandle(file);

  const HANDLE reader = Open(path, GENERIC_READ, FILE_SHARE_READ, OPEN_EXISTING);
  EXPECT_FALSE(WriteFile(reader, "x", 1, &done, nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  CloseHandle(reader);
  EXPECT_EQ(GetFileSize(reader, nullptr), INVALID_FILE_SIZE);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
  DeleteFileW(path.c_str());
}

// A limit on the size of files stands for a full disk.
[[noreturn]] void WriteBeyondLimit() {
  // With the signal ignored, a write beyond the limit fails with an error and does not end the
  // process.
  signal(SIGXFSZ, SIG_IGN);
  const HANDLE file = Open(TempPath(u"full.bin"), kReadWrite, 0, CREATE_ALWAYS);
  // Of the 1500 bytes 1000 would fit. The hard limit is lowered too and cannot be raised again
  // without privileges, so this belongs in the child process of a death test.
  const rlimit limit{1000, 1000};
  setrlimit(RLIMIT_FSIZE, &limit);
  const std::vector<char> data(1500);
  // Not 0 from the start, so that the 0 expected below must come from WriteFile: a write that fits
  // in part counts as none.
  DWORD done = 77;
  const bool written = WriteFile(file, data.data(), 1500, &done, nullptr);
  std::_Exit(!written && done == 0 && GetLastError() == ERROR_FILE_TOO_LARGE ? 0 : 1);
}

TEST(Files, WritesAreWholeOrFail) {
  EXPECT_EXIT(WriteBeyondLimit(), testing::ExitedWithCode(0), "");
}

TEST(Files, FoldersAttributesAndTimes) {
  const std::u16string folder = TempPath(u"Folder\\");
  const std::u16string file = folder + u"Read Only.txt";
  // A missing parent gives ERROR_PATH_NOT_FOUND for folders and files alike, unlike a missing last
  // part, which gives ERROR_FILE_NOT_FOUND.
  EXPECT_FALSE(CreateDirectoryW((folder + u"deeper").c_str(), nullptr));
  EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);
  EXPECT_EQ(Open(file, GENERIC_WRITE, 0, CREATE_ALWAYS), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);
  ASSERT_TRUE(CreateDirectoryW(folder.c_str(), nullptr));
  EXPECT_FALSE(CreateDirectoryW(folder.c_str(), nullptr));
  EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
  EXPECT_EQ(GetFileAttributesW(folder.c_str()), FILE_ATTRIBUTE_DIRECTORY);
  EXPECT_EQ(Open(folder, GENERIC_READ, 0, OPEN_EXISTING), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);

  WriteText(file, "12345");
  WIN32_FILE_ATTRIBUTE_DATA data;
  ASSERT_TRUE(GetFileAttributesExW(file.c_str(), GetFileExInfoStandard, &data));
  EXPECT_EQ(data.dwFileAttributes, FILE_ATTRIBUTE_NORMAL);
  EXPECT_EQ(data.nFileSizeLow, 5u);
  // A file time counts steps of 100 nanoseconds since 1601 in two halves: high times 2^32 plus
  // low, divided by 10^7, is seconds. It holds data by reference, so a call after a new query sees
  // the new time.
  const auto getSecondsSince1970 = [&data] {
    constexpr double kFrom1601To1970 = 11'644'473'600;
    return (data.ftLastWriteTime.dwHighDateTime * 0x1p32 + data.ftLastWriteTime.dwLowDateTime) /
               1e7 -
           kFrom1601To1970;
  };
  EXPECT_NEAR(getSecondsSince1970(), static_cast<double>(std::time(nullptr)), 5);
  // In nanoseconds since 1970 this would overflow a signed 64-bit number, which ends at about 9.2
  // billion seconds.
  constexpr std::time_t kFarFuture = 13'569'465'600;  // in the year 2400
  const timespec times[2] = {{kFarFuture, 0}, {kFarFuture, 0}};
  utimensat(AT_FDCWD, Platform::ToLinuxPath(file).c_str(), times, 0);
  ASSERT_TRUE(GetFileAttributesExW(file.c_str(), GetFileExInfoStandard, &data));
  EXPECT_EQ(getSecondsSince1970(), kFarFuture);

  // The attribute follows from the missing write permission. It also keeps DeleteFileW from a
  // removal that Linux would allow.
  chmod(Platform::ToLinuxPath(file).c_str(), 0444);
  EXPECT_EQ(GetFileAttributesW(file.c_str()), FILE_ATTRIBUTE_READONLY);
  EXPECT_EQ(Open(file, GENERIC_WRITE, 0, OPEN_EXISTING), INVALID_HANDLE_VALUE);
  EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
  EXPECT_FALSE(DeleteFileW(file.c_str()));
  EXPECT_FALSE(RemoveDirectoryW(folder.c_str()));
  EXPECT_EQ(GetLastError(), ERROR_DIR_NOT_EMPTY);
  chmod(Platform::ToLinuxPath(file).c_str(), 0644);
  EXPECT_TRUE(DeleteFileW(file.c_str()));
  EXPECT_TRUE(RemoveDirectoryW(folder.c_str()));
  EXPECT_EQ(GetFileAttributesW(folder.c_str()), INVALID_FILE_ATTRIBUTES);
}

TEST(Paths, NoPathLeavesItsDrive) {
  const std::string root = Platform::ToLinuxPath(u"C:\\");
  // However often ".." comes, it stops at the root of the drive. Slashes of both kinds separate
  // names, and the drive letter may be small.
  EXPECT_EQ(Platform::ToLinuxPath(u"c:\\..\\..\\etc/../../x.txt"), root + "x.txt");
  // Neither by characters that stand for bytes: here a slash and dots.
  EXPECT_EQ(Platform::ToLinuxPath(u"C:\\a\xF02F..\xF02F\xF02E\xF02E").find("/../"),
            std::string::npos);
  // A star, a second colon, a quote and a digit for a drive are refused with an empty path.
  for (const char16_t* path : {u"C:\\a*b", u"C:\\a:b", u"C:\\a\"b", u"1:\\a"}) {
    EXPECT_EQ(Platform::ToLinuxPath(path), "");
    EXPECT_EQ(GetLastError(), ERROR_INVALID_NAME);
  }
  EXPECT_EQ(GetFileAttributesW(u"\\\\server\\share\\file"), INVALID_FILE_ATTRIBUTES);
  EXPECT_EQ(GetLastError(), ERROR_BAD_NETPATH);
  EXPECT_EQ(GetFileAttributesW(u"Q:\\file"), INVALID_FILE_ATTRIBUTES);
  EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);
}

TEST(Paths, EveryLinuxNameComesBack) {
  const std::string folder = std::filesystem::temp_directory_path() / "names-of-files";
  std::filesystem::create_directories(folder);
  // Linux allows these names, though some hold signs that Windows forbids, bytes that are not
  // UTF-8, or a dot at the end.
  for (const char* name : {"plain", "Grüße 😀.png", "back\\slash", "a:b?", "\xFF\xC3 broken",
                           "\xEF\x80\xAF", "tab\tname", "dot."}) {
    const std::string path = folder + "/" + name;
    std::ofstream(path) << name;
    const std::u16string platformPath = Platform::FromLinuxPath(path);
    EXPECT_TRUE(platformPath.starts_with(u"Z:\\"));
    // Looks at the last part only, as the drive brings a colon of its own.
    EXPECT_EQ(platformPath.substr(platformPath.rfind(u'\\') + 1).find_first_of(u":?*"),
              std::u16string::npos);
    // The same bytes must return, so whatever replaces a forbidden sign has to be reversible.
    EXPECT_EQ(Platform::ToLinuxPath(platformPath), path);
    EXPECT_NE(GetFileAttributesW(platformPath.c_str()), INVALID_FILE_ATTRIBUTES);
  }
  std::filesystem::remove_all(folder);

  const std::u16string own = TempPath(u"x");
  EXPECT_EQ(Platform::FromLinuxPath(Platform::ToLinuxPath(own)), own);
  EXPECT_EQ(Platform::ToLinuxPath(Platform::FromLinuxPath("here.png")),
            std::filesystem::current_path().string() + "/here.png");
}

TEST(Paths, CaseIsIgnoredUnlessANameMatchesExactly) {
  const std::u16string folder = TempPath(u"Mixed");
  CreateDirectoryW(folder.c_str(), nullptr);
  WriteText(folder + u"\\Ünïcode.TXT", "first");
  EXPECT_EQ(ReadText(TempPath(u"MIXED/ÜNÏCODE.txt")), "first");
  WriteText(folder + u"\\new.txt", "second");
  // The name is added after the conversion. WriteText would convert it too and, with case ignored,
  // find new.txt and overwrite it.
  std::ofstream(Platform::ToLinuxPath(folder) + "/NEW.txt") << "third";
  EXPECT_EQ(ReadText(TempPath(u"mixed\\new.txt")), "second");
  EXPECT_EQ(ReadText(TempPath(u"mixed\\NEW.txt")), "third");
  std::filesystem::remove_all(Platform::ToLinuxPath(folder));
}

TEST(Drives, AreListedWithTheirKindRoomAndLabel) {
  // Bit 0 stands for A, so bits 2 and 25 are C and Z.
  EXPECT_EQ(GetLogicalDrives(), 1u << 2 | 1u << 25);
  EXPECT_EQ(GetDriveTypeW(u"C:\\"), DRIVE_FIXED);
  EXPECT_EQ(GetDriveTypeW(u"A:\\"), DRIVE_NO_ROOT_DIR);

  Platform::SetDrive(
      'A', {.root = "/tmp", .type = DRIVE_REMOVABLE, .label = u"DISK 1", .capacity = 1'474'560});
  EXPECT_EQ(GetDriveTypeW(u"a:\\"), DRIVE_REMOVABLE);
  DWORD sectors, bytes, freeClusters, clusters;
  ASSERT_TRUE(GetDiskFreeSpaceW(u"A:\\", &sectors, &bytes, &freeClusters, &clusters));
  // The three factors must give the capacity exactly, as 1 * 512 * 2880 would. The first is
  // widened so that the product is worked out in 64 bits.
  EXPECT_EQ(std::uint64_t{sectors} * bytes * clusters, 1'474'560u);
  char16_t label[16];
  ASSERT_TRUE(GetVolumeInformationW(u"A:\\", label, 16, nullptr, nullptr, nullptr, nullptr, 0));
  EXPECT_EQ(std::u16string(label), u"DISK 1");
  // The drive stays until it is removed, and would show in a later list of drives.
  Platform::RemoveDrive('A');
  EXPECT_FALSE(GetDiskFreeSpaceW(u"A:\\", &sectors, &bytes, &freeClusters, &clusters));
}

TEST(Drives, WellKnownFoldersAreThereAndPrivate) {
  char16_t path[MAX_PATH];
  for (int folder : {CSIDL_APPDATA, CSIDL_LOCAL_APPDATA, CSIDL_COMMON_APPDATA, CSIDL_PROGRAM_FILES,
                     CSIDL_PROGRAM_FILES_COMMON}) {
    ASSERT_TRUE(SHGetSpecialFolderPathW(nullptr, path, folder, TRUE));
    EXPECT_EQ(GetFileAttributesW(path), FILE_ATTRIBUTE_DIRECTORY);
  }
  const UINT length = GetSystemDirectoryW(path, MAX_PATH);
  EXPECT_EQ(std::u16string(path), u"C:\\Windows\\System32");
  // The path has 19 units. A buffer of 19 has no room for the terminator, so the call returns the
  // size it needs, 20.
  EXPECT_EQ(GetSystemDirectoryW(path, length), length + 1);

  ASSERT_TRUE(std::u16string(path, GetTempPathW(MAX_PATH, path)).ends_with(u"\\Temp\\"));
  struct stat status;
  ASSERT_EQ(stat(Platform::ToLinuxPath(path).c_str(), &status), 0);
  // Only the owner may enter, read or write: 0700 leaves nothing to the group and others.
  EXPECT_EQ(status.st_mode & 0777, 0700u);
  EXPECT_EQ(status.st_uid, getuid());
}

}  // namespace

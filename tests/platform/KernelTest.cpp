/*
 * Calls the platform's system functions directly, without any window, and checks results, error
 * codes and the contents of buffers. Most tests keep to their own handles and memory. The system
 * version and the clock are settings beyond a single test, so the version test ends on 6.1 and the
 * virtual clock is switched on only in a process of its own. The registry test writes under one
 * handle, closes it and reads back under another.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <string>
#include <thread>

#include "platform/Clock.h"
#include "platform/Kernel.h"
#include "platform/Text.h"

namespace {

TEST(Kernel, LastErrorBelongsToItsThread) {
  SetLastError(5);
  // Joined at once, so the other thread's 6 is certainly set before this thread's error is read.
  std::thread([] { SetLastError(6); }).join();
  EXPECT_EQ(GetLastError(), 5u);
}

TEST(Kernel, ErrorsHaveTexts) {
  char16_t text[256];
  for (DWORD code : {2u, 3u, 5u, 14u, 15u, 32u, 38u, 112u, 267u}) {
    const DWORD length =
        FormatMessageW(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, code, 0x400, text, 256, nullptr);
    EXPECT_GT(length, 10u);
    EXPECT_EQ(std::u16string(text).size(), length);
    char ansi[256];
    // The byte count can equal the count of wide characters only because these texts take one byte
    // per character.
    EXPECT_EQ(FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, code, 0x400, ansi, 256, nullptr),
              length);
    EXPECT_EQ(Platform::ToUtf8(text), ansi);
  }
  EXPECT_EQ(FormatMessageW(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, 99999, 0x400, text, 256, nullptr),
            0u);
  EXPECT_EQ(GetLastError(), ERROR_MR_MID_NOT_FOUND);
  // A text that doesn't fit yields 0, not a shortened text. This one has more than 10 characters,
  // as checked above.
  EXPECT_EQ(FormatMessageW(FORMAT_MESSAGE_FROM_SYSTEM, nullptr, 2, 0x400, text, 5, nullptr), 0u);
}

TEST(Kernel, HeapKnowsItsSizes) {
  const HANDLE heap = GetProcessHeap();
  auto* memory = static_cast<char*>(HeapAlloc(heap, HEAP_ZERO_MEMORY, 13));
  EXPECT_EQ(HeapSize(heap, 0, memory), 13u);
  EXPECT_EQ(std::count(memory, memory + 13, 0), 13);
  std::strcpy(memory, "kept");
  // Growing keeps the old contents and clears what is added, up to the last byte.
  memory = static_cast<char*>(HeapReAlloc(heap, HEAP_ZERO_MEMORY, memory, 100'000));
  EXPECT_EQ(HeapSize(heap, 0, memory), 100'000u);
  EXPECT_STREQ(memory, "kept");
  EXPECT_EQ(memory[99'999], 0);
  // As an unsigned size, -8 lies just below the largest value, where adding a few bytes would wrap
  // round to a small request. It must fail and leave the old block usable.
  EXPECT_EQ(HeapReAlloc(heap, 0, memory, static_cast<SIZE_T>(-8)), nullptr);
  EXPECT_STREQ(memory, "kept");
  HeapFree(heap, 0, memory);

  MEMORYSTATUS status;
  GlobalMemoryStatus(&status);
  EXPECT_GT(status.dwTotalPhys, std::size_t{64} << 20);
  EXPECT_LE(status.dwAvailPhys, status.dwTotalPhys);
}

TEST(Kernel, CriticalSectionsAreRecursiveAndExclusive) {
  CRITICAL_SECTION section;
  InitializeCriticalSection(&section);
  int count = 0;
  const auto work = [&] {
    for (int i = 0; i < 20'000; ++i) {
      EnterCriticalSection(&section);
      // Entering twice would hang if the section weren't recursive. The counter isn't atomic, so a
      // total below 2 x 20,000 would show that both threads had been inside at once.
      EnterCriticalSection(&section);
      ++count;
      LeaveCriticalSection(&section);
      LeaveCriticalSection(&section);
    }
  };
  std::thread other(work);
  work();
  other.join();
  EXPECT_EQ(count, 40'000);
  DeleteCriticalSection(&section);
}

TEST(Kernel, VersionAnswersBothRecords) {
  OSVERSIONINFOEXW version{};
  // The extended record has 284 bytes, the plain one 276: five numbers of 4 bytes and 128
  // characters of 2. Any other size, such as 10, is refused.
  version.dwOSVersionInfoSize = 284;
  ASSERT_TRUE(GetVersionExW(&version));
  EXPECT_EQ(version.dwPlatformId, VER_PLATFORM_WIN32_NT);
  EXPECT_GE(version.dwMajorVersion * 10 + version.dwMinorVersion, 51u);
  Platform::SetSystemVersion(VER_PLATFORM_WIN32_NT, 5, 0);
  version.dwOSVersionInfoSize = 276;
  ASSERT_TRUE(GetVersionExW(&version));
  EXPECT_EQ(version.dwMajorVersion, 5u);
  Platform::SetSystemVersion(VER_PLATFORM_WIN32_NT, 6, 1);
  version.dwOSVersionInfoSize = 10;
  EXPECT_FALSE(GetVersionExW(&version));
}

TEST(Kernel, SleepPassesTime) {
  const DWORD start = GetTickCount();
  Sleep(15);
  // One millisecond of tolerance. The unsigned difference stays right even if the counter wraps.
  EXPECT_GE(GetTickCount() - start, 14u);
  EXPECT_LT(GetTickCount() - start, 5000u);
}

std::uint64_t SystemTime() {
  FILETIME time;
  GetSystemTimeAsFileTime(&time);
  // Widened before the shift, since a 32-bit value can't be shifted by 32.
  return static_cast<std::uint64_t>(time.dwHighDateTime) << 32 | time.dwLowDateTime;
}

[[noreturn]] void RunVirtualClock() {
  Platform::UseVirtualClock();
  const DWORD start = GetTickCount();
  const std::uint64_t before = SystemTime();
  // Real time passes here, past the platform's Sleep, and the virtual clock must not notice.
  std::this_thread::sleep_for(std::chrono::milliseconds(5));
  const bool stands = start && GetTickCount() == start && SystemTime() == before;
  Sleep(3'600'000);
  // An hour is 3,600,000 milliseconds, or 36,000,000,000 units of 100 nanoseconds in a FILETIME.
  const bool moves = GetTickCount() == start + 3'600'000 && SystemTime() - before == 36'000'000'000;
  std::_Exit(stands && moves ? 0 : 1);
}

TEST(Kernel, TheVirtualClockMovesOnlyWhenSomebodyWaits) {
  // The clock is switched in a child process, which reports through its exit code, so the other
  // tests keep real time.
  EXPECT_EXIT(RunVirtualClock(), testing::ExitedWithCode(0), "");
}

TEST(Registry, ValuesOutliveTheirKeyHandles) {
  HKEY key = nullptr;
  EXPECT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, u"Software\\Maker", 0, KEY_ALL_ACCESS, &key), 2);
  DWORD disposition = 0;
  // Creates the missing parent on the way. The names and data hold tabs, line breaks, percent
  // signs and a zero byte, all of which must come back unchanged.
  ASSERT_EQ(RegCreateKeyExW(HKEY_CURRENT_USER, u"Software\\Maker\\Größe\t%", 0, nullptr,
                            REG_OPTION_NON_VOLATILE, KEY_ALL_ACCESS, nullptr, &key, &disposition),
            0);
  EXPECT_EQ(disposition, 1u);
  const BYTE bytes[] = {0, 255, '\n', '\t', 7};
  EXPECT_EQ(RegSetValueExW(key, u"State %41\n", 0, REG_BINARY, bytes, 5), 0);
  // A null name means the key's default value, read below under the empty name.
  EXPECT_EQ(RegSetValueExW(key, nullptr, 0, REG_BINARY, nullptr, 0), 0);
  EXPECT_EQ(RegCloseKey(key), 0);
  EXPECT_EQ(RegCloseKey(key), static_cast<LONG>(ERROR_INVALID_HANDLE));

  // In another case.
  ASSERT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, u"software\\MAKER\\grÖße\t%", 0, KEY_ALL_ACCESS, &key),
            0);
  DWORD type = 0, size = 0;
  EXPECT_EQ(RegQueryValueExW(key, u"STATE %41\n", nullptr, &type, nullptr, &size), 0);
  EXPECT_EQ(type, REG_BINARY);
  ASSERT_EQ(size, 5u);
  BYTE read[5] = {};
  // One byte too few: the call fails but stores the needed 5, so the next one can use the size as
  // it is.
  size = 4;
  EXPECT_EQ(RegQueryValueExW(key, u"State %41\n", nullptr, nullptr, read, &size),
            static_cast<LONG>(ERROR_MORE_DATA));
  EXPECT_EQ(size, 5u);
  EXPECT_EQ(RegQueryValueExW(key, u"State %41\n", nullptr, nullptr, read, &size), 0);
  EXPECT_EQ(std::memcmp(read, bytes, 5), 0);
  EXPECT_EQ(RegQueryValueExW(key, u"", nullptr, nullptr, read, &size), 0);
  EXPECT_EQ(size, 0u);
  EXPECT_EQ(RegQueryValueExW(key, u"none", nullptr, nullptr, nullptr, &size), 2);
  RegCloseKey(key);
}

}  // namespace

// Memory, locks, time and version.
#include <sys/sysinfo.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <new>
#include <thread>

#include "platform/Clock.h"
#include "platform/system/Disk.h"
#include "platform/system/Failure.h"

using Platform::Fail;

// ---- Memory -------------------------------------------------------------------------------------

namespace {

// Only its address counts: GetProcessHeap hands it out as the handle, and the heap calls below
// ignore the handle they are given.
char processHeap;

// Stands before each block, which keeps malloc's alignment.
struct alignas(std::max_align_t) BlockHeader {
  // The size the caller asked for, without the header. HeapSize reports it, and HeapReAlloc needs
  // it to find where the new bytes begin.
  SIZE_T size;
};

BlockHeader* HeaderOf(void* memory) { return static_cast<BlockHeader*>(memory) - 1; }

}  // namespace

HANDLE GetProcessHeap() { return &processHeap; }

void* HeapAlloc(HANDLE, DWORD flags, SIZE_T bytes) {
  const SIZE_T whole = bytes + sizeof(BlockHeader);
  // With a 16-byte header, a request within 16 bytes of the largest SIZE_T wraps round to a small
  // sum, and malloc would hand out a block far too short.
  if (whole < bytes) return nullptr;
  void* memory = flags & HEAP_ZERO_MEMORY ? std::calloc(whole, 1) : std::malloc(whole);
  if (!memory) return nullptr;
  return new (memory) BlockHeader{bytes} + 1;
}

void* HeapReAlloc(HANDLE, DWORD flags, void* memory, SIZE_T bytes) {
  const SIZE_T whole = bytes + sizeof(BlockHeader);
  if (!memory || whole < bytes) return nullptr;
  // Must be read before realloc, which may free the old block. When realloc fails, the old block
  // stays valid and still belongs to the caller.
  const SIZE_T former = HeaderOf(memory)->size;
  auto* header = static_cast<BlockHeader*>(std::realloc(HeaderOf(memory), whole));
  if (!header) return nullptr;
  header->size = bytes;
  auto* moved = reinterpret_cast<BYTE*>(header + 1);
  // Growing from 100 to 160 bytes clears bytes 100 to 159; the first 100 keep their content.
  if (flags & HEAP_ZERO_MEMORY && bytes > former) std::memset(moved + former, 0, bytes - former);
  return moved;
}

BOOL HeapFree(HANDLE, DWORD, void* memory) {
  if (memory) std::free(HeaderOf(memory));
  return TRUE;
}

SIZE_T HeapSize(HANDLE, DWORD, const void* memory) {
  return memory ? (static_cast<const BlockHeader*>(memory) - 1)->size : static_cast<SIZE_T>(-1);
}

void GlobalMemoryStatus(MEMORYSTATUS* status) {
  // Zeroed, so that a failing sysinfo leaves a total of 0, which is tested below before the
  // division. The load needs no unit: 2000 free of 8000 gives 100 - 25 = 75.
  struct sysinfo info {};
  sysinfo(&info);
  const SIZE_T unit = info.mem_unit;
  constexpr SIZE_T kAddressSpace = SIZE_T{1} << 47;
  *status = {.dwLength = sizeof(MEMORYSTATUS),
             .dwMemoryLoad =
                 info.totalram ? static_cast<DWORD>(100 - info.freeram * 100 / info.totalram) : 0,
             .dwTotalPhys = info.totalram * unit,
             .dwAvailPhys = info.freeram * unit,
             .dwTotalPageFile = (info.totalram + info.totalswap) * unit,
             .dwAvailPageFile = (info.freeram + info.freeswap) * unit,
             .dwTotalVirtual = kAddressSpace,
             .dwAvailVirtual = kAddressSpace};
}

// ---- Locks --------------------------------------------------------------------------------------

void InitializeCriticalSection(CRITICAL_SECTION* section) {
  section->mutex = new std::recursive_mutex;  // DeleteCriticalSection frees it
}

void DeleteCriticalSection(CRITICAL_SECTION* section) {
  delete section->mutex;
  section->mutex = nullptr;
}

// The mutex is recursive, so a thread that holds it may enter again and must leave as many times.
// The section must have been initialized and not yet deleted.
void EnterCriticalSection(CRITICAL_SECTION* section) { section->mutex->lock(); }
void LeaveCriticalSection(CRITICAL_SECTION* section) { section->mutex->unlock(); }

// ---- Time, process and version ------------------------------------------------------------------

DWORD GetTickCount() { return static_cast<DWORD>(Platform::ClockMilliseconds()); }

void Sleep(DWORD milliseconds) {
  if (milliseconds) {
    Platform::PassTime(milliseconds);
  } else {
    std::this_thread::yield();
  }
}

// Both branches count in steps of 100 nanoseconds from 1970: milliseconds times 10'000, or
// nanoseconds divided by 100.
void GetSystemTimeAsFileTime(FILETIME* time) {
  // The virtual clock's day is fixed, so that a scripted run writes the same files every time.
  constexpr std::uint64_t kVirtualDay = 1'577'836'800'000;  // 1 January 2020, in milliseconds
  *time = Platform::IsClockVirtual()
              ? Platform::FileTimeOf((kVirtualDay + Platform::ClockMilliseconds()) * 10'000)
              : Platform::FileTimeOf(std::chrono::duration_cast<std::chrono::nanoseconds>(
                                         std::chrono::system_clock::now().time_since_epoch())
                                         .count() /
                                     100);
}

DWORD GetCurrentProcessId() { return static_cast<DWORD>(getpid()); }
DWORD GetCurrentThreadId() { return static_cast<DWORD>(gettid()); }

namespace {

// What GetVersionExW reports until SetSystemVersion replaces it: NT 6.1, the number of Windows 7.
struct SystemVersion {
  DWORD platformId = VER_PLATFORM_WIN32_NT;
  DWORD major = 6;
  DWORD minor = 1;
};
SystemVersion systemVersion;

}  // namespace

void Platform::SetSystemVersion(DWORD platformId, DWORD major, DWORD minor) {
  systemVersion = {platformId, major, minor};
}

BOOL GetVersionExW(OSVERSIONINFOW* version) {
  // The caller's size field tells which of the two structures was passed. It is saved here because
  // clearing the structure wipes it, and is written back below; with another size the call fails
  // and leaves the structure untouched.
  const DWORD size = version->dwOSVersionInfoSize;
  if (size == sizeof(OSVERSIONINFOEXW)) {
    *static_cast<OSVERSIONINFOEXW*>(version) = {};
    static_cast<OSVERSIONINFOEXW*>(version)->wProductType = 1;  // a workstation
  } else if (size == sizeof(OSVERSIONINFOW)) {
    *version = {};
  } else {
    return Fail(ERROR_INSUFFICIENT_BUFFER);
  }
  version->dwOSVersionInfoSize = size;
  version->dwMajorVersion = systemVersion.major;
  version->dwMinorVersion = systemVersion.minor;
  version->dwPlatformId = systemVersion.platformId;
  return TRUE;
}

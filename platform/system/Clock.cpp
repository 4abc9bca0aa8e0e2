#include "platform/Clock.h"

#include <chrono>
#include <thread>

namespace Platform {
namespace {

// The virtual clock starts away from 0, which callers take for "no time yet".
constexpr std::uint64_t kVirtualStart = 1'000'000;

bool isVirtual = false;
std::uint64_t virtualNow = kVirtualStart;

}  // namespace

void UseVirtualClock() { isVirtual = true; }

bool IsClockVirtual() { return isVirtual; }

std::uint64_t ClockMilliseconds() {
  if (isVirtual) return virtualNow;
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return static_cast<std::uint64_t>(
      std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

void PassTime(std::uint64_t milliseconds) {
  if (isVirtual) {
    virtualNow += milliseconds;
  } else {
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
  }
}

}  // namespace Platform

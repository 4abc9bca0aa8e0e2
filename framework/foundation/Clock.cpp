#include "framework/foundation/Clock.h"

#include <algorithm>
#include <cmath>

#include "framework/foundation/Numeric.h"
#include "platform/Kernel.h"
#include "platform/Windows.h"

namespace Vantor {

double GetTickSeconds() { return GetTickCount() / 1000.0; }
double MessageTimeSeconds(const MSG& message) { return message.time / 1000.0; }

double GetSecondsBetween(double from, double to) {
  constexpr double kRound = 4294967.296;  // when the tick clock begins again
  return std::remainder(to - from, kRound);
}

double GetDoubleClickSeconds() { return GetDoubleClickTime() / 1000.0; }
double GetCaretBlinkSeconds() { return GetCaretBlinkTime() / 1000.0; }

std::int32_t SecondsToMilliseconds(double seconds) { return RoundToInt(seconds * 1000.0); }

std::int64_t SecondsToMilliseconds64(double seconds) {
  return static_cast<std::int64_t>(RoundNearest(seconds * 1000.0));
}

void SleepSeconds(double seconds) {
  Sleep(static_cast<DWORD>(SecondsToMilliseconds(std::max(seconds, 0.0))));
}

std::uint64_t GetSystemFileTime() {
  FILETIME time;
  GetSystemTimeAsFileTime(&time);
  return std::uint64_t{time.dwHighDateTime} << 32 | time.dwLowDateTime;
}

}  // namespace Vantor

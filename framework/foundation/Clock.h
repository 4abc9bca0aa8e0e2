// The framework's clock. All times are seconds since the system started.
#pragma once

#include <cstdint>

struct MSG;

namespace Vantor {

double GetTickSeconds();  // begins again at 0 every 49.7 days
double MessageTimeSeconds(const MSG& message);
double GetSecondsBetween(double from, double to);  // less than 0 when `to` is the earlier one
double GetDoubleClickSeconds();
double GetCaretBlinkSeconds();

// Rounded, halves away from zero.
std::int32_t SecondsToMilliseconds(double seconds);
std::int64_t SecondsToMilliseconds64(double seconds);

void SleepSeconds(double seconds);

std::uint64_t GetSystemFileTime();  // now, in 100-nanosecond units since 1601

}  // namespace Vantor

// The one clock of the platform. On screen it is the system's; under a script it is virtual and
// moves only when somebody waits, so that a scripted run is the same every time.
#pragma once

#include <cstdint>

namespace Platform {

void UseVirtualClock();  // once, before anything has asked for the time
bool IsClockVirtual();
std::uint64_t ClockMilliseconds();

// Sleeps, or moves the virtual clock on at once.
void PassTime(std::uint64_t milliseconds);

}  // namespace Platform

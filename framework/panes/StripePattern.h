// Diagonal stripes that move: those of a progress bar without an end in sight and of marquees.
#pragma once

#include <bit>
#include <cstdint>

#include "framework/foundation/CColor.h"

namespace Vantor {

inline constexpr std::uint32_t kStripePhases = 8;
inline constexpr double kStripeInterval = 0.05;  // seconds from one phase to the next

// Each phase begins one row further down in the same eight rows.
constexpr CPattern GetStripePattern(std::uint32_t phase) {
  constexpr std::uint64_t kRows = 0x87C3E1F0783C1E0F;
  const std::uint64_t rows = std::rotl(kRows, static_cast<int>(phase % kStripePhases * 8));
  return {static_cast<std::uint32_t>(rows >> 32), static_cast<std::uint32_t>(rows)};
}

}  // namespace Vantor

// Small numeric helpers.
#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>

namespace Vantor {

inline double RadiansToDegrees(double x) { return x * 180.0 / std::numbers::pi; }
inline double DegreesToRadians(double x) { return x / 180.0 * std::numbers::pi; }
inline double Floor(double x) { return std::floor(x); }
inline double Ceil(double x) { return std::ceil(x); }

// Halves go away from zero.
inline double RoundNearest(double x) { return x >= 0 ? std::floor(x + 0.5) : std::ceil(x - 0.5); }
inline std::int32_t RoundToInt(double x) { return static_cast<std::int32_t>(RoundNearest(x)); }

// The remainder that is never negative.
inline double Wrap(double x, double period) {
  const double rest = std::fmod(x, period);
  return rest < 0 ? rest + period : rest;
}

}  // namespace Vantor

// Small numeric helpers.
#pragma once

#include <cmath>
#include <numbers>

namespace Vantor {

inline double RadiansToDegrees(double x) { return x * 180.0 / std::numbers::pi; }
inline double DegreesToRadians(double x) { return x / 180.0 * std::numbers::pi; }
inline double Floor(double x) { return std::floor(x); }
inline double Ceil(double x) { return std::ceil(x); }

// Halves go away from zero.
inline double RoundNearest(double x) { return x >= 0 ? std::floor(x + 0.5) : std::ceil(x - 0.5); }

}  // namespace Vantor

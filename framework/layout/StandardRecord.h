// The part of a view's parameters that the placement works with, between the layout's variables and
// the fields that builders read and complete.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "framework/layout/CViewParams.h"

namespace Vantor {

class CExpressionScope;

// To more than any view needs, and to little enough for sums in the views' 32 bits.
inline std::int32_t LimitPixels(std::int64_t pixels) {
  constexpr std::int64_t kLargest = 1 << 20;
  return static_cast<std::int32_t>(std::clamp(pixels, -kLargest, kLargest));
}

using StandardRecord = std::array<std::int32_t, static_cast<int>(LayoutField::kCount)>;

// As if the layout gave nothing.
StandardRecord MakeStandardRecord();
StandardRecord ReadStandardRecord(const CExpressionScope& scope);
// Only what is given.
void WriteStandardRecord(const StandardRecord& record, CExpressionScope& scope);

}  // namespace Vantor

// The framework's 22 standard fonts, by the layout language's numbers: system, application, then
// UI, UILarge, UIMedium, UISmall and UIMicro, each plain, bold, italic and bold italic.
#pragma once

#include <cstdint>

#include "framework/draw/CFont.h"

namespace Vantor {

inline constexpr std::uint32_t kStandardFontCount = 22;

// A new one. CDrawTools keeps those that are drawn with.
CFont MakeStandardFont(std::uint32_t index);

}  // namespace Vantor

// Numbers to text and back. The "local" forms use the user's decimal separator.
#pragma once

#include <cstdint>
#include <optional>

#include "framework/foundation/CString.h"

namespace Vantor {

CString FormatInteger(std::int32_t value);
CString FormatUnsigned(std::uint32_t value);

// 13 significant digits, without trailing zeros.
CString FormatNumber(double value);
CString FormatLocalNumber(double value);

// Rounded to `digits` decimals, halves away from zero; `fixed` shows all of them.
CString FormatNumber(double value, std::int32_t digits, bool fixed);
CString FormatLocalNumber(double value, std::int32_t digits, bool fixed);

// As far as the text is a number; 0 when it does not begin with one.
std::int32_t ParseInteger(const CString& text);
// Of the whole text, which may have white space around it. An empty one is 0.
std::optional<double> ParseLocalNumber(const CString& text);

std::uint32_t GetDecimalSeparator();
std::uint32_t GetSystemCodePage();

}  // namespace Vantor

#include "framework/foundation/NumberText.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <iterator>
#include <limits>
#include <locale>
#include <sstream>
#include <string>

#include "framework/foundation/Module.h"
#include "framework/foundation/Numeric.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

// The standard conversions used here take no notice of the host's locale.

CString ToText(const char* begin, std::to_chars_result result) {
  return CString(begin, static_cast<std::uint32_t>(result.ptr - begin));
}

template <typename Integer>
CString IntegerText(Integer value) {
  char buffer[16];
  return ToText(buffer, std::to_chars(buffer, std::end(buffer), value));
}

CString FixedText(double value, int digits) {
  std::string buffer(std::numeric_limits<double>::max_exponent10 + 16 + digits, '\0');
  char* const begin = buffer.data();
  return ToText(
      begin, std::to_chars(begin, begin + buffer.size(), value, std::chars_format::fixed, digits));
}

CString Localized(CString number) {
  const std::uint32_t separator = GetDecimalSeparator();
  if (separator == '.') return number;
  CStringPos point = number.End();
  if (point.FindPrev('.')) number.ReplaceChars(point, 1, separator, 1);
  return number;
}

// ASCII white space, and what East Asian and typographic input leaves around numbers.
bool IsSpace(char16_t unit) {
  return unit == ' ' || (unit >= '\t' && unit <= '\r') || unit == 0xA0 || unit == 0x3000;
}

bool IsDigit(char16_t unit) { return unit >= '0' && unit <= '9'; }

// The text without the space around it, as ASCII; anything else ends a number anyway.
std::string GetNumberText(const CString& text) {
  const std::u16string wide = text.ToWide();
  const auto begin = std::find_if_not(wide.begin(), wide.end(), IsSpace);
  const auto end = std::find_if_not(wide.rbegin(), std::reverse_iterator(begin), IsSpace).base();
  std::string result;
  std::transform(begin, end, std::back_inserter(result),
                 [](char16_t unit) { return unit < 0x80 ? static_cast<char>(unit) : '?'; });
  return result;
}

}  // namespace

CString FormatInteger(std::int32_t value) { return IntegerText(value); }
CString FormatUnsigned(std::uint32_t value) { return IntegerText(value); }

CString FormatNumber(double value) {
  constexpr int kSignificantDigits = 13;
  char buffer[64];
  return ToText(buffer, std::to_chars(buffer, std::end(buffer), value, std::chars_format::general,
                                      kSignificantDigits));
}

CString FormatNumber(double value, std::int32_t digits, bool fixed) {
  digits = std::clamp(digits, 0, 200);
  const double scale = std::pow(10.0, digits);
  const double rounded = RoundNearest(value * scale) / scale;
  if (std::isfinite(rounded)) value = rounded + 0.0;  // no "-0"
  return fixed ? FixedText(value, digits) : FormatNumber(value);
}

CString FormatLocalNumber(double value) { return Localized(FormatNumber(value)); }

CString FormatLocalNumber(double value, std::int32_t digits, bool fixed) {
  return Localized(FormatNumber(value, digits, fixed));
}

std::int32_t ParseInteger(const CString& text) {
  const std::string number = GetNumberText(text);
  std::size_t at = 0;
  const bool negative = !number.empty() && number[0] == '-';
  if (negative || (!number.empty() && number[0] == '+')) ++at;

  // Beyond the range the nearest number counts.
  constexpr std::int64_t kLimit = std::int64_t{1} << 31;
  std::int64_t value = 0;
  for (; at < number.size() && IsDigit(number[at]); ++at) {
    value = std::min(value * 10 + (number[at] - '0'), kLimit);
  }
  return static_cast<std::int32_t>(negative ? -value : std::min(value, kLimit - 1));
}

std::optional<double> ParseLocalNumber(const CString& text) {
  CString copy = text;
  const std::uint32_t separator = GetDecimalSeparator();
  CStringPos point = copy.End();
  if (separator != '.' && point.FindPrev(separator)) copy.ReplaceChars(point, 1, '.', 1);

  const std::string number = GetNumberText(copy);
  if (number.empty()) return 0;
  const char* begin = number.data();
  const char* const end = begin + number.size();
  const bool negative = *begin == '-';
  if (negative || *begin == '+') ++begin;
  if (begin == end || !(IsDigit(*begin) || *begin == '.')) return std::nullopt;  // no "inf"

  double value = 0;
  const auto [rest, error] = std::from_chars(begin, end, value);
  if (rest != end) return std::nullopt;
  if (error == std::errc::result_out_of_range) {
    std::istringstream stream(std::string(begin, end));  // gives the nearest number
    stream.imbue(std::locale::classic());
    stream >> value;
  }
  return negative ? -value : value;
}

std::uint32_t GetDecimalSeparator() {
  static const std::uint32_t separator = [] {
    constexpr int kSize = 3;
    CString text;
    if (IsWindowsNT()) {
      char16_t buffer[kSize + 1] = {};
      GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, buffer, kSize);
      text = buffer;
    } else {
      char buffer[kSize + 1] = {};
      GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, buffer, kSize);
      text.AssignMultiByte(buffer, 0, static_cast<std::uint32_t>(std::strlen(buffer)), CP_ACP);
    }
    return text.HasText() ? text.Begin().GetChar() : std::uint32_t{'.'};
  }();
  return separator;
}

std::uint32_t GetSystemCodePage() { return GetACP(); }

}  // namespace Vantor

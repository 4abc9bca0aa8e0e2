// The order and case of text, and the user's locale.
#include <unicode/uchar.h>
#include <unicode/ucol.h>
#include <unicode/uloc.h>
#include <unicode/unorm2.h>
#include <unicode/unum.h>

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <string>

#include "platform/system/Failure.h"
#include "platform/system/Unicode.h"

using Platform::Fail;

// ---- Order and case -----------------------------------------------------------------------------

namespace {

using Collator = std::unique_ptr<UCollator, void (*)(UCollator*)>;

// Strengths by what is to be ignored. One order serves every locale.
Collator MakeCollator(DWORD flags) {
  // ICU calls do nothing once the error variable holds a failure, so a whole chain can share one.
  UErrorCode error = U_ZERO_ERROR;
  Collator collator(ucol_open("", &error), ucol_close);
  if (U_FAILURE(error)) return {nullptr, ucol_close};
  const bool ignoresCase = flags & NORM_IGNORECASE;
  const bool ignoresAccents = flags & NORM_IGNORENONSPACE;
  // Primary strength compares base letters only, secondary adds accents and tertiary adds case.
  // Ignoring case alone makes "a" equal "A" but not "á".
  ucol_setStrength(collator.get(), ignoresAccents ? UCOL_PRIMARY
                                   : ignoresCase  ? UCOL_SECONDARY
                                                  : UCOL_TERTIARY);
  // Primary strength drops case along with accents. If only accents are to be ignored, the extra
  // case level brings case back: "a" equals "á" but not "A".
  ucol_setAttribute(collator.get(), UCOL_CASE_LEVEL,
                    ignoresAccents && !ignoresCase ? UCOL_ON : UCOL_OFF, &error);
  // Lets an accented letter equal the same letter followed by a separate accent.
  ucol_setAttribute(collator.get(), UCOL_NORMALIZATION_MODE, UCOL_ON, &error);
  return collator;
}

// Makes each collator on first use and keeps it. The mask leaves two bits, so there are at most
// four. A failed attempt is kept as null and not tried again. The map owns the result.
const UCollator* CollatorFor(DWORD flags) {
  static std::map<DWORD, Collator> collators;
  flags &= NORM_IGNORECASE | NORM_IGNORENONSPACE;
  auto found = collators.find(flags);
  if (found == collators.end()) found = collators.emplace(flags, MakeCollator(flags)).first;
  return found->second.get();
}

// Full-width letters and half-width kana turn into the common ones.
std::u16string FoldWidth(std::u16string_view text) {
  std::u16string folded(text);
  UErrorCode error = U_ZERO_ERROR;
  const UNormalizer2* forms = unorm2_getNFKCInstance(&error);
  // Each unit is replaced by one unit or left alone, so the length stays the same. The full-width
  // A, U+FF21, becomes U+0041.
  for (char16_t& unit : folded) {
    if (unit != 0x3000 && (unit < 0xFF00 || unit > 0xFFEF)) continue;
    char16_t common[4];
    // The answer is the length of the decomposition, negative if there is none.
    if (unorm2_getRawDecomposition(forms, unit, common, 4, &error) == 1) unit = common[0];
  }
  return folded;
}

}  // namespace

// The result is 1, 2 or 3 for less, equal and greater, and 0 for failure, so callers subtract 2 to
// get the usual sign. A count of -1 means that the text ends at its null; any other count is taken
// exactly, nulls included. The locale is not used.
int CompareStringW(LCID, DWORD flags, LPCWSTR a, int aCount, LPCWSTR b, int bCount) {
  if (!a || !b || aCount < -1 || bCount < -1) return Fail(ERROR_INVALID_PARAMETER);
  if (flags & ~(NORM_IGNORECASE | NORM_IGNORENONSPACE | NORM_IGNOREWIDTH)) {
    return Fail(ERROR_INVALID_FLAGS);
  }
  const UCollator* collator = CollatorFor(flags);
  if (!collator) return Fail(ERROR_CALL_NOT_IMPLEMENTED);
  std::u16string first = aCount < 0 ? a : std::u16string(a, static_cast<std::size_t>(aCount));
  std::u16string second = bCount < 0 ? b : std::u16string(b, static_cast<std::size_t>(bCount));
  if (flags & NORM_IGNOREWIDTH) {
    first = FoldWidth(first);
    second = FoldWidth(second);
  }
  const UCollationResult order =
      ucol_strcoll(collator, first.data(), static_cast<int32_t>(first.size()), second.data(),
                   static_cast<int32_t>(second.size()));
  return order == UCOL_LESS      ? CSTR_LESS_THAN
         : order == UCOL_GREATER ? CSTR_GREATER_THAN
                                 : CSTR_EQUAL;
}

int CompareStringA(LCID locale, DWORD flags, LPCSTR a, int aCount, LPCSTR b, int bCount) {
  // Checked here as well, because a view cannot be made from a null pointer.
  if (!a || !b || aCount < -1 || bCount < -1) return Fail(ERROR_INVALID_PARAMETER);
  const auto widen = [](LPCSTR text, int count) {
    return Platform::FromAnsi(count < 0 ? std::string_view(text)
                                        : std::string_view(text, static_cast<std::size_t>(count)));
  };
  const std::u16string first = widen(a, aCount);
  const std::u16string second = widen(b, bCount);
  // Passes the lengths on, so that a null inside a counted text does not cut it short.
  return CompareStringW(locale, flags, first.data(), static_cast<int>(first.size()), second.data(),
                        static_cast<int>(second.size()));
}

// Compares unit by unit with no regard to locale or accents, and texts of different length are
// never equal. Module names are matched this way.
bool Platform::SameName(std::u16string_view a, std::u16string_view b) {
  return std::ranges::equal(a, b, {}, ToUpper, ToUpper);
}

char16_t Platform::ToUpper(char16_t unit) {
  // ASCII needs no ICU: "a" is 97 and becomes 65.
  if (unit < 0x80) return unit >= 'a' && unit <= 'z' ? static_cast<char16_t>(unit - 32) : unit;
  const UChar32 upper = u_toupper(unit);
  // One unit always gives one unit, so texts keep their length: "ß" stays as it is and does not
  // become "SS".
  return upper < 0x10000 ? static_cast<char16_t>(upper) : unit;
}

namespace {

// Goes to UTF-16 and back. If the ANSI code page lacks the capital, the byte stays as it was.
char ToUpperAnsi(char byte) {
  const char16_t upper = Platform::ToUpper(Platform::FromAnsi({&byte, 1})[0]);
  char result;
  BOOL isMissing = FALSE;
  WideCharToMultiByte(CP_ACP, 0, &upper, 1, &result, 1, nullptr, &isMissing);
  return isMissing ? byte : result;
}

}  // namespace

LPSTR CharUpperA(LPSTR text) {
  // A pointer value below 0x10000 is no address but a single character, and the answer comes back
  // in the same form. The step through unsigned char keeps a byte above 0x7F from being
  // sign-extended.
  if (IS_INTRESOURCE(text)) {
    const auto character = static_cast<char>(reinterpret_cast<ULONG_PTR>(text));
    return reinterpret_cast<LPSTR>(
        static_cast<ULONG_PTR>(static_cast<unsigned char>(ToUpperAnsi(character))));
  }
  // Works in place, which is possible because each byte gives exactly one byte.
  for (char* position = text; *position; ++position) *position = ToUpperAnsi(*position);
  return text;
}

// ---- The user's locale --------------------------------------------------------------------------

namespace {

// While it is empty, the environment decides.
std::string chosenLocale;

// The locale that the environment gives for one purpose, in the order that C programs use.
std::string LocaleFor(const char* purpose) {
  if (!chosenLocale.empty()) return chosenLocale;
  // The first variable with a value decides alone: LC_ALL=C gives "en_US" even if LANG names
  // another locale. "de_DE.UTF-8" is cut to "de_DE".
  for (const char* variable : {"LC_ALL", purpose, "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    std::string name = value;
    name.erase(std::min(name.find_first_of(".@"), name.size()));  // the encoding is ours
    return name == "C" || name == "POSIX" ? "en_US" : name;
  }
  return "en_US";
}

std::u16string DecimalSeparator(const std::string& locale) {
  UErrorCode error = U_ZERO_ERROR;
  const std::unique_ptr<UNumberFormat, void (*)(UNumberFormat*)> format(
      unum_open(UNUM_DECIMAL, nullptr, 0, locale.c_str(), nullptr, &error),
      [](UNumberFormat* opened) { unum_close(opened); });
  char16_t symbol[8];
  const int32_t length =
      format ? unum_getSymbol(format.get(), UNUM_DECIMAL_SEPARATOR_SYMBOL, symbol, 8, &error) : 0;
  // The separator may be longer than one unit. One that does not fit, or a locale that cannot be
  // opened, gives a plain point.
  if (U_FAILURE(error) || length < 1 || length > 8) return u".";
  return {symbol, static_cast<std::size_t>(length)};
}

}  // namespace

// An empty name hands the choice back to the environment; null is not allowed.
void Platform::SetUserLocale(const char* name) { chosenLocale = name; }

int GetLocaleInfoW(LCID locale, DWORD what, LPWSTR buffer, int size) {
  if (what != LOCALE_SDECIMAL) return Fail(ERROR_INVALID_FLAGS);
  if (size < 0 || (size && !buffer)) return Fail(ERROR_INVALID_PARAMETER);
  const std::u16string text =
      locale == LOCALE_INVARIANT ? u"." : DecimalSeparator(LocaleFor("LC_NUMERIC"));
  // Counts the closing null, so a plain point needs 2. A size of 0 asks for just this number.
  const int needed = static_cast<int>(text.size()) + 1;
  if (size == 0) return needed;
  if (size < needed) return Fail(ERROR_INSUFFICIENT_BUFFER);
  std::copy_n(text.c_str(), needed, buffer);
  return needed;
}

int GetLocaleInfoA(LCID locale, DWORD what, LPSTR buffer, int size) {
  // A separator has at most 8 units, so 16 leave room for it and its null.
  char16_t wide[16];
  const int length = GetLocaleInfoW(locale, what, wide, 16);
  return length ? WideCharToMultiByte(CP_ACP, 0, wide, length, buffer, size, nullptr, nullptr) : 0;
}

LANGID GetUserDefaultUILanguage() {
  constexpr LANGID kEnglish = 0x0409;
  // ICU answers 0 for a locale it has no number for, and English is used then. "de_DE" gives
  // 0x0407.
  const std::uint32_t language = uloc_getLCID(LocaleFor("LC_MESSAGES").c_str());
  return language ? static_cast<LANGID>(language) : kEnglish;
}

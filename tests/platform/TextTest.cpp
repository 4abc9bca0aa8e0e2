/*
 * Checks the conversions between UTF-16 and byte text, the comparison of strings and what the
 * user's locale answers. Valid and broken UTF-8 goes through both the Win32 call and Platform's
 * own functions, which must agree. Each error code is read straight after the call that sets it,
 * before another can replace it. The locale test starts from English settings and ends by setting
 * an empty locale name.
 */
#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "platform/Kernel.h"

namespace {

// Converts twice: the first call has no buffer and tells the length, the second must fill exactly
// that many units. The length is given, so no terminator is counted.
std::u16string Widen(UINT page, std::string_view text) {
  // Exactly as large as the text: a read beyond it is caught.
  const auto copy = std::make_unique<char[]>(text.size());
  text.copy(copy.get(), text.size());
  const int count = static_cast<int>(text.size());
  std::u16string wide(
      static_cast<std::size_t>(MultiByteToWideChar(page, 0, copy.get(), count, nullptr, 0)), 0);
  const int size = static_cast<int>(wide.size());
  EXPECT_EQ(MultiByteToWideChar(page, 0, copy.get(), count, wide.data(), size), size);
  return wide;
}

TEST(Text, Utf8IsReadStrictly) {
  struct Case {
    const char* text;
    const char16_t* wide;
    bool valid;
  };
  // A sequence cut short becomes one U+FFFD, however many of its bytes were good: F0 9F 98 gives
  // one. Where the second byte cannot follow the first, as A0 after ED or 90 after F4, each byte
  // gives its own.
  constexpr Case kCases[] = {
      {"a\xC3\xBC\xE2\x82\xAC\xF0\x9F\x98\x80", u"aü€😀", true},
      {"\xF4\x8F\xBF\xBF", u"\U0010FFFF", true},
      {"\xC0\xAF", u"\uFFFD\uFFFD", false},            // a slash in a long form
      {"\xED\xA0\x80", u"\uFFFD\uFFFD\uFFFD", false},  // a surrogate
      {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD", false},
      {"x\xF0\x9F\x98", u"x\uFFFD", false},  // cut off at the end
      {"\xE2\x82x", u"\uFFFDx", false},
      {"\x80", u"\uFFFD", false},
  };
  for (const Case& c : kCases) {
    EXPECT_EQ(Widen(CP_UTF8, c.text), c.wide);
    EXPECT_EQ(Platform::ToUtf16(c.text), c.wide);
    EXPECT_EQ(MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, c.text, -1, nullptr, 0) != 0,
              c.valid);
    // Broken text has lost its bytes to U+FFFD and cannot be turned back.
    if (c.valid) {
      EXPECT_EQ(Platform::ToUtf8(c.wide), c.text);
    }
  }
  EXPECT_EQ(Platform::ToUtf8(u"a\xD83D"), "a\xEF\xBF\xBD");
}

TEST(Text, LengthsAndFlagsFollowTheRules) {
  char16_t wide[4] = {};
  // A length of -1 counts the terminator too: three letters make 4, and a buffer of 3 is too
  // small.
  EXPECT_EQ(MultiByteToWideChar(CP_ACP, 0, "abc", -1, wide, 4), 4);
  EXPECT_EQ(MultiByteToWideChar(CP_ACP, 0, "abc", 3, wide, 4), 3);
  EXPECT_EQ(MultiByteToWideChar(CP_ACP, 0, "abc", -1, wide, 3), 0);
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  EXPECT_EQ(MultiByteToWideChar(CP_ACP, 0, "abc", 0, wide, 4), 0);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(MultiByteToWideChar(932, 0, "abc", 3, wide, 4), 0);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(MultiByteToWideChar(CP_UTF8, MB_PRECOMPOSED, "abc", 3, wide, 4), 0);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_FLAGS);

  char text[8] = {};
  BOOL usedDefault = FALSE;
  // A character beyond 16 bits is two that the page lacks.
  EXPECT_EQ(WideCharToMultiByte(CP_ACP, 0, u"€ż😀", -1, text, 8, "#", &usedDefault), 5);
  // The page has the euro sign at 80. The next letter and both halves of the last character become
  // "#", and the terminator makes five.
  EXPECT_STREQ(text, "\x80###");
  EXPECT_TRUE(usedDefault);
  EXPECT_EQ(WideCharToMultiByte(CP_UTF8, 0, u"a", 1, text, 8, "#", nullptr), 0);
  EXPECT_EQ(GetLastError(), ERROR_INVALID_PARAMETER);
  EXPECT_EQ(
      WideCharToMultiByte(CP_UTF8, WC_ERR_INVALID_CHARS, u"\xDC00", 1, text, 8, nullptr, nullptr),
      0);
  EXPECT_EQ(GetLastError(), ERROR_NO_UNICODE_TRANSLATION);

  for (int byte = 1; byte < 256; ++byte) {
    const char one = static_cast<char>(byte);
    const std::u16string unit = Widen(CP_ACP, {&one, 1});
    char back = 0;
    // On the first round usedDefault is still TRUE from above, so the call itself has to clear it.
    WideCharToMultiByte(CP_ACP, 0, unit.data(), 1, &back, 1, nullptr, &usedDefault);
    EXPECT_EQ(back, one);
    EXPECT_FALSE(usedDefault);
  }
}

TEST(Text, ComparesAsADictionaryDoes) {
  struct Case {
    const char16_t* a;
    const char16_t* b;
    DWORD flags;
    int order;
  };
  constexpr DWORD kCase = NORM_IGNORECASE;
  constexpr DWORD kAccents = NORM_IGNORENONSPACE;
  constexpr DWORD kWidth = NORM_IGNOREWIDTH;
  // Case and accents count unless a flag drops them. With accents ignored, "Résumé" still comes
  // after "resume" for its capital, and wide capitals still come after narrow small letters when
  // only the width is ignored.
  constexpr Case kCases[] = {
      {u"apple", u"Banana", 0, CSTR_LESS_THAN},
      {u"a", u"A", 0, CSTR_LESS_THAN},
      {u"a", u"A", kCase, CSTR_EQUAL},
      {u"résumé", u"resume", kCase, CSTR_GREATER_THAN},
      {u"Résumé", u"resume", kCase | kAccents, CSTR_EQUAL},
      {u"Résumé", u"resume", kAccents, CSTR_GREATER_THAN},
      {u"résumé", u"resume", kAccents, CSTR_EQUAL},
      {u"ＡＢＣ", u"ABC", kWidth, CSTR_EQUAL},
      {u"ＡＢＣ", u"abc", kWidth, CSTR_GREATER_THAN},
      {u"é", u"e\u0301", 0, CSTR_EQUAL},
      {u"", u"a", 0, CSTR_LESS_THAN},
  };
  for (const Case& c : kCases) {
    EXPECT_EQ(CompareStringW(LOCALE_INVARIANT, c.flags, c.a, -1, c.b, -1), c.order)
        << Platform::ToUtf8(c.a) << " " << Platform::ToUtf8(c.b) << " " << c.flags;
  }
  EXPECT_EQ(CompareStringW(LOCALE_INVARIANT, 0, u"abX", 2, u"abY", 2), CSTR_EQUAL);
  EXPECT_EQ(CompareStringA(LOCALE_INVARIANT, kCase, "\xC9t\xE9", -1, "\xE9T\xC9", -1), CSTR_EQUAL);
  // The capital of FF is not 20 below it, as that of E4 is, but at 9F.
  char name[] = "qvFloat\xE4\xFF";
  EXPECT_STREQ(CharUpperA(name), "QVFLOAT\xC4\x9F");
}

TEST(Text, FollowsTheUsersLocale) {
  char16_t separator[4];
  // The count includes the terminator: one character makes 2, and room for 1 is too little.
  const auto decimal = [&separator] {
    return GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, separator, 4);
  };
  EXPECT_EQ(decimal(), 2);
  EXPECT_EQ(separator[0], u'.');
  EXPECT_EQ(GetUserDefaultUILanguage(), 0x0409);
  Platform::SetUserLocale("de_CH");
  EXPECT_EQ(GetUserDefaultUILanguage(), 0x0807);
  Platform::SetUserLocale("de_DE");
  EXPECT_EQ(decimal(), 2);
  EXPECT_EQ(separator[0], u',');
  char ansi[4];
  EXPECT_EQ(GetLocaleInfoA(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, ansi, 4), 2);
  EXPECT_STREQ(ansi, ",");
  EXPECT_EQ(GetLocaleInfoW(LOCALE_INVARIANT, LOCALE_SDECIMAL, separator, 4), 2);
  EXPECT_EQ(separator[0], u'.');
  EXPECT_EQ(GetLocaleInfoW(LOCALE_USER_DEFAULT, LOCALE_SDECIMAL, separator, 1), 0);
  EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
  Platform::SetUserLocale("");
}

}  // namespace

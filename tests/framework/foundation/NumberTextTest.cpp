/*
 * Tests writing numbers as text, reading them back and rounding them. Plain formatting uses a
 * point; the local functions use the user's separator, which is set to a comma before the tests
 * run.
 */
#include <gtest/gtest.h>

#include "framework/foundation/Clock.h"
#include "framework/foundation/NumberText.h"
#include "framework/foundation/Numeric.h"
#include "platform/Text.h"

namespace Vantor {
namespace {

// The separator is read once for the whole program, so it is German for all tests here.
const bool kGerman = (Platform::SetUserLocale("de_DE"), true);

TEST(NumberText, Formats) {
  EXPECT_EQ(FormatInteger(-2147483647 - 1), "-2147483648");
  EXPECT_EQ(FormatUnsigned(4294967295u), "4294967295");
  struct Case {
    double value;
    int digits;
    const char* fixed;
    const char* shortest;
  };
  // Halves go away from zero, so 1.25 becomes "1.3", and a result of zero loses its sign. Without
  // the fixed form trailing zeros go too, and 1e15 gets an exponent.
  for (const Case& c :
       {Case{2.5, 0, "3", "3"}, Case{-2.5, 0, "-3", "-3"}, Case{1.25, 1, "1.3", "1.3"},
        Case{2, 2, "2.00", "2"}, Case{-0.4, 0, "0", "0"},
        Case{1e15, 0, "1000000000000000", "1e+15"}, Case{0.0001234, 6, "0.000123", "0.000123"}}) {
    EXPECT_EQ(FormatNumber(c.value, c.digits, true), c.fixed) << c.value;
    EXPECT_EQ(FormatNumber(c.value, c.digits, false), c.shortest) << c.value;
  }
  EXPECT_EQ(FormatNumber(1.0 / 3), "0.3333333333333");
  // 301 digits, the separator and two decimals.
  EXPECT_EQ(FormatNumber(1e300, 2, true).GetLength(), 304u);
}

TEST(NumberText, UsesTheUsersSeparator) {
  ASSERT_TRUE(kGerman);
  ASSERT_EQ(GetDecimalSeparator(), std::uint32_t{','});
  EXPECT_EQ(FormatLocalNumber(1.5), "1,5");
  EXPECT_EQ(FormatLocalNumber(-1.005, 1, true), "-1,0");
  struct Case {
    const char* text;
    std::optional<double> value;
  };
  // Both separators are read and blank text counts as 0, but anything left over after the number
  // makes the whole text fail.
  for (const Case& c :
       {Case{"1,5", 1.5}, Case{"1.5", 1.5}, Case{" +2,5e1 ", 25}, Case{"-,5", -0.5}, Case{"", 0},
        Case{" ", 0}, Case{"5.", 5}, Case{"1e-999", 0}, Case{"abc", {}}, Case{"nan", {}},
        Case{"-inf", {}}, Case{"- 5", {}}, Case{".", {}}, Case{"5 m", {}}, Case{"4.4.52", {}}}) {
    EXPECT_EQ(ParseLocalNumber(c.text), c.value) << c.text;
  }
  // Too large a number is held at a huge value. An empty result would fail here, as it compares
  // less than any number.
  EXPECT_GE(ParseLocalNumber("1e999"), 1e308);
}

TEST(NumberText, ParsesIntegers) {
  struct Case {
    const char* text;
    std::int32_t value;
  };
  // Reading stops at the first character that does not fit, and values out of range are held at
  // the nearest limit.
  for (const Case& c :
       {Case{" \t-12.7", -12}, Case{"+3px", 3}, Case{"px", 0}, Case{"", 0}, Case{"-", 0},
        Case{"2147483648", 2147483647}, Case{"-99999999999999999999", -2147483647 - 1}}) {
    EXPECT_EQ(ParseInteger(c.text), c.value) << c.text;
  }
}

TEST(Numeric, RoundsHalvesAwayFromZero) {
  EXPECT_EQ(RoundNearest(2.5), 3);
  EXPECT_EQ(RoundNearest(-2.5), -3);
  EXPECT_EQ(RoundNearest(-0.4), 0);
  EXPECT_EQ(SecondsToMilliseconds(0.0005), 1);
  EXPECT_EQ(SecondsToMilliseconds(-0.0005), -1);
  EXPECT_EQ(SecondsToMilliseconds(0.0004), 0);
  // Ten thousand million milliseconds do not fit in 32 bits.
  EXPECT_EQ(SecondsToMilliseconds64(1e7), 10000000000);
}

}  // namespace
}  // namespace Vantor

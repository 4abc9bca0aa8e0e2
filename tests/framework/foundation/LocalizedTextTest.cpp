/*
 * Tests how a text of the form "$$$/key=default" becomes the text to show. Localize replaces it in
 * place, by what the string table holds for the key, by the host's answer or by the default with
 * its caret escapes expanded. The table remembers the result, so the fixture destroys the services
 * after each test. The last test covers the languages and the fonts chosen for them.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CStringTable.h"
#include "framework/foundation/Language.h"
#include "tests/framework/foundation/FakeProcess.h"

namespace Vantor {
namespace {

// Takes a copy, because Localize changes the text it is called on.
std::string Localized(CString text) { return std::string(text.Localize().GetUTF8()); }

std::vector<std::uint8_t> Bytes(const std::u16string& text, bool littleEndian) {
  std::vector<std::uint8_t> bytes;
  for (const char16_t unit : text) {
    const auto high = static_cast<std::uint8_t>(unit >> 8);
    const auto low = static_cast<std::uint8_t>(unit);
    bytes.push_back(littleEndian ? low : high);
    bytes.push_back(littleEndian ? high : low);
  }
  return bytes;
}

class LocalizedText : public testing::Test {
 protected:
  ~LocalizedText() override { CService::DestroyAll(); }
};

TEST_F(LocalizedText, FallsBackToTheDefaultText) {
  struct Case {
    const char* text;
    const char* shown;
  };
  // The first default seen for a key stays, so the second "/k" still shows "a\nb". Only the first
  // equals sign ends the key: "/sum" shows "1+1=2".
  for (const Case& c : {Case{"Hello", "Hello"}, Case{"$$", "$$"}, Case{"$$$", ""},
                        Case{"$$$=text", ""}, Case{"$$$/bare", ""}, Case{"$$$/k=a^nb", "a\nb"},
                        Case{"$$$/k=something else", "a\nb"}, Case{"$$$/sum=1+1=2", "1+1=2"}}) {
    EXPECT_EQ(Localized(c.text), c.shown) << c.text;
  }
}

TEST_F(LocalizedText, ShowsTheDictionaryOfTheLanguage) {
  const CString template_ = "$$$/Size=^0 of ^1 pixels";
  struct Case {
    const char16_t* dictionary;
    const char16_t* shown;
  };
  for (const Case& c : {Case{u"", u"3 of 10 pixels"},
                        Case{u"\"$$$/Size=^0 von ^1 Bildpunkten^[gro\u00DF^]\"\r\n",
                             u"3 von 10 Bildpunkten\u201Cgro\u00DF\u201D"},
                        Case{u"\n$$$/Other=x\n$$$/Size=\u5168^1\u753B\u7D20\u4E2D^0",
                             u"\u516810\u753B\u7D20\u4E2D3"},
                        Case{u"$$$/Size=old\n$$$/Size=^0 \u0438\u0437 ^1", u"3 \u0438\u0437 10"}}) {
    for (const bool littleEndian : {true, false}) {
      // Each round needs a new table, or a text remembered from the last dictionary could show.
      CService::DestroyAll();
      // The mark U+FEFF in front tells the byte order, so both orders must give the same text.
      CServiceT<CStringTable>::Get(true)->AddDictionary(
          Bytes(u"\uFEFF" + std::u16string(c.dictionary), littleEndian));
      CString text = template_;
      // A parameter is localised as well: "$$$/Ten=10" goes in as "10". Translations may swap the
      // placeholders, as the third case does.
      text.Localize().ReplaceParam(0, "3").ReplaceParam(1, "$$$/Ten=10");
      EXPECT_EQ(text.ToWide(), c.shown);
    }
  }
  CStringTable table;
  table.AddDictionary(Bytes(u"$$$/k=x", false));  // no mark: big-endian
  ASSERT_TRUE(table.Find("/k"));
  EXPECT_EQ(*table.Find("/k"), "x");
  // With false, Set leaves an existing text alone and says so.
  EXPECT_FALSE(table.Set("/k", "y", false));
  EXPECT_EQ(*table.Find("/k"), "x");
}

TEST_F(LocalizedText, AsksTheHostOncePerKey) {
  FakeProcess process;
  process.hostStrings["$$$/Ok=OK"] = "D^naccord";
  EXPECT_EQ(Localized("$$$/Ok=OK"), "D^naccord");  // the host's text has no escapes
  EXPECT_EQ(Localized("$$$/Ok=OK"), "D^naccord");
  EXPECT_EQ(Localized("$$$/No=No^T"), "No\u2122");
  EXPECT_EQ(Localized("$$$/No=No^T"), "No\u2122");
  // Four calls but two keys: both the host's answer and its refusal are remembered.
  EXPECT_EQ(process.lookups, 2);
}

TEST_F(LocalizedText, ExpandsCaretsAndKeepsPlaceholders) {
  CString text = "^0 ^^0 ^{a^} ^Cx^p^N^";
  // "^^0" becomes a plain "^0", while "^0" stays for ReplaceParam. A lone caret at the end is
  // kept.
  EXPECT_EQ(text.ExpandCarets().ToWide(), u"^0 ^0 \u2018a\u2019 \u00A9xalt\r\n^");
  CString numbers = "^10 and ^1";
  // A placeholder has one digit, so "^10" is "^1" followed by "0". Only the first match is
  // replaced.
  EXPECT_EQ(numbers.ReplaceParam(1, "x"), "x0 and ^1");
  EXPECT_EQ(numbers.ReplaceParam(7, "y"), "x0 and ^1");
}

TEST_F(LocalizedText, ChoosesFontsByLanguage) {
  FakeProcess process;
  struct Case {
    std::uint16_t systemLanguage;
    const char* language;
    const char* font;
    int size;
  };
  for (const Case& c :
       {Case{0x0804, "zh_CN", "NSimSun-18030", 12}, Case{0x0C04, "zh_TW", "Tahoma", 12},
        Case{0x0411, "ja_JP", "Tahoma", 11}, Case{0x0412, "ko_KR", "Tahoma", 12},
        Case{0x0407, "de_DE", "Tahoma", 9}, Case{0x0435, "en_US", "Tahoma", 9}}) {
    // The font functions ask the current process for its language, so setting it here is enough.
    process.language = GetLanguageFor(c.systemLanguage);
    EXPECT_EQ(process.language, c.language);
    EXPECT_EQ(GetUIFontName(), c.font) << c.language;
    EXPECT_EQ(AdjustUIFontSize(9), c.size) << c.language;
  }
  // Unknown codes give an empty language, for which the fake process falls back to the
  // framework's.
  EXPECT_TRUE(GetLanguageFor(0x7777).IsEmpty());
  EXPECT_TRUE(GetLanguageFor(0).IsEmpty());
  EXPECT_TRUE(GetFrameworkLanguage().HasText());
}

}  // namespace
}  // namespace Vantor

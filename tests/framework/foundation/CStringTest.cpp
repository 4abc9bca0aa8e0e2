/*
 * Checks a string class that stores UTF-8, the positions that walk it and the codec beneath.
 * Lengths and indexes count characters while offsets count bytes, so the texts mix characters of
 * one to four bytes to tell the two apart. Copies share their storage until one is edited. Two
 * tests use random input with fixed seeds and so repeat exactly: one compares edits with an array
 * of code points, the other feeds broken text to the codec.
 */
#include <gtest/gtest.h>

#include <memory>
#include <random>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/CString.h"
#include "framework/foundation/TextCodec.h"
#include "platform/Text.h"

namespace Vantor {
namespace {

std::string Text(const CString& string) { return std::string(string.GetUTF8()); }

TEST(CString, TakesTextInEveryForm) {
  // Plain text is taken as ASCII, so each byte above 0x7F becomes a question mark. The literal is
  // split because the 'e' would otherwise count as another hex digit.
  EXPECT_EQ(Text("Gr\xFC\xDF"
                 "e"),
            "Gr??e");
  EXPECT_TRUE(CString("").IsEmpty());
  EXPECT_TRUE(CString(static_cast<const char*>(nullptr)).IsEmpty());

  const CString smile(u"a\U0001F600b");
  // One byte each for the letters and four for the emoji, which is still one character but two
  // units of wide text.
  EXPECT_EQ(smile.GetByteLength(), 6u);
  EXPECT_EQ(smile.GetLength(), 3u);
  EXPECT_EQ(smile.ToWide(), u"a\U0001F600b");
  EXPECT_EQ(std::u16string(smile.ToWideCString()), u"a\U0001F600b");

  CString german;
  // Takes five bytes from offset 1, leaving out the angle brackets.
  german.AssignMultiByte(std::string("<Gr\xFC\xDF"
                                     "e>"),
                         1, 5, CP_ACP);
  EXPECT_EQ(german, CString(u"Gr\u00FC\u00DFe"));
  std::string back;
  EXPECT_EQ(german.GetMultiByte(back, CP_ACP), 5u);
  EXPECT_EQ(back,
            "Gr\xFC\xDF"
            "e");
  CMemoryBlock bytes;
  // The two accented letters take two bytes each, giving 7. From offset 2, the five bytes below
  // are those two letters and the 'e'.
  EXPECT_EQ(german.GetBytes(bytes), 7u);
  EXPECT_EQ(CString().AssignMultiByte(bytes, 2, 5, CP_UTF8), CString(u"\u00FC\u00DFe"));
  EXPECT_EQ(Text(CString().AssignRepeated(0x20AC, 2)), "\u20AC\u20AC");
}

TEST(CString, SharesUntilOneIsEdited) {
  CString a = "text";
  CString b = a;
  // Equal addresses show that the copy shares the text instead of duplicating it.
  EXPECT_EQ(a.GetUTF8().data(), b.GetUTF8().data());
  b.AppendChar('!');
  EXPECT_EQ(Text(a), "text");
  EXPECT_EQ(Text(b), "text!");

  // The source is the string being changed, so its text has to survive until it has been copied.
  a.Append(a);
  EXPECT_EQ(Text(a), "texttext");
  CString& self = a;
  a = self;
  a = a.Substring(a.GetPos(2), a.GetPos(4));
  EXPECT_EQ(Text(a), "xt");
  // An end before the start gives an empty string, not an error.
  EXPECT_TRUE(a.Substring(a.End(), a.Begin()).IsEmpty());
}

TEST(CString, Compares) {
  struct Case {
    const char* string;
    const char* text;
    int caseSensitive;
    int folded;
  };
  // In the last pair the second characters, 0x5B and 0x7B, lie as far apart as 'Z' and 'z' but are
  // no letters. Ignoring case must not make them equal.
  for (const Case& c :
       {Case{"ABC", "abc", -1, 0}, Case{"", "a", -1, -1}, Case{"", "", 0, 0}, Case{"x", "", 1, 1},
        Case{"ab", "abc", -1, -1}, Case{"b", "abc", 1, 1}, Case{"Z[", "z{", -1, -1}}) {
    EXPECT_EQ(CString(c.string).Compare(c.text, true), c.caseSensitive) << c.string;
    EXPECT_EQ(CString(c.string).Compare(c.text, false), c.folded) << c.string;
  }
  EXPECT_TRUE(CString("ZH_cn_x").BeginsWith("zh_CN", false));
  EXPECT_FALSE(CString("ZH_cn_x").BeginsWith("zh_CN", true));
  EXPECT_FALSE(CString("zh").BeginsWith("zh_CN", false));
  // An empty prefix does not count as a match.
  EXPECT_FALSE(CString("zh").BeginsWith("", false));

  const CString accented(u"\u00E9tude");
  EXPECT_EQ(CString("Etude").CollateCompare(accented, false, false, false), 0);
  EXPECT_NE(CString("etude").CollateCompare(accented, false, true, false), 0);
  // Collation puts the accented letter with 'e', before 'f', although its code is higher than that
  // of 'f'.
  EXPECT_EQ(accented.CollateCompare("fable", true, true, false), -1);
  EXPECT_EQ(CString().CollateCompare("", true, true, false), 0);
  EXPECT_EQ(CString().CollateCompare("a", true, true, false), -1);
}

TEST(CString, PreparesTextForControls) {
  EXPECT_EQ(Text(CString("a && b &c").DoubleAmpersands()), "a &&&& b &&c");
  // Each carriage return gains a line feed, even one that is already followed by one.
  EXPECT_EQ(Text(CString("a\rb\r\nc").ExpandCarriageReturns()), "a\r\nb\r\n\nc");
  CString ended("x");
  // The second call finds the NUL in place and adds nothing.
  EXPECT_EQ(ended.EnsureTrailingNul().EnsureTrailingNul().GetLength(), 2u);
  EXPECT_EQ(CString().EnsureTrailingNul().GetLength(), 1u);

  // A doubled ampersand is a literal one and is passed over. The character after the first single
  // one counts, in lower case here as written.
  EXPECT_EQ(CString("Save && E&xit").GetMnemonic(), std::uint32_t{'x'});
  // Nothing follows the ampersand, so there is no mnemonic and the result is 0.
  EXPECT_EQ(CString("A&").GetMnemonic(), 0u);
  EXPECT_EQ(CString("&&").GetMnemonic(), 0u);
}

TEST(CString, WalksToItsLastCharacter) {
  CString text(u"\u20ACz");
  text.Prepend(CString(u"a\U0001F600"));
  EXPECT_STREQ(text.ToCString(), "a\xF0\x9F\x98\x80\xE2\x82\xACz");
  std::u32string walked;
  CStringPos pos = text.Begin();
  while (pos.NotAtLastChar()) walked += pos.GetCharAndNext();
  EXPECT_EQ(walked, U"a\U0001F600\u20AC");
  // The loop stopped on the last character without taking it. Reading it moves to the end, where
  // further reads give 0.
  EXPECT_EQ(pos.GetCharAndNext(), std::uint32_t{'z'});
  EXPECT_EQ(pos.GetCharAndNext(), 0u);
  // An empty string has no last character to stand on, so the answer is true even at its end.
  EXPECT_TRUE(CString().Begin().NotAtLastChar());
}

TEST(CString, FindsInBothDirections) {
  const CString text(u"\u00FCber \u00FCberall");
  CStringPos pos = text.Begin();
  EXPECT_TRUE(pos.FindNext(0xFC));
  EXPECT_EQ(pos.GetCharIndex(), 0u);  // at the position itself
  // FindNext would find the same character again without this step.
  pos.Next();
  EXPECT_TRUE(pos.FindString(CString(u"\u00FCber")));
  EXPECT_EQ(pos.GetCharIndex(), 5u);
  // The first letter takes two bytes, so character 5 lies at byte 6.
  EXPECT_EQ(pos.GetByteOffset(), 6u);
  // Unlike FindNext, this skips the character at the position, which is also a match, and finds
  // the one at 0.
  EXPECT_TRUE(pos.FindPrev(0xFC));
  EXPECT_EQ(pos.GetCharIndex(), 0u);
  EXPECT_FALSE(pos.FindPrev(0xFC));
  EXPECT_FALSE(pos.NotAtStart());
  EXPECT_FALSE(pos.FindNext('?'));
  // A failed search moves the position to the end it was heading for: the start for FindPrev, the
  // end for FindNext.
  EXPECT_FALSE(pos.NotAtEnd());
}

// Random edits against a plain array of code points.
TEST(CString, EditsLikeAnArrayOfCharacters) {
  std::mt19937 random(7);
  const char32_t alphabet[] = {'a', '&', 0xFC, 0x20AC, 0x1F600};
  std::u32string model;
  CString string;
  for (int step = 0; step < 4000; ++step) {
    // One more than the size, so that edits also happen at the very end.
    const std::uint32_t at = random() % (model.size() + 1);
    // The count may reach past the end, where both the string and the model take only what is
    // there.
    const std::uint32_t count = random() % 4;
    const char32_t character = alphabet[random() % 5];
    // Beyond 60 characters nothing is inserted, so the text shrinks again and stays short.
    const std::uint32_t n = model.size() > 60 ? 0 : random() % 9;
    // Shares the storage with the string, so an edit that wrote in place would change this copy
    // and fail the check below.
    const CString before = string;
    if (step % 3) {
      string.ReplaceChars(string.GetPos(at), count, character, n);
    } else {
      string.Replace(string.GetPos(at), count, CString().AssignRepeated(character, n));
    }
    ASSERT_EQ(before.GetLength(), model.size()) << "the copy has changed";
    model.replace(at, count, n, character);

    ASSERT_EQ(string.GetLength(), model.size());
    // Walking backwards from the end tests the steps over characters of several bytes. It must
    // arrive at exactly byte 0.
    CStringPos pos = string.End();
    for (std::size_t i = model.size(); i > 0; --i) {
      pos.Prev();
      ASSERT_EQ(pos.GetChar(), model[i - 1]);
    }
    ASSERT_EQ(pos.GetByteOffset(), 0u);
  }
}

TEST(TextCodec, EncodesEveryLength) {
  struct Case {
    std::uint32_t codePoint;
    std::string bytes;
  };
  // The codec goes beyond Unicode, to forms of five and six bytes.
  for (const Case& c : {Case{0x7F, "\x7F"}, Case{0x80, "\xC2\x80"}, Case{0x800, "\xE0\xA0\x80"},
                        Case{0x1F600, "\xF0\x9F\x98\x80"}, Case{0x200000, "\xF8\x88\x80\x80\x80"},
                        Case{0x7FFFFFFE, "\xFD\xBF\xBF\xBF\xBF\xBE"}}) {
    std::uint8_t bytes[6];
    const std::uint32_t length = EncodeUTF8(c.codePoint, bytes);
    EXPECT_EQ(std::string(bytes, bytes + length), c.bytes);
    std::uint32_t decoded;
    EXPECT_EQ(DecodeUTF8(bytes, length, &decoded), c.codePoint);
    EXPECT_EQ(decoded, length);
    EXPECT_EQ(UTF8CharLength(bytes[0]), length);
  }
  std::uint8_t bytes[6];
  // The one value above the last case is not encoded itself but becomes the replacement character
  // of three bytes.
  EXPECT_EQ(EncodeUTF8(0x7FFFFFFF, bytes), 3u);
  EXPECT_EQ(std::string(bytes, bytes + 3), "\xEF\xBF\xBD");

  // An unpaired surrogate is kept as three bytes, so that it can be turned back into the same wide
  // text.
  EXPECT_EQ(Text(CString(u"\xD800")), "\xED\xA0\x80");
  const std::uint8_t stray = 0x80;
  std::uint32_t length;
  EXPECT_EQ(DecodeUTF8(&stray, 1, &length), kReplacementChar);
  // A length of 0 marks the failure, so a caller cannot rely on it to move forward.
  EXPECT_EQ(length, 0u);
}

// Every buffer has exactly its size, so that the address sanitizer sees any step beyond it.
TEST(TextCodec, StaysInsideBrokenText) {
  std::mt19937 random(11);
  for (int round = 0; round < 60000; ++round) {
    const std::uint32_t n = 1 + random() % 12;
    const auto bytes = std::make_unique<std::uint8_t[]>(n);
    // Two bytes in three have the top bit set, which makes broken and cut-off sequences frequent.
    for (std::uint32_t i = 0; i < n; ++i) bytes[i] = random() % 3 ? 0x80 | random() : random();
    const auto units = std::make_unique<char16_t[]>(2 * n);
    const std::uint32_t unitCount = UTF8ToUTF16(bytes.get(), n, units.get(), n);
    ASSERT_LE(unitCount, 2 * n);
    // The count asked for can exceed the characters present, yet the result must not pass the end
    // of the buffer.
    ASSERT_LE(UTF8ByteCount(bytes.get(), n, random() % 20), n);

    // Any bytes taken as wide text come back as they were.
    const auto wide = std::make_unique<char16_t[]>(n);
    for (std::uint32_t i = 0; i < n; ++i) {
      // About half the units are surrogates, often unpaired or in the wrong order. The others are
      // never zero.
      wide[i] = random() % 2 ? 0xD800 | (random() & 0x7FF) : 1 + random() % 0xFFFF;
    }
    const CString string(wide.get(), n);
    ASSERT_EQ(string.ToWide(), std::u16string(wide.get(), n));
  }
}

}  // namespace
}  // namespace Vantor

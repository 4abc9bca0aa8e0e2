/*
 * Reads one character from the front of a UTF-8 or UTF-16 view as a code point, and writes a code
 * point in either form. Broken text gives U+FFFD, valid set to false and a length of at least 1,
 * so a caller can remove that length and go on until the view is empty. ToUtf16 and ToUtf8 run
 * this loop over whole strings and ignore the valid flag, so they never fail on bad input.
 */
#include "platform/system/Unicode.h"

#include "platform/Text.h"

namespace Platform {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

struct Lead {
  int length;
  unsigned char secondLow;   // bounds of the second byte: they keep out long forms, surrogates
  unsigned char secondHigh;  // and what lies beyond U+10FFFF
};

// Length 0 marks a byte that cannot begin a character, such as a continuation byte. The tests for
// 0xE0, 0xED, 0xF0 and 0xF4 must stay ahead of the wider ranges after them.
constexpr Lead LeadOf(unsigned char byte) {
  if (byte < 0x80) return {1, 0, 0};
  if (byte < 0xC2) return {0, 0, 0};
  if (byte < 0xE0) return {2, 0x80, 0xBF};
  if (byte == 0xE0) return {3, 0xA0, 0xBF};
  if (byte == 0xED) return {3, 0x80, 0x9F};
  if (byte < 0xF0) return {3, 0x80, 0xBF};
  if (byte == 0xF0) return {4, 0x90, 0xBF};
  if (byte < 0xF4) return {4, 0x80, 0xBF};
  if (byte == 0xF4) return {4, 0x80, 0x8F};
  return {0, 0, 0};
}

constexpr bool IsHighSurrogate(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
constexpr bool IsLowSurrogate(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }

}  // namespace

Character DecodeUtf8(std::string_view text) {
  const auto first = static_cast<unsigned char>(text[0]);
  const Lead lead = LeadOf(first);
  if (lead.length == 1) return {first, 1, true};
  if (lead.length == 0) return {kReplacement, 1, false};

  // Keeps the payload bits of the first byte: the mask is 0x1F, 0x0F or 0x07 for length 2, 3 or 4.
  char32_t codePoint = first & (0x7Fu >> lead.length);
  for (int i = 1; i < lead.length; ++i) {
    if (static_cast<std::size_t>(i) >= text.size()) return {kReplacement, i, false};
    const auto byte = static_cast<unsigned char>(text[static_cast<std::size_t>(i)]);
    const bool fits =
        i == 1 ? byte >= lead.secondLow && byte <= lead.secondHigh : (byte & 0xC0) == 0x80;
    // The unfit byte is not consumed, as it may begin a character: E2 82 41 gives U+FFFD of length
    // 2, then 'A'.
    if (!fits) return {kReplacement, i, false};
    codePoint = codePoint << 6 | (byte & 0x3Fu);
  }
  return {codePoint, lead.length, true};
}

Character DecodeUtf16(std::u16string_view text) {
  if (IsHighSurrogate(text[0]) && text.size() > 1 && IsLowSurrogate(text[1])) {
    // Each half carries ten bits: D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600.
    return {0x10000u + ((text[0] & 0x3FFu) << 10) + (text[1] & 0x3FFu), 2, true};
  }
  if (IsHighSurrogate(text[0]) || IsLowSurrogate(text[0])) return {kReplacement, 1, false};
  return {text[0], 1, true};
}

int EncodeUtf8(char32_t codePoint, char* bytes) {
  if (codePoint < 0x80) {
    bytes[0] = static_cast<char>(codePoint);
    return 1;
  }
  const int length = codePoint < 0x800 ? 2 : codePoint < 0x10000 ? 3 : 4;
  for (int i = length - 1; i > 0; --i, codePoint >>= 6) {
    bytes[i] = static_cast<char>(0x80 | (codePoint & 0x3F));
  }
  // The shift makes the length marker, 0xC0, 0xE0 or 0xF0. The loop has already moved the code
  // point down to the bits that belong beside it.
  bytes[0] = static_cast<char>((0xF00 >> length & 0xFF) | codePoint);
  return length;
}

int EncodeUtf16(char32_t codePoint, char16_t* units) {
  if (codePoint < 0x10000) {
    units[0] = static_cast<char16_t>(codePoint);
    return 1;
  }
  // 0xD7C0 is 0xD800 - 0x40, which takes off the 0x10000 in the same step: 0x1F600 >> 10 is 0x7D
  // and gives 0xD83D.
  units[0] = static_cast<char16_t>(0xD7C0 + (codePoint >> 10));
  units[1] = static_cast<char16_t>(0xDC00 + (codePoint & 0x3FF));
  return 2;
}

std::u16string ToUtf16(std::string_view text) {
  std::u16string result;
  // Enough for any input, since no character takes more UTF-16 units than UTF-8 bytes.
  result.reserve(text.size());
  while (!text.empty()) {
    const Character character = DecodeUtf8(text);
    char16_t units[2];
    result.append(units, static_cast<std::size_t>(EncodeUtf16(character.codePoint, units)));
    text.remove_prefix(static_cast<std::size_t>(character.length));
  }
  return result;
}

std::string ToUtf8(std::u16string_view text) {
  std::string result;
  result.reserve(text.size());
  while (!text.empty()) {
    const Character character = DecodeUtf16(text);
    char bytes[4];
    result.append(bytes, static_cast<std::size_t>(EncodeUtf8(character.codePoint, bytes)));
    text.remove_prefix(static_cast<std::size_t>(character.length));
  }
  return result;
}

}  // namespace Platform

// Conversion between code pages and UTF-16.
#include "platform/Text.h"

#include <algorithm>
#include <iterator>

#include "platform/system/Failure.h"
#include "platform/system/Unicode.h"

using Platform::Fail;

namespace {

// CP_ACP is treated as this page too, so both conversions accept either number for the same table.
constexpr UINT kAnsiPage = 1252;

// Page 1252 is Latin-1 but for these, from 0x80 on. Its five gaps stay control characters.
constexpr char16_t kAnsiSpecials[] = {
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

// Bytes 0x80 to 0x9F index the table by byte - 0x80, so 0x80 gives U+20AC and 0x9F gives U+0178.
// Other bytes equal their code unit.
char16_t FromAnsiByte(unsigned char byte) {
  return byte >= 0x80 && byte < 0xA0 ? kAnsiSpecials[byte - 0x80] : byte;
}

// -1 when the page has no such character.
int ToAnsi(char16_t unit) {
  // Units 0x80 to 0x9F must go on to the table: only the five gaps encode to their own value
  // there. 0x81 is found and gives 0x81, while 0x80 is not found and gives -1.
  if (unit < 0x80 || (unit >= 0xA0 && unit < 0x100)) return unit;
  const auto* found = std::ranges::find(kAnsiSpecials, unit);
  // The place in the table gives the byte back: U+2022 stands at index 21, so it becomes 0x95.
  return found == std::end(kAnsiSpecials) ? -1 : 0x80 + static_cast<int>(found - kAnsiSpecials);
}

// Collects a conversion's result, or only its length when there is no room at all.
template <typename Unit>
class Output {
 public:
  Output(Unit* buffer, int size) : buffer_(buffer), size_(size) {}

  // Takes a character whole or not at all, so a surrogate pair or a byte sequence is never split
  // at the end of the buffer. With size 0 the buffer is not touched, it may be null, and only the
  // length grows.
  bool Append(const Unit* units, int count) {
    if (size_ > 0) {
      if (count > size_ - length_) return false;
      std::copy_n(units, count, buffer_ + length_);
    }
    length_ += count;
    return true;
  }
  int Length() const { return length_; }

 private:
  Unit* buffer_;
  int size_;
  int length_ = 0;
};

// A count of -1 means terminated text and a count of 0 is refused. Size 0 asks for the length
// alone, the one case where the buffer may be null.
bool AreGood(const void* text, int count, const void* buffer, int size) {
  return text && (count > 0 || count == -1) && size >= 0 && (size == 0 || buffer) && text != buffer;
}

template <typename Unit>
std::basic_string_view<Unit> TextOf(const Unit* text, int count) {
  if (count != -1) return {text, static_cast<std::size_t>(count)};
  // The terminator belongs to the view and is converted and counted like any other unit: "ab" with
  // count -1 gives 3. With an explicit count it is converted only if the count covers it.
  return {text, std::char_traits<Unit>::length(text) + 1};
}

}  // namespace

std::u16string Platform::FromAnsi(std::string_view text) {
  std::u16string wide(text.size(), 0);
  // The parameter must be unsigned: where char is signed, byte 0x80 would otherwise be negative.
  std::ranges::transform(text, wide.begin(), [](unsigned char byte) { return FromAnsiByte(byte); });
  return wide;
}

UINT GetACP() { return kAnsiPage; }

int MultiByteToWideChar(UINT codePage, DWORD flags, LPCSTR text, int count, LPWSTR wide, int size) {
  const bool isUtf8 = codePage == CP_UTF8;
  if (!AreGood(text, count, wide, size) ||
      (!isUtf8 && codePage != CP_ACP && codePage != kAnsiPage)) {
    return Fail(ERROR_INVALID_PARAMETER);
  }
  // MB_PRECOMPOSED is accepted for the ANSI page only, and changes nothing in the result.
  if (flags & ~(MB_ERR_INVALID_CHARS | (isUtf8 ? 0 : MB_PRECOMPOSED))) {
    return Fail(ERROR_INVALID_FLAGS);
  }

  Output<char16_t> output(wide, size);
  std::string_view rest = TextOf(text, count);
  while (!rest.empty()) {
    // These three values are the answer for the ANSI page, one unit for each byte. UTF-8 replaces
    // all of them below.
    char16_t units[2] = {FromAnsiByte(static_cast<unsigned char>(rest[0]))};
    int unitCount = 1;
    int taken = 1;
    if (isUtf8) {
      const Platform::Character character = Platform::DecodeUtf8(rest);
      // Without the flag, broken bytes go on as U+FFFD. With it the call fails at that point, when
      // earlier units may already be in the buffer.
      if (!character.valid && flags & MB_ERR_INVALID_CHARS) {
        return Fail(ERROR_NO_UNICODE_TRANSLATION);
      }
      unitCount = Platform::EncodeUtf16(character.codePoint, units);
      taken = character.length;
    }
    if (!output.Append(units, unitCount)) return Fail(ERROR_INSUFFICIENT_BUFFER);
    rest.remove_prefix(static_cast<std::size_t>(taken));
  }
  return output.Length();
}

namespace {

int ToUtf8Page(DWORD flags, std::u16string_view rest, Output<char> output) {
  while (!rest.empty()) {
    const Platform::Character character = Platform::DecodeUtf16(rest);
    // An unpaired surrogate fails only with the flag; otherwise it is written as U+FFFD, which
    // takes three bytes.
    if (!character.valid && flags & WC_ERR_INVALID_CHARS) return Fail(ERROR_NO_UNICODE_TRANSLATION);
    char bytes[4];
    if (!output.Append(bytes, Platform::EncodeUtf8(character.codePoint, bytes))) {
      return Fail(ERROR_INSUFFICIENT_BUFFER);
    }
    rest.remove_prefix(static_cast<std::size_t>(character.length));
  }
  return output.Length();
}

int ToAnsiPage(std::u16string_view text, Output<char> output, char missing, BOOL* usedDefault) {
  BOOL isMissing = FALSE;
  for (char16_t unit : text) {
    // Units are looked up one by one, so a character made of a surrogate pair yields the missing
    // byte twice.
    const int found = ToAnsi(unit);
    isMissing |= found < 0;
    const char byte = found < 0 ? missing : static_cast<char>(found);
    if (!output.Append(&byte, 1)) return Fail(ERROR_INSUFFICIENT_BUFFER);
  }
  // Reached only on success: when the buffer is too small, the caller's flag keeps its old value.
  if (usedDefault) *usedDefault = isMissing;
  return output.Length();
}

}  // namespace

int WideCharToMultiByte(UINT codePage, DWORD flags, LPCWSTR wide, int count, LPSTR text, int size,
                        LPCSTR defaultChar, BOOL* usedDefault) {
  const bool isUtf8 = codePage == CP_UTF8;
  // UTF-8 can encode every character, so a default character or a request to report its use is
  // refused there.
  if (!AreGood(wide, count, text, size) || (isUtf8 && (defaultChar || usedDefault)) ||
      (!isUtf8 && codePage != CP_ACP && codePage != kAnsiPage)) {
    return Fail(ERROR_INVALID_PARAMETER);
  }
  // WC_NO_BEST_FIT_CHARS needs no further handling, because ToAnsi finds exact matches only.
  if (flags & ~(isUtf8 ? WC_ERR_INVALID_CHARS : WC_NO_BEST_FIT_CHARS)) {
    return Fail(ERROR_INVALID_FLAGS);
  }
  const std::u16string_view all = TextOf(wide, count);
  return isUtf8 ? ToUtf8Page(flags, all, {text, size})
                : ToAnsiPage(all, {text, size}, defaultChar ? *defaultChar : '?', usedDefault);
}

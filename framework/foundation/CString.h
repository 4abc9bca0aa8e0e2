// The framework's text: shared UTF-8. Copies share one buffer and cost a counted reference.
//
// Narrow text (const char*) is 7-bit ASCII: every other byte becomes '?'. Wide text is UTF-16; text
// in a code page goes through the MultiByte operations. A character is a code point.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Vantor {

class CBlock;
class CStringPos;
struct CStringBuffer;

class CString {
 public:
  CString() = default;
  CString(const CString& other) noexcept;
  CString(CString&& other) noexcept : buffer_(other.buffer_) { other.buffer_ = nullptr; }
  CString(const char* ascii);  // NOLINT: texts are written as literals everywhere
  CString(const char* ascii, std::uint32_t length);
  explicit CString(const char16_t* wide);
  CString(const char16_t* wide, std::uint32_t units);
  explicit CString(std::u16string_view wide);
  ~CString() { Release(); }

  CString& operator=(const CString& other) noexcept;
  CString& operator=(CString&& other) noexcept;
  CString& operator=(const char* ascii);
  CString& operator=(const char16_t* wide);

  CString& Clear();
  CString& AssignASCII(const char* bytes, std::uint32_t offset, std::uint32_t count);
  CString& AssignUTF16(const char16_t* units, std::uint32_t start, std::uint32_t count);
  CString& AssignUTF16(const CBlock& units, std::uint32_t start, std::uint32_t count);
  CString& AssignWide(std::u16string_view wide);
  CString& AssignMultiByte(const char* bytes, std::uint32_t offset, std::uint32_t count,
                           std::uint32_t codePage);
  CString& AssignMultiByte(const CBlock& bytes, std::uint32_t offset, std::uint32_t count,
                           std::uint32_t codePage);
  CString& AssignMultiByte(const std::string& bytes, std::uint32_t offset, std::uint32_t count,
                           std::uint32_t codePage);
  CString& AssignRepeated(std::uint32_t codePoint, std::uint32_t n);

  bool IsEmpty() const { return !buffer_; }
  bool HasText() const { return buffer_; }
  std::uint32_t GetLength() const;  // characters
  std::uint32_t GetByteLength() const;
  std::string_view GetUTF8() const;  // valid until the string changes

  bool operator==(const CString& other) const;

  // -1, 0 or 1 by bytes. Without case sensitivity A to Z equal a to z; nothing else is folded.
  int Compare(const char* text, bool caseSensitive) const;
  bool BeginsWith(const char* text, bool caseSensitive) const;

  // -1, 0 or 1 in the order of the system's, or of an invariant, language.
  int CollateCompare(const CString& other, bool caseSensitive, bool diacriticSensitive,
                     bool systemLocale) const;

  // The character behind the first single '&'; 0 when there is none.
  std::uint32_t GetMnemonic() const;

  // `count` 0 inserts, an empty replacement erases.
  CString& AppendChar(std::uint32_t codePoint, std::uint32_t n = 1);
  CString& PrependChar(std::uint32_t codePoint, std::uint32_t n = 1);
  CString& ReplaceChars(const CStringPos& at, std::uint32_t count, std::uint32_t codePoint,
                        std::uint32_t n);
  CString& Append(const CString& other);
  CString& Prepend(const CString& other);
  CString& Insert(const CStringPos& at, const CString& other);
  CString& Replace(const CStringPos& at, std::uint32_t count, const CString& other);
  friend CString operator+(const CString& a, const CString& b);

  CString& DoubleAmpersands();       // so that menus and buttons show them
  CString& ExpandCarriageReturns();  // a line feed behind each
  CString& EnsureTrailingNul();      // U+0000 as the last character, once

  CString Left(const CStringPos& end) const;
  CString Mid(const CStringPos& from) const;
  CString Substring(const CStringPos& from, const CStringPos& to) const;

  CStringPos Begin() const;
  CStringPos End() const;
  CStringPos GetPos(std::uint32_t n) const;  // the n-th character, or the end

  std::uint32_t GetUTF16(CBlock& units) const;  // each returns the number of units or bytes
  std::uint32_t GetWide(std::u16string& wide) const;
  std::u16string ToWide() const;
  std::uint32_t GetBytes(CBlock& bytes) const;
  std::uint32_t GetMultiByte(CBlock& bytes, std::uint32_t codePage) const;
  std::uint32_t GetMultiByte(std::string& bytes, std::uint32_t codePage) const;

  // NUL-terminated copies in one scratch block each, valid until the next call.
  const char* ToCString() const;
  const char16_t* ToWideCString() const;

  // Turns "$$$/key/path=Default text" into the text to show. Any other text stays as it is.
  CString& Localize();

  // Replaces caret escapes ("^n", "^^", "^T") by their characters; placeholders stay.
  CString& ExpandCarets();

  // Fills the first placeholder "^index" with the localised value.
  CString& ReplaceParam(std::uint32_t index, const CString& value);

 private:
  friend class CStringPos;

  void Release() noexcept;
  std::uint8_t* PrepareBytes(std::uint32_t bytes);
  std::uint8_t* ReplaceBytes(std::uint32_t offset, std::uint32_t oldCount, std::uint32_t newCount);
  CString& ReplaceRange(std::uint32_t offset, std::uint32_t oldBytes, std::uint32_t oldChars,
                        const CString& other);
  CString& InsertAfterEach(std::uint32_t codePoint, std::uint32_t inserted);

  CStringBuffer* buffer_ = nullptr;  // null for the empty text, never a buffer without bytes
};

// A place in a string that knows its byte and its character, so that walking never rescans. Valid
// while the string lives and does not change.
class CStringPos {
 public:
  CStringPos(const CString& string, std::uint32_t byteOffset, std::uint32_t charIndex)
      : string_(&string), byteOffset_(byteOffset), charIndex_(charIndex) {}

  std::uint32_t GetByteOffset() const { return byteOffset_; }
  std::uint32_t GetCharIndex() const { return charIndex_; }

  bool NotAtStart() const { return charIndex_ != 0; }
  bool NotAtEnd() const { return charIndex_ != string_->GetLength(); }
  bool NotAtLastChar() const;  // true also for an empty string

  void Next();  // neither leaves the string
  void Prev();
  void SetToEnd();
  std::uint32_t GetChar() const;  // 0 at the end
  std::uint32_t NextChar();       // moves, then reads
  std::uint32_t GetCharAndNext();

  // Each moves onto the match. Without one, forward searches end at the string's end and backward
  // ones at its start. The forward ones begin at the position itself, FindPrev before it.
  bool FindNext(std::uint32_t codePoint);
  bool FindPrev(std::uint32_t codePoint);
  bool FindString(const CString& needle);

 private:
  bool FindBytesForward(std::string_view bytes);

  const CString* string_;
  std::uint32_t byteOffset_;
  std::uint32_t charIndex_;
};

}  // namespace Vantor

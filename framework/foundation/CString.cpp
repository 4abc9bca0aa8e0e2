/*
 * Implements a copy-on-write UTF-8 string and the positions that walk it. New bytes go in through
 * PrepareBytes when the whole text is replaced and through ReplaceBytes when a part is; both see
 * to it that the string has a buffer of its own before the caller writes, and both leave the
 * character count to the caller. Text in other encodings is converted by way of scratch memory.
 * Edits are addressed by CStringPos, which carries byte offset and character index together, so
 * the two must always be moved in step.
 */
#include "framework/foundation/CString.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <limits>
#include <memory>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/Memory.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/TextCodec.h"
#include "platform/Kernel.h"

namespace Vantor {

// The text behind strings that are equal by copying. The count is atomic and the bytes change only
// while it is 1, so strings that share a buffer need no lock.
struct CStringBuffer {
  ~CStringBuffer() { FreeMemory(data); }

  // The storage is the length rounded up to 16 and is reallocated only when that changes.
  void Resize(std::uint32_t bytes) {
    // Computed in 64 bits, so that rounding up a length close to the 32-bit limit can't wrap. 20
    // bytes occupy 32: growing to 30 stays in place, growing to 33 reallocates to 48.
    const std::uint64_t oldStorage = (std::uint64_t{byteLength} + 15) & ~std::uint64_t{15};
    const std::uint64_t storage = (std::uint64_t{bytes} + 15) & ~std::uint64_t{15};
    if (storage != oldStorage) {
      data = static_cast<std::uint8_t*>(ReallocMemory(data, oldStorage, storage));
    }
    // Set last, so that data and length still agree should the reallocation throw.
    byteLength = bytes;
  }
  // The acquire pairs with the decrement in Release: once the count reads 1, the former sharers
  // have finished with the bytes and they may be changed.
  bool IsShared() const { return refCount.load(std::memory_order_acquire) > 1; }

  std::uint8_t* data = nullptr;  // not NUL-terminated
  std::uint32_t byteLength = 0;
  std::uint32_t charCount = 0;
  std::atomic<std::uint32_t> refCount{1};
};

namespace {

const std::uint8_t* AsBytes(const char* text) {
  return reinterpret_cast<const std::uint8_t*>(text);
}

// Lengths are held in 32 bits. Callers form sums and products in 64 and pass them through here, so
// that an oversized text throws instead of wrapping to a short length.
std::uint32_t CheckedLength(std::uint64_t bytes) {
  if (bytes > std::numeric_limits<std::uint32_t>::max()) {
    throw CSystemError(CSystemError::kOutOfMemory);
  }
  return static_cast<std::uint32_t>(bytes);
}

// Counts the bytes that don't have the form 10xxxxxx, as those only continue a character: 61 C3 A9
// is three bytes and two characters.
std::uint32_t CountChars(std::string_view utf8) {
  return static_cast<std::uint32_t>(
      std::count_if(utf8.begin(), utf8.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

std::uint8_t Fold(std::uint8_t byte, bool caseSensitive) {
  return !caseSensitive && byte >= 'A' && byte <= 'Z' ? byte + 32 : byte;
}

// The result points into the caller's buffer, which has to outlive it.
std::string_view Encode(std::uint32_t codePoint, char (&buffer)[6]) {
  return {buffer, EncodeUTF8(codePoint, reinterpret_cast<std::uint8_t*>(buffer))};
}

}  // namespace

// Sharing

CString::CString(const CString& other) noexcept : buffer_(other.buffer_) {
  // Relaxed order is enough: `other` holds a reference throughout, so the count can't fall to 0
  // meanwhile.
  if (buffer_) buffer_->refCount.fetch_add(1, std::memory_order_relaxed);
}

void CString::Release() noexcept {
  CStringBuffer* buffer = buffer_;
  buffer_ = nullptr;
  // fetch_sub returns the count before the decrement, so 1 means that this was the last reference.
  // The order acq_rel makes the other threads' use of the buffer complete before it is deleted.
  if (buffer && buffer->refCount.fetch_sub(1, std::memory_order_acq_rel) == 1) delete buffer;
}

CString& CString::operator=(const CString& other) noexcept {
  // Strings that already share a buffer need no work, which covers self-assignment too.
  if (buffer_ != other.buffer_) {
    CStringBuffer* buffer = other.buffer_;
    if (buffer) buffer->refCount.fetch_add(1, std::memory_order_relaxed);
    Release();
    buffer_ = buffer;
  }
  return *this;
}

CString& CString::operator=(CString&& other) noexcept {
  // The old text moves into `other` and is released when that string is changed or destroyed.
  std::swap(buffer_, other.buffer_);
  return *this;
}

CString& CString::Clear() {
  Release();
  return *this;
}

// A private buffer of so many bytes for the caller to fill, together with its character count.
std::uint8_t* CString::PrepareBytes(std::uint32_t bytes) {
  // A shared buffer is dropped, not copied, since its whole text is about to be replaced. A
  // private one is reused, so its old bytes are lost as well: the source of the new text must not
  // lie in it.
  if (!bytes || (buffer_ && buffer_->IsShared())) Release();
  if (!bytes) return nullptr;
  if (buffer_) {
    buffer_->Resize(bytes);
  } else {
    // Owned by the unique_ptr until Resize has succeeded, so nothing leaks and buffer_ never
    // points to a buffer without storage.
    auto fresh = std::make_unique<CStringBuffer>();
    fresh->Resize(bytes);
    buffer_ = fresh.release();
  }
  return buffer_->data;
}

// Makes room for an edit in a private buffer. The caller writes the new bytes and corrects the
// character count. The text stays as it was when memory runs out.
std::uint8_t* CString::ReplaceBytes(std::uint32_t offset, std::uint32_t oldCount,
                                    std::uint32_t newCount) {
  // Offset and oldCount must lie within the text. Replacing 2 bytes at offset 3 of a 10-byte text
  // by 5 gives a length of 13 and a tail of 5 bytes, which moves from offset 5 to 8.
  const std::uint32_t oldLength = GetByteLength();
  const std::uint32_t length = CheckedLength(std::uint64_t{oldLength} - oldCount + newCount);
  const std::uint32_t tail = oldLength - offset - oldCount;
  if (!length) {
    Release();
    return nullptr;
  }
  // The other holders must not see the edit, so head and tail are copied into a fresh buffer with
  // the gap left between them. The old one is released only when the new one is complete.
  if (!buffer_ || buffer_->IsShared()) {
    auto fresh = std::make_unique<CStringBuffer>();
    fresh->Resize(length);
    if (buffer_) {
      std::memcpy(fresh->data, buffer_->data, offset);
      std::memcpy(fresh->data + offset + newCount, buffer_->data + offset + oldCount, tail);
      fresh->charCount = buffer_->charCount;
    }
    Release();
    buffer_ = fresh.release();
    return buffer_->data + offset;
  }
  // Growing comes before the move and shrinking after it, so that the tail lies inside the storage
  // both where it is read and where it is written.
  if (newCount > oldCount) buffer_->Resize(length);
  std::memmove(buffer_->data + offset + newCount, buffer_->data + offset + oldCount, tail);
  if (newCount < oldCount) buffer_->Resize(length);
  return buffer_->data + offset;
}

CString& CString::ReplaceRange(std::uint32_t offset, std::uint32_t oldBytes, std::uint32_t oldChars,
                               const CString& other) {
  const CString source = other;  // it may be this string
  const std::string_view bytes = source.GetUTF8();
  // If `source` shares this string's buffer, the count is at least 2. ReplaceBytes then builds a
  // fresh buffer, and `bytes` stays readable in the old one.
  std::uint8_t* out = ReplaceBytes(offset, oldBytes, source.GetByteLength());
  if (!bytes.empty()) std::memcpy(out, bytes.data(), bytes.size());
  // The difference may wrap below zero, but unsigned addition brings the sum out right: 10
  // characters with 4 replaced by 1 become 7. Without a buffer the text is empty and there is no
  // count to correct.
  if (buffer_) buffer_->charCount += source.GetLength() - oldChars;
  return *this;
}

// From other forms of text

CString::CString(const char* ascii) { *this = ascii; }
CString::CString(const char* ascii, std::uint32_t length) { AssignASCII(ascii, 0, length); }
CString::CString(const char16_t* wide) { *this = wide; }
CString::CString(const char16_t* wide, std::uint32_t units) { AssignUTF16(wide, 0, units); }
CString::CString(std::u16string_view wide) { AssignWide(wide); }

CString& CString::operator=(const char* ascii) {
  return AssignASCII(ascii, 0, ascii ? CheckedLength(std::strlen(ascii)) : 0);
}

CString& CString::operator=(const char16_t* wide) { return wide ? AssignWide(wide) : Clear(); }

CString& CString::AssignASCII(const char* bytes, std::uint32_t offset, std::uint32_t count) {
  if (!bytes || !count) return Clear();
  CopyASCII(AsBytes(bytes) + offset, PrepareBytes(count), count);
  // Each source byte becomes one ASCII character, so one number serves as byte and character
  // count.
  buffer_->charCount = count;
  return *this;
}

CString& CString::AssignUTF16(const char16_t* units, std::uint32_t start, std::uint32_t count) {
  if (!units || !count) return Clear();
  // A unit needs at most 3 bytes in UTF-8; a surrogate pair needs 4 for its two units. The exact
  // length is known only after the conversion, hence the detour through a scratch block.
  CMemoryBlock scratch(std::uint64_t{count} * 3);
  // Goes into the conversion as the number of units and comes back as the number of characters.
  std::uint32_t chars = count;
  const std::uint32_t bytes = UTF16ToUTF8(units + start, scratch.GetData(), &chars);
  std::memcpy(PrepareBytes(bytes), scratch.GetData(), bytes);
  buffer_->charCount = chars;
  return *this;
}

CString& CString::AssignUTF16(const CBlock& units, std::uint32_t start, std::uint32_t count) {
  return AssignUTF16(units.As<char16_t>(), start, count);
}

CString& CString::AssignWide(std::u16string_view wide) {
  return AssignUTF16(wide.data(), 0, CheckedLength(wide.size()));
}

CString& CString::AssignMultiByte(const char* bytes, std::uint32_t offset, std::uint32_t count,
                                  std::uint32_t codePage) {
  if (!bytes || !count) return Clear();
  constexpr auto kLargest = std::numeric_limits<int>::max();
  const std::uint64_t room = std::uint64_t{count} * 2 + 128;
  // The system call takes its sizes as int. A text too long for that, from about a billion bytes
  // on, gives an empty string.
  if (room > kLargest) return Clear();
  CMemoryBlock scratch(room * sizeof(char16_t));
  const int units = MultiByteToWideChar(codePage, 0, bytes + offset, static_cast<int>(count),
                                        scratch.As<char16_t>(), static_cast<int>(room));
  // The call returns 0 when it fails, and the string is then cleared.
  return units < 1 ? Clear() : AssignUTF16(scratch, 0, units);
}

CString& CString::AssignMultiByte(const CBlock& bytes, std::uint32_t offset, std::uint32_t count,
                                  std::uint32_t codePage) {
  return AssignMultiByte(bytes.As<char>(), offset, count, codePage);
}

CString& CString::AssignMultiByte(const std::string& bytes, std::uint32_t offset,
                                  std::uint32_t count, std::uint32_t codePage) {
  return AssignMultiByte(bytes.data(), offset, count, codePage);
}

CString& CString::AssignRepeated(std::uint32_t codePoint, std::uint32_t n) {
  std::uint8_t sequence[6];
  const std::uint32_t length = EncodeUTF8(codePoint, sequence);
  // With n at 0 this drops the buffer and returns null, which is why the count is set only when a
  // buffer exists.
  std::uint8_t* out = PrepareBytes(CheckedLength(std::uint64_t{length} * n));
  FillUTF8(sequence, length, n, out);
  if (buffer_) buffer_->charCount = n;
  return *this;
}

// Queries

std::uint32_t CString::GetLength() const { return buffer_ ? buffer_->charCount : 0; }
std::uint32_t CString::GetByteLength() const { return buffer_ ? buffer_->byteLength : 0; }

std::string_view CString::GetUTF8() const {
  if (!buffer_) return {};
  return {reinterpret_cast<const char*>(buffer_->data), buffer_->byteLength};
}

bool CString::operator==(const CString& other) const {
  // Nothing is normalised: an accented letter stored as one character differs from the same letter
  // followed by a combining accent.
  return buffer_ == other.buffer_ || GetUTF8() == other.GetUTF8();
}

int CString::Compare(const char* text, bool caseSensitive) const {
  const std::string_view bytes = GetUTF8();
  if (!text) text = "";
  if (bytes.empty()) return *text ? -1 : 0;
  for (std::size_t i = 0;; ++i) {
    // Past its end our text reads as 0, just like the terminator of `text`, so the shorter one
    // comes first: "ab" against "abc" compares 0 with 'c' and gives -1.
    const std::uint8_t ours = i < bytes.size() ? Fold(bytes[i], caseSensitive) : 0;
    const std::uint8_t theirs = Fold(text[i], caseSensitive);
    if (ours != theirs) return ours < theirs ? -1 : 1;
    if (!ours) return 0;
  }
}

bool CString::BeginsWith(const char* text, bool caseSensitive) const {
  const std::string_view bytes = GetUTF8();
  const std::string_view start = text ? text : "";
  // A null or empty start counts as no match.
  return !start.empty() && start.size() <= bytes.size() &&
         std::equal(start.begin(), start.end(), bytes.begin(), [=](char a, char b) {
           return Fold(a, caseSensitive) == Fold(b, caseSensitive);
         });
}

int CString::CollateCompare(const CString& other, bool caseSensitive, bool diacriticSensitive,
                            bool systemLocale) const {
  // Decided without the system: the empty text precedes any other, and two empty ones are equal.
  if (IsEmpty() || other.IsEmpty()) return HasText() - other.HasText();

  constexpr LCID kEnglishUnitedStates = 0x0409;
  // The invariant locale exists from Windows XP on. Older systems get US English, so that there
  // too the order doesn't follow the system's language unless systemLocale asks for it.
  const LCID locale = systemLocale           ? LOCALE_SYSTEM_DEFAULT
                      : IsWindowsXPOrLater() ? LOCALE_INVARIANT
                                             : kEnglishUnitedStates;
  const DWORD flags = NORM_IGNOREWIDTH | (caseSensitive ? 0 : NORM_IGNORECASE) |
                      (diacriticSensitive ? 0 : NORM_IGNORENONSPACE);
  int order;
  // Windows versions outside the NT line have no working CompareStringW, so the texts are compared
  // in the system's code page there.
  if (IsWindowsNT()) {
    const std::u16string a = ToWide();
    const std::u16string b = other.ToWide();
    order = CompareStringW(locale, flags, a.data(), static_cast<int>(a.size()), b.data(),
                           static_cast<int>(b.size()));
  } else {
    std::string a;
    std::string b;
    GetMultiByte(a, CP_ACP);
    other.GetMultiByte(b, CP_ACP);
    order = CompareStringA(locale, flags, a.data(), static_cast<int>(a.size()), b.data(),
                           static_cast<int>(b.size()));
  }
  return order == CSTR_EQUAL ? 0 : order == CSTR_GREATER_THAN ? 1 : -1;
}

std::uint32_t CString::GetMnemonic() const {
  CStringPos pos = Begin();
  while (pos.FindNext('&')) {
    const std::uint32_t next = pos.NextChar();  // 0 at the end
    // A doubled '&' stands for the sign itself and is skipped as a pair: in "A && B&c" the search
    // goes on behind the first two and returns 'c'.
    if (next != '&') return next;
    pos.Next();
  }
  return 0;
}

// Editing

CString& CString::AppendChar(std::uint32_t codePoint, std::uint32_t n) {
  return ReplaceChars(End(), 0, codePoint, n);
}

CString& CString::PrependChar(std::uint32_t codePoint, std::uint32_t n) {
  return ReplaceChars(Begin(), 0, codePoint, n);
}

CString& CString::ReplaceChars(const CStringPos& at, std::uint32_t count, std::uint32_t codePoint,
                               std::uint32_t n) {
  return Replace(at, count, CString().AssignRepeated(codePoint, n));
}

CString& CString::Append(const CString& other) { return Insert(End(), other); }
CString& CString::Prepend(const CString& other) { return Insert(Begin(), other); }
CString& CString::Insert(const CStringPos& at, const CString& other) {
  return Replace(at, 0, other);
}

// The other editing methods here end in this one. Offset, index and count are cut to the text, so
// a count of 5 with 3 characters left replaces 3. The byte offset and character index of `at` are
// cut separately and must belong to the same place.
CString& CString::Replace(const CStringPos& at, std::uint32_t count, const CString& other) {
  const std::uint32_t offset = std::min(at.GetByteOffset(), GetByteLength());
  const std::uint32_t chars =
      std::min(count, GetLength() - std::min(at.GetCharIndex(), GetLength()));
  const std::uint32_t bytes =
      chars ? UTF8ByteCount(buffer_->data + offset, buffer_->byteLength - offset, chars) : 0;
  // Nothing to remove and nothing to insert: returning here spares a shared buffer a needless
  // copy.
  if (!bytes && other.IsEmpty()) return *this;
  return ReplaceRange(offset, bytes, chars, other);
}

CString operator+(const CString& a, const CString& b) { return CString(a).Append(b); }

CString& CString::InsertAfterEach(std::uint32_t codePoint, std::uint32_t inserted) {
  // The edit happens at `pos` and not before it, so its offset and index stay right although the
  // text changes. The step inside the loop passes the match, and the loop's own passes the
  // inserted character; without that, doubling '&' would find its own insertions for ever. "a&b"
  // becomes "a&&b", and the search resumes at 'b'.
  for (CStringPos pos = Begin(); pos.FindNext(codePoint); pos.Next()) {
    pos.Next();
    ReplaceChars(pos, 0, inserted, 1);
  }
  return *this;
}

CString& CString::DoubleAmpersands() { return InsertAfterEach('&', '&'); }
CString& CString::ExpandCarriageReturns() { return InsertAfterEach('\r', '\n'); }

CString& CString::EnsureTrailingNul() {
  // Looking at the last byte is enough, since in UTF-8 a zero byte occurs only as U+0000.
  return HasText() && GetUTF8().back() == 0 ? *this : AppendChar(0);
}

// Parts and positions

CString CString::Left(const CStringPos& end) const { return Substring(Begin(), end); }
CString CString::Mid(const CStringPos& from) const { return Substring(from, End()); }

CString CString::Substring(const CStringPos& from, const CStringPos& to) const {
  CString result;
  const std::uint32_t end = std::min(to.GetByteOffset(), GetByteLength());
  // Ends that are equal or in reverse order give an empty text.
  if (end <= from.GetByteOffset() || to.GetCharIndex() <= from.GetCharIndex()) return result;
  const std::uint32_t bytes = end - from.GetByteOffset();
  // The whole text is asked for, so the result shares the buffer instead of copying it.
  if (bytes == GetByteLength()) return *this;
  std::memcpy(result.PrepareBytes(bytes), buffer_->data + from.GetByteOffset(), bytes);
  // Both positions know their index, so the characters need not be counted again.
  result.buffer_->charCount = to.GetCharIndex() - from.GetCharIndex();
  return result;
}

CStringPos CString::Begin() const { return {*this, 0, 0}; }
CStringPos CString::End() const { return {*this, GetByteLength(), GetLength()}; }

CStringPos CString::GetPos(std::uint32_t n) const {
  if (n >= GetLength()) return End();
  return {*this, n ? UTF8ByteCount(buffer_->data, buffer_->byteLength, n) : 0, n};
}

void CStringPos::SetToEnd() { *this = string_->End(); }

bool CStringPos::NotAtLastChar() const {
  return string_->IsEmpty() || charIndex_ != string_->GetLength() - 1;
}

void CStringPos::Next() {
  const std::string_view text = string_->GetUTF8();
  // At the end nothing moves, so offset and index stay in step and loops may call this freely.
  if (byteOffset_ >= text.size()) return;
  byteOffset_ += UTF8ByteCount(AsBytes(text.data()) + byteOffset_,
                               static_cast<std::uint32_t>(text.size()) - byteOffset_, 1);
  ++charIndex_;
}

void CStringPos::Prev() {
  const std::string_view text = string_->GetUTF8();
  if (!byteOffset_ || byteOffset_ > text.size()) return;
  // Goes back over continuation bytes to the first byte of the character: behind 61 C3 A9 the
  // offset falls from 3 to 2 to 1, while the index falls by one.
  do {
    --byteOffset_;
  } while (byteOffset_ && (text[byteOffset_] & 0xC0) == 0x80);
  --charIndex_;
}

std::uint32_t CStringPos::GetChar() const {
  const std::string_view text = string_->GetUTF8();
  if (byteOffset_ >= text.size()) return 0;
  std::uint32_t length;
  return DecodeUTF8(AsBytes(text.data()) + byteOffset_,
                    static_cast<std::uint32_t>(text.size()) - byteOffset_, &length);
}

std::uint32_t CStringPos::NextChar() {
  Next();
  return GetChar();
}

std::uint32_t CStringPos::GetCharAndNext() {
  const std::uint32_t codePoint = GetChar();
  Next();
  return codePoint;
}

// Characters never lie inside one another, so the searches compare bytes.

bool CStringPos::FindBytesForward(std::string_view bytes) {
  const std::string_view text = string_->GetUTF8();
  // An empty needle is treated as not found, whereas find would match it on the spot.
  const std::size_t found = bytes.empty() ? text.npos : text.find(bytes, byteOffset_);
  if (found == text.npos) {
    SetToEnd();
    return false;
  }
  // Only the stretch that was passed over is counted, which keeps the index right without a scan
  // from the start.
  charIndex_ += CountChars(text.substr(byteOffset_, found - byteOffset_));
  byteOffset_ = static_cast<std::uint32_t>(found);
  return true;
}

bool CStringPos::FindNext(std::uint32_t codePoint) {
  char buffer[6];
  return FindBytesForward(Encode(codePoint, buffer));
}

bool CStringPos::FindString(const CString& needle) { return FindBytesForward(needle.GetUTF8()); }

bool CStringPos::FindPrev(std::uint32_t codePoint) {
  char buffer[6];
  // Cutting the text at the position means that a match must end there or earlier. Repeated calls
  // therefore move on to earlier matches by themselves, while FindNext needs a step past the last
  // match first.
  const std::string_view before = string_->GetUTF8().substr(0, byteOffset_);
  const std::size_t found = before.rfind(Encode(codePoint, buffer));
  if (found == before.npos) {
    byteOffset_ = 0;
    charIndex_ = 0;
    return false;
  }
  // The stretch from the match to the old position includes the match itself: from the end of
  // "a&b" the match is at byte 1, "&b" counts 2, and the index goes from 3 to 1.
  charIndex_ -= CountChars(before.substr(found));
  byteOffset_ = static_cast<std::uint32_t>(found);
  return true;
}

// To other forms of text

std::uint32_t CString::GetUTF16(CBlock& units) const {
  if (IsEmpty()) {
    units.Free();
    return 0;
  }
  // A character takes at most two UTF-16 units. The block is made that large first and cut to the
  // units written afterwards.
  units.SetSize(std::uint64_t{buffer_->charCount} * 2 * sizeof(char16_t));
  const std::uint32_t count =
      UTF8ToUTF16(buffer_->data, buffer_->byteLength, units.As<char16_t>(), buffer_->charCount);
  units.SetSize(std::uint64_t{count} * sizeof(char16_t));
  return count;
}

std::uint32_t CString::GetWide(std::u16string& wide) const {
  wide.resize(std::size_t{GetLength()} * 2);
  if (buffer_) {
    // The second resize cuts the worst-case length of two units a character to what was written.
    wide.resize(UTF8ToUTF16(buffer_->data, buffer_->byteLength, wide.data(), buffer_->charCount));
  }
  return static_cast<std::uint32_t>(wide.size());
}

std::u16string CString::ToWide() const {
  std::u16string wide;
  GetWide(wide);
  return wide;
}

std::uint32_t CString::GetBytes(CBlock& bytes) const {
  bytes.AssignBytes(GetUTF8().data(), 0, GetByteLength());
  return GetByteLength();
}

std::uint32_t CString::GetMultiByte(CBlock& bytes, std::uint32_t codePage) const {
  const std::u16string wide = ToWide();
  constexpr auto kLargest = std::numeric_limits<int>::max();
  const std::uint64_t room = std::uint64_t{GetLength()} * 4 + 256;
  int count = 0;
  // An empty text and one whose room exceeds int never reach the system call. They leave the count
  // at 0, as does a failed conversion, and the result is then empty.
  if (!wide.empty() && room <= kLargest) {
    bytes.SetSize(room);
    count = WideCharToMultiByte(codePage, 0, wide.data(), static_cast<int>(wide.size()),
                                bytes.As<char>(), static_cast<int>(room), nullptr, nullptr);
  }
  bytes.SetSize(std::max(count, 0));
  return static_cast<std::uint32_t>(bytes.GetSize());
}

std::uint32_t CString::GetMultiByte(std::string& bytes, std::uint32_t codePage) const {
  CMemoryBlock scratch;
  const std::uint32_t count = GetMultiByte(scratch, codePage);
  bytes.assign(count ? scratch.As<char>() : "", count);
  return count;
}

const char* CString::ToCString() const {
  // One block serves all strings, so a call on another string overwrites the result too: two
  // results can't be used in one expression, and threads must not call this at the same time.
  static CMemoryBlock scratch(4, 256);
  const std::uint32_t length = GetByteLength();
  scratch.SetSize(std::uint64_t{length} + 1);
  if (length) std::memcpy(scratch.GetData(), buffer_->data, length);
  scratch.GetData()[length] = 0;
  return scratch.As<char>();
}

const char16_t* CString::ToWideCString() const {
  static CMemoryBlock scratch(8, 512);
  const std::uint32_t units = GetUTF16(scratch);
  // GetUTF16 has cut the block to the text, so it grows by one unit for the terminator. This
  // relies on SetSize keeping the units already written.
  scratch.SetSize((std::uint64_t{units} + 1) * sizeof(char16_t));
  scratch.As<char16_t>()[units] = 0;
  return scratch.As<char16_t>();
}

}  // namespace Vantor

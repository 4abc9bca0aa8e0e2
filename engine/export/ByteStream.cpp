/*
 * Writes numbers and texts as bytes in two forms: readable text through a plain stream, binary
 * through oLittleEndByteStream. The buffered stream holds one unbroken run of bytes and the place
 * in the target where it starts. Write and Seek flush that run when the next bytes would not fit
 * or lie elsewhere.
 */
#include "engine/export/ByteStream.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <iterator>
#include <type_traits>

namespace Calvora {

namespace {

const std::uint8_t* ToBytes(const char* text) {
  return reinterpret_cast<const std::uint8_t*>(text);
}

// Shifting an unsigned value gives the same bytes on every machine, for negative numbers too: the
// 16-bit -2 goes out as FE FF.
template <typename T>
oLittleEndByteStream& PutNumber(oLittleEndByteStream& stream, T value) {
  std::uint8_t bytes[sizeof(T)];
  for (std::size_t i = 0; i < sizeof(T); ++i) {
    bytes[i] = static_cast<std::uint8_t>(static_cast<std::make_unsigned_t<T>>(value) >> (8 * i));
  }
  stream.Write(bytes, sizeof(T));
  return stream;
}

}  // namespace

// A derived stream whose PutByte calls Write must override Write, or the two would call each other
// without end.
void OByteStream::Write(const std::uint8_t* data, std::uint32_t count) {
  std::for_each_n(data, count, [this](std::uint8_t byte) { PutByte(byte); });
}

OByteStream& operator<<(OByteStream& stream, std::string_view text) {
  stream.Write(ToBytes(text.data()), static_cast<std::uint32_t>(text.size()));
  return stream;
}

OByteStream& operator<<(OByteStream& stream, double value) {
  constexpr int kSignificantDigits = 6;
  // Six digits with sign, point and exponent, such as -1.23457e-308, take 13 characters, so the
  // buffer can't run out.
  char text[32];
  const char* end =
      std::to_chars(text, std::end(text), value, std::chars_format::general, kSignificantDigits)
          .ptr;
  return stream << std::string_view(text, end);
}

// Buffered

OBufferedByteStream::OBufferedByteStream(OByteStream& target, std::uint32_t capacity)
    : target_(target), capacity_(capacity), position_(target.Tell()) {
  buffer_.reserve(capacity);
}

void OBufferedByteStream::Write(const std::uint8_t* data, std::uint32_t count) {
  // With a capacity of 8 and 6 bytes held, 3 more flush the 6 first. A block larger than the
  // capacity flushes here too, so it can't overtake the bytes before it.
  if (!buffer_.empty() && position_ - bufferStart_ + count > capacity_) Flush();
  if (count > capacity_) {
    target_.Seek(position_);
    target_.Write(data, count);
    position_ += count;
    return;
  }
  if (buffer_.empty()) bufferStart_ = position_;
  const std::size_t offset = position_ - bufferStart_;
  // After a seek back the buffer must not shrink: 4 bytes at offset 2 of 10 leave it at 10.
  buffer_.resize(std::max(buffer_.size(), offset + count));
  std::copy_n(data, count, buffer_.begin() + static_cast<std::ptrdiff_t>(offset));
  position_ += count;
}

void OBufferedByteStream::Seek(std::uint64_t position) {
  // The end counts as inside, so appending goes on without a flush.
  const bool isBuffered = position >= bufferStart_ && position <= bufferStart_ + buffer_.size();
  if (!buffer_.empty() && !isBuffered) Flush();
  position_ = position;
}

void OBufferedByteStream::Flush() {
  if (buffer_.empty()) return;
  target_.Seek(bufferStart_);
  target_.Write(buffer_.data(), static_cast<std::uint32_t>(buffer_.size()));
  buffer_.clear();
}

// Binary

oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::uint8_t value) {
  return PutNumber(stream, value);
}
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::int16_t value) {
  return PutNumber(stream, value);
}
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::uint16_t value) {
  return PutNumber(stream, value);
}
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::int32_t value) {
  return PutNumber(stream, value);
}
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::uint32_t value) {
  return PutNumber(stream, value);
}
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, float value) {
  return PutNumber(stream, std::bit_cast<std::uint32_t>(value));
}

oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::string_view text) {
  stream.Write(ToBytes(text.data()), static_cast<std::uint32_t>(text.size()));
  stream.PutByte(0);
  return stream;
}

}  // namespace Calvora

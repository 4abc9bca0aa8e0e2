// The streams through which exported files are written. A stream owns nothing below it.
//
// Failures are exceptions. A file is good only after its topmost stream's Flush has returned.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Calvora {

class OByteStream {
 public:
  OByteStream() = default;
  OByteStream(const OByteStream&) = delete;
  OByteStream& operator=(const OByteStream&) = delete;
  virtual ~OByteStream() = default;

  virtual void PutByte(std::uint8_t byte) = 0;
  virtual void Write(const std::uint8_t* data, std::uint32_t count);
  virtual void Seek(std::uint64_t position) = 0;
  virtual std::uint64_t Tell() const = 0;
};

// As text, whatever the user's language: a number has six significant digits, 1000 or 0.5 or 1e+06.
OByteStream& operator<<(OByteStream& stream, std::string_view text);
OByteStream& operator<<(OByteStream& stream, double value);

// Gathers small writes. What has not been flushed when it is destroyed is lost: the file has
// failed.
class OBufferedByteStream final : public OByteStream {
 public:
  OBufferedByteStream(OByteStream& target, std::uint32_t capacity);

  void PutByte(std::uint8_t byte) override { Write(&byte, 1); }
  void Write(const std::uint8_t* data, std::uint32_t count) override;
  void Seek(std::uint64_t position) override;
  std::uint64_t Tell() const override { return position_; }
  void Flush();

 private:
  OByteStream& target_;
  const std::uint32_t capacity_;
  std::uint64_t position_;
  std::uint64_t bufferStart_ = 0;     // in the target
  std::vector<std::uint8_t> buffer_;  // what the target doesn't have yet
};

// Writes numbers in binary, the least significant byte first, and texts with a zero behind them.
class oLittleEndByteStream final : public OByteStream {
 public:
  explicit oLittleEndByteStream(OByteStream& target) : target_(target) {}

  void PutByte(std::uint8_t byte) override { target_.PutByte(byte); }
  void Write(const std::uint8_t* data, std::uint32_t count) override { target_.Write(data, count); }
  void Seek(std::uint64_t position) override { target_.Seek(position); }
  std::uint64_t Tell() const override { return target_.Tell(); }

 private:
  OByteStream& target_;
};

oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::uint8_t value);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::int16_t value);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::uint16_t value);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::int32_t value);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::uint32_t value);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, float value);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, std::string_view text);
oLittleEndByteStream& operator<<(oLittleEndByteStream& stream, double value) = delete;

}  // namespace Calvora

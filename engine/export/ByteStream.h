// The streams through which exported files are written. A stream owns nothing below it.
//
// Failures are exceptions. A file is good only after its topmost stream's Flush has returned.
#pragma once

#include <cstdint>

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

}  // namespace Calvora

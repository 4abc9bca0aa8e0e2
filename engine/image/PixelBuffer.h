// Plain pixel storage: packed rows, top to bottom.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

#include "engine/image/IntRect.h"

namespace Calvora {

class PixelBuffer {
 public:
  // Zero bytes when clear is set, undefined ones otherwise. Throws bad_alloc_image, also for a
  // size that is negative or cannot be addressed.
  PixelBuffer(IntSize size, int bitsPerPixel, bool clear);
  PixelBuffer(const PixelBuffer& other);
  PixelBuffer& operator=(const PixelBuffer&) = delete;

  std::uint8_t* GetData() { return data_.get(); }
  const std::uint8_t* GetData() const { return data_.get(); }
  std::size_t GetByteCount() const { return byteCount_; }
  std::size_t GetRowBytes() const { return rowBytes_; }
  int GetBitsPerPixel() const { return bitsPerPixel_; }
  IntSize GetSize() const { return size_; }

 private:
  std::unique_ptr<std::uint8_t[]> data_;
  std::size_t byteCount_;
  std::size_t rowBytes_;
  int bitsPerPixel_;
  IntSize size_;
};

}  // namespace Calvora

/*
 * Allocates packed rows of pixels and reports a failed allocation, or a size that cannot be
 * addressed, as bad_alloc_image.
 */
#include "engine/image/PixelBuffer.h"

#include <cstring>
#include <limits>

#include "engine/image/PixelTypes.h"

namespace Calvora {
namespace {

std::unique_ptr<std::uint8_t[]> AllocateBytes(std::size_t count) {
  try {
    return std::make_unique_for_overwrite<std::uint8_t[]>(count);
  } catch (const std::bad_alloc&) {
    throw bad_alloc_image();
  }
}

}  // namespace

PixelBuffer::PixelBuffer(IntSize size, int bitsPerPixel, bool clear)
    : bitsPerPixel_(bitsPerPixel), size_(size) {
  if (size.width < 0 || size.height < 0) throw bad_alloc_image();
  // Rounded up to whole bytes: 3 pixels of 1 bit take (3 + 7) / 8 = 1 byte.
  rowBytes_ = (static_cast<std::size_t>(size.width) * bitsPerPixel + 7) / 8;
  const std::size_t limit = std::numeric_limits<std::ptrdiff_t>::max();
  // Dividing the limit keeps the test itself from overflowing; a height of 0 would divide by zero.
  if (size.height != 0 && rowBytes_ > limit / size.height) throw bad_alloc_image();
  byteCount_ = rowBytes_ * size.height;
  data_ = AllocateBytes(byteCount_);
  if (clear) std::memset(data_.get(), 0, byteCount_);
}

// The byte count comes from other because data_ is initialised before this object's own
// byteCount_.
PixelBuffer::PixelBuffer(const PixelBuffer& other)
    : data_(AllocateBytes(other.byteCount_)),
      byteCount_(other.byteCount_),
      rowBytes_(other.rowBytes_),
      bitsPerPixel_(other.bitsPerPixel_),
      size_(other.size_) {
  std::memcpy(data_.get(), other.data_.get(), byteCount_);
}

}  // namespace Calvora

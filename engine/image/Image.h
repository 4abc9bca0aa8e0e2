// A plain picture of one pixel type: one run of memory with packed rows. It is a block of a
// TiledImage, and serves on its own where an untiled picture is wanted.
#pragma once

#include <memory>

#include "engine/image/ImageIterator.h"
#include "engine/image/PixelBuffer.h"
#include "engine/image/PixelPatch.h"
#include "engine/image/PixelTypes.h"

namespace Calvora {

template <class T>
class Image {
 public:
  using Pixel = T;

  // Pixels are zero when clear is set, undefined otherwise. Throws bad_alloc_image.
  Image(IntSize size, bool clear) : size_(size) {
    if (size == IntSize{}) return;
    buffer_ = std::make_unique<PixelBuffer>(size, static_cast<int>(sizeof(T)) * 8, clear);
    pixels_ = reinterpret_cast<T*>(buffer_->GetData());
  }
  Image(const Image& other) : size_(other.size_) {
    if (!other.buffer_) return;
    buffer_ = std::make_unique<PixelBuffer>(*other.buffer_);
    pixels_ = reinterpret_cast<T*>(buffer_->GetData());
  }
  Image& operator=(const Image&) = delete;

  IntSize GetSize() const { return size_; }
  int GetWidth() const { return size_.width; }
  int GetHeight() const { return size_.height; }
  IntRect GetBounds() const { return IntRect::Of(size_); }

  // Unchecked: 0 <= y < height.
  T* Row(int y) { return pixels_ + std::ptrdiff_t{y} * size_.width; }
  const T* Row(int y) const { return pixels_ + std::ptrdiff_t{y} * size_.width; }

  // Does nothing outside the picture.
  void SetPixel(const T& pixel, int x, int y) {
    if (GetBounds().Contains(x, y)) Row(y)[x] = pixel;
  }

  // See ImageIterator.h. Without a rectangle, the whole picture.
  ImageIterator<Image> Begin(const IntRect& rect) { return {*this, rect}; }
  ImageIterator<Image> End(const IntRect& rect) { return Begin(rect).ToEnd(); }
  ImageIterator<Image> Begin() { return Begin(GetBounds()); }
  ImageIterator<Image> End() { return End(GetBounds()); }

  // See PixelPatch.h.
  PixelPatch<T> WritePatch(int x, int y, int width, int height) {
    return {Row(y) + x, size_.width, width, height};
  }
  PixelPatch<const T> ReadPatch(int x, int y, int width, int height) const {
    return {Row(y) + x, size_.width, width, height};
  }

  const PixelBuffer* GetBuffer() const { return buffer_.get(); }

 private:
  IntSize size_;
  std::unique_ptr<PixelBuffer> buffer_;  // null for a picture of 0 by 0 pixels
  T* pixels_ = nullptr;
};

}  // namespace Calvora

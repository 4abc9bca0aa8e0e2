// Walks the pixels of a rectangle row by row, left to right.
//
//   for (auto pixel = image.Begin(rect), end = image.End(rect); pixel != end; ++pixel) ...
//
// In a cell of a tiled image without a block, each pixel reads as the fill pixel and writes are
// lost. Convenient where speed does not matter; kernels walk patches (PixelPatch.h).
#pragma once

#include "engine/image/PixelPatch.h"
#include "engine/image/PixelTypes.h"

namespace Calvora {

// Picture is an Image<T> or a TiledImage<T>, which must outlive the iterator.
template <class Picture>
class ImageIterator {
 public:
  using T = typename Picture::Pixel;

  // At the first pixel of the rectangle clipped to the picture.
  ImageIterator(Picture& picture, const IntRect& rect)
      : picture_(&picture), rect_(rect.Intersect(picture.GetBounds())), x_(rect_.x), y_(rect_.y) {
    LoadSegment();
  }

  // One step behind the last pixel.
  ImageIterator ToEnd() const {
    ImageIterator end(*this);
    end.x_ = rect_.x;
    end.y_ = rect_.y + rect_.height;
    end.LoadSegment();
    return end;
  }

  T& operator*() {
    if (current_) return *current_;
    lost_ = PixelTraits<T>::kFill;
    return lost_;
  }
  T* operator->() { return &**this; }

  ImageIterator& operator++() {
    ++x_;
    if (current_) ++current_;
    if (x_ == segmentEnd_) {
      if (x_ == rect_.x + rect_.width) {
        x_ = rect_.x;
        ++y_;
      }
      LoadSegment();
    }
    return *this;
  }

  // Both walk the same rectangle of the same picture.
  friend bool operator==(const ImageIterator& a, const ImageIterator& b) {
    return a.x_ == b.x_ && a.y_ == b.y_;
  }

 private:
  void LoadSegment() {
    current_ = nullptr;
    if (y_ == rect_.y + rect_.height) return;
    const auto patch = picture_->WritePatch(x_, y_, rect_.x + rect_.width - x_, 1);
    current_ = patch.pixels;
    segmentEnd_ = x_ + patch.width;
  }

  Picture* picture_;
  IntRect rect_;
  int x_;
  int y_;
  T* current_ = nullptr;  // null in a cell without a block and at the end
  int segmentEnd_ = 0;    // the column behind the pixels that follow current_ in memory
  T lost_{};
};

}  // namespace Calvora

// What a pen or brush does to pixels: its colours joined with them by the context's mix mode.
#pragma once

#include <algorithm>
#include <vector>

#include "platform/drawing/DeviceContext.h"

namespace Platform {

// Every mix of a pen with a pixel changes each bit to: (bit & keep) ^ flip.
struct Mix {
  std::uint32_t keep;
  std::uint32_t flip;
};

// The four low bits of `results` are what becomes of a bit for pen and pixel 00, 01, 10 and 11.
inline Mix MixOf(int results, std::uint32_t pen) {
  const auto when = [&](int bit) { return results >> bit & 1 ? ~0u : 0u; };
  const std::uint32_t fromClear = (when(0) & ~pen) | (when(2) & pen);
  const std::uint32_t fromSet = (when(1) & ~pen) | (when(3) & pen);
  return {fromClear ^ fromSet, fromClear};
}

class Paint {
 public:
  Paint(HDC context, const PaintSource& source, int mixMode)
      : isNull_(source.isNull), color_(MixOf(mixMode - 1, source.color)) {
    if (source.width == 0 || isNull_) return;
    width_ = source.width;
    height_ = source.height;
    const DrawingState& state = context->state;
    origin_ = {context->origin.x + state.brushOrigin.x, context->origin.y + state.brushOrigin.y};
    const std::uint32_t twoColors[] = {PixelOf(state.textColor), PixelOf(state.backgroundColor)};
    picture_.reserve(source.picture.size());
    for (const std::uint32_t pixel : source.picture) {
      picture_.push_back(MixOf(mixMode - 1, source.isMonochrome ? twoColors[pixel] : pixel));
    }
  }

  bool IsNull() const { return isNull_; }

  // For shapes that are drawn pixel by pixel.
  Mix At(int x, int y) const {
    if (width_ == 0) return color_;
    return picture_[static_cast<std::size_t>(Wrapped(y - origin_.y, height_) * width_ +
                                             Wrapped(x - origin_.x, width_))];
  }

  void operator()(std::uint32_t* pixels, int x, int y, int count) const {
    if (width_ != 0) {
      ApplyPicture(pixels, x, y, count);
    } else if (color_.keep == 0) {
      std::fill_n(pixels, count, color_.flip);
    } else {
      const Mix mix = color_;
      for (int i = 0; i < count; ++i) pixels[i] = (pixels[i] & mix.keep) ^ mix.flip;
    }
  }

 private:
  static int Wrapped(int value, int size) {
    const int rest = value % size;
    return rest < 0 ? rest + size : rest;
  }

  void ApplyPicture(std::uint32_t* pixels, int x, int y, int count) const {
    const Mix* row =
        picture_.data() + static_cast<std::ptrdiff_t>(Wrapped(y - origin_.y, height_)) * width_;
    int column = Wrapped(x - origin_.x, width_);
    for (int i = 0; i < count; ++i) {
      pixels[i] = (pixels[i] & row[column].keep) ^ row[column].flip;
      if (++column == width_) column = 0;
    }
  }

  bool isNull_;
  Mix color_;
  int width_ = 0;
  int height_ = 0;
  POINT origin_{};
  std::vector<Mix> picture_;
};

inline Paint BrushPaint(HDC context) {
  return {context, context->state.brush->paint, context->state.mixMode};
}
inline Paint PenPaint(HDC context) {
  return {context, context->state.pen->paint, context->state.mixMode};
}

void PaintRegion(Canvas& canvas, const Region& region, const Paint& paint);  // in pixels

}  // namespace Platform

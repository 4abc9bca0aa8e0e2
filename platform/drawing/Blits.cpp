// Pictures copied, stretched and blended from one context to another.
#include <cstring>

#include "platform/drawing/Blending.h"
#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/Paint.h"
#include "platform/drawing/Scaling.h"

using namespace Platform;

namespace {

RECT RectAt(POINT corner, int width, int height) {
  return {corner.x, corner.y, Sum(corner.x, width), Sum(corner.y, height)};
}

bool IsMonochrome(HDC context) {
  return context->state.bitmap && context->state.bitmap->IsMonochrome();
}

// The source's pixels laid out as the destination will show them, converted only where it must be.
class SourcePicture {
 public:
  // There are three outcomes: an empty area_, pixels scaled or converted into memory_, or a
  // pointer straight into the source. In the last case the source's pixels must stay in place as
  // long as the picture is used.
  SourcePicture(HDC source, const RECT& from, HDC destination, const RECT& to) {
    Pixels pixels = source->GetPixels();
    const std::uint32_t twoColors[] = {PixelOf(destination->state.textColor),
                                       PixelOf(destination->state.backgroundColor)};
    // Changes only this local copy of Pixels. A 0 bit takes the destination's text colour and a 1
    // bit its background colour.
    if (IsMonochrome(source) && !IsMonochrome(destination)) pixels.table = twoColors;
    const RECT wanted = IntersectionOf(to, destination->DrawableRegion().Bounds());
    if (Platform::IsEmpty(wanted) || pixels.width == 0) return;

    const bool isStretched = from.right - from.left != to.right - to.left ||
                             from.bottom - from.top != to.bottom - to.top;
    if (isStretched) {
      area_ = wanted;
      const bool averages = destination->state.stretchMode == HALFTONE;
      memory_ =
          averages ? ScaleSmooth(pixels, from, to, area_) : ScaleNearest(pixels, from, to, area_);
      first_ = memory_.data();
      stride_ = area_.right - area_.left;
      return;
    }
    // Only what the source really has.
    const int dx = to.left - from.left;
    const int dy = to.top - from.top;
    area_ = IntersectionOf(wanted, {dx, dy, dx + pixels.width, dy + pixels.height});
    if (Platform::IsEmpty(area_)) return;
    const int x = area_.left - dx;
    const int y = area_.top - dy;
    // Reading pixels while drawing over them would pick up results, so a picture of the
    // destination itself is copied first. ScrollPixels() relies on this.
    const bool isOwnPixels = pixels.top == destination->GetPixels().top;
    if (pixels.bits == 32 && !isOwnPixels) {
      first_ = pixels.Row32(y) + x;
      stride_ = pixels.stride / 4;
      return;
    }
    stride_ = area_.right - area_.left;
    memory_.resize(static_cast<std::size_t>(stride_ * (area_.bottom - area_.top)));
    for (int row = 0; row < area_.bottom - area_.top; ++row) {
      pixels.Load(x, y + row, static_cast<int>(stride_), memory_.data() + row * stride_);
    }
    first_ = memory_.data();
  }

  const RECT& Area() const { return area_; }  // in destination pixels; empty: nothing to draw
  std::ptrdiff_t Stride() const { return stride_; }  // in pixels
  // Takes destination pixels, which must lie within Area().
  const std::uint32_t* At(int x, int y) const {
    return first_ + (y - area_.top) * stride_ + (x - area_.left);
  }

 private:
  RECT area_{};
  const std::uint32_t* first_ = nullptr;
  std::ptrdiff_t stride_ = 0;
  std::vector<std::uint32_t> memory_;
};

struct Places {
  RECT to;
  RECT from;
};

// False for a source that cannot be read or sizes that cannot be drawn.
bool FindPlaces(HDC context, const RECT& to, HDC source, const RECT& from, Places& places) {
  if (!context || !source || IsEmpty(to) || IsEmpty(from)) return false;
  places = {Canvas(context).ToPixels(to), Canvas(source).ToPixels(from)};
  return true;
}

}  // namespace

void Platform::BlendRows(std::uint32_t* pixels, std::ptrdiff_t stride, const std::uint32_t* over,
                         std::ptrdiff_t overStride, int width, int height) {
  const auto imageOf = [&](std::uint32_t* first, std::ptrdiff_t pitch) {
    // The image only wraps the caller's pixels, so the unref below leaves them in place. pixman
    // takes the stride in bytes.
    return pixman_image_create_bits_no_clear(PIXMAN_a8r8g8b8, width, height, first,
                                             static_cast<int>(pitch * 4));
  };
  pixman_image_t* target = imageOf(pixels, stride);
  pixman_image_t* source = imageOf(const_cast<std::uint32_t*>(over), overStride);  // only read
  if (target && source) {
    pixman_image_composite32(PIXMAN_OP_OVER, source, nullptr, target, 0, 0, 0, 0, 0, 0, width,
                             height);
  }
  if (source) pixman_image_unref(source);
  if (target) pixman_image_unref(target);
}

BOOL StretchBlt(HDC context, int x, int y, int width, int height, HDC source, int sourceX,
                int sourceY, int sourceWidth, int sourceHeight, DWORD operation) {
  // The third byte holds a result bit for each of pattern, source and destination.
  const int results = static_cast<int>(operation >> 16 & 0xFF);
  // The upper four results are for pattern 1, the lower four for pattern 0; where they differ, the
  // pattern matters. SRCCOPY has 0xCC, with equal halves. PATCOPY has 0xF0, with unequal halves,
  // and so returns FALSE.
  const bool needsBrush = results >> 4 != (results & 0xF);
  Places places;
  if (needsBrush || !FindPlaces(context, RectAt({x, y}, width, height), source,
                                RectAt({sourceX, sourceY}, sourceWidth, sourceHeight), places)) {
    return FALSE;
  }
  const SourcePicture picture(source, places.from, context, places.to);
  Canvas canvas(context);
  const bool toTwoColors = IsMonochrome(context) && !IsMonochrome(source);
  const std::uint32_t sourceBackground = PixelOf(source->state.backgroundColor);
  canvas.Draw(picture.Area(), [&](std::uint32_t* pixels, int left, int row, int count) {
    const std::uint32_t* from = picture.At(left, row);
    if (toTwoColors) {
      for (int i = 0; i < count; ++i) {
        // Colour to monochrome: pixels in the source's background colour become white and all
        // others black. The highest byte is no part of the colour, so it is masked off.
        const std::uint32_t bit = (from[i] & 0xFFFFFF) == sourceBackground ? 0xFFFFFF : 0;
        const Mix mix = MixOf(results & 0xF, bit);
        pixels[i] = (pixels[i] & mix.keep) ^ mix.flip;
      }
    } else if (operation == SRCCOPY) {
      std::memcpy(pixels, from, static_cast<std::size_t>(count) * 4);
    } else {
      for (int i = 0; i < count; ++i) {
        // One formula serves the different operations: with keep all ones and flip the source
        // pixel, it is destination XOR source, as SRCINVERT needs.
        const Mix mix = MixOf(results & 0xF, from[i]);
        pixels[i] = (pixels[i] & mix.keep) ^ mix.flip;
      }
    }
  });
  return TRUE;
}

BOOL BitBlt(HDC context, int x, int y, int width, int height, HDC source, int sourceX, int sourceY,
            DWORD operation) {
  // Equal sizes keep SourcePicture off its scaling path.
  return StretchBlt(context, x, y, width, height, source, sourceX, sourceY, width, height,
                    operation);
}

BOOL AlphaBlend(HDC context, int x, int y, int width, int height, HDC source, int sourceX,
                int sourceY, int sourceWidth, int sourceHeight, BLENDFUNCTION blend) {
  Places places;
  if (blend.BlendOp != AC_SRC_OVER ||
      !FindPlaces(context, RectAt({x, y}, width, height), source,
                  RectAt({sourceX, sourceY}, sourceWidth, sourceHeight), places)) {
    return FALSE;
  }
  const SourcePicture picture(source, places.from, context, places.to);
  const bool hasAlpha = blend.AlphaFormat == AC_SRC_ALPHA && source->GetPixels().bits == 32;
  // ORed into each pixel, it makes a source without usable alpha fully opaque.
  const std::uint32_t opaque = hasAlpha ? 0 : 0xFF000000;
  const std::uint32_t strength = blend.SourceConstantAlpha;
  Canvas canvas(context);
  const Pixels& target = canvas.GetPixels();
  // Pixels that need no change can be blended in whole rectangles, straight from picture to
  // target. This takes a source with its own alpha, full strength and a 32-bit target, with both
  // strides positive.
  if (!opaque && strength == 255 && target.bits == 32 && target.stride > 0 &&
      picture.Stride() > 0) {
    canvas.VisitClipped(picture.Area(), [&](const RECT& part) {
      BlendRows(target.Row32(part.top) + part.left, target.stride / 4,
                picture.At(part.left, part.top), picture.Stride(), part.right - part.left,
                part.bottom - part.top);
    });
    return TRUE;
  }
  std::vector<std::uint32_t> faded;
  canvas.Draw(picture.Area(), [&](std::uint32_t* pixels, int left, int row, int count) {
    const std::uint32_t* from = picture.At(left, row);
    faded.resize(static_cast<std::size_t>(count));
    // An opaque red 0xFFFF0000 at strength 128 becomes 0x80800000: colour and alpha shrink
    // together, which keeps the pixel premultiplied as BlendRow() needs.
    std::transform(from, from + count, faded.begin(),
                   [&](std::uint32_t pixel) { return Scaled(pixel | opaque, strength); });
    BlendRow(pixels, faded.data(), count);
  });
  return TRUE;
}

// Moves what is on the surface and answers what must be painted anew, relative to the context's
// origin. In a view 100 wide scrolled by dx = 10, columns 10 to 100 are copied and 0 to 10 are
// answered.
Region Platform::ScrollPixels(HDC context, int dx, int dy, const RECT* scroll, const RECT* clip) {
  Canvas canvas(context);
  const Region visible = context->VisibleRegion();
  const RECT everything = visible.Bounds();
  const Region source(scroll ? canvas.ToPixels(*scroll) : everything);
  Region changing = Region(source).Offset(dx, dy);
  changing.Unite(source).Intersect(context->DrawableRegion());
  if (clip) changing.Intersect(Region(canvas.ToPixels(*clip)));

  // Only visible pixels have contents worth moving, hence the cut before the shift. The cut after
  // it keeps the copy inside the drawable area and the clip.
  Region moved = Region(source).Intersect(visible).Offset(dx, dy);
  moved.Intersect(changing);
  const RECT bounds = moved.Bounds();
  if (!moved.IsEmpty()) {
    // The same size as bounds, so nothing is scaled. One picture is taken of everything before the
    // first box is drawn, so neither the direction nor the order of the boxes matters.
    const RECT from{bounds.left - dx, bounds.top - dy, bounds.right - dx, bounds.bottom - dy};
    const SourcePicture picture(context, from, context, bounds);
    for (const pixman_box32_t& box : moved.Boxes()) {
      canvas.Draw(ToRect(box), [&](std::uint32_t* pixels, int left, int row, int count) {
        std::memcpy(pixels, picture.At(left, row), static_cast<std::size_t>(count) * 4);
      });
    }
  }
  return changing.Subtract(moved).Offset(-context->origin.x, -context->origin.y);
}

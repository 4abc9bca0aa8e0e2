// The operations of CSystemPort that draw pictures and copy pixels.
#include <algorithm>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CDrawTools.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CSystemPort.h"
#include "framework/draw/ColorConversions.h"
#include "framework/draw/PixelOperations.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

// The chosen fraction of the size is rounded and taken off p, and right and bottom follow from
// left and top, so the size stays exact whatever the rounding. With p.x 100, width 33 and fraction
// 0.5, Floor turns 16.5 into 16: left is 84 and right 117.
CRect PlaceByFractions(const CPoint& p, std::int32_t width, std::int32_t height, double fractionX,
                       double fractionY, Rounding round) {
  const std::int32_t left = p.x - static_cast<std::int32_t>(round(width * fractionX));
  const std::int32_t top = p.y - static_cast<std::int32_t>(round(height * fractionY));
  return {left, top, left + width, top + height};
}

// One shrinking side is enough for HALFTONE, which averages the source pixels that fall together:
// 100 x 100 into 200 x 50 uses it. When nothing shrinks, no pixels have to be merged and
// BLACKONWHITE just repeats them.
int StretchModeFor(const CRect& source, const CRect& destination) {
  const bool shrinks =
      destination.GetWidth() < source.GetWidth() || destination.GetHeight() < source.GetHeight();
  return shrinks ? HALFTONE : BLACKONWHITE;
}

bool IsSameSize(const CRect& a, const CRect& b) {
  return a.GetWidth() == b.GetWidth() && a.GetHeight() == b.GetHeight();
}

// A picture's part and where it is drawn.
struct Placement {
  // In the coordinates of the pixmap, while the destination is in local coordinates of the port.
  CRect source;
  CRect destination;

  bool IsEmpty() const { return source.IsEmpty() || destination.IsEmpty(); }

  // Leaves out what the pixmap doesn't have, and as much of the destination.
  void ClipSource(const CRect& bounds) {
    // The mapping below needs the source as it was, since that is what the destination stands for.
    // A source 0 to 100 on a destination 0 to 200, with a pixmap that ends at 50, leaves 0 to 50
    // on 0 to 100.
    const CRect whole = source;
    source = source.Intersect(bounds);
    if (source == whole) return;
    CRect part = source;
    MapRect(part, whole, destination, RoundNearest);
    destination = part;
  }

  // Leaves out what can't be seen. Stretched pixels would come out differently if they were cut
  // apart, so these stay.
  void ClipDestination(const CRect& visible) {
    // A stretched picture is dropped as a whole or kept as a whole.
    if (!IsSameSize(source, destination)) {
      if (destination.Intersect(visible).IsEmpty()) destination = {};
      return;
    }
    // At equal sizes one shift leads from each destination pixel to its source pixel. With source
    // left 10 and destination left 100 it is -90, so a destination cut to begin at 120 takes its
    // source from 30.
    const CPoint shift = source.GetTopLeft() - destination.GetTopLeft();
    destination = destination.Intersect(visible);
    source = destination;
    source.Offset(shift.x, shift.y);
  }

  // Enlarged so far that only what can be seen of it may be made.
  bool IsVast() const {
    constexpr std::int64_t kMostPixels = 1 << 22;
    // Equal sizes don't count, because ClipDestination has already cut them down to what is
    // visible. The product is formed in 64 bits, as two large sides would overflow 32. A
    // destination of 2048 x 2048 is exactly at the limit and not yet vast.
    return !IsSameSize(source, destination) &&
           std::int64_t{destination.GetWidth()} * destination.GetHeight() > kMostPixels;
  }

  // The source pixels that anything visible can come from.
  CRect GetNeededSource(const CRect& visible) const {
    // ClipDestination has already cut this source to the visible part.
    if (IsSameSize(source, destination)) return source;
    CRect needed = destination.Intersect(visible);
    MapRect(needed, destination, source, Floor);
    constexpr std::int32_t kNeighbours = 2;  // what rounding and smoothing reach
    // Rounding down can lose the last pixel on the right and bottom, and smoothing reads beside
    // the edge, so the part is widened. With source 0 to 100 on destination 0 to 1000 and 500 to
    // 600 visible, 50 to 60 becomes 48 to 62. The last step keeps it inside the source.
    needed = {needed.left - kNeighbours, needed.top - kNeighbours, needed.right + kNeighbours,
              needed.bottom + kNeighbours};
    return needed.Intersect(source);
  }
};

// The clip box is in logical coordinates, so it can be intersected with destinations directly. It
// is the bounding box of the clip: with a clip that isn't a rectangle, some of it may still be
// hidden.
CRect GetVisible(HDC context) {
  RECT box{};
  GetClipBox(context, &box);
  return ToCRect(box);
}

// Null for whatever the drawing operations below can't read. The limit of one to four planes also
// guards the table in DrawPixmap, which is indexed by the number of planes.
const CBasicPixmap* AsPlanar(const CPixmap& pixmap) {
  const auto* block = dynamic_cast<const CBasicPixmap*>(&pixmap);
  const std::int32_t planes = pixmap.GetPlaneCount();
  return block && pixmap.GetDepth() == 8 && planes >= 1 && planes <= 4 ? block : nullptr;
}

// Fills a pixmap, which is a part of the destination, from the source pixels beneath it.
void TakeNearest(const CBasicPixmap& source, std::int32_t plane, const Placement& place,
                 CMemoryPixmap& part) {
  CPixelAccess from;
  source.GetPixelAccess(from, place.source, plane, 1);
  CPixelAccess to;
  part.GetPixelAccess(to);
  const CRect bounds = part.GetBounds();
  // Finds the source pixel under the middle of destination pixel i, both counted from the start of
  // their rectangles. From 10 pixels to 100, i = 5 gives 11 * 10 / 200 = 0 and i = 99 gives 199 *
  // 10 / 200 = 9, so the result stays below fromSize as long as i is below toSize.
  const auto find = [](std::int64_t i, std::int64_t fromSize, std::int64_t toSize) {
    return static_cast<std::int32_t>((2 * i + 1) * fromSize / (2 * toSize));
  };
  for (std::int32_t y = 0; y < bounds.GetHeight(); ++y) {
    // The part's bounds are in destination coordinates, so its offset in the whole destination has
    // to be added before scaling.
    const auto* row =
        from.GetRow<std::uint8_t>(0, find(std::int64_t{bounds.top} + y - place.destination.top,
                                          place.source.GetHeight(), place.destination.GetHeight()));
    auto* out = to.GetRow<std::uint8_t>(0, y);
    for (std::int32_t x = 0; x < bounds.GetWidth(); ++x) {
      out[x] = row[find(std::int64_t{bounds.left} + x - place.destination.left,
                        place.source.GetWidth(), place.destination.GetWidth())];
    }
  }
}

void Blend(HDC context, const CRect& to, const CImage& image, const CRect& from, bool hasAlpha) {
  // A constant alpha of 255 leaves the strength to the pixels. With AC_SRC_ALPHA their colours
  // must already be multiplied by their alpha; without it the image is copied as opaque.
  const BLENDFUNCTION blend{AC_SRC_OVER, 0, 255, hasAlpha ? AC_SRC_ALPHA : BYTE{0}};
  SetStretchBltMode(context, StretchModeFor(from, to));
  AlphaBlend(context, to.left, to.top, to.GetWidth(), to.GetHeight(), image.GetDC(), from.left,
             from.top, from.GetWidth(), from.GetHeight(), blend);
}

}  // namespace

void CSystemPort::DrawIcon(const CSystemIcon& icon, const CRect& rect) {
  if (!icon.handle) return;
  DrawIconEx(ResetDrawState(), rect.left, rect.top, icon.handle, rect.GetWidth(), rect.GetHeight(),
             0, nullptr, DI_NORMAL);
}

void CSystemPort::DrawIcon(const CSystemIcon& icon, const CPoint& p, double fractionX,
                           double fractionY, Rounding round) {
  DrawIcon(icon, PlaceByFractions(p, icon.width, icon.height, fractionX, fractionY, round));
}

void CSystemPort::DrawPicture(const CPicture& picture, const CRect& rect) {
  if (const CPixmap* pixmap = picture.GetPixmap()) DrawPixmap(*pixmap, pixmap->GetBounds(), rect);
}

void CSystemPort::DrawPicture(const CPicture& picture, const CPoint& p, double fractionX,
                              double fractionY, Rounding round) {
  DrawPicture(picture, PlaceByFractions(p, picture.GetWidth(), picture.GetHeight(), fractionX,
                                        fractionY, round));
}

void CSystemPort::DrawPictureMask(const CPicture& picture, const CRect& rect, const CBrush& brush,
                                  bool invert) {
  if (const CPixmap* pixmap = picture.GetPixmap()) {
    DrawPixmapMask(*pixmap, pixmap->GetBounds(), rect, brush, invert);
  }
}

void CSystemPort::DrawPictureMask(const CPicture& picture, const CPoint& p, const CBrush& brush,
                                  bool invert, double fractionX, double fractionY, Rounding round) {
  DrawPictureMask(
      picture,
      PlaceByFractions(p, picture.GetWidth(), picture.GetHeight(), fractionX, fractionY, round),
      brush, invert);
}

void CSystemPort::DrawBitmap(const CBitmap& bitmap, const CRect& rect) {
  const CRect whole{0, 0, bitmap.GetWidth(), bitmap.GetHeight()};
  if (whole.IsEmpty()) return;
  const HDC context = ResetDrawState();
  // StretchBlt reads from a device context, so the bitmap is selected into a temporary one.
  const HDC source = CreateCompatibleDC(context);
  if (!source) return;
  const HGDIOBJ initial = SelectObject(source, bitmap.GetHandle());
  SetStretchBltMode(context, StretchModeFor(whole, rect));
  StretchBlt(context, rect.left, rect.top, rect.GetWidth(), rect.GetHeight(), source, 0, 0,
             whole.right, whole.bottom, SRCCOPY);
  // The bitmap belongs to the caller and can be selected into only one context at a time, so it is
  // released before the context goes.
  SelectObject(source, initial);
  DeleteDC(source);
}

void CSystemPort::DrawBitmap(const CBitmap& bitmap, const CPoint& p, double fractionX,
                             double fractionY, Rounding round) {
  DrawBitmap(bitmap, PlaceByFractions(p, bitmap.GetWidth(), bitmap.GetHeight(), fractionX,
                                      fractionY, round));
}

void CSystemPort::DrawPixmap(const CPixmap& pixmap, const CRect& source, const CRect& destination) {
  const CBasicPixmap* planar = AsPlanar(pixmap);
  Placement place{source, destination};
  if (!planar || place.IsEmpty()) return;
  const HDC context = ResetDrawState();
  const CRect visible = GetVisible(context);
  // The source comes first because cutting it can shrink the destination too. Either step can
  // leave nothing, hence the second test.
  place.ClipSource(pixmap.GetBounds());
  place.ClipDestination(visible);
  if (place.IsEmpty()) return;

  // The scratch image stands for the whole remaining source, though only `from` is converted into
  // it. Blending all of it keeps the scaling independent of what is visible; the pixels left
  // unconverted don't reach the visible part.
  const CRect scratch{0, 0, place.source.GetWidth(), place.source.GetHeight()};
  const CRect from = place.GetNeededSource(visible);
  // The same part, counted from the scratch image's corner: with a source from 40 and a needed
  // part of 60 to 80, it is 20 to 40.
  CRect to = from;
  to.Offset(-place.source.left, -place.source.top);

  using Conversion = void (*)(const CBasicPixmap&, CBasicPixmap&, const CRect&, const CRect&);
  // Ordered by number of planes, from one to four.
  constexpr Conversion kConversions[] = {CopyInverted, GrayAlphaToBGRA, PlanarToBGRX, RGBAToBGRA};
  const std::int32_t planes = pixmap.GetPlaneCount();
  CDrawTools& tools = *CDrawTools::Get();
  const CImage& image =
      *(planes == 1 ? tools.GetScratchMask(scratch) : tools.GetScratchImage(scratch));
  kConversions[planes - 1](*planar, *image.GetPixmap(), from, to);
  // Two and four planes are the forms with alpha.
  Blend(context, place.destination, image, scratch, planes % 2 == 0);
}

void CSystemPort::DrawPixmapMask(const CPixmap& pixmap, const CRect& source,
                                 const CRect& destination, const CBrush& brush, bool invert) {
  const CBasicPixmap* planar = AsPlanar(pixmap);
  Placement place{source, destination};
  if (!planar || place.IsEmpty()) return;
  const CRect visible = GetVisible(GetDC());
  place.ClipSource(pixmap.GetBounds());
  place.ClipDestination(visible);
  if (place.IsEmpty()) return;

  const bool isVast = place.IsVast();
  // Normally the whole destination is made, so that the scaled mask is the same whatever is
  // visible. Only a vast one is reduced to its visible part.
  const CRect area = isVast ? place.destination.Intersect(visible) : place.destination;
  CImage& image = *CDrawTools::Get()->GetScratchImage(area);
  image.FillRect(area, brush);
  CMemoryPixmap mask(area, 8, 1, 4);
  // With two or four planes the last one is the alpha; with a single plane it is the grey.
  const std::int32_t plane = pixmap.GetPlaneCount() - 1;
  // ScalePixmap fits the source into all of `area`, which is right only if that is the whole
  // destination. TakeNearest works out each position against the full destination, so it can make
  // just a part.
  if (isVast) {
    TakeNearest(*planar, plane, place, mask);
  } else {
    ScalePixmap(mask, pixmap, area, place.source, ESampleType::kByte, {}, {plane, 1});
  }
  if (invert) InvertPixels(mask, area);
  // The brush's pixels are multiplied by the mask, which gives them the premultiplied form that
  // blending with alpha expects.
  PremultiplyByMask(mask, *image.GetPixmap(), area, area);
  Blend(ResetDrawState(), area, image, area, true);
}

void CSystemPort::CopyBits(const CSystemPort& source, const CRect& from, const CRect& to) {
  // Each rectangle is in the local coordinates of its own port.
  const HDC context = ResetDrawState();
  SetStretchBltMode(context, StretchModeFor(from, to));
  StretchBlt(context, to.left, to.top, to.GetWidth(), to.GetHeight(), source.GetDC(), from.left,
             from.top, from.GetWidth(), from.GetHeight(), SRCCOPY);
}

void CSystemPort::CopyBitsBuffered(const CSystemPort& source, const CRect& from, const CRect& to) {
  // The buffer needs to hold only what can be seen.
  const CRect seen = to.Intersect(GetVisible(GetDC()));
  if (seen.IsEmpty()) return;
  CImage& buffer = *CDrawTools::Get()->GetCopyBuffer(seen);
  // The full rectangles are passed, so any stretching is the same as in a direct copy, and the
  // buffer keeps just the part in `seen`. All reading is done before the first pixel is written
  // here, so source and destination may overlap. The second copy is one to one.
  buffer.CopyBits(source, from, to);
  CopyBits(buffer, seen, seen);
}

}  // namespace Vantor

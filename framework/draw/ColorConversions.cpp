/*
 * Turns planar 8-bit samples into interleaved 32-bit pixels, with some operations on grey,
 * blending, hue and scale beside them. The functions that take two CBasicPixmaps start with
 * MatchRows, which checks the formats, clips both rectangles together and opens both pixmaps; when
 * nothing is left the height is zero and their loops don't run. Those that multiply by alpha go on
 * through ForPieces, where Multiply fills small buffers on the stack and Interleave packs them
 * into pixels. ApplyBlendRow and HsvToRgb overwrite their own input.
 */
#include "framework/draw/ColorConversions.h"

#include <algorithm>

#include "framework/draw/CBasicPixmap.h"
#include "framework/draw/CBlendTable.h"
#include "framework/draw/CPixelAccess.h"

namespace Vantor {
namespace {

// Rows are converted in pieces that stay in the nearest cache. The loops have no branches and no
// look-ups, so that compilers turn them into vector code.
constexpr std::int32_t kPiece = 256;

// factors * values / 255, rounded; the same as CBlendTable has.
void Multiply(const std::uint8_t* factors, const std::uint8_t* values,
              std::uint8_t* __restrict products, std::int32_t count) {
  for (std::int32_t i = 0; i < count; ++i) {
    // Adding the product's high byte before the shift turns a division by 256 into one by 255. For
    // 128 * 200: 25600 + 128 = 25728, its high byte is 100, and 25828 >> 8 = 100, where the exact
    // value is 100.4. The largest sum is 65153 + 254, which still fits 16 bits.
    const auto product = static_cast<std::uint16_t>(factors[i] * values[i] + 128);
    products[i] = static_cast<std::uint8_t>(
        static_cast<std::uint16_t>(product + static_cast<std::uint16_t>(product >> 8)) >> 8);
  }
}

// Blue goes into the lowest byte, which comes first in memory on a little-endian machine. `pixels`
// must not overlap the inputs, as __restrict promises the compiler.
void Interleave(const std::uint8_t* blue, const std::uint8_t* green, const std::uint8_t* red,
                const std::uint8_t* alpha, std::uint32_t* __restrict pixels, std::int32_t count) {
  for (std::int32_t i = 0; i < count; ++i) {
    pixels[i] = std::uint32_t{blue[i]} | std::uint32_t{green[i]} << 8 |
                std::uint32_t{red[i]} << 16 | std::uint32_t{alpha[i]} << 24;
  }
}

// Both accesses start at the first common pixel, so one x and y serve for both. The zero size is
// what MatchRows returns when there is nothing to convert.
struct Rows {
  CPixelAccess source;
  CPixelAccess destination;
  std::int32_t width = 0;
  std::int32_t height = 0;
};

// The pixels that both rectangles have, counted from their top left corners. None when one of the
// pixmaps has other samples or too few planes.
Rows MatchRows(const CBasicPixmap& source, const CRect& sourceRect, std::int32_t planes,
               const CBasicPixmap& destination, const CRect& destinationRect, std::int32_t depth) {
  Rows rows;
  if (source.GetDepth() != 8 || source.GetPlaneCount() < planes ||
      destination.GetDepth() != depth || destination.GetPlaneCount() < 1) {
    return rows;
  }
  // The source's part is moved into the destination's coordinates, clipped there and moved back,
  // so both sides lose the same pixels. A source from x = 0 to 100 that goes to x = 10 in a
  // destination 60 wide has a shift of 10: 10 to 110 becomes 10 to 60, and the source is read from
  // 0 to 50.
  const CPoint shift = destinationRect.GetTopLeft() - sourceRect.GetTopLeft();
  CRect common = sourceRect.Intersect(source.GetBounds());
  common.Offset(shift.x, shift.y);
  common = common.Intersect(destinationRect).Intersect(destination.GetBounds());
  if (common.IsEmpty()) return rows;
  destination.GetPixelAccess(rows.destination, common);
  common.Offset(-shift.x, -shift.y);
  source.GetPixelAccess(rows.source, common);
  rows.width = common.GetWidth();
  rows.height = common.GetHeight();
  return rows;
}

// Calls convert(y, x, count) for piece after piece.
template <typename Convert>
void ForPieces(const Rows& rows, Convert convert) {
  for (std::int32_t y = 0; y < rows.height; ++y) {
    for (std::int32_t x = 0; x < rows.width; x += kPiece) {
      // The last piece takes what is left: a width of 600 gives 256, 256 and 88. No count exceeds
      // kPiece, the size of the callers' buffers.
      convert(y, x, std::min(kPiece, rows.width - x));
    }
  }
}

}  // namespace

void CopyInverted(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                  const CRect& destinationRect) {
  const Rows rows = MatchRows(source, sourceRect, 1, destination, destinationRect, 8);
  for (std::int32_t y = 0; y < rows.height; ++y) {
    const auto* from = rows.source.GetRow<std::uint8_t>(0, y);
    // The complement of a byte is 255 minus it, so 30 becomes 225. It is computed as an int, hence
    // the cast back.
    std::transform(from, from + rows.width, rows.destination.GetRow<std::uint8_t>(0, y),
                   [](std::uint8_t gray) { return static_cast<std::uint8_t>(~gray); });
  }
}

void PlanarToBGRX(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                  const CRect& destinationRect) {
  const Rows rows = MatchRows(source, sourceRect, 3, destination, destinationRect, 32);
  for (std::int32_t y = 0; y < rows.height; ++y) {
    const auto* red = rows.source.GetRow<std::uint8_t>(0, y);
    const auto* green = rows.source.GetRow<std::uint8_t>(1, y);
    const auto* blue = rows.source.GetRow<std::uint8_t>(2, y);
    auto* __restrict pixels = rows.destination.GetRow<std::uint32_t>(0, y);
    for (std::int32_t x = 0; x < rows.width; ++x) {
      // The pixel is read first so that its top byte survives; the colours go in as they are, with
      // no multiplication.
      pixels[x] = (pixels[x] & 0xFF000000) | std::uint32_t{red[x]} << 16 |
                  std::uint32_t{green[x]} << 8 | blue[x];
    }
  }
}

void GrayAlphaToBGRA(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                     const CRect& destinationRect) {
  const Rows rows = MatchRows(source, sourceRect, 2, destination, destinationRect, 32);
  // Plane 0 is grey and plane 1 is alpha. The grey is multiplied once and then serves as blue,
  // green and red.
  ForPieces(rows, [&rows](std::int32_t y, std::int32_t x, std::int32_t count) {
    const auto* alpha = rows.source.GetRow<std::uint8_t>(1, y) + x;
    std::uint8_t gray[kPiece];
    Multiply(alpha, rows.source.GetRow<std::uint8_t>(0, y) + x, gray, count);
    Interleave(gray, gray, gray, alpha, rows.destination.GetRow<std::uint32_t>(0, y) + x, count);
  });
}

void RGBAToBGRA(const CBasicPixmap& source, CBasicPixmap& destination, const CRect& sourceRect,
                const CRect& destinationRect) {
  const Rows rows = MatchRows(source, sourceRect, 4, destination, destinationRect, 32);
  ForPieces(rows, [&rows](std::int32_t y, std::int32_t x, std::int32_t count) {
    const auto* alpha = rows.source.GetRow<std::uint8_t>(3, y) + x;
    std::uint8_t colors[3][kPiece];  // red, green, blue
    for (std::int32_t plane = 0; plane < 3; ++plane) {
      Multiply(alpha, rows.source.GetRow<std::uint8_t>(plane, y) + x, colors[plane], count);
    }
    // The buffers are in the planes' order, red first, while Interleave takes blue first; hence
    // the reversed indices.
    Interleave(colors[2], colors[1], colors[0], alpha,
               rows.destination.GetRow<std::uint32_t>(0, y) + x, count);
  });
}

// Takes each pixel apart, multiplies its colours by the mask and packs it again with the mask in
// the top byte. The old top byte is dropped. The colours are multiplied as they are found, so a
// second call with the same mask darkens them again.
void PremultiplyByMask(const CBasicPixmap& mask, CBasicPixmap& pixels, const CRect& maskRect,
                       const CRect& pixelsRect) {
  const Rows rows = MatchRows(mask, maskRect, 1, pixels, pixelsRect, 32);
  ForPieces(rows, [&rows](std::int32_t y, std::int32_t x, std::int32_t count) {
    const auto* alpha = rows.source.GetRow<std::uint8_t>(0, y) + x;
    auto* target = rows.destination.GetRow<std::uint32_t>(0, y) + x;
    std::uint8_t colors[3][kPiece];  // blue, green, red
    for (std::int32_t channel = 0; channel < 3; ++channel) {
      std::uint8_t* color = colors[channel];
      for (std::int32_t i = 0; i < count; ++i) {
        color[i] = static_cast<std::uint8_t>(target[i] >> (8 * channel));
      }
      // Multiply needs an output apart from its inputs, so the result goes through a second
      // buffer.
      std::uint8_t products[kPiece];
      Multiply(alpha, color, products, count);
      std::copy_n(products, count, color);
    }
    Interleave(colors[0], colors[1], colors[2], alpha, target, count);
  });
}

void ApplyBlendRow(const CPixelAccess& access, const CBlendTable& table, std::uint8_t a) {
  if (access.bitsPerPixel != 8) return;
  // One row of the table holds the products of `a` with each byte value, so a sample needs a
  // single look-up. Samples of another depth can't index it and are left alone above.
  const std::uint8_t* products = table.GetRow(a);
  for (std::int32_t plane = 0; plane < access.GetPlaneCount(); ++plane) {
    for (std::int32_t y = 0; y < access.height; ++y) {
      auto* row = access.GetRow<std::uint8_t>(plane, y);
      std::transform(row, row + access.width, row,
                     [products](std::uint8_t value) { return products[value]; });
    }
  }
}

// Splits the hue into a sector and a position f inside it, then picks from the value, its low
// point p, the falling q and the rising t. For h = 100, s = v = 255: sector 2, f = 14 * 6 = 84, p
// = 0 and t = 85, which gives 0, 255, 85. The hue 255 is in sector 5, so the table is never
// overrun.
void HsvToRgb(std::uint8_t& h, std::uint8_t& s, std::uint8_t& v) {
  constexpr std::uint32_t kSector = 43;
  const std::uint32_t sector = h / kSector;
  const std::uint32_t f = (h - kSector * sector) * 6;
  const std::uint32_t value = v;
  const std::uint32_t p = (255u - s) * value >> 8;
  const std::uint32_t q = (65535u - f * s) * value >> 16;
  const std::uint32_t t = (65535u - (255u - f) * s) * value >> 16;
  const std::uint32_t colors[6][3] = {{value, t, p}, {q, value, p}, {p, value, t},
                                      {p, q, value}, {t, p, value}, {value, p, q}};
  // Without saturation p, q and t would round to one below a value of 255, so grey takes the value
  // itself. This is read before s is overwritten below.
  const bool isGray = s == 0;
  const auto pick = [&](int channel) {
    return static_cast<std::uint8_t>(isGray ? value : colors[sector][channel]);
  };
  h = pick(0);
  s = pick(1);
  v = pick(2);
}

void ScalePixmap(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
                 const CRect& sourceRect, ESampleType type, const CPlaneRange& destinationPlanes,
                 const CPlaneRange& sourcePlanes) {
  CPixmapScaler(destination, source, destinationRect, sourceRect, type, destinationPlanes,
                sourcePlanes)
      .FinishAll();
}

}  // namespace Vantor

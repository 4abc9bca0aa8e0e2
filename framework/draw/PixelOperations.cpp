/*
 * Copies, fills and inverts rectangles of pixmaps, and fills the margins around a rectangle in
 * pixels that are already accessible. The pixmap operations build a CPixTilePlan, which hands them
 * the rectangle piece by piece, and mark each piece as modified after writing it. WithSample picks
 * the sample type from the depth, so each loop is written once for 8, 16 and 32 bits; other depths
 * change nothing. The margin functions work on one access whose first pixel is the top left corner
 * of `outer`.
 */
#include "framework/draw/PixelOperations.h"

#include <algorithm>
#include <cstring>

#include "framework/draw/CPixTilePlan.h"

namespace Vantor {
namespace {

// Calls `work` with a value of the samples' type. False for depths without samples.
template <typename Work>
bool WithSample(std::int32_t depth, Work work) {
  // The zero that is passed carries only its type, from which a generic lambda deduces T.
  switch (depth) {
    case 8:
      work(std::uint8_t{});
      return true;
    case 16:
      work(std::uint16_t{});
      return true;
    case 32:
      work(std::uint32_t{});
      return true;
    default:
      return false;
  }
}

template <typename T, typename Work>
void ForEachRow(const CPixelAccess& access, Work work) {
  for (std::int32_t plane = 0; plane < access.GetPlaneCount(); ++plane) {
    for (std::int32_t y = 0; y < access.height; ++y) work(access.GetRow<T>(plane, y), plane);
  }
}

// Runs `work` on every piece of a rectangle and marks what it wrote.
template <typename Work>
void Change(CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes, Work work) {
  CPixTilePlan plan;
  if (!plan.Add(pixmap, rect, planes)) return;
  plan.Run([&] {
    work(plan.GetAccess(0));
    plan.MarkModified(0);
    return true;
  });
}

// The destination's width, height and sample size serve for both sides, so the pieces must match
// in size and depth. Planes that only one side has are skipped.
void CopyPiece(const CPixelAccess& destination, const CPixelAccess& source) {
  const std::size_t rowBytes =
      static_cast<std::size_t>(destination.width) * destination.GetBytesPerPixel();
  const std::int32_t planes = std::min(destination.GetPlaneCount(), source.GetPlaneCount());
  for (std::int32_t plane = 0; plane < planes; ++plane) {
    for (std::int32_t y = 0; y < destination.height; ++y) {
      std::memmove(destination.GetRow<std::uint8_t>(plane, y),
                   source.GetRow<std::uint8_t>(plane, y), rowBytes);
    }
  }
}

}  // namespace

void CopyPixels(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
                const CRect& sourceRect, std::int32_t destinationFirstPlane,
                std::int32_t destinationPlaneCount, std::int32_t sourceFirstPlane,
                std::int32_t sourcePlaneCount) {
  const std::int32_t depth = destination.GetDepth();
  // The empty work makes this a mere question whether the depth is one of the three supported.
  if (source.GetDepth() != depth || !WithSample(depth, [](auto) {})) return;

  // Clip both together: what one rectangle loses, the other loses at the same place.
  const CPoint shift = destinationRect.GetTopLeft() - sourceRect.GetTopLeft();
  // For example, x from 0 to 100 in a source 80 wide, going to x = 50 in a destination 120 wide:
  // the shift is 50, 50 to 130 is cut to 50 to 120, and the source is read from 0 to 70.
  CRect from = sourceRect.Intersect(source.GetBounds());
  from.Offset(shift.x, shift.y);
  const CRect to = from.Intersect(destinationRect).Intersect(destination.GetBounds());
  from = to;
  from.Offset(-shift.x, -shift.y);

  CPixTilePlan plan;
  // The order of the Add calls sets the numbers below: 0 is the destination, 1 the source.
  if (!plan.Add(destination, to, {destinationFirstPlane, destinationPlaneCount}) ||
      !plan.Add(source, from, {sourceFirstPlane, sourcePlaneCount})) {
    return;
  }
  plan.Run([&] {
    CopyPiece(plan.GetAccess(0), plan.GetAccess(1));
    plan.MarkModified(0);
    return true;
  });
}

// `values` must point to one sample per plane, of the pixmap's own depth: for two planes of 16
// bits, two 16-bit numbers.
void FillPixels(CPixmap& pixmap, const CRect& rect, const void* values, std::int32_t firstPlane,
                std::int32_t planeCount) {
  WithSample(pixmap.GetDepth(), [&]<typename T>(T) {
    Change(pixmap, rect, {firstPlane, planeCount}, [&](const CPixelAccess& access) {
      ForEachRow<T>(access, [&](T* row, std::int32_t plane) {
        std::fill_n(row, access.width, static_cast<const T*>(values)[plane]);
      });
    });
  });
}

void InvertPixels(CPixmap& pixmap, const CRect& rect, std::int32_t firstPlane,
                  std::int32_t planeCount) {
  WithSample(pixmap.GetDepth(), [&]<typename T>(T) {
    Change(pixmap, rect, {firstPlane, planeCount}, [&](const CPixelAccess& access) {
      ForEachRow<T>(access, [&](T* row, std::int32_t) {
        // The complement of a small type is computed as an int: ~15 is -16, and the cast makes it
        // 240 for 8 bits.
        std::transform(row, row + access.width, row,
                       [](T value) { return static_cast<T>(~value); });
      });
    });
  });
}

// `inner` must lie within `outer`. Rows above and below it are filled whole, the others only at
// the sides: with `outer` from 0 to 10 and `inner` from 3 to 8, three samples on the left and two
// from position 8. An `inner` without height leaves only whole rows.
void FillMargin(const CPixelAccess& access, const CRect& outer, const CRect& inner,
                const void* values) {
  WithSample(access.bitsPerPixel, [&]<typename T>(T) {
    for (std::int32_t plane = 0; plane < access.GetPlaneCount(); ++plane) {
      const T value = static_cast<const T*>(values)[plane];
      for (std::int32_t y = outer.top; y < outer.bottom; ++y) {
        T* row = access.GetRow<T>(plane, y - outer.top);
        if (y < inner.top || y >= inner.bottom) {
          std::fill_n(row, outer.GetWidth(), value);
        } else {
          std::fill_n(row, inner.left - outer.left, value);
          std::fill_n(row + (inner.right - outer.left), outer.right - inner.right, value);
        }
      }
    }
  });
}

void ExtendMargin(const CPixelAccess& access, const CRect& outer, const CRect& inner) {
  // An empty rectangle has no edge pixels to repeat.
  if (inner.IsEmpty()) return;
  WithSample(access.bitsPerPixel, [&]<typename T>(T) {
    const std::int32_t left = inner.left - outer.left;
    const std::int32_t right = inner.right - outer.left;
    for (std::int32_t plane = 0; plane < access.GetPlaneCount(); ++plane) {
      // The sides come first, as the rows copied below must already have them; that also fills the
      // corners with the nearest corner pixel. In a row 6 wide with 7 and 9 at positions 2 and 3,
      // the result is 7 7 7 9 9 9.
      for (std::int32_t y = inner.top; y < inner.bottom; ++y) {
        T* row = access.GetRow<T>(plane, y - outer.top);
        std::fill_n(row, left, T{row[left]});  // a copy: the row itself is written to
        std::fill(row + right, row + outer.GetWidth(), T{row[right - 1]});
      }
      const T* top = access.GetRow<T>(plane, inner.top - outer.top);
      const T* bottom = access.GetRow<T>(plane, inner.bottom - 1 - outer.top);
      for (std::int32_t y = outer.top; y < inner.top; ++y) {
        std::copy_n(top, outer.GetWidth(), access.GetRow<T>(plane, y - outer.top));
      }
      for (std::int32_t y = inner.bottom; y < outer.bottom; ++y) {
        std::copy_n(bottom, outer.GetWidth(), access.GetRow<T>(plane, y - outer.top));
      }
    }
  });
}

}  // namespace Vantor

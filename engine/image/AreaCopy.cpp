/*
 * Copies rectangles between pictures of equal or different depth by treating each pixel as one
 * number and choosing its bits with masks. A copy clips its rectangles, turns the mode into a
 * template argument, splits the area into pairs of patches and ends in CopyRow. Plain copies
 * between equal types are memcpy; plain copies between depths only convert; all other modes go
 * through ComposeRow. An unlisted mode matches no case of the switch in CopyRect and so copies
 * nothing.
 */
#include "engine/image/AreaCopy.h"

#include <bit>
#include <cstring>

#include "engine/image/ClipRectPair.h"

namespace Calvora {
namespace {

// A pixel as one number, so that a mode is a mask and a loop runs on many pixels at once.
template <class T>
using Word = std::conditional_t<sizeof(T) == 1, std::uint8_t,
                                std::conditional_t<sizeof(T) == 4, std::uint32_t, std::uint64_t>>;

// Going through memcpy respects C++'s aliasing rules, which a cast of the pixel pointer to a
// number's would break.
template <class T>
Word<T> Load(const T* pixel) {
  Word<T> word;
  std::memcpy(&word, pixel, sizeof(word));
  return word;
}

template <class T>
void Store(T* pixel, Word<T> word) {
  std::memcpy(pixel, &word, sizeof(word));
}

// Building the number from a real pixel puts the alpha bits where the pixel's layout and the byte
// order have them. An alpha of -1 sets all bits of the channel, which makes a mask. bit_cast
// compiles only for equal sizes, so a pixel must have 1, 4 or 8 bytes.
template <class T>
constexpr Word<T> MakeAlphaWord(int alpha) {
  T pixel{};
  pixel.alpha = static_cast<ChannelOf<T>>(alpha);
  return std::bit_cast<Word<T>>(pixel);
}

constexpr bool IsStamp(CompositeMode mode) {
  return mode == CompositeMode::StampOpaque || mode == CompositeMode::Stamp;
}

// Converted holds the source's pixels at the destination's depth. Whether a pixel is stamped is
// decided on the alpha before conversion.
template <CompositeMode kMode, class From, class To>
void ComposeRow(const From* source, const To* converted, To* destination, int count) {
  constexpr Word<From> kSourceAlpha = MakeAlphaWord<From>(-1);
  constexpr Word<To> kAlpha = MakeAlphaWord<To>(-1);
  constexpr bool kOpaque =
      kMode == CompositeMode::CopyOpaque || kMode == CompositeMode::StampOpaque;
  constexpr Word<To> kSet = kOpaque ? MakeAlphaWord<To>(PixelTraits<To>::kFull) : Word<To>{0};
  // The bits that come from the source. A matte is nothing but alpha, so CopyColor takes no bits
  // there and leaves the destination as it was.
  constexpr Word<To> kTaken = kMode == CompositeMode::CopyAlpha              ? kAlpha
                              : kOpaque || kMode == CompositeMode::CopyColor ? Word<To>(~kAlpha)
                                                                             : Word<To>(-1);
  // The opaque modes must not keep the old alpha: its bits would be merged into those of kSet by
  // the OR. In the other modes each bit comes from exactly one side.
  constexpr Word<To> kKept = kOpaque ? Word<To>{0} : Word<To>(~kTaken);
  for (int x = 0; x < count; ++x) {
    const Word<To> old = Load(destination + x);
    const auto result =
        static_cast<Word<To>>((Load(converted + x) & kTaken) | (old & kKept) | kSet);
    // A skipped pixel gets its old value written back instead of being jumped over, so the loop
    // does the same work for each pixel and suits vector instructions.
    const bool isLeft = IsStamp(kMode) && (Load(source + x) & kSourceAlpha) == 0;
    Store(destination + x, isLeft ? old : result);
  }
}

template <CompositeMode kMode, class From, class To>
void CopyRow(const From* source, To* destination, int count) {
  if constexpr (std::is_same_v<From, To>) {
    if constexpr (kMode == CompositeMode::Copy) {
      std::memcpy(destination, source, sizeof(To) * count);
    } else {
      // Without a change of depth the source serves as its own converted row.
      ComposeRow<kMode>(source, source, destination, count);
    }
  } else if constexpr (kMode == CompositeMode::Copy) {
    for (int x = 0; x < count; ++x) destination[x] = ConvertPixel<To>(source[x]);
  } else {
    // Converts in pieces that fit a fixed buffer on the stack, so no row length needs an
    // allocation. A count of 600 runs as 256, 256 and 88.
    std::array<To, 256> converted;
    for (int x = 0; x < count; x += 256) {
      const int part = std::min(count - x, 256);
      for (int i = 0; i < part; ++i) converted[i] = ConvertPixel<To>(source[x + i]);
      ComposeRow<kMode>(source + x, converted.data(), destination + x, part);
    }
  }
}

template <CompositeMode kMode, class From, class To>
void CopyPatch(const PixelPatch<const From>& from, const PixelPatch<To>& to) {
  // With a stride of 0, each row of the source is the same memory. The stamp modes would leave
  // every pixel alone, so they stop here; the others still write the fill.
  const bool isFill = from.stride == 0;
  if (IsStamp(kMode) && isFill) return;  // its alpha is 0
  // Without gaps between rows on either side, the patch is one long row: 64 by 64 pixels become a
  // single run of 4096. A fill has stride 0 and takes the loop below.
  if (from.stride == to.width && to.stride == to.width) {
    CopyRow<kMode>(from.pixels, to.pixels, to.width * to.height);
    return;
  }
  for (int y = 0; y < to.height; ++y) CopyRow<kMode>(from.Row(y), to.Row(y), to.width);
}

template <CompositeMode kMode, class Source, class Destination>
void CopyInMode(const Source& source, Destination& destination, const IntRect& sourceRect,
                const IntRect& destinationRect) {
  using From = typename Source::Pixel;
  using To = typename Destination::Pixel;
  ForEachPatchPair(source, sourceRect, destination, destinationRect,
                   [](const PixelPatch<const From>& from, const PixelPatch<To>& to) {
                     CopyPatch<kMode>(from, to);
                   });
}

template <class Source, class Destination>
void CopyRect(const Source& source, Destination& destination, IntRect sourceRect,
              IntRect destinationRect, CompositeMode mode) {
  ClipRectPair(source.GetBounds(), destination.GetBounds(), sourceRect, destinationRect);
  const auto copy = [&]<CompositeMode kMode>() {
    CopyInMode<kMode>(source, destination, sourceRect, destinationRect);
  };
  // Choosing the mode once per rectangle makes the masks compile-time constants, so the pixel
  // loops never test it. A new mode needs a case here as well as its masks in ComposeRow.
  switch (mode) {
    case CompositeMode::Copy:
      return copy.template operator()<CompositeMode::Copy>();
    case CompositeMode::CopyColor:
      return copy.template operator()<CompositeMode::CopyColor>();
    case CompositeMode::CopyAlpha:
      return copy.template operator()<CompositeMode::CopyAlpha>();
    case CompositeMode::CopyOpaque:
      return copy.template operator()<CompositeMode::CopyOpaque>();
    case CompositeMode::StampOpaque:
      return copy.template operator()<CompositeMode::StampOpaque>();
    case CompositeMode::Stamp:
      return copy.template operator()<CompositeMode::Stamp>();
  }
}

}  // namespace

void CopyImageArea(const ImageVariant& source, ImageVariant& destination, const IntRect& sourceRect,
                   const IntRect& destinationRect, CompositeMode mode) {
  // The nested visits compile CopyRect for each pairing of depths.
  source.Visit([&](const auto& from) {
    destination.Visit([&](auto& to) { CopyRect(from, to, sourceRect, destinationRect, mode); });
  });
}

template <class T>
void CopyImageToTile(const TiledImage<T>& image, Image<T>& tile, const IntRect& imageRect,
                     const IntRect& tileRect, CompositeMode mode) {
  CopyRect(image, tile, imageRect, tileRect, mode);
}

template <class From, class To>
void CopyTileToImage(const Image<From>& tile, TiledImage<To>& image, const IntRect& tileRect,
                     const IntRect& imageRect, CompositeMode mode) {
  CopyRect(tile, image, tileRect, imageRect, mode);
}

void CopyMatteArea(const TiledImage<MattePixel>& source, TiledImage<MattePixel>& destination,
                   const IntRect& sourceRect, const IntRect& destinationRect, CompositeMode mode) {
  CopyRect(source, destination, sourceRect, destinationRect, mode);
}

// The templates are defined here and not in the header, so other sources can link only to the
// combinations listed below. A new one needs its own line.
template void CopyImageToTile(const TiledImage<MattePixel>&, Image<MattePixel>&, const IntRect&,
                              const IntRect&, CompositeMode);
template void CopyImageToTile(const TiledImage<ImagePixel>&, Image<ImagePixel>&, const IntRect&,
                              const IntRect&, CompositeMode);
template void CopyImageToTile(const TiledImage<ImagePixel16>&, Image<ImagePixel16>&, const IntRect&,
                              const IntRect&, CompositeMode);
template void CopyTileToImage(const Image<MattePixel>&, TiledImage<MattePixel>&, const IntRect&,
                              const IntRect&, CompositeMode);
template void CopyTileToImage(const Image<ImagePixel>&, TiledImage<ImagePixel>&, const IntRect&,
                              const IntRect&, CompositeMode);
template void CopyTileToImage(const Image<ImagePixel16>&, TiledImage<ImagePixel16>&, const IntRect&,
                              const IntRect&, CompositeMode);
// The one listed combination that changes depth.
template void CopyTileToImage(const Image<ImagePixel>&, TiledImage<ImagePixel16>&, const IntRect&,
                              const IntRect&, CompositeMode);

}  // namespace Calvora

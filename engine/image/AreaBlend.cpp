/*
 * Walks two clipped rectangles in step and combines their pixels by alpha, in integer arithmetic
 * where colours are mixed. The public functions first settle the pixel type through the variant,
 * then hand a small per-row or per-pixel kernel to the walkers. ForEachPixelPair is built on
 * ForEachRowPair, so both get their clipping from one place, and kernels can rely on equal counts
 * on both sides.
 */
#include "engine/image/AreaBlend.h"

#include "engine/image/ClipRectPair.h"

namespace Calvora {
namespace {

// Calls visit(sourceRow, destinationRow, count) for corresponding rows of pixels.
template <class Source, class Destination, class Visit>
void ForEachRowPair(const Source& source, IntRect sourceRect, Destination& destination,
                    IntRect destinationRect, Visit visit) {
  // The rectangles are parameters by value because clipping changes them, while callers pass the
  // unclipped ones.
  ClipRectPair(source.GetBounds(), destination.GetBounds(), sourceRect, destinationRect);
  ForEachPatchPair(source, sourceRect, destination, destinationRect,
                   [&](const auto& from, const auto& to) {
                     for (int y = 0; y < to.height; ++y) visit(from.Row(y), to.Row(y), to.width);
                   });
}

// Calls visit(sourcePixel, destinationPixel) for every pair of corresponding pixels.
template <class Source, class Destination, class Visit>
void ForEachPixelPair(const Source& source, const IntRect& sourceRect, Destination& destination,
                      const IntRect& destinationRect, Visit visit) {
  ForEachRowPair(source, sourceRect, destination, destinationRect,
                 [&](const auto* s, auto* d, int count) {
                   for (int x = 0; x < count; ++x) visit(s[x], d[x]);
                 });
}

// Runs visit on two pictures of the same depth.
template <class Visit>
void VisitPair(const ImageVariant& source, ImageVariant& destination, Visit visit) {
  source.Visit([&]<class T>(const TiledImage<T>& from) {
    if (TiledImage<T>* to = destination.Get<T>()) visit(from, *to);
  });
}

// The colour of d moved toward that of s by weight / full.
template <class T>
void MixColor(const T& s, T& d, unsigned weight) {
  // The weight must not exceed kFull, or the unsigned kFull - weight wraps around. Results round
  // down: with kFull 255, moving 100 toward 200 by a weight of 51 gives (200 * 51 + 100 * 204) /
  // 255 = 120.
  constexpr unsigned kFull = PixelTraits<T>::kFull;
  const auto mix = [=](unsigned from, unsigned to) {
    return static_cast<ChannelOf<T>>((from * weight + to * (kFull - weight)) / kFull);
  };
  d.blue = mix(s.blue, d.blue);
  d.green = mix(s.green, d.green);
  d.red = mix(s.red, d.red);
}

template <class T>
void BlendPixel(const T& s, T& d) {
  constexpr unsigned kFull = PixelTraits<T>::kFull;
  if (s.alpha >= kFull) {
    d = s;
  } else if (s.alpha != 0) {
    MixColor(s, d, s.alpha);
    // Coverage adds up to less than the sum, as the source hides part of the destination. With
    // kFull 255, alpha 51 over alpha 100 gives (100 * 204 + 51 * 255) / 255 = 131.
    d.alpha = static_cast<ChannelOf<T>>((d.alpha * (kFull - s.alpha) + s.alpha * kFull) / kFull);
  }
}

// Most pixels of a row are opaque, or not there at all.
template <class T>
void BlendRow(const T* s, T* d, int count) {
  // Each round copies a run of opaque pixels at once, then blends the one pixel that ended it. For
  // alphas 255, 255, 40, 255 that is a copy of two, a blend and a copy of one. The run may be
  // empty, or reach the end of the row, where no pixel is left to blend.
  constexpr int kFull = PixelTraits<T>::kFull;
  for (int x = 0; x < count; ++x) {
    const int first = x;
    while (x < count && s[x].alpha >= kFull) ++x;
    std::copy(s + first, s + x, d + first);
    if (x < count) BlendPixel(s[x], d[x]);
  }
}

template <class T>
void MergePixel(const T& s, T& d) {
  constexpr int kFull = PixelTraits<T>::kFull;
  if (d.alpha >= s.alpha) return;
  if (s.alpha >= kFull) {
    d = s;
    return;
  }
  // The share of the still uncovered part that must be filled to get from the old alpha to the
  // source's. With kFull 255, going from 55 to 155 fills 100 of 200, so the colour moves by a
  // weight of 127. The divisor is above 0, because d.alpha is below s.alpha, which is below kFull
  // here.
  const double share = static_cast<double>(s.alpha - d.alpha) / (kFull - d.alpha);
  MixColor(s, d, static_cast<unsigned>(share * kFull));
  d.alpha = s.alpha;
}

// The matte counts as a fraction of 255 whatever the depth of the picture, and the product is cut
// to a whole number: matte 128 on alpha 200 gives 100. Pixels outside the clipped rectangles keep
// their alpha.
template <class T>
void MaskAlpha(TiledImage<T>& image, const TiledImage<MattePixel>& matte, const IntRect& imageRect,
               const IntRect& matteRect) {
  ForEachPixelPair(matte, matteRect, image, imageRect, [](MattePixel m, T& pixel) {
    // In this order of operations 255 times any alpha gives that alpha again.
    pixel.alpha = static_cast<ChannelOf<T>>(m.alpha / 255.0 * pixel.alpha);
  });
}

}  // namespace

void BlendImageArea(const ImageVariant& source, ImageVariant& destination,
                    const IntRect& sourceRect, const IntRect& destinationRect, int mode) {
  if (mode != 0) return;
  VisitPair(source, destination, [&]<class T>(const TiledImage<T>& from, TiledImage<T>& to) {
    ForEachRowPair(from, sourceRect, to, destinationRect, BlendRow<T>);
  });
}

void MergeImageArea(const ImageVariant& source, ImageVariant& destination,
                    const IntRect& sourceRect, const IntRect& destinationRect, int mode) {
  if (mode != 0) return;
  VisitPair(source, destination, [&]<class T>(const TiledImage<T>& from, TiledImage<T>& to) {
    ForEachPixelPair(from, sourceRect, to, destinationRect, MergePixel<T>);
  });
}

void MaskImageAlpha(ImageVariant& image, const TiledImage<MattePixel>& matte,
                    const IntRect& imageRect, const IntRect& matteRect) {
  image.Visit([&](auto& picture) { MaskAlpha(picture, matte, imageRect, matteRect); });
}

void MaskImageAlpha(TiledImage<MattePixel>& image, const TiledImage<MattePixel>& matte,
                    const IntRect& imageRect, const IntRect& matteRect) {
  MaskAlpha(image, matte, imageRect, matteRect);
}

void ClearCoveredAlpha(ImageVariant& a, const ImageVariant& b, const IntRect& rectA,
                       const IntRect& rectB) {
  // VisitPair writes to its second picture, so b goes first and the rectangles swap with it.
  VisitPair(b, a, [&]<class T>(const TiledImage<T>& from, TiledImage<T>& to) {
    ForEachPixelPair(from, rectB, to, rectA, [](const T& covering, T& pixel) {
      if (covering.alpha >= pixel.alpha) pixel.alpha = 0;
    });
  });
}

void RecolorImageArea(const ImagePixel& color, ImageVariant& image, const IntRect& rect) {
  image.Visit([&]<class T>(TiledImage<T>& to) {
    const T converted = ConvertPixel<T>(color);
    ForEachPatch(to, rect, [&](const PixelPatch<T>& patch, int, int) {
      for (int y = 0; y < patch.height; ++y) {
        T* row = patch.Row(y);
        for (int x = 0; x < patch.width; ++x) {
          // Saved first, because assigning the whole pixel also overwrites the alpha with that of
          // the colour.
          const ChannelOf<T> alpha = row[x].alpha;
          if (alpha == 0) continue;
          row[x] = converted;
          row[x].alpha = alpha;
        }
      }
    });
  });
}

}  // namespace Calvora

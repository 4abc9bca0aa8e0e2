// Reads a picture at a run of positions at once. Every pixel is what SampleBilinear and its
// siblings of TiledImage give for it alone.
#pragma once

#include "engine/image/TiledImage.h"

namespace Calvora {

struct PositionSpan {
  static constexpr int kCapacity = 128;
  double x[kCapacity];
  double y[kCapacity];
};

// Whether a position is not negative and rounds to a pixel of a picture of the given size.
inline bool IsInside(IntSize size, double x, double y) {
  return x >= 0 && y >= 0 && x + 0.5 < size.width && y + 0.5 < size.height;
}

// Reads positions begin to end of the span into the same places of pixels. Returns whether all of
// them are sure to be inside the source. Without alpha, pixels read inside the source may lack it.
template <class T>
using SpanReader = bool (*)(const TiledImage<T>& source, const PositionSpan& span, int begin,
                            int end, bool withAlpha, T* pixels);

template <class T>
bool ReadNearest(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
                 bool withAlpha, T* pixels);
template <class T>
bool ReadBilinear(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
                  bool withAlpha, T* pixels);
template <class T>
bool ReadBicubic(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
                 bool withAlpha, T* pixels);

}  // namespace Calvora

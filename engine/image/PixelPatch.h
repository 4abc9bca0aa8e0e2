// Runs of pixels in memory, and the walks that cut a rectangle of a picture into them.
//
// Kernels work on patches: a rectangle of one picture, or a pair of rectangles of two, is cut where
// a block of either ends, and the kernel runs along rows with plain pointers.
//
// A picture is an Image<T> or a TiledImage<T>. Both offer
//   ReadPatch(x, y, width, height)   a patch of const pixels that always has pixels: those of a
//                                    cell without a block are the fill pixel (stride 0)
//   WritePatch(x, y, width, height)  a patch whose pixels are null in a cell without a block
// for a rectangle inside the picture. The patch starts at (x, y) and is as large as one block
// allows, up to the size asked for.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

#include "engine/image/IntRect.h"

namespace Calvora {

template <class T>
struct PixelPatch {
  T* pixels;
  std::ptrdiff_t stride;  // pixels from one row to the next
  int width;
  int height;

  T* Row(int y) const { return pixels + y * stride; }
};

// Calls visit(patch, x, y) with every stored patch of rect, clipped to the picture, where (x, y) is
// the picture's pixel at the patch's first. Cells without a block are passed over.
template <class Picture, class Visit>
void ForEachPatch(Picture& picture, const IntRect& rect, Visit visit) {
  const IntRect area = rect.Intersect(picture.GetBounds());
  for (int top = 0; top < area.height;) {
    int rows = 0;
    for (int left = 0; left < area.width;) {
      const auto patch =
          picture.WritePatch(area.x + left, area.y + top, area.width - left, area.height - top);
      if (patch.pixels) visit(patch, area.x + left, area.y + top);
      left += patch.width;
      rows = patch.height;
    }
    top += rows;
  }
}

// Calls visit(sourcePatch, destinationPatch) with patches of one size. Both rectangles lie inside
// their pictures and have the same size (ClipRectPair makes them so). Cells of the destination
// without a block are passed over.
template <class Source, class Destination, class Visit>
void ForEachPatchPair(const Source& source, const IntRect& sourceRect, Destination& destination,
                      const IntRect& destinationRect, Visit visit) {
  const int width = destinationRect.width;
  const int height = destinationRect.height;
  for (int top = 0; top < height;) {
    int rows = 0;
    for (int left = 0; left < width;) {
      auto to = destination.WritePatch(destinationRect.x + left, destinationRect.y + top,
                                       width - left, height - top);
      auto from = source.ReadPatch(sourceRect.x + left, sourceRect.y + top, to.width, to.height);
      to.width = from.width;
      to.height = from.height;
      if (to.pixels) visit(from, to);
      left += from.width;
      rows = from.height;
    }
    top += rows;
  }
}

}  // namespace Calvora

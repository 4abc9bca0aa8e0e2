// A picture stored as a grid of 256 by 256 blocks that exist only where something was written.
//
// A cell without a block reads as the fill pixel, and so does everything outside the picture;
// writes there are lost. Whoever is going to write allocates the area first. Blocks in the last
// column and row are cut to the picture. Blocks are never removed while the picture lives.
//
// When memory runs out, operations throw bad_alloc_image and leave every picture as it was.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/image/Image.h"
#include "engine/image/ImageIterator.h"

namespace Calvora {

template <class T>
class TiledImage {
 public:
  using Pixel = T;
  static constexpr int kTileSize = 256;

  // With allocateAll, every cell gets a block of undefined pixels.
  TiledImage(IntSize size, bool allocateAll);
  // Of the source's size; with copyPixels every cell gets a block with the source's pixels.
  TiledImage(const TiledImage& source, bool copyPixels);
  TiledImage(const TiledImage&) = delete;
  TiledImage& operator=(const TiledImage&) = delete;

  IntSize GetSize() const { return size_; }
  int GetWidth() const { return size_.width; }
  int GetHeight() const { return size_.height; }
  IntRect GetBounds() const { return IntRect::Of(size_); }

  // Gives every cell that the rectangle touches a block. New blocks are all zeros.
  void AllocateRect(const IntRect& rect);

  // Copies the source's pixels into the cells that mask has and this picture lacks.
  void CopyTiles(const TiledImage& source, const TiledImage& mask);

  // Copies whole cells of the source that the rectangle touches and this picture lacks: the first
  // copy of a cell wins. With clearSourceAlpha, the source's alpha in the copied cells becomes 0.
  void CopyArea(TiledImage& source, const IntRect& rect, bool clearSourceAlpha);
  void CopyArea(const TiledImage& source, const IntRect& rect);

  // Copies all blocks into target, and returns the rectangle of their cells in multiples of 256,
  // not cut to the picture. Without blocks: (2559744, 2559744, -2559488, -2559488).
  IntRect CopyTilesTo(TiledImage& target) const;

  // The rectangle of all blocks. Without blocks: (999999, 999999, -999999, -999999).
  IntRect GetAllocatedBounds() const;

  // Unites the alpha of target with this picture's, wherever both have a block.
  void UniteAlpha(TiledImage& target) const;

  // The block of the n-th cell that the rectangle touches, with the touched part in coordinates of
  // the block and of the picture. Null, writing nothing, past the last cell or without a block.
  const Image<T>* GetTileInRect(const IntRect& rect, int n, IntRect& tileRect,
                                IntRect& imageRect) const;

  // Random access. Outside the picture, reads give the fill pixel and writes are lost.
  T GetPixel(int x, int y) const {
    return GetBounds().Contains(x, y) ? PixelRef(x, y) : PixelTraits<T>::kFill;
  }
  void SetPixel(int x, int y, const T& pixel) {
    if (!GetBounds().Contains(x, y)) return;
    if (Image<T>* tile = GetTile(y / kTileSize, x / kTileSize)) {
      tile->Row(y % kTileSize)[x % kTileSize] = pixel;
    }
  }
  // Unchecked: (x, y) lies inside the picture.
  const T& PixelRef(int x, int y) const {
    const unsigned column = static_cast<unsigned>(x);
    const unsigned row = static_cast<unsigned>(y);
    const Image<T>* tile =
        tiles_[std::size_t{row / kTileSize} * columns_ + column / kTileSize].get();
    return tile ? tile->Row(row % kTileSize)[column % kTileSize] : PixelTraits<T>::kFill;
  }

  // See ImageSampler.h.
  T SampleBilinear(double x, double y) const;
  T SampleBicubic(double x, double y) const;

  // See ImageIterator.h. Without a rectangle, the whole picture.
  ImageIterator<TiledImage> Begin(const IntRect& rect) { return {*this, rect}; }
  ImageIterator<TiledImage> End(const IntRect& rect) { return Begin(rect).ToEnd(); }
  ImageIterator<TiledImage> Begin() { return Begin(GetBounds()); }
  ImageIterator<TiledImage> End() { return End(GetBounds()); }

  // See PixelPatch.h.
  PixelPatch<T> WritePatch(int x, int y, int width, int height);
  PixelPatch<const T> ReadPatch(int x, int y, int width, int height) const;

  // The grid. A block is null where the cell has none, and outside the grid.
  int GetRows() const { return rows_; }
  int GetColumns() const { return columns_; }
  Image<T>* GetTile(int row, int column) {
    return IsCell(row, column) ? tiles_[CellIndex(row, column)].get() : nullptr;
  }
  const Image<T>* GetTile(int row, int column) const {
    return IsCell(row, column) ? tiles_[CellIndex(row, column)].get() : nullptr;
  }
  IntRect GetCellRect(int row, int column) const;

 private:
  bool IsCell(int row, int column) const {
    return row >= 0 && row < rows_ && column >= 0 && column < columns_;
  }
  std::size_t CellIndex(int row, int column) const {
    return static_cast<std::size_t>(row) * columns_ + column;
  }
  // Calls visit(row, column) for every cell that the rectangle touches.
  template <class Visit>
  void ForEachCell(const IntRect& rect, Visit visit) const;
  // New blocks are made first and added only when all of them exist, so that running out of memory
  // changes nothing. make(cellRect) is asked for every cell of rect that lacks a block; it may
  // return null.
  struct NewTile {
    int row;
    int column;
    std::unique_ptr<Image<T>> tile;
  };
  template <class Make>
  std::vector<NewTile> MakeTiles(const IntRect& rect, Make make) const;
  void AddTiles(std::vector<NewTile> made);
  static std::unique_ptr<Image<T>> CopyCell(const TiledImage& source, const IntRect& cell);

  IntSize size_;
  int rows_;
  int columns_;
  std::vector<std::unique_ptr<Image<T>>> tiles_;  // row by row
};

template <class T>
PixelPatch<T> TiledImage<T>::WritePatch(int x, int y, int width, int height) {
  const int left = x % kTileSize;
  const int top = y % kTileSize;
  PixelPatch<T> patch{nullptr, 0, std::min(width, kTileSize - left),
                      std::min(height, kTileSize - top)};
  if (Image<T>* tile = GetTile(y / kTileSize, x / kTileSize)) {
    patch.pixels = tile->Row(top) + left;
    patch.stride = tile->GetWidth();
  }
  return patch;
}

template <class T>
PixelPatch<const T> TiledImage<T>::ReadPatch(int x, int y, int width, int height) const {
  static constexpr auto kFillRow = [] {
    std::array<T, kTileSize> row{};
    row.fill(PixelTraits<T>::kFill);
    return row;
  }();
  const int left = x % kTileSize;
  const int top = y % kTileSize;
  PixelPatch<const T> patch{kFillRow.data(), 0, std::min(width, kTileSize - left),
                            std::min(height, kTileSize - top)};
  if (const Image<T>* tile = GetTile(y / kTileSize, x / kTileSize)) {
    patch.pixels = tile->Row(top) + left;
    patch.stride = tile->GetWidth();
  }
  return patch;
}

extern template class TiledImage<MattePixel>;
extern template class TiledImage<ImagePixel>;
extern template class TiledImage<ImagePixel16>;

}  // namespace Calvora

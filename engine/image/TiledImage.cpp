/*
 * Allocates, copies, searches and samples the grid of blocks. Whatever adds blocks takes the same
 * path: ForEachCell finds the cells that a rectangle touches, MakeTiles collects new blocks for
 * those that lack one, and AddTiles moves them into the grid. Existing blocks are passed over on
 * the way, so their pixels stay. CopyCell makes the blocks that are filled from another picture.
 */
#include "engine/image/TiledImage.h"

#include <limits>
#include <stdexcept>

#include "engine/image/AlphaFill.h"
#include "engine/image/AreaCopy.h"
#include "engine/image/ImageSampler.h"

namespace Calvora {
namespace {

// Rounds up: 600 pixels need 3 blocks of 256, and 512 need 2. Adding tileSize - 1 before dividing
// could overflow for lengths near the largest int.
constexpr int CountTiles(int length, int tileSize) {
  return length / tileSize + (length % tileSize != 0);
}

// Runs work, and reports that memory ran out in the way of pictures.
template <class Work>
auto WithImageMemory(Work work) {
  try {
    return work();
  } catch (const std::bad_alloc&) {
    // A vector asked for more elements than it can ever hold throws length_error instead of
    // bad_alloc, so both count as running out of memory.
    throw bad_alloc_image();
  } catch (const std::length_error&) {
    throw bad_alloc_image();
  }
}

// The cells that have a block, as rows and columns; first is past last when there are none.
struct CellBounds {
  int firstRow = std::numeric_limits<int>::max();
  int firstColumn = std::numeric_limits<int>::max();
  int lastRow = -1;
  int lastColumn = -1;

  bool IsEmpty() const { return lastRow < 0; }
  // Rows and columns widen independently, so the bounds may take in cells without a block: cells
  // (0, 3) and (2, 1) give rows 0 to 2 and columns 1 to 3.
  void Add(int row, int column) {
    firstRow = std::min(firstRow, row);
    firstColumn = std::min(firstColumn, column);
    lastRow = std::max(lastRow, row);
    lastColumn = std::max(lastColumn, column);
  }
};

}  // namespace

template <class T>
TiledImage<T>::TiledImage(IntSize size, bool allocateAll) : size_(size) {
  if (size.width < 0 || size.height < 0) throw bad_alloc_image();
  rows_ = CountTiles(size.height, kTileSize);
  columns_ = CountTiles(size.width, kTileSize);
  // The product is formed in std::size_t because it can exceed an int. The new entries are null,
  // which means cells without a block.
  WithImageMemory([&] { tiles_.resize(static_cast<std::size_t>(rows_) * columns_); });
  if (!allocateAll) return;
  AddTiles(MakeTiles(GetBounds(), [](const IntRect& cell) {
    return std::make_unique<Image<T>>(IntSize{cell.width, cell.height}, false);
  }));
}

template <class T>
TiledImage<T>::TiledImage(const TiledImage& source, bool copyPixels)
    : TiledImage(source.size_, false) {
  if (copyPixels) CopyArea(source, GetBounds());
}

template <class T>
void TiledImage<T>::AllocateRect(const IntRect& rect) {
  AddTiles(MakeTiles(rect, [](const IntRect& cell) {
    return std::make_unique<Image<T>>(IntSize{cell.width, cell.height}, true);
  }));
}

template <class T>
void TiledImage<T>::CopyTiles(const TiledImage& source, const TiledImage& mask) {
  AddTiles(MakeTiles(GetBounds(), [&](const IntRect& cell) {
    // A mask smaller than this picture gives null beyond its own grid, so those cells are not
    // copied.
    const bool wanted = mask.GetTile(cell.y / kTileSize, cell.x / kTileSize) != nullptr;
    return wanted ? CopyCell(source, cell) : nullptr;
  }));
}

template <class T>
void TiledImage<T>::CopyArea(const TiledImage& source, const IntRect& rect) {
  AddTiles(MakeTiles(rect, [&](const IntRect& cell) { return CopyCell(source, cell); }));
}

template <class T>
void TiledImage<T>::CopyArea(TiledImage& source, const IntRect& rect, bool clearSourceAlpha) {
  auto tiles = MakeTiles(rect, [&](const IntRect& cell) { return CopyCell(source, cell); });
  // Only now that nothing can fail any more: the copy is what the alpha is restored from.
  if (clearSourceAlpha) {
    // Only cells copied by this call are cleared. A cell that already had a block keeps its first
    // copy, and the source's alpha there is left alone.
    for (const NewTile& tile : tiles) {
      SetAlphaInRect(source, GetCellRect(tile.row, tile.column), 0);
    }
  }
  AddTiles(std::move(tiles));
}

template <class T>
IntRect TiledImage<T>::CopyTilesTo(TiledImage& target) const {
  CellBounds cells;
  ForEachCell(GetBounds(), [&](int row, int column) {
    const Image<T>* tile = GetTile(row, column);
    if (!tile) return;
    cells.Add(row, column);
    CopyTileToImage(*tile, target, tile->GetBounds(), GetCellRect(row, column),
                    CompositeMode::Copy);
  });
  if (cells.IsEmpty()) {
    constexpr int kNone = 9999;
    // This is what the formula below gives for first cell 9999 and last cell 0: the start is 9999
    // * 256 and the size (0 - 9999 + 1) * 256.
    return {kNone * kTileSize, kNone * kTileSize, (1 - kNone) * kTileSize, (1 - kNone) * kTileSize};
  }
  // With a picture 600 wide and a block in column 2, the right edge is 768, where
  // GetAllocatedBounds gives 600.
  return {cells.firstColumn * kTileSize, cells.firstRow * kTileSize,
          (cells.lastColumn - cells.firstColumn + 1) * kTileSize,
          (cells.lastRow - cells.firstRow + 1) * kTileSize};
}

template <class T>
IntRect TiledImage<T>::GetAllocatedBounds() const {
  CellBounds cells;
  ForEachCell(GetBounds(), [&](int row, int column) {
    if (GetTile(row, column)) cells.Add(row, column);
  });
  if (cells.IsEmpty()) return {999999, 999999, -999999, -999999};
  const IntRect first = GetCellRect(cells.firstRow, cells.firstColumn);
  const IntRect last = GetCellRect(cells.lastRow, cells.lastColumn);
  return {first.x, first.y, last.x + last.width - first.x, last.y + last.height - first.y};
}

template <class T>
void TiledImage<T>::UniteAlpha(TiledImage& target) const {
  // 32 bits hold the product of two 16-bit values, so the sum below does not overflow for either
  // depth.
  constexpr std::uint32_t kFull = PixelTraits<T>::kFull;
  ForEachCell(target.GetBounds(), [&](int row, int column) {
    if (!GetTile(row, column)) return;
    // The pictures may differ in size, and the pair must be walked over an area that both have.
    const IntRect cell = GetCellRect(row, column).Intersect(target.GetBounds());
    ForEachPatchPair(*this, cell, target, cell, [](const auto& from, const auto& to) {
      for (int y = 0; y < to.height; ++y) {
        const T* source = from.Row(y);
        T* destination = to.Row(y);
        for (int x = 0; x < to.width; ++x) {
          const std::uint32_t a = source[x].alpha;
          const std::uint32_t b = destination[x].alpha;
          // Adds to b the share a of what b lacks. With a full value of 255, 128 and 128 give 128
          // + 127 * 128 / 255 = 191. An a of 0 leaves b as it is, and a full a gives full.
          destination[x].alpha = static_cast<ChannelOf<T>>(b + (kFull - b) * a / kFull);
        }
      }
    });
  });
}

template <class T>
const Image<T>* TiledImage<T>::GetTileInRect(const IntRect& rect, int n, IntRect& tileRect,
                                             IntRect& imageRect) const {
  const IntRect area = rect.Intersect(GetBounds());
  if (area.IsEmpty() || n < 0) return nullptr;
  const int firstColumn = area.x / kTileSize;
  const int columns = (area.x + area.width - 1) / kTileSize - firstColumn + 1;
  // Cells are numbered row by row within the rectangle. If it spans x 200 to 599, it touches 3
  // columns, and n = 4 is the second cell of its second row.
  const int row = area.y / kTileSize + n / columns;
  const int column = firstColumn + n % columns;
  const IntRect cell = GetCellRect(row, column);
  const IntRect part = cell.Intersect(area);
  // An n past the last cell leads to a row below the rectangle, where the part is empty.
  const Image<T>* tile = part.IsEmpty() ? nullptr : GetTile(row, column);
  if (!tile) return nullptr;
  imageRect = part;
  tileRect = {part.x - cell.x, part.y - cell.y, part.width, part.height};
  return tile;
}

template <class T>
T TiledImage<T>::SampleBilinear(double x, double y) const {
  const BilinearPosition column = GetBilinearPosition(x, size_.width);
  const BilinearPosition row = GetBilinearPosition(y, size_.height);
  if (column.pixel < 0 || row.pixel < 0) return PixelTraits<T>::kFill;
  return MixBilinear(PixelRef(column.pixel, row.pixel), PixelRef(column.next, row.pixel),
                     PixelRef(column.pixel, row.next), PixelRef(column.next, row.next),
                     column.fraction, row.fraction);
}

template <class T>
T TiledImage<T>::SampleBicubic(double x, double y) const {
  if constexpr (!PixelTraits<T>::kHasColor) {
    return SampleBilinear(x, y);
  } else {
    // PixelRef does not check its coordinates, so all sixteen neighbours must lie in the picture.
    // Near the edge the bilinear result is used instead.
    if (!HasBicubicTaps(x, size_.width) || !HasBicubicTaps(y, size_.height)) {
      return SampleBilinear(x, y);
    }
    const int left = static_cast<int>(x) - 1;
    const int top = static_cast<int>(y) - 1;
    // For x = 10.3, left is 9 and the weights are those for the fraction 0.3, measured from pixel
    // 10, the second of the four.
    const auto weightsX = GetBicubicWeights(x - (left + 1));
    const auto weightsY = GetBicubicWeights(y - (top + 1));
    std::array<double, 4> sums{};
    for (int row = 0; row < 4; ++row) {
      for (int column = 0; column < 4; ++column) {
        const T& pixel = PixelRef(left + column, top + row);
        const std::array<double, 4> channels{double(pixel.blue), double(pixel.green),
                                             double(pixel.red), double(pixel.alpha)};
        for (int i = 0; i < 4; ++i) sums[i] += channels[i] * weightsY[row] * weightsX[column];
      }
    }
    const auto channel = [](double sum) {
      // Bicubic weights can be negative, so a sum may leave the channel's range next to a sharp
      // edge. It is limited before the conversion, which cuts off the fraction.
      return static_cast<ChannelOf<T>>(std::clamp<double>(sum, 0, PixelTraits<T>::kFull));
    };
    return {channel(sums[0]), channel(sums[1]), channel(sums[2]), channel(sums[3])};
  }
}

template <class T>
IntRect TiledImage<T>::GetCellRect(int row, int column) const {
  const IntRect all = GetBounds();
  // 64 bits, since GetTileInRect may ask for a row far below the grid, whose position would
  // overflow an int.
  const std::int64_t left = std::int64_t{column} * kTileSize;
  const std::int64_t top = std::int64_t{row} * kTileSize;
  return all.Clip(left, top, left + kTileSize, top + kTileSize);
}

template <class T>
template <class Visit>
void TiledImage<T>::ForEachCell(const IntRect& rect, Visit visit) const {
  const IntRect area = rect.Intersect(GetBounds());
  if (area.IsEmpty()) return;
  // Starts from the last pixel touched, not the one after it: an area of 256 rows from 0 ends in
  // row 0 of the grid, not row 1.
  const int lastRow = (area.y + area.height - 1) / kTileSize;
  const int lastColumn = (area.x + area.width - 1) / kTileSize;
  for (int row = area.y / kTileSize; row <= lastRow; ++row) {
    for (int column = area.x / kTileSize; column <= lastColumn; ++column) visit(row, column);
  }
}

template <class T>
template <class Make>
std::vector<typename TiledImage<T>::NewTile> TiledImage<T>::MakeTiles(const IntRect& rect,
                                                                      Make make) const {
  return WithImageMemory([&] {
    std::vector<NewTile> made;
    ForEachCell(rect, [&](int row, int column) {
      // Tested before make is called, so no memory or copying is spent on a cell that has its
      // block.
      if (GetTile(row, column)) return;
      if (auto tile = make(GetCellRect(row, column))) {
        made.push_back({row, column, std::move(tile)});
      }
    });
    return made;
  });
}

template <class T>
void TiledImage<T>::AddTiles(std::vector<NewTile> made) {
  // Moving the pointers cannot throw, and the indices come from ForEachCell, which stays within
  // the grid.
  for (NewTile& tile : made) tiles_[CellIndex(tile.row, tile.column)] = std::move(tile.tile);
}

template <class T>
std::unique_ptr<Image<T>> TiledImage<T>::CopyCell(const TiledImage& source, const IntRect& cell) {
  auto tile = std::make_unique<Image<T>>(IntSize{cell.width, cell.height}, false);
  if (cell.Intersect(source.GetBounds()) != cell) {  // a smaller source does not fill the block
    // The new block's pixels are undefined, and the copy reaches only as far as the source.
    // Filling all of it from Row(0) relies on rows that follow each other without gaps.
    std::fill_n(tile->Row(0), std::size_t{1} * cell.width * cell.height, PixelTraits<T>::kFill);
  }
  CopyImageToTile(source, *tile, cell, tile->GetBounds(), CompositeMode::Copy);
  return tile;
}

// The header declares these instances extern, so they must be made here. A new pixel type needs a
// line in both places.
template class TiledImage<MattePixel>;
template class TiledImage<ImagePixel>;
template class TiledImage<ImagePixel16>;

}  // namespace Calvora

/*
 * Maps places in a picture to tiles in a CTileTable and passes locking, touching and marking on to
 * it. The constructor turns the size code and depth into a tile's width and height, from which the
 * grid of columns and rows and then the number of tiles follow. Callers find a tile with
 * GetTileColumn and GetTileRow, lock it, and use GetTileX and GetTileY inside it. The tile table
 * knows only indices, so GetTileIndex must give the same result for a tile's lock and its unlock.
 */
#include "framework/draw/CVirtualPixmap.h"

#include <algorithm>

#include "framework/foundation/CException.h"

namespace Vantor {
namespace {

constexpr int kLargestSquareClass = 4;
constexpr std::int64_t kMostTiles = std::int64_t{1} << 31;

// Gives the code c of a tile of 256 << c bytes. For square tiles the depth is added, so that
// GetPixelsLog takes it off again and leaves an even number: class 1 gives 11 + 3 = 14 at each
// depth, which is 128 x 128 pixels.
int ResolveTileSize(std::uint8_t code, int depthIndex) {
  if (!(code & CVirtualPixmap::kSquareTiles)) return std::min<int>(code, 15);
  const int squareClass = code & ~CVirtualPixmap::kSquareTiles;
  return 1 + 2 * std::min(squareClass, kLargestSquareClass) + depthIndex;
}

// The binary logarithm of a tile's pixels: 256 << code bytes are 2048 << code bits.
int GetPixelsLog(std::uint8_t code, int depthIndex) {
  return 11 + ResolveTileSize(code, depthIndex) - depthIndex;
}

}  // namespace

// The members depend on each other in their order of declaration: MakeGrid reads the tile's width
// and height. An odd logarithm gives the extra bit to the width: code 5 at 8 bits has 13, so 128 x
// 64 pixels.
CVirtualPixmap::CVirtualPixmap(std::uint8_t depthIndex, std::int32_t width, std::int32_t height,
                               std::int32_t planeCount, std::uint8_t tileSizeCode,
                               bool planesAdjacent, bool allocateAll)
    : depthIndex_(depthIndex),
      planesAdjacent_(planesAdjacent),
      planeCount_(planeCount),
      tileWidth_(1 << (GetPixelsLog(tileSizeCode, depthIndex) + 1) / 2),
      tileHeight_(1 << GetPixelsLog(tileSizeCode, depthIndex) / 2),
      grid_(MakeGrid(width, height)),
      tiles_(ResolveTileSize(tileSizeCode, depthIndex)) {
  tiles_.SetCount(CountTiles(grid_));
  if (allocateAll) tiles_.AcquireAll();
}

CVirtualPixmap::Grid CVirtualPixmap::MakeGrid(std::int32_t width, std::int32_t height) const {
  const auto countTiles = [](std::int32_t size, std::int32_t tileSize) {
    // The remainder is tested instead of rounding up by addition, which could overflow near the
    // largest size. 130 pixels in tiles of 64 need 2 + 1 = 3.
    return size / tileSize + (size % tileSize != 0);
  };
  width = std::max(width, 0);
  height = std::max(height, 0);
  return {width, height, countTiles(width, tileWidth_), countTiles(height, tileHeight_)};
}

std::uint32_t CVirtualPixmap::CountTiles(const Grid& grid) const {
  const std::int64_t places = std::int64_t{grid.columns} * grid.rows;
  if (planeCount_ < 1) return 0;
  // Dividing the limit keeps the product from overflowing, and the test above keeps the divisor
  // from being zero.
  if (places > kMostTiles / planeCount_) throw CSystemError(CSystemError::kOutOfMemory);
  return static_cast<std::uint32_t>(places * planeCount_);
}

// All tiles are acquired here, even if the constructor left them to their first lock, so a failure
// comes while grid_ still has the old size. The catch then puts the old count back. A change of
// columns also changes the indices that GetTileIndex gives.
void CVirtualPixmap::Resize(std::int32_t width, std::int32_t height) {
  const Grid grid = MakeGrid(width, height);
  if (grid.width == grid_.width && grid.height == grid_.height) return;
  const std::uint32_t oldCount = tiles_.GetCount();
  try {
    tiles_.SetCount(CountTiles(grid));
    tiles_.AcquireAll();
  } catch (...) {
    tiles_.SetCount(oldCount);
    throw;
  }
  grid_ = grid;
}

// With 3 columns, 2 rows and 4 planes, column 1, row 1, plane 2 is place 4: index 4 * 4 + 2 = 18
// with adjacent planes, otherwise 2 * 6 + 4 = 16. The arguments aren't checked against the grid.
std::uint32_t CVirtualPixmap::GetTileIndex(std::int32_t column, std::int32_t row,
                                           std::int32_t plane) const {
  const std::int64_t place = std::int64_t{row} * grid_.columns + column;
  const std::int64_t places = std::int64_t{grid_.columns} * grid_.rows;
  return static_cast<std::uint32_t>(planesAdjacent_ ? place * planeCount_ + plane
                                                    : plane * places + place);
}

std::uint8_t* CVirtualPixmap::LockTile(std::int32_t column, std::int32_t row, std::int32_t plane,
                                       bool touch) const {
  return tiles_.LockTile(GetTileIndex(column, row, plane), touch);
}

void CVirtualPixmap::UnlockTile(std::int32_t column, std::int32_t row, std::int32_t plane,
                                std::uint8_t*& address, bool modified, bool touch) const {
  tiles_.UnlockTile(GetTileIndex(column, row, plane), address, modified, touch);
}

void CVirtualPixmap::TouchTile(std::int32_t column, std::int32_t row, std::int32_t plane) const {
  tiles_.Touch(GetTileIndex(column, row, plane));
}

void CVirtualPixmap::MarkTileModified(std::int32_t column, std::int32_t row,
                                      std::int32_t plane) const {
  tiles_.MarkDirty(GetTileIndex(column, row, plane));
}

std::int32_t CVirtualPixmap::GetTileLeft(std::int32_t column) const {
  return GetOrigin().x + column * tileWidth_;
}

std::int32_t CVirtualPixmap::GetTileTop(std::int32_t row) const {
  return GetOrigin().y + row * tileHeight_;
}

// Division rounds towards zero, so x must not lie left of the origin. With the origin at 10 and
// tiles of 64, x = 150 is in column 2, and GetTileX gives 140 - 128 = 12.
std::int32_t CVirtualPixmap::GetTileColumn(std::int32_t x) const {
  return (x - GetOrigin().x) / tileWidth_;
}

std::int32_t CVirtualPixmap::GetTileRow(std::int32_t y) const {
  return (y - GetOrigin().y) / tileHeight_;
}

std::int32_t CVirtualPixmap::GetTileX(std::int32_t x) const {
  return (x - GetOrigin().x) % tileWidth_;
}

std::int32_t CVirtualPixmap::GetTileY(std::int32_t y) const {
  return (y - GetOrigin().y) % tileHeight_;
}

}  // namespace Vantor

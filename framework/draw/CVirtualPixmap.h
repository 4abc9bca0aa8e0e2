// A pixmap in tiles of the virtual heap, which pages them to disk: for large pictures.
//
// A tile holds one plane of its place. Lock it for as long as its pixels are used.
#pragma once

#include <cstdint>

#include "framework/draw/CPixmap.h"
#include "framework/foundation/CTileTable.h"

namespace Vantor {

class CVirtualPixmap : public CPixmap {
 public:
  // Added to k from 0 to 4 in place of a tile size code: square tiles of 64 << k pixels.
  static constexpr std::uint8_t kSquareTiles = 0x80;

  // The depth is 1 << depthIndex bits, up to 32. A tile holds 256 << tileSizeCode bytes, the code
  // being 0 to 15. Adjacent planes lie side by side in the heap. Tiles are made when they are first
  // locked, or all at once.
  CVirtualPixmap(std::uint8_t depthIndex, std::int32_t width, std::int32_t height,
                 std::int32_t planeCount, std::uint8_t tileSizeCode, bool planesAdjacent,
                 bool allocateAll);

  // The tile's first pixel. Unlocking clears the address, and does nothing when it is null.
  std::uint8_t* LockTile(std::int32_t column, std::int32_t row, std::int32_t plane,
                         bool touch) const;
  void UnlockTile(std::int32_t column, std::int32_t row, std::int32_t plane, std::uint8_t*& address,
                  bool modified, bool touch) const;
  void TouchTile(std::int32_t column, std::int32_t row, std::int32_t plane) const;
  void MarkTileModified(std::int32_t column, std::int32_t row, std::int32_t plane) const;

  std::uint32_t GetTileIndex(std::int32_t column, std::int32_t row, std::int32_t plane) const;

  void Resize(std::int32_t width, std::int32_t height) override;
  std::int32_t GetWidth() const override { return grid_.width; }
  std::int32_t GetHeight() const override { return grid_.height; }
  std::int32_t GetPlaneCount() const override { return planeCount_; }
  std::int32_t GetDepth() const override { return 1 << depthIndex_; }
  std::int32_t GetRowBytes() const override { return tileWidth_ * GetDepth() / 8; }
  std::int64_t GetPlaneBytes() const override { return 0; }
  std::int32_t GetTileWidth() const override { return tileWidth_; }
  std::int32_t GetTileHeight() const override { return tileHeight_; }
  std::int32_t GetTileLeft(std::int32_t column) const override;
  std::int32_t GetTileTop(std::int32_t row) const override;
  std::int32_t GetTileColumn(std::int32_t x) const override;
  std::int32_t GetTileRow(std::int32_t y) const override;
  std::int32_t GetTileX(std::int32_t x) const override;
  std::int32_t GetTileY(std::int32_t y) const override;

 private:
  struct Grid {
    std::int32_t width = 0;
    std::int32_t height = 0;
    std::int32_t columns = 0;
    std::int32_t rows = 0;
  };

  Grid MakeGrid(std::int32_t width, std::int32_t height) const;
  std::uint32_t CountTiles(const Grid& grid) const;

  std::uint8_t depthIndex_;
  bool planesAdjacent_;
  std::int32_t planeCount_;
  std::int32_t tileWidth_;
  std::int32_t tileHeight_;
  Grid grid_;
  mutable CTileTable tiles_;  // reading pixels brings tiles into memory
};

}  // namespace Vantor

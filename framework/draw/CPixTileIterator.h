// Walks the tiles of a pixmap that a rectangle covers, row by row. The tiles it stands on, one for
// each plane, stay locked until it moves on.
//
//   CPixTileIterator tiles(pixmap, rect);
//   while (tiles.NextTile()) Work(tiles.SetAccess());
#pragma once

#include <cstdint>
#include <vector>

#include "framework/draw/CPixelAccess.h"
#include "framework/draw/CPixmap.h"

namespace Vantor {

class CBasicPixmap;
class CVirtualPixmap;

class CPixTileIterator {
 public:
  explicit CPixTileIterator(const CPixmap& pixmap, const CPlaneRange& planes = {});
  CPixTileIterator(const CPixmap& pixmap, const CRect& rect, const CPlaneRange& planes = {});
  CPixTileIterator(const CPixTileIterator&) = delete;
  CPixTileIterator& operator=(const CPixTileIterator&) = delete;
  ~CPixTileIterator() { Release(); }

  void SetRect(const CRect& rect);  // and goes before its first tile
  CRect GetClippedRect() const;     // the part inside the pixmap
  bool HasTiles() const { return x_.tiles > 0 && y_.tiles > 0; }
  bool IsMultiTile() const { return x_.tiles > 1 || y_.tiles > 1; }

  // Whether the same walk over both gives pieces of the same sizes.
  bool SameTileGeometry(const CPixTileIterator& other) const;

  // Both answer whether there is a tile. Tiles count from the first covered one.
  bool SeekTile(std::int32_t column, std::int32_t row, bool touch = true);
  bool NextTile(bool touch = true);

  // What the rectangle covers of the current tile, from the rectangle's top left corner.
  CRect GetPart() const;

  // Describes the pixels of the current part, or of the rectangle `area` inside it, counted from
  // the part's corner.
  const CPixelAccess& SetAccess() { return SetAccess({0, 0, x_.part.size, y_.part.size}); }
  const CPixelAccess& SetAccess(const CRect& area);
  const CPixelAccess& GetAccess() const { return access_; }

  void TouchTiles();
  void MarkTilesModified();  // after writing to the current part

  void Release();  // back before the first tile
  void Reset();    // and without a rectangle

 private:
  // The tiles along one axis.
  struct Axis {
    // The covered piece of the current tile.
    struct Part {
      std::int32_t start = 0;  // in the pixmap's coordinates
      std::int32_t size = 0;
      std::int32_t offset = 0;  // from the tile's edge
    };

    std::int32_t start = 0;
    std::int32_t size = 0;
    std::int32_t tileSize = 0;
    std::int32_t firstTile = 0;  // the covered ones
    std::int32_t tiles = 0;
    std::int32_t offset = 0;  // from the edge of the first tile
    std::int32_t firstSize = 0;
    std::int32_t lastSize = 0;  // 0 when one tile covers all
    std::int32_t current = 0;
    Part part;

    void SetTiles(std::int32_t first, std::int32_t last, std::int32_t offsetInFirst);
    bool IsInside() const { return current >= 0 && current < tiles; }
    std::int32_t GetCurrentTile() const { return firstTile + current; }
    Part GetPart() const;
    bool HasSameParts(const Axis& other) const;
  };

  bool IsOnTile() const { return x_.IsInside() && y_.IsInside(); }
  void LockTiles(bool touch);
  void UnlockTiles();

  const CPixmap& pixmap_;
  const CBasicPixmap* basic_;      // the pixmap, if it is of this kind
  const CVirtualPixmap* virtual_;  // likewise
  CPlaneRange planes_;
  std::vector<std::uint8_t*> bases_;  // the current tile's first pixel in each plane
  CPixelAccess access_;
  Axis x_;
  Axis y_;
};

}  // namespace Vantor

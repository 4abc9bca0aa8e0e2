// An array of pixels: bounds in a coordinate space of its own, a depth, one or more planes and a
// grid of tiles.
//
// Each plane is a complete image of one channel. Samples have 8 or 16 bits, or 32 for a float or
// for the interleaved blue, green, red and alpha bytes of a display pixmap. Smaller depths have a
// geometry but no operations. The pixels of a resized pixmap are undefined.
#pragma once

#include <cstdint>

#include "framework/foundation/Geometry.h"

namespace Vantor {

class CPixmap {
 public:
  virtual ~CPixmap() = default;

  CPoint GetOrigin() const { return origin_; }
  void SetOrigin(const CPoint& origin) { origin_ = origin; }  // the pixels move along
  void SetOrigin(std::int32_t x, std::int32_t y) { origin_ = {x, y}; }
  CRect GetBounds() const;
  void SetBounds(const CRect& bounds);
  CPoint GetSize() const { return {GetWidth(), GetHeight()}; }
  void SetSize(const CPoint& size) { Resize(size.x, size.y); }

  // One that throws leaves the pixmap as it was. A negative size counts as 0.
  virtual void Resize(std::int32_t width, std::int32_t height) = 0;
  virtual void Empty();
  void Erase();  // every sample of every plane becomes 0

  virtual std::int32_t GetWidth() const = 0;
  virtual std::int32_t GetHeight() const = 0;
  virtual std::int32_t GetPlaneCount() const = 0;
  virtual std::int32_t GetDepth() const = 0;  // bits per pixel of one plane
  std::int32_t GetBytesPerPixel() const { return GetDepth() / 8; }

  // Of a pixmap in one block: from row to row and, with two or more planes, from plane to plane.
  // Of a tiled one: from row to row of a tile, and 0.
  virtual std::int32_t GetRowBytes() const = 0;
  virtual std::int64_t GetPlaneBytes() const = 0;
  std::int64_t GetRowBits() const { return std::int64_t{GetRowBytes()} * 8; }
  std::int64_t GetPlaneBits() const { return GetPlaneBytes() * 8; }

  // The tiles, all of one size and counted from the top left corner of the bounds. A pixmap in one
  // block is a single tile as large as itself.
  virtual std::int32_t GetTileWidth() const = 0;
  virtual std::int32_t GetTileHeight() const = 0;
  virtual std::int32_t GetTileLeft(std::int32_t column) const = 0;
  virtual std::int32_t GetTileTop(std::int32_t row) const = 0;

  // Where a pixel is: its tile, and its place in that tile.
  virtual std::int32_t GetTileColumn(std::int32_t x) const = 0;
  virtual std::int32_t GetTileRow(std::int32_t y) const = 0;
  virtual std::int32_t GetTileX(std::int32_t x) const = 0;
  virtual std::int32_t GetTileY(std::int32_t y) const = 0;

  // From the start of a tile's plane to a pixel of that tile.
  std::int64_t GetBitOffset(std::int32_t tileX, std::int32_t tileY) const {
    return GetRowBits() * tileY + std::int64_t{GetDepth()} * tileX;
  }
  std::int64_t GetByteOffset(std::int32_t tileX, std::int32_t tileY) const {
    return std::int64_t{GetRowBytes()} * tileY + std::int64_t{GetBytesPerPixel()} * tileX;
  }

 protected:
  CPixmap() = default;
  CPixmap(const CPixmap&) = default;
  CPixmap& operator=(const CPixmap&) = delete;

 private:
  CPoint origin_;
};

// Planes [first, first + count) of a pixmap. A first plane outside it becomes the nearest one, and
// a count that is negative or too large all planes that are left.
struct CPlaneRange {
  std::int32_t first = 0;
  std::int32_t count = -1;

  CPlaneRange ClipTo(std::int32_t planeCount) const;
};

}  // namespace Vantor

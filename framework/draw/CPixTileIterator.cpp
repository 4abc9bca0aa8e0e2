#include "framework/draw/CPixTileIterator.h"

#include <algorithm>

#include "framework/draw/CBasicPixmap.h"
#include "framework/draw/CVirtualPixmap.h"

namespace Vantor {

void CPixTileIterator::Axis::SetTiles(std::int32_t first, std::int32_t last,
                                      std::int32_t offsetInFirst) {
  firstTile = first;
  tiles = last + 1 - first;
  offset = offsetInFirst;
  firstSize = tiles > 1 ? tileSize - offset : size;
  lastSize = tiles > 1 ? size - (tiles - 2) * tileSize - firstSize : 0;
}

CPixTileIterator::Axis::Part CPixTileIterator::Axis::GetPart() const {
  if (current == 0) return {start, firstSize, offset};
  const std::int32_t from = start + firstSize + (current - 1) * tileSize;
  return {from, current == tiles - 1 ? lastSize : tileSize, 0};
}

bool CPixTileIterator::Axis::HasSameParts(const Axis& other) const {
  return tiles == other.tiles && firstSize == other.firstSize && lastSize == other.lastSize &&
         (tiles < 3 || tileSize == other.tileSize);
}

CPixTileIterator::CPixTileIterator(const CPixmap& pixmap, const CPlaneRange& planes)
    : pixmap_(pixmap),
      basic_(dynamic_cast<const CBasicPixmap*>(&pixmap)),
      virtual_(basic_ ? nullptr : dynamic_cast<const CVirtualPixmap*>(&pixmap)),
      planes_(planes.ClipTo(pixmap.GetPlaneCount())),
      bases_(planes_.count) {
  access_.rowBytes = pixmap.GetRowBytes();
  access_.bitsPerPixel = pixmap.GetDepth();
  access_.SetPlanes(planes_.first, planes_.count);
}

CPixTileIterator::CPixTileIterator(const CPixmap& pixmap, const CRect& rect,
                                   const CPlaneRange& planes)
    : CPixTileIterator(pixmap, planes) {
  SetRect(rect);
}

void CPixTileIterator::SetRect(const CRect& rect) {
  Reset();
  const CRect part = rect.Intersect(pixmap_.GetBounds());
  const bool hasPixels = !basic_ || basic_->GetBaseAddress();
  if (part.IsEmpty() || !hasPixels) return;
  access_.rowBytes = pixmap_.GetRowBytes();  // the pixmap may have been resized
  x_.start = part.left;
  x_.size = part.GetWidth();
  x_.tileSize = pixmap_.GetTileWidth();
  x_.SetTiles(pixmap_.GetTileColumn(part.left), pixmap_.GetTileColumn(part.right - 1),
              pixmap_.GetTileX(part.left));
  y_.start = part.top;
  y_.size = part.GetHeight();
  y_.tileSize = pixmap_.GetTileHeight();
  y_.SetTiles(pixmap_.GetTileRow(part.top), pixmap_.GetTileRow(part.bottom - 1),
              pixmap_.GetTileY(part.top));
}

CRect CPixTileIterator::GetClippedRect() const {
  return {x_.start, y_.start, x_.start + x_.size, y_.start + y_.size};
}

bool CPixTileIterator::SameTileGeometry(const CPixTileIterator& other) const {
  return x_.HasSameParts(other.x_) && y_.HasSameParts(other.y_);
}

bool CPixTileIterator::SeekTile(std::int32_t column, std::int32_t row, bool touch) {
  column = std::clamp(column, -1, x_.tiles);
  row = std::clamp(row, -1, y_.tiles);
  if (column == x_.current && row == y_.current) {
    if (touch) TouchTiles();
    return IsOnTile();
  }
  UnlockTiles();
  x_.current = column;
  y_.current = row;
  if (!IsOnTile()) {
    x_.part = y_.part = {};
    return false;
  }
  x_.part = x_.GetPart();
  y_.part = y_.GetPart();
  try {
    LockTiles(touch);
  } catch (...) {
    Release();
    throw;
  }
  return true;
}

bool CPixTileIterator::NextTile(bool touch) {
  std::int32_t column = x_.current + 1;
  std::int32_t row = y_.current;
  if (column >= x_.tiles) {
    column = 0;
    ++row;
  }
  return row < y_.tiles ? SeekTile(column, row, touch) : SeekTile(x_.tiles, y_.tiles - 1, touch);
}

CRect CPixTileIterator::GetPart() const {
  CRect part{0, 0, x_.part.size, y_.part.size};
  part.Offset(x_.part.start - x_.start, y_.part.start - y_.start);
  return part;
}

const CPixelAccess& CPixTileIterator::SetAccess(const CRect& area) {
  access_.left = x_.part.start + area.left;
  access_.top = y_.part.start + area.top;
  access_.width = area.GetWidth();
  access_.height = area.GetHeight();
  const std::int64_t bits = std::int64_t{x_.part.offset + area.left} * access_.bitsPerPixel;
  access_.bitOffset = static_cast<std::uint32_t>(bits % 8);
  const std::int64_t offset = std::int64_t{y_.part.offset + area.top} * access_.rowBytes + bits / 8;
  for (std::int32_t i = 0; i < planes_.count; ++i) {
    access_.SetPlane(i, bases_[i] ? bases_[i] + offset : nullptr);
  }
  return access_;
}

void CPixTileIterator::TouchTiles() {
  if (!virtual_ || !IsOnTile()) return;
  for (std::int32_t i = 0; i < planes_.count; ++i) {
    virtual_->TouchTile(x_.GetCurrentTile(), y_.GetCurrentTile(), planes_.first + i);
  }
}

void CPixTileIterator::MarkTilesModified() {
  if (!virtual_ || !IsOnTile()) return;
  for (std::int32_t i = 0; i < planes_.count; ++i) {
    virtual_->MarkTileModified(x_.GetCurrentTile(), y_.GetCurrentTile(), planes_.first + i);
  }
}

void CPixTileIterator::LockTiles(bool touch) {
  for (std::int32_t i = 0; i < planes_.count; ++i) {
    const std::int32_t plane = planes_.first + i;
    bases_[i] = basic_ ? basic_->GetBaseAddress() + plane * basic_->GetPlaneBytes()
                       : virtual_->LockTile(x_.GetCurrentTile(), y_.GetCurrentTile(), plane, touch);
  }
}

void CPixTileIterator::UnlockTiles() {
  for (std::int32_t i = 0; i < planes_.count && virtual_; ++i) {
    if (!bases_[i]) continue;
    virtual_->UnlockTile(x_.GetCurrentTile(), y_.GetCurrentTile(), planes_.first + i, bases_[i],
                         false, false);
  }
  std::fill(bases_.begin(), bases_.end(), nullptr);
}

void CPixTileIterator::Release() {
  UnlockTiles();
  x_.current = -1;
  y_.current = 0;
  x_.part = y_.part = {};
  access_.width = access_.height = 0;
}

void CPixTileIterator::Reset() {
  Release();
  x_ = y_ = {};
  x_.current = -1;
}

}  // namespace Vantor

/*
 * Scales one pixmap rectangle into another in small steps, so that the work can be spread over
 * many calls. Set stores the pixmaps and planes, then SetRects checks them, lays the grid of cells
 * and fixes how many parts a cell has. From then on StepCell does one part per call, while
 * RunBlock without a callback does whole runs of cells. Both end in ScalePart and report progress
 * through CountStep, so they can be mixed on one grid.
 */
#include "framework/draw/CPixmapScaler.h"

#include <algorithm>

namespace Vantor {
namespace {

constexpr std::int32_t kCellSize = 128;

// In how many parts a cell is cut along an axis: the smallest power of two that is not below the
// ratio of shrinking.
std::int32_t CountParts(std::int32_t destinationSize, std::int32_t sourceSize) {
  // Shrinking 1000 pixels to 300 tries 300, 600 and 1200 and stops at 4 parts. The product is 64
  // bits wide because it could overflow 32. The limit keeps a part at least one pixel wide and
  // ends the loop even for a size of 0.
  std::int32_t parts = 1;
  while (parts < kCellSize && std::int64_t{parts} * destinationSize < sourceSize) parts *= 2;
  return parts;
}

bool Covers(const CRect& outer, const CRect& inner) { return outer.Intersect(inner) == inner; }

}  // namespace

CPixmapScaler::CPixmapScaler(CPixmap& destination, const CPixmap& source,
                             const CRect& destinationRect, const CRect& sourceRect,
                             ESampleType type, const CPlaneRange& destinationPlanes,
                             const CPlaneRange& sourcePlanes)
    : CPixScaler(type) {
  Set(destination, source, destinationRect, sourceRect, destinationPlanes, sourcePlanes);
}

void CPixmapScaler::Reset() {
  CPixScaler::Reset();
  xParts_ = yParts_ = 0;
}

// The null tests come first because the later ones dereference both pixmaps.
bool CPixmapScaler::CanScale(const CRect& destination, const CRect& source) const {
  return destination_ && source_ && Covers(destination_->GetBounds(), destination) &&
         Covers(source_->GetBounds(), source) && destination_->GetDepth() == GetSampleBits() &&
         source_->GetDepth() == GetSampleBits();
}

void CPixmapScaler::SetRects(const CRect& destination, const CRect& source) {
  if (!CanScale(destination, source)) return Reset();
  CPixScaler::SetRects(destination, source);
  if (destination.IsEmpty() || source.IsEmpty()) return;
  // The grid starts at the destination rectangle's own corner, not at that of the pixmap.
  SetGrid(destination, {destination.left, destination.top, destination.left + kCellSize,
                        destination.top + kCellSize});
  xParts_ = CountParts(destination.GetWidth(), source.GetWidth());
  yParts_ = CountParts(destination.GetHeight(), source.GetHeight());
  SetStepsPerCell(xParts_ * yParts_);
}

void CPixmapScaler::Set(CPixmap& destination, const CPixmap& source, const CRect& destinationRect,
                        const CRect& sourceRect, const CPlaneRange& destinationPlanes,
                        const CPlaneRange& sourcePlanes) {
  // The pixmaps must be stored before SetRects runs, since CanScale reads them. Only their
  // addresses are kept.
  destination_ = &destination;
  source_ = &source;
  destinationPlanes_ = destinationPlanes;
  sourcePlanes_ = sourcePlanes;
  SetRects(destinationRect, sourceRect);
}

void CPixmapScaler::SetWhole(CPixmap& destination, const CPixmap& source,
                             const CPlaneRange& destinationPlanes,
                             const CPlaneRange& sourcePlanes) {
  Set(destination, source, destination.GetBounds(), source.GetBounds(), destinationPlanes,
      sourcePlanes);
}

void CPixmapScaler::Clear() {
  destination_ = nullptr;
  source_ = nullptr;
  destinationPlanes_ = sourcePlanes_ = {};
  Reset();
}

bool CPixmapScaler::StepCell(std::int32_t column, std::int32_t row, std::int32_t& counter,
                             const Callback& callback) {
  if (GetCellLeft(column, row) < 1) return true;
  const std::int32_t done = GetCellDone(column, row);
  // The count of steps done picks the part, row by row. With 4 by 2 parts a part is 32 by 64
  // pixels, and step 5 lies at column 1, row 1, which is offset (32, 64) in the cell.
  const std::int32_t width = kCellSize / xParts_;
  const std::int32_t height = kCellSize / yParts_;
  CRect part{0, 0, width, height};
  const CRect cell = GetCell(column, row);
  part.Offset(cell.left + done % xParts_ * width, cell.top + done / xParts_ * height);
  // A part may reach past the destination's edge. One that falls wholly outside draws nothing but
  // is still counted, or its cell would never be finished.
  part = part.Intersect(GetDestinationRect());
  if (!part.IsEmpty()) ScalePart(part);
  return CountStep(column, row, counter, callback);
}

// Cells side by side are scaled as one when nobody is told of each: long rows are written faster.
bool CPixmapScaler::RunBlock(const CRect& cells, std::int32_t& counter, const Callback& callback) {
  if (callback) return CPixScaler::RunBlock(cells, counter, callback);
  for (std::int32_t row = cells.top; row < cells.bottom; ++row) {
    std::int32_t column = cells.left;
    while (column < cells.right) {
      const std::int32_t end = FindStripEnd(cells, column, row);
      // An end equal to the column means that this cell is already done.
      if (end == column) {
        ++column;
        continue;
      }
      CRect strip = GetCell(column, row);
      strip.right = GetCell(end - 1, row).right;
      const std::int32_t height = kCellSize / yParts_;
      // The strip is still cut into yParts_ bands, but not across. A cell that was partly stepped
      // before is scaled again in full.
      for (std::int32_t top = strip.top; top < strip.bottom; top += height) {
        ScalePart({strip.left, top, strip.right, std::min(top + height, strip.bottom)});
      }
      for (; column < end; ++column) {
        while (GetCellLeft(column, row) > 0) CountStep(column, row, counter, callback);
      }
    }
  }
  return true;
}

// The column after the last one that can be scaled together with this one: all of them are left to
// do, and neither pixmap begins another tile among them. The column itself when it is done.
std::int32_t CPixmapScaler::FindStripEnd(const CRect& cells, std::int32_t column,
                                         std::int32_t row) const {
  // The tile test is skipped for the first cell, so an unfinished cell is returned as a strip of
  // one even when it straddles tiles. Otherwise RunBlock would take it for done and leave it out.
  CRect strip = GetCell(column, row);
  std::int32_t end = column;
  for (; end < cells.right && GetCellLeft(end, row) > 0; ++end) {
    strip.right = GetCell(end, row).right;
    const CRect source = MapToSource(strip);
    const auto isInOneTile = [](const CPixmap& pixmap, const CRect& part) {
      return pixmap.GetTileColumn(part.left) == pixmap.GetTileColumn(part.right - 1);
    };
    if (end > column && !(isInOneTile(*destination_, strip) && isInOneTile(*source_, source))) {
      break;
    }
  }
  return end;
}

void CPixmapScaler::ScalePart(const CRect& part) {
  ScaleRect(*destination_, *source_, part, MapToSource(part), destinationPlanes_, sourcePlanes_);
}

}  // namespace Vantor

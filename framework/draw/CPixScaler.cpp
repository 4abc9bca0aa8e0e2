#include "framework/draw/CPixScaler.h"

#include "framework/draw/CPixWindow.h"

namespace Vantor {

void CPixScaler::Reset() {
  CPixProcess::Reset();
  SetStepsPerCell(0);
  destination_ = source_ = {};
  x_.Reset();
  y_.Reset();
}

void CPixScaler::SetRects(const CRect& destination, const CRect& source) {
  if (destination == destination_ && source == source_) return;
  Reset();
  if (destination.IsEmpty() || source.IsEmpty()) return;
  try {
    x_.Set(destination.left, destination.GetWidth(), source.left, source.GetWidth());
    y_.Set(destination.top, destination.GetHeight(), source.top, source.GetHeight());
  } catch (...) {
    Reset();
    throw;
  }
  destination_ = destination;
  source_ = source;
}

CRect CPixScaler::MapToSource(const CRect& destinationPart) const {
  CRect part = destinationPart;
  x_.MapToSource(part.left, part.right);
  y_.MapToSource(part.top, part.bottom);
  return part;
}

void CPixScaler::ScaleRect(CPixmap& destination, const CPixmap& source,
                           const CRect& destinationPart, const CRect& sourcePart,
                           const CPlaneRange& destinationPlanes, const CPlaneRange& sourcePlanes) {
  CPixWindow to(destination, destinationPart, destinationPlanes, EOutside::kZero);
  CPixWindow from(source, sourcePart, sourcePlanes, EOutside::kZero);
  switch (type_) {
    case ESampleType::kByte:
      Resample<std::uint8_t>(to.GetAccess(), from.GetAccess(), x_, y_, scratch_);
      break;
    case ESampleType::kShort:
      Resample<std::uint16_t>(to.GetAccess(), from.GetAccess(), x_, y_, scratch_);
      break;
    case ESampleType::kFloat:
      Resample<float>(to.GetAccess(), from.GetAccess(), x_, y_, scratch_);
      break;
  }
  to.MarkWritten();
  from.Close();
  to.Close();
}

}  // namespace Vantor

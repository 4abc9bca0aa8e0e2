#include "framework/draw/CPixmap.h"

#include <algorithm>
#include <vector>

#include "framework/draw/PixelOperations.h"

namespace Vantor {

CRect CPixmap::GetBounds() const {
  return {origin_.x, origin_.y, origin_.x + GetWidth(), origin_.y + GetHeight()};
}

void CPixmap::SetBounds(const CRect& bounds) {
  Resize(bounds.GetWidth(), bounds.GetHeight());
  SetOrigin(bounds.GetTopLeft());
}

void CPixmap::Empty() {
  Resize(0, 0);
  SetOrigin(0, 0);
}

void CPixmap::Erase() {
  const std::vector<std::uint32_t> zeros(std::max(GetPlaneCount(), 0));
  FillPixels(*this, GetBounds(), zeros.data());
}

CPlaneRange CPlaneRange::ClipTo(std::int32_t planeCount) const {
  if (planeCount < 1) return {0, 0};
  const std::int32_t start = std::clamp(first, 0, planeCount - 1);
  const std::int32_t left = planeCount - start;
  return {start, count < 0 ? left : std::min(count, left)};
}

}  // namespace Vantor

#include "framework/draw/CPixelAccess.h"

#include <algorithm>

namespace Vantor {

void CPixelAccess::SetPlanes(std::int32_t first, std::int32_t count) {
  firstPlane_ = first;
  planeCount_ = std::max(count, 0);
  planes_.SetSizeFilled(static_cast<std::uint64_t>(planeCount_) * sizeof(std::uint8_t*), 0);
}

}  // namespace Vantor

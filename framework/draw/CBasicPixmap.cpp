#include "framework/draw/CBasicPixmap.h"

#include <algorithm>
#include <limits>

#include "framework/foundation/CException.h"

namespace Vantor {

CBasicPixmap::CBasicPixmap(std::int32_t bitsPerPixel, std::int32_t width, std::int32_t height,
                           std::int32_t planeCount, std::int32_t rowAlignment)
    : bitsPerPixel_(bitsPerPixel),
      planeCount_(std::max(planeCount, 0)),
      rowAlignment_(std::max(rowAlignment, 1)),
      layout_(MakeLayout(width, height)) {}

CBasicPixmap::Layout CBasicPixmap::MakeLayout(std::int32_t width, std::int32_t height) const {
  Layout layout{std::max(width, 0), std::max(height, 0)};
  const std::int64_t pixelBytes = (std::int64_t{layout.width} * bitsPerPixel_ + 7) / 8;
  const std::int64_t rowBytes = (pixelBytes + rowAlignment_ - 1) / rowAlignment_ * rowAlignment_;
  const bool overflows =
      rowBytes > std::numeric_limits<std::int32_t>::max() ||
      __builtin_mul_overflow(rowBytes * layout.height, planeCount_, &layout.storageBytes);
  if (overflows) throw CSystemError(CSystemError::kOutOfMemory);
  layout.rowBytes = static_cast<std::int32_t>(rowBytes);
  return layout;
}

void CBasicPixmap::Resize(std::int32_t width, std::int32_t height) {
  const Layout layout = MakeLayout(width, height);
  if (layout.width == layout_.width && layout.height == layout_.height) return;
  MakeStorage(layout);
  layout_ = layout;
}

std::int64_t CBasicPixmap::GetPlaneBytes() const {
  return planeCount_ > 1 ? std::int64_t{layout_.rowBytes} * layout_.height : 0;
}

void CBasicPixmap::GetPixelAccess(CPixelAccess& access) const {
  GetPixelAccess(access, 0, 0, 0, 0, 0, -1);
}

void CBasicPixmap::GetPixelAccess(CPixelAccess& access, std::int32_t x, std::int32_t y,
                                  std::int32_t width, std::int32_t height, std::int32_t firstPlane,
                                  std::int32_t planeCount) const {
  const CPlaneRange planes = CPlaneRange{firstPlane, planeCount}.ClipTo(planeCount_);
  std::uint8_t* base = GetBaseAddress();
  if (planes.count < 1 || !base) return access.Reset();
  access.left = GetOrigin().x + x;
  access.top = GetOrigin().y + y;
  access.width = width < 1 ? layout_.width - x : width;
  access.height = height < 1 ? layout_.height - y : height;
  access.rowBytes = layout_.rowBytes;
  access.bitsPerPixel = bitsPerPixel_;
  const std::int64_t bits = std::int64_t{bitsPerPixel_} * x;
  access.bitOffset = static_cast<std::uint32_t>(bits % 8);
  access.SetPlanes(planes.first, planes.count);
  base += planes.first * GetPlaneBytes() + std::int64_t{layout_.rowBytes} * y + bits / 8;
  for (std::int32_t i = 0; i < planes.count; ++i) access.SetPlane(i, base + i * GetPlaneBytes());
}

void CBasicPixmap::GetPixelAccess(CPixelAccess& access, const CRect& rect, std::int32_t firstPlane,
                                  std::int32_t planeCount) const {
  const CRect part = rect.Intersect(GetBounds());
  if (part.IsEmpty()) return access.Reset();
  GetPixelAccess(access, part.left - GetOrigin().x, part.top - GetOrigin().y, part.GetWidth(),
                 part.GetHeight(), firstPlane, planeCount);
}

}  // namespace Vantor

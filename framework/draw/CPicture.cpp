/*
 * Loads a PNG resource into a shared pixmap and fades its alpha. Copies of a picture share the
 * pixels until Fade gives one of them its own.
 */
#include "framework/draw/CPicture.h"

#include <algorithm>

#include "framework/draw/CBlendTable.h"
#include "framework/draw/CMemoryPixmap.h"
#include "framework/draw/CPNGDecoder.h"
#include "framework/draw/ColorConversions.h"
#include "framework/foundation/Module.h"
#include "framework/foundation/Numeric.h"
#include "platform/Types.h"

namespace Vantor {

CPicture::CPicture() = default;

void CPicture::Clear() { pixmap_.reset(); }

bool CPicture::LoadResource(const char* type, std::uint16_t id) {
  return LoadResource(type, MAKEINTRESOURCEA(id));
}

bool CPicture::LoadResource(const char* type, const char* name) {
  // Cleared first, so a missing resource or a decoder error leaves the picture empty.
  Clear();
  CMemoryBlock bytes;
  if (!LoadResourceByName(GetResourceModule(), bytes, type, name, true)) return false;
  CBlockContainer stream(bytes);
  pixmap_ = CPNGDecoder().Decode(stream);
  return true;
}

std::int32_t CPicture::GetWidth() const { return pixmap_ ? pixmap_->GetWidth() : 0; }
std::int32_t CPicture::GetHeight() const { return pixmap_ ? pixmap_->GetHeight() : 0; }

void CPicture::Fade(double factor) {
  // Alpha makes the plane count even, 2 with gray or 4 with colours, and is the last plane.
  if (!pixmap_ || pixmap_->GetPlaneCount() % 2 != 0) return;  // no alpha
  if (pixmap_.use_count() > 1) pixmap_ = std::make_shared<CMemoryPixmap>(*pixmap_);
  // A factor of 0.2 gives 51; 2 would give 510 and is held at 255.
  const double strength = std::clamp(RoundNearest(factor * 255), 0.0, 255.0);
  CPixelAccess alpha;
  pixmap_->GetPixelAccess(alpha, pixmap_->GetBounds(), pixmap_->GetPlaneCount() - 1, 1);
  ApplyBlendRow(alpha, *CServiceT<CBlendTable>::Get(true), static_cast<std::uint8_t>(strength));
}

}  // namespace Vantor

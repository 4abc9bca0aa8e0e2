#include "framework/panes/CStaticImage.h"

#include "framework/draw/CSystemPort.h"

namespace Vantor {
namespace {

constexpr std::int32_t kUsualSide = 32;

const CPaneBuilder<CStaticImage> builder("CStaticImage");

}  // namespace

void CStaticImage::SetIcon(const CIcon& icon, bool now) {
  icon_ = icon;
  RefreshAll(now);
}

CPoint CStaticImage::GetNaturalSize() const {
  const CRect frame = GetEffectiveFrameSizes();
  return {icon_.GetWidth() + frame.left + frame.right,
          icon_.GetHeight() + frame.top + frame.bottom};
}

// One that is too large hangs over on all sides.
void CStaticImage::DrawInterior(const CDrawRequest& request) {
  DrawBackdrop(request);
  const CPicture picture = icon_.GetStateImage(IsEnabledNow(), IsActive(), false, false);
  const CRect interior = GetInterior(kInterior_FrameInterior);
  const std::int32_t left = interior.left + (interior.GetWidth() - picture.GetWidth()) / 2;
  const std::int32_t top = interior.top + (interior.GetHeight() - picture.GetHeight()) / 2;
  GetPort()->DrawPicture(picture,
                         {left, top, left + picture.GetWidth(), top + picture.GetHeight()});
}

void CPaneBuilder<CStaticImage>::ResolveSize(CWindow* context, CViewParams& params) {
  const CRect frame = CFramePane::GetEffectiveFrameSizes(
      static_cast<std::uint32_t>(params.GetFrameStyle(kFrameEmpty)), params.GetFrameSize({}));
  params.CompleteSize(params.GetInteriorWidth(kUsualSide) + frame.left + frame.right,
                      params.GetInteriorHeight(kUsualSide) + frame.top + frame.bottom);
  CPaneBuilder<CFramePane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CStaticImage>::Build(CView* parent, CViewParams& params) {
  return new CStaticImage(parent, params);  // the parent owns it
}

}  // namespace Vantor

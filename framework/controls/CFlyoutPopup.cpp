#include "framework/controls/CFlyoutPopup.h"

#include "framework/draw/CDrawTools.h"

namespace Vantor {
namespace {

const CPaneBuilder<CFlyoutPopup> builder("CFlyoutPopup");

}  // namespace

void CFlyoutPopup::Draw(const CDrawRequest& request) {
  DrawBackdrop(request);
  const CPicture picture = CDrawTools::Get()->GetZEPFlyoutIcon()->GetStateImage(
      GetMenu() && IsEnabledNow(), IsActive(), GetState() & kPressed, GetState() & kRollover);
  GetPort()->DrawPicture(picture, GetBounds());
}

void CPaneBuilder<CFlyoutPopup>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(CFlyoutPopup::kSize.x, CFlyoutPopup::kSize.y);
  CPaneBuilder<CMenuPopup>::ResolveSize(context, params);
}

CView* CPaneBuilder<CFlyoutPopup>::Build(CView* parent, CViewParams& params) {
  return new CFlyoutPopup(parent, params);
}

}  // namespace Vantor

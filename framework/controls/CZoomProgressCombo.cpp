#include "framework/controls/CZoomProgressCombo.h"

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/panes/CSystemProgress.h"

namespace Vantor {
namespace {

const CPaneBuilder<CZoomProgressCombo> builder("CZoomProgressCombo");

}  // namespace

CZoomProgressCombo::CZoomProgressCombo(CView* parent, CViewParams& params)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Target), params.GetViewBinding(0),
            params.GetViewID({})),
      inScrollGap_(params.GetBool("in_scroll_gap", false)) {
  const CRect& b = GetBounds();
  const std::int32_t middle = b.left + CZoomPanel::GetSize(inScrollGap_).x;
  const std::int32_t top = b.top + (b.GetHeight() - CSystemProgress::GetHeight()) / 2;
  // The combo owns both.
  new CZoomPanel(this, {b.left, b.top, middle, b.bottom}, 0, kBind_Left | kBind_YSizeable,
                 kZoomComboZoom, inScrollGap_);
  new CSystemProgress(this, {middle + 1, top, b.right - 1, top + CSystemProgress::GetHeight()}, 0,
                      kBind_Top | kBind_XSizeable, kZoomComboProgress, false);
}

CZoomPanel* CZoomProgressCombo::GetZoomPanel() const {
  return dynamic_cast<CZoomPanel*>(FindSubview(kZoomComboZoom, true));
}

CSystemProgress* CZoomProgressCombo::GetProgressBar() const {
  return dynamic_cast<CSystemProgress*>(FindSubview(kZoomComboProgress, true));
}

const CBrush* CZoomProgressCombo::GetBackgroundBrush(CPoint& patternOrigin) const {
  patternOrigin = {};
  return CDrawTools::Get()->GetFaceColorBrush();
}

// In a gap the line on the left is the scroller's.
void CZoomProgressCombo::Draw(const CDrawRequest&) {
  CRect frame = GetBounds();
  if (inScrollGap_) --frame.left;
  CPoint patternOrigin;
  GetPort()->PaintRect(frame, *GetBackgroundBrush(patternOrigin),
                       *CDrawTools::Get()->GetShadowPen());
}

void CPaneBuilder<CZoomProgressCombo>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({{"kZoomCombo_DefaultWidth", CZoomProgressCombo::GetSize(true).x}});
}

void CPaneBuilder<CZoomProgressCombo>::ResolveSize(CWindow* context, CViewParams& params) {
  const CPoint size = CZoomProgressCombo::GetSize(params.GetBool("in_scroll_gap", false));
  params.CompleteSize(size.x, size.y);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CZoomProgressCombo>::Build(CView* parent, CViewParams& params) {
  return new CZoomProgressCombo(parent, params);
}

}  // namespace Vantor

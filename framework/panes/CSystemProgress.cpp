#include "framework/panes/CSystemProgress.h"

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

const CPaneBuilder<CSystemProgress> builder("CSystemProgress");

constexpr CRect kLine = {1, 1, 1, 1};

}  // namespace

CRegion CSystemProgress::GetBarRegion() const { return ShrinkBy(GetBounds(), {2, 2, 2, 2}); }

const CBrush& CSystemProgress::GetRestBrush() const { return *CDrawTools::Get()->GetButtonBrush(); }

void CSystemProgress::DrawOutside(const CDrawRequest&) {
  CDrawTools& tools = *CDrawTools::Get();
  const CBrush* shadow = tools.GetShadowBrush();
  const CBrush* light = tools.GetHighlightBrush();
  GetPort()->FillEdges(GetBounds(), kLine, shadow, shadow, light, light, false);
  GetPort()->FillFrame(ShrinkBy(GetBounds(), kLine), kLine, *tools.GetFaceColorBrush());
}

void CPaneBuilder<CSystemProgress>::ResolveSize(CWindow* context, CViewParams& params) {
  params.CompleteSize(100, CSystemProgress::GetHeight());
  CPaneBuilder<CProgressBar>::ResolveSize(context, params);
}

CView* CPaneBuilder<CSystemProgress>::Build(CView* parent, CViewParams& params) {
  return new CSystemProgress(parent, params);  // the parent owns it
}

}  // namespace Vantor

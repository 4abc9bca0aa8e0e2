/*
 * Widens a pane's inner rectangle by the insets of the frame's kind, and draws a temporary
 * CFrameGraphic in the outer one.
 */
#include "framework/draw/CFrameBorder.h"

#include "framework/draw/CSystemPort.h"

namespace Vantor {

CRegion CFrameBorder::GetOuterRegion(const CRect& inner) const {
  return CFrameGraphic::GetOuterRect(inner, kind_);
}

CRegion CFrameBorder::GetFrameRegion(const CRect& inner) const {
  CRegion frame;
  frame.SetFrame(CFrameGraphic::GetOuterRect(inner, kind_), inner);
  return frame;
}

void CFrameBorder::Draw(const CDrawRequest& request, const CRect& inner) {
  const CFrameGraphic frame(CFrameGraphic::GetOuterRect(inner, kind_), kind_);
  // The parent's background has to come first, or it would paint over the frame.
  if (frame.IsTransparent()) GetOwner()->DrawParentBackground(request);
  GetOwner()->GetBorderPort()->DrawGraphic(frame);
}

}  // namespace Vantor

#include "framework/controls/DrawButtonFace.h"

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"

namespace Vantor {

std::unique_ptr<CButtonGraphic> CreateButtonFace(const CViewParams& params) {
  return CButtonGraphic::CreateForView(params.GetString("button_style_class", {}),
                                       params.GetButtonStyle(kButtonStyle_Default));
}

void CompleteFaceSize(CViewParams& params) {
  const auto face = CreateButtonFace(params);
  const CRect insets = face->GetInsets();
  params.CompleteSize(
      params.GetInteriorWidth(face->GetDefaultWidth()) + insets.left + insets.right,
      params.GetInteriorHeight(face->GetDefaultHeight()) + insets.top + insets.bottom);
}

bool DrawButtonFace(CPane& pane, CButtonGraphic& face, const CDrawRequest& request) {
  const CRect rect = ShrinkBy(pane.GetBounds(), face.GetOutsets());
  if (rect.IsEmpty()) {
    pane.DrawBackdrop(request);
    return false;
  }
  face.SetRect(rect);
  CRegion behind = request.GetRegion();
  if (!face.IsTransparent()) behind.Subtract(rect, behind);
  if (!behind.IsEmpty()) pane.DrawBackdrop(CDrawRequest(request, behind));
  pane.GetPort()->DrawGraphic(face);
  return true;
}

}  // namespace Vantor

#include "framework/controls/CButton.h"

#include <utility>

#include "framework/controls/DrawButtonFace.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

const CPaneBuilder<CButton> builder("CButton");

}  // namespace

CButton::CButton(CView* parent, CViewParams& params)
    : CButton(parent, params, CreateButtonFace(params)) {}

CButton::CButton(CView* parent, CViewParams& params, std::unique_ptr<CButtonGraphic> graphic)
    : CCustomButton(parent, params, GrowBy(params.GetFrameInterior(parent), graphic->GetOutsets()),
                    params.GetViewOptions(0), params.GetViewBinding(0), params.GetViewID({}),
                    static_cast<EButtonKind>(params.GetButtonKind(kPushButton)),
                    static_cast<EButtonValue>(params.GetButtonValue(kOff))),
      graphic_(std::move(graphic)),
      style_(params.GetButtonStyle(kButtonStyle_Default)) {}

CButton::CButton(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding,
                 CObjID id, EButtonKind kind, EButtonValue value, std::int32_t style)
    : CCustomButton(parent, GrowBy(frame, CButtonGraphic::GetOutsetsForStyle(style)), options,
                    binding, id, kind, value),
      graphic_(CButtonGraphic::CreateByStyle(style)),
      style_(style) {}

CPoint CButton::GetNaturalSize() const {
  const CRect outsets = graphic_->GetOutsets();
  return {graphic_->GetNaturalWidth() + outsets.left + outsets.right,
          graphic_->GetNaturalHeight() + outsets.top + outsets.bottom};
}

void CButton::Draw(const CDrawRequest& request) {
  graphic_->SetState(GetStateIndex());
  graphic_->SetValue(GetValue());
  if (DrawButtonFace(*this, *graphic_, request)) DrawOnFace(graphic_->GetContentRect());
}

void CPaneBuilder<CButton>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteFaceSize(params);
  CPaneBuilder<CCustomButton>::ResolveSize(context, params);
}

CView* CPaneBuilder<CButton>::Build(CView* parent, CViewParams& params) {
  return new CButton(parent, params);
}

}  // namespace Vantor

#include "framework/controls/CEditSlider.h"

#include <algorithm>

#include "framework/foundation/StandardIDs.h"
#include "framework/panes/CStaticText.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

const CPaneBuilder<CEditSlider> builder("CEditSlider");

constexpr std::int32_t kUsualGap = 2;     // between field and slider
constexpr std::int32_t kMostOverlap = 4;  // how far the slider may rise into what is free there
constexpr std::int32_t kLabelGap = 4;

std::uint32_t GetStyle(const CViewParams& params) {
  return static_cast<std::uint32_t>(params.GetSliderStyle(kSlider_Standard));
}

std::int32_t GetSideAllowance(std::uint32_t style) {
  return CTarvexSlider::GetEndAllowance(style, kControlSize_Small) / 2;
}

CPoint MeasureField(CSystemPort* port, const CViewParams& params) {
  if (!port) return {};
  return CEditString::MeasureField(*port, params, params.GetControlFont(), CEditString::kFrame,
                                   params.GetWhiteSpace({1, 1, 1, 1}));
}

CStaticText* FindLabel(const CView& view) {
  for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) {
    if (auto* label = dynamic_cast<CStaticText*>(view.GetSubview(i))) return label;
  }
  return nullptr;
}

}  // namespace

CEditSlider::CEditSlider(CView* parent, CViewParams& params)
    : CFieldSlider(parent, params, kEditSliderEdit, kEditSliderSlider) {
  const std::uint32_t style = GetStyle(params);
  const CRect& all = GetBounds();
  const CPoint size = MeasureField(GetPort(), params);
  sideAllowance_ = GetSideAllowance(style);
  fieldRight_ = sideAllowance_ + params.GetInt("edit_indent", 0);
  const std::int32_t right = all.right - fieldRight_;
  const CRect field = {right - size.x, all.top, right, all.top + size.y};
  fieldLeft_ = field.left - all.left;
  fieldBottom_ = size.y;

  CRect slider = {all.left, all.bottom - CTarvexSlider::GetThumbDepth(style, kControlSize_Small),
                  all.right, all.bottom};
  slider.top -= std::clamp(slider.top - field.bottom, 0, kMostOverlap);
  sliderTop_ = slider.top - all.top;

  MakeField(params, field, params.GetWhiteSpace({1, 1, 1, 1}), kBind_FixedTopRight,
            kEdit_NoOptions);
  slider_ = new CTarvexSlider(  // this view owns it
      this, slider, 0, kBind_XSizeable | kBind_Bottom, kEditSliderSlider, style, kControlSize_Small,
      kControlOrient_Horizontal, static_cast<std::uint32_t>(params.GetSliderTicks(kTicks_None)),
      params.GetSliderTickLoc(0), GetValue(), GetMinimum(), GetMaximum());
  slider_->SetFill(static_cast<std::uint32_t>(params.GetSliderFill(kSliderFill_None)),
                   CColor(params.GetColor1(0xFF000000)), CColor(params.GetColor2(0xFFFFFFFF)),
                   false);
  SetMultiOnMouseUp(true);
  double defaultValue;
  if (params.FindDouble("slider_default", defaultValue)) slider_->SetDefaultValue(defaultValue);
}

void CEditSlider::Dispose() {
  slider_ = nullptr;
  CFieldSlider::Dispose();
}

void CEditSlider::SetMinorIncrement(const CNumber& step) {
  minorIncrement_ = step;
  if (GetField()) GetField()->SetMinorIncrement(step);
}

void CEditSlider::SetMajorIncrement(const CNumber& step) {
  majorIncrement_ = step;
  if (GetField()) GetField()->SetMajorIncrement(step);
}

// A slider that is used brings the keyboard to its field.
void CEditSlider::SliderMoved() {
  CEditNumber* field = GetField();
  if (!HasNoFocusOnClick() && field->IsReady() && !field->IsTarget()) {
    field->SwitchTarget(SupressesSurrenders());
  }
}

// Labels

void CEditSlider::FinishCreate() {
  CStaticText* label = FindLabel(*this);
  if (!label) return;
  if (label->GetHotKeyID().IsNull()) label->SetHotKeyID(GetID(), false);
  if (label->GetScrubID().IsNull()) label->SetScrubID(GetID(), false);
}

void CEditSlider::SetTrackIdle(bool on) {
  CFieldSlider::SetTrackIdle(on);
  if (GetField()) GetField()->SetTrackIdle(on);
  if (slider_) slider_->SetTrackIdle(on);
  CStaticText* label = FindLabel(*this);
  if (label && label->GetScrubID() == GetID()) label->SetTrackIdle(on);
}

// Size

CRect CEditSlider::GetInterior(std::uint32_t interior) const {
  const CRect& all = GetBounds();
  const bool isRight = interior == kRight || interior == kRightTall;
  const bool isTall = interior != kRight && interior != kLeft;
  const std::int32_t bottom = all.top + (isTall ? sliderTop_ : fieldBottom_);
  if (isRight) {
    return {all.right - fieldRight_ + kLabelGap, all.top, all.right - sideAllowance_, bottom};
  }
  return {all.left + sideAllowance_, all.top, all.left + fieldLeft_ - kLabelGap, bottom};
}

CPoint CEditSlider::GetSizeFor(const CPoint& field, const CPoint& slider) {
  return {std::max(field.x, slider.x), field.y + slider.y + kUsualGap};
}

CPoint CEditSlider::GetNaturalSize() const {
  if (!GetField() || !slider_) return {};
  return GetSizeFor(GetField()->GetNaturalSize(), slider_->GetNaturalSize());
}

CPoint CEditSlider::GetPreferredSize() const {
  if (!GetField() || !slider_) return {};
  return GetSizeFor(GetField()->GetPreferredSize(), slider_->GetPreferredSize());
}

void CPaneBuilder<CEditSlider>::ResolveSize(CWindow* context, CViewParams& params) {
  const std::uint32_t style = GetStyle(params);
  const CPoint field = MeasureField(context->GetPort(), params);
  const std::int32_t fieldRow =
      params.GetInt("edit_indent", 0) + field.x + GetSideAllowance(style) * 2;
  params.CompleteSize(
      std::max(CTarvexSlider::GetLayoutLength(params, style, kControlSize_Small), fieldRow),
      CTarvexSlider::GetThumbDepth(style, kControlSize_Small) +
          params.GetInt("edit_gap", kUsualGap) + field.y);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CEditSlider>::Build(CView* parent, CViewParams& params) {
  return new CEditSlider(parent, params);  // the parent owns it
}

}  // namespace Vantor

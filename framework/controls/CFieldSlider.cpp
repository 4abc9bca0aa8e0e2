#include "framework/controls/CFieldSlider.h"

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {

CFieldSlider::CFieldSlider(CView* parent, CViewParams& params, CObjID fieldID, CObjID sliderID)
    : CPane(parent, params, params.GetFrameInterior(parent),
            params.GetViewOptions(0, 0, kView_Target | kView_InvalidOnActivate),
            params.GetViewBinding(0), params.GetViewID(CObjID())),
      CSliderControl(params.GetNumberValue(0), params.GetNumberMinimum(0),
                     params.GetNumberMaximum(0)),
      minorIncrement_(params.GetIncrement(1)),
      majorIncrement_(params.GetMajorIncrement()),
      fieldID_(fieldID),
      sliderID_(sliderID) {
  ClampValue();
}

// The field leaves the vertical arrows to the control, which knows the slider too.
void CFieldSlider::MakeField(const CViewParams& params, const CRect& frame, const CRect& whiteSpace,
                             std::uint32_t binding, std::uint32_t textOptions) {
  field_ = new CEditNumber(  // this view owns it
      this, frame, whiteSpace, kView_TabStop, binding, fieldID_, textOptions,
      params.GetControlFont(), params.GetTextAlignX(0), params.GetMaxCharacters(0),
      params.GetNumberFormat(0), params.GetDecimalDigits(2), CSliderControl::GetValue(),
      CSliderControl::GetMinimum(), CSliderControl::GetMaximum(), minorIncrement_, majorIncrement_);
  field_->SetUpDownExits(true);
}

void CFieldSlider::Dispose() {
  field_ = nullptr;
  CPane::Dispose();
}

void CFieldSlider::SetBlank(bool blank) {
  if (field_) field_->SetBlank(blank);
}

void CFieldSlider::SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) {
  StoreValues(value, minimum, maximum);
  if (field_) field_->SetValueAndRange(GetValue(), GetMinimum(), GetMaximum());
  if (CSliderControl* slider = GetSliderPart()) {
    slider->SetValues(GetValue(), GetMinimum(), GetMaximum());
  }
}

void CFieldSlider::Scrub(const CMouseButtonEvent& event, std::int32_t steps, std::uint32_t phase) {
  if (field_) field_->Scrub(event, steps, phase, !HasNoFocusOnClick());
}

bool CFieldSlider::HandleMnemonic(const CKeyboardMessage& message) {
  return field_ ? field_->HandleMnemonic(message) : CPane::HandleMnemonic(message);
}

// Messages without numbers stay those of the parts.
bool CFieldSlider::HandleValue(const CValueMessage& message) {
  const auto* change = dynamic_cast<const CValMsg<CNumber>*>(&message);
  const bool fromField = message.GetID() == fieldID_;
  if (!change || (!fromField && message.GetID() != sliderID_)) return false;

  const CNumber value = change->GetValue();
  StoreValues(value, GetMinimum(), GetMaximum());
  const CViewWatch watch(this);
  if (fromField) {
    if (CSliderControl* slider = GetSliderPart()) slider->AssignValue(value);
  } else if (field_) {
    field_->SetBlank(false);
    field_->SetValue(value);
    SliderMoved();
  }
  if (!watch.IsAlive()) return true;
  PassUpValue(CValMsg<CNumber>(this, GetID(), *change));
  return true;
}

bool CFieldSlider::HandleKey(const CKeyboardMessage& message) {
  const bool up = message.IsKeyDown(EKeyCode::kUp);
  const bool steps = up || message.IsKeyDown(EKeyCode::kDown);
  if (!steps || !field_ || !IsUsable()) return CPane::HandleKey(message);
  const bool major = message.GetModifiers().HasShift();
  up ? StepUp(major) : StepDown(major);
  return true;
}

}  // namespace Vantor

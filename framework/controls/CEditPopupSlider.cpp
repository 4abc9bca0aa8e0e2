#include "framework/controls/CEditPopupSlider.h"

#include <algorithm>
#include <cmath>

#include "framework/controls/DrawComboField.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

const CPaneBuilder<CEditPopupSlider> builder("CEditPopupSlider");

constexpr std::int32_t kButtonWidth = 17;
constexpr CRect kFrame = CEditString::kFrame;
constexpr CRect kWhiteSpace = {1, 1, 1, 1};
constexpr std::int32_t kGap = 3;  // above the pop-up

std::int32_t CountDigits(double number) {
  std::int32_t count = 1;
  for (number = std::abs(RoundNearest(number)); number >= 10; number /= 10) ++count;
  return count;
}

}  // namespace

CEditPopupSlider::CEditPopupSlider(CView* parent, CViewParams& params)
    : CFieldSlider(parent, params, kEditPopupSliderEdit, kEditPopupSliderPopup), look_(params) {
  look_.controlSize = kControlSize_Small;
  look_.orientation = kControlOrient_Horizontal;
  CRect field = GetFieldRect();
  ++field.left;
  ++field.top;
  MakeField(params, field, kWhiteSpace, kBind_Sizeable, kEdit_NoFrame);
}

void CEditPopupSlider::Dispose() {
  popup_.reset();
  CFieldSlider::Dispose();
}

void CEditPopupSlider::StepBy(const CNumber& delta) {
  if (GetField()) GetField()->StepBy(delta);
}

// The keyboard

CMessenger* CEditPopupSlider::FindReadyTarget() {
  const bool takesKeys = !HasNoFocusOnClick() && GetField() && GetField()->IsReady();
  return takesKeys ? GetField() : CPane::FindReadyTarget();
}

CMessenger* CEditPopupSlider::FindReadyAncestor() {
  const bool takesKeys = !HasNoFocusOnClick() && GetField() && GetField()->IsReady();
  return takesKeys ? GetField() : CPane::FindReadyAncestor();
}

// Size

CRect CEditPopupSlider::GetContentRect() const {
  CRect rect = GetBounds();
  rect.right -= kButtonWidth;
  return rect;
}

CRect CEditPopupSlider::GetFieldRect() const { return ShrinkBy(GetContentRect(), kFrame); }

CRect CEditPopupSlider::GetButtonRect() const {
  CRect rect = GetBounds();
  rect.left = rect.right - kButtonWidth - kFrame.right;
  return rect;
}

CPoint CEditPopupSlider::GetNaturalSize() const {
  if (!GetField()) return {};
  return GetField()->GetNaturalSize() +
         CPoint{kFrame.left + kFrame.right + kButtonWidth, kFrame.top + kFrame.bottom};
}

void CPaneBuilder<CEditPopupSlider>::ResolveSize(CWindow* context, CViewParams& params) {
  CSystemPort& port = *context->GetPort();
  const CFont font = params.GetControlFont();
  const CFontInfo info = port.GetFontInfo(font);
  const double minimum = params.GetNumberMinimum(0);
  std::int32_t digits = std::max(CountDigits(minimum), CountDigits(params.GetNumberMaximum(0)));
  if (RoundNearest(minimum) < 0) ++digits;  // for the sign
  digits = std::max(digits, params.GetTextDigits(0));
  const std::int32_t width = std::max(digits * port.GetTextWidth("0", font),
                                      params.GetTextCharacters(0) * info.averageWidth);
  const std::int32_t space = kFrame.left + kFrame.right + kWhiteSpace.left + kWhiteSpace.right;
  params.CompleteSize(params.GetPadWidth(0) + width + space + kButtonWidth + 2,
                      params.GetPadHeight(0) + info.GetLineHeight() + space);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CEditPopupSlider>::Build(CView* parent, CViewParams& params) {
  return new CEditPopupSlider(parent, params);  // the parent owns it
}

// The button

void CEditPopupSlider::SetLook(bool pressed, bool hover) {
  if (pressed == pressed_ && hover == hover_) return;
  pressed_ = pressed;
  hover_ = hover;
  RefreshInContent(GetButtonRect(), true);
}

void CEditPopupSlider::UpdateHover(const CPoint& point) {
  SetLook(pressed_, CanAct() && GetButtonRect().Contains(point));
}

void CEditPopupSlider::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (!CanAct() || !GetButtonRect().Contains(event.location)) {
    CPopup::CloseAllExcept(dynamic_cast<CPopup*>(GetWindow()), false);
    return;
  }
  if (!popup_) popup_ = std::make_unique<CSliderPopup>(this, kEditPopupSliderPopup, look_);
  if (popup_->IsOpen()) {
    CPopup::CloseThrough(popup_.get(), false);  // whose notice brings back the normal look
    return;
  }

  SetLook(true, false);
  popup_->SetValues(GetValue(), GetMinimum(), GetMaximum());
  popup_->OpenFor(*this, event, {GetBounds().right, GetBounds().bottom + kGap}, 1, 0, Floor);
}

bool CEditPopupSlider::HandleCommand(const CCommandMessage& message) {
  if (message.GetID() != kMessagePopupClosed || !popup_ || message.GetSource() != popup_.get()) {
    return false;
  }
  SetLook(false, hover_);
  return true;
}

// The frame around the field and the button, which tells who has the keyboard.

void CEditPopupSlider::OnDutyBegin() {
  CFieldSlider::OnDutyBegin();
  InvalidateAll();
}

void CEditPopupSlider::OnDutyEnd() {
  CFieldSlider::OnDutyEnd();
  InvalidateAll();
}

void CEditPopupSlider::Draw(const CDrawRequest&) {
  DrawComboField(*GetPort(), GetBounds(),
                 CIcon::GetState(IsEnabledNow(), IsActive(), pressed_, hover_), IsOnDuty());
}

}  // namespace Vantor

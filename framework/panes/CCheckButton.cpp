#include "framework/panes/CCheckButton.h"

#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CGroupPane.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

const CPaneBuilder<CCheckButton> checkBuilder("CCheckButton");
const CPaneBuilder<CRadioButton> radioBuilder("CRadioButton");

constexpr DWORD GetCheckStyle(bool triState) { return triState ? BS_3STATE : BS_CHECKBOX; }

}  // namespace

void CStateButton::Create(DWORD style, const CViewParams& params) {
  Create(style, params.GetButtonLabel({}), static_cast<EButtonValue>(params.GetButtonValue(kOff)));
}

void CStateButton::Create(DWORD style, const CString& label, EButtonValue value) {
  CreateNative(u"BUTTON", BS_NOTIFY | BS_MULTILINE | style);
  SetText(label);
  SetValue(value);
  ShowNative();
}

EButtonValue CStateButton::GetValue() const {
  if (!GetNativeControl()) return kOff;
  switch (SendMessageW(GetNativeControl(), BM_GETCHECK, 0, 0)) {
    case BST_CHECKED:
      return kOn;
    case BST_INDETERMINATE:
      return kNeutral;
    default:
      return kOff;
  }
}

void CStateButton::SetValue(EButtonValue value) {
  if (!GetNativeControl() || value == GetValue()) return;
  const WPARAM check = value == kOn        ? BST_CHECKED
                       : value == kNeutral ? BST_INDETERMINATE
                                           : BST_UNCHECKED;
  SendMessageW(GetNativeControl(), BM_SETCHECK, check, 0);
}

CPoint CStateButton::GetNaturalSize() const {
  if (!GetPort()) return {};
  return {GetLabelWidth() + GetTextPadding(), GetHeight()};
}

CCheckButton::CCheckButton(CView* parent, CViewParams& params)
    : CStateButton(parent, params, kCheckButton) {
  Create(GetCheckStyle(IsTriState()), params);
}

CCheckButton::CCheckButton(CView* parent, const CRect& frame, std::uint32_t options,
                           std::uint32_t binding, CObjID id, const CFont& font,
                           const CString& label, EButtonValue value, bool triState)
    : CStateButton(parent, frame, options, binding, id, font, kCheckButton, triState) {
  Create(GetCheckStyle(triState), label, value);
}

void CCheckButton::Click(CKeyModifiers modifiers, double time) {
  const EButtonValue old = GetValue();
  Toggle();  // which also draws it
  PassUpValue(
      CValMsg<EButtonValue>(this, modifiers, time, GetID(), kValueCommitted, GetValue(), old, old));
}

// The signs that set and clear a check box are the native control's.
LRESULT CCheckButton::HandleKeyMessage(const NativeMessage& message) {
  const CKeyboardMessage key(message.message, message.wParam, message.lParam, false);
  const std::uint32_t character = key.GetStroke().character;
  const bool isSign = character == '+' || character == '-' || character == '=';
  if (!isSign || key.GetModifiers().HasCommand()) return CStateButton::HandleKeyMessage(message);
  return CallNativeProc(message);
}

CRadioButton::CRadioButton(CView* parent, CViewParams& params)
    : CStateButton(parent, params, kRadioButton) {
  Create(BS_RADIOBUTTON, params);
}

CRadioButton::CRadioButton(CView* parent, const CRect& frame, std::uint32_t options,
                           std::uint32_t binding, CObjID id, const CFont& font,
                           const CString& label, EButtonValue value, bool triState)
    : CStateButton(parent, frame, options, binding, id, font, kRadioButton, triState) {
  Create(BS_RADIOBUTTON, label, value);
}

bool CRadioButton::HasTabStop() const {
  const auto* group = dynamic_cast<const CGroupPane*>(GetParentView());
  return (IsChecked() || (group && !group->HasChoice())) && CStateButton::HasTabStop();
}

// From layouts

void CPaneBuilder<CStateButton>::ResolveSize(CWindow* context, CViewParams& params) {
  CompleteSize(*context, params, params.GetControlFont(),
               params.GetPadWidth(0) + CStateButton::GetTextPadding(),
               params.GetPadHeight(0) + CStateButton::GetHeight());
  CPaneBuilder<CSystemButton>::ResolveSize(context, params);
}

CView* CPaneBuilder<CCheckButton>::Build(CView* parent, CViewParams& params) {
  return new CCheckButton(parent, params);  // the parent owns it
}

CView* CPaneBuilder<CRadioButton>::Build(CView* parent, CViewParams& params) {
  return new CRadioButton(parent, params);  // the parent owns it
}

}  // namespace Vantor

#include "framework/panes/CSystemButton.h"

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/CMessage.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/ScopeExit.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"

namespace Vantor {
namespace {

constinit std::uint32_t spaceKeyTakers = 0;

constexpr std::uint32_t kKeyboardOptions = kView_Target | kView_Bullseye | kView_TabStop;

const CPaneBuilder<CSystemButton> builder("CSystemButton");

}  // namespace

void SuppressButtonSpaceKey() { ++spaceKeyTakers; }

void ReleaseButtonSpaceKey() {
  if (spaceKeyTakers > 0) --spaceKeyTakers;
}

CSystemButton::CSystemButton(CView* parent, CViewParams& params, const CFont& font,
                             EButtonKind kind)
    : CSystemControl(parent, params, {}, font, kKeyboardOptions), CButtonControl(kind) {}

CSystemButton::CSystemButton(CView* parent, const CRect& frame, const CRect& insets,
                             std::uint32_t options, std::uint32_t binding, CObjID id,
                             const CFont& font, EButtonKind kind)
    : CSystemControl(parent, frame, insets, options | kKeyboardOptions, binding, id, font),
      CButtonControl(kind) {}

void CSystemButton::SetText(const CString& text) {
  CString label = text;
  SetMnemonic(label.Localize().GetMnemonic());
  CSystemControl::SetText(label);
}

std::int32_t CSystemButton::GetLabelWidth() const {
  return GetPort()->GetTextWidth(GetText(), *GetFont(), kTextMnemonics);
}

void CSystemButton::ClickNow() {
  const CProcess* process = CProcess::GetProcess();
  Click(CKeyModifiers(true), process ? process->GetCurrentMessageTime() : GetTickSeconds());
}

bool CSystemButton::Press() {
  if (!IsUsable()) return false;
  const CViewWatch watch(this);
  isPressing_ = true;
  {
    const ScopeExit pressed([&] {
      if (watch.IsAlive()) isPressing_ = false;
    });
    if (!TakeFocusOnClick() || !watch.IsAlive()) return false;
  }
  ClickNow();
  return true;
}

void CSystemButton::SendClickCommand(CKeyModifiers modifiers, double time) {
  PassUpCommand(CCommandMessage(this, modifiers, time, GetID()));
}

bool CSystemButton::HandleNotification(std::uint16_t notification) {
  if (notification == BN_SETFOCUS) SwitchTarget(false);
  if (notification != BN_CLICKED) return false;
  if (!isPressing_) ClickNow();
  return true;
}

LRESULT CSystemButton::HandleLeftDoubleClick(const NativeMessage& message) {
  return SendMessageW(GetNativeControl(), WM_LBUTTONDOWN, message.wParam, message.lParam);
}

LRESULT CSystemButton::HandleKeyMessage(const NativeMessage& message) {
  const CKeyStroke stroke(message.message, message.wParam, message.lParam);
  const bool presses =
      stroke.virtualKey == VK_SPACE && spaceKeyTakers == 0 && !CTracker::GetCurrent();
  if (!presses) return CSystemControl::HandleKeyMessage(message);
  return CallNativeProc(message);
}

void CPaneBuilder<CSystemButton>::CompleteSize(CWindow& context, CViewParams& params,
                                               const CFont& font, std::int32_t padding,
                                               std::int32_t height) {
  CString label = params.GetButtonLabel({});
  label.Localize();
  params.CompleteSize(context.GetTextWidth(label, font, kTextMnemonics) + padding, height);
}

}  // namespace Vantor

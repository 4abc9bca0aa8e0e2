/*
 * Wraps a native button and keeps its window informed of it. Create makes the control, sets its
 * text, shows it and enters it with the window; SetParent moves that entry to another window, and
 * Dispose takes it back. Being the default and looking like it are separate states: SetDefault
 * changes the first and ShowDefault the second. Sizes come from the label and the font, with
 * padding added.
 */
#include "framework/panes/CPushButton.h"

#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/window/CWindow.h"
#include "platform/Controls.h"

namespace Vantor {
namespace {

constexpr std::int32_t kUsualWidth = 80;
constexpr std::int32_t kLinePadding = 8;  // above and below the label

const CPaneBuilder<CPushButton> builder("CPushButton");

DWORD ChooseStyle(bool looksDefault) {
  return BS_NOTIFY | BS_MULTILINE | (looksDefault ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON);
}

}  // namespace

// looksDefault_ is initialised from default_, so default_ must stay declared before it.
CPushButton::CPushButton(CView* parent, CViewParams& params)
    : CSystemButton(parent, params, params.GetPushButtonFont(), kPushButton),
      default_(params.IsDefaultButton(false)),
      cancel_(params.IsCancelButton(false)),
      looksDefault_(default_) {
  Create(params.GetButtonLabel({}));
}

CPushButton::CPushButton(CView* parent, const CRect& frame, std::uint32_t options,
                         std::uint32_t binding, CObjID id, const CFont& font, const CString& label,
                         bool isDefault, bool isCancel)
    : CSystemButton(parent, frame, {}, options, binding, id, font, kPushButton),
      default_(isDefault),
      cancel_(isCancel),
      looksDefault_(isDefault) {
  Create(label);
}

void CPushButton::Create(const CString& label) {
  CreateNative(u"BUTTON", ChooseStyle(looksDefault_));
  SetText(label);
  ShowNative();
  if (GetNativeControl()) GetWindow()->AddButton(this);
}

void CPushButton::Dispose() {
  // Only a button with a native control was entered with the window, and both are looked up before
  // the base class is disposed.
  CWindow* window = GetNativeControl() ? GetWindow() : nullptr;
  if (window) window->RemoveButton(this);
  CSystemButton::Dispose();
}

void CPushButton::SetParent(CView* parent) {
  // The former window must be read before the base class changes the parent. A move within one
  // window leaves the entry alone.
  CWindow* former = GetWindow();
  CSystemButton::SetParent(parent);
  CWindow* present = GetWindow();
  if (!GetNativeControl() || present == former) return;
  if (former) former->RemoveButton(this);
  if (present) present->AddButton(this);
}

void CPushButton::MakeDefault() {
  if (CWindow* window = GetWindow()) window->SetDefaultButton(this);
}

void CPushButton::MakeCancel() {
  if (CWindow* window = GetWindow()) window->SetCancelButton(this);
}

void CPushButton::ShowDefault(bool on) {
  if (on == looksDefault_ || !GetNativeControl()) return;
  looksDefault_ = on;
  // The last argument asks for a redraw, which a hidden button doesn't need.
  SendMessageW(GetNativeControl(), BM_SETSTYLE, ChooseStyle(on), IsShown());
}

std::int32_t CPushButton::GetHeightForFont(const CFontInfo& font) {
  return font.GetLineHeight() + kLinePadding;
}

CPoint CPushButton::GetNaturalSize() const {
  if (!GetPort()) return {};
  return {GetLabelWidth() + GetTextPadding(), GetHeightForFont(GetPort()->GetFontInfo(*GetFont()))};
}

CPoint CPushButton::GetPreferredSize() const {
  const CPoint natural = GetNaturalSize();
  // A label 30 wide needs 56 and gets 80; one 70 wide gets 96.
  return {std::max(natural.x, kUsualWidth), natural.y};
}

void CPaneBuilder<CPushButton>::ResolveSize(CWindow* context, CViewParams& params) {
  const CFont font = params.GetPushButtonFont();
  // No button exists yet, so the window measures the font.
  CompleteSize(*context, params, font, params.GetPadWidth(CPushButton::GetTextPadding()),
               context->GetFontInfo(font).GetLineHeight() + params.GetPadHeight(kLinePadding));
  CPaneBuilder<CSystemButton>::ResolveSize(context, params);
}

CView* CPaneBuilder<CPushButton>::Build(CView* parent, CViewParams& params) {
  return new CPushButton(parent, params);  // the parent owns it
}

}  // namespace Vantor

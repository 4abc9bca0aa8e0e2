#include "framework/window/CWindowButtons.h"

#include <algorithm>

#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CView.h"
#include "framework/window/CWindowButton.h"

namespace Vantor {
namespace {

// The first one with the role that can be pressed now.
CWindowButton* FindUsable(const std::vector<CWindowButton*>& buttons,
                          bool (CWindowButton::*hasRole)() const) {
  const auto found = std::ranges::find_if(buttons, [hasRole](CWindowButton* button) {
    return (button->*hasRole)() && button->GetButtonView()->IsUsable();
  });
  return found == buttons.end() ? nullptr : *found;
}

}  // namespace

void CWindowButtons::Add(CWindowButton* button) {
  if (button) buttons_.push_back(button);
}

void CWindowButtons::AddMnemonicView(CView* view) {
  if (view) mnemonicViews_.push_back(view);
}

void CWindowButtons::Clear() {
  buttons_.clear();
  mnemonicViews_.clear();
}

void CWindowButtons::SetDefault(CWindowButton* button) {
  for (CWindowButton* each : buttons_) each->SetDefault(each == button);
  UpdateHighlight();
}

void CWindowButtons::SetCancel(CWindowButton* button) {
  for (CWindowButton* each : buttons_) each->SetCancel(each == button);
}

void CWindowButtons::SwapDefaultAndCancel() {
  const auto first = std::ranges::find_if(buttons_, &CWindowButton::IsDefault);
  const auto second = std::ranges::find_if(buttons_, &CWindowButton::IsCancel);
  if (first == buttons_.end() || second == buttons_.end() || first == second) return;
  SwapViewFrames(*(*first)->GetButtonView(), *(*second)->GetButtonView());
}

CWindowButton* CWindowButtons::GetDefault() const {
  return FindUsable(buttons_, &CWindowButton::IsDefault);
}

CWindowButton* CWindowButtons::GetCancel() const {
  return FindUsable(buttons_, &CWindowButton::IsCancel);
}

CWindowButton* CWindowButtons::FindAction(bool usableOnly) const {
  CWindowButton* candidate = GetDefault();
  for (CWindowButton* button : buttons_) {
    const CView& view = *button->GetButtonView();
    if (usableOnly && !view.IsUsable()) continue;
    if (view.IsTarget()) return button;
    if (!candidate && button->IsDefault()) candidate = button;
  }
  return candidate;
}

void CWindowButtons::UpdateHighlight() {
  const CWindowButton* action = FindAction(false);
  for (CWindowButton* button : buttons_) button->ShowDefault(button == action);
}

bool CWindowButtons::HandleMnemonic(const CKeyboardMessage& message) {
  const std::vector<CView*> views = mnemonicViews_;  // a press may change the list
  return std::ranges::any_of(views, [&](CView* view) {
    return std::ranges::find(mnemonicViews_, view) != mnemonicViews_.end() && view->IsUsable() &&
           view->GetMnemonic() && message.IsMnemonic(view->GetMnemonic()) &&
           view->HandleMnemonic(message);
  });
}

}  // namespace Vantor

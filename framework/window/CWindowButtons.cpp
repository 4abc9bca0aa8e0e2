// The buttons that Enter and Escape press, and the letters that give views the keyboard.
#include <algorithm>

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CWindow.h"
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

// A key that nobody took. Enter still presses the default button of the target's window, once the
// target has let go of what was being typed.
bool HandleLeftoverKey(const CKeyboardMessage& message) {
  CMessenger* target = CMessenger::GetTarget();
  auto* view = message.IsEnter() ? dynamic_cast<CView*>(target) : nullptr;
  const CWindow* window = view ? view->GetWindow() : nullptr;
  CWindowButton* button = window ? window->GetDefaultButton() : nullptr;
  if (!button) return CWindow::OfferKeyToAnyFloating(message);
  if (target->PassTargetUp(false)) button->Press();
  return true;
}

[[maybe_unused]] const bool hooked = (GetWindowHooks().handleKey = HandleLeftoverKey, true);

}  // namespace

void CWindow::AddButton(CWindowButton* button) {
  if (!button) return;
  buttons_.push_back(button);
  if (IsShown()) UpdateDefaultHighlight();
}

void CWindow::RemoveButton(CWindowButton* button) {
  std::erase(buttons_, button);
  if (IsShown()) UpdateDefaultHighlight();
}

void CWindow::SetDefaultButton(CWindowButton* button) {
  for (CWindowButton* each : buttons_) each->SetDefault(each == button);
  UpdateDefaultHighlight();
}

void CWindow::SetCancelButton(CWindowButton* button) {
  for (CWindowButton* each : buttons_) each->SetCancel(each == button);
}

CWindowButton* CWindow::GetDefaultButton() const {
  return FindUsable(buttons_, &CWindowButton::IsDefault);
}

CWindowButton* CWindow::GetCancelButton() const {
  return FindUsable(buttons_, &CWindowButton::IsCancel);
}

CWindowButton* CWindow::FindActionButton(bool usableOnly) const {
  CWindowButton* candidate = GetDefaultButton();
  for (CWindowButton* button : buttons_) {
    const CView& view = *button->GetButtonView();
    if (usableOnly && !view.IsUsable()) continue;
    if (view.IsTarget()) return button;
    if (!candidate && button->IsDefault()) candidate = button;
  }
  return candidate;
}

void CWindow::UpdateDefaultHighlight() {
  const CWindowButton* action = FindActionButton(false);
  for (CWindowButton* button : buttons_) button->ShowDefault(button == action);
}

void CWindow::SwapDefaultAndCancel() {
  const auto first = std::ranges::find_if(buttons_, &CWindowButton::IsDefault);
  const auto second = std::ranges::find_if(buttons_, &CWindowButton::IsCancel);
  if (first == buttons_.end() || second == buttons_.end() || first == second) return;
  CView* a = (*first)->GetButtonView();
  CView* b = (*second)->GetButtonView();
  const CRect frame = a->GetFrame();
  a->SetFrame(b->GetFrame());
  b->SetFrame(frame);
}

// Mnemonics

void CWindow::AddMnemonicView(CView* view) {
  if (view) mnemonicViews_.push_back(view);
}

void CWindow::RemoveMnemonicView(CView* view) { std::erase(mnemonicViews_, view); }

bool CWindow::HandleMnemonic(const CKeyboardMessage& message) {
  if (!ShowsAccelerators()) return false;
  const std::vector<CView*> views = mnemonicViews_;  // a press may change the list
  return std::ranges::any_of(views, [&](CView* view) {
    return std::ranges::find(mnemonicViews_, view) != mnemonicViews_.end() && view->IsUsable() &&
           view->GetMnemonic() && message.IsMnemonic(view->GetMnemonic()) &&
           view->HandleMnemonic(message);
  });
}

bool CWindow::OfferKeyToFloating(const CKeyboardMessage& message) {
  bool taken = false;
  VisitOwnedFloating([&](CWindow& window) {
    taken = taken || (window.IsUsable() && window.HandleMnemonic(message));
  });
  return taken;
}

bool CWindow::OfferKeyToAnyFloating(const CKeyboardMessage& message) {
  bool taken = false;
  VisitWindows([&](CWindow& window) {
    taken = taken || (window.IsFloating() && window.IsUsable() && window.HandleMnemonic(message));
  });
  return taken;
}

// Keys that have climbed up to the window

bool CWindow::PressForKey(const CKeyboardMessage& message) {
  if (!IsUsable()) return false;
  CWindowButton* button = message.IsEnter()    ? GetActionButton()
                          : message.IsEscape() ? GetCancelButton()
                                               : nullptr;
  if (button) return button->Press();
  const bool isLetter = !message.IsEnter() && !message.IsEscape();
  return isLetter && !IsFloating() && HandleMnemonic(message);
}

bool CWindow::HandleKey(const CKeyboardMessage& message) {
  if (PressForKey(message)) return true;
  CKeyModifiers closing;
  parentHandle_ ? closing.SetCommand(true) : closing.SetAlt(true);
  if (HasFeature(kWin_CanClose) && message.Matches(EKeyCode::kF4, closing, false)) {
    return DispatchCommand(CCommandMessage(this, kWindowCloseBox));
  }
  return HandleTabKey(message);
}

}  // namespace Vantor

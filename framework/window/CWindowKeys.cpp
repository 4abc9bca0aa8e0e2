// Keys in a window: from the native message to the messengers, and back up to the buttons.
#include <algorithm>

#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"
#include "framework/window/CWindowButton.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constinit bool wasKeyHandled = false;  // the one pressed last; so is the character that it types

bool IsKeyDown(UINT message) { return message == WM_KEYDOWN || message == WM_SYSKEYDOWN; }
bool IsKeyUp(UINT message) { return message == WM_KEYUP || message == WM_SYSKEYUP; }
bool WasKeyDown(LPARAM details) { return details & 1 << 30; }  // also elsewhere

}  // namespace

// To the target

bool CWindow::TranslateKey(const NativeMessage& message, bool force) {
  const auto& [number, wParam, lParam] = message;
  const CKeyboardMessage key(number, wParam, lParam, !IsKeyUp(number) && WasKeyDown(lParam));

  if (CTracker* tracker = CTracker::GetCurrent()) {
    if (!tracker->WantsKeys()) return false;
    tracker->KeyStep(key);
    return true;
  }
  const bool isCharacter = !IsKeyDown(number) && !IsKeyUp(number);
  if (!force && isCharacter && wasKeyHandled) return true;

  CMessenger* target = CMessenger::GetTarget();
  const bool handled = target && target->DispatchKey(key);
  if (!isCharacter) wasKeyHandled = handled && IsKeyDown(number);
  return handled;
}

LRESULT CWindow::HandleKeyMessage(const NativeMessage& message) {
  return IsHandled([&] { return TranslateKey(message, false); }) ? 0 : CallDefaultProc(message);
}

LRESULT CWindow::HandleSysKeyMessage(const NativeMessage& message) {
  if (message.message == WM_SYSKEYDOWN) SetShowAccelerators(true);
  return HandleKeyMessage(message);
}

// Those that have climbed up to the window

bool CWindow::PressForKey(const CKeyboardMessage& message) {
  if (!IsUsable()) return false;
  // A key that is still held from what it has ended neither accepts nor cancels.
  if (message.IsRepeated() && (message.IsEnter() || message.IsEscape())) return true;
  CWindowButton* button = message.IsEnter()    ? GetActionButton()
                          : message.IsEscape() ? GetCancelButton()
                                               : nullptr;
  if (button) return button->Press();
  const bool isLetter = !message.IsEnter() && !message.IsEscape();
  return isLetter && !IsFloating() && HandleMnemonic(message);
}

bool CWindow::HandleKey(const CKeyboardMessage& message) {
  if (PressForKey(message)) return true;
  // What is struck in windows that this one owns climbs up here, too.
  const HWND focus = GetFocus();
  const bool isStruckHere = focus == handle_ || IsChild(handle_, focus);
  CKeyModifiers closing;
  parentHandle_ ? closing.SetCommand(true) : closing.SetAlt(true);
  if (HasFeature(kWin_CanClose) && isStruckHere && message.Matches(EKeyCode::kF4, closing, false)) {
    return DispatchCommand(CCommandMessage(this, kWindowCloseBox));
  }
  return HandleTabKey(message);
}

bool CWindow::HandleMnemonic(const CKeyboardMessage& message) {
  return ShowsAccelerators() && buttons_.HandleMnemonic(message);
}

// Those that nobody took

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

bool CWindow::HandleLeftoverKey(const CKeyboardMessage& message) {
  // The target first lets go of what was being typed.
  CMessenger* target = CMessenger::GetTarget();
  auto* view = message.IsEnter() ? dynamic_cast<CView*>(target) : nullptr;
  const CWindow* window = view ? view->GetWindow() : nullptr;
  CWindowButton* button = window ? window->GetDefaultButton() : nullptr;
  if (!button) return OfferKeyToAnyFloating(message);
  const CViewWatch watch(button->GetButtonView());
  if (target->PassTargetUp(false) && watch.IsAlive()) button->Press();
  return true;
}

}  // namespace Vantor

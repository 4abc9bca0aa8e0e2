/*
 * Keeps the active window, the focus and the mouse's captor in one shared state and tells windows
 * when these change. Activation goes through Activate, and focus changes through MoveFocus. Any
 * message sent on the way may run code that changes the same state or destroys a window, so the
 * state is written before sending or checked again afterwards.
 */
#include "platform/windows/Activation.h"

#include <utility>

#include "platform/users/Input.h"
#include "platform/windows/Monitors.h"
#include "platform/windows/Painting.h"

namespace Platform {
namespace {

struct ActivationState {
  HWND active = nullptr;
  HWND focus = nullptr;
  HWND captor = nullptr;
  HWND activeBefore = nullptr;  // the user turned away
  bool desktopActive = true;
};

ActivationState& TheState() {
  // Never destroyed, so it can still be used while other static objects go away at exit.
  static ActivationState& state = *new ActivationState;
  return state;
}

// Null for an unknown handle and for a window without a parent.
Window* TopLevelOf(HWND handle) {
  Window* window = FindWindowOf(handle);
  return window && window->parent ? &Platform::TopLevelOf(*window) : nullptr;
}

void MoveFocus(HWND window) {
  ActivationState& state = TheState();
  const HWND before = std::exchange(state.focus, window);
  if (before == window) return;
  if (before) SendMessageW(before, WM_KILLFOCUS, reinterpret_cast<WPARAM>(window), 0);
  // The handler of WM_KILLFOCUS may have moved the focus on; then this window never had it and
  // isn't told.
  if (window && state.focus == window) {
    SendMessageW(window, WM_SETFOCUS, reinterpret_cast<WPARAM>(before), 0);
  }
}

void Deactivate(HWND window, HWND successor) {
  SendMessageW(window, WM_NCACTIVATE, FALSE, reinterpret_cast<LPARAM>(successor));
  SendMessageW(window, WM_ACTIVATE, WA_INACTIVE, reinterpret_cast<LPARAM>(successor));
}

bool CanBeActive(const Window& window) {
  return window.style & WS_VISIBLE && !(window.style & (WS_DISABLED | WS_MINIMIZE)) &&
         !(window.exStyle & WS_EX_NOACTIVATE);
}

void TellAll(BOOL active) {
  // Walks handles and not the list of children itself, which the handlers may change.
  for (HWND window : HandlesOf(RootWindow().children)) {
    SendMessageW(window, WM_ACTIVATEAPP, static_cast<WPARAM>(active), 0);
  }
}

}  // namespace

void Activate(Window* window, bool byClick) {
  ActivationState& state = TheState();
  const HWND next = window ? window->handle : nullptr;
  const HWND before = state.active;
  if (next == before || (window && window->style & WS_DISABLED)) return;
  if (before) Deactivate(before, next);
  if (state.active != before) return;  // somebody has stepped in
  // The deactivation messages may have destroyed the next window.
  state.active = next && IsWindow(next) ? next : nullptr;
  if (!state.active) {
    MoveFocus(nullptr);
    return;
  }
  const std::vector<Window*> orderBefore = RootWindow().children;
  RaiseWindow(*window);
  // Raising the window that is already in front changes nothing, and then the desktop needn't be
  // composed anew.
  if (RootWindow().children != orderBefore) DamageDesktop(DesktopBounds());
  SendMessageW(next, WM_NCACTIVATE, TRUE, reinterpret_cast<LPARAM>(before));
  SendMessageW(next, WM_ACTIVATE, byClick ? WA_CLICKACTIVE : WA_ACTIVE,
               reinterpret_cast<LPARAM>(before));
  if (state.active != next) return;
  const Window* focused = TopLevelOf(state.focus);
  // The default answer to WM_ACTIVATE sets the focus. This catches windows whose own procedure put
  // it nowhere inside them.
  if (!focused || focused->handle != next) MoveFocus(next);
}

// The owner comes first, so closing a dialog leads back to its window; then the frontmost window
// that can be active; then none.
void ActivateAnother(const Window& leaving) {
  if (TheState().active != leaving.handle) return;
  Window* owner = leaving.owner ? FindWindowOf(leaving.owner) : nullptr;
  if (owner && CanBeActive(*owner)) {
    Activate(owner, false);
    return;
  }
  for (Window* window : RootWindow().children) {
    if (window != &leaving && CanBeActive(*window)) {
      Activate(window, false);
      return;
    }
  }
  Activate(nullptr, false);
}

void LetGoOf(Window& window) {
  const Window* captor = FindWindowOf(GetCapture());
  if (captor && Contains(window, *captor)) ReleaseCapture();
  // Looked up only now, since releasing the capture sends a message that may move the focus.
  const Window* focused = FindWindowOf(TheState().focus);
  if (!focused || !Contains(window, *focused)) return;
  Window* parent = window.IsTopLevel() ? nullptr : window.parent;
  MoveFocus(parent && parent->alive && IsUsable(*parent) ? parent->handle : nullptr);
}

void SetDesktopActive(bool active) {
  ActivationState& state = TheState();
  if (std::exchange(state.desktopActive, active) == active) return;
  if (active) {
    TellAll(TRUE);
    Window* before = FindWindowOf(state.activeBefore);
    // The former window comes back only if it still exists and nothing else was activated in the
    // meantime.
    if (!state.active && before) Activate(before, false);
    return;
  }
  // Must be noted before the active window is cleared below, or there would be nothing to return
  // to.
  state.activeBefore = state.active;
  ForgetWhatIsHeld();
  ReleaseCapture();
  Window* window = FindWindowOf(state.active);
  if (window) Deactivate(window->handle, nullptr);
  state.active = nullptr;
  TellAll(FALSE);
  MoveFocus(nullptr);
}

void ResetActivation() { TheState() = {}; }

}  // namespace Platform

using namespace Platform;

HWND GetActiveWindow() { return TheState().active; }

HWND SetActiveWindow(HWND handle) {
  const HWND before = GetActiveWindow();
  Window* window = handle ? FindWindowOf(handle) : nullptr;
  // Null therefore means either a refusal or that no window was active before.
  if (handle && (!window || !window->IsTopLevel() || window->style & WS_DISABLED)) return nullptr;
  Activate(window, false);
  return before;
}

HWND GetForegroundWindow() { return TheState().desktopActive ? TheState().active : nullptr; }

BOOL SetForegroundWindow(HWND handle) {
  Window* window = TopLevelOf(handle);
  if (!window || window->style & WS_DISABLED) return FALSE;
  Activate(window, false);
  return TRUE;
}

HWND GetFocus() { return TheState().focus; }

HWND SetFocus(HWND handle) {
  const HWND before = GetFocus();
  if (!handle) {
    MoveFocus(nullptr);
    return before;
  }
  const Window* window = FindWindowOf(handle);
  if (!window || !window->parent || !IsUsable(*window)) return nullptr;
  if (before == handle) return before;
  Window* top = TopLevelOf(handle);
  // Activating the top-level window may put the focus somewhere inside it; MoveFocus below then
  // has the last word.
  if (GetActiveWindow() != top->handle) Activate(top, false);
  // Handlers may have activated another window or destroyed this one.
  if (GetActiveWindow() != top->handle || !IsWindow(handle)) return nullptr;
  MoveFocus(handle);
  return before;
}

HWND GetCapture() { return TheState().captor; }

HWND SetCapture(HWND handle) {
  if (handle && !IsWindow(handle)) return nullptr;
  // The captor changes before the old one hears of it, so GetCapture already gives the new one in
  // its handler.
  const HWND before = std::exchange(TheState().captor, handle);
  if (before && before != handle) {
    SendMessageW(before, WM_CAPTURECHANGED, 0, reinterpret_cast<LPARAM>(handle));
  }
  return before;
}

BOOL ReleaseCapture() {
  SetCapture(nullptr);
  return TRUE;
}

BOOL IsWindowEnabled(HWND handle) {
  const Window* window = FindWindowOf(handle);
  return window && !(window->style & WS_DISABLED);
}

BOOL EnableWindow(HWND handle, BOOL enable) {
  Window* window = FindWindowOf(handle);
  if (!window || !window->parent) return FALSE;
  const bool wasDisabled = window->style & WS_DISABLED;
  // One flag says disabled and the other enabled, so they differ exactly when nothing is to
  // change: disabling a disabled window compares true with false and returns.
  if (wasDisabled != static_cast<bool>(enable)) return wasDisabled;
  if (enable) {
    window->style &= ~WS_DISABLED;
  } else {
    // Sent while the window is still enabled, so that it can end a drag or capture. It may destroy
    // itself over this, hence the check below.
    SendMessageW(handle, WM_CANCELMODE, 0, 0);
    if (!window->alive) return FALSE;
    window->style |= WS_DISABLED;
    if (GetFocus() == handle) MoveFocus(nullptr);
  }
  SendMessageW(handle, WM_ENABLE, static_cast<WPARAM>(enable), 0);
  return wasDisabled;
}

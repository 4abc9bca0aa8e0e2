/*
 * Turns key messages into WM_COMMAND. TranslateAcceleratorW tries the entries in table order and
 * stops at the first match, judging modifiers by the current key state.
 */
#include "platform/Accelerators.h"

#include <vector>

#include "platform/Windows.h"

struct AcceleratorRecord {
  std::vector<ACCEL> entries;
};

namespace {

bool IsDown(int virtualKey) { return GetKeyState(virtualKey) < 0; }

bool Matches(const ACCEL& entry, const MSG& message) {
  if (entry.key != message.wParam) return false;
  const bool alt = IsDown(VK_MENU);
  const bool wantsAlt = entry.fVirt & FALT;
  // All three modifiers must be exactly as flagged: an entry for Ctrl+S doesn't match
  // Ctrl+Shift+S.
  if (entry.fVirt & FVIRTKEY) {
    return (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) && alt == wantsAlt &&
           IsDown(VK_SHIFT) == ((entry.fVirt & FSHIFT) != 0) &&
           IsDown(VK_CONTROL) == ((entry.fVirt & FCONTROL) != 0);
  }
  // The character already reflects Shift, so only Alt is left to tell apart, by the kind of
  // message.
  return message.message == (wantsAlt ? WM_SYSCHAR : WM_CHAR);
}

}  // namespace

HACCEL CreateAcceleratorTableW(const ACCEL* entries, int count) {
  if (!entries || count <= 0) return nullptr;
  return new AcceleratorRecord{{entries, entries + count}};  // the handle owns it
}

BOOL DestroyAcceleratorTable(HACCEL table) {
  delete table;
  return table != nullptr;
}

int TranslateAcceleratorW(HWND window, HACCEL table, MSG* message) {
  if (!table || !message || !IsWindow(window)) return 0;
  if (message->message < WM_KEYFIRST || message->message > WM_KEYLAST) return 0;
  for (const ACCEL& entry : table->entries) {
    if (!Matches(entry, *message)) continue;
    // The high word tells a shortcut from a menu's choice.
    if (IsWindowEnabled(window)) SendMessageW(window, WM_COMMAND, MAKELONG(entry.cmd, 1), 0);
    // The key counts as used up even when a disabled window gets no command.
    return 1;
  }
  return 0;
}

/*
 * Shows message boxes, with stand-by texts for null ones, and turns each beep into a count and a
 * notice to the user object.
 */
#include "platform/Dialogs.h"

#include "platform/User.h"
#include "platform/Windows.h"
#include "platform/controls/MessageBox.h"

namespace {

int beepCount = 0;

}  // namespace

int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT style) {
  // Null means no owner, while a handle without a window fails.
  if (owner && !IsWindow(owner)) return 0;
  return Platform::MessageBox(owner, text ? text : u"", caption ? caption : u"Error", style).Run();
}

BOOL MessageBeep(UINT) {
  ++beepCount;
  if (Platform::User* user = Platform::GetUser()) user->Notice(u"beep");
  return TRUE;
}

int Platform::BeepCount() { return beepCount; }

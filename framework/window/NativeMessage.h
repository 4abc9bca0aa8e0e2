// A message of the system to a window.
#pragma once

#include "platform/Types.h"

namespace Vantor {

class CString;

struct NativeMessage {
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
};

// The title of a native window, or the text of a control. Empty without one.
CString GetNativeText(HWND window);

}  // namespace Vantor

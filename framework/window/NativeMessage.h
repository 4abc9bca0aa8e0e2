// A message of the system to a window, and the native controls in windows.
#pragma once

#include <optional>

#include "framework/foundation/Identifiers.h"
#include "platform/Types.h"

namespace Vantor {

class CString;
class CView;
class CWindow;
struct CRect;

struct NativeMessage {
  UINT message;
  WPARAM wParam;
  LPARAM lParam;
};

// What windows ask of the controls above them. The controls put their own in while the library
// loads; until then there are none.
struct CControlHooks {
  // What a native control tells the window that it lies in: a command, a scroll, a notification, an
  // item to measure or draw. Nothing when no framework control answers it.
  std::optional<LRESULT> (*answerNotice)(const NativeMessage& message) =
      [](const NativeMessage&) -> std::optional<LRESULT> { return {}; };

  // Puts the grip into the corner of a window that has one.
  void (*makeSizeBox)(CWindow& window, const CRect& frame, std::uint32_t binding, CObjID id,
                      bool live) = [](CWindow&, const CRect&, std::uint32_t, CObjID, bool) {};
};

CControlHooks& GetControlHooks();

// The title of a native window, or the text of a control. Empty without one.
CString GetNativeText(HWND window);

}  // namespace Vantor

// What native controls tell the window that they lie in, each to the pane that shows the control.
#include "framework/panes/CSystemControl.h"
#include "framework/panes/CTipWindow.h"
#include "framework/window/NativeMessage.h"
#include "platform/Controls.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

// Answers whether somebody has taken the message. The parameter holds the control's handle only
// for commands and scrolling; for the other two it points to a structure.
bool Deliver(const NativeMessage& message) {
  const auto control = reinterpret_cast<HWND>(message.lParam);
  switch (message.message) {
    case WM_COMMAND:
      return CSystemControl::DispatchCommand(control, HIWORD(message.wParam));
    case WM_HSCROLL:
    case WM_VSCROLL: {
      CSystemControl* pane = CSystemControl::PaneOfWindow(control);
      // The position is a signed 16-bit number: 0xFFFF means -1, not 65535.
      const auto position = static_cast<std::int16_t>(HIWORD(message.wParam));
      return pane && pane->HandleScroll(LOWORD(message.wParam), position);
    }
    case WM_DRAWITEM: {
      const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(message.lParam);
      CSystemControl* pane = CSystemControl::PaneOfWindow(item.hwndItem);
      return pane && pane->HandleDrawItem(item);
    }
    case WM_NOTIFY: {
      auto& notice = *reinterpret_cast<NMHDR*>(message.lParam);
      if (notice.code != TTN_GETDISPINFOW) return false;
      // The cast holds for this code alone, whose structure begins with the NMHDR.
      CTipWindow::Get().AnswerTextRequest(reinterpret_cast<NMTTDISPINFOW&>(notice));
      return true;
    }
    default:
      return false;
  }
}

std::optional<LRESULT> AnswerNotice(const NativeMessage& message) {
  // An empty answer leaves the message to others, while 0 is an answer too.
  if (!Deliver(message)) return {};
  // Windows expects TRUE for an item that has been drawn.
  return message.message == WM_DRAWITEM ? TRUE : 0;
}

// Initialising this constant installs the handler; its value is of no use.
[[maybe_unused]] const bool hooked = (GetControlHooks().answerNotice = AnswerNotice, true);

}  // namespace
}  // namespace Vantor

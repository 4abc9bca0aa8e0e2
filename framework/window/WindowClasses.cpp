#include "framework/window/WindowClasses.h"

#include "framework/foundation/CException.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Module.h"
#include "framework/window/CProcess.h"
#include "framework/window/CWindow.h"

namespace Vantor {
namespace {

constexpr UINT kRedrawWhole = CS_VREDRAW | CS_HREDRAW;

// No exception crosses the system. Until a window is marked as ours, and after that, messages go
// their usual way.
template <WNDPROC kDefault>
LRESULT CALLBACK Procedure(HWND handle, UINT message, WPARAM wParam, LPARAM lParam) {
  CWindow* window = CWindow::FromHWND(handle);
  if (!window) return kDefault(handle, message, wParam, lParam);
  try {
    return window->WindowProc({message, wParam, lParam});
  } catch (...) {
    ReportCurrentException();
    return 0;
  }
}

}  // namespace

CWinClass::CWinClass(std::uint32_t kind, UINT style, WNDPROC procedure)
    : name_(FindWindowClassName(kind)) {
  WNDCLASSW info{};
  info.style = style;
  info.lpfnWndProc = procedure;
  info.cbWndExtra = sizeof(void*);
  info.hInstance = GetApplicationModule();
  info.lpszClassName = name_.c_str();
  CSystemError::ThrowIfFalse(RegisterClassW(&info));
}

CWinClass::~CWinClass() { UnregisterClassW(name_.c_str(), GetApplicationModule()); }

CWindowClass::CWindowClass() : CWinClass(1, kRedrawWhole | CS_OWNDC, Procedure<DefWindowProcW>) {}
CMDIDocClass::CMDIDocClass() : CWinClass(7, kRedrawWhole | CS_OWNDC, Procedure<DefMDIChildProcW>) {}
CLayeredWindowClass::CLayeredWindowClass()
    : CWinClass(5, kRedrawWhole, Procedure<DefWindowProcW>) {}

}  // namespace Vantor

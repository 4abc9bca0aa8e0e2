#include "framework/window/CWindowAccess.h"

#include "framework/window/CProcess.h"
#include "platform/Kernel.h"

namespace Vantor {
namespace {

CWindowAccess* FindMarked(HWND handle) {
  DWORD process = 0;
  GetWindowThreadProcessId(handle, &process);
  if (process != GetCurrentProcessId()) return nullptr;
  const auto mark = static_cast<std::uint32_t>(GetWindowLongPtrW(handle, GWLP_USERDATA));
  if (mark != FindWindowSignature(0)) return nullptr;
  return reinterpret_cast<CWindowAccess*>(GetWindowLongPtrW(handle, 0));
}

}  // namespace

CWindowAccess* CWindowAccess::FromHandle(HWND handle, bool orAround) {
  for (; handle; handle = GetParent(handle)) {
    if (CWindowAccess* window = FindMarked(handle)) return window;
    if (!orAround) return nullptr;
  }
  return nullptr;
}

CWindowAccess* CWindowAccess::AtScreenPoint(CPoint point) {
  return FromHandle(WindowFromPoint({point.x, point.y}), true);
}

void CWindowAccess::MarkHandle(HWND handle) {
  SetWindowLongPtrW(handle, 0, reinterpret_cast<LONG_PTR>(this));
  SetWindowLongPtrW(handle, GWLP_USERDATA, FindWindowSignature(0));
}

CWindowHooks& GetWindowHooks() {
  static constinit CWindowHooks hooks;
  return hooks;
}

}  // namespace Vantor

#include "framework/foundation/Events.h"

#include <cstdlib>

#include "framework/foundation/Clock.h"
#include "platform/Windows.h"

namespace Vantor {

CKeyModifiers::CKeyModifiers(bool messageTime) {
  SetControl(IsVirtualKeyDown(VK_CONTROL, messageTime));
  SetAlt(IsVirtualKeyDown(VK_MENU, messageTime));
  SetCommand(HasControl());
  SetShift(IsVirtualKeyDown(VK_SHIFT, messageTime));
  SetCapsLock(GetKeyState(VK_CAPITAL) & 0x8001);  // held or toggled on: only this call knows both
  SetSpaceBar(IsVirtualKeyDown(VK_SPACE, messageTime));
}

CEventInfo::CEventInfo(const MSG& message)
    : location{message.pt.x, message.pt.y}, modifiers(true), time(MessageTimeSeconds(message)) {}

bool IsVirtualKeyDown(int virtualKey, bool messageTime) {
  return (messageTime ? GetKeyState(virtualKey) : GetAsyncKeyState(virtualKey)) < 0;
}

bool IsPrimaryButtonDown(bool messageTime) {
  return IsVirtualKeyDown(GetSystemMetrics(SM_SWAPBUTTON) ? VK_RBUTTON : VK_LBUTTON, messageTime);
}

bool IsSecondaryButtonDown(bool messageTime) {
  return IsVirtualKeyDown(GetSystemMetrics(SM_SWAPBUTTON) ? VK_LBUTTON : VK_RBUTTON, messageTime);
}

bool IsMiddleButtonDown(bool messageTime) { return IsVirtualKeyDown(VK_MBUTTON, messageTime); }

CPoint GetMouseLocation() {
  POINT point{};
  GetCursorPos(&point);
  return {point.x, point.y};
}

CEventInfo GetPresentEvent() {
  return {GetMouseLocation(), CKeyModifiers(false), GetTickSeconds()};
}

bool CMouseButtonEvent::IsContinuedBy(const CMouseButtonEvent& next) const {
  constexpr std::int32_t kSlop = 3;  // pixels
  const CPoint way = next.location - location;
  return std::abs(way.x) < kSlop && std::abs(way.y) < kSlop && button == next.button &&
         GetSecondsBetween(time, next.time) <= GetDoubleClickSeconds();
}

}  // namespace Vantor

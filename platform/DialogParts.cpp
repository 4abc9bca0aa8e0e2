/*
 * Helps dialogs to block other windows, find their place and draw push buttons. A Modality
 * disables the owner, or all visible top-level windows, and remembers which to enable again; End
 * does that early, and the destructor calls it before giving back the focus.
 */
#include "platform/DialogParts.h"

#include <algorithm>

#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Platform {

Modality::Modality(HWND owner, bool wholeTask) : focus_(GetFocus()) {
  if (owner) {
    Disable(owner);
  } else if (wholeTask) {
    EnumWindows(
        [](HWND window, LPARAM self) -> BOOL {
          if (IsWindowVisible(window)) reinterpret_cast<Modality*>(self)->Disable(window);
          return TRUE;
        },
        reinterpret_cast<LPARAM>(this));
  }
}

Modality::~Modality() {
  End();
  if (IsWindow(focus_) && IsWindowEnabled(focus_)) SetFocus(focus_);
}

void Modality::End() {
  // Clearing the list afterwards makes a second call, such as the destructor's, do nothing.
  // Windows may have been destroyed in the meantime.
  for (const HWND window : disabled_) {
    if (IsWindow(window)) EnableWindow(window, TRUE);
  }
  disabled_.clear();
}

void Modality::Disable(HWND window) {
  // EnableWindow answers whether the window was disabled before. Such a window isn't recorded, so
  // an inner Modality doesn't enable what an outer one has blocked.
  if (!EnableWindow(window, FALSE)) disabled_.push_back(window);
}

POINT CentredOn(HWND owner, int width, int height) {
  MONITORINFO monitor{};
  monitor.cbSize = sizeof monitor;
  GetMonitorInfoW(MonitorFromWindow(owner, MONITOR_DEFAULTTOPRIMARY), &monitor);
  const RECT& area = monitor.rcWork;
  RECT around = area;
  if (owner && IsWindowVisible(owner) && !IsIconic(owner)) GetWindowRect(owner, &around);
  const int x = (around.left + around.right - width) / 2;
  const int y = (around.top + around.bottom - height) / 2;
  // The near edge is applied last and wins: 1400 wide in an area from 0 to 1280 gives at most
  // -120, then 0, so the left edge stays in sight.
  return {std::max(std::min(x, area.right - width), area.left),
          std::max(std::min(y, area.bottom - height), area.top)};
}

void DrawPushButton(HDC context, RECT rect, LPCWSTR label, bool focused, bool pushed) {
  if (focused) {
    FrameRect(context, &rect, GetSysColorBrush(COLOR_WINDOWFRAME));
    rect = {rect.left + 1, rect.top + 1, rect.right - 1, rect.bottom - 1};
  }
  DrawFrameControl(context, &rect, DFC_BUTTON, DFCS_BUTTONPUSH | (pushed ? DFCS_PUSHED : 0));
  if (focused) {
    const RECT inner{rect.left + 3, rect.top + 3, rect.right - 3, rect.bottom - 3};
    DrawFocusRect(context, &inner);
  }
  // Moves the label one pixel right and down, along with the pressed face.
  if (pushed) rect = {rect.left + 1, rect.top + 1, rect.right + 1, rect.bottom + 1};
  SetTextColor(context, GetSysColor(COLOR_BTNTEXT));
  DrawTextW(context, label, -1, &rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

}  // namespace Platform

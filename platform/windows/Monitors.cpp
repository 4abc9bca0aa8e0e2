/*
 * Holds the list of monitors and answers questions about screen sizes, work areas and which
 * monitor a point or window belongs to. The first monitor in the list is the main one, and a
 * monitor's handle is its position counted from 1. SetMonitors replaces the list, refits the
 * top-level windows and then tells each of them. The public functions at the end read the same
 * shared settings, mostly by comparing how much of a rectangle each monitor shows.
 */
#include "platform/windows/Monitors.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "platform/system/Failure.h"
#include "platform/windows/Painting.h"

namespace Platform {
namespace {

const Monitor kDefaultMonitor{{0, 0, 1280, 800}, {0, 0, 1280, 800}};

struct Settings {
  // Never empty: SetMonitors refuses an empty list and a reset restores this default. Code that
  // takes the front or the best monitor relies on it.
  std::vector<Monitor> monitors{kDefaultMonitor};
  bool swappedButtons = false;
  bool fillsDesktop = false;
};

Settings& TheSettings() {
  static Settings& settings = *new Settings;
  return settings;
}

// Handles count from 1.
HMONITOR HandleOf(const Monitor& monitor) {
  // Works by address, so the argument must be an element of the list itself, not a copy.
  const auto index = &monitor - TheSettings().monitors.data();
  return reinterpret_cast<HMONITOR>(index + 1);
}

const Monitor* MonitorBehind(HMONITOR handle) {
  const auto number = reinterpret_cast<std::uintptr_t>(handle);
  const auto& monitors = TheSettings().monitors;
  // A handle is only a position: after the list changes, an old one names whatever stands there
  // now, or nothing.
  return number >= 1 && number <= monitors.size() ? &monitors[number - 1] : nullptr;
}

RECT Common(const RECT& a, const RECT& b) { return Region(a).Intersect(Region(b)).Bounds(); }

LONGLONG Area(const RECT& rect) {
  // Widened before multiplying, so large rectangles do not overflow.
  return LONGLONG{rect.right - rect.left} * (rect.bottom - rect.top);
}

// Right and bottom lie just outside a rectangle, hence the 1: for a width of 1280 the last column
// is 1279. The rectangle must hold at least one pixel, or the clamp has no valid range.
POINT Nearest(const RECT& rect, POINT point) {
  return {std::clamp(point.x, rect.left, rect.right - 1),
          std::clamp(point.y, rect.top, rect.bottom - 1)};
}

// Zero inside the rectangle. For the point (1300, 10) and a 1280 by 800 monitor the nearest pixel
// is (1279, 10), which gives 21 * 21 = 441.
LONGLONG SquaredDistance(const RECT& rect, POINT point) {
  const POINT nearest = Nearest(rect, point);
  const LONGLONG dx = point.x - nearest.x;
  const LONGLONG dy = point.y - nearest.y;
  return dx * dx + dy * dy;
}

const Monitor& NearestMonitor(POINT point) {
  return *std::ranges::min_element(TheSettings().monitors, {}, [point](const Monitor& monitor) {
    return SquaredDistance(monitor.bounds, point);
  });
}

// Null when no monitor shows any part of the rectangle. On a tie the earlier monitor wins.
const Monitor* MonitorShowing(const RECT& rect) {
  const auto& monitors = TheSettings().monitors;
  const auto best = std::ranges::max_element(
      monitors, {}, [&rect](const Monitor& monitor) { return Area(Common(monitor.bounds, rect)); });
  return Area(Common(best->bounds, rect)) > 0 ? &*best : nullptr;
}

// The answer when no monitor shows the place; a value that is neither null nor nearest leads to
// the main monitor.
HMONITOR Otherwise(DWORD otherwise, POINT point) {
  if (otherwise == MONITOR_DEFAULTTONULL) return nullptr;
  return HandleOf(otherwise == MONITOR_DEFAULTTONEAREST ? NearestMonitor(point)
                                                        : TheSettings().monitors.front());
}

struct Metric {
  int index;
  int value;
};

constexpr Metric kMetrics[] = {
    {SM_CXVSCROLL, 16},  {SM_CYHSCROLL, 16},  {SM_CYCAPTION, 24},  {SM_CXBORDER, 1},
    {SM_CYBORDER, 1},    {SM_CXICON, 32},     {SM_CYICON, 32},     {SM_CXCURSOR, 32},
    {SM_CYCURSOR, 32},   {SM_CXMIN, 112},     {SM_CYMIN, 32},      {SM_CXSIZEFRAME, 4},
    {SM_CYSIZEFRAME, 4}, {SM_CXDOUBLECLK, 4}, {SM_CYDOUBLECLK, 4}, {SM_CXEDGE, 2},
    {SM_CYEDGE, 2},      {SM_CXSMICON, 16},   {SM_CYSMICON, 16},   {SM_MOUSEWHEELPRESENT, 1},
};

// The work area may have changed beneath windows that fill it, or shrunk away from others.
void FitToMonitors(Window& window) {
  if (window.style & WS_MINIMIZE) return;
  const RECT area = MonitorOf(window.frame).workArea;
  if (window.style & WS_MAXIMIZE || FillsDesktop(window)) {
    SetWindowPos(window.handle, nullptr, area.left, area.top, area.right - area.left,
                 area.bottom - area.top, SWP_NOZORDER | SWP_NOACTIVATE);
  } else if (window.style & WS_VISIBLE) {
    // Pulls the window back just far enough: with a width of 400 and a work area ending at 1280, a
    // left edge of 1000 becomes 880. A window wider than the area would get a left edge before its
    // start, so the maximum below keeps the top left corner in view.
    const LONG left = std::min(window.frame.left, area.right - window.Width());
    const LONG top = std::min(window.frame.top, area.bottom - window.Height());
    SetWindowPos(window.handle, nullptr, std::max(left, area.left), std::max(top, area.top), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE);
  }
}

}  // namespace

void SetMonitors(std::span<const Monitor> monitors) {
  if (monitors.empty()) return;
  TheSettings().monitors.assign(monitors.begin(), monitors.end());
  DamageDesktop(DesktopBounds());
  const RECT main = monitors.front().bounds;
  // Goes through a list of handles and looks each one up again, because a window may be destroyed
  // while another handles its messages.
  for (HWND handle : HandlesOf(RootWindow().children)) {
    if (Window* window = FindWindowOf(handle)) FitToMonitors(*window);
    // 32 is the colour depth in bits. Right and bottom equal the main monitor's size as long as
    // its corner is (0, 0).
    SendMessageW(handle, WM_DISPLAYCHANGE, 32, MAKELPARAM(main.right, main.bottom));
  }
}

std::span<const Monitor> GetMonitors() { return TheSettings().monitors; }

void SetMonitorSize(int width, int height) {
  // At least one pixel each way, which Nearest needs.
  const RECT bounds{0, 0, std::max(width, 1), std::max(height, 1)};
  const Monitor monitor{bounds, bounds};
  SetMonitors({&monitor, 1});
}

// The box around all monitors; with monitors of different heights it also covers places that none
// of them shows.
RECT DesktopBounds() {
  Region all;
  for (const Monitor& monitor : TheSettings().monitors) all.Unite(Region(monitor.bounds));
  return all.Bounds();
}

POINT DesktopOrigin() {
  const RECT bounds = DesktopBounds();
  return {bounds.left, bounds.top};
}

const Monitor& MonitorOf(const RECT& rect) {
  const Monitor* showing = MonitorShowing(rect);
  // A window that is entirely off screen belongs to the monitor nearest its top left corner.
  return showing ? *showing : NearestMonitor({rect.left, rect.top});
}

POINT NearestOnMonitors(POINT point) { return Nearest(NearestMonitor(point).bounds, point); }

void FillDesktop(bool fill) { TheSettings().fillsDesktop = fill; }

// Leaves visibility out, so it can be asked about a window before it is shown.
bool FillsDesktopWhenShown(const Window& window) {
  constexpr DWORD kSizable = WS_CAPTION | WS_THICKFRAME;
  return TheSettings().fillsDesktop && window.IsTopLevel() && !(window.style & WS_MINIMIZE) &&
         (window.style & kSizable) == kSizable && !(window.exStyle & WS_EX_TOOLWINDOW);
}

bool FillsDesktop(const Window& window) {
  return window.style & WS_VISIBLE && FillsDesktopWhenShown(window);
}

bool AreButtonsSwapped() { return TheSettings().swappedButtons; }
void SetSwappedButtons(bool swapped) { TheSettings().swappedButtons = swapped; }

void ResetMonitors() { TheSettings() = {}; }

}  // namespace Platform

using namespace Platform;

int GetSystemMetrics(int index) {
  const RECT main = GetMonitors().front().bounds;
  const RECT all = DesktopBounds();
  switch (index) {
    case SM_CXSCREEN:
      return main.right - main.left;
    case SM_CYSCREEN:
      return main.bottom - main.top;
    case SM_SWAPBUTTON:
      return AreButtonsSwapped();
    case SM_XVIRTUALSCREEN:
      return all.left;
    case SM_YVIRTUALSCREEN:
      return all.top;
    case SM_CXVIRTUALSCREEN:
      return all.right - all.left;
    case SM_CYVIRTUALSCREEN:
      return all.bottom - all.top;
    case SM_CMONITORS:
      return static_cast<int>(GetMonitors().size());
    default:
      break;
  }
  const auto metric = std::ranges::find(kMetrics, index, &Metric::index);
  // An index that is neither computed above nor in the table gives 0.
  return metric == std::end(kMetrics) ? 0 : metric->value;
}

BOOL SystemParametersInfoW(UINT action, UINT, void* value, UINT) {
  if (!value) return Fail(ERROR_INVALID_PARAMETER);
  switch (action) {
    case SPI_GETWORKAREA:
      *static_cast<RECT*>(value) = GetMonitors().front().workArea;
      return TRUE;
    case SPI_GETWHEELSCROLLLINES:
      *static_cast<UINT*>(value) = 3;
      return TRUE;
    default:
      return Fail(ERROR_INVALID_PARAMETER);
  }
}

BOOL EnumDisplayMonitors(HDC context, const RECT* clip, MONITORENUMPROC callback,
                         LPARAM parameter) {
  // A copy, because the callback may change the monitors while the loop runs.
  const std::vector<Monitor> monitors(GetMonitors().begin(), GetMonitors().end());
  for (std::size_t i = 0; i < monitors.size(); ++i) {
    RECT rect = clip ? Common(monitors[i].bounds, *clip) : monitors[i].bounds;
    // Monitors outside `clip` are skipped; the others report just the part within it.
    if (Area(rect) == 0) continue;
    if (!callback(reinterpret_cast<HMONITOR>(i + 1), context, &rect, parameter)) return FALSE;
  }
  return TRUE;
}

BOOL GetMonitorInfoW(HMONITOR handle, MONITORINFO* info) {
  const Monitor* monitor = MonitorBehind(handle);
  if (!monitor) return Fail(ERROR_INVALID_HANDLE);
  // The size tells which of the two structures the caller passed, and so whether there is room for
  // a name.
  if (!info || (info->cbSize != sizeof(MONITORINFO) && info->cbSize != sizeof(MONITORINFOEXW))) {
    return Fail(ERROR_INVALID_PARAMETER);
  }
  info->rcMonitor = monitor->bounds;
  info->rcWork = monitor->workArea;
  info->dwFlags = monitor == &GetMonitors().front() ? MONITORINFOF_PRIMARY : 0;
  if (info->cbSize == sizeof(MONITORINFOEXW)) {
    std::u16string name = u"\\\\.\\DISPLAY";
    // The name ends in the handle's number, so handle 2 becomes \\.\DISPLAY2. The buffer is zeroed
    // before the copy, which leaves the name terminated.
    for (char digit : std::to_string(reinterpret_cast<std::uintptr_t>(handle))) name += digit;
    WCHAR* device = static_cast<MONITORINFOEXW*>(info)->szDevice;
    std::memset(device, 0, sizeof(MONITORINFOEXW::szDevice));
    std::ranges::copy(name, device);
  }
  return TRUE;
}

HMONITOR MonitorFromRect(const RECT* rect, DWORD otherwise) {
  if (!rect) return nullptr;
  const Monitor* showing = MonitorShowing(*rect);
  return showing ? HandleOf(*showing) : Otherwise(otherwise, {rect->left, rect->top});
}

HMONITOR MonitorFromPoint(POINT point, DWORD otherwise) {
  // One pixel wide and high, so exactly a monitor containing the point has an overlap above zero.
  const RECT pixel{point.x, point.y, point.x + 1, point.y + 1};
  return MonitorFromRect(&pixel, otherwise);
}

HMONITOR MonitorFromWindow(HWND window, DWORD otherwise) {
  RECT rect{};
  GetWindowRect(window, &rect);
  return MonitorFromRect(&rect, otherwise);
}

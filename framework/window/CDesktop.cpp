/*
 * Keeps the list of monitors, picks the one that suits a rectangle, and counts modal and
 * full-screen windows. Begin and End calls have to pair up, for only the first of the one and the
 * last of the other take effect. Full screen also depends on the application being active;
 * SetFullScreen holds the resulting state and reads the monitors again when it changes.
 */
#include "framework/window/CDesktop.h"

#include <algorithm>

#include "framework/window/CProcess.h"
#include "framework/window/CWindow.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

BOOL CALLBACK AddMonitor(HMONITOR handle, HDC, RECT*, LPARAM list) {
  auto& monitors = *reinterpret_cast<std::vector<CMonitor>*>(list);
  MONITORINFO info{};
  info.cbSize = sizeof info;
  // TRUE passes over this monitor and goes on with the next; FALSE would end the enumeration.
  if (!GetMonitorInfoW(handle, &info)) return TRUE;
  const CMonitor monitor(handle);
  // Puts the main monitor first, whatever its place in the enumeration, and keeps the order of the
  // others.
  monitors.insert(monitor.IsPrimary() ? monitors.begin() : monitors.end(), monitor);
  return TRUE;
}

// Counts in double from the first factor on, since 50000 by 50000 would overflow a signed 32-bit
// product.
double GetPixelCount(const CRect& rect) { return double{1} * rect.GetWidth() * rect.GetHeight(); }

}  // namespace

CDesktop::CDesktop() {
  const CProcess* process = CProcess::GetProcess();
  // Without a process object the application counts as active.
  appActive_ = !process || process->IsAppActive();
  Refresh();
}

// Monitors

void CDesktop::Refresh() {
  std::vector<CMonitor> monitors;
  EnumDisplayMonitors(nullptr, nullptr, AddMonitor, reinterpret_cast<LPARAM>(&monitors));
  // The list must not be empty, because GetMainMonitor falls back on its first entry.
  if (monitors.empty()) monitors.emplace_back();  // the whole screen
  monitors_ = std::move(monitors);
}

CMonitor CDesktop::GetMainMonitor() const {
  const auto main = std::ranges::find_if(monitors_, &CMonitor::IsPrimary);
  return main == monitors_.end() ? monitors_.front() : *main;
}

CRect CDesktop::UniteBounds(Area area) const {
  CRect bounds;
  for (const CMonitor& monitor : monitors_) bounds = bounds.Union((monitor.*area)());
  return bounds;
}

CRegion CDesktop::UniteRegions(Area area) const {
  CRegion region;
  for (const CMonitor& monitor : monitors_) region.Union((monitor.*area)(), region);
  return region;
}

CRect CDesktop::GetBounds() const { return UniteBounds(&CMonitor::GetBounds); }
CRect CDesktop::GetWorkBounds() const { return UniteBounds(&CMonitor::GetWorkArea); }
CRect CDesktop::GetUsableBounds() const { return UniteBounds(&CMonitor::GetUsableArea); }
CRegion CDesktop::GetRegion() const { return UniteRegions(&CMonitor::GetBounds); }
CRegion CDesktop::GetWorkRegion() const { return UniteRegions(&CMonitor::GetWorkArea); }
CRegion CDesktop::GetUsableRegion() const { return UniteRegions(&CMonitor::GetUsableArea); }

std::uint32_t CDesktop::CountMonitorsIn(const CRect& rect) const {
  return static_cast<std::uint32_t>(std::ranges::count_if(
      monitors_,
      [&rect](const CMonitor& monitor) { return !monitor.GetBounds().Intersect(rect).IsEmpty(); }));
}

// Of equals the first one wins, unless a later one is the main monitor.
template <typename Measure>
CMonitor CDesktop::FindMonitor(const CRect& rect, Measure measure) const {
  const CMonitor* best = nullptr;
  double bestSize = 0;
  for (const CMonitor& monitor : monitors_) {
    const CRect overlap = monitor.GetBounds().Intersect(rect);
    if (overlap.IsEmpty()) continue;
    const double size = measure(monitor, overlap);
    // The first monitor that overlaps is always taken. After it, sizes of 100, 100 and 80 leave
    // the first in place, unless the second is the main monitor.
    if (best && (size < bestSize || (size == bestSize && !monitor.IsPrimary()))) continue;
    best = &monitor;
    bestSize = size;
  }
  return best ? *best : GetMainMonitor();
}

// Goes by the shared area: a window with 300 of its columns on one monitor and 500 on the next, at
// equal height, belongs to the second.
CMonitor CDesktop::GetBestMonitor(const CRect& rect) const {
  return FindMonitor(rect,
                     [](const CMonitor&, const CRect& overlap) { return GetPixelCount(overlap); });
}

CMonitor CDesktop::GetBiggestMonitor(const CRect& rect) const {
  return FindMonitor(rect, [](const CMonitor& monitor, const CRect&) {
    return GetPixelCount(monitor.GetBounds());
  });
}

CMonitor CDesktop::GetDeepestMonitor(const CRect& rect) const {
  return FindMonitor(
      rect, [](const CMonitor& monitor, const CRect&) { return monitor.GetBitsPerPixel(); });
}

// Modal windows

void CDesktop::BeginModal() {
  // Only the step from 0 to 1 counts, so a dialog opened from another one tells nobody.
  if (++modalCount_ != 1) return;
  ModalStarted();
  NotifyModalChange();
}

void CDesktop::EndModal() {
  // An End without a Begin is ignored, as the unsigned count would wrap around. At the last End
  // the count is already 0, so ModalEnded finds IsModal false.
  if (modalCount_ == 0 || --modalCount_ != 0) return;
  ModalEnded();
  NotifyModalChange();
}

void CDesktop::NotifyModalChange() {
  if (CProcess* process = CProcess::GetProcess()) process->ModalChanged();
}

// Full-screen windows

void CDesktop::BeginFullScreen() {
  if (++fullScreenCount_ == 1) FullScreenStarted();
}

void CDesktop::EndFullScreen() {
  if (fullScreenCount_ > 0 && --fullScreenCount_ == 0) FullScreenEnded();
}

void CDesktop::FullScreenStarted() {
  // While the application is inactive only the count goes up; SetAppActive then turns full screen
  // on when the application comes back.
  if (appActive_) SetFullScreen(true);
}

void CDesktop::FullScreenEnded() { SetFullScreen(false); }

void CDesktop::SetAppActive(bool active) {
  if (active == appActive_) return;
  appActive_ = active;
  // The count outlasts a switch to another application, so the return restores full screen without
  // a new BeginFullScreen.
  SetFullScreen(active && fullScreenCount_ > 0);
}

void CDesktop::SetFullScreen(bool on) {
  if (on == fullScreen_) return;
  // Set before the activation, which can send messages at once: code that they reach sees the new
  // state.
  fullScreen_ = on;
  if (!on) ActivateFrontWindow();
  Refresh();
}

// The active window itself or the nearest of its owners that the user works in.
void CDesktop::ActivateFrontWindow() {
  const HWND active = GetActiveWindow();
  const CWindow* window = CWindow::FromHWND(active);
  // Ends at a main window or at null, when the chain of owners leaves the framework's windows.
  while (window && !window->IsMainWindow()) {
    window = CWindow::FromHWND(window->GetParentHandle());
  }
  // Without a suitable owner the active window is activated itself; without an active window
  // nothing happens.
  if (active) SetActiveWindow(window ? window->GetHandle() : active);
}

}  // namespace Vantor

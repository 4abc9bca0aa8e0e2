#include "framework/foundation/CMonitor.h"

#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Vantor {

CMonitor::CMonitor() { MeasureScreen(); }

CMonitor::CMonitor(HMONITOR handle) : handle_(handle) {
  if (!handle_ || !MeasureMonitor()) MeasureScreen();
}

bool CMonitor::MeasureMonitor() {
  MONITORINFOEXW info{};
  info.cbSize = sizeof info;
  if (!GetMonitorInfoW(handle_, &info)) return false;
  bounds_ = ToCRect(info.rcMonitor);
  workArea_ = usableArea_ = ToCRect(info.rcWork);
  primary_ = info.dwFlags & MONITORINFOF_PRIMARY;

  const HDC context = CreateICW(info.szDevice, nullptr, nullptr, nullptr);
  MeasureDevice(context);
  if (context) DeleteDC(context);
  return true;
}

void CMonitor::MeasureScreen() {
  primary_ = true;
  bounds_ = {0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
  RECT work{};
  const bool known = SystemParametersInfoW(SPI_GETWORKAREA, 0, &work, 0);
  workArea_ = usableArea_ = known ? ToCRect(work) : bounds_;

  const HWND desktop = GetDesktopWindow();
  const HDC context = GetDC(desktop);
  MeasureDevice(context);
  if (context) ReleaseDC(desktop, context);
}

void CMonitor::MeasureDevice(HDC context) {
  if (!context) return;
  bitsPerPixel_ = GetDeviceCaps(context, BITSPIXEL);
  dpiX_ = GetDeviceCaps(context, LOGPIXELSX);
  dpiY_ = GetDeviceCaps(context, LOGPIXELSY);
}

}  // namespace Vantor

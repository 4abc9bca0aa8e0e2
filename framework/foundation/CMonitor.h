// One display monitor, measured when the record is made.
#pragma once

#include <cstdint>

#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

namespace Vantor {

class CMonitor {
 public:
  CMonitor();  // the whole screen
  explicit CMonitor(HMONITOR handle);

  HMONITOR GetHandle() const { return handle_; }  // null for the whole screen
  const CRect& GetBounds() const { return bounds_; }
  const CRect& GetWorkArea() const { return workArea_; }
  const CRect& GetUsableArea() const { return usableArea_; }
  std::int32_t GetBitsPerPixel() const { return bitsPerPixel_; }
  double GetDpiX() const { return dpiX_; }
  double GetDpiY() const { return dpiY_; }
  bool IsPrimary() const { return primary_; }
  bool HasColor() const { return bitsPerPixel_ >= 2; }

 private:
  bool MeasureMonitor();
  void MeasureScreen();
  void MeasureDevice(HDC context);  // leaves the defaults without one

  HMONITOR handle_ = nullptr;
  CRect bounds_;
  CRect workArea_;
  CRect usableArea_;
  std::int32_t bitsPerPixel_ = 1;
  double dpiX_ = 72.0;
  double dpiY_ = 72.0;
  bool primary_ = false;
};

}  // namespace Vantor

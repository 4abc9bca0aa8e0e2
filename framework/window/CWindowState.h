// Where a window opens: a rule for its size and place, or the place where it was last closed.
//
//   CWindowState(kMonitor_Main, {-100, -100}, {-50, -50})  // all of the screen, in the middle
//
// Rectangles are of the client area, on the screen (those of MDI documents in their frame).
#pragma once

#include <cstdint>

#include "framework/foundation/Geometry.h"
#include "framework/window/WindowOptions.h"

namespace Vantor {

class CContainer;

struct CWindowState {
  CWindowState() = default;
  CWindowState(EWindowStateKind state, const CRect& rect) : state(state), last(rect), user(rect) {}
  CWindowState(EMonitorChoice monitor, CPoint size, CPoint position)
      : monitor(monitor), size(size), position(position) {}

  bool operator==(const CWindowState&) const = default;

  // What Read can't make sense of becomes the defaults. A container that ends within the record
  // raises its own error.
  void Write(CContainer& container) const;
  void Read(CContainer& container);

  // For a rule that leaves the width or the height open, as 0.
  void FillDefaultSize(std::int32_t width, std::int32_t height) {
    if (size.x == 0) size.x = width;
    if (size.y == 0) size.y = height;
  }

  // The rule: where the client area comes to lie in an area of the screen, with a frame around it
  // whose sides lie that far out (left and top are negative).
  CRect ComputeClientRect(CRect area, const CRect& insets) const;

  std::uint32_t state = kWinState_Default;  // of EWindowStateKind; by default the rule holds
  std::uint32_t monitor = kMonitor_Main;
  CRect last;  // in the normal state, or of a window that filled the screen
  CRect user;  // what such a window goes back to
  // Of the client area, in pixels; or less than 0: of the frame, as percent of the area.
  CPoint size = {-100, -100};
  // Of the frame in the area, in pixels; or less than 0: as percent of what is left of the area.
  CPoint position;
  // Left free on each side of the area.
  std::int16_t slopX = 2;
  std::int16_t slopY = 2;
};

}  // namespace Vantor

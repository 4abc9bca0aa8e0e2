/*
 * Turns a drag of the size box into a new client size at each move of the mouse. Start notes the
 * monitor and the size to measure from, Moved applies the sizes, and End takes the window out of
 * its resizing state. Moved and End ask the watch before they touch the window, which may be gone
 * by then.
 */
#include "framework/panes/CLiveResizer.h"

#include <algorithm>
#include <cstdlib>

#include "framework/foundation/Rects.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CWindow.h"

namespace Vantor {

CPoint LimitToAxis(CPoint drag, CKeyModifiers modifiers) {
  if (!modifiers.HasShift()) return drag;
  // Alt outranks the command modifier. With Shift alone a tie counts as vertical: (30, -30)
  // becomes (0, -30).
  const bool horizontal =
      modifiers.HasAlt() || (!modifiers.HasCommand() && std::abs(drag.x) > std::abs(drag.y));
  return horizontal ? CPoint{drag.x, 0} : CPoint{0, drag.y};
}

CLiveResizer::CLiveResizer(CWindow& window)
    : CTracker(0, &window), window_(window), watch_(&window) {}

bool CLiveResizer::Start() {
  const CMonitor monitor = CServiceT<CDesktop>::Get(true)->GetBestMonitor(window_.GetFrameRect());
  monitor_ = monitor.GetBounds();
  workArea_ = monitor.GetWorkArea();
  startSize_ = size_ = window_.GetClientSize();
  window_.SetResizing(true);
  return watch_.IsAlive();
}

bool CLiveResizer::Moved(bool, bool) {
  if (!watch_.IsAlive()) return false;
  CPoint mouse = GetEvent().location;
  if (monitor_.Contains(mouse)) mouse = PinTo(workArea_, mouse);
  // Measured from the size at the start, so limits met on the way leave no error behind.
  const CPoint wanted = startSize_ + LimitToAxis(mouse - GetStart().location, GetEvent().modifiers);
  const CPoint least = window_.GetMinSize();
  const CPoint most = window_.GetMaximumClientSize();
  // The minimum is applied last and wins if the two limits cross.
  const CPoint size = {std::max(std::min(wanted.x, most.x), least.x),
                       std::max(std::min(wanted.y, most.y), least.y)};
  if (size == size_) return true;
  size_ = size;
  window_.SetClientSize(size.x, size.y);
  if (!watch_.IsAlive()) return false;
  window_.RedrawContent();
  CWindow::UpdateAllWindows();
  return watch_.IsAlive();
}

void CLiveResizer::End(bool) {
  if (watch_.IsAlive()) window_.SetResizing(false);
}

}  // namespace Vantor

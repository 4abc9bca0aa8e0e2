// The monitors' state behind Desktop.h, for the rest of the platform.
#pragma once

#include "platform/Desktop.h"
#include "platform/windows/WindowTree.h"

namespace Platform {

RECT DesktopBounds();                              // around all monitors, in screen coordinates
const Monitor& MonitorOf(const RECT& screenRect);  // the one that shows most of it
POINT NearestOnMonitors(POINT point);
bool AreButtonsSwapped();
bool FillsDesktop(const Window& window);  // see FillDesktop
bool FillsDesktopWhenShown(const Window& window);
void ResetMonitors();

}  // namespace Platform

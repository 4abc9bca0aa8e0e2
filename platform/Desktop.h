// The desktop as its user's side sees it: what there is to show, and the few things that a user can
// ask of it without mouse or keys. Programs use Windows.h.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/Raster.h"
#include "platform/Types.h"

namespace Platform {

struct Monitor {
  RECT bounds;
  RECT workArea;
};

// The first monitor is the main one, and its corner is (0, 0). The desktop spans them all; all of
// it is repainted, windows that lie outside come back into sight, and every top-level window gets
// WM_DISPLAYCHANGE. One of 1280 x 800 at first.
void SetMonitors(std::span<const Monitor> monitors);
std::span<const Monitor> GetMonitors();
void SetMonitorSize(int width, int height);  // a single monitor, all of it work area

// The windows over one another on the background, up to date, without the cursor. Its pixel (0, 0)
// is `DesktopOrigin()`, which differs from (0, 0) only with monitors left of or above the main one.
const Raster& ComposeDesktop();
POINT DesktopOrigin();

// For a user who sees the desktop in a window: that one's frame stands for those of all windows
// that can be sized, and they fill it.
void FillDesktop(bool fill);

struct TopLevelWindow {
  HWND window;
  std::u16string title;
  RECT frame;   // desktop pixels
  RECT client;  // desktop pixels
};

std::vector<TopLevelWindow> VisibleWindows();  // front to back

// A window's client area with its children, as it would look with nothing in front.
Raster ClientPicture(HWND window);

// Presses the close box, whatever the window makes of it: the window gets WM_CLOSE through its
// queue. False when the window is disabled or gone.
bool RequestClose(HWND window);

// The cursor that the program has set; null for none.
HCURSOR PresentCursor();

// Whether the buttons are swapped for a left-handed user.
void SetSwappedButtons(bool swapped);

// Back to how a program finds it: no windows, classes, timers, messages or keys held. Windows that
// stand are destroyed. Tests begin with it.
void ResetDesktop();

}  // namespace Platform

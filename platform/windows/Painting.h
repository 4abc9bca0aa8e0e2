// Where windows draw, what of them needs drawing, and the way of their pixels to the desktop.
#pragma once

#include "platform/windows/WindowTree.h"

namespace Platform {

// To be called after every change of place, size, order or visibility.
void AimContexts(Window& topLevel);

// Gives a shown top-level window pixels of the size of its frame, and takes them from a hidden one.
void FitSurface(Window& topLevel);

Region ClientRegion(const Window& window);
void Invalidate(Window& window, const Region& clientArea, bool erase);
// With the children that lie there and their frames.
void InvalidateWithChildren(Window& window, const Region& clientArea);
void RepaintAll(Window& window);  // frames at once, client areas by WM_PAINT; children too
void DrawFrameNow(Window& window);
void ForgetUpdates(Window& window);  // children's too

// The next that is owed a WM_PAINT; null when none is.
HWND FindWindowToPaint(HWND within);

// Something may have changed in this part of the screen, or in a window's pixels.
void DamageDesktop(const Region& screenArea);
void DamageDesktop(const RECT& screenArea);
// Brings the desktop up to date and shows the user what has changed.
void ShowDesktop();

}  // namespace Platform

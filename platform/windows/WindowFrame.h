// The frame around a window's client area: its measures, look and handles.
#pragma once

#include "platform/windows/WindowTree.h"

namespace Platform {

RECT ClientInFrame(const Window& window, const RECT& frame);  // same coordinates as `frame`
int PartAt(const Window& window, POINT screenPoint);          // HT...
void DrawFrame(Window& window);

// Each follows the mouse until its button is released.
bool TrackCaptionBox(HWND window, int part);  // whether it was released on the box
void MoveByMouse(HWND window);
void SizeByMouse(HWND window, WPARAM edge);  // WMSZ_...

}  // namespace Platform

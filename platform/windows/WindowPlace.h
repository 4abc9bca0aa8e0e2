// Window rectangles, and what follows from changing them.
#pragma once

#include "platform/windows/WindowTree.h"

namespace Platform {

// Of WINDOWPOS, beside the public flags: told by SetWindowPos to the default procedure.
inline constexpr UINT kClientSizeSame = 0x0800;
inline constexpr UINT kClientPlaceSame = 0x1000;
inline constexpr UINT kStateChanged = 0x8000;

MINMAXINFO LimitsOf(Window& window);  // asks the window
bool HasSizeLimits(const Window& window);
SIZE WithinLimits(const MINMAXINFO& limits, SIZE size);
RECT MaximizedPlace(Window& window);  // in its parent's coordinates

// Asks the window for its client area when its frame is `frame`. In the frame's coordinates.
RECT AskClientArea(Window& window, const RECT& frame, BOOL withDetails);

WPARAM SizeKind(const Window& window);  // SIZE_RESTORED...
LPARAM PackedClientPlace(const Window& window);
LPARAM PackedClientSize(const Window& window);

}  // namespace Platform

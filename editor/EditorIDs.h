// The names of the editor's views, menus and commands.
#pragma once

#include "framework/foundation/Identifiers.h"

namespace Project {

inline constinit const Vantor::CNamedMenuID kZoomMenu{"Project/Menu/Zoom"};

// The zoom menu's commands are numbered on from this one: see PZoomMenu.h.
inline constinit const Vantor::CNamedCommandID kZoomCommands{"Project/ZoomMenu/Base", 20};

inline constinit const Vantor::CNamedObjID kDialog{"Project/Dialog"};
inline constinit const Vantor::CNamedObjID kCanvasView{"Project/Dialog/CanvasView"};
inline constinit const Vantor::CNamedObjID kOKButton{"Project/Dialog/OKButton"};
inline constinit const Vantor::CNamedObjID kCancelButton{"Project/Dialog/CancelButton"};

}  // namespace Project

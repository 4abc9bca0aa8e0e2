// The names of the editor's views, menus and commands. Views that only the layout mentions are
// named there.
#pragma once

#include "framework/foundation/Identifiers.h"

namespace Project {

inline constinit const Vantor::CNamedMenuID kZoomMenu{"Project/Menu/Zoom"};
inline constinit const Vantor::CNamedMenuID kFlyoutMenu{"Project/Menu/Flyout"};

// The menus' commands are numbered on from these: see PZoomMenu.h and EditorOptions.h.
inline constinit const Vantor::CNamedCommandID kZoomCommands{"Project/ZoomMenu/Base", 20};
inline constinit const Vantor::CNamedCommandID kFlyoutCommands{"Project/FlyoutMenu/Base", 20};

inline constinit const Vantor::CNamedObjID kDialog{"Project/Dialog"};
inline constinit const Vantor::CNamedObjID kCanvasView{"Project/Dialog/CanvasView"};
inline constinit const Vantor::CNamedObjID kZoomCombo{"Project/Dialog/ZoomCombo"};
inline constinit const Vantor::CNamedObjID kOKButton{"Project/Dialog/OKButton"};
inline constinit const Vantor::CNamedObjID kCancelButton{"Project/Dialog/CancelButton"};

inline constinit const Vantor::CNamedObjID kHelpLine{"calvora/help_text"};
inline constinit const Vantor::CNamedObjID kToolSet{"calvora/tool/set/main"};

}  // namespace Project

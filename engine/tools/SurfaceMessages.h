// What the plane manager tells about planes. A message and what it points to live for the call.
#pragma once

#include <vector>

#include "engine/geometry/SurfaceBoxSnapshot.h"

namespace Calvora {

// Planes came into the document or left it. Whoever draws the other planes of the network has to
// draw them all anew when its projection has changed.
struct AddSurfaceMessage {
  bool projectionChanged;
  Surface* surface;
};
struct RemoveSurfaceMessage {
  bool projectionChanged;
  Surface* surface;  // still alive
};

// Each plane with the shape it had before; with its present one when only its grid or its units
// changed.
struct ChangeSurfaceMessage {
  const SurfaceBoxList* changes;
};

struct SurfaceSelectionMessage {
  const std::vector<Surface*>* surfaces;  // those that were selected or deselected
};

// A plane joined its network, is about to leave it for good, or was shown or hidden there.
struct SurfaceBornMessage {
  Surface* surface;
};
struct SurfaceDiedMessage {
  Surface* surface;
};
struct SurfaceEnableMessage {
  Surface* surface;
};

}  // namespace Calvora

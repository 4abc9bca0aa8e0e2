// What marquee and brushes tell about their selections. A message and what it points to live for
// the call. Changed pixels are told by ModifyAreaMessage, see ManagerServices.h.
#pragma once

#include "engine/image/Color.h"

namespace Calvora {

class SurfaceSelection;

struct NewMarqueeSelectionMessage {
  const SurfaceSelection* selection;
};
struct ClearMarqueeSelectionMessage {
  const SurfaceSelection* selection;  // what it was
};
struct ChangeMarqueeSelectionMessage {
  const SurfaceSelection* previous;
  const SurfaceSelection* current;
};

// The footprint of a brush.
struct NewBrushSelectionMessage {
  const SurfaceSelection* selection;
};
struct ClearBrushSelectionMessage {
  const SurfaceSelection* selection;  // what it was
};
struct ChangeBrushSelectionMessage {
  const SurfaceSelection* previous;
  const SurfaceSelection* current;
  bool immediate;  // draw it at once
  bool force;      // also when the footprint has not moved
};
struct ChangeBrushParamsMessage {};  // diameter or hardness
struct ChangeBrushColorMessage {
  const Color* color;
};

}  // namespace Calvora

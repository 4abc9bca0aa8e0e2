// A press on a handle of a selected plane that is to tear a new plane off it.
#pragma once

#include "engine/document/Document.h"
#include "engine/geometry/VanishRay.h"
#include "engine/tools/ToolTracker.h"

namespace Calvora {

class Surface;

// On a side a new plane begins. A corner is edited as ever.
class TearOffSurfaceTool final : public ToolTracker {
 public:
  TearOffSurfaceTool(Document& document, Surface& surface, LayeredView& view)
      : ToolTracker(view), document_(document), surface_(surface) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;

 private:
  Document& document_;
  Surface& surface_;
};

// Chooses the way to construct the new plane by what is known of the scene's vanishing points.
class TearOffSurfaceTracker final : public ToolTracker {
 public:
  TearOffSurfaceTracker(Document& document, Surface& parent, LayeredView& view)
      : ToolTracker(view), document_(document), parent_(parent) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;

 private:
  Document& document_;
  Surface& parent_;
};

}  // namespace Calvora

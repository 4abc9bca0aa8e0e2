// The tool of the clone stamp. With Alt the mouse chooses the source, else it paints.
#pragma once

#include "engine/document/Document.h"
#include "engine/tools/Layer.h"
#include "engine/tools/ToolTracker.h"

namespace Calvora {

class BrushTool final : public ToolTracker {
 public:
  BrushTool(Document& document, LayeredView& view, IdleLayer& layer)
      : ToolTracker(view), document_(document), layer_(layer) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;

 private:
  Document& document_;
  IdleLayer& layer_;
};

}  // namespace Calvora

// The tool of plane editing: selects planes and starts whatever changes them.
#pragma once

#include <optional>

#include "engine/document/Document.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/tools/ToolTracker.h"

namespace Calvora {

class SurfacesTool final : public ToolTracker {
 public:
  SurfacesTool(Document& document, LayeredView& view) : ToolTracker(view), document_(document) {}

 protected:
  std::unique_ptr<Tracker> Choose(int modifiers, const Point<double>& point, bool hover) override;

 private:
  // A mouse event over one plane.
  struct Event {
    int modifiers;
    Point<double> point;
    bool hover;
    Surface& surface;
    SurfaceGeometry geometry;
    NodeID handle;  // at the point
  };
  // Nothing when the event isn't the plane's affair; null when it is, but no tracker is needed.
  using Choice = std::optional<std::unique_ptr<Tracker>>;

  Choice ChooseForUnselected(const Event& event);
  Choice ChooseForSelected(const Event& event);
  Choice ChooseTearOff(const Event& event);

  Document& document_;
};

}  // namespace Calvora

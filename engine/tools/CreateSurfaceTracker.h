// Makes a new plane from four clicks on its corners.
//
// Every press and every hover has a tracker of its own. What has been clicked so far is kept in the
// plane manager's creation nodes: the corners, and last a node that follows the mouse and that the
// next press makes a corner. Corners can be dragged until the plane is made.
#pragma once

#include <array>
#include <cstddef>
#include <optional>

#include "engine/tools/SurfaceTracker.h"

namespace Calvora {

class CreateSurfaceTracker final : public SurfaceTracker {
 public:
  CreateSurfaceTracker(Document& document, LayeredView& view) : SurfaceTracker(document, view) {}

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;

 private:
  std::optional<std::size_t> FindNode(const Point<double>& point) const;
  void RefreshNodes() const;
  void MakeSurface();

  std::optional<std::size_t> draggedNode_;
};

// The shape of a plane whose corners were clicked, in whatever order. centre is the principal
// point. Nothing when no plane looks like that.
std::optional<SurfaceBox> MakeSurfaceBoxFromClicks(const std::array<Point<double>, 4>& corners,
                                                   const Point<double>& centre);

}  // namespace Calvora

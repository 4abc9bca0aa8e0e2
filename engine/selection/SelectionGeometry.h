// A selection as one view shows it: its outline, its handles, and which of them the mouse hits.
// Made on the stack for one call; the counterpart of the planes' SurfaceGeometry.
#pragma once

#include <vector>

#include "engine/selection/SurfaceSelection.h"

namespace Calvora {

class SelectionGeometry {
 public:
  // Without a matrix, the image itself is the view.
  explicit SelectionGeometry(const SurfaceSelection& selection, const Matrix3& imageToView = {});

  std::vector<Segment> GetOutlineSegments() const;  // what is seen of the outline

  // Squares of 6 by 6 view units. Per piece, they lie in perspective and are missing where the
  // selection is cut off; else there are all eight, those of the sides first.
  std::vector<SelectionHandle> GetHandles(bool perPiece) const;

  // The handle of a piece at a point of the view, or kNoNode. Handles are larger in a reduced view.
  NodeID HitTestHandle(const Point<double>& point, double zoom) const;

  struct OutlineAndHandles {
    Quad outline;
    std::vector<SelectionHandle> handles;  // per piece
  };
  OutlineAndHandles GetOutlineAndHandles() const;

  Point<double> GetHandleCentre(NodeID node, bool perPiece) const;  // (0, 0) for one not there

 private:
  Quad GetImageOutline() const;
  SelectionHandle MakeHandle(NodeID node, const Point<double>& imagePoint) const;

  const SurfaceSelection& selection_;
  Matrix3 imageToView_;
};

}  // namespace Calvora

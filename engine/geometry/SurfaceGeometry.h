// A plane as one view shows it: its outline, its handles, and what the mouse hits. Made on the
// stack for one call.
#pragma once

#include <vector>

#include "engine/geometry/VanishRay.h"

namespace Calvora {

class Surface;

class SurfaceGeometry {
 public:
  // A square of 6 by 6 view units on a corner or in the middle of a side.
  struct Handle {
    NodeID id;
    XYRect box;
  };

  // Without a matrix, the image itself is the view.
  explicit SurfaceGeometry(const Surface* surface, const Matrix3& imageToView = {});

  // The outline in the order of Quad. The handles, when asked for, replace the list's content:
  // those of the sides first. A side along which the plane meets another has none, nor have its
  // corners.
  Quad GetOutline(std::vector<Handle>* handles = nullptr) const;

  // The outline's bounds and 3 units around them.
  XYRect GetBounds() const;

  // In image coordinates. Throws std::logic_error for what is no side.
  VanishRay GetSide(NodeID side) const;

  Point<double> GetHandleCenter(NodeID node) const;  // (0, 0) for a handle not shown

  // The handle at a point of the view, or kNoNode. Handles are larger in a reduced view.
  NodeID HitTestHandle(const Point<double>& point, double zoom) const;

  bool ContainsPoint(const Point<double>& point) const;

 private:
  const Surface* surface_;
  Matrix3 imageToView_;
};

// The box of a handle in a view, and whether a point there hits it: it is larger in a reduced view.
XYRect GetHandleBox(const Point<double>& middle);
bool IsOnHandle(const XYRect& box, const Point<double>& point, double zoom);

// By how many image pixels a changed area grows, so that the strokes of outlines and handles, which
// have a fixed size on screen, are drawn again as well. The reach is that of the strokes in a view.
int GetRedrawMargin(double zoom, double reach = 4);

}  // namespace Calvora

// New plane shapes from user input: clicked corners, dragged corners, a turn about the hinge.
//
// Parallel lines never fail here. They give parallel sides, or leave a point where it was.
#pragma once

#include <optional>

#include "engine/geometry/SurfaceBox.h"

namespace Calvora {

class Surface;

// The shape of a root plane from four corners in order round its outline, either way, from any of
// them. Corner 0 becomes the one farthest from the vanishing points, which are 0 and 1.
SurfaceBox MakeSurfaceBoxFromCorners(const Point<double>& c1, const Point<double>& c2,
                                     const Point<double>& c3, const Point<double>& c4);

// The box, remembering its vanishing point where its sides run now. A new box of parallel sides
// remembers one of their corners instead, which would lead astray what is torn off the plane.
SurfaceBox RememberOwnVP(const SurfaceBox& box);

// Parallel sides may vanish far away either way. When the way that the box has chosen keeps a root
// plane from being measured around the principal point, or leaves it without a third vanishing
// point, this gives the same plane with the other one, if that helps.
SurfaceBox MakeMeasurableBox(const SurfaceBox& box, const Point<double>& centre);

// A root plane that no camera can have seen, because its corners lie some pixels aside: the same
// plane with its nearly parallel sides made parallel. No corner moves by more than `farthest`;
// nothing when that isn't enough.
std::optional<SurfaceBox> MakeVisibleBox(const SurfaceBox& box, const Point<double>& centre,
                                         double farthest);

// A flat box over a rectangle of the picture, turned like the given one and with the same
// vanishing points by name.
SurfaceBox MakeRectangleSurfaceBox(const SurfaceBox& like, const XYRect& rect);

// Move the corner where side a starts, or ends, by delta. Its line then meets that of the opposite
// side b in the pair's new vanishing point, unless that is the old one within 0.25. `crossing` is
// the other side through the corner at a's far end, or through the dragged one. The box is the
// plane's before the drag. True when the sides now run the other way.
bool DragRayOrigin(VanishRay& a, VanishRay& b, const VanishRay& crossing, const SurfaceBox& box,
                   const Point<double>& delta);
bool DragRayEnd(VanishRay& a, VanishRay& b, const VanishRay& crossing, const SurfaceBox& box,
                const Point<double>& delta);

// The plane at right angles to the hinge of a torn-off plane: angles about the hinge are measured
// on it. Also gives the parent's corner 0. Throws std::logic_error for a root plane.
SurfaceBox GetPerpendicularBoxForMeasure(const Surface* surface, Point<double>& parentCorner);

// A torn-off plane turned about its hinge to a box angle in degrees. centre is the principal point
// of its network. A plane that can't be drawn at that angle keeps its shape. Throws
// std::logic_error for a root plane.
SurfaceBox MakeRotatedSurfaceBox(const Surface* surface, double angle, const Point<double>& centre);

// The same for the shapes of two planes that meet.
SurfaceBox GetPerpendicularBoxForMeasure(const SurfaceBox& parent, const SurfaceBox& box,
                                         Point<double>& parentCorner);

// The box angle at which a shape meets its parent's, seen around the principal point. An exact
// multiple of 90 for planes at right angles; SurfaceBox::kNoAngle when it can't be measured.
double MeasureBoxAngle(const SurfaceBox& parent, const SurfaceBox& box,
                       const Point<double>& centre);

// The shape of a plane that becomes the child of what was its child: the same sides, with the angle
// between the two told from the other one.
SurfaceBox MakeChildOfFormerChild(const SurfaceBox& box, const SurfaceBox& formerChild,
                                  const Point<double>& centre);

}  // namespace Calvora

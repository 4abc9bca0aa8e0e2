// Polygons over image areas: hit tests, coverage of a rectangle, reduction to a quad, clipping.
#pragma once

#include "engine/geometry/Projective.h"

namespace Calvora {

// Rounds half away from zero. Stays a double, so that far positions need no integer to fit in.
double RoundHalfAway(double value);

// Non-zero winding. An empty polygon holds no point.
bool IsPointInPolygon(const Point<double>& point, const Polygon& polygon);
bool QuadContainsPoint(const Quad& quad, const Point<double>& point);

// Whether they share an area. An empty rectangle shares none.
bool Overlap(const XYRect& a, const XYRect& b);

// True when the polygon, rounded to whole pixels, has a vertex on each corner of the rectangle and
// every other vertex on a line through one of its sides. The rectangle holds whole numbers.
bool PolygonFillsRect(const XYRect& rect, const Polygon& polygon);

// The quad that a clipped quad still is: points inside the bounds, repeated ones and ones on a
// straight stretch are dropped until four remain. All zeros when four don't remain.
Quad PolygonToQuad(Polygon polygon);

// Appends a point unless it repeats the last one.
void AddPolygonPoint(Polygon& polygon, const Point<double>& point);

// The part of the polygon inside the rectangle. A corner of the rectangle that the outline passes
// by on the outside may appear as a turning point.
Polygon ClipPolygonToRect(const XYRect& rect, const Polygon& polygon);

}  // namespace Calvora

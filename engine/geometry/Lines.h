// Lines through two points of the picture. Where a segment is read as a line, it has no ends.
//
// Two lines count as parallel when the cross product of their directions, taken as long as the
// segments are, lies below 0.0001 in magnitude, or is no number.
#pragma once

#include "engine/geometry/Projective.h"

namespace Calvora {

// An angle in degrees brought into [0, 360).
double WholeTurn(double degrees);

// The same for an angle between planes: what people would read as a right angle, none or two right
// ones is exactly that, whatever rounding has left beside it.
double WholeTurnOfPlanes(double degrees);

double Distance(const Point<double>& a, const Point<double>& b);

// Whether neither coordinate differs by more than the double epsilon.
bool IsSamePoint(const Point<double>& a, const Point<double>& b);

// Where the lines a and b meet. False, with the result unchanged, when they are parallel.
bool IntersectLines(const Segment& a, const Segment& b, Point<double>& result);

// The same as a value, with something to fall back on.
Point<double> MeetingPoint(const Segment& a, const Segment& b, const Point<double>& fallback = {});

// The segment turned by -90 degrees about its first point: one that runs right then runs up.
Segment GetPerpendicularSegment(const Segment& segment);

// The same, moved so that it starts at the point.
Segment GetPerpendicularThrough(const Point<double>& point, const Segment& segment);

// True when a, b, c turn clockwise on screen; false when they lie on one line.
bool IsPositiveOrientation(const Point<double>& a, const Point<double>& b, const Point<double>& c);

// Stretches the segment along its own line so that it runs from line `from` to line `to`. False,
// with the segment unchanged, when it is parallel to either.
bool IntersectLineWithLines(Segment& segment, const Segment& from, const Segment& to);

// Both ends of a segment seen from a centre and cast on a line; (0, 0) for a parallel view ray.
Segment ProjectSegmentOntoLine(const Segment& line, const Point<double>& centre,
                               const Segment& segment);

// How far the line of b lies from the first point of a, measured at right angles to a. When that
// perpendicular never meets b, the length of a.
double DistanceBetweenLines(const Segment& a, const Segment& b);

}  // namespace Calvora

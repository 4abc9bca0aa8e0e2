// Lines of any length on the canvas. Planes and what lies on them may reach farther than a drawer
// can count, above all near the horizon.
#pragma once

#include <optional>

#include "engine/tools/PlatformDrawer.h"

namespace Calvora {

// Beyond this, lines are cut, always at the same places: a part that is drawn anew has to match the
// rest.
constexpr double kFar = 1 << 24;
constexpr XYRect kReachable{-kFar, -kFar, 2 * kFar, 2 * kFar};

IntPoint RoundPoint(const Point<double>& point);  // half away from zero, and within reach

// The part of a line inside the rectangle.
std::optional<Segment> ClipSegment(const Segment& segment, const XYRect& rect);

void DrawSegment(const Segment& segment, PlatformDrawer& drawer);
void DrawOutline(const Quad& quad, PlatformDrawer& drawer);

}  // namespace Calvora

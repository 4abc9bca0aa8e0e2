/*
 * Cuts lines to a fixed range before they reach the drawer, which is given whole numbers.
 */
#include "engine/tools/ViewLines.h"

#include <algorithm>
#include <cmath>

namespace Calvora {

IntPoint RoundPoint(const Point<double>& point) {
  const auto round = [](double value) {
    // Clamped first, as casting a double beyond the range of int is undefined.
    return static_cast<int>(std::round(std::clamp(value, -kFar, kFar)));
  };
  return {round(point.x), round(point.y)};
}

std::optional<Segment> ClipSegment(const Segment& segment, const XYRect& rect) {
  const Point<double> way = segment.second - segment.first;
  // One infinite or NaN coordinate makes the sum so, too.
  if (!std::isfinite(segment.first.x + segment.first.y + way.x + way.y)) return std::nullopt;
  double from = 0, to = 1;
  const auto clip = [&](double start, double length, double low, double high) {
    if (length == 0) return start >= low && start <= high;
    // A backward line meets the high bound first: from 0 with length -10, the bounds -5 and -2
    // give 0.5 and 0.2, which minmax puts in order.
    const auto [enter, leave] = std::minmax({(low - start) / length, (high - start) / length});
    from = std::max(from, enter);
    to = std::min(to, leave);
    return from <= to;
  };
  if (!clip(segment.first.x, way.x, rect.x, rect.Right()) ||
      !clip(segment.first.y, way.y, rect.y, rect.Bottom())) {
    return std::nullopt;
  }
  // An end that was not cut is passed on exactly, without rounding from the arithmetic.
  return Segment{from > 0 ? segment.first + way * from : segment.first,
                 to < 1 ? segment.first + way * to : segment.second};
}

void DrawSegment(const Segment& segment, PlatformDrawer& drawer) {
  if (const std::optional<Segment> line = ClipSegment(segment, kReachable)) {
    drawer.DrawLine(RoundPoint(line->first), RoundPoint(line->second));
  }
}

void DrawOutline(const Quad& quad, PlatformDrawer& drawer) {
  const auto isReachable = [](const Point<double>& corner) {
    return std::abs(corner.x) <= kFar && std::abs(corner.y) <= kFar;
  };
  if (std::ranges::all_of(quad.corners, isReachable)) {
    drawer.FrameQuad(
        {RoundPoint(quad[0]), RoundPoint(quad[1]), RoundPoint(quad[2]), RoundPoint(quad[3])});
    return;
  }
  // The way round the quad is 0, 1, 3, 2. Clamping a far corner would tilt its lines; cutting them
  // keeps their direction.
  for (const auto& [from, to] : {std::pair{0, 1}, {1, 3}, {3, 2}, {2, 0}}) {
    DrawSegment({quad[from], quad[to]}, drawer);
  }
}

}  // namespace Calvora

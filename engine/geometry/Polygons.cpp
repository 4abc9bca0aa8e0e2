/*
 * Hit tests count how often an outline winds round a point. Clipping works edge by edge and turns
 * each edge into at most three points, which AddPolygonPoint appends unless they repeat the last
 * one. Since clipping can leave a quad with more than four points, PolygonToQuad thins the outline
 * again, judging border and repeated points by whole pixels.
 */
#include "engine/geometry/Polygons.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <span>

namespace Calvora {

namespace {

constexpr double kEpsilon = std::numeric_limits<double>::epsilon();
constexpr double kCollinear = 1e-5;  // twice the area of a triangle
constexpr double kNoLength = 1e-30;  // stands for a zero extent of an edge

Point<double> Rounded(const Point<double>& point) {
  return {RoundHalfAway(point.x), RoundHalfAway(point.y)};
}

bool IsInside(const Point<double>& p, std::span<const Point<double>> outline) {
  // Needed before back(), which is undefined for an empty outline.
  if (outline.empty()) return false;
  int winding = 0;
  Point<double> previous = outline.back();
  for (const Point<double>& current : outline) {
    const bool fromBelow = previous.y >= p.y;
    // Only edges that cross the horizontal line through p matter. A vertex exactly on that line
    // counts as below it for both of its edges, so a crossing there is not counted twice. For the
    // square (0, 0), (4, 0), (4, 4), (0, 4) and p = (2, 2), the right side adds 1 and the left
    // side nothing, so p is inside.
    if (fromBelow != (current.y >= p.y)) {
      const bool previousRight = previous.x >= p.x;
      const bool currentRight = current.x >= p.x;
      // The crossing has to be worked out only when the ends lie on different sides of p.x. The
      // divisor is not zero, as the two ends differ in y.
      const bool counts = previousRight == currentRight
                              ? previousRight
                              : current.x - (current.y - p.y) * (previous.x - current.x) /
                                                (previous.y - current.y) >=
                                    p.x;
      if (counts) winding += fromBelow ? -1 : 1;
    }
    previous = current;
  }
  return winding != 0;
}

bool IsStraight(const Point<double>& previous, const Point<double>& current,
                const Point<double>& next) {
  // Twice the signed area of the triangle, which is 0 for points in line. (0, 0), (1, 0.001), (2,
  // 0) gives 0.002, so that middle point still counts as a corner.
  return std::abs((current.y - next.y) * previous.x + (next.y - previous.y) * current.x +
                  (previous.y - current.y) * next.x) < kCollinear;
}

// Drops what is no corner from a polygon of more than four points, in one pass.
void ThinToFourPoints(Polygon& polygon) {
  XYRect bounds;
  GetPointListBounds(bounds, polygon);
  const double left = RoundHalfAway(bounds.x), top = RoundHalfAway(bounds.y);
  const double right = left + RoundHalfAway(bounds.width);
  const double bottom = top + RoundHalfAway(bounds.height);

  std::size_t index = 0;
  // Stops as soon as four points remain, so later ones are kept unseen.
  while (index < polygon.size() && polygon.size() > 4) {
    const Point<double>& current = polygon[index];
    const Point<double>& next = polygon[(index + 1) % polygon.size()];
    const Point<double>& previous = polygon[(index + polygon.size() - 1) % polygon.size()];
    const Point<double> pixel = Rounded(current);
    const bool onBorder =
        pixel.x == left || pixel.x == right || pixel.y == top || pixel.y == bottom;
    if (!onBorder || pixel == Rounded(next) || IsStraight(previous, current, next)) {
      // The next point stays whatever it is: its neighbour has just changed.
      polygon.erase(polygon.begin() + static_cast<std::ptrdiff_t>(index));
    }
    // Also runs after an erasure: when point 0 goes, the old point 1 moves to index 0 and the old
    // point 2 is looked at next.
    ++index;
  }
}

// One edge of a polygon under the turning-point clipping of Liang and Barsky. A parameter t runs
// from 0 at the edge's start to 1 at its end.
void ClipEdge(const XYRect& rect, const Point<double>& from, const Point<double>& to,
              Polygon& result) {
  double dx = to.x - from.x;
  double dy = to.y - from.y;
  // A tiny extent instead of 0 keeps the divisions below defined. In a rectangle from x = 0 to 10,
  // a vertical edge at x = 5 enters at t = -5e30 and leaves at 5e30, so x sets no limit; at x = 15
  // it enters at 5e30, which is never reached.
  if (dx == 0) dx = from.x > rect.x ? -kNoLength : kNoLength;
  if (dy == 0) dy = from.y > rect.y ? -kNoLength : kNoLength;

  const double xIn = dx > 0 ? rect.x : rect.Right(), xOut = dx > 0 ? rect.Right() : rect.x;
  const double yIn = dy > 0 ? rect.y : rect.Bottom(), yOut = dy > 0 ? rect.Bottom() : rect.y;
  const double tInX = (xIn - from.x) / dx, tInY = (yIn - from.y) / dy;
  const double tFirstIn = std::min(tInX, tInY), tIn = std::max(tInX, tInY);
  if (tFirstIn > 1) return;
  // The edge has passed one entry line but not yet the other, so the corner between them becomes a
  // turning point. With a rectangle from (0, 0) to (10, 10), the edge from (-5, -5) to (5, 3) adds
  // (0, 0), then (1.25, 0) where it enters, then its end.
  if (tFirstIn > 0) AddPolygonPoint(result, {xIn, yIn});
  if (tIn > 1) return;

  const double tOutX = (xOut - from.x) / dx, tOutY = (yOut - from.y) / dy;
  const double tOut = std::min(tOutX, tOutY);
  if (tIn <= 0 && tOut <= 0) return;
  if (tOut < tIn) {  // passes the rectangle by, round one of its corners
    AddPolygonPoint(result, tInX > tInY ? Point<double>{xIn, yOut} : Point<double>{xOut, yIn});
    return;
  }
  if (tIn > 0) {
    AddPolygonPoint(result, tInX > tInY ? Point<double>{xIn, from.y + tInX * dy}
                                        : Point<double>{from.x + tInY * dx, yIn});
  }
  if (tOut < 1) {
    AddPolygonPoint(result, tOutY > tOutX ? Point<double>{xOut, from.y + tOutX * dy}
                                          : Point<double>{from.x + tOutY * dx, yOut});
  } else {
    // Only the end is added, since a start inside the rectangle was already added as the end of
    // the edge before.
    AddPolygonPoint(result, to);
  }
}

}  // namespace

// 2.5 becomes 3 and -2.5 becomes -3. A NaN stays a NaN.
double RoundHalfAway(double value) { return std::trunc(value > 0 ? value + 0.5 : value - 0.5); }

bool IsPointInPolygon(const Point<double>& point, const Polygon& polygon) {
  return IsInside(point, polygon);
}

bool QuadContainsPoint(const Quad& quad, const Point<double>& point) {
  // Taken in Z order, the outline would cross itself.
  const std::array<Point<double>, 4> outline{quad[0], quad[1], quad[3], quad[2]};
  return IsInside(point, outline);
}

bool Overlap(const XYRect& a, const XYRect& b) {
  return std::min(a.Right(), b.Right()) > std::max(a.x, b.x) &&
         std::min(a.Bottom(), b.Bottom()) > std::max(a.y, b.y);
}

bool PolygonFillsRect(const XYRect& rect, const Polygon& polygon) {
  const std::array<Point<double>, 4> corners{{{rect.x, rect.y},
                                              {rect.Right(), rect.y},
                                              {rect.Right(), rect.Bottom()},
                                              {rect.x, rect.Bottom()}}};
  std::array<bool, 4> found{};
  for (const Point<double>& vertex : polygon) {
    const Point<double> pixel = Rounded(vertex);
    const auto corner = std::find(corners.begin(), corners.end(), pixel);
    if (corner != corners.end()) {
      // Marks the corner, so that repeated vertices do no harm and the order of the vertices
      // doesn't matter.
      found[corner - corners.begin()] = true;
    } else if (pixel.x != rect.x && pixel.x != rect.Right() && pixel.y != rect.y &&
               pixel.y != rect.Bottom()) {
      return false;
    }
  }
  return std::all_of(found.begin(), found.end(), [](bool is) { return is; });
}

Quad PolygonToQuad(Polygon polygon) {
  // Works on the copy passed by value. The single pass can leave more than four points, which also
  // gives the zero quad.
  ThinToFourPoints(polygon);
  if (polygon.size() != 4) return {};
  return {{polygon[0], polygon[1], polygon[3], polygon[2]}};
}

void AddPolygonPoint(Polygon& polygon, const Point<double>& point) {
  // The tolerance is absolute: from 2 upwards neighbouring doubles lie further apart than this, so
  // only equal coordinates match there.
  if (!polygon.empty() && std::abs(polygon.back().x - point.x) <= kEpsilon &&
      std::abs(polygon.back().y - point.y) <= kEpsilon) {
    return;
  }
  polygon.push_back(point);
}

Polygon ClipPolygonToRect(const XYRect& rect, const Polygon& polygon) {
  Polygon result;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    // The remainder closes the outline. As each edge adds its end, a polygon strictly inside the
    // rectangle comes out starting with its second point.
    ClipEdge(rect, polygon[i], polygon[(i + 1) % polygon.size()], result);
  }
  return result;
}

}  // namespace Calvora

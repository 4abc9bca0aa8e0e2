/*
 * Turns a polygon into a region row by row. EdgesOf lists the sloping and upright edges, and
 * PolygonRegion finds where each row crosses them, sorts the crossings from left to right and adds
 * a box one row high for each stretch that counts as inside. The region is then built from all
 * boxes at once.
 */
#include "platform/drawing/Polygon.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace Platform {
namespace {

struct Crossing {
  int x;  // the first pixel that does not lie left of the edge
  int direction;
};

struct Edge {
  CornerPoint upper;
  CornerPoint lower;
  int direction;
};

// Downwards edges only; level ones never cross a row.
std::vector<Edge> EdgesOf(std::span<const CornerPoint> corners) {
  std::vector<Edge> edges;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const CornerPoint a = corners[i];
    // The remainder joins the last corner to the first, so the caller need not repeat the starting
    // corner.
    const CornerPoint b = corners[(i + 1) % corners.size()];
    if (a.y < b.y) edges.push_back({a, b, 1});
    if (b.y < a.y) edges.push_back({b, a, -1});
  }
  return edges;
}

}  // namespace

Region PolygonRegion(std::span<const CornerPoint> corners, const RECT& within, Inside rule) {
  const bool winding = rule == Inside::kWinding;
  const std::vector<Edge> edges = EdgesOf(corners);
  if (edges.empty()) return {};
  double top = edges[0].upper.y;
  double bottom = edges[0].lower.y;
  for (const Edge& edge : edges) {
    top = std::min(top, edge.upper.y);
    bottom = std::max(bottom, edge.lower.y);
  }

  std::vector<pixman_box32_t> boxes;
  std::vector<Crossing> crossings;
  // A row belongs to the polygon when its own y does: a top of 2.3 starts at row 3, and a bottom
  // of 5 ends with row 4. Clamping before the cast keeps far corners within int.
  const int firstRow =
      static_cast<int>(std::clamp<double>(std::ceil(top), within.top, within.bottom));
  const int endRow =
      static_cast<int>(std::clamp<double>(std::ceil(bottom), within.top, within.bottom));
  for (int y = firstRow; y < endRow; ++y) {
    crossings.clear();
    for (const Edge& edge : edges) {
      // The upper end counts and the lower does not, so a corner where one edge follows another
      // downwards is crossed once, not twice.
      if (y < edge.upper.y || y >= edge.lower.y) continue;
      const double x = edge.upper.x + (y - edge.upper.y) * (edge.lower.x - edge.upper.x) /
                                          (edge.lower.y - edge.upper.y);
      // Crossings beyond `within` are moved to its border, not dropped; otherwise `turns` would be
      // wrong for the rest of the row.
      const double inside = std::clamp<double>(std::ceil(x), within.left, within.right);
      crossings.push_back({static_cast<int>(inside), edge.direction});
    }
    std::sort(crossings.begin(), crossings.end(),
              [](const Crossing& a, const Crossing& b) { return a.x < b.x; });
    int turns = 0;
    for (std::size_t i = 0; i + 1 < crossings.size(); ++i) {
      // Two loops of the same direction, one in the other, give turns of 1, 2, 1, 0. The middle
      // stretch with 2 is inside when winding, outside when alternating.
      turns += winding ? crossings[i].direction : 1;
      const bool isInside = winding ? turns != 0 : turns % 2 != 0;
      // Crossings at the same x may be sorted in any order, since the empty stretch between them
      // gives no box.
      if (isInside && crossings[i].x < crossings[i + 1].x) {
        boxes.push_back({crossings[i].x, y, crossings[i + 1].x, y + 1});
      }
    }
  }
  return Region(boxes);
}

}  // namespace Platform

#include "engine/image/PolygonFill.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/image/AlphaFill.h"

namespace Calvora {
namespace {

// Vertices move off the whole rows, away from the middle one, so that a row either crosses an edge
// or misses it.
void NudgeOffRows(Polygon& polygon, const IntRect& rect) {
  const auto middle = static_cast<double>((2 * std::int64_t{rect.y} + rect.height) / 2);
  for (Point<double>& vertex : polygon) {
    if (vertex.y == std::trunc(vertex.y)) vertex.y += vertex.y < middle ? -1e-6 : 1e-6;
  }
}

void FindCrossings(const Polygon& polygon, int y, std::vector<double>& crossings) {
  crossings.clear();
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const Point<double>& a = polygon[i];
    const Point<double>& b = polygon[i + 1 < polygon.size() ? i + 1 : 0];
    if ((a.y < y && y < b.y) || (b.y < y && y < a.y)) {
      const double x = a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x);
      if (!std::isnan(x)) crossings.push_back(x);
    }
  }
  std::sort(crossings.begin(), crossings.end());
}

}  // namespace

template <class T>
void FillPolygon(TiledImage<T>& image, const IntRect& rect, Polygon polygon) {
  NudgeOffRows(polygon, rect);
  const IntRect area = rect.Intersect(image.GetBounds());
  std::vector<double> crossings;
  crossings.reserve(polygon.size());  // so that no row can fail
  const auto toColumn = [&](double x) {
    return static_cast<std::int64_t>(std::clamp(x, area.x - 4.0, area.Right() + 4.0));
  };
  for (int y = area.y; y < area.Bottom(); ++y) {
    FindCrossings(polygon, y, crossings);
    // Kept are the columns from one before the left crossing's to the right crossing's.
    std::int64_t start = area.x;
    for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
      SetAlphaInRect(image, area.Clip(start, y, toColumn(crossings[i]) - 1, y + 1), 0);
      start = std::max(start, toColumn(crossings[i + 1]) + 1);
    }
    SetAlphaInRect(image, area.Clip(start, y, area.Right(), y + 1), 0);
  }
}

template void FillPolygon(TiledImage<MattePixel>&, const IntRect&, Polygon);
template void FillPolygon(TiledImage<ImagePixel>&, const IntRect&, Polygon);
template void FillPolygon(TiledImage<ImagePixel16>&, const IntRect&, Polygon);

void FillPolygon(ImageVariant& image, const IntRect& rect, Polygon polygon) {
  image.Visit([&](auto& picture) { FillPolygon(picture, rect, std::move(polygon)); });
}

}  // namespace Calvora

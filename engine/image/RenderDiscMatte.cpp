/*
 * Draws a filled disc on a float plane and copies it to the matte as the last step. The outline
 * has to be on the plane before the fill, which searches each row for it. Narrow mattes are drawn
 * four times as wide and high and then shrunk; blur, if asked for, works at the final size.
 */
#include "engine/image/RenderDiscMatte.h"

#include <cmath>

#include "engine/image/PlaneFilter.h"

namespace Calvora {
namespace {

// Tips narrower than this are drawn larger and reduced, because their edge would look jagged.
constexpr int kSmallWidth = 100;
constexpr int kOversampling = 4;

// Fills the outline from its upper left quarter, mirrored to the other three. The plane's last row
// and column take no part where area is smaller than the plane.
void FillOutline(Plane<float>& plane, IntSize area, float value) {
  const IntPoint center{area.width / 2, area.height / 2};
  for (int y = 0; y <= center.y; ++y) {
    float* row = plane[y];
    // Exact comparison works, for a float holds whole values from 0 to 255 unchanged. Without an
    // edge, first becomes center.x + 2 and the row is skipped.
    const float* edge = std::find(row, row + center.x + 1, value);
    const int first = static_cast<int>(edge - row) + 1;
    if (first > center.x) continue;
    for (float* mirrored : {row, plane[area.height - 1 - y]}) {
      std::fill(mirrored + first, mirrored + area.width - first, value);
    }
  }
}

}  // namespace

void DrawCircleOutline(Plane<float>& plane, IntPoint center, int radius, std::uint8_t value) {
  const auto set = [&](std::int64_t dx, std::int64_t dy) {
    const std::int64_t x = center.x + dx;
    const std::int64_t y = center.y + dy;
    if (x >= 0 && x < plane.width && y >= 0 && y < plane.height)
      plane[static_cast<int>(y)][x] = value;
  };
  const auto setAll = [&](std::int64_t u, std::int64_t v) {
    for (const std::int64_t a : {u, -u}) {
      for (const std::int64_t b : {v, -v}) {
        set(a, b);
        set(b, a);
      }
    }
  };
  setAll(radius, 0);
  const double squared = double(radius) * radius;
  for (std::int64_t y = 1; y < radius; ++y) {
    // Radius 5 gives x = 5, 5 and 4 for y = 1, 2 and 3. At y = 4, x is 3 and the loop ends: (3, 4)
    // was set as the mirror of (4, 3).
    const auto x = static_cast<std::int64_t>(std::sqrt(squared - double(y) * y) + 0.5);
    if (y <= x) setAll(x, y);
    if (y >= x) break;
  }
}

void RenderDiscMatte(TiledImage<MattePixel>& matte, int radius, std::uint8_t value, int blur) {
  const IntSize size = matte.GetSize();
  if (size.width < 1 || size.height < 1) return;
  // An odd side has a middle cell to mirror around: 120 becomes 119, with the centre at 59.
  IntSize area{size.width - (size.width % 2 == 0), size.height - (size.height % 2 == 0)};
  const bool isSmall = size.width < kSmallWidth;
  const int scale = isSmall ? kOversampling : 1;

  auto plane = std::make_unique<Plane<float>>(IntSize{size.width * scale, size.height * scale});
  const IntSize drawn{area.width * scale, area.height * scale};
  DrawCircleOutline(*plane, {drawn.width / 2, drawn.height / 2}, radius * scale, value);
  FillOutline(*plane, drawn, value);
  if (isSmall) plane = ShrinkPlane(*plane, 1.0 / kOversampling);
  if (blur > 0) {
    // Must follow the shrinking, which replaces the plane whose rows the filter works on.
    PlaneFilter filter(plane->rows.get(), size);
    filter.GaussianBlur(IntRect::Of(area), static_cast<float>(blur));
  }
  CopyPlaneToMatte(*plane, matte);
}

}  // namespace Calvora

#include "engine/image/DrawThickLine.h"

#include <cstdlib>

namespace Calvora {
namespace {

// Fills the pen's square. The middle of an even width lies before the centre pixel.
template <class T>
void StampPen(TiledImage<T>& image, std::int64_t x, std::int64_t y, int width, const T& color) {
  const std::int64_t after = (std::int64_t{width} + 1) / 2;
  const std::int64_t before = width - after;
  const IntRect pen = image.GetBounds().Clip(x - before, y - before, x + after, y + after);
  ForEachPatch(image, pen, [&](const PixelPatch<T>& patch, int, int) {
    for (int row = 0; row < patch.height; ++row) std::fill_n(patch.Row(row), patch.width, color);
  });
}

// The steps of a line along one axis, from 0 to last, at which the pen can touch the picture.
struct Steps {
  std::int64_t first;
  std::int64_t last;
};

Steps GetVisibleSteps(std::int64_t from, std::int64_t to, int size, int width) {
  const std::int64_t low = -std::int64_t{width};
  const std::int64_t high = std::int64_t{size} + width;
  return to >= from
             ? Steps{std::max<std::int64_t>(0, low - from), std::min(to - from, high - from)}
             : Steps{std::max<std::int64_t>(0, from - high), std::min(from - to, from - low)};
}

template <class T>
void DrawLine(TiledImage<T>& image, IntPoint from, IntPoint to, int width, const T& color) {
  const std::int64_t dx = std::int64_t{to.x} - from.x;
  const std::int64_t dy = std::int64_t{to.y} - from.y;
  const bool alongX = std::abs(dx) > std::abs(dy);
  const std::uint64_t length = std::abs(alongX ? dx : dy);
  const std::uint64_t rise = std::abs(alongX ? dy : dx);
  const Steps steps = alongX ? GetVisibleSteps(from.x, to.x, image.GetWidth(), width)
                             : GetVisibleSteps(from.y, to.y, image.GetHeight(), width);
  for (std::int64_t step = steps.first; step <= steps.last; ++step) {
    // Across, the line has moved by step * rise / length, halves rounded up.
    const std::uint64_t product = step * rise;
    const std::int64_t across =
        length == 0 ? 0 : product / length + (product % length * 2 >= length);
    const std::int64_t x = alongX ? step : across;
    const std::int64_t y = alongX ? across : step;
    StampPen(image, from.x + (dx < 0 ? -x : x), from.y + (dy < 0 ? -y : y), width, color);
  }
}

}  // namespace

void DrawThickLine(IntPoint from, IntPoint to, ImageVariant& destination, const ImagePixel& color,
                   int width) {
  if (width < 1) return;
  destination.Visit([&]<class T>(TiledImage<T>& image) {
    DrawLine(image, from, to, width, ConvertPixel<T>(color));
  });
}

}  // namespace Calvora

// Lines, and the paths made of them.
#include <cmath>
#include <limits>
#include <utility>

#include "platform/drawing/Paint.h"
#include "platform/drawing/Polygon.h"

using namespace Platform;

namespace {

// A thin line from `a` towards `b`: one pixel for each step of the longer axis. Points half-way
// between two pixels take the lower coordinate, so that both directions give the same line.
void DrawThinLine(Canvas& canvas, POINT a, POINT b, bool withLast, const Paint& paint) {
  // In 64 bits, as the difference of two far points needn't fit a LONG.
  const std::int64_t dx = std::int64_t{b.x} - a.x;
  const std::int64_t dy = std::int64_t{b.y} - a.y;
  const bool isSteep = std::abs(dy) > std::abs(dx);
  const std::int64_t length = isSteep ? std::abs(dy) : std::abs(dx);
  const std::int64_t across = isSteep ? dx : dy;
  const int direction = (isSteep ? dy : dx) < 0 ? -1 : 1;
  const std::int64_t start = isSteep ? a.y : a.x;
  const std::int64_t startAcross = isSteep ? a.x : a.y;
  // A line between equal points has length 0: without its last pixel nothing is drawn, with it
  // exactly one.
  const std::int64_t last = withLast ? length : length - 1;
  // At least 1, so that a single point doesn't divide by zero.
  const std::int64_t steps = std::max<std::int64_t>(length, 1);

  const RECT bounds{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x) + 1,
                    std::max(a.y, b.y) + 1};
  const bool isDirect = canvas.GetPixels().bits == 32;
  canvas.VisitClipped(bounds, [&](const RECT& part) {
    const std::int64_t low = isSteep ? part.top : part.left;
    const std::int64_t high = (isSteep ? part.bottom : part.right) - 1;
    // Goes straight to the first step inside the part instead of walking there. A line running
    // left from 10 into a part whose last column is 7 begins at step 3.
    const std::int64_t first =
        std::max<std::int64_t>(0, direction > 0 ? low - start : start - high);
    const std::int64_t end = std::min(last, direction > 0 ? high - start : start - low);
    if (first > end) return;
    // offset = ceil(across * step / steps - 1/2), kept as a whole part and a rest.
    const std::int64_t unit = 2 * steps;
    // The ceiling equals floor((2 * across * step + steps - 1) / unit). From (0,0) to (4,2) the
    // sums are 3, 7, 11, 15, 19 over 8, so y runs 0, 0, 1, 1, 2. The product can pass 64 bits,
    // hence the wider type.
    const __int128 exact = static_cast<__int128>(2 * across) * first + steps - 1;
    std::int64_t offset = static_cast<std::int64_t>(exact / unit);
    std::int64_t rest = static_cast<std::int64_t>(exact % unit);
    // Division rounds towards zero, but a floor is needed. With across -2 of 4 steps, step 1 gives
    // -1, corrected to offset -1 and rest 7.
    if (rest < 0) {
      rest += unit;
      --offset;
    }
    for (std::int64_t step = first; step <= end; ++step) {
      const int along = static_cast<int>(start + direction * step);
      const int beside = static_cast<int>(startAcross + offset);
      const POINT pixel = isSteep ? POINT{beside, along} : POINT{along, beside};
      // `first` and `end` bound only the longer axis; the other may still lie outside this part.
      if (pixel.x >= part.left && pixel.x < part.right && pixel.y >= part.top &&
          pixel.y < part.bottom) {
        // 32-bit pixels are mixed in place. Other depths go through EditRuns as a rectangle of one
        // pixel.
        if (isDirect) {
          std::uint32_t& target = canvas.GetPixels().Row32(pixel.y)[pixel.x];
          const Mix mix = paint.At(pixel.x, pixel.y);
          target = (target & mix.keep) ^ mix.flip;
        } else {
          canvas.EditRuns({pixel.x, pixel.y, pixel.x + 1, pixel.y + 1}, paint);
        }
      }
      // `across` is never longer than `steps`, so the rest changes by at most one unit and a
      // single correction brings it back into 0 to unit - 1.
      rest += 2 * across;
      if (rest >= unit) {
        rest -= unit;
        ++offset;
      } else if (rest < 0) {
        rest += unit;
        --offset;
      }
    }
  });
}

// A wide line with square ends, which reach half the width beyond its points. Where two lines meet
// at a right angle, their ends make the corner.
Region WideLine(POINT a, POINT b, int width, const RECT& drawable) {
  const double dx = static_cast<double>(b.x) - a.x;
  const double dy = static_cast<double>(b.y) - a.y;
  const double length = std::hypot(dx, dy);
  // Half the width along the line; turned by a right angle, the same vector leads to the sides.
  // From (10,10) to (20,10) with width 4 it is (2,0), and the corners span 8 to 22 by 8 to 12.
  // Equal points have no direction, so they are taken as horizontal and give a square.
  const double alongX = length == 0 ? width / 2.0 : dx / length * width / 2;
  const double alongY = length == 0 ? 0 : dy / length * width / 2;
  const CornerPoint corners[] = {{a.x - alongX - alongY, a.y - alongY + alongX},
                                 {b.x + alongX - alongY, b.y + alongY + alongX},
                                 {b.x + alongX + alongY, b.y + alongY - alongX},
                                 {a.x - alongX + alongY, a.y - alongY - alongX}};
  return PolygonRegion(corners, drawable);
}

// Takes points in the context's coordinates and joins them in order. A null pen or fewer than two
// points draw nothing.
void DrawLines(HDC context, const std::vector<POINT>& points) {
  const PenObject& pen = *context->state.pen;
  const Paint paint = PenPaint(context);
  if (paint.IsNull() || points.size() < 2) return;
  Canvas canvas(context);
  const POINT offset = canvas.Offset();
  // As far out as numbers reach, so that a line keeps its course.
  const auto add = [](std::int64_t a, std::int64_t b) {
    // One below the largest LONG, because DrawThinLine adds 1 to the far side of its bounds.
    constexpr std::int64_t kLast = std::numeric_limits<LONG>::max() - 1;
    return static_cast<LONG>(std::clamp(a + b, -kLast, kLast));
  };
  const auto toPixel = [&](POINT p) { return POINT{add(p.x, offset.x), add(p.y, offset.y)}; };
  if (pen.width == 1) {
    for (std::size_t i = 1; i < points.size(); ++i) {
      // Each thin line leaves its end to the next one, so a joint is painted once, which matters
      // when the mix mode inverts. The very last pixel is drawn for geometric pens only.
      const bool withLast = pen.IsGeometric() && i + 1 == points.size();
      DrawThinLine(canvas, toPixel(points[i - 1]), toPixel(points[i]), withLast, paint);
    }
    return;
  }
  // One region, so that pixels shared by two lines are painted once.
  const RECT drawable = context->DrawableRegion().Bounds();
  Region stroke;
  for (std::size_t i = 1; i < points.size(); ++i) {
    stroke.Unite(WideLine(toPixel(points[i - 1]), toPixel(points[i]), pen.width, drawable));
  }
  PaintRegion(canvas, stroke, paint);
}

}  // namespace

// In an open path each move begins a new line, so later points aren't joined to earlier ones.
BOOL MoveToEx(HDC context, int x, int y, POINT* previous) {
  if (!context) return FALSE;
  if (previous) *previous = context->state.position;
  context->state.position = {x, y};
  if (context->isPathOpen) context->path->push_back({{x, y}});
  return TRUE;
}

BOOL LineTo(HDC context, int x, int y) {
  if (!context) return FALSE;
  // The position moves on even while a path is recorded and nothing is drawn.
  const POINT from = std::exchange(context->state.position, POINT{x, y});
  if (!context->isPathOpen) {
    DrawLines(context, {from, {x, y}});
    return TRUE;
  }
  // Without a move since BeginPath, the path starts where the position was before this call.
  if (context->path->empty()) context->path->push_back({from});
  context->path->back().push_back({x, y});
  return TRUE;
}

// Drops any earlier path that wasn't stroked.
BOOL BeginPath(HDC context) {
  if (!context) return FALSE;
  context->path.emplace();
  context->isPathOpen = true;
  return TRUE;
}

// Closes the recording but keeps the points for StrokePath. FALSE if no path was open.
BOOL EndPath(HDC context) { return context && std::exchange(context->isPathOpen, false); }

BOOL StrokePath(HDC context) {
  // The path has to be ended first. Stroking uses it up, so a second call returns FALSE.
  if (!context || !context->path || context->isPathOpen) return FALSE;
  // Lines are drawn one by one, so pixels where two of them cross are mixed twice. A move without
  // a line after it leaves a single point, which DrawLines skips.
  for (const std::vector<POINT>& line : *context->path) DrawLines(context, line);
  context->path.reset();
  return TRUE;
}

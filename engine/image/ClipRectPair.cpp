/*
 * Reduces the clipping of two rectangles to two separate axes, each solved as a range of offsets
 * that both rectangles share.
 */
#include "engine/image/ClipRectPair.h"

#include <algorithm>

namespace Calvora {
namespace {

// Half-open, and in 64 bits so that differences of 32-bit coordinates cannot overflow.
struct Span {
  std::int64_t begin;
  std::int64_t end;
};

// The offsets from the rectangles' starts that lie inside both bounds and both rectangles.
Span ClipAxis(Span boundsA, Span boundsB, Span a, Span b) {
  return {
      std::max({std::int64_t{0}, boundsA.begin - a.begin, boundsB.begin - b.begin}),
      std::min({a.end - a.begin, b.end - b.begin, boundsA.end - a.begin, boundsB.end - b.begin})};
}

Span Columns(const IntRect& rect) { return {rect.x, rect.Right()}; }
Span Rows(const IntRect& rect) { return {rect.y, rect.Bottom()}; }

}  // namespace

// Take columns 0 to 100 and 0 to 50 as bounds, and rectangles 30 wide at x = -10 and x = 25. The
// shared offsets are 10 to 25, so the rectangles become 15 wide at x = 0 and x = 35.
void ClipRectPair(const IntRect& boundsA, const IntRect& boundsB, IntRect& rectA, IntRect& rectB) {
  const Span columns = ClipAxis(Columns(boundsA), Columns(boundsB), Columns(rectA), Columns(rectB));
  const Span rows = ClipAxis(Rows(boundsA), Rows(boundsB), Rows(rectA), Rows(rectB));
  // For rectangles that miss their bounds, end can lie before begin.
  if (columns.end - columns.begin < 1 || rows.end - rows.begin < 1) {
    rectA = rectB = {};
    return;
  }
  for (IntRect* rect : {&rectA, &rectB}) {
    *rect = {static_cast<std::int32_t>(rect->x + columns.begin),
             static_cast<std::int32_t>(rect->y + rows.begin),
             static_cast<std::int32_t>(columns.end - columns.begin),
             static_cast<std::int32_t>(rows.end - rows.begin)};
  }
}

}  // namespace Calvora

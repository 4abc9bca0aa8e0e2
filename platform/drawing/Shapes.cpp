// Filled and framed shapes.
#include <cmath>

#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/Paint.h"

using namespace Platform;

namespace {

// A shape without dents: one run of pixels a row.
struct Run {
  int left = 0;
  // Not part of the run; equal sides mean an empty one.
  int right = 0;
};
struct Silhouette {
  int top = 0;
  std::vector<Run> rows;

  // Rows above and below the shape answer an empty run at 0. WithoutOutline relies on this to
  // count them as outside.
  Run Row(int y) const {
    const int index = y - top;
    return index < 0 || index >= static_cast<int>(rows.size())
               ? Run{}
               : rows[static_cast<std::size_t>(index)];
  }
};

// How many pixels an ellipse of the given size leaves free at either end of a row.
int EllipseInset(int width, int height, int row) {
  // A pixel is kept when its middle lies within the ellipse. For 10 by 10, row 0 is 4.5 from the
  // centre and half its chord is about 2.18, so 3 pixels stay free at either end and 4 are drawn.
  // The upper limit leaves at least one pixel in each row.
  const double x = width / 2.0;
  const double y = (row + 0.5 - height / 2.0) / (height / 2.0);
  const double half = x * std::sqrt(std::max(0.0, 1.0 - y * y));
  return std::clamp(static_cast<int>(std::ceil(x - half - 0.5)), 0, (width - 1) / 2);
}

// A rectangle whose corners are quarters of an ellipse of the given size: its rows from `top` to
// `bottom`.
Silhouette RoundedRect(const RECT& rect, int cornerWidth, int cornerHeight, int top, int bottom) {
  // Only rows between `top` and `bottom` are worked out, so a huge shape costs no more than the
  // part asked for. If none are left, the shape has no rows.
  Silhouette shape{std::max(rect.top, top), {}};
  const int first = shape.top - rect.top;
  const int end = std::min(rect.bottom, bottom) - rect.top;
  if (IsEmpty(rect) || first >= end) return shape;
  const int height = rect.bottom - rect.top;
  cornerWidth = std::min(cornerWidth, rect.right - rect.left);
  cornerHeight = std::min(cornerHeight, height);
  shape.rows.resize(static_cast<std::size_t>(end - first));
  for (int row = first; row < end; ++row) {
    // Counts from the nearer end, so the bottom corners mirror the top ones: of 10 rows, row 8
    // gets the inset of row 1.
    const int fromEnd = std::min(row, height - 1 - row);
    const bool isInCorner = cornerWidth > 1 && fromEnd < cornerHeight / 2;
    const int inset = isInCorner ? EllipseInset(cornerWidth, cornerHeight, fromEnd) : 0;
    shape.rows[static_cast<std::size_t>(row - first)] = {rect.left + inset, rect.right - inset};
  }
  return shape;
}

// Without the pixels that have a neighbour outside: what a thin outline leaves free.
Silhouette WithoutOutline(const Silhouette& shape) {
  // Each row loses a pixel at either end and whatever the rows next to it do not cover: 10 to 20
  // under a row of 13 to 17 keeps at most 13 to 17. The first and last rows become empty.
  // Neighbours are read from `shape`, since rows of `inner` may already have shrunk.
  Silhouette inner = shape;
  for (std::size_t i = 0; i < shape.rows.size(); ++i) {
    const int y = shape.top + static_cast<int>(i);
    const Run above = shape.Row(y - 1);
    const Run below = shape.Row(y + 1);
    Run& run = inner.rows[i];
    run = {std::max({run.left + 1, above.left, below.left}),
           std::min({run.right - 1, above.right, below.right})};
    if (run.left >= run.right) run = {};
  }
  return inner;
}

// Each row is drawn as up to three runs: pen, brush, pen. The runs do not overlap, so a pixel is
// not mixed twice.
void DrawSilhouettes(HDC context, const Silhouette& outer, const Silhouette& inner) {
  Canvas canvas(context);
  const Paint brush = BrushPaint(context);
  const Paint pen = PenPaint(context);
  const RECT drawable = context->DrawableRegion().Bounds();
  const int bottom = std::min(outer.top + static_cast<int>(outer.rows.size()), drawable.bottom);
  for (int y = std::max(outer.top, drawable.top); y < bottom; ++y) {
    const Run whole = outer.Row(y);
    Run inside = inner.Row(y);
    // A row without an inside belongs wholly to the pen: the first run then reaches the right end,
    // and the other two are empty.
    if (inside.left >= inside.right) inside = {whole.right, whole.right};
    if (!pen.IsNull()) {
      canvas.Draw({whole.left, y, inside.left, y + 1}, pen);
      canvas.Draw({inside.right, y, whole.right, y + 1}, pen);
    }
    if (!brush.IsNull()) canvas.Draw({inside.left, y, inside.right, y + 1}, brush);
  }
}

// In logical coordinates. Without a pen a shape ends one pixel earlier at right and bottom.
std::optional<RECT> ShapeRect(HDC context, int left, int top, int right, int bottom) {
  if (!context) return std::nullopt;
  RECT rect{std::min(left, right), std::min(top, bottom), std::max(left, right),
            std::max(top, bottom)};
  if (context->state.pen->paint.isNull) {
    rect.right = Sum(rect.right, -1);
    rect.bottom = Sum(rect.bottom, -1);
  }
  return Canvas(context).ToPixels(rect);
}

void DrawRounded(HDC context, const RECT& rect, int cornerWidth, int cornerHeight) {
  // An outline depends on the rows next to it.
  const RECT drawable = context->DrawableRegion().Bounds();
  // Without a spare row at either end, WithoutOutline would take the cut at the edge of the
  // drawable area for the end of the shape and draw an outline there.
  const int top = drawable.top - 1;
  const int bottom = drawable.bottom + 1;
  const Silhouette outer = RoundedRect(rect, cornerWidth, cornerHeight, top, bottom);
  const PenObject& pen = *context->state.pen;
  if (pen.paint.isNull) {
    // Passing the same shape twice leaves nothing for the outline, so the brush fills all of it.
    DrawSilhouettes(context, outer, outer);
  } else if (pen.width == 1) {
    DrawSilhouettes(context, outer, WithoutOutline(outer));
  } else {
    // A wide outline is the space between two rounded rectangles. Corner sizes span both sides of
    // the ellipse, so they shrink by twice the pen: a corner of 20 with a pen of 3 leaves 14
    // inside, and a small one ends at 0, which is square.
    const int width = std::min(pen.width, static_cast<int>(kFarthest));
    DrawSilhouettes(context, outer,
                    RoundedRect(Inset(rect, width), std::max(cornerWidth - 2 * width, 0),
                                std::max(cornerHeight - 2 * width, 0), top, bottom));
  }
}

// The strips between a rectangle and its inside.
void DrawFrame(Canvas& canvas, const RECT& outer, const RECT& inner, const Paint& paint) {
  // A frame thicker than half the rectangle has no inside; one 5 wide with a frame of 3 is simply
  // filled.
  if (IsEmpty(inner)) {
    canvas.Draw(outer, paint);
    return;
  }
  // The top and bottom strips take the corners, and the side strips only the rows between. Drawing
  // a corner twice would show with a paint that depends on what is already there, such as an
  // inverting one.
  canvas.Draw({outer.left, outer.top, outer.right, inner.top}, paint);
  canvas.Draw({outer.left, inner.top, inner.left, inner.bottom}, paint);
  canvas.Draw({inner.right, inner.top, outer.right, inner.bottom}, paint);
  canvas.Draw({outer.left, inner.bottom, outer.right, outer.bottom}, paint);
}

}  // namespace

void Platform::PaintRegion(Canvas& canvas, const Region& region, const Paint& paint) {
  if (paint.IsNull()) return;
  for (const pixman_box32_t& box : region.Boxes()) canvas.Draw(ToRect(box), paint);
}

int FillRect(HDC context, const RECT* rect, HBRUSH handle) {
  const auto brush = FindBrush(handle);
  if (!context || !rect || !brush) return 0;
  // Always copies, whatever mix mode the context has, as FrameRect does too; FrameRgn uses the
  // context's mode.
  const Paint paint(context, brush->paint, R2_COPYPEN);
  Canvas canvas(context);
  if (!paint.IsNull()) canvas.Draw(canvas.ToPixels(*rect), paint);
  // Valid arguments count as success even if the brush paints nothing.
  return 1;
}

int FrameRect(HDC context, const RECT* rect, HBRUSH handle) {
  const auto brush = FindBrush(handle);
  if (!context || !rect || !brush) return 0;
  const Paint paint(context, brush->paint, R2_COPYPEN);
  Canvas canvas(context);
  const RECT outer = canvas.ToPixels(*rect);
  if (!paint.IsNull() && !IsEmpty(outer)) DrawFrame(canvas, outer, Inset(outer, 1), paint);
  return 1;
}

BOOL Rectangle(HDC context, int left, int top, int right, int bottom) {
  const auto rect = ShapeRect(context, left, top, right, bottom);
  if (!rect) return FALSE;
  Canvas canvas(context);
  // Stays the whole rectangle without a pen, so that the brush then covers all of it.
  RECT inner = *rect;
  if (const Paint pen = PenPaint(context); !pen.IsNull() && !IsEmpty(*rect)) {
    inner = Inset(*rect, context->state.pen->width);
    DrawFrame(canvas, *rect, inner, pen);
  }
  if (const Paint brush = BrushPaint(context); !brush.IsNull()) canvas.Draw(inner, brush);
  return TRUE;
}

BOOL Ellipse(HDC context, int left, int top, int right, int bottom) {
  auto rect = ShapeRect(context, left, top, right, bottom);
  if (!rect) return FALSE;
  if (context->state.pen->IsGeometric()) {
    // The outline of such a pen keeps inside the ellipse, clear of its first column and row.
    ++rect->left;
    ++rect->top;
  }
  // Corners as large as the rectangle itself meet in the middle, which makes the shape an ellipse.
  DrawRounded(context, *rect, rect->right - rect->left, rect->bottom - rect->top);
  return TRUE;
}

BOOL RoundRect(HDC context, int left, int top, int right, int bottom, int width, int height) {
  const auto rect = ShapeRect(context, left, top, right, bottom);
  if (!rect) return FALSE;
  // A corner's size counts steps between pixels, one less than it has pixels.
  width = std::abs(Sum(width, 0));
  height = std::abs(Sum(height, 0));
  // Zero must stay zero for square corners. Any other size gains one: 1 becomes 2, the smallest
  // width that RoundedRect rounds.
  DrawRounded(context, *rect, width ? width + 1 : 0, height ? height + 1 : 0);
  return TRUE;
}

BOOL PaintRgn(HDC context, HRGN region) {
  if (!context || !region) return FALSE;
  Canvas canvas(context);
  const POINT offset = canvas.Offset();
  // A copy, because Offset would otherwise move the region that the handle stands for.
  Region pixels = region->region;
  PaintRegion(canvas, pixels.Offset(offset.x, offset.y), BrushPaint(context));
  return TRUE;
}

BOOL FrameRgn(HDC context, HRGN region, HBRUSH handle, int width, int height) {
  const auto brush = FindBrush(handle);
  if (!context || !region || !brush || width <= 0 || height <= 0) return FALSE;
  // The frame is what lies within reach of the outside.
  const auto grown = [width, height](const RECT& rect) {
    return RECT{Sum(rect.left, -std::int64_t{width}), Sum(rect.top, -std::int64_t{height}),
                Sum(rect.right, width), Sum(rect.bottom, height)};
  };
  // A rim around the bounds, along with the dents and holes of the region itself, all count as
  // outside.
  Region outside(grown(region->region.Bounds()));
  outside.Subtract(region->region);
  std::vector<pixman_box32_t> reach;
  // Growing every outside box by the frame's size covers all that it can reach. For a region from
  // 0 to 10 and a width of 2, the box left of it, from -2 to 0, grows to -4 to 2.
  for (const pixman_box32_t& box : outside.Boxes()) {
    const RECT near = grown(ToRect(box));
    reach.push_back({near.left, near.top, near.right, near.bottom});
  }
  Canvas canvas(context);
  const POINT offset = canvas.Offset();
  Region frame(reach);
  // Cutting with the region keeps the frame within it, here columns 0 to 2. This comes before the
  // offset because the region is still in logical coordinates.
  frame.Intersect(region->region).Offset(offset.x, offset.y);
  PaintRegion(canvas, frame, Paint(context, brush->paint, context->state.mixMode));
  return TRUE;
}

COLORREF GetPixel(HDC context, int x, int y) {
  if (!context) return CLR_INVALID;
  const POINT point = Canvas(context).ToPixel(x, y);
  // Must come before Load, which does not check the coordinates it is given.
  if (!context->DrawableRegion().Contains(point)) return CLR_INVALID;
  std::uint32_t pixel = 0;
  context->GetPixels().Load(point.x, point.y, 1, &pixel);
  return ColorOf(pixel);
}

// Region objects, and the clips made of them.
#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/Polygon.h"

using namespace Platform;

namespace {

// Further out no polygon is followed, since it costs time and memory row by row.
constexpr RECT kPolygonSpace{-(1 << 19), -(1 << 19), 1 << 19, 1 << 19};

HRGN MakeRegion(Region region) {
  auto object = std::make_shared<RegionObject>();
  object->region = std::move(region);
  return Adopt(std::move(object));
}

// Corners in any order.
Region RectRegion(int left, int top, int right, int bottom) {
  return Region(Moved(
      {std::min(left, right), std::min(top, bottom), std::max(left, right), std::max(top, bottom)},
      {}));
}

}  // namespace

Region& Platform::RegionOf(HRGN handle) { return handle->region; }

// Counts boxes, not outlines: an L needs two boxes and is complex, just like two separate
// rectangles.
int Platform::KindOf(const Region& region) {
  const std::size_t boxes = region.Boxes().size();
  return boxes == 0 ? NULLREGION : boxes == 1 ? SIMPLEREGION : COMPLEXREGION;
}

HRGN CreateRectRgn(int left, int top, int right, int bottom) {
  return MakeRegion(RectRegion(left, top, right, bottom));
}

// Two points pass the check but enclose nothing, so they give a handle to an empty region, not
// null. A mode other than WINDING counts as alternate.
HRGN CreatePolygonRgn(const POINT* points, int count, int mode) {
  if (!points || count < 2) return nullptr;
  std::vector<CornerPoint> corners;
  for (const POINT& point : std::span(points, static_cast<std::size_t>(count))) {
    corners.push_back({static_cast<double>(point.x), static_cast<double>(point.y)});
  }
  return MakeRegion(PolygonRegion(corners, kPolygonSpace,
                                  mode == WINDING ? Inside::kWinding : Inside::kAlternate));
}

BOOL SetRectRgn(HRGN region, int left, int top, int right, int bottom) {
  if (!region) return FALSE;
  region->region = RectRegion(left, top, right, bottom);
  return TRUE;
}

int CombineRgn(HRGN result, HRGN a, HRGN b, int mode) {
  if (!result || !a || (!b && mode != RGN_COPY)) return ERROR;
  // Works on a copy, so `result` may be the same handle as `a` or `b`, and an unknown mode leaves
  // it unchanged.
  Region combined = a->region;
  switch (mode) {
    case RGN_AND:
      combined.Intersect(b->region);
      break;
    case RGN_OR:
      combined.Unite(b->region);
      break;
    case RGN_XOR:
      // What only `a` has, joined with what only `b` has. `b` is copied first because Subtract
      // changes its object, and `a->region` still holds the operand since only `combined` was cut.
      combined.Subtract(b->region).Unite(Region(b->region).Subtract(a->region));
      break;
    case RGN_DIFF:
      combined.Subtract(b->region);
      break;
    case RGN_COPY:
      break;
    default:
      return ERROR;
  }
  result->region = std::move(combined);
  return KindOf(result->region);
}

int OffsetRgn(HRGN region, int dx, int dy) {
  return region ? KindOf(region->region.Offset(dx, dy)) : ERROR;
}

int GetRgnBox(HRGN region, RECT* box) {
  if (!region || !box) return ERROR;
  *box = region->region.Bounds();
  return KindOf(region->region);
}

BOOL PtInRegion(HRGN region, int x, int y) { return region && region->region.Contains({x, y}); }

// A null region takes the clip away, while an empty one stays as a clip that lets nothing through.
int SelectClipRgn(HDC context, HRGN region) {
  if (!context) return ERROR;
  context->ForgetDrawableRegion();
  if (!region) {
    context->state.clip.reset();
    return SIMPLEREGION;
  }
  context->state.clip = region->region;
  return KindOf(region->region);
}

// Answers -1 for a missing handle, 0 when there is no clip, with the region left as it was, and 1
// when the clip was written to it.
int GetClipRgn(HDC context, HRGN region) {
  if (!context || !region) return -1;
  if (!context->state.clip) return 0;
  region->region = *context->state.clip;
  return 1;
}

int IntersectClipRect(HDC context, int left, int top, int right, int bottom) {
  if (!context) return ERROR;
  const POINT origin = context->state.windowOrigin;
  Region clip = RectRegion(left, top, right, bottom);
  // The clip is kept without the window origin: with an origin of 100, a left side of 120 is
  // stored as 20. Widening to 64 bits first lets even the lowest int be negated.
  clip.Offset(Sum(0, -std::int64_t{origin.x}), Sum(0, -std::int64_t{origin.y}));
  // Without an earlier clip the rectangle alone becomes the clip. The old clip can only shrink
  // here, never grow.
  if (context->state.clip) clip.Intersect(*context->state.clip);
  context->state.clip = std::move(clip);
  context->ForgetDrawableRegion();
  return KindOf(*context->state.clip);
}

int GetClipBox(HDC context, RECT* box) {
  if (!context || !box) return ERROR;
  const Region& drawable = context->DrawableRegion();
  const RECT pixels = drawable.Bounds();
  // Leads from pixels back to logical coordinates: with a window origin of 5 and a context origin
  // of 10, pixel 30 is answered as 25. An empty region gives a box of zeros, not a shifted one.
  const int dx = context->state.windowOrigin.x - context->origin.x;
  const int dy = context->state.windowOrigin.y - context->origin.y;
  *box = drawable.IsEmpty()
             ? RECT{}
             : RECT{pixels.left + dx, pixels.top + dy, pixels.right + dx, pixels.bottom + dy};
  return KindOf(drawable);
}

/*
 * Wraps a GDI region handle as a value: each object creates its own handle and deletes it in the
 * destructor, and copying copies the pixels. The set operations go through Combine, and the shapes
 * are built as polygons that SetPolygon copies into the existing handle. The handle therefore
 * stays the same for the object's whole life.
 */
#include "framework/draw/CRegion.h"

#include <iterator>

#include "framework/foundation/CException.h"
#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

// Serves calls that return a region kind as well as those that return a BOOL, because 0 means
// failure in both. An empty result is NULLREGION, which is 1, and passes.
void Check(int result) { CSystemError::Check(result, CSystemError::kOutOfMemory); }

}  // namespace

CRegion::CRegion(std::int32_t left, std::int32_t top, std::int32_t right, std::int32_t bottom)
    : handle_(CreateRectRgn(left, top, right, bottom)) {
  CSystemError::ThrowIfNoMemory(handle_);
}

CRegion::CRegion(const CRect& rect) : CRegion(rect.left, rect.top, rect.right, rect.bottom) {}

// CombineRgn needs an existing region to write to, so an empty one is made first. Once that
// constructor has finished, the destructor frees the handle even if the copy throws.
CRegion::CRegion(const CRegion& other) : CRegion() { *this = other; }

CRegion::CRegion(const Builder& build, const CRegion& a, const CRegion& b) : CRegion() {
  build(a, b, *this);
}

CRegion::~CRegion() { DeleteObject(handle_); }

CRegion& CRegion::operator=(const CRegion& other) {
  if (this != &other) Check(CombineRgn(handle_, other.handle_, nullptr, RGN_COPY));
  return *this;
}

void CRegion::SetRect(std::int32_t left, std::int32_t top, std::int32_t right,
                      std::int32_t bottom) {
  Check(SetRectRgn(handle_, left, top, right, bottom));
}

bool CRegion::IsEmpty() const {
  RECT box;
  return GetRgnBox(handle_, &box) == NULLREGION;
}

CRect CRegion::GetBounds() const {
  RECT box{};
  GetRgnBox(handle_, &box);
  return ToCRect(box);
}

bool CRegion::Contains(const CPoint& point) const { return PtInRegion(handle_, point.x, point.y); }

void CRegion::Offset(std::int32_t dx, std::int32_t dy) { Check(OffsetRgn(handle_, dx, dy)); }

bool CRegion::Combine(const CRegion& other, int mode, CRegion& result) const {
  const int kind = CombineRgn(result.handle_, handle_, other.handle_, mode);
  Check(kind);
  return kind != NULLREGION;
}

bool CRegion::Union(const CRegion& other, CRegion& result) const {
  return Combine(other, RGN_OR, result);
}
bool CRegion::Intersect(const CRegion& other, CRegion& result) const {
  return Combine(other, RGN_AND, result);
}
bool CRegion::Subtract(const CRegion& other, CRegion& result) const {
  return Combine(other, RGN_DIFF, result);
}
bool CRegion::Xor(const CRegion& other, CRegion& result) const {
  return Combine(other, RGN_XOR, result);
}

void CRegion::SetPolygon(const POINT* points, int count) {
  // Clearing first means that a polygon the system refuses to create leaves an empty region, not
  // the old shape.
  Clear();
  const HRGN polygon = CreatePolygonRgn(points, count, ALTERNATE);
  if (!polygon) return;
  const int copied = CombineRgn(handle_, polygon, nullptr, RGN_COPY);
  // The temporary polygon is deleted before the check, which may throw and would leak it.
  DeleteObject(polygon);
  Check(copied);
}

// The system leaves out a polygon's right and bottom edges: sides there lie one pixel further out.
void CRegion::SetTriangle(const CRect& rect, std::int32_t corner) {
  const auto [l, t, r, b] = rect;
  // For {0, 0, 8, 8}, corner 2 gives (0, 8), (9, 8) and (0, -1): the slanted side is moved out by
  // one pixel.
  const POINT corners[][3] = {{{l, t}, {r, t}, {l, b}},
                              {{r, t}, {l, t}, {r, b}},
                              {{l, b}, {r + 1, b}, {l, t - 1}},
                              {{r, b}, {l - 1, b}, {r, t - 1}}};
  if (corner < 0 || corner >= std::ssize(corners)) return Clear();
  SetPolygon(corners[corner], 3);
}

void CRegion::SetArrow(const CPoint& point, std::int32_t size, std::int32_t shape) {
  const auto [x, y] = point;
  const std::int32_t s = size;
  // Size 3 at (10, 10) with shape 1 gives (10, 10), (7, 13), (14, 13) and (11, 10), so the tip is
  // one pixel wide. Shapes that need only three corners repeat the first.
  const POINT shapes[][4] = {
      {{x, y}, {x + s, y - s}, {x + s, y + s}, {x, y}},
      {{x, y}, {x - s, y + s}, {x + s + 1, y + s}, {x + 1, y}},
      {{x + 1, y}, {x - s + 1, y - s}, {x - s + 1, y + s}, {x + 1, y}},
      {{x + 1, y + 1}, {x - s + 1, y - s + 1}, {x + s, y - s + 1}, {x, y + 1}},
      {{x, y}, {x + s, y}, {x, y + s}, {x, y}},
      {{x, y}, {x - s, y}, {x, y + s}, {x, y}},
      {{x, y}, {x - s - 1, y}, {x, y - s - 1}, {x, y}},
      {{x, y}, {x + s + 1, y}, {x, y - s - 1}, {x, y}}};
  if (shape < 0 || shape >= std::ssize(shapes)) return Clear();
  SetPolygon(shapes[shape], 4);
}

void CRegion::SetFrame(const CRect& outer, const CRect& inner) {
  SetRect(outer);
  Subtract(CRegion(inner), *this);
}

void CRegion::AlignTo(const CPoint& p, double fractionX, double fractionY, Rounding round) {
  const CRect box = GetBounds();
  // Bounds from 2 with width 5 and fraction 0.5 give 4.5; rounded down to 4, a target of 10 moves
  // the region by 6.
  const auto x = static_cast<std::int32_t>(round(box.left + box.GetWidth() * fractionX));
  const auto y = static_cast<std::int32_t>(round(box.top + box.GetHeight() * fractionY));
  Offset(p.x - x, p.y - y);
}

CRegion IntersectRegions(const CRegion& a, const CRegion& b) {
  CRegion common;
  a.Intersect(b, common);
  return common;
}

// Each edge is mapped by itself, so rectangles that share an edge still share it afterwards. From
// 0..100 to 10..60, edge 30 becomes 25. An empty `from` sends both edges to the start of `to`.
// `rect` must not be the same object as `from` or `to`, which are read again after its left edge
// has changed.
void MapRect(CRect& rect, const CRect& from, const CRect& to, Rounding round) {
  const auto map = [round](std::int32_t& value, std::int32_t fromStart, std::int32_t fromSize,
                           std::int32_t toStart, std::int32_t toSize) {
    const double scale = fromSize ? static_cast<double>(toSize) / fromSize : 0;
    value = static_cast<std::int32_t>(round((value - fromStart) * scale + toStart));
  };
  map(rect.left, from.left, from.GetWidth(), to.left, to.GetWidth());
  map(rect.right, from.left, from.GetWidth(), to.left, to.GetWidth());
  map(rect.top, from.top, from.GetHeight(), to.top, to.GetHeight());
  map(rect.bottom, from.top, from.GetHeight(), to.top, to.GetHeight());
}

}  // namespace Vantor

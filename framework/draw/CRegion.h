// Any set of pixels: what has to be drawn, what may be drawn on, where a view can be hit.
//
// A region is a value. Operations that the system refuses raise CSystemError 14 (out of memory).
#pragma once

#include <cstdint>
#include <functional>

#include "framework/foundation/Geometry.h"
#include "platform/Types.h"

namespace Vantor {

// How a product of a length and a fraction becomes a whole number: RoundNearest or Floor, for
// instance, or KeepFraction. What is left of a fraction afterwards is cut off.
using Rounding = double (*)(double);
inline double KeepFraction(double x) { return x; }

class CRegion {
 public:
  // Fills an empty region from two others.
  using Builder = std::function<void(const CRegion& a, const CRegion& b, CRegion& result)>;

  CRegion() : CRegion(0, 0, 0, 0) {}
  CRegion(std::int32_t left, std::int32_t top, std::int32_t right, std::int32_t bottom);
  CRegion(const CRect& rect);  // NOLINT: a rectangle is a region
  CRegion(const CRegion& other);
  CRegion(const Builder& build, const CRegion& a, const CRegion& b);
  ~CRegion();
  CRegion& operator=(const CRegion& other);

  void Clear() { SetRect(0, 0, 0, 0); }
  void SetRect(const CRect& rect) { SetRect(rect.left, rect.top, rect.right, rect.bottom); }
  void SetRect(std::int32_t left, std::int32_t top, std::int32_t right, std::int32_t bottom);

  bool IsEmpty() const;
  CRect GetBounds() const;  // all zero for an empty region
  bool Contains(const CPoint& point) const;
  void Offset(std::int32_t dx, std::int32_t dy);

  // Each puts its answer into `result`, which may be either operand, and tells whether any pixel is
  // in it.
  bool Union(const CRegion& other, CRegion& result) const;
  bool Intersect(const CRegion& other, CRegion& result) const;
  bool Subtract(const CRegion& other, CRegion& result) const;
  bool Xor(const CRegion& other, CRegion& result) const;

  // Small shapes. A triangle's right angle lies in corner 0 top left, 1 top right, 2 bottom left or
  // 3 bottom right. An arrow points 0 left, 1 up, 2 right or 3 down with its apex at the point; 4
  // to 7 are corner triangles, clockwise from the top left. Anything else gives an empty region.
  void SetTriangle(const CRect& rect, std::int32_t corner);
  void SetArrow(const CPoint& point, std::int32_t size, std::int32_t shape);
  void SetFrame(const CRect& outer, const CRect& inner);

  // Moves the region so that the point at the given fractions of its bounds comes to lie on `p`.
  void AlignTo(const CPoint& p, double fractionX, double fractionY, Rounding round);

  HRGN GetHandle() const { return handle_; }

 private:
  bool Combine(const CRegion& other, int mode, CRegion& result) const;
  void SetPolygon(const POINT* points, int count);

  HRGN handle_;  // never null
};

CRegion IntersectRegions(const CRegion& a, const CRegion& b);

// Moves and scales a rectangle as `from` is moved and scaled to `to`.
void MapRect(CRect& rect, const CRect& from, const CRect& to, Rounding round);

}  // namespace Vantor

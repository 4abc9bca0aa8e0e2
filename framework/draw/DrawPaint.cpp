/*
 * Turns a paint into GDI brushes and pens and sets up a context to draw with them. Description
 * translates the paint into a LOGBRUSH, from which MakeBrush and MakeGeometricPen create their
 * objects; if that fails, each tries again with the plain foreground colour. The caller owns the
 * result, which may still be null if the second try fails too. A pattern's colours come from the
 * context, so SelectPaint or SelectPaintColors belongs before the drawing.
 */
#include "framework/draw/DrawPaint.h"

#include <iterator>

#include "platform/Drawing.h"

namespace Vantor {
namespace {

constexpr DWORD kGeometricPen = PS_GEOMETRIC | PS_JOIN_MITER | PS_ENDCAP_SQUARE | PS_INSIDEFRAME;

// A paint as the system wants it described. The system copies the pattern into what it makes of it.
class Description {
 public:
  // Starts as a solid brush and becomes a pattern only once there is a bitmap, so a failed
  // CreateBitmap leaves the foreground colour. A picture wins over the pattern. Its handle is
  // borrowed from the paint, while a bitmap made here lives as long as this object, which must
  // therefore outlast the call that uses Get().
  explicit Description(const DrawPaint& paint) : brush_{BS_SOLID, PackRGB(paint.foreground), 0} {
    if (paint.IsPlain()) return;
    HBITMAP bitmap = paint.image.GetHandle();
    if (!bitmap) {
      pattern_.reset(CreateBitmap(8, 8, 1, 1, paint.pattern.ToBitmapBits().data()));
      bitmap = pattern_.get();
    }
    if (!bitmap) return;
    brush_.lbStyle = BS_PATTERN;
    brush_.lbHatch = reinterpret_cast<ULONG_PTR>(bitmap);
  }

  const LOGBRUSH* Get() const { return &brush_; }

 private:
  OwnedObject<HBITMAP> pattern_;
  LOGBRUSH brush_;
};

}  // namespace

int TransferModeToROP2(std::int32_t mode) {
  constexpr int kModes[] = {R2_COPYPEN,    R2_MERGEPEN,    R2_NOTXORPEN, R2_MERGENOTPEN,
                            R2_NOTCOPYPEN, R2_MERGENOTPEN, R2_XORPEN,    R2_MERGEPEN};
  // Mode 2 gives R2_NOTXORPEN; -1 and 8 lie outside the table and copy.
  return mode >= 0 && mode < std::ssize(kModes) ? kModes[mode] : R2_COPYPEN;
}

void ObjectDeleter::operator()(void* object) const { DeleteObject(object); }

OwnedObject<HBRUSH> MakeBrush(const DrawPaint& paint) {
  OwnedObject<HBRUSH> brush(CreateBrushIndirect(Description(paint).Get()));
  if (!brush) brush.reset(CreateSolidBrush(PackRGB(paint.foreground)));
  return brush;
}

OwnedObject<HPEN> MakeGeometricPen(const DrawPaint& paint, std::int32_t width) {
  const auto make = [width](const Description& description) {
    return ExtCreatePen(kGeometricPen, static_cast<DWORD>(width), description.Get(), 0, nullptr);
  };
  OwnedObject<HPEN> pen(make(Description(paint)));
  if (!pen) {
    DrawPaint plain;
    plain.foreground = paint.foreground;
    pen.reset(make(Description(plain)));
  }
  return pen;
}

void SelectPaintColors(HDC context, const DrawPaint& paint) {
  // GDI paints a one-bit pattern in the context's text and background colours, not in any of the
  // brush's own.
  SetTextColor(context, PackRGB(paint.foreground));
  SetBkColor(context, PackRGB(paint.background));
}

void SelectPaint(HDC context, const DrawPaint& paint) {
  SelectPaintColors(context, paint);
  SetROP2(context, TransferModeToROP2(paint.mode));
  SetBkMode(context, OPAQUE);
}

}  // namespace Vantor

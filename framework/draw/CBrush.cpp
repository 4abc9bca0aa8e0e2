/*
 * Builds a paint's brush and matching thin pen once, in a record that is never changed afterwards,
 * so that copies of a CBrush can share it. Changing the colour therefore swaps in a new record.
 * The two Select methods put the handles and then the paint's settings into a port's context and
 * return that context, ready for drawing.
 */
#include "framework/draw/CBrush.h"

#include "framework/draw/CPen.h"
#include "framework/draw/CSystemPort.h"
#include "framework/draw/DrawPaint.h"
#include "platform/Drawing.h"

namespace Vantor {

struct CBrush::Record {
  DrawPaint paint;
  OwnedObject<HBRUSH> brush;
  OwnedObject<HPEN> pen;  // one pixel of the same paint, which outlines what the brush fills

  explicit Record(const DrawPaint& paint)
      : paint(paint), brush(MakeBrush(paint)), pen(MakeGeometricPen(paint, 1)) {}
};

CBrush::CBrush(std::int32_t mode) : CBrush(CColor(0, 0, 0), mode) {}

CBrush::CBrush(const CColor& color, std::int32_t mode)
    : record_(std::make_shared<Record>(DrawPaint(color, mode))) {}

CBrush::CBrush(const CPattern& pattern, std::int32_t mode)
    : record_(std::make_shared<Record>(DrawPaint(pattern, mode))) {}

CBrush::CBrush(const CBitmap& image, std::int32_t mode)
    : record_(std::make_shared<Record>(DrawPaint(image, mode))) {}

void CBrush::SetColor(const CColor& color) {
  // The rest of the paint, such as mode or pattern, is kept. Other brushes that share the old
  // record keep their colour, and the old handles live until the last of them lets go.
  DrawPaint paint = record_->paint;
  paint.foreground = color;
  record_ = std::make_shared<Record>(paint);
}

CColor CBrush::GetColor() const { return record_->paint.foreground; }
std::int32_t CBrush::GetMode() const { return record_->paint.mode; }
HBRUSH CBrush::GetHandle() const { return record_->brush.get(); }

HDC CBrush::Select(const CSystemPort& port) const {
  const HDC context = port.GetDC();
  SelectObject(context, record_->brush.get());
  SelectObject(context, record_->pen.get());
  SelectPaint(context, record_->paint);
  return context;
}

HDC CBrush::SelectWithPen(const CSystemPort& port, const CPen& pen) const {
  const HDC context = port.GetDC();
  SelectObject(context, record_->brush.get());
  SelectObject(context, pen.GetHandle());
  SelectPaint(context, record_->paint);
  // Patterns are drawn in the context's two colours, and there is only one pair of them.
  if (!record_->paint.IsPatterned() && pen.IsPatterned()) {
    // A patterned brush keeps its own colours even against a patterned pen. Only a brush without a
    // pattern can spare the pair, and this must follow SelectPaint, which would otherwise have the
    // last word on the context.
    SelectPaintColors(context, pen.GetPaint());
  }
  return context;
}

}  // namespace Vantor

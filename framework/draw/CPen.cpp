/*
 * Keeps a pen as a shared record of paint and size, together with the system pen and brush made
 * from them. The drawing constructors and the setters end in Rebuild, so the handles match the
 * record when they return. Setters go through Own first, which detaches the record from other
 * pens. Select puts the pen into a port's context.
 */
#include "framework/draw/CPen.h"

#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/draw/DrawPaint.h"
#include "platform/Drawing.h"

namespace Vantor {

struct CPen::Record {
  DrawPaint paint;
  std::int32_t width = 1;
  std::int32_t height = 1;
  bool isThin = false;
  OwnedObject<HPEN> pen;
  OwnedObject<HBRUSH> brush;

  Record() = default;
  // Leaves both handles empty; Rebuild must follow.
  Record(const DrawPaint& paint, std::int32_t width, std::int32_t height)
      : paint(paint), width(width), height(height < 0 ? width : height) {}
};

CPen::CPen(std::int32_t width, std::int32_t height, std::int32_t mode)
    : CPen(CColor(0, 0, 0), width, height, mode) {}

CPen::CPen(const CColor& color, std::int32_t width, std::int32_t height, std::int32_t mode)
    : record_(std::make_shared<Record>(DrawPaint(color, mode), width, height)) {
  Rebuild();
}

CPen::CPen(const CPattern& pattern, std::int32_t width, std::int32_t height, std::int32_t mode)
    : record_(std::make_shared<Record>(DrawPaint(pattern, mode), width, height)) {
  Rebuild();
}

CPen::CPen(const CBitmap& image, std::int32_t width, std::int32_t height, std::int32_t mode)
    : record_(std::make_shared<Record>(DrawPaint(image, mode), width, height)) {
  Rebuild();
}

// While other pens share the record, gives this one a new record with the same paint and sizes but
// no handles, so the caller must go on to Rebuild. A record held alone is changed in place.
CPen::Record& CPen::Own() {
  if (record_.use_count() > 1) {
    record_ = std::make_shared<Record>(record_->paint, record_->width, record_->height);
  }
  return *record_;
}

// Replaces the handles in place, so the record must be this pen's alone. Only the width shapes the
// system pen; the height is merely kept.
void CPen::Rebuild() {
  Record& record = *record_;
  record.isThin = record.paint.IsPlain() && record.width <= 1;
  if (record.isThin) {
    record.pen.reset(CreatePen(PS_SOLID, record.width, PackRGB(record.paint.foreground)));
  } else {
    // A width of 0 is one pixel to CreatePen; here it is raised to 1 to match.
    record.pen = MakeGeometricPen(record.paint, std::max(record.width, 1));
  }
  record.brush = MakeBrush(record.paint);
}

void CPen::SetColor(const CColor& color) {
  Own().paint.foreground = color;
  Rebuild();
}

void CPen::SetPattern(const CPattern& pattern) {
  Own().paint.pattern = pattern;
  Rebuild();
}

void CPen::SetSize(std::int32_t width, std::int32_t height) {
  Record& record = Own();
  record.width = width;
  record.height = height < 0 ? width : height;
  Rebuild();
}

CColor CPen::GetColor() const { return record_->paint.foreground; }
std::int32_t CPen::GetWidth() const { return record_->width; }
std::int32_t CPen::GetHeight() const { return record_->height; }
std::int32_t CPen::GetMode() const { return record_->paint.mode; }
bool CPen::IsThin() const { return record_->isThin; }
bool CPen::IsPatterned() const { return record_->paint.IsPatterned(); }
HPEN CPen::GetHandle() const { return record_->pen.get(); }
HBRUSH CPen::GetBrushHandle() const { return record_->brush.get(); }
const DrawPaint& CPen::GetPaint() const { return record_->paint; }

HDC CPen::Select(const CSystemPort& port) const {
  const HDC context = port.GetDC();
  // Without the empty brush, shapes would be filled with whatever brush the context held.
  SelectObject(context, GetStockObject(NULL_BRUSH));
  SelectObject(context, record_->pen.get());
  SelectPaint(context, record_->paint);
  return context;
}

}  // namespace Vantor

/*
 * Draws lines, shapes and borders through a GDI device context that GetDC supplies. Callers use
 * local coordinates; the context's window origin maps them to device ones, while clips and update
 * regions are converted here because GDI keeps those in device units. Setting a brush, pen or font
 * selects it into the context and remembers it in a member, which the drawing methods read
 * afterwards. Shapes first pass through SelectForShape, and borders are broken down into filled
 * rectangles or a region.
 */
#include "framework/draw/CSystemPort.h"

#include <algorithm>
#include <cmath>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constexpr COLORREF kBlack = PackRGB(CColor(0, 0, 0));
constexpr COLORREF kWhite = PackRGB(CColor(255, 255, 255));

// The system leaves out the last pixel of thin lines: they are drawn one pixel further, along the
// longer of the two directions, and along the other when it is at least half as long.
CPoint ExtendLine(const CPoint& from, const CPoint& to) {
  // From (0, 0) to (10, 4) the end becomes (11, 4), as 2 * 4 is below 10; to (10, 5) it becomes
  // (11, 6). The differences are 64 bits wide so that distant points cannot overflow.
  const std::int64_t dx = std::int64_t{to.x} - from.x;
  const std::int64_t dy = std::int64_t{to.y} - from.y;
  const auto getStep = [](std::int64_t along, std::int64_t other) {
    return 2 * std::abs(along) < std::abs(other) ? 0 : (along > 0) - (along < 0);
  };
  return to + CPoint{getStep(dx, dy), getStep(dy, dx)};
}

// Filling a rectangle knows no mix mode; painting a region does.
void PaintRectangle(HDC context, const CRect& rect, HBRUSH brush, std::int32_t mode) {
  // Only the first branch uses `brush`. PaintRgn takes the brush and mix mode that are selected in
  // the context, so the caller must have selected them.
  if (mode == 0) {
    const RECT area = ToRECT(rect);
    ::FillRect(context, &area, brush);
  } else {
    PaintRgn(context, CRegion(rect).GetHandle());
  }
}

}  // namespace

CSystemPort::CSystemPort() : background_(CColor(255, 255, 255)) {}

CRect CSystemPort::GetBounds() const {
  CRect bounds = GetPortRect();
  const CPoint origin = GetOrigin();
  bounds.Offset(origin.x, origin.y);
  return bounds;
}

// ---- Origin, clip and state ----

CPoint CSystemPort::GetOrigin() const {
  POINT origin{};
  if (!GetWindowOrgEx(GetDC(), &origin)) return {};
  return {origin.x, origin.y};
}

void CSystemPort::SetOrigin(const CPoint& origin) {
  SetWindowOrgEx(GetDC(), origin.x, origin.y, nullptr);
  // The pattern origin is held in device units and depends on the window origin, so it has to
  // follow each change.
  ResetPatternOrigin();
}

void CSystemPort::SetPatternOrigin(std::int32_t x, std::int32_t y) {
  const CPoint origin = GetOrigin();
  // Patterns repeat every 8 pixels, so only the remainder counts. The mask keeps it within 0 to 7
  // for negative values too: x = 3 with origin 10 gives -7, which becomes 1.
  SetBrushOrgEx(GetDC(), (x - origin.x) & 7, (y - origin.y) & 7, nullptr);
}

CRegion CSystemPort::GetClip() const {
  CRegion clip;
  // Only 1 means that a clip is set. With none, or on failure, the whole port counts as the clip.
  if (GetClipRgn(GetDC(), clip.GetHandle()) != 1) return GetBounds();
  DeviceToLocal(clip);
  return clip;
}

void CSystemPort::SetClip(const CRegion& clip) {
  CRegion device = clip;
  LocalToDevice(device);
  SelectClipRgn(GetDC(), device.GetHandle());  // a copy
}

void CSystemPort::GetOriginAndClip(CPoint& origin, CRegion& clip) const {
  origin = GetOrigin();
  clip = GetClip();
}

void CSystemPort::SetOriginAndClip(const CPoint& origin, const CRegion& clip) {
  // The origin must be set before the clip, because SetClip converts with the origin in force. The
  // qualified call uses this class's version whatever a derived class offers.
  CSystemPort::SetOrigin(origin);
  SetClip(clip);
}

void CSystemPort::ResetOriginAndClip() {
  ResetOrigin();
  ResetClip();
}

HDC CSystemPort::Reset() {
  ResetOriginAndClip();
  return ResetDrawState();
}

void CSystemPort::SaveDrawState(CDrawState& state) const {
  const HDC context = GetDC();
  POINT brushOrigin{};
  GetBrushOrgEx(context, &brushOrigin);
  // Only handles are stored, so the brush, pen and font must stay alive until the state is
  // restored. Origin and clip are not part of the state.
  state = {.brush = GetCurrentObject(context, OBJ_BRUSH),
           .pen = GetCurrentObject(context, OBJ_PEN),
           .font = GetCurrentObject(context, OBJ_FONT),
           .textColor = GetTextColor(context),
           .backgroundColor = GetBkColor(context),
           .brushOrigin = {brushOrigin.x, brushOrigin.y},
           .rop2 = GetROP2(context),
           .backgroundMode = GetBkMode(context)};
}

void CSystemPort::RestoreDrawState(const CDrawState& state) {
  const HDC context = GetDC();
  SetBrushOrgEx(context, state.brushOrigin.x, state.brushOrigin.y, nullptr);
  // This changes the context alone: brush_, pen_ and font_ keep what was last set through the
  // port.
  for (const HGDIOBJ object : {state.brush, state.pen, state.font}) SelectObject(context, object);
  SetTextColor(context, state.textColor);
  SetBkColor(context, state.backgroundColor);
  SetROP2(context, state.rop2);
  SetBkMode(context, state.backgroundMode);
}

HDC CSystemPort::ResetDrawState() {
  const HDC context = GetDC();
  ResetPatternOrigin();
  for (const int stock : {NULL_BRUSH, NULL_PEN, SYSTEM_FONT}) {
    // Selecting stock objects releases the port's former ones, which GDI will not properly delete
    // while they are selected.
    SelectObject(context, GetStockObject(stock));
  }
  SetTextColor(context, kBlack);
  SetBkColor(context, kWhite);
  SetROP2(context, R2_COPYPEN);
  SetBkMode(context, OPAQUE);
  return context;
}

// ---- Current resources ----

HDC CSystemPort::SetBrush(const CBrush& brush) {
  // The member is assigned after selecting, so it keeps its former value if Select throws.
  const HDC context = brush.Select(*this);
  brush_ = brush;
  return context;
}

HDC CSystemPort::SetPen(const CPen& pen) {
  const HDC context = pen.Select(*this);
  pen_ = pen;
  return context;
}

HDC CSystemPort::SetBrushAndPen(const CBrush& brush, const CPen& pen) {
  const HDC context = brush.SelectWithPen(*this, pen);
  brush_ = brush;
  pen_ = pen;
  return context;
}

HDC CSystemPort::SetBackground(const CBrush& brush) {
  // The context now has this brush selected, but brush_ is left alone: DrawRect tells the two
  // apart when it erases.
  const HDC context = brush.Select(*this);
  background_ = brush;
  return context;
}

HDC CSystemPort::SetFont(const CFont& font) {
  const HDC context = font.Select(*this);
  font_ = font;
  return context;
}

const CBrush& CSystemPort::InvertBrush() { return *CDrawTools::Get()->GetInvertBrush(); }

// ---- Lines ----

void CSystemPort::StrokeLine(std::int32_t x1, std::int32_t y1, std::int32_t x2, std::int32_t y2,
                             const CPen& pen) {
  const HDC context = SetPen(pen);
  // A line without length is painted as a rectangle of the pen's size around the point. A pen 3
  // wide at x = 10 covers 9 up to, but not including, 12.
  if (x1 == x2 && y1 == y2) {
    const std::int32_t left = x1 - pen_.GetWidth() / 2;
    const std::int32_t top = y1 - pen_.GetHeight() / 2;
    // The pen's brush is selected for the case where PaintRectangle paints a region.
    SelectObject(context, pen_.GetBrushHandle());
    PaintRectangle(context, {left, top, left + pen_.GetWidth(), top + pen_.GetHeight()},
                   pen_.GetBrushHandle(), pen_.GetMode());
    return;
  }
  const CPoint end = pen_.IsThin() ? ExtendLine({x1, y1}, {x2, y2}) : CPoint{x2, y2};
  // The move has to come after BeginPath to belong to the path, and StrokePath needs the path to
  // be closed off by EndPath.
  BeginPath(context);
  MoveToEx(context, x1, y1, nullptr);
  ::LineTo(context, end.x, end.y);
  EndPath(context);
  StrokePath(context);
}

void CSystemPort::DrawLine(const CPoint& from, const CPoint& to, const CPen& pen) {
  const CPoint end = to;  // `to` may be the location itself
  StrokeLine(from.x, from.y, end.x, end.y, pen);
  location_ = end;
}

// ---- Shapes ----

// Selects what a shape is drawn with. Null: nothing at all is to be drawn.
HDC CSystemPort::SelectForShape(const CBrush* fill, const CPen* frame, const CBrush* erase) {
  // `erase` counts only when there is neither fill nor frame.
  if (fill && frame) return SetBrushAndPen(*fill, *frame);
  if (fill) return SetBrush(*fill);
  if (frame) return SetPen(*frame);
  return erase ? SetBackground(*erase) : nullptr;
}

void CSystemPort::DrawRect(const CRect& rect, const CBrush* fill, const CPen* frame,
                           const CBrush* erase) {
  const HDC context = SelectForShape(fill, frame, erase);
  if (!context) return;
  if (frame) {
    // Rectangle draws the outline with the selected pen and the inside with the selected brush in
    // one call.
    Rectangle(context, rect.left, rect.top, rect.right, rect.bottom);
  } else {
    const CBrush& brush = fill ? brush_ : background_;
    PaintRectangle(context, rect, brush.GetHandle(), brush.GetMode());
  }
}

void CSystemPort::DrawOval(const CRect& rect, const CBrush* fill, const CPen* frame,
                           const CBrush* erase) {
  const HDC context = SelectForShape(fill, frame, erase);
  if (!context) return;
  // The system keeps the outline of all but thin pens clear of the box's first column and row.
  const std::int32_t grown = frame && pen_.IsThin() ? 0 : 1;
  // Without a frame pen_ is not consulted, since it may be left from earlier drawing; {0, 0, 10,
  // 10} is then passed as {-1, -1, 10, 10}.
  Ellipse(context, rect.left - grown, rect.top - grown, rect.right, rect.bottom);
}

void CSystemPort::DrawRoundRect(const CRect& rect, std::int32_t width, std::int32_t height,
                                const CBrush* fill, const CPen* frame, const CBrush* erase) {
  const HDC context = SelectForShape(fill, frame, erase);
  if (!context) return;
  width = std::max(width, 0);
  // A negative height asks for corners as high as they are wide. This must follow the limit on the
  // width, so that the height is not negative either.
  if (height < 0) height = width;
  // The system counts the steps between a corner's pixels.
  RoundRect(context, rect.left, rect.top, rect.right, rect.bottom, std::max(width - 1, 0),
            std::max(height - 1, 0));
}

void CSystemPort::DrawRegion(const CRegion& region, const CBrush* fill, const CPen* frame,
                             const CBrush* erase) {
  const HDC context = SelectForShape(fill, frame, erase);
  if (!context) return;
  // The inside comes first so that the frame lies on top. FrameRgn is given the pen's brush and
  // size directly and does not use the selected pen.
  if (fill || !frame) PaintRgn(context, region.GetHandle());
  if (frame) {
    FrameRgn(context, region.GetHandle(), pen_.GetBrushHandle(), pen_.GetWidth(), pen_.GetHeight());
  }
}

// ---- Borders ----

void CSystemPort::FillBorder(const CRect& rect, const CRect& insets, const CBrush* left,
                             const CBrush* topLeft, const CBrush* top, const CBrush* topRight,
                             const CBrush* right, const CBrush* bottomRight, const CBrush* bottom,
                             const CBrush* bottomLeft) {
  const auto [l, t, r, b] = rect;
  // The eight pieces meet without overlapping, so their order does not matter. With the inner
  // rectangle {2, 2, 18, 18} in {0, 0, 20, 20}, the top is {2, 0, 18, 2} and the top right {18, 0,
  // 20, 2}. A null brush leaves its piece as it was.
  const CRect in = ShrinkBy(rect, insets);
  const struct {
    const CBrush* brush;
    CRect piece;
  } pieces[] = {
      {left, {l, in.top, in.left, in.bottom}},     {topLeft, {l, t, in.left, in.top}},
      {top, {in.left, t, in.right, in.top}},       {topRight, {in.right, t, r, in.top}},
      {right, {in.right, in.top, r, in.bottom}},   {bottomRight, {in.right, in.bottom, r, b}},
      {bottom, {in.left, in.bottom, in.right, b}}, {bottomLeft, {l, in.bottom, in.left, b}}};
  for (const auto& [brush, piece] : pieces) {
    if (brush) FillRect(piece, *brush);
  }
}

void CSystemPort::FillEdges(const CRect& rect, const CRect& insets, const CBrush* left,
                            const CBrush* top, const CBrush* right, const CBrush* bottom,
                            bool topLeftLast) {
  const auto [l, t, r, b] = rect;
  const CRect in = ShrinkBy(rect, insets);
  struct Strip {
    const CBrush* brush;
    CRect area;
  };
  // The strips run the full length and overlap in the corners, where the later one wins. In this
  // order the top right corner goes to the right strip and the bottom left to the bottom one.
  const Strip strips[] = {{top, {l, t, r, in.top}},
                          {left, {l, t, in.left, b}},
                          {bottom, {l, in.bottom, r, b}},
                          {right, {in.right, t, r, b}}};
  const auto draw = [this](const Strip& strip) {
    if (strip.brush) FillRect(strip.area, *strip.brush);
  };
  if (topLeftLast) {
    // Now the top strip wins the top right corner and the left strip the bottom left. The other
    // two corners come out as before, because left still follows top and right still follows
    // bottom.
    for (const int index : {2, 3, 0, 1}) draw(strips[index]);
  } else {
    for (const Strip& strip : strips) draw(strip);
  }
}

void CSystemPort::FillFrame(const CRect& rect, const CRect& insets, const CBrush& brush) {
  CRegion frame;
  // As one region, each pixel of the frame is painted once, which matters for brushes that invert
  // or mix.
  frame.SetFrame(rect, ShrinkBy(rect, insets));
  FillRegion(frame, brush);
}

// ---- Moving pixels ----

void CSystemPort::ScrollRect(const CRect& rect, std::int32_t dx, std::int32_t dy, CRegion& update) {
  const RECT area = ToRECT(rect);
  // The rectangle is both what moves and the clip, so pixels outside it stay untouched. The system
  // writes the uncovered area into `update` in device units, hence the conversion that follows.
  ScrollDC(ResetDrawState(), dx, dy, &area, &area, update.GetHandle(), nullptr);
  DeviceToLocal(update);
}

// With origin (10, 20), device point (0, 0) is local point (10, 20); LocalToDevice is the exact
// reverse.
void CSystemPort::DeviceToLocal(CRegion& region) const {
  const CPoint origin = GetOrigin();
  region.Offset(origin.x, origin.y);
}

void CSystemPort::LocalToDevice(CRegion& region) const {
  const CPoint origin = GetOrigin();
  region.Offset(-origin.x, -origin.y);
}

}  // namespace Vantor

/*
 * Carries out the engine's drawing calls on a port of the framework, converting points, rectangles
 * and colors on the way. The setters store color, width and dots and rebuild the pen or brush from
 * them, and the shapes then draw with whatever was set last. Pixels take another path, through the
 * host, and text uses the framework's small UI font rather than the pen or brush.
 */
#include "editor/PlatformDrawerImp.h"

#include "framework/draw/CDrawTools.h"

namespace Project {

using namespace Vantor;

namespace {

constexpr CPattern kDashes{0x87C3E1F0,
                           0x783C1E0F};  // diagonal, so that lines of any slope show them

// Far out of sight is as good as beyond the integers.
CRect ToCRect(const Calvora::IntRect& rect) {
  // The right and bottom edges are 64 bits wide and could overflow the framework's integers. An x
  // of 10 with a width of 2147483647 ends at 2147483657, which becomes 1073741824 here.
  constexpr std::int64_t kMost = 1 << 30;
  return {rect.x, rect.y, static_cast<std::int32_t>(std::min(rect.Right(), kMost)),
          static_cast<std::int32_t>(std::min(rect.Bottom(), kMost))};
}

CPoint ToCPoint(const Calvora::IntPoint& point) { return {point.x, point.y}; }

// The framework color's own alpha isn't carried over; the result always gets 255.
Calvora::Color ToEngineColor(const CColor& color) {
  return {255, color.GetRed(), color.GetGreen(), color.GetBlue()};
}

}  // namespace

// The pen and the brush

void PlatformDrawerImp::UpdatePen() {
  // The pen is made anew instead of changed, so a pattern set earlier is gone once dotted_ is
  // false.
  pen_ = CPen(color_, penWidth_);
  if (dotted_) pen_.SetPattern(kDashes);
}

void PlatformDrawerImp::SetColor(const Color& color) {
  color_ = CColor(color.red, color.green, color.blue, color.alpha);
  // Pen and brush both hold a copy of the color's effect, so both have to be rebuilt when it
  // changes.
  brush_ = CBrush(color_);
  UpdatePen();
}

void PlatformDrawerImp::SetPenWidth(unsigned width) {
  penWidth_ = static_cast<std::int32_t>(width);
  UpdatePen();
}

void PlatformDrawerImp::SetDotted(bool dotted) {
  dotted_ = dotted;
  UpdatePen();
}

// Shapes

void PlatformDrawerImp::DrawLine(const IntPoint& from, const IntPoint& to) {
  port_.DrawLine(ToCPoint(from), ToCPoint(to), pen_);
}

void PlatformDrawerImp::FrameRect(const IntRect& rect) { port_.FrameRect(ToCRect(rect), pen_); }

void PlatformDrawerImp::FillRect(const IntRect& rect) {
  if (!rect.IsEmpty()) port_.FillRect(ToCRect(rect), brush_);
}

void PlatformDrawerImp::FillFrameRect(const IntRect& rect, const Color& frame, const Color& fill) {
  SetColor(fill);
  // The fill stays one pixel inside the frame: a 5 by 5 rectangle at 10, 10 is filled from 11, 11
  // with 3 by 3. At a width of 2 nothing is left inside, and FillRect skips it. The frame color
  // remains set afterwards.
  FillRect({rect.x + 1, rect.y + 1, rect.width - 2, rect.height - 2});
  SetColor(frame);
  FrameRect(rect);
}

void PlatformDrawerImp::FrameOval(const IntRect& rect) { port_.FrameOval(ToCRect(rect), pen_); }
void PlatformDrawerImp::FillOval(const IntRect& rect) { port_.FillOval(ToCRect(rect), brush_); }

void PlatformDrawerImp::FillFrameOval(const IntRect& rect, const Color& frame, const Color& fill) {
  SetColor(fill);
  // The fill takes the same rectangle as the frame, not a smaller one, so the frame has to be
  // drawn second to stay visible.
  FillOval(rect);
  SetColor(frame);
  FrameOval(rect);
}

void PlatformDrawerImp::FrameQuad(const std::array<IntPoint, 4>& corners) {
  // The corners come row by row, as in (0,0), (9,0), (0,9), (9,9). Taking 3 before 2 walks around
  // the outline; in plain order the lines would cross. The first corner is repeated because
  // DrawPolyline doesn't close its line.
  DrawPolyline({corners[0], corners[1], corners[3], corners[2], corners[0]});
}

void PlatformDrawerImp::DrawPolyline(const std::vector<IntPoint>& points) {
  // Starting at 1 means that an empty list or a single point draws nothing.
  for (std::size_t i = 1; i < points.size(); ++i) DrawLine(points[i - 1], points[i]);
}

// Pictures and text

void PlatformDrawerImp::DrawPixels(const Calvora::PixelBuffer& buffer, const IntRect& source,
                                   const Calvora::XYRect& destination) {
  if (source.IsEmpty() || destination.IsEmpty()) return;
  // Just the position of the destination is passed on, with its fraction cut off: 10.7 becomes 10.
  // Its size counts only for the test above, so any scaling must already be in the buffer.
  host_.DisplayPixels(buffer, ToCRect(source), port_, static_cast<std::int32_t>(destination.x),
                      static_cast<std::int32_t>(destination.y));
}

Calvora::IntSize PlatformDrawerImp::MeasureText(std::u16string_view text) {
  // DrawText uses this same font; change both together, or measured sizes no longer match the
  // drawn text.
  const CFont& font = *CDrawTools::Get()->GetUIMicroFont();
  const CFontInfo info = port_.GetFontInfo(font);
  return {port_.GetTextWidth(CString(text), font), info.GetLineHeight()};
}

void PlatformDrawerImp::DrawText(const IntPoint& center, std::u16string_view text) {
  port_.DrawString(CString(text), ToCPoint(center), *CDrawTools::Get()->GetUIMicroFont(),
                   kAlign_Center, kAnchor_Middle);
}

Calvora::Color PlatformDrawerImp::GetCanvasBackgroundColor(int kind) const {
  switch (kind) {
    case 0:
      return ToEngineColor(*CDrawTools::Get()->GetBackdropColor());
    case 1:
      return ToEngineColor(*CDrawTools::Get()->GetWorkspaceColor());
    default:
      return Calvora::kBlack;
  }
}

}  // namespace Project

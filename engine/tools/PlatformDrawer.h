// What the layers of the canvas draw with. The program makes one for each drawing pass.
//
// Coordinates are whole pixels of the view. Lines are drawn with the pen, which has the current
// colour, width and dash; fills have the current colour.
#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/image/Color.h"
#include "engine/image/PixelBuffer.h"

namespace Calvora {

class PlatformDrawer {
 public:
  PlatformDrawer() = default;
  PlatformDrawer(const PlatformDrawer&) = delete;
  PlatformDrawer& operator=(const PlatformDrawer&) = delete;
  virtual ~PlatformDrawer() = default;

  virtual void SetColor(const Color& color) = 0;
  virtual void SetPenWidth(unsigned width) = 0;  // 1 at first
  virtual void SetDotted(bool dotted) = 0;

  virtual void DrawLine(const IntPoint& from, const IntPoint& to) = 0;
  virtual void FrameRect(const IntRect& rect) = 0;
  virtual void FillRect(const IntRect& rect) = 0;
  // Fills all but the outermost pixels, then frames. The colour stays that of the frame.
  virtual void FillFrameRect(const IntRect& rect, const Color& frame, const Color& fill) = 0;
  virtual void FrameOval(const IntRect& rect) = 0;
  virtual void FillOval(const IntRect& rect) = 0;
  virtual void FillFrameOval(const IntRect& rect, const Color& frame, const Color& fill) = 0;

  // The outline through corners 0, 1, 3, 2 and back to 0: the order of a Quad.
  virtual void FrameQuad(const std::array<IntPoint, 4>& corners) = 0;
  // Not closed. Nothing for fewer than two points.
  virtual void DrawPolyline(const std::vector<IntPoint>& points) = 0;

  // Shows a part of a picture unscaled at the destination's corner. The buffer holds 8-bit
  // ImagePixels, whose alpha is not looked at. Only the part is read, and the buffer may change
  // after the call.
  virtual void DrawPixels(const PixelBuffer& buffer, const IntRect& source,
                          const XYRect& destination) = 0;

  // In the small font of the interface, on one line; drawn centred on the point.
  virtual IntSize MeasureText(std::u16string_view text) = 0;
  virtual void DrawText(const IntPoint& center, std::u16string_view text) = 0;

  // Two of the program's colours for what lies around the picture. The canvas uses number 1.
  virtual Color GetCanvasBackgroundColor(int kind) const = 0;
};

}  // namespace Calvora

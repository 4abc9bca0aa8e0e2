// Draws for the engine's layers on a port of the framework.
#pragma once

#include "editor/EditorHost.h"
#include "engine/tools/PlatformDrawer.h"
#include "framework/draw/CSystemPort.h"

namespace Project {

// Holds the drawing state between calls. The port and the host are kept by reference, so both must
// outlive the drawer.
class PlatformDrawerImp final : public Calvora::PlatformDrawer {
 public:
  using Color = Calvora::Color;
  using IntPoint = Calvora::IntPoint;
  using IntRect = Calvora::IntRect;

  // No pen or brush is built here. Callers set a color before the first shape, since SetColor is
  // what prepares both.
  PlatformDrawerImp(Vantor::CSystemPort& port, EditorHost& host) : port_(port), host_(host) {}

  void SetColor(const Color& color) override;
  void SetPenWidth(unsigned width) override;
  void SetDotted(bool dotted) override;

  void DrawLine(const IntPoint& from, const IntPoint& to) override;
  void FrameRect(const IntRect& rect) override;
  void FillRect(const IntRect& rect) override;
  // Leaves the frame color as the current one, so a caller that goes on drawing in another color
  // must set it again.
  void FillFrameRect(const IntRect& rect, const Color& frame, const Color& fill) override;
  void FrameOval(const IntRect& rect) override;
  void FillOval(const IntRect& rect) override;
  void FillFrameOval(const IntRect& rect, const Color& frame, const Color& fill) override;
  void FrameQuad(const std::array<IntPoint, 4>& corners) override;
  // Leaves the line open; repeat the first point at the end to close it.
  void DrawPolyline(const std::vector<IntPoint>& points) override;
  void DrawPixels(const Calvora::PixelBuffer& buffer, const IntRect& source,
                  const Calvora::XYRect& destination) override;
  Calvora::IntSize MeasureText(std::u16string_view text) override;
  void DrawText(const IntPoint& center, std::u16string_view text) override;
  Color GetCanvasBackgroundColor(int kind) const override;

 private:
  // Must follow each change of color_, penWidth_ or dotted_, as pen_ doesn't notice them by
  // itself.
  void UpdatePen();

  Vantor::CSystemPort& port_;
  EditorHost& host_;
  // This width and the undotted state reach the pen with the first setter that is called,
  // whichever it is.
  std::int32_t penWidth_ = 1;
  bool dotted_ = false;
  Vantor::CColor color_;
  Vantor::CPen pen_;
  Vantor::CBrush brush_;
};

}  // namespace Project

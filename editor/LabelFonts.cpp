/*
 * Renders a label for the picture: centred black text on white inside a one-pixel frame of the
 * given colour. It measures the text, draws into an off-screen image of the resulting size, and
 * copies that row by row into an engine image that the caller owns.
 */
#include "editor/LabelFonts.h"

#include <algorithm>

#include "framework/draw/CDisplayPixmap.h"
#include "framework/draw/CDrawTools.h"

namespace Project {

using namespace Vantor;

std::unique_ptr<Calvora::Image<Calvora::ImagePixel>> LabelFonts::RenderLabel(
    std::u16string_view text, const Calvora::Color& frame) {
  constexpr std::int32_t kMargin = 2;  // on each side of the text
  const CFont font = *CDrawTools::Get()->GetUIMicroFont();
  const CString label(text);
  // One pixel is enough to measure with; the real size follows from the text. A text 30 wide gives
  // a label 34 wide.
  CImage image(EPalette::kNone, 32, 1, 1);
  const CFontInfo info = image.GetFontInfo(font);
  const Calvora::IntSize size{image.GetTextWidth(label, font) + 2 * kMargin,
                              info.GetLineHeight() + 1};
  const CRect bounds{0, 0, size.width, size.height};
  image.ChangePixmap(bounds);
  image.Reset();
  image.FillRect(bounds, CBrush(CColor(255, 255, 255)));
  image.FrameRect(bounds, CPen(CColor(frame.red, frame.green, frame.blue), 1));
  image.SetPen(CPen(CColor(0, 0, 0), 1));
  image.DrawString(label, {size.width / 2, size.height / 2}, font, kAlign_Center, kAnchor_Middle,
                   kTextPenColor);

  CPixelAccess drawn;
  image.GetPixmap()->GetPixelAccess(drawn);
  auto pixels = std::make_unique<Calvora::Image<Calvora::ImagePixel>>(size, false);
  for (int y = 0; y < size.height; ++y) {
    const auto* row = drawn.GetRow<Calvora::ImagePixel>(0, y);
    std::transform(row, row + size.width, pixels->Row(y), [](Calvora::ImagePixel pixel) {
      // The label is opaque everywhere, whatever the drawing left in the alpha.
      pixel.alpha = 255;
      return pixel;
    });
  }
  return pixels;
}

}  // namespace Project

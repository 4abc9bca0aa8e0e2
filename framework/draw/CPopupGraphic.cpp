/*
 * Paints a bevelled button with an arrow in its middle. Draw derives four brushes from the look,
 * places a copy of the arrow, and paints the frame, bevel and face before the arrow so that they
 * cannot cover it.
 */
#include "framework/draw/CPopupGraphic.h"

#include <cmath>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFacePainter.h"

namespace Vantor {
namespace {

const CRegion& ArrowOf(std::uint32_t direction) {
  CDrawTools& tools = *CDrawTools::Get();
  switch (direction) {
    case CPopupGraphic::kUp:
      return *tools.GetUpArrowRegion();
    case CPopupGraphic::kRight:
      return *tools.GetRightArrowRegion();
    case CPopupGraphic::kLeft:
      return *tools.GetLeftArrowRegion();
    default:
      return *tools.GetDownArrowRegion();
  }
}

}  // namespace

void CPopupGraphic::Draw(CSystemPort& port) const {
  CDrawTools& tools = *CDrawTools::Get();
  const bool isPressed = look_ == EIconState::kPressed;
  const bool isDimmed = look_ >= EIconState::kInactive && look_ <= EIconState::kDisabledInactive;
  const CBrush* face = tools.GetFaceColorBrush();
  const CBrush* ink = isDimmed ? tools.GetShadowBrush() : tools.GetBlackColorBrush();
  const CBrush* shadow = isDimmed ? face : tools.GetShadowBrush();
  const CBrush* light = isDimmed ? face : isPressed ? shadow : tools.GetHighlightBrush();

  // In a width of 16 the middle is column 7, since 15 / 2 is cut off.
  CPoint center{rect_.left + (rect_.GetWidth() - 1) / 2, rect_.top + (rect_.GetHeight() - 1) / 2};
  if (direction_ == kRight) ++center.x;
  if (isPressed) center = center + CPoint{1, 1};
  // This has to be a copy: AlignTo moves it, and the region in the tools is shared by other
  // drawing.
  CRegion arrow = ArrowOf(direction_);
  arrow.AlignTo(center, 0.5, 0.5, [](double x) { return std::trunc(x); });

  CFacePainter(port, rect_).Frame(ink).BevelTopLeftLast(light, shadow).Fill(face);
  port.FillRegion(arrow, *ink);
}

}  // namespace Vantor

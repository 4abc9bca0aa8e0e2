/*
 * Draws a frame of a numbered kind just inside its outer rectangle, from rings one pixel thick, a
 * themed group box or two-pixel divider strips. GetFrameInsets is the one source of thickness: the
 * outer and inner rectangles are derived from it, and DrawDividers reads from it which sides to
 * draw. Brushes come from the shared CDrawTools and are fetched anew in each drawing call. Where a
 * theme can't be opened, group boxes and dividers fall back to lines in the shadow and highlight
 * brushes.
 */
#include "framework/draw/CFrameGraphic.h"

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CFacePainter.h"
#include "framework/draw/CTheme.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

constexpr CRect kLine{1, 1, 1, 1};

CDrawTools& Tools() { return *CDrawTools::Get(); }

// Lit from one side: the corner at the top left and its sides in one brush, all else in the other.
void DrawRing(CSystemPort& port, const CRect& rect, const CBrush* a, const CBrush* b) {
  port.FillBorder(rect, kLine, a, a, a, b, b, b, b, b);
}

// Answers false, with nothing drawn, when no theme is open; the caller then draws the frame
// itself.
bool DrawGroupBox(CSystemPort& port, const CRect& rect) {
  constexpr std::int32_t kGroupBox = 4;
  constexpr std::int32_t kNormal = 1;
  const CTheme theme(port, u"BUTTON");
  if (theme.IsOpen()) theme.DrawBackground(port.GetDC(), kGroupBox, kNormal, rect);
  return theme.IsOpen();
}

}  // namespace

// These numbers must match what Draw paints: a kind with 2 on every side is drawn as two rings of
// one pixel or as a themed box. A thickness changed here alone would leave a gap or let the frame
// run into the content.
CRect CFrameGraphic::GetFrameInsets(std::uint32_t kind) {
  switch (kind) {
    case kFrameSolidDark:
    case kFrameSolidGray:
    case kFrameSolidLight:
    case kFrameOut3D:
    case kFrameIn3D:
      return {1, 1, 1, 1};
    case kFramePrimaryGroup:
    case kFrameSecondaryGroup:
    case kFrameActiveBorder:
    case kFrameDimBorder:
    case kFrameScrollerWell:
    case kFrameEtched:
    case kFrameTargetRing:
    case kFramePlacard:
      return {2, 2, 2, 2};
    case kDividerLeft:
      return {2, 0, 0, 0};
    case kDividerTop:
      return {0, 2, 0, 0};
    case kDividerRight:
      return {0, 0, 2, 0};
    case kDividerBottom:
      return {0, 0, 0, 2};
    case kDividerLeftRight:
      return {2, 0, 2, 0};
    case kDividerTopBottom:
      return {0, 2, 0, 2};
    default:
      return {};
  }
}

// The sides move outwards separately: kDividerLeftRight turns {10, 10, 50, 30} into {8, 10, 52,
// 30}.
void CFrameGraphic::OutsetRect(CRect& rect, std::uint32_t kind) {
  const CRect insets = GetFrameInsets(kind);
  rect = {rect.left - insets.left, rect.top - insets.top, rect.right + insets.right,
          rect.bottom + insets.bottom};
}

CRect CFrameGraphic::GetOuterRect(const CRect& inner, std::uint32_t kind) {
  CRect outer = inner;
  OutsetRect(outer, kind);
  return outer;
}

CRect CFrameGraphic::GetInnerRect() const { return ShrinkBy(rect_, GetFrameInsets(kind_)); }

// The same five kinds that Draw hands to DrawGroupBox; keep the two lists in step. The answer
// depends on the kind alone, not on whether a theme is open.
bool CFrameGraphic::IsTransparent() const {
  return kind_ == kFramePrimaryGroup || kind_ == kFrameSecondaryGroup ||
         kind_ == kFrameActiveBorder || kind_ == kFrameDimBorder || kind_ == kFramePlacard;
}

void CFrameGraphic::Draw(CSystemPort& port) const {
  const CBrush* shadow = Tools().GetShadowBrush();
  const CBrush* light = Tools().GetHighlightBrush();
  switch (kind_) {
    case kFramePrimaryGroup:
    case kFrameSecondaryGroup:
    case kFrameActiveBorder:
    case kFrameDimBorder:
    case kFramePlacard:
      if (!DrawGroupBox(port, rect_)) DrawEtched(port);
      break;
    case kFrameSolidDark:
      port.FillFrame(rect_, kLine, *Tools().GetBlackColorBrush());
      break;
    case kFrameSolidGray:
      port.FillFrame(rect_, kLine, *shadow);
      break;
    case kFrameSolidLight:
      port.FillFrame(rect_, kLine, *light);
      break;
    case kFrameOut3D:
      // The light brush takes five of the eight places here, but DrawRing gives its first brush
      // only three, so DrawRing with the brushes swapped would look different.
      port.FillBorder(rect_, kLine, light, light, light, light, shadow, shadow, shadow, light);
      break;
    case kFrameIn3D:
      DrawRing(port, rect_, shadow, light);
      break;
    case kFrameScrollerWell:
      DrawRing(port, rect_, shadow, light);
      DrawRing(port, ShrinkBy(rect_, kLine), Tools().GetDarkShadowBrush(),
               Tools().GetButtonBrush());
      break;
    case kFrameEtched:
      DrawEtched(port);
      break;
    case kFrameTargetRing:
      DrawTargetRing(port);
      break;
    default:
      // Empty and unknown kinds land here as well; DrawDividers returns at once for them, because
      // their insets are zero.
      DrawDividers(port);
  }
}

// Two rings with the brushes swapped look like a groove. Together they fill the two pixels of the
// insets.
void CFrameGraphic::DrawEtched(CSystemPort& port) const {
  DrawRing(port, rect_, Tools().GetShadowBrush(), Tools().GetHighlightBrush());
  DrawRing(port, ShrinkBy(rect_, kLine), Tools().GetHighlightBrush(), Tools().GetShadowBrush());
}

// A rounded line that is darker inside.
void CFrameGraphic::DrawTargetRing(CSystemPort& port) const {
  const CBrush* outer = Tools().GetShadowBrush();
  const CBrush* face = Tools().GetFaceColorBrush();
  // Takes a quarter off a level: 160 becomes 120. The product is worked out as an int, so 255 * 3
  // doesn't overflow a byte.
  const auto darken = [](std::uint8_t level) { return static_cast<std::uint8_t>(level * 3 / 4); };
  const CColor shadow = *Tools().GetShadowColor();
  const CBrush inner(
      CColor(darken(shadow.GetRed()), darken(shadow.GetGreen()), darken(shadow.GetBlue())));
  // Sides and corners alternate. Face colour in the outer corners makes the ring look rounded, and
  // the inner ring has the plain shadow in its corners to soften the step.
  port.FillBorder(rect_, kLine, outer, face, outer, face, outer, face, outer, face);
  port.FillBorder(ShrinkBy(rect_, kLine), kLine, &inner, outer, &inner, outer, &inner, outer,
                  &inner, outer);
}

// Two pixels wide on each side that the kind has an inset on.
void CFrameGraphic::DrawDividers(CSystemPort& port) const {
  constexpr std::int32_t kSeparator = 5;  // upright, and the other one
  constexpr std::int32_t kSeparatorLying = 6;
  constexpr std::int32_t kNormal = 1;
  constexpr std::int32_t kFillColorHint = 3821;

  const CRect insets = GetFrameInsets(kind_);
  if (insets == CRect{}) return;
  const auto [l, t, r, b] = rect_;
  const CTheme theme(port, u"TOOLBAR");
  // The strip, and the line in it that lies on the frame's edge.
  const auto draw = [&](const CRect& strip, const CRect& edge, std::int32_t part) {
    if (!theme.IsOpen()) {
      // The strip is two pixels wide, so a bevel of one pixel fills it: one line of shadow beside
      // one of highlight.
      CFacePainter(port, strip)
          .BevelBottomRightLast(Tools().GetShadowBrush(), Tools().GetHighlightBrush());
      return;
    }
    // The strip comes first, because the edge line lies on top of it.
    port.FillRect(strip, *Tools().GetButtonBrush());
    port.FillRect(edge, CBrush(theme.GetColor(part, kNormal, kFillColorHint)));
  };
  if (insets.left) draw({l, t, l + 2, b}, {l, t, l + 1, b}, kSeparator);
  if (insets.right) draw({r - 2, t, r, b}, {r - 1, t, r, b}, kSeparator);
  if (insets.top) draw({l, t, r, t + 2}, {l, t, r, t + 1}, kSeparatorLying);
  if (insets.bottom) draw({l, b - 2, r, b}, {l, b - 1, r, b}, kSeparatorLying);
}

}  // namespace Vantor

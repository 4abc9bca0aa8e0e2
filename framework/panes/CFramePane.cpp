/*
 * Draws a frame around an interior and tells children where the interior and the four side bands
 * lie. All of it rests on the effective sizes, the larger of the given size and the lines' own
 * width on each side. ComputeFrameRects derives from them where the lines run, and Draw uses that
 * to keep interior and lines apart. The builder uses the same sizes before the pane exists, for
 * its least size and for margins that the layout leaves open.
 */
#include "framework/panes/CFramePane.h"

#include <algorithm>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Rects.h"

namespace Vantor {
namespace {

const CPaneBuilder<CFramePane> builder("CFramePane");

}  // namespace

CFramePane::CFramePane(CView* parent, CViewParams& params)
    : CPane(parent, params),
      frameStyle_(static_cast<std::uint32_t>(params.GetFrameStyle(kFrameEmpty))),
      frameSizes_(params.GetFrameSize({})) {}

// The target option is added to whatever the caller gives.
CFramePane::CFramePane(CView* parent, CViewParams& params, const CRect& frame,
                       const CRect& frameSizes, std::uint32_t options, std::uint32_t binding,
                       CObjID id, std::uint32_t frameStyle)
    : CPane(parent, params, frame, options | kView_Target, binding, id),
      frameStyle_(frameStyle),
      frameSizes_(frameSizes) {}

// Inserts call this while they are being built, to widen their side. A hidden pane needs no
// redrawing.
void CFramePane::SetFrameSizes(const CRect& sizes) {
  frameSizes_ = sizes;
  if (IsShown()) InvalidateAll();
}

CRect CFramePane::GetEffectiveFrameSizes() const {
  return GetEffectiveFrameSizes(frameStyle_, frameSizes_);
}

CRect CFramePane::GetEffectiveFrameSizes(std::uint32_t frameStyle, const CRect& frameSizes) {
  const CRect lines = CFrameGraphic::GetFrameInsets(frameStyle);
  return {std::max(frameSizes.left, lines.left), std::max(frameSizes.top, lines.top),
          std::max(frameSizes.right, lines.right), std::max(frameSizes.bottom, lines.bottom)};
}

// Lines that are thinner than their side run along its middle, an odd pixel inside of it.
CFramePane::FrameRects CFramePane::ComputeFrameRects(std::uint32_t frameStyle,
                                                     const CRect& frameSizes, const CRect& rect) {
  const CRect lines = CFrameGraphic::GetFrameInsets(frameStyle);
  const CRect sides = GetEffectiveFrameSizes(frameStyle, frameSizes);
  // With a side of 10 and lines of 3, the 7 spare pixels divide into 4 outside the lines and 3
  // inside. The effective side is never narrower than its lines, so the offset can't be negative.
  const auto offset = [](std::int32_t side, std::int32_t line) { return (side - line + 1) / 2; };
  FrameRects rects;
  rects.outer =
      ShrinkBy(rect, {offset(sides.left, lines.left), offset(sides.top, lines.top),
                      offset(sides.right, lines.right), offset(sides.bottom, lines.bottom)});
  rects.inner = ShrinkBy(rects.outer, lines);
  // Measured from the whole rectangle, not from the lines, so the spare pixels inside the lines
  // don't belong to the interior.
  rects.interior = ShrinkBy(rect, sides);
  return rects;
}

// Each band runs the full length of its side, so neighbours overlap in the corners: with bounds of
// 100 by 80 and sides of 10, the upper band is 100 by 10 and the left one 10 by 80. An unknown
// number gives the interior.
CRect CFramePane::GetInterior(std::uint32_t interior) const {
  const CRect& all = GetBounds();
  const CRect inner = ShrinkBy(all, GetEffectiveFrameSizes());
  switch (interior) {
    case kInterior_FrameInsertTop:
      return {all.left, all.top, all.right, inner.top};
    case kInterior_FrameInsertLeft:
      return {all.left, all.top, inner.left, all.bottom};
    case kInterior_FrameInsertBottom:
      return {all.left, inner.bottom, all.right, all.bottom};
    case kInterior_FrameInsertRight:
      return {inner.right, all.top, all.right, all.bottom};
    default:
      return inner;
  }
}

void CFramePane::Draw(const CDrawRequest& request) {
  if (frameStyle_ == kFrameEmpty) return DrawInterior(request);
  const FrameRects rects = ComputeFrameRects(frameStyle_, frameSizes_, GetBounds());
  const CFrameGraphic frame(rects.outer, frameStyle_);
  if (frame.IsTransparent()) {
    // What lies under a transparent frame shows through, so the interior is drawn there as well
    // and the lines go on top.
    DrawInterior(request);
  } else {
    CRegion ring, rest;
    ring.SetFrame(rects.outer, rects.inner);
    // The ring of the lines is left out, as the frame covers it anyway. If nothing else was
    // requested, the interior isn't drawn at all.
    if (request.GetRegion().Subtract(ring, rest)) {
      GetPort()->SetClip(rest);
      DrawInterior(CDrawRequest(request, rest));
    }
  }
  // The clip may have been narrowed to leave out the ring, which is just where the lines go.
  GetPort()->SetClip(request.GetRegion());
  frame.Draw(*GetPort());
}

void CPaneBuilder<CFramePane>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kInterior_FrameInterior), NAMED(kInterior_FrameInsertTop),
                          NAMED(kInterior_FrameInsertLeft), NAMED(kInterior_FrameInsertBottom),
                          NAMED(kInterior_FrameInsertRight)});
}

void CPaneBuilder<CFramePane>::ResolveSize(CWindow* context, CViewParams& params) {
  const CRect sides = CFramePane::GetEffectiveFrameSizes(
      static_cast<std::uint32_t>(params.GetFrameStyle(kFrameEmpty)), params.GetFrameSize({}));
  params.CompleteSize(sides.left + sides.right, sides.top + sides.bottom);
  DefaultMargins(params, sides);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

// A margin given for all sides settles everything. Otherwise each side is filled in only if
// neither it nor its direction is given: with just an upper margin given, left, right and bottom
// come from the frame.
void CPaneBuilder<CFramePane>::DefaultMargins(CViewParams& params, const CRect& margins) {
  if (params.IsGiven(LayoutField::kMargin)) return;
  const auto complete = [&](LayoutField both, LayoutField side, std::int32_t margin) {
    if (!params.IsGiven(both) && !params.IsGiven(side)) params.SetField(side, margin);
  };
  complete(LayoutField::kMarginWidth, LayoutField::kMarginLeft, margins.left);
  complete(LayoutField::kMarginWidth, LayoutField::kMarginRight, margins.right);
  complete(LayoutField::kMarginHeight, LayoutField::kMarginTop, margins.top);
  complete(LayoutField::kMarginHeight, LayoutField::kMarginBottom, margins.bottom);
}

CView* CPaneBuilder<CFramePane>::Build(CView* parent, CViewParams& params) {
  return new CFramePane(parent, params);  // the parent owns it
}

}  // namespace Vantor

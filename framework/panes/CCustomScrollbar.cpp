/*
 * Lays out, draws and hit-tests a scroll bar that the framework paints itself. CalcParts turns
 * value, limits and page size into rectangles; drawing, hit testing and the conversion between
 * pixels and values all go through it, so no stored layout can go stale. The mouse handlers mark
 * the hot part or hand a press to a CScrollbarTracker. SetState repaints just the areas whose look
 * changes, while SetValues4 invalidates the whole bar.
 */
#include "framework/panes/CCustomScrollbar.h"

#include <algorithm>
#include <cstdlib>

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Numeric.h"
#include "framework/foundation/Rects.h"
#include "framework/panes/CScrollbarTracker.h"

namespace Vantor {
namespace {

const CPaneBuilder<CCustomScrollbar> builder("CCustomScrollbar");

// In pixels. The thickness lies across the bar; the arrow and the smallest thumb are measured
// along it.
struct Sizes {
  std::int32_t thickness;
  std::int32_t arrow;
  std::int32_t thumb;  // at least
};

constexpr Sizes GetSizes(std::uint32_t style) {
  switch (style) {
    case kScrollbarStyle_Trestle:
      return {15, 14, 15};
    case kScrollbarStyle_TrestleMini:
      return {9, 8, 8};
    default:
      return {GetScrollbarThickness(), 18, 18};
  }
}

// The pictures of a style, as the cache gives them.
using IconGetter = const CIcon* (CDrawTools::*)();
// Holding pointers to methods instead of icons lets the table of skins be a compile-time constant;
// DrawSkin fetches the icon through them whenever it draws.
struct Skin {
  IconGetter track;
  IconGetter decrement;
  IconGetter increment;
  IconGetter thumbStart;
  IconGetter thumbMiddle;
  IconGetter thumbEnd;
  IconGetter grip;  // null: none
};
// The length of each end picture of the thumb. The smallest thumb in GetSizes is 8, which leaves 8
// - 3 - 3 = 2 pixels for the middle picture.
constexpr std::int32_t kThumbCap = 3;
constexpr CPoint kGripSize = {7, 5};  // lying

// DrawSkin indexes this with two bools: first whether the style is kScrollbarStyle_TrestleMini,
// then whether the bar is vertical. Rows and columns must keep that order.
constexpr Skin kSkins[2][2] = {
    {{&CDrawTools::GetTSB1HTrackIcon, &CDrawTools::GetTSB1HBtnLeftIcon,
      &CDrawTools::GetTSB1HBtnRightIcon, &CDrawTools::GetTSB1HThumbLeftIcon,
      &CDrawTools::GetTSB1HThumbMidIcon, &CDrawTools::GetTSB1HThumbRightIcon,
      &CDrawTools::GetTSB1HGripIcon},
     {&CDrawTools::GetTSB1VTrackIcon, &CDrawTools::GetTSB1VBtnUpIcon,
      &CDrawTools::GetTSB1VBtnDownIcon, &CDrawTools::GetTSB1VThumbTopIcon,
      &CDrawTools::GetTSB1VThumbMidIcon, &CDrawTools::GetTSB1VThumbBottomIcon,
      &CDrawTools::GetTSB1VGripIcon}},
    {{&CDrawTools::GetSBHBackgroundIcon, &CDrawTools::GetSBHBtnLeftIcon,
      &CDrawTools::GetSBHBtnRightIcon, &CDrawTools::GetSBHThumbLeftIcon,
      &CDrawTools::GetSBHThumbMidIcon, &CDrawTools::GetSBHThumbRightIcon, nullptr},
     {&CDrawTools::GetSBVBackgroundIcon, &CDrawTools::GetSBVBtnUpIcon,
      &CDrawTools::GetSBVBtnDownIcon, &CDrawTools::GetSBVThumbTopIcon,
      &CDrawTools::GetSBVThumbMidIcon, &CDrawTools::GetSBVThumbBottomIcon, nullptr}}};

// The sides along the bar.
struct Along {
  std::int32_t CRect::*low;
  std::int32_t CRect::*high;
};
// Pointers to members let one piece of code serve both orientations: track.*low is track.top in a
// vertical bar and track.left in a horizontal one.
constexpr Along GetAlong(bool vertical) {
  return vertical ? Along{&CRect::top, &CRect::bottom} : Along{&CRect::left, &CRect::right};
}

}  // namespace

// A bar from a layout is always integral. The base CPane is built before the members, so GetFrame
// can already be asked for the shape when vertical_ is set.
CCustomScrollbar::CCustomScrollbar(CView* parent, CViewParams& params)
    : CPane(parent, params),
      CScrollbarControl(params.GetNumberValue(0), params.GetNumberMinimum(0),
                        params.GetNumberMaximum(0), params.GetScrollPage(0),
                        params.GetScrollButtonIncrement(1), params.GetScrollPageIncrement(10)),
      style_(static_cast<std::uint32_t>(params.GetScrollbarStyle(kScrollbarStyle_Default))),
      integral_(true),
      vertical_(IsVerticalScrollbar(params.GetSliderOrientation(kScrollbar_ByShape), GetFrame())) {
  // The other constructor gets the same two settings by adding their bits to its options.
  SetInvalidOnActivate(true);
  SetDrawBuffer(true);
}

CCustomScrollbar::CCustomScrollbar(CView* parent, const CRect& frame, std::uint32_t options,
                                   std::uint32_t binding, CObjID id, std::uint32_t style,
                                   std::int32_t orientation, const CNumber& value,
                                   const CNumber& minimum, const CNumber& maximum,
                                   const CNumber& pageSize, bool integral)
    : CPane(parent, frame, options | kView_InvalidOnActivate | kView_DrawBuffer, binding, id),
      CScrollbarControl(value, minimum, maximum, pageSize, 1, 10),
      style_(style),
      integral_(integral),
      vertical_(IsVerticalScrollbar(orientation, frame)) {}

std::int32_t CCustomScrollbar::GetThickness(std::uint32_t style) {
  return GetSizes(style).thickness;
}

CPoint CCustomScrollbar::GetNaturalSize() const {
  const CPoint lying = {GetMinLength(style_), GetThickness(style_)};
  return vertical_ ? CPoint{lying.y, lying.x} : lying;
}

// Places

CCustomScrollbar::Parts CCustomScrollbar::CalcParts(const CNumber& value, const CNumber& minimum,
                                                    const CNumber& maximum,
                                                    const CNumber& pageSize) const {
  Parts parts;
  parts.track = GetBounds();
  const double range = maximum - minimum;
  // Written as a negation so that a NaN range also stops here, before the divisions below. The
  // track then keeps the full bounds.
  if (!(range > 0)) return parts;

  const auto [low, high] = GetAlong(vertical_);
  const Sizes sizes = GetSizes(style_);
  parts.decrement = parts.increment = GetBounds();
  // The assignment runs from right to left: the track's side moves inward by the arrow's length,
  // and the arrow then ends exactly there. The next line does the same at the far end, so arrows
  // and track never overlap.
  parts.decrement.*high = parts.track.*low += sizes.arrow;
  parts.increment.*low = parts.track.*high -= sizes.arrow;

  const std::int32_t length = parts.track.*high - parts.track.*low;
  const double page = std::abs(pageSize);
  // The thumb takes the page's share of page plus range, but no less than the style's minimum. A
  // vertical kScrollbarStyle_Trestle bar 200 high has a track from 14 to 186, so length is 172;
  // range 100 and page 25 give 172 * 25 / 125 = 34.4, rounded to 34.
  const std::int32_t thumb = std::max(RoundToInt(length * (page / (page + range))), sizes.thumb);
  // A value outside the limits puts the thumb at the nearer end of the track.
  const double position = std::clamp(value - minimum, 0.0, range);
  parts.thumb = parts.track;
  // Only the track less the thumb is open to movement. In the example above, value 50 gives (172 -
  // 34) * 50 / 100 = 69, so the thumb runs from 83 to 117.
  parts.thumb.*low += RoundToInt((length - thumb) * position / range);
  parts.thumb.*high = parts.thumb.*low + thumb;
  return parts;
}

std::int32_t CCustomScrollbar::GetThumbOffset(const CNumber& value) const {
  const Parts parts = CalcParts(value, GetMinimum(), GetMaximum(), GetPageSize());
  const auto low = GetAlong(vertical_).low;
  return parts.thumb.IsEmpty() ? 0 : parts.thumb.*low - parts.track.*low;
}

// The inverse of GetThumbOffset. The offset at the maximum is the whole travel, 138 in the example
// of CalcParts; offset 69 gives 100 * 69 / 138 = 50, and offset 70 gives about 50.7, which an
// integral bar rounds to 51.
CNumber CCustomScrollbar::GetValueAtOffset(std::int32_t offset) const {
  const std::int32_t travel = GetThumbOffset(GetMaximum());
  // Without travel there is nothing to divide by. This covers a missing range as well as a thumb
  // that fills the track.
  if (travel < 1) return GetMinimum();
  const CNumber value =
      GetMinimum() + (GetMaximum() - GetMinimum()) * std::clamp(offset, 0, travel) / travel;
  return integral_ ? RoundNearest(value) : value;
}

CRect CCustomScrollbar::GetPartRect(std::uint32_t part, bool toThumbMiddle) const {
  const Parts parts = GetParts();
  const auto [low, high] = GetAlong(vertical_);
  const std::int32_t middle = parts.thumb.*low + (parts.thumb.*high - parts.thumb.*low) / 2;
  // The page areas exist only beside a thumb; without one they are empty.
  CRect page = parts.thumb.IsEmpty() ? CRect{} : parts.track;
  switch (part) {
    case kScrollbarPart_Track:
      return parts.track;
    case kScrollbarPart_Thumb:
      return parts.thumb;
    case kScrollbarPart_Decrement:
      return parts.decrement;
    case kScrollbarPart_Increment:
      return parts.increment;
    case kScrollbarPart_PageDecrement:
      // With a thumb from 83 to 117 this area ends at 83, or at 100 when it runs to the middle.
      // The longer form reaches under the thumb, for painting and repainting.
      if (!page.IsEmpty()) page.*high = toThumbMiddle ? middle : parts.thumb.*low;
      return page;
    case kScrollbarPart_PageIncrement:
      if (!page.IsEmpty()) page.*low = toThumbMiddle ? middle : parts.thumb.*high;
      return page;
    default:
      return {};
  }
}

// The thumb is tested before the track that contains it. A point on the track is reported as one
// of the page parts, even when there is no range, so callers check HasRange first.
std::uint32_t CCustomScrollbar::HitTest(const CPoint& point) const {
  const Parts parts = GetParts();
  if (parts.thumb.Contains(point)) return kScrollbarPart_Thumb;
  if (parts.decrement.Contains(point)) return kScrollbarPart_Decrement;
  if (parts.increment.Contains(point)) return kScrollbarPart_Increment;
  if (!parts.track.Contains(point)) return kScrollbarPart_None;
  const bool before = vertical_ ? point.y < parts.thumb.top : point.x < parts.thumb.left;
  return before ? kScrollbarPart_PageDecrement : kScrollbarPart_PageIncrement;
}

// State

void CCustomScrollbar::SetValues4(const CNumber& value, const CNumber& minimum,
                                  const CNumber& maximum, const CNumber& pageSize) {
  // New limits can make arrows and thumb appear or vanish, so the whole bar is invalidated and not
  // just the track.
  if (StoreValues4(value, minimum, maximum, pageSize) && IsShown()) InvalidateAll();
}

void CCustomScrollbar::SetState(const CNumber& value, std::uint32_t hot, std::uint32_t pressed,
                                bool redraw) {
  CRegion changed;
  const auto change = [&](std::uint32_t& part, std::uint32_t to) {
    if (part == to) return;
    // The area is added before and after the change, because the part that loses the state must be
    // redrawn as well as the one that gains it. kScrollbarPart_None adds an empty rectangle.
    changed.Union(GetPartRect(part, true), changed);
    part = to;
    changed.Union(GetPartRect(part, true), changed);
  };
  change(hotPart_, hot);
  change(pressedPart_, pressed);
  const CNumber former = GetValue();
  StoreValues(value, GetMinimum(), GetMaximum());
  // The rectangles gathered above belong to the former value. When the stored value changes, the
  // whole track is added, which covers the thumb's old and new places.
  if (GetValue() != former) changed.Union(GetPartRect(kScrollbarPart_Track, true), changed);
  if (!changed.IsEmpty()) RefreshInContent(changed, redraw);
}

// Drawing

void CCustomScrollbar::Draw(const CDrawRequest& request) {
  if (style_ == kScrollbarStyle_Trestle || style_ == kScrollbarStyle_TrestleMini) {
    DrawSkin(request, GetParts());
  } else {
    DrawFlat(GetParts());
  }
}

void CCustomScrollbar::DrawSkin(const CDrawRequest& request, const Parts& parts) const {
  CDrawTools& tools = *CDrawTools::Get();
  CSystemPort& port = *GetPort();
  const Skin& skin = kSkins[style_ == kScrollbarStyle_TrestleMini][vertical_];
  // Passing kScrollbarPart_Track means a picture is never shown as hot or pressed, whatever the
  // mouse does.
  const auto draw = [&](IconGetter icon, const CRect& rect, std::uint32_t part) {
    if (rect.IsEmpty()) return;
    const bool pressed = part != kScrollbarPart_Track && part == pressedPart_;
    const bool hot = part != kScrollbarPart_Track && part == hotPart_;
    port.DrawPicture((tools.*icon)()->GetStateImage(IsEnabledNow(), IsActive(), pressed, hot),
                     rect);
  };
  port.FillRegion(request.GetRegion(), *tools.GetWhiteBrush());
  draw(skin.track, parts.track, kScrollbarPart_Track);
  draw(skin.decrement, parts.decrement, kScrollbarPart_Decrement);
  draw(skin.increment, parts.increment, kScrollbarPart_Increment);

  const auto [low, high] = GetAlong(vertical_);
  const CRect& thumb = parts.thumb;
  if (thumb.IsEmpty()) return;
  CRect start = thumb, middle = thumb, end = thumb;
  // A thumb from 83 to 117 is split into 83 to 86, 86 to 114 and 114 to 117.
  start.*high = middle.*low = thumb.*low + kThumbCap;
  middle.*high = end.*low = thumb.*high - kThumbCap;
  draw(skin.thumbStart, start, kScrollbarPart_Thumb);
  draw(skin.thumbMiddle, middle, kScrollbarPart_Thumb);
  draw(skin.thumbEnd, end, kScrollbarPart_Thumb);

  if (!skin.grip || !CanAct()) return;
  // The grip is stored for a horizontal bar, 7 by 5, and turned to 5 by 7 for a vertical one. Half
  // its size, rounded down, is taken from the thumb's middle: a middle of (7, 100) puts its corner
  // at (5, 97).
  const CPoint size = vertical_ ? CPoint{kGripSize.y, kGripSize.x} : kGripSize;
  const CPoint at = GetMiddle(thumb) - CPoint{size.x / 2, size.y / 2};
  draw(skin.grip, {at.x, at.y, at.x + size.x, at.y + size.y}, kScrollbarPart_Track);
}

void CCustomScrollbar::DrawFlat(const Parts& parts) const {
  constexpr std::uint32_t kPressed = 0xFF00FF;
  constexpr std::uint32_t kHot = 0x00FF00;
  constexpr std::uint32_t kTrack = 0xFFFF00;
  constexpr std::uint32_t kArrow = 0x0000FF;
  constexpr std::uint32_t kThumb = 0xFF0000;
  const auto fill = [this](std::uint32_t part, const CRect& rect, std::uint32_t color) {
    // Pressed wins over hot when a part is both.
    const std::uint32_t shown = part == pressedPart_ ? kPressed : part == hotPart_ ? kHot : color;
    if (!rect.IsEmpty()) GetPort()->FillRect(rect, CBrush(CColor(shown)));
  };
  fill(kScrollbarPart_Track, parts.track, kTrack);
  // A page area shows only while it is hot or pressed. It is filled as far as the thumb's middle,
  // and the thumb, which must be painted last, covers the excess.
  for (const std::uint32_t page : {kScrollbarPart_PageDecrement, kScrollbarPart_PageIncrement}) {
    if (page == pressedPart_ || page == hotPart_) fill(page, GetPartRect(page, true), kTrack);
  }
  fill(kScrollbarPart_Decrement, parts.decrement, kArrow);
  fill(kScrollbarPart_Increment, parts.increment, kArrow);
  fill(kScrollbarPart_Thumb, parts.thumb, kThumb);
}

// The mouse

void CCustomScrollbar::MouseEnter(const CEventInfo& event) {
  // MouseWithin comes here too, so the hot part follows each move; SetState draws nothing while
  // the part stays the same.
  SetHotPart(HasRange() ? HitTest(event.location) : kScrollbarPart_None, true);
}

void CCustomScrollbar::HandlePrimaryDown(const CMouseButtonEvent& event) {
  // The tracker is a temporary that lives until Track returns. Presses from HandleContextDown
  // arrive here as well.
  if (HasRange() && CanAct()) CScrollbarTracker(*this).Track(event);
}

// Building

void CPaneBuilder<CCustomScrollbar>::RegisterConstants(CViewParams& params) {
  params.DefineConstants({NAMED(kScrollbarStyle_Default), NAMED(kScrollbarStyle_Outline),
                          NAMED(kScrollbarStyle_Trestle), NAMED(kScrollbarStyle_TrestleMini)});
}

void CPaneBuilder<CCustomScrollbar>::ResolveSize(CWindow* context, CViewParams& params) {
  const auto style = static_cast<std::uint32_t>(params.GetScrollbarStyle(kScrollbarStyle_Default));
  const std::int32_t thickness = CCustomScrollbar::GetThickness(style);
  const std::int32_t length = CCustomScrollbar::GetMinLength(style);
  const std::int32_t orientation = params.GetSliderOrientation(kScrollbar_ByShape);
  // An orientation left to the shape gets the thickness both ways, 15 by 15 for
  // kScrollbarStyle_Trestle. The base resolves the size afterwards, so it works with these
  // numbers.
  params.CompleteSize(orientation == kScrollbar_Horizontal ? length : thickness,
                      orientation == kScrollbar_Vertical ? length : thickness);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CCustomScrollbar>::Build(CView* parent, CViewParams& params) {
  return new CCustomScrollbar(parent, params);  // the parent owns it
}

}  // namespace Vantor

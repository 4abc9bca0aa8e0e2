/*
 * Runs a native scroll bar on a range of numbers that need not be whole. ShowValues turns the
 * stored numbers into the system's range, page and position; HandleScroll turns the user's actions
 * back into values and reports them to the parent. A gesture can take several calls, as in
 * dragging the thumb, so gestureStart_ keeps the value it began with until it ends.
 */
#include "framework/panes/CScrollBar.h"

#include <algorithm>
#include <cmath>

#include "framework/draw/CSystemPort.h"
#include "framework/foundation/Numeric.h"
#include "framework/panes/CValMsg.h"
#include "platform/Controls.h"

namespace Vantor {
namespace {

const CPaneBuilder<CScrollBar> builder("CScrollBar");

// HandleScroll gets the position as a signed 16-bit number, and this is the largest it can hold.
constexpr double kMostSteps = 32767;
constexpr std::int32_t kThickness = GetScrollbarThickness();
constexpr std::int32_t kLength = GetScrollbarMinLength();

}  // namespace

CScrollBar::CScrollBar(CView* parent, CViewParams& params)
    : CSystemControl(parent, params, {}, params.GetControlFont()),
      CScrollbarControl(params.GetNumberValue(0), params.GetNumberMinimum(0),
                        params.GetNumberMaximum(0), params.GetScrollPage(0),
                        params.GetScrollButtonIncrement(1), params.GetScrollPageIncrement(10)) {
  Create(params.GetSliderOrientation(kScrollbar_ByShape));
}

CScrollBar::CScrollBar(CView* parent, const CRect& frame, std::uint32_t options,
                       std::uint32_t binding, CObjID id, std::int32_t orientation,
                       const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                       const CNumber& pageSize)
    : CSystemControl(parent, frame, {}, options, binding, id, *parent->GetFont()),
      CScrollbarControl(value, minimum, maximum, pageSize, 1, 10) {
  Create(orientation);
}

void CScrollBar::Create(std::int32_t orientation) {
  // Settled before the native control is made, whose style depends on it. The values can be shown
  // only once that control exists.
  vertical_ = IsVerticalScrollbar(orientation, GetFrame());
  CreateNative(u"SCROLLBAR", vertical_ ? SBS_VERT : SBS_HORZ);
  ShowValues();
  ShowNative();
}

CPoint CScrollBar::GetNaturalSize() const {
  return vertical_ ? CPoint{kThickness, kLength} : CPoint{kLength, kThickness};
}

// The system's numbers

std::int32_t CScrollBar::GetSteps() const {
  // One step for each whole unit, rounded up: a range of 2.5 has 3 steps. A range of 100000 is
  // held at 32767, so a step is then worth about 3.05.
  return static_cast<std::int32_t>(std::min(std::ceil(GetMaximum() - GetMinimum()), kMostSteps));
}

std::int32_t CScrollBar::ToPosition(const CNumber& value) const {
  if (!CanBeEnabled()) return 0;
  return RoundToInt((value - GetMinimum()) * GetSteps() / (GetMaximum() - GetMinimum()));
}

CNumber CScrollBar::ToValue(std::int32_t position) const {
  if (!CanBeEnabled()) return GetMinimum();
  // Not an exact inverse of ToPosition: in a range from 0 to 2.5, value 1 has position 1, which
  // leads back to 0.83.
  return GetMinimum() + position * (GetMaximum() - GetMinimum()) / GetSteps();
}

void CScrollBar::ShowValues() {
  if (!GetNativeControl()) return;
  const std::int32_t steps = GetSteps();
  SCROLLINFO info{};
  info.cbSize = sizeof(info);
  info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_DISABLENOSCROLL;
  if (CanBeEnabled()) {
    const double page = GetPageSize() / (GetMaximum() - GetMinimum()) * steps;
    info.nPage = static_cast<UINT>(RoundToInt(std::clamp(page, 0.0, 1e9)));
  }
  // The system lets the thumb go no further than nMax less the page plus 1. For a range of 100 and
  // a page of 20, nMax is 119, and the last position is 119 - 19 = 100, the maximum.
  info.nMax = steps + std::max(static_cast<int>(info.nPage) - 1, 0);
  info.nPos = ToPosition(GetValue());
  SetScrollInfo(GetNativeControl(), SB_CTL, &info, FALSE);
}

void CScrollBar::SetValues4(const CNumber& value, const CNumber& minimum, const CNumber& maximum,
                            const CNumber& pageSize) {
  if (!StoreValues4(value, minimum, maximum, pageSize) || !GetNativeControl()) return;
  ShowValues();
  // Asked after the new numbers are stored, as they can decide whether there is anything to
  // scroll.
  EnableWindow(GetNativeControl(), CanAct() && CanBeEnabled());
  if (IsShown()) InvalidateAll();
}

// The user

void CScrollBar::Send(std::uint32_t code, const CNumber& oldValue, const CNumber& startValue) {
  PassUpValue(CValMsg<CNumber>(this, GetID(), code, GetValue(), oldValue, startValue));
}

bool CScrollBar::HandleScroll(std::uint16_t code, std::int16_t position) {
  const CNumber former = GetValue();
  CNumber value = former;
  switch (code) {
    case SB_LINEUP:
      value -= GetArrowStep();
      break;
    case SB_LINEDOWN:
      value += GetArrowStep();
      break;
    case SB_PAGEUP:
      value -= GetPageStep();
      break;
    case SB_PAGEDOWN:
      value += GetPageStep();
      break;
    case SB_THUMBPOSITION:
    case SB_THUMBTRACK:
      value = ToValue(position);
      break;
    case SB_TOP:
      value = GetMinimum();
      break;
    case SB_BOTTOM:
      value = GetMaximum();
      break;
    default:
      // SB_ENDSCROLL arrives here. It clears the start of the gesture and sends nothing.
      gestureStart_.reset();
      return true;
  }
  const bool begins = !gestureStart_;
  // Only tracking leaves the gesture open; an arrow click begins and ends it in one call. Dragging
  // from 10 over 12 to 15 sends the beginning, two changes, and on release the commit and the end.
  const bool ends = code != SB_THUMBTRACK;
  const CNumber start = gestureStart_.value_or(former);
  gestureStart_ = start;

  // Whoever hears of it may draw in the window, or delete the bar.
  CViewWatch watch(this);
  CSystemPort* port = GetPort();
  CPoint origin;
  CRegion clip;
  if (port) port->GetOriginAndClip(origin, clip);
  if (begins) Send(kValueChangeBegins, start, start);
  if (!watch.IsAlive()) return true;

  StoreValues(value, GetMinimum(), GetMaximum());
  // Read back, because a step near the end can carry `value` out of the range.
  const CNumber present = GetValue();
  // The native bar doesn't keep a new thumb position by itself; without this the thumb would jump
  // back.
  if (ends) SetScrollPos(GetNativeControl(), SB_CTL, ToPosition(present), TRUE);
  if (present != former) Send(kValueChanging, former, start);
  if (ends) {
    // A drag that returns to its start commits nothing but still ends. Each message may delete the
    // bar, so the watch is asked again before the next.
    if (watch.IsAlive() && present != start) Send(kValueCommitted, start, start);
    if (watch.IsAlive()) Send(kValueChangeEnds, former, start);
  }
  if (!watch.IsAlive()) return true;
  if (port) port->SetOriginAndClip(origin, clip);
  // Touches a member, so it must stay behind the check that the bar is still there.
  if (ends) gestureStart_.reset();
  return true;
}

void CPaneBuilder<CScrollBar>::ResolveSize(CWindow* context, CViewParams& params) {
  const std::int32_t orientation = params.GetSliderOrientation(kScrollbar_ByShape);
  // With no fixed orientation both defaults are the thickness, so that a longer side given by the
  // layout decides the shape.
  params.CompleteSize(orientation == kScrollbar_Horizontal ? kLength : kThickness,
                      orientation == kScrollbar_Vertical ? kLength : kThickness);
  CPaneBuilder<CPane>::ResolveSize(context, params);
}

CView* CPaneBuilder<CScrollBar>::Build(CView* parent, CViewParams& params) {
  return new CScrollBar(parent, params);  // the parent owns it
}

}  // namespace Vantor

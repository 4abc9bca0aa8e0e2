/*
 * Holds the value, flags and thumb place of a draggable slider and redraws what a change alters. A
 * press is handed to CSliderTracker, and hovering passes through SetFlag to SetState. Steps and
 * other direct choices go through ChangeValue, which pins, redraws and then sends one message.
 */
#include "framework/controls/CDragSlider.h"

#include <utility>

#include "framework/controls/CSliderTracker.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {

CDragSlider::CDragSlider(CView* parent, CViewParams& params)
    : CPane(parent, params),
      CSliderControl(params.GetNumberValue(0), params.GetNumberMinimum(0),
                     params.GetNumberMaximum(0)) {}

CDragSlider::CDragSlider(CView* parent, const CRect& frame, std::uint32_t options,
                         std::uint32_t binding, CObjID id, const CNumber& value,
                         const CNumber& minimum, const CNumber& maximum)
    : CPane(parent, frame, options, binding, id), CSliderControl(value, minimum, maximum) {}

// The value

CNumber CDragSlider::PinValue(const CNumber& value) const {
  CNumber pinned = value;
  PinNumber(pinned, GetMinimum(), GetMaximum());
  return pinned;
}

void CDragSlider::SetValues(const CNumber& value, const CNumber& minimum, const CNumber& maximum) {
  if (!StoreValues(value, minimum, maximum)) return;
  // Keeps place_ in line with the new value, since GetThumbPlace reads place_ during a drag.
  place_ = ValueToPlace(GetValue());
  if (IsShown()) InvalidateAll();
}

void CDragSlider::ChangeValue(const CNumber& value, std::uint32_t code) {
  const CNumber former = GetValue();
  const CNumber wanted = PinValue(value);
  // At a maximum of 100, a step of 5 is pinned back to 100 and sends nothing.
  if (wanted == former) return;
  AssignValue(wanted);
  RefreshAll(true);
  PassUpValue(CValMsg<CNumber>(this, GetID(), code, GetValue(), former, former));
}

void CDragSlider::Step(const CNumber& delta) { ChangeValue(GetValue() + delta, kValueStepped); }

// The state

double CDragSlider::GetThumbPlace() const {
  return flags_ & kDragging ? place_ : ValueToPlace(GetValue());
}

void CDragSlider::SetState(const State& state, bool redrawNow) {
  // Must be read before flags_ and place_ change, because GetThumbPlace depends on both.
  const double from = GetThumbPlace();
  const std::uint32_t former = std::exchange(flags_, state.flags);
  place_ = PinPlace(state.place);
  StoreValues(PinValue(state.value), GetMinimum(), GetMaximum());
  // The flags affect the look of the whole slider; a mere move needs only the region of the two
  // places.
  if (flags_ != former) return RefreshAll(redrawNow);
  const double to = GetThumbPlace();
  if (to != from) RefreshInContent(GetMovedRegion(from, to), redrawNow);
}

void CDragSlider::SetFlag(Flag flag, bool on) {
  State state = GetState();
  state.flags = on ? state.flags | flag : state.flags & ~flag;
  // MouseWithin sets the hover flag again and again, so an unchanged flag must not cause a redraw.
  if (state.flags != flags_) SetState(state, true);
}

// The mouse

void CDragSlider::MouseEnter(const CEventInfo&) { SetFlag(kRollover, true); }
void CDragSlider::MouseLeave() { SetFlag(kRollover, false); }

void CDragSlider::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (CanAct()) CSliderTracker(*this).Track(event);
}

}  // namespace Vantor

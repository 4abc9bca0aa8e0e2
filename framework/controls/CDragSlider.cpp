#include "framework/controls/CDragSlider.h"

#include <utility>

#include "framework/panes/CValMsg.h"
#include "framework/window/CTracker.h"

namespace Vantor {

// One drag of a slider. What its messages cause may delete the slider.
class CSliderTracker : public CTracker {
 public:
  explicit CSliderTracker(CDragSlider& slider) : CTracker(&slider), slider_(slider) {
    SetIdleSteps(slider.TracksIdle());
  }

 protected:
  bool Start() override {
    start_ = slider_.GetState();
    start_.place = slider_.GetThumbPlace();
    const CPoint& p = GetStart().location;
    if (slider_.HitThumb(p)) grip_ = start_.place - slider_.PointToPlace(p);
    Follow();
    return GetView();
  }

  bool Moved(bool, bool modifiersChanged) override {
    Follow(modifiersChanged);
    return GetView();
  }

  bool Idle(const CEventInfo& event) override {
    if (GetView()) {
      slider_.PassUpValue(
          CValueMessage(&slider_, event.modifiers, event.time, slider_.GetID(), kValueHeld));
    }
    return GetView();
  }

  void End(bool aborted) override {
    if (!GetView()) return;
    const CDragSlider::State last = slider_.GetState();
    CDragSlider::State end = aborted || !active_ ? start_ : last;
    end.flags = last.flags & CDragSlider::kRollover;
    slider_.SetState(end, active_);
    if (!active_) return;
    const CNumber value = slider_.GetValue();
    if (value != last.value) Send(kValueChanging, value, last.value);
    if (value != start_.value) Send(kValueCommitted, value, start_.value);
    Send(kValueChangeEnds, value, start_.value);
  }

 private:
  void Follow(bool sendAnyway = false) {
    if (!GetView()) return;
    const CPoint& p = GetEvent().location;
    const CDragSlider::State former = slider_.GetState();
    const bool begins = !active_ && slider_.HitTrack(p);
    active_ = active_ || begins;

    CDragSlider::State state = start_;
    state.flags = (former.flags & CDragSlider::kRollover) | CDragSlider::kDragging;
    if (active_) state.flags |= CDragSlider::kActive;
    if (active_ && slider_.WithinSlop(p)) {
      state.flags |= CDragSlider::kFollows;
      state.place = slider_.PinPlace(slider_.PointToPlace(p) + grip_);
      // A value between two places stays as long as the thumb does.
      if (state.place != start_.place) state.value = slider_.PlaceToValue(state.place);
    }
    slider_.SetState(state, true);
    if (!active_) return;
    const CNumber value = slider_.GetValue();
    if (begins) Send(kValueChangeBegins, start_.value, start_.value);
    if (value != former.value || (sendAnyway && !begins)) {
      Send(kValueChanging, value, former.value);
    }
  }

  void Send(std::uint32_t code, const CNumber& value, const CNumber& former) {
    if (!GetView()) return;
    slider_.PassUpValue(CValMsg<CNumber>(&slider_, GetEvent().modifiers, GetEvent().time,
                                         slider_.GetID(), code, value, former, start_.value));
  }

  CDragSlider& slider_;       // gone when GetView answers null
  CDragSlider::State start_;  // before the press
  double grip_ = 0;           // from the mouse to the thumb's place, when it was pressed itself
  bool active_ = false;
};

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
  place_ = ValueToPlace(GetValue());
  if (IsShown()) InvalidateAll();
}

void CDragSlider::ChangeValue(const CNumber& value, std::uint32_t code) {
  const CNumber former = GetValue();
  const CNumber wanted = PinValue(value);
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
  const double from = GetThumbPlace();
  const std::uint32_t former = std::exchange(flags_, state.flags);
  place_ = PinPlace(state.place);
  StoreValues(PinValue(state.value), GetMinimum(), GetMaximum());
  if (flags_ != former) return RefreshAll(redrawNow);
  const double to = GetThumbPlace();
  if (to != from) RefreshInContent(GetMovedRegion(from, to), redrawNow);
}

void CDragSlider::SetFlag(Flag flag, bool on) {
  State state = GetState();
  state.flags = on ? state.flags | flag : state.flags & ~flag;
  if (state.flags != flags_) SetState(state, true);
}

// The mouse

void CDragSlider::MouseEnter(const CEventInfo&) { SetFlag(kRollover, true); }
void CDragSlider::MouseLeave() { SetFlag(kRollover, false); }

void CDragSlider::HandlePrimaryDown(const CMouseButtonEvent& event) {
  if (CanAct()) CSliderTracker(*this).Track(event);
}

}  // namespace Vantor

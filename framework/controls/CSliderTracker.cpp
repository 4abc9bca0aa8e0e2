/*
 * Converts a drag into slider states and value messages. Follow builds a new state from the one
 * before the press, so a mouse beyond the slop puts the thumb and the value back. The change
 * messages wait until the mouse has hit the track: first the beginning, then the changes, and from
 * End a commit if the value differs from the first one, and the end.
 */
#include "framework/controls/CSliderTracker.h"

#include "framework/panes/CValMsg.h"

namespace Vantor {

CSliderTracker::CSliderTracker(CDragSlider& slider) : CTracker(&slider), slider_(slider) {
  SetIdleSteps(slider.TracksIdle());
}

bool CSliderTracker::Start() {
  start_ = slider_.GetState();
  start_.place = slider_.GetThumbPlace();
  const CPoint& p = GetStart().location;
  // Keeps the thumb from jumping: with its place at 40 and the press at 43, grip_ is -3, and a
  // mouse at 60 gives 57. A press beside the thumb leaves 0.
  if (slider_.HitThumb(p)) grip_ = start_.place - slider_.PointToPlace(p);
  Follow();
  return GetView();
}

bool CSliderTracker::Moved(bool, bool modifiersChanged) {
  Follow(modifiersChanged);
  return GetView();
}

bool CSliderTracker::Idle(const CEventInfo& event) {
  if (GetView()) {
    slider_.PassUpValue(
        CValueMessage(&slider_, event.modifiers, event.time, slider_.GetID(), kValueHeld));
  }
  return GetView();
}

void CSliderTracker::End(bool aborted) {
  if (!GetView()) return;
  const CDragSlider::State last = slider_.GetState();
  // After a drag from 20 to 50 that is aborted, the state goes back to 20: a change from 50 to 20
  // is sent, no commit, then the end.
  CDragSlider::State end = aborted || !active_ ? start_ : last;
  end.flags = last.flags & CDragSlider::kRollover;
  slider_.SetState(end, active_);
  if (!active_) return;
  const CNumber value = slider_.GetValue();
  if (value != last.value) Send(kValueChanging, value, last.value);
  if (value != start_.value) Send(kValueCommitted, value, start_.value);
  Send(kValueChangeEnds, value, start_.value);
}

void CSliderTracker::Follow(bool sendAnyway) {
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
  // A copy, as the receiver of the first message may delete the slider; Send then does nothing.
  const CNumber value = slider_.GetValue();
  if (begins) Send(kValueChangeBegins, start_.value, start_.value);
  if (value != former.value || (sendAnyway && !begins)) {
    Send(kValueChanging, value, former.value);
  }
}

void CSliderTracker::Send(std::uint32_t code, const CNumber& value, const CNumber& former) {
  if (!GetView()) return;
  slider_.PassUpValue(CValMsg<CNumber>(&slider_, GetEvent().modifiers, GetEvent().time,
                                       slider_.GetID(), code, value, former, start_.value));
}

}  // namespace Vantor

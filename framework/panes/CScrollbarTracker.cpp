/*
 * Turns a press on a drawn scroll bar into new values and the messages about them. Start notes the
 * pressed part and the value to return to, Moved follows the mouse, Idle repeats the steps, and
 * End commits or restores. The value is set on the bar and read back before it is sent, so that
 * listeners hear what the bar really holds. A listener may delete the bar, so a false result from
 * Send means that it must not be touched again.
 */
#include "framework/panes/CScrollbarTracker.h"

#include <algorithm>

#include "framework/foundation/Clock.h"
#include "framework/panes/CValMsg.h"

namespace Vantor {
namespace {

constexpr double kFirstRepeat = 0.333;  // seconds
constexpr double kFastestRepeat = 0.001;

}  // namespace

// Whoever hears of it may delete the bar.
bool CScrollbarTracker::Send(std::uint32_t code, const CNumber& value, const CNumber& oldValue) {
  bar_.PassUpValue(CValMsg<CNumber>(&bar_, GetEvent().modifiers, GetEvent().time, bar_.GetID(),
                                    code, value, oldValue, startValue_));
  return GetView();
}

bool CScrollbarTracker::Start() {
  repeatDelay_ = kFirstRepeat;
  lastStepTime_ = GetStart().time;
  startValue_ = bar_.GetValue();
  pressedPart_ = currentPart_ = bar_.HitTest(GetStart().location);
  switch (pressedPart_) {
    case kScrollbarPart_Thumb:
      // Moved adds the whole drag since the press to this offset, not one small move after
      // another, so rounding can't build up.
      grabOffset_ = bar_.GetThumbOffset(startValue_);
      bar_.SetParts(kScrollbarPart_None, pressedPart_, true);
      break;
    case kScrollbarPart_Decrement:
      step_ = -bar_.GetArrowStep();
      break;
    case kScrollbarPart_Increment:
      step_ = bar_.GetArrowStep();
      break;
    case kScrollbarPart_PageDecrement:
      step_ = -bar_.GetPageStep();
      break;
    case kScrollbarPart_PageIncrement:
      step_ = bar_.GetPageStep();
      break;
    default:
      return false;
  }
  if (pressedPart_ != kScrollbarPart_Thumb) {
    bar_.SetState(startValue_ + step_, kScrollbarPart_None, pressedPart_, true);
    ShowPressed(GetStart().location);
  }
  // Read before the first Send, whose listener may change the bar. From 10 with a step of 1, the
  // beginning is told with 10, then the change from 10 to 11.
  const CNumber value = bar_.GetValue();
  if (!Send(kValueChangeBegins, startValue_, startValue_)) return false;
  return value == startValue_ || Send(kValueChanging, value, startValue_);
}

// A part looks pressed only while the mouse is on it. A page step may move the thumb under it.
void CScrollbarTracker::ShowPressed(const CPoint& mouse) {
  currentPart_ = bar_.HitTest(mouse) == pressedPart_ ? pressedPart_ : kScrollbarPart_None;
  bar_.SetParts(kScrollbarPart_None, currentPart_, true);
}

bool CScrollbarTracker::Moved(bool, bool modifiersChanged) {
  if (!GetView()) return false;
  if (pressedPart_ != kScrollbarPart_Thumb) {
    ShowPressed(GetEvent().location);
    return true;
  }
  const CPoint drag = GetEvent().location - GetStart().location;
  const std::int32_t offset = bar_.IsVertical() ? drag.y : drag.x;
  const CNumber former = bar_.GetValue();
  // Back at the pressed place the exact start value returns, with no detour through pixels.
  bar_.SetState(offset == 0 ? startValue_ : bar_.GetValueAtOffset(grabOffset_ + offset),
                kScrollbarPart_None, pressedPart_, true);
  const CNumber value = bar_.GetValue();
  // A changed modifier key is told even when the value stands still.
  if (value == former && !modifiersChanged) return true;
  return Send(kValueChanging, value, former);
}

bool CScrollbarTracker::Idle(const CEventInfo& event) {
  if (!GetView()) return false;
  // The clock isn't reset while the mouse is off the part, so stepping can resume at once when it
  // returns.
  if (currentPart_ == kScrollbarPart_None || currentPart_ == kScrollbarPart_Thumb) return true;
  if (GetSecondsBetween(lastStepTime_, event.time) < repeatDelay_) return true;
  lastStepTime_ = event.time;
  // The waits shrink from 0.333 to 0.1665 to about 0.083 seconds, down to the limit.
  repeatDelay_ = std::max(repeatDelay_ / 2, kFastestRepeat);

  const CNumber former = bar_.GetValue();
  bar_.SetState(former + step_, kScrollbarPart_None, currentPart_, true);
  ShowPressed(GetEvent().location);
  const CNumber value = bar_.GetValue();
  return value == former || Send(kValueChanging, value, former);
}

void CScrollbarTracker::End(bool aborted) {
  if (!GetView()) return;
  const CNumber last = bar_.GetValue();
  bar_.SetState(aborted ? startValue_ : last, kScrollbarPart_None, kScrollbarPart_None, true);
  const CNumber value = bar_.GetValue();
  // An abort is told as one more change, back to the start value. Nothing is then committed, but
  // the end still follows.
  if (value != last && !Send(kValueChanging, value, last)) return;
  if (value != startValue_ && !Send(kValueCommitted, value, startValue_)) return;
  Send(kValueChangeEnds, value, startValue_);
}

}  // namespace Vantor

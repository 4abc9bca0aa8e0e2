#include "framework/window/CTimer.h"

#include "framework/foundation/CException.h"
#include "framework/foundation/CReporter.h"
#include "framework/foundation/Clock.h"
#include "framework/window/CWindow.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

// In whole milliseconds, as the native timers count: a difference of two times may fall short by a
// rounding error, and the timer would miss its turn.
bool IsOver(double interval, double elapsed) {
  return SecondsToMilliseconds(elapsed) >= SecondsToMilliseconds(interval);
}

}  // namespace

constinit CTimer* CTimer::first_ = nullptr;
constinit CTimer* CTimer::last_ = nullptr;
constinit CTimer::Walk* CTimer::innermostWalk_ = nullptr;

// A pass over the running timers. A timer may run a modal loop, which makes passes of its own.
struct CTimer::Walk {
  CTimer* current = first_;  // null once that timer has been stopped
  Walk* outer = innermostWalk_;

  Walk() { innermostWalk_ = this; }
  ~Walk() { innermostWalk_ = outer; }
};

CTimer::CTimer(double interval, CWindow* owner)
    : interval_(interval), lastFire_(GetTickSeconds()), owner_(owner) {}

CTimer::CTimer(Callback callback, void* context, CWindow* owner) : CTimer(owner) {
  SetCallback(callback, context);
}

CTimer::~CTimer() {
  if (!running_) return;
  Unlink();
  KillNativeTimer();
}

void CTimer::SetCallback(Callback callback, void* context) {
  callback_ = callback;
  context_ = context;
}

void CTimer::SetInterval(double seconds) {
  if (seconds == interval_) return;
  interval_ = seconds;
  if (!running_) return;
  lastFire_ = GetTickSeconds();
  KillNativeTimer();
  SetNativeTimer();
}

void CTimer::Start() {
  if (running_) return;
  SetNativeTimer();
  lastFire_ = GetTickSeconds();
  Link();
  Started();
}

void CTimer::Stop() {
  if (!running_) return;
  Unlink();
  KillNativeTimer();
  Stopped();
}

void CTimer::Fire(double now, double elapsed) {
  if (callback_) callback_(this, now, elapsed, context_);
}

void CTimer::FireDueTimers(double now) {
  Walk walk;
  while (CTimer* timer = walk.current) {
    const double elapsed = GetSecondsBetween(timer->lastFire_, now);
    if (!timer->nativeWindow_ && IsOver(timer->interval_, elapsed)) {
      timer->lastFire_ = now;
      timer->Fire(now, elapsed);
    }
    // A timer that stopped itself or is gone ends the pass; the others are due in the next one.
    if (walk.current) walk.current = walk.current->next_;
  }
}

// The message may have waited while its timer was stopped or deleted.
void CALLBACK CTimer::TimerProc(HWND, UINT, UINT_PTR id, DWORD time) {
  for (CTimer* timer = first_; timer; timer = timer->next_) {
    if (timer->nativeWindow_ && timer->nativeTimer_ == id) return timer->HandleTimer(time / 1000.0);
  }
}

void CTimer::HandleTimer(double now) {
  const double elapsed = GetSecondsBetween(lastFire_, now);
  lastFire_ = now;
  try {
    Fire(now, elapsed);
  } catch (...) {
    ReportCurrentException();
  }
}

// The timer of the thread only wakes the event loop.
void CTimer::SetNativeTimer() {
  const HWND window = owner_ ? owner_->GetHandle() : nullptr;
  const auto period = static_cast<UINT>(SecondsToMilliseconds(interval_));
  nativeTimer_ = window ? SetTimer(window, reinterpret_cast<UINT_PTR>(this), period, TimerProc)
                        : SetTimer(nullptr, 0, period, nullptr);
  CSystemError::ThrowIfFalse(nativeTimer_ != 0);
  nativeWindow_ = window;
}

void CTimer::KillNativeTimer() {
  if (nativeTimer_) KillTimer(nativeWindow_, nativeTimer_);
  nativeTimer_ = 0;
  nativeWindow_ = nullptr;
}

void CTimer::Link() {
  previous_ = last_;
  (last_ ? last_->next_ : first_) = this;
  last_ = this;
  running_ = true;
}

void CTimer::Unlink() {
  for (Walk* walk = innermostWalk_; walk; walk = walk->outer) {
    if (walk->current == this) walk->current = nullptr;
  }
  (previous_ ? previous_->next_ : first_) = next_;
  (next_ ? next_->previous_ : last_) = previous_;
  previous_ = next_ = nullptr;
  running_ = false;
}

}  // namespace Vantor

// A periodic timer.
//
// With an owner window that is open it fires as soon as it is due. Any other timer fires after the
// first event step in which it is due, and not while a system dialog is up.
//
//   CTimer timer(0.5, nullptr);
//   timer.SetCallback([](CTimer*, double now, double elapsed, void* view) { ... }, this);
//   timer.Start();
//
// Times are seconds on the tick clock.
#pragma once

#include "platform/Types.h"

namespace Vantor {

class CWindow;

class CTimer {
 public:
  using Callback = void (*)(CTimer* timer, double now, double elapsed, void* context);

  explicit CTimer(CWindow* owner) : CTimer(1.0, owner) {}
  CTimer(double interval, CWindow* owner);
  CTimer(Callback callback, void* context, CWindow* owner);
  CTimer(const CTimer&) = delete;
  CTimer& operator=(const CTimer&) = delete;
  virtual ~CTimer();

  void SetCallback(Callback callback, void* context);
  void SetInterval(double seconds);  // a new one begins now
  double GetInterval() const { return interval_; }

  void Start();  // CSystemError when the system has no timer left
  void Stop();
  bool IsRunning() const { return running_; }

  // Fires the due timers that have no window. Called after every event step.
  static void FireDueTimers(double now);

 protected:
  virtual void Started() {}
  virtual void Stopped() {}
  // Calls the callback. May stop and even delete the timer.
  virtual void Fire(double now, double elapsed);

 private:
  struct Walk;

  static void CALLBACK TimerProc(HWND window, UINT message, UINT_PTR timer, DWORD time);
  void HandleTimer(double now);
  void SetNativeTimer();
  void KillNativeTimer();
  void Link();
  void Unlink();

  static CTimer* first_;  // the running timers in the order of their start
  static CTimer* last_;
  static Walk* innermostWalk_;

  CTimer* previous_ = nullptr;
  CTimer* next_ = nullptr;
  bool running_ = false;
  double interval_;
  double lastFire_;
  Callback callback_ = nullptr;
  void* context_ = nullptr;
  CWindow* owner_;
  HWND nativeWindow_ = nullptr;  // that the native timer was set with; null for the thread's
  UINT_PTR nativeTimer_ = 0;     // 0 for none
};

}  // namespace Vantor

/*
 * Checks timers against a clock that the tests move themselves. Pass moves it on and fires what is
 * due, and the timers log their names, so a log shows who fired in which pass. A timer that
 * belongs to a window is left alone by Pass and fires from the message queue instead, which is why
 * its test needs HandleAll.
 */
#include "framework/foundation/CException.h"
#include "framework/window/CTimer.h"
#include "platform/Kernel.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

class TimerTest : public ProcessFixture {
 protected:
  // Logs its name whenever it fires, and then does what it was given.
  class Timer : public CTimer {
   public:
    Timer(TimerTest& test, std::string name, double interval, CWindow* owner = nullptr)
        : CTimer(interval, owner), test_(test), name_(std::move(name)) {}
    std::function<void()> action;
    double elapsed = 0;

   protected:
    void Stopped() override { test_.Log(name_ + " stopped"); }
    void Fire(double, double time) override {
      elapsed = time;
      test_.Log(name_);
      // Runs a copy, because the action may replace itself or delete the timer that holds it while
      // it runs.
      if (const auto now = action) now();  // the timer may be gone afterwards
    }

   private:
    TimerTest& test_;
    std::string name_;
  };

  static void Pass(std::uint64_t milliseconds) {
    Platform::PassTime(milliseconds);
    CTimer::FireDueTimers(GetTickSeconds());
  }
};

TEST_F(TimerTest, CallsBackEverySecond) {
  int calls = 0;
  CTimer timer([](CTimer*, double, double, void* count) { ++*static_cast<int*>(count); }, &calls,
               nullptr);
  timer.Start();
  for (int i = 0; i < 5; ++i) Pass(500);
  EXPECT_EQ(calls, 2);
}

TEST_F(TimerTest, FiresWhenItIsDue) {
  Timer timer(*this, "a", 0.5);
  Pass(600);
  timer.Start();
  Pass(499);
  EXPECT_EQ(TakeLog(), "");
  // 2000 ms after the start four intervals have gone by, yet the timer fires once and is told the
  // whole time.
  Pass(1501);
  EXPECT_EQ(TakeLog(), "a");
  EXPECT_DOUBLE_EQ(timer.elapsed, 2.0);

  Pass(400);
  timer.Start();
  timer.SetInterval(0.5);  // neither begins anew
  Pass(100);
  EXPECT_EQ(TakeLog(), "a");
  Pass(400);
  // A new interval counts from here; otherwise the 400 ms already gone by would make the timer due
  // at once.
  timer.SetInterval(0.2);
  Pass(199);
  EXPECT_EQ(TakeLog(), "");
  Pass(1);
  timer.Stop();
  timer.Stop();
  Pass(1000);
  EXPECT_EQ(TakeLog(), "a, a stopped");
}

TEST_F(TimerTest, GoesOnWhenTheClockBeginsAgain) {
  Timer timer(*this, "a", 1);
  Platform::PassTime(0xFFFFFFFF - GetTickCount() - 300);
  // The clock is 300 ms before its end here. After 1000 ms more it stands at 699, a smaller number
  // than at the start, and the timer must still find that one second has passed.
  timer.Start();
  Pass(999);
  EXPECT_EQ(TakeLog(), "");
  Pass(1);
  EXPECT_EQ(TakeLog(), "a");
  EXPECT_LT(GetTickSeconds(), 1);
  EXPECT_NEAR(timer.elapsed, 1, 1e-6);
}

// Whoever stops itself or dies ends the pass; the others fire in the next one.
TEST_F(TimerTest, TimersMayStopAndDeleteOneAnother) {
  auto first = std::make_unique<Timer>(*this, "first", 0.1);
  auto second = std::make_unique<Timer>(*this, "second", 0.1);
  auto third = std::make_unique<Timer>(*this, "third", 0.1);
  for (Timer* timer : {first.get(), second.get(), third.get()}) timer->Start();

  first->action = [&] { second.reset(); };
  Pass(100);
  EXPECT_EQ(TakeLog(), "first, third");
  first->action = [&] { first.reset(); };
  Pass(100);
  EXPECT_EQ(TakeLog(), "first");
  third->action = [&] { third->Stop(); };
  // The third timer was already due in the pass that the first one ended, so no time has to go by.
  Pass(0);
  EXPECT_EQ(TakeLog(), "third, third stopped");
  third->action = [&] {  // as a modal loop does
    third->action = [&] { third.reset(); };
    Pass(100);
  };
  third->Start();
  Pass(100);
  EXPECT_EQ(TakeLog(), "third, third");
}

TEST_F(TimerTest, AWindowsTimerFiresByItself) {
  Window window(*this, "window", {50, 50, 60, 60});
  Timer timer(*this, "a", 0.01, &window);
  auto other = std::make_unique<Timer>(*this, "b", 0.02, &window);
  HandleAll();
  timer.action = [] { throw CError("Broken"); };
  timer.Start();
  Pass(10);
  EXPECT_EQ(TakeLog(), "");
  HandleAll();
  // The timer may have fired more than once by now, so only the first 16 characters are compared.
  EXPECT_EQ(TakeLog().substr(0, 16), "a, alert: Broken");
  timer.action = nullptr;

  // Its message may come too late.
  other->Start();
  Platform::PassTime(20);
  MSG message;
  do {
    // The message carries the address of its timer. The first timer is still running, so its
    // messages are taken out and passed over.
    ASSERT_TRUE(PeekMessageW(&message, nullptr, WM_TIMER, WM_TIMER, PM_REMOVE));
  } while (message.wParam != reinterpret_cast<WPARAM>(static_cast<CTimer*>(other.get())));
  TakeLog();
  other.reset();
  DispatchMessageW(&message);
  EXPECT_EQ(TakeLog(), "");
}

}  // namespace
}  // namespace Vantor

// A modal run from its first event to its last, with all that takes part in the event loop.
#include "framework/foundation/CException.h"
#include "framework/foundation/CIdleTask.h"
#include "framework/window/CTimer.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

class ModalRunTest : public ProcessFixture {};

// The input handler, the posted events, the idle task and the timer write to one log, so its order
// shows which source the loop serves first.
TEST_F(ModalRunTest, HandlesEverythingInOrder) {
  const HWND window = Make(WS_POPUP | WS_VISIBLE, {100, 100, 300, 300});
  handler = [this](HWND, UINT message, WPARAM key, LPARAM) -> std::optional<LRESULT> {
    if (message == WM_LBUTTONDOWN) Log("press");
    if (message == WM_KEYDOWN) {
      Log("key");
      if (key == VK_F1) throw CError("Broken");
    }
    return std::nullopt;
  };
  SetFocus(window);
  HandleAll();

  struct Idle : CIdleTask {
    explicit Idle(ModalRunTest& owner) : test(owner) {}
    // True asks for another run: the first call returns true and the second false, so one Enqueue
    // logs "idle" twice.
    bool Run() override {
      test.Log("idle");
      return ++runs < 2;
    }
    ModalRunTest& test;
    int runs = 0;
  } idle(*this);

  Executable dialog(*this, "dialog", &process);
  dialog.mayClose = false;
  struct Context {
    ModalRunTest& test;
    Executable& dialog;
    int ticks = 0;
  } context{*this, dialog};
  CTimer timer(
      [](CTimer* fired, double, double, void* data) {
        auto& [test, executable, ticks] = *static_cast<Context*>(data);
        test.Log("tick");
        if (++ticks == 1) throw CError("Broken");
        // CanClose has to be asked after this callback returns, since mayClose is set below the
        // request. Tick 2 leaves it false and the dialog stays; tick 3 makes it true and the
        // dialog closes.
        executable.SetCloseRequest(true);  // refused the first time
        executable.mayClose = ticks == 3;
        if (ticks == 3) fired->Stop();
      },
      &context, nullptr);
  timer.SetInterval(0.3);
  timer.Start();

  Post("when quiet", -1, [&idle] { idle.Enqueue(); });
  Post("normal", 0);
  Post("urgent", 1, [this] {
    clerk.Press(150, 150);
    clerk.Release(150, 150);
    clerk.Key(VK_F1, true);
    clerk.Key(VK_F1, false);
    clerk.Key(VK_F2, true);
  });
  dialog.Run();
  // Priority 1 passes 0 although it was posted last, and -1 waits until the played input is
  // handled. An exception ends in an alert and not in the end of the run: F2 still logs the second
  // "key" after F1 has thrown.
  EXPECT_EQ(TakeLog(),
            "+dialog, urgent, normal, press, key, alert: Broken, key, when quiet, idle, idle, "
            "tick, alert: Broken, tick, tick, -dialog");
}

}  // namespace
}  // namespace Vantor

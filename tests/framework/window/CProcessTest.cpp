/*
 * Drives the event loop of a process and checks what it does with events, window messages, idle
 * work, the cursor, accelerators, tracking and preferences. A test usually queues its work through
 * the fixture, lets HandleAll or single steps carry it out, and compares the order in the
 * fixture's log. Time and the user are played: Platform::PassTime moves the clock on and clerk
 * works keys and mouse, so what comes before a check decides which work is due.
 */
#include "framework/foundation/CContainer.h"
#include "framework/foundation/CException.h"
#include "framework/foundation/CIdleTask.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTracker.h"
#include "platform/Accelerators.h"
#include "platform/Kernel.h"
#include "tests/framework/foundation/TestFolder.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

constexpr RECT kPlace{100, 100, 300, 300};

class ProcessTest : public ProcessFixture {
 protected:
  // Every posted message of the window is logged.
  HWND MakeLoggedWindow() {
    const HWND window = Make(WS_POPUP | WS_VISIBLE, kPlace);
    // Empties the queue before the handler is set, so messages from making the window don't reach
    // it.
    HandleAll();
    handler = [this](HWND, UINT message, WPARAM number, LPARAM) -> std::optional<LRESULT> {
      if (message != WM_USER) return std::nullopt;
      Log("message " + std::to_string(number));
      return 0;
    };
    return window;
  }
};

TEST_F(ProcessTest, RunsEventsByPriorityAndAge) {
  const HWND window = MakeLoggedWindow();
  Post("later", -1);
  Post("first", 0);
  Post("second", 0);
  // The window message takes its place among the events of priority 0 by age: behind first and
  // second, and ahead of the event posted 5 ms later.
  PostMessageW(window, WM_USER, 1, 0);
  Platform::PassTime(5);
  Post("after it", 0);
  Post("urgent", 1);
  ASSERT_TRUE(process.PeekProcessEvent());
  EXPECT_EQ(process.PeekProcessEvent()->GetPriority(), 1);
  HandleAll();
  EXPECT_FALSE(process.PeekProcessEvent());
  EXPECT_EQ(TakeLog(), "urgent, first, second, message 1, after it, later");
}

// The clock of the events begins again after 49.7 days.
TEST_F(ProcessTest, OrdersEventsAcrossTheEndOfTheClock) {
  const HWND window = MakeLoggedWindow();
  const std::uint64_t untilEnd = 0xFFFFFFFF - (Platform::ClockMilliseconds() & 0xFFFFFFFF);
  // Stops 5 ms before the low 32 bits are full, at 0xFFFFFFFA. The 20 ms below carry them over to
  // 14, so the message has the smaller number though it is the younger one, and a plain comparison
  // would put it first.
  Platform::PassTime(untilEnd - 5);
  Post("before", 0);
  Platform::PassTime(20);
  PostMessageW(window, WM_USER, 1, 0);
  HandleAll();
  EXPECT_EQ(TakeLog(), "before, message 1");
}

TEST_F(ProcessTest, ReportsFailuresAndGoesOn) {
  const HWND window = MakeLoggedWindow();
  handler = [](HWND, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    // The text of a foreign exception is not shown; the alert has a general one. The text of a
    // CError does appear.
    if (message == WM_USER) throw std::runtime_error("not for users");
    return std::nullopt;
  };
  PostMessageW(window, WM_USER, 0, 0);
  EXPECT_TRUE(process.DoEventStep());
  Post("bad", 0, [] { throw CError("Broken"); });
  Post("good", 0);
  HandleAll();
  EXPECT_EQ(TakeLog(), "alert: could not be completed, bad, alert: Broken, good");
}

TEST_F(ProcessTest, ForgetsEventsOfADestroyedMessenger) {
  auto messenger = std::make_unique<CMessenger>();
  PostMessageEvent(CCommandMessage(kCommandCopy), messenger.get(), EMessageRouting::kTo, -1);
  EXPECT_TRUE(process.HasPendingEvents());
  messenger.reset();
  EXPECT_FALSE(process.HasPendingEvents());
}

TEST_F(ProcessTest, IdleWorkFollowsTimersAndPaints) {
  struct Task : CIdleTask {
    bool Run() override { return ++runs < 3; }
    int runs = 0;
  } task;
  task.Enqueue();
  const HWND window = MakeLoggedWindow();
  // HandleAll in MakeLoggedWindow may have run the task already, so its count and its place in the
  // queue are set up again.
  task.runs = 0;
  task.Enqueue();

  InvalidateRect(window, nullptr, FALSE);
  handler = [](HWND handle, UINT message, WPARAM, LPARAM) -> std::optional<LRESULT> {
    // Windows sends WM_PAINT again for as long as part of the window is invalid.
    if (message == WM_PAINT) ValidateRect(handle, nullptr);
    return std::nullopt;
  };
  // This step goes on to idle work and answers false. With a posted message the step answers true
  // and the task has to wait.
  EXPECT_FALSE(process.DoEventStep());
  EXPECT_EQ(task.runs, 1);
  PostMessageW(window, WM_USER, 0, 0);
  EXPECT_TRUE(process.DoEventStep());
  EXPECT_EQ(task.runs, 1);
  // After one run of three the task still wants to go on, but kStep_NoIdle holds it back.
  EXPECT_FALSE(process.DoEventStep(CProcess::kStep_NoWait | CProcess::kStep_NoIdle));
  EXPECT_EQ(task.runs, 1);

  // With nothing to do the step sleeps, but not for long.
  task.Dequeue();
  const std::uint64_t start = Platform::ClockMilliseconds();
  EXPECT_FALSE(process.DoEventStep());
  EXPECT_LE(Platform::ClockMilliseconds() - start, 110u);
}

TEST_F(ProcessTest, QuitsTheInnermostRunOrItself) {
  process.Open();
  EXPECT_TRUE(process.DispatchCommand(CCommandMessage(kCommandQuit)));
  EXPECT_TRUE(process.IsCloseRequested());
  EXPECT_FALSE(process.DispatchCommand(CCommandMessage(kCommandCopy)));
  process.SetCloseRequest(false);

  Executable dialog(*this, "dialog", &process);
  // Posted before Run, so the loop of the dialog handles it. The command goes to the current
  // target and ends that loop.
  Post("quit", 0, [] { CMessenger::GetTarget()->DispatchCommand(CCommandMessage(kCommandQuit)); });
  dialog.Run();
  EXPECT_EQ(TakeLog(), "+dialog, quit, -dialog");
}

TEST_F(ProcessTest, LetsTheWindowUnderTheMouseSetTheCursor) {
  Window window(*this, "over", {100, 100, 300, 300});
  Window other(*this, "other", {400, 100, 500, 200});
  // Lies 20 to the right of the first window's left edge, hence "over 20" in the log, and outside
  // the second window.
  const CEventInfo inside({120, 130}, CKeyModifiers(), 0);

  window.BringToFront();
  TakeLog();
  process.AdjustCursor(inside);
  EXPECT_EQ(TakeLog(), "over 20");
  EXPECT_EQ(CView::GetHoverView(), &window);
  process.AdjustCursor(CEventInfo({20, 20}, CKeyModifiers(), 0));
  EXPECT_EQ(CView::GetHoverView(), nullptr);
  other.BringToFront();
  TakeLog();
  process.AdjustCursor(inside);
  EXPECT_EQ(TakeLog(), "");

  window.BringToFront();
  window.SetIgnoreMouseEvents(true);
  // Takes the cursor away, so the check shows that the process sets one when the window is passed
  // over.
  SetCursor(nullptr);
  process.AdjustCursor(inside);
  EXPECT_NE(GetCursor(), nullptr);

  window.SetIgnoreMouseEvents(false);
  CDesktop& desktop = *CServiceT<CDesktop>::Get(true);
  // Neither during a drag nor in a suspended process is the window asked; the log is checked once
  // for both.
  desktop.SetDragWindow(&window);
  TakeLog();
  process.AdjustCursor(inside);
  desktop.SetDragWindow(nullptr);
  process.SuspendTree();
  process.AdjustCursor(inside);
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(ProcessTest, TranslatesAccelerators) {
  struct Accelerating : CProcess {
    HACCEL GetAccelerators(HWND&) const override { return table; }
    HACCEL table = nullptr;
  } accelerating;
  const ACCEL entry{FVIRTKEY, 'Q', 42};
  accelerating.table = CreateAcceleratorTableW(&entry, 1);
  SetFocus(MakeLoggedWindow());
  log.clear();
  clerk.Key('Q', true);
  // With kStep_NoWait a step that finds nothing to do returns false at once, which ends the loop.
  while (accelerating.DoEventStep(CProcess::kStep_NoWait)) {
  }
  EXPECT_EQ(Logged({{WM_KEYDOWN, "key"}, {WM_COMMAND, "command"}}), "command");
  DestroyAcceleratorTable(accelerating.table);
}

class LoggingTracker : public CTracker {
 public:
  LoggingTracker(std::string& text, CContext* context) : CTracker(0, context), text_(text) {}
  CObjID GetButton() const override { return kMouseButtonPrimary; }
  bool Step(const CEventInfo& event) override {
    const bool moved = event.location.x != x_;
    x_ = event.location.x;
    if (moved) text_ += "at " + std::to_string(x_) + " ";
    return moved;
  }
  bool WantsIdle() const override { return !stopped; }
  void IdleStep(const CEventInfo&) override { ++idleSteps; }
  void Stop() override { stopped = true; }

  bool stopped = false;
  int idleSteps = 0;

 private:
  std::string& text_;
  int x_ = 0;
};

TEST_F(ProcessTest, TracksTheMouseUntilTheRelease) {
  const HWND window = MakeLoggedWindow();
  clerk.Press(150, 150);
  HandleAll();
  log.clear();
  std::string text;
  LoggingTracker tracker(text, nullptr);

  PostMessageW(window, WM_USER, 1, 0);  // left alone, and no reason to hurry
  const std::uint64_t start = Platform::ClockMilliseconds();
  // Turns without news wait a little, 10 to 20 ms on average. The first one sees the mouse come
  // from 0 to 150, so the check below allows for fewer than 20 idle steps.
  for (int turn = 0; turn < 20; ++turn) process.DoTrackingStep(tracker);
  const std::uint64_t passed = Platform::ClockMilliseconds() - start;
  EXPECT_GE(passed, 20u * 10);
  EXPECT_LE(passed, 20u * 20);
  EXPECT_GE(tracker.idleSteps, 18);

  clerk.Move(160, 150);
  // The key reaches the window during the tracking. The release ends the tracking, but its message
  // stays in the queue with WM_USER until HandleAll.
  clerk.Key('A', true);
  clerk.Move(170, 150);
  clerk.Release(170, 150);
  while (!tracker.stopped) process.DoTrackingStep(tracker);
  EXPECT_EQ(text, "at 150 at 160 at 170 ");
  const std::vector<std::pair<UINT, const char*>> names{
      {WM_KEYDOWN, "key"}, {WM_LBUTTONUP, "up"}, {WM_USER, "user"}};
  EXPECT_EQ(Logged(names), "key");
  HandleAll();
  EXPECT_EQ(Logged(names), "key user up");
}

TEST_F(ProcessTest, KeepsPreferences) {
  CMemoryContainer written(16);
  written.WriteLong(0x12345678);
  for (const bool useRegistry : {false, true}) {
    const auto read = [&](const char* name, CMemoryContainer& container) {
      return process.ReadPreferences("Software\\Test", name, name, container, useRegistry);
    };
    CMemoryContainer container(16);
    // Old content, which a read that finds nothing must clear.
    container.WriteLong(1);
    EXPECT_FALSE(read("Nothing", container));
    EXPECT_EQ(container.GetLength(), 0u);
    ASSERT_TRUE(process.WritePreferences("Software\\Test", "$$$/Test/File=Settings", "Settings",
                                         written, useRegistry));
    ASSERT_TRUE(read("Settings", container));
    EXPECT_EQ(container.GetPosition(), 0u);
    EXPECT_EQ(container.ReadLong(), 0x12345678u);
  }

  // A full disk keeps new ones out, and the old ones in.
  CMemoryContainer large(16);
  large.SetLength(5000);
  {
    // The limit ends with the block. 5000 bytes don't fit under it, and the four written in the
    // loop are still there afterwards.
    const FileSizeLimit limit(1000);
    EXPECT_FALSE(process.WritePreferences("", "", "Settings", large, false));
  }
  CMemoryContainer kept(16);
  EXPECT_TRUE(process.ReadPreferences("", "", "Settings", kept, false));
  EXPECT_EQ(kept.GetLength(), 4u);

  const CMemoryContainer empty(16);
  EXPECT_FALSE(process.WritePreferences("Software\\Test", "Empty", "", empty, true));
}

TEST_F(ProcessTest, LeavesOthersMoreTimeWhileItIsInactive) {
  for (const bool isUrgent : {false, true}) {
    const double active = process.GetWaitInterval(isUrgent);
    process.SuspendTree();
    EXPECT_GT(process.GetWaitInterval(isUrgent), active);
    // Without this the second turn would take the inactive interval for the active one.
    process.ResumeTree(true);
  }
}

TEST_F(ProcessTest, KnowsItsFile) {
  EXPECT_TRUE(process.GetModuleFile().Exists());
  EXPECT_TRUE(process.GetModuleFolder().Exists());
}

}  // namespace
}  // namespace Vantor

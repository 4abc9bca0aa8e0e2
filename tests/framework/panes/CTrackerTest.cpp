/*
 * Plays scripted mouse and keyboard input on real windows and checks which tracker hooks run, and
 * in what order. A pane starts a tracker from inside its press handler, and Track keeps handling
 * input there until the release or an abort. The hooks write to one shared log, which has to be
 * cleared before each script and is compared as a whole. The last test does the same with a
 * tracker that passes its hooks on to the pane.
 */
#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CProcess.h"
#include "framework/window/CTracker.h"
#include "tests/framework/panes/StripedPane.h"
#include "tests/support/ControlsTest.h"
#include "tests/support/ScriptedDesktop.h"
#include "tests/support/ViewWindow.h"

namespace Vantor {
namespace {

std::string log;

void Log(const std::string& event) { log += (log.empty() ? "" : " ") + event; }

// Each hook with a callback logs first and then runs it, so a callback that throws, aborts or
// deletes the pane still leaves the entry of its hook.
class LoggingTracker : public CTracker {
 public:
  using CTracker::CTracker;

  // False ends the tracking before it moves: neither Moved nor End runs, but Finish does.
  bool startResult = true;
  std::function<void()> onStart, onMove, onEnd;

 protected:
  void Begin() override { Log("begin"); }
  bool Start() override {
    Log("start");
    if (onStart) onStart();
    return startResult;
  }
  bool Moved(bool moved, bool modifiersChanged) override {
    // In the pane's own coordinates: the pane starts at 110, 110 of the screen, so 130, 125 is
    // logged as 20,15.
    const CPoint p = GetEvent().location;
    if (modifiersChanged) Log("keys");
    if (moved) Log(std::to_string(p.x) + "," + std::to_string(p.y));
    if (onMove) onMove();
    return true;
  }
  void End(bool aborted) override {
    Log(aborted ? "abort" : "end");
    if (onEnd) onEnd();
  }
  bool Finish() override {
    Log("finish");
    return true;
  }
};

// Starts what it is told to when it is pressed.
class Pressed : public StripedScrollPane {
 public:
  using StripedScrollPane::StripedScrollPane;
  void HandlePrimaryDown(const CMouseButtonEvent& event) override {
    // onPress goes away with the pane, and a function must not be destroyed while it runs, so the
    // copy is what gets called.
    const auto handler = onPress;  // it may delete the pane
    handler(event);
  }
  std::function<void(const CMouseButtonEvent&)> onPress;
};

// What the log says after the script has been played on a pane from (10, 10) to (110, 110), which
// stands in a window at (100, 100) of the screen and shows part of 200 x 200 pixels.
std::string Play(const std::string& script,
                 const std::function<void(Pressed*, const CMouseButtonEvent&)>& onPress) {
  const ScriptedDesktop desktop(script);
  CProcess process;
  log.clear();
  {
    ViewWindow window(200, 200, {100, 100});
    auto* pane = new Pressed(&window, {10, 10, 110, 110}, 0, kBind_Scrollable, 200, 200, CObjID());
    bool done = false;
    pane->onPress = [&](const CMouseButtonEvent& event) {
      onPress(pane, event);
      done = true;
    };
    // The whole tracking happens inside one of these steps. The limit makes a script whose press
    // misses the pane fail instead of hanging.
    for (int i = 0; i < 500 && !done; ++i) process.DoEventStep(0);
    EXPECT_TRUE(done);
    // However the tracking ended, no tracker may remain current and the mouse must be released.
    EXPECT_EQ(CTracker::GetCurrent(), nullptr);
    EXPECT_EQ(GetCapture(), nullptr);
  }
  return log;
}

TEST(CTracker, FollowsTheMouseUntilTheRelease) {
  const auto track = [](Pressed* pane, const CMouseButtonEvent& event) {
    EXPECT_TRUE(LoggingTracker(pane).Track(event));
  };
  // Two steps lead through the midpoint 130, 125 to 140, 130, which gives two moves.
  EXPECT_EQ(Play("drag 120 120 140 130 2", track), "begin start 20,15 30,20 end finish");
  // The mouse stands still here; pressing and letting go of Shift each call Moved with
  // modifiersChanged alone.
  EXPECT_EQ(Play("move 120 120\npress\nwait 50\nhold Shift\nwait 50\nlet Shift\nrelease", track),
            "begin start keys keys end finish");
}

TEST(CTracker, EndsCleanly) {
  EXPECT_EQ(Play("drag 120 120 140 130 2",
                 [](Pressed* pane, const CMouseButtonEvent& event) {
                   LoggingTracker tracker(pane);
                   tracker.startResult = false;
                   tracker.Track(event);
                 }),
            "begin start finish");
  // Each hook runs once, whoever gives up.
  EXPECT_EQ(Play("drag 120 120 140 130 2",
                 [](Pressed* pane, const CMouseButtonEvent& event) {
                   LoggingTracker tracker(pane);
                   // Aborting in the first move leaves out the second one, and End hears of the
                   // abort once.
                   tracker.onMove = [&] { tracker.Abort(); };
                   // Deletes the pane while the tracker is still finishing, so Finish has to
                   // manage without a view.
                   tracker.onEnd = [&] { delete pane; };
                   tracker.Track(event);
                   EXPECT_EQ(tracker.GetView(), nullptr);
                 }),
            "begin start 20,15 abort finish");
  EXPECT_EQ(Play("drag 120 120 140 130 2",
                 [](Pressed* pane, const CMouseButtonEvent& event) {
                   LoggingTracker tracker(pane);
                   tracker.onStart = [&] { tracker.Abort(); };  // as when a message comes up
                   tracker.Track(event);
                 }),
            "begin start abort finish");
  EXPECT_EQ(Play("drag 120 120 140 130 2",
                 [](Pressed* pane, const CMouseButtonEvent& event) {
                   LoggingTracker tracker(pane);
                   // Track still runs End and Finish before it lets the exception out, so the
                   // capture is not left behind.
                   tracker.onStart = [] { throw std::runtime_error("no"); };
                   EXPECT_THROW(tracker.Track(event), std::runtime_error);
                 }),
            "begin start abort finish");
  EXPECT_EQ(Play("drag 120 120 140 130 2",
                 [](Pressed* pane, const CMouseButtonEvent& event) {
                   LoggingTracker tracker(pane);
                   tracker.onMove = [] { throw std::runtime_error("no"); };
                   EXPECT_THROW(tracker.Track(event), std::runtime_error);
                 }),
            "begin start 20,15 abort finish");
  EXPECT_EQ(Play("drag 120 120 140 130 2",
                 [](Pressed* pane, const CMouseButtonEvent& event) {
                   LoggingTracker tracker(pane);
                   // Losing the pane during a move stops the tracking too, but End is told of a
                   // normal end, not of an abort.
                   tracker.onMove = [&] { delete pane; };
                   tracker.Track(event);
                   EXPECT_EQ(tracker.GetView(), nullptr);
                 }),
            "begin start 20,15 end finish");
}

TEST(CTracker, ScrollsWhileTheMouseIsOutside) {
  CPoint reached;
  int turns = 0;
  // Both start as the opposite of what is expected, so the test fails if onMove is not called.
  bool goesOn = true;
  bool goesBack = false;
  Play("move 120 120\npress\nmove 215 150\nwait 400\nrelease",
       [&](Pressed* pane, const CMouseButtonEvent& event) {
         LoggingTracker tracker(pane, kTrack_AutoScrollX | kTrack_AutoScrollY);
         tracker.onMove = [&] {
           ++turns;
           // The pane spans 110 to 210 on the screen, so 215 is beyond its right edge and 105
           // beyond its left. The answers of the last turn are the ones that remain.
           goesOn = tracker.WouldAutoScroll({215, 150});
           goesBack = tracker.WouldAutoScroll({105, 150});
         };
         tracker.Track(event);
         reached = pane->GetScrollPosition();
       });
  // 200 pixels of content in a pane of 100 leave 100 to scroll. Sixteen turns of 6 make 96 and the
  // seventeenth adds the last 4; y stays 0 because 150 is within the pane.
  EXPECT_EQ(reached, (CPoint{100, 0}));
  EXPECT_EQ(turns, 17);              // 6 pixels at a time
  EXPECT_TRUE(goesBack && !goesOn);  // from the end
}

TEST(CTracker, TellsClicksFromDragsAndLongPresses) {
  struct Case {
    const char* script;
    CPoint threshold;
    double delay;
    bool result;
  };
  // A drag counts from the threshold on: 2 pixels are too few for 3, and 3 are enough. A threshold
  // of 0 makes even a plain click a drag. Waits are in milliseconds, delays in seconds, so 900
  // exceeds 0.5 and 200 does not.
  const Case cases[] = {{"click 120 120", {3, 3}, 0, false},
                        {"click 120 120", {0, 0}, 0, true},
                        {"drag 120 120 122 120 1", {3, 3}, 0, false},
                        {"drag 120 120 123 120 1", {3, 3}, 0, true},
                        {"move 120 120\npress\nwait 900\nrelease", {3, 3}, 0.5, true},
                        {"move 120 120\npress\nwait 200\nrelease", {3, 3}, 0.5, false},
                        {"move 120 120\npress\nwait 900\nrelease", {}, 0.5, true},
                        {"drag 120 120 160 120 1", {}, 0.5, false}};
  for (const Case& one : cases) {
    Play(one.script, [&](Pressed* pane, const CMouseButtonEvent& event) {
      CMouseWait wait(pane);
      // The case's values choose the call: no delay means WaitForDrag, a delay without a threshold
      // WaitForDelay, and both together WaitForDragOrDelay.
      EXPECT_EQ(one.delay == 0         ? pane->WaitForDrag(event, one.threshold)
                : one.threshold.x == 0 ? wait.WaitForDelay(event, one.delay)
                                       : wait.WaitForDragOrDelay(event, one.threshold, one.delay),
                one.result)
          << one.script;
    });
  }
}

class ViewTrackerTest : public ControlsTest {
 protected:
  // Tracks one of its parts itself, until a digit is typed or the middle button pressed.
  struct Handle : CPane {
    // Without the target flags the pane cannot receive keys, and its tracker then hears none
    // although it asks for them.
    Handle(CView* parent, bool takesKeys)
        : CPane(parent, {10, 10, 110, 110}, takesKeys ? kView_Target | kView_Bullseye : 0,
                kBind_Fixed, CObjID()) {}
    void HandlePrimaryDown(const CMouseButtonEvent& event) override {
      CViewTracker tracker(this, kTrack_Keys | kTrack_OtherClicks);
      Log(tracker.TrackPart(event, 3) ? "done" : "failed");
    }
    void TrackBegin(CViewTracker& tracker) override {
      Log("part " + std::to_string(tracker.GetPart()));
    }
    bool TrackMove(CViewTracker& tracker, bool, bool) override {
      Log(std::to_string(tracker.GetEvent().location.x));
      return true;
    }
    bool TrackKey(CViewTracker&, const CKeyboardMessage& key) override {
      // Key messages other than characters are let through without an entry, so one typed key is
      // logged once.
      if (key.GetID() != kMessageKeyChar) return true;
      Log(std::string(1, static_cast<char>(key.GetStroke().character)));
      // False ends the tracking: '1' is not above '9' and stops it, 'a' is and lets it go on.
      return key.GetStroke().character > '9';
    }
    bool TrackOtherClick(CViewTracker&, const CMouseButtonEvent& event) override {
      // Unlike in TrackMove, the location is on the screen here, so the window's left edge is
      // taken off: a click at 30 is logged as 30, a move to 50 as 40.
      Log("click " + std::to_string(event.location.x - GetWindow()->GetScreenBounds().left));
      return event.button == kMouseButtonContext;
    }
    void TrackEnd(CViewTracker&, bool aborted) override { Log(aborted ? "abort" : "end"); }
    bool TrackFinish(CViewTracker&) override { return true; }
  };
};

TEST_F(ViewTrackerTest, HearsKeysAndOtherButtonsWhileItDrags) {
  // Once a digit or the middle button has ended the tracking, the later move leaves no entry, so
  // 40 is missing from the second and third logs.
  const struct {
    const char* script;
    bool takesKeys;
    const char* log;
  } cases[] = {
      {"type a\npress right\nrelease right\nmove 50 30", true, "part 3 a click 30 40 end done"},
      {"type a1\nmove 50 30", true, "part 3 a 1 end done"},
      {"press middle\nrelease middle\nmove 50 30", true, "part 3 click 30 end done"},
      {"type a1\nmove 50 30", false, "part 3 40 end done"},  // they are somebody else's
  };
  for (const auto& [script, takesKeys, expected] : cases) {
    // The Play called below is the fixture's, not the function above that clears the log.
    log.clear();
    // The press comes before the case's own input, which therefore arrives while the tracker runs.
    // The init capture is needed because a lambda could not capture a structured binding before
    // C++20.
    Play("", std::string("move 30 30\npress\nwait 50\n") + script + "\nwait 50\nrelease",
         [takesKeys = takesKeys](Window& window) { new Handle(&window, takesKeys); });
    EXPECT_EQ(log, expected) << script;
  }
}

}  // namespace
}  // namespace Vantor

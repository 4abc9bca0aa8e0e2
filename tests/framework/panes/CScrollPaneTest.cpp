/*
 * Drives a scroll pane by wheel and by pixel deltas and checks the messages that reach the
 * scroller around it. A plain pane stands between the two, so the messages have to pass through
 * it. The scroller records what it is sent, and the test compares positions, ranges and the effect
 * of a smaller content.
 */
#include <gtest/gtest.h>

#include "framework/panes/CScrollPane.h"
#include "framework/window/CScrollMessage.h"
#include "platform/Clock.h"
#include "tests/support/ViewWindow.h"

namespace Vantor {
namespace {

class Scroller : public CPane, public CScrollerAccess {
 public:
  using CPane::CPane;
  void SetScrollPane(CObjID id) override { pane = id; }
  void UpdateScrollBars() override { ++updates; }
  bool HandleOther(const CMessage& message) override {
    const auto& scroll = dynamic_cast<const CScrollMessage&>(message);
    scrolls.push_back(scroll.GetScroll());
    return true;
  }

  CObjID pane;
  int updates = 0;
  std::vector<CScrollMessage::Scroll> scrolls;
};

TEST(CScrollPane, ScrollsByTheWheelAndTellsTheScroller) {
  Platform::UseVirtualClock();
  Platform::ResetDesktop();
  {
    ViewWindow window(300, 200);
    Scroller scroller(&window, {0, 0, 200, 200}, 0, 0, CObjID());
    CPane between(&scroller, {0, 0, 200, 200}, 0, 0, CObjID());
    CScrollPane pane(&between, {0, 0, 100, 50}, 0, kBind_Scrollable, 1000, 800, CObjID(70000));
    EXPECT_EQ(scroller.pane, CObjID(70000));
    // With false the search does not get past the pane between, although the scroller has been
    // told the id.
    EXPECT_EQ(pane.FindScroller(false), nullptr);

    CEventInfo event;
    EXPECT_TRUE(pane.HandleWheel(event, 2, 3));
    EXPECT_TRUE(pane.HandleWheel(event, 1, 3));
    event.modifiers.SetWheelPage(true);
    EXPECT_TRUE(pane.HandleWheel(event, 2, 1));
    // A zero delta counts as handled but sends nothing, hence four scrolls from five calls.
    EXPECT_TRUE(pane.HandleScrollDelta(event, {0, 0}));
    EXPECT_TRUE(pane.HandleScrollDelta(event, {-5, 5000}));
    ASSERT_EQ(scroller.scrolls.size(), 4u);
    EXPECT_EQ(scroller.scrolls[2].position, (CPoint{48, 82}));
    const CScrollMessage::Scroll& last = scroller.scrolls[3];
    // 48 - 5 = 43, while 82 + 5000 stops at the end of the range, 800 - 50 = 750; the delta is
    // what was really moved, 668.
    EXPECT_EQ(last.position, (CPoint{43, 750}));
    EXPECT_EQ(last.delta, (CPoint{-5, 668}));
    EXPECT_EQ(last.range, (CPoint{900, 750}));
    EXPECT_EQ(last.page, (CPoint{100, 50}));

    pane.SetContentRect({0, 0, 500, 400}, true);
    EXPECT_EQ(scroller.updates, 1);
    // The range shrinks to 400 - 50 = 350, which pulls y back from 750; x still fits.
    EXPECT_EQ(pane.GetScrollPosition(), (CPoint{43, 350}));
    pane.Disable();
    EXPECT_FALSE(pane.HandleWheel(event, 2, -3));  // nor does anything around it scroll
  }
  Platform::ResetDesktop();
}

}  // namespace
}  // namespace Vantor

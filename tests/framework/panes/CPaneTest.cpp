/*
 * Checks how panes are placed, scrolled, drawn and given input inside a test window. Recorders
 * write the events they receive into one shared log, which shows their order across views, while
 * striped panes count their draws and keep the area drawn, in window coordinates. Most of the
 * drawing tests paint first to clear old damage, reset these counters, do one thing and look at
 * what changed. Siblings made earlier lie in front of later ones.
 */
#include <gtest/gtest.h>

#include "framework/draw/CFrameBorder.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/panes/CPane.h"
#include "framework/window/CPortFocusScope.h"
#include "platform/Clock.h"
#include "tests/framework/panes/StripedPane.h"
#include "tests/support/Picture.h"
#include "tests/support/ViewWindow.h"

namespace Vantor {
namespace {

// Writes down what happens to it, as "name:event".
class Recorder : public StripedPane {
 public:
  // Several recorders share the string by reference, so it must outlive them.
  Recorder(CView* parent, const CRect& frame, std::string& log, const char* name,
           std::uint32_t options = 0, std::uint32_t binding = 0)
      : StripedPane(parent, frame, options, binding, CObjID()), log_(log), name_(name) {}

  void HandlePrimaryDown(const CMouseButtonEvent&) override { Log("down"); }
  void HandlePrimaryUp(const CMouseButtonEvent&) override { Log("up"); }
  void HandleContextDown(const CMouseButtonEvent&) override { Log("context"); }
  // Returning false declines the repeated click, and the press then arrives as an ordinary down as
  // well.
  bool HandleMultiPrimary(const CMouseButtonEvent&, std::uint32_t count) override {
    Log("multi" + std::to_string(count));
    return handlesMulti;
  }
  void MouseEnter(const CEventInfo&) override { Log("enter"); }
  void MouseWithin(const CEventInfo&) override { Log("within"); }
  void MouseLeave() override { Log("leave"); }
  bool AllowResign(bool force) override { return force || !refuses; }

  bool handlesMulti = true;
  bool refuses = false;

 private:
  void Log(const std::string& event) { log_ += (log_.empty() ? "" : " ") + (name_ + ":") + event; }

  std::string& log_;
  std::string name_;
};

// Gives each test a clock that does not run by itself and a desktop in its initial state. The
// window is destroyed before the desktop is reset, and it is declared after the log, so the log is
// still there when the window goes.
class Panes : public testing::Test {
 protected:
  Panes() {
    Platform::UseVirtualClock();
    Platform::ResetDesktop();
    window = std::make_unique<ViewWindow>(300, 200);
  }
  ~Panes() override {
    window.reset();
    Platform::ResetDesktop();
  }

  std::string Take() { return std::exchange(log, {}); }
  // Paints first, so the picture includes whatever is still waiting to be drawn.
  void Save(const char* name) {
    window->Paint();
    SavePicture(name, window->TakePicture());
  }

  std::string log;
  std::unique_ptr<ViewWindow> window;
};

TEST_F(Panes, FollowTheirParentAsTheyAreBound) {
  struct Case {
    std::uint32_t binding;
    CRect frame;  // of (20, 10, 60, 40) after the parent has grown from 100 x 80 by 11 x 20
  };
  // The new parent is 111 x 100. The fixed middle keeps 40 x 30 and starts at (111 - 40) / 2 = 35,
  // rounded down. The center bindings put an edge at 111 / 2 = 55: the right one for
  // kBind_FixedCenterLeft, the left one for kBind_FixedCenterRight. kBind_SizeMidX takes all 11 in
  // width, 51, and leaves 30 on either side; kBind_SizeCenterLeft takes half, 5, and ends at 55.
  const Case cases[] = {
      {kBind_Fixed, {20, 10, 60, 40}},
      {kBind_Right | kBind_Bottom, {31, 30, 71, 60}},
      {kBind_SizeRight | kBind_SizeBottom, {20, 10, 71, 60}},
      {kBind_SizeLeft, {20, 10, 60, 40}},
      {kBind_Sizeable, {20, 10, 71, 60}},
      {kBind_FixedMiddle, {35, 35, 75, 65}},
      {kBind_FixedCenterLeft, {15, 10, 55, 40}},
      {kBind_FixedCenterRight, {55, 10, 95, 40}},
      {kBind_SizeMidX, {30, 10, 81, 40}},
      {kBind_SizeCenterLeft, {10, 10, 55, 40}},
  };
  for (const Case& one : cases) {
    CPane parent(window.get(), {0, 0, 100, 80}, 0, 0, CObjID());
    CPane pane(&parent, {20, 10, 60, 40}, 0, one.binding, CObjID());
    parent.SetSize(111, 100);
    EXPECT_EQ(pane.GetFrame(), one.frame) << "binding " << one.binding;
  }
}

TEST_F(Panes, PlaceContentSmallerThanThemselves) {
  struct Case {
    std::uint32_t binding;
    std::int32_t left;  // of the image; the content is 100 wide in a pane of 141
  };
  // The pane is 41 wider than its content. The image starts at -20 when the content is centered,
  // at 0 when it lies at the left, and at 100 - 141 = -41 when it lies at the right. Down, the
  // range is 300 - 50 = 250, and scrolling to 900 stops there.
  for (const Case& one : {Case{0, -20}, Case{kBind_LimitLeft, 0}, Case{kBind_LimitRight, -41}}) {
    CPane pane(window.get(), {0, 0, 141, 50}, 0, kBind_Scrollable | one.binding, 100, 300,
               CObjID());
    EXPECT_EQ(pane.GetImage().left, one.left);
    EXPECT_EQ(pane.GetScrollRange(), (CPoint{0, 250}));
    pane.ScrollTo({5, 900}, false);
    EXPECT_EQ(pane.GetScrollPosition(), (CPoint{0, 250}));
    pane.SetSize(141, 400);  // all of it fits now
    EXPECT_EQ(pane.GetScrollRange(), (CPoint{}));
  }
}

TEST_F(Panes, KeepWhatIsScrolledIntoView) {
  for (const std::uint32_t options : {0u, std::uint32_t{kView_BigCoordinates}}) {
    CPane pane(window.get(), {10, 10, 110, 60}, options, kBind_Scrollable, 1000, 800, CObjID());
    CPane inner(&pane, {500, 400, 520, 420}, 0, kBind_Left | kBind_Top, CObjID());
    // Scrolls no further than needed: the inner right edge, 520, less the width of 100 gives 420,
    // and its bottom, 420, less the height of 50 gives 370. The inner corner then lies at 10 + 500
    // - 420 = 90 and 10 + 400 - 370 = 40 in the window.
    pane.EnsureRectVisible(inner.GetFrame(), false);
    EXPECT_EQ(pane.GetScrollPosition(), (CPoint{420, 370}));
    EXPECT_EQ(inner.LocalToContext(CPoint{}), (CPoint{90, 40}));
    pane.ScrollRectIntoView(inner.GetFrame(), true, false);
    EXPECT_EQ(pane.GetScrollPosition(), (CPoint{420, 370}));
    pane.SetScrollPosition({});
    // The middle of the rectangle, (510, 410), less half the pane, 50 and 25.
    pane.CenterRectInView(inner.GetFrame(), false);
    EXPECT_EQ(pane.GetScrollPosition(), (CPoint{460, 385}));
  }
}

TEST_F(Panes, PressesReachTheFrontmostThatWantsThem) {
  Recorder front(window.get(), {0, 0, 100, 100}, log, "front");
  Recorder back(window.get(), {50, 0, 150, 100}, log, "back");
  Recorder inner(&front, {10, 10, 30, 30}, log, "inner");
  window->Press({15, 15});
  window->Press({60, 50});
  window->Press({120, 50});
  EXPECT_EQ(Take(), "inner:down front:down back:down");

  // Presses now fall through to the pane behind, yet looking up the view at that point still finds
  // the front one. Hiding it takes its inner pane out of the search too.
  front.SetIgnoreMouseEvents(true);
  window->Press({60, 50}, 9);
  EXPECT_EQ(Take(), "back:down");
  EXPECT_EQ(window->FindViewAt({60, 50}), &front);
  front.Hide();
  EXPECT_EQ(window->FindViewAt({15, 15}), window.get());
  front.Show();
}

TEST_F(Panes, CountClicks) {
  struct Case {
    const char* name;
    std::uint32_t options;
    std::vector<std::pair<CPoint, double>> clicks;
    const char* log;
  };
  // A second press counts when it is 2 pixels away and 0.2 seconds later, but not at 3 pixels or
  // after a full second. With kView_MultiOnMouseUp the second press is a plain down, and its
  // release brings the multi2 in place of the up.
  const Case cases[] = {
      {"near", 0, {{{20, 20}, 1}, {{22, 18}, 1.2}}, "a:down a:up a:multi2 a:up"},
      {"too far", 0, {{{20, 20}, 1}, {{23, 20}, 1.2}}, "a:down a:up a:down a:up"},
      {"too late", 0, {{{20, 20}, 1}, {{20, 20}, 2}}, "a:down a:up a:down a:up"},
      {"on release",
       kView_MultiOnMouseUp,
       {{{20, 20}, 1}, {{20, 20}, 1.2}},
       "a:down a:up a:down a:multi2"},
  };
  for (const Case& one : cases) {
    Recorder pane(window.get(), {0, 0, 100, 100}, log, "a", one.options);
    for (const auto& [p, time] : one.clicks) {
      window->Press(p, time);
      window->Release(p, time + 0.05);
    }
    EXPECT_EQ(Take(), one.log) << one.name;
  }

  Recorder pane(window.get(), {0, 0, 100, 100}, log, "a");
  pane.handlesMulti = false;
  window->Press({5, 5}, 10);
  window->Press({5, 5}, 10.1);
  // Another button breaks the series: this is a context press, not a third click.
  window->Press({5, 5}, 10.2, kMouseButtonContext);
  EXPECT_EQ(Take(), "a:down a:multi2 a:down a:context");

  pane.handlesMulti = true;
  for (const double time : {20.0, 20.1, 20.2, 20.3}) {
    // The comparison is exact because both numbers are the same literal. After the reset the press
    // at 20.2 is the second of a new series and the one at 20.3 the third.
    if (time == 20.2) pane.MouseUpReset();  // the last press counts as the first
    window->Press({5, 5}, time);
  }
  EXPECT_EQ(Take(), "a:down a:multi2 a:multi2 a:multi3");
}

TEST_F(Panes, HoverMovesFromViewToView) {
  Recorder a(window.get(), {0, 0, 50, 50}, log, "a");
  Recorder b(window.get(), {50, 0, 100, 50}, log, "b");
  a.AddTipInRect("corner", {0, 0, 20, 20}, kTip_Always);
  b.AddTip("plain", kTip_Always);
  b.AddTip("off", kTip_Disabled);
  b.AddTip("help", kTip_HelpAlways);
  window->MoveMouse({10, 10});
  ASSERT_TRUE(CTip::GetCurrent());
  EXPECT_EQ(CTip::GetCurrent()->GetRect(), (CRect{0, 0, 20, 20}));
  window->MoveMouse({11, 10});
  window->MoveMouse({60, 10});
  EXPECT_EQ(Take(), "a:enter a:within a:within a:leave b:enter b:within");
  EXPECT_EQ(CTip::GetCurrent(), b.FindTip(kTip_Always, 0));
  // Disabling takes effect at once: the leave and the end of the tip do not wait for the mouse to
  // move. The next move then finds the tip meant for disabled views.
  b.Disable();
  EXPECT_EQ(Take(), "b:leave");
  EXPECT_EQ(CTip::GetCurrent(), nullptr);
  window->MoveMouse({60, 10});
  EXPECT_EQ(CTip::GetCurrent(), b.FindTip(kTip_Disabled, 0));
  EXPECT_EQ(CTip::GetHelp(), b.FindTip(kTip_HelpAlways, 0));
  // Drops what the move over the disabled pane has logged, so the last check sees only what hiding
  // causes.
  Take();
  b.Hide();
  window->MoveMouse({60, 10});
  EXPECT_EQ(Take(), "b:leave");
}

TEST_F(Panes, TheTabKeyVisitsAllStopsInOrder) {
  constexpr std::uint32_t kStop = kView_TabStop | kView_TargetRing;
  CPane group(window.get(), {0, 0, 100, 100}, kView_Target, 0, CObjID());
  Recorder a(&group, {5, 5, 45, 25}, log, "a", kStop);
  Recorder b(&group, {5, 35, 45, 55}, log, "b", kStop);
  Recorder hidden(&group, {5, 65, 45, 85}, log, "h", kStop | kView_Invisible);
  Recorder c(window.get(), {110, 5, 150, 25}, log, "c", kStop);

  EXPECT_TRUE(window->FocusFirstTabStop(true));
  std::string order;
  // The letter is noted before the Tab is sent, so five Tabs from a give "abcab" and end at c. The
  // invisible stop is passed over, and the order comes round from the window's last stop to the
  // first one in the group.
  for (int i = 0; i < 5; ++i) {
    CMessenger* target = CMessenger::GetTarget();
    order += target == &a ? 'a' : target == &b ? 'b' : target == &c ? 'c' : '?';
    EXPECT_TRUE(target->DispatchKey(CKeyboardMessage(WM_CHAR, '\t', 0x000F0001, false)));
  }
  EXPECT_EQ(order, "abcab");
  EXPECT_TRUE(c.IsTarget());
  EXPECT_NE(c.GetBorder(), nullptr);  // the ring
  EXPECT_EQ(b.GetBorder(), nullptr);
  Save("view_target_ring");

  // Backwards, from the first stop round to the last, and from c past the hidden one to b.
  EXPECT_EQ(a.FindNextTabStop(nullptr, false), &c);
  EXPECT_EQ(c.FindNextTabStop(nullptr, false), &b);

  // A view that keeps the keyboard keeps presses elsewhere from having any effect.
  c.refuses = true;
  window->Press({10, 10}, 1);
  EXPECT_EQ(Take(), "");
  EXPECT_TRUE(c.IsTarget());
  c.refuses = false;
  window->Press({10, 10}, 1);
  EXPECT_TRUE(a.IsTarget());
  a.Disable();
  EXPECT_FALSE(a.IsTarget());
}

TEST_F(Panes, DamageStaysWithinWhatIsSeen) {
  StripedPane front(window.get(), {0, 0, 50, 100}, 0, 0, CObjID());
  StripedPane back(window.get(), {0, 0, 100, 100}, 0, 0, CObjID());
  StripedPane inner(&back, {40, 40, 60, 60}, 0, 0, CObjID());
  window->Paint();
  front.draws = back.draws = 0;
  inner.drawn = {};
  // The inner pane spans 40 to 60, but the front one covers everything up to 50. Only 50 to 60
  // becomes damage, and painting it touches neither of the others.
  inner.InvalidateAll();
  EXPECT_EQ(window->GetPendingRegion().GetBounds(), (CRect{50, 40, 60, 60}));
  window->Paint();
  EXPECT_EQ(front.draws + back.draws, 0);
  EXPECT_EQ(inner.drawn, (CRect{50, 40, 60, 60}));

  {
    // While the scope lasts, the port is clipped to what the front pane leaves of this one, and
    // the inner pane still counts as part of it. Afterwards the port has the whole window again.
    const CPortFocusScope scope(back);
    EXPECT_EQ(back.GetPort()->GetClip().GetBounds(), (CRect{50, 0, 100, 100}));
    back.ClipPortToContentRect();
    EXPECT_FALSE(back.GetPort()->GetClip().Contains({55, 50}));  // that is the inner one's
  }
  EXPECT_EQ(window->GetPort()->GetClip().GetBounds(), (CRect{0, 0, 300, 200}));
  back.InvalidateInContent(CRect{200, 200, 300, 300});
  EXPECT_TRUE(window->GetPendingRegion().IsEmpty());

  // When only the view itself has changed, what lies on it is left alone.
  front.draws = back.draws = inner.draws = 0;
  // These three draw at once, one draw each. InvalidateUncovered only marks the area, without the
  // part under the inner pane, and leaves the drawing to the next Paint.
  back.RefreshUncovered(true);
  back.RefreshContentRect(true);
  back.RedrawUncovered();
  EXPECT_EQ(back.draws, 3);
  back.InvalidateUncovered();
  EXPECT_FALSE(window->GetPendingRegion().Contains({55, 50}));
  EXPECT_TRUE(window->GetPendingRegion().Contains({70, 50}));
  window->Paint();
  EXPECT_EQ(front.draws + inner.draws, 0);
}

TEST_F(Panes, EraseThemselvesAlone) {
  StripedPane pane(window.get(), {10, 10, 50, 50}, 0, 0, CObjID());
  window->Paint();
  const Platform::Raster before = window->TakePicture();
  pane.FocusPort();
  pane.EraseBackground();
  const Platform::Raster after = window->TakePicture();
  // Pixels are counted row by row in a window 300 wide. These are the first and last pixels inside
  // the pane, whose right and bottom edges at 50 are exclusive; the next pair lies just outside
  // and must keep its color.
  for (const int place : {10 * 300 + 10, 49 * 300 + 49}) {
    EXPECT_EQ(after.pixels[place] & 0xFFFFFF, GetSysColor(COLOR_BTNFACE));  // the window's
  }
  for (const int place : {9 * 300 + 10, 50 * 300 + 50}) {
    EXPECT_EQ(after.pixels[place], before.pixels[place]);
  }
}

TEST_F(Panes, ScrollInTheirStyle) {
  StripedScrollPane pane(window.get(), {0, 0, 100, 100}, 0, kBind_Scrollable, 300, 300, CObjID());
  window->Paint();
  const auto scroll = [&] {
    pane.draws = 0;
    pane.drawn = {};
    pane.ScrollBy(0, 10, false);
    return pane.drawn;
  };
  EXPECT_EQ(scroll(), (CRect{0, 90, 100, 100}));
  pane.SetEntireScroll();
  EXPECT_EQ(scroll(), (CRect{0, 0, 100, 100}));
  pane.SetChunkyScroll();
  // The same diagonal scroll uncovers an L-shaped area. The chunky style draws it as two strips,
  // the normal style in a single draw.
  pane.draws = 0;
  pane.ScrollBy(10, 10, false);
  EXPECT_EQ(pane.draws, 2);  // a strip at the side, one at the bottom
  pane.SetNormalScroll();
  pane.draws = 0;
  pane.ScrollBy(10, 10, false);
  EXPECT_EQ(pane.draws, 1);
}

// The ring lies around the pane, in part behind what is in front.
TEST_F(Panes, TellTheirBorderFromTheRest) {
  StripedPane group(window.get(), {0, 0, 100, 100}, 0, 0, CObjID());
  StripedPane front(&group, {0, 0, 50, 100}, 0, 0, CObjID());
  StripedPane pane(&group, {30, 20, 80, 60}, 0, 0, CObjID());
  pane.SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
  EXPECT_EQ(pane.GetIndexInParent(), 1U);
  window->Paint();

  const CRect outer = pane.LocalToContext(pane.GetOuterBounds());
  // The front pane hides everything left of 50, including that side of the ring.
  const CRect seen = {50, outer.top, outer.right, outer.bottom};
  const auto takeDamage = [this] {
    CRegion damage = window->GetPendingRegion();
    window->Paint();
    return damage;
  };
  // Covers all that the front pane leaves of the group, not just the pane's own frame.
  pane.InvalidateClip();
  EXPECT_EQ(takeDamage().GetBounds(), (CRect{50, 0, 100, 100}));
  pane.InvalidateVisibleOuter();
  EXPECT_EQ(takeDamage().GetBounds(), seen);
  pane.InvalidateVisibleBorder();
  const CRegion border = takeDamage();
  EXPECT_EQ(border.GetBounds(), seen);
  // This point is inside the pane, so the border's region is a ring with a hole, although its
  // bounds equal those of the whole.
  EXPECT_FALSE(border.Contains({60, 40}));
  pane.DrawBorderNow(false);
  EXPECT_EQ(takeDamage().GetBounds(), seen);

  group.draws = front.draws = pane.draws = 0;
  // Drawing the border alone never calls the pane's own Draw, so its counter stays at 0 until
  // RedrawClipNow.
  pane.RedrawVisibleBorderNow();
  pane.DrawBorderNow(true);
  EXPECT_EQ(pane.draws, 0);
  pane.RedrawClipNow();
  EXPECT_EQ(pane.draws, 1);
  EXPECT_EQ(front.draws, 0);

  const CPortFocusScope scope(pane);
  const CSystemPort& port = *pane.GetPort();
  pane.ClipToVisibleBorder();
  // The port now uses the pane's own coordinates: (30, 20) is the window's (60, 40), inside the
  // ring. Once the origin is shifted to the parent, which lies at (0, 0), the clip reads the same
  // as in the window.
  EXPECT_FALSE(port.GetClip().Contains({30, 20}));
  pane.ClipToVisibleOuter();
  EXPECT_TRUE(port.GetClip().Contains({30, 20}));
  pane.ShiftOriginToParent();
  EXPECT_EQ(port.GetClip().GetBounds(), seen);
}

// Through all that lies between.
TEST_F(Panes, MayShowTheWindowBehindThem) {
  struct Hole : CPane {
    using CPane::CPane;
    void Draw(const CDrawRequest& request) override { DrawWindowBackground(request); }
  };
  StripedPane group(window.get(), {10, 10, 100, 100}, 0, 0, CObjID());
  Hole hole(&group, {20, 20, 40, 40}, 0, 0, CObjID());
  CPoint pattern;
  EXPECT_EQ(hole.GetBackgroundBrush(pattern), CDrawTools::Get()->GetButtonBrush());
  // The hole's corner is at 10 + 20 = 30 in the window. Taking that off lines the brush pattern up
  // with the window's own.
  EXPECT_EQ(pattern, (CPoint{-30, -30}));
  window->Paint();
  const Platform::Raster picture = window->TakePicture();
  EXPECT_EQ(picture.Row(40)[40], picture.Row(5)[5]);
  EXPECT_NE(picture.Row(60)[60], picture.Row(5)[5]);
}

// Then none is spared what others cover.
TEST_F(Panes, MayDrawInLayers) {
  struct Layers : StripedPane {
    using StripedPane::StripedPane;
    bool IsBackToFront() const override { return true; }
  };
  Layers group(window.get(), {0, 0, 100, 100}, 0, 0, CObjID());
  StripedPane front(&group, {0, 0, 50, 100}, 0, 0, CObjID());
  StripedPane back(&group, {0, 0, 80, 80}, 0, 0, CObjID());
  // Both children start at the left edge, and the whole of the back one is drawn although the
  // front one covers its first 50 pixels.
  group.drawn = front.drawn = back.drawn = {};
  window->Paint();
  EXPECT_EQ(group.drawn, (CRect{0, 0, 100, 100}));
  EXPECT_EQ(front.drawn, (CRect{0, 0, 50, 100}));
  EXPECT_EQ(back.drawn, (CRect{0, 0, 80, 80}));
}

// With all that is in it.
TEST_F(Panes, MoveToAnotherWindow) {
  auto other = std::make_unique<ViewWindow>(100, 100, CPoint{400, 0});
  auto* group = new CPane(other.get(), {10, 10, 90, 90}, kView_Target, 0, CObjID());
  auto* inner = new StripedPane(group, {5, 5, 25, 25}, kView_TabStop, 0, CObjID());
  EXPECT_TRUE(inner->SwitchTarget(true));
  // Once removed, the group no longer depends on its window, so that window can be destroyed while
  // the group and its inner pane live on. Until they are added elsewhere they have no context and
  // count as neither shown nor ready.
  other->RemoveSubview(group);
  EXPECT_FALSE(inner->IsShown() || inner->IsReady() || inner->GetContext());
  other.reset();
  window->AddSubview(group);
  window->Paint();
  EXPECT_EQ(inner->drawn, (CRect{15, 15, 35, 35}));
  EXPECT_TRUE(inner->SwitchTarget(true));
}

// A tree before and after a resize, a scroll and a click into a field with a ring.
TEST_F(Panes, LookRightNested) {
  StripedScrollPane sheet(window.get(), {10, 10, 190, 150}, 0,
                          kBind_Scrollable | kBind_SizeRight | kBind_SizeBottom, 400, 400,
                          CObjID());
  sheet.color = 0xE8E8E8;
  sheet.SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
  StripedPane a(&sheet, {20, 20, 90, 70}, 0, 0, CObjID());
  a.color = 0x4080C0;
  CPane clear(&sheet, {60, 50, 140, 120}, 0, 0, CObjID());  // shows the sheet through
  clear.SetBorder(std::make_unique<CFrameBorder>(kFrameTargetRing), false);
  StripedPane b(&clear, {10, 10, 50, 40}, kView_DrawBuffer, 0, CObjID());
  b.color = 0xC04040;
  StripedPane side(window.get(), {210, 10, 290, 60}, 0, kBind_Right, CObjID());
  StripedPane foot(window.get(), {10, 165, 290, 190}, 0, kBind_SizeRight | kBind_Bottom, CObjID());
  foot.color = 0x408040;
  Save("view_nested_1_before");
  // Tells the subviews that the right edge has moved by -40 and the bottom by -30, while the
  // window itself keeps its size. The sheet now ends at (150, 120), so scrolling by 25 uncovers
  // the strip from 95 to 120.
  window->NotifySubviewsOfResize({0, 0, -40, -30});
  window->InvalidateAll();
  Save("view_nested_2_resized");
  window->Paint();
  sheet.draws = 0;
  sheet.drawn = {};
  sheet.ScrollBy(0, 25, true);
  EXPECT_EQ(sheet.drawn, (CRect{10, 95, 150, 120}));  // only what has come into view
  Save("view_nested_3_scrolled");
}

}  // namespace
}  // namespace Vantor

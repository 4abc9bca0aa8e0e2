/*
 * Checks how LayeredView hands painting, idle time, mouse, keys and tool requests to its layers,
 * and how it zooms, scrolls and converts rectangles. In the first test layers write their
 * one-letter names to a shared journal, so the order of calls can be compared as a string. The
 * tests of zoom, scrolling and conversion use canvas sizes for which the expected numbers can be
 * worked out by hand. The last test ties a tracker to an IdleLayer and checks that ticks reach it
 * only during its lifetime.
 */
#include <gtest/gtest.h>

#include <map>
#include <string>

#include "tests/engine/tools/TestCanvas.h"

namespace Calvora {
namespace {

std::string journal;

// Start and Finish do nothing, so whatever happens when it tracks comes from the base class.
struct NoteTracker final : Tracker {
  using Tracker::Tracker;
  void Start(int, const Point<double>&, bool) override {}
  void Finish(int, const Point<double>&) override {}
};

// Adds its name to the journal whenever it is called. takes decides whether it claims a mouse
// event, key or tool request; drawing and idling have no answer to give.
struct NoteLayer final : Layer {
  NoteLayer(unsigned order, char name, LayeredView& view, bool takes = false)
      : Layer(order, true), name(name), view(view), takes(takes) {}
  void Draw(const XYRect&, PlatformDrawer&) override { journal += name; }
  bool HandleMouse(int, const Point<double>&) override { return Note(); }
  bool HandleKey(const KeyEvent&) override { return Note(); }
  void Idle() override { journal += name; }
  std::unique_ptr<Tracker> MakeTool(const Point<double>&, bool) override {
    return Note() ? std::make_unique<NoteTracker>(view) : nullptr;
  }
  bool Note() {
    journal += name;
    return takes;
  }
  char name;
  LayeredView& view;
  bool takes;
};

// Clears the journal before the work, so the result holds only the calls made by that work.
template <class Work>
std::string Journal(Work work) {
  journal.clear();
  work();
  return journal;
}

TEST(LayeredViewTest, WalksTheLayersFromTheBottomUp) {
  TestCanvas canvas(100, 100);
  LayeredView& view = canvas.GetView();
  const auto add = [&](unsigned order, char name, bool takes = false) {
    auto layer = std::make_unique<NoteLayer>(order, name, view, takes);
    Layer* added = layer.get();
    view.AddLayer(std::move(layer));
    return added;
  };
  // A higher order lies further down, and equal orders keep the sequence in which they were added:
  // a and b, then c, d and f, then e on top.
  add(2, 'a');
  add(2, 'b');
  Layer* disabled = add(1, 'c');
  add(1, 'd');
  add(0, 'e');
  add(1, 'f', true);
  disabled->SetEnabled(false);
  view.SetImageSize(100, 100, false);
  view.SetZoom({1, 1}, {});

  // The disabled c is left out of the drawing only. Idle time and events still reach it.
  EXPECT_EQ(Journal([&] { view.DrawLayers({0, 0, 9, 9}); }), "abdfe");
  EXPECT_EQ(Journal([&] { view.IdleLayers(); }), "abcdfe");
  // f claims the event, so the walk ends there and e is not asked.
  EXPECT_EQ(Journal([&] { EXPECT_TRUE(view.DispatchMouse(0, {})); }), "abcdf");
  EXPECT_EQ(Journal([&] { EXPECT_TRUE(view.DispatchKey({'A', 0, KeyEvent::kPressed})); }), "abcdf");
  EXPECT_EQ(Journal([&] { EXPECT_TRUE(view.MakeTool({}, false)); }), "abcdf");
  // A rectangle without width paints nothing, while one of width 1 makes each enabled layer draw.
  EXPECT_EQ(Journal([&] { view.RefreshRect({5, 5, 0, 9}, false); }), "");
  EXPECT_EQ(Journal([&] { view.RefreshRect({5, 5, 1, 9}, false); }), "abdfe");
}

TEST(LayeredViewTest, ZoomsInStepsWithinItsLimits) {
  TestCanvas canvas(504, 504);
  LayeredView& view = canvas.GetView();
  view.SetImageSize(1000, 500, false);
  EXPECT_EQ(view.GetOrigin(), IntPoint{});  // no zoom yet

  view.ZoomToFit(504, 504);
  // The width would allow 504 / 1000 = 0.504, but 0.5 is expected. The image is then 500 by 250
  // and centred: (504 - 500) / 2 = 2 and (504 - 250) / 2 = 127.
  EXPECT_EQ(view.GetZoom(), (Point<double>{0.5, 0.5}));
  EXPECT_EQ(view.GetOrigin(), (IntPoint{2, 127}));

  struct Step {
    double from, in, out;
  };
  // From a value between two steps, zooming goes to the neighbours: 1.5 gives 2 or 1. At 16 and
  // 0.0625 it stops. 20 and 0.01 lie outside the limits and give the same results as the limits
  // themselves.
  for (const Step& step : std::initializer_list<Step>{{1, 2, 2.0 / 3},
                                                      {1.5, 2, 1},
                                                      {0.1, 0.125, 0.0625},
                                                      {0.0625, 0.125, 0.0625},
                                                      {14, 16, 12},
                                                      {16, 16, 12},
                                                      {20, 16, 12},
                                                      {0.01, 0.125, 0.0625}}) {
    view.SetZoom({step.from, step.from}, {500, 250});
    view.ZoomInAtCenter();
    EXPECT_EQ(view.GetZoom().x, step.in) << step.from;
    // Zooming in has changed the zoom, so the start is set again.
    view.SetZoom({step.from, step.from}, {500, 250});
    view.ZoomOutAtCenter();
    EXPECT_EQ(view.GetZoom().x, step.out) << step.from;
  }
  view.SetZoom({1, 1}, {500, 250});
  canvas.ForgetPending();
  // 1 + 1e-17 is exactly 1 in a double. The zoom is thus the same as before, and the call must ask
  // for no painting although it names another centre.
  view.SetZoom({1 + 1e-17, 1}, {0, 0});
  EXPECT_TRUE(canvas.GetPending().empty());
}

TEST(LayeredViewTest, ScrollsOnlyAsFarAsNeeded) {
  TestCanvas canvas(200, 100);
  LayeredView& view = canvas.GetView();
  view.SetImageSize(1000, 1000, false);
  view.SetZoom({2, 2}, {500, 500});
  ASSERT_EQ(canvas.GetVisibleRect(), (XYRect{450, 475, 100, 50}));
  EXPECT_FALSE(view.ScrollToShow({450, 475, 100, 50}));
  // The window shows 100 by 50 image pixels. The right edge at 560 needs the origin at 560 - 100 =
  // 460, and the top needs 470.
  EXPECT_TRUE(view.ScrollToShow({540, 470, 20, 10}));
  EXPECT_EQ(canvas.GetVisibleOrigin(), (Point<double>{460, 470}));

  // A drag to the edge scrolls on, and the mouse is over another point then.
  NoteTracker tracker(view);
  // The right edge is at 560, and the view scrolls by 3 to 563. The mouse stays where it is on the
  // canvas, so it is over 558 + 3 = 561.
  tracker.Track(0, {558, 500});
  EXPECT_EQ(canvas.GetVisibleOrigin(), (Point<double>{463, 470}));
  EXPECT_EQ(canvas.GetMouseImagePoint(), (Point<double>{561, 500}));
}

TEST(LayeredViewTest, ConvertsRectanglesOutward) {
  TestCanvas canvas(300, 200);
  LayeredView& view = canvas.GetView();
  view.SetImageSize(100, 100, false);
  view.SetZoom({1, 1}, {50, 50});
  // The image is smaller than the canvas and centred: (300 - 100) / 2 = 100 and (200 - 100) / 2 =
  // 50.
  EXPECT_EQ(view.GetOrigin(), (IntPoint{100, 50}));
  view.SetImageSize(3000, 3000, false);
  view.SetZoom({0.5, 0.5}, {0, 0});
  // At half size x runs from 1.5 to 2.5, which widens to 1 to 3. The height is 0 and has to stay 0
  // instead of growing to a row.
  IntRect rect{3, 3, 2, 0};
  view.ImageToViewIntRect(rect);
  EXPECT_EQ(rect, (IntRect{1, 1, 2, 0}));
  // A third of 300 is 100 whatever the rounding.
  view.SetZoom({1.0 / 3, 1.0 / 3}, {0, 0});
  EXPECT_EQ(view.GetViewRect({0, 0, 300, 2997}), (IntRect{0, 0, 100, 999}));
  constexpr int kMost = 1 << 29;  // beyond it the size would be no int any more
  // The edges are limited one by one, so the size is 2 * 2^29 = 2^30, which still fits an int.
  EXPECT_EQ(view.GetViewRect({-1e30, -1e10, 1e31, 2e10}),
            (IntRect{-kMost, -kMost, 2 * kMost, 2 * kMost}));
}

TEST(LayeredViewTest, TicksOnlyWhileATrackerWantsThem) {
  struct Painter final : IdleTracker {
    using IdleTracker::IdleTracker;
    void Start(int, const Point<double>&, bool) override {}
    void Finish(int, const Point<double>&) override {}
    void Idle() override { ++ticks; }
    int ticks = 0;
  };
  TestCanvas canvas(10, 10);
  auto owned = std::make_unique<IdleLayer>(1, true, canvas.GetView());
  IdleLayer& layer = *owned;
  canvas.GetView().AddLayer(std::move(owned));
  {
    // The tracker gets ticks through the layer while it lives. After the block neither a tick nor
    // a direct Idle may reach it any more.
    Painter painter(canvas.GetView(), layer);
    canvas.Tick();
    canvas.Tick();
    EXPECT_EQ(painter.ticks, 2);
  }
  canvas.Tick();
  layer.Idle();
}

}  // namespace
}  // namespace Calvora

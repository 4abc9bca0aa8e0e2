// Whatever happens to a tree of views, the window shows what a fresh repaint of all of it would.
#include <gtest/gtest.h>

#include <random>

#include "framework/draw/CFrameBorder.h"
#include "platform/Clock.h"
#include "tests/framework/panes/StripedPane.h"
#include "tests/support/Picture.h"
#include "tests/support/ViewWindow.h"

namespace Vantor {
namespace {

// Changes a tree of views at random and checks that the repaints of single parts leave the same
// pixels as a repaint of the whole window. Half the steps move or press the mouse, the others call
// Act, which adds, changes or deletes a view. The panes call Act from their own event handlers
// too, so the tree also changes while an event is under way. The choices come from one generator
// seeded by the test's parameter; one draw more or less changes the whole run after it.
class RandomTree : public testing::TestWithParam<unsigned> {
 protected:
  // A pane that upsets the tree while it handles an event.
  template <typename Base>
  class Actor : public Base {
   public:
    using Base::Base;
    void HandlePrimaryDown(const CMouseButtonEvent&) override { test->Act(); }
    bool HandleMultiPrimary(const CMouseButtonEvent&, std::uint32_t) override {
      test->Act();
      return false;
    }
    void MouseEnter(const CEventInfo&) override { test->Act(); }
    // Just counts and leaves the tree alone; the count shows at the end that the mouse did get in
    // and out of panes.
    void MouseLeave() override { ++test->left; }
    // Add sets it right after construction, before an event can come; the handlers use it without
    // a check.
    RandomTree* test = nullptr;
  };

  RandomTree() {
    Platform::UseVirtualClock();
    Platform::ResetDesktop();
    window = std::make_unique<ViewWindow>(240, 160);
  }
  ~RandomTree() override {
    // The window has to go before the desktop it lives on is reset.
    window.reset();
    Platform::ResetDesktop();
  }

  int Random(int below) { return static_cast<int>(random() % static_cast<unsigned>(below)); }

  // Collects the tree anew on each call, as views come and go. The window itself is the first in
  // the list, so dropping that entry leaves its descendants; with none of them the answer is null.
  CView* Pick(bool root) {
    std::vector<CView*> all;
    const auto collect = [&](auto& self, CView* view) -> void {
      all.push_back(view);
      for (std::uint32_t i = 0; i < view->CountSubviews(); ++i) self(self, view->GetSubview(i));
    };
    collect(collect, window.get());
    if (!root) all.erase(all.begin());
    return all.empty() ? nullptr : all[random() % all.size()];
  }

  template <typename Base>
  void Add(CView* parent, const CRect& frame, std::uint32_t options, std::uint32_t binding) {
    // The parent takes the pane over; it is deleted with its parent or by Act.
    auto* pane = new Actor<Striped<Base>>(parent, frame, options, binding, 150, 120, CObjID());
    pane->test = this;
    pane->color = random() & 0xFFFFFF;
  }

  void Act() {
    // Act can set off events that call Act again. Depths 0, 1 and 2 do something and a fourth call
    // inside them returns at once, which keeps the recursion finite.
    if (depth > 2) return;
    ++depth;
    const CPoint d = {Random(31) - 15, Random(31) - 15};
    const int kind = Random(15);
    CView* view = Pick(false);
    // An empty tree gets a view whatever was drawn, as the other kinds need one to work on.
    if (!view || kind < 3) {
      CView* parent = Pick(true);
      const CRect& b = parent->GetBounds();
      const CPoint p = {b.left + Random(100) - 10, b.top + Random(80) - 10};
      // Buffered, in parts, strip by strip, with big coordinates, blind to the mouse.
      const std::uint32_t options =
          random() & random() &
          (kView_DrawBuffer | kView_ChunkyScroll | kView_EntireScroll | kView_BigCoordinates |
           kView_IgnoreMouseEvents | kView_TabStop);
      const std::uint32_t binding = random() & 0x3FFFF;
      const CRect frame = {p.x, p.y, p.x + 30 + Random(120), p.y + 30 + Random(80)};
      Random(2) ? Add<CPane>(parent, frame, options, binding & ~kBind_Scrollable)
                : Add<CScrollPane>(parent, frame, options, binding | kBind_Scrollable);
    } else if (kind < 5) {
      // A hidden view is shown for certain and a visible one hidden half the time, so that enough
      // stays in sight to be compared.
      view->SetVisible(!view->IsVisible() || Random(2));
    } else if (kind == 5) {
      view->SetEnabled(!view->IsEnabled());
    } else if (kind < 8) {
      // Keeps the size from going below zero. With a width of 3, a left edge moved by 10 and a
      // right one by 6, the second term, 10 - 3 = 7, wins and the width ends at 0.
      const CRect& b = view->GetBounds();
      view->ResizeFrameBy({d.x, d.y, std::max(d.x + Random(9) - 4, d.x - b.GetWidth()),
                           std::max(d.y + Random(9) - 4, d.y - b.GetHeight())});
    } else if (kind < 11) {
      view->ScrollTo(view->GetScrollPosition() + d, true);
    } else if (kind == 11) {
      // Views with many children are mostly spared, because deleting them takes a whole branch
      // away and the tree would stay small.
      if (view->CountSubviews() < 3 || !Random(8)) delete view;
    } else if (kind == 12) {
      // The cast holds because Pick(false) leaves out the window, and what Add puts below it are
      // CPanes.
      static_cast<CPane*>(view)->SetBorder(
          Random(2) ? std::make_unique<CFrameBorder>(kFrameTargetRing) : nullptr, Random(2));
    } else if (kind == 13) {
      view->RefreshAll(true);
    } else {
      CView* parent = view->GetParentView();
      parent->RemoveSubview(view);
      // The place is 0 to 3 however many siblings there are, so it may lie beyond the last one.
      parent->InsertSubview(static_cast<std::uint32_t>(Random(4)), view);
    }
    --depth;
  }

  std::mt19937 random{GetParam()};
  int depth = 0;
  int left = 0;
  std::unique_ptr<ViewWindow> window;
};

TEST_P(RandomTree, AlwaysShowsWhatAFreshRepaintWould) {
  int biggest = 0;
  for (int step = 0; step < 450; ++step) {
    const CPoint p = {Random(240), Random(160)};
    switch (Random(6)) {
      case 0:
        window->MoveMouse(p);
        break;
      case 1:
        window->Press(p, step * 0.05);
        break;
      case 2:
        window->Release(p, step * 0.05);
        break;
      default:
        Act();
    }
    if (Random(3)) continue;  // let some changes meet undrawn ones
    window->Paint();
    // Must be taken before InvalidateAll, or it would show the fresh repaint and the comparison
    // could not fail.
    const Platform::Raster shown = window->TakePicture();
    window->InvalidateAll();
    window->Paint();
    const Platform::Raster fresh = window->TakePicture();
    if (shown.pixels != fresh.pixels) {
      // 960 is the length of a row in bytes: 240 pixels of 4.
      SavePicture("view_tree_shown", 240, 160, shown.pixels.data(), 960);
      SavePicture("view_tree_fresh", 240, 160, fresh.pixels.data(), 960);
      FAIL() << "after step " << step;
    }
    int views = 0;
    const auto count = [&](auto& self, const CView& view) -> void {
      ++views;
      for (std::uint32_t i = 0; i < view.CountSubviews(); ++i) self(self, *view.GetSubview(i));
    };
    count(count, *window);
    if (views > biggest) SavePicture("view_tree_random", 240, 160, fresh.pixels.data(), 960);
    biggest = std::max(biggest, views);
    // Starts over with an empty window once the tree has grown large; biggest keeps the record.
    if (views > 80) window->DeleteSubviews();
  }
  // Guards against a run that passes because hardly anything happened. A new seed has to reach
  // these numbers too.
  EXPECT_GT(biggest, 10);
  EXPECT_GT(left, 5);
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomTree, testing::Values(1, 10, 11));

}  // namespace
}  // namespace Vantor

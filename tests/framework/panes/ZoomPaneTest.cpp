/*
 * Plays small layouts that hold one scrollable zoom pane and checks its zoom, scroll position and
 * coordinate conversions. Pane builds the layout text, and With runs a check on the pane found in
 * the opened window; the mouse tests also give Play a script to run before the check. The pane is
 * 200 by 100 and the document 400 by 300, so the height decides how it fits: 100/300 = 1/3.
 */
#include "framework/panes/CZoomPane.h"
#include "tests/support/ControlsTest.h"

namespace Vantor {
namespace {

// The keys come right after the view_options value, so the string may add keys, as ", zoom: 2"
// does, or extend the options, as " + kView_BigCoordinates" does.
std::string Pane(const std::string& keys) {
  return "CZoomPane(view_id: 'pane', width: 200, height: 100, view_binding: kBind_Scrollable, "
         "view_bounds_width: 400, view_bounds_height: 300, view_options: kView_Bullseye" +
         keys + ");";
}

class ZoomPaneTest : public ControlsTest {
 protected:
  static void With(const std::string& keys, const std::function<void(CZoomPane&)>& check) {
    Play(Pane(keys), "", {}, [&](Window& window) { check(*window.Find<CZoomPane>("pane")); });
  }
};

CPoint SizeOf(const CZoomPane& pane) {
  return {pane.GetContent().GetWidth(), pane.GetContent().GetHeight()};
}

TEST_F(ZoomPaneTest, TakesItsScaleFromTheLayout) {
  // The zoom stops at 16 unless zoom_max raises that, and at 80 the width is already 400 * 80 =
  // 32000. A base resolution of 144 halves the size while the zoom stays 1. The cushion of 5 goes
  // off both sides: (100 - 10) / 300 = 0.3.
  const struct {
    const char* keys;
    double zoom;
    CPoint size;
  } cases[] = {
      {"", 1, {400, 300}},
      {", scale: '0.5'", 0.5, {200, 150}},
      {", zoom: 2", 2, {800, 600}},
      {", zoom: 100", 16, {6400, 4800}},
      {", zoom: 100, zoom_max: 1000", 80, {32000, 24000}},  // as far as the system draws
      {", scale: '-3', resolution: 0", 1, {400, 300}},
      {", base_resolution: 144", 1, {200, 150}},
      {", fit_in_view: true, fit_in_view_cushion: 5", 0.3, {120, 90}},
  };
  for (const auto& [keys, zoom, size] : cases) {
    With(keys, [&](CZoomPane& pane) {
      EXPECT_DOUBLE_EQ(pane.GetZoom(), zoom) << keys;
      EXPECT_EQ(SizeOf(pane), size) << keys;
    });
  }
}

TEST_F(ZoomPaneTest, KeepsAPointInTheMiddle) {
  With("", [](CZoomPane& pane) {
    pane.ScrollTo({100, 100}, false);
    const auto middle = [&] {
      const CRect& b = pane.GetBounds();
      // The bounds move with the scroll position: scrolled to (100, 100), the middle of the view
      // is (200, 150) in the image.
      CPoint p = {b.left + 100, b.top + 50};
      pane.ImageToBase(p, KeepFraction);
      return p;
    };
    EXPECT_EQ(middle(), (CPoint{200, 150}));
    pane.SetZoom(4);
    EXPECT_EQ(middle(), (CPoint{200, 150}));
    // A given point becomes the new middle. Back at zoom 1 the view starts at (100 - 100, 200 -
    // 50) = (0, 150), still inside the document, so no edge shifts the middle.
    pane.SetZoom(8, CPoint{100, 200});
    EXPECT_EQ(middle(), (CPoint{100, 200}));
    pane.SetZoom(1);
    EXPECT_EQ(middle(), (CPoint{100, 200}));
  });
}

TEST_F(ZoomPaneTest, FollowsItsBoundsInFitMode) {
  With(", fit_in_view: true", [](CZoomPane& pane) {
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 1.0 / 3);
    // The smaller ratio wins: 400/400 = 1 across, 150/300 = 0.5 down.
    pane.SetSize(400, 150);
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 0.5);
    pane.SetSize(0, 0);  // no room: the scale stays
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 0.5);
    pane.SetSize(400, 150);
    pane.ZoomIn();  // ends the mode
    EXPECT_FALSE(pane.IsFitInView());
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 2.0 / 3);
    EXPECT_EQ(SizeOf(pane).x, 267);
    pane.SetSize(200, 100);
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 2.0 / 3);
  });
}

TEST_F(ZoomPaneTest, FitsOnce) {
  With(", scale: '0.2'", [](CZoomPane& pane) {
    // Fitting would enlarge to 100/30 = 10/3. FitInViewNoEnlarge leaves 0.2 alone, while
    // ScaleToFit(true) goes up to 1 and stops there.
    pane.SetScale({.base = CRect{0, 0, 40, 30}});  // far smaller than the pane
    pane.FitInViewNoEnlarge();
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 0.2);
    pane.ScaleToFit(true);
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 1);
    pane.ScaleToFit(true);
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 1);
    pane.ScaleToFit(false);
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 10.0 / 3);
    pane.SetScale({.base = CRect{}});  // nothing to fit
    pane.ScaleToFit(false);
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 10.0 / 3);
  });
}

TEST_F(ZoomPaneTest, TellsWhatOfTheDocumentShows) {
  With("", [](CZoomPane& pane) {
    EXPECT_DOUBLE_EQ(pane.GetFitZoom(), 1.0 / 3);
    pane.FitInView();
    EXPECT_DOUBLE_EQ(pane.GetZoom(), 1.0 / 3);
    pane.ActualPixels();
    EXPECT_EQ(pane.GetZoom(), 1);
    pane.StartFitInView();
    pane.SetFixedScale({4, 4});
    EXPECT_FALSE(pane.IsFitInView());

    // Four pixels for a unit, and one unit more on each side.
    pane.SetScrollPosition({});
    // 41/4 and 50/4 are cut to 10 and 12, and the extra unit makes them 9 and 13. The call also
    // rewrites shown to that rectangle in pixels: 36 to 52.
    CRect shown = {41, 40, 50, 48};
    EXPECT_EQ(pane.ImageRectToBase(shown), (CRect{9, 9, 13, 13}));
    EXPECT_EQ(shown, (CRect{36, 36, 52, 52}));
    CWindow& window = *pane.GetWindow();
    // Drawing first empties the pending region, so what is read below comes from InvalidateBase
    // alone: pixels 40 to 44, widened by one on each side.
    window.RedrawContent();
    pane.InvalidateBase({10, 10, 11, 11}, false);
    EXPECT_EQ(window.GetPendingRegion().GetBounds(), pane.LocalToContext(CRect{39, 39, 45, 45}));
  });
}

// The document is shown at another size then, though at the same zoom.
TEST_F(ZoomPaneTest, TellsOfThePrintSize) {
  struct Counting : CZoomPane {
    using CZoomPane::CZoomPane;
    void ZoomChanged() override { ++changes; }
    int changes = 0;
  };
  Play("", "", [](Window& window) {
    CViewParams params;
    Counting pane(&window, params);
    pane.SetBinding(kBind_Scrollable);
    pane.SetScale({.base = CRect{0, 0, 40, 30}});
    pane.UpdateZoomLimits();
    pane.SetPrintSize(true);
    EXPECT_EQ(pane.changes, 1);
    pane.SetPrintSize(true);
    EXPECT_EQ(pane.changes, 1);
    pane.SetZoom(2);
    pane.SetPrintSize(false);
    EXPECT_EQ(pane.changes, 3);
  });
}

TEST_F(ZoomPaneTest, StepsByTheWheel) {
  With("", [](CZoomPane& pane) {
    CEventInfo event;
    event.modifiers.SetAlt(true);
    // Each call takes off 1/30, a tenth of the way from 1 to the next step, 2/3.
    pane.DoWheel(event, 2, 3);
    EXPECT_NEAR(pane.GetZoom(), 0.9667, 1e-4);
    pane.DoWheel(event, 2, 3);
    EXPECT_NEAR(pane.GetZoom(), 0.9333, 1e-4);
    // Never stuck between two steps, all the way to either end.
    for (int i = 0; i < 200; ++i) pane.DoWheel(event, 2, 1);
    EXPECT_EQ(pane.GetZoom(), pane.GetMinimumZoom());
    for (int i = 0; i < 400; ++i) pane.DoWheel(event, 2, -1);
    EXPECT_EQ(pane.GetZoom(), pane.GetMaximumZoom());
    event.modifiers.SetWheelPage(true);
    pane.DoWheel(event, 2, 1);
    EXPECT_EQ(pane.GetZoom(), 12);
  });
}

TEST_F(ZoomPaneTest, ZoomsAndPansByTheMouse) {
  // The pane starts at (10, 10) in the window, so the click hits its point (100, 50). Doubled that
  // is (200, 100), and less half the view it gives the position (100, 50). The long drag marks 100
  // by 50 pixels, both ends counted, and 200/100 = 2. With Shift the pan keeps to its longer
  // direction.
  const struct {
    const char* script;
    double zoom;
    CPoint position;
  } cases[] = {
      {"hold Ctrl\nclick 110 60\nlet Ctrl", 2, {100, 50}},
      {"hold Alt\nclick 110 60\nlet Alt", 2.0 / 3, {0, 0}},
      {"hold Ctrl\ndrag 60 35 159 84 4\nlet Ctrl", 2, {100, 50}},
      {"hold Ctrl\ndrag 60 35 63 38 2\nlet Ctrl", 2, {0, 0}},  // too short: a click
      {"hold Space\ndrag 150 80 100 60 5\nlet Space", 1, {50, 20}},
      {"hold Space\nhold Shift\ndrag 150 80 100 60 5\nlet Shift\nlet Space", 1, {50, 0}},
  };
  for (const auto& [script, zoom, position] : cases) {
    Play(Pane(""), script, {}, [&](Window& window) {
      const auto* pane = window.Find<CZoomPane>("pane");
      EXPECT_DOUBLE_EQ(pane->GetZoom(), zoom) << script;
      EXPECT_EQ(pane->GetScrollPosition(), position) << script;
    });
  }
  // Beyond the edge the document scrolls on, and the mark with it.
  const auto mark = [](const std::string& options) {
    double zoom = 0;
    Play(Pane(options), "hold Ctrl\nmove 110 60\npress\nmove 230 80\nwait 300\nrelease\nlet Ctrl",
         {}, [&zoom](Window& window) { zoom = window.Find<CZoomPane>("pane")->GetZoom(); });
    return zoom;
  };
  // The pointer stops 120 pixels from the press, which alone would give 200/120. Scrolling during
  // the wait widens the mark, so the zoom comes out smaller.
  const double marked = mark("");
  EXPECT_LT(marked, 200.0 / 120);
  EXPECT_DOUBLE_EQ(mark(" + kView_BigCoordinates"), marked);
  // A message box comes up in the middle of it.
  Play(
      Pane(""), "hold Ctrl\nmove 60 35\npress\nmove 159 84\nwait 500\nrelease\nlet Ctrl",
      [](Window& window) {
        // WM_CANCELMODE takes the drag away, so the later release zooms nothing.
        window.InterruptDrag([&window] { SendMessageW(window.GetHandle(), WM_CANCELMODE, 0, 0); });
      },
      [](Window& window) { EXPECT_EQ(window.Find<CZoomPane>("pane")->GetZoom(), 1); });
  // The picture is taken before the release, while the mark is up. At 0.25 the document is 100 by
  // 75, smaller than the pane.
  Play(Pane(", zoom: '0.25'"),
       "hold Ctrl\nmove 80 40\npress\nmove 140 80" + Shot("zoom-marquee") + "release\nlet Ctrl");
}

}  // namespace
}  // namespace Vantor

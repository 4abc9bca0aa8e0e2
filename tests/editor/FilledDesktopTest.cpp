/*
 * Checks that the editor's window covers the desktop at several sizes, grows and shrinks with it,
 * and does so again in a second run that starts from the window state of the first. ExpectFilled
 * sets a monitor size and measures, with EndOf, the room left beside the canvas and the OK button.
 * It needs FillDesktop switched on and the dialog open. The last test opens a stored frame larger
 * than the screen without switching that on: the window is cut down to the screen but keeps its
 * grip.
 */
#include <gtest/gtest.h>

#include "EditorSession.h"
#include "editor/EditorIDs.h"
#include "framework/foundation/StandardIDs.h"

namespace Project {
namespace {

using namespace Vantor;

bool HasActiveGrip(PDialog& dialog) {
  const auto isActive = [&dialog](CObjID id) {
    // The cast gives null for a view that isn't found as well as for one of another type, and both
    // count as no active grip.
    const auto* box = dynamic_cast<CSizeBox*>(dialog.FindSubview(id, true));
    return box && box->IsGripActive();
  };
  return isActive(kWindowSizeBox) || isActive(kScrollerSizeBox);
}

// On a screen the editor's window fills the desktop, whatever size it asks for.
class FilledDesktopTest : public testing::TestWithParam<CPoint> {
 protected:
  static CPoint EndOf(const CView& view) {
    const CRect& bounds = view.GetBounds();
    return view.LocalToContext(CPoint{bounds.right, bounds.bottom});
  }

  static void ExpectFilled(EditorDesktop& desktop, CPoint size) {
    SCOPED_TRACE(std::to_string(size.x) + " x " + std::to_string(size.y));
    Platform::SetMonitorSize(size.x, size.y);
    PDialog& dialog = desktop.GetDialog();
    EXPECT_EQ(dialog.GetClientSize(), size);
    // Only scroll bars are between the canvas and the edges, and a margin beside the buttons.
    const CPoint around = size - EndOf(desktop.GetCanvas());
    // On a desktop 864 wide, the canvas has to end between 840 and 864. A negative rest would mean
    // that it reaches past the edge.
    EXPECT_TRUE(around.x >= 0 && around.x < 25) << around.x;
    EXPECT_TRUE(around.y >= 0 && around.y < 25) << around.y;
    const CPoint right = size - EndOf(*dialog.FindSubview(kOKButton, true));
    EXPECT_TRUE(right.x >= 0 && right.x < 15) << right.x;
    EXPECT_FALSE(HasActiveGrip(dialog));  // the frame around the desktop sizes both
  }
};

TEST_P(FilledDesktopTest, IsFilledAtEverySizeAndInTheNextRun) {
  const CPoint size = GetParam();
  // Empty for the first run. The second gets what the first left when it closed.
  CWindowState kept;
  for (int run = 1; run <= 2; ++run) {
    SCOPED_TRACE("run " + std::to_string(run));
    TestHost host;
    EditorDesktop desktop(host);
    Platform::FillDesktop(true);
    Platform::SetMonitorSize(size.x, size.y);
    PDialog& dialog = desktop.GetDialog();
    dialog.SetWindowState(kept);
    dialog.Open();
    // All of the picture shows, as large as it can.
    const double zoom = desktop.GetCanvas().GetZoom();
    // The window should have opened at this zoom already, so asking for it again must change
    // nothing.
    desktop.GetCanvas().ZoomToFitOrActual();
    EXPECT_EQ(desktop.GetCanvas().GetZoom(), zoom);
    ExpectFilled(desktop, size);
    ExpectFilled(desktop, {size.x + 300, size.y + 200});
    // The run ends at a size other than the one it began with. For 864 x 486 the state is kept at
    // 784 x 426, and the next run has to fill 864 x 486 all the same.
    ExpectFilled(desktop, {size.x - 80, size.y - 60});
    dialog.Close();
    kept = dialog.GetWindowState();
  }
}

TEST(SmallerScreen, ShowsAllOfThePicture) {
  TestHost host;
  EditorDesktop desktop(host);
  Platform::SetMonitorSize(900, 700);
  PDialog& dialog = desktop.GetDialog();
  // This frame reaches beyond the 900 x 700 screen on the right and at the bottom, so it can't be
  // taken as it is.
  dialog.SetWindowState({kWinState_Normal, {10, 30, 1600, 1200}});
  dialog.Open();
  EXPECT_EQ(dialog.GetFrameRect(), (CRect{0, 0, 900, 700}));
  EXPECT_TRUE(HasActiveGrip(dialog));
  const double zoom = desktop.GetCanvas().GetZoom();
  desktop.GetCanvas().ZoomToFitOrActual();
  EXPECT_EQ(desktop.GetCanvas().GetZoom(), zoom);
}

INSTANTIATE_TEST_SUITE_P(Screens, FilledDesktopTest,
                         testing::Values(CPoint{864, 486}, CPoint{800, 600}, CPoint{1680, 972},
                                         CPoint{3840, 2160}));

}  // namespace
}  // namespace Project

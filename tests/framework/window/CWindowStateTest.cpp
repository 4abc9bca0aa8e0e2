// The saved place of a window, from one run to the next.
#include "framework/foundation/CContainer.h"
#include "framework/foundation/CException.h"
#include "framework/window/CDialog.h"
#include "framework/window/CWindowState.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

void WriteLongs(CContainer& container, std::initializer_list<std::int32_t> values) {
  for (const std::int32_t value : values) container.WriteLong(static_cast<std::uint32_t>(value));
}

TEST(WindowStateTest, IsStoredInSixtyEightBytes) {
  for (const bool swapped : {false, true}) {
    CMemoryContainer container(64);
    container.SetSwapped(swapped);
    CWindowState(kMonitor_Big, {-100, 300}, {-50, 7}).Write(container);
    // Sixteen longs and two shorts make 64 + 4 bytes. The second long is the length of what
    // follows it: 68 - 8 = 60.
    ASSERT_EQ(container.GetLength(), 68u);
    container.SetPosition(0);
    for (const std::int32_t expected : {1, 60, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, -100, 300, -50, 7}) {
      EXPECT_EQ(static_cast<std::int32_t>(container.ReadLong()), expected);
    }
    EXPECT_EQ(container.ReadShort(), 2);
    EXPECT_EQ(container.ReadShort(), 2);

    const CWindowState state(kWinState_Maximized, {-700, 20, -100, 400});
    container.SetPosition(0);
    state.Write(container);
    container.SetPosition(0);
    CWindowState read;
    read.Read(container);
    EXPECT_EQ(read, state);
  }
}

TEST(WindowStateTest, TrustsNoFile) {
  struct Case {
    const char* what;
    std::initializer_list<std::int32_t> longs;
    std::uint64_t position;  // afterwards
  };
  // Each case ends in the default state, and the length in the second long decides how far the
  // container moves on: 8 + 60 = 68, so the 77 behind the first record is left for whoever reads
  // next. A length that leads past the end stops at the end, here after four longs.
  const Case cases[] = {
      {"another version", {2, 60, 1, 0, 0, 0, 9, 9, 0, 0, 9, 9, 5, 5, 0, 0, 0, 77}, 68},
      {"a length beyond the end", {2, -1, 1, 0}, 16},
      {"an unknown state", {1, 60, 5, 0, 0, 0, 9, 9, 0, 0, 9, 9, 5, 5, 0, 0, 0}, 68},
      {"an empty rectangle", {1, 60, 1, 0, 9, 0, 9, 9, 0, 0, 9, 9, 5, 5, 0, 0, 0}, 68},
      {"a rectangle wider than any number",
       {1, 60, 1, 0, -2147483647, 0, 2147483647, 9, 0, 0, 9, 9, 5, 5, 0, 0, 0},
       68},
      {"an endless size", {1, 60, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2147483647, 5, 0, 0, 0}, 68},
      {"nothing to go back to from the whole screen",
       {1, 60, 4, 0, 0, 0, 9, 9, 0, 0, 0, 0, 5, 5, 0, 0, 0},
       68},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(test.what);
    CMemoryContainer container(64);
    WriteLongs(container, test.longs);
    container.SetPosition(0);
    CWindowState state(kWinState_Normal, {1, 2, 3, 4});
    state.Read(container);
    EXPECT_EQ(state, CWindowState());
    EXPECT_EQ(container.GetPosition(), test.position);
  }

  CMemoryContainer cut(64);
  // Version and length are good, but only 20 bytes are there. This throws instead of giving the
  // default state, and nothing of the half-read record may show in the old one.
  WriteLongs(cut, {1, 60, 1, 0, 0});
  cut.SetPosition(0);
  CWindowState state(kWinState_Normal, {1, 2, 3, 4});
  EXPECT_THROW(state.Read(cut), CException);
  EXPECT_EQ(state, CWindowState(kWinState_Normal, {1, 2, 3, 4}));
}

TEST(WindowStateTest, FollowsTheRule) {
  const CRect area{0, 0, 1920, 1040};
  const CRect insets{-8, -31, 8, 8};
  // Negative numbers are percentages. The frame keeps 2 from each edge, which leaves 1916 by 1036,
  // and half of that is 958 by 518. Half of the space left over goes before it, so the frame is
  // {481, 261, 1439, 779}; taking off the insets gives the client rectangle.
  EXPECT_EQ(CWindowState(kMonitor_Main, {-50, -50}, {-50, -50}).ComputeClientRect(area, insets),
            (CRect{489, 292, 1431, 771}));
  // The default fills the area up to the same margin: the frame is {2, 2, 1918, 1038}.
  EXPECT_EQ(CWindowState().ComputeClientRect(area, insets), (CRect{10, 33, 1910, 1030}));
  // Positive sizes are those of the client area, and positive places count from the margin: 2 + 10
  // + 8 = 20 and 2 + 20 + 31 = 53. A width of 0 becomes 1.
  EXPECT_EQ(CWindowState(kMonitor_Main, {0, 300}, {10, 20}).ComputeClientRect(area, insets),
            (CRect{20, 53, 21, 353}));
  CWindowState open(kMonitor_Main, {0, 300}, {});
  // Fills in only what is 0: the width becomes 50 and the height stays 300.
  open.FillDefaultSize(50, 60);
  EXPECT_EQ(open.size, (CPoint{50, 300}));
}

class WindowPlaceTest : public ProcessFixture {
 protected:
  // The bottom 40 of the main monitor are no work area. The second monitor stands to its right,
  // from x = 800.
  static constexpr Platform::Monitor kMain{{0, 0, 800, 600}, {0, 0, 800, 560}};
  static constexpr Platform::Monitor kSecond{{800, 0, 1440, 480}, {800, 0, 1440, 480}};

  // Runs a dialog with the state, lets the user act on it, and answers its state afterwards.
  template <typename Act>
  CWindowState RunOnce(const CWindowState& state, Act act) {
    CDialog dialog(&process, kWin_CanMove | kWin_CanSize | kWin_CanMaximize, state, CObjID());
    dialog.BuildNativeWindow();
    dialog.FitOnScreen(true);
    dialog.Open();
    act(dialog);
    dialog.Close();
    // Asked after Close, so the state has to outlive the native window.
    return dialog.GetWindowState();
  }
  CWindowState RunOnce(const CWindowState& state) {
    return RunOnce(state, [](CDialog&) {});
  }
};

TEST_F(WindowPlaceTest, ComesBackToItsMonitor) {
  Platform::SetMonitors(std::array{kMain, kSecond});
  const CRect place{900, 100, 1300, 400};
  const CWindowState saved = RunOnce(CWindowState(), [&](CDialog& dialog) {
    EXPECT_EQ(dialog.GetPlacedFrame(), (CRect{2, 2, 798, 558}));
    dialog.SetClientRect(place);
  });
  EXPECT_EQ(saved, CWindowState(kWinState_Normal, place));
  EXPECT_EQ(RunOnce(saved), saved);

  // The maximized state comes back too, with what it goes back to.
  const CWindowState large = RunOnce(saved, [](CDialog& dialog) { dialog.Maximize(); });
  // The state keeps the rectangle from before, so Restore has a place to go back to in the next
  // run.
  EXPECT_EQ(large, CWindowState(kWinState_Maximized, place));
  const CWindowState again = RunOnce(large, [&](CDialog& dialog) {
    EXPECT_TRUE(dialog.IsMaximized());
    dialog.Restore();
    EXPECT_EQ(dialog.GetPlacedClientRect(), place);
  });
  EXPECT_EQ(again, saved);

  // And so does a window that fills the screen.
  const CWindowState whole = RunOnce(saved, [](CDialog& dialog) { dialog.ZoomToScreen(); });
  EXPECT_EQ(whole.state, kWinState_ScreenZoomed);
  EXPECT_EQ(whole.user, place);
  RunOnce(whole, [&](CDialog& dialog) {
    // The saved place is on the second monitor, so that is the one it fills.
    EXPECT_EQ(dialog.GetPlacedClientRect(), (CRect{800, 0, 1440, 480}));
    dialog.LeaveScreenZoom();
    EXPECT_EQ(dialog.GetPlacedClientRect(), place);
  });
}

TEST_F(WindowPlaceTest, MovesWhenItsMonitorHasGone) {
  const CWindowState saved(kWinState_Normal, {900, 100, 1300, 400});
  Platform::SetMonitors(std::array{kMain});
  RunOnce(saved, [](CDialog& dialog) {
    const CRect frame = dialog.GetPlacedFrame();
    // The saved frame lay beyond 800. It is pushed left until it ends at the edge, while its size
    // and top stay.
    EXPECT_EQ(frame.right, 800);
    EXPECT_EQ(dialog.GetClientSize(), (CPoint{400, 300}));
    EXPECT_EQ(dialog.GetPlacedClientRect().top, 100);
  });

  // Too large for the one that is left.
  Platform::SetMonitors(std::array{Platform::Monitor{{0, 0, 320, 240}, {0, 20, 320, 240}}});
  RunOnce(saved, [](CDialog& dialog) {
    // The client area of 400 by 300 alone is larger than this monitor, so the frame is cut to the
    // work area, which begins at 20.
    EXPECT_EQ(dialog.GetPlacedFrame(), (CRect{0, 20, 320, 240}));
  });
}

}  // namespace
}  // namespace Vantor

/*
 * Checks how the desktop service picks monitors and counts modal and full-screen windows, on a
 * simulated platform with two monitors. Begin and End calls nest, and an End without a Begin is
 * ignored. A subclass writes its notifications into the fixture's log, which shows their order and
 * how often they come.
 */
#include "framework/foundation/SystemAlert.h"
#include "framework/window/CDesktop.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

class DesktopServiceTest : public ProcessFixture {
 protected:
  // The main monitor on the right, a larger one on its left.
  DesktopServiceTest() {
    // Each pair holds the bounds and the work area; the main monitor loses 40 pixels at the
    // bottom.
    const Platform::Monitor monitors[] = {{{0, 0, 1000, 800}, {0, 0, 1000, 760}},
                                          {{-1200, 0, 0, 900}, {-1200, 0, 0, 900}}};
    Platform::SetMonitors(monitors);
    desktop = CServiceT<CDesktop>::Get(true);
  }
  // The platform's monitors outlive the fixture, so a single one is put back for later tests.
  ~DesktopServiceTest() override { Platform::SetMonitorSize(1280, 800); }

  CDesktop* desktop;
};

TEST_F(DesktopServiceTest, ChoosesMonitors) {
  const CRect main{0, 0, 1000, 800};
  const CRect left{-1200, 0, 0, 900};
  ASSERT_EQ(desktop->GetMonitorCount(), 2u);
  EXPECT_EQ(desktop->GetMainMonitor().GetBounds(), main);
  EXPECT_EQ(desktop->GetBounds(), (CRect{-1200, 0, 1000, 900}));
  EXPECT_EQ(desktop->GetUsableBounds(), desktop->GetWorkBounds());
  EXPECT_FALSE(desktop->GetUsableRegion().Contains({500, 780}));
  // (500, 850) lies in the enclosing rectangle but below the main monitor's 800, so the region
  // can't simply be that rectangle.
  EXPECT_FALSE(desktop->GetRegion().Contains({500, 850}));
  EXPECT_FALSE(desktop->GetWorkRegion().Contains({500, 780}));

  struct {
    CRect rect;
    std::uint32_t count;
    CRect best, biggest, deepest;
  } const cases[] = {
      {{-60, 0, 40, 100}, 2, left, left, main},
      {{-50, 0, 50, 100}, 2, main, left, main},
      {{-90, 0, -50, 100}, 1, left, left, left},
      {{2000, 0, 2100, 100}, 0, main, main, main},
  };
  // The best monitor holds the larger part: from -60 to 40 the left one has 60 columns of 100, and
  // at 50 each the main one wins. The biggest is chosen among the monitors touched; where none is,
  // the main one answers.
  for (const auto& [rect, count, best, biggest, deepest] : cases) {
    SCOPED_TRACE(rect.left);
    EXPECT_EQ(desktop->CountMonitorsIn(rect), count);
    EXPECT_EQ(desktop->GetBestMonitor(rect).GetBounds(), best);
    EXPECT_EQ(desktop->GetBiggestMonitor(rect).GetBounds(), biggest);
    EXPECT_EQ(desktop->GetDeepestMonitor(rect).GetBounds(), deepest);
  }

  Platform::SetMonitorSize(640, 480);
  desktop->Refresh();
  EXPECT_EQ(desktop->GetWorkBounds(), (CRect{0, 0, 640, 480}));
}

TEST_F(DesktopServiceTest, CountsModalWindows) {
  // Must not take the count to -1, or two Begins and one End would leave it at 0 and IsModal
  // false.
  desktop->EndModal();
  desktop->BeginModal();
  desktop->BeginModal();
  desktop->EndModal();
  EXPECT_TRUE(desktop->IsModal());
  desktop->EndModal();
  EXPECT_FALSE(desktop->IsModal());

  // Static because a local struct can't use the function's automatic variables.
  static bool modalInBox;
  modalInBox = false;
  struct Watcher : Clerk {
    using Clerk::Clerk;
    std::optional<std::u16string> TakeAnswer() override {
      modalInBox = CServiceT<CDesktop>::Get(true)->IsModal();
      return u"OK";
    }
  } watcher(*this);
  Platform::SetUser(&watcher);
  ShowSystemAlert(EAlertButtons::kOk, EAlertIcon::kNone, EAlertModality::kTask, "A", "B", "C",
                  kAlertOk);
  // The watcher ends with this test, so the fixture's clerk takes over again.
  Platform::SetUser(&clerk);
  EXPECT_TRUE(modalInBox);
  EXPECT_FALSE(desktop->IsModal());
}

TEST_F(DesktopServiceTest, FullScreenFollowsTheWindowsAndTheApplication) {
  Window owner(*this, "owner", {0, 0, 100, 100});
  const Window tool(*this, "tool", {0, 0, 50, 50}, kWin_Palette, &owner);

  desktop->BeginFullScreen();
  desktop->BeginFullScreen();
  desktop->EndFullScreen();
  EXPECT_TRUE(desktop->IsFullScreen());
  SetActiveWindow(tool.GetHandle());
  // Suspending ends full screen but keeps the count at 1, so ResumeTree can bring it back. The
  // activation moves from the palette to its owner.
  process.SuspendTree();
  EXPECT_FALSE(desktop->IsFullScreen());
  EXPECT_EQ(GetActiveWindow(), owner.GetHandle());
  process.ResumeTree(true);
  EXPECT_TRUE(desktop->IsFullScreen());
  desktop->EndFullScreen();
  desktop->EndFullScreen();
  EXPECT_FALSE(desktop->IsFullScreen());
}

// Only the first and the last one count.
TEST_F(DesktopServiceTest, TellsSubclassesOfModalAndFullScreenWindows) {
  struct Desktop : CDesktop {
    explicit Desktop(DesktopServiceTest& test) : test_(test) {}
    void ModalStarted() override { test_.Log("modal"); }
    void ModalEnded() override { test_.Log("free"); }
    void NotifyModalChange() override { test_.Log(IsModal() ? "closed menus" : "open menus"); }
    void FullScreenStarted() override {
      CDesktop::FullScreenStarted();
      test_.Log(IsFullScreen() ? "full" : "later");
    }
    void FullScreenEnded() override {
      CDesktop::FullScreenEnded();
      test_.Log(IsFullScreen() ? "full" : "normal");
    }
    DesktopServiceTest& test_;
  } own(*this);
  for (int i = 0; i < 2; ++i) own.BeginModal();
  for (int i = 0; i < 3; ++i) own.EndModal();
  EXPECT_EQ(TakeLog(), "modal, closed menus, free, open menus");
  // Begun while the application is inactive, full screen has to wait, hence "later". Activation
  // then turns it on without a second call of the hook.
  own.SetAppActive(false);
  for (int i = 0; i < 2; ++i) own.BeginFullScreen();
  own.SetAppActive(true);
  EXPECT_TRUE(own.IsFullScreen());
  for (int i = 0; i < 3; ++i) own.EndFullScreen();
  EXPECT_EQ(TakeLog(), "later, normal");
}

}  // namespace
}  // namespace Vantor

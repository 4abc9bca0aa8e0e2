// Pop-ups: how they open, close together, and outlive or not those who opened them.
#include "framework/foundation/Numeric.h"
#include "framework/layout/CViewBuilder.h"
#include "framework/layout/CViewParams.h"
#include "framework/window/CPopup.h"
#include "tests/framework/panes/TestControls.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

// Fixture with one open window and an opener pane in its top left corner, at 20 to 60 by 40 to 80
// on the screen. The log tells a press that reached the opener from the closing of a pop-up.
class PopupTest : public ProcessFixture {
 protected:
  class Opener : public CPane {
   public:
    Opener(PopupTest& test, CView* parent, const CRect& frame)
        : CPane(parent, frame, kView_Bullseye, 0, CObjID()), test_(test) {}
    bool HandleCommand(const CCommandMessage& message) override {
      if (message.GetID() != kMessagePopupClosed) return false;
      test_.Log("closed");
      // Runs in the middle of a closing, so a test can destroy or close pop-ups while CPopup is
      // still at work on them.
      if (onClosed) onClosed();
      return true;
    }
    void HandlePrimaryDown(const CMouseButtonEvent&) override { test_.Log("pressed"); }
    std::function<void()> onClosed;

   private:
    PopupTest& test_;
  };

  class Popup : public CPopup {
   public:
    explicit Popup(CView* opener)
        : CPopup(opener, kWin_CanTarget | kWin_CanBullseye, {}, CObjID()) {}
    ~Popup() override { Dispose(); }
    bool AcceptsOutsideClick(const CPoint&) override { return acceptsOutside; }
    bool acceptsOutside = true;
  };

  PopupTest() {
    window.Open();
    HandleAll();
  }

  void Click(int x, int y) {
    clerk.Click(x, y);
    HandleAll();
  }
  // The window ends at y 180, so pop-ups shown at 200 do not cover it and clicks can be aimed at
  // either.
  static void Show(CPopup& popup, int x) { popup.ShowAt({x, 200}, 0, 0, KeepFraction); }

  CWindow window{&process,
                 kWin_Document,
                 kWin_CanTarget | kWin_CanBullseye,
                 {kWinState_Normal, {20, 40, 500, 180}},
                 CObjID()};
  // Members are initialised in the order of their declaration, so window has to stay above opener.
  // The comma operator builds the native window before the pane goes into it.
  Opener* opener = (window.BuildNativeWindow(), new Opener(*this, &window, {0, 0, 40, 40}));
};

TEST_F(PopupTest, ClosesWithTheRightClicks) {
  Popup a(opener), b(opener), c(opener);
  const auto showAll = [&] {
    Show(a, 100);
    Show(b, 250);
    Show(c, 400);
    HandleAll();
    TakeLog();
  };
  const auto open = [&] {
    return std::string(a.IsOpen() ? "a" : "") + (b.IsOpen() ? "b" : "") + (c.IsOpen() ? "c" : "");
  };
  showAll();
  EXPECT_TRUE(window.IsActive());
  EXPECT_EQ(c.GetPlacedClientRect(), (CRect{400, 200, 500, 300}));
  // Showing an open pop-up again does not move it.
  c.ShowAt({10, 10}, 0, 0, KeepFraction);
  EXPECT_EQ(c.GetPlacedClientRect().left, 400);

  EXPECT_TRUE(CPopup::CloseThrough(&b, false));
  EXPECT_EQ(open(), "a");

  showAll();
  Click(450, 250);  // into the newest
  EXPECT_EQ(open(), "abc");
  Click(30, 50);  // on the opener, which decides by itself
  EXPECT_EQ(open(), "abc");
  EXPECT_EQ(TakeLog(), "pressed");
  // Inside a, which spans 100 to 200: b and c were opened after it and close, a stays.
  Click(150, 250);
  EXPECT_EQ(open(), "a");
  EXPECT_EQ(TakeLog(), "closed, closed");
  // On the window but beside the opener, which ends at 60, so a closes too.
  Click(400, 60);
  EXPECT_EQ(open(), "");

  // This one swallows the click that closes it.
  showAll();
  c.acceptsOutside = false;
  // The press does not reach the opener this time: the log has no "pressed", and a and b stay
  // open.
  Click(30, 50);
  EXPECT_EQ(open(), "ab");
  EXPECT_EQ(TakeLog(), "closed");

  // A dialog closes what is open, but nothing that it belongs to.
  EnableWindow(window.GetHandle(), FALSE);
  EXPECT_FALSE(a.IsShown() || b.IsShown());
  bool requested = false;
  EXPECT_TRUE(window.ProcessCloseRequest(requested));
  EXPECT_EQ(open(), "");
}

TEST_F(PopupTest, ClosesWithEscapeAlone) {
  Popup popup(opener);
  Show(popup, 100);
  popup.SwitchTarget(true);
  HandleAll();
  clerk.Key(VK_ESCAPE, true, u"\x1b");
  clerk.Key(VK_ESCAPE, false);
  HandleAll();
  EXPECT_TRUE(popup.IsCloseRequested());
  EXPECT_FALSE(window.IsCloseRequested() || process.IsCloseRequested());
}

TEST_F(PopupTest, MayLoseItsOpenerAndItsFellows) {
  auto first = std::make_unique<Popup>(opener);
  auto second = std::make_unique<Popup>(opener);
  Show(*first, 100);
  Show(*second, 250);
  // reset stores null before it deletes, so if destroying first brings another notice, the nested
  // call finds nothing left to delete.
  opener->onClosed = [&] { first.reset(); };
  CPopup::CloseAll(true);
  EXPECT_EQ(TakeLog(), "closed, closed");
  EXPECT_FALSE(first || CPopup::AnyOpen());

  Show(*second, 250);
  // The pop-up outlives its opener with a close request set and is closed by hand below. The
  // fixture's pointer dangles from here on.
  delete opener;
  EXPECT_TRUE(second->IsCloseRequested());
  second->Close();
}

// One that closes another does not carry on to those that were to stay.
TEST_F(PopupTest, ClosesDownToTheOneNamed) {
  Popup stays(opener), named(opener), newest(opener);
  Show(stays, 50);
  Show(named, 150);
  Show(newest, 250);
  // The notice from newest closes named while CloseThrough is still running, so the walk must not
  // look for named further down and take stays with it.
  opener->onClosed = [&] { named.Close(); };
  CPopup::CloseThrough(&named, false);
  // The callback refers to named, which is destroyed before stays, so it must be gone before later
  // closings.
  opener->onClosed = nullptr;
  EXPECT_TRUE(stays.IsOpen());
  EXPECT_FALSE(named.IsOpen() || newest.IsOpen());
  CPopup::CloseAll(false);
}

// It belongs to its window, but no place there leaves it open.
TEST_F(PopupTest, ClosesWithAnyClickBesideItWhenNoViewOpenedIt) {
  CViewParams params;
  auto& builder = dynamic_cast<CWindowBuilderBase&>(*CViewBuilderBase::FindBuilder("CPopup"));
  const std::unique_ptr<CWindow> popup(builder.Build(&window, params));
  EXPECT_EQ(popup->GetParentExecutable(), &window);
  popup->BuildNativeWindow();  // for the views in it
  Show(dynamic_cast<CPopup&>(*popup), 100);
  EXPECT_EQ(popup->GetPlacedClientRect(), (CRect{100, 200, 200, 300}));
  HandleAll();
  // This point is on the window itself, which would spare a pop-up if it counted as the opener.
  Click(300, 120);
  EXPECT_FALSE(popup->IsOpen());
}

// A slider, say: a long press chooses at its end, a short one leaves the pop-up open.
TEST_F(PopupTest, TracksTheClickThatOpenedIt) {
  for (const bool isLong : {false, true}) {
    Popup popup(opener);
    clerk.Press(110, 210);
    HandleAll();
    // No HandleAll follows, so the move and the release are still waiting when PopUp begins to
    // track.
    clerk.Move(120, 210);
    clerk.Release(120, 210);
    const CMouseButtonEvent press({110, 210}, {}, GetTickSeconds(), kMouseButtonPrimary,
                                  kMessageMouseDown);
    if (isLong) Platform::PassTime(2 * GetDoubleClickTime());
    EXPECT_EQ(popup.PopUp(press, {110, 210}, 0.5, 1, Floor), isLong);
    // The fractions place the 100 pixel square around the point: 110 - 0.5 * 100 = 60 and 210 - 1
    // * 100 = 110.
    EXPECT_EQ(popup.GetPlacedClientRect(), (CRect{60, 110, 160, 210}));
    HandleAll();
  }
}

}  // namespace
}  // namespace Vantor

// A window and the system around it.
#include "framework/foundation/CException.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CTracker.h"
#include "framework/window/CWindow.h"
#include "framework/window/SmallWindows.h"
#include "framework/window/WindowStyle.h"
#include "platform/DragDrop.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kUsual =
    kWin_CanMove | kWin_CanClose | kWin_CanSize | kWin_CanTarget | kWin_CanBullseye;

// Wraps a window class so that activation, mouse buttons, the wheel and, on request, moves and
// sizes go into the fixture's log. The windows of a test share that log, so their names tell them
// apart.
class WindowTest : public ProcessFixture {
 protected:
  // Logs what reaches it.
  template <typename Base>
  class Logged : public Base {
   public:
    template <typename... Arguments>
    Logged(WindowTest& test, std::string name, Arguments&&... arguments)
        : Base(std::forward<Arguments>(arguments)...), test_(test), name_(std::move(name)) {}
    // Disposes here and not in the base destructor, where the overrides of this class would no
    // longer be called and name_ would be gone.
    ~Logged() override { this->Dispose(); }

    bool HandleValue(const CValueMessage& message) override {
      const char* what = message.GetID() == kMessageWindowMove ? "move " : "size ";
      // Off at first, so that notices from opening and placing a window don't fill the log of
      // tests about other things.
      if (logsNotices) test_.Log(what + std::to_string(message.GetCode()));
      return true;
    }
    bool HandleWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) override {
      test_.Log("wheel " + std::to_string(axis) + " " + std::to_string(lines) +
                (event.modifiers.HasWheelPage() ? " page" : ""));
      return true;
    }
    void HandlePrimaryDown(const CMouseButtonEvent& event) override {
      test_.Log(name_ + " pressed at " + std::to_string(event.location.x));
      if (onPress) onPress();
    }
    void HandlePrimaryUp(const CMouseButtonEvent&) override { test_.Log("released"); }
    void HandleBackwardDown(const CMouseButtonEvent&) override { test_.Log("back"); }
    void HandleBackwardUp(const CMouseButtonEvent&) override { test_.Log("back released"); }
    void HandleForwardDown(const CMouseButtonEvent&) override { test_.Log("forward"); }
    void HandleForwardUp(const CMouseButtonEvent&) override { test_.Log("forward released"); }

    bool logsNotices = false;
    std::function<void()> onPress;

   protected:
    void OnActivate() override { test_.Log("+" + name_); }
    void OnDeactivate() override { test_.Log("-" + name_); }

   private:
    WindowTest& test_;
    std::string name_;
  };
  using Plain = Logged<CWindow>;

  // The point is the corner of the client area, which is 200 by 100; the frame lies outside it.
  static CWindowState At(std::int32_t x, std::int32_t y) {
    return {kWinState_Normal, {x, y, x + 200, y + 100}};
  }
};

TEST_F(WindowTest, HasTheStyleOfItsKind) {
  const std::uint32_t frame = kWin_AllFeatures & ~kWin_CanMove;
  struct Case {
    EWindowKind kind;
    std::uint32_t options;
    DWORD style;
    DWORD exStyle;
    std::uint32_t features;
  };
  // The last column is what the window really gets, not what was asked for. A document without
  // options can still be closed and moved. A dialog without kWin_CanMove keeps nothing but
  // kWin_DisableOwner, and a toolbar or popup drops every option. In the last row, size box and
  // live resize fall away without kWin_CanSize.
  const Case cases[] = {
      {kWin_Document, 0, 0x00C80000, 0x100, kWin_CanClose | kWin_CanMove},
      {kWin_Document, kWin_AllFeatures, 0x00CF0000, 0, kWin_AllFeatures},
      {kWin_Alert, frame | kWin_CanMove, 0x00C00000, 1, kWin_CanMove | kWin_DisableOwner},
      {kWin_Dialog, kWin_CanMove | kWin_CanClose, 0x00C80000, 1,
       kWin_CanMove | kWin_CanClose | kWin_DisableOwner},
      {kWin_Dialog, kWin_CanMove | kWin_CanSize, 0x00C40000, 0,
       kWin_CanMove | kWin_CanSize | kWin_DisableOwner},
      {kWin_Dialog, frame, 0x80400000, 0, kWin_DisableOwner},
      {kWin_Palette, 0, 0x00C00000, 0x80, kWin_CanMove},  // a caption has the border's bit
      {kWin_Palette, kWin_CanSize, 0x00C40000, 0x80, kWin_CanMove | kWin_CanSize},
      {kWin_Toolbar, kWin_AllFeatures, 0x80800000, 0, 0},
      {kWin_Popup, kWin_AllFeatures | kWin_DisableOwner, 0x80400000, 8, 0},
      {kWin_MDIDocument, 0, 0x44C80000, 0x140, kWin_CanClose | kWin_CanMove},
      {kWin_Layered, 0, 0x80000000, 0x80080, 0},
      {kWin_TopmostTool, kWin_CanClose, 0x00C80000, 0x88, kWin_CanClose | kWin_CanMove},
      {kWin_Dialog, kWin_CanMove | kWin_HasSizeBox | kWin_LiveResize, 0x00C00000, 1,
       kWin_CanMove | kWin_DisableOwner},
  };
  for (const Case& test : cases) {
    SCOPED_TRACE(std::to_string(test.kind) + " " + std::to_string(test.options));
    const WindowStyle style = ChooseWindowStyle(test.kind, test.options);
    EXPECT_EQ(style.style, test.style);
    EXPECT_EQ(style.exStyle, test.exStyle);
    EXPECT_EQ(style.features, test.features);
  }
}

TEST_F(WindowTest, IsActiveWithItsPalettes) {
  Plain main(*this, "main", &process, kWin_Document, kUsual, At(10, 40), CObjID());
  Logged<CFloater> palette(*this, "palette", &main, 0, At(300, 40), CObjID());
  Plain other(*this, "other", &process, kWin_Document, kUsual, At(10, 300), CObjID());
  main.Open();
  palette.Open();
  HandleAll();
  EXPECT_EQ(TakeLog(), "+main, +palette");
  EXPECT_EQ(palette.GetOwnerWindow(), &main);

  // The palette and its owner are active together, so changing between them logs nothing.
  SetActiveWindow(palette.GetHandle());
  SetActiveWindow(main.GetHandle());
  EXPECT_EQ(TakeLog(), "");
  other.Open();
  EXPECT_EQ(TakeLog(), "+other, -palette, -main");
  // Activating the palette brings its owner along, the palette first and the owner second.
  SetActiveWindow(palette.GetHandle());
  EXPECT_EQ(TakeLog(), "-other, +palette, +main");

  // A modal window takes the place of both, and disables them.
  {
    // Ends with the block, and its destructor has to enable both windows again and give them back
    // the activation.
    Plain dialog(*this, "dialog", &main, kWin_Dialog, kUsual, At(100, 100), CObjID());
    dialog.Open();
    EXPECT_TRUE(CServiceT<CDesktop>::Get(true)->IsModal());
    EXPECT_FALSE(IsWindowEnabled(main.GetHandle()) || IsWindowEnabled(palette.GetHandle()));
    EXPECT_FALSE(main.IsActive() || palette.IsActive());

    // One above it finds the owner disabled and leaves it so.
    Plain second(*this, "second", &main, kWin_Dialog, kUsual, At(150, 150), CObjID());
    second.Open();
    // This window did not disable main itself, so closing it must not enable main while dialog is
    // still open.
    second.Close();
    EXPECT_FALSE(IsWindowEnabled(main.GetHandle()));
  }
  EXPECT_TRUE(IsWindowEnabled(main.GetHandle()) && IsWindowEnabled(palette.GetHandle()));
  EXPECT_TRUE(main.IsActive() && palette.IsActive());
  EXPECT_FALSE(CServiceT<CDesktop>::Get(true)->IsModal());

  // While the user is elsewhere nothing is active and palettes are out of the way.
  clerk.actions.push_back({.kind = PlayedUser::Action::Kind::kFocusLost});
  HandleAll();
  EXPECT_FALSE(main.IsActive() || palette.IsShown() || process.IsAppActive());
  clerk.actions.push_back({.kind = PlayedUser::Action::Kind::kFocusGained});
  HandleAll();
  EXPECT_TRUE(main.IsActive() && palette.IsShown() && process.IsAppActive());
}

TEST_F(WindowTest, ClosesAloneWhenAsked) {
  Plain main(*this, "main", &process, kWin_Document, kUsual, At(10, 40), CObjID());
  auto* child = new Plain(*this, "child", &main, kWin_Document, kUsual | kWin_AutoDelete,
                          At(300, 40), CObjID());
  main.Open();
  child->Open();
  TakeLog();
  const HWND handle = child->GetHandle();
  // WM_CLOSE only leaves a request on the window it is sent to. The closing is done by
  // ProcessCloseRequest, which is called on the owner, reaches the windows it owns and deletes the
  // child because of kWin_AutoDelete.
  SendMessageW(handle, WM_CLOSE, 0, 0);
  EXPECT_TRUE(child->IsCloseRequested());
  EXPECT_FALSE(main.IsCloseRequested() || process.IsCloseRequested());
  bool requested = false;
  EXPECT_TRUE(main.ProcessCloseRequest(requested));
  EXPECT_FALSE(IsWindow(handle));  // and the child is deleted

  // Its close key is another one when it belongs to a window.
  const auto strike = [](CWindow& window, UINT message, int modifier) {
    // Bit 29 of lParam says that Alt is held, as Windows sets it for WM_SYSKEYDOWN, and the low
    // bits are a repeat count of 1. Control has no such bit, so it has to come from the key state.
    SendMessageW(window.GetHandle(), message, VK_F4, modifier == VK_MENU ? 1 << 29 | 1 : 1);
  };
  // The modifier goes through the queue first, since the key state Windows gives a thread follows
  // the messages it has already taken.
  clerk.Key(VK_CONTROL, true);
  HandleAll();
  strike(main, WM_KEYDOWN, VK_CONTROL);
  EXPECT_FALSE(main.IsCloseRequested());
  clerk.Key(VK_CONTROL, false);
  clerk.Key(VK_MENU, true);
  HandleAll();
  strike(main, WM_SYSKEYDOWN, VK_MENU);
  EXPECT_TRUE(main.IsCloseRequested());

  // It may open again, with a new native window.
  main.Close();
  EXPECT_EQ(main.GetHandle(), nullptr);
  main.Open();
  EXPECT_TRUE(main.IsShown() && main.IsActive());
  EXPECT_EQ(main.GetClientSize(), (CPoint{200, 100}));
}

// The owner of the window in which they are struck stays.
TEST_F(WindowTest, CloseKeysCloseNoOwner) {
  Plain main(*this, "main", &process, kWin_Document, kUsual, At(10, 40), CObjID());
  main.Open();
  const auto strike = [this](int modifier) {
    // The first turn presses the modifier and then F4, the second releases F4 and then the
    // modifier. So F4 goes down and up while the modifier is held.
    for (const bool down : {true, false}) {
      clerk.Key(down ? modifier : VK_F4, down);
      clerk.Key(down ? VK_F4 : modifier, down);
    }
    HandleAll();
  };
  Plain owned(*this, "owned", &main, kWin_Document, kUsual, At(300, 40), CObjID());
  owned.Open();
  strike(VK_MENU);
  EXPECT_TRUE(owned.IsCloseRequested());
  EXPECT_FALSE(main.IsCloseRequested());

  owned.SetCloseRequest(false);
  // Has no kWin_CanClose, and its owner is disabled. A close key struck here must not be passed on
  // to the windows behind it.
  Plain alert(*this, "alert", &owned, kWin_Alert, kWin_CanTarget | kWin_CanBullseye, At(300, 200),
              CObjID());
  alert.Open();
  EXPECT_FALSE(IsWindowEnabled(owned.GetHandle()));
  strike(VK_CONTROL);
  EXPECT_FALSE(owned.IsCloseRequested() || main.IsCloseRequested());
}

TEST_F(WindowTest, TellsOfMovesAndSizes) {
  Plain window(*this, "window", &process, kWin_Document, kUsual, At(100, 100), CObjID());
  window.Open();
  HandleAll();
  TakeLog();
  window.logsNotices = true;
  // A move by the program gives the same codes as one by the user: 6 to begin, 7 for a step, 8 to
  // end, and then 2.
  window.MoveBy(10, 0);
  EXPECT_EQ(TakeLog(), "move 6, move 7, move 8, move 2");
  window.SetClientSize(0, 100);
  window.ResizeBy(0, 0);
  EXPECT_EQ(TakeLog(), "");
  window.SetClientSize(240, 100);
  EXPECT_EQ(TakeLog(), "size 6, size 7, size 8, size 2");
  EXPECT_EQ(window.GetBounds(), (CRect{0, 0, 240, 100}));

  // The user drags the caption in three steps.
  const CRect frame = window.GetFrameRect();
  clerk.Press(frame.left + 60, frame.top + 12);
  // Three steps give three notices with code 7 between a single 6 and a single 8. The window
  // follows the distance from the press, so it ends 15 further right and not 5 + 10 + 15 = 30.
  for (int step : {5, 10, 15}) clerk.Move(frame.left + 60 + step, frame.top + 12);
  clerk.Release(frame.left + 75, frame.top + 12);
  HandleAll();
  EXPECT_EQ(TakeLog(), "move 6, move 7, move 7, move 7, move 8, move 2");
  EXPECT_EQ(window.GetFrameRect().left, frame.left + 15);

  window.SetClientSize(4, 4);
  EXPECT_EQ(window.GetClientSize().y, 16);

  // Insets of a minimized window are those from before.
  const CRect insets = window.GetFrameInsets();
  window.Minimize();
  EXPECT_TRUE(window.IsMinimized());
  EXPECT_EQ(window.GetFrameInsets(), insets);
}

// Its client area begins where a centred frame would.
TEST_F(WindowTest, CentersOnItsOwnerOrTheScreen) {
  Plain owner(*this, "owner", &process, kWin_Document, kUsual, At(301, 200), CObjID());
  owner.Open();
  Plain window(*this, "window", &owner, kWin_Document, kUsual, At(10, 10), CObjID());
  window.Open();
  window.SetClientSize(120, 70);
  const CPoint half = {window.GetFrameSize().x / 2, window.GetFrameSize().y / 2};
  const CRect around = owner.GetPlacedFrame();
  window.CenterWindow(CWindow::kCenter_Owner);
  EXPECT_EQ(window.GetClientOrigin() + half,
            (CPoint{around.left + around.GetWidth() / 2, around.top + around.GetHeight() / 2}));
  window.CenterWindow(CWindow::kCenter_Screen);
  EXPECT_EQ(window.GetClientOrigin() + half, (CPoint{640, 400}));
}

TEST_F(WindowTest, KeepsToItsLimitsAndTheScreen) {
  struct Limited : CWindow {
    using CWindow::CWindow;
    CPoint GetMinSize() const override { return least; }
    CPoint GetMaxSize() const override { return {400, 300}; }
    void Draw(const CDrawRequest&) override { ++draws; }
    CPoint least = {16, 16};
    int draws = 0;
  } window(&process, kWin_Document, kUsual, At(100, 100), CObjID());
  window.Open();
  window.least = {250, 50};
  // A limit that changes while the window is open takes effect with this call. The width grows
  // from 200 to 250, while the height of 100 is already more than 50.
  window.EnforceSizeLimits();
  EXPECT_EQ(window.GetClientSize(), (CPoint{250, 100}));

  // The numbers share out the free space: 1 puts all of it to the left, so the frame touches the
  // right edge at 1280, and 0.5 puts half above and half below.
  window.PlaceOnScreen(1, 0.5);
  const CRect frame = window.GetFrameRect();
  EXPECT_EQ(frame.right, 1280);
  EXPECT_EQ(frame.top, (800 - frame.GetHeight()) / 2);
  CRect largest;
  // The answer is false while the frame stands at the very edge, and true once the window has the
  // rectangle given here. That one is as wide as GetMaxSize allows and leaves 2 free on the right.
  EXPECT_FALSE(window.ConstrainClientRect(largest));
  EXPECT_EQ(largest.GetWidth(), 400);
  window.SetClientRect(largest);
  EXPECT_LE(window.GetFrameRect().right, 1280 - 2);
  EXPECT_TRUE(window.ConstrainClientRect(largest));

  // Handles paints that are still waiting, so that the draws counted below come from ResizeBy
  // itself.
  HandleAll();
  window.SetRedrawOnResize(true);
  window.draws = 0;
  window.ResizeBy(-50, 0);
  EXPECT_GT(window.draws, 0);  // before any message is handled
}

TEST_F(WindowTest, ChangesWhatItIsForTheSystem) {
  Plain owner(*this, "owner", &process, kWin_Document, kUsual, At(10, 40), CObjID());
  owner.Open();
  Plain window(*this, "window", &owner, kWin_Document, kUsual, At(300, 40), CObjID());
  window.BuildNativeWindow();
  window.SetModal(true);
  window.Open();
  EXPECT_FALSE(IsWindowEnabled(owner.GetHandle()));
  window.Close();
  EXPECT_TRUE(IsWindowEnabled(owner.GetHandle()));

  // Set while the window is closed and has no native window, so Open has to pass it on to the new
  // one.
  window.SetAcceptsDroppedFiles(true);
  window.Open();  // no longer modal, but open to files
  EXPECT_TRUE(IsWindowEnabled(owner.GetHandle()));
  EXPECT_TRUE(Platform::AcceptsFiles(window.GetHandle()));
  EXPECT_FALSE(Platform::AcceptsFiles(owner.GetHandle()));
  window.SetAcceptsDroppedFiles(false);
  EXPECT_FALSE(Platform::AcceptsFiles(window.GetHandle()));

  const auto getIcon = [&](WPARAM size) {
    return reinterpret_cast<HICON>(SendMessageW(window.GetHandle(), WM_GETICON, size, 0));
  };
  const HICON large = LoadIconW(nullptr, IDI_EXCLAMATION);
  const HICON small = LoadIconW(nullptr, IDI_HAND);
  window.SetLargeIcon(large);
  window.SetSmallIcon(small);
  EXPECT_EQ(getIcon(ICON_BIG), large);
  EXPECT_EQ(getIcon(ICON_SMALL), small);

  for (const bool show : {false, true}) {
    window.SetShowFocusRects(show);
    window.SetShowAccelerators(!show);
    EXPECT_EQ(window.ShowsFocusRects(), show);
    EXPECT_EQ(window.ShowsAccelerators(), !show);
  }
}

TEST_F(WindowTest, FillsAMonitor) {
  Platform::SetMonitors(std::array{Platform::Monitor{{0, 0, 800, 600}, {0, 0, 800, 560}},
                                   Platform::Monitor{{800, 0, 1440, 480}, {800, 0, 1440, 480}}});
  CDesktop& desktop = *CServiceT<CDesktop>::Get(true);
  Plain window(*this, "window", &process, kWin_Document, kUsual, At(100, 100), CObjID());
  window.Open();
  window.ZoomToScreen();
  // The zoom covers the whole monitor, 600 high, and not just the 560 of the work area.
  EXPECT_EQ(window.GetPlacedClientRect(), (CRect{0, 0, 800, 600}));
  EXPECT_TRUE(desktop.IsFullScreen());
  window.SetVisible(true);  // changes nothing
  window.ToggleScreenZoom();
  EXPECT_EQ(window.GetPlacedClientRect(), (CRect{100, 100, 300, 200}));
  EXPECT_FALSE(desktop.IsFullScreen());

  // From here the window fills the second monitor, and the desktop does not count that as full
  // screen as it did on the first.
  window.MoveClientTo({900, 100});
  window.ZoomToScreen();
  EXPECT_EQ(window.GetPlacedClientRect(), (CRect{800, 0, 1440, 480}));
  EXPECT_FALSE(desktop.IsFullScreen());
}

TEST_F(WindowTest, HandsMouseEventsToItsViews) {
  Plain window(*this, "window", &process, kWin_Document, kUsual, At(100, 100), CObjID());
  window.Open();
  HandleAll();
  TakeLog();
  const HWND handle = window.GetHandle();
  const auto turn = [handle](int delta, WPARAM keys) {
    // Wheel messages carry screen positions, unlike the button messages below, which count from
    // the corner of the client area.
    SendMessageW(handle, WM_MOUSEWHEEL, MAKELONG(static_cast<WORD>(keys), static_cast<WORD>(delta)),
                 MAKELPARAM(150, 150));
  };
  // One notch of 120 is three lines and the sign turns round: 120 gives -3 and -240 gives 6. Shift
  // changes the axis from 2 to 1, Control turns lines into pages, and 30, a quarter of a notch,
  // makes 0 lines.
  turn(120, 0);
  turn(-240, MK_SHIFT);
  turn(120, MK_CONTROL);
  turn(30, 0);
  EXPECT_EQ(TakeLog(), "wheel 2 -3, wheel 1 6, wheel 2 -1 page, wheel 2 0");

  SendMessageW(handle, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(7, 7));
  // The coordinate is signed, so the WORD 0xFFFB is -5, left of the client area. This release is
  // not reported; the next one, inside, is.
  SendMessageW(handle, WM_LBUTTONUP, 0, MAKELPARAM(static_cast<WORD>(-5), 7));  // outside
  SendMessageW(handle, WM_LBUTTONUP, 0, MAKELPARAM(5, 7));
  EXPECT_EQ(TakeLog(), "window pressed at 7, released");
  for (const WORD button : {XBUTTON1, XBUTTON2, WORD{3}}) {  // the last is unknown
    for (const UINT message : {WM_XBUTTONDOWN, WM_XBUTTONUP}) {
      SendMessageW(handle, message, static_cast<WPARAM>(button) << 16, MAKELPARAM(7, 7));
    }
  }
  EXPECT_EQ(TakeLog(), "back, back released, forward, forward released");
  EXPECT_EQ(SendMessageW(handle, WM_NOTIFYFORMAT, 0, NF_QUERY), NFR_UNICODE);

  // A failure is told to the user and goes no further.
  window.onPress = [] { throw CError("Broken"); };
  // The exception is caught before it can leave the window procedure, and the result is 0. The
  // alert takes the activation for a moment, hence -window before it and +window after it.
  EXPECT_EQ(SendMessageW(handle, WM_LBUTTONDOWN, MK_LBUTTON, MAKELPARAM(70, 7)), 0);
  EXPECT_EQ(TakeLog(), "window pressed at 70, -window, alert: Broken, +window");
}

// The native default handling must not follow on a window that is gone.
TEST_F(WindowTest, MayGoWithAKeyOrAWheel) {
  struct Fragile : CWindow {
    explicit Fragile(CProcess& process)
        : CWindow(&process, kWin_Document, kWin_CanTarget | kWin_CanBullseye,
                  {kWinState_Normal, {100, 100, 300, 300}}, CObjID()) {
      Open();
    }
    ~Fragile() override { Dispose(); }
    bool HandleKey(const CKeyboardMessage&) override {
      // Nothing of the object may be touched after this, so the return value is a constant.
      delete this;
      // False means that the key was not handled, so the caller would go on with the window unless
      // it notices the deletion.
      return false;
    }
    bool HandleWheel(const CEventInfo&, std::int32_t, std::int32_t) override {
      delete this;
      return false;
    }
  };
  // Allocated with new because the handler deletes it; afterwards only the native handle can be
  // asked about.
  const HWND keyed = (new Fragile(process))->GetHandle();
  SendMessageW(keyed, WM_KEYDOWN, 'A', 0);
  EXPECT_FALSE(IsWindow(keyed));
  const HWND wheeled = (new Fragile(process))->GetHandle();
  SendMessageW(wheeled, WM_MOUSEWHEEL, static_cast<WPARAM>(120) << 16, 150 << 16 | 150);
  EXPECT_FALSE(IsWindow(wheeled));
}

TEST_F(WindowTest, ADragEndsWhenTheUserLeaves) {
  struct Tracker : CTracker {
    using CTracker::CTracker;
    void End(bool aborted) override { wasAborted = aborted; }
    bool Idle(const CEventInfo&) override {
      // Plays the user leaving for another program in the middle of the tracking. The cast holds
      // because the tracker gets the window as its context below.
      SendMessageW(static_cast<CWindow*>(GetContext())->GetHandle(), WM_ACTIVATE, WA_INACTIVE, 0);
      return true;
    }
    bool wasAborted = false;
  };
  CWindow window(&process, kWin_Document, 0, {kWinState_Normal, {100, 100, 300, 300}}, CObjID());
  window.Open();
  HandleAll();
  clerk.Press(150, 150);
  HandleAll();
  Tracker tracker(kTrack_Idle, &window);
  // Track comes back although the button is still down, so it was the deactivation that ended it,
  // and End is told so.
  tracker.Track({{150, 150}, CKeyModifiers(), 0, kMouseButtonPrimary, kMessageMouseDown});
  EXPECT_TRUE(tracker.wasAborted);
  clerk.Release(150, 150);
  HandleAll();
}

}  // namespace
}  // namespace Vantor

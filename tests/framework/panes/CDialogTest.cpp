// Dialogs as their user meets them: mouse, keys, activation, one dialog over another.
#include <gtest/gtest.h>

#include "framework/foundation/CService.h"
#include "framework/menus/CMenu.h"
#include "framework/panes/CMessageAlert.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CDialog.h"
#include "framework/window/CPopup.h"
#include "framework/window/CProcess.h"
#include "tests/framework/panes/StripedPane.h"
#include "tests/framework/panes/TestControls.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kUsual =
    kWin_CanMove | kWin_CanClose | kWin_CanSize | kWin_CanTarget | kWin_CanBullseye;

class DialogTest : public testing::Test {
 protected:
  // Content is made by fill, which CreateContent calls without a check. It must be set before Run
  // or Open, even if it does nothing, because an empty std::function throws when called.
  class Dialog : public CDialog {
   public:
    Dialog(DialogTest& test, CExecutable* parent, std::string name, const CRect& place)
        : CDialog(parent, kUsual, {kWinState_Normal, place}, CObjID()),
          test_(test),
          name_(std::move(name)) {}
    // Runs while the overrides and name_ of this class still exist. In the base destructor,
    // virtual calls would no longer reach them.
    ~Dialog() override { Dispose(); }

    std::function<void(Dialog&)> fill;

   protected:
    void CreateContent() override {
      SetTitle(CString(name_.c_str()));
      fill(*this);
    }
    void OnActivate() override { test_.Log(name_ + " active"); }
    void OnDeactivate() override { test_.Log(name_ + " inactive"); }

   private:
    DialogTest& test_;
    std::string name_;
  };

  void Log(const std::string& entry) { log += (log.empty() ? "" : ", ") + entry; }
  // The journal holds a pointer to the fixture. That works because the dialogs and their controls
  // are locals of the test body and go before the fixture does.
  Journal GetJournal() {
    return [this](const std::string& entry) { Log(entry); };
  }
  ~DialogTest() override { CService::DestroyAll(); }

  std::string log;
};

// Each line of the script has its line in the log.
TEST_F(DialogTest, WorksByMouseAndKeys) {
  // Some steps must leave no entry: typed text, the Q, the click on the waiting dialog, and the
  // drag that presses OK but lets go below it. Enter in a field presses the default button, and OK
  // does nothing here, so the dialog stays open.
  ScriptedDesktop desktop(R"(
    type ab
    key Tab
    type c
    key Shift+Tab
    key Enter
    key Q
    )" + DesktopShot("dialog-open") +
                          R"(
    key Alt+A
    )" + DesktopShot("dialog-nested") +
                          R"(
    click 230 252  # OK of the dialog that waits
    key Tab
    key Enter
    )" + DesktopShot("dialog-again") +
                          R"(
    key Enter
    key Escape
    drag 230 252 230 300
    click 230 252
    key Tab
    key Enter
  )");
  CProcess process;
  Dialog dialog(*this, &process, "Main", {80, 80, 380, 280});
  // Declared after its parent, so it is destroyed before it. The same object is run twice, each
  // time from the Ask button.
  Dialog question(*this, &dialog, "Question", {160, 140, 360, 220});
  question.fill = [this](Dialog& window) {
    // Both buttons just close the dialog, so only the log tells which one was pressed: first No by
    // Tab and Enter, then No again by Escape as the cancel button.
    const auto close = [&window] { window.SetCloseRequest(true); };
    auto* yes = new TestButton(&window, {20, 40, 90, 64}, "Yes", GetJournal(), close);
    auto* no = new TestButton(&window, {110, 40, 180, 64}, "No", GetJournal(), close);
    window.SetDefaultButton(yes);
    window.SetCancelButton(no);
  };
  dialog.fill = [&](Dialog& window) {
    new TestField(&window, {20, 20, 280, 42}, "first", GetJournal());
    new TestField(&window, {20, 60, 280, 82}, "second", GetJournal());
    // Runs the second dialog inside the action of the button. The first one is still in its own
    // Run meanwhile, and takes input again once this call returns.
    new TestButton(&window, {20, 160, 100, 184}, "Ask", GetJournal(), [&] { question.Run(); });
    auto* ok = new TestButton(&window, {110, 160, 190, 184}, "OK", GetJournal(), [] {});
    auto* cancel = new TestButton(&window, {200, 160, 280, 184}, "Cancel", GetJournal(),
                                  [&window] { window.SetCloseRequest(true); });
    window.SetDefaultButton(ok);
    window.SetCancelButton(cancel);
  };
  dialog.Run();
  // The order matters: an opening dialog is active before the old one hears that it isn't, but a
  // closing one goes inactive first. The fields are destroyed last made first.
  EXPECT_EQ(log,
            "Main active, first has keys, "
            "second has keys, "
            "first has keys, "
            "[OK], "
            "[Ask], Question active, Main inactive, "
            "[No], Question inactive, Main active, "
            "[Ask], Question active, Main inactive, "
            "[No], Question inactive, Main active, "
            "[OK], "
            "[Cancel], Main inactive, ~second, ~first");
  // A leftover modal state here would block whatever opens next.
  EXPECT_FALSE(CServiceT<CDesktop>::Get(true)->IsModal());
}

constinit const CNamedCommandID kTurn{"test/command/turn"};

// A sheet that scrolls under a drag, with a card on it: that one has a menu, and opens a pop-up
// with the middle button.
struct Card : StripedPane {
  Card(CView* parent, const CRect& frame, Journal log)
      : StripedPane(parent, frame, kView_Bullseye, kBind_Fixed, CObjID()),
        journal(std::move(log)) {}
  void MouseEnter(const CEventInfo&) override { journal("over the card"); }
  void MouseLeave() override { journal("off the card"); }
  bool HandleMultiPrimary(const CMouseButtonEvent&, std::uint32_t count) override {
    journal("card clicked " + std::to_string(count) + " times");
    return true;
  }
  void HandleContextDown(const CMouseButtonEvent& event) override {
    // The event is in the card's coordinates, but the menu opens on the screen, so it gets a
    // converted copy.
    CMouseButtonEvent onScreen = event;
    onScreen.location = LocalToScreen(event.location);
    CMenu menu(CMenuID("test/card"), 0);
    new CCommandItem(&menu, "&Turn", kTurn, kMenuItem_EnabledByDefault);
    menu.PopUp(this, onScreen, 0, 0);
  }
  // The chosen menu item and the closing of the pop-up both arrive here, the first told by its
  // command and the second by its message ID.
  bool HandleCommand(const CCommandMessage& message) override {
    if (message.GetCommand() == kTurn) journal("card turned");
    if (message.GetID() == kMessagePopupClosed) journal("pop-up closed");
    return true;
  }
  void HandleTertiaryDown(const CMouseButtonEvent& event) override {
    // Kept in a member because the pop-up stays open after this handler returns. It goes with the
    // card at the latest, while its parent still exists.
    popup =
        std::make_unique<CPopup>(this, kWin_CanTarget | kWin_CanBullseye, CWindowState(), CObjID());
    popup->ShowAt(LocalToScreen(event.location), 0, 0, KeepFraction);
    // Makes the pop-up the target, so that the Escape of the script goes to it and not to the
    // dialog.
    popup->SwitchTarget(true);
  }
  Journal journal;
  std::unique_ptr<CPopup> popup;
};

struct Sheet : StripedScrollPane {
  Sheet(CView* parent, const CRect& frame, Journal log)
      : StripedScrollPane(parent, frame, kView_Target, kBind_Scrollable | kBind_SizeBottom, 600,
                          500, CObjID()),
        journal(std::move(log)) {}
  void HandlePrimaryDown(const CMouseButtonEvent& event) override {
    // Track returns when the drag is over, so the report after it gives the final scroll position.
    CTracker(this, kTrack_AutoScrollX | kTrack_AutoScrollY).Track(event);
    Report("dragged");
  }
  bool DoWheel(const CEventInfo& event, std::int32_t axis, std::int32_t lines) override {
    // The base class scrolls first; a report before it would give the old position.
    StripedScrollPane::DoWheel(event, axis, lines);
    Report("wheel");
    return true;
  }
  void Report(const std::string& what) {
    const CPoint p = GetScrollPosition();
    journal(what + " to " + std::to_string(p.x) + " " + std::to_string(p.y));
  }
  Journal journal;
};

// All that a user may do to a dialog, in one go.
TEST_F(DialogTest, StandsAWholeSession) {
  // The sheet begins at 70,90 on the screen and the card covers 110 to 190 across, so 130,140 hits
  // the card and 80,200 the bare sheet. The drag to 300 passes the sheet's right edge at 290,
  // which sets off the scrolling. After 99 to the left the card ends at 91, so the move to 150,150
  // doesn't enter it again. The last drag takes the corner just outside 460,340 to resize the
  // dialog.
  ScriptedDesktop desktop(DesktopShot("dialog-session-1-open") + R"(
    move 130 140
    doubleclick 130 140
    click 130 140 right
    key t
    click 130 140 middle
    )" + DesktopShot("dialog-session-2-pop-up") +
                          R"(
    key Escape
    move 80 200
    press
    move 300 200
    wait 100
    release
    move 150 150
    wheel -2
    drag 462 342 522 392
    )" + DesktopShot("dialog-session-3-scrolled-and-resized") +
                          R"(
    key Alt+A
    )" + DesktopShot("dialog-session-4-alert") +
                          R"(
    key Enter
    key Escape
  )");
  CProcess process;
  Dialog dialog(*this, &process, "Main", {60, 80, 460, 340});
  dialog.fill = [this](Dialog& window) {
    auto* sheet = new Sheet(&window, {10, 10, 230, 200}, GetJournal());
    sheet->color = 0xE0E0E0;
    new Card(sheet, {40, 30, 120, 80}, GetJournal());
    new TestField(&window, {250, 10, 390, 32}, "field", GetJournal());
    new TestButton(&window, {200, 220, 290, 244}, "Ask", GetJournal(), [this, &window] {
      // kAlertYes is passed as the default answer, so Enter gives yes. Run returns with the answer
      // filled in, and the alert is gone when the action ends.
      CMessageAlert alert(&window, EAlertButtons::kYesNo, EAlertIcon::kQuestion, "Is it right?", {},
                          {}, kAlertYes);
      CObjID answer;
      alert.Run(answer);
      Log(answer == kAlertYes ? "yes" : "no");
    });
    // As the cancel button it is pressed by the final Escape, which ends Run.
    window.SetCancelButton(new TestButton(&window, {300, 220, 390, 244}, "Close", GetJournal(),
                                          [&window] { window.SetCloseRequest(true); }));
  };
  dialog.Run();
  EXPECT_EQ(log,
            "Main active, field has keys, "
            "over the card, card clicked 2 times, card turned, "
            "off the card, pop-up closed, over the card, "
            "off the card, dragged to 99 0, "
            "wheel to 99 96, "
            "[Ask], Main inactive, Main active, yes, "
            "[Close], Main inactive, ~field");
}

TEST_F(DialogTest, KnowsItsButtonsAndLetters) {
  ScriptedDesktop desktop("");
  CProcess process;
  Dialog dialog(*this, &process, "Main", {80, 80, 380, 280});
  // Set by fill, so they are valid only after Open.
  TestButton *ok, *cancel, *clear;
  dialog.fill = [&](Dialog& window) {
    ok = new TestButton(&window, {10, 10, 60, 30}, "OK", GetJournal(), [] {});
    cancel = new TestButton(&window, {70, 10, 120, 30}, "Cancel", GetJournal(), [] {});
    clear = new TestButton(&window, {130, 10, 180, 30}, "Clear", GetJournal(), [] {});
  };
  // Open returns at once, unlike Run, so the test can go on and send messages itself.
  dialog.Open();
  // Drops the entries that opening has made.
  log.clear();
  const auto type = [&dialog](char character) {
    // SendMessageW returns after the window has handled the message, so the log can be checked
    // right away.
    SendMessageW(dialog.GetHandle(), WM_CHAR, static_cast<WPARAM>(character), 1);
  };

  // No letter is underlined, then all are.
  dialog.SetShowAccelerators(false);
  type('c');
  EXPECT_EQ(log, "");
  dialog.SetShowAccelerators(true);
  type('c');
  EXPECT_EQ(log, "[Cancel]");
  // Cancel and Clear share the letter c, and the first enabled one gets it. The capital shows that
  // case doesn't matter.
  cancel->Disable();
  type('C');
  EXPECT_EQ(log, "[Cancel], [Clear]");
  cancel->Enable();

  // Enter presses the button with the keyboard, or else the default one, and that shows.
  log.clear();
  // With no default and cancel button set yet, the swap must leave everything in place.
  dialog.SwapDefaultAndCancel();
  EXPECT_EQ(ok->GetFrame().left, 10);
  dialog.SetDefaultButton(ok);
  dialog.SetCancelButton(cancel);
  // Clear has had the keyboard since its letter pressed it, so it outranks OK, the default button.
  EXPECT_TRUE(clear->looksDefault && !ok->looksDefault);
  type('\r');
  // Takes the keyboard from Clear by making the dialog itself the target, and OK looks like the
  // default again.
  static_cast<CView&>(dialog).SwitchTarget(true);
  EXPECT_TRUE(ok->looksDefault && !clear->looksDefault);
  type('\r');
  type('\x1b');
  EXPECT_EQ(log, "[Clear], [OK], [Cancel]");
  dialog.SwapDefaultAndCancel();
  // The swap exchanges the places of the two buttons: OK goes from 10 to 70, Cancel from 70 to 10.
  EXPECT_EQ(ok->GetFrame().left, 70);
  EXPECT_EQ(cancel->GetFrame().left, 10);

  // A character goes the way of its key.
  struct Field : TestField {
    using TestField::TestField;
    bool HandleKey(const CKeyboardMessage& message) override {
      return message.IsKeyDown(EKeyCode::kF2) || TestField::HandleKey(message);
    }
  };
  auto* field = new Field(&dialog, {10, 50, 100, 70}, "field", GetJournal());
  field->SwitchTarget(true);
  // The field uses up F2, so the character that follows must be dropped with it. After the key is
  // released, characters arrive again, which leaves just the y.
  SendMessageW(dialog.GetHandle(), WM_KEYDOWN, VK_F2, 1);
  type('x');
  SendMessageW(dialog.GetHandle(), WM_KEYUP, VK_F2, 1);
  type('y');
  EXPECT_EQ(std::string(field->GetText().GetUTF8()), "y");
}

// A native control draws itself: what the window draws around it leaves it as it is.
TEST_F(DialogTest, LeavesNativeControlsToThemselves) {
  ScriptedDesktop desktop("");
  CProcess process;
  Dialog dialog(*this, &process, "Main", {80, 80, 380, 280});
  dialog.fill = [](Dialog&) {};
  dialog.Open();
  CPane* pane = new CPane(&dialog, {20, 20, 80, 60}, 0, 0, CObjID());
  WNDCLASSW info{};
  info.lpfnWndProc = DefWindowProcW;
  info.lpszClassName = u"Control";
  RegisterClassW(&info);
  // The control lies exactly over the pane, 60 by 40 at 20,20.
  const HWND control = CreateWindowExW(0, info.lpszClassName, u"", WS_CHILD | WS_VISIBLE, 20, 20,
                                       60, 40, dialog.GetHandle(), nullptr, nullptr, nullptr);
  dialog.AddNativeControl(pane);
  // Clears pending damage, so that what is found below comes from the calls of this test alone.
  dialog.UpdateAllWindows();
  RECT damage{};
  dialog.InvalidateRegion(CRect{0, 0, 50, 50});
  EXPECT_TRUE(GetUpdateRect(control, &damage, FALSE));
  // In the control's own coordinates: the region ends at 50 and the control starts at 20, which
  // leaves 30.
  EXPECT_EQ(damage.right, 30);
  dialog.RedrawAll();
  // Redrawing the dialog must not count as painting the control: its damage remains until it
  // handles its own paint message, while the dialog has none left.
  EXPECT_TRUE(GetUpdateRect(control, &damage, FALSE));
  EXPECT_FALSE(GetUpdateRect(dialog.GetHandle(), &damage, FALSE));
}

}  // namespace
}  // namespace Vantor

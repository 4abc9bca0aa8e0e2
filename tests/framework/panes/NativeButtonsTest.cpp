// Native buttons and labels in a dialog.
#include <gtest/gtest.h>

#include "framework/draw/CDrawTools.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/panes/CCheckButton.h"
#include "framework/panes/CPushButton.h"
#include "framework/panes/CStaticText.h"
#include "framework/panes/CValMsg.h"
#include "framework/window/CDialog.h"
#include "framework/window/CProcess.h"
#include "platform/Desktop.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {
namespace {

// Runs scripts of mouse and key input against a dialog of native Windows controls and checks what
// their panes make of it. Play sets up a scripted desktop, a process and the dialog, works through
// the events and then calls the test's check, which finds the dialog as the script has left it.
// The dialog logs commands and changes of button values, while the field keeps a log of its own
// for scrubbing. Play returns the dialog's log, so a test can judge by that text, inside the
// check, or both.
constinit const CNamedObjID kApplyID{"test/apply"};
constinit const CNamedObjID kGridID{"test/grid"};
constinit const CNamedObjID kRadioID{"test/radio"};
constinit const CNamedObjID kFieldID{"test/field"};

// Holds the keyboard, and a number that labels change.
struct Field : CPane {
  Field(CView* parent, const CRect& frame) : CPane(parent, frame, kView_TabStop, 0, kFieldID) {}
  ~Field() override { Dispose(); }
  bool CanScrub() const override { return scrubs; }
  // Writes phase and amount as "7:3 ". In the drag below, 6 opens the gesture, 7 reports movement
  // and 8 closes it.
  void Scrub(const CMouseButtonEvent&, std::int32_t amount, std::uint32_t phase) override {
    log += std::to_string(phase) + ":" + std::to_string(amount) + " ";
  }
  // Decides whether the field lets go of the keyboard; with stays set, clicks on other controls
  // can't take it away.
  bool AllowResign(bool) override { return !stays; }

  bool scrubs = true;
  bool stays = false;
  std::string log;
};

class NativeButtonsTest : public testing::Test {
 protected:
  struct Dialog : CDialog {
    explicit Dialog(CExecutable* parent)
        : CDialog(parent, kWin_CanMove | kWin_CanTarget | kWin_CanBullseye,
                  {kWinState_Normal, {100, 100, 400, 300}}, CObjID()) {}
    ~Dialog() override { Dispose(); }
    void CreateContent() override {
      const CFont& font = *CDrawTools::Get()->GetUIFont();
      field = new Field(this, {100, 10, 160, 30});
      label = new CStaticText(this, {10, 10, 90, 30}, 0, 0, CObjID(), "&Field:", font);
      // Makes Alt+F, from the label's own mnemonic, go to the field; the next line does the same
      // for dragging on the label.
      label->SetHotKeyID(kFieldID, false);
      label->SetScrubID(kFieldID, false);
      // Starts as neutral so that the first click can be told from later ones: it logs 2>1, the
      // next ones 1>0 and 0>1.
      grid = new CCheckButton(this, {10, 40, 100, 55}, 0, 0, kGridID, font, "Show &grid", kNeutral,
                              true);
      radio = new CRadioButton(this, {10, 60, 100, 75}, 0, 0, kRadioID, font, "&Radio");
      apply = new CPushButton(this, {200, 160, 280, 183}, 0, kBind_FixedBottomRight, kApplyID, font,
                              "&Apply", true);
    }
    // Accepts the message about a disposed pane without logging it. Other commands count as
    // handled once the log holds something, which is true as soon as "apply" or "radio" has been
    // written.
    bool HandleCommand(const CCommandMessage& message) override {
      if (message.GetID() == kApplyID) log += "apply ";
      if (message.GetID() == kRadioID) log += "radio ";
      return message.GetID() == kMessageDisposePane || !log.empty();
    }
    bool HandleValue(const CValueMessage& message) override {
      // Other kinds of values also arrive as CValueMessage; the cast picks out those of buttons,
      // and the rest are left unhandled.
      const auto* change = dynamic_cast<const CValMsg<EButtonValue>*>(&message);
      if (!change) return false;
      log += std::to_string(change->GetOldValue()) + ">" + std::to_string(change->GetValue()) + " ";
      return true;
    }

    Field* field;
    CStaticText* label;
    CCheckButton* grid;
    CRadioButton* radio;
    CPushButton* apply;
    std::string log;
  };

  // Any script has to be through after the 60 steps, since none of them waits and the check
  // follows at once.
  static std::string Play(const std::string& script, const std::function<void(Dialog&)>& check) {
    ScriptedDesktop desktop(script);
    CProcess process;
    Dialog dialog(&process);
    dialog.BuildNativeWindow();
    dialog.Open();
    for (int i = 0; i < 60; ++i) process.DoEventStep(CProcess::kStep_NoWait);
    check(dialog);
    // Copied before the dialog closes, so that messages sent while closing don't get into the
    // result.
    const std::string log = dialog.log;
    dialog.Close();
    // The services go after the dialog has closed but while it and the process still exist; both
    // are destroyed at the end of the function.
    CService::DestroyAll();
    return log;
  }
  ~NativeButtonsTest() override { CService::DestroyAll(); }
};

TEST_F(NativeButtonsTest, TellOfClicksByMouseAndKeys) {
  const struct {
    std::string script;
    const char* log;
  } cases[] = {
      {"click 310 270", "apply "},
      {"doubleclick 310 270", "apply apply "},
      {"key Enter", "apply "},
      {"key Alt+A" + DesktopShot("native-buttons"), "apply "},
      {"key Alt+G", "2>1 "},
      {"click 115 147\nkey Space\nkey Space", "2>1 1>0 0>1 "},
      {"key Tab\nkey Tab\nkey Space", "apply "},  // past the radio button that is off
      {"click 115 167", "radio "},
      {"key Alt+R", "radio "},
  };
  for (const auto& [script, log] : cases) {
    EXPECT_EQ(Play(script, [](Dialog&) {}), log) << script;
  }
}

TEST_F(NativeButtonsTest, FollowTheirPanes) {
  Play("", [](Dialog& dialog) {
    const HWND handle = dialog.apply->GetNativeControl();
    const auto place = [&] {
      RECT rect{};
      GetWindowRect(handle, &rect);
      // GetWindowRect answers in screen coordinates. The rectangle is converted as two points, its
      // corners, into those of the dialog, where pane frames can be compared with it.
      MapWindowPoints(nullptr, dialog.GetHandle(), reinterpret_cast<POINT*>(&rect), 2);
      return CRect{rect.left, rect.top, rect.right, rect.bottom};
    };
    EXPECT_EQ(CWindow::FindControlView(handle), dialog.apply);
    // A handle that belongs to the dialog itself is no control, so there is no pane for it.
    EXPECT_EQ(CWindow::FindControlView(dialog.GetHandle()), nullptr);
    dialog.ResizeBy(20, 10);
    // Bound to the bottom right, the button moves by the 20 and 10 that the dialog has grown: 200
    // becomes 220 and 160 becomes 170, with the size kept.
    EXPECT_EQ(place(), (CRect{220, 170, 300, 193}));

    // Out of sight while its parent shows nothing of it.
    dialog.apply->SetFrame({2000, 10, 2080, 33});
    // The native control is parked at 4096, 4096 but keeps its 80 by 23, while the pane's own
    // frame stays as it was set.
    EXPECT_EQ(place(), (CRect{4096, 4096, 4176, 4119}));
    dialog.apply->SetFrame({10, 100, 90, 123});
    EXPECT_EQ(place(), (CRect{10, 100, 90, 123}));

    dialog.apply->Hide();
    EXPECT_FALSE(IsWindowVisible(handle));
    dialog.apply->Show();
    dialog.apply->Disable();
    EXPECT_FALSE(IsWindowEnabled(handle));
    EXPECT_FALSE(dialog.apply->Press());
    dialog.Deactivate();
    // The pane is enabled again, but its window is inactive; the native control needs both and
    // follows on Activate.
    dialog.apply->Enable();
    EXPECT_FALSE(IsWindowEnabled(handle));
    dialog.Activate();
    EXPECT_TRUE(IsWindowEnabled(handle));

    // Taken out of the window it neither shows nor answers there.
    dialog.RemoveSubview(dialog.apply);
    EXPECT_FALSE(IsWindowVisible(handle));
    EXPECT_EQ(dialog.FindActionButton(false), nullptr);
    dialog.AddSubview(dialog.apply);
    EXPECT_TRUE(IsWindowVisible(handle));
    // Being the default is kept by the button while it is out of the window, so it takes the role
    // up again.
    EXPECT_EQ(dialog.GetDefaultButton(), dialog.apply);

    dialog.apply->SetText("$$$/Test/Label=O&K");
    EXPECT_EQ(std::string(dialog.apply->GetText().GetUTF8()), "O&K");
    // The width is that of its frame, 90 - 10, and not one made to fit the short new text.
    EXPECT_EQ(dialog.apply->GetPreferredSize().x, 80);
    // Deleting the pane must destroy the native control and also make the dialog forget the
    // button, or GetDefaultButton would return a dead pointer.
    delete dialog.apply;
    EXPECT_FALSE(IsWindow(handle));
    EXPECT_EQ(dialog.GetDefaultButton(), nullptr);
  });
}

TEST_F(NativeButtonsTest, AnswerEnterAndEscapeByTurns) {
  Play("", [](Dialog& dialog) {
    const CFont& font = *CDrawTools::Get()->GetUIFont();
    // Lives on the stack inside the check, so it is gone from the dialog before Play closes that.
    CPushButton other(&dialog, {100, 160, 180, 183}, 0, 0, CObjID(), font, "Other");
    // Takes the role from Apply, which was created as the default and is then free to answer
    // Escape.
    other.MakeDefault();
    dialog.apply->MakeCancel();
    EXPECT_EQ(dialog.GetDefaultButton(), &other);
    EXPECT_EQ(dialog.GetCancelButton(), dialog.apply);
  });
}

// A click can't take the keyboard from a view that keeps it.
TEST_F(NativeButtonsTest, RespectTheTarget) {
  Play("", [](Dialog& dialog) {
    // The field has to get the keyboard before stays is set, for that only governs giving it up.
    dialog.field->SwitchTarget(true);
    dialog.field->stays = true;
    // Sent straight to the control and handled before the call returns, so no event steps are
    // needed before the checks.
    SendMessageW(dialog.apply->GetNativeControl(), WM_LBUTTONDOWN, 0, 0);
    SendMessageW(dialog.apply->GetNativeControl(), WM_LBUTTONUP, 0, 0);
    EXPECT_FALSE(dialog.apply->Press());
    EXPECT_EQ(dialog.log, "");
    EXPECT_TRUE(dialog.field->IsTarget());
  });
}

TEST_F(NativeButtonsTest, HaveLabelsThatServeOthers) {
  // The drag starts on the label and must scrub the field. The click on the check box then takes
  // the keyboard elsewhere, so that Alt+F has something to bring back.
  Play("drag 120 120 135 125 3\nclick 115 147\nkey Alt+F", [](Dialog& dialog) {
    // Only the start and the end are fixed; how the movement is split into amounts in between is
    // left open.
    EXPECT_TRUE(dialog.field->log.starts_with("6:0 7:"));
    EXPECT_TRUE(dialog.field->log.ends_with(" 8:0 "));
    EXPECT_TRUE(dialog.field->IsTarget());
    EXPECT_EQ(dialog.label->GetMnemonic(), std::uint32_t{'F'});
    // The label has to ask the field each time, as it may stop being scrubbable later.
    dialog.field->scrubs = false;
    EXPECT_FALSE(dialog.label->CanScrubTarget());

    // The natural size of a wrapped text is that for its present width.
    dialog.label->SetWrap(true, false);
    dialog.label->SetText("One two three four five six", false);
    const std::int32_t height = dialog.label->GetNaturalSize().y;
    // At 250 pixels more words fit on a line than at the label's former 80, so fewer lines are
    // needed.
    dialog.label->SetSize(250, 20);
    EXPECT_LT(dialog.label->GetNaturalSize().y, height);
    // A doubled ampersand stands for the character itself and leaves the text without a mnemonic.
    dialog.label->SetText("Salt && pepper", false);
    EXPECT_EQ(dialog.label->GetMnemonic(), 0U);
  });
}

TEST_F(NativeButtonsTest, HaveLabelsThatCanBeArranged) {
  Play("", [](Dialog& dialog) {
    CStaticText& label = *dialog.label;
    label.SetFrame({10, 80, 110, 140});
    label.SetHotKeyID(CObjID(), false);
    // Finds the box around the ink: the pixels in the label's frame that differ from the one in
    // its top left corner. That corner must therefore stay free of text. The empty rectangle it
    // starts with must add nothing in Union, or left would remain 0.
    const auto draw = [&] {
      dialog.RedrawContent();
      const Platform::Raster picture = Platform::ClientPicture(dialog.GetHandle());
      CRect ink;
      for (int y = 80; y < 140; ++y) {
        for (int x = 10; x < 110; ++x) {
          if (picture.Row(y)[x] != picture.Row(80)[10]) ink = ink.Union({x, y, x + 1, y + 1});
        }
      }
      return ink;
    };
    label.SetText("End", false);
    label.SetAlignX(kAlign_Left, false);
    label.SetAlignY(kAlign_Top, false);
    const CRect before = draw();
    // The frame runs from 10 to 110 and from 80 to 140, so 60 and 110 are its middle lines, and
    // the short word has to lie wholly on one side of them.
    EXPECT_TRUE(before.right < 60 && before.bottom < 110);
    label.SetAlignX(kAlign_Right, false);
    label.SetAlignY(kAlign_Bottom, false);
    const CRect after = draw();
    EXPECT_TRUE(after.left > 60 && after.top > 110);
    label.SetFont(*CDrawTools::Get()->GetUIBoldFont(), false);
    EXPECT_GT(draw().GetWidth(), after.GetWidth());

    // Only what lies at the end reaches below the line.
    label.SetAlignX(kAlign_Left, false);
    label.SetText("A tall wall that has a name: gypsy", false);
    // The text is too long for 100 pixels. At first its end is cut, and with it "gypsy"; trimming
    // the start brings that word and its descenders into view.
    const std::int32_t cut = draw().bottom;
    label.SetTrim(kTrim_Start, false);
    EXPECT_GT(draw().bottom, cut);
  });
}

}  // namespace
}  // namespace Vantor

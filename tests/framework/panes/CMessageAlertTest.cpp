/*
 * Runs modal alerts on a scripted desktop and checks which role they answer with and what they
 * hand back. The script is set up first, because Run does not return until a key in it, or its
 * end, closes the alert. Ask does this once for a single alert; the later tests run the same alert
 * twice against one script, where each Run goes on from where the one before it stopped.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CService.h"
#include "framework/panes/CMessageAlert.h"
#include "framework/window/CDialog.h"
#include "framework/window/CProcess.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {
namespace {

constexpr const char* kMessage = "The saved planes have been updated to the current version.";
constexpr const char* kExplanation =
    "Converted planes cannot be opened with previous versions. Keep a copy of the document if it "
    "has to be edited there.";

class MessageAlertTest : public testing::Test {
 protected:
  ~MessageAlertTest() override { CService::DestroyAll(); }

  static CObjID Ask(const std::string& script, EAlertButtons buttons, CObjID defaultButton,
                    EAlertIcon icon = EAlertIcon::kWarning) {
    ScriptedDesktop desktop(script);
    CProcess process;
    CMessageAlert alert(&process, buttons, icon, kMessage, {}, "Planes", defaultButton);
    CObjID answer;
    alert.Run(answer);
    // Happens while the process and the desktop still exist, so the next call starts with fresh
    // services on its own desktop.
    CService::DestroyAll();
    return answer;
  }
};

// Each button by Tab and the space bar, from the first one; then Escape.
TEST_F(MessageAlertTest, AnswersWithTheRoleOfItsButton) {
  const CObjID ok = kAlertOk, cancel = kAlertCancel, other = kAlertOther, other2 = kAlertOther2;
  const struct {
    EAlertButtons buttons;
    std::vector<CObjID> row;
    CObjID escape;
  } cases[] = {
      {EAlertButtons::kOk, {ok}, {}},
      {EAlertButtons::kOkCancel, {ok, cancel}, cancel},
      {EAlertButtons::kYesNo, {ok, other}, other},
      {EAlertButtons::kYesNoCancel, {ok, other, cancel}, cancel},
      {EAlertButtons::kRetryCancel, {ok, cancel}, cancel},
      {EAlertButtons::kAbortRetryIgnore, {ok, other, cancel}, cancel},
      {EAlertButtons::kSaveDontSaveCancel, {ok, other, cancel}, cancel},
      {EAlertButtons::kApplyDontApply, {ok, other}, other},
      {EAlertButtons::kApplyDontApplyCancel, {ok, other, cancel}, cancel},
      {EAlertButtons::kYesYesToAllNoCancel, {ok, other2, other, cancel}, cancel},
      {EAlertButtons(10), {ok}, {}},
  };
  for (const auto& [buttons, row, escape] : cases) {
    const std::string name = "alert-" + std::to_string(static_cast<int>(buttons));
    std::string script = DesktopShot(name);
    for (const CObjID role : row) {
      EXPECT_EQ(Ask(script + "key Space", buttons, ok), role) << name;
      // The picture is taken only in the first round. After that the script is one Tab longer each
      // time: Space alone presses the first button, one Tab and Space the second, two Tabs the
      // third. The value 10, which has no name in the table, is expected to give a single OK
      // button.
      script = "key Tab\n" + (script.starts_with("\nshot") ? "" : script);
    }
    // Without a button to cancel with, Escape does nothing and the script's end closes the alert.
    EXPECT_EQ(Ask("key Escape", buttons, ok), escape) << name;
  }
  // The press closes the alert, which never hears of the release.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(Ask("key Enter", EAlertButtons::kYesNo, other), other);
  EXPECT_EQ(Ask("key Tab\nkey Space", EAlertButtons::kYesNo, other), ok);  // round to the first
}

// With all its parts, over a dialog that stays open.
TEST_F(MessageAlertTest, RemembersItsCheckBox) {
  // Shift+Tab goes back from the default button, the first in the row, to the check box, and Space
  // turns it on. Escape ends the first run and Enter the second. The box's state comes back even
  // though the answer is Cancel.
  ScriptedDesktop desktop(DesktopShot("alert-all-parts") + "key Shift+Tab\nkey Space\n" +
                          DesktopShot("alert-checked") + "key Escape\nkey Enter");
  CProcess process;
  CDialog dialog(&process, kWin_CanMove | kWin_CanTarget, {kWinState_Normal, {40, 60, 600, 440}},
                 CObjID());
  dialog.Open();
  CMessageAlert alert(&dialog, EAlertButtons::kYesYesToAllNoCancel, EAlertIcon::kQuestion, kMessage,
                      kExplanation, "Planes", kAlertYes, true);
  CObjID answer;
  bool dontShowAgain = false;
  alert.Run(answer, &dontShowAgain);
  EXPECT_EQ(answer, kAlertCancel.Get());
  EXPECT_TRUE(dontShowAgain);
  // Escape was meant for the alert alone: the dialog below neither closes nor stays disabled after
  // the run.
  EXPECT_TRUE(dialog.IsOpen() && !dialog.IsCloseRequested());
  EXPECT_TRUE(IsWindowEnabled(dialog.GetHandle()));

  // Again, with the state that it is given.
  dontShowAgain = false;
  alert.Run(answer, &dontShowAgain);
  EXPECT_EQ(answer, kAlertYes.Get());
  EXPECT_FALSE(dontShowAgain);
}

// The line has the keyboard. A second run shows what was filled in, selected.
TEST_F(MessageAlertTest, TakesALineOfText) {
  // Enter ends the first run and Escape the second. Since the old text is selected, typing
  // replaces it and gives "Roof", not "FacadeRoof". The text can be read after Cancel as well.
  ScriptedDesktop desktop("type Facade\n" + DesktopShot("alert-prompt") +
                          "key Enter\ntype Roof\nkey Escape");
  CProcess process;
  CMessageAlert alert(&process, EAlertButtons::kOkCancel, EAlertIcon::kNone,
                      "Name of the plane:", {}, "Planes", kAlertOk, false, false, true);
  CObjID answer;
  alert.Run(answer);
  EXPECT_EQ(answer, kAlertOk.Get());
  EXPECT_EQ(alert.GetPromptText(), "Facade");
  alert.Run(answer);
  EXPECT_EQ(answer, kAlertCancel.Get());
  EXPECT_EQ(alert.GetPromptText(), "Roof");
}

}  // namespace
}  // namespace Vantor

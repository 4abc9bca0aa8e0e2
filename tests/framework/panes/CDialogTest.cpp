// Dialogs as their user meets them: mouse, keys, activation, one dialog over another.
#include <gtest/gtest.h>

#include "framework/foundation/CProcess.h"
#include "framework/foundation/CService.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CDialog.h"
#include "tests/framework/panes/TestControls.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kUsual =
    kWin_CanMove | kWin_CanClose | kWin_CanSize | kWin_CanTarget | kWin_CanBullseye;

class DialogTest : public testing::Test {
 protected:
  class Dialog : public CDialog {
   public:
    Dialog(DialogTest& test, CExecutable* parent, std::string name, const CRect& place)
        : CDialog(parent, kUsual, {kWinState_Normal, place}, CObjID()),
          test_(test),
          name_(std::move(name)) {}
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
  Journal GetJournal() {
    return [this](const std::string& entry) { Log(entry); };
  }
  ~DialogTest() override { CService::DestroyAll(); }

  // A picture of the whole desktop, left for the eye.
  static std::string Shot(const char* name) {
    return "shot " + std::string(PICTURES) + "/" + name + ".png\n";
  }

  std::string log;
};

// Each line of the script has its line in the log.
TEST_F(DialogTest, WorksByMouseAndKeys) {
  std::filesystem::create_directories(PICTURES);
  ScriptedDesktop desktop(R"(
    type ab
    key Tab
    type c
    key Shift+Tab
    key Enter
    key Q
    )" + Shot("dialog-open") +
                          R"(
    key Alt+A
    )" + Shot("dialog-nested") +
                          R"(
    click 230 252  # OK of the dialog that waits
    key Tab
    key Enter
    )" + Shot("dialog-again") +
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
  Dialog question(*this, &dialog, "Question", {160, 140, 360, 220});
  question.fill = [this](Dialog& window) {
    const auto close = [&window] { window.SetCloseRequest(true); };
    auto* yes = new TestButton(&window, {20, 40, 90, 64}, "Yes", GetJournal(), close);
    auto* no = new TestButton(&window, {110, 40, 180, 64}, "No", GetJournal(), close);
    window.SetDefaultButton(yes);
    window.SetCancelButton(no);
  };
  dialog.fill = [&](Dialog& window) {
    new TestField(&window, {20, 20, 280, 42}, "first", GetJournal());
    new TestField(&window, {20, 60, 280, 82}, "second", GetJournal());
    new TestButton(&window, {20, 160, 100, 184}, "Ask", GetJournal(), [&] { question.Run(); });
    auto* ok = new TestButton(&window, {110, 160, 190, 184}, "OK", GetJournal(), [] {});
    auto* cancel = new TestButton(&window, {200, 160, 280, 184}, "Cancel", GetJournal(),
                                  [&window] { window.SetCloseRequest(true); });
    window.SetDefaultButton(ok);
    window.SetCancelButton(cancel);
  };
  dialog.Run();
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
  EXPECT_FALSE(CServiceT<CDesktop>::Get(true)->IsModal());
}

TEST_F(DialogTest, KnowsItsButtonsAndLetters) {
  ScriptedDesktop desktop("");
  CProcess process;
  Dialog dialog(*this, &process, "Main", {80, 80, 380, 280});
  TestButton *ok, *cancel, *clear;
  dialog.fill = [&](Dialog& window) {
    ok = new TestButton(&window, {10, 10, 60, 30}, "OK", GetJournal(), [] {});
    cancel = new TestButton(&window, {70, 10, 120, 30}, "Cancel", GetJournal(), [] {});
    clear = new TestButton(&window, {130, 10, 180, 30}, "Clear", GetJournal(), [] {});
  };
  dialog.Open();
  log.clear();
  const auto type = [&dialog](char character) {
    SendMessageW(dialog.GetHandle(), WM_CHAR, static_cast<WPARAM>(character), 1);
  };

  // No letter is underlined, then all are.
  dialog.SetShowAccelerators(false);
  type('c');
  EXPECT_EQ(log, "");
  dialog.SetShowAccelerators(true);
  type('c');
  EXPECT_EQ(log, "[Cancel]");
  cancel->Disable();
  type('C');
  EXPECT_EQ(log, "[Cancel], [Clear]");
  cancel->Enable();

  // Enter presses the button with the keyboard, or else the default one, and that shows.
  log.clear();
  dialog.SwapDefaultAndCancel();
  EXPECT_EQ(ok->GetFrame().left, 10);
  dialog.SetDefaultButton(ok);
  dialog.SetCancelButton(cancel);
  EXPECT_TRUE(clear->looksDefault && !ok->looksDefault);
  type('\r');
  static_cast<CView&>(dialog).SwitchTarget(true);
  EXPECT_TRUE(ok->looksDefault && !clear->looksDefault);
  type('\r');
  type('\x1b');
  EXPECT_EQ(log, "[Clear], [OK], [Cancel]");
  dialog.SwapDefaultAndCancel();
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
  const HWND control = CreateWindowExW(0, info.lpszClassName, u"", WS_CHILD | WS_VISIBLE, 20, 20,
                                       60, 40, dialog.GetHandle(), nullptr, nullptr, nullptr);
  dialog.AddNativeControl(pane);
  dialog.UpdateAllWindows();
  RECT damage{};
  dialog.InvalidateRegion(CRect{0, 0, 50, 50});
  EXPECT_TRUE(GetUpdateRect(control, &damage, FALSE));
  EXPECT_EQ(damage.right, 30);
  dialog.RedrawAll();
  EXPECT_TRUE(GetUpdateRect(control, &damage, FALSE));
  EXPECT_FALSE(GetUpdateRect(dialog.GetHandle(), &damage, FALSE));
}

}  // namespace
}  // namespace Vantor

// What the program has beside its windows: their menu bar, and the process's own parts.
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/window/CDesktop.h"
#include "framework/window/CMenuBar.h"
#include "framework/window/SmallWindows.h"
#include "platform/Menus.h"
#include "tests/framework/window/ProcessFixture.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kTargets = kWin_CanTarget | kWin_CanBullseye;

class MenuBarTest : public ProcessFixture {
 protected:
  // Can be saved while it has changes.
  class Document : public CWindow {
   public:
    explicit Document(MenuBarTest& test)
        : CWindow(&test.process, kWin_Document, kTargets, {kWinState_Normal, {100, 100, 300, 200}},
                  CObjID()),
          test_(test) {}
    // Called here because virtual calls still reach this class; in the base's destructor they no
    // longer would.
    ~Document() override { Dispose(); }
    bool HandleMenu(const CMenuMessage& message) override {
      if (message.GetCommand() != kCommandSave) return CWindow::HandleMenu(message);
      // Save is answered from the current state; other commands go to the base class.
      message.Enable(hasChanges);
      return true;
    }
    bool HandleCommand(const CCommandMessage& message) override {
      if (message.GetCommand() != kCommandSave) return CWindow::HandleCommand(message);
      test_.Log("saved");
      return true;
    }

    bool hasChanges = false;

   private:
    MenuBarTest& test_;
  };
};

TEST_F(MenuBarTest, ServesTheWindowThatHasIt) {
  auto bar = std::make_unique<CMenuBar>();
  auto* file = new CMenu(kMenuFile, kMenuItem_Enabled | kMenuItem_EnabledByDefault);
  auto* save = new CCommandItem(file, "Save", kCommandSave, 0);
  bar->AddMenu(file);

  Document first(*this);
  auto second = std::make_unique<Document>(*this);
  // The window only refers to the bar, which stays owned by the unique_ptr.
  first.SetMenuBar(bar.get());
  first.Open();
  first.Select();
  EXPECT_EQ(GetMenu(first.GetHandle()), bar->GetHandle());
  first.hasChanges = true;
  // The change alone doesn't reach the item: the bar asks its window when WM_INITMENU arrives,
  // which Windows sends before a menu is shown.
  EXPECT_FALSE(save->IsEnabled());
  SendMessageW(first.GetHandle(), WM_INITMENU, reinterpret_cast<WPARAM>(bar->GetHandle()), 0);
  EXPECT_TRUE(save->IsEnabled());
  // WM_COMMAND carries the command's value, which is turned back into a command for the window's
  // HandleCommand.
  SendMessageW(first.GetHandle(), WM_COMMAND, kCommandSave.GetValue(), 0);
  SendMessageW(first.GetHandle(), WM_COMMAND, kCommandOpen.GetValue(), 0);  // not in it
  EXPECT_EQ(TakeLog(), "saved");

  // It outlives the native window, and its items follow the keyboard to another window.
  first.Close();
  // Windows destroys a menu together with the window it is attached to, so the bar has to be taken
  // off before the native window goes.
  EXPECT_EQ(GetMenuItemCount(bar->GetHandle()), 1);
  second->SetMenuBar(bar.get());
  // A bar serves one window at a time, so the new window takes it from the old one.
  EXPECT_EQ(first.GetMenuBar(), nullptr);
  second->Open();
  EXPECT_EQ(GetMenu(second->GetHandle()), bar->GetHandle());
  EXPECT_FALSE(save->IsEnabled());

  second.reset();
  // Either side may go first: a dying window clears the bar's pointer, and a dying bar clears the
  // window's pointer and its native menu.
  EXPECT_EQ(bar->GetWindow(), nullptr);
  first.Open();
  first.SetMenuBar(bar.get());
  bar.reset();
  EXPECT_EQ(first.GetMenuBar(), nullptr);
  EXPECT_EQ(GetMenu(first.GetHandle()), nullptr);
}

class PartsTest : public ProcessFixture {
 protected:
  // Undoes, hears F2 before all others, and was started in the background.
  class Program : public CProcess {
   public:
    explicit Program(PartsTest& test) : test_(test) {}
    // The getter is const but hands out a bar that can be changed, which is why bar_ is mutable.
    CMenuBar* GetMenuBar() const override { return &bar_; }
    int showCommand = SW_SHOWNOACTIVATE;

   protected:
    int GetStartShowCommand() const override { return showCommand; }
    std::unique_ptr<CUndoHandler> MakeUndoHandler() override {
      struct Undo : CUndoHandler {
        explicit Undo(PartsTest& test) : test(test) {}
        bool CanDo(CCommandID command, CString& text) override {
          // The text is set whatever the command, but only Undo is reported as possible, so Redo
          // stays disabled.
          text = "Undo Move";
          return command == kCommandUndo;
        }
        void Do(CCommandID) override { test.Log("undone"); }
        PartsTest& test;
      };
      return std::make_unique<Undo>(test_);
    }
    std::unique_ptr<CKeyHandler> MakeKeyHandler() override {
      struct Keys : CKeyHandler {
        explicit Keys(PartsTest& test) : test(test) {}
        bool HandleKey(const CKeyboardMessage& message) override {
          // Takes F2 without modifiers. True marks the key as handled; false lets it go on to the
          // others.
          if (!message.Matches(EKeyCode::kF2, CKeyModifiers(), false)) return false;
          test.Log("F2");
          return true;
        }
        PartsTest& test;
      };
      return std::make_unique<Keys>(test_);
    }

   private:
    PartsTest& test_;
    mutable CMenuBar bar_;
  };
  PartsTest() : program(*this) {}
  Program program;
};

TEST_F(PartsTest, UndoesForTheWholeProgram) {
  CMenu menu(&program, kMenuEdit, 0);
  auto* undo = new CCommandItem(&menu, "Undo", kCommandUndo, 0);
  auto* redo = new CCommandItem(&menu, "Redo", kCommandRedo, 0);
  menu.UpdateStatus(false, false);
  EXPECT_TRUE(undo->IsEnabled());
  EXPECT_EQ(undo->GetText(), "Undo Move");
  EXPECT_FALSE(redo->IsEnabled());
  EXPECT_TRUE(program.DispatchCommand(CCommandMessage(kCommandUndo)));
  EXPECT_EQ(TakeLog(), "undone");
  {
    // Undo is refused while the modal count is above zero. The End below balances it, as the
    // desktop service is shared.
    CServiceT<CDesktop>::Get(true)->BeginModal();
    menu.UpdateStatus(false, false);
    EXPECT_FALSE(undo->IsEnabled());
    CServiceT<CDesktop>::Get(true)->EndModal();
  }
}

// The bar isn't asked: it hears of the modal window.
TEST_F(PartsTest, OffersNoUndoBesideAModalWindow) {
  auto* menu = new CMenu(&program, kMenuEdit, 0);
  auto* undo = new CCommandItem(menu, "Undo", kCommandUndo, 0);
  program.GetMenuBar()->AddMenu(menu);
  program.GetMenuBar()->UpdateStatus();
  EXPECT_TRUE(undo->IsEnabled());
  {
    // Its start and its end refresh the items by themselves; UpdateStatus isn't called again.
    const Window modal(*this, "modal", {10, 10, 100, 100}, kWin_Dialog, &program);
    EXPECT_FALSE(undo->IsEnabled());
  }
  EXPECT_TRUE(undo->IsEnabled());
}

TEST_F(PartsTest, OpensAsTheSystemHasAskedFor) {
  CWindow front(&program, kWin_Palette, 0, {kWinState_Normal, {400, 10, 500, 100}}, CObjID());
  front.Open();
  // The start command applies to this window, and the palette opened before hasn't used it up: the
  // frame shows without becoming active. The document after it opens normally and is activated.
  CMDIFrame first(&program, kTargets, {kWinState_Normal, {10, 10, 200, 100}}, CObjID(), CObjID());
  EXPECT_EQ(first.GetMenuBar(), program.GetMenuBar());
  const HWND active = GetActiveWindow();
  first.Open();
  EXPECT_TRUE(IsWindowVisible(first.GetHandle()));
  EXPECT_TRUE(first.IsEnabledNow());
  EXPECT_EQ(GetActiveWindow(), active);
  CWindow second(&program, kWin_Document, 0, {kWinState_Normal, {10, 200, 200, 300}}, CObjID());
  second.Open();
  EXPECT_EQ(GetActiveWindow(), second.GetHandle());

  clerk.Key(VK_F2, true);
  clerk.Key(VK_F2, false);
  // Runs until no event is left, so that a second report of F2 would show in the log.
  while (program.DoEventStep(CProcess::kStep_NoWait) || program.HasPendingEvents()) {
  }
  EXPECT_EQ(TakeLog(), "F2");
}

}  // namespace
}  // namespace Vantor

/*
 * Checks menus against the native entries they keep, the answers their target gives, and pop-ups
 * driven by scripted keys and clicks. Describe turns the native menu into text, so one comparison
 * covers order, state and label. UpdateStatus asks the target, here an Answerer, about the items,
 * and a chosen item sends its command to that target. PopUp uses a target for its own duration and
 * puts the former one back.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CService.h"
#include "framework/foundation/Clock.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/CMenu.h"
#include "framework/window/CDialog.h"
#include "framework/window/CProcess.h"
#include "platform/Menus.h"
#include "tests/support/Picture.h"
#include "tests/support/ScriptedDesktop.h"

namespace Vantor {
namespace {

constinit const CNamedCommandID kCut{"test/command/cut"};
constinit const CNamedCommandID kCopy{"test/command/copy"};
constinit const CNamedCommandID kPaste{"test/command/paste"};
constinit const CNamedCommandID kLarge{"test/command/large"};
constinit const CNamedCommandID kSmall{"test/command/small"};

// Answers for some items and writes down what it is asked and told.
struct Answerer : CMessenger {
  bool HandleMenu(const CMenuMessage& message) override {
    asked.push_back(message.GetCommand());
    if (message.GetCommand() == enabled) message.Enable(true);
    if (message.GetCommand() == renamed) message.SetText("$$$/Test/Renamed=Other");
    return true;
  }
  bool HandleCommand(const CCommandMessage& message) override {
    command = message.GetCommand();
    // Comes after the command is noted, since the callback may throw or delete the menu that sent
    // it.
    if (onCommand) onCommand();
    return true;
  }

  CCommandID enabled, renamed, command;
  std::vector<CCommandID> asked;
  std::function<void()> onCommand;
};

// The native entries: "Cut|Ctrl+X" with '-' in front when disabled and '*' when checked.
std::string Describe(const CMenu& menu) {
  std::string text;
  for (UINT i = 0; static_cast<int>(i) < GetMenuItemCount(menu.GetHandle()); ++i) {
    char16_t label[64] = u"";
    // Filled anew for each entry, because the call overwrites cch with the length it found.
    MENUITEMINFOW info{};
    info.cbSize = sizeof info;
    info.fMask = MIIM_TYPE | MIIM_STATE;
    info.dwTypeData = label;
    info.cch = 64;
    GetMenuItemInfoW(menu.GetHandle(), i, TRUE, &info);
    text += i ? ", " : "";
    if (info.fType & MFT_SEPARATOR) text += "---";
    if (info.fState & MFS_DISABLED) text += "-";
    if (info.fState & MFS_CHECKED) text += "*";
    // A tab parts the label from its shortcut. Cutting each unit to a char is enough for the ASCII
    // labels used here.
    for (const char16_t unit : std::u16string(label)) {
      text += unit == u'\t' ? '|' : static_cast<char>(unit);
    }
  }
  return text;
}

TEST(CMenu, MirrorsItsItems) {
  CMenu menu(CMenuID("test/menu"), 0);
  const CKeyCommand keys{EKeyCode::kH,
                         CKeyModifiers(CKeyModifiers::kCommand | CKeyModifiers::kShift)};
  auto* cut = new CCommandItem(&menu, "A&B", keys, kCut, kMenuItem_LiteralAmpersands);
  // A group has no native entry of its own: its items take places in the menu that holds it. So
  // the first item is at 0, Copy at 1, the separator at 2 and Paste at 3.
  auto* group = new CGroupItem(CCommandID());
  new CCommandItem(group, "$$$/Test/Copy=&Copy", kCopy, kMenuItem_Enabled | kMenuItem_Checked);
  new CSeparatorItem(group);
  // An index beyond the end appends.
  menu.InsertItem(99, group);
  auto* paste = new CCommandItem(&menu, "Paste", kPaste, kMenuItem_Enabled);
  EXPECT_EQ(Describe(menu), "-A&&B|Ctrl+Shft+H, *&Copy, ---, Paste");
  EXPECT_EQ(menu.FindByNativePosition(3), paste);
  EXPECT_EQ(paste->GetNativePosition(), 3U);
  // The empty ID finds nothing, though the group carries it.
  EXPECT_EQ(menu.FindItem(CCommandID()), nullptr);
  EXPECT_EQ(menu.FindItem(kCopy), group->GetItem(0));

  paste->SetText("Insert");
  paste->SetChecked(true);
  menu.DeleteItem(cut);
  EXPECT_EQ(Describe(menu), "*&Copy, ---, *Insert");
  // The later entries move up, and the new item goes to the end of the group, not of the menu, so
  // paste is now at 2.
  delete group->GetItem(1);  // leaves the group
  new CCommandItem(group, "More", kLarge, 0);
  EXPECT_EQ(Describe(menu), "*&Copy, -More, *Insert");
  EXPECT_EQ(menu.FindByNativePosition(2), paste);

  // A menu inside has one entry, whatever it holds.
  auto* inner = new CMenu(CMenuID("test/inner"), kMenuItem_Enabled);
  new CCommandItem(inner, "Large", kLarge, 0);
  inner->SetText("Size");
  menu.PrependItem(inner);
  // Only inner's own native menu gets longer; the outer one keeps its single entry for it.
  new CCommandItem(inner, "Small", kSmall, 0);
  EXPECT_EQ(Describe(menu), "Size, *&Copy, -More, *Insert");
  EXPECT_EQ(Describe(*inner), "-Large, -Small");
  EXPECT_EQ(menu.FindMenu(CMenuID("test/inner")), inner);
  inner->SetEnabled(false);
  // Removal hands the item back to the caller, who deletes it. inner is deleted while still in the
  // menu and takes its entry along.
  EXPECT_EQ(menu.RemoveItem(group), group);
  EXPECT_EQ(Describe(menu), "-Size, *Insert");
  delete group;
  delete inner;
  EXPECT_EQ(Describe(menu), "*Insert");
  // Detached items stay alive, so paste has to be deleted by hand.
  menu.DetachAllItems();
  EXPECT_EQ(Describe(menu), "");
  delete paste;
}

TEST(CMenu, AsksForTheStatusOfItsItems) {
  Answerer target;
  CMenu menu(&target, CMenuID("test/menu"), kMenuItem_NoStatus);
  const CKeyCommand keys{EKeyCode::kX, CKeyModifiers(CKeyModifiers::kCommand)};
  auto* cut = new CCommandItem(&menu, "Cut", keys, kCut, 0);
  new CCommandItem(&menu, "Copy", kCopy, kMenuItem_EnabledByDefault | kMenuItem_CheckedByDefault);
  auto* paste = new CCommandItem(&menu, "Paste", kPaste, kMenuItem_KeepState);
  new CCommandItem(&menu, "Never", kLarge, kMenuItem_NoStatus);
  paste->SetEnabled(true);
  target.enabled = kCut;
  target.renamed = kCopy;
  menu.UpdateStatus(false, false);
  // Never isn't asked, as it wants no status. Paste is asked but keeps the state set by hand,
  // since the answer changes nothing.
  EXPECT_EQ(target.asked, (std::vector<CCommandID>{kCut, kCopy, kPaste}));
  EXPECT_EQ(Describe(menu), "Cut|Ctrl+X, *Other, Paste, -Never");

  // For shortcuts only the items that have one.
  target.asked.clear();
  target.enabled = target.renamed = CCommandID();
  // Copy isn't asked in this round, so it keeps the text Other until the full round that follows.
  menu.UpdateStatus(true, false);
  EXPECT_EQ(target.asked, std::vector<CCommandID>{kCut});
  EXPECT_EQ(Describe(menu), "-Cut|Ctrl+X, *Other, Paste, -Never");
  menu.UpdateStatus(false, false);
  EXPECT_EQ(Describe(menu), "-Cut|Ctrl+X, *Copy, Paste, -Never");

  // A key reaches an enabled item only, and not while it repeats.
  cut->SetKeyCommand({EKeyCode::kF2, {}});
  const auto press = [&](bool repeat) {
    return menu.HandleKey(CKeyboardMessage(WM_KEYDOWN, VK_F2, 1, repeat));
  };
  EXPECT_FALSE(press(false));
  cut->SetEnabled(true);
  EXPECT_FALSE(press(true));
  EXPECT_TRUE(press(false));
  EXPECT_EQ(target.command, kCut.Get());

  // The next round follows what an item wants by then.
  cut->SetWantsStatus(false);
  paste->SetResetsUnanswered(true);
  paste->SetCheckedByDefault(true);
  paste->SetBaseText("$$$/Test/Insert=Insert");
  EXPECT_EQ(Describe(menu), "Cut|F2, *Copy, Paste, -Never");
  menu.UpdateStatus(false, false);
  EXPECT_EQ(Describe(menu), "Cut|F2, *Copy, -*Insert, -Never");
  // Refresh reaches an item that UpdateStatus passes over, and puts it back to disabled.
  cut->Refresh();
  EXPECT_EQ(Describe(menu), "-Cut|F2, *Copy, -*Insert, -Never");
}

// With nobody to ask, all that is in the menu goes back to its defaults, each at its own entry.
TEST(CMenu, TakesTheDefaultsWithoutATarget) {
  CMenu menu(CMenuID("test/menu"), 0);
  auto* inner = new CMenu(CMenuID("test/inner"), 0);
  inner->SetText("Size");
  auto* large = new CCommandItem(inner, "Large", kLarge, kMenuItem_CheckedByDefault);
  menu.AppendItem(inner);
  auto* group = new CGroupItem(CCommandID());
  new CSeparatorItem(group);
  auto* cut = new CCommandItem(group, "Cut", kCut, kMenuItem_EnabledByDefault);
  // KeepState outweighs the default here: created disabled, the item stays so.
  new CCommandItem(group, "Copy", kCopy, kMenuItem_KeepState | kMenuItem_EnabledByDefault);
  menu.AppendItem(group);
  auto* paste = new CCommandItem(&menu, "Paste", kPaste, kMenuItem_Enabled);
  inner->SetEnabled(true);
  large->SetEnabled(true);
  cut->SetText("Other");
  EXPECT_EQ(Describe(menu), "Size, ---, -Other, -Copy, Paste");

  ASSERT_EQ(menu.GetTarget(), nullptr);
  menu.UpdateStatus(false, false);
  EXPECT_EQ(Describe(menu), "-Size, ---, Cut, -Copy, -Paste");
  // The round goes down into the inner menu too: Large was enabled by hand and is disabled again.
  EXPECT_EQ(Describe(*inner), "-*Large");

  // A group knows its own entries by their places in the menu.
  EXPECT_EQ(group->FindByNativePosition(2), cut);
  EXPECT_EQ(group->FindByNativePosition(0), nullptr);
  EXPECT_EQ(group->FindByNativePosition(4), nullptr);
  EXPECT_EQ(menu.FindByNativePosition(0), inner);
  EXPECT_EQ(menu.FindByNativePosition(4), paste);
}

class MenuPopUpTest : public testing::Test {
 protected:
  // Services are shared by the whole process; destroying them lets the next test start afresh.
  ~MenuPopUpTest() override { CService::DestroyAll(); }

  // A dialog that opens the menu at (200, 150) on the screen.
  struct Dialog : CDialog {
    explicit Dialog(CExecutable* parent)
        : CDialog(parent, kWin_CanMove, {kWinState_Normal, {80, 80, 480, 380}}, CObjID()) {}
    ~Dialog() override { Dispose(); }
    bool HandleMenu(const CMenuMessage& message) override { return answers.HandleMenu(message); }
    bool HandleCommand(const CCommandMessage& message) override {
      return answers.HandleCommand(message);
    }
    Answerer answers;
  };

  // The caller owns the menu. Copy has no default, so it stays disabled unless the target enables
  // it.
  static CMenu* MakeMenu() {
    auto* menu = new CMenu(CMenuID("test/menu"), 0);
    constexpr std::uint32_t kUsual = kMenuItem_EnabledByDefault;
    const CKeyModifiers command(CKeyModifiers::kCommand);
    new CCommandItem(menu, "Cu&t", {EKeyCode::kX, command}, kCut, kUsual);
    new CCommandItem(menu, "&Copy", {EKeyCode::kC, command}, kCopy, 0);
    new CSeparatorItem(menu);
    auto* size = new CMenu(CMenuID("test/size"), kUsual);
    size->SetText("&Size");
    new CCommandItem(size, "&Large", kLarge, kUsual | kMenuItem_CheckedByDefault);
    new CCommandItem(size, "&Small", kSmall, kUsual);
    menu->AppendItem(size);
    new CCommandItem(menu, "Snap && Grid", kPaste, kUsual | kMenuItem_CheckedByDefault);
    return menu;
  }
  static CMouseButtonEvent Press(CObjID button = kMouseButtonPrimary) {
    return {{200, 151}, {}, GetTickSeconds(), button, kMessageMouseDown};
  }
};

TEST_F(MenuPopUpTest, SendsWhatIsChosenToItsTarget) {
  // S opens the submenu by its mnemonic, and Down goes past Large to Small. A click on the
  // disabled Copy leaves the menu open, so that script needs Escape to end it.
  const struct {
    std::string script;
    CCommandID command;
  } cases[] = {{"key s\nkey Down" + DesktopShot("menu-choice") + "key Enter", kSmall},
               {"click 230 162", kCut},
               {"key Escape", CCommandID()},
               {"click 230 180\nkey Escape", CCommandID()}};  // a disabled one
  for (const auto& [script, command] : cases) {
    ScriptedDesktop desktop(script);
    CProcess process;
    Dialog dialog(&process);
    dialog.Open();
    const std::unique_ptr<CMenu> menu(MakeMenu());
    // Taken before the menu opens, so that ClosedSince can tell whether it has closed after this
    // press.
    const CMouseButtonEvent press = Press();
    EXPECT_FALSE(menu->ClosedSince(press.time));
    menu->PopUp(&dialog, press, 0, 0);
    EXPECT_EQ(dialog.answers.command, command) << script;
    EXPECT_TRUE(menu->ClosedSince(press.time));
    EXPECT_FALSE(menu->ClosedSince(GetTickSeconds() + 1));
    // SwapTarget returns the target it replaces; null shows that PopUp no longer holds the dialog.
    EXPECT_EQ(menu->SwapTarget(nullptr), nullptr);
    dialog.Close();
    CService::DestroyAll();
  }
}

// The command may end the menu, or fail.
TEST_F(MenuPopUpTest, LeavesNothingBehind) {
  // One T for each of the two pop-ups, choosing Cut by its mnemonic.
  ScriptedDesktop desktop("key t\nkey t");
  CProcess process;
  Dialog dialog(&process);
  dialog.Open();
  CMenu* menu = MakeMenu();
  dialog.answers.onCommand = [] { throw 5; };
  // The exception passes through PopUp, which must still put the target back.
  EXPECT_THROW(menu->PopUp(&dialog, Press(), 0, 0), int);
  EXPECT_EQ(menu->SwapTarget(nullptr), nullptr);
  // The menu dies inside its own PopUp, which must not touch it once the command returns. The
  // pointer is nulled on the way, so null afterwards proves that the command ran and leaves
  // nothing to delete.
  dialog.answers.onCommand = [&] { delete std::exchange(menu, nullptr); };
  menu->PopUp(&dialog, Press(), 0, 0);
  EXPECT_EQ(menu, nullptr);
}

}  // namespace
}  // namespace Vantor

/*
 * Checks how key commands are shown and matched, and how menu messages reach their item. Key codes
 * and modifiers are turned into text and virtual keys, then compared with keyboard messages built
 * from raw Windows parameters, where the repeat count and the scan code decide the outcome. The
 * menu test sends a message through a handler to a stand-alone item that records what it is told.
 * No window or message loop is needed for any of it.
 */
#include <gtest/gtest.h>

#include "framework/foundation/CMessenger.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/StandardIDs.h"
#include "framework/menus/CKeyCommand.h"
#include "framework/menus/CKeyboardMessage.h"
#include "framework/menus/MenuMessages.h"
#include "platform/Windows.h"

namespace Vantor {
namespace {

constexpr std::uint32_t kCommand = CKeyModifiers::kCommand;
constexpr std::uint32_t kAlt = CKeyModifiers::kAlt;
constexpr std::uint32_t kShift = CKeyModifiers::kShift;

TEST(CKeyCommand, ShowsItsKeys) {
  struct Case {
    int code;
    std::uint32_t modifiers;
    const char* text;
    std::uint32_t virtualKey;
  };
  // Codes 50 and 40 show different characters but share the virtual key '1'. Control alone adds no
  // prefix to the text. Text and virtual key are independent: 165 shows "=" and still has 255, the
  // value for codes without a key.
  for (const Case& c :
       {Case{17, kCommand | kShift, "Ctrl+Shft+H", 'H'}, Case{17, kAlt | kShift, "Shft+Alt+H", 'H'},
        Case{17, CKeyModifiers::kControl, "H", 'H'}, Case{50, 0, "!", '1'}, Case{40, 0, "1", '1'},
        Case{49, kCommand | kAlt, "Ctrl+Alt+0", '0'}, Case{65, 0, "\\", 220}, Case{90, 0, "?", 191},
        Case{55, kCommand, "Ctrl+^", '6'}, Case{4, 0, "Enter", 13}, Case{167, 0, "Num Enter", 13},
        Case{131, kCommand | kAlt | kShift, "Ctrl+Shft+Alt+Del", 46}, Case{159, 0, "0", 96},
        Case{165, 0, "=", 255}, Case{0, kCommand, "", 255}, Case{5, 0, "", 255},
        Case{149, 0, "", 255}, Case{168, 0, "", 255}}) {
    const CKeyCommand command{EKeyCode(c.code), CKeyModifiers(c.modifiers)};
    // Starts out filled to show that GetText clears it even when it returns false.
    CString text = "before";
    EXPECT_EQ(command.GetText(text), *c.text != 0) << c.code;
    EXPECT_EQ(text, c.text);
    EXPECT_EQ(KeyCodeToVirtualKey(command.key), c.virtualKey) << c.code;
  }
  CService::DestroyAll();
}

TEST(CKeyboardMessage, MatchesShortcuts) {
  const CKeyboardMessage pressed(WM_KEYDOWN, '1', 1, false);
  EXPECT_TRUE((CKeyCommand{EKeyCode::k1, {}}.Matches(pressed, false)));
  // Matching goes by virtual key, so the exclamation mark fits an unshifted '1'. A missing Command
  // modifier prevents a match, a missing Control doesn't.
  EXPECT_TRUE((CKeyCommand{EKeyCode::kExclamation, {}}.Matches(pressed, false)));
  EXPECT_FALSE((CKeyCommand{EKeyCode::k1, CKeyModifiers(kCommand)}.Matches(pressed, false)));
  EXPECT_TRUE(
      (CKeyCommand{EKeyCode::k1, CKeyModifiers(CKeyModifiers::kControl)}.Matches(pressed, false)));

  // The low word of the third argument is the repeat count: 3 marks a key held down, which matches
  // only if the caller admits repeats.
  const CKeyboardMessage held(WM_KEYDOWN, '1', 3, false);
  EXPECT_FALSE((CKeyCommand{EKeyCode::k1, {}}.Matches(held, false)));
  EXPECT_TRUE((CKeyCommand{EKeyCode::k1, {}}.Matches(held, true)));
  EXPECT_TRUE(static_cast<const CKeyboardMessage&>(*held.Clone()).IsRepeated());

  // The same count on a key release means no repeat.
  const CKeyboardMessage released(WM_KEYUP, '1', 3, false);
  EXPECT_FALSE(released.IsRepeated());
  EXPECT_FALSE(released.IsKeyDown(EKeyCode::k1));
  EXPECT_TRUE(CKeyboardMessage(WM_PAINT, 0, 5, false).GetID().IsNull());
}

TEST(CKeyboardMessage, TellsKeysFromControlCharacters) {
  const auto typed = [](WPARAM character, int virtualKey) {
    // WM_CHAR carries the scan code from bit 16 up, above the repeat count of 1. Enter and Ctrl+M
    // both give character 13, so only the scan code can tell them apart.
    const LPARAM scan = MapVirtualKeyW(virtualKey, MAPVK_VK_TO_VSC);
    return CKeyboardMessage(WM_CHAR, character, scan << 16 | 1, false);
  };
  EXPECT_TRUE(typed(13, VK_RETURN).IsEnter());
  EXPECT_FALSE(typed(13, 'M').IsEnter());
  EXPECT_FALSE(typed(3, 'C').IsEnter());
  EXPECT_TRUE(typed(27, VK_ESCAPE).IsEscape());
  EXPECT_FALSE(typed(27, 219).IsEscape());
  EXPECT_TRUE(typed('A', 'A').IsMnemonic('a'));
  EXPECT_TRUE(typed('a', 'A').IsChar('a'));
  EXPECT_FALSE(typed('b', 'B').IsMnemonic('a'));
}

// Keeps the last state, position and text it was given, so that the test can read them back.
struct Item : CMenuEntry {
  CMenu* GetMenu() override { return nullptr; }
  CCommandID GetCommandID() const override { return kCommandUndo; }
  void SetEnabled(bool on, CMenu*, std::uint32_t position) override {
    enabled = on;
    place = position;
  }
  void SetText(const CString& newText, CMenu*, std::uint32_t) override { text = newText; }
  bool enabled = false;
  std::uint32_t place = 0;
  CString text;
};

TEST(CMenuMessage, AnswersThroughItsItem) {
  struct Handler : CMessenger {
    bool HandleMenu(const CMenuMessage& message) override {
      message.Enable(true);
      message.SetText("Undo Move");
      return true;
    }
  } handler;
  Item item;
  EXPECT_TRUE(
      handler.Dispatch(CMenuMessage(CObjID(kCommandUndo.GetValue()), &item, nullptr, 4, false)));
  EXPECT_TRUE(item.enabled);
  EXPECT_EQ(item.place, 4u);
  EXPECT_EQ(item.text, "Undo Move");
  // The handler overrides HandleMenu only, so a command passes through it unhandled.
  EXPECT_FALSE(handler.Dispatch(CMenuCommand(&item)));
  EXPECT_TRUE(kCommandUndo == CMenuCommand(&item).GetCommand());
}

}  // namespace
}  // namespace Vantor

/*
 * Turns framework keystrokes and key messages into the engine's key numbers, modifier bits and
 * press, repeat or release events. A stroke's character is looked up first and its virtual key
 * only when no character matches, so the result follows what the keyboard layout types.
 * ReadCanvasKey starts from that result, lets the localized brush and zoom characters override key
 * and Shift, and then sorts the message by its kind.
 */
#include "editor/CanvasKeys.h"

#include <array>

#include "framework/foundation/CString.h"
#include "framework/foundation/StandardIDs.h"

namespace Project {

using namespace Vantor;

namespace {

struct CharacterKey {
  std::uint32_t character;
  std::int32_t key;
};

// Characters with and without Shift share a number: '[' and '{' both give 219, and only the
// modifiers tell them apart.
constexpr CharacterKey kCharacterKeys[] = {
    {3, 108},   {8, 8},     {27, 27},   {32, 32},   {'+', 187}, {'=', 187}, {'-', 189}, {'_', 189},
    {'.', 190}, {'>', 190}, {'0', '0'}, {'[', 219}, {'{', 219}, {']', 221}, {'}', 221},
};

// The arrows, Delete, and plus and minus of the number pad.
constexpr std::int32_t kPlainKeys[] = {37, 38, 39, 40, 46, 107, 109};

struct LocalizedKey {
  std::uint32_t character;
  std::int32_t key;
  bool shift;
};

std::uint32_t GetFirstCharacter(CString text) { return text.Localize().Begin().GetChar(); }

// Built on the first call and kept, so the texts are localized once per run.
const std::array<LocalizedKey, 5>& GetLocalizedKeys() {
  static const std::array<LocalizedKey, 5> keys{{
      {GetFirstCharacter("$$$/Quadrane/Shortcut/Brush/Decrement/Size/Char/Win=["), 219, false},
      {GetFirstCharacter("$$$/Quadrane/Shortcut/Brush/Decrement/Hardness/Char/Win={"), 219, true},
      {GetFirstCharacter("$$$/Quadrane/Shortcut/Brush/Increment/Size/Char/Win=]"), 221, false},
      {GetFirstCharacter("$$$/Quadrane/Shortcut/Brush/Increment/Hardness/Char/Win=}"), 221, true},
      {GetFirstCharacter("$$$/Quadrane/Shortcut/ZoomPlus/Char/Win=="), 187, false},
  }};
  return keys;
}

}  // namespace

std::int32_t ToEngineModifiers(CKeyModifiers modifiers) {
  return (modifiers.HasControl() ? Calvora::kControl : 0) |
         (modifiers.HasAlt() ? Calvora::kAlt : 0) | (modifiers.HasShift() ? Calvora::kShift : 0);
}

std::int32_t GetCanvasKey(const CKeyStroke& stroke) {
  const std::uint32_t character = stroke.character;
  for (const CharacterKey& entry : kCharacterKeys) {
    if (entry.character == character) return entry.key;
  }
  if (character >= 'A' && character <= 'Z') return static_cast<std::int32_t>(character);
  // Letters count as capitals: 'a' is 97, and 97 - 32 is 65, 'A'.
  if (character >= 'a' && character <= 'z') return static_cast<std::int32_t>(character - 32);
  for (const std::int32_t key : kPlainKeys) {
    if (stroke.virtualKey == static_cast<std::uint32_t>(key)) return key;
  }
  return 0;
}

bool ReadCanvasKey(const CKeyboardMessage& message, bool typed, Calvora::KeyEvent& event) {
  event.key = GetCanvasKey(message.GetStroke());
  event.modifiers = ToEngineModifiers(message.GetModifiers());
  for (const LocalizedKey& entry : GetLocalizedKeys()) {
    // An entry without a character is passed over, or it would match each stroke that has none.
    if (!entry.character || entry.character != message.GetStroke().character) continue;
    event.key = entry.key;
    // Shift comes from the entry and not from the keyboard. A '[' that a layout types with Shift
    // still arrives as 219 without Shift, and '{' as 219 with it.
    event.modifiers &= ~Calvora::kShift;
    if (entry.shift) event.modifiers |= Calvora::kShift;
    break;
  }
  const CObjID id = message.GetID();
  const bool isTyped = id == kMessageKeyChar || id == kMessageSysKeyChar;
  const bool isBracket =
      event.key == Calvora::kKeyOpenBracket || event.key == Calvora::kKeyCloseBracket;
  // The key-down message of a bracket is dropped here, so that only its character counts. Key and
  // modifiers in `event` have been overwritten by then, even though the result is false.
  if (isBracket && !isTyped) return false;
  // Repeats are sorted out first, or a held key would count as pressed again and again.
  if (message.IsRepeated()) {
    event.kind = Calvora::KeyEvent::kRepeated;
  } else if (id == kMessageKeyDown || id == kMessageSysKeyDown || isBracket ||
             (typed && id == kMessageKeyChar)) {
    event.kind = Calvora::KeyEvent::kPressed;
  } else if (id == kMessageKeyUp || id == kMessageSysKeyUp) {
    event.kind = Calvora::KeyEvent::kReleased;
  } else {
    return false;
  }
  return true;
}

}  // namespace Project

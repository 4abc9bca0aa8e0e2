#include "framework/menus/CKeyCommand.h"

#include <array>

#include "framework/menus/CKeyboardMessage.h"

namespace Vantor {
namespace {

struct KeyRow {
  std::uint8_t virtualKey = 0;  // 0: no key
  char symbol = 0;              // shown as it is
  const char* name = nullptr;   // shown localised; neither: the code is not assigned
};

// Consecutive codes whose keys are shown as single characters.
struct SymbolRun {
  EKeyCode first;
  const char* symbols;
  const char* virtualKeys;
};

constexpr char kLetters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";
constexpr char kDigits[] = "1234567890";
constexpr char kPunctuationKeys[] = "\xC0\xBD\xBB\xDB\xDD\xDC\xBA\xDE\xBC\xBE\xBF";

constexpr SymbolRun kSymbolRuns[] = {
    {EKeyCode::kA, kLetters, kLetters},
    {EKeyCode::k1, kDigits, kDigits},
    {EKeyCode::kExclamation, "!@#$%^&*()", kDigits},
    {EKeyCode::kBackquote, "`-=[]\\;',./", kPunctuationKeys},
    {EKeyCode::kTilde, "~_+{}|:\"<>?", kPunctuationKeys},
    {EKeyCode::kPad1, kDigits, "\x61\x62\x63\x64\x65\x66\x67\x68\x69\x60"},
    {EKeyCode::kPadDecimal, ".+-*/=", "\x6E\x6B\x6D\x6A\x6F"},
};

struct NamedKey {
  EKeyCode code;
  std::uint8_t virtualKey;
  const char* name;
};

constexpr NamedKey kNamedKeys[] = {
    {EKeyCode::kSpace, 32, "$$$/Vantor/KeyCommand/Space=Space"},
    {EKeyCode::kBackspace, 8, "$$$/Vantor/KeyCommand/Backspace=Delete"},
    {EKeyCode::kTab, 9, "$$$/Vantor/KeyCommand/Tab=Tab"},
    {EKeyCode::kEnter, 13, "$$$/Vantor/KeyCommand/Enter=Enter"},
    {EKeyCode::kEscape, 27, "$$$/Vantor/KeyCommand/Escape=Esc"},
    {EKeyCode::kF1, 112, "$$$/Vantor/KeyCommand/F1=F1"},
    {EKeyCode::kF2, 113, "$$$/Vantor/KeyCommand/F2=F2"},
    {EKeyCode::kF3, 114, "$$$/Vantor/KeyCommand/F3=F3"},
    {EKeyCode::kF4, 115, "$$$/Vantor/KeyCommand/F4=F4"},
    {EKeyCode::kF5, 116, "$$$/Vantor/KeyCommand/F5=F5"},
    {EKeyCode::kF6, 117, "$$$/Vantor/KeyCommand/F6=F6"},
    {EKeyCode::kF7, 118, "$$$/Vantor/KeyCommand/F7=F7"},
    {EKeyCode::kF8, 119, "$$$/Vantor/KeyCommand/F8=F8"},
    {EKeyCode::kF9, 120, "$$$/Vantor/KeyCommand/F9=F9"},
    {EKeyCode::kF10, 121, "$$$/Vantor/KeyCommand/F10=F10"},
    {EKeyCode::kF11, 122, "$$$/Vantor/KeyCommand/F11=F11"},
    {EKeyCode::kF12, 123, "$$$/Vantor/KeyCommand/F12=F12"},
    {EKeyCode::kPrintScreen, 44, "$$$/Vantor/KeyCommand/PrintScreen=Print Screen"},
    {EKeyCode::kScrollLock, 145, "$$$/Vantor/KeyCommand/ScrollLock=Scroll Lock"},
    {EKeyCode::kPause, 19, "$$$/Vantor/KeyCommand/Pause=Pause"},
    {EKeyCode::kInsert, 45, "$$$/Vantor/KeyCommand/Insert=Insert"},
    {EKeyCode::kDelete, 46, "$$$/Vantor/KeyCommand/Delete=Del"},
    {EKeyCode::kHome, 36, "$$$/Vantor/KeyCommand/Home=Home"},
    {EKeyCode::kEnd, 35, "$$$/Vantor/KeyCommand/End=End"},
    {EKeyCode::kPageUp, 33, "$$$/Vantor/KeyCommand/PageUp=Page Up"},
    {EKeyCode::kPageDown, 34, "$$$/Vantor/KeyCommand/PageDown=Page Down"},
    {EKeyCode::kLeft, 37, "$$$/Vantor/KeyCommand/Left=Left Arrow"},
    {EKeyCode::kRight, 39, "$$$/Vantor/KeyCommand/Right=Right Arrow"},
    {EKeyCode::kUp, 38, "$$$/Vantor/KeyCommand/Up=Up Arrow"},
    {EKeyCode::kDown, 40, "$$$/Vantor/KeyCommand/Down=Down Arrow"},
    {EKeyCode::kNumLock, 144, "$$$/Vantor/KeyCommand/NumLock=Num Lock"},
    {EKeyCode::kPadEnter, 13, "$$$/Vantor/KeyCommand/PadEnter=Num Enter"},
};

constexpr auto kKeys = [] {
  std::array<KeyRow, 168> keys{};
  for (const SymbolRun& run : kSymbolRuns) {
    KeyRow* key = &keys[static_cast<int>(run.first)];
    for (int i = 0; run.symbols[i]; ++i) {
      *key++ = {static_cast<std::uint8_t>(run.virtualKeys[i]), run.symbols[i], nullptr};
    }
  }
  for (const NamedKey& key : kNamedKeys) {
    keys[static_cast<int>(key.code)] = {key.virtualKey, 0, key.name};
  }
  return keys;
}();

KeyRow GetRow(EKeyCode key) {
  const auto code = static_cast<std::uint32_t>(key);
  return code < kKeys.size() ? kKeys[code] : KeyRow();
}

// By command + 2 Alt + 4 Shift.
constexpr const char* kPatterns[] = {
    "$$$/Vantor/KeyCommand/ModXXX=^0",          "$$$/Vantor/KeyCommand/ModXXC=Ctrl+^0",
    "$$$/Vantor/KeyCommand/ModXAX=Alt+^0",      "$$$/Vantor/KeyCommand/ModXAC=Ctrl+Alt+^0",
    "$$$/Vantor/KeyCommand/ModSXX=Shft+^0",     "$$$/Vantor/KeyCommand/ModSXC=Ctrl+Shft+^0",
    "$$$/Vantor/KeyCommand/ModSAX=Shft+Alt+^0", "$$$/Vantor/KeyCommand/ModSAC=Ctrl+Shft+Alt+^0",
};

}  // namespace

std::uint32_t KeyCodeToVirtualKey(EKeyCode key) {
  constexpr std::uint32_t kNoVirtualKey = 255;
  const std::uint32_t virtualKey = GetRow(key).virtualKey;
  return virtualKey ? virtualKey : kNoVirtualKey;
}

bool CKeyCommand::GetText(CString& text) const {
  text.Clear();
  const KeyRow row = GetRow(key);
  if (!row.name && !row.symbol) return false;
  const int pattern = modifiers.HasCommand() + 2 * modifiers.HasAlt() + 4 * modifiers.HasShift();
  text = kPatterns[pattern];
  text.Localize().ReplaceParam(0, row.name ? CString(row.name) : CString(&row.symbol, 1));
  return true;
}

bool CKeyCommand::Matches(const CKeyboardMessage& message, bool allowRepeat) const {
  return message.Matches(key, modifiers, allowRepeat);
}

}  // namespace Vantor

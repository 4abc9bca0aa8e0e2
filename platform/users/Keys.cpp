/*
 * Translates between key names, characters and virtual keys for one fixed keyboard layout.
 * KeyNamed tries the table of names, then a single character through StrokeFor, then the function
 * keys. StrokeFor goes from a character to a key and TextOfKey back again; both search the same
 * layout table and handle letters by arithmetic. What has no counterpart gives an empty optional
 * or an empty string, so callers must check.
 */
#include "platform/Keys.h"

#include <algorithm>
#include <array>

#include "platform/Messages.h"

namespace Platform {
namespace {

struct NamedKey {
  std::string_view name;  // in small letters
  int virtualKey;
  bool extended = false;
};

constexpr NamedKey kNamedKeys[] = {
    {"ctrl", VK_CONTROL},     {"control", VK_CONTROL},   {"shift", VK_SHIFT},
    {"alt", VK_MENU},         {"enter", VK_RETURN},      {"return", VK_RETURN},
    {"escape", VK_ESCAPE},    {"esc", VK_ESCAPE},        {"tab", VK_TAB},
    {"space", VK_SPACE},      {"backspace", VK_BACK},    {"capslock", VK_CAPITAL},
    {"plus", VK_OEM_PLUS},    {"minus", VK_OEM_MINUS},   {"insert", VK_INSERT, true},
    {"home", VK_HOME, true},  {"end", VK_END, true},     {"pageup", VK_PRIOR, true},
    {"left", VK_LEFT, true},  {"right", VK_RIGHT, true}, {"pagedown", VK_NEXT, true},
    {"up", VK_UP, true},      {"down", VK_DOWN, true},   {"delete", VK_DELETE, true},
    {"del", VK_DELETE, true}, {"menu", VK_APPS, true},
};

struct LayoutKey {
  char plain;
  char shifted;
  int virtualKey;
};

// Letters are not listed.
constexpr LayoutKey kLayout[] = {
    {'0', ')', '0'},           {'1', '!', '1'},          {'2', '@', '2'},
    {'3', '#', '3'},           {'4', '$', '4'},          {'5', '%', '5'},
    {'6', '^', '6'},           {'7', '&', '7'},          {'8', '*', '8'},
    {'9', '(', '9'},           {' ', ' ', VK_SPACE},     {';', ':', VK_OEM_1},
    {'=', '+', VK_OEM_PLUS},   {',', '<', VK_OEM_COMMA}, {'-', '_', VK_OEM_MINUS},
    {'.', '>', VK_OEM_PERIOD}, {'/', '?', VK_OEM_2},     {'`', '~', VK_OEM_3},
    {'[', '{', VK_OEM_4},      {'\\', '|', VK_OEM_5},    {']', '}', VK_OEM_6},
    {'\'', '"', VK_OEM_7},
};

// Changes ASCII letters only, independent of the locale; the tables hold small letters, so names
// must pass through here first.
char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

// Accepts "f1" to "f24" in exactly that spelling: "f12" gives VK_F1 + 11, while "f01" and "f25"
// give nothing.
std::optional<Key> FunctionKeyNamed(std::string_view lowerName) {
  for (int number = 1; number <= 24; ++number) {
    if (lowerName == "f" + std::to_string(number)) {
      return Key{static_cast<WORD>(VK_F1 + number - 1)};
    }
  }
  return std::nullopt;
}

std::u16string ControlText(WORD virtualKey) {
  // Control with a letter gives its place in the alphabet, so Control+C is 3 and Control+Z is 26.
  if (virtualKey >= 'A' && virtualKey <= 'Z') return {static_cast<char16_t>(virtualKey - 'A' + 1)};
  switch (virtualKey) {
    case VK_RETURN:
      return u"\n";
    case VK_BACK:
      return u"\x7f";
    case VK_SPACE:
      return u" ";
    case VK_ESCAPE:
    case VK_OEM_4:
      return u"\x1b";
    case VK_OEM_5:
      return u"\x1c";
    case VK_OEM_6:
      return u"\x1d";
    default:
      return {};
  }
}

}  // namespace

std::optional<Key> KeyNamed(std::string_view name) {
  std::string lowerName(name);
  std::ranges::transform(lowerName, lowerName.begin(), Lower);
  for (const NamedKey& key : kNamedKeys) {
    if (key.name == lowerName) return Key{static_cast<WORD>(key.virtualKey), key.extended};
  }
  if (lowerName.size() == 1) {
    // The cast keeps a byte from 0x80 on from being sign-extended to a different character.
    if (const auto stroke = StrokeFor(static_cast<unsigned char>(lowerName[0]))) {
      // The Shift of the stroke is dropped, as a name stands for a key: "!" and "1" both give the
      // key '1'.
      return Key{stroke->virtualKey};
    }
    return std::nullopt;
  }
  return FunctionKeyNamed(lowerName);
}

std::optional<Stroke> StrokeFor(char16_t character) {
  // The virtual key of a letter is its capital, 32 below the small letter: 'a' is 97 and gives 65.
  if (character >= 'a' && character <= 'z') return Stroke{static_cast<WORD>(character - 32)};
  if (character >= 'A' && character <= 'Z') return Stroke{static_cast<WORD>(character), true};
  for (const LayoutKey& key : kLayout) {
    // The plain character is tested first, so the space, which is the same in both columns, needs
    // no Shift.
    if (character == static_cast<unsigned char>(key.plain)) {
      return Stroke{static_cast<WORD>(key.virtualKey)};
    }
    if (character == static_cast<unsigned char>(key.shifted)) {
      return Stroke{static_cast<WORD>(key.virtualKey), true};
    }
  }
  return std::nullopt;
}

std::u16string TextOfKey(WORD virtualKey, bool shift, bool control, bool alt) {
  // Control overrides Shift, and Control with Alt types nothing.
  if (control) return alt ? std::u16string() : ControlText(virtualKey);
  switch (virtualKey) {
    // These keys type the same with or without Shift, so they are settled before the layout is
    // searched.
    case VK_RETURN:
      return u"\r";
    case VK_BACK:
      return u"\b";
    case VK_TAB:
      return u"\t";
    case VK_ESCAPE:
      return u"\x1b";
    default:
      break;
  }
  if (virtualKey >= 'A' && virtualKey <= 'Z') {
    // Only the shift argument decides the case, so a caller that wants Caps Lock to count has to
    // work it into that argument.
    return {static_cast<char16_t>(shift ? virtualKey : virtualKey + 32)};
  }
  for (const LayoutKey& key : kLayout) {
    if (key.virtualKey == virtualKey) {
      // One row serves both states: the key '2' types "2", or "@" with Shift.
      return {static_cast<char16_t>(shift ? key.shifted : key.plain)};
    }
  }
  return {};
}

}  // namespace Platform

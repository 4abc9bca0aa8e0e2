// Keys by their place on the keyboard and by the character on their cap.
#include <algorithm>
#include <array>

#include "platform/Keys.h"
#include "platform/Text.h"
#include "platform/Windows.h"

namespace {

// Scan codes of the usual PC keyboard, row by row.
struct ScanRow {
  // Scan code of the first key; keys[i] has first + i. Places left at 0 in a short row mean no
  // key.
  int first;
  std::array<int, 14> keys;
};
// When a key is added, its place in the row must match its scan code: 'Q' stands at index 1 of the
// row from 0x0F, so it is 0x10.
constexpr ScanRow kScanRows[] = {
    {0x01,
     {VK_ESCAPE, '1', '2', '3', '4', '5', '6', '7', '8', '9', '0', VK_OEM_MINUS, VK_OEM_PLUS,
      VK_BACK}},
    {0x0F,
     {VK_TAB, 'Q', 'W', 'E', 'R', 'T', 'Y', 'U', 'I', 'O', 'P', VK_OEM_4, VK_OEM_6, VK_RETURN}},
    {0x1D,
     {VK_CONTROL, 'A', 'S', 'D', 'F', 'G', 'H', 'J', 'K', 'L', VK_OEM_1, VK_OEM_7, VK_OEM_3,
      VK_SHIFT}},
    {0x2B,
     {VK_OEM_5, 'Z', 'X', 'C', 'V', 'B', 'N', 'M', VK_OEM_COMMA, VK_OEM_PERIOD, VK_OEM_2, VK_RSHIFT,
      VK_MULTIPLY, VK_MENU}},
    {0x39,
     {VK_SPACE, VK_CAPITAL, VK_F1, VK_F1 + 1, VK_F1 + 2, VK_F1 + 3, VK_F1 + 4, VK_F1 + 5, VK_F1 + 6,
      VK_F1 + 7, VK_F1 + 8, VK_F1 + 9, VK_NUMLOCK, VK_SCROLL}},
    {0x47,
     {VK_HOME, VK_UP, VK_PRIOR, VK_SUBTRACT, VK_LEFT, VK_CLEAR, VK_RIGHT, VK_ADD, VK_END, VK_DOWN,
      VK_NEXT, VK_INSERT, VK_DELETE, VK_SNAPSHOT}},
    {0x56, {VK_OEM_102, VK_F1 + 10, VK_F1 + 11}},
};

// Keys that share their scan code with another.
constexpr struct {
  int key;
  UINT scan;
} kMoreScans[] = {
    {VK_LCONTROL, 0x1D},    {VK_RCONTROL, 0x1D},    {VK_LSHIFT, 0x2A},      {VK_LMENU, 0x38},
    {VK_RMENU, 0x38},       {VK_DIVIDE, 0x35},      {VK_APPS, 0x5D},        {VK_LWIN, 0x5B},
    {VK_RWIN, 0x5C},        {VK_NUMPAD0, 0x52},     {VK_NUMPAD0 + 1, 0x4F}, {VK_NUMPAD0 + 2, 0x50},
    {VK_NUMPAD0 + 3, 0x51}, {VK_NUMPAD0 + 4, 0x4B}, {VK_NUMPAD0 + 5, 0x4C}, {VK_NUMPAD0 + 6, 0x4D},
    {VK_NUMPAD0 + 7, 0x47}, {VK_NUMPAD0 + 8, 0x48}, {VK_NUMPAD9, 0x49},     {VK_DECIMAL, 0x53},
};

UINT ScanOf(int key) {
  for (const ScanRow& row : kScanRows) {
    const auto found = std::ranges::find(row.keys, key);
    // Key 0 has to be kept out, as it would match the unused places of the last row.
    if (key != 0 && found != row.keys.end()) {
      return static_cast<UINT>(row.first + (found - row.keys.begin()));
    }
  }
  const auto found = std::ranges::find(kMoreScans, key, [](const auto& more) { return more.key; });
  // 0 tells the caller that the key has no scan code.
  return found == std::end(kMoreScans) ? 0 : found->scan;
}

// Reads the rows only, so a code shared with the number pad gives the key listed there: 0x47 is
// VK_HOME, not VK_NUMPAD0 + 7.
UINT KeyOfScan(int scan) {
  for (const ScanRow& row : kScanRows) {
    const int index = scan - row.first;
    if (index < 0 || index >= static_cast<int>(row.keys.size())) continue;
    const int key = row.keys[static_cast<std::size_t>(index)];
    // Code 0x36 is the right Shift in the table but is reported as the general key, just as 0x2A
    // is.
    if (key == VK_RSHIFT) return VK_SHIFT;
    if (key) return static_cast<UINT>(key);
  }
  return 0;
}

// The character on the key's cap, whatever Shift does.
UINT CharacterOf(int key) {
  // Asks for the text without modifiers and raises it: the key 'A' types "a" and gives 'A', the
  // key '1' gives '1'.
  const std::u16string typed = Platform::TextOfKey(static_cast<WORD>(key), false, false, false);
  if (!typed.empty()) return Platform::ToUpper(typed[0]);
  // TextOfKey gives no text for the number pad, so its digits and operators are handled from here
  // on.
  if (key >= VK_NUMPAD0 && key <= VK_NUMPAD9) return static_cast<UINT>('0' + key - VK_NUMPAD0);
  switch (key) {
    case VK_OEM_102:
      return '\\';
    case VK_MULTIPLY:
      return '*';
    case VK_ADD:
      return '+';
    case VK_SUBTRACT:
      return '-';
    case VK_DECIMAL:
      return '.';
    case VK_DIVIDE:
      return '/';
    default:
      return 0;
  }
}

}  // namespace

UINT MapVirtualKeyW(UINT code, UINT kind) {
  // Only the low byte counts: 0x141 is looked up as 0x41. A kind not listed below gives 0.
  const int value = static_cast<int>(code & 255);
  switch (kind) {
    case MAPVK_VK_TO_VSC:
      return ScanOf(value);
    case MAPVK_VSC_TO_VK:
      return KeyOfScan(value);
    case MAPVK_VK_TO_CHAR:
      return CharacterOf(value);
    default:
      return 0;
  }
}

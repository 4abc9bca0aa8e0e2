// What the mouse and the keyboard tell the tools.
#pragma once

#include <cstdint>

namespace Calvora {

// The keys held during a mouse or key event, as a sum.
enum Modifier : std::int32_t { kControl = 1, kAlt = 2, kShift = 4 };

// The keys without a letter or digit, by their place on a standard keyboard.
enum Key : std::int32_t {
  kKeyBackspace = 8,
  kKeyEscape = 27,
  kKeySpaceBar = 32,
  kKeyLeft = 37,
  kKeyUp = 38,
  kKeyRight = 39,
  kKeyDown = 40,
  kKeyDelete = 46,
  kKeyKeypadPlus = 107,
  kKeyKeypadMinus = 109,
  kKeyPlus = 187,
  kKeyMinus = 189,
  kKeyPeriod = 190,
  kKeyOpenBracket = 219,
  kKeyCloseBracket = 221,
};

struct KeyEvent {
  enum Kind : std::int32_t { kPressed = 0, kRepeated = 1, kReleased = 2 };

  std::int32_t key;  // a virtual-key code: the upper-case letter for letters, else a Key
  std::int32_t modifiers;
  Kind kind;
};

}  // namespace Calvora

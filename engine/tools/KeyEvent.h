// What the mouse and the keyboard tell the tools.
#pragma once

#include <cstdint>

namespace Calvora {

// The keys held during a mouse or key event, as a sum.
enum Modifier : std::int32_t { kControl = 1, kAlt = 2, kShift = 4 };

struct KeyEvent {
  enum Kind : std::int32_t { kPressed = 0, kRepeated = 1, kReleased = 2 };

  std::int32_t key;  // a virtual-key code: the upper-case letter for letters, 32 for the space bar
  std::int32_t modifiers;
  Kind kind;
};

}  // namespace Calvora

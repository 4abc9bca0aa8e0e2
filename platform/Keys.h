// The keyboard as users name and read it: key names, and what a key types on the US layout.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/Types.h"

namespace Platform {

struct Key {
  WORD virtualKey = 0;
  bool extended = false;  // of the grey block, where the number block has the same key
};

// "Ctrl", "PageUp", "F5", "a", "7", "[" ...; capitals don't matter.
std::optional<Key> KeyNamed(std::string_view name);

struct Stroke {
  WORD virtualKey = 0;
  bool shift = false;
};

// How to type a character; none for one that the layout lacks.
std::optional<Stroke> StrokeFor(char16_t character);

// What a key types while the given keys are held: a character, a control character or nothing.
std::u16string TextOfKey(WORD virtualKey, bool shift, bool control, bool alt);

// The key that stands for text that has none here: from an input method, typed with AltGr, or by a
// key that US keyboards lack.
inline constexpr WORD kTextWithoutKey = 0xE7;

}  // namespace Platform

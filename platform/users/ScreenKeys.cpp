/*
 * Turns an SDL key symbol and its place on the keyboard into a virtual key with an extended flag.
 * KeyOf asks the fixed tables first, then the function keys, then the character that the layout
 * puts on the key, and last the one that a US keyboard has there. The first match wins, and what
 * matches nothing ends as text without a key or as 0.
 */
#include "platform/users/ScreenKeys.h"

#include "platform/Messages.h"

namespace Platform {
namespace {

struct Pair {
  SDL_Keycode code;
  int virtualKey;
  bool extended = false;
};

constexpr Pair kKeys[] = {
    {SDLK_RETURN, VK_RETURN},
    {SDLK_ESCAPE, VK_ESCAPE},
    {SDLK_BACKSPACE, VK_BACK},
    {SDLK_TAB, VK_TAB},
    {SDLK_CAPSLOCK, VK_CAPITAL},
    {SDLK_LSHIFT, VK_SHIFT},
    {SDLK_RSHIFT, VK_SHIFT},
    {SDLK_LCTRL, VK_CONTROL},
    {SDLK_RCTRL, VK_CONTROL, true},
    {SDLK_LALT, VK_MENU},
    {SDLK_RALT, VK_MENU, true},
    {SDLK_LGUI, VK_LWIN, true},
    {SDLK_RGUI, VK_RWIN, true},
    {SDLK_APPLICATION, VK_APPS, true},
    {SDLK_PAUSE, VK_PAUSE},
    {SDLK_PRINTSCREEN, VK_SNAPSHOT, true},
    {SDLK_SCROLLLOCK, VK_SCROLL},
    {SDLK_NUMLOCKCLEAR, VK_NUMLOCK, true},
    {SDLK_INSERT, VK_INSERT, true},
    {SDLK_DELETE, VK_DELETE, true},
    {SDLK_HOME, VK_HOME, true},
    {SDLK_END, VK_END, true},
    {SDLK_PAGEUP, VK_PRIOR, true},
    {SDLK_PAGEDOWN, VK_NEXT, true},
    {SDLK_LEFT, VK_LEFT, true},
    {SDLK_RIGHT, VK_RIGHT, true},
    {SDLK_UP, VK_UP, true},
    {SDLK_DOWN, VK_DOWN, true},
    {SDLK_KP_ENTER, VK_RETURN, true},
    {SDLK_KP_PLUS, VK_ADD},
    {SDLK_KP_MINUS, VK_SUBTRACT},
    {SDLK_KP_MULTIPLY, VK_MULTIPLY},
    {SDLK_KP_DIVIDE, VK_DIVIDE, true},
};

// Num Lock decides these keys: keypad 7 is VK_NUMPAD0 + 7 with it and VK_HOME without. Neither is
// marked extended, which tells them from the separate Home key in the table above.
struct NumberBlockKey {
  SDL_Keycode code;
  int withNumLock;
  int without;
};

constexpr NumberBlockKey kNumberBlock[] = {
    {SDLK_KP_0, VK_NUMPAD0, VK_INSERT},      {SDLK_KP_1, VK_NUMPAD0 + 1, VK_END},
    {SDLK_KP_2, VK_NUMPAD0 + 2, VK_DOWN},    {SDLK_KP_3, VK_NUMPAD0 + 3, VK_NEXT},
    {SDLK_KP_4, VK_NUMPAD0 + 4, VK_LEFT},    {SDLK_KP_5, VK_NUMPAD0 + 5, VK_CLEAR},
    {SDLK_KP_6, VK_NUMPAD0 + 6, VK_RIGHT},   {SDLK_KP_7, VK_NUMPAD0 + 7, VK_HOME},
    {SDLK_KP_8, VK_NUMPAD0 + 8, VK_UP},      {SDLK_KP_9, VK_NUMPAD0 + 9, VK_PRIOR},
    {SDLK_KP_PERIOD, VK_DECIMAL, VK_DELETE},
};

// A US keyboard's letter or digit at the key's place, for layouts that have another there.
SDL_Keycode CharacterByPlace(SDL_Scancode place) {
  if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return 'a' + (place - SDL_SCANCODE_A);
  if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_9) return '1' + (place - SDL_SCANCODE_1);
  // SDL's scancodes put 0 after 9, so it can't be reached by counting from 1.
  return place == SDL_SCANCODE_0 ? '0' : 0;
}

}  // namespace

Key KeyOf(const SDL_Keysym& key) {
  for (const Pair& pair : kKeys) {
    if (pair.code == key.sym) return {static_cast<WORD>(pair.virtualKey), pair.extended};
  }
  for (const NumberBlockKey& pair : kNumberBlock) {
    if (pair.code != key.sym) continue;
    return {static_cast<WORD>(key.mod & KMOD_NUM ? pair.withNumLock : pair.without)};
  }
  if (key.sym >= SDLK_F1 && key.sym <= SDLK_F12) {
    return {static_cast<WORD>(VK_F1 + (key.sym - SDLK_F1))};
  }
  if (key.scancode == SDL_SCANCODE_NONUSBACKSLASH) return {VK_OEM_102};
  // On a French layout the é key has the symbol 233, which is skipped; it lies where a US keyboard
  // has the 2, so '2' is looked up instead.
  for (const SDL_Keycode code : {key.sym, CharacterByPlace(key.scancode)}) {
    if (code <= 0 || code >= 127) continue;
    if (const auto stroke = StrokeFor(static_cast<char16_t>(code))) return {stroke->virtualKey};
  }
  // A symbol without the scancode bit is a character: the key may still type something, though no
  // virtual key fits it.
  const bool types = key.sym > 0 && !(key.sym & SDLK_SCANCODE_MASK);
  return {types ? kTextWithoutKey : WORD{0}};
}

}  // namespace Platform

// The keys of the canvas, as the engine numbers them.
#pragma once

#include <cstdint>

#include "engine/tools/KeyEvent.h"
#include "framework/menus/CKeyboardMessage.h"

namespace Project {

// A sum of Calvora::Modifier.
std::int32_t ToEngineModifiers(Vantor::CKeyModifiers modifiers);

// 0 for a key that means nothing to the canvas.
std::int32_t GetCanvasKey(const Vantor::CKeyStroke& stroke);

// The same for a whole message; also by the characters that the user's language gives the brush
// and zoom keys, some of which stand for a key with Shift. False for a message that isn't about a
// key going down or up, unless `typed` lets characters count as keys going down. Brackets always
// count as characters: many keyboards have them on other keys' third level.
bool ReadCanvasKey(const Vantor::CKeyboardMessage& message, bool typed, Calvora::KeyEvent& event);

}  // namespace Project

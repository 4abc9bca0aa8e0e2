// SDL's keys as virtual keys.
#pragma once

#include <SDL_events.h>

#include "platform/Keys.h"

namespace Platform {

Key KeyOf(const SDL_Keysym& key);  // 0 for a key that has no number here

}  // namespace Platform

// The active window, the focus and the mouse's captor, for the rest of the platform.
#pragma once

#include "platform/windows/WindowTree.h"

namespace Platform {

void Activate(Window* topLevel, bool byClick);  // null: no window is active any more
void ActivateAnother(const Window& leaving);    // when it is the active one
void LetGoOf(Window& window);  // it can't hold focus or capture any longer; nor can its children
void SetDesktopActive(bool active);  // the user has come to it or turned away
void ResetActivation();

}  // namespace Platform

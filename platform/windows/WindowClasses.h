#pragma once

#include "platform/windows/WindowTree.h"

namespace Platform {

// By name, whose case does not matter, or by number; null when there is no such class.
WindowClass* FindClass(LPCWSTR name);
void ResetClasses();

void RegisterContainerClass();  // "MDICLIENT"
void RegisterButtonClasses();   // "BUTTON", "STATIC"
void RegisterScrollBarClass();
void RegisterEditClass();
void RegisterComboBoxClass();
void RegisterTipClass();

}  // namespace Platform

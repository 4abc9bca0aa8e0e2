// How buttons and their labels look, in dialogs and as controls.
#pragma once

#include "platform/Types.h"

namespace Platform {

struct ButtonLook {
  bool isDefault = false;  // Enter presses it
  bool hasFocus = false;   // and shows it
  bool isPushed = false;
  bool isHot = false;  // the mouse is over it
  bool isDisabled = false;
  bool hidesMnemonic = false;
  bool breaksLabel = false;  // into several lines when it is too long
};

void DrawPushButton(HDC context, const RECT& rect, LPCWSTR label, const ButtonLook& look);
// In the middle of the rectangle's height. With DT_LEFT the focus is marked around the text.
void DrawLabel(HDC context, const RECT& rect, LPCWSTR label, UINT alignment,
               const ButtonLook& look);

}  // namespace Platform

/*
 * Draws the face of a push button, and the label that push buttons and check boxes share.
 * DrawPushButton paints from back to front and ends in DrawLabel, which measures the text before
 * it draws it. Neither keeps any state: what they show comes from the ButtonLook.
 */
#include "platform/ButtonLook.h"

#include <algorithm>

#include "platform/Drawing.h"
#include "platform/Rects.h"
#include "platform/drawing/Face.h"

namespace Platform {

void DrawPushButton(HDC context, const RECT& rect, LPCWSTR label, const ButtonLook& look) {
  FillRect(context, &rect, GetSysColorBrush(COLOR_BTNFACE));
  const Mood mood = MoodOf(look.isDisabled, look.isPushed, look.isHot);
  DrawFace(context, rect, mood);
  if (look.isDefault && !look.isDisabled) DrawFocusEdge(context, rect);
  if (look.hasFocus) {
    const RECT inner = Inset(rect, 3);
    DrawFocusRect(context, &inner);
  }
  DrawLabel(context, rect, label, DT_CENTER, look);
}

void DrawLabel(HDC context, const RECT& rect, LPCWSTR label, UINT alignment,
               const ButtonLook& look) {
  const UINT format = alignment | (look.breaksLabel ? DT_WORDBREAK : DT_SINGLELINE) |
                      (look.hidesMnemonic ? DT_HIDEPREFIX : 0);
  RECT text{rect.left, 0, rect.right, 0};
  DrawTextW(context, label, -1, &text, format | DT_CALCRECT);
  const int height = text.bottom - text.top;
  // The measured text is centred by height: 13 high in a rect from 0 to 23, it starts at (23 - 13)
  // / 2 = 5.
  const int top = rect.top + (rect.bottom - rect.top - height) / 2;
  // A centred label gets no edge here, since DrawPushButton has drawn one inside the face.
  if (look.hasFocus && alignment == DT_LEFT) {
    const RECT around{rect.left - 2, std::max<int>(top - 1, rect.top),
                      std::min<int>(text.right + 2, rect.right),
                      std::min<int>(top + height + 1, rect.bottom)};
    DrawFocusRect(context, &around);
  }
  text = {rect.left, top, rect.right, top + height};
  SetTextColor(context, GetSysColor(look.isDisabled ? COLOR_GRAYTEXT : COLOR_BTNTEXT));
  DrawTextW(context, label, -1, &text, format);
}

}  // namespace Platform

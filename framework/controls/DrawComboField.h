// The look of a field with a drop-down arrow at its right end: that of a native combo box.
#pragma once

#include "framework/draw/CIcon.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

class CSystemPort;

// The frame is two pixels wide; the arrow's button takes the rightmost 19.
constexpr CRect GetComboTextRect(const CRect& field) {
  return {field.left + 2, field.top + 2, field.right - 19, field.bottom - 2};
}
constexpr CRect GetComboArrowRect(const CRect& field) {
  return {field.right - 19, field.top, field.right, field.bottom};
}

// Normal, pressed or under the mouse; every other state looks disabled. With the keyboard the frame
// stands out.
void DrawComboField(CSystemPort& port, const CRect& field, EIconState look,
                    bool hasKeyboard = false);

}  // namespace Vantor

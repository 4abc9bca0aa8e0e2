#include "framework/controls/DrawComboField.h"

#include "framework/draw/CDrawTools.h"
#include "framework/draw/CSystemPort.h"
#include "framework/draw/CTheme.h"
#include "framework/foundation/Rects.h"
#include "platform/Drawing.h"

namespace Vantor {
namespace {

constexpr std::int32_t kButtonWidth = 16;

bool DrawThemed(CSystemPort& port, const CRect& field, EIconState look) {
  constexpr std::int32_t kPart = 1;  // the text of an edit field, the button of a combo box
  constexpr std::int32_t kDisabled = 4;
  const CTheme edit(port, u"EDIT");
  const CTheme combo(port, u"COMBOBOX");
  if (!edit.IsOpen() || !combo.IsOpen()) return false;
  const bool isDimmed = look >= EIconState::kInactive;
  const std::int32_t state = isDimmed                        ? kDisabled
                             : look == EIconState::kPressed  ? 3
                             : look == EIconState::kRollover ? 2
                                                             : 1;
  edit.DrawBackground(port.GetDC(), kPart, isDimmed ? kDisabled : 1, field);
  combo.DrawBackground(port.GetDC(), kPart, state,
                       {field.right - 18, field.top + 1, field.right - 1, field.bottom - 1});
  return true;
}

}  // namespace

void DrawComboField(CSystemPort& port, const CRect& field, EIconState look, bool hasKeyboard) {
  if (DrawThemed(port, field, look)) return;
  const HDC context = port.GetDC();
  const bool isDimmed = look >= EIconState::kInactive;
  const bool isHot = look == EIconState::kRollover;
  RECT frame = ToRECT(field);
  UINT state = isDimmed ? DFCS_INACTIVE : isHot || hasKeyboard ? DFCS_HOT : 0;
  port.FillRect(field, *CDrawTools::Get()->GetButtonBrush());  // behind the round corners
  DrawFrameControl(context, &frame, DFC_FIELD, state);

  frame.left = frame.right - kButtonWidth;
  state = isDimmed                       ? DFCS_INACTIVE
          : look == EIconState::kPressed ? DFCS_PUSHED
          : isHot                        ? DFCS_HOT
                                         : 0;
  DrawFrameControl(context, &frame, DFC_SCROLL, DFCS_SCROLLCOMBOBOX | state);
}

}  // namespace Vantor

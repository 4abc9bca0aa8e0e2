/*
 * Opens a menu from a press on a pane and follows its opening and closing in the flag kPressed,
 * beside kRollover for the mouse. All changes of the flags go through SetState, which redraws the
 * pane only if something has changed.
 */
#include "framework/controls/CMenuPopup.h"

namespace Vantor {
namespace {

const CPaneBuilder<CMenuPopup> builder("CMenuPopup");

}  // namespace

CMenuPopup::CMenuPopup(CView* parent, CViewParams& params)
    : CPane(parent, params), placement_(params) {
  SetInvalidOnActivate(true);
}

void CMenuPopup::SetMenu(CMenu* menu) {
  if (menu == menu_) return;
  menu_ = menu;
  InvalidateAll();
}

void CMenuPopup::SetState(std::uint32_t flags, bool redrawNow) {
  // Foreign bits go first; otherwise they would make equal states look different and cause
  // needless drawing.
  flags &= kPressed | kRollover;
  if (flags == flags_) return;
  flags_ = flags;
  RefreshInContent(GetBounds(), redrawNow);
}

// The mouse has usually gone elsewhere by the time the menu closes.
void CMenuPopup::OpenMenu(const CMouseButtonEvent& press) {
  PopUpMenu(*this, menu_, press, placement_.GetAnchor(GetBounds()), placement_.menuX,
            placement_.menuY, this, [this](bool open) {
              SetState(open ? flags_ | kPressed : flags_ & ~(kPressed | kRollover), true);
            });
}

CView* CPaneBuilder<CMenuPopup>::Build(CView* parent, CViewParams& params) {
  return new CMenuPopup(parent, params);
}

}  // namespace Vantor

#include "framework/controls/PopUpMenu.h"

#include "framework/menus/CMenu.h"
#include "framework/window/CView.h"

namespace Vantor {

CMenuPlacement::CMenuPlacement(const CViewParams& params)
    : popupX(params.GetPopupPosX(0)),
      popupY(params.GetPopupPosY(1)),
      menuX(params.GetMenuPosX(0)),
      menuY(params.GetMenuPosY(0)) {}

CPoint CMenuPlacement::GetAnchor(const CRect& opener) const {
  return {static_cast<std::int32_t>(opener.left + opener.GetWidth() * popupX),
          static_cast<std::int32_t>(opener.top + opener.GetHeight() * popupY)};
}

void PopUpMenu(CView& view, CMenu* menu, const CMouseButtonEvent& press, const CPoint& anchor,
               double menuX, double menuY, CMessenger* target,
               const std::function<void(bool open)>& show) {
  if (!menu || !view.CanAct() || menu->ClosedSince(press.time)) return;
  CMouseButtonEvent place = press;
  place.location = view.LocalToScreen(anchor);
  CViewWatch watch(&view);
  const auto restore = [&] {
    if (watch.IsAlive()) show(false);
  };
  show(true);
  try {
    menu->PopUp(target, place, menuX, menuY);
  } catch (...) {
    restore();
    throw;
  }
  restore();
}

}  // namespace Vantor

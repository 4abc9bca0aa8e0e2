// What everything shares that opens a menu when it is pressed.
#pragma once

#include <functional>

#include "framework/foundation/Events.h"
#include "framework/layout/CViewParams.h"

namespace Vantor {

class CMenu;
class CMessenger;
class CView;

// Where the menu opens: a point of the opener and the point of the menu that comes to lie on it, as
// fractions of their sizes. By default the menu hangs from the opener's lower left corner.
struct CMenuPlacement {
  CMenuPlacement() = default;
  explicit CMenuPlacement(const CViewParams& params);

  CPoint GetAnchor(const CRect& opener) const;

  double popupX = 0;
  double popupY = 1;
  double menuX = 0;
  double menuY = 0;
};

// Opens the menu for a press in the view, with the anchor in the view's coordinates, and comes back
// when it has closed. `show` gives the opener its look while the menu is open (true) and afterwards
// (false); not if the chosen command has deleted the view. Nothing happens when the view can't be
// used, or when the very press has just closed the menu.
void PopUpMenu(CView& view, CMenu* menu, const CMouseButtonEvent& press, const CPoint& anchor,
               double menuX, double menuY, CMessenger* target,
               const std::function<void(bool open)>& show);

}  // namespace Vantor

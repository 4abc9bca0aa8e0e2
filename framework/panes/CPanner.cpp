/*
 * Pans a view by working out its scroll position afresh on each move, from the mouse and position
 * noted at the start, so clamping leaves no error behind.
 */
#include "framework/panes/CPanner.h"

#include "framework/panes/CLiveResizer.h"
#include "framework/window/CView.h"

namespace Vantor {

bool CPanner::Start() {
  startMouse_ = GetView()->LocalToScreen(GetStart().location);
  startPosition_ = GetView()->GetScrollPosition();
  return true;
}

bool CPanner::Moved(bool, bool) {
  CView* view = GetView();
  if (!view) return false;
  CPoint way = startMouse_ - view->LocalToScreen(GetEvent().location);
  if (horizontal_ && vertical_) way = LimitToAxis(way, GetEvent().modifiers);
  if (!horizontal_) way.x = 0;
  if (!vertical_) way.y = 0;
  CPoint position = startPosition_ + way;
  view->ClampScrollPosition(position);
  const CPoint d = position - view->GetScrollPosition();
  // No distance left to go counts as success, as when the content already stands at its limit.
  return d == CPoint{} || ScrollView(d);
}

}  // namespace Vantor

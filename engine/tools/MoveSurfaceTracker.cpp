/*
 * Slides a whole plane by giving its four sides the same offset. Start remembers the shapes at a
 * press, and each Track puts them back before it applies the full way from the anchor. SetBox then
 * decides between the move cursor and the impossible one.
 */
#include "engine/tools/MoveSurfaceTracker.h"

#include <cmath>

#include "engine/document/Transaction.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

void MoveSurfaceTracker::Start(int, const Point<double>& point, bool hover) {
  last_ = anchor_ = point;
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kMovePlane);
    HelperText::Get().ShowTemporary(kHelpMovePlane);
  } else {
    RememberShapes();
  }
}

void MoveSurfaceTracker::Track(int modifiers, const Point<double>& point) {
  constexpr double kDeadZone = 4;  // image units
  const Point<double> way = point - anchor_;
  // Either axis is enough: (4, -4) stays in the zone, (4.5, 0) leaves it. Once moving_ is set,
  // coming back into the zone still moves the plane.
  const bool leftZone = std::abs(way.x) > kDeadZone || std::abs(way.y) > kDeadZone;
  if (IsSamePoint(last_, point) || (!moving_ && !leftZone)) return;
  // Dropped here and not in Start, so that a mere click keeps the marquee.
  if (!moving_) DropMarquee();
  moving_ = true;
  Tracker::Track(modifiers, point);

  const SurfaceBoxList restored = RestoreShapes();
  Point<double> offset = GetPlaneOffset(point);
  // The offset is in plane coordinates, so Shift works along the plane's axes, not the screen's.
  if (modifiers & kShift) KeepLarger(offset.x, offset.y);
  const Transaction transaction(GetDocument());
  const SurfaceBox box =
      MakeBox(MoveSide(1, offset), MoveSide(7, offset), MoveSide(5, offset), MoveSide(3, offset));
  PlatformCursors::SetCursor(SetBox(box, restored) ? CursorID::kMovePlane : CursorID::kImpossible);
  last_ = point;
}

}  // namespace Calvora

/*
 * Drags one side of a plane. Start finds the handle under the press and a cursor for its
 * direction, and remembers the shapes. Each Track restores them, moves the chosen side together
 * with the sides that start on it, and shows the new size, which Finish replaces with the tool's
 * own text.
 */
#include "engine/tools/ResizeSurfaceTracker.h"

#include <array>

#include "engine/document/Transaction.h"
#include "engine/tools/HelperText.h"
#include "engine/tools/MeasureText.h"

namespace Calvora {

void ResizeSurfaceTracker::Start(int, const Point<double>& point, bool hover) {
  constexpr std::array kCursors{CursorID::kResizeHorizontal, CursorID::kResizeDown,
                                CursorID::kResizeVertical, CursorID::kResizeUp};
  last_ = anchor_ = point;
  handle_ = HitTestHandle(GetSurface(), point);
  // Opposite directions share a cursor: octants 1 and 5 both give index 1, kResizeDown.
  cursor_ = kCursors[GetOctant(point) % 4];
  if (hover) {
    PlatformCursors::SetCursor(cursor_);
    HelperText::Get().ShowTemporary(kHelpStretchPlane);
  } else {
    RememberShapes();
    DropMarquee();
  }
}

void ResizeSurfaceTracker::Track(int modifiers, const Point<double>& point) {
  if (IsSamePoint(last_, point)) return;
  Tracker::Track(modifiers, point);
  const SurfaceBoxList restored = RestoreShapes();

  // A side takes along the starts of the sides that cross it.
  const Point<double> way = GetPlaneOffset(point);
  // Sides 1 and 5 move only along the plane's y, the others only along its x, so a slanting drag
  // doesn't shift a side along itself.
  const Point<double> across =
      handle_ == 1 || handle_ == 5 ? Point<double>{0, way.y} : Point<double>{way.x, 0};
  const auto side = [&](NodeID id, bool moves) {
    return moves ? MoveSide(id, across) : GetPressBox().GetVanishRay(id);
  };
  const Transaction transaction(GetDocument());
  // Handle 1 moves rays 1, 7 and 3, and handle 7 moves rays 1, 7 and 5; handles 5 and 3 move just
  // their own ray, as no other ray starts there.
  const SurfaceBox box =
      MakeBox(side(1, handle_ == 1 || handle_ == 7), side(7, handle_ == 1 || handle_ == 7),
              side(5, handle_ == 5 || handle_ == 7), side(3, handle_ == 3 || handle_ == 1));
  PlatformCursors::SetCursor(SetBox(box, restored) ? cursor_ : CursorID::kImpossible);
  // Has to follow SetBox, since it measures the plane as it now is.
  ShowSurfaceSize(GetSurface());
  last_ = point;
}

void ResizeSurfaceTracker::Finish(int modifiers, const Point<double>& point) {
  ReshapeTracker::Finish(modifiers, point);
  HelperText::Get().Restore();
}

}  // namespace Calvora

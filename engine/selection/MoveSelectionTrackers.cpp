/*
 * Moves the floating copy or the source so that the grabbed place keeps its relation to the mouse
 * across planes. Start stores the selection and the grab, Track derives a new centre from them,
 * and EndDrag commits or records the result. Grab points are kept in picture coordinates and
 * mapped to the plane of the moment, while offsets belong to a plane and must be converted when it
 * changes. Floating selections need an open interactive gesture from Start to EndDrag.
 */
#include "engine/selection/MoveSelectionTrackers.h"

#include <utility>

#include "engine/geometry/PointTransfer.h"
#include "engine/tools/HelperText.h"

namespace Calvora {

namespace {

bool AreJoined(const Surface* a, const Surface* b) {
  return a->GetRelations() == b->GetRelations();
}

// Taken from the root, so planes with the same root get the same scale, and only a change to
// another network alters an offset.
Point<double> GetNetworkScale(const Surface* surface) {
  return surface->GetRelations()->GetRootSurface()->GetCenterScale();
}

}  // namespace

void MoveDuplicateTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kMoveDuplicate);
    const bool transforms = GetDocument().GetData().GetTool() == ToolID::kTransform;
    HelperText::Get().ShowTemporary(transforms ? kHelpMoveFloatingTransform : kHelpMoveFloating);
    return;
  }
  MarqueeModeManager& marquee = GetMarquee();
  GetFloating().BeginInteractive(FloatingChange::kMove, GetZoom());
  // BeginInteractive may open no gesture, and then no drag is begun either.
  if (!GetFloating().IsInteractive()) return;
  BeginDrag(modifiers, point);
  const Surface* current = marquee.GetSelection()->GetDestinationSurface();
  Surface* surface = SelectSurfaceAt(point, current);
  if (surface && surface != current && AreJoined(surface, current)) {
    SurfaceSelection carried = *marquee.GetSelection();
    carried.TransferToSurface(surface);
    GetFloating().UpdateFloating(carried);
  }
  // Read back from the manager and not from carried, since the update may have been refused.
  press_ = *marquee.GetSelection();
  grabPoint_ = point;
  // In plane units: a grab at (120, 80) with the centre at (100, 100) gives (20, -20). Track
  // subtracts this from the mouse to find the new centre.
  grabOffset_ = pressGrabOffset_ =
      MapPoint(point, press_->GetDestinationSurface()->GetImageToSurfaceMatrix(
                          press_->GetSourceSurface())) -
      press_->GetCenter();
}

void MoveDuplicateTracker::Track(int modifiers, const Point<double>& point) {
  if (!FollowMouse(modifiers, point) || !GetFloating().IsInteractive()) return;
  const Transaction transaction(GetDocument());
  SurfaceSelection moved = *GetMarquee().GetSelection();
  Surface* surface = SelectSurfaceAt(point, moved.GetDestinationSurface());
  // May change the plane, grabPoint_ and grabOffset_, so the mapping below is made after it.
  if (surface && surface != moved.GetDestinationSurface()) FollowToSurface(moved, surface, point);

  const Matrix3 toPlane =
      moved.GetDestinationSurface()->GetImageToSurfaceMatrix(moved.GetSourceSurface());
  Point<double> target = MapPoint(point, toPlane);
  if (modifiers & kShift) target = KeepStraight(target, MapPoint(grabPoint_, toPlane));
  const Point<double> now = moved.GetDestinationNetworkScale();
  const Point<double> then = press_->GetDestinationNetworkScale();
  // The offset follows the scale of the network. Grabbed 20 from the centre at scale 2, it is 30
  // at scale 3, so the centre lies 30 before the target.
  moved.SetCenter(target -
                  Point<double>{grabOffset_.x * now.x / then.x, grabOffset_.y * now.y / then.y});
  const bool accepted = GetFloating().UpdateFloating(moved);
  PlatformCursors::SetCursor(accepted ? CursorID::kMoveDuplicate : CursorID::kImpossible);
}

void MoveDuplicateTracker::FollowToSurface(SurfaceSelection& moved, Surface* surface,
                                           const Point<double>& point) {
  const Surface* former = moved.GetDestinationSurface();
  if (AreJoined(former, surface)) {
    // Crossing to a joined plane can turn an axis round. If just x differs, an offset of (20, 5)
    // becomes (-20, 5), and the same spot of the copy stays under the mouse.
    const SurfaceSelection::Mirror before = moved.GetCrossPlaneMirror();
    moved.SetDestinationSurface(surface);
    grabPoint_ = TransferPointToSurface(former, surface, grabPoint_);
    const SurfaceSelection::Mirror after = moved.GetCrossPlaneMirror();
    if (before.x != after.x) grabOffset_.x = -grabOffset_.x;
    if (before.y != after.y) grabOffset_.y = -grabOffset_.y;
    return;
  }
  // Planes that aren't joined have no common measure to carry the point over, so a straight move
  // starts again at the mouse.
  grabPoint_ = point;
  moved.SetDestinationSurface(surface);
  if (!moved.HasPixelRectClipboard()) return;
  // The picture lies on a plane of its own, which has just been made anew.
  Matrix3 toNewSource = Invert(moved.GetSourceSurfaceToImage());
  // Together the two matrices lead from the source plane at the press, through the picture, to the
  // new source plane.
  toNewSource.Multiply(press_->GetSourceSurfaceToImage());
  const Point<double> centre = press_->GetSourceCentre();
  // A perspective mapping can't take an offset by itself, so both ends are mapped and subtracted.
  // The offset from the press is used because the matrix starts from the plane of the press.
  grabOffset_ = MapPoint(centre + pressGrabOffset_, toNewSource) - MapPoint(centre, toNewSource);
}

void MoveDuplicateTracker::EndDrag() {
  const Transaction transaction(GetDocument());
  GetFloating().EndInteractive();
}

void MoveSourceTracker::Start(int modifiers, const Point<double>& point, bool hover) {
  if (hover) {
    PlatformCursors::SetCursor(CursorID::kMoveSource);
    HelperText::Get().ShowTemporary(kHelpMoveSelection);
    return;
  }
  MarqueeModeManager& marquee = GetMarquee();
  const bool isFloating = marquee.IsFloating();
  if (isFloating) {
    GetFloating().BeginInteractive(FloatingChange::kMove, GetZoom());
    if (!GetFloating().IsInteractive()) return;
  } else {
    // A plain marquee has no gesture to save it, as BeginInteractive does, so it is saved here.
    marquee.SaveSelection();
  }
  BeginDrag(modifiers, point);
  ShowEdges();

  SurfaceSelection selection = *marquee.GetSelection();
  Surface* surface = SelectSurfaceAt(point, selection.GetSourceSurface());
  const bool isCarried = surface && surface != selection.GetSourceSurface();
  if (isCarried) selection.MoveSourceToSurface(surface);
  // Kept in the picture, so it stays valid whichever plane the destination is on. It is taken
  // after the source has changed planes, from the centre it has there.
  pinned_ = MapPoint(selection.GetSourceCentre(), selection.GetSourceSurfaceToImage());
  if (isCarried && isFloating) {
    selection.MoveDestinationToSurface(surface);
    PinDestination(selection);
    GetFloating().UpdateFloating(selection);
  } else if (isCarried) {
    marquee.PutSelection(selection, true);
  }
  press_ = selection;
  grabPoint_ = point;
}

void MoveSourceTracker::PinDestination(SurfaceSelection& selection) const {
  selection.SetCenter(MapPoint(pinned_, selection.GetDestinationSurface()->GetImageToSurfaceMatrix(
                                            selection.GetSourceSurface())));
}

// Of the grabbed place from the source's centre, on the plane that the source has come to.
Point<double> MoveSourceTracker::GetGrabOffset(const SurfaceSelection& moved) const {
  // The destination matrix and centre enter here, so Track must pin the destination first. An
  // offset of 60 at scale 2 and network scale 1.5 is 60 / 3 = 20 on the source.
  if (moved.IsFloating()) {  // the grabbed place stays, and shows what the mouse points at
    const Point<double> offset =
        MapPoint(grabPoint_, Invert(moved.GetDestinationMatrix())) - moved.GetCenter();
    const Point<double> scale = moved.GetScale();
    const Point<double> network = moved.GetDestinationNetworkScale();
    return {offset.x / (scale.x * network.x), offset.y / (scale.y * network.y)};
  }
  const Surface* plane = press_->GetSourceSurface();
  Point<double> offset =
      MapPoint(grabPoint_, plane->GetImageToSurfaceMatrix(nullptr)) - press_->GetSourceCentre();
  // When width and height have changed places, so must the offset: (30, 10) becomes (10, 30).
  if (moved.HasSwappedSides() != press_->HasSwappedSides()) std::swap(offset.x, offset.y);
  const Point<double> then = GetNetworkScale(plane);
  const Point<double> now = GetNetworkScale(moved.GetSourceSurface());
  // Going from network scale 2 to 4, an offset of 30 becomes 30 * 2 / 4 = 15.
  return {offset.x * then.x / now.x, offset.y * then.y / now.y};
}

void MoveSourceTracker::Track(int modifiers, const Point<double>& point) {
  if (!FollowMouse(modifiers, point)) return;
  MarqueeModeManager& marquee = GetMarquee();
  // Stops if the selection is gone, or if it floats without an open gesture or the reverse, since
  // the update below relies on the two agreeing.
  if (!marquee.GetSelection() || marquee.IsFloating() != GetFloating().IsInteractive()) return;
  const Transaction transaction(GetDocument());
  SurfaceSelection moved = *marquee.GetSelection();
  Surface* former = moved.GetSourceSurface();
  Surface* surface = SelectSurfaceAt(point, former);
  if (surface && surface != former) {
    // Only the start of a straight move goes along. grabPoint_ stays as pressed, because
    // GetGrabOffset measures from it each time.
    anchor_ = AreJoined(former, surface) ? TransferPointToSurface(former, surface, anchor_) : point;
    moved.SetSourceSurface(surface);
  }

  if (moved.IsFloating()) PinDestination(moved);
  const Matrix3 toPlane = moved.GetSourceSurface()->GetImageToSurfaceMatrix(nullptr);
  Point<double> target = MapPoint(point, toPlane);
  if (modifiers & kShift) target = KeepStraight(target, MapPoint(anchor_, toPlane));
  moved.SetSourceCentre(target - GetGrabOffset(moved));

  // A floating selection is stamped anew within its gesture, while a plain marquee is just
  // installed.
  const bool accepted =
      moved.IsFloating() ? GetFloating().UpdateFloating(moved) : marquee.InstallSelection(moved);
  PlatformCursors::SetCursor(accepted ? CursorID::kMoveSource : CursorID::kImpossible);
}

// Ending the gesture records the floating change by itself, so RecordSelection is called for a
// plain marquee only.
void MoveSourceTracker::EndDrag() {
  MarqueeModeManager& marquee = GetMarquee();
  if (marquee.IsFloating()) {
    const Transaction transaction(GetDocument());
    GetFloating().EndInteractive();
  } else {
    marquee.RecordSelection(MarqueeModeManager::kMoved);
  }
}

}  // namespace Calvora

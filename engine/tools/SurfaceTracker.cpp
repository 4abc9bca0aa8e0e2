/*
 * Holds the shared steps of dragging a plane into another shape. The constructor keeps the box and
 * matrices at the press, and RememberShapes keeps the boxes of the whole network. During the drag
 * a tracker calls RestoreShapes, builds a box with MoveSide and MakeBox, and passes it to SetBox
 * with the restored list. Finish turns the remembered boxes into one undo step.
 */
#include "engine/tools/SurfaceTracker.h"

#include <utility>

namespace Calvora {

NodeID SurfaceTracker::HitTestHandle(const Surface& surface, const Point<double>& point) const {
  return SurfaceGeometry(&surface).HitTestHandle(point, GetView().GetZoom().x);
}

void SurfaceTracker::DropMarquee() const {
  if (MarqueeService* marquee = document_.GetData().GetMarquee()) marquee->Deselect(false);
}

// The matrices are read through the parameter, because surface_ is declared after them and isn't
// bound yet.
ReshapeTracker::ReshapeTracker(Document& document, Surface& surface, LayeredView& view)
    : SurfaceTracker(document, view),
      imageToSurface_(surface.GetImageToSurfaceMatrix(nullptr)),
      surfaceToImage_(surface.GetSurfaceToImageMatrix(nullptr)),
      surface_(surface),
      pressBox_(surface.GetBox()) {}

void ReshapeTracker::RememberShapes() { before_ = surface_.GetRelations()->GetBoxSnapshot(); }

SurfaceBoxList ReshapeTracker::RestoreShapes() const {
  // Needs a RememberShapes before it, as an empty before_ must not be dereferenced.
  return surface_.GetRelations()->ApplyBoxes(*before_);
}

bool ReshapeTracker::SetBox(const SurfaceBox& box, const SurfaceBoxList& restored) const {
  return GetPlanes().SetSurfaceBox(&surface_, box, restored);
}

void ReshapeTracker::Finish(int, const Point<double>& point) {
  last_ = point;
  // No step is written if nothing was remembered or if the plane is back in its press shape. The
  // exchange keeps a second Finish from adding another.
  if (!before_ || !pressBox_.IsDifferentFrom(surface_.GetBox())) return;
  GetDocument().GetData().GetUndoer().AddDeed(std::make_shared<EditSurfaceDeed>(
      GetDocument(), *std::exchange(before_, std::nullopt), surface_.GetRelations()));
}

Point<double> ReshapeTracker::GetPlaneOffset(const Point<double>& point) const {
  Point<double> from, to;
  // Both ends are transformed before subtracting, since in perspective the same image distance
  // means different plane distances from place to place.
  TransformPoint(anchor_, from, imageToSurface_);
  TransformPoint(point, to, imageToSurface_);
  return to - from;
}

VanishRay ReshapeTracker::MoveSide(NodeID side, const Point<double>& offset) const {
  // Starts from the press box each time, so offsets of 3 and then 5 leave the side at 5, not 8.
  VanishRay ray = pressBox_.GetVanishRay(side);
  ray.Translate(offset, imageToSurface_, surfaceToImage_);
  return ray;
}

SurfaceBox ReshapeTracker::MakeBox(const VanishRay& r1, const VanishRay& r7, const VanishRay& r5,
                                   const VanishRay& r3) const {
  const EVanishPoint cached = pressBox_.GetCachedVP();
  // The angle and the cached vanishing point are carried over, so the sides passed in must still
  // fit them.
  return {pressBox_.GetAngle(), cached, pressBox_.GetVPLocationCache(cached, true), r1, r7, r5, r3};
}

int ReshapeTracker::GetOctant(const Point<double>& point) const {
  const Quad& quad = pressBox_.GetQuad();
  // Corners 0 and 3 lie opposite each other: (0, 0) and (100, 60) give the middle (50, 30).
  return Calvora::GetOctant(point, (quad[0] + quad[3]) * 0.5);
}

}  // namespace Calvora

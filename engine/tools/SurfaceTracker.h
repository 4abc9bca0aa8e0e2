// What the trackers that make and change planes have in common.
#pragma once

#include <optional>

#include "engine/document/SurfaceDeeds.h"
#include "engine/geometry/SurfaceGeometry.h"
#include "engine/tools/LayeredView.h"
#include "engine/tools/PlatformCursors.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

class SurfaceTracker : public Tracker {
 protected:
  SurfaceTracker(Document& document, LayeredView& view) : Tracker(view), document_(document) {}

  Document& GetDocument() const { return document_; }
  SurfacesModeManager& GetPlanes() const { return *document_.GetData().GetSurfacesModeManager(); }

  // The handle of the plane at an image point, or kNoNode.
  NodeID HitTestHandle(const Surface& surface, const Point<double>& point) const;

  // Edits of planes end the marquee selection. Their undo step brings it back.
  void DropMarquee() const;

 private:
  Document& document_;
};

// Gives a plane another shape while the mouse is dragged, and the planes joined to it as well.
// Every move starts from the shapes at the press, so that errors don't add up and a place where the
// planes can't go is left without a trace. One undo step records the whole drag.
class ReshapeTracker : public SurfaceTracker {
 public:
  void Finish(int modifiers, const Point<double>& point) override;

 protected:
  ReshapeTracker(Document& document, Surface& surface, LayeredView& view);

  Surface& GetSurface() const { return surface_; }
  const SurfaceBox& GetPressBox() const { return pressBox_; }

  void RememberShapes();
  bool HasShapes() const { return before_.has_value(); }

  // Put the planes back to how they were at the press, then give this one a new shape. Nobody hears
  // of the first before the second. False when the planes can't follow.
  SurfaceBoxList RestoreShapes() const;
  bool SetBox(const SurfaceBox& box, const SurfaceBoxList& restored) const;

  // How far the mouse has come since the press, in plane coordinates.
  Point<double> GetPlaneOffset(const Point<double>& point) const;

  // Slides a side of the press box within the plane.
  VanishRay MoveSide(NodeID side, const Point<double>& offset) const;

  // The press box with other sides.
  SurfaceBox MakeBox(const VanishRay& r1, const VanishRay& r7, const VanishRay& r5,
                     const VanishRay& r3) const;

  // Seen from the plane's middle, in eighths of a turn, clockwise from the right.
  int GetOctant(const Point<double>& point) const;

  Matrix3 imageToSurface_;  // at the press, as the box
  Matrix3 surfaceToImage_;

 private:
  Surface& surface_;
  SurfaceBox pressBox_;
  std::optional<SurfaceBoxSnapshot> before_;
};

}  // namespace Calvora

// Move a selection in perspective, from plane to plane.
#pragma once

#include <optional>

#include "engine/selection/SelectionTracker.h"

namespace Calvora {

// Moves the floating copy. The place where it was grabbed stays under the mouse.
class MoveDuplicateTracker final : public SelectionTracker {
 public:
  MoveDuplicateTracker(Document& document, LayeredView& view) : SelectionTracker(document, view) {}
  ~MoveDuplicateTracker() override { EndUnfinishedDrag(); }

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  void EndDrag() override;
  void FollowToSurface(SurfaceSelection& moved, Surface* surface, const Point<double>& point);

  std::optional<SurfaceSelection> press_;  // the selection at the press
  Point<double> grabOffset_;               // of the grabbed place from the centre, on the plane
  Point<double> pressGrabOffset_;          // the same at the press
  Point<double> grabPoint_;  // the grabbed place at the press, carried along from plane to plane
};

// Moves the source: the marquee itself, or, of a floating selection, what it is filled with. That
// one stays in its place.
class MoveSourceTracker final : public SelectionTracker {
 public:
  MoveSourceTracker(Document& document, LayeredView& view) : SelectionTracker(document, view) {}
  ~MoveSourceTracker() override { EndUnfinishedDrag(); }

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  void EndDrag() override;
  void PinDestination(SurfaceSelection& selection) const;
  Point<double> GetGrabOffset(const SurfaceSelection& moved) const;

  std::optional<SurfaceSelection> press_;  // the selection at the press
  Point<double> grabPoint_;                // in the picture, as is the next
  Point<double> pinned_;                   // where a floating selection's centre stays
};

}  // namespace Calvora

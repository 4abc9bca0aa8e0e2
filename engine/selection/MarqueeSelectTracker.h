// Draws a new marquee on a plane. It lies in the plane's perspective, and goes over to a joined
// plane with the mouse.
#pragma once

#include "engine/selection/SelectionTracker.h"

namespace Calvora {

class MarqueeSelectTracker final : public SelectionTracker {
 public:
  MarqueeSelectTracker(Document& document, Surface* plane, LayeredView& view)
      : SelectionTracker(document, view), plane_(plane) {}
  ~MarqueeSelectTracker() override { EndUnfinishedDrag(); }

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;

 private:
  void EndDrag() override;
  void FollowToSurface(const Point<double>& point);
  void ShowSize(const Point<double>& corner) const;

  Surface* plane_;
};

}  // namespace Calvora

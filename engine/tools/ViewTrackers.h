// The tools that act on the view: hand, zoom and eyedropper.
#pragma once

#include <optional>

#include "engine/document/Document.h"
#include "engine/tools/Tracker.h"

namespace Calvora {

// Keeps the image point that was pressed under the mouse.
class HandTracker final : public Tracker {
 public:
  using Tracker::Tracker;

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int, const Point<double>&) override {}

 private:
  Point<double> pressOrigin_;  // the visible origin when the button went down
};

// A click zooms by one step, with Alt out; a drag zooms to the rectangle that it spans.
class ZoomTracker final : public Tracker {
 public:
  using Tracker::Tracker;

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;
  void Abort(int modifiers, const Point<double>& point) override;  // leaves the zoom as it was

 private:
  void DrawBand(const XYRect& band) const;
  void ZoomTo(const XYRect& rect) const;

  bool dragged_ = false;
  bool zoomOut_ = false;
};

// Gives the paint brush the colour under the mouse.
class EyedropperTracker final : public Tracker {
 public:
  EyedropperTracker(LayeredView& view, Document& document) : Tracker(view), document_(document) {}

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int, const Point<double>&) override {}

 private:
  Color PickColor(const Point<double>& point) const;

  Document& document_;
  std::optional<Point<double>> sampled_;
};

}  // namespace Calvora

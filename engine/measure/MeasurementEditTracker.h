// Makes a measurement, moves one of its ends, or all of it, while the mouse is dragged. The keys
// constrain an end: Shift keeps the length, Control turns in steps of 15 degrees, Alt stays on the
// line. All of it is also moved onto other planes, where it keeps its measures.
#pragma once

#include <memory>
#include <optional>

#include "engine/document/Document.h"
#include "engine/geometry/VanishGeometry.h"
#include "engine/measure/Measurement.h"
#include "engine/tools/Tracker.h"

namespace Calvora {

class MeasurementEditTracker final : public Tracker {
 public:
  // For a measurement that there is, or, with null, for a new one on the plane.
  MeasurementEditTracker(Document& document, LayeredView& view, Measurement* measurement,
                         Surface* plane);
  ~MeasurementEditTracker() override;

  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;

 private:
  // Of the whole measurement, along its plane's directions.
  struct Extent {
    VPMeasures toEnd0;  // from where it was grabbed
    VPMeasures toEnd1;  // from there
  };

  void ShowHint(int modifiers) const;
  void StartDrag(int modifiers);
  bool HasLeftDeadZone(const Point<double>& point) const;
  void Add(const Segment& ends);
  void MoveEnd(int modifiers, const Point<double>& point);
  void MoveWhole(int modifiers, const Point<double>& point);
  Surface* FindTarget(const Point<double>& point) const;

  Document& document_;
  Measurement* measurement_;  // null before a new one is made
  Surface* plane_;            // at the press
  Segment startEnds_;
  bool isNew_;
  int end_ = 1;                   // the one that is dragged; kNoEnd for the whole
  std::optional<Extent> extent_;  // none: its plane can't be measured, and it stays where it is
  bool copies_ = false;           // the drag leaves the measurement and moves a copy
  bool dragging_ = false;
  bool hidesAgain_ = false;  // measurements show only during the drag
  int lastModifiers_ = 0;
};

}  // namespace Calvora

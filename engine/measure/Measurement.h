// A straight segment between two points of the picture that lie on one plane. Length and angle are
// read in the plane's units whenever they are needed, and so follow every change of the plane.
#pragma once

#include "engine/geometry/Projective.h"
#include "engine/geometry/Selectable.h"
#include "engine/geometry/Surface.h"

namespace Calvora {

class Measurement final : public Selectable {
 public:
  Measurement(Surface* plane, const Point<double>& end0, const Point<double>& end1);  // selected

  Surface* GetSurface() const { return plane_; }
  const Segment& GetEnds() const { return ends_; }
  void SetEnds(const Point<double>& end0, const Point<double>& end1) { ends_ = {end0, end1}; }

  // Whether it is drawn and can be selected.
  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled) { enabled_ = enabled; }

 private:
  friend class MeasurementManager;  // moves it to another plane

  Surface* plane_;
  Segment ends_;
  bool enabled_ = true;
};

// Where a measurement was or shall be.
struct MeasurementState {
  Measurement* measurement;
  Surface* plane;
  Segment ends;
};

struct MeasurementChange {
  Measurement* measurement;
  Segment previousEnds;
};

}  // namespace Calvora

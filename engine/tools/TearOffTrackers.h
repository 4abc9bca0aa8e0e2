// The drags that tear a new plane off a side of another one. That side is the hinge of the two; the
// new plane stands at a right angle to its parent and follows the mouse. Brought back to the hinge,
// it is gone as if nothing had been dragged.
//
// The parent has two of the scene's three directions. One is the hinge's, the new plane has it too.
// The other direction of the new plane is the free one, that the parent lacks.
#pragma once

#include <memory>
#include <optional>

#include "engine/tools/SurfaceTracker.h"

namespace Calvora {

class TearOffTracker : public SurfaceTracker {
 public:
  void Start(int modifiers, const Point<double>& point, bool hover) override;
  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;

 protected:
  TearOffTracker(Document& document, Surface& parent, LayeredView& view, NodeID side);

  // The shape with the far side under the mouse. None when that is still on the handle that was
  // pressed on the hinge.
  virtual std::optional<SurfaceBox> MakeBox(const Point<double>& point) const = 0;

  // The far side runs beside the hinge. The two sides between start at either and run to where
  // `ends` says; spoofed when those are corners instead of a vanishing point.
  std::optional<SurfaceBox> JoinToHinge(const Segment& farSide, bool startAtHinge,
                                        const Segment& ends, bool spoofed) const;

  const SurfaceBox& GetParentBox() const { return parentBox_; }
  Surface* GetNewSurface() const { return surface_; }  // null while there is none

  // These stay as they were when the drag began.
  VanishRay hinge_;
  Point<double> hingeEnd_;  // its far corner
  EVanishPoint freeVP_;

 private:
  void AddSurface(const SurfaceBox& box);
  void RemoveSurface();
  void MeasureAngle();

  Surface& parent_;
  SurfaceBox parentBox_;
  std::shared_ptr<Deed> step_;
  Surface* surface_ = nullptr;
};

// Neither the hinge nor the free direction has a vanishing point.
class TearOffParallelSurfaceTracker final : public TearOffTracker {
 public:
  TearOffParallelSurfaceTracker(Document& document, Surface& parent, LayeredView& view, NodeID side)
      : TearOffTracker(document, parent, view, side) {}

 private:
  std::optional<SurfaceBox> MakeBox(const Point<double>& point) const override;
};

// One of the two has: the free direction, or the hinge.
class TearOffToVanishPointTracker final : public TearOffTracker {
 public:
  TearOffToVanishPointTracker(Document& document, Surface& parent, LayeredView& view, NodeID side,
                              bool free);

 private:
  std::optional<SurfaceBox> MakeBox(const Point<double>& point) const override;
  std::optional<SurfaceBox> MakeBoxTowardVP(const Point<double>& point) const;
  std::optional<SurfaceBox> MakeBoxAcrossHinge(const Point<double>& point) const;

  bool free_;
  Point<double> vp_;       // of the free direction
  Point<double> baseWay_;  // the direction in the picture that the new sides stand on
};

// Both have. The size of the new plane is shown.
class TearOffTo2VanishPointsTracker final : public TearOffTracker {
 public:
  TearOffTo2VanishPointsTracker(Document& document, Surface& parent, LayeredView& view,
                                NodeID side);

  void Track(int modifiers, const Point<double>& point) override;
  void Finish(int modifiers, const Point<double>& point) override;

 private:
  std::optional<SurfaceBox> MakeBox(const Point<double>& point) const override;

  Point<double> vp_;  // of the free direction
};

// Where the direction that a plane lacks vanishes, for planes torn off it.
Point<double> LocateFreeVP(const Surface& parent, EVanishPoint vanish);

}  // namespace Calvora

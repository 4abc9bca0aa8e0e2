// What is measured on one plane, and its place in the reconstructed scene. Built once for a state
// of the plane's network, which owns it and throws it away with the next change.
//
// The root plane's corner 0 is the scene's origin, its directions are two of the axes, and lengths
// are in pixels of its measure line. A torn-off plane is laid against its parent along their
// hinge, so that one unit is the same true length on every plane.
#pragma once

#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "engine/geometry/VanishGeometry.h"

namespace Calvora {

class Surface;
class SurfaceRelationsProjectionData;

class SurfaceProjectionData {
 public:
  // The unit of the measuring operations.
  enum UnitScale { kGridUnits = 0, kMeasurementUnits = 1, kMeasureLinePixels = 2 };

  using GridLines = std::map<EVanishPoint, std::vector<Segment>>;

  // network is the data that this one becomes a part of.
  SurfaceProjectionData(const Surface* surface, SurfaceRelationsProjectionData& network);

  VPMeasures MeasureAlongVPs(const Point<double>& from, const Point<double>& to, int unitScale,
                             bool isSigned) const;
  double MeasureAngle(const Point<double>& from, const Point<double>& to) const;
  Point<double> PointFromVPMeasures(const Point<double>& start, const VPMeasures& measures,
                                    int unitScale) const;
  Point<double> PointFromAngleAndLength(const Point<double>& start, double angle, double length,
                                        int unitScale) const;

  // For each of the plane's vanishing points the lines that cross its direction, one at every grid
  // step. None along a side of 5000 steps or more.
  const GridLines& GetGridLines() const;

  // The sides by which this plane meets its enabled children, earlier children first.
  std::vector<NodeID> GetChildSides() const;

  // The same, followed by the side by which it meets its parent.
  std::vector<NodeID> GetHingeSides() const;

  VanishGeometry geometry;  // the measure line starts at the hinge, or at a root's corner 0
  bool valid = false;       // when not, nothing below but the scales may be used
  std::map<EVanishPoint, double> unitLengths;  // of the plane's sides, in measure line pixels
  double gridScale;                            // a grid step in measure line pixels
  double measureScale;                         // the measure length in measure line pixels
  PlaneCorners corners{};

  // The box angle at which a torn-off plane would lie flat over its parent, and which way the
  // plane turns from there when its box angle grows.
  double hingeAngle = 0;
  bool perpendicularOrientation = false;

 private:
  // How one plane meets another: the side of either.
  struct Hinge {
    const Surface* parent;
    NodeID parentSide;
    NodeID side;
  };
  struct ChildSide {
    const Surface* child;
    NodeID side;
    NodeID childSide;
  };

  void AdoptParentScales(const SurfaceProjectionData& parent, const Hinge& hinge);
  void MeasureSides(NodeID hingeSide);
  void PlaceRootCorners();
  void PlaceTornOffCorners(const SurfaceProjectionData& parent, const Hinge& hinge);
  double MeasureTurn(const Hinge& hinge);
  const std::vector<ChildSide>& CacheChildSides() const;
  std::vector<Segment> MakeGridLines(EVanishPoint vanish) const;
  VanishRay GetSideOfHingeClass(EVanishPoint vanish) const;
  double GetScale(int unitScale) const;

  const Surface* surface_;
  SurfaceRelationsProjectionData& network_;
  bool hingeIsPrimary_ = true;
  mutable std::optional<GridLines> gridLines_;
  mutable std::optional<std::vector<ChildSide>> childSides_;
};

// Moves the plane's measure line to start at the hinge with its parent, or at a root's corner 0.
// Returns the moved line.
Segment AnchorMeasureLine(const Surface* surface, MeasureLineMap& lines);

// Whether the three vanishing points turn clockwise on screen: a's two, and a's third as b has it.
bool IsVPTrianglePositive(const SurfaceBox& a, const SurfaceBox& b);

}  // namespace Calvora

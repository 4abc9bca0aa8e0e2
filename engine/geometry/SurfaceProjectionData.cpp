/*
 * Works out how a plane measures: its scales, the lengths of its sides on its vanishing line, its
 * corners in space and its grid. A root starts from the network's scales. A torn-off plane asks
 * the network for its parent's data, takes scales and the hinge's start from it, measures its own
 * sides, and then swings its free side about the hinge; this last step reads what the two before
 * it have set. Grid lines and child sides are made at the first request and kept. The measuring
 * methods hand this plane's box, geometry and scale to free functions.
 */
#include "engine/geometry/SurfaceProjectionData.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

using std::numbers::pi;
// A direction that would need this many steps or more gets no grid lines at all.
constexpr double kMostGridSteps = 5000;

Segment GetSideSegment(const SurfaceBox& box, NodeID side) {
  return {box.GetVanishRay(side).origin, box.GetSideEndPoint(side)};
}

double GetLength(const Segment& segment) { return Distance(segment.first, segment.second); }

}  // namespace

SurfaceProjectionData::SurfaceProjectionData(const Surface* surface,
                                             SurfaceRelationsProjectionData& network)
    : gridScale(network.gridSize),
      measureScale(network.measureLength),
      surface_(surface),
      network_(network) {
  // With a single known vanishing point nothing is measured, and the scales stay those of the
  // network.
  if (surface->GetRelations()->GetKnownVPCount() == 1) return;
  const SurfaceBox& box = surface->GetBox();
  valid = ComputeVanishGeometry(network.centre, box, geometry);
  // Moves the measuring line in place, so it has to come before anything is projected onto that
  // line.
  AnchorMeasureLine(surface, geometry.lines);

  const Surface* parent = surface->GetParent();
  if (!parent) {
    if (!valid) return;
    // A root has no hinge, so side 1 stands in for it.
    MeasureSides(1);
    PlaceRootCorners();
    return;
  }
  const SidePair sides = FindCommonRayForSurfaces(parent, surface);
  const Hinge hinge{parent, sides.first, sides.second};
  const SurfaceProjectionData& parentData = network.GetProjectionData(parent);
  // Done even if this plane's own geometry is not valid, so that its scales still follow the
  // parent's.
  if (parentData.valid) AdoptParentScales(parentData, hinge);
  if (!valid) return;
  MeasureSides(hinge.side);
  if (parentData.valid) PlaceTornOffCorners(parentData, hinge);
}

// The parent's hinge side, measured on this plane's line, tells how long the parent's units are
// there. It also tells where on that side this plane begins.
void SurfaceProjectionData::AdoptParentScales(const SurfaceProjectionData& parent,
                                              const Hinge& hinge) {
  const SurfaceBox& box = surface_->GetBox();
  const SurfaceBox& parentBox = hinge.parent->GetBox();
  const VanishRay parentRay = parentBox.GetVanishRay(hinge.parentSide);
  const VanishRay ray = box.GetVanishRay(hinge.side);
  const LineID line = box.GetVanishLineID();
  const Segment& measureLine = geometry.lines[line];
  const Point<double> measurePoint =
      GetMeasurePointForVP(line, geometry.points[line].measurePoints, parentRay.vanishPoint);

  const Segment parentSide = ProjectSegmentOntoLine(measureLine, measurePoint,
                                                    GetSideSegment(parentBox, hinge.parentSide));
  // The same side measured on both planes' lines. If the parent has 200 for it and this plane's
  // line shows 100, the ratio is 0.5, and a parent grid scale of 20 becomes 10 here.
  const double ratio = GetLength(parentSide) / parent.unitLengths.at(parentRay.vanishPoint);
  gridScale = ratio * parent.gridScale;
  measureScale = ratio * parent.measureScale;

  const Segment side =
      ProjectSegmentOntoLine(measureLine, measurePoint, GetSideSegment(box, hinge.side));
  // The gap between the two starts, turned from lengths on the line into units in space: a gap of
  // 30 with a measureLength of 100 and a measureScale of 50 gives 60. It needs the measureScale
  // that was set just above.
  double offset = Distance(side.first, parentSide.first) * network_.measureLength / measureScale;
  // A start farther from the shared vanishing point than the parent's lies before it, so the move
  // goes away from the parent's end.
  if (Distance(ray.end, ray.origin) > Distance(parentRay.end, parentRay.origin)) offset = -offset;
  XYZPoint::GetByOriginRay(corners, hinge.side) =
      MoveXYZTowards(XYZPoint::GetByOriginRay(parent.corners, hinge.parentSide),
                     XYZPoint::GetByEndRay(parent.corners, hinge.parentSide), offset);
}

// Of the two sides that run to a vanishing point, the one that starts where the hinge does.
VanishRay SurfaceProjectionData::GetSideOfHingeClass(EVanishPoint vanish) const {
  return surface_->GetBox().GetVanishRayForVP(hingeIsPrimary_ ? 0 : 1, vanish);
}

void SurfaceProjectionData::MeasureSides(NodeID hingeSide) {
  const SurfaceBox& box = surface_->GetBox();
  // Set before the loop, because GetSideOfHingeClass reads it there and later for the grid lines.
  hingeIsPrimary_ = VanishRay::IsPrimary(hingeSide);
  const LineID line = box.GetVanishLineID();
  for (const EVanishPoint vanish : box.GetVPSet()) {
    const Point<double> measurePoint =
        GetMeasurePointForVP(line, geometry.points[line].measurePoints, vanish);
    // Stored as lengths on the vanishing line, without a scale. Those who need units in space
    // multiply by measureLength / measureScale.
    unitLengths[vanish] = GetLength(ProjectSegmentOntoLine(
        geometry.lines[line], measurePoint, GetSideSegment(box, GetSideOfHingeClass(vanish).side)));
  }
}

void SurfaceProjectionData::PlaceRootCorners() {
  const auto [a, b] = surface_->GetBox().GetVPs();
  // This is 1 for a root, whose measureScale starts out as the network's measureLength.
  const double factor = network_.measureLength / measureScale;
  // Corner 0 stays put. Corners 1 and 3 lie at the far end along side 1, corners 2 and 3 along
  // side 7, so corner 3 moves in both directions. Lengths of 200 and 100 shift it by -200 and
  // -100.
  for (const int corner : {1, 3}) corners[corner].GetByVP(a) -= unitLengths[a] * factor;
  for (const int corner : {2, 3}) corners[corner].GetByVP(b) -= unitLengths[b] * factor;
}

// Lays the free side flat over the parent and turns it about the hinge.
void SurfaceProjectionData::PlaceTornOffCorners(const SurfaceProjectionData& parent,
                                                const Hinge& hinge) {
  const SurfaceBox& box = surface_->GetBox();
  const double factor = network_.measureLength / measureScale;
  const NodeID opposite = VanishRay::GetOppositeID(hinge.side);
  // AdoptParentScales has put this corner in place; the other three are derived from it here.
  const XYZPoint origin = XYZPoint::GetByOriginRay(corners, hinge.side);
  const double hingeLength = unitLengths.at(box.GetVanishRay(hinge.side).vanishPoint) * factor;
  const XYZPoint parentOrigin = XYZPoint::GetByOriginRay(parent.corners, hinge.parentSide);
  const XYZPoint parentEnd = XYZPoint::GetByEndRay(parent.corners, hinge.parentSide);
  const XYZPoint along = parentEnd - parentOrigin;
  // The hinge runs in the direction of the parent's side but has this plane's own length.
  const XYZPoint end = origin + along * (hingeLength / along.GetLength());
  XYZPoint::GetByEndRay(corners, hinge.side) = end;

  // Leads from the hinge's start to the parent's opposite side, so it gives the direction in which
  // the plane would lie flat over the parent.
  const XYZPoint across =
      XYZPoint::GetByOriginRay(parent.corners, VanishRay::GetOppositeID(hinge.parentSide)) -
      parentOrigin;
  const NodeID crossSide = VanishRay::GetCrossPrimaryID(hinge.side);
  const double width = unitLengths.at(box.GetVanishRay(crossSide).vanishPoint) * factor;
  // The parent's direction with the width of this plane.
  const XYZPoint reach = across * (width / across.GetLength());
  const double turn = MeasureTurn(hinge);
  // Both free corners turn about the same axis by the same angle, so the side between them stays
  // parallel to the hinge.
  XYZPoint::GetByOriginRay(corners, opposite) =
      RotateXYZAboutAxis(origin + reach, turn, end, origin);
  XYZPoint::GetByEndRay(corners, opposite) = RotateXYZAboutAxis(end + reach, turn, end, origin);
}

// The turn about the hinge, in radians, that leads from flat over the parent to where the plane is.
double SurfaceProjectionData::MeasureTurn(const Hinge& hinge) {
  const SurfaceBox& parentBox = hinge.parent->GetBox();
  Point<double> parentCorner;
  const SurfaceBox perpendicular = GetPerpendicularBoxForMeasure(surface_, parentCorner);
  VanishGeometry across;
  ComputeVanishGeometry(network_.centre, perpendicular, across);
  // Anchored before the angle is measured, as MeasureAngle is given these lines within the
  // geometry.
  AnchorVanishLine(perpendicular, across.lines, parentCorner);

  const Quad& quad = perpendicular.GetQuad();
  perpendicularOrientation = IsPositiveOrientation(quad[0], quad[1], quad[3]);
  // The direction in which the parent itself leaves the hinge, seen on the perpendicular plane.
  // The turn is counted from there.
  hingeAngle = Calvora::MeasureAngle(
      perpendicular, across, parentBox.GetVanishRay(hinge.parentSide).origin,
      parentBox.GetVanishRay(VanishRay::GetOppositeID(hinge.parentSide)).origin);

  EVanishPoint other;
  bool dir;
  GetOtherVPAndDir(perpendicular.GetVanishRay(1), perpendicular.GetVanishRay(7), other, dir);
  // An angle of 120 with the parent at 30 leaves a turn of 90 degrees, or pi / 2 if no sign
  // changes.
  double turn = surface_->GetBox().GetAngle() - hingeAngle;
  // The sense of the angle depends on how the perpendicular plane is oriented and on how the
  // vanishing points lie. Each test may reverse the turn, and two reversals cancel out.
  if (perpendicularOrientation == dir) turn = -turn;
  if (IsVPTrianglePositive(perpendicular, parentBox)) turn = -turn;
  return pi * WholeTurn(turn) / 180;
}

double SurfaceProjectionData::GetScale(int unitScale) const {
  // Any other unit leaves lengths unscaled.
  return unitScale == kGridUnits ? gridScale : unitScale == kMeasurementUnits ? measureScale : 1;
}

VPMeasures SurfaceProjectionData::MeasureAlongVPs(const Point<double>& from,
                                                  const Point<double>& to, int unitScale,
                                                  bool isSigned) const {
  return Calvora::MeasureAlongVPs(surface_->GetBox(), geometry, from, to, GetScale(unitScale),
                                  isSigned);
}

double SurfaceProjectionData::MeasureAngle(const Point<double>& from,
                                           const Point<double>& to) const {
  return Calvora::MeasureAngle(surface_->GetBox(), geometry, from, to);
}

Point<double> SurfaceProjectionData::PointFromVPMeasures(const Point<double>& start,
                                                         const VPMeasures& measures,
                                                         int unitScale) const {
  return Calvora::PointFromVPMeasures(surface_->GetBox(), geometry, start, measures,
                                      GetScale(unitScale));
}

Point<double> SurfaceProjectionData::PointFromAngleAndLength(const Point<double>& start,
                                                             double angle, double length,
                                                             int unitScale) const {
  return Calvora::PointFromAngleAndLength(surface_->GetBox(), geometry, start, angle, length,
                                          GetScale(unitScale));
}

const SurfaceProjectionData::GridLines& SurfaceProjectionData::GetGridLines() const {
  if (!gridLines_) {
    GridLines lines;
    if (valid) {
      for (const EVanishPoint vanish : surface_->GetBox().GetVPSet()) {
        lines[vanish] = MakeGridLines(vanish);
      }
    }
    // Kept even when empty, so a plane without valid geometry is not worked out again at each
    // call.
    gridLines_ = std::move(lines);
  }
  return *gridLines_;
}

std::vector<Segment> SurfaceProjectionData::MakeGridLines(EVanishPoint vanish) const {
  const double length = unitLengths.at(vanish);
  // Put as a negation so that NaN is refused too. A length of 1000 with a scale of 0.1 would take
  // 10000 steps and gets no lines.
  if (!(length > 0 && gridScale > 0 && length / gridScale < kMostGridSteps)) return {};
  const SurfaceBox& box = surface_->GetBox();
  const VanishRay ray = GetSideOfHingeClass(vanish);
  const Segment side = GetSideSegment(box, ray.side);
  const Segment opposite = GetSideSegment(box, ray.GetOppositeID());
  // Lines that divide this side run to the other vanishing point.
  const Point<double> toward =
      box.GetVPLocationCache(GetOtherVPInSet(box.GetVPSet(), vanish), false);
  const LineID line = box.GetVanishLineID();
  const Point<double> measurePoint =
      GetMeasurePointForVP(line, geometry.points[line].measurePoints, vanish);
  const Segment cast = ProjectSegmentOntoLine(geometry.lines[line], measurePoint, side);

  std::vector<Segment> lines;
  // Counts from the far end of the side back to its start: a length of 100 with a scale of 30
  // gives lines at 100, 70, 40 and 10. There is no line at 0.
  for (double t = length; t > 0; t -= gridScale) {
    const Point<double> step = cast.first + (cast.second - cast.first) * (t / length);
    // Equal steps on the measuring line, carried back to the side through the measure point, give
    // the spacing in perspective.
    Segment gridLine{MeetingPoint(side, {measurePoint, step}), toward};
    // Cuts the line to the part between the two opposite sides.
    IntersectLineWithLines(gridLine, side, opposite);
    lines.push_back(gridLine);
  }
  return lines;
}

const std::vector<SurfaceProjectionData::ChildSide>& SurfaceProjectionData::CacheChildSides()
    const {
  if (!childSides_) {
    std::vector<ChildSide> sides;
    for (const Surface* child : surface_->GetChildren(true)) {
      // The first side of the pair is this plane's, the second the child's.
      const SidePair pair = FindCommonRayForSurfaces(surface_, child);
      sides.push_back({child, pair.first, pair.second});
    }
    childSides_ = std::move(sides);
  }
  return *childSides_;
}

std::vector<NodeID> SurfaceProjectionData::GetChildSides() const {
  std::vector<NodeID> sides;
  for (const ChildSide& child : CacheChildSides()) sides.push_back(child.side);
  return sides;
}

std::vector<NodeID> SurfaceProjectionData::GetHingeSides() const {
  std::vector<NodeID> sides = GetChildSides();
  if (const Surface* parent = surface_->GetParent()) {
    // The side towards the parent comes from the parent's own list, so a plane that is missing
    // there adds none.
    for (const ChildSide& child : network_.GetProjectionData(parent).CacheChildSides()) {
      if (child.child == surface_) sides.push_back(child.childSide);
    }
  }
  return sides;
}

Segment AnchorMeasureLine(const Surface* surface, MeasureLineMap& lines) {
  const SurfaceBox& box = surface->GetBox();
  const Surface* parent = surface->GetParent();
  // A child's line is anchored at the start of the parent's hinge side, not of its own. A root
  // uses its corner 0.
  const Point<double> hinge =
      parent ? parent->GetBox().GetVanishRay(FindCommonRayForSurfaces(parent, surface).first).origin
             : box.GetVanishRay(1).origin;
  AnchorVanishLine(box, lines, hinge);
  return lines[box.GetVanishLineID()];
}

bool IsVPTrianglePositive(const SurfaceBox& a, const SurfaceBox& b) {
  std::array<Point<double>, 3> locations;
  const auto [first, second] = a.GetVPs();
  const EVanishPoint third = a.GetThirdVP();
  locations[first] = a.GetVPLocationCache(first, false);
  locations[second] = a.GetVPLocationCache(second, false);
  // The third point has to come from b, which must use it, or the lookup throws. Places go by the
  // number of the vanishing point, so the result does not depend on which side runs where.
  locations[third] = b.GetVPLocationCache(third, false);
  return IsPositiveOrientation(locations[0], locations[1], locations[2]);
}

}  // namespace Calvora

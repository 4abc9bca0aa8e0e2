// The parts of a selection on the planes that it covers, and what follows from them.
#include <algorithm>
#include <array>
#include <cmath>

#include "engine/geometry/Lines.h"
#include "engine/geometry/PointTransfer.h"
#include "engine/geometry/Polygons.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/selection/SurfaceSelection.h"

namespace Calvora {

namespace {

// The corners where each side of a Quad starts and ends on the way round, and its NodeID.
struct QuadSide {
  int from;
  int to;
  NodeID side;
};
// Sides have the odd nodes, and the corner where a side starts has the node before it: 0, 2, 4 and
// 6 for corners 0, 1, 3 and 2. AddPieceHandles relies on this.
constexpr std::array<QuadSide, 4> kSides{{{0, 1, 1}, {1, 3, 3}, {3, 2, 5}, {2, 0, 7}}};

// Corners 3 and 2 change places, or the polygon would cross itself.
Polygon ToPolygon(const Quad& q) { return {q[0], q[1], q[3], q[2]}; }

XYRect GetBounds(const Polygon& polygon) {
  XYRect bounds;
  GetPointListBounds(bounds, polygon);
  return bounds;
}

XYRect GetBounds(const Quad& quad) {
  XYRect bounds;
  Quad::GetBounds(bounds, quad);
  return bounds;
}

// A selection that merely touches a plane's edge leaves a strip without width or height, which is
// no piece.
bool HasArea(const Polygon& polygon) {
  const XYRect bounds = GetBounds(polygon);
  return bounds.width > 0 && bounds.height > 0;
}

template <class Shape>
Shape MapOnto(const Surface& plane, const Shape& shape) {
  Shape mapped;
  const Matrix3 matrix = plane.GetImageToSurfaceMatrix(nullptr);
  if constexpr (std::is_same_v<Shape, Quad>) {
    TransformQuad(shape, mapped, matrix);
  } else {
    TransformPoint(shape, mapped, matrix);
  }
  return mapped;
}

// Pushes the sides along which the plane meets no other far out: there the selection may go on.
void ExtendFreeSides(const Surface& plane, Quad& quad) {
  // Counted in the units of the quad that is passed: plane units from GetPiecePolygon, picture
  // pixels from AddPieceHandles.
  constexpr double kFar = 999;
  std::array<bool, kNoNode> meets{};
  for (const NodeID side : plane.GetRelations()
                               ->GetRelationsProjectionData()
                               .GetProjectionData(&plane)
                               .GetHingeSides()) {
    meets[side] = true;
  }
  // Moves a corner outward along its line from the other one, which keeps the direction of that
  // side: at a length of 100 the factor is 10.99, and the corner ends 1099 away. The two corners
  // must not coincide, as the length is a divisor.
  const auto push = [&](int corner, int away) {
    const Point<double> way = quad[corner] - quad[away];
    const double length = std::hypot(way.x, way.y);
    quad[corner] = quad[away] + way * ((length + kFar) / length);
  };
  for (const auto& [from, to, side] : kSides) {
    if (meets[side]) continue;
    // For the side from 0 to 1, corner 0 moves away from corner 2 and corner 1 away from corner 3,
    // so the whole side shifts outward.
    push(from, 3 - to);  // its neighbour beyond the side: across from the other end
    push(to, 3 - from);
  }
}

// What was copied off a plane lies on it whole, whatever the options.
bool IsPastedInPlace(const SurfaceSelection& selection) {
  const Surface* destination = selection.GetDestinationSurface();
  return selection.GetClipboard() && destination &&
         selection.GetContentImage()->GetName() == u"clip" &&
         selection.GetSourceSurface() == destination &&
         selection.GetClipboard()->GetSurface() == destination;
}

// Walks the tree of joined planes from the selection's own, and cuts a piece on each.
class PieceCutter {
 public:
  // The walk moves its own copy from plane to plane, and the selection passed in stays as it is.
  // For the source side the copy gives up its destination, so IsPastedInPlace is false for it and
  // the options for clipping apply.
  PieceCutter(const SurfaceSelection& selection, bool fullImage, bool sourceSide)
      : selection_(selection),
        fullImage_(fullImage),
        isSource_(sourceSide || !selection.IsFloating()),
        work_(selection) {
    if (isSource_) work_.SetDestinationSurface(nullptr);
  }

  // staysVisible: a selection that would be cut away altogether is left whole.
  std::vector<SelectionPiece> Cut(bool staysVisible) {
    // The centre is followed in the full picture, whatever fullImage says, because it is carried
    // from plane to plane there.
    Surface* plane = isSource_ ? selection_.GetSourceSurface() : selection_.GetDestinationSurface();
    Point<double> centre;
    if (isSource_) {
      TransformPoint(work_.GetSourceCentre(), centre, work_.GetSourceSurfaceToImage());
    } else {
      TransformPoint(work_.GetCenter(), centre, work_.GetDestinationMatrix());
    }
    // The result is not needed: even if nothing lies on this plane, the neighbours may still hold
    // a part.
    AddPiece(plane, centre);
    const Quad planeOutline = GetPlaneOutline(*plane);
    // Both outlines are taken before the walk, after which the copy may stand on another plane.
    // The piece that is left whole below needs them as they are here.
    const Quad outline = GetOutline(fullImage_);
    const auto isOutside = [&](const Point<double>& corner) {
      return !IsPointInQuad(planeOutline, corner);
    };
    // While all four corners lie within the plane, no neighbour has to be searched.
    if (selection_.GetMultiSurface() && std::ranges::any_of(outline.corners, isOutside)) {
      AddChildPieces(plane, centre);
      AddParentPieces(plane, centre);
    }
    if (pieces_.empty() && (staysVisible || !selection_.GetClipToSurface())) {
      pieces_.push_back({plane, centre, planeOutline, outline, ToPolygon(outline)});
    }
    // Hands over the list, so a cutter serves for one call.
    return std::move(pieces_);
  }

 private:
  Quad GetOutline(bool fullImage) const {
    return isSource_ ? work_.GetSourceQuad(fullImage) : work_.GetDestinationQuad(fullImage);
  }

  Quad GetPlaneOutline(const Surface& plane) const {
    Quad outline = plane.GetBox().GetQuad();
    if (!fullImage_) work_.GetContentImage()->ScaleQuad(outline);
    return outline;
  }

  // The selection as it stands on the plane. False when nothing of it lies there.
  bool AddPiece(Surface* plane, const Point<double>& centre) {
    Polygon polygon = GetPiecePolygon(*plane);
    if (!HasArea(polygon)) return false;
    pieces_.push_back(
        {plane, centre, GetPlaneOutline(*plane), GetOutline(fullImage_), std::move(polygon)});
    return true;
  }

  Polygon GetPiecePolygon(const Surface& plane) const {
    const Quad outline = GetOutline(true);
    Polygon polygon = ToPolygon(outline);
    const bool clips = selection_.GetClipToSurface();
    if (!IsPastedInPlace(work_) && (clips || selection_.GetMultiSurface())) {
      // The cut is made in plane units, where the plane is an upright rectangle. If it spans 0 to
      // 100 and the selection 80 to 130, 80 to 100 remains, and a joined plane can take the rest.
      // With clipping off and no plane joined there, the edge first moves out to 1099 and the
      // selection stays whole.
      Quad planeQuad = MapOnto(plane, plane.GetBox().GetQuad());
      if (!clips) ExtendFreeSides(plane, planeQuad);
      const XYRect planeRect = GetBounds(planeQuad);
      const Quad mapped = MapOnto(plane, outline);
      // An empty polygon tells AddPiece that nothing lies here.
      if (!Overlap(planeRect, GetBounds(mapped))) return {};
      TransformPolygon(ClipPolygonToRect(planeRect, ToPolygon(mapped)), polygon,
                       plane.GetSurfaceToImageMatrix(nullptr));
    }
    // Scaled only at the end, since the matrices used above belong to the full picture.
    if (!fullImage_) work_.GetContentImage()->ScalePoints(polygon);
    return polygon;
  }

  // Moves the selection over to a joined plane. The centre becomes the one there.
  bool AddNeighbourPiece(const Surface* from, Surface* to, Point<double>& centre) {
    // The centre is updated even if no piece results, and AddParentPieces goes on from it.
    centre = TransferPointToSurfaceByMeasure(from, to, centre);
    Point<double> onPlane;
    if (isSource_) {
      // The copy has to stand on the new plane, with its centre in that plane's units, before
      // AddPiece measures its outline. Since both are set anew for each neighbour, the walk need
      // not put the copy back when it returns from a branch.
      work_.SetSourceSurface(to);
      TransformPoint(centre, onPlane, to->GetImageToSurfaceMatrix(nullptr));
      work_.SetSourceCentre(onPlane);
    } else {
      work_.SetDestinationSurface(to);
      TransformPoint(centre, onPlane, to->GetImageToSurfaceMatrix(selection_.GetSourceSurface()));
      work_.SetCenter(onPlane);
    }
    return AddPiece(to, centre);
  }

  void AddNeighbourTree(const Surface* from, Surface* to, Point<double> centre) {
    // A branch ends at the first plane that holds nothing. The centre is passed by value, so that
    // each sibling starts from the one on their common parent.
    if (AddNeighbourPiece(from, to, centre)) AddChildPieces(to, centre);
  }

  void AddChildPieces(const Surface* plane, const Point<double>& centre) {
    for (Surface* child : plane->GetChildren(true)) AddNeighbourTree(plane, child, centre);
  }

  void AddParentPieces(const Surface* plane, Point<double> centre) {
    Surface* parent = plane->GetParent();
    if (!parent) return;
    if (AddNeighbourPiece(plane, parent, centre)) {
      for (Surface* child : parent->GetChildren(true)) {
        // The plane that the walk came from has been dealt with, and would otherwise be added
        // twice.
        if (child != plane) AddNeighbourTree(parent, child, centre);
      }
    }
    // Goes on upward even if the parent held nothing, and ends at the plane without a parent.
    AddParentPieces(parent, centre);
  }

  const SurfaceSelection& selection_;
  bool fullImage_;
  bool isSource_;
  SurfaceSelection work_;  // stands on the plane that is looked at
  std::vector<SelectionPiece> pieces_;
};

// Whether an edge of a piece lies on the selection's own outline rather than on a plane's edge.
bool IsOnOutline(const Quad& outline, const Segment& edge) {
  constexpr double kTolerance = 0.0001;
  return std::ranges::any_of(kSides, [&](const QuadSide& side) {
    const Segment along{outline[side.from], outline[side.to]};
    Point<double> meeting;
    // Tests whether the edge, extended as a line, passes through the corner where the side starts,
    // so a side cut short still counts. For a side from (0,0) to (100,0), an edge from (40,0) to
    // (70,0) meets the perpendicular x = 0 at the corner itself. A cut at x = 40 never meets that
    // one, and misses the other corners of a selection 50 high by 50 or 60.
    return IntersectLines(edge, GetPerpendicularThrough(along.first, along), meeting) &&
           Distance(meeting, along.first) < kTolerance;
  });
}

// Half way along a side of the selection, measured on the plane.
Point<double> GetPerspectiveMidpoint(const Surface& plane, const Point<double>& a,
                                     const Point<double>& b) {
  // Averaged on the plane because perspective shrinks the farther half of a side, so the middle in
  // the picture would be off.
  const Point<double> middle = (MapOnto(plane, a) + MapOnto(plane, b)) * 0.5;
  Point<double> point;
  TransformPoint(middle, point, plane.GetSurfaceToImageMatrix(nullptr));
  return point;
}

// Adds those handles of the piece's outline that lie where the selection may go.
void AddPieceHandles(const SurfaceSelection& selection, const SelectionPiece& piece,
                     std::vector<SelectionHandle>& handles) {
  const Quad& outline = piece.selectionOutline;
  Quad region = piece.planeOutline;
  bool filters = selection.GetClipToSurface() && !IsPastedInPlace(selection);
  if (filters) {
    // If selection and plane do not overlap, the piece was left whole to stay visible, and so it
    // keeps all its handles.
    filters = Overlap(GetBounds(MapOnto(*piece.plane, outline)),
                      GetBounds(MapOnto(*piece.plane, region)));
  } else if (selection.GetMultiSurface()) {
    ExtendFreeSides(*piece.plane, region);
    filters = true;
  }
  const auto add = [&](NodeID node, const Point<double>& point) {
    if (!filters || IsPointInQuad(region, point)) handles.push_back({node, {point.x, point.y}});
  };
  // The corners come first, with the node before their side's, then the middles of the sides.
  for (const auto& [from, to, side] : kSides) add(side - 1, outline[from]);
  for (const auto& [from, to, side] : kSides) {
    add(side, GetPerspectiveMidpoint(*piece.plane, outline[from], outline[to]));
  }
}

}  // namespace

std::vector<SelectionPiece> SurfaceSelection::GetPieces(bool fullImage, bool sourceSide) const {
  // Asks for a whole piece if nothing remains, so the list is not empty; GetSourcePlaneAtCentre
  // depends on that when it takes the last one.
  return PieceCutter(*this, fullImage, sourceSide).Cut(true);
}

std::vector<SelectionPiece> SurfaceSelection::GetPiecesInside(bool fullImage,
                                                              bool sourceSide) const {
  return PieceCutter(*this, fullImage, sourceSide).Cut(false);
}

XYRect SurfaceSelection::GetBounds(bool fullImage, bool sourceSide) const {
  XYRect bounds;
  for (const SelectionPiece& piece : GetPieces(fullImage, sourceSide)) {
    // The qualifier is needed, as the member function hides the free one of the same name.
    bounds.Union(Calvora::GetBounds(piece.polygon));
  }
  return {bounds.x - 1, bounds.y - 1, bounds.width + 2, bounds.height + 2};
}

bool SurfaceSelection::HitTest(bool fullImage, const Point<double>& point) const {
  return std::ranges::any_of(GetPieces(fullImage, false), [&](const SelectionPiece& piece) {
    return IsPointInPolygon(point, piece.polygon);
  });
}

SurfaceSelection::PlanePoint SurfaceSelection::GetSourcePlaneAtCentre() const {
  // In the full picture, because the centres are given there and have to match the outlines.
  const std::vector<SelectionPiece> pieces = GetPieces(true, true);
  const auto found = std::ranges::find_if(pieces, [](const SelectionPiece& piece) {
    return IsPointInQuad(piece.planeOutline, piece.center);
  });
  // A centre that lies on none of the planes goes with the last piece.
  const SelectionPiece& piece = found == pieces.end() ? pieces.back() : *found;
  return {piece.plane, piece.center};
}

std::vector<Segment> SurfaceSelection::GetOutlineSegments(bool fullImage) const {
  std::vector<Segment> segments;
  for (const SelectionPiece& piece : GetPieces(fullImage, false)) {
    for (std::size_t i = 0; i < piece.polygon.size(); ++i) {
      // The remainder joins the last corner to the first, which closes the polygon.
      const Segment edge{piece.polygon[i], piece.polygon[(i + 1) % piece.polygon.size()]};
      if (IsOnOutline(piece.selectionOutline, edge)) segments.push_back(edge);
    }
  }
  return segments;
}

std::vector<SelectionHandle> SurfaceSelection::GetPieceHandles(bool fullImage) const {
  std::vector<SelectionHandle> handles;
  for (const SelectionPiece& piece : GetPieces(fullImage, false)) {
    AddPieceHandles(*this, piece, handles);
  }
  return handles;
}

}  // namespace Calvora

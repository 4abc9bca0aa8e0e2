/*
 * Works out where a rectangle on a perspective plane, and the copy of it that floats, show in the
 * picture. Sizes pass down a chain: the home rectangle gives the source size, and that times the
 * user's scale and the scale between networks gives the destination size. Centres are kept apart
 * from sizes, in the units of the plane on which their side lies, and plane-to-picture matrices
 * turn both into quads. Setting another plane does not convert the centre, so the Move methods
 * carry it over through the picture. The destination's geometry needs a destination plane to be
 * set first.
 */
#include "engine/selection/SurfaceSelection.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/geometry/Lines.h"
#include "engine/geometry/PointTransfer.h"
#include "engine/geometry/Polygons.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

Point<double> GetMiddle(const XYRect& rect) {
  return {rect.x + rect.width * 0.5, rect.y + rect.height * 0.5};
}

Quad ToQuad(const XYRect& rect) {
  return {{{{rect.x, rect.y},
            {rect.Right(), rect.y},
            {rect.x, rect.Bottom()},
            {rect.Right(), rect.Bottom()}}}};
}

XYRect MakeRectAround(const Point<double>& centre, const Point<double>& size) {
  return {centre.x - size.x / 2, centre.y - size.y / 2, size.x, size.y};
}

Point<double> Map(const Point<double>& point, const Matrix3& matrix) {
  Point<double> result;
  TransformPoint(point, result, matrix);
  return result;
}

Point<double> Multiply(const Point<double>& a, const Point<double>& b) {
  return {a.x * b.x, a.y * b.y};
}

bool AreInOneNetwork(const Surface* a, const Surface* b) {
  return a->GetRelations() == b->GetRelations();
}

// How much larger a network shows things than another one.
Point<double> CompareNetworks(const Surface* a, const Surface* b) {
  // Asked of the root surface, so that planes of one network give the same scale. With 2 for a and
  // 0.5 for b the result is 4.
  const auto getScale = [](const Surface* surface) {
    return surface->GetRelations()->GetRootSurface()->GetCenterScale();
  };
  const Point<double> scaleA = getScale(a);
  const Point<double> scaleB = getScale(b);
  return {scaleA.x / scaleB.x, scaleA.y / scaleB.y};
}

// The corners of an outline in the order in which they follow each other on screen, however the
// outline crosses itself.
Quad SortAroundMiddle(const Quad& q) {
  // The diagonals' meeting point serves as the hub from which the corners are sighted.
  const Point<double> middle = MeetingPoint({q[0], q[3]}, {q[1], q[2]});
  std::array<double, 4> angles;
  for (int i = 0; i < 4; ++i) {
    const Point<double> way = q[i] - middle;
    // The sign of y is turned because y grows downward in the picture: angles then grow
    // anticlockwise as seen on screen, from -180 to 180.
    angles[i] = std::atan2(-way.y, way.x) * 180 / std::numbers::pi;
  }
  constexpr double kSameAngle = 0.001;
  std::array<Point<double>, 4> ring;
  double previous = 90;
  for (Point<double>& corner : ring) {
    int next = 0;
    double least = 1e9;
    for (int i = 0; i < 4; ++i) {
      // How far to turn anticlockwise from the last corner to this one. Two angles differ by at
      // most 360, so adding 720 keeps the argument of fmod positive. The corner just taken has a
      // turn of 0 and is put a whole round away, or it would be picked again at once.
      double turn = std::fmod(angles[i] - previous + 720, 360);
      if (turn <= kSameAngle) turn += 360;
      if (turn < least) {
        least = turn;
        next = i;
      }
    }
    corner = q[next];
    previous = angles[next];
  }
  // The last two change places because a Quad goes by row while the ring goes round. For a square
  // with corners at 135, 45, -135 and -45 degrees, the search from 90 takes q0, q2, q3, q1, and
  // the result is q0, q2, q1, q3.
  return {{ring[0], ring[1], ring[3], ring[2]}};
}

// Whether a side that runs to a vanishing point ends before it, and is not longer than perspective
// allows.
bool RunsToward(const Point<double>& vanishing, const Point<double>& near,
                const Point<double>& far) {
  constexpr double kTolerance = 5;  // image pixels
  const double toNear = Distance(vanishing, near);
  const double toFar = Distance(vanishing, far);
  // With the vanishing point at 0, near at 100 and far at 300, the side is 200 long and less than
  // 300, so it ends before the point. With near at -100 the point lies within the side, whose
  // length of 400 exceeds 300, and the test fails. The tolerance forgives a wrong order of near
  // and far when both are almost equally distant.
  return Distance(near, far) < toFar && (std::abs(toFar - toNear) < kTolerance || toNear <= toFar);
}

bool IsPerspectiveOutline(const Quad& q) {
  // Corners that are infinite or not a number are refused first, since the comparisons below mean
  // nothing with them.
  for (const Point<double>& corner : q.corners) {
    if (!std::isfinite(corner.x) || !std::isfinite(corner.y)) return false;
  }
  const Quad ring = SortAroundMiddle(q);
  // The diagonals of a dented outline meet outside it, so this lets only bulging ones through.
  if (!IsPointInQuad(ring, MeetingPoint({ring[0], ring[3]}, {ring[1], ring[2]}))) return false;

  // Sides ab and de run to the first point, ad and be to the second. Parallel ones, as on a plane
  // that faces the camera, run to none and are always right.
  Point<double> vp1, vp2;
  const bool has1 = IntersectLines({q[0], q[1]}, {q[2], q[3]}, vp1);
  const bool has2 = IntersectLines({q[0], q[2]}, {q[1], q[3]}, vp2);
  Point<double> a = q[0], b = q[1], d = q[2], e = q[3];
  const auto putNearerFirst = [](const Point<double>& vanishing, Point<double>& first,
                                 Point<double>& second) {
    if (Distance(vanishing, second) < Distance(vanishing, first)) std::swap(first, second);
  };
  if (has1) {
    putNearerFirst(vp1, a, b);
    putNearerFirst(vp1, d, e);
  }
  if (has2) {
    putNearerFirst(vp2, b, e);
    putNearerFirst(vp2, a, d);
  }
  // The swaps may have changed which corners a, b, d and e stand for, so both points are worked
  // out again from the pairs that are tested below.
  if (has1) IntersectLines({a, b}, {d, e}, vp1);
  if (has2) IntersectLines({b, e}, {a, d}, vp2);
  return (!has2 || (RunsToward(vp2, b, e) && RunsToward(vp2, a, d))) &&
         (!has1 || (RunsToward(vp1, a, b) && RunsToward(vp1, d, e)));
}

}  // namespace

// A rectangle drawn backwards has negative sides: x 10 with width -4 is stored as x 6 with width
// 4. The centre is 8 in either form, so it can be taken from the argument as it came.
SurfaceSelection::SurfaceSelection(SourceImage* contentImage, SourceImage* documentImage,
                                   Surface* plane, const XYRect& rect,
                                   std::shared_ptr<PseudoClipboard> clipboard, bool multiSurface,
                                   bool clipToSurface)
    : contentImage_(contentImage),
      documentImage_(documentImage),
      homePlane_(plane),
      homeRect_{std::min(rect.x, rect.Right()), std::min(rect.y, rect.Bottom()),
                std::abs(rect.width), std::abs(rect.height)},
      sourcePlane_(plane),
      sourceCentre_(GetMiddle(rect)),
      multiSurface_(multiSurface),
      clipToSurface_(clipToSurface),
      clipboard_(std::move(clipboard)) {}

// Changes the plane and the scales between networks, but not the centre, which the caller has to
// set in the new plane's units. Within one network the scales stay as they are. A null plane is
// ignored.
void SurfaceSelection::SetSourceSurface(Surface* plane) {
  if (!homePlane_ || !plane || !sourcePlane_) return;
  const Surface* old = std::exchange(sourcePlane_, plane);
  if (AreInOneNetwork(plane, old)) return;
  sourceNetworkScale_ =
      AreInOneNetwork(homePlane_, plane) ? Point<double>{1, 1} : CompareNetworks(homePlane_, plane);
  // The destination's scale is relative to the source's network, so it has to follow when that
  // changes.
  if (destinationPlane_) destinationNetworkScale_ = CompareNetworks(plane, destinationPlane_);
}

void SurfaceSelection::SetRect(const XYRect& rect) {
  homeRect_ = rect;
  sourceCentre_ = GetMiddle(rect);
}

void SurfaceSelection::ResetSourceToHome() {
  sourcePlane_ = homePlane_;
  sourceCentre_ = GetMiddle(homeRect_);
  sourceNetworkScale_ = {1, 1};
}

Point<double> SurfaceSelection::GetSourceSize() const {
  Point<double> size{homeRect_.width, homeRect_.height};
  if (HasSwappedSides()) std::swap(size.x, size.y);
  return Multiply(size, sourceNetworkScale_);
}

// The axes change places across each fold.
bool SurfaceSelection::HasSwappedSides() const {
  // Membership of one network is tested first, so that a path is sought only between planes that
  // are joined. Planes with the same set of vanishing points count as not swapped, whatever the
  // path. Otherwise an even path length stands for an odd number of folds, which leaves the axes
  // exchanged.
  return AreInOneNetwork(homePlane_, sourcePlane_) &&
         homePlane_->GetBox().GetVPSet() != sourcePlane_->GetBox().GetVPSet() &&
         homePlane_->GetRelations()->FindPath(homePlane_, sourcePlane_).size() % 2 == 0;
}

XYRect SurfaceSelection::GetSourceRect() const {
  return MakeRectAround(sourceCentre_, GetSourceSize());
}

Quad SurfaceSelection::GetSourceQuad(bool fullImage) const {
  Quad quad;
  // The matrix leads to the full picture, so the scale of the proxy is applied last.
  TransformQuad(ToQuad(GetSourceRect()), quad, GetSourceSurfaceToImage());
  if (!fullImage) documentImage_->ScaleQuad(quad);
  return quad;
}

Matrix3 SurfaceSelection::GetSourceSurfaceToImage() const {
  return sourcePlane_->GetSurfaceToImageMatrix(nullptr);
}

IntSize SurfaceSelection::GetFlatSize(bool fullImage, IntSize most) const {
  XYRect bounds;
  Quad::GetBounds(bounds, GetSourceQuad(fullImage));
  // The longer side of the quad's bounds sets the resolution, and the other side follows in
  // proportion: for bounds of 400 by 250 and a source of 8 by 2 units, the result is 400 by 100
  // before the limits.
  const double longer = RoundHalfAway(std::max(bounds.width, bounds.height));
  const Point<double> size = GetSourceSize();
  const double whole = std::max(size.x, size.y);
  const auto fit = [&](double length, int highest) {
    const double pixels = length == whole ? longer : longer / whole * length;
    // The order of the arguments matters: std::max returns its first one when the comparison with
    // NaN fails.
    return static_cast<int>(std::min<double>(highest, std::max(1.0, pixels)));  // 1 also for NaN
  };
  return {fit(size.x, most.width), fit(size.y, most.height)};
}

// Entering another network with a copied pixel rectangle lays the clipboard anew on that plane,
// and the source side then describes the new copy. Moves within a network keep both the clipboard
// and the scale. Null resets the scale to 1 by 1. As with the source, the centre is left to the
// caller.
void SurfaceSelection::SetDestinationSurface(Surface* plane) {
  const Surface* old = std::exchange(destinationPlane_, plane);
  const bool staysInNetwork = old && plane && AreInOneNetwork(old, plane);
  if (plane && !staysInNetwork && sourcePlane_ != plane && HasPixelRectClipboard()) {
    std::shared_ptr<PseudoClipboard> laid = clipboard_->CloneOnto(*plane);
    homePlane_ = sourcePlane_ = laid->GetSurface();
    homeRect_ = laid->GetArea();
    sourceCentre_ = GetMiddle(homeRect_);
    // Comes after the plane and area have been read from the new copy, as the move empties laid.
    clipboard_ = std::move(laid);
  }
  if (staysInNetwork) return;
  // Has to follow the block above, which may have replaced the source plane that is compared here.
  destinationNetworkScale_ = plane && !AreInOneNetwork(plane, sourcePlane_)
                                 ? CompareNetworks(sourcePlane_, plane)
                                 : Point<double>{1, 1};
}

// Gives at most one mirrored axis. Planes with different vanishing points, or whose corners run
// round the same way, need none. Otherwise the vanishing point shared with the last plane of the
// path decides: if its first ray belongs to side 1 the mirror is in y, else in x.
SurfaceSelection::Mirror SurfaceSelection::GetCrossPlaneMirror() const {
  const SurfaceBox& from = destinationPlane_->GetBox();
  const SurfaceBox& to = sourcePlane_->GetBox();
  const auto isPositive = [](const Quad& q) { return IsPositiveOrientation(q[0], q[1], q[3]); };
  if (from.GetVPSet() != to.GetVPSet() || isPositive(from.GetQuad()) == isPositive(to.GetQuad())) {
    return {};
  }
  std::vector<Surface*> path =
      destinationPlane_->GetRelations()->FindPath(destinationPlane_, sourcePlane_);
  Surface* parent = destinationPlane_->GetParent();
  if (parent && HasPixelRectClipboard()) path.push_back(parent);
  EVanishPoint shared{};
  if (path.empty() || !FindCommonVP(path.back()->GetBox(), from, shared)) return {};
  const bool alongSide1 = from.GetPrimarySecondaryVanishRays(shared).first.side == 1;
  return {!alongSide1, alongSide1};
}

Point<double> SurfaceSelection::GetDestinationSize() const {
  return Multiply(Multiply(GetSourceSize(), scale_), destinationNetworkScale_);
}

Quad SurfaceSelection::GetDestinationQuad(bool fullImage) const {
  Quad quad;
  TransformQuad(ToQuad(MakeRectAround(destinationCentre_, GetDestinationSize())), quad,
                GetDestinationMatrix());
  if (!fullImage) documentImage_->ScaleQuad(quad);
  return quad;
}

Matrix3 SurfaceSelection::GetDestinationMatrix() const {
  Matrix3 toCentre, flip, mirror, rotation, fromCentre;
  Matrix3::MakeTranslation(toCentre, destinationCentre_.x, destinationCentre_.y);
  Matrix3::MakeFlip(flip, flip_, flop_);
  const Mirror crossPlane = GetCrossPlaneMirror();
  Matrix3::MakeFlip(mirror, crossPlane.x, crossPlane.y);
  Matrix3::MakeRotation(rotation, angle_);
  Matrix3::MakeTranslation(fromCentre, -destinationCentre_.x, -destinationCentre_.y);
  Matrix3 matrix = destinationPlane_->GetSurfaceToImageMatrix(sourcePlane_);
  // A point passes through these from right to left: the centre goes to the origin, then come the
  // turn and the mirrorings, then the way back and the plane's own matrix. The centre itself
  // therefore shows where the plane's matrix alone would put it.
  return matrix.Multiply(toCentre).Multiply(flip).Multiply(mirror).Multiply(rotation).Multiply(
      fromCentre);
}

void SurfaceSelection::MoveSourceToSurface(Surface* plane) {
  // Taken before the plane changes, because the matrix belongs to the old one. The carried point
  // is in the picture, and is converted to the new plane's units at the end.
  const Point<double> carried = TransferPointToSurfaceByMeasure(
      sourcePlane_, plane, Map(sourceCentre_, GetSourceSurfaceToImage()));
  SetSourceSurface(plane);
  sourceCentre_ = Map(carried, plane->GetImageToSurfaceMatrix(nullptr));
}

void SurfaceSelection::MoveDestinationToSurface(Surface* plane) {
  const Point<double> carried = TransferPointToSurfaceByMeasure(
      destinationPlane_, plane, Map(destinationCentre_, GetDestinationMatrix()));
  SetDestinationSurface(plane);
  // The source plane is read only now, since SetDestinationSurface may have replaced it.
  destinationCentre_ = Map(carried, plane->GetImageToSurfaceMatrix(sourcePlane_));
}

void SurfaceSelection::TransferToSurface(Surface* plane) {
  IsFloating() ? MoveDestinationToSurface(plane) : MoveSourceToSurface(plane);
}

SurfaceSelection SurfaceSelection::FloatInPlace() const {
  SurfaceSelection floating = *this;
  // The destination is the source plane itself, so no clipboard is laid anew and the network scale
  // is 1 by 1.
  floating.SetDestinationSurface(sourcePlane_);
  floating.SetCenter(sourceCentre_);
  return floating;
}

std::vector<const Surface*> SurfaceSelection::GetSurfaces() const {
  // The same plane may be listed more than once, as when the source has not left its home.
  std::vector<const Surface*> planes{homePlane_, sourcePlane_};
  if (IsFloating()) planes.push_back(destinationPlane_);
  return planes;
}

bool SurfaceSelection::LiesOn(const Surface* plane) const {
  return std::ranges::count(GetSurfaces(), plane) > 0;
}

void SurfaceSelection::StayInPlace(const std::function<void()>& change) {
  // All matrices have to be fetched before change() runs, as they hold the old units. Each point
  // then goes to the picture by the old matrix and back to the plane by the new one: if the units
  // become half as large, 10 becomes 20.
  const Matrix3 home = homePlane_->GetSurfaceToImageMatrix(nullptr);
  const Matrix3 source = GetSourceSurfaceToImage();
  const Matrix3 destination =
      IsFloating() ? destinationPlane_->GetSurfaceToImageMatrix(sourcePlane_) : Matrix3{};
  change();
  const auto convert = [](const Point<double>& point, const Matrix3& before, const Matrix3& now) {
    return Map(Map(point, before), now);
  };
  const Matrix3 toHome = homePlane_->GetImageToSurfaceMatrix(nullptr);
  const Point<double> corner = convert({homeRect_.x, homeRect_.y}, home, toHome);
  const Point<double> across = convert({homeRect_.Right(), homeRect_.Bottom()}, home, toHome);
  homeRect_ = {corner.x, corner.y, across.x - corner.x, across.y - corner.y};
  sourceCentre_ = convert(sourceCentre_, source, sourcePlane_->GetImageToSurfaceMatrix(nullptr));
  sourceNetworkScale_ = CompareNetworks(homePlane_, sourcePlane_);
  if (!IsFloating()) return;
  // The plane's matrix is enough here, as turning and mirroring leave the centre in place.
  destinationCentre_ = convert(destinationCentre_, destination,
                               destinationPlane_->GetImageToSurfaceMatrix(sourcePlane_));
  destinationNetworkScale_ = CompareNetworks(sourcePlane_, destinationPlane_);
}

// In the full picture: a shape that is accepted while the user drags on a proxy has to be good
// enough when the button is released.
bool SurfaceSelection::IsValid() const {
  return IsPerspectiveOutline(IsFloating() ? GetDestinationQuad(true) : GetSourceQuad(true));
}

bool IsPointInQuad(const Quad& quad, const Point<double>& point) {
  return QuadContainsPoint(quad, point);
}

// An outline that lies askew on the plane gets the upright rectangle that encloses it.
XYRect GetRectOn(const Surface& plane, const Quad& outline) {
  Quad onPlane;
  TransformQuad(outline, onPlane, plane.GetImageToSurfaceMatrix(nullptr));
  XYRect rect;
  Quad::GetBounds(rect, onPlane);
  return rect;
}

bool QuadsEqual(const Quad& first, const Quad& second) {
  // Corners are compared by position, so the same outline starting at another corner is not equal.
  return std::equal(first.corners.begin(), first.corners.end(), second.corners.begin(),
                    IsSamePoint);
}

}  // namespace Calvora

/*
 * Keeps a tree of joined planes consistent: which plane hangs from which, where their shared
 * vanishing points lie and how long a grid step is. UpdateVPLocations reads the points out of the
 * enabled planes into vanishCaches_, and GetRelationsProjectionData builds the measuring data from
 * those caches and the grid settings when it is first asked for. Changes to planes, points or
 * scales pass through InvalidateProjection, which drops that data, so a reference to it must not
 * be held across a change. The root is found by its place in surfaces_, which makes the order of
 * that list matter.
 */
#include "engine/geometry/SurfaceRelations.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "engine/geometry/Lines.h"
#include "engine/geometry/Polygons.h"

namespace Calvora {

namespace {

// Finds the way to a plane below this one. The path is built from its far end.
bool SearchDown(const Surface* from, const Surface* to, std::vector<Surface*>& reversedPath) {
  // Depth first. A direct hit adds nothing, and the callers add their child as the recursion
  // unwinds, so neither end gets into the path. In a chain A, B, C, D the search from A to D
  // pushes C, then B.
  for (Surface* child : from->GetChildren(true)) {
    if (child == to) return true;
    if (SearchDown(child, to, reversedPath)) {
      reversedPath.push_back(child);
      return true;
    }
  }
  return false;
}

// Continues where SearchDown found nothing below a plane: first through the siblings, then one
// level further up. On failure nothing has been pushed.
bool SearchUp(const Surface* from, const Surface* to, std::vector<Surface*>& reversedPath) {
  Surface* parent = from->GetParent();
  if (!parent) return false;
  if (parent == to) return true;
  bool found = false;
  for (Surface* sibling : parent->GetChildren(true)) {
    // The subtree under this plane has been searched already, by SearchDown or by the previous
    // level.
    if (sibling == from) continue;
    found = sibling == to;
    if (!found && SearchDown(sibling, to, reversedPath)) {
      reversedPath.push_back(sibling);
      found = true;
    }
    if (found) break;
  }
  if (!found && !SearchUp(parent, to, reversedPath)) return false;
  // Pushed after all that lies beyond it, since the parent is the step nearest to the start and
  // the path is reversed later.
  reversedPath.push_back(parent);
  return true;
}

// The length of one of the plane's sides, to compare measure lines by.
double GetSideLength(const SurfaceProjectionData& data) {
  // The NaN runs through the arithmetic in MakeRoot and is caught there by the test for a finite
  // grid size.
  return data.valid ? data.unitLengths.begin()->second : std::nan("");
}

}  // namespace

SurfaceRelations::SurfaceRelations(SurfaceLifetimeNotify* listener, const PlaneDocument* document,
                                   double gridSize, double measureLength,
                                   bool linkMeasureWithGridSize, const Point<double>* fallback)
    : document_(document),
      gridSize_(gridSize),
      measureLength_(measureLength),
      linkMeasureWithGridSize_(linkMeasureWithGridSize),
      fallbackCentre_(fallback ? *fallback : Point<double>{}),
      listener_(listener) {
  vanishCaches_.fill({false, GetImageCentre()});
  if (listener_) listener_->RelationsBorn(this);
}

SurfaceRelations::~SurfaceRelations() {
  if (listener_) listener_->RelationsDied(this);
}

Point<double> SurfaceRelations::GetImageCentre() const {
  return document_ ? document_->GetViewCenter() : fallbackCentre_;
}

void SurfaceRelations::AddSurface(Surface* surface) {
  // Has to be in the list before the update, or a network's first plane would not be found as its
  // root.
  surfaces_.push_back(surface);
  try {
    if (surface->IsEnabled()) UpdateVPLocations();
    if (listener_) listener_->SurfaceBorn(surface);
  } catch (...) {
    std::erase(surfaces_, surface);  // its construction fails
    InvalidateProjection();
    throw;
  }
}

void SurfaceRelations::RemoveSurface(Surface* surface) {
  std::erase(surfaces_, surface);
  // Even a disabled plane may have projection data, which would outlive it.
  InvalidateProjection();
  // The plane has left the list by now, so GetRootSurface can't return it.
  if (surface->IsEnabled()) UpdateVPLocations();
  if (listener_) listener_->SurfaceDied(surface);
}

void SurfaceRelations::SetSurfaceEnabled(Surface* surface, bool enabled) {
  if (surface->IsEnabled() != enabled) {
    surface->SetEnabled(enabled);
    UpdateVPLocations();
  }
  if (listener_) listener_->SurfaceEnable(surface);
}

Surface* SurfaceRelations::GetRootSurface() const {
  const auto root = std::find_if(surfaces_.begin(), surfaces_.end(),
                                 [](const Surface* surface) { return !surface->GetParent(); });
  return root == surfaces_.end() ? nullptr : *root;
}

std::vector<Surface*> SurfaceRelations::GetTree() const {
  Surface* root = GetRootSurface();
  if (!root) return {};
  std::vector<Surface*> tree = root->GetDescendants();
  tree.insert(tree.begin(), root);
  return tree;
}

std::vector<Surface*> SurfaceRelations::GetSurfaces(bool enabledTreeOnly) const {
  if (!enabledTreeOnly) return surfaces_;
  const Surface* root = GetRootSurface();
  return root && root->IsEnabled() ? GetTree() : std::vector<Surface*>{};
}

std::vector<Surface*> SurfaceRelations::FindPath(const Surface* from, const Surface* to) const {
  // An empty path has several meanings: the same plane, planes of different networks, direct
  // neighbours, or no connection through the children searched.
  if (from == to || from->GetRelations() != to->GetRelations() || from->GetParent() == to) {
    return {};
  }
  std::vector<Surface*> path;
  if (!SearchDown(from, to, path)) SearchUp(from, to, path);
  std::reverse(path.begin(), path.end());
  return path;
}

void SurfaceRelations::SetGridSize(double value) {
  if (value == gridSize_) return;
  gridSize_ = value;
  InvalidateProjection();
}

void SurfaceRelations::SetMeasureLength(double value) {
  // Compares with the length in effect, which is the grid size while the two are linked.
  if (value == GetMeasureLength()) return;
  (linkMeasureWithGridSize_ ? gridSize_ : measureLength_) = value;
  InvalidateProjection();
}

void SurfaceRelations::SetLinkMeasureWithGridSize(bool value) {
  if (value == linkMeasureWithGridSize_) return;
  // measureLength_ keeps its value while linked. With a grid of 4 and a length of 10, linking
  // reports 4 and unlinking reports 10 again.
  linkMeasureWithGridSize_ = value;
  InvalidateProjection();
}

void SurfaceRelations::InvalidateProjection() {
  projectionData_.reset();
  for (Surface* surface : surfaces_) {
    if (surface->IsEnabled()) surface->InvalidateMatrices();
  }
}

SurfaceRelationsProjectionData& SurfaceRelations::GetRelationsProjectionData() const {
  if (!projectionData_) {
    projectionData_ = std::make_unique<SurfaceRelationsProjectionData>(
        vanishCaches_[0], vanishCaches_[1], vanishCaches_[2], GetImageCentre(), gridSize_,
        GetMeasureLength(), !document_ || document_->GetCalcProjection());
  }
  return *projectionData_;
}

VPCache SurfaceRelations::GetVPCache(EVanishPoint vanish) const {
  const bool exists = vanish >= kVanishPoint0 && vanish <= kVanishPoint2;
  if (exists && vanishCaches_[vanish].valid) return vanishCaches_[vanish];
  // An invalid cache can still hold the location of an earlier state, so the centre is returned in
  // its place.
  return {false, GetImageCentre()};
}

void SurfaceRelations::UpdateVPLocations() {
  const Surface* root = GetRootSurface();
  // Without a root the caches and the count keep their last values.
  if (!root) return;
  InvalidateProjection();
  knownVPCount_ = ExtractVPLocationsFromRootSurface(root, GetImageCentre(), vanishCaches_[0],
                                                    vanishCaches_[1], vanishCaches_[2]);
}

int SurfaceRelations::ExtractVPLocationsFromRootSurface(const Surface* root,
                                                        const Point<double>& centre,
                                                        VPCache& cache0, VPCache& cache1,
                                                        VPCache& cache2) {
  if (!root || root->GetParent()) {
    throw std::logic_error(
        "cannot update without a root surface ExtractVPLocationsFromRootSurface");
  }
  const std::array<VPCache*, 3> caches{&cache0, &cache1, &cache2};
  // Clears the flags alone; the old locations stay behind until they are overwritten.
  for (VPCache* cache : caches) cache->valid = false;

  bool allReal = true;
  const auto visit = [&](const Surface* surface) {
    if (!surface->IsEnabled()) return;
    const SurfaceBox& box = surface->GetBox();
    // One enabled plane with fewer than two real points is enough to rule out computing the third
    // point below.
    if (box.CountRealVPs() < 2) allReal = false;
    for (const EVanishPoint vanish : box.GetVPSet()) {
      VPCache& cache = *caches[vanish];
      // The first real location wins. The root is visited first, so its view of a point takes
      // precedence over that of its descendants.
      if (cache.valid || box.VanishPointIsSpoofed(vanish)) continue;
      cache = {true, box.GetVPLocationCache(vanish, true)};
    }
  };
  visit(root);
  for (const Surface* surface : root->GetDescendants()) visit(surface);

  // Of the three points, it is the last that can be derived, from the first two and the centre. It
  // then counts as known like those read from a plane.
  if (allReal && cache0.valid && cache1.valid && !cache2.valid) {
    cache2.location = ComputeThirdVP(cache0.location, cache1.location, centre, cache2.valid);
  }
  return static_cast<int>(std::count_if(caches.begin(), caches.end(),
                                        [](const VPCache* cache) { return cache->valid; }));
}

VPCache SurfaceRelations::FindCachedVP(const std::vector<Surface*>& surfaces, EVanishPoint vanish) {
  for (const Surface* surface : surfaces) {
    if (surface->IsEnabled() && surface->GetBox().HasVP(vanish)) {
      // Reported valid without asking whether the point is spoofed, unlike the extraction above.
      return {true, surface->GetBox().GetVPLocationCache(vanish, false)};
    }
  }
  throw std::logic_error("Invalid VP cache request. (FindCachedVP)");
}

SurfaceRelations::NetworkKind SurfaceRelations::ClassifyNetwork() const {
  const auto enabled = std::count_if(surfaces_.begin(), surfaces_.end(),
                                     [](const Surface* surface) { return surface->IsEnabled(); });
  // A single enabled plane counts as such even when it isn't the root. With none enabled, the next
  // test yields kLargerNetwork.
  if (enabled == 1) return kSinglePlane;
  const Surface* root = GetRootSurface();
  if (enabled != 2 || !root || !root->IsEnabled()) return kLargerNetwork;
  const std::vector<Surface*> children = root->GetChildren(true);
  // Two enabled planes need not be joined directly: one may hang below a disabled plane.
  if (children.size() != 1) return kLargerNetwork;

  const SurfaceBox& child = children.front()->GetBox();
  EVanishPoint shared{};
  const bool upright = FindCommonVP(child, root->GetBox(), shared) && child.IsUpright(shared);
  return upright ? kTwoAtRightAngle : kTwoAtOtherAngle;
}

void SurfaceRelations::MakeRoot(Surface* surface) {
  if (surface->GetRelations().get() != this || surface == GetRootSurface()) return;
  SurfaceRelationsProjectionData& network = GetRelationsProjectionData();
  const SurfaceProjectionData& data = network.GetProjectionData(surface);
  // Copied out now, because ApplyBoxes below discards the projection data that the references
  // point into.
  const double gridScale = data.gridScale;
  const double oldLength = GetSideLength(data);
  SurfaceBoxSnapshot shapes(network.centre);
  // Disabled planes are included, unlike in GetBoxSnapshot, since their parent may change as well.
  for (Surface* each : surfaces_) shapes.Add(each);

  Surface* newParent = nullptr;
  // Reverses the parent links from the plane up to the old root; branches off that chain keep
  // their parent. If C hangs from B and B from A, then C ends without a parent, B hangs from C and
  // A from B.
  for (Surface* current = surface; current;) {
    Surface* oldParent = current->GetParent();
    current->SetParent(newParent);
    newParent = current;
    current = oldParent;
  }
  // GetRootSurface takes the first plane without a parent, so another such plane earlier in the
  // list would be taken for the root.
  if (GetRootSurface() != surface) {  // a plane that lost its parent comes first
    std::erase(surfaces_, surface);
    surfaces_.insert(surfaces_.begin(), surface);
  }

  // Works out the shapes for the new parents, then rereads the vanishing points, so the lengths
  // below come from fresh data.
  ApplyBoxes(shapes);

  // The plane's own measure line sets the unit now. It has moved from the hinge to corner 0, where
  // the same side has another length on it.
  const double newLength = GetSideLength(GetRelationsProjectionData().GetProjectionData(surface));
  // Keeps the number of grid steps along the side. A step of 20 on a side of length 100 is a fifth
  // of it; if the side now measures 150, the step becomes 30.
  const double gridSize = gridScale * newLength / oldLength;
  // Reached with NaN when the plane couldn't be measured before or after. The new tree stays and
  // the scales keep their values.
  if (!std::isfinite(gridSize) || gridSize <= 0) return;
  // Needs the old gridSize_, so it comes before the assignment. When the grid goes from 25 to 30,
  // a length of 50 becomes 60.
  measureLength_ *= gridSize / gridSize_;
  gridSize_ = gridSize;
  InvalidateProjection();
}

VPCache FindVPCacheForSurface(const Surface* surface, EVanishPoint vanish) {
  const std::shared_ptr<SurfaceRelations> relations = surface->GetRelations();
  if (!surface->GetParent()) return relations->GetVPCache(vanish);
  Surface* root = relations->GetRootSurface();
  std::vector<Surface*> path = relations->FindPath(surface, root);
  // Nothing lies between the plane and the root, so the network's own cache answers. Otherwise the
  // path starts at the parent, and the root is added as the last resort.
  if (path.empty()) return relations->GetVPCache(vanish);
  path.push_back(root);
  return SurfaceRelations::FindCachedVP(path, vanish);
}

Point<double> ComputeThirdVP(const Point<double>& a, const Point<double>& b, const Point<double>& c,
                             bool& valid) {
  // The third corner lies on the altitude through c, and its side to a is perpendicular to the
  // line from b through c. For a = (-2, 0), b = (2, 0) and c = (0, 1) the two lines meet at (0,
  // 4).
  const Segment altitude = GetPerpendicularThrough(c, {a, b});
  Point<double> foot, third;
  const bool hasFoot = IntersectLines(altitude, {a, b}, foot);
  // The lines are parallel when c lies on ab: the third direction then vanishes nowhere.
  const bool hasThird = IntersectLines(altitude, GetPerpendicularThrough(a, {b, c}), third);
  const double length = Distance(a, b);
  // Both distances are below the length of ab just when the foot lies strictly between a and b.
  valid = hasFoot && hasThird && Distance(a, foot) < length && Distance(b, foot) < length &&
          IsPointInPolygon(c, {a, b, third});
  return third;
}

}  // namespace Calvora

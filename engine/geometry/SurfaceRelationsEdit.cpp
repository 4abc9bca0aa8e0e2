// How the planes of a network follow when one of them is edited.
#include <algorithm>
#include <utility>

#include "engine/geometry/CommonSides.h"
#include "engine/geometry/Lines.h"
#include "engine/geometry/SurfaceRelations.h"

namespace Calvora {

namespace {

// Gives the plane new sides, unless they don't make a valid shape.
bool SetSides(Surface* surface, const Point<double>& cachedVPLocation, const VanishRayPair& rays,
              const VanishRayPair& others) {
  const SurfaceBox& old = surface->GetBox();
  // The angle and the choice of cached point carry over from the old shape. The new one is
  // complete before SetBox replaces the box that old refers to.
  const SurfaceBox box(old.GetAngle(), old.GetCachedVP(), cachedVPLocation, rays.first, rays.second,
                       others.first, others.second);
  if (!box.IsValid()) return false;
  surface->SetBox(box, false);
  return true;
}

}  // namespace

// The tests passed in here may reshape the planes they visit. After a failure the earlier planes
// have already changed, and the caller has to restore them.
bool AllOtherSurfacesPass(const std::vector<Surface*>& surfaces, const Surface* except,
                          const std::function<bool(Surface*)>& test) {
  return std::all_of(surfaces.begin(), surfaces.end(), [&](Surface* surface) {
    return surface == except || !surface->IsEnabled() || test(surface);
  });
}

SurfaceBoxSnapshot SurfaceRelations::GetBoxSnapshot() const {
  SurfaceBoxSnapshot snapshot(GetRelationsProjectionData().centre);
  for (Surface* surface : surfaces_) {
    // Disabled planes are left out, so restoring this snapshot doesn't touch them.
    if (surface->IsEnabled()) snapshot.Add(surface);
  }
  return snapshot;
}

SurfaceBoxList SurfaceRelations::ApplyBoxes(const SurfaceBoxSnapshot& snapshot) {
  SurfaceBoxList changes;  // the new shapes first, then exchanged for the old ones
  for (const SurfaceBoxSnapshot::Entry& entry : snapshot.GetEntries()) {
    const auto isInNetwork = std::find(surfaces_.begin(), surfaces_.end(), entry.surface);
    // The plane may have been destroyed since the snapshot. Its pointer is looked up in the list
    // before it is followed, and the serial tells it from a later plane at the same address.
    if (isInNetwork == surfaces_.end() || entry.surface->GetSerial() != entry.serial) continue;
    const SurfaceBox box = snapshot.GetBoxForParent(entry, entry.surface->GetParent());
    if (box.IsDifferentFrom(entry.surface->GetBox())) changes.push_back({entry.surface, box});
  }
  for (SurfaceBoxChange& change : changes) {
    const SurfaceBox before = change.surface->GetBox();
    // Up to here the field named before holds the new shape; the next line puts the old one in its
    // place.
    change.surface->SetBox(change.before, false);
    change.before = before;
  }
  // Needed even when no shape differs: MakeRoot has changed the parents, and the old projection
  // data must go.
  UpdateVPLocations();
  return changes;
}

bool SurfaceRelations::SpoofVP(Surface* surface, EVanishPoint vanish) {
  const SurfaceBox& box = surface->GetBox();
  if (!box.HasVP(vanish)) return true;
  VanishRayPair rays = box.GetPrimarySecondaryVanishRays(vanish);
  for (VanishRay* ray : {&rays.first, &rays.second}) {
    // Ends the ray at the side's own far corner instead of the vanishing point, which leaves the
    // corners where they are.
    ray->end = box.GetSideEndPoint(ray->side);
    ray->spoofed = true;
  }
  return SetSides(surface, box.GetVPLocationCache(box.GetCachedVP(), true), rays,
                  box.GetOppositePrimarySecondaryVanishRays(vanish));
}

bool SurfaceRelations::MoveVP(Surface* surface, EVanishPoint vanish, const Point<double>& location,
                              bool cornersMoved, const Pivot* pivot) {
  const SurfaceBox& box = surface->GetBox();
  if (!box.HasVP(vanish)) return true;
  VanishRayPair rays = box.GetPrimarySecondaryVanishRays(vanish);
  VanishRayPair others = box.GetOppositePrimarySecondaryVanishRays(vanish);
  auto& [r1, r2] = rays;
  // Read from the old shape, which stays in place until SetSides.
  Point<double> end1 = box.GetSideEndPoint(r1.side), end2 = box.GetSideEndPoint(r2.side);

  // The cached location is a separate value in the box and has to be moved along with the point it
  // stands for.
  const bool cacheFollows = box.GetCachedVP() == vanish && !box.IsTurned();
  const Point<double> cachedLocation =
      cacheFollows ? location : box.GetVPLocationCache(box.GetCachedVP(), true);

  // The far corners hold still here. The starts slide along the crossing side until both sides
  // point from their far corner to the location.
  if (cornersMoved) {
    const VanishRay crossing = box.GetVanishRay(VanishRay::GetCrossPrimaryID(r1.side));
    const Segment across{crossing.origin, crossing.end};
    r1.origin = MeetingPoint({end1, location}, across, r1.origin);
    r2.origin = MeetingPoint({end2, location}, across, r2.origin);
    // The first crossing side starts at the same corner as r1 and has to follow it.
    others.first.origin = r1.origin;
  } else {
    // Slides the start of the pivoted side along its crossing side, so that the side's line runs
    // through the pivot and the location. The far corners are worked out from the new start
    // afterwards.
    if (pivot) {
      VanishRay& turned = pivot->side == r1.side ? r1 : r2;
      const Segment across{others.first.origin, others.first.end};
      turned.origin = MeetingPoint({pivot->point, location}, across, turned.origin);
      others.first.origin = r1.origin;
    }
    VanishRay& secondary = others.second;
    const Segment across{secondary.origin, secondary.end};
    // The starts hold and the far corners slide along the second crossing side. With starts (0, 0)
    // and (0, 10), that side on x = 10 and the location at (20, 5), the far corners become (10,
    // 2.5) and (10, 7.5).
    end1 = secondary.origin = MeetingPoint({r1.origin, location}, across, secondary.origin);
    end2 = MeetingPoint({r2.origin, location}, across, end2);
  }
  // A ray starts at the corner farther from its vanishing point. If the location in the example
  // above were (-20, 5), the far corner (10, -2.5) would be farther off than (0, 0), so the starts
  // move to the far corners and the crossing sides trade their IDs.
  if (Distance(location, end1) > Distance(location, r1.origin)) {  // the sides run the other way
    r1.origin = end1;
    r2.origin = end2;
    std::swap(others.first.side, others.second.side);
  }
  r1.end = r2.end = location;
  // The sides now have a real vanishing point, even if they were parallel before.
  r1.spoofed = r2.spoofed = false;
  return SetSides(surface, cachedLocation, rays, others);
}

SurfaceBoxList SurfaceRelations::GetAdjustedBoxes(Surface* surface, const SurfaceBox& proposed) {
  if (!surface->IsEnabled() || !proposed.IsValid()) return {};
  if (!document_) {  // planes outside the editor keep to themselves
    // The shape is taken over without asking other planes, and the empty result does not mean that
    // it was refused.
    surface->SetBox(proposed, false);
    InvalidateProjection();
    return {};
  }
  // Taken before the first change, because a failure or an exception can come when some planes
  // have already moved.
  const SurfaceBoxSnapshot snapshot = GetBoxSnapshot();
  try {
    if (!AdjustBoxes(surface, proposed)) {
      ApplyBoxes(snapshot);
      return {};
    }
  } catch (...) {
    ApplyBoxes(snapshot);
    throw;
  }
  SurfaceBoxList changes;
  for (const SurfaceBoxSnapshot::Entry& entry : snapshot.GetEntries()) {
    if (entry.box.IsDifferentFrom(entry.surface->GetBox())) {
      // The list carries the old shapes, as the one from ApplyBoxes does.
      changes.push_back({entry.surface, entry.box});
    }
  }
  if (!changes.empty()) UpdateVPLocations();
  return changes;
}

// Reshapes the planes of the network around the proposed shape. False when one can't follow; some
// have changed then.
bool SurfaceRelations::AdjustBoxes(Surface* surface, const SurfaceBox& proposed) {
  // A copy, since SetBox replaces the box and the following steps compare the two.
  const SurfaceBox old = surface->GetBox();
  // Set before the others follow, because FollowThirdVP goes on from the plane's new shape.
  surface->SetBox(proposed, false);
  if (old.GetAngle() != proposed.GetAngle()) return true;  // a turn about the hinge
  bool pointDragged = false;
  for (const NodeID side : {1, 7}) {
    if (!FollowSide(surface, old, proposed, side, pointDragged)) return false;
  }
  // FollowSide refuses a dragged point in a tree of more than two planes, so this concerns a pair
  // at a right angle whose projection is not calculated.
  const bool thirdFollows =
      pointDragged && !document_->GetCalcProjection() && ClassifyNetwork() == kTwoAtRightAngle;
  return !thirdFollows || FollowThirdVP(surface, old, proposed);
}

// Hands a change of one side's vanishing point on to the other planes.
bool SurfaceRelations::FollowSide(Surface* surface, const SurfaceBox& old,
                                  const SurfaceBox& proposed, NodeID side, bool& pointDragged) {
  const VanishRay before = old.GetVanishRay(side), after = proposed.GetVanishRay(side);
  const EVanishPoint vanish = before.vanishPoint;
  const NodeID opposite = VanishRay::GetOppositeID(side);
  // Tells MoveVP which corners of the other planes to hold: their far ends when a start has moved
  // here, their starts otherwise.
  const bool cornersMoved =
      !IsSamePoint(before.origin, after.origin) ||
      !IsSamePoint(old.GetVanishRay(opposite).origin, proposed.GetVanishRay(opposite).origin);
  const std::vector<Surface*> tree = GetTree();
  const auto moveOthers = [&](const Point<double>& location) {
    return AllOtherSurfacesPass(tree, surface, [&](Surface* other) {
      return MoveVP(other, vanish, location, cornersMoved);
    });
  };

  if (after.spoofed) {
    // Sides that were parallel already need nothing. Otherwise the other planes that use this
    // point make theirs parallel too.
    return before.spoofed || AllOtherSurfacesPass(tree, surface, [&](Surface* other) {
             return SpoofVP(other, vanish);
           });
  }
  // A point that becomes real is passed on in a network of any size, and it doesn't count as
  // dragged.
  if (before.spoofed) return moveOthers(after.end);
  if (IsSamePoint(before.end, after.end)) return true;
  // A dragged vanishing point would pull a larger network apart.
  if (tree.size() > 2) return false;
  pointDragged = true;
  return moveOthers(proposed.GetVPLocationCache(vanish, true));
}

// Two planes at a right angle use all three directions of the scene. With the principal point held
// fast, a second vanishing point has to move with the dragged one.
bool SurfaceRelations::FollowThirdVP(Surface* surface, const SurfaceBox& old,
                                     const SurfaceBox& proposed) {
  const std::vector<Surface*> tree = GetTree();
  const auto [a, b] = proposed.GetVPs();
  const auto movedBy = [&](EVanishPoint vanish) {
    return Distance(proposed.GetVPLocationCache(vanish, false),
                    old.GetVPLocationCache(vanish, false));
  };
  // Both points may have shifted a little; the one that went farther is taken as the dragged one.
  const EVanishPoint moved = movedBy(a) > movedBy(b) ? a : b;

  const Point<double> centre = document_->GetViewCenter();
  auto [nearer, farther] = GetOtherVps(moved);
  // Throws when no enabled plane has the point; GetAdjustedBoxes then restores the shapes and
  // passes the exception on.
  Point<double> nearerLocation = FindCachedVP(tree, nearer).location;
  const Point<double> fartherLocation = FindCachedVP(tree, farther).location;
  // The point nearer to the centre is held and the farther one gives way.
  if (Distance(nearerLocation, centre) > Distance(fartherLocation, centre)) {
    std::swap(nearer, farther);
    nearerLocation = fartherLocation;
  }
  bool valid;
  // With the centre at (0, 0), the dragged point at (-200, -100) and the held one at (200, -100),
  // the farther point goes to (0, 300).
  const Point<double> third =
      ComputeThirdVP(proposed.GetVPLocationCache(moved, false), nearerLocation, centre, valid);
  if (!valid) return false;

  // Where the hinge itself runs there, the other plane has to turn about the same point of it. Its
  // own corner may lie elsewhere on the hinge.
  Surface* other = tree.front() == surface ? tree.back() : tree.front();
  const auto [hinge, otherHinge] = FindCommonRayForMeasureBar(surface->GetBox(), other->GetBox());
  // Copied before the plane is moved below, so the pivot is the hinge's start as it is now. The
  // plane's own side turns about that point too, which keeps both sides on one line.
  const VanishRay hingeRay = surface->GetBox().GetVanishRay(hinge);
  const Pivot pivot{otherHinge, hingeRay.origin};
  // A plane that doesn't use the farther point passes unchanged. If the second move fails, the
  // first has already been made, and GetAdjustedBoxes undoes it.
  return MoveVP(surface, farther, third, false) &&
         MoveVP(other, farther, third, false, hingeRay.vanishPoint == farther ? &pivot : nullptr);
}

}  // namespace Calvora

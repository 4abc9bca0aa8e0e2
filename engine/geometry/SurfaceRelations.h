// The network of planes that were torn off one another and share their vanishing points. It knows
// where those lie, which grid the planes have, and how one plane is reached from another; it keeps
// the planes joined while one of them is edited.
//
// Every plane holds a share of its network, so the network lives as long as its last plane. Planes
// join and leave by their own construction and destruction, in any order.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/geometry/PlaneDocument.h"
#include "engine/geometry/Surface.h"
#include "engine/geometry/SurfaceBoxSnapshot.h"
#include "engine/geometry/SurfaceLifetimeNotify.h"
#include "engine/geometry/SurfaceRelationsProjectionData.h"

namespace Calvora {

class SurfaceRelations {
 public:
  // Listener and document may be null and outlive the network. Without a document, fallback is the
  // image centre.
  SurfaceRelations(SurfaceLifetimeNotify* listener, const PlaneDocument* document, double gridSize,
                   double measureLength, bool linkMeasureWithGridSize,
                   const Point<double>* fallback);
  SurfaceRelations(const SurfaceRelations&) = delete;
  SurfaceRelations& operator=(const SurfaceRelations&) = delete;
  ~SurfaceRelations();

  // --- The planes ---

  // The first plane without a parent, or null.
  Surface* GetRootSurface() const;

  // All planes in the order they joined; or the root, when it is enabled, and its enabled
  // descendants, each after its own.
  std::vector<Surface*> GetSurfaces(bool enabledTreeOnly) const;

  // The planes strictly between two planes of this network, from the first one's side.
  std::vector<Surface*> FindPath(const Surface* from, const Surface* to) const;

  void SetSurfaceEnabled(Surface* surface, bool enabled);

  // Makes a plane the one that all others hang from. The planes keep the angles between them, and
  // grid and measured lengths stay the same on them.
  void MakeRoot(Surface* surface);

  enum NetworkKind {
    kSinglePlane = 0,
    kTwoAtRightAngle = 1,
    kLargerNetwork = 2,
    kTwoAtOtherAngle = 3,
  };
  NetworkKind ClassifyNetwork() const;

  // --- Vanishing points and measures ---

  // An unknown vanishing point is reported invalid, at the image centre.
  VPCache GetVPCache(EVanishPoint vanish) const;
  int GetKnownVPCount() const { return knownVPCount_; }

  double GetGridSize() const { return gridSize_; }
  double GetMeasureLength() const { return linkMeasureWithGridSize_ ? gridSize_ : measureLength_; }
  bool GetLinkMeasureWithGridSize() const { return linkMeasureWithGridSize_; }
  void SetGridSize(double value);
  void SetMeasureLength(double value);  // changes the grid size while the two are linked
  void SetLinkMeasureWithGridSize(bool value);

  // Owned by the network until the next change of anything it was built from.
  SurfaceRelationsProjectionData& GetRelationsProjectionData() const;
  void InvalidateProjection();

  // Reads the vanishing points out of the planes' shapes anew.
  void UpdateVPLocations();

  // --- Editing: see SurfaceRelationsEdit.cpp ---

  SurfaceBoxSnapshot GetBoxSnapshot() const;

  // Gives the planes the shapes they had. Returns what changed.
  SurfaceBoxList ApplyBoxes(const SurfaceBoxSnapshot& snapshot);

  // Gives a plane a new shape and makes the planes joined to it follow. Returns what changed;
  // nothing has, when the plane is disabled or a plane can't follow.
  SurfaceBoxList GetAdjustedBoxes(Surface* surface, const SurfaceBox& proposed);

  // Make the plane's sides that run to a vanishing point parallel, or run to a new location. A
  // plane that doesn't use the point passes. False, with the plane unchanged, when the shape would
  // not be valid. Unless corners have moved, the sides turn about those that they start at; a side
  // with a pivot turns about that instead.
  struct Pivot {
    NodeID side;
    Point<double> point;  // on the side's line
  };
  static bool SpoofVP(Surface* surface, EVanishPoint vanish);
  static bool MoveVP(Surface* surface, EVanishPoint vanish, const Point<double>& location,
                     bool cornersMoved, const Pivot* pivot = nullptr);

  // --- Called by the planes themselves ---

  void AddSurface(Surface* surface);
  void RemoveSurface(Surface* surface);

  // --- On planes alone ---

  // A vanishing point as the first enabled plane that has it sees it. Throws std::logic_error when
  // none does.
  static VPCache FindCachedVP(const std::vector<Surface*>& surfaces, EVanishPoint vanish);

  // Locates the vanishing points of a whole tree and returns how many are known. Throws
  // std::logic_error for a plane that is no root.
  static int ExtractVPLocationsFromRootSurface(const Surface* root, const Point<double>& centre,
                                               VPCache& cache0, VPCache& cache1, VPCache& cache2);

 private:
  Point<double> GetImageCentre() const;
  std::vector<Surface*> GetTree() const;  // the root, enabled or not, and its descendants
  bool AdjustBoxes(Surface* surface, const SurfaceBox& proposed);
  bool FollowSide(Surface* surface, const SurfaceBox& old, const SurfaceBox& proposed, NodeID side,
                  bool& pointDragged);
  bool FollowThirdVP(Surface* surface, const SurfaceBox& old, const SurfaceBox& proposed);

  std::vector<Surface*> surfaces_;
  const PlaneDocument* document_;
  int knownVPCount_ = 0;
  VPLocationMap vanishCaches_;
  double gridSize_;
  double measureLength_;
  bool linkMeasureWithGridSize_;
  Point<double> fallbackCentre_;
  SurfaceLifetimeNotify* listener_;
  mutable std::unique_ptr<SurfaceRelationsProjectionData> projectionData_;
};

// A vanishing point as the plane's part of the tree sees it: its nearest ancestor that has it.
VPCache FindVPCacheForSurface(const Surface* surface, EVanishPoint vanish);

// The vanishing point that makes c the orthocentre of the triangle with a and b: where the third of
// three directions at right angles vanishes, when c is the principal point. Not valid when c lies
// outside the triangle or on the line ab.
Point<double> ComputeThirdVP(const Point<double>& a, const Point<double>& b, const Point<double>& c,
                             bool& valid);

// Whether the test holds for every enabled plane but one; stops at the first that fails.
bool AllOtherSurfacesPass(const std::vector<Surface*>& surfaces, const Surface* except,
                          const std::function<bool(Surface*)>& test);

}  // namespace Calvora

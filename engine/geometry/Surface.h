// A perspective plane on the picture: its shape, its place among the planes that were torn off one
// another, and the maps between its own coordinates and the image.
//
// Plane coordinates start at corner 0 and run along sides 1 and 7; one unit is one grid step of
// the plane's network.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/geometry/Reference.h"
#include "engine/geometry/Selectable.h"
#include "engine/geometry/SurfaceBox.h"

namespace Calvora {

class SurfaceRelations;

class Surface final : public Selectable {
 public:
  // Joins the network as a child of the parent, or as a root without one. A new plane is selected.
  // Throws std::logic_error for a box that is not well formed.
  Surface(const SurfaceBox& box, std::shared_ptr<SurfaceRelations> relations, Surface* parent,
          bool enabled);

  // A copy of a plane for another network.
  Surface(const Surface& other, std::shared_ptr<SurfaceRelations> relations, Surface* parent,
          bool enabled);

  Surface(const Surface&) = delete;
  Surface& operator=(const Surface&) = delete;
  ~Surface() override;

  const SurfaceBox& GetBox() const { return box_; }
  std::shared_ptr<SurfaceRelations> GetRelations() const { return relations_; }

  // A disabled plane stays only to be enabled again by an undo step. The flag is changed through
  // SurfaceRelations::SetSurfaceEnabled.
  bool IsEnabled() const { return enabled_; }

  // The plane this one was torn off from, or null.
  Surface* GetParent() const;

  // The planes torn off from this one, earlier ones first.
  std::vector<Surface*> GetChildren(bool enabledOnly) const;

  // The enabled planes below this one, each after its own descendants. What hangs from a disabled
  // plane is left out.
  std::vector<Surface*> GetDescendants() const;

  // Plane to image and back. With a reference plane of the same network, plane coordinates are
  // those that continue the reference's axes across the joined sides.
  Matrix3 GetSurfaceToImageMatrix(const Surface* reference) const;
  Matrix3 GetImageToSurfaceMatrix(const Surface* reference) const;

  // The whole plane, in its own coordinates.
  XYRect GetExtent() const;

  // The image length of a tenth of a grid step at the plane's centre, along the axis where it is
  // shorter, twice.
  Point<double> GetCenterScale() const;

  // Counts planes as they are made. Puts planes in an order that doesn't depend on where they lie
  // in memory.
  std::uint64_t GetSerial() const { return serial_; }

  // For the network. Without force, a box that is not different changes nothing.
  void SetBox(const SurfaceBox& box, bool force);
  void SetEnabled(bool enabled) { enabled_ = enabled; }
  void SetParent(Surface* parent);
  void InvalidateMatrices() { matricesValid_ = false; }

 private:
  void CollectDescendants(std::vector<Surface*>& descendants) const;
  void UpdateMatrices() const;

  // How many grid steps sides 1 and 7 are long; (1, 1) while that can't be measured.
  Point<double> GetSideLengths() const;

  SurfaceBox box_;
  mutable Matrix3 imageToSurface_;
  mutable Matrix3 surfaceToImage_;
  mutable bool matricesValid_ = false;
  bool enabled_;
  std::uint64_t serial_;
  std::shared_ptr<SurfaceRelations> relations_;
  Referenced<Surface> referenced_{this};  // by its children
  std::unique_ptr<Reference<Surface>> parentLink_;
};

}  // namespace Calvora

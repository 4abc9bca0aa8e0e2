/*
 * Holds copied pixels together with a private copy of the plane tree they came from. The
 * constructor makes a network with the original's units and principal point but no listener, then
 * copies the tree from the root down and notes which copy stands for the area's plane. CloneOnto
 * goes through the same constructor, starting from this record's own plane.
 */
#include "engine/document/PseudoClipboard.h"

#include <utility>

#include "engine/geometry/BoxConstruction.h"

namespace Calvora {

PseudoClipboard::PseudoClipboard(std::shared_ptr<SourceImage> image, const Surface& surface,
                                 const XYRect& area, std::optional<IntRect> pixelRect)
    : image_(std::move(image)), area_(area), pixelRect_(pixelRect) {
  const SurfaceRelations& original = *surface.GetRelations();
  const Point<double> centre = original.GetRelationsProjectionData().centre;
  network_ = std::make_shared<SurfaceRelations>(nullptr, nullptr, original.GetGridSize(),
                                                original.GetMeasureLength(),
                                                original.GetLinkMeasureWithGridSize(), &centre);
  Surface* root = CopySurface(*original.GetRootSurface(), nullptr, surface);
  if (!surface_) surface_ = root;
}

Surface* PseudoClipboard::CopySurface(const Surface& original, Surface* parent,
                                      const Surface& sought) {
  // The copy is stored before its children are, which keeps the root first. The raw pointer stays
  // good while the vector grows, as only the owning pointers move.
  surfaces_.push_back(std::make_unique<Surface>(original, network_, parent, true));
  Surface* copy = surfaces_.back().get();
  if (&original == &sought) surface_ = copy;
  for (const Surface* child : original.GetChildren(true)) CopySurface(*child, copy, sought);
  return copy;
}

std::shared_ptr<PseudoClipboard> PseudoClipboard::CloneOnto(const Surface& target) const {
  if (!pixelRect_) return nullptr;
  auto clone = std::make_shared<PseudoClipboard>(image_, *surface_, area_, pixelRect_);
  const XYRect rect{double(pixelRect_->x), double(pixelRect_->y), double(pixelRect_->width),
                    double(pixelRect_->height)};
  clone->network_->GetAdjustedBoxes(clone->surface_,
                                    MakeRectangleSurfaceBox(target.GetBox(), rect));
  // The area follows from the plane's new shape; the one handed to the constructor belonged to the
  // old shape.
  clone->area_ = clone->surface_->GetExtent();
  return clone;
}

}  // namespace Calvora

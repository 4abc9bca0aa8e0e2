// An area copied in perspective: its pixels, and where they lay. It brings along a copy of the
// whole tree of planes that its plane belonged to, so that it stays as it is when the document's
// planes change. Whoever pastes it shares it.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/geometry/SurfaceRelations.h"
#include "engine/image/SourceImage.h"

namespace Calvora {

class PseudoClipboard {
 public:
  // The area is in the plane's units. With a pixel rectangle the content is an upright picture of
  // that size on a flat plane of its own, rather than something copied off a plane.
  PseudoClipboard(std::shared_ptr<SourceImage> image, const Surface& surface, const XYRect& area,
                  std::optional<IntRect> pixelRect = std::nullopt);

  const std::shared_ptr<SourceImage>& GetImage() const { return image_; }
  const XYRect& GetArea() const { return area_; }
  bool HasPixelRect() const { return pixelRect_.has_value(); }

  // The copy of the plane that the area lies on. When that plane was not enabled: of its root.
  Surface* GetSurface() const { return surface_; }

  // An upright picture as it lies when it is laid onto a plane of another network: a record of its
  // own, whose plane is as large as the picture and turned like the target. Null for what was
  // copied off a plane.
  std::shared_ptr<PseudoClipboard> CloneOnto(const Surface& target) const;

 private:
  Surface* CopySurface(const Surface& original, Surface* parent, const Surface& sought);

  std::shared_ptr<SourceImage> image_;
  XYRect area_;
  std::optional<IntRect> pixelRect_;
  std::shared_ptr<SurfaceRelations> network_;
  std::vector<std::unique_ptr<Surface>> surfaces_;  // the root first
  Surface* surface_ = nullptr;
};

}  // namespace Calvora

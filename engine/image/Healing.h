// Fits pasted or painted pixels to their surroundings. They keep their texture, but their luma, or
// their red, green and blue, are shifted by a smooth correction that makes them meet the backdrop
// around the edge of their coverage.
//
// All pictures have the same depth, else nothing happens. Progress may be null. Throws
// bad_alloc_image; the pictures are then unchanged.
#pragma once

#include "engine/image/ImageVariant.h"
#include "engine/image/Plane.h"
#include "engine/image/Progress.h"

namespace Calvora {

// Heals the pixels of the patch whose alpha is not 0. The rectangles correspond pixel by pixel.
void HealImageAreaLuma(ImageVariant& patch, const ImageVariant& backdrop, const IntRect& patchRect,
                       const IntRect& backdropRect, Progress* progress);
void HealImageAreaColor(ImageVariant& patch, const ImageVariant& backdrop, const IntRect& patchRect,
                        const IntRect& backdropRect, Progress* progress);

// Heals a brush stroke. The target's alpha is the stroke's coverage, and its colour receives the
// healed patch blended over the backdrop. Only positions where the backdrop has a block take part.
// A stroke that covers nothing changes nothing.
void HealStrokeLuma(ImageVariant& patch, const ImageVariant& backdrop, ImageVariant& target,
                    Progress* progress);
void HealStrokeColor(ImageVariant& patch, const ImageVariant& backdrop, ImageVariant& target,
                     Progress* progress);

}  // namespace Calvora

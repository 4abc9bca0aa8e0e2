// What a plane shows, seen straight on.
#pragma once

#include "engine/document/Document.h"
#include "engine/image/ImageVariant.h"
#include "engine/image/Progress.h"

namespace Calvora {

// The texture stands as the plane does on screen: what is up there is up here, and nothing is
// mirrored. At the middle of the network's root plane it is as sharp as the picture.
struct TextureLayout {
  explicit TextureLayout(const Surface& surface);

  IntSize size;
  Quad corners;  // the plane's corners in the texture
};

// In the depth of the document's picture.
ImageTileVariant MakeSurfaceTexture(const Document& document, const Surface& surface,
                                    Progress* progress);

}  // namespace Calvora

#pragma once

#include "engine/export/ByteStream.h"
#include "engine/image/ImageVariant.h"
#include "engine/image/Progress.h"

namespace Calvora {

// Colours and alpha, with 8 or 16 bits for each as the picture has. Progress may be null. What the
// stream throws comes out again; other failures are std::runtime_error or std::bad_alloc.
void WritePNG(const ImageTileVariant& picture, OByteStream& stream, Progress* progress);

}  // namespace Calvora

// A scene as the programs that take it want it.
#pragma once

#include "engine/export/ByteStream.h"
#include "engine/export/Scene.h"

namespace Calvora {

// One mesh with one material for each plane, and the last of the cameras.
void Write3DS(const Scene& scene, OByteStream& stream);

// The size of the picture, and every plane with its corners; before the root of each network its
// camera.
void WriteQDE(const Scene& scene, OByteStream& stream);

}  // namespace Calvora

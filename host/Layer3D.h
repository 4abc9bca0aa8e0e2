// 3D layers: a filter hands over a descriptor that names a scene's file. This host has no layers;
// it keeps the scene beside the result.
#pragma once

#include <string>

#include "plugin/HostInterface.h"

namespace Layer3D {

void OfferSuites();

// The file that a descriptor's handle names; empty when there is none.
std::string GetSceneFile(Canvara::Handle descriptor);

// Copies the scene and its textures into a folder named after the picture: "room-edited-3d".
// Nothing happens without a scene. Throws std::runtime_error, with a text for the user.
void Keep(const std::string& sceneFile, const std::string& picture);

}  // namespace Layer3D

// 3D layers: a filter hands over a descriptor that names a scene's file. This host has no layers;
// it keeps the scene beside the result.
#pragma once

#include <string>

#include "plugin/HostInterface.h"

namespace Layer3D {

void OfferSuites();

// The file that a descriptor's handle names; empty when there is none.
std::string GetSceneFile(Canvara::Handle descriptor);

// Where a picture's layer is kept: "room-edited-3d" for "room-edited.png".
std::string GetFolder(const std::string& picture);

// Copies the scene and its textures there, in place of those of an earlier run; without a scene
// only these go. Throws std::runtime_error, with a text for the user.
void Keep(const std::string& sceneFile, const std::string& picture);

}  // namespace Layer3D

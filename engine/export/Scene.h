// What is exported of a document: its planes in space, with their textures, and the cameras that
// see them as the picture does.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/document/Document.h"
#include "engine/geometry/SceneCamera.h"
#include "engine/geometry/XYZPoint.h"

namespace Calvora {

// Null when the plane's place in space isn't known.
const PlaneCorners* FindPlaneCorners(const Surface* surface);

struct ScenePlane {
  const Surface* surface;
  PlaneCorners corners;
  std::string texture;  // the file's name
  // Where the corners lie in the texture, from (0, 0) at its upper left to (1, 1).
  std::array<Point<double>, 4> textureCorners;
  std::optional<SceneCamera> camera;  // only with the root of a network
  std::unique_ptr<Surface> visible;   // stands in for the document's, where no camera saw that
};

struct Scene {
  // The textures are named after the file.
  Scene(const Document& document, const std::u16string& baseName);

  IntSize pictureSize;
  std::vector<ScenePlane> planes;  // without those whose place isn't known
};

// The file's name without its extension.
std::u16string GetBaseName(const std::u16string& fileName);

}  // namespace Calvora

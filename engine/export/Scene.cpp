#include "engine/export/Scene.h"

#include <cmath>
#include <numbers>

#include "engine/export/SurfaceTexture.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/tools/SurfacesModeManager.h"

namespace Calvora {

namespace {

bool IsFinite(const XYZPoint& p) {
  return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z);
}

// At most five characters that every program takes.
std::string MakeTexturePrefix(const std::u16string& baseName) {
  constexpr std::size_t kLongest = 5;
  std::string prefix;
  for (const char16_t unit : baseName) {
    if (unit > 32 && unit <= 127 && prefix.size() < kLongest) prefix += static_cast<char>(unit);
  }
  return prefix;
}

XYZPoint Cross(const XYZPoint& a, const XYZPoint& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// The engine counts a camera's roll from upright over its root plane. Outside, upright is the z
// axis: here is the angle between the two, seen through the camera.
double GetUprightOffset(const SceneCamera& camera, EVanishPoint rootNormal) {
  if (rootNormal == kVanishPoint2) return 0;
  const XYZPoint sight = camera.pointOfInterest - camera.location;
  const XYZPoint right = Cross(sight, {0, 0, 1});
  const XYZPoint up = Cross(right, sight);
  XYZPoint normal;
  normal.GetByVP(rootNormal) = 1;
  const auto along = [&](const XYZPoint& axis) {
    return (normal.x * axis.x + normal.y * axis.y + normal.z * axis.z) / axis.GetLength();
  };
  return std::atan2(along(right), along(up)) * 180 / std::numbers::pi;
}

std::optional<SceneCamera> FindCamera(const Surface* surface, IntSize pictureSize) {
  const std::shared_ptr<SurfaceRelations> network = surface->GetRelations();
  if (network->GetRootSurface() != surface) return std::nullopt;
  SceneCamera camera = network->GetRelationsProjectionData().GetCamera(*network, pictureSize.width,
                                                                       pictureSize.height);
  camera.roll += GetUprightOffset(camera, surface->GetBox().GetThirdVP());
  const bool isKnown = IsFinite(camera.location) && IsFinite(camera.pointOfInterest) &&
                       std::isfinite(camera.roll) && camera.horizontalAngleOfView > 0;
  return isKnown ? std::optional(camera) : std::nullopt;
}

}  // namespace

const PlaneCorners* FindPlaneCorners(const Surface* surface) {
  const SurfaceProjectionData& data =
      surface->GetRelations()->GetRelationsProjectionData().GetProjectionData(surface);
  if (!data.valid) return nullptr;
  // One that hangs from a plane whose place isn't known has none either.
  const PlaneCorners& corners = data.corners;
  for (const XYZPoint& corner : corners) {
    if (!IsFinite(corner)) return nullptr;
  }
  return corners[0] == corners[3] ? nullptr : &corners;
}

Scene::Scene(const Document& document, const std::u16string& baseName)
    : pictureSize(document.GetData().GetSourceImage()->GetSize()) {
  const std::string prefix = MakeTexturePrefix(baseName);
  for (const Surface* surface : document.GetData().GetSurfacesModeManager()->GetSurfaces()) {
    const PlaneCorners* corners = FindPlaneCorners(surface);
    if (!corners) continue;
    const TextureLayout layout(*surface);
    ScenePlane plane{surface,
                     *corners,
                     prefix + std::to_string(planes.size()) + ".png",
                     {},
                     FindCamera(surface, pictureSize)};
    for (int i = 0; i < 4; ++i) {
      plane.textureCorners[i] = {layout.corners[i].x / layout.size.width,
                                 layout.corners[i].y / layout.size.height};
    }
    planes.push_back(std::move(plane));
  }
}

std::u16string GetBaseName(const std::u16string& fileName) {
  const std::size_t dot = fileName.rfind(u'.');
  return dot == std::u16string::npos || dot == 0 ? fileName : fileName.substr(0, dot);
}

}  // namespace Calvora

#include "engine/export/Scene.h"

#include <cmath>
#include <numbers>

#include "engine/export/SurfaceTexture.h"
#include "engine/geometry/BoxConstruction.h"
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

// Without three vanishing points around the middle of the picture, no camera has seen it.
bool HasCamera(const SurfaceRelations& network) {
  return network.GetRelationsProjectionData().cameraStatus ==
         SurfaceRelationsProjectionData::kSolved;
}

std::optional<SceneCamera> FindCamera(const Surface* surface, IntSize pictureSize) {
  const std::shared_ptr<SurfaceRelations> network = surface->GetRelations();
  if (network->GetRootSurface() != surface || !HasCamera(*network)) return std::nullopt;
  SceneCamera camera = network->GetRelationsProjectionData().GetCamera(*network, pictureSize.width,
                                                                       pictureSize.height);
  camera.roll += GetUprightOffset(camera, surface->GetBox().GetThirdVP());
  const bool isKnown = IsFinite(camera.location) && IsFinite(camera.pointOfInterest) &&
                       std::isfinite(camera.roll) && camera.horizontalAngleOfView > 0;
  return isKnown ? std::optional(camera) : std::nullopt;
}

// A plane on its own that was clicked a little aside, as a camera can have seen it. Null for one
// that needs no change, or more than that.
std::unique_ptr<Surface> MakeVisible(const Surface& surface, const Point<double>& centre) {
  constexpr double kUnnoticed = 1.75;  // pixels
  const SurfaceRelations& network = *surface.GetRelations();
  const bool isAlone = !surface.GetParent() && surface.GetChildren(true).empty();
  if (!isAlone || HasCamera(network)) return nullptr;
  const std::optional<SurfaceBox> box = MakeVisibleBox(surface.GetBox(), centre, kUnnoticed);
  if (!box) return nullptr;
  return std::make_unique<Surface>(
      *box,
      std::make_shared<SurfaceRelations>(nullptr, nullptr, network.GetGridSize(),
                                         network.GetMeasureLength(), false, &centre),
      nullptr, true);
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
    std::unique_ptr<Surface> visible = MakeVisible(*surface, document.GetViewCenter());
    if (visible) surface = visible.get();
    const PlaneCorners* corners = FindPlaneCorners(surface);
    if (!corners) continue;
    const TextureLayout layout(*surface);
    ScenePlane exported{surface,
                        *corners,
                        prefix + std::to_string(planes.size()) + ".png",
                        {},
                        FindCamera(surface, pictureSize),
                        std::move(visible)};
    for (int i = 0; i < 4; ++i) {
      exported.textureCorners[i] = {layout.corners[i].x / layout.size.width,
                                    layout.corners[i].y / layout.size.height};
    }
    planes.push_back(std::move(exported));
  }
}

std::u16string GetBaseName(const std::u16string& fileName) {
  const std::size_t dot = fileName.rfind(u'.');
  return dot == std::u16string::npos || dot == 0 ? fileName : fileName.substr(0, dot);
}

}  // namespace Calvora

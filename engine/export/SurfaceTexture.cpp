/*
 * Lays out an upright rectangular texture for a plane and fills it from the document's picture.
 * TextureLayout settles the size in pixels and which texture corner each corner of the plane
 * takes; MakeSurfaceTexture builds from both the map from texture to picture and samples through
 * it.
 */
#include "engine/export/SurfaceTexture.h"

#include <algorithm>
#include <cmath>

#include "engine/geometry/BoxConstruction.h"
#include "engine/geometry/SurfaceRelations.h"
#include "engine/image/WarpedBlend.h"

namespace Calvora {

namespace {

// A plane that reaches far toward the horizon has no end of pixels.
constexpr double kLongestSide = 16384;

int RoundSide(double length) {
  return std::max(1, static_cast<int>(std::round(std::min(length, kLongestSide))));
}

}  // namespace

TextureLayout::TextureLayout(const Surface& surface) {
  // The box moves a corner a little, where its sides are parallel.
  corners = MakeRectangleSurfaceBox(surface.GetBox(), {0, 0, 1, 1}).GetQuad();
  for (Point<double>& corner : corners.corners) {
    // Back to exactly 0 or 1, which the level test below and WriteSurface compare with ==.
    corner = {std::round(corner.x), std::round(corner.y)};
  }
  const bool isLevel = corners[0].y == corners[1].y;  // side 1
  const XYRect extent = surface.GetExtent();
  constexpr double kStepsPerUnit = 10;  // of GetCenterScale
  const double scale = surface.GetRelations()->GetRootSurface()->GetCenterScale().x * kStepsPerUnit;
  const double width = (isLevel ? extent.width : extent.height) * scale;
  const double height = (isLevel ? extent.height : extent.width) * scale;
  // One factor for both sides keeps the shape: 32768 by 8192 becomes 16384 by 4096.
  const double reduction = std::min(1.0, kLongestSide / std::max(width, height));
  size = {RoundSide(width * reduction), RoundSide(height * reduction)};
  for (Point<double>& corner : corners.corners) {
    corner = {corner.x * size.width, corner.y * size.height};
  }
}

ImageTileVariant MakeSurfaceTexture(const Document& document, const Surface& surface,
                                    Progress* progress) {
  const ImageVariant& picture = *document.GetData().GetSourceImage()->GetWorkImage();
  const TextureLayout layout(surface);
  Matrix3 toPicture, fromSquare;
  SquareToQuad(toPicture, surface.GetBox().GetQuad());
  SquareToQuad(fromSquare, layout.corners);
  // A texture point goes back to the unit square first, then on to the plane's quad in the
  // picture.
  toPicture.Multiply(Invert(fromSquare));

  ImageTileVariant texture = ImageTileVariant::Create(picture.GetKind(), layout.size);
  BlendWarpedTile(picture, texture, texture.GetBounds(), toPicture, kSampleBicubic, false, false,
                  progress);
  return texture;
}

}  // namespace Calvora

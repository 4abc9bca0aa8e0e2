/*
 * Writes a scene as tagged text: the picture's size, then the surfaces in the scene's order, each
 * with its corners and the name of its texture. A camera is tied to its surface only by standing
 * right before it, so the two must be written together.
 */
#include <string>

#include "engine/export/SceneFormats.h"

namespace Calvora {

namespace {

void WritePoint(OByteStream& stream, std::string_view element, const XYZPoint& point) {
  stream << "<" << element << ">" << point.x << "," << point.y << "," << point.z << "</" << element
         << ">\n";
}

void WriteNumber(OByteStream& stream, std::string_view element, double value) {
  stream << "<" << element << ">" << value << "</" << element << ">\n";
}

// A texture's name starts with characters of the document's file name, which may include & or <.
// Each character is looked at once, so the & of an entity just added isn't escaped again.
std::string Escape(const std::string& text) {
  std::string escaped;
  for (const char c : text) {
    if (c == '&') {
      escaped += "&amp;";
    } else if (c == '<') {
      escaped += "&lt;";
    } else if (c == '>') {
      escaped += "&gt;";
    } else {
      escaped += c;
    }
  }
  return escaped;
}

void WriteCamera(OByteStream& stream, const SceneCamera& camera) {
  stream << "<camera>\n";
  WritePoint(stream, "location", camera.location);
  WritePoint(stream, "pointOfInterest", camera.pointOfInterest);
  WriteNumber(stream, "roll", camera.roll);
  WriteNumber(stream, "angleOfView", camera.horizontalAngleOfView);
  stream << "</camera>\n";
}

void WriteSurface(OByteStream& stream, const ScenePlane& plane) {
  constexpr struct {
    std::string_view element;
    Point<double> place;
  } kCorners[] = {
      {"topLeft", {0, 0}}, {"topRight", {1, 0}}, {"bottomRight", {1, 1}}, {"bottomLeft", {0, 1}}};
  stream << "<surface>\n";
  for (const auto& [element, place] : kCorners) {
    for (int i = 0; i < 4; ++i) {
      // The corners come in any order and are found by their place in the texture. Exact
      // comparison works because TextureLayout rounds them to 0 or 1 before scaling, and Scene
      // divides by the same size.
      if (plane.textureCorners[i] == place) WritePoint(stream, element, plane.corners[i]);
    }
  }
  stream << "<texture>" << Escape(plane.texture) << "</texture>\n</surface>\n";
}

}  // namespace

void WriteQDE(const Scene& scene, OByteStream& stream) {
  stream << "<qd>\n<canvas>" << double(scene.pictureSize.width) << ","
         << double(scene.pictureSize.height) << "</canvas>\n";
  for (const ScenePlane& plane : scene.planes) {
    if (plane.camera) WriteCamera(stream, *plane.camera);
    WriteSurface(stream, plane);
  }
  stream << "</qd>\n";
}

}  // namespace Calvora

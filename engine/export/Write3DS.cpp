/*
 * Builds a scene as a tree of 3DS chunks and writes it in one pass at the end. Group, Make and
 * Value create single chunks, AddAll hangs children under one and returns it for nesting, and
 * MakeMaterial, MakeObject and MakeCamera put together the larger branches. Lengths are worked out
 * during writing, so every child must be in place before that. A value's C++ type decides its
 * width in the file, hence the explicit integer types and casts.
 */
#include <string>

#include "engine/export/Chunk3DS.h"
#include "engine/export/SceneFormats.h"
#include "engine/geometry/Lines.h"

namespace Calvora {

namespace {

using Chunk = std::shared_ptr<Chunk_3DS>;

template <typename... Children>
Chunk AddAll(Chunk parent, const Children&... children) {
  (parent->AddChild(children), ...);
  return parent;
}

// A chunk without a value, with one, and a value in the data of its parent.
template <typename... Children>
Chunk Group(std::uint16_t id, const Children&... children) {
  return AddAll(std::make_shared<Chunk_3DS>(id, true), children...);
}
template <typename T, typename... Children>
Chunk Make(std::uint16_t id, T value, const Children&... children) {
  return AddAll(std::make_shared<Typed_Chunk_3DS<T>>(id, true, std::move(value)), children...);
}
template <typename T>
Chunk Value(T value) {
  return std::make_shared<Typed_Chunk_3DS<T>>(0, false, std::move(value));
}

// The level's type sets the width: std::uint8_t gives a chunk of 6 + 3 bytes, float one of 6 + 12.
template <typename Level>
Chunk MakeColor(std::uint16_t id, Level level) {
  return Group(id, Value(level), Value(level), Value(level));
}

// The texture's file name is also the material's name, by which the faces in MakeObject refer to
// it.
Chunk MakeMaterial(const std::string& texture) {
  constexpr std::uint8_t kBody = 150, kShine = 229;
  const Chunk color = MakeColor(0x0011, kBody), linearColor = MakeColor(0x0012, kBody);
  return Group(0xAFFF, Make(0xA000, texture), Group(0xA200, Make(0xA300, texture)),
               Group(0xA010, color, linearColor), Group(0xA020, color, linearColor),
               Group(0xA030, MakeColor(0x0011, kShine), MakeColor(0x0012, kShine)));
}

// Four 16-bit values without a head, 8 bytes in all: three indices into plane.corners, then the
// edge flags.
Chunk MakeFace(std::array<std::uint16_t, 3> corners) {
  constexpr std::uint16_t kVisibleEdges = 5;
  Chunk face = std::make_shared<Chunk_3DS>(0, false);
  for (const std::uint16_t corner : corners) face->AddChild(Value(corner));
  return AddAll(face, Value(kVisibleEdges));
}

Chunk MakeObject(const ScenePlane& plane) {
  constexpr std::size_t kExtension = 4;
  const std::string& texture = plane.texture;
  // House0.png gives House0.
  const std::string name =
      texture.size() > kExtension ? texture.substr(0, texture.size() - kExtension) : texture;

  constexpr std::uint16_t kVertices = 4, kFaces = 2;
  const Chunk vertices = Group(0x4110, Value(kVertices));
  for (const XYZPoint& corner : plane.corners) vertices->AddChild(Value(corner));
  const Chunk mapping = Group(0x4140, Value(kVertices));
  for (const auto& [x, y] : plane.textureCorners) {
    // textureCorners counts y downward, the file upward: the upper left corner (0, 0) becomes (0,
    // 1).
    AddAll(mapping, Value(static_cast<float>(x)), Value(static_cast<float>(1 - y)));
  }
  // The side that shows in the picture is the front.
  const Quad& quad = plane.surface->GetBox().GetQuad();
  // The two triangles share the edge between 1 and 2 and run along it in opposite directions, so
  // both face the same way. Reversing one list means reversing the other.
  const bool positive = IsPositiveOrientation(quad[0], quad[1], quad[3]);
  const Chunk faces =
      Group(0x4120, Value(kFaces),
            MakeFace(positive ? std::array<std::uint16_t, 3>{2, 1, 0}
                              : std::array<std::uint16_t, 3>{0, 1, 2}),
            MakeFace(positive ? std::array<std::uint16_t, 3>{1, 2, 3}
                              : std::array<std::uint16_t, 3>{3, 2, 1}),
            Make(0x4130, texture, Value(kFaces), Value(std::uint16_t{0}), Value(std::uint16_t{1})));
  return Make(0x4000, name, Group(0x4100, vertices, mapping, faces));
}

Chunk MakeCamera(const SceneCamera& camera) {
  // An angle of 60 gives 40. FindCamera keeps only angles above 0, so the division below has a
  // valid divisor.
  constexpr double kLens = 2400;  // times the angle of view
  // The std::string is spelt out because a bare literal would make T a pointer, and GetSize3DS
  // would count the pointer's size.
  return Make(0x4000, std::string("Camera"),
              Group(0x4700, Value(camera.location), Value(camera.pointOfInterest),
                    Value(static_cast<float>(camera.roll)),
                    Value(static_cast<float>(kLens / camera.horizontalAngleOfView)),
                    Group(0x4720, Value(10.0F), Value(1000.0F))));
}

}  // namespace

void Write3DS(const Scene& scene, OByteStream& stream) {
  const Chunk editor =
      Group(0x3D3D, Make(0x3D3E, std::uint32_t{3}), Make(0x0100, 0.393701F), Make(0x1400, 1.0F),
            Make(0x1420, std::int16_t{512}), Make(0x1450, 3.0F), Make(0x1460, 1.0F),
            Group(0x1500, Value(0.0F), Value(0.0F), Value(0.0F)),
            Group(0x2100, MakeColor(0x0010, 1.0F), MakeColor(0x0013, 1.0F)));
  const SceneCamera* camera = nullptr;
  for (const ScenePlane& plane : scene.planes) {
    AddAll(editor, MakeMaterial(plane.texture), MakeObject(plane));
    // A later camera replaces an earlier one. The pointer looks into scene, which outlives this
    // call.
    if (plane.camera) camera = &*plane.camera;
  }
  if (camera) editor->AddChild(MakeCamera(*camera));
  const Chunk keyframes = Group(
      0xB000, Group(0xB00A, Value(std::int16_t{5}), Value(std::string()), Value(std::int32_t{30})));

  oLittleEndByteStream binary(stream);
  Group(0x4D4D, Make(0x0002, std::uint32_t{3}), editor, keyframes)->Write(binary);
}

}  // namespace Calvora

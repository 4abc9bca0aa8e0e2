/*
 * Exports a document as a set of files: one PNG for each plane of its Scene, then the two scene
 * files that name them. WriteSceneFiles only lists the writers; each texture is rendered when its
 * own writer runs and freed when that ends. GetSceneFileNames and CountScenePlanes build a Scene
 * in the same way, to tell beforehand what would be written.
 */
#include "engine/export/WriteSceneFiles.h"

#include "engine/export/SceneFormats.h"
#include "engine/export/SurfaceTexture.h"
#include "engine/export/WritePNG.h"
#include "engine/image/AlphaFill.h"

namespace Calvora {

namespace {

constexpr char16_t k3DSExtension[] = u".3ds";
constexpr char16_t kQDEExtension[] = u".qde";

// Widens char by char, which holds for ASCII only; texture names have nothing else.
std::u16string ToWide(const std::string& ascii) { return {ascii.begin(), ascii.end()}; }

void WriteTexture(const Document& document, const ScenePlane& plane, OByteStream& stream,
                  Progress& progress) {
  ImageTileVariant texture;
  {
    // The inner scope ends this half of the progress before the half for writing begins.
    Progress rendering(&progress, 0.5);
    texture = MakeSurfaceTexture(document, *plane.surface, &rendering);
    SetTileAlpha(texture, 255);
  }
  Progress writing(&progress, 0.5);
  WritePNG(texture, stream, &writing);
}

}  // namespace

void WriteSceneFiles(Document& document, const std::u16string& fileName, ExportFolder& folder) {
  constexpr std::uint32_t kTextureCapacity = 131072;
  constexpr std::uint32_t kSceneCapacity = 32768;
  // Textures show the picture alone: without a brush's preview, and in its full size.
  document.GetData().FinishPendingWork();
  document.GetData().GetSourceImage()->ReleaseProxy();
  const std::u16string baseName = GetBaseName(fileName);
  const Scene scene(document, baseName);
  Progress progress;
  std::vector<ExportedFile> files;
  for (const ScenePlane& plane : scene.planes) {
    // The capture refers to the element in scene.planes, not to the loop's variable. So scene, its
    // planes and progress must stay in place until WriteFiles returns.
    files.push_back(
        MakeBufferedFile(ToWide(plane.texture), kTextureCapacity, [&](OByteStream& stream) {
          // With four planes each texture has a quarter of the progress, an eighth for rendering
          // and an eighth for writing.
          Progress part(&progress, 1.0 / static_cast<double>(scene.planes.size()));
          WriteTexture(document, plane, stream, part);
        }));
  }
  // Whoever finds a scene finds its textures.
  files.push_back(MakeBufferedFile(baseName + kQDEExtension, kSceneCapacity,
                                   [&](OByteStream& stream) { WriteQDE(scene, stream); }));
  files.push_back(MakeBufferedFile(baseName + k3DSExtension, kSceneCapacity,
                                   [&](OByteStream& stream) { Write3DS(scene, stream); }));
  folder.WriteFiles(files);
}

std::vector<std::u16string> GetSceneFileNames(const Document& document,
                                              const std::u16string& fileName) {
  const std::u16string baseName = GetBaseName(fileName);
  std::vector<std::u16string> names{baseName + k3DSExtension, baseName + kQDEExtension};
  // The loop's reference to the member keeps the temporary Scene alive until the loop ends.
  for (const ScenePlane& plane : Scene(document, baseName).planes) {
    names.push_back(ToWide(plane.texture));
  }
  return names;
}

// The base name goes only into the textures' names, so it has no effect on the count.
std::size_t CountScenePlanes(const Document& document) {
  return Scene(document, u"").planes.size();
}

}  // namespace Calvora

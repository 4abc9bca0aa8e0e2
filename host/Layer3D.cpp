/*
 * Offers the suites with which a filter describes a 3D layer, and copies the scene that it names,
 * with its textures, into a folder beside the picture. The filter puts a path into a descriptor
 * and gets back a handle that holds this path as text. Which textures belong to a scene is read
 * from the chunks of the scene file itself, both when copying and when clearing away an earlier
 * copy.
 */
#include "host/Layer3D.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <stdexcept>
#include <vector>

#include "host/FileWriting.h"
#include "host/Memory.h"
#include "host/Suites.h"
#include "platform/Files.h"
#include "platform/Text.h"

namespace Canvara {

struct HostStringData {
  std::u16string text;
};
struct LayerDescriptorData {
  std::map<Code, std::string> texts;
};

}  // namespace Canvara

namespace Layer3D {
namespace {

using namespace Canvara;
namespace fs = std::filesystem;

constexpr char kSceneName[] = "temp.3ds";  // as it is kept

constexpr StringSuite kStrings{
    .make = [](const char16_t* text, std::uint32_t units, HostString* string) -> Result {
      *string = new HostStringData{{text, std::find(text, text + units, u'\0')}};
      return 0;
    },
    .reserved1 = {},
    .release = [](HostString string) -> Result {
      delete string;
      return 0;
    },
    .reserved14 = {},
    .getLength = nullptr,
    .getText = nullptr,
};

constexpr LayerSuite kLayers{
    .make = [](LayerDescriptor* descriptor) -> Result {
      *descriptor = new LayerDescriptorData;
      return 0;
    },
    .free = [](LayerDescriptor descriptor) -> Result {
      delete descriptor;
      return 0;
    },
    .reserved2 = {},
    .makeHandle = [](LayerDescriptor descriptor, Handle* handle) -> Result {
      *handle = Memory::MakeHandle(descriptor->texts[LayerSuite::kFile]);
      return 0;
    },
    .reserved40 = {},
    .putString = [](LayerDescriptor descriptor, Code key, HostString string) -> Result {
      descriptor->texts[key] = Platform::ToLinuxPath(string->text);
      return 0;
    },
};

// The names of the texture files in a run of chunks. Each has an id, its length, and its data.
void FindTextures(std::string_view chunks, std::vector<std::string>& names) {
  constexpr std::size_t kHeader = 6;
  constexpr unsigned kFileName = 0xA300;
  constexpr unsigned kParents[] = {0x4D4D, 0x3D3D, 0xAFFF, 0xA200};
  const auto read = [&](std::size_t offset, int bytes) {
    // Numbers are stored lowest byte first, so the loop starts from the last: the bytes 00 A3 give
    // 0xA300.
    std::size_t value = 0;
    while (bytes-- > 0) value = value << 8 | static_cast<std::uint8_t>(chunks[offset + bytes]);
    return value;
  };
  while (chunks.size() >= kHeader) {
    const std::size_t id = read(0, 2);
    // The length includes the header. At least 6 makes each turn use something up, so the loop
    // ends; at most what is left keeps the data inside the view. A length of 0 counts as 6, and
    // one of 1000 with 40 bytes left as 40.
    const std::size_t size = std::clamp(read(2, 4), kHeader, chunks.size());
    const std::string_view data = chunks.substr(kHeader, size - kHeader);
    if (id == kFileName) names.emplace_back(data.substr(0, data.find('\0')));
    // Only these ids hold further chunks; the data of others is skipped.
    if (std::ranges::find(kParents, id) != std::end(kParents)) FindTextures(data, names);
    chunks.remove_prefix(size);
  }
}

std::vector<std::string> GetTextures(const fs::path& sceneFile) {
  std::ifstream file(sceneFile, std::ios::binary);
  const std::string scene{std::istreambuf_iterator<char>(file), {}};
  std::vector<std::string> names;
  FindTextures(scene, names);
  // A folder in the name is dropped, "maps/wood.jpg" becoming "wood.jpg": textures are looked for
  // right beside the scene.
  for (std::string& name : names) name = fs::path(name).filename();
  return names;
}

// What others have put there stays.
void RemoveScene(const fs::path& folder) {
  std::error_code isGone;
  // The kept scene is the only list of its textures, so it goes after them. A file that is missing
  // already is no error.
  for (const std::string& name : GetTextures(folder / kSceneName)) {
    fs::remove(folder / name, isGone);
  }
  fs::remove(folder / kSceneName, isGone);
  rmdir(folder.c_str());  // when it is empty
}

}  // namespace

void OfferSuites() {
  Suites::Offer(&kStrings);
  Suites::Offer(&kLayers);
}

std::string GetSceneFile(Handle descriptor) {
  return descriptor ? Memory::GetBytes(descriptor) : std::string();
}

std::string GetFolder(const std::string& picture) {
  return fs::path(picture).replace_extension().string() + "-3d";
}

void Keep(const std::string& sceneFile, const std::string& picture) {
  const fs::path folder = GetFolder(picture);
  // Lasts until the function returns, so the clearing away after a failure is covered too.
  const UninterruptedStep step;
  RemoveScene(folder);
  if (sceneFile.empty()) return;
  try {
    std::error_code error;
    fs::create_directories(folder, error);
    if (error) throw std::runtime_error(folder.string() + ": " + error.message());
    // The scene is written before its textures: if one of them fails, RemoveScene reads from it
    // which copies to take away.
    WriteFile(folder / kSceneName, ReadFile(sceneFile));
    for (const std::string& name : GetTextures(sceneFile)) {
      WriteFile(folder / name, ReadFile(fs::path(sceneFile).replace_filename(name)));
    }
  } catch (const std::runtime_error& error) {
    RemoveScene(folder);
    throw std::runtime_error(std::string("the 3D layer isn't kept: ") + error.what());
  }
}

}  // namespace Layer3D

// What is exported of a room has to be that room again, to programs that know nothing of us.
#include <gtest/gtest.h>
#include <lib3ds/camera.h>
#include <lib3ds/file.h>
#include <lib3ds/material.h>
#include <lib3ds/mesh.h>
#include <png.h>
#include <tinyxml2.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <random>
#include <ranges>

#include "MemoryFolder.h"
#include "engine/export/Scene.h"
#include "engine/export/WritePNG.h"
#include "engine/export/WriteSceneFiles.h"
#include "tests/engine/measure/MeasuredRoom.h"

namespace Calvora {
namespace {

using Scene3DS = std::unique_ptr<Lib3dsFile, decltype(&lib3ds_file_free)>;

// The library loads by path, so the bytes go through a temporary file named after the process. The
// result is null if loading fails, and callers have to check it.
Scene3DS Read3DS(const std::string& bytes) {
  const std::string path =
      std::filesystem::temp_directory_path() / ("scene-" + std::to_string(getpid()) + ".3ds");
  // The unnamed stream is destroyed at the end of this statement, which closes the file before the
  // library opens it.
  std::ofstream(path, std::ios::binary) << bytes;
  Scene3DS scene(lib3ds_file_load(path.c_str()), lib3ds_file_free);
  std::filesystem::remove(path);
  return scene;
}

struct Picture {
  explicit Picture(const std::string& bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    EXPECT_TRUE(png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()));
    image.format = PNG_FORMAT_BGRA;
    size = {static_cast<int>(image.width), static_cast<int>(image.height)};
    // The second call writes straight into this buffer, so it has to be sized in between; a row
    // stride of 0 means tightly packed rows.
    pixels.resize(std::size_t{image.width} * image.height);
    EXPECT_TRUE(png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr));
  }
  ImagePixel At(double u, double v) const {
    // Without the limit, u = 1 would land one pixel beyond the right edge.
    const int x = std::min(static_cast<int>(u * size.width), size.width - 1);
    // Texture rows count from the top while v rises from the bottom: v = 1 gives row 0, and v = 0
    // is limited to the last row.
    const int y = std::min(static_cast<int>((1 - v) * size.height), size.height - 1);
    return pixels[static_cast<std::size_t>(y) * size.width + x];
  }
  IntSize size;
  std::vector<ImagePixel> pixels;
};

XYZPoint ToPoint(const float* p) { return {p[0], p[1], p[2]}; }

// For x and y axes in this order the result is the z axis.
XYZPoint Cross(const XYZPoint& a, const XYZPoint& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

// A camera over the z axis, turned clockwise by its roll.
struct Camera {
  // Only position, target, roll and angle are used, so the last value does not matter.
  explicit Camera(const Lib3dsCamera& read)
      : Camera(SceneCamera{ToPoint(read.position), ToPoint(read.target), read.roll, read.fov, 0}) {}
  // Each vector is computed from those before it, so the member order below matters. Looking along
  // y gives right as +x and down as -z. A sight along z itself has no right and would divide by
  // zero. Half the angle of view spans half the width: 90 degrees over 1000 pixels give a focal
  // length of 500.
  explicit Camera(const SceneCamera& seen)
      : location(seen.location),
        sight(Unit(seen.pointOfInterest - location)),
        right(Unit(Cross(sight, {0, 0, 1}))),
        down(Cross(sight, right)),
        roll(seen.roll * std::numbers::pi / 180),
        focalLength(MeasuredRoom::kSize.width / 2 /
                    std::tan(seen.horizontalAngleOfView * std::numbers::pi / 360)) {}
  static XYZPoint Unit(const XYZPoint& p) { return p * (1 / p.GetLength()); }

  Point<double> See(const XYZPoint& point) const {
    const XYZPoint way = point - location;
    // These are the point's offsets to the right, downward and in depth. The depth must be
    // positive, as a point behind the camera would come out mirrored.
    const double x = Dot(way, right), y = Dot(way, down), z = Dot(way, sight);
    const Point<double> turned{x * std::cos(roll) + y * std::sin(roll),
                               y * std::cos(roll) - x * std::sin(roll)};
    // The sight meets the picture in its middle, 500,400 of 1000 by 800.
    return Point<double>{500, 400} + turned * (focalLength / z);
  }
  XYZPoint location, sight, right, down;
  double roll, focalLength;
};

class SceneExport : public testing::Test, public MeasuredRoom {
 protected:
  void Export(const std::u16string& name = u"Room & more.3ds") {
    // Files of an earlier export must not satisfy a later check.
    folder.files.clear();
    WriteSceneFiles(document, name, folder);
  }
  const std::string& Get(const std::u16string& name) { return folder.files.at(name); }
  // Widens byte by byte, which is right for ASCII names only.
  const std::string& Get(const std::string& name) {
    return Get(std::u16string(name.begin(), name.end()));
  }

  // Every mesh stands where the plane is in the picture, and shows what the picture shows there.
  void CheckMeshes(const Lib3dsFile& scene) {
    // Needs a camera in the file; callers assert that before they come here.
    const Camera camera(*scene.cameras);
    for (const Lib3dsMesh* mesh = scene.meshes; mesh; mesh = mesh->next) {
      ASSERT_EQ(mesh->points, 4U);
      ASSERT_EQ(mesh->faces, 2U);
      ASSERT_EQ(mesh->texels, 4U);
      const Picture texture(Get(std::string(mesh->name) + ".png"));
      EXPECT_EQ(mesh->faceL[0].material, std::string(mesh->name) + ".png");
      // Vertices 1 and 2 are the neighbours of vertex 0, so corner + a * s + b * t covers the
      // whole plane for s and t from 0 to 1. The texture coordinates are blended with the same s
      // and t.
      const XYZPoint corner = ToPoint(mesh->pointL[0].pos);
      const XYZPoint a = ToPoint(mesh->pointL[1].pos) - corner;
      const XYZPoint b = ToPoint(mesh->pointL[2].pos) - corner;
      const float(*uv)[2] = mesh->texelL;
      int same = 0, all = 0;
      // Samples the centres of 8 by 8 fields, 0.0625 to 0.9375, and so keeps away from the edges.
      for (double s = 0.0625; s < 1; s += 0.125) {
        for (double t = 0.0625; t < 1; t += 0.125) {
          const Point<double> seen = camera.See(corner + a * s + b * t);
          const RoomColor truth = LookIntoRoom(scene_, seen);
          const ImagePixel pixel =
              texture.At(uv[0][0] + s * (uv[1][0] - uv[0][0]) + t * (uv[2][0] - uv[0][0]),
                         uv[0][1] + s * (uv[1][1] - uv[0][1]) + t * (uv[2][1] - uv[0][1]));
          EXPECT_EQ(pixel.alpha, 255);
          // Resampling shifts colours a little, so fewer than 8 levels apart counts as the same.
          same += std::abs(pixel.green - truth.green) < 8;
          ++all;
        }
      }
      // Of 64 samples at least 61 have to match, as 64 * 0.95 is 60.8.
      EXPECT_GT(same, all * 0.95) << mesh->name;
      // The first vertex is the plane's first corner.
      double nearest = 1e9;
      for (const Surface* plane : planes.GetSurfaces()) {
        nearest = std::min(nearest, Distance(camera.See(corner), plane->GetBox().GetQuad()[0]));
      }
      EXPECT_LT(nearest, 0.1);
    }
  }

  MemoryFolder folder;
  // Inside CheckMeshes the parameter scene hides the fixture's member, which stays within reach
  // under this name.
  const PinholeScene& scene_ = scene;
};

TEST_F(SceneExport, OtherProgramsSeeTheRoomThatThePictureShows) {
  LayPlanes();
  // Whichever plane the others hang on, the exported room has to look the same from its camera.
  for (Surface* root : {floor, sideWall}) {
    planes.MakeRoot(root);
    Export();
    // Three textures, the .3ds file and the .qde file.
    EXPECT_EQ(folder.files.size(), 5U);
    const Scene3DS read = Read3DS(Get(u"Room & more.3ds"));
    ASSERT_TRUE(read && read->cameras && !read->cameras->next);
    // Meshes get a shortened name with a number, and the texture's file is that name with .png.
    EXPECT_EQ(std::string(read->meshes->name), "Room&0");
    CheckMeshes(*read);
  }
  for (const char* texture : {"Room&0", "Room&1", "Room&2"}) {
    const Picture picture(Get(std::string(texture) + ".png"));
    // Skips the five characters of Room& and leaves the digit.
    SavePicture("exported-texture-" + std::string(texture + 5), picture.size.width,
                picture.size.height, picture.pixels.data(), picture.size.width * 4);
  }

  tinyxml2::XMLDocument xml;
  // The texture names contain an ampersand, so parsing succeeds only if it was escaped.
  ASSERT_EQ(xml.Parse(Get(u"Room & more.qde").c_str()), tinyxml2::XML_SUCCESS);
  const tinyxml2::XMLElement* root = xml.FirstChildElement("qd");
  ASSERT_TRUE(root);
  EXPECT_STREQ(root->FirstChildElement("canvas")->GetText(), "1000,800");
  const Scene3DS read = Read3DS(Get(u"Room & more.3ds"));
  const Lib3dsMesh* mesh = read->meshes;
  const tinyxml2::XMLElement* surface = root->FirstChildElement("surface");
  // Both files have to list the planes in the same order. The check after the loop fails if either
  // list is longer.
  for (; mesh && surface; mesh = mesh->next, surface = surface->NextSiblingElement("surface")) {
    EXPECT_EQ(surface->FirstChildElement("texture")->GetText(), std::string(mesh->name) + ".png");
    for (unsigned i = 0; i < 4; ++i) {
      const char* const kNames[] = {"bottomLeft", "bottomRight", "topLeft", "topRight"};
      // Texture coordinates of 0 or 1 choose the corner: (1, 0) gives 1, bottomRight, and (0, 1)
      // gives 2, topLeft.
      const int place = std::lround(mesh->texelL[i][0]) + 2 * std::lround(mesh->texelL[i][1]);
      float p[3];
      ASSERT_EQ(std::sscanf(surface->FirstChildElement(kNames[place])->GetText(), "%f,%f,%f", &p[0],
                            &p[1], &p[2]),
                3);
      ExpectNear(ToPoint(p), ToPoint(mesh->pointL[i].pos), 0.01);
    }
  }
  EXPECT_FALSE(mesh || surface);
  const tinyxml2::XMLElement* camera = root->FirstChildElement("camera");
  ASSERT_TRUE(camera);
  EXPECT_FALSE(camera->NextSiblingElement("camera"));
  EXPECT_NEAR(camera->FirstChildElement("angleOfView")->DoubleText(), read->cameras->fov, 0.01);
}

TEST_F(SceneExport, AnyWallCanBeTheOnlyOne) {
  const XYZPoint kWalls[][4] = {{{0, 3, -2}, {4, 3, -2}, {4, 3, 0}, {0, 3, 0}},
                                {{4, 3, -2}, {4, 0, -2}, {4, 0, 0}, {4, 3, 0}},
                                {{4, 3, 0}, {0, 3, 0}, {0, 0, 0}, {4, 0, 0}}};
  for (const auto& wall : kWalls) {
    // Each wall has to yield a camera on its own, without help from the planes of the round
    // before.
    planes.RemoveAllSurfaces();
    ClickPlane({See(wall[0]), See(wall[1]), See(wall[2]), See(wall[3])});
    Export();
    const Scene3DS read = Read3DS(Get(u"Room & more.3ds"));
    ASSERT_TRUE(read && read->cameras && read->meshes);
    CheckMeshes(*read);
  }
}

// Walls seen by a level camera, whose corners were clicked up to some pixels beside.
TEST_F(SceneExport, ACameraSeesTheWallWhereItWasClicked) {
  // The fixed seed repeats the same walls in every run, so a failure can be reproduced.
  std::minstd_rand random(7);
  const auto between = [&](double least, double most) {
    return std::uniform_real_distribution<double>(least, most)(random);
  };
  // Returns fewer than four points if a corner is too near to the camera or outside the picture;
  // the caller then draws another wall.
  const auto clickWall = [&](double aside) {
    std::vector<Point<double>> clicks;
    const PinholeScene room(between(-1.3, 1.3), 0);
    const XYZPoint corner{between(-3, 0), between(-1, 1), between(-2, 0)};
    const XYZPoint along{between(1, 5), 0, 0}, up{0, 0, between(1, 3)};
    for (const XYZPoint& seen : {corner, corner + along, corner + along + up, corner + up}) {
      const Point<double> point =
          room.Project(seen) + Point<double>{between(-aside, aside), between(-aside, aside)};
      const bool isInside =
          point.x >= 0 && point.x <= kSize.width && point.y >= 0 && point.y <= kSize.height;
      if (room.ToCamera(seen).z > 1 && isInside) {
        // Whole pixels, as clicks are, which adds up to half a pixel of error each way.
        clicks.push_back({std::round(point.x), std::round(point.y)});
      }
    }
    return clicks;
  };
  for (const int aside : {0, 1, 2, 3}) {
    int walls = 0, cameras = 0;
    while (walls < 100) {
      const std::vector<Point<double>> clicks = clickWall(aside);
      if (clicks.size() < 4) continue;
      // Only walls with four usable corners count towards the 100.
      ++walls;
      planes.RemoveAllSurfaces();
      ClickPlane(clicks);
      const Scene exported(document, u"wall");
      // Not every set of clicks fits a camera. Such walls are passed over here but still count,
      // and the check after the loop allows 10 of 100.
      if (exported.planes.empty() || !exported.planes[0].camera) continue;
      ++cameras;
      const Camera camera(*exported.planes[0].camera);
      for (const XYZPoint& corner : exported.planes[0].corners) {
        const Point<double> seen = camera.See(corner);
        const auto distance = [&](const Point<double>& click) { return Distance(seen, click); };
        // Measures from the corner to the nearest click, so the order of the exported corners
        // plays no part.
        EXPECT_LT(std::ranges::min(clicks | std::views::transform(distance)), 2);
      }
    }
    EXPECT_GE(cameras, 90);
  }
}

TEST_F(SceneExport, LeavesOutWhatHasNoPlace) {
  // A wall that narrows upward although it is seen from above: no camera shows it like that.
  ClickPlane({{130, 115}, {690, 210}, {690, 495}, {120, 590}});
  // The leading dot belongs to the name and starts no extension, so the files are .room.3ds and
  // .room.qde.
  Export(u".room");
  // Without a plane that can be placed there are no textures, just the two scene files.
  EXPECT_EQ(folder.files.size(), 2U);
  EXPECT_EQ(Get(u".room.3ds").size(), 159U);
  EXPECT_EQ(Get(u".room.qde"), "<qd>\n<canvas>1000,800</canvas>\n</qd>\n");
}

TEST_F(SceneExport, FailuresComeOutAndLeaveWhatWasThere) {
  LayPlanes();
  Export(u"old");
  // A copy, since the exports below write to the same folder.
  const auto before = folder.files;
  // The limits stop the export at different sizes of file. As the room is unchanged, a file that
  // was written again equals the old one, and only a cut one would differ.
  for (const std::uint64_t capacity : {0, 1000, 20000}) {
    folder.capacity = capacity;
    EXPECT_THROW(WriteSceneFiles(document, u"old", folder), std::runtime_error);
    EXPECT_EQ(folder.files, before);
  }
}

TEST_F(SceneExport, DrawsPlanesAndMeasurements) {
  LayPlanes();
  Measure({0.5, 3, -0.5}, {3.5, 3, -0.5});
  Measure({0.5, 0.5, 0}, {0.5, 2.5, 0});
  // Only the last extension is replaced, which gives room.x.dxf.
  WriteDXF(document, u"room.x.txt", folder);
  std::istringstream lines(Get(u"room.x.dxf"));
  std::string code, value, entity;
  std::map<std::string, std::vector<std::map<int, double>>> entities;
  // The format is pairs of lines, a code and its value.
  while (std::getline(lines, code) && std::getline(lines, value)) {
    // Code 0 starts an entity, and the pairs after it belong to that entity. Numbers are taken
    // only for those named 3D..., as other values may be text.
    if (code == "0") {
      entity = value;
      entities[entity].emplace_back();
    } else if (!entities.empty() && entity.starts_with("3D")) {
      entities[entity].back()[std::stoi(code)] = std::stod(value);
    }
  }
  EXPECT_EQ(entity, "EOF");
  EXPECT_FALSE(std::getline(lines, code));
  const auto point = [](std::map<int, double>& values, int index) {
    // Point number index has x, y and z under 10, 20 and 30 plus index; at() throws if one is
    // missing.
    return XYZPoint{values.at(10 + index), values.at(20 + index), values.at(30 + index)};
  };
  ASSERT_EQ(entities["3DFACE"].size(), 3U);
  ASSERT_EQ(entities["3DLINE"].size(), 2U);
  double area = 0;
  for (auto& face : entities["3DFACE"]) {
    // The corners run around the face, so 1 and 3 are the neighbours of 0, and 2 has to lie at the
    // sum of both sides.
    const XYZPoint a = point(face, 1) - point(face, 0), b = point(face, 3) - point(face, 0);
    ExpectNear(point(face, 2), point(face, 0) + a + b, 0.01);
    area = std::max(area, Cross(a, b).GetLength());
  }
  const double meter = std::sqrt(area / 12);  // the floor has 4 by 3
  // The file's unit is arbitrary, so the largest face, the floor of 12 squares, gives the scale:
  // an area of 48 would mean 2 units a meter.
  double lengths[2];
  for (int i = 0; i < 2; ++i) {
    auto& line = entities["3DLINE"][i];
    lengths[i] = (point(line, 1) - point(line, 0)).GetLength() / meter;
  }
  // The lines may come in either order; sorted, they have to be 2 and 3 long.
  std::ranges::sort(lengths);
  EXPECT_NEAR(lengths[0], 2, 0.02);
  EXPECT_NEAR(lengths[1], 3, 0.03);
}

TEST(WritePNG, KeepsSixteenBits) {
  ImageTileVariant tile = ImageTileVariant::Create(ImageKind::Depth16, {2, 1});
  tile.Get16()->SetPixel({0, 16384, 32768, 32768}, 0, 0);
  tile.Get16()->SetPixel({1, 2, 3, 32768}, 1, 0);
  MemoryStream stream;
  WritePNG(tile, stream, nullptr);
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  ASSERT_TRUE(png_image_begin_read_from_memory(&image, stream.bytes.data(), stream.bytes.size()));
  EXPECT_TRUE(image.format & PNG_FORMAT_FLAG_LINEAR);
  // In a PNG the bit depth follows the signature, the header chunk's length and type, the width
  // and the height: 8 + 4 + 4 + 4 + 4 = 24.
  EXPECT_EQ(stream.bytes[24], 16);
  // The picture is never read to its end, so what the library holds for it has to be released by
  // hand.
  png_image_free(&image);
}

TEST(WritePNG, RefusesWhatNoFileCanHold) {
  MemoryStream stream;
  // A width of 0 is not allowed in a PNG.
  const ImageTileVariant empty = ImageTileVariant::Create(ImageKind::Depth8, {0, 1});
  EXPECT_THROW(WritePNG(empty, stream, nullptr), std::runtime_error);
}

TEST(ByteStreams, BufferedBytesCanBeWrittenOver) {
  MemoryStream target;
  OBufferedByteStream stream(target, 4);
  const auto write = [&](std::string_view text) { static_cast<OByteStream&>(stream) << text; };
  write("abc");
  stream.Seek(1);
  write("B");
  // Three bytes fit into the buffer of 4, and moving back inside it writes nothing out.
  EXPECT_EQ(target.bytes, "");
  stream.Seek(3);
  write("defghij");  // too long for the buffer
  EXPECT_EQ(target.bytes, "aBcdefghij");
  write("k");
  stream.Seek(0);
  write("A");
  // Moving to 0 left the buffered range, so k was written out, while the new A still waits.
  EXPECT_EQ(target.bytes, "aBcdefghijk");
  stream.Flush();
  EXPECT_EQ(target.bytes, "ABcdefghijk");
  // The position follows the last byte written, A at 0, and not the end of the file.
  EXPECT_EQ(stream.Tell(), 1U);
}

}  // namespace
}  // namespace Calvora

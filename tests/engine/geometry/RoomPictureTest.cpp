// Draws a room corner with the grids of its three joined planes over it. The tiles are half a metre
// wide, and so are the grids: each line runs between light tiles and dark ones.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "PinholeScene.h"
#include "RoomPicture.h"
#include "engine/geometry/Lines.h"
#include "tests/support/Picture.h"

namespace Calvora {
namespace {

class Canvas {
 public:
  Canvas(int width, int height) : width_(width), height_(height), pixels_(4 * width * height) {}

  void Set(int x, int y, const RoomColor& color, double cover) {
    if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
    std::uint8_t* pixel = &pixels_[4 * (static_cast<std::size_t>(y) * width_ + x)];
    const double channels[] = {color.blue, color.green, color.red};
    for (int i = 0; i < 3; ++i) {
      pixel[i] = static_cast<std::uint8_t>(pixel[i] * (1 - cover) + channels[i] * cover + 0.5);
    }
  }
  // A soft line about two pixels wide.
  void DrawLine(const Segment& line, const RoomColor& color) {
    const Point<double> way = line.second - line.first;
    const bool flat = std::abs(way.x) > std::abs(way.y);
    const double length = std::max(std::abs(way.x), std::abs(way.y));
    for (double t = 0; t <= length; ++t) {
      const Point<double> p = line.first + way * (t / length);
      const double across = flat ? p.y : p.x;
      for (int i = -1; i <= 2; ++i) {
        const double pixel = std::floor(across) + i;
        const double cover = std::clamp(1.5 - std::abs(pixel - across), 0., 1.);
        Set(static_cast<int>(flat ? std::round(p.x) : pixel),
            static_cast<int>(flat ? pixel : std::round(p.y)), color, cover);
      }
    }
  }
  void Save(const char* name) const {
    SavePicture(name, width_, height_, pixels_.data(), width_ * 4);
  }

 private:
  int width_, height_;
  std::vector<std::uint8_t> pixels_;
};

// Just beside it, nearly all of a line has a light tile on one side and a dark one on the other.
bool RunsBetweenTiles(const PinholeScene& scene, const Segment& line) {
  const Point<double> way = line.second - line.first;
  const Point<double> across = Point<double>{-way.y, way.x} * (1 / std::hypot(way.x, way.y));
  int different = 0;
  for (int i = 1; i < 100; ++i) {
    const Point<double> p = line.first + way * (i * 0.01);
    different += LookIntoRoom(scene, p + across).green != LookIntoRoom(scene, p - across).green;
  }
  return different > 85;
}

TEST(Picture, RoomCornerWithThreeJoinedPlanes) {
  constexpr int kWidth = 1000, kHeight = 800;
  RoomCorner room;
  room.relations->SetGridSize(room.DataOf(room.floor).unitLengths.at(kVanishPoint0) / 8);
  Canvas canvas(kWidth, kHeight);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x) {
      canvas.Set(x, y, LookIntoRoom(room.scene, {x + 0.0, y + 0.0}), 1);
    }
  }
  const struct {
    const Surface* plane;
    RoomColor color;
    std::size_t lines;
  } grids[] = {{room.floor, {230, 120, 20}, 8 + 6},
               {room.backWall, {40, 40, 220}, 8 + 4},
               {room.sideWall, {60, 150, 20}, 6 + 4}};
  for (const auto& [plane, color, expected] : grids) {
    std::size_t count = 0;
    for (const auto& [vanish, lines] : room.DataOf(plane).GetGridLines()) {
      for (const Segment& line : lines) {
        canvas.DrawLine(line, color);
        EXPECT_TRUE(RunsBetweenTiles(room.scene, line));
      }
      // The last step falls on the plane's edge, but for rounding.
      for (const Segment& line : lines) {
        count += Distance(line.first, lines.back().first) > 0.01 || &line == &lines.back();
      }
    }
    EXPECT_NEAR(static_cast<double>(count), static_cast<double>(expected), 2);
    const Quad& q = plane->GetBox().GetQuad();
    for (const auto& [from, to] : {std::pair{0, 1}, {1, 3}, {3, 2}, {2, 0}}) {
      for (const double shift : {-0.7, 0.7}) {
        canvas.DrawLine(
            {q[from] + Point<double>{shift, shift}, q[to] + Point<double>{shift, shift}}, color);
      }
    }
  }
  canvas.Save("room-corner");
}

}  // namespace
}  // namespace Calvora

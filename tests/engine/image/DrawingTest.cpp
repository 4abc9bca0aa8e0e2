// Lines, brush tips and a reduced picture.
#include <gtest/gtest.h>

#include <limits>
#include <set>

#include "engine/image/AreaCopy.h"
#include "engine/image/DrawThickLine.h"
#include "engine/image/RenderDiscMatte.h"
#include "engine/image/SourceImage.h"
#include "tests/support/Looks.h"
#include "tests/support/Picture.h"

namespace Calvora {
namespace {

using Pixels = std::set<std::pair<int, int>>;

ImageVariant MakeCanvas(IntSize size, ImagePixel color) {
  auto image = std::make_unique<TiledImage<ImagePixel>>(size, true);
  for (auto pixel = image->Begin(), end = image->End(); pixel != end; ++pixel) *pixel = color;
  return {std::move(image), nullptr};
}

// The canvas starts with alpha 0 and the line is drawn with alpha 9, so a nonzero alpha marks a
// drawn pixel. Being a set, the result does not depend on the order of drawing.
Pixels DrawLine(IntPoint from, IntPoint to, int width) {
  ImageVariant canvas = MakeCanvas({20, 20}, {});
  DrawThickLine(from, to, canvas, {9, 9, 9, 9}, width);
  Pixels drawn;
  for (int y = 0; y < 20; ++y) {
    for (int x = 0; x < 20; ++x) {
      if (canvas.Get8()->GetPixel(x, y).alpha) drawn.insert({x, y});
    }
  }
  return drawn;
}

// The longer axis advances one pixel at a time and the other is rounded, halves upward here: from
// (2, 2) to (6, 4), x = 3 gives 2.5 and so row 3. A width of 2 at 5 covers 4 and 5, a width of 3
// at 0 loses its part at -1, and a width of 0 draws nothing.
TEST(DrawThickLineTest, Steps) {
  EXPECT_EQ(DrawLine({2, 2}, {6, 4}, 1), (Pixels{{2, 2}, {3, 3}, {4, 3}, {5, 4}, {6, 4}}));
  EXPECT_EQ(DrawLine({0, 0}, {2, 5}, 1), (Pixels{{0, 0}, {0, 1}, {1, 2}, {1, 3}, {2, 4}, {2, 5}}));
  EXPECT_EQ(DrawLine({3, 3}, {0, 0}, 1), (Pixels{{0, 0}, {1, 1}, {2, 2}, {3, 3}}));
  EXPECT_EQ(DrawLine({5, 5}, {5, 5}, 1), (Pixels{{5, 5}}));
  EXPECT_EQ(DrawLine({5, 5}, {5, 5}, 2), (Pixels{{4, 4}, {5, 4}, {4, 5}, {5, 5}}));
  EXPECT_EQ(DrawLine({0, 0}, {0, 0}, 3), (Pixels{{0, 0}, {1, 0}, {0, 1}, {1, 1}}));
  EXPECT_EQ(DrawLine({5, 5}, {9, 5}, 0), Pixels{});
}

// The distance between these ends does not fit into an int, and visiting each step would take over
// four billion rounds. The visible part must still be the same as for a line that ends at the
// canvas border.
TEST(DrawThickLineTest, FarEndsCostNothing) {
  constexpr int kFar = std::numeric_limits<int>::max();
  Pixels diagonal;
  for (int i = 0; i < 20; ++i) diagonal.insert({i, i});
  EXPECT_EQ(DrawLine({-kFar, -kFar}, {kFar, kFar}, 1), diagonal);
  EXPECT_EQ(DrawLine({kFar, 4}, {-kFar - 1, 4}, 1), DrawLine({0, 4}, {19, 4}, 1));
  EXPECT_EQ(DrawLine({kFar, 4}, {kFar, kFar}, 3), Pixels{});
}

int GetAlpha(const TiledImage<MattePixel>& matte, int x, int y) {
  return matte.GetPixel(x, y).alpha;
}

TEST(RenderDiscMatteTest, OutlineIsEightfold) {
  Plane<float> plane({9, 9});
  DrawCircleOutline(plane, {4, 4}, 3, 7);
  Pixels drawn;
  for (int y = 0; y < 9; ++y) {
    for (int x = 0; x < 9; ++x) {
      // Cells are noted relative to the center. Comparing with exactly 7 also catches a cell that
      // is added to twice where two arcs meet.
      if (plane[y][x] == 7) drawn.insert({x - 4, y - 4});
    }
  }
  EXPECT_EQ(drawn, (Pixels{{3, 0},
                           {-3, 0},
                           {0, 3},
                           {0, -3},
                           {3, 1},
                           {3, -1},
                           {-3, 1},
                           {-3, -1},
                           {1, 3},
                           {1, -3},
                           {-1, 3},
                           {-1, -3},
                           {2, 2},
                           {2, -2},
                           {-2, 2},
                           {-2, -2}}));
}

TEST(RenderDiscMatteTest, SmallAndLargeTips) {
  TiledImage<MattePixel> small({41, 41}, true);
  RenderDiscMatte(small, 17, 255, 0);
  EXPECT_EQ(GetAlpha(small, 20, 20), 255);
  EXPECT_EQ(GetAlpha(small, 0, 0), 0);
  int between = 0;
  // Counts the values strictly between 0 and 255. Row 9 lies 11 above the center, where a circle
  // of radius 17 is cut on both sides, hence at least two.
  for (int x = 0; x < 41; ++x) between += GetAlpha(small, x, 9) % 255 != 0;
  EXPECT_GE(between, 2) << "the edge is anti-aliased";

  TiledImage<MattePixel> large({120, 120}, true);
  RenderDiscMatte(large, 50, 200, 0);
  for (int x = 0; x < 120; ++x) {
    // At this size the edge is hard: 59 - 50 to 59 + 50 is covered in full and the rest is 0.
    ASSERT_EQ(GetAlpha(large, x, 59), x >= 9 && x <= 109 ? 200 : 0) << x;
  }
  RenderDiscMatte(large, 30, 200, 20);
  // Without blur the disc would span columns 29 to 89. The blur must reach out to 25 and weaken
  // 33.
  EXPECT_GT(GetAlpha(large, 25, 59), 0);
  EXPECT_LT(GetAlpha(large, 33, 59), 200);
}

// Paints a round tip into a square whose upper left corner is at the given point. The square is
// larger than the diameter by the blur on each side, so the soft edge has room. Colors are mixed
// by the tip's alpha, and the result is always opaque.
void StampTip(ImageVariant& canvas, IntPoint at, int diameter, int blur, ImagePixel color) {
  const int size = diameter + 2 * blur;
  TiledImage<MattePixel> tip({size, size}, true);
  RenderDiscMatte(tip, diameter / 2 - 1, 255, blur);
  for (int y = 0; y < size; ++y) {
    for (int x = 0; x < size; ++x) {
      const ImagePixel old = canvas.Get8()->GetPixel(at.x + x, at.y + y);
      const int a = GetAlpha(tip, x, y);
      const auto mix = [a](int over, int under) {
        return std::uint8_t((over * a + under * (255 - a)) / 255);
      };
      canvas.Get8()->SetPixel(
          at.x + x, at.y + y,
          {mix(color.blue, old.blue), mix(color.green, old.green), mix(color.red, old.red), 255});
    }
  }
}

TEST(PictureTest, LinesTipsAndProxy) {
  auto picture = std::make_unique<ImageVariant>(MakeCanvas({640, 480}, {225, 230, 235, 255}));
  for (int i = 0; i <= 12; ++i) {
    const int width = i % 4 == 0 ? 3 : 1;
    DrawThickLine({20 + i * 25, 20}, {70 + i * 17, 230}, *picture, {200, 90, 20, 255}, width);
    DrawThickLine({20 + i * 4, 20 + i * 17}, {320 - i * 4, 20 + i * 17}, *picture,
                  {200, 90, 20, 255}, width);
  }
  for (int i = 0; i < 8; ++i) {
    // At x = 160, halfway along, these lines are centered on rows 270, 296 and so on, 26 apart.
    // Even the widest, 15 pixels, stays clear of its neighbor, which the count at the end relies
    // on.
    DrawThickLine({20, 260 + i * 28}, {300, 280 + i * 24}, *picture, {40, 40, 160, 255}, 1 + i * 2);
  }
  StampTip(*picture, {350, 30}, 60, 0, {60, 120, 40, 255});
  StampTip(*picture, {440, 20}, 60, 10, {60, 120, 40, 255});
  StampTip(*picture, {340, 140}, 240, 20, {30, 60, 200, 255});
  StampTip(*picture, {560, 40}, 9, 0, {0, 0, 0, 255});
  StampTip(*picture, {580, 40}, 19, 0, {0, 0, 0, 255});

  SourceImage image(std::move(picture), u"");
  Image<ImagePixel> both({960, 480}, true);
  // The full picture has to be copied before BuildProxy, because the same getter is expected to
  // give the reduced one afterwards. That one goes to the right, at (640, 120), centered in
  // height.
  CopyImageToTile(*image.GetWorkImage()->Get8(), both, {0, 0, 640, 480}, {0, 0, 640, 480},
                  CompositeMode::Copy);
  image.BuildProxy(0.5);
  CopyImageToTile(*image.GetWorkImage()->Get8(), both, {0, 0, 320, 240}, {640, 120, 320, 240},
                  CompositeMode::Copy);
  SavePicture("image-lines-tips-proxy", 960, 480, both.Row(0), 960 * 4);

  const SavedPicture saved("image-lines-tips-proxy");
  Looks looks;
  // Right and bottom are exclusive. The last two boxes are reduced tips: (350, 30) halves to (175,
  // 15) and lands at (815, 135).
  const struct {
    int left, top, right, bottom;
  } tips[] = {{350, 30, 410, 90}, {440, 20, 520, 100},  {340, 140, 620, 420}, {560, 40, 569, 49},
              {580, 40, 599, 59}, {815, 135, 845, 165}, {810, 190, 950, 330}};
  for (const auto& tip : tips) looks.Add(saved, tip);
  EXPECT_EQ(looks.Take(), "abcdefg");
  // Lines of 1, 3, 5 .. 15 pixels, one below the other.
  std::vector<int> widths;
  // Walks down column 160. A pixel of the line color, red 160 and green and blue 40, starts a new
  // count if the one above differs, and otherwise extends the last count.
  for (int y = 255; y < 480; ++y) {
    const bool isLine = saved.At(160, y) == 0xA02828;
    if (isLine && saved.At(160, y - 1) != 0xA02828) widths.push_back(0);
    if (isLine) ++widths.back();
  }
  EXPECT_EQ(widths, (std::vector{1, 3, 5, 7, 9, 11, 13, 15}));
}

}  // namespace
}  // namespace Calvora

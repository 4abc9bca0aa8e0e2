/*
 * Checks planes of numbers and the filters on them, mostly against small results that can be
 * worked out by hand. The blur and the box mean are also compared with slow versions that visit
 * every tap of every cell. Those tests need the same noise twice, once to filter and once as the
 * unchanged start; it comes from a generator seeded with the width. The blur must agree to the
 * last bit in each vector form, so its slow version also has to add in the same order.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <random>

#include "engine/image/ColorLuma.h"
#include "engine/image/Plane.h"
#include "engine/image/PlaneFilter.h"
#include "tests/engine/image/FailingMemory.h"
#include "tests/support/VectorForms.h"

namespace Calvora {
namespace {

Plane<float> MakeRow(const std::vector<float>& values) {
  Plane<float> plane({static_cast<int>(values.size()), 1});
  std::copy(values.begin(), values.end(), plane[0]);
  return plane;
}

// Reads each row through its own pointer and so doesn't rely on rows following one another without
// gaps.
std::vector<float> GetCells(const Plane<float>& plane) {
  std::vector<float> cells;
  for (int y = 0; y < plane.height; ++y)
    cells.insert(cells.end(), plane[y], plane[y] + plane.width);
  return cells;
}

Plane<float> MakeNoise(IntSize size) {
  Plane<float> plane(size);
  // A fixed seed makes two calls with the same size return equal planes. The values are whole
  // numbers up to 255, which a float holds exactly.
  std::minstd_rand random(size.width);
  for (int y = 0; y < size.height; ++y) {
    for (int x = 0; x < size.width; ++x) plane[y][x] = static_cast<float>(random() % 256);
  }
  return plane;
}

TEST(PlaneTest, CellsStartAtZeroAndImpossibleSizesAreRefused) {
  const Plane<unsigned short> plane({70, 3});
  for (int y = 0; y < 3; ++y) EXPECT_EQ(std::count(plane[y], plane[y] + 70, 0), 70);
  constexpr int kMax = std::numeric_limits<int>::max();
  EXPECT_THROW(Plane<float>({-1, 4}), bad_alloc_image);
  // In 32 bits, 4 * -2147483646 would wrap to 8 and kMax * kMax to 1, both harmless-looking
  // numbers of cells. The sizes must be refused all the same.
  EXPECT_THROW(Plane<float>({4, -2147483646}), bad_alloc_image);
  EXPECT_THROW(Plane<float>({kMax, kMax}), bad_alloc_image);
  // A possible size for which memory runs out must end in the same exception as an impossible one.
  FailingMemory memory(0);
  EXPECT_THROW(Plane<float>({4, 4}), bad_alloc_image);
}

TEST(PlaneTest, ShrinkTakesMeansOfBlocks) {
  Plane<float> plane({5, 5});
  for (int i = 0; i < 25; ++i) plane[i / 5][i % 5] = static_cast<float>(i);
  // The odd fifth row and column are left out. The first block holds 0, 1, 5 and 6, whose mean is
  // 3.
  EXPECT_EQ(GetCells(*ShrinkPlane(plane, 0.5)), (std::vector<float>{3, 5, 13, 15}));

  Plane<unsigned char> bytes({2, 2});
  bytes[0][0] = 1;
  bytes[0][1] = bytes[1][0] = bytes[1][1] = 2;
  // 7 / 4 is 1.75, and bytes drop the fraction.
  EXPECT_EQ((*ShrinkPlane(bytes, 0.5))[0][0], 1);
}

TEST(PlaneTest, ExpandInterpolatesWhereTheMaskAllows) {
  Plane<float> result({4, 1});
  ExpandPlane(MakeRow({0, 256}), 2, result, nullptr);
  // Cell 1 lies halfway between 0 and 256. Cell 3 has no right neighbour to blend with and repeats
  // the last value.
  EXPECT_EQ(GetCells(result), (std::vector<float>{0, 128, 256, 256}));
  Plane<unsigned char> mask({4, 1});
  mask[0][1] = 1;
  ExpandPlane(MakeRow({8, 8}), 2, result, &mask);
  // Only cell 1 is let through by the mask; the others keep what the first call wrote.
  EXPECT_EQ(GetCells(result), (std::vector<float>{0, 8, 256, 256}));
}

TEST(PlaneTest, MatteGetsTruncatedBytes) {
  TiledImage<MattePixel> matte({5, 1}, true);
  CopyPlaneToMatte(MakeRow({254.9f, 300, -0.5f, 1e20f, std::nanf("")}), matte);
  // Values beyond a byte wrap instead of stopping at 255: 300 - 256 is 44. The huge value and the
  // one that is not a number give 0.
  const std::vector<int> expected{254, 44, 0, 0, 0};
  for (int x = 0; x < 5; ++x) EXPECT_EQ(matte.GetPixel(x, 0).alpha, expected[x]) << x;
}

TEST(PlaneFilterTest, KernelHalvesAtSigma) {
  const GaussianBlur one({9, 9}, 1);
  // At a distance of sigma the weight is half that of the centre, and all weights add up to 1.
  EXPECT_EQ(one.GetKernel(), (std::vector<float>{0.25, 0.5, 0.25}));
  EXPECT_EQ(one.GetTailSums(), (std::vector<float>{0.25}));
  EXPECT_EQ(GaussianBlur({9, 9}, 1.5f).GetKernel().size(), 5u);
  EXPECT_EQ(GaussianBlur({9, 9}, 2).GetKernel().size(), 5u);
  EXPECT_THROW(GaussianBlur({9, 9}, std::numeric_limits<float>::infinity()), bad_alloc_image);

  Plane<float> spike = MakeRow({0, 0, 4, 0, 0});
  PlaneFilter(spike.rows.get(), spike.GetSize()).GaussianBlur(spike.GetBounds(), 1);
  EXPECT_EQ(GetCells(spike), (std::vector<float>{0, 1, 2, 1, 0}));
  Plane<float> edge = MakeRow({8, 0});
  PlaneFilter(edge.rows.get(), edge.GetSize()).GaussianBlur(edge.GetBounds(), 1);
  // Beyond the end the border cell repeats: 8 * 0.5 + 8 * 0.25 + 0 * 0.25 is 6.
  EXPECT_EQ(edge[0][0], 6);
}

// One cell of a line, its taps added from near to far, those beyond an end all at once.
template <class GetCell>
float BlurCell(const GaussianBlur& blur, int position, int size, GetCell cell) {
  const int radius = static_cast<int>(blur.GetTailSums().size());
  float sum = cell(position) * blur.GetKernel()[radius];
  for (const int side : {-1, 1}) {
    for (int j = 1; j <= radius; ++j) {
      const int tap = position + side * j;
      if (tap < 0 || tap >= size) {
        // The tail sum holds the weights from distance j outwards. The border cell stands for all
        // of those taps, so this side is finished.
        sum += blur.GetTailSums()[radius - j] * cell(tap < 0 ? 0 : size - 1);
        break;
      }
      sum += cell(tap) * blur.GetKernel()[radius + side * j];
    }
  }
  return sum;
}

TEST(PlaneFilterTest, BlurAddsTapsInOrder) {
  InEachVectorForm([] {
    // With sigma 30 the taps reach past both ends of a plane of 13 by 5, so both tails enter a
    // single cell.
    for (const auto& [size, sigma] : {std::pair{IntSize{301, 77}, 7.3f},
                                      {{120, 90}, 20.0f},
                                      {{13, 5}, 30.0f},
                                      {{5, 40}, 0.5f}}) {
      const Plane<float> start = MakeNoise(size);
      Plane<float> plane = MakeNoise(size);
      Plane<unsigned char> mask(size);
      // Every fifth row, from row 2 on, is closed to writing. Its cells still count as neighbours
      // of others.
      for (int y = 0; y < size.height; ++y) std::fill_n(mask[y], size.width, y % 5 != 2);
      const IntRect rect{2, 1, size.width - 3, size.height - 2};
      PlaneFilter(plane.rows.get(), size, mask.rows.get()).GaussianBlur(rect, sigma);

      const GaussianBlur blur(size, sigma);
      // All rows are blurred, even outside the rectangle and under a 0 mask, because the columns
      // read them from there.
      Plane<float> rows(size);
      for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
          rows[y][x] = BlurCell(blur, x, size.width, [&](int i) { return start[y][i]; });
        }
      }
      int wrong = 0;
      for (int y = 0; y < size.height; ++y) {
        for (int x = 0; x < size.width; ++x) {
          const float expected =
              rect.Contains(x, y) && mask[y][x]
                  ? BlurCell(blur, y, size.height, [&](int i) { return rows[i][x]; })
                  : start[y][x];
          // Compared exactly: a different order of additions would already show in the rounding.
          wrong += plane[y][x] != expected;
        }
      }
      EXPECT_EQ(wrong, 0) << size.width << " " << sigma;
    }
  });
}

TEST(PlaneFilterTest, BoxSweepTakesMeansOfSquares) {
  const IntSize size{43, 22};
  const Plane<float> start = MakeNoise(size);
  Plane<unsigned char> mask(size);
  for (int y = 0; y < size.height; ++y) std::fill_n(mask[y], size.width, y % 4 != 0);
  // Radius 30 makes squares of 61 cells, larger than the plane both ways, so border cells are
  // counted repeatedly.
  for (const int radius : {1, 6, 30}) {
    Plane<float> plane = MakeNoise(size);
    PlaneFilter filter(plane.rows.get(), size, mask.rows.get());
    const IntRect rect{1, 3, 40, 18};
    const float change = filter.BoxSweep(rect, radius);
    double largest = 0;
    for (int y = 0; y < size.height; ++y) {
      for (int x = 0; x < size.width; ++x) {
        double sum = 0;
        for (int v = -radius; v <= radius; ++v) {
          for (int h = -radius; h <= radius; ++h) {
            // Cells beyond the plane repeat its border; 21 and 42 are the last row and column.
            sum += start[std::clamp(y + v, 0, 21)][std::clamp(x + h, 0, 42)];
          }
        }
        const bool written = rect.Contains(x, y) && mask[y][x];
        const double mean = sum / ((2 * radius + 1) * (2 * radius + 1));
        ASSERT_NEAR(plane[y][x], written ? mean : start[y][x], 1e-4) << x << " " << y;
        // The returned change is the largest difference in any written cell. Cells outside the
        // rectangle or under a 0 mask don't count.
        if (written) largest = std::max(largest, std::fabs(start[y][x] - mean));
      }
    }
    EXPECT_NEAR(change, largest, 1e-4);
    EXPECT_EQ(filter.BoxSweep({4, 4, 0, 5}, radius), 0);
    EXPECT_EQ(filter.BoxSweep({0, 4, 43, 1}, radius), 0) << "nothing is written under a 0 mask";
  }
}

TEST(ColorLumaTest, KeepsTheHue) {
  struct Case {
    Color color;
    double factor;
    Color expected;
  };
  // The first number stays as it is. The first colour's channels fall by 51, 53 and 51 instead of
  // shrinking by 0.6 each, so their distances nearly remain. Black rises to 1, and full red
  // doesn't return exactly even with factor 1.
  for (const Case& c : {Case{{255, 79, 128, 255}, 0.6, {255, 28, 75, 204}},
                        {{255, 0, 0, 0}, 0.6, {255, 1, 1, 1}},
                        {{7, 255, 255, 255}, 0.6, {7, 153, 153, 153}},
                        {{255, 255, 0, 0}, 1.0, {255, 221, 16, 0}}}) {
    EXPECT_EQ(ScaleColorLuma(c.color, c.factor), c.expected) << int(c.expected.red);
  }
}

}  // namespace
}  // namespace Calvora

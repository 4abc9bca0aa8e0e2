/*
 * Checks the pixmap scaler against averages and interpolations worked out here sample by sample,
 * and against itself run in another way. ScaleRow wraps a vector in one-row pixmaps and hands them
 * to Scale, which runs the scaler once per vector form and compares the pixels. The rounding tests
 * rebuild the expected values from the weight tables that the scaler's table builders return.
 * Later tests follow the counting of steps through cells, callbacks and restarts, for the scaler
 * and for a small CPixProcess, and the last one scales tiles under a heap budget far smaller than
 * the picture.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "framework/draw/CPixmapScaler.h"
#include "framework/draw/CVirtualPixmap.h"
#include "framework/foundation/CService.h"
#include "framework/foundation/CVirtualHeap.h"
#include "tests/framework/draw/Pixmaps.h"
#include "tests/support/VectorForms.h"

namespace Vantor {
namespace {

// The test for float comes first, since its four bytes would otherwise fall through to kByte.
template <typename T>
constexpr ESampleType kType = std::is_same_v<T, float> ? ESampleType::kFloat
                              : sizeof(T) == 2         ? ESampleType::kShort
                                                       : ESampleType::kByte;

// Every vector form must give the same pixels.
template <typename T>
void Scale(CMemoryPixmap& destination, const CMemoryPixmap& source, const CRect& to,
           const CRect& from) {
  // Stays empty until the first vector form has run; that form's pixels are the reference for the
  // rest.
  std::string expected;
  InEachVectorForm([&] {
    // Without this, pixels left by the form before would hide samples that this form fails to
    // write.
    destination.Erase();
    CPixmapScaler(destination, source, to, from, kType<T>).FinishAll();
    const std::string pixels = ReadPixels(destination, to);
    if (expected.empty()) expected = pixels;
    EXPECT_TRUE(pixels == expected);
  });
}

// Each row becomes a pixmap of height 1 with one plane, so its samples lie in sequence and can be
// copied straight from and to vectors. The result is copied out before the local pixmaps go.
template <typename T>
std::vector<T> ScaleRow(const std::vector<T>& row, int width) {
  CMemoryPixmap source(8 * sizeof(T), static_cast<int>(row.size()), 1, 1, 1);
  CMemoryPixmap destination(8 * sizeof(T), width, 1, 1, 1);
  std::memcpy(source.GetBaseAddress(), row.data(), row.size() * sizeof(T));
  Scale<T>(destination, source, destination.GetBounds(), source.GetBounds());
  const T* result = reinterpret_cast<const T*>(destination.GetBaseAddress());
  return {result, result + width};
}

TEST(CPixmapScaler, AveragesAndInterpolates) {
  using Bytes = std::vector<std::uint8_t>;
  // Each result covers 1.5 samples: (10 + 20 / 2) / 1.5 = 13.3 and (20 / 2 + 30) / 1.5 = 26.7,
  // rounded to 13 and 27.
  EXPECT_EQ(ScaleRow<std::uint8_t>({10, 20, 30}, 2), (Bytes{13, 27}));
  // When enlarging, the first and last samples land on the ends of the row and the rest is
  // interpolated: five results lie 100 / 4 = 25 apart, four lie 33.3 apart.
  EXPECT_EQ(ScaleRow<std::uint8_t>({0, 100}, 5), (Bytes{0, 25, 50, 75, 100}));
  EXPECT_EQ(ScaleRow<std::uint8_t>({0, 100}, 4), (Bytes{0, 33, 67, 100}));
  EXPECT_EQ(ScaleRow<std::uint8_t>({7}, 3), (Bytes{7, 7, 7}));
  EXPECT_EQ(ScaleRow<float>({1, 2}, 3), (std::vector<float>{1, 1.5, 2}));
  EXPECT_EQ(ScaleRow<float>({1, 2, 4, 5}, 1), (std::vector<float>{3}));
  // Rows of the largest 16-bit value must come out unchanged: a sum rounded too high would wrap
  // around to 0, one rounded too low would give 65534. The widths lie on both sides of 333.
  for (int width = 1; width < 400; width += 7) {
    EXPECT_EQ(ScaleRow(std::vector<std::uint16_t>(333, 65535), width),
              std::vector<std::uint16_t>(width, 65535));
  }
}

// Every destination sample covers its share of the source, for every ratio.
TEST(CPixmapScaler, CoversTheSourceExactly) {
  std::vector<std::uint8_t> source;
  for (int size = 1; size < 150; ++size) {
    // The row grows by one sample per round, so each size is tried with every smaller width.
    source.push_back(static_cast<std::uint8_t>(size * size * 37));
    for (int width = 1; width < size; ++width) {
      const std::vector<std::uint8_t> result = ScaleRow(source, width);
      const double ratio = static_cast<double>(size) / width;
      for (int x = 0; x < width; ++x) {
        double sum = 0;
        // Sample i counts by the length it shares with the result's span. With size 3 and width 2,
        // result 0 spans 0 to 1.5 and takes all of sample 0 and half of sample 1.
        for (int i = static_cast<int>(x * ratio); i < size && i < (x + 1) * ratio; ++i) {
          sum += source[i] * (std::min(i + 1.0, (x + 1) * ratio) - std::max<double>(i, x * ratio));
        }
        // Rounding may move a result by one half; the rest of the tolerance is for the error of
        // the doubles used here.
        ASSERT_NEAR(result[x], sum / ratio, 0.50001) << size << " to " << width << " at " << x;
      }
    }
  }
}

// A sum that lies between two values is rounded by 64-bit floats, whatever the sample's size.
TEST(CPixmapScaler, RoundsWideSamplesExactly) {
  std::vector<std::uint16_t> source(20'000);
  // The generator keeps its default seed, so each run sees the same samples.
  std::minstd_rand random;
  for (std::uint16_t& sample : source) sample = static_cast<std::uint16_t>(random() >> 8);
  constexpr int kWidth = 14'001;
  const std::vector<std::uint16_t> result = ScaleRow(source, kWidth);

  CMemoryBlock table;
  // The table holds one entry per result. The returned factor turns an entry's weighted sum into
  // the average.
  const double factor = BuildShrinkTable(table, kWidth, 20'000, 0);
  const auto* weight = table.As<ResampleWeight>();
  for (int x = 0; x < kWidth; ++x, ++weight) {
    double sum = double{weight->firstWeight} * source[weight->firstIndex];
    // Samples strictly between the first and the last lie wholly inside the span and count with
    // weight 1.
    for (int i = weight->firstIndex + 1; i < weight->lastIndex; ++i) sum += source[i];
    sum += double{weight->lastWeight} * source[weight->lastIndex];
    ASSERT_EQ(result[x], static_cast<int>(sum * factor + 0.5)) << x;
  }
}

TEST(CPixmapScaler, RoundsEnlargedBytesExactly) {
  std::vector<std::uint8_t> source(10'000);
  std::minstd_rand random;
  for (std::uint8_t& sample : source) sample = static_cast<std::uint8_t>(random() >> 8);
  // At 19'999 the step is 9'999 / 19'998 = 0.5, so every second result lies midway between two
  // samples, and an odd sum of the two ends in exactly one half, which must round up.
  for (const int width : {10'001, 14'003, 19'999, 80'000}) {  // 19'999: every second is a half
    const std::vector<std::uint8_t> result = ScaleRow(source, width);
    CMemoryBlock table;
    BuildEnlargeTable(table, width, 10'000, 0);
    const auto* weight = table.As<ResampleWeight>();
    for (int x = 0; x < width; ++x, ++weight) {
      // Enlarging mixes just two neighbours, and their weights need no further factor.
      const double sum = double{weight->firstWeight} * source[weight->firstIndex] +
                         double{weight->lastWeight} * source[weight->lastIndex];
      ASSERT_EQ(result[x], static_cast<int>(sum + 0.5)) << width << " at " << x;
    }
  }
}

// Scaling both axes at once is scaling x, then y, whatever the kinds, pieces and short cuts.
template <typename T>
void ExpectSeparable() {
  constexpr int kBits = 8 * sizeof(T);
  CMemoryPixmap source(kBits, 260, 140, 2, 4);
  std::minstd_rand random;
  // Fills the whole reserve, both planes and the margin around the rectangle included, so that
  // reading outside it would change the result.
  for (std::uint64_t i = 0; i < source.GetReserved() / sizeof(T); ++i) {
    reinterpret_cast<T*>(source.GetBaseAddress())[i] = static_cast<T>(random() / 3);
  }
  const CRect from{4, 8, 260, 136};  // 256 by 128
  // Mixes whole ratios (256 to 64 or 128), uneven ones, an unchanged axis (width 256, height 128)
  // and enlarging, so that each kind on one axis meets each kind on the other.
  for (const int width : {3, 64, 100, 128, 256, 300}) {
    for (const int height : {1, 32, 64, 77, 128, 200}) {
      CMemoryPixmap both(kBits, width + 5, height, 2, 1);
      CMemoryPixmap first(kBits, width, 128, 2, 1);
      CMemoryPixmap then(kBits, width + 5, height, 2, 1);
      const CRect to{5, 0, width + 5, height};
      Scale<T>(both, source, to, from);
      // The height stays 128, so this pass changes x alone; the next keeps the width and changes y
      // alone. The result in between is stored in samples of type T, so the combined run must
      // round there too.
      Scale<T>(first, source, first.GetBounds(), from);
      Scale<T>(then, first, to, first.GetBounds());
      EXPECT_TRUE(ReadPixels(both, to) == ReadPixels(then, to)) << width << " by " << height;
    }
  }
}

TEST(CPixmapScaler, ScalesAxisByAxis) {
  ExpectSeparable<std::uint8_t>();
  ExpectSeparable<std::uint16_t>();
  ExpectSeparable<float>();
}

TEST(CPixmapScaler, WorksInSteps) {
  const CMemoryPixmap source = MakeNoise(8, {0, 0, 1000, 100}, 1);
  CMemoryPixmap whole(8, 300, 100, 1, 1);
  CMemoryPixmap stepped(8, 300, 100, 1, 1);
  CPixmapScaler scaler(whole, source, whole.GetBounds(), source.GetBounds(), ESampleType::kByte);
  // Cells are 128 wide here: 300 columns give two full cells and one of 44.
  EXPECT_EQ(scaler.GetColumns(), 3);
  EXPECT_EQ(scaler.GetCell(2, 0), (CRect{256, 0, 300, 100}));
  // The ratio 1000 / 300 = 3.3 takes four steps per cell; the ratio of 100 further down takes 128.
  EXPECT_EQ(scaler.FinishAll(), 3 * 4);
  EXPECT_FALSE(scaler.StepAny());

  // A new destination with the same rectangles starts the count again from zero.
  scaler.SetWhole(stepped, source);
  std::int32_t steps = 0;
  // The callback reads the counter that RunAll advances, and returning false stops the run with
  // work left, hence the result false. An empty callback never stops it.
  EXPECT_FALSE(scaler.RunAll(steps, [&](std::int32_t) { return steps < 5; }));
  EXPECT_EQ(steps, 5);
  EXPECT_EQ(scaler.SumDone(), 5);
  EXPECT_EQ(scaler.SumLeft(), 7);
  EXPECT_TRUE(scaler.StepAny());
  EXPECT_TRUE(scaler.RunAll(steps, nullptr));
  EXPECT_TRUE(ReadPixels(stepped) == ReadPixels(whole));

  // Enlarging goes on around a cell that is done already.
  const CRect small{0, 0, 290, 90};
  // Enlarging takes one step per cell, so three cells make three steps.
  scaler.Set(whole, source, whole.GetBounds(), small);
  EXPECT_EQ(scaler.FinishAll(), 3);
  scaler.Set(stepped, source, stepped.GetBounds(), small);
  steps = 0;
  EXPECT_TRUE(scaler.StepCell(1, 0, steps, nullptr));
  EXPECT_EQ(scaler.FinishCell(2, 0), 1);
  EXPECT_EQ(scaler.FinishAll(), 1);
  EXPECT_TRUE(ReadPixels(stepped) == ReadPixels(whole));

  // Once cleared it has nothing to do, and begins anew with the same rectangles.
  scaler.Clear();
  // The rectangles alone give no work while the pixmaps are unset.
  scaler.SetRects(stepped.GetBounds(), small);
  EXPECT_EQ(scaler.FinishAll(), 0);
  // Erased so that the comparison below proves the pixels were written again.
  stepped.Erase();
  scaler.Set(stepped, source, stepped.GetBounds(), small);
  EXPECT_EQ(scaler.FinishAll(), 3);
  EXPECT_TRUE(ReadPixels(stepped) == ReadPixels(whole));

  scaler.SetRects({0, 0, 10, 100}, source.GetBounds());
  EXPECT_EQ(scaler.GetStepsPerCell(), 128);
  scaler.SetRects({0, 0, 10, 100}, {1, 0, 1001, 100});  // leaves the source
  EXPECT_EQ(scaler.SumSteps(), 0);
  EXPECT_EQ(scaler.FinishAll(), 0);
}

// Two steps for each cell, and three more at the end.
struct Work : CPixProcess {
  Work() {
    SetStepsPerCell(2);
    // 25 by 20 in cells of 10 by 10 makes three columns and two rows, so six cells and twelve
    // steps.
    SetGrid({0, 0, 25, 20}, {0, 0, 10, 10});
  }
  // Hands over the rest and zeroes it in one go, so finishing again adds nothing.
  std::int32_t OnFinishAll() override { return std::exchange(rest, 0); }
  std::int32_t OnSumLeft() const override { return rest; }
  std::int32_t rest = 3;
};

TEST(CPixProcess, CountsWhatIsDoneAndLeft) {
  Work work;
  std::int32_t steps = 0;
  // The callback is asked after a step, so one of the two steps is done even though it refuses at
  // once.
  EXPECT_FALSE(work.RunCell(1, 1, steps, [](std::int32_t) { return false; }));
  EXPECT_EQ(work.GetCellLeft(1, 1), 1);
  EXPECT_EQ(work.FinishCell(1, 1), 1);
  EXPECT_EQ(work.StepCellOnce(1, 1), 0);
  EXPECT_TRUE(work.StepCell(1, 1, steps, [](std::int32_t) { return false; }));  // nothing to stop
  EXPECT_EQ(steps, 1);
  // The block holds four cells, of which (1, 1) is done: 3 * 2 = 6 steps. Column 0 then has two
  // cells and 4 steps left.
  EXPECT_EQ(work.FinishBlock({1, 0, 3, 2}), 6);
  EXPECT_EQ(work.SumLeft(), 4 + 3);
  EXPECT_EQ(work.FinishAll(), 4 + 3);
  EXPECT_EQ(work.SumLeft(), 0);
  // The three closing steps are not counted among those done.
  EXPECT_EQ(work.SumDone(), 12);
}

TEST(CPixmapScaler, GivesTheSameThroughPagedTiles) {
  // One megabyte, against 2000 * 1500 * 3 = 9,000,000 bytes of picture, so the tiles cannot all be
  // in memory at once.
  constexpr std::uint64_t kBudget = 1 << 20;
  const CRect large{0, 0, 2000, 1500};
  const CMemoryPixmap source = MakeNoise(8, large, 3);
  CVirtualHeap& heap = *CServiceT<CVirtualHeap>::Get(true);
  heap.SetBudget(kBudget);
  {
    CVirtualPixmap paged(3, 2000, 1500, 3, 8, true, false);
    CopyPixels(paged, source, large, large);
    // The first two shrink both axes by the same ratio, 4 / 3 and 4; the third enlarges x while it
    // shrinks y.
    for (const CPoint size : {CPoint{1500, 1125}, CPoint{500, 375}, CPoint{2100, 400}}) {
      CMemoryPixmap plain(8, size.x, size.y, 3, 4);
      CVirtualPixmap tiled(3, size.x, size.y, 3, 7, false, false);
      CPixmapScaler(plain, source, plain.GetBounds(), large, ESampleType::kByte).FinishAll();
      CPixmapScaler(tiled, paged, tiled.GetBounds(), large, ESampleType::kByte).FinishAll();
      EXPECT_TRUE(ReadPixels(tiled) == ReadPixels(plain)) << size.x;
      EXPECT_LE(heap.GetAllocated(), kBudget);
    }
  }
  // The inner block has ended the virtual pixmaps by now; they must go before the services do.
  CService::DestroyAll();
}

}  // namespace
}  // namespace Vantor

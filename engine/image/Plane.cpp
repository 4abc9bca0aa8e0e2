/*
 * Allocates planes of numbers, changes their resolution and writes them out as coverage. A plane's
 * row table and its cells share one block, so freeing the table frees both. ShrinkPlane averages
 * square blocks and ExpandPlane interpolates between cells, both mapping positions by plain
 * division from the top left corner. CopyPlaneToMatte walks the matte's stored patches and
 * truncates each row through CopyCellsToPixels.
 */
#include "engine/image/Plane.h"

#include <cmath>
#include <cstring>

#include "processor/Vectorized.h"

namespace Calvora {

template <class T>
PlaneRows<T> AllocatePlaneRows(IntSize size) {
  if (size.width < 0 || size.height < 0) throw bad_alloc_image();
  // Rows start on cache lines. Each term has less than 35 bits, but their product may not fit.
  constexpr std::size_t kLine = 64;
  const auto roundUp = [](std::size_t bytes) { return (bytes + kLine - 1) / kLine * kLine; };
  const std::size_t rowBytes = roundUp(std::size_t(size.width) * sizeof(T));
  // The spare line leaves room to move the first cell back to a line boundary without touching the
  // table.
  const std::size_t tableBytes = roundUp(std::size_t(size.height) * sizeof(T*)) + kLine;
  std::size_t bytes;
  if (__builtin_mul_overflow(rowBytes, std::size_t(size.height), &bytes) ||
      __builtin_add_overflow(bytes, tableBytes, &bytes)) {
    throw bad_alloc_image();
  }
  PlaneRows<T> rows;
  try {
    rows.reset(static_cast<T**>(::operator new(bytes)));
  } catch (const std::bad_alloc&) {
    throw bad_alloc_image();
  }
  std::memset(rows.get(), 0, bytes);
  const std::size_t misfit = reinterpret_cast<std::uintptr_t>(rows.get()) % kLine;
  // With 3 rows and 8-byte pointers tableBytes is 64 + 64 = 128; at a misfit of 16 the cells start
  // at byte 112, which is aligned and past the table's 24 bytes.
  char* cells = reinterpret_cast<char*>(rows.get()) + tableBytes - misfit;
  for (int y = 0; y < size.height; ++y) rows[y] = reinterpret_cast<T*>(cells + y * rowBytes);
  return rows;
}

// The template's body is visible only here, so a further cell type needs its own line.
template PlaneRows<double> AllocatePlaneRows(IntSize);
template PlaneRows<float> AllocatePlaneRows(IntSize);
template PlaneRows<unsigned char> AllocatePlaneRows(IntSize);
template PlaneRows<unsigned short> AllocatePlaneRows(IntSize);

template <class T>
std::unique_ptr<Plane<T>> ShrinkPlane(const Plane<T>& source, double scale) {
  // Scale 0.25 gives blocks of 4: a plane 10 cells wide shrinks to 2, from columns 0 to 3 and 4 to
  // 7.
  const int block = static_cast<int>(1 / scale);
  auto result = std::make_unique<Plane<T>>(
      IntSize{static_cast<int>(source.width * scale), static_cast<int>(source.height * scale)});
  for (int j = 0; j < result->height; ++j) {
    const int top = static_cast<int>(j / scale);
    for (int i = 0; i < result->width; ++i) {
      const int left = static_cast<int>(i / scale);
      // A float adds bytes exactly up to 2^24, which covers blocks of 256 by 256.
      float sum = 0;
      for (int y = top; y < top + block; ++y) {
        const T* row = source[std::min(y, source.height - 1)];
        for (int x = left; x < left + block; ++x) sum += row[std::min(x, source.width - 1)];
      }
      result->rows[j][i] = static_cast<T>(sum / static_cast<float>(block * block));
    }
  }
  return result;
}

template std::unique_ptr<Plane<float>> ShrinkPlane(const Plane<float>&, double);
template std::unique_ptr<Plane<unsigned char>> ShrinkPlane(const Plane<unsigned char>&, double);

namespace {

// Where a cell of the expanded plane falls between two cells of the source, in 1/256.
struct Between {
  int first;
  int second;
  int fraction;
};

// Position 3 at factor 2 is 1.5 cells, or 384 steps: cells 1 and 2, fraction 128. In a source of 2
// cells both indices become 1, so the edge cell continues. Size must be at least 1.
Between FindBetween(int position, double factor, int size) {
  const int steps = static_cast<int>(position / factor * 256 + 0.5);
  const int first = std::min(steps >> 8, size - 1);
  return {first, std::min(first + 1, size - 1), steps & 255};
}

}  // namespace

void ExpandPlane(const Plane<float>& source, double factor, Plane<float>& destination,
                 const Plane<unsigned char>* mask) {
  // Without a source cell FindBetween would yield index -1; the destination stays as it is.
  if (source.width == 0 || source.height == 0) return;
  for (int y = 0; y < destination.height; ++y) {
    const Between v = FindBetween(y, factor, source.height);
    const float* upper = source[v.first];
    const float* lower = source[v.second];
    for (int x = 0; x < destination.width; ++x) {
      if (mask && !(*mask)[y][x]) continue;
      const Between h = FindBetween(x, factor, source.width);
      const auto weight = [](int a, int b) { return static_cast<float>(a * b); };
      // The four weights add up to 256 * 256 = 65536, and the last factor is 1 / 65536.
      destination[y][x] = (weight(256 - h.fraction, 256 - v.fraction) * upper[h.first] +
                           weight(h.fraction, 256 - v.fraction) * upper[h.second] +
                           weight(256 - h.fraction, v.fraction) * lower[h.first] +
                           weight(h.fraction, v.fraction) * lower[h.second]) *
                          1.5258789e-5f;
    }
  }
}

namespace {

struct TruncateRow {
  VECTORIZED void Run(const float* cells, MattePixel* pixels, int count) {
    for (int i = 0; i < count; ++i) {
      const float value = cells[i];
      // Converting a float outside int's range is undefined, so such values become 0, as does NaN,
      // which fails both comparisons. Other values keep their low 8 bits and do not saturate: 256
      // would become 0.
      const bool fits = value > -2147483648.0f && value < 2147483648.0f;
      pixels[i].alpha = static_cast<std::uint8_t>(static_cast<int>(fits ? value : 0));
    }
  }
};

}  // namespace

void CopyCellsToPixels(const float* cells, MattePixel* pixels, int count) {
  Processor::Run<TruncateRow>(cells, pixels, count);
}

void CopyPlaneToMatte(const Plane<float>& plane, TiledImage<MattePixel>& matte) {
  // Matte cells without a block are passed over, so blocks must exist wherever values are to
  // arrive.
  ForEachPatch(matte, plane.GetBounds(), [&](const PixelPatch<MattePixel>& patch, int x, int y) {
    for (int row = 0; row < patch.height; ++row) {
      CopyCellsToPixels(plane[y + row] + x, patch.Row(row), patch.width);
    }
  });
}

}  // namespace Calvora

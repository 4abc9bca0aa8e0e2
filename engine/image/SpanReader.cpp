/*
 * Reads source pixels at a run of positions by nearest, bilinear or bicubic sampling. The
 * positions are first turned into whole numbers of steps, four at a time. ReadSpan then cuts the
 * span into runs that one block can serve and hands each to a kernel; other positions get the fill
 * pixel or are sampled singly. The three sampling types supply what differs: the neighbours
 * needed, the fineness of the steps, the rounding and the single read.
 */
#include "engine/image/SpanReader.h"

#include "engine/image/ImageSampler.h"
#include "engine/image/SampleKernels.h"
#include "processor/Vectorized.h"

namespace Calvora {
namespace {

// The pixels that a sampling needs around the one that holds the position, on either axis.
struct Taps {
  int before;
  int after;
};

struct Nearest {
  static constexpr Taps kTaps{0, 0};
  static constexpr int kSteps = 1;
  // As RoundToPixel does; what rounds to a negative pixel is -1 or less.
  template <class Lanes>
  [[gnu::always_inline]] static inline void Round(Lanes& v) {
    // Adds the half that makes cutting toward zero round to the nearest pixel: 2.6 becomes 3.1 and
    // then 3, and -0.4 becomes 0.1 and then 0. From -0.5 down the half is subtracted, so that -0.6
    // becomes -1.1 and does not end up as pixel 0.
    v = v - 0.5 > -1 ? v + 0.5 : v - 0.5;
  }
  template <class T>
  static T ReadOne(const TiledImage<T>& source, double x, double y) {
    return source.GetPixel(RoundToPixel(x, source.GetWidth()), RoundToPixel(y, source.GetHeight()));
  }
};

struct Bilinear {
  static constexpr Taps kTaps{0, 1};
  // The steps carry the fraction as well: position 10.3 becomes step 2636, which is pixel 10 and
  // 76 / 256.
  static constexpr int kSteps = 256;
  template <class Lanes>
  [[gnu::always_inline]] static inline void Round(Lanes&) {}
  template <class T>
  static T ReadOne(const TiledImage<T>& source, double x, double y) {
    return source.SampleBilinear(x, y);
  }
};

struct Bicubic {
  // Position 10.3 takes pixels 9 to 12.
  static constexpr Taps kTaps{1, 2};
  static constexpr int kSteps = 1;
  template <class Lanes>
  [[gnu::always_inline]] static inline void Round(Lanes&) {}
  template <class T>
  static T ReadOne(const TiledImage<T>& source, double x, double y) {
    return source.SampleBicubic(x, y);
  }
};

// Positions in steps of 1 / kSteps pixel, cut toward zero. What lies outside [0, size) by a step or
// more becomes -kSteps or size * kSteps, and so does not overflow. Count is a multiple of kLanes.
template <class Sampling>
struct ToSteps {
  static constexpr int kLanes = 4;
  using Doubles [[gnu::vector_size(32), gnu::aligned(8), gnu::may_alias]] = double;
  using Ints [[gnu::vector_size(16), gnu::aligned(4), gnu::may_alias]] = int;

  VECTORIZED void Run(const double* positions, int* steps, int count, double size) {
    const Doubles minusOne = Doubles{} - 1;
    const Doubles limit = Doubles{} + size;
    for (int i = 0; i < count; i += kLanes) {
      // The vector types ask only for the alignment of a single element, so the arrays need no
      // special one.
      Doubles v = *reinterpret_cast<const Doubles*>(positions + i);
      Sampling::Round(v);
      v = v > -1 ? v : minusOne;  // also when v is not a number
      v = v < size ? v : limit;
      *reinterpret_cast<Ints*>(steps + i) = __builtin_convertvector(v * Sampling::kSteps, Ints);
    }
  }
};

// The pixels of one block whose taps all lie in it, in steps.
struct Interior {
  int left;
  int top;
  unsigned width;
  unsigned height;

  [[gnu::always_inline]] inline bool Contains(int x, int y) const {
    // One unsigned comparison checks both ends: a value below left wraps round to a huge number.
    // With left 256, x 255 gives 4294967295, which is not below width. The single & avoids a
    // branch.
    return (static_cast<unsigned>(x) - left < width) & (static_cast<unsigned>(y) - top < height);
  }
};

struct AreAllInside {
  VECTORIZED bool Run(Interior interior, const int* x, const int* y, int count) {
    // Gathers the result over all positions without leaving early, which keeps the loop free of
    // branches and fit for vector instructions.
    int outside = 0;
    for (int i = 0; i < count; ++i) outside |= !interior.Contains(x[i], y[i]);
    return !outside;
  }
};

int CountInside(const Interior& interior, const int* x, const int* y, int count) {
  if (Processor::Run<AreAllInside>(interior, x, y, count)) return count;
  // The loop needs no bound, because at least one of the count positions is known to lie outside.
  int inside = 0;
  while (interior.Contains(x[inside], y[inside])) ++inside;
  return inside;
}

// Walks the span in runs whose taps lie in one block, which read it through a plain pointer. The
// few positions between two blocks or at the picture's edge are read one by one.
template <class Sampling, class T>
bool ReadSpan(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
              bool withAlpha, T* pixels) {
  constexpr int kSteps = Sampling::kSteps;
  constexpr int kTile = TiledImage<T>::kTileSize;
  constexpr Taps kTaps = Sampling::kTaps;
  const IntSize size = source.GetSize();
  // At the largest size let through, 256 steps per pixel make 1 << 30, which an int still holds.
  if (std::max(size.width, size.height) > (1 << 22)) {  // steps would overflow
    for (int i = begin; i < end; ++i) {
      pixels[i] = Sampling::ReadOne(source, span.x[i], span.y[i]);
    }
    return false;  // the caller looks closer
  }
  bool areInside = true;

  int x[PositionSpan::kCapacity];
  int y[PositionSpan::kCapacity];
  constexpr int kLanes = ToSteps<Sampling>::kLanes;
  // Widens the range to whole groups of four: begin 5 and end 10 give first 4 and count 8. This
  // stays within the arrays because kCapacity is a multiple of four. The extra results are not
  // used.
  const int first = begin / kLanes * kLanes;
  const int count = (end - first + kLanes - 1) / kLanes * kLanes;
  Processor::Run<ToSteps<Sampling>>(span.x + first, x + first, count, double(size.width));
  Processor::Run<ToSteps<Sampling>>(span.y + first, y + first, count, double(size.height));
  const Interior picture{0, 0, static_cast<unsigned>(size.width * kSteps),
                         static_cast<unsigned>(size.height * kSteps)};
  for (int i = begin; i < end;) {
    if (!picture.Contains(x[i], y[i])) {
      pixels[i] = PixelTraits<T>::kFill;
      areInside = areInside && IsInside(size, span.x[i], span.y[i]);
      ++i;
      continue;
    }
    // Both values are not negative here, so the divisions round down. Bilinear step 66000 is pixel
    // 257, in column 1.
    const int column = x[i] / kSteps / kTile;
    const int row = y[i] / kSteps / kTile;
    const IntRect cell = source.GetCellRect(row, column);
    // Counts the pixels whose neighbours are in the block too. In a full block that is 255 for
    // bilinear, as pixel 255 needs the next block's first, and 253 for bicubic.
    const int width = cell.width - kTaps.before - kTaps.after;
    const int height = cell.height - kTaps.before - kTaps.after;
    int run = 0;
    // A narrow block at the edge may have no such pixels; a negative size would turn into a huge
    // unsigned one.
    if (width > 0 && height > 0) {
      const Interior interior{(cell.x + kTaps.before) * kSteps, (cell.y + kTaps.before) * kSteps,
                              static_cast<unsigned>(width * kSteps),
                              static_cast<unsigned>(height * kSteps)};
      run = CountInside(interior, x + i, y + i, end - i);
    }
    if (run == 0) {
      pixels[i] = Sampling::ReadOne(source, span.x[i], span.y[i]);
      areInside = areInside && IsInside(size, span.x[i], span.y[i]);
      ++i;
      continue;
    }
    // A cell without a block comes back as one row of fill pixels with stride 0, so the kernels
    // read it like any other.
    const auto patch = source.ReadPatch(cell.x, cell.y, cell.width, cell.height);
    const Block<T> block{patch.pixels, patch.stride, cell.x, cell.y};
    if constexpr (std::is_same_v<Sampling, Bicubic>) {
      // Bicubic steps are whole pixels and serve only to find the run, so the kernel gets the
      // exact positions. It is also the only one that is told whether alpha is wanted.
      SampleBicubicRun(block, span.x + i, span.y + i, pixels + i, run, withAlpha);
    } else if constexpr (std::is_same_v<Sampling, Bilinear>) {
      SampleBilinearRun(block, x + i, y + i, pixels + i, run);
    } else {
      SampleNearestRun(block, x + i, y + i, pixels + i, run);
    }
    // A nearest position of -0.4 reads pixel 0 but is not inside. The far edges need no such test,
    // since a position in a run there still rounds to a pixel of the picture.
    if (column == 0 || row == 0) {  // where slightly negative positions count as 0
      for (int k = i; k < i + run; ++k) areInside &= IsInside(size, span.x[k], span.y[k]);
    }
    i += run;
  }
  return areInside;
}

}  // namespace

template <class T>
bool ReadNearest(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
                 bool withAlpha, T* pixels) {
  return ReadSpan<Nearest>(source, span, begin, end, withAlpha, pixels);
}

template <class T>
bool ReadBilinear(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
                  bool withAlpha, T* pixels) {
  return ReadSpan<Bilinear>(source, span, begin, end, withAlpha, pixels);
}

template <class T>
bool ReadBicubic(const TiledImage<T>& source, const PositionSpan& span, int begin, int end,
                 bool withAlpha, T* pixels) {
  return ReadSpan<Bicubic>(source, span, begin, end, withAlpha, pixels);
}

// The templates are defined in this file, so other files can link only to the pixel types listed
// here. A new type needs its own lines.
template bool ReadNearest(const TiledImage<MattePixel>&, const PositionSpan&, int, int, bool,
                          MattePixel*);
template bool ReadNearest(const TiledImage<ImagePixel>&, const PositionSpan&, int, int, bool,
                          ImagePixel*);
template bool ReadNearest(const TiledImage<ImagePixel16>&, const PositionSpan&, int, int, bool,
                          ImagePixel16*);
template bool ReadBilinear(const TiledImage<MattePixel>&, const PositionSpan&, int, int, bool,
                           MattePixel*);
template bool ReadBilinear(const TiledImage<ImagePixel>&, const PositionSpan&, int, int, bool,
                           ImagePixel*);
template bool ReadBilinear(const TiledImage<ImagePixel16>&, const PositionSpan&, int, int, bool,
                           ImagePixel16*);
template bool ReadBicubic(const TiledImage<ImagePixel>&, const PositionSpan&, int, int, bool,
                          ImagePixel*);
template bool ReadBicubic(const TiledImage<ImagePixel16>&, const PositionSpan&, int, int, bool,
                          ImagePixel16*);

}  // namespace Calvora

// Sampling inside one block: the inner loops of warped resampling. All taps lie in the block, and a
// run is no longer than a PositionSpan.
#pragma once

#include <cstddef>

#include "engine/image/PixelTypes.h"

namespace Calvora {

template <class T>
struct Block {
  const T* pixels;        // its first pixel, which is the picture's (x, y)
  std::ptrdiff_t stride;  // pixels from one row to the next
  int x;
  int y;
};

// Rows below are wanted soon, and a block's rows are too short for the processor to foresee it.
constexpr int kPrefetchRows = 8;

// Positions are whole pixels of the picture.
template <class T>
void SampleNearestRun(const Block<T>& block, const int* x, const int* y, T* result, int count);

// Positions in steps of 1/256 pixel of the picture.
template <class T>
void SampleBilinearRun(const Block<T>& block, const int* x, const int* y, T* result, int count);

// T is a colour pixel. Without alpha, only the colours of the result are defined.
template <class T>
void SampleBicubicRun(const Block<T>& block, const double* x, const double* y, T* result, int count,
                      bool withAlpha);

}  // namespace Calvora

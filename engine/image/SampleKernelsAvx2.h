// The loops of SampleKernels.h for processors with AVX2; they give the same pixels.
#pragma once

#include "engine/image/SampleKernels.h"

namespace Calvora {

// Return how many pixels are done. Up to three at the end are left to the loops that run
// everywhere.
int SampleBilinearAvx2(const Block<ImagePixel>& block, const int* x, const int* y,
                       ImagePixel* result, int count);
int SampleBilinearAvx2(const Block<ImagePixel16>& block, const int* x, const int* y,
                       ImagePixel16* result, int count);

template <class T>
void SampleBicubicAvx2(const Block<T>& block, const double* x, const double* y, T* result,
                       int count);

// Leaves the alphas undefined, and is faster for that.
void SampleBicubicColorsAvx2(const Block<ImagePixel>& block, const double* x, const double* y,
                             ImagePixel* result, int count);

}  // namespace Calvora

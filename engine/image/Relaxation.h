// The numerical half of healing: smooth surfaces stretched between fixed cells. T is unsigned char
// or unsigned short. A cell whose mask is not 0 is covered. Throws bad_alloc_image; planes are then
// unchanged.
#pragma once

#include "engine/image/Plane.h"

namespace Calvora {

// Gives every uncovered cell the value of the nearest covered one in its row or column, in up to
// three planes at once (third may be null). Cells out of reach keep their values.
template <class T>
void FillFromNearestValid(Plane<T>& first, Plane<T>& second, Plane<T>* third,
                          const Plane<unsigned char>& mask);

// Replaces the covered cells by a smooth surface that meets the uncovered ones: sweeps of the given
// radius are repeated until none changes a cell by the threshold, then the radius is halved.
template <class T>
void RelaxPlane(Plane<T>& plane, const Plane<unsigned char>& mask, int radius, double threshold);

// How often the covered cells can lose their outermost layer, plus one. Cells on the plane's border
// do not count as covered.
int CountErosionSteps(const Plane<unsigned char>& mask);

}  // namespace Calvora

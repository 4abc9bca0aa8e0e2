// Pictures at another size. Of the rectangle `from` stretched over `to`, both answer the part
// `wanted` as packed rows; pixels beyond the picture's edge repeat the edge.
#pragma once

#include <vector>

#include "platform/Types.h"
#include "platform/drawing/Pixels.h"

namespace Platform {

std::vector<std::uint32_t> ScaleNearest(const Pixels& pixels, const RECT& from, const RECT& to,
                                        const RECT& wanted);

// Every pixel is the average of the area that it stands for.
std::vector<std::uint32_t> ScaleSmooth(const Pixels& pixels, const RECT& from, const RECT& to,
                                       const RECT& wanted);

}  // namespace Platform

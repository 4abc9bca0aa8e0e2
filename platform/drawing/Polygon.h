// Polygons as regions.
#pragma once

#include <span>

#include "platform/Region.h"

namespace Platform {

struct CornerPoint {
  double x;
  double y;
};

// How a polygon that crosses itself counts its inside.
enum class Inside { kAlternate, kWinding };

// The pixels of `within` whose positions lie within the closed polygon; those on left and top edges
// do, those on right and bottom edges do not.
Region PolygonRegion(std::span<const CornerPoint> corners, const RECT& within,
                     Inside rule = Inside::kAlternate);

}  // namespace Platform

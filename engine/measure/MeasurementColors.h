// The colours of measurements, on the canvas and in the picture.
#pragma once

#include "engine/image/Color.h"

namespace Calvora {

constexpr Color kMeasurementBlue{255, 79, 128, 255};
constexpr Color kMeasurementWhite{255, 255, 255, 255};

}  // namespace Calvora

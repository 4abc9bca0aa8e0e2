// Draws the pixels that a filter hands over, as the host shows pictures.
#pragma once

#include "plugin/HostInterface.h"

Canvara::Result DisplayPixels(const Canvara::PixelMap* map, const Canvara::Rect32* source,
                              std::int32_t row, std::int32_t column, HDC context);

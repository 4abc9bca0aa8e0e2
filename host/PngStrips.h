// Packs pixels in strips, on all processors at once, into the one stream that a PNG file has.
#pragma once

#include <string>
#include <vector>

#include "host/Photograph.h"

// The IDAT chunks. Throws std::bad_alloc.
std::vector<std::string> PackPngStrips(const Photograph& photograph);

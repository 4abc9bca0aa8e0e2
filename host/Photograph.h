// A picture file in memory.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct Photograph {
  int width = 0;
  int height = 0;
  std::vector<std::uint32_t> pixels;  // opaque, blue in the lowest byte, rows from the top

  // Throws std::runtime_error, with a text for the user, unless all of the file is a sound PNG.
  static Photograph Read(const std::string& path);
};

// The pixels of PNG files.
#pragma once

#include <stdexcept>
#include <string>

#include "host/Photograph.h"

class PngError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

bool IsPng(const std::string& file);

// Fills in the size, the kind and the planes. True when the file marked transparent pixels by their
// colour, which has become an alpha plane. Throws PngError.
bool DecodePng(const std::string& file, Photograph& photograph);

// Pictures that tests leave in build/pictures/ for the eye.
#pragma once

#include <png.h>

#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "tests/support/PicturePath.h"

// Writes rows of 32-bit pixels, blue first. Alpha is kept when asked for.
inline void SavePicture(const std::string& name, int width, int height, const void* pixels,
                        int rowBytes, bool keepAlpha = false) {
  // Zeroed because libpng's simplified interface wants its opaque pointer null and its version set
  // before the call.
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  image.format = PNG_FORMAT_BGRA;
  // Declared outside the block because pixels points into it until the file is written.
  std::string opaque;
  if (!keepAlpha) {
    opaque.reserve(static_cast<std::size_t>(width) * height * 4);
    for (int y = 0; y < height; ++y) {
      const char* row =
          static_cast<const char*>(pixels) + static_cast<std::ptrdiff_t>(y) * rowBytes;
      // Copies three colour bytes and adds a full alpha, so a row of 2 pixels becomes 8 bytes.
      for (int x = 0; x < width; ++x) opaque.append(row + x * 4, 3).push_back('\xff');
    }
    pixels = opaque.data();
    // The copy has no padding between rows, whatever the source had.
    rowBytes = width * 4;
  }
  const std::string path = MakePicturePath(name);
  if (!png_image_write_to_file(&image, path.c_str(), 0, pixels, rowBytes, nullptr)) {
    throw std::runtime_error("cannot write " + path + ": " + image.message);
  }
}

// The same for a raster of the platform.
template <class Raster>
void SavePicture(const std::string& name, const Raster& picture) {
  SavePicture(name, picture.width, picture.height, picture.pixels.data(), picture.width * 4);
}

// A picture that a test has left there.
class SavedPicture {
 public:
  explicit SavedPicture(const std::string& name) {
    const std::string path = MakePicturePath(name);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_file(&image, path.c_str())) {
      // Set after the header is read, since that call fills in the file's own format.
      image.format = PNG_FORMAT_BGRA;
      width_ = image.width;
      pixels_.resize(std::size_t{image.width} * image.height);
      // A row stride of 0 means rows without gaps, as At expects.
      png_image_finish_read(&image, nullptr, pixels_.data(), 0, nullptr);
    }
    // Catches a failure of either read call; mere warnings pass.
    if (PNG_IMAGE_FAILED(image)) throw std::runtime_error(path + ": " + image.message);
  }

  // 0xRRGGBB.
  std::uint32_t At(int x, int y) const {
    // In a picture 10 wide, (3, 2) is pixel 23. The mask drops alpha.
    return pixels_.at(static_cast<std::size_t>(y) * width_ + static_cast<std::size_t>(x)) &
           0xFFFFFF;
  }

 private:
  std::size_t width_ = 0;
  std::vector<std::uint32_t> pixels_;
};

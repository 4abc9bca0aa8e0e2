// Pictures and cursors offered as resources of the test program.
#pragma once

#include <png.h>

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <vector>

#include "platform/Modules.h"

// A PNG file of the format PNG_FORMAT_RGBA, PNG_FORMAT_GA and so on, with one byte for each
// channel.
inline std::vector<unsigned char> MakePNG(
    int width, int height, png_uint_32 format,
    const std::function<void(int x, int y, std::uint8_t* channels)>& paint) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  image.format = format;
  std::vector<std::uint8_t> pixels(PNG_IMAGE_SIZE(image));
  std::uint8_t* pixel = pixels.data();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x, pixel += PNG_IMAGE_PIXEL_SIZE(format)) paint(x, y, pixel);
  }
  png_alloc_size_t size = 0;
  png_image_write_get_memory_size(image, size, 0, pixels.data(), 0, nullptr);
  std::vector<unsigned char> file(size);
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.data(), 0, nullptr)) {
    throw std::runtime_error(image.message);
  }
  file.resize(size);
  return file;
}

// Offers one resource for as long as it lives.
class OfferedResource {
 public:
  OfferedResource(const char* type, const char* name, std::vector<unsigned char> bytes)
      : bytes_(std::move(bytes)), record_(NextRecord()) {
    *record_ = {type, name, bytes_.data(), bytes_.data() + bytes_.size()};
    Platform::AddResources(record_, 1);
  }
  ~OfferedResource() {
    Platform::RemoveResources(record_);
    record_->type = nullptr;
  }
  OfferedResource(const OfferedResource&) = delete;
  OfferedResource& operator=(const OfferedResource&) = delete;

 private:
  // Static, so that the platform finds the module that it belongs to.
  static Platform::EmbeddedResource* NextRecord() {
    static Platform::EmbeddedResource records[16];
    for (Platform::EmbeddedResource& record : records) {
      if (!record.type) return &record;
    }
    throw std::length_error("too many resources are offered");
  }

  std::vector<unsigned char> bytes_;
  Platform::EmbeddedResource* record_;
};

#include "host/Photograph.h"

#include <png.h>

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <memory>
#include <new>
#include <stdexcept>

namespace {

struct CloseFile {
  void operator()(std::FILE* file) const { std::fclose(file); }
};

struct FreeImage {
  void operator()(png_image* image) const { png_image_free(image); }
};

}  // namespace

Photograph Photograph::Read(const std::string& path) {
  const auto fail = [&](const std::string& reason) {
    return std::runtime_error(path + ": " + reason);
  };
  const std::unique_ptr<std::FILE, CloseFile> file(std::fopen(path.c_str(), "rb"));
  if (!file) throw fail(std::strerror(errno));

  png_byte signature[8];
  const std::size_t length = std::fread(signature, 1, sizeof signature, file.get());
  if (std::ferror(file.get())) throw fail(std::strerror(errno));
  if (length != sizeof signature || png_sig_cmp(signature, 0, length) != 0) {
    throw fail("not a PNG picture");
  }
  std::rewind(file.get());

  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  const std::unique_ptr<png_image, FreeImage> guard(&image);
  const auto damaged = [&] {
    return fail(std::string("damaged PNG picture (") + image.message + ")");
  };
  if (!png_image_begin_read_from_stdio(&image, file.get())) throw damaged();
  image.format = PNG_FORMAT_BGRA;

  Photograph photograph{static_cast<int>(image.width), static_cast<int>(image.height), {}};
  try {
    photograph.pixels.resize(static_cast<std::size_t>(image.width) * image.height);
  } catch (const std::bad_alloc&) {
    throw fail("too large a picture");
  }
  const png_color white{255, 255, 255};
  if (!png_image_finish_read(&image, &white, photograph.pixels.data(), 0, nullptr)) throw damaged();
  return photograph;
}

/*
 * Writes a picture as an RGBA PNG through libpng, row by row, into a byte stream. WritePNG drives
 * a PNGFile in the order the library needs: the header, every row from the top, then the end.
 * Errors of the library and exceptions of the stream are both stored in failure_; a jump then
 * leads back into the method that was called, which throws them on. Rows of 16 bits are rescaled
 * on the way, rows of 8 bits go out straight from the image.
 */
#include "engine/export/WritePNG.h"

#include <png.h>
#include <zlib.h>

#include <algorithm>
#include <bit>
#include <exception>
#include <stdexcept>
#include <vector>

namespace Calvora {

namespace {

// The library is written in C: no exception may pass through it. One that is thrown in a callback
// waits here while the library is left by a jump.
class PNGFile {
 public:
  explicit PNGFile(OByteStream& stream)
      : stream_(stream),
        png_(png_create_write_struct(PNG_LIBPNG_VER_STRING, this, HandleError, HandleWarning)),
        info_(png_ ? png_create_info_struct(png_) : nullptr) {
    // The destructor doesn't run for a constructor that throws, so what was made is released here.
    // A null png_ is accepted.
    if (!info_) {
      png_destroy_write_struct(&png_, nullptr);
      throw std::bad_alloc();
    }
    // The flush function does nothing but must be there: given null, the library would use its
    // own, which takes the stream pointer for a FILE.
    png_set_write_fn(png_, this, WriteBlock, [](png_structp) {});
  }
  PNGFile(const PNGFile&) = delete;
  PNGFile& operator=(const PNGFile&) = delete;
  ~PNGFile() { png_destroy_write_struct(&png_, &info_); }

  void WriteHeader(IntSize size, int depth) {
    // Each method sets the jump anew, since it may land only in a function that is still running.
    if (setjmp(png_jmpbuf(png_))) std::rethrow_exception(failure_);
    png_set_IHDR(png_, info_, static_cast<png_uint_32>(size.width),
                 static_cast<png_uint_32>(size.height), depth, PNG_COLOR_TYPE_RGBA,
                 PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    // Ten times as fast as the defaults, for a file that is a quarter larger.
    png_set_compression_level(png_, Z_BEST_SPEED);
    png_set_filter(png_, PNG_FILTER_TYPE_BASE, PNG_FILTER_SUB);
    png_write_info(png_, info_);
    // Pixels lie in memory as blue, green, red, alpha. These two settings change how rows are
    // read, and follow png_write_info because the swap takes effect only once the depth is known
    // to be 16 bits.
    png_set_bgr(png_);
    if (std::endian::native == std::endian::little) png_set_swap(png_);
  }
  void WriteRow(const void* pixels) {
    if (setjmp(png_jmpbuf(png_))) std::rethrow_exception(failure_);
    png_write_row(png_, static_cast<png_const_bytep>(pixels));
  }
  void WriteEnd() {
    if (setjmp(png_jmpbuf(png_))) std::rethrow_exception(failure_);
    png_write_end(png_, nullptr);
  }

 private:
  // The library requires that this doesn't return, hence the jump.
  static void HandleError(png_structp png, png_const_charp message) {
    auto& file = *static_cast<PNGFile*>(png_get_error_ptr(png));
    file.failure_ = std::make_exception_ptr(std::runtime_error(message));
    png_longjmp(png, 1);
  }
  static void HandleWarning(png_structp, png_const_charp) {}

  static void WriteBlock(png_structp png, png_bytep data, std::size_t count) {
    auto& file = *static_cast<PNGFile*>(png_get_io_ptr(png));
    // The jump waits until Pass has returned, so that it doesn't leave a catch block or skip a
    // destructor.
    if (!file.Pass(data, count)) png_longjmp(png, 1);
  }
  bool Pass(const std::uint8_t* data, std::size_t count) noexcept {
    try {
      stream_.Write(data, static_cast<std::uint32_t>(count));
      return true;
    } catch (...) {
      failure_ = std::current_exception();
      return false;
    }
  }

  OByteStream& stream_;
  png_structp png_;
  png_infop info_;
  std::exception_ptr failure_;
};

// In a file full intensity is 65535.
const void* PrepareRow(const Image<ImagePixel16>& image, int y, std::vector<ImagePixel16>& row) {
  const auto stretch = [](std::uint16_t sample) {
    // Here full intensity is 32768: it becomes 65535, and 16384 becomes 32767. The product needs
    // 32 bits.
    return static_cast<std::uint16_t>(std::uint32_t{sample} * 65535 >> 15);
  };
  row.resize(static_cast<std::size_t>(image.GetWidth()));
  std::transform(image.Row(y), image.Row(y) + image.GetWidth(), row.begin(),
                 [&](const ImagePixel16& pixel) {
                   return ImagePixel16{stretch(pixel.blue), stretch(pixel.green),
                                       stretch(pixel.red), stretch(pixel.alpha)};
                 });
  return row.data();
}
const void* PrepareRow(const Image<ImagePixel>& image, int y, std::vector<ImagePixel>&) {
  return image.Row(y);
}

}  // namespace

void WritePNG(const ImageTileVariant& picture, OByteStream& stream, Progress* progress) {
  PNGFile file(stream);
  picture.Visit([&]<class T>(const Image<T>& image) {
    file.WriteHeader(image.GetSize(), static_cast<int>(sizeof(ChannelOf<T>)) * 8);
    // At least 1, as a picture of fewer than ten rows would otherwise divide by zero below.
    const int reportStep = std::max(1, image.GetHeight() / 10);
    std::vector<T> row;
    for (int y = 0; y < image.GetHeight(); ++y) {
      file.WriteRow(PrepareRow(image, y, row));
      if (progress && y % reportStep == 0) progress->SetValue(double(y) / image.GetHeight());
    }
    file.WriteEnd();
  });
}

}  // namespace Calvora

#include "host/PngCodec.h"

#include <png.h>
#include <zlib.h>

#include <algorithm>
#include <bit>
#include <csetjmp>
#include <cstdint>
#include <cstdio>
#include <cstring>

namespace {

// libpng leaves a failing call by longjmp. The functions that call it, marked "may jump", therefore
// have no objects with destructors on the stack and answer false after a failure.
class Codec {
 public:
  const char* GetError() const { return error_; }

 protected:
  static void Fail(png_structp png, png_const_charp message) {
    auto* self = static_cast<Codec*>(png_get_error_ptr(png));
    std::snprintf(self->error_, sizeof self->error_, "%s", message);
    png_longjmp(png, 1);
  }
  static void Ignore(png_structp, png_const_charp) {}

  char error_[128] = "not enough memory";
  png_structp png_ = nullptr;
  png_infop info_ = nullptr;
};

class Decoder : public Codec {
 public:
  explicit Decoder(const std::string& file) : file_(file) {
    png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, Fail, Ignore);
    if (png_) info_ = png_create_info_struct(png_);
    if (info_) png_set_read_fn(png_, this, Feed);
  }
  ~Decoder() { png_destroy_read_struct(&png_, &info_, nullptr); }
  Decoder(const Decoder&) = delete;
  Decoder& operator=(const Decoder&) = delete;

  bool ReadHeader(Photograph& photograph) {  // may jump
    if (!info_ || setjmp(png_jmpbuf(png_))) return false;
    png_read_info(png_, info_);
    storedBytes_ = png_get_rowbytes(png_, info_) * png_get_image_height(png_, info_);
    const int type = png_get_color_type(png_, info_);
    hasColorKey_ = png_get_valid(png_, info_, PNG_INFO_tRNS) != 0;
    png_set_expand(png_);
    if constexpr (std::endian::native == std::endian::little) png_set_swap(png_);
    passes_ = png_set_interlace_handling(png_);
    png_read_update_info(png_, info_);

    photograph.width = static_cast<int>(png_get_image_width(png_, info_));
    photograph.height = static_cast<int>(png_get_image_height(png_, info_));
    photograph.depth = png_get_bit_depth(png_, info_);
    photograph.isColor = type & PNG_COLOR_MASK_COLOR;
    photograph.isIndexed = type == PNG_COLOR_TYPE_PALETTE;
    photograph.hasAlpha = png_get_channels(png_, info_) % 2 == 0;
    rowBytes_ = png_get_rowbytes(png_, info_);
    return true;
  }

  bool ReadRow(png_bytep row) {  // may jump
    if (setjmp(png_jmpbuf(png_))) return false;
    png_read_row(png_, row, nullptr);
    return true;
  }
  bool Finish() {  // may jump
    if (setjmp(png_jmpbuf(png_))) return false;
    png_read_end(png_, nullptr);
    return true;
  }

  // Nothing is packed more than a thousandfold. Whoever claims it wants us to fill the memory.
  bool CanHoldItsPixels() const { return storedBytes_ / 1100 <= file_.size(); }
  int GetPassCount() const { return passes_; }  // more than 1: each adds to all rows
  std::size_t GetRowBytes() const { return rowBytes_; }
  bool HasColorKey() const { return hasColorKey_; }

 private:
  static void Feed(png_structp png, png_bytep out, std::size_t count) {
    auto* self = static_cast<Decoder*>(png_get_io_ptr(png));
    if (count > self->file_.size() - self->position_) png_error(png, "Read Error");
    std::memcpy(out, self->file_.data() + self->position_, count);
    self->position_ += count;
  }

  const std::string& file_;
  std::size_t position_ = 0;
  std::size_t storedBytes_ = 0;  // unpacked, as the file has them
  std::size_t rowBytes_ = 0;
  int passes_ = 1;
  bool hasColorKey_ = false;
};

class Encoder : public Codec {
 public:
  Encoder() {
    png_ = png_create_write_struct(PNG_LIBPNG_VER_STRING, this, Fail, Ignore);
    if (png_) info_ = png_create_info_struct(png_);
    if (info_) png_set_write_fn(png_, this, Take, nullptr);
  }
  ~Encoder() { png_destroy_write_struct(&png_, &info_); }
  Encoder(const Encoder&) = delete;
  Encoder& operator=(const Encoder&) = delete;

  bool WriteHeader(const Photograph& photograph) {  // may jump
    if (!info_ || setjmp(png_jmpbuf(png_))) return false;
    const int type = (photograph.isColor ? PNG_COLOR_MASK_COLOR : 0) |
                     (photograph.hasAlpha ? PNG_COLOR_MASK_ALPHA : 0);
    png_set_IHDR(png_, info_, static_cast<png_uint_32>(photograph.width),
                 static_cast<png_uint_32>(photograph.height), photograph.depth, type,
                 PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_set_compression_level(png_, 3);  // half the time of the usual level, little more to store
    png_write_info(png_, info_);
    if constexpr (std::endian::native == std::endian::little) png_set_swap(png_);
    return true;
  }
  bool WriteRow(png_const_bytep row) {  // may jump
    if (setjmp(png_jmpbuf(png_))) return false;
    png_write_row(png_, row);
    return true;
  }
  bool Finish() {  // may jump
    if (setjmp(png_jmpbuf(png_))) return false;
    png_write_end(png_, nullptr);
    return true;
  }

  std::string file;

 private:
  static void Take(png_structp png, png_bytep bytes, std::size_t count) {
    auto* self = static_cast<Encoder*>(png_get_io_ptr(png));
    try {
      self->file.append(reinterpret_cast<const char*>(bytes), count);
      return;
    } catch (const std::bad_alloc&) {
    }
    png_error(png, "not enough memory");
  }
};

// Moves one row of samples between its pixels and the planes.
template <typename Sample, typename Move>
void MoveSamples(const Photograph& photograph, int y, Sample* row, Move move) {
  const std::size_t channels = photograph.planes.size();
  for (std::size_t c = 0; c < channels; ++c) {
    auto* plane =
        const_cast<Sample*>(reinterpret_cast<const Sample*>(photograph.planes[c].data())) +
        std::size_t(y) * photograph.width;
    for (int x = 0; x < photograph.width; ++x) move(row[x * channels + c], plane[x]);
  }
}

template <typename Move>
void MoveRow(const Photograph& photograph, int y, std::uint8_t* row, Move move) {
  if (photograph.depth == 16) {
    MoveSamples(photograph, y, reinterpret_cast<std::uint16_t*>(row), move);
  } else {
    MoveSamples(photograph, y, row, move);
  }
}

}  // namespace

bool IsPng(const std::string& file) {
  return file.size() >= 8 && png_sig_cmp(reinterpret_cast<png_const_bytep>(file.data()), 0, 8) == 0;
}

bool DecodePng(const std::string& file, Photograph& photograph) {
  Decoder decoder(file);
  if (!decoder.ReadHeader(photograph)) throw PngError(decoder.GetError());

  if (!decoder.CanHoldItsPixels()) throw PngError("pixels are missing");

  const std::size_t planeCount = (photograph.isColor ? 3 : 1) + photograph.hasAlpha;
  const std::size_t planeBytes =
      std::size_t(photograph.width) * photograph.height * (photograph.depth / 8);
  photograph.planes.resize(planeCount);
  for (std::vector<std::uint8_t>& plane : photograph.planes) plane.resize(planeBytes);

  const int passes = decoder.GetPassCount();
  const std::size_t rowBytes = decoder.GetRowBytes();
  std::vector<std::uint8_t> rows(passes > 1 ? rowBytes * photograph.height : rowBytes);
  for (int pass = 1; pass <= passes; ++pass) {
    for (int y = 0; y < photograph.height; ++y) {
      std::uint8_t* row = rows.data() + (passes > 1 ? y * rowBytes : 0);
      if (!decoder.ReadRow(row)) throw PngError(decoder.GetError());
      if (pass < passes) continue;
      MoveRow(photograph, y, row, [](auto& pixel, auto& plane) { plane = pixel; });
    }
  }
  if (!decoder.Finish()) throw PngError(decoder.GetError());
  return decoder.HasColorKey();
}

std::string EncodePng(const Photograph& photograph) {
  Encoder encoder;
  bool fine = encoder.WriteHeader(photograph);
  std::vector<std::uint8_t> row(photograph.planes.size() * photograph.width *
                                (photograph.depth / 8));
  for (int y = 0; fine && y < photograph.height; ++y) {
    MoveRow(photograph, y, row.data(), [](auto& pixel, auto& plane) { pixel = plane; });
    fine = encoder.WriteRow(row.data());
  }
  if (!fine || !encoder.Finish()) throw PngError(encoder.GetError());
  return std::move(encoder.file);
}

std::string MakePngChunk(const std::string& type, const std::string& data) {
  const auto number = [](std::uint32_t value) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(value >> shift);
    return bytes;
  };
  const std::string checked = type + data;
  const uLong sum =
      crc32(0, reinterpret_cast<const Bytef*>(checked.data()), static_cast<uInt>(checked.size()));
  return number(static_cast<std::uint32_t>(data.size())) + checked +
         number(static_cast<std::uint32_t>(sum));
}

/*
 * Turns a PNG file in memory into the planes of a Photograph, in one of two ways. DecodePng has
 * Decoder read the header through libpng, sizes the planes and, for plain colour files, lets
 * QuickDecoder unpack all pixel data at once with libdeflate. Where that fails or doesn't apply,
 * Decoder goes on from the end of the header, row by row. Both ways hand finished rows to
 * SplitPngRow. Decoder needs the order ReadHeader, ReadRow for each row of each pass, Finish.
 */
#include "host/PngCodec.h"

#include <libdeflate.h>
#include <png.h>

#include <csetjmp>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <memory>
#include <string_view>
#include <utility>

#include "host/PngChunks.h"
#include "host/PngRows.h"

namespace {

// libpng leaves a failing call by longjmp. The functions that call it, marked "may jump", therefore
// have no objects with destructors on the stack and answer false after a failure.
class Decoder {
 public:
  // libpng keeps the address of this object for Fail and Feed, so it can't be copied, and `file`
  // has to outlive it.
  explicit Decoder(const std::string& file) : file_(file) {
    png_ = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, Fail, Ignore);
    if (png_) info_ = png_create_info_struct(png_);
    if (info_) png_set_read_fn(png_, this, Feed);
  }
  ~Decoder() { png_destroy_read_struct(&png_, &info_, nullptr); }
  Decoder(const Decoder&) = delete;
  Decoder& operator=(const Decoder&) = delete;

  bool ReadHeader(Photograph& photograph) {  // may jump
    // A null info_ is asked for first, as there may be no png_ either, and then no jump buffer to
    // set.
    if (!info_ || setjmp(png_jmpbuf(png_))) return false;
    png_read_info(png_, info_);
    // Taken before the expansion below changes the row size: 800 palette pixels of 1 bit have 100
    // bytes here, but 2400 in rowBytes_ if none are transparent.
    storedBytes_ = png_get_rowbytes(png_, info_) * png_get_image_height(png_, info_);
    const int type = png_get_color_type(png_, info_);
    isUsual_ = (type == PNG_COLOR_TYPE_RGB || type == PNG_COLOR_TYPE_RGBA) &&
               png_get_bit_depth(png_, info_) >= 8 &&
               png_get_interlace_type(png_, info_) == PNG_INTERLACE_NONE;
    hasColorKey_ = png_get_valid(png_, info_, PNG_INFO_tRNS) != 0;
    // Palettes become RGB, small grey samples get 8 bits and a tRNS chunk becomes alpha, which
    // leaves 1 to 4 channels of 8 or 16 bits. `type` still tells what the file had.
    png_set_expand(png_);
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

  const char* GetError() const { return error_; }

  // Nothing is packed more than a thousandfold. Whoever claims it wants us to fill the memory.
  bool CanHoldItsPixels() const { return storedBytes_ / 1100 <= file_.size(); }
  // Rows of coloured pixels as they are wanted.
  bool IsUsual() const { return isUsual_ && !hasColorKey_; }
  int GetPassCount() const { return passes_; }  // more than 1: each adds to all rows
  std::size_t GetRowBytes() const { return rowBytes_; }
  bool HasColorKey() const { return hasColorKey_; }

 private:
  static void Fail(png_structp png, png_const_charp message) {
    auto* self = static_cast<Decoder*>(png_get_error_ptr(png));
    std::snprintf(self->error_, sizeof self->error_, "%s", message);
    png_longjmp(png, 1);
  }
  static void Ignore(png_structp, png_const_charp) {}
  static void Feed(png_structp png, png_bytep out, std::size_t count) {
    auto* self = static_cast<Decoder*>(png_get_io_ptr(png));
    if (count > self->file_.size() - self->position_) png_error(png, "Read Error");
    std::memcpy(out, self->file_.data() + self->position_, count);
    self->position_ += count;
  }

  char error_[128] = "not enough memory";
  png_structp png_ = nullptr;
  png_infop info_ = nullptr;

  const std::string& file_;
  std::size_t position_ = 0;
  std::size_t storedBytes_ = 0;  // unpacked, as the file has them
  std::size_t rowBytes_ = 0;
  int passes_ = 1;
  bool isUsual_ = false;
  bool hasColorKey_ = false;
};

// Unpacks the usual kinds of files faster than the codec does. False for all others and for damaged
// ones, of which it can tell more.
class QuickDecoder {
 public:
  QuickDecoder(const std::string& file, std::size_t rowBytes) : file_(file), rowBytes_(rowBytes) {}

  bool Decode(Photograph& photograph) {
    std::string packed;
    if (!GatherPixels(packed)) return false;
    const std::size_t storedRow = rowBytes_ + 1;
    const std::size_t size = storedRow * photograph.height;
    // Unfiltering loads 8 bytes at a time and so reads past the end of the last row; the extra
    // bytes allow for it.
    const auto unpacked = std::make_unique_for_overwrite<std::uint8_t[]>(size + kBeforePngRow);
    if (!Unpack(packed, unpacked.get(), size)) return false;

    std::vector<std::uint8_t> row(rowBytes_ + kBeforePngRow);
    // Zeros are what the first row has above it. Later the swap makes each finished row the one
    // above the next.
    std::vector<std::uint8_t> above(row.size());
    const auto pixelBytes = static_cast<int>(rowBytes_ / photograph.width);
    for (int y = 0; y < photograph.height; ++y) {
      const std::uint8_t* filtered = unpacked.get() + storedRow * y;
      if (!UnfilterPngRow(filtered[0], filtered + 1, above.data(), static_cast<int>(rowBytes_),
                          pixelBytes, row.data())) {
        return false;
      }
      SplitPngRow(row.data(), y, photograph);
      std::swap(row, above);
    }
    return true;
  }

 private:
  // False unless the file is a sound one to its end.
  bool GatherPixels(std::string& packed) const {
    // The order counts, as pixels are taken up to kPixels. An IDAT after another chunk has ended
    // their run means damage, as does a wrong checksum; kDamaged is never left, and IEND ends the
    // file only after pixels.
    enum { kBefore, kPixels, kAfter, kOver, kDamaged } place = kBefore;
    packed.reserve(file_.size());
    ForEachPngChunk(file_, [&](std::string_view type, std::string_view chunk) {
      if (place == kOver) return;
      // Bit 0x20 makes a letter small, and a small first letter marks a chunk that decoders may
      // skip: tEXt may follow the pixels, an unknown ABCD may not.
      const bool isNeeded = !(type[0] & 0x20);
      if (!IsSoundPngChunk(chunk)) {
        place = kDamaged;
      } else if (type == "IDAT" && place <= kPixels) {
        place = kPixels;
        packed += GetPngChunkData(chunk);
      } else if (place != kBefore && place != kDamaged) {
        place = type == "IEND" ? kOver : isNeeded ? kDamaged : kAfter;
      }
    });
    return place == kOver;
  }

  static bool Unpack(const std::string& packed, std::uint8_t* unpacked, std::size_t size) {
    const std::unique_ptr<libdeflate_decompressor, FreeDecompressor> decompressor(
        libdeflate_alloc_decompressor());
    // Without a place for the true size, libdeflate succeeds only if the data fills exactly `size`
    // bytes, so missing rows fail as surplus ones do.
    return decompressor &&
           libdeflate_zlib_decompress(decompressor.get(), packed.data(), packed.size(), unpacked,
                                      size, nullptr) == LIBDEFLATE_SUCCESS;
  }

  struct FreeDecompressor {
    void operator()(libdeflate_decompressor* decompressor) const {
      libdeflate_free_decompressor(decompressor);
    }
  };

  const std::string& file_;
  std::size_t rowBytes_;
};

}  // namespace

bool IsPng(const std::string& file) { return file.starts_with(kPngSignature); }

bool DecodePng(const std::string& file, Photograph& photograph) {
  Decoder decoder(file);
  if (!decoder.ReadHeader(photograph)) throw PngError(decoder.GetError());

  if (!decoder.CanHoldItsPixels()) throw PngError("pixels are missing");

  const std::size_t planeCount = (photograph.isColor ? 3 : 1) + photograph.hasAlpha;
  const std::size_t planeBytes =
      std::size_t(photograph.width) * photograph.height * (photograph.depth / 8);
  photograph.planes.resize(planeCount);
  for (std::vector<std::uint8_t>& plane : photograph.planes) plane.resize(planeBytes);

  // QuickDecoder reads `file` by itself and leaves `decoder` where the header ended. After a
  // failure the loop below starts at the first row and overwrites whatever was already split.
  if (decoder.IsUsual() && QuickDecoder(file, decoder.GetRowBytes()).Decode(photograph)) {
    return false;
  }
  const int passes = decoder.GetPassCount();
  const std::size_t rowBytes = decoder.GetRowBytes();
  // Interlaced files come in 7 passes, which fill in more and more pixels of the same rows, so all
  // rows are kept and split in the last pass. Otherwise room for one row is enough.
  std::vector<std::uint8_t> rows(passes > 1 ? rowBytes * photograph.height : rowBytes);
  for (int pass = 1; pass <= passes; ++pass) {
    for (int y = 0; y < photograph.height; ++y) {
      std::uint8_t* row = rows.data() + (passes > 1 ? y * rowBytes : 0);
      if (!decoder.ReadRow(row)) throw PngError(decoder.GetError());
      if (pass < passes) continue;
      SplitPngRow(row, y, photograph);
    }
  }
  if (!decoder.Finish()) throw PngError(decoder.GetError());
  return decoder.HasColorKey();
}

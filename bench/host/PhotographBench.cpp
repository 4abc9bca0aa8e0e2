// Opening and storing photographs as large as cameras make them. Opening is measured against the
// codec that everybody uses, on one thread; storing, on all processors, against that codec at its
// fastest, and against a copy of the file where no pixel has changed.
#include <png.h>

#include <cstring>
#include <filesystem>
#include <fstream>

#include "bench/Ratio.h"
#include "host/Photograph.h"

namespace {

// Slopes with a camera's noise.
Photograph MakePhotograph(int depth) {
  Photograph photograph{.width = 6000, .height = 4000, .depth = depth, .isColor = true};
  const std::size_t pixels = std::size_t{6000} * 4000;
  std::uint32_t noise = 1;
  for (std::size_t plane = 0; plane < 3; ++plane) {
    std::vector<std::uint8_t>& bytes = photograph.planes.emplace_back(pixels * depth / 8);
    for (std::size_t i = 0; i < pixels; ++i) {
      // A congruential generator that wraps at 32 bits. It starts from 1 in each call, so one
      // depth always gives the same picture. Only its higher bits are used, since the low ones
      // repeat after short periods.
      noise = noise * 1664525 + 1013904223;
      // One step brighter every 40 columns and every 50 rows, 20 steps apart between planes, plus
      // noise from 0 to 3. Column 80 of row 100 in plane 1 gets 2 + 2 + 20 = 24, up to 27 with the
      // noise. The far corner of the last plane can reach 149 + 79 + 40 + 3 = 271, which wraps to
      // 15.
      const std::size_t level = (i % 6000 / 40 + i / 6000 / 50 + plane * 20 + (noise >> 30)) % 256;
      // Samples of 16 bits are little-endian here: noise in the low byte, the level in the high
      // one.
      if (depth == 16) bytes[2 * i] = static_cast<std::uint8_t>(noise >> 16);
      bytes[depth == 16 ? 2 * i + 1 : i] = static_cast<std::uint8_t>(level);
    }
  }
  return photograph;
}

class StoredPhotograph {
 public:
  // path is declared further down but is initialized before this body runs. The name is the same
  // for every object, so two must not live at once.
  explicit StoredPhotograph(int depth) { MakePhotograph(depth).Write(path); }
  ~StoredPhotograph() { std::filesystem::remove(path); }
  StoredPhotograph(const StoredPhotograph&) = delete;
  StoredPhotograph& operator=(const StoredPhotograph&) = delete;

  const std::string path = std::filesystem::temp_directory_path() / "quadrane-bench.png";
};

// Sets no transformations, so rows come as the file has them, 16-bit samples with the high byte
// first. PackWithCodec hands them to png_write_row, which expects that same order.
std::vector<png_byte> ReadWithCodec(const std::string& path) {
  std::FILE* file = std::fopen(path.c_str(), "rb");
  png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  png_init_io(png, file);
  png_read_info(png, info);
  const std::size_t rowBytes = png_get_rowbytes(png, info);
  std::vector<png_byte> pixels(rowBytes * png_get_image_height(png, info));
  for (std::size_t at = 0; at < pixels.size(); at += rowBytes) {
    png_read_row(png, pixels.data() + at, nullptr);
  }
  png_destroy_read_struct(&png, &info, nullptr);
  std::fclose(file);
  return pixels;
}

std::size_t PackWithCodec(const std::vector<png_byte>& pixels, const Photograph& photograph) {
  std::size_t size = 0;
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  // The packed bytes are not kept: the callback only adds up their number through the pointer to
  // size.
  png_set_write_fn(
      png, &size,
      [](png_structp writer, png_bytep, std::size_t count) {
        *static_cast<std::size_t*>(png_get_io_ptr(writer)) += count;
      },
      nullptr);
  png_set_IHDR(png, info, photograph.width, photograph.height, photograph.depth, PNG_COLOR_TYPE_RGB,
               PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
  png_set_compression_level(png, 1);
  png_write_info(png, info);
  // 18000 bytes at 8 bits, 36000 at 16.
  const std::size_t rowBytes = pixels.size() / photograph.height;
  for (std::size_t at = 0; at < pixels.size(); at += rowBytes) {
    png_write_row(png, pixels.data() + at);
  }
  png_write_end(png, nullptr);
  png_destroy_write_struct(&png, &info);
  return size;
}

void Open(benchmark::State& state) {
  const StoredPhotograph stored(static_cast<int>(state.range(0)));
  MeasureRatio(
      state, [&] { Photograph::Read(stored.path); }, [&] { ReadWithCodec(stored.path); }, "libpng");
}
BENCHMARK(Open)->ArgName("bits")->Arg(8)->Arg(16)->Iterations(1);

void StoreChanged(benchmark::State& state) {
  const StoredPhotograph stored(static_cast<int>(state.range(0)));
  Photograph photograph = Photograph::Read(stored.path);
  // No pixel is altered; emptying original is what stands for a change here.
  photograph.original.clear();
  const std::vector<png_byte> pixels = ReadWithCodec(stored.path);
  MeasureRatio(
      state, [&] { photograph.Encode(); }, [&] { PackWithCodec(pixels, photograph); }, "libpng");
}
BENCHMARK(StoreChanged)->ArgName("bits")->Arg(8)->Arg(16)->Iterations(1);

void StoreUnchanged(benchmark::State& state) {
  const StoredPhotograph stored(8);
  const Photograph photograph = Photograph::Read(stored.path);
  const std::string copy = stored.path + ".copy";
  MeasureRatio(
      state, [&] { photograph.Write(copy); },
      [&] {
        // Both sides write to the same path, so the file soon exists, and without
        // overwrite_existing copy_file would throw.
        std::filesystem::copy_file(stored.path, copy,
                                   std::filesystem::copy_options::overwrite_existing);
      },
      "copying the file");
  std::filesystem::remove(copy);
}
BENCHMARK(StoreUnchanged)->Iterations(1);

}  // namespace

// Files that the host writes are read by others, and the other way round.
#include <gtest/gtest.h>
#include <png.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "host/Document.h"
#include "host/PngChunks.h"
#include "tests/plugin/HostedFilter.h"
#include "tests/support/PicturePath.h"
#include "tests/support/VectorForms.h"

namespace {

class PhotographTest : public Project::HostedFilter {
 protected:
  // The file goes away even when a test has failed half way.
  ~PhotographTest() override { std::filesystem::remove(path); }

  // The temporary stream is closed when the statement ends, so a reader that follows finds the
  // complete file.
  void Store(const std::string& file) const { std::ofstream(path, std::ios::binary) << file; }

  // A photograph's samples as a file has them, row by row.
  static std::vector<std::vector<png_byte>> Join(const Photograph& photograph) {
    const std::size_t bytes = photograph.depth / 8;
    std::vector<std::vector<png_byte>> rows(photograph.height);
    for (int i = 0; i < photograph.width * photograph.height; ++i) {
      // Planes become interleaved samples: two RGB pixels in a row give R0 G0 B0 R1 G1 B1.
      for (const std::vector<std::uint8_t>& plane : photograph.planes) {
        // The planes hold the low byte of a 16-bit sample first and a PNG the high one, so the
        // bytes are taken backwards: 34 12 in the plane becomes 12 34 in the row. With 8 bits the
        // loop runs once.
        for (std::size_t byte = bytes; byte-- > 0;) {
          rows[i / photograph.width].push_back(plane[i * bytes + byte]);
        }
      }
    }
    return rows;
  }

  // No error handlers are passed, so libpng ends the process on a file that it cannot read and the
  // function has no error path of its own.
  std::vector<std::vector<png_byte>> ReadWithCodec() const {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"),
                                                               std::fclose);
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_init_io(png, file.get());
    // The identity transform leaves samples in the file's own byte order and depth, the form that
    // Join produces.
    png_read_png(png, info, PNG_TRANSFORM_IDENTITY, nullptr);
    std::vector<std::vector<png_byte>> rows;
    for (png_uint_32 y = 0; y < png_get_image_height(png, info); ++y) {
      // The rows belong to libpng's structures and are copied before those are destroyed.
      const png_bytep row = png_get_rows(png, info)[y];
      rows.emplace_back(row, row + png_get_rowbytes(png, info));
    }
    png_destroy_read_struct(&png, &info, nullptr);
    return rows;
  }

  void WriteWithCodec(const Photograph& photograph, int filter, int interlace) const {
    // The file is closed on return, which flushes it. Callers may read the path right afterwards.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "wb"),
                                                               std::fclose);
    // libpng gets pointers into these rows and no copy, so they have to stay alive and unchanged
    // in size until the picture is written.
    std::vector<std::vector<png_byte>> rows = Join(photograph);
    std::vector<png_bytep> starts;
    for (std::vector<png_byte>& row : rows) starts.push_back(row.data());
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_init_io(png, file.get());
    png_set_IHDR(png, info, photograph.width, photograph.height, photograph.depth,
                 photograph.hasAlpha ? PNG_COLOR_TYPE_RGBA : PNG_COLOR_TYPE_RGB, interlace,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_set_filter(png, PNG_FILTER_TYPE_BASE, filter);
    png_set_rows(png, info, starts.data());
    png_write_png(png, info, PNG_TRANSFORM_IDENTITY, nullptr);
    png_destroy_write_struct(&png, &info);
  }

  // Other processes run other parts of the tests.
  const std::string path = MakePicturePath("photograph-" + std::to_string(getpid()));
};

TEST_F(PhotographTest, IsReadByOthers) {
  for (const int depth : {8, 16}) {
    for (const bool hasAlpha : {false, true}) {
      Photograph photograph = MakeNoise(701, 1000, depth, hasAlpha);  // several strips
      // Below the noise a slope, which is packed in other ways.
      for (std::vector<std::uint8_t>& plane : photograph.planes) {
        // The slope begins after a third of the plane and rises by one about every four bytes,
        // wrapping at 256. With 8 bits it starts at i = 233666 in row 333: (333 + 233666) / 4 =
        // 58499, stored as 131.
        for (std::size_t i = plane.size() / 3; i < plane.size(); ++i) plane[i] = (i / 701 + i) / 4;
      }
      InEachVectorForm([&] {
        // Encoding happens inside the callback so that it is done anew in each form, not just the
        // comparison.
        Store(photograph.Encode());
        EXPECT_EQ(ReadWithCodec(), Join(photograph)) << depth << hasAlpha;
      });
    }
  }
}

// The codec writes every combination of row filter and interlacing, and the host has to get the
// same planes from each. The size of 37 by 9 is no multiple of the 8 by 8 pattern of Adam7, so the
// passes end in partial blocks.
TEST_F(PhotographTest, ReadsOthers) {
  for (const int depth : {8, 16}) {
    for (const bool hasAlpha : {false, true}) {
      const Photograph photograph = MakeNoise(37, 9, depth, hasAlpha);
      for (const int filter : {PNG_FILTER_NONE, PNG_FILTER_SUB, PNG_FILTER_UP, PNG_FILTER_AVG,
                               PNG_FILTER_PAETH, PNG_ALL_FILTERS}) {
        for (const int interlace : {PNG_INTERLACE_NONE, PNG_INTERLACE_ADAM7}) {
          // One file serves all the vector forms, as only the reading is under test here.
          WriteWithCodec(photograph, filter, interlace);
          InEachVectorForm([&] {
            EXPECT_EQ(Photograph::Read(path).planes, photograph.planes)
                << depth << hasAlpha << ' ' << filter << ' ' << interlace;
          });
        }
      }
    }
  }
}

// A PNG may split its packed pixels over several chunks. Joined, they compare equal however they
// are split, and added resources do not matter.
std::string GetPackedPixels(const std::string& file) {
  std::string pixels;
  ForEachPngChunk(file, [&](std::string_view type, std::string_view chunk) {
    if (type == "IDAT") pixels += chunk;
  });
  return pixels;
}

TEST_F(PhotographTest, KeepsPackedPixelsUntilOneChanges) {
  for (const int depth : {8, 16}) {
    // The file comes from libpng and is interlaced, so equal packed bytes later on speak for reuse
    // rather than for packing anew.
    WriteWithCodec(MakeNoise(40, 30, depth, false), PNG_FILTER_SUB, PNG_INTERLACE_ADAM7);
    Document document(Photograph::Read(path));
    const std::string packed = GetPackedPixels(document.GetPhotograph().original);
    // Reads a single green sample, flips the bits given in change and writes it back through the
    // host's ports. With 0 this is a write that alters nothing.
    const auto write = [&](int change) {
      const Canvara::Channel& green = *document.GetInformation()->mergedChannels->next;
      // Sixteen bits hold a sample of either depth. With 8 bits just one byte is filled and the
      // other stays 0.
      std::uint16_t sample = 0;
      const Canvara::Rect32 rect{12, 7, 13, 8};
      const Canvara::PixelMemory memory{&sample, depth, depth, 0, depth};
      ASSERT_EQ(Document::kChannelPorts.read(green.readPort, 0, &rect, &memory), 0);
      sample ^= change;
      ASSERT_EQ(Document::kChannelPorts.write(green.writePort, &rect, &memory), 0);
    };
    // Neither writing the same value nor adding a resource may cost the original packing.
    write(0);
    document.AddResource(Canvara::CodeOf("CaLv"), "planes");
    EXPECT_EQ(GetPackedPixels(document.Encode()), packed);
    write(1);
    document.Save(path);
    const Photograph changed = Photograph::Read(path);
    EXPECT_EQ(changed.planes, document.GetPhotograph().planes);
    // Fresh noise is equal to the first picture, so this proves that the flipped bit really
    // arrived and the comparison above was not between two unchanged pictures.
    EXPECT_NE(changed.planes, MakeNoise(40, 30, depth, false).planes);
  }
}

}  // namespace

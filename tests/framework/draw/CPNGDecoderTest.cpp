/*
 * Compares the PNG decoder with libpng and feeds it files it has to refuse. Sound files come from
 * WritePNG, which lets libpng write noise, while MakeFile puts together small files byte by byte
 * so that single fields can be wrong. Decode wraps a file in a container stream for the decoder,
 * and GetError reduces what it throws to the key of the message. The later tests read pictures
 * lying inside a larger stream and throw randomly damaged files at the decoder.
 */
#include <gtest/gtest.h>
#include <png.h>
#include <zlib.h>

#include <random>
#include <string>
#include <vector>

#include "framework/draw/CPNGDecoder.h"
#include "framework/foundation/CException.h"
#include "tests/framework/draw/Pixmaps.h"

namespace Vantor {
namespace {

// What WritePNG varies. Depths other than 8 serve only to provoke a refusal.
struct Kind {
  int colorType;
  bool transparent = false;
  int interlace = PNG_INTERLACE_NONE;
  int bitDepth = 8;
};

// A picture of noise with few values, every kind of row filter and several data chunks.
std::string WritePNG(const Kind& kind, int width, int height, std::uint32_t seed) {
  std::minstd_rand random(seed);
  png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  std::string file;
  // libpng hands over its output in pieces; the string passed as its io pointer collects them.
  png_set_write_fn(
      png, &file,
      [](png_structp writer, png_bytep bytes, std::size_t size) {
        static_cast<std::string*>(png_get_io_ptr(writer))
            ->append(reinterpret_cast<char*>(bytes), size);
      },
      nullptr);
  // A buffer of 100 bytes makes libpng start a new data chunk whenever it is full, so larger
  // pictures spread over several.
  png_set_compression_buffer_size(png, 100);
  png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_ALL_FILTERS);
  png_set_IHDR(png, info, width, height, kind.bitDepth, kind.colorType, kind.interlace,
               PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
  png_color palette[64];
  // Fewer alphas than the 64 palette entries: the entries from 20 on have none and count as
  // opaque.
  png_byte alphas[20];
  for (png_color& color : palette) {
    color = {png_byte(random()), png_byte(random()), png_byte(random())};
  }
  for (png_byte& alpha : alphas) alpha = static_cast<png_byte>(random());
  if (kind.colorType == PNG_COLOR_TYPE_PALETTE) png_set_PLTE(png, info, palette, 64);
  // The transparent colour is grey 1, or red 1, green 0, blue 1. Samples of 0 and 1 are frequent
  // in the noise, so it does occur.
  png_color_16 key{0, 1, 0, 1, 1};
  if (kind.transparent) png_set_tRNS(png, info, alphas, 20, &key);
  png_write_info(png, info);
  std::vector<std::vector<png_byte>> rows(height);
  std::vector<png_bytep> pointers;
  for (std::vector<png_byte>& row : rows) {
    row.resize(png_get_rowbytes(png, info));
    // About half the samples are 0 or 1 and the rest stay below 64, so each is a valid index into
    // the palette.
    for (png_byte& sample : row) sample = static_cast<png_byte>(random() % (random() % 2 ? 2 : 64));
    pointers.push_back(row.data());
  }
  png_write_image(png, pointers.data());
  png_write_end(png, info);
  png_destroy_write_struct(&png, &info);
  return file;
}

// The samples plane by plane, palettes and transparency resolved.
std::string ReadWithLibpng(const std::string& file) {
  png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
  png_infop info = png_create_info_struct(png);
  const char* next = file.data();
  png_set_read_fn(png, &next, [](png_structp reader, png_bytep bytes, std::size_t size) {
    // The io pointer leads to the read position itself, which moves on with each call. The end is
    // not checked, so the file passed in must be complete.
    const char*& from = *static_cast<const char**>(png_get_io_ptr(reader));
    std::memcpy(bytes, from, size);
    from += size;
  });
  // Expanding turns palette indexes into RGB and transparency into an alpha channel, so the number
  // of channels has to be asked for afterwards.
  png_read_png(png, info, PNG_TRANSFORM_EXPAND, nullptr);
  std::string planes;
  const int channels = png_get_channels(png, info);
  for (int plane = 0; plane < channels; ++plane) {
    for (png_uint_32 y = 0; y < png_get_image_height(png, info); ++y) {
      const png_bytep row = png_get_rows(png, info)[y];
      for (png_uint_32 x = 0; x < png_get_image_width(png, info); ++x) {
        // libpng keeps the channels of a pixel side by side; picking one channel per pass puts
        // them into planes, the order ReadPixels is compared in.
        planes.push_back(static_cast<char>(row[x * channels + plane]));
      }
    }
  }
  png_destroy_read_struct(&png, &info, nullptr);
  return planes;
}

// Gives null for a picture whose colour type the decoder does not know; damaged files make it
// throw instead.
std::unique_ptr<CMemoryPixmap> Decode(const std::string& file) {
  CObjectBlock block(file.data(), 0, file.size(), 1);
  CBlockContainer stream(block);
  return CPNGDecoder().Decode(stream);
}

std::string GetError(const std::string& file) {
  try {
    Decode(file);
  } catch (const CError& error) {
    const CString message = error.GetMessageText();
    const std::string text(message.GetUTF8());
    // Message texts carry a default after '=', and only the key before it is compared. An empty
    // result means that no CError was thrown, also when Decode gave null.
    return text.substr(0, text.find('='));
  }
  return "";
}

std::vector<Kind> GetKinds() {
  std::vector<Kind> kinds;
  for (const int interlace : {PNG_INTERLACE_NONE, PNG_INTERLACE_ADAM7}) {
    for (const bool transparent : {false, true}) {
      for (const int type : {PNG_COLOR_TYPE_GRAY, PNG_COLOR_TYPE_RGB, PNG_COLOR_TYPE_PALETTE}) {
        kinds.push_back({type, transparent, interlace});
      }
    }
    // The types with an alpha channel may not have a transparent colour as well, so they appear
    // once per interlace: 2 * (2 * 3 + 2) = 16 kinds.
    kinds.push_back({PNG_COLOR_TYPE_GRAY_ALPHA, false, interlace});
    kinds.push_back({PNG_COLOR_TYPE_RGB_ALPHA, false, interlace});
  }
  return kinds;
}

TEST(CPNGDecoder, ReadsWhatLibpngReads) {
  for (const Kind& kind : GetKinds()) {
    // In the smallest sizes several Adam7 passes hold no pixel at all; a 1 by 1 picture consists
    // of the first pass only. 67 by 41 gives all seven something to do.
    for (const CPoint size : {CPoint{1, 1}, CPoint{3, 2}, CPoint{5, 9}, CPoint{67, 41}}) {
      const std::string file = WritePNG(kind, size.x, size.y, size.x);
      const std::unique_ptr<CMemoryPixmap> pixmap = Decode(file);
      ASSERT_TRUE(pixmap);
      EXPECT_EQ(pixmap->GetSize(), size);
      // Compared with == so that a failure prints the kind of picture instead of two long runs of
      // bytes.
      EXPECT_TRUE(ReadPixels(*pixmap) == ReadWithLibpng(file))
          << "colour type " << kind.colorType << ", transparent " << kind.transparent
          << ", interlace " << kind.interlace << ", width " << size.x;
    }
  }
}

// PNG stores numbers with the highest byte first: 2835 becomes 00 00 0B 13.
std::string PutLong(std::uint32_t value) {
  std::string bytes;
  for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<char>(value >> shift));
  return bytes;
}

// Length, type, data and four bytes in place of the checksum. Files made this way decode, so the
// decoder does not compare chunk checksums.
std::string MakeChunk(const std::string& type, const std::string& data) {
  return PutLong(static_cast<std::uint32_t>(data.size())) + type + data + "crc.";
}

// The rest is the end of the header: depth, colour type, compression, filter method and interlace.
// Rows are given unpacked, each with its filter byte in front. The signature takes 8 bytes and the
// header chunk 25, so the data chunk starts at 33, which callers rely on.
std::string MakeFile(std::uint32_t width, std::uint32_t height, const std::string& rest,
                     const std::string& rows) {
  std::string packed(compressBound(rows.size()), '\0');
  uLongf size = packed.size();
  compress(reinterpret_cast<Bytef*>(packed.data()), &size,
           reinterpret_cast<const Bytef*>(rows.data()), rows.size());
  packed.resize(size);
  return "\x89PNG\r\n\x1A\n" + MakeChunk("IHDR", PutLong(width) + PutLong(height) + rest) +
         MakeChunk("IDAT", packed) + MakeChunk("IEND", "");
}

TEST(CPNGDecoder, RefusesWhatItCannotRead) {
  const std::string kError = "$$$/Vantor/PNGDecoder/Error/";
  // The length is given because the text would otherwise end at its first zero.
  const std::string gray(std::string("\x08\0\0\0\0", 5));
  const std::string rows("\0ab\0cd", 6);
  const std::string good = MakeFile(2, 2, gray, rows);
  ASSERT_EQ(ReadPixels(*Decode(good)), "abcd");
  const std::string longer = MakeFile(2, 2, gray, rows + std::string(20000, 'x'));
  // Bytes beyond the last row are ignored, but the packed data is still read to its end, as the
  // damaged sum below shows.
  EXPECT_EQ(ReadPixels(*Decode(longer)), "abcd");
  std::string damaged = longer;
  // Counted from the end: 12 bytes of the closing chunk, 4 of the data chunk's checksum, then the
  // last byte of the packed data.
  damaged[damaged.size() - 12 - 4 - 1] ^= 1;  // the sum at the end of the data
  EXPECT_EQ(GetError(damaged), kError + "InvalidData");

  std::string file = good;
  file[7] = 11;
  EXPECT_EQ(GetError(file), kError + "InvalidSig");
  file = good;
  // The first letter of the header chunk's type, after 8 bytes of signature and 4 of length.
  file[12] = 'J';
  EXPECT_EQ(GetError(file), kError + "InvalidHeader");
  // Leaves the header one byte short, 12 instead of 13.
  EXPECT_EQ(GetError(MakeFile(2, 2, gray.substr(1), rows)), kError + "InvalidHeader");
  EXPECT_EQ(GetError(MakeFile(2, 2, std::string("\x08\0\0\1\0", 5), rows)),  // filter method
            kError + "InvalidHeader");
  EXPECT_EQ(GetError(WritePNG({PNG_COLOR_TYPE_RGB, false, 0, 16}, 2, 2, 1)),
            kError + "InvalidDepth");
  EXPECT_EQ(GetError(WritePNG({PNG_COLOR_TYPE_GRAY, false, 0, 1}, 2, 2, 1)),
            kError + "InvalidDepth");
  // An unknown colour type is no error but gives no picture.
  EXPECT_EQ(Decode(MakeFile(2, 2, std::string("\x08\5\0\0\0", 5), rows)), nullptr);

  // One byte short: five where two rows of two pixels and their filter bytes need six.
  EXPECT_EQ(GetError(MakeFile(2, 2, gray, rows.substr(1))), kError + "InvalidData");
  // The header passes, as both sides are below 0x10000, but six bytes of rows cannot fill such a
  // picture.
  EXPECT_EQ(GetError(MakeFile(30000, 30000, gray, rows)), kError + "InvalidData");
  // Zero, the first size that is too large, and two values with the top bit set, which would be
  // negative as signed numbers.
  for (const std::uint32_t size : {0u, 0x10000u, 0x80000001u, 0xFFFFFFFFu}) {
    EXPECT_EQ(GetError(MakeFile(size, size, gray, rows)), kError + "InvalidHeader");
  }
  file = good;
  file.replace(33, 4, "\x7F\xFF\xFF\xFF");  // the length of the data
  EXPECT_EQ(GetError(file), "$$$/Vantor/Container/Error/EndOfData");
  // A file cut off at any point must throw, even when only the last checksum byte is missing. A
  // null result would not do, since GetError gives "" for it.
  for (std::size_t size = 0; size < good.size(); ++size) {
    EXPECT_NE(GetError(good.substr(0, size)), "") << size;
  }
}

// Two pictures behind something else. What tells nothing about the pixels is left to subclasses.
TEST(CPNGDecoder, HandsOutEveryChunkWhereverThePictureLies) {
  struct Reader : CPNGDecoder {
    bool DopHYs(CMemoryContainer& chunk) override {
      // Reads 4 of the chunk's 9 bytes. The decoder finds the next chunk all the same, so a
      // handler need not read to the end.
      resolution = chunk.ReadLong();
      return true;
    }
    bool DobKGD(CMemoryContainer& chunk) override {  // in the samples of the picture
      // The header has been read by the time this is called, so the format can be relied on.
      background = GetFormat().colorType == CPNGFormat::kGray ? chunk.ReadShort() : 0;
      return true;
    }
    // Returning false ends the picture at this chunk, which the second picture below depends on in
    // place of a closing chunk.
    bool DoUnknown(CMemoryContainer&) override { return false; }
    std::uint32_t resolution = 0;
    int background = 0;
  } reader;
  const std::string gray(std::string("\x08\0\0\0\0", 5));
  const std::string first = MakeFile(2, 1, gray, std::string("\0ab", 3));
  std::string second = MakeFile(1, 2, gray, std::string("\0c\0d", 4));
  // Position 33 lies between the header and the data chunk.
  second.insert(33, MakeChunk("pHYs", PutLong(2835) + PutLong(2835) + '\1') +
                        MakeChunk("bKGD", std::string("\0\x09", 2)));
  second.replace(second.size() - 12, 12, MakeChunk("myEN", ""));  // ends this one
  const std::string file = "head" + first + second + "tail";

  CObjectBlock block(file.data(), 0, file.size(), 1);
  CBlockContainer stream(block);
  stream.SetPosition(4);
  EXPECT_EQ(ReadPixels(*reader.DecodeImage(stream)), "ab");
  EXPECT_EQ(reader.resolution, 0u);
  // The first picture was read exactly to its end, so the next begins where the stream now stands.
  EXPECT_EQ(ReadPixels(*reader.DecodeImage(stream)), "cd");
  EXPECT_EQ(reader.resolution, 2835u);
  EXPECT_EQ(reader.background, 9);
  // The checksum of the ending chunk has been consumed too, and just the four letters of "tail"
  // are left.
  EXPECT_EQ(stream.GetPosition(), file.size() - 4);
  // Lowest byte first here, although numbers inside the chunks were read highest first: the
  // decoder has put the stream's byte order back.
  EXPECT_EQ(stream.ReadLong(), 0x6C696174u);  // "tail", as it was read before
  stream.SetPosition(0);
  // "head" is no signature. The read after it shows that the byte order is restored when decoding
  // throws as well.
  EXPECT_THROW(reader.DecodeImage(stream), CError);
  stream.SetPosition(0);
  EXPECT_EQ(stream.ReadLong(), 0x64616568u);
}

// Damages files, and the rows inside sound ones. The sanitizers watch.
TEST(CPNGDecoder, SurvivesDamage) {
  // Starts from the default seed, so each run damages the same files in the same way.
  std::minstd_rand random;
  const std::vector<Kind> kinds = GetKinds();
  // A number from 0 to count - 1; count must not be 0.
  const auto pick = [&](std::size_t count) { return random() / 7 % count; };
  int read = 0;
  int refused = 0;
  for (int round = 0; round < 2000; ++round) {
    std::string file;
    if (pick(2)) {
      const int width = static_cast<int>(1 + pick(20));
      file = WritePNG(kinds[pick(kinds.size())], width, 9, static_cast<std::uint32_t>(random()));
      for (std::size_t i = pick(4); i > 0; --i) {
        // Half of the changed bytes fall into the first 60, where signature and header lie; in a
        // larger file they would seldom be hit otherwise.
        file[pick(pick(2) ? 60 : file.size())] = static_cast<char>(pick(256));
      }
      if (pick(8) == 0) file.resize(1 + pick(file.size()));
      if (pick(8) == 0) file.erase(pick(file.size()), pick(9));
    } else {
      std::string rows(pick(120), '\0');
      // Half of the bytes are 0 to 5, that is the five row filters and one that does not exist, so
      // many rows get past the filter check.
      for (char& byte : rows) byte = static_cast<char>(pick(pick(2) ? 6 : 256));
      // Five colour types that exist and 5, which does not; interlace 2 is equally unknown. Type 3
      // comes without a palette here.
      const std::string rest{8, "\0\2\3\4\6\5"[pick(6)], 0, 0, static_cast<char>(pick(3))};
      file = MakeFile(static_cast<std::uint32_t>(1 + pick(4)),
                      static_cast<std::uint32_t>(1 + pick(4)), rest, rows);
    }
    try {
      // Reading all pixels lets the sanitizers notice memory the decoder left unset or made too
      // small.
      if (const std::unique_ptr<CMemoryPixmap> pixmap = Decode(file)) ReadPixels(*pixmap);
      ++read;
    } catch (const CException&) {
      // Only the framework's own exceptions count as a refusal; any other kind leaves the loop and
      // fails the test.
      ++refused;
    }
  }
  // Both outcomes have to be frequent, or the rounds would have tried only one side of the
  // decoder.
  EXPECT_GT(read, 100);
  EXPECT_GT(refused, 100);
}

}  // namespace
}  // namespace Vantor

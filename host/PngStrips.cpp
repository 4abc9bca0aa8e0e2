/*
 * Packs a photograph into IDAT chunks whose joined data is one zlib stream, although strips of
 * rows are packed independently. Threads draw strip numbers from a shared counter, and each has
 * its own StripPacker, which joins planes into rows, filters and compresses them and leaves the
 * end open for more data. PackPngStrips then puts the stream's header before the strips, and an
 * empty last block and the combined checksum after them.
 */
#include "host/PngStrips.h"

#include <libdeflate.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <memory>
#include <new>
#include <system_error>
#include <thread>
#include <utility>

#include "host/PngChunks.h"
#include "host/PngRows.h"

namespace {

constexpr std::size_t kStripBytes = 1 << 20;  // before packing
constexpr int kLevel = 1;                     // others take far longer, for a few percent

struct FreeCompressor {
  void operator()(libdeflate_compressor* compressor) const {
    libdeflate_free_compressor(compressor);
  }
};

// Packed data consists of blocks, which follow each other without regard for bytes. The first bit
// of each says whether it is the last.
struct LastBlock {
  std::size_t start;  // in bits
  std::size_t end;
};

// Unpacks the data with zlib into a buffer that is overwritten each time, just to learn where
// blocks end. A block starts where the one before ended, the first at bit 0.
LastBlock FindLastBlock(std::string& packed) {
  constexpr int kBetweenBlocks = 128;
  constexpr int kInLastBlock = 64;
  constexpr int kUnusedBits = 7;
  z_stream stream{};
  if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::bad_alloc();
  stream.next_in = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_in = static_cast<uInt>(packed.size());
  std::array<Bytef, 1 << 16> unpacked;
  LastBlock block{};
  int result = Z_OK;
  bool isOver = false;
  while (!isOver && result != Z_MEM_ERROR) {
    stream.next_out = unpacked.data();
    stream.avail_out = unpacked.size();
    result = inflate(&stream, Z_BLOCK);
    if (!(stream.data_type & kBetweenBlocks)) continue;
    // zlib counts the whole bytes it has taken: 10 of them with 3 bits unused put the boundary at
    // bit 77.
    const std::size_t position = 8 * std::size_t{stream.total_in};
    block.start = std::exchange(block.end, position - (stream.data_type & kUnusedBits));
    isOver = stream.data_type & kInLastBlock;
  }
  inflateEnd(&stream);
  if (!isOver) throw std::bad_alloc();
  return block;
}

// Lets other data follow: the last block is no longer marked, and an empty one ends with a byte.
void MakeContinuable(std::string& packed) {
  const LastBlock last = FindLastBlock(packed);
  // Bits count from the lowest of each byte, so bit 77 is bit 5 of byte 9.
  packed[last.start / 8] &= static_cast<char>(~(1 << last.start % 8));
  constexpr std::size_t kBlockType = 3;  // bits, all of them 0
  // Makes room for the header bits of an empty stored block and rounds up: an end at bit 77 gives
  // 10 bytes, one at 78 gives 11. The block's length 0 and its complement follow on the byte
  // boundary.
  packed.resize((last.end + kBlockType + 7) / 8);
  packed.append("\0\0\xFF\xFF", 4);
}

struct Strip {
  std::string chunk;
  std::uint32_t checksum;  // of the bytes before packing
  std::size_t bytes;
};

class StripPacker {
 public:
  explicit StripPacker(const Photograph& photograph)
      : photograph_(photograph),
        pixelBytes_(static_cast<int>(photograph.planes.size()) * (photograph.depth / 8)),
        rowBytes_(photograph.width * pixelBytes_),
        row_(kBeforePngRow + rowBytes_),
        above_(row_.size()),
        work_(rowBytes_ + 1),
        compressor_(libdeflate_alloc_compressor(kLevel)) {
    if (!compressor_) throw std::bad_alloc();
  }

  Strip Pack(int firstRow, int endRow) {
    const std::size_t storedRow = std::size_t(rowBytes_) + 1;
    filtered_.resize(storedRow * (endRow - firstRow));
    if (firstRow > 0) {
      // A decoder sees one picture, so the first row is filtered against the last one of the strip
      // before. It is joined from the planes again, and no strip waits for another.
      JoinPngRow(photograph_, firstRow - 1, above_.data() + kBeforePngRow);
    } else {
      std::ranges::fill(above_, 0);
    }
    std::uint8_t* result = filtered_.data();
    for (int y = firstRow; y < endRow; ++y, result += storedRow) {
      JoinPngRow(photograph_, y, row_.data() + kBeforePngRow);
      FilterPngRow(row_.data() + kBeforePngRow, above_.data() + kBeforePngRow, rowBytes_,
                   pixelBytes_, result, work_.data());
      std::swap(row_, above_);
    }
    return {MakePngChunk("IDAT", Compress()),
            libdeflate_adler32(1, filtered_.data(), filtered_.size()), filtered_.size()};
  }

 private:
  std::string Compress() {
    std::string packed;
    packed.resize(libdeflate_deflate_compress_bound(compressor_.get(), filtered_.size()));
    packed.resize(libdeflate_deflate_compress(compressor_.get(), filtered_.data(), filtered_.size(),
                                              packed.data(), packed.size()));
    MakeContinuable(packed);
    return packed;
  }

  const Photograph& photograph_;
  int pixelBytes_;
  int rowBytes_;
  std::vector<std::uint8_t> row_;
  std::vector<std::uint8_t> above_;
  std::vector<std::uint8_t> work_;
  std::vector<std::uint8_t> filtered_;
  std::unique_ptr<libdeflate_compressor, FreeCompressor> compressor_;
};

// Runs the work on all processors; it takes its portions itself.
template <class Work>
void RunEverywhere(const Work& work) {
  std::vector<std::jthread> helpers;
  try {
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) helpers.emplace_back(work);
  } catch (const std::system_error&) {  // fewer get it done as well
  }
  // This thread works too, so the work gets done even without helpers. They are joined when
  // `helpers` is destroyed, after this call.
  work();
}

}  // namespace

std::vector<std::string> PackPngStrips(const Photograph& photograph) {
  const std::size_t rowBytes =
      photograph.planes.size() * photograph.width * (photograph.depth / 8) + 1;
  // A row of 4000 RGB pixels with 8 bits a sample takes 12001 bytes with its filter number, which
  // makes 87 rows a strip. A row larger than kStripBytes gets a strip to itself.
  const int rows = static_cast<int>(std::max<std::size_t>(1, kStripBytes / rowBytes));
  std::vector<Strip> strips((photograph.height + rows - 1) / rows);
  std::atomic<std::size_t> next = 0;
  const auto packAll = [&] {
    StripPacker packer(photograph);
    for (std::size_t i = next++; i < strips.size(); i = next++) {
      // A packed chunk is never empty, so an empty one marks a strip that still has to be done.
      if (!strips[i].chunk.empty()) continue;
      const int first = static_cast<int>(i) * rows;
      strips[i] = packer.Pack(first, std::min(first + rows, photograph.height));
    }
  };
  RunEverywhere([&] {
    // An exception that leaves a thread ends the program. Here it just leaves a strip empty for
    // the second round, whose own exceptions reach the caller.
    try {
      packAll();
    } catch (const std::bad_alloc&) {  // memory may do for fewer at a time
    }
  });
  next = 0;
  packAll();  // what is left

  constexpr std::string_view kStart = "\x78\x01";                // the stream's header
  constexpr std::string_view kLastBlock("\x01\0\0\xFF\xFF", 5);  // an empty one
  std::vector<std::string> chunks{MakePngChunk("IDAT", kStart)};
  uLong checksum = 1;
  for (Strip& strip : strips) {
    // Each strip's checksum began at 1, as if it stood alone; combining them takes their lengths
    // and the order of the stream.
    checksum = adler32_combine(checksum, strip.checksum, static_cast<z_off_t>(strip.bytes));
    chunks.push_back(std::move(strip.chunk));
  }
  chunks.push_back(MakePngChunk(
      "IDAT", std::string(kLastBlock) + ToPngNumber(static_cast<std::uint32_t>(checksum))));
  return chunks;
}

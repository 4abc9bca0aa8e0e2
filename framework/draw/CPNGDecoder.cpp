/*
 * Turns a PNG stream into a pixmap with one plane per channel. The order is fixed: signature,
 * header chunk, then the further chunks through DoChunk until IEND or until a handler answers
 * false. The handlers here only collect: format_ takes what is said of the picture, compressed_
 * the joined image data. Then the data are inflated as a whole, and each pass is unfiltered in
 * place and spread over the planes. DecodeImage first clears the format and the data, so one
 * decoder can read several pictures in turn.
 */
#include "framework/draw/CPNGDecoder.h"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <vector>

#include "framework/foundation/CException.h"
#include "framework/foundation/ScopeExit.h"

namespace Vantor {
namespace {

constexpr std::array<std::uint8_t, 8> kSignature{137, 80, 78, 71, 13, 10, 26, 10};
constexpr std::uint64_t kBestCompression = 1032;  // how much deflated data can grow at most

// Packs the four letters with the first one highest, to match ReadLong on a stream in PNG's byte
// order: "IDAT" becomes 0x49444154.
constexpr std::uint32_t ChunkType(const char (&name)[5]) {
  std::uint32_t type = 0;
  for (int i = 0; i < 4; ++i) type = type << 8 | static_cast<std::uint8_t>(name[i]);
  return type;
}

enum FilterType : std::uint8_t { kNone, kSub, kUp, kAverage, kPaeth };

// Picks the neighbour nearest to left + up - upLeft; ties go to left, then up. For 10, 20 and 15
// the estimate is 15, the distances are 5, 5 and 0, and upLeft wins.
std::uint8_t PredictPaeth(int left, int up, int upLeft) {
  const int toLeft = std::abs(up - upLeft);
  const int toUp = std::abs(left - upLeft);
  const int toUpLeft = std::abs(left + up - 2 * upLeft);
  if (toLeft <= toUp && toLeft <= toUpLeft) return static_cast<std::uint8_t>(left);
  return static_cast<std::uint8_t>(toUp <= toUpLeft ? up : upLeft);
}

// Turns the differences of a row back into samples. What lies left of the row counts as 0.
void UnfilterRow(std::uint8_t type, std::uint8_t* row, const std::uint8_t* above, std::size_t size,
                 std::size_t pixelBytes) {
  const std::size_t first = std::min(pixelBytes, size);
  switch (type) {
    case kSub:
      // Works upwards in place, so the byte one pixel to the left is already restored. Sums wrap
      // at 256, as the filters require.
      for (std::size_t i = first; i < size; ++i) row[i] += row[i - pixelBytes];
      break;
    case kUp:
      for (std::size_t i = 0; i < size; ++i) row[i] += above[i];
      break;
    case kAverage:
      for (std::size_t i = 0; i < first; ++i) row[i] += above[i] / 2;
      for (std::size_t i = first; i < size; ++i) row[i] += (row[i - pixelBytes] + above[i]) / 2;
      break;
    case kPaeth:
      // With nothing to the left, the Paeth prediction comes out as the byte above.
      for (std::size_t i = 0; i < first; ++i) row[i] += above[i];
      for (std::size_t i = first; i < size; ++i) {
        row[i] += PredictPaeth(row[i - pixelBytes], above[i], above[i - pixelBytes]);
      }
      break;
    default:
      break;
  }
}

// Each row begins with its filter type.
void Unfilter(const CPNGFormat::Pass& pass, std::uint8_t* data, std::size_t pixelBytes) {
  // Each pass starts afresh: its first row has a row of zeros above it.
  const std::vector<std::uint8_t> zeros(pass.rowBytes);
  const std::uint8_t* above = zeros.data();
  for (std::uint32_t y = 0; y < pass.height; ++y, data += pass.rowBytes) {
    UnfilterRow(data[0], data + 1, above, pass.rowBytes - 1, pixelBytes);
    above = data + 1;
  }
}

// Spreads one row of a pass over the planes.
void StoreRow(const CPNGFormat& format, const CPNGFormat::Pass& pass, const std::uint8_t* row,
              const CPixelAccess& pixels, std::int32_t y) {
  const std::int32_t channels = format.GetChannels();
  const auto fill = [&](std::int32_t plane, auto getSample) {
    std::uint8_t* out = pixels.GetRow<std::uint8_t>(plane, y) + pass.xStart;
    const std::uint8_t* pixel = row;
    for (std::uint32_t x = 0; x < pass.width; ++x, pixel += channels) {
      // In the pass with xStart 2 and xStep 4, samples go to columns 2, 6, 10 and so on.
      out[std::size_t{x} * pass.xStep] = getSample(pixel);
    }
  };
  const std::int32_t planes = format.GetPlaneCount();
  if (format.colorType == CPNGFormat::kPalette) {
    for (std::int32_t i = 0; i < planes; ++i) {
      fill(i, [&](const std::uint8_t* pixel) { return format.palette[i][*pixel]; });
    }
    return;
  }
  for (std::int32_t i = 0; i < channels; ++i) {
    fill(i, [&](const std::uint8_t* pixel) { return pixel[i]; });
  }
  if (!format.hasTransparency) return;
  // A single transparent colour is all or nothing: alpha is 0 only where every channel matches it.
  fill(channels, [&](const std::uint8_t* pixel) -> std::uint8_t {
    return std::equal(pixel, pixel + channels, format.transparentColor.begin()) ? 0 : 255;
  });
}

// Fills the block. False when the data are too short or damaged; some writers leave more than there
// is room for, which counts for nothing.
bool InflateInto(CMemoryBlock& block, CMemoryBlock& compressed) {
  // zlib needs the zeros: null allocators select its own, and the empty counts make the loop fetch
  // its first pieces.
  z_stream stream{};
  if (inflateInit(&stream) != Z_OK) return false;
  std::array<std::uint8_t, 4096> surplus;
  const auto turn = [&stream](std::uint8_t*& place, std::size_t& left, bool isInput) {
    // zlib counts in uInt, so larger buffers are handed over in pieces of at most 1 GiB.
    const uInt count = static_cast<uInt>(std::min<std::size_t>(left, 1u << 30));
    (isInput ? stream.next_in : stream.next_out) = place;
    (isInput ? stream.avail_in : stream.avail_out) = count;
    place += count;
    left -= count;
  };
  std::uint8_t* in = compressed.GetData();
  std::size_t inLeft = compressed.GetSize();
  std::uint8_t* out = block.GetData();
  std::size_t outLeft = block.GetSize();
  int result = Z_OK;
  while (result == Z_OK) {
    if (stream.avail_in == 0) turn(in, inLeft, true);
    if (stream.avail_out == 0) {
      // The block is full but the stream has not ended. The rest goes to a scratch buffer, used
      // over and over, so that inflate can still reach the end and verify the checksum there.
      if (outLeft == 0) {
        out = surplus.data();
        outLeft = surplus.size();
      }
      turn(out, outLeft, false);
    }
    // When the input has run out and no progress is possible, inflate answers Z_BUF_ERROR, which
    // ends the loop.
    result = inflate(&stream, Z_NO_FLUSH);
  }
  const bool isWhole = result == Z_STREAM_END && stream.total_out >= block.GetSize();
  inflateEnd(&stream);
  return isWhole;
}

}  // namespace

std::unique_ptr<CMemoryPixmap> CPNGDecoder::Decode(CContainer& stream) {
  stream.SetPosition(0);
  return DecodeImage(stream);
}

std::unique_ptr<CMemoryPixmap> CPNGDecoder::DecodeImage(CContainer& stream) {
  format_ = {};
  compressed_.Free();
  // Puts the caller's byte order back on every way out, exceptions included.
  const ScopeExit restore([&stream, before = stream.IsSwapped()] { stream.SetSwapped(before); });
  stream.SetSwapped(true);
  if (!ReadSignature(stream)) {
    throw CError(
        "$$$/Vantor/PNGDecoder/Error/InvalidSig=This is not valid PNG data. It does not begin with "
        "a proper signature.");
  }
  ReadChunks(stream);
  // Checked before anything is inflated, because the filters and StoreRow take one byte for one
  // sample.
  if (format_.bitDepth != 8) {
    throw CError("$$$/Vantor/PNGDecoder/Error/InvalidDepth=The PNG pixel depth is not supported.");
  }
  const std::int32_t channels = format_.GetChannels();
  if (!channels) return nullptr;

  CMemoryBlock data = Inflate();
  auto pixmap =
      std::make_unique<CMemoryPixmap>(8, format_.width, format_.height, format_.GetPlaneCount(), 4);
  CPixelAccess pixels;
  pixmap->GetPixelAccess(pixels);
  std::uint8_t* row = data.GetData();
  for (const CPNGFormat::Pass& pass : format_.GetPasses()) {
    // The passes lie one after another in the data. Each is restored first, then its rows are
    // stored without the filter byte.
    Unfilter(pass, row, channels);
    for (std::uint32_t y = 0; y < pass.height; ++y, row += pass.rowBytes) {
      StoreRow(format_, pass, row + 1, pixels, pass.yStart + y * pass.yStep);
    }
  }
  return pixmap;
}

bool CPNGDecoder::ReadSignature(CContainer& stream) {
  std::array<std::uint8_t, 8> signature;
  stream.Read(signature.data(), signature.size());
  return signature == kSignature;
}

void CPNGDecoder::ReadChunks(CContainer& stream) {
  if (ReadChunk(stream) != ChunkType("IHDR")) chunk_.SetLength(0);  // which is no valid header
  format_.ReadHeader(chunk_);
  std::uint32_t type = 0;
  do {
    type = ReadChunk(stream);
  } while (type != ChunkType("IEND") && DoChunk(type, chunk_));
}

std::uint32_t CPNGDecoder::ReadChunk(CContainer& stream) {
  const std::uint32_t length = stream.ReadLong();
  const std::uint32_t type = stream.ReadLong();
  stream.ReadContainer(chunk_, length);
  stream.ReadLong();  // the checksum
  return type;
}

// Pointers to virtual methods call a subclass's override, so a subclass can replace a single
// handler and leave the table alone.
bool CPNGDecoder::DoChunk(std::uint32_t type, CMemoryContainer& chunk) {
  static constexpr struct {
    std::uint32_t type;
    bool (CPNGDecoder::*handle)(CMemoryContainer&);
  } kHandlers[] = {
      {ChunkType("IDAT"), &CPNGDecoder::DoIDAT}, {ChunkType("PLTE"), &CPNGDecoder::DoPLTE},
      {ChunkType("tRNS"), &CPNGDecoder::DotRNS}, {ChunkType("cHRM"), &CPNGDecoder::DocHRM},
      {ChunkType("gAMA"), &CPNGDecoder::DogAMA}, {ChunkType("iCCP"), &CPNGDecoder::DoiCCP},
      {ChunkType("sBIT"), &CPNGDecoder::DosBIT}, {ChunkType("sRGB"), &CPNGDecoder::DosRGB},
      {ChunkType("bKGD"), &CPNGDecoder::DobKGD}, {ChunkType("hIST"), &CPNGDecoder::DohIST},
      {ChunkType("pHYs"), &CPNGDecoder::DopHYs}, {ChunkType("sPLT"), &CPNGDecoder::DosPLT},
      {ChunkType("tIME"), &CPNGDecoder::DotIME}, {ChunkType("iTXt"), &CPNGDecoder::DoiTXt},
      {ChunkType("tEXt"), &CPNGDecoder::DotEXt}, {ChunkType("zTXt"), &CPNGDecoder::DozTXt},
  };
  for (const auto& [known, handle] : kHandlers) {
    if (type == known) return (this->*handle)(chunk);
  }
  return DoUnknown(chunk);
}

bool CPNGDecoder::DoIDAT(CMemoryContainer& chunk) {
  // PNG may split its one zlib stream at any byte, so the pieces are joined before inflating.
  compressed_.Insert(compressed_.GetSize(), chunk.GetBlock(), 0, chunk.GetLength());
  return true;
}

bool CPNGDecoder::DoPLTE(CMemoryContainer& chunk) {
  format_.ReadPalette(chunk);
  return true;
}

bool CPNGDecoder::DotRNS(CMemoryContainer& chunk) {
  format_.ReadTransparency(chunk);
  return true;
}

CMemoryBlock CPNGDecoder::Inflate() {
  const std::uint64_t size = format_.GetByteCount();
  CMemoryBlock data;
  // Refuses a size the data cannot reach before taking memory for it: 1,032,000 bytes need at
  // least 1000 compressed ones.
  if (size / kBestCompression <= compressed_.GetSize()) {
    data.SetSize(size);
    const bool isWhole = InflateInto(data, compressed_);
    compressed_.Free();
    if (isWhole) return data;
  }
  throw CError("$$$/Vantor/PNGDecoder/Error/InvalidData=The PNG image data is not valid.");
}

}  // namespace Vantor

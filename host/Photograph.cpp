/*
 * Reads a PNG into planes of samples and lists of its other chunks, puts a file together again,
 * and scales the picture down for display. Encode has two ways: while `original` is filled, its
 * chunks are copied as they are, and once it is empty, the planes are packed anew between the
 * chunks kept from reading. In both, the resources are written from their list, just before the
 * end chunk.
 */
#include "host/Photograph.h"

#include <algorithm>
#include <new>
#include <numeric>
#include <stdexcept>
#include <string_view>

#include "host/FileWriting.h"
#include "host/PngChunks.h"
#include "host/PngCodec.h"
#include "host/PngStrips.h"

namespace {

// Private, and of no use to a program that has changed the pixels without knowing it.
constexpr std::string_view kResourceChunk = "caRS";
constexpr std::string_view kEndChunk = "IEND";

std::runtime_error Error(const std::string& path, const std::string& reason) {
  return std::runtime_error(path + ": " + reason);
}

// Sorts out what the file holds besides its pixels.
void KeepChunks(const std::string& file, Photograph& photograph, bool turnsKeyIntoAlpha) {
  // Decides which list a chunk joins, as PNG ties some kinds to a place before the pixels.
  bool sawPixels = false;
  ForEachPngChunk(file, [&](std::string_view type, std::string_view chunk) {
    if (type == "IDAT") sawPixels = true;
    // Encode makes these itself.
    if (type == "IHDR" || type == "IDAT" || type == "IEND") return;
    // With the key turned into alpha, tRNS may not stand in the file any more, and sBIT would have
    // too few entries for the channels.
    if (turnsKeyIntoAlpha && (type == "tRNS" || type == "sBIT")) return;
    if (type == kResourceChunk) {
      // The codec lets damage pass outside the pixels. Here it would go unnoticed.
      if (!IsSoundPngChunk(chunk)) throw PngError("caRS: CRC error");
      const std::string data(GetPngChunkData(chunk));
      // The first four bytes are the type: "abcdxyz" becomes "abcd" with the data "xyz". Anything
      // shorter has no type and is left out.
      if (data.size() >= 4) photograph.resources.push_back({data.substr(0, 4), data.substr(4)});
      return;
    }
    (sawPixels ? photograph.chunksAfter : photograph.chunksBefore).emplace_back(chunk);
  });
}

std::string MakeHeader(const Photograph& photograph) {
  constexpr char kColor = 2;
  constexpr char kAlpha = 4;
  std::string data = ToPngNumber(static_cast<std::uint32_t>(photograph.width)) +
                     ToPngNumber(static_cast<std::uint32_t>(photograph.height));
  data += static_cast<char>(photograph.depth);
  // PNG's colour type is a sum of flags: 0 for grey, 2 for colour, 4 for grey with alpha, 6 for
  // colour with alpha.
  data += static_cast<char>((photograph.isColor ? kColor : 0) | (photograph.hasAlpha ? kAlpha : 0));
  data.append(3, '\0');  // the one way to pack, the one set of filters, not interlaced
  return MakePngChunk("IHDR", data);
}

// The part of a side of `length` pixels that the i-th of `count` pixels stands for.
struct Share {
  // Each share ends where the next begins, so no pixel is missed or counted twice: 10 pixels in 4
  // shares split at 0, 2, 5, 7 and 10. None is empty as long as count is at most length. The
  // product is taken in 64 bits because two large sides would overflow an int.
  Share(int i, int count, int length)
      : first(static_cast<int>(std::int64_t{i} * length / count)),
        end(static_cast<int>((std::int64_t{i} + 1) * length / count)) {}
  int GetLength() const { return end - first; }

  int first;
  int end;
};

// Adds a row of one colour, on white, to the sums of its columns.
template <typename Sample>
void AddRow(const Photograph& photograph, std::size_t color, int y,
            std::vector<std::uint32_t>& sums) {
  // Brings samples down to their top 8 bits: a shift of 8 for those of 16 bits, 0 for the others.
  constexpr int kShift = 8 * sizeof(Sample) - 8;
  const auto getRow = [&](const std::vector<std::uint8_t>& plane) {
    return reinterpret_cast<const Sample*>(plane.data()) + std::ptrdiff_t{y} * photograph.width;
  };
  const Sample* colors = getRow(photograph.planes[color]);
  if (!photograph.hasAlpha) {
    for (int x = 0; x < photograph.width; ++x) sums[x] += colors[x] >> kShift;
    return;
  }
  const Sample* alphas = getRow(photograph.planes.back());
  for (int x = 0; x < photograph.width; ++x) {
    const std::uint32_t alpha = alphas[x] >> kShift;
    // White shows through where alpha is low: black at alpha 51 gives (0 + 204 * 255) / 255 = 204,
    // and at alpha 0 any colour gives 255.
    sums[x] += ((colors[x] >> kShift) * alpha + (255 - alpha) * 255) / 255;
  }
}

}  // namespace

Photograph Photograph::Read(const std::string& path) {
  try {
    std::string file = ReadFile(path);
    if (!IsPng(file)) throw Error(path, "not a PNG picture");
    Photograph photograph;
    const bool hasColorKey = DecodePng(file, photograph);
    KeepChunks(file, photograph, hasColorKey);
    // Moved only now, since the decoder and KeepChunks read from it.
    photograph.original = std::move(file);
    return photograph;
  } catch (const std::bad_alloc&) {
    throw Error(path, "the picture needs more memory than there is");
  } catch (const PngError& error) {
    throw Error(path, std::string("damaged PNG picture (") + error.what() + ")");
  }
}

std::string Photograph::Encode() const {
  std::string file(kPngSignature);
  const auto add = [&file](const std::vector<std::string>& chunks) {
    for (const std::string& chunk : chunks) file += chunk;
  };
  if (original.empty()) {
    const std::vector<std::string> pixels = PackPngStrips(*this);
    // Room for the packed pixels and 64 KiB for the rest, to spare copying a large file as it
    // grows.
    file.reserve(std::accumulate(
        pixels.begin(), pixels.end(), std::size_t{1} << 16,
        [](std::size_t sum, const std::string& chunk) { return sum + chunk.size(); }));
    file += MakeHeader(*this);
    add(chunksBefore);
    add(pixels);
    add(chunksAfter);
  } else {
    file.reserve(original.size() + (1 << 16));
    ForEachPngChunk(original, [&](std::string_view type, std::string_view chunk) {
      // The old resources are dropped because the list below replaces them, and the old end chunk
      // because nothing may follow it.
      if (type != kResourceChunk && type != kEndChunk) file += chunk;
    });
  }
  for (const Resource& resource : resources) {
    file += MakePngChunk(kResourceChunk, resource.type + resource.data);
  }
  return file += MakePngChunk(kEndChunk, "");
}

void Photograph::Write(const std::string& path) const { WriteFile(path, Encode()); }

std::vector<std::uint32_t> Photograph::MakePreview(int previewWidth, int previewHeight) const {
  // Starts opaque black, so that each colour can be put in with an OR.
  std::vector<std::uint32_t> pixels(std::size_t(previewWidth) * previewHeight, 0xFF000000);
  std::vector<std::uint32_t> sums(width);
  for (int y = 0; y < previewHeight; ++y) {
    // The preview must not be larger than the picture: an empty share would make the division
    // below one by zero.
    const Share rows(y, previewHeight, height);
    for (std::size_t color = 0; color < 3; ++color) {
      std::ranges::fill(sums, 0);
      for (int row = rows.first; row < rows.end; ++row) {
        // A grey picture has one plane of colour, which is used for all three.
        depth == 16 ? AddRow<std::uint16_t>(*this, isColor ? color : 0, row, sums)
                    : AddRow<std::uint8_t>(*this, isColor ? color : 0, row, sums);
      }
      std::uint32_t* pixel = pixels.data() + std::ptrdiff_t{y} * previewWidth;
      for (int x = 0; x < previewWidth; ++x) {
        const Share columns(x, previewWidth, width);
        const std::uint64_t sum = std::accumulate(sums.begin() + columns.first,
                                                  sums.begin() + columns.end, std::uint64_t{0});
        const std::uint64_t mean = sum / (std::uint64_t(rows.GetLength()) * columns.GetLength());
        // Red, green and blue move by 16, 8 and 0 bits: a mean of 200 in red adds 0x00C80000.
        pixel[x] |= static_cast<std::uint32_t>(mean) << (16 - 8 * color);
      }
    }
  }
  return pixels;
}

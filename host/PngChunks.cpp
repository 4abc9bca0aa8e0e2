/*
 * Reads, builds and checks the chunks of a PNG file, with the checksum taken over type and data
 * but not over the length in front, so both MakePngChunk and IsSoundPngChunk start 4 bytes in.
 */
#include "host/PngChunks.h"

#include <libdeflate.h>

std::uint32_t ReadPngNumber(std::string_view bytes) {
  std::uint32_t number = 0;
  for (int i = 0; i < 4; ++i) number = number << 8 | static_cast<std::uint8_t>(bytes[i]);
  return number;
}

std::string ToPngNumber(std::uint32_t number) {
  std::string bytes;
  for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift);
  return bytes;
}

std::string MakePngChunk(std::string_view type, std::string_view data) {
  std::string chunk;
  chunk.reserve(kChunkHeader + data.size() + kChunkEnd);
  chunk += ToPngNumber(static_cast<std::uint32_t>(data.size()));
  chunk += type;
  chunk += data;
  return chunk += ToPngNumber(libdeflate_crc32(0, chunk.data() + 4, chunk.size() - 4));
}

bool IsSoundPngChunk(std::string_view chunk) {
  // A chunk that the end of the file cuts off is shorter than its length says, with 13 bytes of
  // data less than 25, and fails here.
  if (chunk.size() != kChunkHeader + ReadPngNumber(chunk) + kChunkEnd) return false;
  const std::string_view checked = chunk.substr(4, chunk.size() - 4 - kChunkEnd);
  return libdeflate_crc32(0, checked.data(), checked.size()) ==
         ReadPngNumber(chunk.substr(chunk.size() - kChunkEnd));
}

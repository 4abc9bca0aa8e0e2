// The chunks that a PNG file is made of: each has a length, a type, data and a checksum.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

inline constexpr std::string_view kPngSignature = "\x89PNG\r\n\x1A\n";
inline constexpr std::size_t kChunkHeader = 8;  // length and type
inline constexpr std::size_t kChunkEnd = 4;     // checksum

// Numbers have their highest byte first.
std::uint32_t ReadPngNumber(std::string_view bytes);
std::string ToPngNumber(std::uint32_t number);

std::string MakePngChunk(std::string_view type, std::string_view data);
bool IsSoundPngChunk(std::string_view chunk);

// Of a sound chunk.
inline std::string_view GetPngChunkData(std::string_view chunk) {
  return chunk.substr(kChunkHeader, chunk.size() - kChunkHeader - kChunkEnd);
}

// Calls visit(type, chunk) for each chunk of a file. One that is cut off comes as long as it is.
template <typename Visit>
void ForEachPngChunk(std::string_view file, Visit visit) {
  for (std::size_t at = kPngSignature.size(); at + kChunkHeader + kChunkEnd <= file.size();) {
    const std::size_t size = kChunkHeader + ReadPngNumber(file.substr(at)) + kChunkEnd;
    const std::string_view chunk = file.substr(at, std::min(size, file.size() - at));
    visit(chunk.substr(4, 4), chunk);
    at += chunk.size();
  }
}

// The rows of a PNG file: pixel by pixel, with the highest byte of each sample first.
#pragma once

#include <cstddef>
#include <cstdint>

#include "host/Photograph.h"

void SplitPngRow(const std::uint8_t* row, int y, Photograph& photograph);  // into its planes
void JoinPngRow(const Photograph& photograph, int y, std::uint8_t* row);

// Before they are packed, rows are filtered: of each byte remains its difference from what the
// pixels to the left and above foretell, in one of five ways.
//
// So many bytes before a row have to be there, and 0: the pixel to the left of the first.
inline constexpr std::size_t kBeforePngRow = 8;

// Writes the filter's number and the `count` bytes that it makes of the row: those of the filter
// that leaves the smallest differences. `work` has room for count + 1 bytes.
void FilterPngRow(const std::uint8_t* row, const std::uint8_t* above, int count, int pixelBytes,
                  std::uint8_t* result, std::uint8_t* work);

// The way back, for pixels of 3, 4, 6 and 8 bytes. 8 bytes after both rows are read, but not
// changed. False for a filter that there isn't.
bool UnfilterPngRow(int filter, const std::uint8_t* filtered, const std::uint8_t* above, int count,
                    int pixelBytes, std::uint8_t* row);

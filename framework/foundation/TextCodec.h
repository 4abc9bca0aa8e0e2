// UTF-8, in sequences of 1 to 6 bytes, and UTF-16.
//
// Text that is not valid never makes these read outside their input: a sequence cut short counts as
// one replacement character. Callers size the output.
#pragma once

#include <cstdint>

namespace Vantor {

inline constexpr std::uint32_t kReplacementChar = 0xFFFD;

// By the lead byte; 0 for a continuation byte.
std::uint32_t UTF8CharLength(std::uint8_t leadByte);

// Reads one character of `available` bytes (at least 1). `length` becomes the bytes that it takes:
// the lead byte's length, 0 for a continuation byte, what is available when that is less.
std::uint32_t DecodeUTF8(const std::uint8_t* bytes, std::uint32_t available, std::uint32_t* length);

std::uint32_t EncodeUTF8(std::uint32_t codePoint, std::uint8_t* out);  // the bytes written, 1 to 6

// Writes n copies of a sequence of 1 to 6 bytes.
void FillUTF8(const std::uint8_t* sequence, std::uint32_t length, std::uint32_t n,
              std::uint8_t* out);

// The bytes that the first n characters take, at most `available`.
std::uint32_t UTF8ByteCount(const std::uint8_t* bytes, std::uint32_t available, std::uint32_t n);

// Converts up to n characters and returns the units written, at most 2 for each.
std::uint32_t UTF8ToUTF16(const std::uint8_t* bytes, std::uint32_t available, char16_t* out,
                          std::uint32_t n);

// Returns the bytes written, at most 3 for each unit. `count`: the units, then the characters.
std::uint32_t UTF16ToUTF8(const char16_t* units, std::uint8_t* out, std::uint32_t* count);

// Bytes of 0x80 and above become '?'.
std::uint32_t CopyASCII(const std::uint8_t* in, std::uint8_t* out, std::uint32_t n);

}  // namespace Vantor

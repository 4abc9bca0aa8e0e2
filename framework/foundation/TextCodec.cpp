#include "framework/foundation/TextCodec.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace Vantor {
namespace {

struct LengthRange {
  std::uint8_t last;
  std::uint8_t length;
};

constexpr LengthRange kLengthRanges[] = {{0x7F, 1}, {0xBF, 0}, {0xDF, 2}, {0xEF, 3},
                                         {0xF7, 4}, {0xFB, 5}, {0xFF, 6}};

constexpr std::array<std::uint8_t, 256> kLengths = [] {
  std::array<std::uint8_t, 256> lengths{};
  int byte = 0;
  for (const LengthRange& range : kLengthRanges) {
    for (; byte <= range.last; ++byte) lengths[byte] = range.length;
  }
  return lengths;
}();

// What the marker bits of a sequence add up to, by its length.
constexpr std::uint32_t kMarkers[] = {0,          0,          0x00003080, 0x000E2080,
                                      0x03C82080, 0xFA082080, 0x82082080};

// The first code point that needs more bytes, and the lead byte's marker, by the length.
constexpr std::uint32_t kLimits[] = {0, 0x80, 0x800, 0x10000, 0x200000, 0x4000000, 0x7FFFFFFF};
constexpr std::uint8_t kLeads[] = {0, 0, 0xC0, 0xE0, 0xF0, 0xF8, 0xFC};

}  // namespace

std::uint32_t UTF8CharLength(std::uint8_t leadByte) { return kLengths[leadByte]; }

std::uint32_t DecodeUTF8(const std::uint8_t* bytes, std::uint32_t available,
                         std::uint32_t* length) {
  const std::uint32_t n = kLengths[bytes[0]];
  *length = std::min(n, available);
  if (n == 1) return bytes[0];
  if (n == 0 || n > available) return kReplacementChar;
  std::uint32_t value = bytes[0];
  for (std::uint32_t i = 1; i < n; ++i) value = (value << 6) + bytes[i];
  return value - kMarkers[n];
}

std::uint32_t EncodeUTF8(std::uint32_t codePoint, std::uint8_t* out) {
  if (codePoint >= kLimits[6]) codePoint = kReplacementChar;
  std::uint32_t length = 1;
  while (codePoint >= kLimits[length]) ++length;
  for (std::uint32_t i = length - 1; i > 0; --i) {
    out[i] = static_cast<std::uint8_t>(0x80 | (codePoint & 0x3F));
    codePoint >>= 6;
  }
  out[0] = static_cast<std::uint8_t>(kLeads[length] | codePoint);
  return length;
}

void FillUTF8(const std::uint8_t* sequence, std::uint32_t length, std::uint32_t n,
              std::uint8_t* out) {
  if (length < 1 || length > 6 || !n) return;
  if (length == 1) {
    std::memset(out, sequence[0], n);
    return;
  }
  for (; n; --n, out += length) std::memcpy(out, sequence, length);
}

std::uint32_t UTF8ByteCount(const std::uint8_t* bytes, std::uint32_t available, std::uint32_t n) {
  std::uint32_t count = 0;
  for (; n && count < available; --n) count += std::max<std::uint32_t>(kLengths[bytes[count]], 1);
  return std::min(count, available);
}

std::uint32_t UTF8ToUTF16(const std::uint8_t* bytes, std::uint32_t available, char16_t* out,
                          std::uint32_t n) {
  char16_t* const start = out;
  for (std::uint32_t at = 0; n && at < available; --n) {
    std::uint32_t length;
    std::uint32_t codePoint = DecodeUTF8(bytes + at, available - at, &length);
    at += std::max<std::uint32_t>(length, 1);
    if (codePoint > 0x10FFFF) codePoint = kReplacementChar;
    if (codePoint < 0x10000) {
      *out++ = static_cast<char16_t>(codePoint);
    } else {
      codePoint -= 0x10000;
      *out++ = static_cast<char16_t>(0xD800 + (codePoint >> 10));
      *out++ = static_cast<char16_t>(0xDC00 + (codePoint & 0x3FF));
    }
  }
  return static_cast<std::uint32_t>(out - start);
}

std::uint32_t UTF16ToUTF8(const char16_t* units, std::uint8_t* out, std::uint32_t* count) {
  const std::uint32_t unitCount = *count;
  std::uint8_t* const start = out;
  for (std::uint32_t i = 0; i < unitCount; ++i) {
    std::uint32_t codePoint = units[i];
    const bool isPair = codePoint >= 0xD800 && codePoint < 0xDC00 && i + 1 < unitCount &&
                        units[i + 1] >= 0xDC00 && units[i + 1] < 0xE000;
    if (isPair) {
      codePoint = 0x10000 + ((codePoint - 0xD800) << 10) + (units[++i] - 0xDC00u);
      --*count;
    }
    out += EncodeUTF8(codePoint, out);
  }
  return static_cast<std::uint32_t>(out - start);
}

std::uint32_t CopyASCII(const std::uint8_t* in, std::uint8_t* out, std::uint32_t n) {
  std::transform(in, in + n, out, [](std::uint8_t byte) { return byte < 0x80 ? byte : '?'; });
  return n;
}

}  // namespace Vantor

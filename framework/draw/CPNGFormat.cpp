/*
 * Collects what the header, palette and transparency chunks say and derives the layout of the raw
 * data. ReadHeader must come first: it sets the colour type that ReadTransparency goes by and
 * sizes the passes that GetPasses and GetByteCount work with. Palette and transparency affect only
 * the finished picture, not the size of the raw data.
 */
#include "framework/draw/CPNGFormat.h"

#include <algorithm>

#include "framework/foundation/CException.h"

namespace Vantor {
namespace {

constexpr std::uint64_t kHeaderBytes = 13;
constexpr std::uint64_t kMostBytes = std::uint64_t{1} << 30;  // no picture of ours comes near it

[[noreturn]] void ThrowInvalidHeader() {
  throw CError("$$$/Vantor/PNGDecoder/Error/InvalidHeader=The PNG header data is not valid.");
}

// How many of `size` pixels lie at start, start + step and so on.
std::uint32_t CountSteps(std::uint32_t size, std::uint32_t start, std::uint32_t step) {
  // Of 10 pixels, start 2 and step 4 take columns 2 and 6: 7 / 4 + 1 = 2. The test keeps the
  // unsigned subtraction from wrapping.
  return size > start ? (size - start - 1) / step + 1 : 0;
}

}  // namespace

void CPNGFormat::ReadHeader(CContainer& chunk) {
  if (chunk.GetLength() < kHeaderBytes) ThrowInvalidHeader();
  width = chunk.ReadLong();
  height = chunk.ReadLong();
  bitDepth = chunk.ReadByte();
  colorType = chunk.ReadByte();
  chunk.ReadByte();  // the compression, of which there is one
  const std::uint8_t filterMethod = chunk.ReadByte();
  isInterlaced = chunk.ReadByte() == 1;
  if (!width || !height || filterMethod != 0) ThrowInvalidHeader();
  SetPassSizes();
  // Pass 0 is the whole picture, interlaced or not. Dividing avoids a product that could overflow.
  if (passes_[0].rowBytes > kMostBytes / height) ThrowInvalidHeader();
}

void CPNGFormat::SetPassSizes() {
  const std::uint64_t pixelBits = static_cast<std::uint64_t>(GetChannels()) * bitDepth;
  for (Pass& pass : passes_) {
    pass.width = CountSteps(width, pass.xStart, pass.xStep);
    pass.height = CountSteps(height, pass.yStart, pass.yStep);
    // A pass without columns or rows has no bytes in the data, not even filter types.
    if (!pass.width || !pass.height) pass.width = pass.height = 0;
    // Five RGB pixels of 8 bits take 1 + 127 / 8 = 16 bytes.
    pass.rowBytes = pass.width ? 1 + (pixelBits * pass.width + 7) / 8 : 0;
  }
}

void CPNGFormat::ReadPalette(CContainer& chunk) {
  const std::uint64_t count = std::min<std::uint64_t>(chunk.GetLength() / 3, 256);
  for (std::uint64_t i = 0; i < count; ++i) {
    for (int color = 0; color < 3; ++color) palette[color][i] = chunk.ReadByte();
  }
}

void CPNGFormat::ReadTransparency(CContainer& chunk) {
  switch (colorType) {
    case kGray:
      transparentColor.fill(chunk.ReadShort());
      hasTransparency = true;
      break;
    case kRGB:
      for (std::uint16_t& color : transparentColor) color = chunk.ReadShort();
      hasTransparency = true;
      break;
    case kPalette:
      // Entries beyond the chunk's end keep the 255 set by the constructor and so stay opaque.
      chunk.Read(palette[3].data(), std::min<std::uint64_t>(chunk.GetLength(), 256));
      hasTransparency = chunk.GetLength() > 0;
      break;
    default:  // has an alpha channel, which counts
      break;
  }
}

std::int32_t CPNGFormat::GetChannels() const {
  switch (colorType) {
    case kGray:
    case kPalette:
      return 1;
    case kGrayAlpha:
      return 2;
    case kRGB:
      return 3;
    case kRGBA:
      return 4;
    default:
      return 0;
  }
}

std::int32_t CPNGFormat::GetPlaneCount() const {
  // A palette with transparency gives 3 + 1 planes, gray with a transparent colour 1 + 1.
  return (colorType == kPalette ? 3 : GetChannels()) + hasTransparency;
}

std::span<const CPNGFormat::Pass> CPNGFormat::GetPasses() const {
  const std::span<const Pass> all(passes_);
  return isInterlaced ? all.subspan(1) : all.first(1);
}

std::uint64_t CPNGFormat::GetByteCount() const {
  std::uint64_t count = 0;
  for (const Pass& pass : GetPasses()) count += pass.GetByteCount();
  return count;
}

}  // namespace Vantor

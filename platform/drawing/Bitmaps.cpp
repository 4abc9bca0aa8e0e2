// Bitmaps: device-dependent ones and sections, whose memory the program shares.
#include <cstring>
#include <limits>

#include "platform/Kernel.h"
#include "platform/drawing/DeviceContext.h"
#include "platform/drawing/DrawingObjects.h"
#include "platform/drawing/Scaling.h"

using namespace Platform;

namespace {

constexpr std::uint32_t kBlackAndWhite[] = {0x000000, 0xFFFFFF};

std::vector<std::uint32_t> GreyRamp() {
  std::vector<std::uint32_t> ramp;
  for (std::uint32_t i = 0; i < 256; ++i) ramp.push_back(i * 0x010101);
  return ramp;
}

// Null for a size or depth that no bitmap has.
std::shared_ptr<BitmapObject> MakeBitmap(int width, int height, int bits, int rowAlignment) {
  const bool isKnownDepth = bits == 1 || bits == 8 || bits == 24 || bits == 32;
  if (width <= 0 || height <= 0 || !isKnownDepth) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  const std::int64_t rowBits = static_cast<std::int64_t>(width) * bits;
  const std::int64_t unitBits = std::int64_t{8} * rowAlignment;
  // Rows are padded to whole units of rowAlignment bytes: 10 pixels of 24 bits take 240 bits, so
  // 30 bytes with an alignment of 2 and 32 with 4.
  const std::int64_t rowBytes = (rowBits + unitBits - 1) / unitBits * rowAlignment;
  // Dividing keeps the test itself from overflowing. After it, both the row and the whole bitmap
  // are known to fit an int.
  if (rowBytes > std::numeric_limits<int>::max() / height) {
    SetLastError(ERROR_NOT_ENOUGH_MEMORY);
    return nullptr;
  }
  auto bitmap = std::make_shared<BitmapObject>();
  bitmap->rowBytes = static_cast<int>(rowBytes);
  bitmap->memory.resize(static_cast<std::size_t>(rowBytes) * static_cast<std::size_t>(height));
  // `pixels` points into `memory`, which must not be resized from here on. Rows start out top
  // down.
  bitmap->pixels = {width, height, bits, bitmap->memory.data(), rowBytes, {}};
  return bitmap;
}

void SetColors(BitmapObject& bitmap, std::vector<std::uint32_t> colors) {
  // Any index in the pixels finds a colour.
  colors.resize(std::size_t{1} << bitmap.pixels.bits);
  bitmap.colorTable = std::move(colors);
  bitmap.pixels.table = bitmap.colorTable;
}

std::vector<std::uint32_t> SectionColors(HDC context, const BITMAPINFO& info, UINT usage) {
  const std::size_t most = std::size_t{1} << info.bmiHeader.biBitCount;
  // A count of 0 means a full table. At 8 bits, 16 gives 16 colours and 300 is cut to 256.
  const std::size_t used = info.bmiHeader.biClrUsed ? info.bmiHeader.biClrUsed : most;
  const std::size_t count = std::min(used, most);
  std::vector<std::uint32_t> colors(count);
  // biSize and not the size of the struct, because longer headers exist and the table follows the
  // header.
  const auto* table = reinterpret_cast<const std::uint8_t*>(&info) + info.bmiHeader.biSize;
  if (usage == DIB_RGB_COLORS) {
    std::memcpy(colors.data(), table, count * sizeof(RGBQUAD));
    for (std::uint32_t& color : colors) color &= 0xFFFFFF;
    return colors;
  }
  // With palette usage the table holds 16-bit indexes instead of colours. Those past the palette's
  // end wrap around.
  const auto palette = context ? context->state.palette : FindStock<PaletteObject>(DEFAULT_PALETTE);
  for (std::size_t i = 0; i < count; ++i) {
    WORD index;
    std::memcpy(&index, table + i * sizeof(WORD), sizeof index);
    colors[i] = palette->colors[index % palette->colors.size()];
  }
  return colors;
}

}  // namespace

HBITMAP Platform::CopyBitmap(const BitmapObject& bitmap, int width, int height) {
  const Pixels& pixels = bitmap.pixels;
  // The same row alignment as the source, so at equal size the rows have equal length and can be
  // copied whole. Row() finds each one even where the source runs bottom up; the copy runs top
  // down.
  auto copy = MakeBitmap(width, height, pixels.bits, bitmap.isSection ? 4 : 2);
  if (!copy) return nullptr;
  copy->isSection = bitmap.isSection;
  if (pixels.bits <= 8) SetColors(*copy, bitmap.colorTable);
  if (width == pixels.width && height == pixels.height) {
    for (int y = 0; y < height; ++y) {
      std::memcpy(copy->pixels.Row(y), pixels.Row(y), static_cast<std::size_t>(bitmap.rowBytes));
    }
    return Adopt(std::move(copy));
  }
  const RECT to{0, 0, width, height};
  const auto scaled = ScaleNearest(pixels, {0, 0, pixels.width, pixels.height}, to, to);
  std::vector<std::uint32_t> before(static_cast<std::size_t>(width));
  for (int y = 0; y < height; ++y) {
    copy->pixels.Load(0, y, width, before.data());
    copy->pixels.Store(0, y, width, scaled.data() + std::ptrdiff_t{y} * width, before.data());
  }
  return Adopt(std::move(copy));
}

HBITMAP CreateBitmap(int width, int height, UINT planes, UINT bitCount, const void* bits) {
  if (planes != 1) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  auto bitmap = MakeBitmap(width, height, static_cast<int>(bitCount), 2);
  if (!bitmap) return nullptr;
  if (bitCount == 1) SetColors(*bitmap, {std::begin(kBlackAndWhite), std::end(kBlackAndWhite)});
  if (bitCount == 8) SetColors(*bitmap, GreyRamp());
  // The program's rows must be padded to 2 bytes: a 17 by 10 bitmap of 1 bit is read as 4 bytes
  // times 10.
  if (bits) std::memcpy(bitmap->memory.data(), bits, bitmap->memory.size());
  return Adopt(std::move(bitmap));
}

HBITMAP CreateDIBSection(HDC context, const BITMAPINFO* info, UINT usage, void** bits, HANDLE,
                         DWORD) {
  if (bits) *bits = nullptr;
  // The lowest LONG has no positive counterpart, so std::abs below could not answer it.
  if (!info || info->bmiHeader.biSize < sizeof(BITMAPINFOHEADER) ||
      info->bmiHeader.biCompression != BI_RGB ||
      info->bmiHeader.biHeight == std::numeric_limits<LONG>::min()) {
    SetLastError(ERROR_INVALID_PARAMETER);
    return nullptr;
  }
  const BITMAPINFOHEADER& header = info->bmiHeader;
  auto bitmap = MakeBitmap(header.biWidth, std::abs(header.biHeight), header.biBitCount, 4);
  if (!bitmap) return nullptr;
  bitmap->isSection = true;
  if (header.biBitCount <= 8) SetColors(*bitmap, SectionColors(context, *info, usage));
  if (header.biHeight > 0) {
    // A positive height means the bottom row comes first in memory. With 3 rows of 32 bytes, top
    // moves to byte 64 and the stride becomes -32. Row() must be called before the stride is
    // negated.
    bitmap->pixels.top = bitmap->pixels.Row(header.biHeight - 1);
    bitmap->pixels.stride = -bitmap->pixels.stride;
  }
  // The lowest address in either row order. The memory belongs to the bitmap.
  if (bits) *bits = bitmap->memory.data();
  return Adopt(std::move(bitmap));
}

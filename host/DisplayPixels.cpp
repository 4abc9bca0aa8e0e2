/*
 * Puts a filter's 8-bit pixels on a device context. DisplayPixels cuts the requested rectangle
 * down to what the map has and the context shows, then builds each row as 32-bit pixels: JoinRow
 * gathers the colours, and BlendRow lays them over a chessboard if there is a mask. The rows are
 * put together in one static Workbench, kept between calls, and copied out with a single BitBlt.
 */
#include "host/DisplayPixels.h"

#include <algorithm>

#include "platform/Drawing.h"
#include "processor/Vectorized.h"

namespace {

using Canvara::PixelMap;
using Canvara::Rect32;

// A bitmap to put pixels together in. It only grows.
class Workbench {
 public:
  ~Workbench() { Free(); }

  // False when there is no memory.
  bool Reserve(int width, int height) {
    if (context_ && width <= width_ && height <= height_) return true;
    Free();
    BITMAPINFO info{};
    info.bmiHeader.biSize = sizeof info.bmiHeader;
    // Neither side ever shrinks: a bitmap of 256 by 256 asked for 300 by 100 becomes 300 by 256.
    // This relies on Free leaving width_ and height_ as they were.
    info.bmiHeader.biWidth = std::max({width, width_, 256});
    info.bmiHeader.biHeight = -std::max({height, height_, 256});
    info.bmiHeader.biPlanes = 1;
    info.bmiHeader.biBitCount = 32;
    void* bits = nullptr;
    bitmap_ = CreateDIBSection(nullptr, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    if (!bitmap_) return false;
    width_ = info.bmiHeader.biWidth;
    height_ = -info.bmiHeader.biHeight;
    pixels_ = static_cast<std::uint32_t*>(bits);
    context_ = CreateCompatibleDC(nullptr);
    before_ = SelectObject(context_, bitmap_);
    return true;
  }

  // Rows are width_ apart, which can be more than the width asked for.
  std::uint32_t* Row(int y) { return pixels_ + std::ptrdiff_t{y} * width_; }
  HDC GetContext() const { return context_; }

 private:
  void Free() {
    if (context_) {
      SelectObject(context_, before_);
      DeleteDC(context_);
    }
    if (bitmap_) DeleteObject(bitmap_);
    context_ = nullptr;
    bitmap_ = nullptr;
  }

  HDC context_ = nullptr;
  HBITMAP bitmap_ = nullptr;
  HGDIOBJ before_ = nullptr;
  std::uint32_t* pixels_ = nullptr;
  int width_ = 0;
  int height_ = 0;
};

struct JoinKernel {
  VECTORIZED void Run(const std::uint8_t* red, const std::uint8_t* green, const std::uint8_t* blue,
                      std::uint32_t* pixels, int count) {
    for (int i = 0; i < count; ++i) {
      pixels[i] = 0xFF000000 | std::uint32_t{red[i]} << 16 | std::uint32_t{green[i]} << 8 | blue[i];
    }
  }
};

// The same for colours that lie side by side, blue first, in pixels of four bytes.
struct RepackKernel {
  VECTORIZED void Run(const std::uint8_t* red, std::uint32_t* pixels, int count) {
    for (std::ptrdiff_t i = 0; i < count; ++i) {
      // At i = 0 the indices are -1 and -2: green and blue lie before the red byte that the
      // pointer starts at.
      pixels[i] = 0xFF000000 | std::uint32_t{red[4 * i]} << 16 |
                  std::uint32_t{red[4 * i - 1]} << 8 | red[4 * i - 2];
    }
  }
};

// What lies behind transparent pixels: a chessboard.
std::uint32_t GetChess(int x, int y) {
  constexpr int kField = 8;
  // Squares of 8 pixels: (7, 0) is 0xFF, (8, 0) is 0xCC and (8, 8) is 0xFF again.
  return ((x / kField + y / kField) & 1) ? 0xCC : 0xFF;
}

// One row, from pixel (x, y) of the map on.
void JoinRow(const PixelMap& map, int x, int y, std::uint32_t* pixels, int count) {
  const auto* first = static_cast<const std::uint8_t*>(map.pixels) +
                      std::ptrdiff_t{y} * map.rowStep + std::ptrdiff_t{x} * map.columnStep;
  // With a step of 0 the three colours are read from the same grey byte.
  const std::ptrdiff_t plane = map.imageMode == Canvara::kGrayScale ? 0 : map.planeStep;
  if (map.columnStep == 1) {
    Processor::Run<JoinKernel>(first, first + plane, first + 2 * plane, pixels, count);
    return;
  }
  if (map.columnStep == 4 && plane == -1) {
    Processor::Run<RepackKernel>(first, pixels, count);
    return;
  }
  // Other layouts, such as red, green and blue in three bytes: columnStep 3, planeStep 1.
  for (int i = 0; i < count; ++i, first += map.columnStep) {
    pixels[i] = 0xFF000000 | std::uint32_t{first[0]} << 16 | std::uint32_t{first[plane]} << 8 |
                first[2 * plane];
  }
}

void BlendRow(const Canvara::PixelMask& mask, int x, int y, std::uint32_t* pixels, int count) {
  const auto* opacity = static_cast<const std::uint8_t*>(mask.pixels) +
                        std::ptrdiff_t{y} * mask.rowStep + std::ptrdiff_t{x} * mask.columnStep;
  for (int i = 0; i < count; ++i, opacity += mask.columnStep) {
    const std::uint32_t a = *opacity;
    const std::uint32_t behind = GetChess(x + i, y) * (255 - a);
    std::uint32_t pixel = 0xFF000000;
    for (int shift = 0; shift < 24; shift += 8) {
      // Opacity 255 leaves the colour and 0 leaves the board. With colour 100, opacity 51 and
      // board 255 it is (5100 + 52020) / 255 = 224.
      pixel |= (((pixels[i] >> shift & 0xFF) * a + behind) / 255) << shift;
    }
    pixels[i] = pixel;
  }
}

}  // namespace

Canvara::Result DisplayPixels(const PixelMap* map, const Rect32* source, std::int32_t row,
                              std::int32_t column, HDC context) {
  if (!map || !source || !context || !map->pixels || map->version != 1 ||
      (map->imageMode != Canvara::kRGBColor && map->imageMode != Canvara::kGrayScale)) {
    return Canvara::kBadParameter;
  }
  // The part that the map has and the context shows, in the map's coordinates.
  RECT shown{};
  GetClipBox(context, &shown);
  // Adding dx and dy turns the map's coordinates into the context's. With source->left 100 and
  // column 10, dx is -90, so a context shown from 0 on starts at map column 90.
  const int dx = column - source->left;
  const int dy = row - source->top;
  const int left = std::max({source->left, map->bounds.left, shown.left - dx});
  const int top = std::max({source->top, map->bounds.top, shown.top - dy});
  const int width = std::min({source->right, map->bounds.right, shown.right - dx}) - left;
  const int height = std::min({source->bottom, map->bounds.bottom, shown.bottom - dy}) - top;
  if (width <= 0 || height <= 0) return 0;

  static Workbench workbench;
  if (!workbench.Reserve(width, height)) return Canvara::kMemoryFull;
  // The chessboard counts from the map's corner too, so parts of one map drawn in separate calls
  // fit together.
  const int x = left - map->bounds.left;
  for (int i = 0; i < height; ++i) {
    const int y = top - map->bounds.top + i;
    JoinRow(*map, x, y, workbench.Row(i), width);
    if (map->mask) BlendRow(*map->mask, x, y, workbench.Row(i), width);
  }
  BitBlt(context, left + dx, top + dy, width, height, workbench.GetContext(), 0, 0, SRCCOPY);
  return 0;
}

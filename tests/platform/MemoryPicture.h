// A picture in memory to draw on: a context with a 32-bit section, its rows from the top.
#pragma once

#include <cstdint>
#include <string>

#include "platform/Drawing.h"
#include "tests/support/Picture.h"

class MemoryPicture {
 public:
  MemoryPicture(int width, int height, std::uint32_t color = 0xFFFFFF)
      : context(CreateCompatibleDC(nullptr)), width_(width), height_(height) {
    BITMAPINFO info{};
    info.bmiHeader = {sizeof(BITMAPINFOHEADER), width, -height, 1, 32, BI_RGB, 0, 0, 0, 0, 0};
    void* bits = nullptr;
    bitmap_ = CreateDIBSection(context, &info, DIB_RGB_COLORS, &bits, nullptr, 0);
    pixels = static_cast<std::uint32_t*>(bits);
    first_ = SelectObject(context, bitmap_);
    std::fill_n(pixels, width * height, color);
  }
  ~MemoryPicture() {
    SelectObject(context, first_);
    DeleteObject(bitmap_);
    DeleteDC(context);
  }
  MemoryPicture(const MemoryPicture&) = delete;
  MemoryPicture& operator=(const MemoryPicture&) = delete;

  std::uint32_t At(int x, int y) const { return pixels[y * width_ + x] & 0xFFFFFF; }

  // Rows of '#' for the pixels of a colour and '.' for all others.
  std::string Shape(std::uint32_t color = 0) const {
    std::string shape;
    for (int y = 0; y < height_; ++y) {
      for (int x = 0; x < width_; ++x) shape += At(x, y) == color ? '#' : '.';
      shape += '\n';
    }
    return shape;
  }

  void Save(const std::string& name) const {
    SavePicture(name, width_, height_, pixels, width_ * 4);
  }

  const HDC context;
  std::uint32_t* pixels;

 private:
  int width_;
  int height_;
  HBITMAP bitmap_;
  HGDIOBJ first_;
};

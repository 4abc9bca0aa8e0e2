// A bitmap of the system with its size.
#pragma once

#include <cstdint>

#include "platform/Types.h"

namespace Vantor {

class CBitmap {
 public:
  CBitmap() = default;
  explicit CBitmap(std::uint16_t resource);  // one of the library's own; CSystemError without it
  explicit CBitmap(HBITMAP owned);
  CBitmap(const CBitmap& other);
  CBitmap& operator=(CBitmap other) noexcept;
  ~CBitmap();

  HBITMAP GetHandle() const { return handle_; }  // null when empty
  std::int32_t GetWidth() const { return width_; }
  std::int32_t GetHeight() const { return height_; }

 private:
  HBITMAP handle_ = nullptr;
  std::int32_t width_ = 0;
  std::int32_t height_ = 0;
};

// A bitmap of its own with the same pixels; null for null.
HBITMAP CopyBitmapHandle(HBITMAP bitmap);

}  // namespace Vantor

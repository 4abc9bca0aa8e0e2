#include "framework/draw/CBitmap.h"

#include <utility>

#include "framework/foundation/CException.h"
#include "framework/foundation/Module.h"
#include "platform/Drawing.h"

namespace Vantor {

CBitmap::CBitmap(std::uint16_t resource)
    : CBitmap(static_cast<HBITMAP>(LoadImageW(GetResourceModule(), MAKEINTRESOURCEW(resource),
                                              IMAGE_BITMAP, 0, 0, LR_DEFAULTCOLOR))) {
  CSystemError::ThrowIfNull(handle_);
}

CBitmap::CBitmap(HBITMAP owned) : handle_(owned) {
  BITMAP description{};
  if (!handle_ || !GetObjectW(handle_, sizeof description, &description)) return;
  width_ = description.bmWidth;
  height_ = description.bmHeight;
}

CBitmap::CBitmap(const CBitmap& other)
    : handle_(CopyBitmapHandle(other.handle_)), width_(other.width_), height_(other.height_) {}

CBitmap& CBitmap::operator=(CBitmap other) noexcept {
  std::swap(handle_, other.handle_);
  std::swap(width_, other.width_);
  std::swap(height_, other.height_);
  return *this;
}

CBitmap::~CBitmap() {
  if (handle_) DeleteObject(handle_);
}

// Never with LR_COPYRETURNORG: two owners of one handle would both delete it.
HBITMAP CopyBitmapHandle(HBITMAP bitmap) {
  if (!bitmap) return nullptr;
  const HANDLE copy = CopyImage(bitmap, IMAGE_BITMAP, 0, 0, LR_DEFAULTCOLOR);
  CSystemError::ThrowIfNull(copy);
  return static_cast<HBITMAP>(copy);
}

}  // namespace Vantor

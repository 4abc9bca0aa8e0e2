// A rectangle of a pixmap's pixels that lies in one tile: the only form in which kernels see
// pixels.
#pragma once

#include <cstddef>
#include <cstdint>

#include "framework/foundation/CBlock.h"
#include "framework/foundation/Geometry.h"

namespace Vantor {

class CPixelAccess {
 public:
  // The rectangle, in the pixmap's coordinates.
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t width = 0;
  std::int32_t height = 0;

  std::int32_t rowBytes = 0;  // from one row to the next
  std::int32_t bitsPerPixel = 0;
  std::uint32_t bitOffset = 0;  // of the first pixel in its first byte, 0 for 8 bits and more

  CRect GetBounds() const { return {left, top, left + width, top + height}; }
  std::int32_t GetRowBits() const { return rowBytes * 8; }
  std::int32_t GetBytesPerPixel() const { return bitsPerPixel / 8; }

  // Which planes of the pixmap these are. Setting them forgets their addresses.
  std::int32_t GetFirstPlane() const { return firstPlane_; }
  std::int32_t GetPlaneCount() const { return planeCount_; }
  void SetPlanes(std::int32_t first, std::int32_t count);

  // The first byte of the rectangle in plane `index` of these, counted from 0.
  std::uint8_t* GetPlane(std::int32_t index) const { return planes_.As<std::uint8_t*>()[index]; }
  void SetPlane(std::int32_t index, std::uint8_t* address) {
    planes_.As<std::uint8_t*>()[index] = address;
  }

  // Row `y` of the rectangle as samples of 1, 2 or 4 bytes.
  template <typename T>
  T* GetRow(std::int32_t plane, std::int32_t y) const {
    return reinterpret_cast<T*>(GetPlane(plane) + std::ptrdiff_t{rowBytes} * y);
  }

  void Reset() { *this = CPixelAccess(); }

 private:
  // Room for four planes at a time: pictures have one to four, so it is taken once.
  CMemoryBlock planes_{0, 4 * sizeof(std::uint8_t*)};
  std::int32_t firstPlane_ = 0;
  std::int32_t planeCount_ = 0;
};

}  // namespace Vantor
